import { keySet } from '../common/constants';
import type { ActionHandlers } from './handlers';
import { Store } from './Store';

/**
 * At a synchronisation point the pending changes of an assignment are uploaded, one upload at a time:
 *
 *   (none) ── SYNC_POINT_REACHED ──► reached ── SYNC_ONGOING ──► ongoing ── SYNC_POINT_ENDED ──► (none)
 */
class SyncPoint extends Store {
  readonly events = keySet('SYNC_ONGOING', 'SYNC_POINT_ENDED');
  #state: 'none' | 'reached' | 'ongoing' = 'none';

  isSyncPointReached(): boolean {
    return this.#state !== 'none';
  }
  isSyncOngoing(): boolean {
    return this.#state === 'ongoing';
  }

  protected override readonly handlers: ActionHandlers = {
    SYNC_POINT_REACHED: () => {
      this.#state = 'reached';
      this.emitChange();
    },
    SYNC_ONGOING: () => {
      this.#state = 'ongoing';
      this.emit(this.events.SYNC_ONGOING);
    },
    SYNC_POINT_ENDED: () => {
      this.#state = 'none';
      this.emit(this.events.SYNC_POINT_ENDED);
    },
  };
}
export const SyncPointStore = new SyncPoint();
