import { environment } from '../../core/environment';
import type { FileInformation, QmEvent, ReadResult, RequestOptions } from '../../core/types';
import { zelk } from '../../core/zelk';

export interface Retrying<T> {
  attempt(): Promise<T>;
  /** Tries in all, the first one included. */
  retries: number;
  /** False: the failure stands as it is. */
  isRetryable(error: unknown): boolean;
  /** Between two tries; its own failure does not end them. */
  beforeRetry?(): Promise<unknown>;
  onGiveUp?(): void;
  delayMs?: number;
}

/** The core, as services call it. */
export const ZelkUtils = {
  zelkAbortOngoingAPIRequest: (): void => zelk.cancelAllOngoingRequests(),

  /** Queues a change without touching kept answers; gives the id of its event. */
  updateWithoutAffectingCache: (
    options: RequestOptions,
    queueId: string,
    dependedQueueId?: string,
    file?: FileInformation | null,
  ): Promise<string> =>
    zelk.update({ ...options, zelk: { ...options.zelk, cache: false } }, queueId, dependedQueueId, file),

  getEvents: (queueId: string): Promise<readonly QmEvent[]> => zelk.queue.getEvents(queueId),
  /** Whatever the queue's status; resolves once the event is gone. */
  async deleteEventFromQueue(eventId: string): Promise<string> {
    await zelk.queueManager.temporaryDeleteEvent(eventId);
    return eventId;
  },

  isOnline: (): boolean => zelk.isOnline(),
  /** Online, and the server (by default the configured one) is not silent. */
  isServerUsable: (endpointUrl?: string): boolean => zelk.isServerUsable(endpointUrl),
  setOffline: (isOffline: boolean): void => zelk.setOfflineMode(isOffline),

  async retryRequest<T>(request: Retrying<T>): Promise<T> {
    const { attempt, isRetryable, beforeRetry, onGiveUp, delayMs = 10 } = request;
    for (let retries = request.retries; ; retries--) {
      try {
        return await attempt();
      } catch (error) {
        if (!isRetryable(error)) throw error;
        await new Promise<void>((resolve) => environment.schedule(resolve, delayMs));
        zelk.logger.info(`[ZelkUtils - retryRequest] retrying failed, retries left: ${retries}`);
        if (retries <= 1) {
          zelk.logger.error('[ZelkUtils - retryRequest] max retries reached, calling callback');
          onGiveUp?.();
          throw new Error('maximum retries exceeded');
        }
        await beforeRetry?.().then(
          () => zelk.logger.debug('[ZelkUtils - retryRequest] retry callback done'),
          (failure: unknown) =>
            zelk.logger.error(`[ZelkUtils - retryRequest] retry callback failed: ${String(failure)}`),
        );
      }
    }
  },

  // This app uses nothing of what follows.
  zelkRead: <T = unknown>(options: RequestOptions): Promise<ReadResult<T>> => zelk.read<T>(options),
  zelkReadWithAbort: <T = unknown>(options: RequestOptions): Promise<ReadResult<T>> =>
    zelk.readWithAbort<T>(options),
  setSyncStatusIdle: (queueId: string): Promise<void> => zelk.queueManager.setSyncStatusIdle(queueId),
  setAutoSyncMode: (queueId: string): Promise<void> => zelk.queue.setAutoSyncMode(queueId),
  isEndpointReachable: (): Promise<boolean> => zelk.endpointIsReachable(),
};
