import { events } from '../constants';
import { eventEmitter } from '../eventEmitter';
import { logger } from '../log/logger';
import { settings } from '../settings';

const LOCKED = 'authenticatedRequestsLocked';

export function areAuthenticatedRequestsLocked(): boolean {
  return settings.isOn(LOCKED);
}

/** Until the next sign-in nothing leaves the device that needs a signed-in user. */
export async function lockAuthenticatedRequests(): Promise<void> {
  settings.remember(LOCKED, 'TRUE'); // at once, whatever becomes of the storing
  eventEmitter.emit(events.authenticatedRequests.locked);
  await settings.set(LOCKED, 'TRUE');
}

/** Announced, so that the queues go on. */
export async function unlockAuthenticatedRequests(): Promise<void> {
  settings.remember(LOCKED, 'FALSE');
  await settings.set(LOCKED, 'FALSE').catch((error: unknown) => {
    // On a full disk the user can work all the same, and signs in again after the next start.
    logger.warn(`ZELK | The unlock could not be stored: ${String(error)}`);
  });
  eventEmitter.emit(events.authenticatedRequests.unlocked);
}
