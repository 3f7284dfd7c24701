/*
 * Gathers the fixed words and numbers by which lists, menus, forms and screens tell their kinds
 * apart, mostly as an object with a type of the same name for its values. `keySet` serves where
 * each value equals its key; objects are spelled out where the two differ or the value is a
 * number. Three small functions group some of the values, so that callers need not repeat the
 * comparisons. They compare strictly, so capitals count.
 */
import { keySet, type ValueOf } from './keySet';

/** What the server calls a list's kind; odd capitals are its own. */
export const RowLinks = {
  serviceAssignment: 'ServiceAssignment',
  serviceAssignmentHistory: 'ServiceAssignmentHistory',
  createWorkOrder: 'CreateWorkOrder',
  createWorkRequest: 'CreateWorkRequest',
  createAssignment: 'CreateAssignment',
  createAssignmentFromDetail: 'CreateAssignmentFromDetail',
  labor: 'Labor',
  travel: 'Travel',
  material: 'Material',
  expense: 'Expense',
  timeReport: 'TimeReport',
  assignmentMeterReading: 'AssignmentMeterReading',
  equipmentMeterReading: 'EquipmentMeterReading',
  asBuiltMeterReading: 'AsBuiltMeterReading',
  serviceErrorReport: 'ServiceErrorReport',
  multipleServiceErrorReportUpdate: 'MultipleServiceErrorReportUpdate',
  multipleInspectionTaskReportUpdate: 'multipleInspectionTaskReportUpdate',
  safetyInspectionLine: 'SafetyInspectionLine',
  reportSafetyInspectionLines: 'ReportSafetyInspectionLines',
  safetyCheckEventLog: 'SafetyCheckEventLog',
  purchaseOrderLine: 'PurchaseOrderLine',
  distributionOrderLine: 'DistributionOrderLine',
  orderLines: 'orderLines',
  equipmentAttribute: 'EquipmentAttribute',
} as const;
/**
 * The functions below take unknown instead of this type: a row without a link, or with one not
 * listed here, simply gives false.
 */
export type RowLinks = ValueOf<typeof RowLinks>;

/** Whether rows with this link open an assignment, of the agenda or of the history. */
export const linksToAssignment = (rowLink: unknown): boolean =>
  rowLink === RowLinks.serviceAssignment || rowLink === RowLinks.serviceAssignmentHistory;

/** Whether rows with this link open a meter reading of an assignment or of a piece of equipment. */
export const linksToMeterReading = (rowLink: unknown): boolean =>
  rowLink === RowLinks.assignmentMeterReading || rowLink === RowLinks.equipmentMeterReading;

/**
 * Zero is a real screen and -1 means none, so a test for truth would get both wrong; compare with
 * `SCREEN_NOT_DEFINED`. From 0 on, a tablet screen has an even number and its phone counterpart
 * the next one.
 */
export const ScreenTypes = {
  SCREEN_NOT_DEFINED: -1,
  CALENDAR_FILTER_TABLET_SCREEN: 0,
  CALENDAR_FILTER_PHONE_SCREEN: 1,
  GENERIC_FILTER_TABLET_SCREEN: 2,
  GENERIC_FILTER_PHONE_SCREEN: 3,
  GENERIC_BASE_DATA_TABLET_SCREEN: 4,
  GENERIC_BASE_DATA_PHONE_SCREEN: 5,
} as const;
export type ScreenTypes = ValueOf<typeof ScreenTypes>;

/** The kinds of warehouse. Their numbers are also positions in the list of warehouses. */
export const WarehouseType = {
  VanWarehouse: 0,
  ReferenceWarehouse: 1,
  MainWarehouse: 2,
  OtherTechWarehouse: 3,
  NonStockItem: 4,
  ItemMaster: 5,
} as const;
/**
 * Since the numbers are also positions, renumbering a kind means reordering the list of warehouses
 * with it. The first kind is 0, which counts as false in a condition.
 */
export type WarehouseType = ValueOf<typeof WarehouseType>;

/**
 * `SALESPERSON` is 0, so test for a missing value with undefined or null, not for truth.
 */
export const SalesPersonResponsibleType = {
  SALESPERSON: 0,
  RESPONSIBLE: 1,
} as const;
export type SalesPersonResponsibleType = ValueOf<typeof SalesPersonResponsibleType>;

