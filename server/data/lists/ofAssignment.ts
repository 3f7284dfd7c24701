/*
 * Defines the lists in the tabs of an assignment, and the technician's time log across
 * assignments. In a tab, `by` ties a column to a parameter, P0 for the assignment or P2 for its
 * equipment, and `only` then drops rows that belong elsewhere. Lists that show the same things get
 * their columns from timeColumns, ofInspection and requests, so a change there reaches several
 * lists at once. Other files build on this one too: the meters of a machine are a copy of `meters`
 * with another id and link, and `requests` ends the columns of the receiving list.
 */
import { RowLinks } from 'tavrin-common/common/constants/screens';
import { StatusType } from 'tavrin-common/common/constants/statuses';
import type { JoinedRow } from '../../lists/JoinedRow';
import {
  allHidden,
  card,
  decimal,
  hidden,
  type ListColumn,
  type ListDefinition,
  shown,
} from '../../lists/ListDefinition';
import { isPastJob } from '../../lists/pastJob';
import { codeGroups } from '../codes';
import { filterGroup } from '../keys';

/** The columns that say what the back office made of the row's last change. */
export const requests = [
  ...allHidden('ORREXRequestTable', 'ORREXRequestTableID RequestStatus'),
  ...allHidden('ORREXResponseTable', 'ResponseErrorMessage'),
];
/** The tasks of an inspection that was cancelled are nobody's any more. */
export const isInForce = (row: JoinedRow): boolean =>
  row.value('ServiceAssignmentElement.Status') !== StatusType.Cancelled;
/**
 * Number lets the type come as a number or as text: 10 and '10' are both material, 9 is not. A
 * missing type is not material either, because undefined becomes NaN and null becomes 0, and
 * neither reaches 10.
 */
const isMaterial = (lineType: unknown): boolean => Number(lineType) >= 10;

/** `job` says which job a report is of. */
const timeColumns = (...job: readonly ListColumn[]) => [
  hidden('ServiceAssignmentReportedTime.ServiceAssignmentReportedTimeID'),
  hidden('ServiceAssignmentReportedTime.ServiceAssignmentID'),
  card(0, 'ServiceAssignmentReportedTime.TransactionDATE', 'Date', { type: 3 }),
  ...job,
  card(2, 'ServiceAssignmentReportedTime.TimeReportLineType', 'Type', { codes: codeGroups.timeType }),
  card(3, 'ServiceAssignmentReportedTime.Status', 'Status'),
  card(4, 'ServiceAssignmentReportedTime.RejectionReasonCODE', 'Reason', {
    codes: codeGroups.rejectionReason,
  }),
  card(4, 'ServiceAssignmentReportedTime.RejectionReasonText', 'What the office says'),
  card(5, 'ServiceAssignmentReportedTime.LaborRunTimeHrs', 'Labor time', decimal),
  card(5, 'ServiceAssignmentReportedTime.TravelTimeHrs', 'Travel time', decimal),
  card(6, 'ServiceAssignmentReportedTime.ActualStartDATE', 'Start'),
  card(6, 'ServiceAssignmentReportedTime.ActualFinishDATE', 'Finish'),
  ...allHidden('ServiceAssignmentReportedTime', 'UpdateDATE CreateDATE ApprovedDATE'),
  ...requests,
];

/**
 * The names are one text that runs over two lines, so a line break and the indent stand between
 * TrendLimit and Operator1. Splitting it at single spaces would leave the break stuck to
 * TrendLimit and add an empty name; the names have to be parted at whitespace of any length. Both
 * inspection lists end their shared columns with these.
 */
const limits = allHidden(
  'ServiceCheckListTask',
  `RangeValueFrom RangeValueTo ExternalLimitFrom ExternalLimitTo AlarmLimitFrom AlarmLimitTo TrendLimit
  Operator1 Operator2 Operator3 Operator4 Operator5 Operator6 Operator7`,
);
/**
 * The shared columns of the `inspection` and `safety` lists. What the caller passes as `element`
 * lands in the middle, after the result type and before the status of the element. Both callers
 * pass ElementNumber and InspectionIdentity in this order, and differ only in whether the second
 * is visible, so the shared columns hold the same places in both lists. Columns for one list alone
 * belong behind the call, as `safety` does it; put in front, they would move all the others.
 */
