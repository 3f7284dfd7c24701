import { events } from '../constants';
import { eventEmitter } from '../eventEmitter';
import { logger } from '../log/logger';
import { silence } from '../net/silence';
import { settings } from '../settings';

const LOCKED = 'authenticatedRequestsLocked';

export function areAuthenticatedRequestsLocked(): boolean {
  return settings.isOn(LOCKED);
}

/** Holds back all queued requests until the next sign-in. */
export async function lockAuthenticatedRequests(): Promise<void> {
  settings.remember(LOCKED, 'TRUE'); // at once, whatever becomes of the storing
  silence.forget();
  eventEmitter.emit(events.authenticatedRequests.locked);
  await settings.set(LOCKED, 'TRUE');
}

/** Lifts the lock and announces it, so that the queues go on. */
export async function unlockAuthenticatedRequests(): Promise<void> {
  settings.remember(LOCKED, 'FALSE');
  silence.forget(); // or an address that was mistyped before would be probed all day
  await settings.set(LOCKED, 'FALSE').catch((error: unknown) => {
    // On a full disk the user can work all the same, and signs in again after the next start.
    logger.warn(`ZELK | The unlock could not be stored: ${String(error)}`);
  });
  eventEmitter.emit(events.authenticatedRequests.unlocked);
}
