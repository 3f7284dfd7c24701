import { newParents, unsentRecordsOf } from '../../common/cache/overtaking';
import { isInNoQueue } from '../../common/cache/recordLife';
import { isKeptInRecords } from '../../common/cache/sharedRecords';
import { deliverOutcomes } from '../../core/queue/outcomes';
import type { StoredEvent } from '../../core/queue/storedEvent';
import { zelk } from '../../core/zelk';

/**
 * Whether an event whose turn has come would arrive before its parent, and its records can wait instead. The parent's
 * creation was then given up: it is in no queue, or was queued anew after this event.
 */
export async function hasLostItsParent(event: StoredEvent): Promise<boolean> {
  const { owner, queueId, dependedQueueId } = event;
  const records = (await unsentRecordsOf(event)).map((record) => ({
    ...record,
    queueId,
    parentQueueId: dependedQueueId,
  }));
  const readParents = () => newParents(owner, records);
  if (!(await readParents()).length) return false;
  await deliverOutcomes(); // the parent may not have heard yet what became of it
  const parents = await readParents();
  if (!parents.length) return false;
  const queues = await Promise.all([queueId, dependedQueueId].map(zelk.queue.getEvents));
  const createdLater = queues
    .flat()
    .filter(({ type }) => type === 'CREATE')
    .flatMap((creation) => creation.carries.map(({ id }) => id));
  const isLost = parents.some((parent) => isInNoQueue(parent) || createdLater.includes(parent.entityId));
  return isLost && isKeptInRecords(event);
}
