import { doubtNewRecords } from '../common/cache/catchUpRecords';
import { LocalCache } from '../common/cache/LocalCache';
import { isKeptInRecords } from '../common/cache/sharedRecords';
import type { EntitySyncStatus } from '../common/constants';
import { LoggerUtils } from '../common/device/LoggerUtils';
import type { EntityMap, EntityUpload } from '../common/records/uploads';
import { messageOf } from '../core/messageOf';
import { serverProof } from '../core/net/serverProof';
import { zelk } from '../core/zelk';
import { confirmSignIn } from './executor/confirmSignIn';
import { proveServer } from './executor/proveServer';
import { renewToken } from './executor/tokenRefresh';
import { asItLeaves } from './queuelistener/asItLeaves';
import { catchUp, finishCatchingUp } from './queuelistener/catchUp';
import { cleanupAfterSuccess } from './queuelistener/cleanup';
import { hasArrived } from './queuelistener/hasArrived';
import { isObsolete } from './queuelistener/isObsolete';
import { mustFollow } from './queuelistener/mustFollow';
import { settle } from './queuelistener/settle';
import { giveUpStoppedOf, resendStopped, stoppedQueues } from './queuelistener/stoppedQueues';

const { queue, queueManager } = zelk;

/** How the core polls a transaction. The back office can take its time: hours may pass before a change times out. */
export const POLL_SETTINGS = {
  transactionPollCount: 1_000,
  transactionPollRetryInterval: 20_000,
} as const;

/** Logs a failure of the work and gives `otherwise` for it. */
function logging<T>(operation: string, work: Promise<T>, otherwise: T, detail = ''): Promise<T> {
  return work.catch((error: unknown) => {
    LoggerUtils.error(`[qmListenerService - ${operation}] ${detail}errorMsg=${messageOf(error)}`);
    return otherwise;
  });
}

/** Turns what becomes of a queued change into what the technician sees on its record. */
export const QmListenerService = {
  /** Registers with the core's queues. That comes before `zelk.init`, which begins to send. */
  initialize(): void {
    serverProof.register(proveServer);
    zelk.queueHooks.register({
      settleRecords: settle,
      hasArrived,
      isKeptInRecords,
      mustFollow,
      isObsolete,
      onLoss: doubtNewRecords,
      asItLeaves,
      renewCredentials: async (refused) => (await renewToken(refused)) !== 'UNANSWERED',
      confirmSignIn: async () => (await confirmSignIn()).is,
    });
  },

  /** Replaces the stored poll settings, after every `zelk.init`. */
  async writePollSettings(): Promise<void> {
    await Promise.all(
      Object.entries(POLL_SETTINGS).map(([key, value]) => zelk.settings.set(key, String(value))),
    );
  },

  catchUp,
  finishCatchingUp,

  /** Resends all queues that have stopped. Never rejects. */
  syncAllWithSyncStatusError: (): Promise<void> =>
    logging('syncAllWithSyncStatusError', resendStopped(), undefined),

  async isQueueHasSyncStatusError(): Promise<boolean> {
    return (await logging('isQueueHasSyncStatusError', stoppedQueues(), [])).length > 0;
  },
  /** Resends one queue. */
  async retryQueue(queueId: string): Promise<void> {
    await queue.completeIfArrived(queueId);
    await queue.setAutoSyncMode(queueId);
    await queue.sync(queueId);
  },
  getQueueIdForAllNonEmptyQueues: (): Promise<string[]> => queueManager.getQueueIdForAllNonEmptyQueues(),

  // This app uses nothing of what follows.

  /** Asks these queues to go on; a stopped one stays so. Never rejects. */
  async syncAssignmentWithCacheStatus(queueIds: readonly string[]): Promise<void> {
    await Promise.allSettled(queueIds.map(queue.sync));
  },
  /** Gives up the assignment's stopped queues; their records wait again. Never rejects. */
  deleteAllWithSyncStatusErrorPerAssignment: (assignmentId: string): Promise<void> =>
    logging('deleteAllWithSyncStatusErrorPerAssignment', giveUpStoppedOf(assignmentId), undefined),
  /** Whether the queue holds events and has not stopped. */
  async isQueueToStartOrStartedProcessing(queueId: string): Promise<boolean> {
    const detail = `ERROR: queueid=${queueId} `;
    const status = await logging(
      'isQueueToStartOrStartedProcessing',
      queue.getSyncStatus(queueId),
      undefined,
      detail,
    );
    return status !== undefined && status !== 'SYNC_ERROR';
  },

  /** Saves the record, if there is one. Like every save, it cannot call an unsent record sent. */
  upsertEntityAndMergeEntityMapAfterSync: async (
    record?: EntityUpload | null,
  ): Promise<EntityMap | undefined> =>
    record ? LocalCache.upsertEntityAndMergeEntityMap(record) : undefined,
  /** Tells the records that wait for a queue what became of it, and gives their number. */
  updateParentSyncStatusOfDependentQueue: async (
    queueId: string,
    status: EntitySyncStatus | '',
    errorMsg = '',
  ): Promise<number | undefined> =>
    queueId && status
      ? LocalCache.updateParentSyncStatusOfDependentQueue({ queueId, status, errorMsg })
      : undefined,
  cleanupAfterSuccess,
};
