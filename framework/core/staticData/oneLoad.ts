import { areAuthenticatedRequestsLocked } from '../auth/authenticatedRequests';
import { currentOwner } from '../auth/owner';
import { ZelkError } from '../errors';
import { isOnline } from '../net/connectivity';
import { dropWaiting } from './tables';

let last: Promise<unknown> = Promise.resolve();

/** Loads run one after another: two at once would write the same waiting tables. */
export function oneLoad(load: (owner: string) => Promise<void>): Promise<void> {
  const done = last.then(async () => {
    assertMayLoad();
    try {
      await load(currentOwner());
    } catch (error) {
      // What waits to be completed would take the room that the technician's own work needs.
      if (error instanceof Error && error.name === 'StorageFullError') await dropWaiting();
      throw error;
    }
  });
  last = done.catch(() => undefined);
  return done;
}

function assertMayLoad(): void {
  if (!isOnline()) throw new ZelkError('You are not online');
  if (areAuthenticatedRequestsLocked()) {
    throw new ZelkError('Basedata loading has been prevented since authenticated requests are locked');
  }
}
