// Requests to the back office that are passed on once more. The server's log tells how each stands, so that none is taken twice.
import { upper } from '../../common/cache/cacheDatabase';
import { assignmentOf, unsentRecordsOf } from '../../common/cache/overtaking';
import { TransactionStatus, TransactionType } from '../../common/constants';
import type { TransactionRow } from '../../common/records/transactions';
import { StringUtils } from '../../common/utils/StringUtils';
import { selectEvents } from '../../core/queue/queueTables';
import type { StoredEvent } from '../../core/queue/storedEvent';
import { EntityService } from '../EntityService';
import { ViewTransactionService } from '../ViewTransactionService';

const { created, sent, failed, resent, pending, cancelled } = TransactionStatus;
const NOT_TAKEN: readonly string[] = [created, sent, failed, resent, pending].map(({ value }) => value);
const CAN_BE_RESENT: readonly string[] = [failed.value, cancelled.value];

/** The kinds that say how the work goes on. They end with the plan that they were made for. */
const STEERING: readonly string[] = [
  TransactionType.ChangeStatus.Value,
  TransactionType.RescheduleOperation.Value,
  TransactionType.CompleteOperation.Value,
  TransactionType.RejectOperation.Value,
  TransactionType.ReassignOperation.Value,
];

/** What the server has passed on to the back office of a job. */
async function requestsOf(assignmentId: string): Promise<readonly TransactionRow[]> {
  const read = (table: string, id: unknown) =>
    EntityService.get(table, String(id), false, 'WAIT_FOR_NETWORK');
  const job = await read('ServiceAssignment', assignmentId);
  const order = job && (await read('ServiceOrderHead', job.ServiceOrderHeadID));
  if (!order) return [];
  const { TransactionList } = await ViewTransactionService.getTransactionsOfOperation(
    {
      orderNumber: String(order.OrderNumber ?? ''),
      operationNumber: String(job.ServiceAssignmentNumber ?? ''),
      internalOrderNumber: String(order.InternalOrderNumber ?? ''),
    },
    'WAIT_FOR_NETWORK',
  );
  return TransactionList ?? [];
}

/**
 * Has all that was reported on a job, or on one of its elements, and that the back office has not taken over, passed on once
 * more: its cancellation leaves now, and would end it. The results of an inspection that was replaced go with it. `posted` are
 * the ids of records that the device posts anew itself.
 */
export async function resendReports(
  { owner }: StoredEvent,
  [assignmentId, elementId]: readonly [assignmentId: string, elementId?: string],
  posted: readonly string[],
): Promise<void> {
  const ended = elementId ? [...STEERING, TransactionType.ChangeInspection.Value] : STEERING;
  const lost = (await requestsOf(assignmentId)).filter(
    ({ RequestStatus, TransactionType: type, ServiceAssignmentID, ElementID, Key }) =>
      NOT_TAKEN.includes(RequestStatus) &&
      !ended.includes(String(type)) &&
      [ServiceAssignmentID, ElementID].some((id) =>
        StringUtils.equalsIgnoreCase(id, elementId ?? assignmentId),
      ) &&
      !posted.includes(upper(Key)),
  );
  if (!lost.length) return;
  // What the technician has decided about a request, or an earlier try has queued, stands.
  const decided = await selectEvents(owner, { sql: "url LIKE '/Transaction/%'", values: [] });
  for (const { ORREXRequestTableID: id } of lost)
    if (id && !decided.some(({ url }) => upper(url).includes(upper(id))))
      await ViewTransactionService.resendFailedTransaction(id, assignmentId);
}

/** Whether an event would have something passed on anew that the back office has taken by now, or is at work on. */
export async function isTakenMeanwhile(event: StoredEvent): Promise<boolean> {
  if (!event.url.startsWith('/Transaction/Resend?')) return false;
  const [change] = await unsentRecordsOf(event);
  const assignmentId = change && assignmentOf(change);
  if (!assignmentId) return false;
  const id = new URLSearchParams(event.url.split('?')[1]).get('TransactionID');
  const request = (await requestsOf(assignmentId)).find(({ ORREXRequestTableID }) =>
    StringUtils.equalsIgnoreCase(ORREXRequestTableID, id),
  );
  return request !== undefined && !CAN_BE_RESENT.includes(request.RequestStatus);
}
