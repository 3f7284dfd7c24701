import { firstEvent } from './queueTables';
import type { StoredEvent } from './storedEvent';

/** Finds the stopped event that an event waits for, ahead of it in its queue or in one that its queue follows. */
export async function stoppedAhead(event: StoredEvent): Promise<StoredEvent | undefined> {
  const passed = new Set<string>();
  for (let queueId = event.queueId; queueId && !passed.has(queueId); ) {
    passed.add(queueId);
    const first = await firstEvent(event.owner, queueId);
    if (first?.state === 'STOPPED') return first.eventId === event.eventId ? undefined : first;
    queueId = first?.dependedQueueId ?? '';
  }
  return undefined;
}
