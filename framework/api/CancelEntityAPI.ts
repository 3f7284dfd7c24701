import { upper } from '../common/cache/cacheDatabase';
import { LocalCache } from '../common/cache/LocalCache';
import { metersReadOn, readOn } from '../common/cache/sharedRecords';
import { ZelkUtils } from '../common/device/ZelkUtils';
import type { EntityUploadRecord } from '../common/records/uploads';
import { zelk } from '../core/zelk';
import { calledOffTasks } from '../services/assignments/calledOffTasks';
import { confirmedNotices } from '../services/assignments/confirmedNotices';
import { CancelTransactionService } from '../services/CancelTransactionService';
import { WebAPIExecutor } from '../services/WebAPIExecutor';
import { discardChanges, unsentChangesOf } from './cancel/discardChanges';
import { isLostWith } from './cancel/isLostWith';
import { isNoticeAnswered } from './cancel/newVersions';
import { withdrawWork } from './cancel/newWork';

/** The keys of an element's inspection values. */
type Values = readonly string[] | null | undefined;

// The changes are deleted before the server is told: killed in between, the notice comes again. The other way round,
// changes of work that is gone would stay, and be sent. What was reported on the work stays: the technician is asked about
// that once the agenda has lost the job, and finds it in the new version of one that he keeps.

/**
 * Deletes a job's changes of work that is closed, gone or replaced, those under way too: posted again after the cancellation,
 * they would count after all.
 */
async function discardOld(entityIds: readonly string[], assignmentId: string): Promise<void> {
  const jobId = upper(assignmentId);
  await discardChanges(entityIds, jobId);
  const ids = new Set(entityIds.map(upper));
  for (const { events } of await zelk.queue.getCurrentState())
    for (const { eventId, carries } of events)
      if (carries.length && carries.every((save) => ids.has(save.id) && (readOn(save) ?? jobId) === jobId))
        await ZelkUtils.deleteEventFromQueue(eventId);
}
const idsOf = (changes: readonly EntityUploadRecord[]): string[] => changes.map(({ entityId }) => entityId);

async function giveUpAssignment(assignmentId: string, hasNewVersion: boolean): Promise<void> {
  if (hasNewVersion && (await isNoticeAnswered('ServiceAssignment', assignmentId))) return;
  const changes = await unsentChangesOf(assignmentId);
  await discardOld(idsOf(changes.filter((change) => isLostWith(change, { hasNewVersion }))), assignmentId);
  // What was reported on work that is gone waits until the technician has been asked about it.
  if (!hasNewVersion)
    for (const queueId of new Set(changes.map((change) => change.queueId).filter(Boolean)))
      await WebAPIExecutor.removeRequestInQueue(queueId, true);
  await LocalCache.removeShownOnlyUploads(assignmentId, { keepsParts: true });
  await CancelTransactionService.cancelReplacedWork(assignmentId, { hasNewVersion });
  confirmedNotices.note(assignmentId);
}

const giveUpElement =
  (hasNewVersion: boolean) =>
  async (elementId: string, valueIds: Values, assignmentId: string): Promise<void> => {
    if (hasNewVersion && (await isNoticeAnswered('ServiceAssignmentElement', elementId))) return;
    const old = (await unsentChangesOf(assignmentId)).filter((change) =>
      isLostWith(change, { elementId, valueIds, hasNewVersion }),
    );
    await discardOld([...idsOf(old), ...(valueIds ?? [])], assignmentId);
    await CancelTransactionService.cancelReplacedWork(assignmentId, { elementId, hasNewVersion });
    confirmedNotices.note(elementId);
    if (!hasNewVersion) calledOffTasks.note(elementId, valueIds ?? []);
  };

/** Gives up work, on the device and on the server. All of it deletes unsent changes: the technician confirms it first. */
export const CancelEntityAPI = {
  // Work that the back office has cancelled, or replaced by a new version
  cancelServiceAssignment: (assignmentId: string) => giveUpAssignment(assignmentId, false),
  revertNewVersionServiceAssignment: (assignmentId: string) => giveUpAssignment(assignmentId, true),
  cancelServiceAssignmentElement: giveUpElement(false),
  revertNewVersionServiceAssignmentElement: giveUpElement(true),

  // Work that was made on this device
  cancelAssignment: withdrawWork,
  cancelWorkOrderOrWorkRequest: withdrawWork,
  removeCachedEntities: withdrawWork,

  /** Cancels the requests of an assignment whose order is closed. What waits on the device could only be refused. */
  async cancelServiceAssignmentTransactions(assignmentId: string, queueId: string): Promise<string> {
    const own = upper(assignmentId);
    const ids = [...idsOf(await unsentChangesOf(own)), ...(await metersReadOn(own))];
    await discardOld([...ids.filter((id) => id !== own), own], own);
    return CancelTransactionService.cancelServiceAssignmentTransactions(assignmentId, queueId);
  },
  /** Cancels the failed request of a record. Its change goes first: refused, it would hold back its queue. */
  async cancelTransaction(
    requestId: string,
    primaryKey: string,
    assignmentId?: string | null,
  ): Promise<string> {
    await discardChanges([primaryKey]);
    return CancelTransactionService.cancelTransaction(requestId, primaryKey, assignmentId);
  },
};
