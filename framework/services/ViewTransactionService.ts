import { TransactionStatus, WebApiModes } from '../common/constants';
import { isNumbered } from '../common/entities/isNumbered';
import type { TransactionListPage } from '../common/records/transactions';
import type { EntityListItem, EntityMap, EntityRecord } from '../common/records/uploads';
import type { QmEvent, ReadMode, RequestOptions } from '../core/types';
import type { MendedRequest } from '../stores/ViewTransactionStore';
import { isLogPage } from './answerForms';
import type { About } from './executor/queueRequest';
import { address, type Carrying, type EntityWrite, JSON_HEADERS, queueWrite } from './executor/queueWrite';
import { WebAPIExecutor } from './WebAPIExecutor';

export interface TransactionListQuery {
  readonly pageNumber: number;
  readonly pageSize?: number;
  readonly orderNumber?: string;
  readonly operationNumber?: string;
  /** The id of a `TransactionStatus`. */
  readonly selectedStatus: string;
  /** The bounds of the dates in epoch ms; 0 for none. */
  readonly fromDate: number;
  readonly toDate: number;
  readonly internalOrderNumber?: string;
}
/** Names the operation whose transactions are searched; without the rest, its first thousand of any status. */
export interface TransactionsOfOperation {
  readonly orderNumber: string;
  readonly operationNumber: string;
  /** Finds the requests of an order that the back office has not numbered. */
  readonly internalOrderNumber?: string;
  readonly pageNumber?: number;
  readonly pageSize?: number;
  /** An id of `TransactionStatus`. */
  readonly selectedStatus?: string;
}
export interface AgendaIconData {
  readonly SafetyCheckData: readonly EntityRecord[];
  readonly AssignmentTransactionList: readonly EntityRecord[];
}
/** Where a correction stands among the queued changes. */
export interface CorrectionQueue extends Carrying {
  readonly queueId: string;
  readonly dependedQueueId?: string;
}
type Body = EntityRecord | readonly EntityListItem[] | undefined;

const logRequest = (query: TransactionListQuery): RequestOptions => ({
  urlResource: '/Transaction/GetAssignmentTransactionList',
  data: {
    PageNumber: query.pageNumber,
    PageSize: query.pageSize ?? 10,
    OrderNo: query.orderNumber,
    OperationNo: query.operationNumber,
    SelectedTransactionStatus: query.selectedStatus,
    FromDate: query.fromDate,
    ToDate: query.toDate,
    InternalOrderNumber: query.internalOrderNumber ?? '',
  },
  zelk: { isWellFormed: isLogPage },
});

/** Builds the request for an operation's part of the log; undefined while neither it nor its order has a number. */
export function operationLogRequest({
  orderNumber,
  operationNumber,
  internalOrderNumber,
  ...query
}: TransactionsOfOperation): RequestOptions | undefined {
  const hasOrder = isNumbered(orderNumber);
  if (!hasOrder && !isNumbered(internalOrderNumber)) return undefined;
  return logRequest({
    pageNumber: 1,
    pageSize: 1_000,
    selectedStatus: TransactionStatus.all.id,
    ...query,
    ...(hasOrder
      ? { orderNumber, operationNumber }
      : { orderNumber: '', operationNumber: '', internalOrderNumber }),
    fromDate: 0,
    toDate: 0,
  });
}

const ALL_FAILED: TransactionListQuery = {
  ...{ pageNumber: 1, pageSize: 1_000, fromDate: 0, toDate: 0, orderNumber: '', operationNumber: '' },
  selectedStatus: TransactionStatus.failed.id,
};

const readLog = (request: RequestOptions, mode?: ReadMode): Promise<TransactionListPage> =>
  WebAPIExecutor.getRequest({ ...request, zelk: { ...request.zelk, mode } });

const correct = (
  kind: readonly string[],
  query: Readonly<Record<string, string>>,
  body: Body,
  queue: CorrectionQueue,
): Promise<string> =>
  queueWrite(['Transaction', ...kind, 'Correction'], body, {
    ...queue,
    isRetry: true,
    mode: WebApiModes.SAVE_WITHOUT_CACHE,
    query,
  });

const OF_LOG = 'Transaction';

/**
 * Queues a request without a body, usually in a queue of its own, so that its failure holds nothing back. Asked for again, it
 * takes the place of the refused one.
 */
const queueAlone = (
  about: About,
  operation: string,
  query: Readonly<Record<string, string>>,
  { queueId = address([OF_LOG, operation], query), ...write }: Partial<EntityWrite> = {},
): Promise<string> =>
  queueWrite([OF_LOG, operation], undefined, {
    about,
    queueId,
    mode: WebApiModes.SAVE_WITHOUT_CACHE,
    query,
    headers: {},
    ...write,
  });

