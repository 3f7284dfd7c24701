// The cancellation of work that the office has called off or replaced: the server then cancels all that it has of the job,
// also what was entered for the new version and has come before it.
import { LocalCache } from '../../common/cache/LocalCache';
import { jobOf, unsentRecordsOf } from '../../common/cache/overtaking';
import { repeatRecord } from '../../common/cache/repeatRecord';
import { isSentStatus } from '../../common/constants/syncStatuses';
import { isAccepted, NUMBERED_TABLES } from '../../common/entities/standing';
import type { EntityUploadRecord } from '../../common/records/uploads';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { StringUtils } from '../../common/utils/StringUtils';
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

/** The work that such a cancellation names. */
function workOf({ url }: StoredEvent): { assignmentId: string; elementId: string; hasNewVersion: boolean } {
  const query = new URLSearchParams(url.split('?')[1]);
  return {
    assignmentId: query.get('ServiceAssignmentID') ?? '',
    elementId: query.get('ServiceAssignmentElementID') ?? '',
    hasNewVersion: query.has('NewVersion'),
  };
}

/**
 * Whether somebody else has noted the new version of the work since: a colleague, or the technician on another device. What
 * the server has of the job by now was entered for that version, and must not be cancelled.
 */
export async function isNotedElsewhere(cancellation: StoredEvent): Promise<boolean> {
  const { assignmentId, elementId, hasNewVersion } = workOf(cancellation);
  if (!hasNewVersion) return false;
  const [table, id] = elementId
    ? (['ServiceAssignmentElement', elementId] as const)
    : (['ServiceAssignment', assignmentId] as const);
  const work = await EntityService.get(table, id, false, 'WAIT_FOR_NETWORK');
  return ParseUtils.parseInt(work?.NewVersion) === 0;
}

/**
 * The times, costs and material of a job that this device has sent. What of them the back office has not accepted goes with a
 * cancellation, and is sent anew.
 */
export const sentReportsOf = async (assignmentId: string): Promise<readonly EntityUploadRecord[]> =>
  (await LocalCache.getEntriesOf(assignmentId)).filter(
    ({ status, entityName }) => isSentStatus(status) && NUMBERED_TABLES.includes(entityName),
  );

/**
 * Has what the server may be at work on posted anew, and what the back office has not accepted sent again: it follows the
 * cancellation that leaves now.
 */
export async function postOthersAnew(cancellation: StoredEvent): Promise<void> {
  const { assignmentId, elementId } = workOf(cancellation);
  for (const report of await sentReportsOf(assignmentId)) {
    const { entityName, entityId } = report;
    const ofServer = await EntityService.get(entityName, entityId, false, 'WAIT_FOR_NETWORK');
    const ofElement = String(ofServer?.ServiceAssignmentElementID || elementId);
    const isCancelled = !elementId || StringUtils.equalsIgnoreCase(ofElement, elementId);
    if (ofServer && isCancelled && !isAccepted(entityName, ofServer))
      await repeatRecord(report, { [entityName]: ofServer });
  }
  for (const event of await ofSameJob(cancellation, 'openPosts > 0')) {
    const { endpointUrl, zelk } = event.ajaxOptions;
    if (!isOfReplacedWork(event) && isCoreServer(endpointUrl) && !zelk?.isOnce) await mark.anew(event);
  }
}
