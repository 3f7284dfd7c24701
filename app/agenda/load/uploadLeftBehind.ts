import { announce } from 'tavrin-common/actions/announce';
import { finishReplacements } from 'tavrin-common/api/newwork/finishReplacement';
import { isToBeSent } from 'tavrin-common/api/upload/due';
import { uploadPendingChanges } from 'tavrin-common/api/uploadPendingChanges';
import { jobOf } from 'tavrin-common/common/cache/jobOf';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { StatusType, TransactionQueueStatus } from 'tavrin-common/common/constants';
import type { EntityUploadRecord } from 'tavrin-common/common/records/uploads';
import { steersWork, takenAway } from 'tavrin-common/services/assignments/takenAway';
import { listedJob } from '../../base/state/jobStatus';
import { hasPassedSyncPoints, isSyncPoint } from '../../status/syncPoints';
import { type AgendaLoad, textIn, unlistedJob } from './AgendaLoad';
import { handInCosts, handInTime } from './handInLate';

/**
 * The closing follows an approval, so it is the last thing that a stop of the app can leave behind. A service report has the
 * job's status in it too, but waits for the next one.
 */
const isAtSyncPoint = (change: EntityUploadRecord): boolean =>
  steersWork(change) &&
  (change.entityName === 'ServiceAssignment_Close' ||
    isSyncPoint(change.entityMap.ServiceAssignmentElement?.Status));

/**
 * Gives the jobs that have kept changes and no sync point to come. That is so of one that the server's list lacks, once the
 * server has said that it is still the technician's: at most what waits for it brings it a card.
 */
async function pastSyncPoints(load: AgendaLoad, traces: readonly EntityUploadRecord[]): Promise<string[]> {
  const jobs = new Set([...(await LocalCache.getAssignmentsWithKeptChanges()), ...traces.map(jobOf)]);
  return [...jobs].filter((job) => {
    const unlisted = unlistedJob(load, job);
    if (unlisted && unlisted.status === undefined) return false;
    return (unlisted && !load.areRowsKept) || hasPassedSyncPoints(job, load);
  });
}

/** Hands in what waits of a job if that is signed off. False: its costs are still to be handed in, and must not leave before. */
async function isHandedIn(load: AgendaLoad, assignmentID: string): Promise<boolean> {
  const { row, status } = listedJob(assignmentID, load);
  const unlisted = unlistedJob(load, assignmentID);
  const assignmentElementID = unlisted?.elementId ?? (row && textIn(load, row, 'elementId'));
  const isSignedOff = (unlisted?.status ?? status) === StatusType.WorkApprovedByCustomer;
  if (!assignmentElementID || !isSignedOff) return true;
  const job = { assignmentID, assignmentElementID };
  await announce('uploadLeftBehind - time', () => handInTime(job));
  const { ok } = await announce('uploadLeftBehind - costs', () => handInCosts(job));
  return ok;
}

/**
 * Finishes what the app was stopped in: replaces refused work, and uploads what was on its way to a queue and all changes of
 * work that had reached a sync point. After a load of the agenda it also uploads what was entered for work that has no sync
 * point to come. Work that is somebody else's by now is left to `settleDeallocatedWork`.
 */
export async function uploadLeftBehind(load?: AgendaLoad): Promise<void> {
  await finishReplacements();
  const traces = await LocalCache.getTracesOfUploads();
  const atSyncPoint = new Set(traces.filter(isAtSyncPoint).map(jobOf));
  const past = new Set(load && (await pastSyncPoints(load, traces)));
  // A kept list tells of no sign-off on another device.
  if (load && !load.areRowsKept) for (const job of past) if (!(await isHandedIn(load, job))) past.delete(job);
  // A status goes with the next one, unless its job has left the list.
  const isOverdue = (change: EntityUploadRecord): boolean =>
    past.has(jobOf(change)) &&
    isToBeSent(change) &&
    (!steersWork(change) || Boolean(load && unlistedJob(load, jobOf(change))));
  const isLeftBehind = (change: EntityUploadRecord): boolean =>
    (change.isBeingQueued || atSyncPoint.has(jobOf(change)) || isOverdue(change)) &&
    !takenAway.has(jobOf(change));
  if (!past.size && !traces.some(isLeftBehind)) return;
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
