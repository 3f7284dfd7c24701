import { assignmentOf } from '../../common/cache/jobOf';
import { unsentRecordsOf } from '../../common/cache/overtaking';
import { isKeptInRecords } from '../../common/cache/sharedRecords';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { StringUtils } from '../../common/utils/StringUtils';
import { environment } from '../../core/environment';
import type { StoredEvent } from '../../core/queue/storedEvent';
import { isCompletedByOffice, steersWork, takenAway } from '../assignments/takenAway';
import { listedElements, type Whose, whoseJob } from '../assignments/whoseJob';

/** How long one answer of the technician's list serves all that waits. */
const LIST_HOLDS_FOR_MS = 60_000;

/** Whether work stands so that the technician may give this element that status. */
function maySteer(whose: Whose, elementId: string, status: unknown): boolean {
  if (whose.is !== 'HIS' || !StringUtils.equalsIgnoreCase(whose.elementId, elementId)) return false;
  return !isCompletedByOffice(whose.status) || isCompletedByOffice(status ?? whose.status);
}

/** The changes of which the technician has been told. */
const heldBack = new Set<string>();

/**
 * Whether an event would steer work that is somebody else's by now, or that the office has called off, completed or planned
 * anew, and its records can wait on. A server that refuses to say how the work stands judges the event itself. Gives
 * 'UNANSWERED' when it says nothing.
 */
export async function steersOthersWork(event: StoredEvent): Promise<boolean | 'UNANSWERED'> {
  const change = (await unsentRecordsOf(event)).find(steersWork);
  if (!change || !(await isKeptInRecords(event))) return false;
  const assignmentId = assignmentOf(change);
  const { PrimaryKey, Status } = change.entityMap.ServiceAssignmentElement ?? {};
  const elementId = String(PrimaryKey ?? '');
  if (!elementId || !change.filterGroupId) return takenAway.has(assignmentId);
  const since = Math.max(Date.parse(event.createDate), environment.now() - LIST_HOLDS_FOR_MS);
  const listed = listedElements(change.filterGroupId, since);
  const whose = await whoseJob({ assignmentId, elementId }, listed, 'WAIT_FOR_NETWORK');
  if (whose.is === 'NOT_KNOWN') return 'UNANSWERED';
  if (whose.is === 'UNTOLD') return takenAway.has(assignmentId);
  takenAway[whose.is === 'HIS' ? 'remove' : 'add'](assignmentId);
  if (maySteer(whose, elementId, Status)) return false;
  if (!heldBack.has(change.entityId)) dispatch('STATUS_HELD_BACK', { assignmentId });
  heldBack.add(change.entityId);
  return true;
}
