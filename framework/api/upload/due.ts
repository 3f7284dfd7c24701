// What the next sync point has to look at. How it is sent is a matter of `senders.ts`, which the first cards do without.
import { LocalCache } from '../../common/cache/LocalCache';
import { isWaiting } from '../../common/cache/recordLife';
import { toCachedTransaction } from '../../common/cache/uploadRows';
import { hasNotesDue } from '../../common/entities/news';
import { isHeldBack } from '../../common/entities/standing';
import type { CachedTransaction, EntityUploadRecord } from '../../common/records/uploads';
import { TransactionService } from '../../services/TransactionService';

/** Whether a sync point sends the change. Drafts stay, and so does what has been sent as it is. */
export function isToBeSent(change: EntityUploadRecord): boolean {
  // The notes that a new assignment was made with follow once the server has that.
  if (!isWaiting(change)) return hasNotesDue(change);
  return change.isRemoved || !isHeldBack(change.entityName, change.entityMap);
}

/** Whether a sync point has still to look at the change: also at work that has arrived without the notes that it was made with. */
const isDue = ({ dataForCache }: CachedTransaction): boolean =>
  isWaiting(dataForCache) || hasNotesDue(dataForCache);

/** Reads what is due. An assignment's own record, such as its report, need not name the assignment as its list's. */
export async function dueChanges(assignmentIds: readonly string[]): Promise<readonly CachedTransaction[]> {
  const listed = await TransactionService.fetchCachedTransactionsOfMultipleAssignments(assignmentIds);
  const known = new Set(listed.map(({ entityId }) => entityId));
  const others = new Set(assignmentIds.map((id) => id.toUpperCase()).filter((id) => !known.has(id)));
  const own = await Promise.all([...others].map(LocalCache.getEntityUpload));
  return [...own.flatMap((record) => (record ? toCachedTransaction(record) : [])), ...listed].filter(isDue);
}
