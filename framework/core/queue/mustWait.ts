import { firstEvent } from './queueTables';
import type { StoredEvent } from './storedEvent';

/**
 * Whether an event has to wait because its parent's queue still holds changes. Where queues wait for each other in a
 * ring, the oldest change opens it.
 */
export async function mustWait(event: StoredEvent): Promise<boolean> {
  const chain = [event];
  for (let last = event; last.dependedQueueId; ) {
    const parent = await firstEvent(event.owner, last.dependedQueueId);
    if (!parent) break;
    if (chain.some(({ queueId }) => queueId === parent.queueId)) {
      const isInRing = parent.queueId === event.queueId;
      return !isInRing || chain.some(({ eventId }) => Number(eventId) < Number(event.eventId));
    }
    chain.push(parent);
    last = parent;
  }
  return chain.length > 1;
}
