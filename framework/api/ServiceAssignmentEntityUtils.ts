import { LocalCache } from '../common/cache/LocalCache';
import { isWaiting } from '../common/cache/recordLife';
import { LoggerUtils } from '../common/device/LoggerUtils';
import type { CachedTransaction, EntityUpload, EntityUploadRecord } from '../common/records/uploads';
import { messageOf } from '../core/messageOf';
import { ServiceErrorReportAPI } from './ServiceErrorReportAPI';
import { isToBeSent } from './upload/due';
import { sendChange } from './upload/senders';

/** Sends a change and tells whether it is in its queue now. One whose new parent is in none goes on waiting. */
async function isQueued(change: EntityUploadRecord): Promise<boolean> {
  try {
    await sendChange(change);
    const now = await LocalCache.getEntityUpload(change.entityId);
    return !now || !isWaiting(now) || now.queuedRevision >= change.revision;
  } catch (error) {
    LoggerUtils.error(`[ServiceAssignmentEntityUtils - fetchPendingCache] Error: ${messageOf(error)}`);
    return false;
  }
}

/** Makes a change that sends a record once more, as it is stored by now. */
async function onceMore(record: EntityUploadRecord): Promise<EntityUpload> {
  const { entityId } = record;
  return (await LocalCache.getEntityUpload(entityId)) ? { entityId } : { ...record, revision: undefined };
}

/** Sends the pending changes of assignments. Screens go through `uploadPendingChanges`, which runs one upload at a time. */
export const ServiceAssignmentEntityUtils = {
  /** Queues the changes one after another, and gives those that could not be. What follows such a one in its queue waits too. */
  async fetchPendingCache(changes: readonly CachedTransaction[]): Promise<CachedTransaction[]> {
    const failed: CachedTransaction[] = [];
    const heldQueues = new Set<string>();
    for (const change of changes.filter(({ dataForCache }) => isToBeSent(dataForCache))) {
      const queueId = change.queueId || change.entityId;
      if (!heldQueues.has(queueId) && (await isQueued(change.dataForCache))) continue;
      failed.push(change);
      heldQueues.add(queueId);
    }
    return failed;
  },

  /** Sends the report that an upload has handed to `NotebookStore` once more. */
  async processServiceReport({ dataForCache: record }: CachedTransaction): Promise<void> {
    if (record.status !== 'CACHED' && record.status !== 'CACHED_SERVICE_REPORT') return;
    await ServiceErrorReportAPI.submitServiceErrorReport(await onceMore(record));
  },
  /** Sends its repair notes, if it has any. With `includesSignOff` the server adds to them who has signed. */
  async processRepairNotebook(
    { currentEntities }: CachedTransaction,
    record: EntityUploadRecord,
    includesSignOff = false,
  ): Promise<void> {
    if (!currentEntities?.ServiceRepairNotebook?.TextData) return;
    await ServiceErrorReportAPI.saveRepairNotebook(await onceMore(record), includesSignOff);
  },
};
