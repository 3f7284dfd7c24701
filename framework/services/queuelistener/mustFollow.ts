import { assignmentOf, unsentRecordsOf } from '../../common/cache/overtaking';
import { environment } from '../../core/environment';
import { selectEvents } from '../../core/queue/queueTables';
import type { StoredEvent } from '../../core/queue/storedEvent';
import { canLeave } from './canLeave';

/** What is made of all that was entered for a job: its papers, the notes that say who has signed, its completion. */
const SUMS_UP = /^\/Print\/|[?&]AppendSignOff=true|^\/ServiceAssignment\/Update\/Complete\?/;
const PATIENCE_MS = 86_400_000;

/**
 * Whether an event would sum up a job without something that was entered before it. That stands in queues of its own, and is
 * on its way. What was refused, or has to wait for something else, is not waited for, and nothing for longer than a day.
 */
export async function mustFollow(event: StoredEvent): Promise<boolean> {
  const { owner, eventId, queueId, createDate } = event;
  if (!SUMS_UP.test(event.url) || environment.now() - Date.parse(createDate) > PATIENCE_MS) return false;
  const [own] = await unsentRecordsOf(event);
  if (!own) return false;
  const earlier = await selectEvents(owner, {
    sql: "eventId < ? AND queueId <> ? AND state = 'WAITING'",
    values: [Number(eventId), queueId],
  });
  const records = await unsentRecordsOf({ owner, carries: earlier.flatMap(({ carries }) => carries) });
  const ofJob = records.filter((record) => assignmentOf(record) === assignmentOf(own));
  const ids = new Set(ofJob.map(({ entityId }) => entityId.toUpperCase()));
  for (const other of earlier)
    if (other.carries.some(({ id }) => ids.has(id)) && (await canLeave(other))) return true;
  return false;
}