const MENDED_BY: Readonly<Record<string, keyof typeof TransactionStatus>> = {
  Resend: 'resent',
  DeleteTransaction: 'cancelled',
  Correction: 'corrected',
};
/** The refused request that a queued one mends, and what becomes of it; undefined for any other. */
export function mendedBy({ url }: Pick<QmEvent, 'url'>): MendedRequest | undefined {
  const [path = '', query] = url.split('?');
  const [, root, ...operation] = path.split('/');
  const status = root === OF_LOG ? MENDED_BY[operation.at(-1) ?? ''] : undefined;
  const ids = new URLSearchParams(query);
  const requestId = ids.get('ORREXRequestTableID') ?? ids.get('TransactionID');
  return status && requestId ? { requestId, status } : undefined;
}

/**
 * The server's log of what it has passed on to the back office, and the mending of what failed there. Corrections are
 * queued and give the id of their event.
 */
export const ViewTransactionService = {
  getViewTransactionData: (query: TransactionListQuery, mode?: ReadMode): Promise<TransactionListPage> =>
    readLog(logRequest(query), mode),
  /** The requests that stand as refused, of any record and day. */
  getAllFailed: (mode?: ReadMode): Promise<TransactionListPage> =>
    ViewTransactionService.getViewTransactionData(ALL_FAILED, mode),
  /** The requests of one operation, whatever their day. None can be told to be its own while it has no number at all. */
  async getTransactionsOfOperation(
    operation: TransactionsOfOperation,
    mode?: ReadMode,
  ): Promise<TransactionListPage> {
    const request = operationLogRequest(operation);
    if (!request) return { NoOfRecords: 0, TransactionList: [] };
    return readLog(request, mode);
  },

  /** What the agenda's cards show of these assignments. `ZelkUtils.zelkAbortOngoingAPIRequest` stops it. */
  getAgendaIconData: (
    assignmentIds: readonly string[],
    selectedStatus: string,
    fromDate: number,
  ): Promise<AgendaIconData> =>
    WebAPIExecutor.getRequestWithAbort({
      type: 'POST',
      urlResource: address(['Transaction', 'SafetyCheckInspection'], {
        SelectedTransactionStatus: selectedStatus,
        FromDate: fromDate,
      }),
      headers: { ...JSON_HEADERS },
      data: { ServiceAssignmentID: assignmentIds },
    }),

  /** The failed request of a record; an empty answer when there is none. */
  getORREXRequestIDOfFailedTimeReport: (
    tableId: string,
    primaryKey: string,
    selectedStatus: string,
    mode?: ReadMode,
  ): Promise<{ ORREXRequestTableID?: string; TransactionType?: number }> =>
    WebAPIExecutor.getRequest({
      urlResource: '/Transaction/ORREXRequest/EntityDetails',
      data: {
        RequestTableID: tableId,
        RequestTableKey: primaryKey,
        SelectedTransactionStatus: selectedStatus,
      },
      zelk: { mode },
    }),
  /** The fields of a failed request, keyed by "Table.Column" or by column. */
  getReadableRequestData: (requestId: string, mode?: ReadMode): Promise<EntityRecord> =>
    WebAPIExecutor.getRequest({
      urlResource: '/Transaction/GetRequestData',
      data: { ORREXRequestTableID: requestId },
      zelk: { mode },
    }),

  editFailedTransactions: (requestId: string, kind: string, body: Body, queue: CorrectionQueue) =>
    correct([kind], { ORREXRequestTableID: requestId }, body, queue),
  editFailedMiscCostTransactions: (
    requestId: string,
    kind: string,
    entities: EntityMap,
    queue: CorrectionQueue,
  ) =>
    correct(
      [kind, 'ServiceMiscCostLine'],
      { ORREXRequestTableID: requestId },
      entities.ServiceMiscCostLine,
      queue,
    ),
  editFailedAssignmentMeterTransaction: (
    assignmentId: string,
    requestId: string,
    body: Body,
    queue: CorrectionQueue,
  ) =>
    correct(
      ['UpdateAssignmentMeterReading'],
      { ServiceAssignmentID: assignmentId, ORREXRequestTableID: requestId },
      body,
      queue,
    ),
  editFailedUpdateMCOTransaction: (
    assignmentId: string,
    elementId: string,
    requestId: string,
    body: Body,
    queue: CorrectionQueue,
  ) =>
    correct(
      ['UpdateMCO'],
      {
        ServiceAssignmentID: assignmentId,
        ServiceAssignmentElementID: elementId,
        ORREXRequestTableID: requestId,
      },
      body,
      queue,
    ),

  resendFailedTransaction: (requestId: string, assignmentId?: string | null, queueId?: string) =>
    queueAlone(
      { kind: 'ResendTransaction', assignmentId },
      'Resend',
      { TransactionID: requestId },
      { queueId },
    ),
  /** `write`: the removal of the record that the request would have made. */
  deleteFailedTransaction: (
    requestId: string,
    transactionType: string,
    assignmentId?: string | null,
    write?: Partial<EntityWrite>,
  ) =>
    queueAlone(
      { kind: 'CancelTransaction', assignmentId },
      'DeleteTransaction',
      { ORREXRequestTableID: requestId, TransactionType: transactionType },
      write && { ...write, mode: WebApiModes.UPDATE_WITHOUT_CACHE },
    ),
};
