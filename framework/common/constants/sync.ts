import { keySet, type ValueOf } from './keySet';

/** Where a record's last change is on its way to the server. */
export const EntitySyncStatus = {
  noEntityStatus: 'NO_ENTITY_STATUS',
  cachedWithoutStatusDisplay: 'CACHED_WITHOUT_STATUS_DISPLAY',
  cached: 'CACHED',
  cachedNew: 'CACHED_NEW',
  cachedServiceReport: 'CACHED_SERVICE_REPORT',
  cachedServiceReportFailed: 'CACHED_SERVICE_REPORT_FAILED',
  qmSyncInProgress: 'QM_SYNC_IN_PROGRESS',
  qmEventSyncedWithSuccess: 'QM_SYNC_WITH_SUCCESS',
  qmSyncStoppedSinceError: 'QM_SYNC_STOPPED_SINCE_ERROR',
  qmStoppedSinceTimeout: 'QM_SYNC_STOPPED_SINCE_TIMEOUT',
} as const;
export type EntitySyncStatus = ValueOf<typeof EntitySyncStatus>;

/** The event id of a change that is not queued yet. */
export const NO_EVENT_ID = 'NO_EVENT_ID';

export const WebApiModes = {
  UPDATE: 0,
  SAVE: 1,
  UPDATE_WITHOUT_CACHE: 2,
  SAVE_WITHOUT_CACHE: 3,
  DELETE: 4,
} as const;
export type WebApiModes = ValueOf<typeof WebApiModes>;

/** How a file gets into the queued request that uploads it. */
export const InterceptorTypes = keySet('KABRO_FILE_TO_BASE64', 'KABRO_FILE_TO_ATTACHED');
export type InterceptorTypes = ValueOf<typeof InterceptorTypes>;

const named = <const Id extends string, const Name extends string>(id: Id, name: Name) =>
  ({ id, value: name, description: name }) as const;

export const TransactionStatus = {
  all: named('0', 'All'),
  created: named('1', 'Created'),
  sent: named('2', 'Sent'),
  completed: named('3', 'Completed'),
  failed: named('4', 'Failed'),
  resent: named('5', 'Resent'),
  cancelled: named('6', 'Cancelled'),
  pending: named('7', 'Pending'),
  corrected: named('8', 'Corrected'),
} as const;
export type TransactionStatus = ValueOf<typeof TransactionStatus>;

export const TransactionQueueStatus = {
  all: { id: '0', value: 'All', description: 'All' },
  inProgress: { id: '1', value: 'InProgress', description: 'In Progress' },
  queued: { id: '2', value: 'Queued', description: 'Queued' },
  forResending: { id: '3', value: 'ForResending', description: 'For Resending' },
} as const;
export type TransactionQueueStatus = ValueOf<typeof TransactionQueueStatus>;
/** How a change that the technician keeps as a draft is called among the unsent ones. */
export const DRAFT_REQUEST = 'Draft';

