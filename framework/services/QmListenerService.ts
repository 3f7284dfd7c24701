import { EntitySyncStatus } from '../common/constants';
import { LoggerUtils } from '../common/device/LoggerUtils';
import type { QmEvent, QmSyncEventPayload, ServerResponse } from '../core/types';
import { zelk } from '../core/zelk';
import { catchUp } from './queuelistener/catchUp';
import { cleanupAfterSuccess } from './queuelistener/cleanup';
import type { Outcome } from './queuelistener/outcomeTables';
import { outcomeText } from './queuelistener/outcomeText';
import { resendStopped, stoppedQueues } from './queuelistener/resend';
import { writeOutcome } from './queuelistener/writeOutcome';

const { eventEmitter, events } = zelk;

/** The back office can take its time: hours may pass before a change counts as not finished. */
export const POLL_SETTINGS = {
  transactionPollCount: 1_000,
  transactionPollRetryInterval: 20_000,
} as const;

const ANNOUNCED = {
  SENT: EntitySyncStatus.qmEventSyncedWithSuccess,
  REFUSED: EntitySyncStatus.qmSyncStoppedSinceError,
  TIMED_OUT: EntitySyncStatus.qmStoppedSinceTimeout,
} as const;

/** First the pending changes know, then the screens, which read them again. */
async function settle(event: QmEvent, outcome: Outcome, response?: ServerResponse): Promise<void> {
  const errorText = outcome === 'TIMED_OUT' ? 'ZELK timeout' : response && outcomeText(response);
  const { url, queueId, dependedQueueId, postData } = event;
  if (outcome !== 'SENT') {
    LoggerUtils.logZelkError(
      `SYNC STOPPED (${outcome}):`,
      errorText,
      url,
      queueId,
      dependedQueueId,
      postData,
    );
  }
  try {
    await writeOutcome(event, outcome, errorText ?? '');
  } catch (error) {
    LoggerUtils.logZelkError('[qmListenerService - settle] The outcome could not be written:', error, url);
    return;
  }
  if (outcome === 'SENT') await cleanupAfterSuccess(event);
  const payload: QmSyncEventPayload = { queueId, queueEvent: event, errorText, serverResponse: response };
  eventEmitter.emit(ANNOUNCED[outcome], payload);
}

let isListening = false;

/** Turns what becomes of a queued change into what the technician sees on its record. */
export const QmListenerService = {
  /** Before `zelk.init`, which begins to send; it is given `POLL_SETTINGS`. */
  initialize(): void {
    if (isListening) return;
    isListening = true;
    const { eventSyncedWithSuccess, syncStoppedSinceError, syncStoppedSinceTimeout } = events.queue;
    eventEmitter.on(eventSyncedWithSuccess, (event: QmEvent) => void settle(event, 'SENT'));
    eventEmitter.on(
      syncStoppedSinceError,
      (_queueId: string, event: QmEvent, response: ServerResponse) => void settle(event, 'REFUSED', response),
    );
    eventEmitter.on(syncStoppedSinceTimeout, (event: QmEvent) => void settle(event, 'TIMED_OUT'));
  },

  /** After `zelk.init`: tells the records what became of them when the app was killed. */
  catchUp,

  /** Resends what has stopped. */
  async syncAllWithSyncStatusError(): Promise<void> {
    try {
      for (const event of await resendStopped()) await settle(event, 'SENT');
    } catch (error) {
      LoggerUtils.logZelkError('[qmListenerService - syncAllWithSyncStatusError]', error);
    }
  },
  isQueueHasSyncStatusError: async (): Promise<boolean> => (await stoppedQueues()).length > 0,
  getQueueIdForAllNonEmptyQueues: (): Promise<string[]> => zelk.queueManager.getQueueIdForAllNonEmptyQueues(),
};
