// The cancellation of work that the office has called off or replaced: the server then cancels all that it has of the job,
// also what was entered for the new version and has come before it.
import { ParseUtils } from '../../common/utils/ParseUtils';
import { isCoreServer } from '../../core/net/serverAddress';
import { mark } from '../../core/queue/mark';
import { isRemoval, keysIn } from '../../core/queue/sameRecord';
import type { StoredEvent } from '../../core/queue/storedEvent';
import { syncAllNow } from '../../core/queue/syncLoop';
import { isOfReplacedWork } from '../CancelTransactionService';
import { EntityService } from '../EntityService';
import { isStatus, ofSameJob } from './mustFollow';
import { type Posted, resendReports } from './resending';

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
  if (others.length) void syncAllNow(); // some may have rested until the server says more
  const areStatuses = await Promise.all(others.map(isStatus)); // they name the job, and report nothing on it
  return others
    .filter((event, index) => !isRemoval(event) && !areStatuses[index])
    .flatMap((event) => keysIn(event).map((key) => ({ key, isCreation: event.type === 'CREATE' })));
}
