import { upper } from '../../common/cache/cacheDatabase';
import { LocalCache } from '../../common/cache/LocalCache';
import { TransactionStatus, type TransactionType } from '../../common/constants';
import { isNumbered } from '../../common/entities/isNumbered';
import { changedIn, isNews } from '../../common/entities/news';
import { type RefusedRequest, standingOf } from '../../common/entities/standing';
import { getValueFromFilterRow } from '../../common/lists/rowValues';
import { isRefused, refusedIn, withoutRequest } from '../../common/lists/transactionStatus';
import type { FilterLayoutResponse, FilterRow } from '../../common/records/lists';
import type { ColumnName } from '../../common/records/tables';
import type { TransactionListPage, TransactionRow } from '../../common/records/transactions';
import type { AssignmentSummary, Cell } from '../../common/storage/LeftPanelLocalStorage';
import { StringUtils } from '../../common/utils/StringUtils';
import { askedAtOf, asOldAs, noteAskedAt } from '../../core/read/answerOrigin';
import type { ReadMode } from '../../core/types';
import { isBeingMended } from '../../services/queuelistener/resending';
import { type TransactionsOfOperation, ViewTransactionService } from '../../services/ViewTransactionService';
import { FilterListStore } from '../../stores/FilterListStore';
import { ViewTransactionStore } from '../../stores/ViewTransactionStore';
import { fetchViewTransactionData } from './serverRows';
import { getTransactionTypeValue, mapTransactionType } from './transactionKinds';

const isSame = StringUtils.equalsIgnoreCase;

/** A refused request as the server's log tells of it. */
export interface LoggedRefusal extends RefusedRequest {
  readonly type: string;
  readonly assignmentId: string | null;
}

/** Lists the failed requests of a part of the server's log, with the time of that log. */
function failedIn(log: TransactionListPage): readonly LoggedRefusal[] {
  const failed = (log.TransactionList ?? [])
    .filter(({ RequestStatus }) => RequestStatus === TransactionStatus.failed.value)
    .map(({ ORREXRequestTableID: id, TransactionType: type, TableID, ServiceAssignmentID, Key: key }) => ({
      key,
      id: id ?? undefined,
      type: getTransactionTypeValue(type, TableID, ServiceAssignmentID),
      assignmentId: ServiceAssignmentID,
    }));
  return noteAskedAt(failed, askedAtOf(log));
}

/** What the row of a job tells of it; none for records that belong to no job. */
type LoggedJob = AssignmentSummary | null | undefined;
/** Gives the numbers by which the log knows a job. */
const operationOf = (job: LoggedJob) => ({
  orderNumber: String(job?.workOrderNo ?? ''),
  operationNumber: String(job?.workOrderOperationNo ?? ''),
  internalOrderNumber: String(job?.internalOrderNumber ?? ''),
});

/** Gives the keys of a job's records whose last request has failed. Rejects when the server cannot say. */
export async function refusedRecordsOf(job: LoggedJob): Promise<string[]> {
  const { TransactionList } = await ViewTransactionService.getTransactionsOfOperation(
    operationOf(job),
    'ONLY_FROM_NETWORK',
  );
  const last = new Map<string, string>();
  // The log begins with the newest request.
  for (const { Key, RequestStatus } of TransactionList ?? [])
    if (!last.has(upper(Key))) last.set(upper(Key), RequestStatus);
  return [...last].flatMap(([key, status]) => (status === TransactionStatus.failed.value ? key : []));
}

/** Lists the requests of an operation that the log has as failed. Rejects when it cannot be read. */
export const failedRequestsOf = async (
  query: TransactionsOfOperation,
  mode?: ReadMode,
): Promise<readonly LoggedRefusal[]> =>
  failedIn(await ViewTransactionService.getTransactionsOfOperation(query, mode));

/** Whether the pending record with that key is on its way, or has arrived since the server was asked. */
async function isOnItsWay(entityId: string, askedAt: number): Promise<boolean> {
  const stored = await LocalCache.getEntityUpload(entityId);
  if (!stored || !isNews(stored, askedAt)) return false;
  const { change } = standingOf(stored);
  return change === undefined || change === 'ON ITS WAY';
}

const { failed, cancelled, completed } = TransactionStatus;
const SETTLED: Readonly<Partial<Record<string, 'GIVEN UP' | 'BOOKED'>>> = {
  [cancelled.value]: 'GIVEN UP',
  [completed.value]: 'BOOKED',
};

/**
 * Tells what has become of a refused request since the server was asked, whose answer cannot know of that, and when: what the
 * technician did about it or, once the transaction manager has shown that the server knows of that, what its log said there.
 */
