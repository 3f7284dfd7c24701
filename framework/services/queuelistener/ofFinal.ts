// Hours, costs and lines that the office has approved, closed or invoiced are final: what was entered before the technician
// could know that changes nothing any more.

import {
  asksForApproval,
  ServiceLineMiscCostStatuses as CostStatus,
  isTimeLineType,
  ServiceLineStatus as LineStatus,
  ServiceAssignmentReportedTimeStatus as TimeStatus,
} from '../../common/constants';
import { getString } from '../../common/facts/texts';
import { isRemoval } from '../../core/queue/sameRecord';
import type { Fields, Rule } from './departure';

interface FinalStatus {
  readonly column: string;
  /** The statuses that the office alone gives, lowest first. */
  readonly ofOffice: readonly number[];
  readonly deleted: number;
  /** The technician may still report on such a record, but not delete it. */
  readonly takesReports?: true;
}
const OF_COST: FinalStatus = {
  column: 'MiscCostStatus',
  ofOffice: [CostStatus.Submitted, CostStatus.Invoiced],
  deleted: CostStatus.Deleted,
};
export const FINAL: Readonly<Record<string, readonly FinalStatus[]>> = {
  ServiceAssignmentReportedTime: [
    { column: 'Status', ofOffice: [TimeStatus.Completed], deleted: TimeStatus.Deleted },
  ],
  ServiceMiscCostLine: [OF_COST],
  ServiceLine: [
    OF_COST,
    { column: 'LineStatus', ofOffice: [LineStatus.Closed], deleted: LineStatus.Deleted, takesReports: true },
  ],
};

/** What a request says that only hands the record in. */
const HANDS_IN: readonly string[] = [
  ...['PrimaryKey', 'ServiceAssignmentID', 'UpdateDATE', 'TransactionDATE', 'TimeReportMode'],
  ...['Status', 'LineStatus', 'MiscCostStatus', 'ForApproval', 'SubmitForApproval'],
];

/** Whether the office has all that was entered: it was only handed in, or has arrived, and its answer was lost. */
const saysNothingNew = (row: Fields, present: Fields): boolean =>
  Object.entries(row).every(
    ([column, value]) => HANDS_IN.includes(column) || String(value ?? '') === String(present[column] ?? ''),
  );

const statusIn = ({ column, deleted }: FinalStatus, record: Fields = {}): number =>
  Number(record[column]) === deleted ? 0 : Number(record[column] ?? 0);

/** Whether the office keeps the record. What is only submitted can still be deleted. */
const isKept = (status: FinalStatus, present: Fields): boolean =>
  statusIn(status, present) >= (status.ofOffice.at(-1) ?? 0);
/** Whether the office has given the record a final status since the technician saw it. */
const isOvertaken = (status: FinalStatus, present: Fields, seen: Fields | undefined): boolean =>
  !status.takesReports &&
  status.ofOffice.some((each) => statusIn(status, seen) < each && statusIn(status, present) >= each);

/** Ends a request about a record that has become final since it was queued. The office keeps one that was to be deleted. */
export const finalAtOffice: Rule = ({ event, rows: [row], own }) => {
  const statuses = FINAL[event.url.split('/')[1] ?? ''];
  const { change = {}, present, table = '' } = row ?? {};
  // Labour and travel are closed by whoever reports them.
  if (!statuses || !present || event.type === 'CREATE' || isTimeLineType(Number(present.LineType))) return {};
  const isDeletion =
    isRemoval(event) || statuses.some(({ column, deleted }) => Number(change[column]) === deleted);
  const isFinal = statuses.some((status) =>
    isDeletion
      ? isKept(status, present)
      : isOvertaken(status, present, own?.entityMap[table as 'ServiceLine']),
  );
  if (!isFinal) return {};
  if (isDeletion) return { ends: 'NOT_DELETED' };
  if (saysNothingNew(change, present)) return { ends: 'NEEDLESS' };
  const refusal = getString(
    'MessageBox_RecordFinal',
    'The office has approved this meanwhile. It stays as it is.',
  );
  return { ends: { refusal } };
};

/**
 * Has hours hand nothing in, once the technician has taken that back. The save that said so may leave too late: the office would
 * have them by then.
 */
export const handedInNoMore: Rule = ({ own, rows }) => {
  const report = own?.entityMap.ServiceAssignmentReportedTime;
  if (Number(rows[0]?.change.ForApproval) !== 1 || !report || asksForApproval(report)) return {};
  return { rows: rows.map((row) => ({ ...row, change: { ...row.change, ForApproval: 0 } })) };
};
