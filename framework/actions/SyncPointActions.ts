import { uploadPendingChanges } from '../api/uploadPendingChanges';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { announce } from './announce';

export const SyncPointActions = {
  syncPointReached: (): void => dispatch('SYNC_POINT_REACHED'),

  /**
   * Uploads all that waits for an assignment, since one of its records was written that the office is to have at once.
   * Whoever has written it goes on meanwhile, and whichever screen follows has nothing to do with it.
   */
  uploadAtSyncPoint(assignmentId: unknown): void {
    if (!assignmentId) return; // what belongs to no assignment has an upload of its own
    SyncPointActions.syncPointReached();
    void announce('SyncPointActions - upload', () => uploadPendingChanges([String(assignmentId)]));
  },

  // This app uses nothing of what follows.
  startSync: (): void => dispatch('SYNC_ONGOING'),
  syncPointEnded: (): void => dispatch('SYNC_POINT_ENDED'),
};
