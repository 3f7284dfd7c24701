import { currentOwner } from '../auth/owner';
import { constants, events } from '../constants';
import { environment } from '../environment';
import { ZelkError } from '../errors';
import { eventEmitter } from '../eventEmitter';
import { logger } from '../log/logger';
import type { FileInformation, QmEvent, QueueState } from '../types';
import { lockChangedAnswers } from '../write/localChanges';
import { giveUpEvent, giveUpQueue } from './giveUp';
import { mark } from './mark';
import { deliverOutcomesSoon } from './outcomes';
import {
  firstEvent,
  isHeldUp,
  queueName,
  queuesWithEvents,
  readEvent,
  readEvents,
  resume,
  waitingFiles,
} from './queueTables';
import { checkArrival } from './sendEvent';
import { hasStopped, type StoredEvent } from './storedEvent';
import { isSyncing, maySend, syncAll, syncAllNow, syncAllSoon, syncQueue } from './syncLoop';
import { unsentChanges } from './unsentChanges';

const PAUSE_WHEN_NOT_TAKEN_IN_MS = 60_000;

const { syncMode, syncStatus } = constants.queue;
type Status = Pick<QueueState, 'syncMode' | 'syncStatus'>;

/** Whether a queue waits for the technician: its first change was refused, or the server never finished it. */
export function isStopped(queue: Status): boolean {
  return queue.syncMode === syncMode.manual && queue.syncStatus === syncStatus.syncError;
}

/** Queues out of which an event is being taken. */
const reverting = new Set<string>();

export type SyncStart = { isStarted: true } | { isStarted: false; reason: string };

export const queue = {
  /** The queue's status; undefined when it holds no events, and so does not exist. */
  async getSyncStatus(queueId: string): Promise<QueueState['syncStatus'] | undefined> {
    const held = await queue.getEvents(queueId);
    return held.length ? statusOf(queueName(queueId), held).syncStatus : undefined;
  },

  /** The queue's events in the order in which they are sent. */
  getEvents: (queueId: string): Promise<StoredEvent[]> => readEvents(currentOwner(), queueName(queueId)),

  async getCurrentState(): Promise<QueueState[]> {
    const held = new Map<string, StoredEvent[]>();
    for (const event of await readEvents(currentOwner())) {
      const list = held.get(event.queueId);
      if (list) list.push(event);
      else held.set(event.queueId, [event]);
    }
    return [...held].map(([queueId, list]) => ({ queueId, ...statusOf(queueId, list), events: list }));
  },

  async sync(queueId: string): Promise<SyncStart> {
    const name = queueName(queueId);
    const reason = await reasonNotToStart(name);
    if (reason) logger.info(`ZELK | Queue ${name} was not started: ${reason}`);
    // A loop that is about to rest looks once more.
    if (!reason || isSyncing(name)) syncQueue(name);
    return reason ? { isStarted: false, reason } : { isStarted: true };
  },

  /** Gives up all changes of a queue that has stopped, or of any when forced. */
  giveUp: (queueId: string, isForced = false): Promise<void> =>
    giveUpQueue(currentOwner(), queueName(queueId), isForced),

  /** Whether the queue's first event has stopped, and the server has not taken it since. */
  isHeldUp: (queueId: string): Promise<boolean> => isHeldUp(currentOwner(), queueName(queueId)),

  /** Completes a creation that has timed out, if the server holds its record in spite of that. */
  async completeIfArrived(queueId: string): Promise<void> {
    const event = await firstEvent(currentOwner(), queueName(queueId));
    const hasTimedOut = event?.state === 'STOPPED' && event.stoppedBy === 'TIMED_OUT';
    if (!hasTimedOut || !maySend() || (await checkArrival(event)) !== true) return;
    await mark.sent(event);
    syncQueue(event.queueId);
  },

  /** Lets a stopped queue go on; it does when it is next asked to. */
  setAutoSyncMode: (queueId: string): Promise<void> => resume(currentOwner(), queueName(queueId)),

  // This app uses nothing of what follows.

  /** Gives up a change of a stopped queue; the others may then go on. */
  async deleteEvent(eventId: string): Promise<void> {
    const event = await readEvent(currentOwner(), eventId);
    if (!event) return logger.info(`ZELK | There is no change ${eventId} to delete`);
    const isInError = (await queue.getSyncStatus(event.queueId)) === syncStatus.syncError;
    if (!isInError && event.state !== 'UNREADABLE') {
      throw new ZelkError(`Change ${eventId} can't be deleted: its queue ${event.queueId} has not stopped`);
    }
    await revert(event);
    await resume(event.owner, event.queueId);
    void syncAll();
  },
};

