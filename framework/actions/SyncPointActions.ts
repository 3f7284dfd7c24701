import { dispatch } from '../common/dispatch/CommonDispatcher';

/** The steps of a synchronisation point. A screen only reaches one: `uploadPendingChanges` starts and ends it. */
export const SyncPointActions = {
  syncPointReached: (): void => dispatch('SYNC_POINT_REACHED'),

  // This app uses nothing of what follows.
  startSync: (): void => dispatch('SYNC_ONGOING'),
  syncPointEnded: (): void => dispatch('SYNC_POINT_ENDED'),
};
