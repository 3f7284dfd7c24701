import { uploadPendingChanges } from 'tavrin-common/api/uploadPendingChanges';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { assignmentOf } from 'tavrin-common/common/cache/overtaking';
import { TransactionQueueStatus } from 'tavrin-common/common/constants';
import type { EntityUploadRecord } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { steersWork, takenAway } from 'tavrin-common/services/assignments/takenAway';
import { syncPoints } from '../../status/statusNames';

/**
 * The closing follows an approval, so it is the last thing that a stop of the app can leave behind. A service report has the
 * job's status in it too, but waits for the next one.
 */
const isSyncPoint = (change: EntityUploadRecord): boolean =>
  steersWork(change) &&
  (change.entityName === 'ServiceAssignment_Close' ||
    syncPoints().includes(ParseUtils.parseInt(change.entityMap.ServiceAssignmentElement?.Status)));

/** Gives the id of the change's job, or its own when it belongs to none. */
const jobOf = (change: EntityUploadRecord): string =>
  assignmentOf(change) || change.entityId.replace(/_.*/, '');

/**
 * Uploads what was on its way to a queue when the app was stopped, and all changes of work that had reached a sync point
 * by then. Work that is somebody else's by now is left to `settleDeallocatedWork`.
 */
export async function uploadLeftBehind(): Promise<void> {
  const traces = await LocalCache.getTracesOfUploads();
  const atSyncPoint = new Set(traces.filter(isSyncPoint).map(jobOf));
  const isLeftBehind = (change: EntityUploadRecord): boolean =>
    (change.isBeingQueued || atSyncPoint.has(jobOf(change))) && !takenAway.has(jobOf(change));
  if (!traces.some(isLeftBehind)) return;
  // The jobs are handed on in the order of their last changes, whatever those are.
  const kept = await LocalCache.retrieveCacheTransactions(-1, 0, TransactionQueueStatus.queued.id, 0, 0);
  const ids = new Set(
    kept
      .map(({ dataForCache }) => dataForCache)
      .filter(isLeftBehind)
      .map(jobOf),
  );
  if (ids.size) await uploadPendingChanges([...ids], ({ dataForCache }) => isLeftBehind(dataForCache));
}
