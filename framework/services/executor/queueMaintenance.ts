import { LoggerUtils } from '../../common/device/LoggerUtils';
import { forSameOwner } from '../../core/auth/owner';
import { environment } from '../../core/environment';
import { RequestError } from '../../core/errors';
import type { RequestOptions } from '../../core/types';
import { zelk } from '../../core/zelk';

const { queue, queueManager } = zelk;
const PAUSE_WHEN_NOT_RESUMED_MS = 60_000;

/** Lets a queue that had stopped go on. */
async function goOn(queueId: string): Promise<void> {
  await queue.setAutoSyncMode(queueId);
  await queue.sync(queueId);
}

/** Does the same and never rejects. It tries until it has worked: the queue's records no longer show its stop. */
const goOnAtLast = (queueId: string): Promise<void> =>
  goOn(queueId).catch((error: unknown) => {
    LoggerUtils.logZelkError('postRequest: ', error, queueId);
    environment.schedule(() => void goOnAtLast(queueId), PAUSE_WHEN_NOT_RESUMED_MS);
  });

/** How a write meets what its queue holds. */
export interface Placing {
  /** True: it takes the place of its record's event that was refused or is not posted yet. */
  readonly isRetry?: boolean;
  /** False: a stopped queue stays so, unless the write carries a record. */
  readonly resumes?: boolean;
}

/**
 * Hands a write to its queue. One that carries a record is the correction of that record's refused event even when it
 * is no retry: behind it, it would wait for ever.
 */
export async function place(
  options: RequestOptions,
  queueId: string,
  { isRetry = false, resumes = true }: Placing,
  write: (placed: RequestOptions) => Promise<string>,
): Promise<string> {
  const isHeldUp = await forSameOwner(() => queue.isHeldUp(queueId));
  const { carries = [] } = options.zelk ?? {};
  const hasRecord = carries.length > 0;
  const replaces = isRetry ? 'REFUSED_OR_UNPOSTED' : isHeldUp && hasRecord && 'REFUSED';
  const eventId = await write(replaces ? { ...options, zelk: { ...options.zelk, replaces } } : options);
  // A later request of the same save may be the correction, and could not replace an event that is under way again.
  const isWhole = carries.every(({ isLast }) => isLast);
  if (isHeldUp && isWhole && (resumes || hasRecord)) await goOnAtLast(queueId);
  return eventId;
}

/** Gives up the changes of a queue that has stopped, or of any when forced. Their records wait again. */
export async function removeRequestInQueue(queueId: string, isForced = false): Promise<void> {
  try {
    await queue.giveUp(queueId, isForced);
    await goOn(queueId);
  } catch (error) {
    LoggerUtils.logZelkError('removeRequestInQueue: ', error, queueId);
    throw error;
  }
}

/** Gives up the queue's last change. Its records wait again. */
export async function popAndResetQueue(queueId: string): Promise<void> {
  if (!queueId) throw new RequestError('popAndResetQueue requires queueId');
  const last = (await queue.getEvents(queueId)).at(-1);
  if (last) await queueManager.temporaryDeleteEvent(last.eventId);
  await goOn(queueId);
}
