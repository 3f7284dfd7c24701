import type { ValueOf } from './keySet';

/** Status of an assignment element. The server's own list spells 119 "ToBeReassigned": match by number. */
export const StatusType = {
  Rejected: 110,
  ToBeReasigned: 119,
  TechAllocated: 130,
  Dispatched: 131,
  Assigned: 140,
  TravelStarted: 141,
  TravelStopped: 142,
  ArrivedOnSite: 144,
  WorkStarted: 145,
  WorkStopped: 146,
  TravelBackStarted: 151,
  TravelBackStopped: 152,
  ArrivedOnDepot: 153,
  Deferred: 180,
  WorkCompleted: 189,
  WorkApprovedByCustomer: 190,
  CancelledNotification: 198,
  Cancelled: 199,
  Reset: 200,
  SafetyCheck: 201,
} as const;
export type StatusType = ValueOf<typeof StatusType>;

/** Whether the technician's time is running in this status: work or travel has started. */
export const isUnderWay = (status: number): boolean =>
  status === StatusType.WorkStarted || status === StatusType.TravelStarted;

/** Status of a `ServiceAssignment` record. */
export const OperationStatus = {
  Completed: 89,
  Finished: 90,
  CancelledNotification: 98,
  Cancelled: 99,
} as const;
export type OperationStatus = ValueOf<typeof OperationStatus>;

const LAST_OPEN_ORDER_STATUS = 80;
/** Whether the office has closed the work order with this status. */
export const isOrderClosed = (status: unknown): boolean => Number(status) > LAST_OPEN_ORDER_STATUS;

export const ServiceReportStatus = {
  Edit_Failed_ServiceReport: 1,
  Edit_Failed_RepairNotes: 2,
  Draft: 5,
  Preliminary: 10,
  Definite: 20,
  Printed: 30,
} as const;
export type ServiceReportStatus = ValueOf<typeof ServiceReportStatus>;

export const EquipmentStatus = {
  Preliminary: 10,
  Serviceable: 20,
  ServiceableRestricted: 30,
  Standby: 40,
  Spare: 50,
  Unserviceable: 80,
} as const;
export type EquipmentStatus = ValueOf<typeof EquipmentStatus>;

/** Material_LineType_3 is the line of a distribution order. */
export const ServiceLineTypes = {
  MiscCost: 2,
  Labor: 3,
  Travel: 4,
  Material_LineType_0: 10,
  Material_LineType_1: 11,
  Material_LineType_2: 12,
  Material_LineType_3: 13,
} as const;
export type ServiceLineTypes = ValueOf<typeof ServiceLineTypes>;

/** Whether a service line of this type reports time: labour or travel. */
export const isTimeLineType = (lineType: number): boolean =>
  lineType === ServiceLineTypes.Labor || lineType === ServiceLineTypes.Travel;

/** Whether a service line of this type is a part: anything that is ordered, used and given back. */
export const isPartType = (lineType: number): boolean =>
  lineType >= ServiceLineTypes.Material_LineType_0 && lineType <= ServiceLineTypes.Material_LineType_3;

/** A line may also stand at 0, not set yet, or 1, new in the cart. */
export const ServiceLineStatus = {
  Preliminary: 10,
  ItemDiscontinuedAndReplacementCond: 13,
  ItemDiscontinuedAtWarehouse: 14,
  Definite: 20,
  Approved: 25,
  MaterialIssueWithoutPickList: 30,
  ReqNotAlloc: 60,
  ReqAlloc: 70,
  ReqPickList: 80,
  Closed: 90,
  Deleted: 94,
} as const;
export type ServiceLineStatus = ValueOf<typeof ServiceLineStatus>;

export const ServiceLineMiscCostStatuses = {
  Draft: 0,
  Preliminary: 10,
  Reversed: 15,
  SubmittedForApproval: 20,
  Submitted: 30,
  Invoiced: 90,
  Deleted: 94,
} as const;
export type ServiceLineMiscCostStatuses = ValueOf<typeof ServiceLineMiscCostStatuses>;

export const ServiceAssignmentReportedTimeStatus = {
  Draft: 0,
  Split: 9,
  Preliminary: 10,
  Rejected: 15,
  ForApproval: 20,
  Completed: 90,
  Deleted: 99,
} as const;
export type ServiceAssignmentReportedTimeStatus = ValueOf<typeof ServiceAssignmentReportedTimeStatus>;

export const ServiceAssignmentReportedTimeLineTypes = {
  LaborByHours: 31,
  LaborByStartStop: 32,
  TravelByHours: 41,
  TravelByStartStop: 42,
} as const;
export type ServiceAssignmentReportedTimeLineTypes = ValueOf<typeof ServiceAssignmentReportedTimeLineTypes>;

