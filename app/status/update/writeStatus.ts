/*
 * Turns a status request into records, keeps them on the device in one step, tells the rest of the
 * app, and only then tries to send. A failure before the keeping rejects and leaves nothing
 * behind; one while sending comes back as a refusal, with the change still kept. An approval also
 * carries its closing and the question about sign-offs, and goes on to its completion once the
 * sending has not failed.
 */
import { announce } from 'tavrin-common/actions/announce';
import { ServiceAssignmentReportedTimeAPI as TimeReports } from 'tavrin-common/api/ServiceAssignmentReportedTimeAPI';
import { sendOtherSaveFirst } from 'tavrin-common/api/upload/sendOtherSaveFirst';
import { uploadPendingChanges } from 'tavrin-common/api/uploadPendingChanges';
import { StatusType } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { mergeEntityMaps } from 'tavrin-common/common/entities/entityMaps';
import type { EntityMap, EntityUpload } from 'tavrin-common/common/records/uploads';
import { closingOf } from 'tavrin-common/services/assignments/closing';
import { type KeptRecord, ServiceAssignmentService } from 'tavrin-common/services/ServiceAssignmentService';
import { Dispatcher } from '../../base/dispatch/Dispatcher';
import { requestFailure } from '../checks/refusalTexts';
import type { StatusChangeRequest, StatusRefusal } from '../StatusChange';
import { targetOf } from '../statusNames';
import { isSyncPoint } from '../syncPoints';
import { completeApproval } from './completion';
import { definiteReport } from './definiteReport';
import { signOffQuestion } from './signOffQuestion';

const { Assigned, Reset, WorkApprovedByCustomer } = StatusType;

function statusChange(request: StatusChangeRequest, status: number, date: number): KeptRecord {
  // The status is written twice, as text in the entity map and as a number in the change. Merging
  // into the request's own map keeps the other values that came with it.
  const element = { ServiceAssignmentElement: { Status: String(status), StatusChangeDATE: date } };
  return {
    record: { ...request.data, entityMap: mergeEntityMaps(request.data.entityMap, element) },
    change: {
      assignmentId: request.assignmentID,
      elementId: request.assignmentElementID,
      status,
      date,
      reasonCode: request.reasonCode,
      reasonText: request.reasonText,
      elementUserId: request.user,
      isRevert: request.isRevert,
    },
  };
}

/**
 * The new dates get an id of their own beside the assignment's, while P0 still ties them to it.
 */
const newDates = ({ assignmentID, data }: StatusChangeRequest): EntityUpload => ({
  ...data,
  entityId: ServiceAssignmentService.newIdBeside(assignmentID),
  status: 'CACHED',
  isBeingQueued: true,
  childFilterParams: { P0: assignmentID },
});
const alone = (record: EntityUpload | undefined): KeptRecord[] => (record ? [{ record }] : []);

/**
 * Keeps a status change on the device with all that belongs to it, all or none, then does what the status asks for.
 * Rejects when nothing is kept. Gives the failure of what could not be queued: that waits for the next sync point.
 */
export async function writeStatus(
  request: StatusChangeRequest,
  checkedRecord?: EntityMap,
  timeReports: readonly EntityUpload[] = [],
): Promise<StatusRefusal | undefined> {
  const { assignmentID, assignmentElementID, data } = request;
  const status = targetOf(request);
  // Thrown before anything is kept, so an unknown status leaves no trace.
  if (!status) throw new Error(`The status list has no number for "${request.statusText}"`);
  // Taken once, so that both halves of a reset and the announcement carry the same moment.
  const date = request.changeStatusDate ?? DateUtils.nowToEpochTimeZeroSec();
  // A reset is kept as two changes in this order, Reset and then Assigned. The last one counts
  // below: the app is told Assigned.
  const statuses = status === Reset ? [Reset, Assigned] : [status];
  const isApproval = status === WorkApprovedByCustomer;
  const report = await definiteReport(request, checkedRecord);
  // Awaited before the keeping, so a rejection here stops the whole change.
  if (report) await sendOtherSaveFirst(report);
  const rescheduling = request.isReschedule ? newDates(request) : undefined;

  await ServiceAssignmentService.keepTogether([
    ...timeReports.map((record) => ({ record })),
    ...alone(report),
    ...statuses.map((each) => statusChange(request, each, date)),
    ...alone(rescheduling),
    ...alone(isApproval ? closingOf(assignmentID, data) : undefined),
    ...alone(isApproval ? signOffQuestion(request) : undefined),
  ]);
  Dispatcher.dispatch('STATUS_CHANGE_KEPT', {
    ServiceAssignmentId: assignmentID,
    ServiceAssignmentElementId: assignmentElementID,
    Status: statuses.at(-1) ?? status,
    ChangeStatusDate: DateUtils.epochTimeToUTCDateTime(date),
  });

  const removed = timeReports.filter(({ isRemoved }) => isRemoved);
  // One that fails is marked as removed, and the next load of the agenda sees to it.
  await Promise.allSettled(removed.map(TimeReports.entityRemove));

  // For a reset, one sync point among its two statuses is enough to upload. Without a sync point
  // only new dates are sent now, and a plain status change waits on the device.
  const queued = await announce('writeStatus - queue', async () => {
    if (statuses.some(isSyncPoint)) await uploadPendingChanges([assignmentID]);
    else if (rescheduling) await ServiceAssignmentService.rescheduleAssignment(rescheduling);
  });
  // An approval that could not be queued stops here: no question, no offer to print, no closing of
  // the assignment.
  if (!queued.ok) return requestFailure(queued.error);
  return isApproval ? completeApproval(request) : undefined;
}
