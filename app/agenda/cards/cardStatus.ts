import { OperationStatus, StatusType } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import type { LatestStatusChange } from '../../base/state/AgendaList';
import { isClosed, isOperationCompleted, lastStepTime, latestStatus } from '../../base/state/jobStatus';
import type { AssignmentForStatus } from '../../status/gates/StatusChoice';
import { HANDED_BACK, statusNameOf } from '../../status/statusNames';
import type { AgendaCard } from './AgendaCard';
import { textOn } from './cardRecords';

const { Assigned, Dispatched, WorkApprovedByCustomer } = StatusType;
const RUNNING: readonly number[] = [
  StatusType.TravelStarted,
  StatusType.TravelBackStarted,
  StatusType.ArrivedOnSite,
  StatusType.WorkStarted,
];

export interface CardStatus {
  readonly status: number;
  /** The time of the latest change, in epoch ms. */
  readonly lastChangeStatusDate?: number;
  /** The technician is through with it. */
  readonly isHidden: boolean;
}

export function cardStatus(card: AgendaCard, change?: LatestStatusChange): CardStatus {
  const ofRow = ParseUtils.parseInt(textOn(card, 'status'));
  const latest = latestStatus(ofRow, change?.Status);
  return {
    status: latest || (ofRow === Dispatched ? Assigned : ofRow),
    lastChangeStatusDate: lastStepTime(
      DateUtils.utcDateTimeToEpochTime(change?.ChangeStatusDate),
      textOn(card, 'statusDate'),
    ),
    isHidden:
      HANDED_BACK.includes(latest) ||
      (latest === WorkApprovedByCustomer && !IsFeatureEnabled('DisplayCompletedOperations')),
  };
}

export const isRunning = (status: number): boolean => RUNNING.includes(status);
/** Its work has started, and may stand still since. */
export const isBegun = (status: number): boolean =>
  status >= StatusType.WorkStarted && status < StatusType.Deferred;
/** Its work is finished or taken away: nothing of it starts any more. */
export const isDone = (status: number): boolean =>
  (status >= StatusType.WorkCompleted && status <= StatusType.Cancelled) || HANDED_BACK.includes(status);

/** A work order that the office has closed while the technician still has it. */
export interface ClosedOrder {
  readonly hasClosedWorkOrder: true;
  readonly closedPrimaryKey: string;
  readonly closedWorkOrderStatus: number;
  readonly closedWorkOrderNo: string;
  readonly closeWOAssingmentNo: string;
  readonly closeWOAssingmentID: string;
  readonly closedAccountID: string;
  readonly isOperationCompleted: boolean;
}

/** Gives nothing while the order is open. The server's word counts before what a change has put into the cells. */
export function closedOrderOf(card: AgendaCard): ClosedOrder | undefined {
  const order = ParseUtils.parseInt(card.ServiceOrderHeadStatus || textOn(card, 'orderStatus'));
  const operation = card.ServiceAssignmentStatus || textOn(card, 'operationStatus');
  if (!isClosed(order, operation, textOn(card, 'status'))) return undefined;
  return {
    hasClosedWorkOrder: true,
    closedPrimaryKey: card.PrimaryKey,
    closedWorkOrderStatus: order,
    closedWorkOrderNo: textOn(card, 'orderNumber'),
    closeWOAssingmentNo: textOn(card, 'operationNumber'),
    closeWOAssingmentID: textOn(card, 'assignmentId') || card.PrimaryKey,
    closedAccountID: textOn(card, 'accountId'),
    isOperationCompleted: isOperationCompleted(operation),
  };
}

/** Finds the job to begin with: the earliest that is not begun, while none runs. */
export function nextCard(
  cards: readonly AgendaCard[],
  statusOf: (card: AgendaCard) => CardStatus,
): AgendaCard | undefined {
  if (cards.some((card) => isRunning(statusOf(card).status) && !closedOrderOf(card))) return undefined;
  const startOf = (card: AgendaCard): string => textOn(card, 'plannedStart');
  const open = cards.filter(
    (card) =>
      statusOf(card).status === Assigned &&
      startOf(card) &&
      !closedOrderOf(card) &&
      // Neither completed nor called off by the office.
      ParseUtils.parseInt(card.ServiceAssignmentStatus || textOn(card, 'operationStatus')) <
        OperationStatus.Completed,
  );
  return open.reduce((first, card) => (first && startOf(first) <= startOf(card) ? first : card), open[0]);
}

/** Gives what the status button needs to know of a card. */
export function assignmentForStatus(
  card: AgendaCard,
  { status, lastChangeStatusDate }: Omit<CardStatus, 'isHidden'>,
): AssignmentForStatus {
  return {
    id: card.PrimaryKey,
    elementId: textOn(card, 'elementId'),
    filterGroupId: card.FilterGroupId,
    parentQueueId: card.ParentQueueId,
    accountID: textOn(card, 'accountId') || undefined,
    equipmentId: textOn(card, 'joinedEquipmentId') || textOn(card, 'equipmentId') || undefined,
    workOrderNumber: textOn(card, 'orderNumber'),
    operationNumber: textOn(card, 'operationNumber'),
    description: textOn(card, 'description') || undefined,
    status: statusNameOf(status),
    elementSyncStatus: card.ElementSyncStatus,
    lastChangeStatusDate,
    plannedStartDate: textOn(card, 'plannedStart') || undefined,
    plannedFinishDate: textOn(card, 'plannedFinish') || undefined,
    acceptedStatusDate: textOn(card, 'acceptedDate') || undefined,
    listedSignatures: {
      customer: textOn(card, 'customerSignature'),
      technician: textOn(card, 'technicianSignature'),
    },
  };
}