/** Kinds with the value "0" differ by name only. */
export const TransactionType = {
  None: { Value: '0', Name: 'None' },
  AddMaterial: { Value: '1', Name: 'Add Material' },
  ChangeMaterial: { Value: '2', Name: 'Change Material' },
  DeleteMaterial: { Value: '3', Name: 'Delete Material' },
  AddMiscCost: { Value: '4', Name: 'Add Misc Cost' },
  ChangeMiscCost: { Value: '5', Name: 'Change Misc Cost' },
  DeleteMiscCost: { Value: '6', Name: 'Delete Misc Cost' },
  AddLabor: { Value: '7', Name: 'Add Labor' },
  AddTravel: { Value: '8', Name: 'Add Travel' },
  AddWorkOrder: { Value: '9', Name: 'Add Work Order' },
  AddWorkRequest: { Value: '10', Name: 'Add Work Request' },
  AddOperation: { Value: '11', Name: 'Add Operation' },
  ChangeStatus: { Value: '12', Name: 'Change Status' },
  RescheduleOperation: { Value: '13', Name: 'Reschedule Operation' },
  CompleteOperation: { Value: '14', Name: 'Complete Operation' },
  AddServiceReport: { Value: '15', Name: 'Add Service Error Report' },
  AddMeterReading: { Value: '16', Name: 'Add Meter Reading' },
  RejectOperation: { Value: '17', Name: 'Reject Operation' },
  ReassignOperation: { Value: '18', Name: 'Reassign Operation' },
  ChangeInspection: { Value: '19', Name: 'Change Inspection' },
  UpdateServiceReport: { Value: '20', Name: 'Update Service Error Report' },
  TransferByOPNO: { Value: '21', Name: 'Transfer By OPNO' },
  ChangePOLine: { Value: '22', Name: 'Change PO Line' },
  AddDOLine: { Value: '23', Name: 'Change DO Line' },
  AddPackageLine: { Value: '24', Name: 'Add Package Line' },
  UpdateAssignmentMeter: { Value: '25', Name: 'Update Assignment Meter' },
  UpdateEquipmentMeter: { Value: '26', Name: 'Update Equipment Meter' },
  UpdateServiceRepairNotebook: { Value: '27', Name: 'Update Service Repair Notebook' },
  UpdateServiceReportStatus: { Value: '0', Name: 'Update Service Report Status' },
  PrintWorkOrder: { Value: '0', Name: 'Print Work Order' },
  PrintQuotation: { Value: '0', Name: 'Print Quotation' },
  PrintErrorReport: { Value: '0', Name: 'Print Error Report' },
  PrintOrderConfirmation: { Value: '0', Name: 'Print Order Confirmation' },
  PrintInvoiceProposal: { Value: '0', Name: 'Print Invoice Proposal' },
  PrintInvoice: { Value: '0', Name: 'Print Invoice' },
  Opportunity: { Value: '0', Name: 'Add Opportunity' },
  UpdateAsBuiltStructureMeters: { Value: '31', Name: 'Update As Built Structure Meters' },
  AsBuiltRemove: { Value: '32', Name: 'As Built Remove' },
  AsBuiltInstall: { Value: '33', Name: 'As Built Install' },
  AddTimeTransaction: { Value: '36', Name: 'Add Time Transaction' },
  UpdateTimeTransaction: { Value: '37', Name: 'Update Time Transaction' },
  DeleteTimeTransaction: { Value: '38', Name: 'Delete Time Transaction' },
  CustomerServiceAssignmentDocument: { Value: '0', Name: 'Update assignment with customer sign off' },
  TechnicianServiceAssignmentDocument: { Value: '0', Name: 'Update assignment with technician sign off' },
  CustomerSignature: { Value: '0', Name: 'Upload customer signature in KABRO' },
  TechnicianSignature: { Value: '0', Name: 'Upload technician signature in KABRO' },
  UpdateMCO: { Value: '43', Name: 'Update MCO' },
  // Requests that change no record
  CancelTransaction: { Value: '0', Name: 'Cancel Transaction' },
  ResendTransaction: { Value: '0', Name: 'Resend Transaction' },
  ConfirmReplaced: { Value: '0', Name: 'Confirm Replaced Work' },
  ConfirmRescinded: { Value: '0', Name: 'Confirm Rescinded Work' },
  ConfirmDeallocation: { Value: '0', Name: 'Confirm Work Taken Away' },
  AddDocument: { Value: '0', Name: 'Add Document' },
  DeleteDocument: { Value: '0', Name: 'Delete Document' },
  AddSafetyCheckLog: { Value: '0', Name: 'Add Safety Check Log' },
  ClearInspection: { Value: '0', Name: 'Clear Inspection' },
} as const;
export type TransactionType = ValueOf<typeof TransactionType>;

const CREATIONS: readonly unknown[] = [
  TransactionType.AddWorkOrder.Value,
  TransactionType.AddWorkRequest.Value,
  TransactionType.AddOperation.Value,
];
/** Whether the request of that kind (`Value` of a `TransactionType`) makes new work. */
export const makesNewWork = (transactionType: unknown): boolean => CREATIONS.includes(transactionType);

const RESTATEMENTS: readonly unknown[] = [
  TransactionType.UpdateTimeTransaction,
  TransactionType.DeleteTimeTransaction,
  TransactionType.ChangeMiscCost,
  TransactionType.DeleteMiscCost,
  TransactionType.ChangeInspection,
].map(({ Value }) => Value);
/**
 * Whether the request of that kind says all of its record anew, so that one refused before is needed no more. Material, readings
 * and receipts are reported one by one, and without its creation nothing else of a record arrives.
 */
export const isRestatement = (transactionType: unknown): boolean => RESTATEMENTS.includes(transactionType);
