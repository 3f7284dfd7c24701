import { type ActionHandlers, type Relayed, Store } from './Store';

type Events = Relayed<'SYNC_ONGOING' | 'SYNC_POINT_ENDED'>;

type Unheard = 'SYNC_ONGOING' | 'SYNC_POINT_ENDED';

/**
 * At a synchronisation point the pending changes of an assignment are uploaded, one upload at a time:
 *
 *   (none) ── SYNC_POINT_REACHED ──► reached ── SYNC_ONGOING ──► ongoing ── SYNC_POINT_ENDED ──► (none)
 */
class SyncPoint extends Store<Events, Unheard> {
  readonly #state = this.hold(() => ({ phase: 'none' as 'none' | 'reached' | 'ongoing' }));

  isSyncPointReached(): boolean {
    return this.#state.phase !== 'none';
  }
  isSyncOngoing(): boolean {
    return this.#state.phase === 'ongoing';
  }

  protected override readonly handlers: ActionHandlers = {
    SYNC_POINT_REACHED: () => {
      this.#state.set({ phase: 'reached' });
      this.emitChange();
    },
    SYNC_ONGOING: () => {
      this.#state.set({ phase: 'ongoing' });
      this.emit('SYNC_ONGOING');
    },
    SYNC_POINT_ENDED: () => {
      this.#state.set({ phase: 'none' });
      this.emit('SYNC_POINT_ENDED');
    },
  };
}
export const SyncPointStore = new SyncPoint();
