// The cancellation of work that the office has called off or replaced: the server then cancels all that it has of the job,
// also what was entered for the new version and has come before it.
import { jobOf, unsentRecordsOf } from '../../common/cache/overtaking';
import { OperationStatus, StatusType } from '../../common/constants';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { isCoreServer } from '../../core/net/serverAddress';
import { mark } from '../../core/queue/mark';
import { selectEvents } from '../../core/queue/queueTables';
import { idsInAddress, isRemoval, keysIn } from '../../core/queue/sameRecord';
import type { StoredEvent } from '../../core/queue/storedEvent';
import { isOfReplacedWork } from '../CancelTransactionService';
import { EntityService } from '../EntityService';
import { canLeave } from './canLeave';
import { isResending, resendReports } from './resending';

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

const CANCELS = "url LIKE '/Transaction/Cancel?%'";
const RESENDS = "url LIKE '/Transaction/Resend?%'";

/**
 * Whether an event has to wait for others of its job: cancellations leave first, in their order, then what was reported before
 * them and is passed on once more, and then all else. Hours come before their deletion. What was refused is not waited for.
 */
export async function mustFollowCancellation(event: StoredEvent): Promise<boolean> {
  const isCancellation = isOfReplacedWork(event);
  const leaders = isCancellation || isResending(event) ? CANCELS : `(${CANCELS} OR ${RESENDS})`;
  for (const other of await ofSameJob(event, `state = 'WAITING' AND ${leaders}`)) {
    const isLater = isCancellation && Number(other.eventId) >= Number(event.eventId);
    const leads = isResending(other) || (isOfReplacedWork(other) && !isLater);
    if (leads && (await canLeave(other))) return true;
  }
  return false;
}

const NOTICES: readonly number[] = [OperationStatus.CancelledNotification, StatusType.CancelledNotification];

/**
 * Readies the server for a cancellation that leaves now: what it would take with it follows it. False: it must not leave.
 * Somebody else has noted the new version of the work since, a colleague, or the technician on another device, and what the
 * server has of the job by now was entered for that.
 */
export async function prepareCancellation(event: StoredEvent): Promise<boolean> {
  const query = new URLSearchParams(event.url.split('?')[1]);
  const assignmentId = query.get('ServiceAssignmentID') ?? '';
  const elementId = query.get('ServiceAssignmentElementID') ?? undefined;
  const [table, id] = elementId
    ? (['ServiceAssignmentElement', elementId] as const)
    : (['ServiceAssignment', assignmentId] as const);
  const work = await EntityService.get(table, id, false, 'WAIT_FOR_NETWORK');
  const hasNewVersion = query.has('NewVersion');
  if (hasNewVersion && ParseUtils.parseInt(work?.NewVersion) === 0) return false;
  const posted = await postOthersAnew(event);
  // All that belongs to a closed order is given up, as the technician has confirmed.
  if (hasNewVersion || NOTICES.includes(ParseUtils.parseInt(work?.Status)))
    await resendReports(event, [assignmentId, elementId], posted);
  return true;
}

/**
 * Has what the server may be at work on posted anew: it follows the cancellation that leaves now. Gives the ids of the
 * records in it, also where an earlier try has done so. A deletion is not among them: posted anew, it finds nothing to delete.
 */
async function postOthersAnew(cancellation: StoredEvent): Promise<readonly string[]> {
  const others = (await ofSameJob(cancellation, 'openPosts + inheritedPosts > 0')).filter(
    (event) =>
      !isOfReplacedWork(event) &&
      isCoreServer(event.ajaxOptions.endpointUrl) &&
      !event.ajaxOptions.zelk?.isOnce,
  );
  for (const event of others) await mark.anew(event);
  return others.filter((event) => !isRemoval(event)).flatMap(keysIn);
}
