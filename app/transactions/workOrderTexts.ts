import { isNumbered } from 'tavrin-common/common/entities/isNumbered';
import { jobName } from 'tavrin-common/common/entities/jobNumber';
import { FilterUtils } from 'tavrin-common/common/lists/FilterUtils';
import type { FilterLayoutResponse, FilterRow } from 'tavrin-common/common/records/lists';
import type { ColumnName } from 'tavrin-common/common/records/tables';
import type { TransactionRow } from 'tavrin-common/common/records/transactions';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';

const NUMBERS = [
  'ServiceOrderHead.OrderNumber',
  'ServiceAssignment.ServiceAssignmentNumber',
  'ServiceAssignmentElement.ElementNumber',
] as const;

/** The first "ServiceAssignmentID" at any depth of a change's records. */
function assignmentIdIn(data: unknown): string | undefined {
  if (typeof data !== 'object' || !data) return undefined;
  for (const [name, value] of Object.entries(data)) {
    const found = name === 'ServiceAssignmentID' && value ? String(value) : assignmentIdIn(value);
    if (found) return found;
  }
  return undefined;
}

/** Received goods belong to no job. They are named by their own order, as the server's log names them. */
function orderOfGoods({ DataMap }: TransactionRow): string {
  const line = DataMap?.PackageLine ?? DataMap?.PurchaseOrderLine ?? DataMap?.DistributionOrderLine;
  return [line?.OrderNumber, line?.LineNumber].filter(Boolean).join('-');
}

/** Names the job of each row that does not know its order, as the agenda does: "4711-10", with " (20)" for a line. */
export function addWorkOrderDetails(
  rows: readonly TransactionRow[],
  agenda: readonly FilterRow[] | null,
  layout: FilterLayoutResponse | null,
): TransactionRow[] {
  const cell = (job: FilterRow, column: ColumnName): string =>
    String(FilterUtils.getValueFromFilterRow(layout, job, column) ?? '');
  const nameOf = (job: FilterRow): string =>
    jobName(
      NUMBERS.map((column) => cell(job, column)),
      cell(job, 'ServiceAssignment.Description'),
    );
  return rows.map((row) => {
    // A row of the server has no records, and its text is whole.
    if (row.Assignment && (row.OrderNumber || !row.DataMap)) return row;
    const id = assignmentIdIn(row.DataMap) ?? row.ServiceAssignmentID;
    const isOwn = (job: FilterRow) =>
      StringUtils.equalsIgnoreCase(cell(job, 'ServiceAssignment.ServiceAssignmentID'), id);
    const job = id ? agenda?.find(isOwn) : undefined;
    const line = isNumbered(row.ServiceLineNumber) ? ` (${row.ServiceLineNumber})` : '';
    return { ...row, Assignment: job ? nameOf(job) + line : orderOfGoods(row) };
  });
}
