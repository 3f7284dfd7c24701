import { catchingUp, catchUpRecords } from '../../common/cache/catchUpRecords';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { environment } from '../../core/environment';
import { deliverOutcomes } from '../../core/queue/outcomes';

const PAUSE_WHEN_NOT_CAUGHT_UP_MS = 60_000;

/** Cancels the next try; undefined while none is due. */
let cancelRetry: (() => void) | undefined;

/**
 * Tells the signed-in user's records what they have missed through a kill, another user or a damaged file. When that
 * fails, it rejects and is tried again until it has worked.
 */
export async function catchUp(): Promise<void> {
  try {
    await deliverOutcomes();
    catchingUp.isDue = false;
    await catchUpRecords();
    cancelRetry?.();
    cancelRetry = undefined;
  } catch (error) {
    cancelRetry?.();
    cancelRetry = environment.schedule(() => void finishCatchingUp(), PAUSE_WHEN_NOT_CAUGHT_UP_MS);
    throw error;
  }
}

/** Catches up now if something has failed that needs it. Never rejects. */
export async function finishCatchingUp(): Promise<void> {
  if (cancelRetry || catchingUp.isDue)
    await catchUp().catch((error: unknown) => LoggerUtils.logZelkError('[catchUp]', error));
}
