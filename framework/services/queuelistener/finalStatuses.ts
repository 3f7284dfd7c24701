// Hours, costs and lines that the office has approved, closed or invoiced are final.
import {
  ServiceLineMiscCostStatuses as CostStatus,
  isPartType,
  ServiceLineStatus as LineStatus,
  ServiceAssignmentReportedTimeStatus as TimeStatus,
} from '../../common/constants';

type Fields = Readonly<Record<string, unknown>>;

interface FinalStatus {
  readonly column: string;
  /** From this status on, the record takes no change; absent where the technician may still report on it. */
  readonly approved?: number;
  /** From this status on, the record can't be deleted. */
  readonly kept: number;
  readonly deleted: number;
}
const { Submitted, Invoiced } = CostStatus;
const OF_COST = { column: 'MiscCostStatus', approved: Submitted, deleted: CostStatus.Deleted };
const { Completed } = TimeStatus;
const STATUSES: Readonly<Record<string, readonly FinalStatus[]>> = {
  ServiceAssignmentReportedTime: [
    { column: 'Status', approved: Completed, kept: Completed, deleted: TimeStatus.Deleted },
  ],
  ServiceMiscCostLine: [{ ...OF_COST, kept: Invoiced }],
  ServiceLine: [
    { ...OF_COST, kept: Submitted },
    { column: 'LineStatus', kept: LineStatus.Closed, deleted: LineStatus.Deleted },
  ],
};

/** Whether the table's records become final. */
export const becomesFinal = (table: string): boolean => table in STATUSES;

/** Whether a change says that the record is deleted. */
export const isDeleted = (table: string, change: Fields): boolean =>
  Boolean(STATUSES[table]?.some(({ column, deleted }) => Number(change[column]) === deleted));

const has =
  (step: 'approved' | 'kept') =>
  (table: string, record: Fields): boolean =>
    !isDeleted(table, record) &&
    Boolean(STATUSES[table]?.some((one) => Number(record[one.column]) >= (one[step] ?? Infinity)));
/** Whether the office keeps the record when it is to be deleted. */
export const isKept = has('kept');
const isClosed = has('approved');
/** Whether the record takes no change any more. More of a part can always be used or given back. */
export const isApproved = (table: string, record: Fields): boolean =>
  !isPartType(Number(record.LineType)) && isClosed(table, record);
