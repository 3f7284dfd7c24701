/*
 * Ties the short names that the agenda's code uses to the full column names in the server's
 * layouts. textIn passes the full name to the row lookup, and assignAllocated compares it with the
 * layout's ColumnName by strict equality, so spelling and case must stay as they are. A column
 * missing from the layout reads as empty text in textIn.
 */
import { PLANNED_START } from '../base/state/agendaColumns';

/** The columns of the agenda's list that the app reads by name. A server's layout may lack any of them. */
export const COLUMN = {
  assignmentId: 'ServiceAssignment.ServiceAssignmentID',
  operationNumber: 'ServiceAssignment.ServiceAssignmentNumber',
  operationStatus: 'ServiceAssignment.Status',
  newAssignment: 'ServiceAssignment.NewVersion',
  description: 'ServiceAssignment.Description',
  plannedStart: PLANNED_START,
  address: 'ServiceOrderHeadAddress.Address',
  plannedFinish: 'ServiceAssignment.AssignmentPlannedFinishDATE',
  equipmentId: 'ServiceAssignment.EquipmentID',
  warranty: 'ServiceAssignment.WarrantyIndicator',
  requestId: 'ORREXRequestTable.ORREXRequestTableID',
  requestStatus: 'ORREXRequestTable.RequestStatus',
  errorCount: 'ServiceAssignment.NumberOfTransactionErrors',
  elementId: 'ServiceAssignmentElement.ServiceAssignmentElementID',
  status: 'ServiceAssignmentElement.Status',
  statusDate: 'ServiceAssignmentElement.StatusChangeDATE',
  newElement: 'ServiceAssignmentElement.NewVersion',
  acceptedDate: 'ServiceAssignmentTime.UpdateDATE',
  orderId: 'ServiceOrderHead.ServiceOrderHeadID',
  orderNumber: 'ServiceOrderHead.OrderNumber',
  internalOrderNumber: 'ServiceOrderHead.InternalOrderNumber',
  orderStatus: 'ServiceOrderHead.Status',
  accountId: 'ServiceOrderHead.AccountID',
  contactId: 'ServiceOrderHead.ContactID',
  joinedEquipmentId: 'Equipment.EquipmentID',
  equipmentOrigin: 'Equipment.OriginIdentity',
  customerSignature: 'ServiceAssignmentDocument.GUVIdentifier',
  technicianSignature: 'sad.GUVIdentifier',
} as const;
/**
 * Derived from the keys, so a misspelled short name fails the type check, and a new entry above is
 * accepted without a change here.
 */
export type Column = keyof typeof COLUMN;
