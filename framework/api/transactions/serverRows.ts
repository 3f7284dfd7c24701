import { TransactionStatus, TransactionType } from '../../common/constants';
import { isNumbered } from '../../common/entities/isNumbered';
import { jobNumberOf } from '../../common/entities/jobNumber';
import { IsFeatureEnabled } from '../../common/facts/features';
import { getString } from '../../common/facts/texts';
import type { TransactionListPage, TransactionRow } from '../../common/records/transactions';
import { asOldAs, originOf } from '../../core/read/answerOrigin';
import { ViewTransactionService } from '../../services/ViewTransactionService';
import { type ChosenDay, serverBounds } from './dayBounds';
import { getTransactionTypeValue, mapTransactionExecution } from './transactionKinds';

export interface ServerPageQuery {
  /** The first is 1. */
  readonly pageNumber?: number;
  readonly pageSize?: number;
  /** An order's number, or that and an operation's with "-" between. */
  readonly orderText?: string | null;
  /** An id of `TransactionStatus`. */
  readonly statusId?: string;
  /** Absent: any day for work that is named, else the last two weeks. */
  readonly date?: ChosenDay;
  readonly internalOrderNumber?: string;
}

/** The numbers by which the server's log knows a job. New work has none but its order's internal one. */
export interface JobNumbers {
  readonly orderNumber: unknown;
  readonly operationNumber: unknown;
  readonly internalOrderNumber?: unknown;
}
export type JobQuery = Pick<ServerPageQuery, 'orderText' | 'internalOrderNumber'>;

/** Gives the query that finds a job's requests in the log; undefined while nothing there can be told to be the job's. */
export function queryOfJob({
  orderNumber,
  operationNumber,
  internalOrderNumber,
}: JobNumbers): JobQuery | undefined {
  const [order, operation, internal] = [orderNumber, operationNumber, internalOrderNumber].map((number) =>
    isNumbered(number) ? String(number) : '',
  );
  if (order) return { orderText: operation ? `${order}-${operation}` : order };
  return internal ? { internalOrderNumber: internal } : undefined;
}

/** Columns without which a row can be neither judged nor mended. */
const NEEDED = ['ORREXRequestTableID', 'RequestStatus'] as const;

/** Completes a row of the server's log. One that lacks what is needed says so, and allows nothing. */
function readRow(received: unknown): TransactionRow {
  const row: Partial<TransactionRow> = Object(received);
  const type = getTransactionTypeValue(row.TransactionType, row.TableID, row.ServiceAssignmentID);
  const { canEdit, canResend, canCancel } = IsFeatureEnabled('OptimizedViewingOfTransactionManagerInMobile')
    ? mapTransactionExecution(type)
    : { canEdit: row.CanEdit, canResend: row.CanResend, canCancel: row.CanCancel };
  const complete: TransactionRow = {
    ...row,
    TransactionType: type,
    Key: row.Key ?? '',
    ServiceAssignmentID: row.ServiceAssignmentID ?? null,
    ElementID: row.ElementID ?? null,
    EquipmentID: row.EquipmentID ?? null,
    CreateDate: row.CreateDate ?? '',
    // Goods that were received belong to no visit. Their order's line may have the number 1, too.
    Assignment: row.ElementID ? jobNumberOf(row.Assignment ?? '') : (row.Assignment ?? ''),
    Request: row.Request ?? TransactionType.None.Name,
    RequestStatus: row.RequestStatus ?? '',
    ResponseErrorMessage: row.ResponseErrorMessage ?? '',
    CanEdit: Boolean(canEdit && row.Key),
    CanResend: Boolean(canResend),
    CanCancel: Boolean(canCancel),
  };
  const missing = NEEDED.filter((field) => !row[field]);
  if (!missing.length) return complete;
  const problem = getString(
    'MessageBox_IncompleteTransaction',
    'The server has sent this transaction without:',
  );
  return {
    ...complete,
    ResponseErrorMessage: `${problem} ${missing.join(', ')}. ${complete.ResponseErrorMessage}`.trim(),
    IsUnreadable: true,
    CanEdit: false,
    CanResend: false,
    CanCancel: false,
  };
}

/** Reads a page of the server's log. */
export async function fetchViewTransactionData(query: ServerPageQuery = {}): Promise<TransactionListPage> {
  const text = query.orderText ?? '';
  // As the rows write it: order, operation and element, with "-" between. Cards have "|" there.
  const [orderNumber = '', operationNumber = ''] = text.split(/\s*[-|]\s*/);
  // Of work that is named the whole log is wanted: what was refused stands until somebody mends it.
  const isOfAnyDay = !query.date && Boolean(orderNumber || query.internalOrderNumber);
  const [fromDate, toDate] = isOfAnyDay ? [0, 0] : serverBounds(query.date);
  const page = await ViewTransactionService.getViewTransactionData({
    pageNumber: typeof query.pageNumber === 'number' ? query.pageNumber : 1,
    pageSize: query.pageSize,
    orderNumber,
    operationNumber,
    selectedStatus: query.statusId || TransactionStatus.all.id,
    fromDate,
    toDate,
    internalOrderNumber: query.internalOrderNumber,
  });
  const rows = page.TransactionList ?? [];
  return asOldAs(page, {
    NoOfRecords: page.NoOfRecords ?? rows.length,
    TransactionList: rows.map(readRow),
    IsKept: originOf(page) === 'KEPT',
  });
}

const { pending, created, failed } = TransactionStatus;
const INCOMPLETE: readonly string[] = [pending.value, created.value, failed.value];
const MOST_TRANSACTIONS = 1000;

/**
 * Reads whether the server has a request of a job that is not completed. A kept answer (`isKept`) does not prove that
 * there is none.
 */
export async function readOpenRequests(job: JobQuery): Promise<{ isAnyOpen: boolean; isKept: boolean }> {
  const { TransactionList, IsKept } = await fetchViewTransactionData({
    ...job,
    pageSize: MOST_TRANSACTIONS,
  });
  const isAnyOpen = TransactionList.some((row) => row.IsUnreadable || INCOMPLETE.includes(row.RequestStatus));
  return { isAnyOpen, isKept: Boolean(IsKept) };
}
