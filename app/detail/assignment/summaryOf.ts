/*
 * Builds the flat summary of an assignment from a list row, and can then replace its status with a
 * later one from the device. `COLUMNS` drives the named part; two of its columns, the order number
 * and the assignment number, each feed two fields. The `satisfies` check rejects a key that
 * `AssignmentSummary` lacks, but accepts any string as a column, so a misspelt column is not
 * caught there. Callers run `summaryOf` first, as `withLatestStatus` compares against the status
 * it found.
 */
import { convertFilterToJsonData, getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import type { FilterLayoutResponse, FilterRow } from 'tavrin-common/common/records/lists';
import type { AssignmentSummary } from '../../base/state/assignmentSummary';
import { latestStatus } from '../../base/state/jobStatus';

/** The summary's named fields, each with the column that it comes from. */
const COLUMNS = {
  serviceAssignmentID: 'ServiceAssignment.ServiceAssignmentID',
  serviceAssignment: 'ServiceOrderHead.OrderNumber',
  serviceAssignmentNumber: 'ServiceAssignment.ServiceAssignmentNumber',
  customerGuvIdentifier: 'ServiceAssignmentDocument.GUVIdentifier',
  techGuvIdentifiter: 'sad.GUVIdentifier',
  workOrderOperationNo: 'ServiceAssignment.ServiceAssignmentNumber',
  workOrderNo: 'ServiceOrderHead.OrderNumber',
  serviceAssignmentElementId: 'ServiceAssignmentElement.ServiceAssignmentElementID',
  noOfTransErrors: 'ServiceAssignment.NumberOfTransactionErrors',
  requestStatus: 'ORREXRequestTable.RequestStatus',
  updateStatusErrorMessage: 'ORREXResponseTable.ResponseErrorMessage',
  itemNumber: 'Product.ProductNo',
  serialNumber: 'ServiceAssignment.EquipmentSerialNumber',
  service: 'Service.Service',
  refOrderNumber: 'ServiceOrderHead.ReferenceOrderNumber',
  refOrderLineNumber: 'ServiceOrderHead.ReferenceOrderLineNumber',
  statusInNumeric: 'ServiceAssignmentElement.Status',
  equipmentOriginIdentity: 'Equipment.OriginIdentity',
  plannedStartDate: 'ServiceAssignment.AssignmentPlannedStartDATE',
  plannedFinishDate: 'ServiceAssignment.AssignmentPlannedFinishDATE',
  accountID: 'ServiceOrderHead.AccountID',
  internalOrderNumber: 'ServiceOrderHead.InternalOrderNumber',
  orderHeadId: 'ServiceOrderHead.ServiceOrderHeadID',
  acceptedStatusDate: 'ServiceAssignmentTime.UpdateDATE',
} as const satisfies Partial<Record<keyof AssignmentSummary, string>>;

/** Gives an assignment's list row as its summary, with the status that the row shows. */
export function summaryOf(layout: FilterLayoutResponse, row: FilterRow): AssignmentSummary {
  // Makes name and value pairs, for example `workOrderNo` with the row's
  // `ServiceOrderHead.OrderNumber`.
  const named = Object.entries(COLUMNS).map(([name, column]) => [
    name,
    getValueFromFilterRow(layout, row, column),
  ]);
  // The converted row is spread last, so it wins where it has a key of the same name. Fields that
  // `COLUMNS` does not list can come only from it.
  return { ...Object.fromEntries(named), ...convertFilterToJsonData(layout, row) };
}

/** Lays the last status that was set on this device over the row's, as far as that counts. */
export function withLatestStatus(summary: AssignmentSummary, own: number | undefined): AssignmentSummary {
  // `latestStatus` weighs the two statuses. If it gives 5, the result is a copy with
  // `statusInNumeric` 5; if it gives undefined or 0, the same summary object comes back. The
  // summary passed in is not changed either way.
  const latest = latestStatus(summary.statusInNumeric, own);
  return latest ? { ...summary, statusInNumeric: latest } : summary;
}
