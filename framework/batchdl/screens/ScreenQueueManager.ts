import { BatchDlDB } from '../BatchDlDB';
import { drain, marked } from '../steps';
import { QueueStatus } from '../tables/queue';
import { ScreenItemExecutor } from './ScreenItemExecutor';
import { queueDialog, queueList } from './screenRows';

/** Learns the shape of the lists and forms below the chosen list, before any of their rows are fetched. */
export const ScreenQueueManager = {
  async addInitialQueueItems(filterGroupId: string, mainTableId: string): Promise<void> {
    await queueList(filterGroupId);
    await queueDialog(filterGroupId, mainTableId);
  },

  /** Runs one row at a time, also those that are added meanwhile. */
  startQueueItemExecution: (): Promise<boolean> =>
    drain({
      name: 'ScreenQueueManager',
      take: async () =>
        marked(await BatchDlDB.getScreenNextPendingRequest(1), ({ QueueId }) =>
          BatchDlDB.updateScreenRequestStatus(QueueId, QueueStatus.Processing),
        ),
      run: ScreenItemExecutor.executeItem,
    }),

  // This app uses nothing of what follows.
  addDialogQueueItem: queueDialog,
};
