/*
 * Works off the queued records in batches, and resolves with whether all of them came.
 */
import { BatchDlDB } from '../BatchDlDB';
import { drain, marked, SIDE_BY_SIDE } from '../steps';
import { QueueStatus } from '../tables/queue';
import { EntityItemExecutor } from './EntityItemExecutor';

export const EntityQueueRunner = {
  /** Fetches the pending records, five at a time. */
  startQueueItemExecution: (): Promise<boolean> =>
    drain({
      name: 'EntityQueueRunner',
      // Rows are marked before they run; one that fails stays Processing, as only the executor
      // sets Done.
      take: async () =>
        marked(await BatchDlDB.getNextPendingEntityDLRequest(SIDE_BY_SIDE), (entry) =>
          BatchDlDB.updateEntityDLRequestStatus(entry, QueueStatus.Processing),
        ),
      run: EntityItemExecutor.executeItem,
    }),
};