const ofInspection = (...element: readonly ListColumn[]): ListColumn[] => [
  hidden('ServiceAssignmentElementValue.ServiceAssignmentElementValueID'),
  card(0, 'ServiceCheckListTask.Description', 'Task'),
  card(1, 'ServiceAssignmentElementValue.ReportedValue', 'Result'),
  card(1, 'ServiceAssignmentElementValue.UnitCODE', 'Unit', { codes: codeGroups.unit }),
  ...allHidden('ServiceAssignmentElementValue', 'SequenceNumber ResultIdentity'),
  ...allHidden('ServiceCheckListResult', 'ResultType ServiceCheckListResultID NoOfDecimals'),
  ...element,
  ...allHidden('ServiceAssignmentElement', 'ServiceAssignmentElementID Status NewVersion'),
  ...limits,
];

/** The lists in the tabs of an assignment. */
export const listsOfAssignment = {
  time: {
    id: filterGroup(2),
    mainTable: 'ServiceAssignmentReportedTime',
    rowLink: RowLinks.timeReport,
    by: { 'ServiceAssignmentReportedTime.ServiceAssignmentID': 'P0' },
    orderBy: 'ServiceAssignmentReportedTime.CreateDATE DESC',
    columns: timeColumns(
      shown('ServiceOrderHead.OrderNumber', 'Work order'),
      shown('ServiceAssignment.ServiceAssignmentNumber', 'Operation'),
    ),
  },
  material: {
    id: filterGroup(3),
    mainTable: 'ServiceLine',
    rowLink: RowLinks.material,
    by: { 'ServiceLine.ServiceAssignmentID': 'P0' },
    // `by` has already cut the lines down to one assignment, and this parts them by type. Of lines
    // with the types 2, 3, 4 and 10, only the last stays here: 2 goes to `costs` below, 3 and 4 to
    // the labour and travel lists of the switched features. A line of type 5 would be in none of
    // these lists.
    only: (row) => isMaterial(row.main.LineType),
    columns: [
      hidden('ServiceLine.ServiceLineID'),
      card(0, 'ServiceLine.ProductNo', 'Item number'),
      shown('ServiceLine.ServiceLineNumber', 'Line'),
      card(1, 'ServiceLine.ProductName', 'Name'),
      card(2, 'ServiceLine.Qty', 'Needed', decimal),
      hidden('ServiceLine.OrderedQty', decimal),
      card(2, 'ServiceLine.UsedQty', 'Used', decimal),
      hidden('ServiceLine.ReportedQty', decimal),
      hidden('ServiceLine.ReportedPickQty', decimal),
      card(2, 'ServiceLine.QtyBasicUnitCODE', 'Unit', { codes: codeGroups.unit }),
      ...allHidden('ServiceLine', 'IssueMethod PickingStatus LineType ProductID WarehouseID'),
      card(3, 'ServiceLine.LineStatus', 'Status'),
      ...allHidden('ServiceLine', 'SerialNumber ServiceAssignmentID'),
      ...requests,
      hidden('Product.InventoryAccounting'),
    ],
  },
  costs: {
    id: filterGroup(4),
    mainTable: 'ServiceLine',
    rowLink: RowLinks.expense,
    by: { 'ServiceLine.ServiceAssignmentID': 'P0' },
    // Takes the cost lines out of the same table that `material` reads. The two filters cannot
    // both match, since 2 is below the 10 where material begins, so no line is shown twice. As
    // there, the type may be the text '2'. The visible status is MiscCostStatus; LineStatus is
    // only carried along hidden.
    only: (row) => Number(row.main.LineType) === 2,
    columns: [
      hidden('ServiceLine.ServiceLineID'),
      card(0, 'ServiceLine.ProductNo', 'Item number'),
      shown('ServiceLine.ServiceLineNumber', 'Line'),
      card(1, 'ServiceLine.ProductName', 'Name'),
      card(2, 'ServiceLine.UsedQty', 'Quantity', decimal),
      card(2, 'ServiceLine.SalesPrice', 'Price per unit in EUR', decimal),
      hidden('ServiceLine.QtyBasicUnitCODE', { codes: codeGroups.unit }),
      card(3, 'ServiceLine.MiscCostStatus', 'Status', { codes: codeGroups.costStatus }),
      ...allHidden('ServiceLine', 'LineType LineStatus ProductID ServiceAssignmentID'),
      ...requests,
    ],
  },
  meters: {
    id: filterGroup(5),
    mainTable: 'EquipmentMeter',
    rowLink: RowLinks.assignmentMeterReading,
    by: { 'EquipmentMeter.EquipmentID': 'P2' },
    columns: [
      hidden('EquipmentMeter.EquipmentMeterID'),
      card(0, 'EquipmentMeter.MeterIdentifier', 'Meter'),
      card(1, 'EquipmentMeterDescription.Description', 'Description'),
      hidden('EquipmentMeter.MeterValueSinceNew', decimal),
      card(2, 'EquipmentMeter.LastMeterReadingValue', 'Reading', decimal),
      card(3, 'EquipmentMeter.LastMeterReadingDATE', 'Read on'),
      card(3, 'MeterIdentifierExtended.MeterUsage', 'Usage', { type: 0 }),
      hidden('MeterIdentifierExtended.NumberOfDecimals'),
      hidden('EquipmentMeter.EquipmentID'),
    ],
  },
  inspection: {
    id: filterGroup(6),
    mainTable: 'ServiceAssignmentElementValue',
    rowLink: 'Inspection Tasks',
    by: { 'ServiceAssignmentElement.ServiceAssignmentID': 'P0' },
    only: isInForce,
    // The notices about an inspection name it by these two.
    columns: ofInspection(
      hidden('ServiceAssignmentElement.ElementNumber'),
      card(2, 'ServiceAssignmentElement.InspectionIdentity', 'Inspection'),
    ),
  },
  safety: {
    id: filterGroup(7),
    mainTable: 'ServiceAssignmentElementValue',
    rowLink: RowLinks.reportSafetyInspectionLines,
    by: { 'ServiceAssignmentElement.ServiceAssignmentID': 'P0' },
    // A task belongs here if its check list names a skill: null, undefined and an empty text all
    // count as no skill. The `inspection` list asks only for isInForce, so a safety task that
    // passes here passes there as well. isInForce looks for one status alone, which means that a
    // row without any status counts as in force.
    only: (row) => isInForce(row) && Boolean(row.value('ServiceCheckList.InspectionSkillCODE')),
    columns: [
      ...ofInspection(...allHidden('ServiceAssignmentElement', 'ElementNumber InspectionIdentity')),
      ...allHidden('ServiceAssignmentElementValue', 'PrimaryKey Remark UpdateDATE'),
      ...allHidden('ServiceAssignmentElement', 'PrimaryKey'),
      ...allHidden('ServiceCheckList', 'InspectionSkill InspectionSkillCODE'),
      hidden('ServiceCheckListTask.ExpectedValue'),
    ],
  },
  log: {
    id: filterGroup(8),
    mainTable: 'ServiceAssignmentTime',
    rowLink: RowLinks.safetyCheckEventLog,
    by: { 'ServiceAssignmentTime.ServiceAssignmentID': 'P0' },
    orderBy: 'ServiceAssignmentTime.UpdateDATE',
    // All of it may have happened within a minute: the way there, the safety check, the work.
    amongEqual: ({ main: { Status } }) =>
      Status === StatusType.SafetyCheck
        ? StatusType.WorkStarted - 0.5
        : Math.min(Number(Status), StatusType.WorkStarted),
    columns: [
      hidden('ServiceAssignmentTime.ServiceAssignmentTimeID'),
      card(0, 'ServiceAssignmentTime.Status', 'Status'),
      card(1, 'ServiceAssignmentTime.UpdateDATE', 'Since'),
    ],
  },
  orderNotes: {
    id: filterGroup(9),
    mainTable: 'Note',
    rowLink: null,
    isClosed: true,
    by: { 'Note.ServiceAssignmentID': 'P0' },
    columns: [hidden('Note.NoteID'), card(0, 'OrderNotes', 'Order notes', { from: 'Note.TextData' })],
  },
  equipmentNotes: {
    id: filterGroup(10),
    mainTable: 'Note',
    rowLink: null,
    isClosed: true,
    by: { 'Note.EquipmentID': 'P2' },
    columns: [hidden('Note.NoteID'), card(0, 'EquipmentNotes', 'Equipment notes', { from: 'Note.TextData' })],
  },
  history: {
    id: filterGroup(11),
    mainTable: 'ServiceAssignment',
    rowLink: RowLinks.serviceAssignmentHistory,
    by: { 'ServiceAssignment.EquipmentID': 'P2' },
    only: isPastJob,
    orderBy: 'ServiceAssignment.AssignmentPlannedStartDATE DESC',
    columns: [
      hidden('ServiceAssignment.ServiceAssignmentID'),
      card(0, 'ServiceOrderHead.OrderNumber', 'Work order'),
      card(0, 'ServiceAssignment.ServiceAssignmentNumber', 'Operation'),
      card(1, 'ServiceAssignment.Description', 'Description'),
      card(2, 'ServiceAssignment.AssignmentPlannedStartDATE', 'Planned start'),
      hidden('ServiceAssignmentElement.ServiceAssignmentElementID'),
      card(3, 'ServiceAssignmentElement.Status', 'Status'),
      hidden('ServiceAssignmentElement.EmployeeNumber'),
    ],
  },
  asBuiltMeters: {
    id: filterGroup(12),
    mainTable: 'AsBuiltStructureMeters',
    rowLink: RowLinks.asBuiltMeterReading,
    by: { 'AsBuiltStructureMeters.MainEquipmentID': 'P2' },
    columns: [
      hidden('AsBuiltStructureMeters.AsBuiltStructureMetersID'),
      card(0, 'AsBuiltStructureMeters.Position', 'Position'),
      card(0, 'AsBuiltStructureMeters.MeterIdentifier', 'Meter'),
      card(3, 'AsBuiltStructureMeters.ComponentProductNo', 'Part'),
      card(3, 'AsBuiltStructureMeters.ComponentSerialNumber', 'Serial number'),
      hidden('AsBuiltStructureMeters.MeterValueSinceNew', decimal),
      card(1, 'AsBuiltStructureMeters.LastMeterReadingValue', 'Reading', decimal),
      card(2, 'MeterIdentifierExtended.MeterUsage', 'Usage', { type: 0 }),
      hidden('MeterIdentifierExtended.NumberOfDecimals'),
    ],
  },
} satisfies Readonly<Record<string, ListDefinition>>;

/** The time reports of the technician, on all assignments. */
export const timeLog: ListDefinition = {
  id: filterGroup(13),
  mainTable: 'ServiceAssignmentReportedTime',
  rowLink: RowLinks.timeReport,
  // There is no `by` here, so this test alone keeps out the reports of other people. The `time`
  // list works the other way round: it is tied to one assignment and shows its reports whoever
  // made them. The parts below narrow the result further: a report of this technician with Status
  // 20 is under both 'All' and 'Waiting for approval', one with another status only under 'All'.
  only: (row, user) => row.main.TechnicianCRMUserID === user.PrimaryKey,
  orderBy: 'ServiceAssignmentReportedTime.TransactionDATE DESC',
  parts: [
    { id: filterGroup(113), name: 'All' },
    { id: filterGroup(213), name: 'Waiting for approval', where: { Status: 20 } },
  ],
  columns: timeColumns(
    card(0, 'ServiceAssignment.Description', 'Description'),
    card(1, 'ServiceOrderHead.OrderNumber', 'Work order'),
    card(1, 'ServiceAssignment.ServiceAssignmentNumber', 'Operation'),
    card(1, 'Account.Name1', 'Customer'),
  ),
};
