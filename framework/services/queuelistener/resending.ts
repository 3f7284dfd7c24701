// Requests to the back office that are passed on once more. The server's log tells how each stands, so that none is taken twice.
import { upper } from '../../common/cache/cacheDatabase';
import { assignmentOf } from '../../common/cache/jobOf';
import { LocalCache } from '../../common/cache/LocalCache';
import { unsentRecordsOf } from '../../common/cache/overtaking';
import {
  isRestatement,
  StatusType,
  TableIDs,
  TransactionStatus,
  TransactionType,
} from '../../common/constants';
import { progressOf } from '../../common/entities/news';
import { bookedSince, replacedUseOf } from '../../common/entities/replacedUse';
import type { TransactionRow } from '../../common/records/transactions';
import { StringUtils } from '../../common/utils/StringUtils';
import { currentOwner } from '../../core/auth/owner';
import { selectEvents } from '../../core/queue/queueTables';
import { idsInAddress, keysIn } from '../../core/queue/sameRecord';
import { isRefused, type StoredEvent } from '../../core/queue/storedEvent';
import type { RequestOptions } from '../../core/types';
import { EntityService } from '../EntityService';
import { refusalStatus } from '../executor/errorText';
import { address, JSON_HEADERS } from '../executor/queueWrite';
import { ViewTransactionService } from '../ViewTransactionService';

const { created, sent, completed, failed, resent, pending, cancelled } = TransactionStatus;
const NOT_TAKEN: readonly string[] = [created, sent, failed, resent, pending].map(({ value }) => value);
const CAN_BE_RESENT: readonly string[] = [failed.value, cancelled.value];
const CALLED_OFF: readonly number[] = [StatusType.CancelledNotification, StatusType.Cancelled];

/** The kinds that say how the work goes on. They end with the plan that they were made for. */
const STEERING: readonly string[] = [
  TransactionType.ChangeStatus.Value,
  TransactionType.RescheduleOperation.Value,
  TransactionType.CompleteOperation.Value,
  TransactionType.RejectOperation.Value,
  TransactionType.ReassignOperation.Value,
];

/** The kinds that add a record. No later change of it makes it. */
const ADDING: readonly string[] = [
  TransactionType.AddTimeTransaction.Value,
  TransactionType.AddMiscCost.Value,
  TransactionType.AddMaterial.Value,
];

/** A record that the device posts anew itself. */
export interface Posted {
  readonly key: string;
  readonly isCreation: boolean;
}

/** Whether an event has a request passed on once more. */
export const isResending = ({ url }: Pick<StoredEvent, 'url'>): boolean =>
  url.startsWith('/Transaction/Resend?');

/** The end of the name of the queue in which the reports on a record are passed on once more, in their order. */
const queueEnd = (recordId: string): string => `_${recordId}_RESEND`;

/** Whether an event is about the record of which the other one has a report passed on once more. */
export const isOfResentRecord = (event: StoredEvent, { queueId }: StoredEvent): boolean =>
  [...keysIn(event), ...idsInAddress(event).map(([, id]) => id)].some((id) => queueId.endsWith(queueEnd(id)));

/** The queued events that name a request: what the technician has decided about it, or wants to have passed on once more. */
const eventsAbout = (owner: string, requestId: string): Promise<StoredEvent[]> =>
  selectEvents(owner, {
    sql: "url LIKE '/Transaction/%' AND instr(upper(url), ?)",
    values: [upper(requestId)],
  });

/** Whether what the technician has decided about a refused request is still to arrive. */
export const isBeingMended = async (requestId: string): Promise<boolean> =>
  (await eventsAbout(currentOwner(), requestId)).some((event) => !isRefused(event));

const readNow = (table: string, id: unknown) =>
  EntityService.get(table, String(id), false, 'WAIT_FOR_NETWORK');

/** What the server has passed on to the back office of a job, in that order. The log begins with the newest. */
async function requestsOf(assignmentId: string): Promise<readonly TransactionRow[]> {
  const job = await readNow('ServiceAssignment', assignmentId);
  const order = job && (await readNow('ServiceOrderHead', job.ServiceOrderHeadID));
  if (!order) return [];
  const { TransactionList } = await ViewTransactionService.getTransactionsOfOperation(
    {
      orderNumber: String(order.OrderNumber ?? ''),
      operationNumber: String(job.ServiceAssignmentNumber ?? ''),
      internalOrderNumber: String(order.InternalOrderNumber ?? ''),
    },
    'WAIT_FOR_NETWORK',
  );
  const timeOf = ({ CreateDate }: TransactionRow): number => new Date(CreateDate).getTime();
  return [...(TransactionList ?? [])].reverse().sort((one, other) => timeOf(one) - timeOf(other));
}

/** Whether the back office has refused a correction, and has taken over a later one of the same record. */
const isSettled = (request: TransactionRow, index: number, log: readonly TransactionRow[]): boolean =>
  request.RequestStatus === failed.value &&
  isRestatement(String(request.TransactionType)) &&
  log
    .slice(index + 1)
    .some(
      ({ Key, TransactionType: type, RequestStatus }) =>
        StringUtils.equalsIgnoreCase(Key, request.Key) &&
        isRestatement(String(type)) &&
        RequestStatus === completed.value,
    );

