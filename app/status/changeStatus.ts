import { announce } from 'tavrin-common/actions/announce';
import { EditableFilterActionCreator } from 'tavrin-common/actions/EditableFilterActionCreator';
import { StatusType } from 'tavrin-common/common/constants';
import type { EntityMap, EntityUpload } from 'tavrin-common/common/records/uploads';
import { eventEmitter } from 'tavrin-common/core/eventEmitter';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { Dispatcher } from '../base/dispatch/Dispatcher';
import { unreportedMaterial } from './checks/materialLines';
import { requestFailure } from './checks/refusalTexts';
import { checkStatusChange } from './checks/StatusCheckChain';
import type { StatusChangeRequest, StatusOutcome } from './StatusChange';
import { isHandBack, targetOf } from './statusNames';
import { reportTimeAutomatically } from './update/autoTimeReporting';
import { writeStatus } from './update/writeStatus';

/** Tells the screens how a change has ended. */
function announced(request: StatusChangeRequest, outcome: StatusOutcome): StatusOutcome {
  if (outcome.end === 'refused')
    Dispatcher.dispatch('CHANGE_ASSIGNMENT_STATUS_FAILED', { refusal: outcome.refusal });
  if (outcome.end === 'time missing')
    Dispatcher.dispatch('DISPLAY_MODAL_TO_REPORT_TIME', { params: request });
  if (outcome.end === 'done') announceDone(request.assignmentID);
  return outcome;
}
function announceDone(assignmentID: string): void {
  Dispatcher.dispatch('CHANGE_ASSIGNMENT_STATUS_DONE', { assignmentID });
  eventEmitter.emit('CACHED_WITHOUT_STATUS_DISPLAY');
}

async function write(
  request: StatusChangeRequest,
  record?: EntityMap,
  time?: readonly EntityUpload[],
): Promise<StatusOutcome> {
  const written = await announce('changeStatus - write', () => writeStatus(request, record, time));
  if (!written.ok) return announced(request, { end: 'refused', refusal: requestFailure(written.error) });
  return announced(request, { end: 'done', question: written.result });
}

/** Writes the change, and the automatic time reports in step with it. */
async function update(request: StatusChangeRequest, record?: EntityMap): Promise<StatusOutcome> {
  const { changes, warning } = await reportTimeAutomatically(request);
  const [outcome, lines] = await Promise.all([
    write(request, record, changes),
    targetOf(request) === StatusType.WorkCompleted ? unreportedMaterial(request) : undefined,
  ]);
  if (!DetailStore.getIsSavingReportTime()) EditableFilterActionCreator.refreshList();
  return outcome.end === 'done' ? { end: 'done', warning, question: outcome.question ?? lines } : outcome;
}

/**
 * Runs the checks of the requested status, writes the change with what that status asks for, and announces it. It never
 * rejects, and answers no refusal: `carryThrough` does.
 *
 *   checks ─► automatic time reports ─► written ─► uploaded ─► completed ─► 'done'
 *     ├─► 'refused'                        └─► 'refused': nothing of the change is kept
 *     ├─► 'admitted'       a hand-back: sent again once all is handed in, it is written unchecked
 *     └─► 'time missing'   an approval: `writeCheckedChange` goes on once time is reported
 */
export async function changeStatus(
  request: StatusChangeRequest,
  isHandedIn = false,
  isRetry = false,
): Promise<StatusOutcome> {
  const isOnlyChecked = isHandBack(request) && !isHandedIn;
  if (!isOnlyChecked) Dispatcher.dispatch('CHANGE_ASSIGNMENT_STATUS', { params: request, isRetry });
  if (isHandBack(request) && !isOnlyChecked) return update(request);

  const { refusal, record, isTimeMissing, isTimeUnread, laborTime } = await checkStatusChange(
    request,
    isHandedIn,
  );
  if (refusal) return announced(request, { end: 'refused', refusal });
  if (isOnlyChecked) return { end: 'admitted' };
  if (isTimeMissing) return announced(request, { end: 'time missing', request, isUnread: isTimeUnread });
  // Where these hours stand for all of the work, nothing runs that would have to end.
  return laborTime?.length ? write(request, record, laborTime) : update(request, record);
}

/** Writes an approval that has ended as 'time missing'. Without a parent of its own it is sent after that queue. */
export function writeCheckedChange(
  request: StatusChangeRequest,
  parentQueueId?: string,
): Promise<StatusOutcome> {
  Dispatcher.dispatch('CHANGE_ASSIGNMENT_STATUS', { params: request, isRetry: false });
  const data = { ...request.data, parentQueueId: request.data.parentQueueId || parentQueueId };
  return write({ ...request, data });
}

/** Tells the screens that the technician is through with an operation. Nothing is written. */
export function closeAssignment(assignmentID: string): void {
  Dispatcher.dispatch('CLOSE_ASSIGNMENT', { assignmentID });
  announceDone(assignmentID);
}
