import type { EntityListItem } from '../../common/records/uploads';
import type { QmEvent, QueueState } from '../../core/types';
import { zelk } from '../../core/zelk';
import { ServiceAssignmentService } from '../ServiceAssignmentService';

/** Queues that wait for the technician. */
export async function stoppedQueues(): Promise<readonly QueueState[]> {
  const queues = await zelk.queue.getCurrentState();
  return queues.filter(({ syncStatus }) => syncStatus === 'SYNC_ERROR');
}

/** Whether the server already has the order or assignment that the event is to create. */
async function hasArrived({ type, url, postData }: QmEvent): Promise<boolean> {
  const first = Array.isArray(postData) ? (postData as readonly EntityListItem[])[0]?.Value : undefined;
  if (type !== 'CREATE' || !first) return false;
  const { getWorkOrder, getServiceAssignment } = ServiceAssignmentService;
  if (/\/ServiceAssignment\/SaveMultiple\/Work(Order|Request)/.test(url))
    return Boolean((await getWorkOrder(String(first.ServiceOrderHeadID))).PrimaryKey);
  if (/\/ServiceAssignment\/SaveMultiple\?Overwrite/.test(url))
    return Boolean((await getServiceAssignment(String(first.PrimaryKey))).PrimaryKey);
  return false;
}

/**
 * Sends what was refused or never finished once more. What the server has created in spite of it is not created again:
 * those events leave their queues and are given back.
 */
export async function resendStopped(): Promise<readonly QmEvent[]> {
  const arrived: QmEvent[] = [];
  for (const { events } of await stoppedQueues()) {
    for (const event of events) {
      if (!(await hasArrived(event).catch(() => false))) continue;
      await zelk.queueManager.temporaryDeleteEvent(event.eventId);
      arrived.push(event);
    }
  }
  await zelk.queueManager.syncAllWithSyncStatusError();
  return arrived;
}
