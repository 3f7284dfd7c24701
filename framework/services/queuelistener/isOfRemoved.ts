import { isKeptInRecords, unsentRecordsOf } from '../../common/cache/overtaking';
import { isWaiting } from '../../common/cache/recordLife';
import type { StoredEvent } from '../../core/queue/storedEvent';

/**
 * Whether an event carries an earlier save of a record whose removal waits. The app was killed before that could take the
 * event out of its queue.
 */
export async function isOfRemoved(event: StoredEvent): Promise<boolean> {
  const removed = (await unsentRecordsOf(event)).filter((record) => record.isRemoved && isWaiting(record));
  return removed.length > 0 && isKeptInRecords(event);
}
