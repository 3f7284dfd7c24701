/*
 * Turns the unsent changes kept on the device into the rows of a list, a page at a time. Both
 * exported fetches hand their pair of readers to `readPage`, which reads the changes and their
 * number, passes the changes through `byRefusedRequest`, and maps each to a row through `readRow`
 * and `rowOf`. `awaitedBy` then finds for a queued change the name of the refused one it waits
 * for. A change that `rowOf` can't map still gets a row, while a failed read of the page throws.
 */
import { assignmentOf } from '../../common/cache/jobOf';
import { LocalCache } from '../../common/cache/LocalCache';
import { byRefusedRequest } from '../../common/cache/sharedRecords';
import { toCachedTransaction, UNREADABLE } from '../../common/cache/uploadRows';
import { DRAFT_REQUEST, TableIDs, TransactionQueueStatus } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { isNumbered } from '../../common/entities/isNumbered';
import { jobName } from '../../common/entities/jobNumber';
import { type Standing, standingOf } from '../../common/entities/standing';
import { getString } from '../../common/facts/texts';
import type { TransactionListPage, TransactionRow } from '../../common/records/transactions';
import type { CachedTransaction, EntityMap, EntityUploadRecord } from '../../common/records/uploads';
import { currentOwner } from '../../core/auth/owner';
import { messageOf } from '../../core/messageOf';
import { readEvent } from '../../core/queue/queueTables';
import { stoppedAhead } from '../../core/queue/stoppedAhead';
import { type ChosenDay, localBounds } from './dayBounds';
import { mapTransactionExecution, mapTransactionType } from './transactionKinds';

export interface CachedPageQuery {
  /** The first is 1. */
  readonly pageNumber?: number;
  /**
   * Missing or 0 gives 10.
   */
  readonly pageSize?: number;
  /** An id of `TransactionQueueStatus`. */
  readonly statusId?: string;
  readonly date?: ChosenDay;
}

const TABLE_IDS: Readonly<Record<string, string>> = TableIDs;

/**
 * The mapped type demands a text for each unsent standing, so a new one doesn't compile until it
 * has its text here.
 */
const REQUEST_STATUS: Readonly<Record<NonNullable<Standing['change']>, string>> = {
  DRAFT: DRAFT_REQUEST,
  WAITING: TransactionQueueStatus.queued.description,
  'ON ITS WAY': TransactionQueueStatus.inProgress.description,
  REFUSED: TransactionQueueStatus.forResending.description,
};

const text = (value: unknown): string => String(value ?? '');
/**
 * Empty ids become null and not '', so that `??` in `rowOf` can go on to the next source.
 */
const idOf = (value: unknown): string | null => (value ? String(value) : null);

/** Tells which work a change belongs to. `Assignment` is what the technician reads: "4711-10 (20)". */
export function mapWorkOrderDetails(entities: EntityMap | null) {
  const {
    ServiceOrderHead,
    ServiceAssignment,
    ServiceAssignmentElement: element,
    ServiceLine,
  } = entities ?? {};
  const numbers = [
    ServiceOrderHead?.OrderNumber,
    ServiceAssignment?.ServiceAssignmentNumber,
    element?.ElementNumber,
  ];
  const line = ServiceLine?.ServiceLineNumber;
  const [OrderNumber, ServiceAssignmentNumber, ElementNumber] = numbers.map(text);
  const job = isNumbered(OrderNumber) ? jobName(numbers, ServiceAssignment?.Description) : '';
  return {
    Assignment: job + (isNumbered(line) ? ` (${line})` : ''),
    OrderNumber,
    ServiceAssignmentNumber,
    ElementNumber,
    ServiceLineNumber: text(line),
    ServiceAssignmentID: idOf(
      ServiceLine?.ServiceAssignmentID || element?.ServiceAssignmentID || ServiceAssignment?.PrimaryKey,
    ),
    ElementID: idOf(element?.PrimaryKey),
    EquipmentID: idOf(ServiceAssignment?.EquipmentID),
  };
}

function rowOf(change: CachedTransaction): TransactionRow {
  const {
    entityId,
    savedAt = 0,
    status,
    errorMsg,
    filterGroupId,
    entityMap,
    childFilterParams,
  } = change.dataForCache;
  const { tableName, key = entityId, request, transactionType } = mapTransactionType(change);
  // The standing decides on the status text; the stored status is shown only where there is no
  // unsent standing.
  const { change: unsent } = standingOf(change.dataForCache);
  const { canEdit, canResend, canCancel } = mapTransactionExecution(transactionType);
  const work = mapWorkOrderDetails(change.currentEntities);
  return {
    ...work,
    // A reading and an inspection result don't name their job themselves.
    ServiceAssignmentID: work.ServiceAssignmentID ?? idOf(assignmentOf(change.dataForCache)),
    ChangeID: entityId,
    Key: key,
    TableName: tableName,
    TableID: TABLE_IDS[tableName],
    TransactionType: transactionType,
    Request: request,
    // The new time of deferred work has a record beside that of its status, which alone has its request there.
    ElementStatus: childFilterParams?.P1 && change.currentEntities?.ServiceAssignmentElement?.Status,
    RequestStatus: unsent ? REQUEST_STATUS[unsent] : status,
    ResponseErrorMessage: errorMsg,
    CreateDate: savedAt,
    FilterGroupID: filterGroupId,
    DataMap: entityMap,
    CanEdit: canEdit,
    CanResend: canResend,
    CanCancel: canCancel,
  };
}

