// Work that the office has given to somebody else, or called off.
import { OperationStatus, StatusType } from '../../common/constants';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { EntityRecord, EntityUploadRecord } from '../../common/records/uploads';
import type { ListedJob } from '../../common/storage/ListedJobsLocalStorage';
import { storedIdList } from '../../common/storage/LocalStore';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { StringUtils } from '../../common/utils/StringUtils';
import { EntityService } from '../EntityService';

/**
 * Assignments that are somebody else's by now, or that the office has called off. Their unsent changes stay, but bring no card
 * back, and nothing of them is sent unasked.
 */
export const takenAway = storedIdList('KEY_DEALLOCATED_ASSIGNMENT_IDS_STORAGE');

/** Whether the office has called the work off: the technician has still to confirm that, or has done so. */
export const isCalledOff = (status: unknown): boolean =>
  [StatusType.CancelledNotification, StatusType.Cancelled].some(
    (each) => each === ParseUtils.parseInt(status),
  );

/** Whether a status says that the office has completed the work. Where it doesn't do that, the technician's own goes on. */
export const isCompletedByOffice = (status: unknown): boolean =>
  ParseUtils.parseInt(status) === StatusType.WorkApprovedByCustomer &&
  IsFeatureEnabled('SyncCompletedStatusFromK8');

/** Whether an element, as the server has it now, is cancelled or not the signed-in technician's. */
export function isTaken(element: EntityRecord | undefined): boolean {
  const user = UserLocalStorage.getCrmUserId();
  if (!user || element?.CRMUserID === undefined) return false;
  return (
    !StringUtils.equalsIgnoreCase(String(element.CRMUserID), user) ||
    ParseUtils.parseInt(element.Status) === StatusType.Cancelled
  );
}

/** The statuses of an element that is to be given to somebody else. */
const TO_BE_GIVEN_ON: readonly number[] = [StatusType.Rejected, StatusType.ToBeReasigned];

/**
 * Asks the server whether a job that its agenda lacks is lost to the technician: it is somebody else's, or was withdrawn or
 * deleted. Undefined when nobody is signed in; rejects when the server does not say.
 */
export async function isTakenNow({
  assignmentId,
  elementId,
}: Pick<ListedJob, 'assignmentId' | 'elementId'>): Promise<boolean | undefined> {
  if (!UserLocalStorage.getCrmUserId()) return undefined;
  const element = await EntityService.getFromServer('ServiceAssignmentElement', elementId);
  if (!element || isTaken(element) || TO_BE_GIVEN_ON.includes(ParseUtils.parseInt(element.Status)))
    return true;
  const operation = await EntityService.getFromServer('ServiceAssignment', assignmentId);
  return !operation || ParseUtils.parseInt(operation.Status) === OperationStatus.Cancelled;
}

/**
 * Whether a change says how the work goes on: by a new status, by new dates, or by its end. Only whoever has the work may
 * say so; what somebody has reported on it is taken from everyone. These changes are records beside the assignment's own.
 */
export const steersWork = ({ entityName, entityId }: EntityUploadRecord): boolean =>
  entityName === 'ServiceAssignment_Close' ||
  (entityName === 'ServiceAssignment' && !StringUtils.isGUID(entityId));
