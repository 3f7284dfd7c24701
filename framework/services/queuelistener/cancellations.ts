// The cancellation of work that the office has called off or replaced: the server then cancels all that it has of the job,
// also what was entered for the new version and has come before it.
import { jobOf, unsentRecordsOf } from '../../common/cache/overtaking';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { isCoreServer } from '../../core/net/serverAddress';
import { mark } from '../../core/queue/mark';
import { selectEvents } from '../../core/queue/queueTables';
import { idsInAddress } from '../../core/queue/sameRecord';
import type { StoredEvent } from '../../core/queue/storedEvent';
import { isOfReplacedWork } from '../CancelTransactionService';
import { EntityService } from '../EntityService';
import { canLeave } from './canLeave';

/** The jobs that an event is about. Its address names one that its record may have left: a meter is read on several jobs. */
const jobsOf = async (event: StoredEvent): Promise<readonly string[]> => [
  ...idsInAddress(event).flatMap(([name, id]) => (name === 'ServiceAssignmentID' ? [id] : [])),
  ...(await unsentRecordsOf(event)).map(jobOf),
];

/** The events that fulfil the condition and have a job in common with this one. */
async function ofSameJob(event: StoredEvent, condition: string): Promise<readonly StoredEvent[]> {
  const others = await selectEvents(event.owner, { sql: condition, values: [] });
  if (!others.length) return [];
  const jobs = await jobsOf(event);
  const jobsOfOthers = await Promise.all(others.map(jobsOf));
  return others.filter((_, index) => jobsOfOthers[index]?.some((job) => jobs.includes(job)));
}

/** Whether a change has to wait until its job's cancellation has arrived. One that was refused cancels nothing. */
export async function mustFollowCancellation(event: StoredEvent): Promise<boolean> {
  if (isOfReplacedWork(event)) return false;
  const others = await ofSameJob(event, "state = 'WAITING' AND url LIKE '/Transaction/Cancel?%'");
  for (const other of others) if (isOfReplacedWork(other) && (await canLeave(other))) return true;
  return false;
}

/**
 * Whether somebody else has noted the new version of the work since: a colleague, or the technician on another device. What
 * the server has of the job by now was entered for that version, and must not be cancelled.
 */
export async function isNotedElsewhere({ url }: StoredEvent): Promise<boolean> {
  const query = new URLSearchParams(url.split('?')[1]);
  if (!query.has('NewVersion')) return false;
  const elementId = query.get('ServiceAssignmentElementID');
  const [table, id] = elementId
    ? (['ServiceAssignmentElement', elementId] as const)
    : (['ServiceAssignment', query.get('ServiceAssignmentID') ?? ''] as const);
  const work = await EntityService.get(table, id, false, 'WAIT_FOR_NETWORK');
  return ParseUtils.parseInt(work?.NewVersion) === 0;
}

/** Has what the server may be at work on posted anew: it follows the cancellation that leaves now. */
export async function postOthersAnew(cancellation: StoredEvent): Promise<void> {
  for (const event of await ofSameJob(cancellation, 'openPosts > 0')) {
    const { endpointUrl, zelk } = event.ajaxOptions;
    if (!isOfReplacedWork(event) && isCoreServer(endpointUrl) && !zelk?.isOnce) await mark.anew(event);
  }
}
