import { LocalCache } from '../common/cache/LocalCache';
import { isWaiting } from '../common/cache/recordLife';
import { toCachedTransaction } from '../common/cache/uploadRows';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { hasNotesDue } from '../common/entities/news';
import type { CachedTransaction } from '../common/records/uploads';
import { QmListenerService } from '../services/QmListenerService';
import { TransactionService } from '../services/TransactionService';
import { SyncPointStore } from '../stores/SyncPointStore';
import { ServiceAssignmentEntityUtils } from './ServiceAssignmentEntityUtils';
import { sendWaitingRequests } from './upload/waitingRequests';

type Changes = readonly CachedTransaction[];

/** Whether a sync point has still to look at the change: also at work that has arrived without the notes that it was made with. */
const isDue = ({ dataForCache }: CachedTransaction): boolean =>
  isWaiting(dataForCache) || hasNotesDue(dataForCache);

/** Reads what is due. An assignment's own record, such as its report, need not name the assignment as its list's. */
export async function dueChanges(assignmentIds: readonly string[]): Promise<Changes> {
  const listed = await TransactionService.fetchCachedTransactionsOfMultipleAssignments(assignmentIds);
  const known = new Set(listed.map(({ entityId }) => entityId));
  const others = new Set(assignmentIds.map((id) => id.toUpperCase()).filter((id) => !known.has(id)));
  const own = await Promise.all([...others].map(LocalCache.getEntityUpload));
  return [...own.flatMap((record) => (record ? toCachedTransaction(record) : [])), ...listed].filter(isDue);
}

async function upload(assignmentIds: readonly string[], wanted: (change: CachedTransaction) => boolean) {
  dispatch('SYNC_ONGOING');
  try {
    // A record whose event was lost has to wait again before a later one is queued.
    await QmListenerService.finishCatchingUp();
    const unsent = await ServiceAssignmentEntityUtils.fetchPendingCache(
      (await dueChanges(assignmentIds)).filter(wanted),
    );
    await sendWaitingRequests();
    return unsent;
  } finally {
    // A sync point that was reached meanwhile has an upload of its own, which waits for this one.
    const isReachedAgain = SyncPointStore.isSyncPointReached() && !SyncPointStore.isSyncOngoing();
    dispatch('SYNC_POINT_ENDED');
    if (isReachedAgain) dispatch('SYNC_POINT_REACHED');
  }
}

let lastUpload: Promise<unknown> = Promise.resolve();

/**
 * Hands the waiting changes of these assignments to their queues, after the uploads that were asked for before. Gives
 * the changes that could not be queued, and go on waiting; drafts are not among them. Rejects when none could be read.
 */
export function uploadPendingChanges(
  assignmentIds: readonly string[],
  wanted: (change: CachedTransaction) => boolean = () => true,
): Promise<Changes> {
  const result = lastUpload.then(() => upload(assignmentIds, wanted));
  lastUpload = Promise.allSettled([result]);
  return result;
}
