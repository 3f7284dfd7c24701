import type { EntityListItem } from '../../common/records/uploads';
import { isStopped } from '../../core/queue/queueManager';
import type { QueueState } from '../../core/types';
import { zelk } from '../../core/zelk';
import { removeRequestInQueue } from '../executor/queueMaintenance';

/** The queues that wait for the technician. */
export async function stoppedQueues(): Promise<readonly QueueState[]> {
  return (await zelk.queue.getCurrentState()).filter(isStopped);
}

/** Sends what was refused or never finished once more. What the server has created in spite of it is not created again. */
export async function resendStopped(): Promise<void> {
  await Promise.all((await stoppedQueues()).map(({ queueId }) => zelk.queue.completeIfArrived(queueId)));
  await zelk.queueManager.syncAllWithSyncStatusError();
}

/** Gives up every event of the stopped queues whose first event belongs to the assignment; their records wait again. */
export async function giveUpStoppedOf(assignmentId: string): Promise<void> {
  const isOfAssignment = ({ events: [first] }: QueueState): boolean => {
    const list = Array.isArray(first?.postData) ? (first.postData as readonly EntityListItem[]) : [];
    const id = list[0]?.Value?.ServiceAssignmentID;
    return typeof id === 'string' && id.toUpperCase() === assignmentId.toUpperCase();
  };
  const queues = (await stoppedQueues()).filter(isOfAssignment);
  await Promise.allSettled(queues.map(({ queueId }) => removeRequestInQueue(queueId))); // each failure is logged there
}
