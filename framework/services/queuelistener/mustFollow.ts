import { assignmentOf } from '../../common/cache/jobOf';
import { unsentRecordsOf } from '../../common/cache/overtaking';
import { readOn } from '../../common/cache/sharedRecords';
import { selectEvents } from '../../core/queue/queueTables';
import type { StoredEvent } from '../../core/queue/storedEvent';
import type { Carried } from '../../core/types';
import { canLeave } from './canLeave';
import { isPatient } from './isPatient';

/** What is made of all that was entered for a job: its papers, the notes that say who has signed, its completion. */
const SUMS_UP = /^\/Print\/|[?&]AppendSignOff=true|^\/ServiceAssignment\/Update\/Complete\?/;

/**
 * Whether an event would sum up a job without something that was entered before it. That stands in queues of its own, and is
 * on its way. What was refused, or has to wait for something else, is not waited for, and nothing for longer than a day.
 */
export async function mustFollow(event: StoredEvent): Promise<boolean> {
  const { owner, eventId, queueId } = event;
  if (!SUMS_UP.test(event.url) || !isPatient(event)) return false;
  const [own] = await unsentRecordsOf(event);
  if (!own) return false;
  const earlier = await selectEvents(owner, {
    sql: "eventId < ? AND queueId <> ? AND state = 'WAITING'",
    values: [Number(eventId), queueId],
  });
  const records = await unsentRecordsOf({ owner, carries: earlier.flatMap(({ carries }) => carries) });
  const job = assignmentOf(own);
  const ofJob = records.filter((record) => assignmentOf(record) === job);
  const ids = new Set(ofJob.map(({ entityId }) => entityId.toUpperCase()));
  // A meter's record names the job on which it was read last.
  const isOfJob = (save: Carried): boolean => {
    const meterJob = readOn(save);
    return meterJob === undefined ? ids.has(save.id) : meterJob === job;
  };
  for (const other of earlier) if (other.carries.some(isOfJob) && (await canLeave(other))) return true;
  return false;
}
