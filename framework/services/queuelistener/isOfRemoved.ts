import { unsentRecordsOf } from '../../common/cache/overtaking';
import { isWaiting } from '../../common/cache/recordLife';
import { isKeptInRecords } from '../../common/cache/sharedRecords';
import type { StoredEvent } from '../../core/queue/storedEvent';

/**
 * Whether an event carries an earlier save of a record whose removal waits. The app was killed before that could take the
 * event out of its queue.
 */
export async function isOfRemoved(event: StoredEvent): Promise<boolean> {
  const removed = (await unsentRecordsOf(event)).filter((record) => record.isRemoved && isWaiting(record));
  // The removal's own event may get its turn before the record is marked.
  const isEarlier = event.carries.some(({ id, revision }) =>
    removed.some((record) => record.entityId === id && record.revision > revision),
  );
  return isEarlier && isKeptInRecords(event);
}