export const FilterListViewType = {
  List: 'list',
  Detail: 'detail',
} as const;
export type FilterListViewType = ValueOf<typeof FilterListViewType>;

export const CalendarViewType = {
  DayView: 'day',
  WeekView: 'week',
  MonthView: 'month',
} as const;
export type CalendarViewType = ValueOf<typeof CalendarViewType>;

export const DateRelation = {
  Past: 'past',
  Present: 'present',
  Future: 'future',
} as const;
export type DateRelation = ValueOf<typeof DateRelation>;

/**
 * With `keySet` the key is the value, so renaming a member also changes the text that is compared.
 * The object is frozen at run time too, whereas `as const` alone binds only the compiler.
 */
export const MenuItemTypes = keySet('shortcuts', 'shortcutParent', 'filter', 'calendarfilter');
export type MenuItemTypes = ValueOf<typeof MenuItemTypes>;

export const GenericBaseDataType = keySet('CUSTOMER', 'EQUIPMENT', 'VAN_INVENTORY');
export type GenericBaseDataType = ValueOf<typeof GenericBaseDataType>;

/** The order in which a column header goes through them. */
export const SortOrder = keySet('Ascending', 'Descending', 'None');
/**
 * `Object.values(SortOrder)` keeps the order of the arguments above, so moving one of them changes
 * the sequence for code that steps through the values.
 */
export type SortOrder = ValueOf<typeof SortOrder>;

/**
 * `NOERROR` is a text like the others and counts as true; look for an error by comparing with it.
 */
export const InspectionValidationErrorTypes = keySet(
  'MISMATCH',
  'OUTOFRANGE',
  'MANDATORY',
  'NONUMBER',
  'NOERROR',
);
export type InspectionValidationErrorTypes = ValueOf<typeof InspectionValidationErrorTypes>;

/**
 * Each value is its key in lower case throughout; a new member should keep to that.
 */
export const EmptyStateIconTypes = {
  EmptyErrorLoading: 'emptyerrorloading',
  EmptyGeneric: 'emptygeneric',
  EmptyNewProject: 'emptynewproject',
  EmptyNoAlerts: 'emptynoalerts',
  EmptyNoAnalytics: 'emptynoanalytics',
  EmptyNoBudget: 'emptynobudget',
  EmptyNoData: 'emptynodata',
  EmptyNoEvents: 'emptynoevents',
  EmptyNoNotes: 'emptynonotes',
  EmptyNoOrders: 'emptynoorders',
  EmptyNoTasks: 'emptynotasks',
  EmptyNoUsers: 'emptynousers',
  EmptySearchData: 'emptysearchdata',
} as const;
export type EmptyStateIconTypes = ValueOf<typeof EmptyStateIconTypes>;

/** `FilterFieldType` of a list's column. */
export const FilterFieldTypes = {
  text: 2,
  date: 3,
  dateTime: 4,
  personName: 6,
  yesNo: 7,
  decimal: 8,
} as const;
export type FilterFieldTypes = ValueOf<typeof FilterFieldTypes>;

/**
 * Takes any number, not only the listed types: 3 and 4 give true, while 2 or an unlisted 5 gives
 * false.
 */
export const isDateField = (fieldType: number): boolean =>
  fieldType === FilterFieldTypes.date || fieldType === FilterFieldTypes.dateTime;

/** Units of `getEpochDifference`. */
export const DateMeasurements = { Hours: 'hours', Seconds: 'seconds' } as const;
export type DateMeasurements = ValueOf<typeof DateMeasurements>;

/** Words of the triggers in detail forms; "onchanged" and "lessthanorqual" are the server's spelling. */
export const TriggerConstants = {
  TriggerEvents: { onload: 'onload', postcommit: 'postcommit', onchange: 'onchanged' },
  TriggerOperators: { and: 'and', or: 'or' },
  ConditionOperators: keySet(
    'equal',
    'notequal',
    'greaterthan',
    'lessthan',
    'greaterthanorequal',
    'lessthanorqual',
    'isnull',
    'isnotnull',
  ),
  SetterActions: keySet(
    'enable',
    'disable',
    'show',
    'hide',
    'makemandatory',
    'removemandatory',
    'setcolor',
    'setvalue',
    'clearvalue',
    'none',
    'filtercombobox',
  ),
  SetterTypes: keySet('group', 'section', 'column'),
} as const;