/** Whether a time report has one of the line types of labour and travel, and so counts in their totals. */
export const isLaborOrTravel = (lineType: number): boolean =>
  Object.values<number>(ServiceAssignmentReportedTimeLineTypes).includes(lineType);

/** Whether a time report of this line type gives hours, and no start and finish. */
export const isByHours = (lineType: number): boolean =>
  lineType === ServiceAssignmentReportedTimeLineTypes.LaborByHours ||
  lineType === ServiceAssignmentReportedTimeLineTypes.TravelByHours;

/** Whether a time report has a start and no finish yet. */
export const isRunningReport = (report: {
  readonly TimeReportLineType?: unknown;
  readonly ActualFinishDATE?: unknown;
}): boolean => !isByHours(Number(report.TimeReportLineType)) && !report.ActualFinishDATE;

/** Whether the technician hands a time report in. One that runs is handed in once it has its finish. */
export const asksForApproval = (
  report: Parameters<typeof isRunningReport>[0] & { readonly ForApproval?: unknown },
): boolean => Number(report.ForApproval) === 1 && !isRunningReport(report);

/** Whether the technician hands in a time report that is not the office's yet: it will be once that is sent. */
export const isToBeHandedIn = (
  report: Parameters<typeof asksForApproval>[0] & { readonly Status?: unknown },
): boolean =>
  asksForApproval(report) && Number(report.Status) < ServiceAssignmentReportedTimeStatus.ForApproval;

export const ServiceAssignmentReportedTimeInjuryFreeFlags = {
  Blank: 0,
  Yes: 1,
  No: 2,
} as const;
export type ServiceAssignmentReportedTimeInjuryFreeFlags = ValueOf<
  typeof ServiceAssignmentReportedTimeInjuryFreeFlags
>;

export const ServiceAssignmentDocumentTypes = {
  CUSTOMER_SIGNATURE: 1,
  TECHNICIAN_SIGNATURE: 2,
} as const;
export type ServiceAssignmentDocumentTypes = ValueOf<typeof ServiceAssignmentDocumentTypes>;

export const ReferenceOrderCategory = {
  Other: 0,
  ManufacturingOrder: 1,
  PurchaseOrder: 2,
  CustomerOrder: 3,
  RequisitionOrder: 4,
  DistributionOrder: 5,
  WorkOrder: 6,
  ServiceOrder: 7,
  ProjectOrder: 8,
  ClaimOrder: 9,
} as const;
export type ReferenceOrderCategory = ValueOf<typeof ReferenceOrderCategory>;

export const AsBuiltTransactionCodes = {
  Remove: 2,
  Install: 3,
} as const;
export type AsBuiltTransactionCodes = ValueOf<typeof AsBuiltTransactionCodes>;

/** Format of an equipment attribute. */
export const ValueFormatTypes = {
  Alphanumeric: 1,
  Numeric: 2,
  Date: 3,
  Text: 4,
} as const;
export type ValueFormatTypes = ValueOf<typeof ValueFormatTypes>;

export const CodeDisplayOptions = {
  GlobalCodeAndDescription: 0,
  GlobalCodeOnly: 1,
  DescriptionOnly: 2,
} as const;
export type CodeDisplayOptions = ValueOf<typeof CodeDisplayOptions>;

export const TimeReportingPriorToOperationCompletionTypes = {
  NO_STOP: 0,
  USE_RUNTIME: 1,
  STOP_TECH: 2,
} as const;
export type TimeReportingPriorToOperationCompletionTypes = ValueOf<
  typeof TimeReportingPriorToOperationCompletionTypes
>;

/** The server's `AllowParallelOperation`. */
export const ReportingSettingConstants = {
  NOT_ALLOWED_PARALLEL_OPERATION: 0,
  ALLOWED_PARALLEL_OPERATION: 1,
  CANCEL_ALL_STARTED_OPERATION_AND_START_CURRENT: 2,
} as const;
export type ReportingSettingConstants = ValueOf<typeof ReportingSettingConstants>;

/** An item with this lot control has a serial number. */
export const LotControlType = { lotControl2: 2 } as const;

export const ApplicationTypes = {
  NONE: -1,
  HUX: 1,
  HUX_ZOQ: 2,
  FIELD_SERVICE: 4,
  HUX_ZOQ_FIELD_SERVICE: 6,
} as const;
export type ApplicationTypes = ValueOf<typeof ApplicationTypes>;
export const Enumerations = { applicationType: ApplicationTypes } as const;

const statusNames = new Map<number, string>(
  Object.entries(StatusType).map(([name, status]) => [status, name]),
);

/** The member of `StatusType` with that number. */
export const statusTypeName = (status: number): keyof typeof StatusType | undefined =>
  statusNames.get(status) as keyof typeof StatusType | undefined;
