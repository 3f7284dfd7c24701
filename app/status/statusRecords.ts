/*
 * Turns a status choice into the request for the change, with the entity records nested under its
 * data. The number of the new status is looked up once and goes into both the request and the
 * element's record. A reason that the choice lacks becomes null in the request but is left out of
 * the records, where the planned dates and the user also depend on the choice's flags.
 */
import { NO_EVENT_ID } from 'tavrin-common/common/constants';
import type { EntityMap, EntityRecord } from 'tavrin-common/common/records/uploads';
import type { StatusChoice } from './gates/StatusChoice';
import type { StatusChangeRequest } from './StatusChange';
import { statusNumberOf } from './statusNames';

/**
 * Drops undefined but keeps null: a confirmed choice without a user carries CRMUserID null, an
 * unconfirmed one has no such key.
 */
const withoutUndefined = (record: EntityRecord): EntityRecord =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => value !== undefined));

/** What the lists show of the change until the server has it. */
function entityMapOf(choice: StatusChoice, status: string | undefined): EntityMap {
  const { id, elementId } = choice.assignment;
  return {
    ServiceAssignment: withoutUndefined({
      PrimaryKey: id,
      TransactionReasonCODE: choice.reasonCode,
      TransactionReasonText: choice.reasonText,
      // Dates that were only shown beside the choice may be newer at the office.
      ...(choice.isReschedule && {
        AssignmentPlannedStartDATE: choice.plannedStart,
        AssignmentPlannedFinishDATE: choice.plannedFinish,
      }),
    }),
    ServiceAssignmentElement: withoutUndefined({
      PrimaryKey: elementId,
      ServiceAssignmentID: id,
      Status: status,
      StatusChangeDATE: choice.date,
      CRMUserID: choice.isConfirmed ? (choice.user ?? null) : undefined,
    }),
  };
}

/** The request for a chosen status, with all that the gates have added to the choice. */
export function statusRequest(choice: StatusChoice): StatusChangeRequest {
  const { id, elementId, accountID, workOrderNumber, operationNumber, filterGroupId, parentQueueId } =
    choice.assignment;
  // Undefined when the status list lacks the name: the request then carries an empty status, and
  // the element's record has no Status.
  const status = statusNumberOf(choice.newStatus);
  // This is text, so a status numbered 0 arrives as "0", which is truthy and still fills before.
  const before = statusNumberOf(choice.assignment.status);
  return {
    job: choice.assignment,
    assignmentID: id,
    assignmentElementID: elementId,
    accountID,
    workOrderNumber,
    operationNumber,
    filterGroupId,
    status: status ?? '',
    statusText: choice.newStatus,
    before: before ? { status: Number(before), since: choice.assignment.lastChangeStatusDate } : undefined,
    reasonCode: choice.reasonCode ?? null,
    reasonText: choice.reasonText ?? null,
    user: choice.user ?? null,
    isRevert: choice.isRevert ?? false,
    isReschedule: choice.isReschedule ?? false,
    changeStatusDate: choice.date ?? null,
    timeReport: choice.timeReport,
    data: {
      entityId: id,
      queueId: id,
      eventId: NO_EVENT_ID,
      entityName: 'ServiceAssignment',
      filterGroupId,
      parentQueueId,
      entityMap: entityMapOf(choice, status),
    },
  };
}
