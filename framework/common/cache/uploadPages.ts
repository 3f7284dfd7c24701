// The changes as the transaction viewer pages through them, newest first.
import { currentOwner } from '../../core/auth/owner';
import { SyncStatuses } from '../constants/syncStatuses';
import type { CachedTransaction } from '../records/uploads';
import { readRows, upper } from './cacheDatabase';
import { statusIn } from './cacheSchema';
import { IS_UNSENT, selectUploads, toCachedTransaction } from './uploadRows';

/** The condition for each id of a `TransactionQueueStatus`; any other id means all that is unsent. */
const FILTERS: Readonly<Record<string, string>> = {
  1: `status = 'QM_SYNC_IN_PROGRESS'`,
  2: statusIn(SyncStatuses.kept),
  3: statusIn(SyncStatuses.failed),
};

interface Selection {
  assignmentId?: string;
  filterId: string;
  /** The bounds of the save times in epoch ms; both 0 for none. */
  from: number;
  to: number;
}

/**
 * Builds the SQL and its bound values side by side, because the question marks are filled by
 * position. The status conditions bind nothing, so an empty list of values tells `count` that only
 * the status narrows the selection.
 */
function conditionOf({ assignmentId, filterId, from, to }: Selection): [string, (string | number)[]] {
  const parts: [string, (string | number)[]][] = [[FILTERS[filterId] ?? IS_UNSENT, []]];
  // Tested against undefined, not for truth: an empty id still adds the condition, and its second
  // half then keeps out changes without an assignment.
  if (assignmentId !== undefined)
    parts.push([`assignment_id = ? AND assignment_id <> ''`, [upper(assignmentId)]]);
  // Both bounds must be set: from 0 to 5000 adds no condition at all. BETWEEN includes both ends.
  if (from && to) parts.push(['saved_at BETWEEN ? AND ?', [from, to]]);
  return [parts.map(([sql]) => sql).join(' AND '), parts.flatMap(([, values]) => values)];
}

async function page(selection: Selection, pageSize: number, offset: number): Promise<CachedTransaction[]> {
  const [condition, values] = conditionOf(selection);
  // The plus sign makes SQLite look for the assignment instead of walking through all changes in their order.
  const date = selection.assignmentId === undefined ? 'saved_at' : '+saved_at';
  // Changes saved in the same millisecond are ordered by rowid, so that none of them shows up on
  // two pages or on none. The values follow the order of the question marks, after the owner that
  // `selectUploads` puts first.
  const uploads = await selectUploads(`${condition} ORDER BY ${date} DESC, rowid DESC LIMIT ? OFFSET ?`, [
    ...values,
    pageSize,
    offset,
  ]);
  return uploads.map(toCachedTransaction);
}
async function count(selection: Selection): Promise<number> {
  const [condition, values] = conditionOf(selection);
  const isByStatusAlone = values.length === 0;
  // Filter "2" with both times 0 binds no values and sums the ready counts; an assignment or a
  // period needs the rows themselves.
  const counted = isByStatusAlone
    ? 'sum(count) AS count FROM upload_count'
    : 'count(*) AS count FROM entity_upload';
  const [row] = await readRows<{ count: number | null }>(
    `SELECT ${counted} WHERE owner = ? AND ${condition}`,
    [currentOwner(), ...values],
  );
  // A sum over no rows gives one row with null, which means zero here.
  return row?.count ?? 0;
}

export const retrieveCacheTransactions = (
  pageSize: number,
  offset: number,
  filterId: string,
  from: number,
  to: number,
): Promise<CachedTransaction[]> => page({ filterId, from, to }, pageSize, offset);

export const retrieveCacheTransactionsCount = (filterId: string, from: number, to: number): Promise<number> =>
  count({ filterId, from, to });

export const retrieveCacheTransactionsWithServiceAssignmentID = (
  assignmentId: string,
  pageSize: number,
  offset: number,
  filterId: string,
  from: number,
  to: number,
): Promise<CachedTransaction[]> => page({ assignmentId, filterId, from, to }, pageSize, offset);

export const retrieveCacheTransactionsCountWithServiceAssignmentID = (
  assignmentId: string,
  filterId: string,
  from: number,
  to: number,
): Promise<number> => count({ assignmentId, filterId, from, to });
