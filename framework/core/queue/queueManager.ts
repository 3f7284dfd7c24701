import { currentOwner } from '../auth/owner';
import { constants, events } from '../constants';
import { database } from '../database/database';
import { ZelkError } from '../errors';
import { eventEmitter } from '../eventEmitter';
import { logger } from '../log/logger';
import { readLocks } from '../read/readLocks';
import type { FileInformation, QmEvent, QueueState } from '../types';
import { lockChangedAnswers, takeBack } from '../write/localChanges';
import {
  queueName,
  queuesWithEvents,
  readEvent,
  readEvents,
  resume,
  type StoredEvent,
  waitingFiles,
} from './queueTables';
import { isSyncing, maySend, syncAll, syncQueue } from './syncLoop';
import { unsentChanges } from './unsentChanges';

const { syncMode, syncStatus } = constants.queue;
type Status = Pick<QueueState, 'syncMode' | 'syncStatus'>;

/** A queue that waits for the technician: its first change was refused, or the server never finished it. */
export function isStopped(queue: Status): boolean {
  return queue.syncMode === syncMode.manual && queue.syncStatus === syncStatus.syncError;
}

/** Queues out of which an event is being taken. */
const reverting = new Set<string>();

export type SyncStart = { isStarted: true } | { isStarted: false; reason: string };

export const queue = {
  /** undefined: there is no such queue. A queue exists while it holds events. */
  async getSyncStatus(queueId: string): Promise<QueueState['syncStatus'] | undefined> {
    const held = await queue.getEvents(queueId);
    return held.length ? statusOf(queueName(queueId), held).syncStatus : undefined;
  },

  /** In the order in which they are sent. */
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
    const reason = await whyNot(name);
    if (!reason) syncQueue(name);
    else logger.info(`ZELK | Queue ${name} was not started: ${reason}`);
    return reason ? { isStarted: false, reason } : { isStarted: true };
  },

  /** Gives up a change of a stopped queue; the others may then go on. */
  async deleteEvent(eventId: string): Promise<void> {
    const event = await readEvent(currentOwner(), eventId);
    if (!event) return logger.info(`ZELK | There is no change ${eventId} to delete`);
    const hasStopped = (await queue.getSyncStatus(event.queueId)) === syncStatus.syncError;
    if (!hasStopped && event.state !== 'UNREADABLE') {
      throw new ZelkError(`Change ${eventId} can't be deleted: its queue ${event.queueId} has not stopped`);
    }
    await takeOut(event);
    await resume(event.owner, event.queueId);
    void syncAll();
  },

  /** A stopped queue may go on; it does when it is next asked to. */
  setAutoSyncMode: (queueId: string): Promise<void> => resume(currentOwner(), queueName(queueId)),
};

export const queueManager = {
  deleteEvent: queue.deleteEvent,
  setAutoSyncMode: queue.setAutoSyncMode,
  setSyncStatusIdle: queue.setAutoSyncMode,

  /** Takes a change out of its queue, whatever the queue's status. */
  async temporaryDeleteEvent(eventId: string): Promise<{ result: boolean; event: QmEvent | undefined }> {
    logger.debug(
      '[DEPRECATION NOTICE] The use of function queueManager.temporaryDeleteEvent is deprecated. Use queueManager.deleteEvent instead.',
    );
    const event = await readEvent(currentOwner(), eventId);
    if (event) await takeOut(event);
    return { result: event !== undefined, event };
  },

  async syncAllWithSyncStatusError(): Promise<void> {
    if (!maySend()) return logger.debug('ZELK | Stopped queues are not resent: offline or signed out');
    await resume(currentOwner());
    await syncAll();
  },

  getQueueIdForAllNonEmptyQueues: (): Promise<string[]> => queuesWithEvents(currentOwner()),

  /** Whatever they name must stay on the device, whoever has made the change. */
  async getWaitingFiles(): Promise<readonly FileInformation[]> {
    if (!(await unsentChanges.areTakenIn())) throw new ZelkError('Some unsent changes still lie aside');
    return waitingFiles();
  },
};

function statusOf(queueId: string, held: readonly StoredEvent[]): Status {
  const first = held.find(({ state }) => state !== 'UNREADABLE');
  if (reverting.has(queueId)) return { syncMode: syncMode.auto, syncStatus: syncStatus.revertInProgress };
  if (first?.state !== 'WAITING') return { syncMode: syncMode.manual, syncStatus: syncStatus.syncError };
  return {
    syncMode: syncMode.auto,
    syncStatus: isSyncing(queueId) ? syncStatus.syncInProgress : syncStatus.idle,
  };
}

async function whyNot(queueId: string): Promise<string | undefined> {
  if (!maySend()) return 'the device is offline or nobody is signed in';
  const held = await queue.getEvents(queueId);
  if (!held.length) return 'it holds no changes';
  const status = statusOf(queueId, held);
  if (isStopped(status)) return 'it has stopped and waits to be resent';
  return status.syncStatus === syncStatus.idle ? undefined : `it is in status ${status.syncStatus}`;
}

async function takeOut(event: StoredEvent): Promise<void> {
  const { eventId, queueId } = event;
  reverting.add(queueId);
  try {
    await database().transaction(async (tx) => {
      await takeBack(event, tx);
      await tx.run('DELETE FROM QueueEvent WHERE eventId = ?', [Number(eventId)]);
    });
    readLocks.release(eventId);
  } finally {
    reverting.delete(queueId);
  }
}

const ask = (): void => void syncAll();
let isListening = false;

/** Once the database is open and the settings are loaded. Nothing may be queued before this has resolved. */
export async function startQueues(): Promise<void> {
  await unsentChanges.takeIn().catch((error: unknown) => {
    // They stay where they are until the next start: a full disk, say, is no reason not to start.
    logger.error(`ZELK | Unsent changes still lie aside: ${String(error)}`);
  });
  await lockChangedAnswers();
  if (!isListening) {
    eventEmitter.on(events.network.online, ask);
    eventEmitter.on(events.authenticatedRequests.unlocked, ask);
  }
  isListening = true;
  ask();
}
