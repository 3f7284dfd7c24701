type Cell = string | number | null;
type Column =
  | 'ServiceAssignmentID'
  | 'ServiceAssignmentElementID'
  | 'Status'
  | 'OrderNumber'
  | 'AssignmentNumber'
  | 'AccountID'
  | 'CustomerGUVIdentifier'
  | 'TechnicianGUVIdentifier'
  | 'ServiceOrderHeadID'
  | 'ServiceReportStatus'
  | 'RepairNotebookStatus'
  | 'TextData'
  | 'InspectionIdentity'
  | 'InternalStatus';

/** A selected assignment. They are kept in the order of selection; the first one is the reference of every batch. */
export interface ServiceAssignmentDetail extends Record<Column, Cell> {
  addressValue?: string;
  contactNumber?: string;
}

/** The assignments that a batch is for: those that were selected as it was tapped. */
export type Selection = readonly ServiceAssignmentDetail[];

export type BatchKind = 'CUSTOMER_SIGNATURE' | 'TECHNICIAN_SIGNATURE' | 'SERVICE_REPORT' | 'INSPECTION_TASKS';

/** Why a batch cannot be begun. `assignments` are named as "order-assignment". */
export type BatchRefusal =
  { reason: 'not allowed' | 'check failed' } | { reason: 'exists'; assignments: readonly string[] };

export interface BatchResult {
  done: readonly ServiceAssignmentDetail[];
  failed: readonly ServiceAssignmentDetail[];
}