export const queueManager = {
  /** Takes a change out of its queue, whatever the queue's status. */
  async temporaryDeleteEvent(eventId: string): Promise<{ result: boolean; event: QmEvent | undefined }> {
    logger.debug(
      '[DEPRECATION NOTICE] The use of function queueManager.temporaryDeleteEvent is deprecated. Use queueManager.deleteEvent instead.',
    );
    const event = await readEvent(currentOwner(), eventId);
    if (event) await revert(event);
    return { result: event !== undefined, event };
  },

  async syncAllWithSyncStatusError(): Promise<void> {
    if (!maySend()) return logger.debug('ZELK | Stopped queues are not resent: offline or signed out');
    await resume(currentOwner());
    await syncAllNow();
  },

  getQueueIdForAllNonEmptyQueues: (): Promise<string[]> => queuesWithEvents(currentOwner()),

  /** The files that queued uploads of any user name. They must stay on the device. */
  async getWaitingFiles(): Promise<readonly FileInformation[]> {
    if (!(await unsentChanges.areTakenIn())) throw new ZelkError('Some unsent changes still lie aside');
    return waitingFiles();
  },

  // This app uses nothing of what follows.
  deleteEvent: queue.deleteEvent,
  setAutoSyncMode: queue.setAutoSyncMode,
  setSyncStatusIdle: queue.setAutoSyncMode,
};

function statusOf(queueId: string, held: readonly StoredEvent[]): Status {
  if (reverting.has(queueId)) return { syncMode: syncMode.auto, syncStatus: syncStatus.revertInProgress };
  if (hasStopped(held)) return { syncMode: syncMode.manual, syncStatus: syncStatus.syncError };
  return {
    syncMode: syncMode.auto,
    syncStatus: isSyncing(queueId) ? syncStatus.syncInProgress : syncStatus.idle,
  };
}

async function reasonNotToStart(queueId: string): Promise<string | undefined> {
  if (!maySend()) return 'the device is offline or nobody is signed in';
  const held = await queue.getEvents(queueId);
  if (!held.length) return 'it holds no changes';
  const status = statusOf(queueId, held);
  if (isStopped(status)) return 'it has stopped and waits to be resent';
  return status.syncStatus === syncStatus.idle ? undefined : `it is in status ${status.syncStatus}`;
}

async function revert({ owner, eventId, queueId }: StoredEvent): Promise<void> {
  reverting.add(queueId);
  try {
    await giveUpEvent(owner, eventId);
  } finally {
    reverting.delete(queueId);
  }
}

function goOn(): void {
  deliverOutcomesSoon();
  void syncAllNow();
}

/** Takes in what lies aside from a rebuild. A full disk, say, is no reason not to start: it is tried again later. */
async function takeInAndGoOn(): Promise<void> {
  try {
    await unsentChanges.takeIn();
  } catch (error) {
    logger.error(`ZELK | Unsent changes still lie aside: ${String(error)}`);
    const again = () =>
      takeInAndGoOn().catch((failure: unknown) => logger.error(`ZELK | ${String(failure)}`));
    environment.schedule(() => void again(), PAUSE_WHEN_NOT_TAKEN_IN_MS);
  }
  await lockChangedAnswers().finally(goOn);
}

let isListening = false;

/** Starts sending, once the database is open and the settings are loaded. Nothing may be queued before it resolves. */
export async function startQueues(): Promise<void> {
  if (!isListening) {
    const { network, authenticatedRequests } = events;
    for (const name of [network.online, authenticatedRequests.unlocked]) eventEmitter.on(name, goOn);
    eventEmitter.on(network.answersAgain, () => {
      deliverOutcomesSoon();
      void syncAllSoon();
    });
  }
  isListening = true;
  await takeInAndGoOn();
}
