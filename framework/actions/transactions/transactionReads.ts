/*
 * Reads transactions from the server's log or the device's cache, and passes the results on to the
 * app. Each read is handed to `announce` as a function, together with a label and, in most cases,
 * the actions to dispatch when it succeeds or fails. Two reads dispatch nothing of their own: the
 * agenda card's rows go only to the caller, and the check-list results are put straight into the
 * store. Only the read of a server page is guarded against running twice, by a mark kept in
 * ViewTransactionStore.
 */
import type { CachedPageQuery } from '../../api/transactions/cachedRows';
import type { ChosenDay } from '../../api/transactions/dayBounds';
import type { ServerPageQuery } from '../../api/transactions/serverRows';
import { ViewTransactionAPI } from '../../api/ViewTransactionAPI';
import { TransactionStatus } from '../../common/constants';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import type { TransactionListPage, TransactionRow } from '../../common/records/transactions';
import { ViewTransactionService } from '../../services/ViewTransactionService';
import { ViewTransactionStore } from '../../stores/ViewTransactionStore';
import { announce, type Outcome } from '../announce';

const SOURCE = 'ViewTransactionActionCreator';

/** Reads a page of the server's log. While one is being read, a second call is dropped and gives undefined. */
export async function fetchViewTransactionData(
  query: ServerPageQuery = {},
): Promise<Outcome<TransactionListPage> | undefined> {
  // No await stands between this check and the mark set below, so no other call can get in between
  // them.
  if (ViewTransactionStore.isFetchingViewTransactionData) return undefined;
  ViewTransactionStore.startFetchingViewTransactionData();
  // The query goes out as it came, while the action names page 1 if the query has no number. The
  // mark is not taken away here, so whatever clears it has to do so after either action.
  return announce(
    `${SOURCE} - fetchViewTransactionData`,
    () => ViewTransactionAPI.fetchViewTransactionData(query),
    (result) => dispatch('FETCH_TRANSACTIONS_DONE', { result, pageNumber: query.pageNumber ?? 1 }),
    () => dispatch('FETCH_TRANSACTIONS_FAILED'),
  );
}

/**
 * Both cache reads share this label and these actions, so a listener cannot tell a full list from
 * that of one assignment. `pageNumber` serves only the action; `read` must apply the same query
 * itself.
 */
const announceCachedPage = ({ pageNumber = 1 }: CachedPageQuery, read: () => Promise<TransactionListPage>) =>
  announce(
    `${SOURCE} - fetchLocalCacheTransactionData`,
    read,
    (result) => dispatch('FETCH_LOCAL_TRANSACTIONS_DONE', { result, pageNumber }),
    () => dispatch('FETCH_LOCAL_TRANSACTIONS_FAILED'),
  );

export const fetchLocalCacheTransactionData = (query: CachedPageQuery = {}) =>
  announceCachedPage(query, () => ViewTransactionAPI.fetchLocalCacheTransactionData(query));

export const fetchLocalCacheTransactionDataWithServiceAssignmentID = (
  assignmentId: string,
  query: CachedPageQuery = {},
) =>
  announceCachedPage(query, () =>
    ViewTransactionAPI.fetchLocalCacheTransactionDataWithServiceAssignmentID(assignmentId, query),
  );

/** Reads the requests of one card of the agenda, past the viewer's store. */
export const fetchViewTransactionDataInCalendar = (
  query: ServerPageQuery,
): Promise<Outcome<readonly TransactionRow[]>> =>
  announce(
    `${SOURCE} - Failed to verify completed work order (${query.orderText}):`,
    async () => (await ViewTransactionAPI.fetchViewTransactionData(query)).TransactionList,
  );

/**
 * A caller who wants only `since` can pass undefined as the status and still gets the failed ones;
 * null would not bring in the default.
 */
export const fetchAgendaIconData = (
  assignmentIds: readonly string[],
  status: string = TransactionStatus.failed.value,
  since?: ChosenDay,
) =>
  announce(
    `${SOURCE} - fetchAgendaIconData`,
    () => ViewTransactionAPI.fetchAgendaIconData(assignmentIds, status, since),
    (result) => dispatch('FETCH_AGENDA_ICON_DATA_DONE', { result }),
    () => dispatch('FETCH_AGENDA_ICON_DATA_FAILED'),
  );

/** Reads into the store how check-list results are entered, unless it knows that already. */
export const getServiceCheckListResultList = () =>
  announce(`${SOURCE} - getServiceCheckListResultList`, async () => {
    // An empty list counts as not known, so it is read again on the next call.
    if (ViewTransactionStore.getServiceCheckListResultList().length) return;
    // The store is set only once the read has succeeded; a failed read leaves it as it was.
    ViewTransactionStore.setServiceCheckListResultList(
      await ViewTransactionAPI.getServiceCheckListResultList(),
    );
  });

// This app uses nothing of what follows.

/** Finds a record's request that has this status. Both fields are null when there is none. */
export const getORREXRequestIDOfFailedTimeReport = (tableId: string, primaryKey: string, status: string) =>
  announce(
    `${SOURCE} - getORREXRequestIDOfFailedTimeReport`,
    async () => {
      const found = await ViewTransactionService.getORREXRequestIDOfFailedTimeReport(
        tableId,
        primaryKey,
        status,
      );
      // The type is turned into text, so 2 becomes "2", but 0 or an empty one becomes null. The id
      // is replaced only when it is null or undefined.
      return {
        ORREXRequestTableID: found?.ORREXRequestTableID ?? null,
        TransactionType: found?.TransactionType ? String(found.TransactionType) : null,
      };
    },
    (request) => dispatch('HAS_FAILED_TIME_REPORT_TRANSACTION_DONE', request),
    () => dispatch('HAS_FAILED_TIME_REPORT_TRANSACTION_FAILED'),
  );
