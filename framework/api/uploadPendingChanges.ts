import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { CachedTransaction } from '../common/records/uploads';
import { QmListenerService } from '../services/QmListenerService';
import { SyncPointStore } from '../stores/SyncPointStore';
import { ServiceAssignmentEntityUtils } from './ServiceAssignmentEntityUtils';
import { dueChanges } from './upload/due';
import { sendWaitingRequests } from './upload/waitingRequests';

type Changes = readonly CachedTransaction[];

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
