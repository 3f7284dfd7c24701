import { jobNumber } from 'tavrin-common/common/entities/jobNumber';
import { getValueListFromFilterRow, type Layout } from 'tavrin-common/common/lists/rowValues';
import type { FilterRow } from 'tavrin-common/common/records/lists';
import type { ColumnName } from 'tavrin-common/common/records/tables';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import type { ServiceAssignmentDetail } from './Batch';

type Field = Exclude<keyof ServiceAssignmentDetail, 'addressValue' | 'contactNumber'>;

/** The agenda's column for each field. "sad" is the list's alias for its second join of the documents. */
const COLUMNS: Readonly<Record<Field, ColumnName>> = {
  ServiceAssignmentID: 'ServiceAssignment.ServiceAssignmentID',
  Status: 'ServiceAssignmentElement.Status',
  OrderNumber: 'ServiceOrderHead.OrderNumber',
  AssignmentNumber: 'ServiceAssignment.ServiceAssignmentNumber',
  AccountID: 'Account.AccountID',
  ServiceAssignmentElementID: 'ServiceAssignmentElement.ServiceAssignmentElementID',
  CustomerGUVIdentifier: 'ServiceAssignmentDocument.GUVIdentifier',
  TechnicianGUVIdentifier: 'sad.GUVIdentifier',
  ServiceOrderHeadID: 'ServiceOrderHead.ServiceOrderHeadID',
  ServiceReportStatus: 'ServiceAssignment.ServiceReportStatus',
  RepairNotebookStatus: 'ServiceRepairNotebook.Status',
  TextData: 'ServiceRepairNotebook.TextData',
  InspectionIdentity: 'ServiceAssignmentElement.InspectionIdentity',
  InternalStatus: 'ServiceOrderHead.InternalStatus',
};

/** Finds a card's row. An assignment that was made on this device is also known by its queue. */
export const rowOfCard = (id: string, rows: readonly FilterRow[] | undefined): FilterRow | undefined =>
  rows?.find((row) =>
    [row.PrimaryKey, row.ParentQueueId].some((own) => StringUtils.equalsIgnoreCase(own, id)),
  );

/** Names an assignment in a message. */
export const labelOf = ({ OrderNumber, AssignmentNumber }: ServiceAssignmentDetail): string =>
  jobNumber([OrderNumber, AssignmentNumber], '-');

export const MultipleSelectionAPI = {
  /** Reads what the batches need from an assignment's row of the agenda; null when it has no row. */
  getServiceAssignmentDetail(
    serviceAssignmentID: string,
    filterList: readonly FilterRow[] | undefined,
    filterLayout: Layout | undefined,
  ): ServiceAssignmentDetail | null {
    const row = rowOfCard(serviceAssignmentID, filterList);
    const values = getValueListFromFilterRow(filterLayout, row, Object.values(COLUMNS));
    if (!values) return null;
    const fields = Object.entries(COLUMNS).map(([field, column]) => [field, values[column]]);
    return Object.fromEntries(fields);
  },
};