export async function aftermathOf(
  { id, key, assignmentId }: Partial<LoggedRefusal>,
  askedAt = 0,
): Promise<{ state: 'OPEN' | 'BEING MENDED' | 'GIVEN UP' | 'BOOKED'; since: number }> {
  const last = id ? ViewTransactionStore.lastWordOn(id) : undefined;
  if (last && last.markedAt > askedAt && last.requestStatus !== failed.value)
    return { state: SETTLED[last.requestStatus] ?? 'BEING MENDED', since: last.markedAt };
  // A job's own record has several requests, and a change of it says nothing of the others.
  const isUnderWay =
    (id && (await isBeingMended(id))) ||
    (key && !isSame(key, assignmentId) && (await isOnItsWay(key, askedAt)));
  return { state: isUnderWay ? 'BEING MENDED' : 'OPEN', since: 0 };
}
const isMended = async (...request: Parameters<typeof aftermathOf>): Promise<boolean> =>
  (await aftermathOf(...request)).state !== 'OPEN';
async function withoutMended(failed: readonly LoggedRefusal[]): Promise<readonly LoggedRefusal[]> {
  const mended = await Promise.all(failed.map((request) => isMended(request, askedAtOf(failed))));
  return asOldAs(
    failed,
    failed.filter((_, index) => !mended[index]),
  );
}

/** Lists the failed requests of an operation that nobody has mended since, with the time of the log. Rejects as it does. */
export const unmendedRequestsOf = async (
  query: TransactionsOfOperation,
  mode?: ReadMode,
): Promise<readonly LoggedRefusal[]> => withoutMended(await failedRequestsOf(query, mode));

/**
 * Lists the refused requests of any job that the transaction manager shows to whoever opens it, but for those mended since.
 * Rejects when the log cannot be read.
 */
export async function refusedLately(): Promise<readonly TransactionRow[]> {
  const page = await fetchViewTransactionData({ pageSize: 1_000, statusId: TransactionStatus.failed.id });
  const mended = await Promise.all(
    page.TransactionList.map(({ ORREXRequestTableID: id, Key: key, ServiceAssignmentID: assignmentId }) =>
      isMended({ id, key, assignmentId }, askedAtOf(page)),
    ),
  );
  return page.TransactionList.filter((_, index) => !mended[index]);
}

const LEFT: readonly FilterRow['CacheStatus'][] = ['QM_SYNC_IN_PROGRESS', 'QM_SYNC_WITH_SUCCESS'];

/** Whether what has left changes nothing of the record: it only gives up the refused request. */
async function changesNothing(key: string): Promise<boolean> {
  const stored = await LocalCache.getEntityUpload(key);
  const columns = stored
    ? Object.values(changedIn(stored)).flatMap((record) => Object.keys(record ?? {}))
    : [];
  return !stored?.isRemoved && columns.every((column) => column === 'PrimaryKey');
}

/** Gives a list's rows with what was refused and mended since: it is on its way again, or nothing more is said of it. */
export const withMended = (
  rows: readonly FilterRow[],
  layout: FilterLayoutResponse,
  askedAt: number,
): Promise<FilterRow[]> =>
  Promise.all(
    rows.map(async (row) => {
      const [refused] = refusedIn(layout, { ...row, CacheStatus: undefined });
      if (!refused) return row;
      const { state } = await aftermathOf({ id: refused.id }, askedAt);
      if (state === 'OPEN') return row;
      if (state === 'BEING MENDED')
        return row.CacheStatus ? row : asOldAs(row, { ...row, CacheStatus: 'QM_SYNC_IN_PROGRESS' as const });
      const isTold =
        !row.CacheStatus || (LEFT.includes(row.CacheStatus) && (await changesNothing(row.PrimaryKey)));
      return isTold ? asOldAs(row, { ...withoutRequest(layout, row), CacheStatus: undefined }) : row;
    }),
  );

/** Gives a job that may not be open, as its row in the agenda tells of it. */
export function jobOnAgenda(assignmentId: string): LoggedJob {
  const layout = FilterListStore.getCalendarFilterLayout();
  const row = FilterListStore.getCalendarFilterData()?.find((each) => isSame(each.PrimaryKey, assignmentId));
  const cell = (column: ColumnName) => getValueFromFilterRow(layout, row, column) as Cell;
  return (
    row && {
      serviceAssignmentID: assignmentId,
      requestStatus: cell('ORREXRequestTable.RequestStatus'),
      noOfTransErrors: cell('ServiceAssignment.NumberOfTransactionErrors'),
      workOrderNo: cell('ServiceOrderHead.OrderNumber'),
      workOrderOperationNo: cell('ServiceAssignment.ServiceAssignmentNumber'),
      internalOrderNumber: cell('ServiceOrderHead.InternalOrderNumber'),
    }
  );
}

