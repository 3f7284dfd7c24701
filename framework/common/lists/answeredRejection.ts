import type { FilterLayoutResponse, FilterRow } from '../records/lists';

const REASONS: readonly string[] = [
  'ServiceAssignmentReportedTime.RejectionReasonCODE',
  'ServiceAssignmentReportedTime.RejectionReasonText',
];

/**
 * The row of a time report. Once it is to be handed in again, it does not say any more why it was rejected. The technician is still
 * at work on a draft.
 */
export function withoutAnsweredRejection(
  row: FilterRow,
  { ColumnList }: Pick<FilterLayoutResponse, 'ColumnList'>,
): FilterRow {
  if (!row.IsToBeHandedIn || row.IsDraft) return row;
  const reasons = ColumnList.filter(({ ColumnName }) => REASONS.includes(ColumnName));
  const orders = reasons.map(({ ColumnOrder }) => ColumnOrder);
  return {
    ...row,
    Row: row.Row.map((cell) => (orders.includes(cell.ColumnOrder) ? { ...cell, Value: null } : cell)),
  };
}