/** Makes the row of a change. One that cannot be read has a row too, which says so and can only be deleted. */
function readRow(change: CachedTransaction): TransactionRow {
  try {
    // A change already marked as unreadable skips this attempt and isn't logged; one that makes
    // `rowOf` throw is logged. Both go on to the row below.
    if (change.dataForCache.errorMsg !== UNREADABLE) return rowOf(change);
  } catch (error) {
    LoggerUtils.logZelkError('[ViewTransactionAPI - mapLocalCacheTransactionData]', error, change.entityId);
  }
  // Without entities the numbers are '' and the ids null, except the assignment, which can still
  // come from the change's P0. The flags stand after the spread to override those of the kind;
  // `CanCancel` is kept.
  return {
    ...rowOf({ ...change, currentEntities: null }),
    ResponseErrorMessage: getString('MessageBox_UnreadableChange', UNREADABLE),
    IsUnreadable: true,
    CanEdit: false,
    CanResend: false,
  };
}

/**
 * `count` is the total of the selection and not the length of the page. Row numbers begin at 1 on
 * each page.
 */
export const mapLocalCacheTransactionData = (
  changes: readonly CachedTransaction[],
  count: number | null | undefined,
): TransactionListPage => ({
  NoOfRecords: count ?? 0,
  TransactionList: changes.map((change, index) => ({ ...readRow(change), RowNumber: String(index + 1) })),
});

/** Names the refused change for which a queued one waits. */
async function awaitedBy({ eventId, status }: EntityUploadRecord): Promise<string | undefined> {
  // Any other status answers without a read of the queue.
  if (status !== 'QM_SYNC_IN_PROGRESS') return undefined;
  const event = await readEvent(currentOwner(), eventId);
  // No event, nothing stopped ahead or nothing carried all lead to an undefined `refused`, and so
  // to no name.
  const [refused] = (event && (await stoppedAhead(event)))?.carries ?? [];
  const record = refused && (await LocalCache.getEntityUpload(refused.id));
  // The refused request's values are laid over the stored record, so that they decide on the name
  // where the two differ.
  return record
    ? mapTransactionType(toCachedTransaction({ ...record, ...refused.request })).request
    : undefined;
}

async function readPage(
  { pageNumber, pageSize, statusId, date }: CachedPageQuery,
  readChanges: typeof LocalCache.retrieveCacheTransactions,
  readCount: typeof LocalCache.retrieveCacheTransactionsCount,
): Promise<TransactionListPage> {
  const size = pageSize || 10;
  // Both reads get the same status and bounds, so the total fits the list.
  const selection = [statusId || TransactionQueueStatus.all.id, ...localBounds(date)] as const;
  // `allSettled` waits for both, so that the error can tell both reasons. Page 3 of size 10 skips
  // (3 - 1) * 10 = 20 changes.
  const [changes, count] = await Promise.allSettled([
    readChanges(size, ((pageNumber || 1) - 1) * size, ...selection),
    readCount(...selection),
  ]);
  if (changes.status === 'fulfilled' && count.status === 'fulfilled') {
    const shown = await byRefusedRequest(changes.value.map(({ dataForCache }) => dataForCache));
    const page = mapLocalCacheTransactionData(shown.map(toCachedTransaction), count.value);
    // `Promise.all` keeps the order of `shown`, and the rows are made from the same list, so the
    // index joins each row to its answer.
    const awaited = await Promise.all(shown.map(awaitedBy));
    const TransactionList = page.TransactionList.map((row, index) => ({ ...row, WaitsFor: awaited[index] }));
    return { ...page, TransactionList };
  }
  const reasons = [changes, count].flatMap((read) =>
    read.status === 'rejected' ? messageOf(read.reason) : [],
  );
  throw new Error(reasons.join(','));
}

/** Reads a page of the unsent changes, the newest first. */
export const fetchLocalCacheTransactionData = (query: CachedPageQuery = {}): Promise<TransactionListPage> =>
  readPage(query, LocalCache.retrieveCacheTransactions, LocalCache.retrieveCacheTransactionsCount);

/**
 * Puts the assignment in front of the arguments of both readers, so the total is asked for the
 * same assignment as the list.
 */
export const fetchLocalCacheTransactionDataWithServiceAssignmentID = (
  assignmentId: string,
  query: CachedPageQuery = {},
): Promise<TransactionListPage> =>
  readPage(
    query,
    (...page) => LocalCache.retrieveCacheTransactionsWithServiceAssignmentID(assignmentId, ...page),
    (...selection) =>
      LocalCache.retrieveCacheTransactionsCountWithServiceAssignmentID(assignmentId, ...selection),
  );