/** Reads the job's part of the log. Without its numbers, and outside any job, all that has failed is looked through. */
async function failedRequestsFor(job: LoggedJob, mode?: ReadMode) {
  const operation = operationOf(job);
  const isNamed = isNumbered(operation.orderNumber) || isNumbered(operation.internalOrderNumber);
  const failed = isNamed
    ? await failedRequestsOf(operation, mode)
    : failedIn(await ViewTransactionService.getAllFailed(mode));
  const isOwn = ({ assignmentId }: LoggedRefusal): boolean =>
    isSame(assignmentId, job?.serviceAssignmentID) ||
    // A new operation has no number, and is found with all others of its order.
    (isNamed && !assignmentId);
  return asOldAs(failed, failed.filter(isOwn));
}

/** Does the same, and never fails: where the log cannot be read, the copy of it counts. */
const loggedFor = (job: LoggedJob, mode?: ReadMode): Promise<readonly LoggedRefusal[]> =>
  failedRequestsFor(job, mode)
    .catch(() => failedRequestsFor(job, 'ONLY_FROM_CACHE'))
    .catch(() => []);

/**
 * Lists what the office has refused of a job and its records, and nobody has mended since; without a job, of the records
 * that belong to none.
 */
export const refusalsOfJob = async (job: LoggedJob, mode?: ReadMode): Promise<readonly LoggedRefusal[]> =>
  withoutMended(await loggedFor(job, mode));

/**
 * Lists the same for a save, which waits for no server: the log was read and kept when the record was opened, unless the
 * job's row tells of no refusal. Of one that this device has not heard of yet nothing is known: the save is an ordinary
 * one, and the refused request stays.
 */
export const knownRefusals = async (job: LoggedJob): Promise<readonly LoggedRefusal[]> =>
  !job || isRefused(job) ? refusalsOfJob(job, 'ONLY_FROM_CACHE') : [];

/**
 * Has the log ready for whoever corrects what the rows of a list name as refused. They don't tell of what kind it is, and a
 * refused deletion that passed for a change would be sent again by a save.
 */
export async function readLogFor(
  rows: readonly FilterRow[],
  layout: FilterLayoutResponse,
  job: LoggedJob,
): Promise<void> {
  const named = rows.flatMap((row) => refusedIn(layout, row)).filter(({ id }) => id);
  const known = named.length ? await loggedFor(job, 'ONLY_FROM_CACHE') : [];
  if (named.some(({ id }) => !known.some((refusal) => refusal.id === id))) await loggedFor(job);
}

/** Gives a refused request that the log lacks as yet. If it was a deletion, this device knows: it has sent it. */
async function asSentHere(refused: RefusedRequest, entityId: string): Promise<RefusedRequest> {
  const stored = await LocalCache.getEntityUpload(entityId);
  if (!stored?.isRemoved) return refused;
  const sent = { queueId: '', entityId, dataForCache: stored, currentEntities: stored.entityMap };
  return { ...refused, type: mapTransactionType(sent).transactionType };
}

/**
 * Lists what the office has refused of a record. The rows of some lists name their last request; the log has them all, and
 * tells of what kind each is, also of one that was mended since.
 */
export const refusalsOf = async (
  key: string,
  ofRow: readonly RefusedRequest[],
  job: LoggedJob,
  mode: ReadMode = 'ONLY_FROM_CACHE',
): Promise<readonly RefusedRequest[]> => {
  const named = ofRow.filter(({ id }) => id);
  // The row may know of a refusal that came after the job's was read.
  const isToldOfSome = mode !== 'ONLY_FROM_CACHE' || named.length > 0 || !job || isRefused(job);
  const logged = isToldOfSome ? await loggedFor(job, mode) : [];
  const others = (await withoutMended(logged)).filter(
    (refusal) => isSame(refusal.key, key) && !named.some(({ id }) => id === refusal.id),
  );
  const known = named.map((own) => logged.find(({ id }) => id === own.id) ?? asSentHere(own, key));
  return [...(await Promise.all(known)), ...others];
};

/** Whether a request of one of these kinds has failed and was not mended since. Rejects when the log cannot be read. */
export const hasFailedTransaction = async (
  kinds: readonly TransactionType[],
  query: TransactionsOfOperation,
): Promise<boolean> =>
  (await unmendedRequestsOf(query)).some(({ type }) => kinds.some(({ Value }) => Value === type));
