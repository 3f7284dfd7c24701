import { LoggerUtils } from '../../common/device/LoggerUtils';
import { zelk } from '../../core/zelk';

const { queue, queueManager } = zelk;

/** A queue that had stopped goes on. */
async function goOn(queueId: string): Promise<void> {
  await queue.setAutoSyncMode(queueId);
  await queue.sync(queueId);
}

/**
 * Puts a change in the place of the queue's first or last one. The old one goes after the new one is stored: killed
 * in between, the app sends both and loses neither.
 */
export async function replaceEvent(
  queueId: string,
  which: 'FIRST' | 'LAST',
  write: () => Promise<string>,
): Promise<string> {
  const replaced = (await queue.getEvents(queueId)).at(which === 'FIRST' ? 0 : -1);
  const eventId = await write();
  if (replaced) await queueManager.temporaryDeleteEvent(replaced.eventId);
  await goOn(queueId);
  return eventId;
}

/** Gives up the changes of a queue that has stopped, or of any. */
export async function removeRequestInQueue(queueId: string, isForced = false): Promise<void> {
  try {
    const isStopped = (await queue.getSyncStatus(queueId)) === 'SYNC_ERROR';
    const given = isForced || isStopped ? await queue.getEvents(queueId) : [];
    for (const { eventId } of given) await queueManager.temporaryDeleteEvent(eventId);
    await goOn(queueId);
  } catch (error) {
    LoggerUtils.logZelkError('removeRequestInQueue:', error, queueId);
    throw error;
  }
}

/** Gives up the queue's last change. */
export async function popAndResetQueue(queueId: string): Promise<void> {
  const last = (await queue.getEvents(queueId)).at(-1);
  if (last) await queueManager.temporaryDeleteEvent(last.eventId);
  await goOn(queueId);
}