const isResult = ({ TransactionType: type }: TransactionRow): boolean =>
  String(type) === TransactionType.ChangeInspection.Value;

/** Whether the office has called off or replaced an inspection. One that the server refuses to show isn't known to be. */
async function isOutdated(inspectionId: unknown): Promise<boolean> {
  const inspection = await readNow('ServiceAssignmentElement', inspectionId).catch((error: unknown) => {
    if (refusalStatus(error) === undefined) throw error;
  });
  return Number(inspection?.NewVersion) === 1 || CALLED_OFF.includes(Number(inspection?.Status));
}

/** Leaves out the results of inspections that are outdated. */
async function withoutOutdated(requests: readonly TransactionRow[]): Promise<readonly TransactionRow[]> {
  const inspections = [...new Set(requests.filter(isResult).map(({ ElementID }) => ElementID))];
  const areOutdated = await Promise.all(inspections.map(isOutdated));
  return requests.filter(
    (request) => !(isResult(request) && areOutdated[inspections.indexOf(request.ElementID)]),
  );
}

/**
 * Has all that was reported on a job, or on one of its elements, and that the back office has not taken over, passed on once
 * more: its cancellation leaves now, and would end it. The results of an inspection that was replaced go with it. What of it
 * the device posts anew itself is `posted`.
 */
export async function resendReports(
  { owner }: StoredEvent,
  [assignmentId, elementId]: readonly [assignmentId: string, elementId?: string],
  posted: readonly Posted[],
): Promise<void> {
  const log = await requestsOf(assignmentId);
  const unsettled = log.filter((...given) => !isSettled(...given));
  const open = unsettled.filter(
    ({ RequestStatus, TransactionType: type, ServiceAssignmentID, ElementID, Key }) =>
      NOT_TAKEN.includes(RequestStatus) &&
      !STEERING.includes(String(type)) &&
      [ServiceAssignmentID, ElementID].some((id) =>
        StringUtils.equalsIgnoreCase(id, elementId ?? assignmentId),
      ) &&
      !posted.some(
        ({ key, isCreation }) => key === upper(Key) && (isCreation || !ADDING.includes(String(type))),
      ),
  );
  // What the technician has decided about a request, or an earlier try has queued, stands. The rest is queued by its record,
  // so that it stays in order.
  for (const { ORREXRequestTableID: id, Key } of await withoutOutdated(open))
    if (id && !(await eventsAbout(owner, id)).length)
      await ViewTransactionService.resendFailedTransaction(
        id,
        assignmentId,
        assignmentId + queueEnd(upper(Key) || id),
      );
}

/** The kinds that report how much of a part was used. */
const USING = ['AddMaterial', 'ChangeMaterial'] as const;

/**
 * Gives the correction that takes the place of a report on a part, where that may say how many were used in all, and the office
 * has booked some of them since. As it leaves, it is fitted to what is still to be booked. Undefined where nothing was booked.
 */
async function correctionOf(request: TransactionRow): Promise<RequestOptions | undefined> {
  const kind = USING.find((name) => TransactionType[name].Value === String(request.TransactionType));
  const change = kind && (await LocalCache.getEntityUpload(String(request.Key)));
  if (!change || progressOf(change, 'ServiceLine', 'UsedQty') === 'DRAFT') return undefined;
  const replacedUse = replacedUseOf(change);
  const line = await readNow('ServiceLine', request.Key);
  if (!line || !replacedUse || !bookedSince(replacedUse, line.ReportedQty)) return undefined;
  return {
    urlResource: address(['Transaction', kind, 'Correction'], {
      ORREXRequestTableID: request.ORREXRequestTableID,
    }),
    headers: { ...JSON_HEADERS },
    data: [{ TableID: TableIDs.ServiceLine, Value: line }],
  };
}

/**
 * Gives an event that has something passed on once more as it leaves now. The back office may have taken that by then, or be at
 * work on it, or the technician have decided otherwise.
 */
export async function resendingAsItLeaves(event: StoredEvent): Promise<RequestOptions | 'NEEDLESS'> {
  const id = new URLSearchParams(event.url.split('?')[1]).get('TransactionID') ?? '';
  const others = (await eventsAbout(event.owner, id)).filter(({ state }) => state === 'WAITING');
  if (others.some((other) => !isResending(other) || Number(other.eventId) < Number(event.eventId)))
    return 'NEEDLESS';
  const [change] = await unsentRecordsOf(event);
  const assignmentId = change && assignmentOf(change);
  if (!assignmentId) return event.ajaxOptions;
  const request = (await requestsOf(assignmentId)).find(({ ORREXRequestTableID }) =>
    StringUtils.equalsIgnoreCase(ORREXRequestTableID, id),
  );
  if (!request) return event.ajaxOptions;
  if (!CAN_BE_RESENT.includes(request.RequestStatus)) return 'NEEDLESS';
  const correction = await correctionOf(request);
  return correction ? { ...event.ajaxOptions, ...correction } : event.ajaxOptions;
}
