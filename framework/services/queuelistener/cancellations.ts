// The cancellation of work that the office has called off or replaced: the server then cancels all that it has of the job,
// also what was entered for the new version and has come before it.
import { jobOf } from '../../common/cache/jobOf';
import { unsentRecordsOf } from '../../common/cache/overtaking';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { isCoreServer } from '../../core/net/serverAddress';
import { mark } from '../../core/queue/mark';
import { selectEvents } from '../../core/queue/queueTables';
import { idsInAddress, isRemoval, keysIn } from '../../core/queue/sameRecord';
import type { StoredEvent } from '../../core/queue/storedEvent';
import { steersWork } from '../assignments/takenAway';
import { isOfReplacedWork } from '../CancelTransactionService';
import { EntityService } from '../EntityService';
import { canLeave } from './canLeave';
import { isOfResentRecord, isResending, type Posted, resendReports } from './resending';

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

/** Whether the server may still carry out a cancellation of the job that has timed out, and takes what comes before that. */
const mayBeCancelledYet = async (event: StoredEvent): Promise<boolean> =>
  (await ofSameJob(event, `stoppedBy = 'TIMED_OUT' AND ${CANCELS}`)).some(isOfReplacedWork);

/** Whether an event only says how the work goes on. The completion sums up what was reported, and follows it. */
const isStatus = async (event: StoredEvent): Promise<boolean> =>
  !event.url.startsWith('/ServiceAssignment/Update/Complete?') &&
  (await unsentRecordsOf(event)).some(steersWork);

/**
 * Whether an event has to wait for others of its job: cancellations leave first, in their order, then what was reported before
 * them and is passed on once more, and then all else. Statuses need none of that. Hours come before their deletion, also where
 * they wait for a cancellation that has timed out. What was refused is not waited for.
 */
export async function mustFollowCancellation(event: StoredEvent): Promise<boolean> {
  const [isCancellation, isResent] = [isOfReplacedWork(event), isResending(event)];
  if (isResent && (await mayBeCancelledYet(event))) return true;
  const others = await ofSameJob(event, `state = 'WAITING' AND (${CANCELS} OR ${RESENDS})`);
  const followsReports = others.some(isResending) && !isCancellation && !isResent && !(await isStatus(event));
  for (const other of others) {
    const isLater = isCancellation && Number(other.eventId) >= Number(event.eventId);
    const leads = isResending(other)
      ? followsReports && (isOfResentRecord(event, other) || !(await mayBeCancelledYet(other)))
      : isOfReplacedWork(other) && !isLater;
    if (leads && (await canLeave(other))) return true;
  }
  return false;
}

/**
 * Whether somebody else has noted the new version of the work since: a colleague, or the technician on another device. What
 * the server has of the job by now was entered for that version, and must not be cancelled.
 */
async function isNotedElsewhere(assignmentId: string, elementId: string | undefined): Promise<boolean> {
  const work = elementId
    ? await EntityService.get('ServiceAssignmentElement', elementId, false, 'WAIT_FOR_NETWORK')
    : await EntityService.get('ServiceAssignment', assignmentId, false, 'WAIT_FOR_NETWORK');
  return ParseUtils.parseInt(work?.NewVersion) === 0;
}

/** Readies the server for a cancellation that leaves now: what it would take with it follows it. False: it must not leave. */
export async function prepareCancellation(event: StoredEvent): Promise<boolean> {
  const query = new URLSearchParams(event.url.split('?')[1]);
  const assignmentId = query.get('ServiceAssignmentID') ?? '';
  const elementId = query.get('ServiceAssignmentElementID') ?? undefined;
  const hasNewVersion = query.has('NewVersion');
  if (hasNewVersion && (await isNotedElsewhere(assignmentId, elementId))) return false;
  const posted = await postOthersAnew(event);
  // All that belongs to a closed order is given up, as the technician has confirmed.
  const isReplaced = event.ajaxOptions.zelk?.about?.entityName === 'ConfirmReplaced';
  if (hasNewVersion || isReplaced) await resendReports(event, [assignmentId, elementId], posted);
  return true;
}

/**
 * Has what the server may be at work on posted anew: it follows the cancellation that leaves now. Gives the records in it, also
 * where an earlier try has done so. A deletion is not among them: posted anew, it finds nothing to delete.
 */
async function postOthersAnew(cancellation: StoredEvent): Promise<readonly Posted[]> {
  const others = (await ofSameJob(cancellation, 'openPosts + inheritedPosts > 0')).filter(
    (event) =>
      !isOfReplacedWork(event) &&
      isCoreServer(event.ajaxOptions.endpointUrl) &&
      !event.ajaxOptions.zelk?.isOnce,
  );
  for (const event of others) await mark.anew(event);
  const areStatuses = await Promise.all(others.map(isStatus)); // they name the job, and report nothing on it
  return others
    .filter((event, index) => !isRemoval(event) && !areStatuses[index])
    .flatMap((event) => keysIn(event).map((key) => ({ key, isCreation: event.type === 'CREATE' })));
}
