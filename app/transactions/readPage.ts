/*
 * Reads one page of transactions, from the server's log or from the changes on the device, and
 * gives each row the text that names its job, goods or opportunity. A read of the server's log
 * first waits until no other one is running, and is dropped if its caller loses interest
 * meanwhile. Filters come from the shared store at the moment of asking, not from the query.
 */
import type { Outcome } from 'tavrin-common/actions/announce';
import { ViewTransactionActionCreator } from 'tavrin-common/actions/ViewTransactionActionCreator';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { TransactionListPage } from 'tavrin-common/common/records/transactions';
import { asOldAs } from 'tavrin-common/core/read/answerOrigin';
import { FilterListStore } from 'tavrin-common/stores/FilterListStore';
import { ViewTransactionStore as store } from 'tavrin-common/stores/ViewTransactionStore';
import { listen } from 'tavrin-common/ui/kit/follow';
import { nameOpportunities } from './opportunities';
import type { Table } from './rowState';
import { addWorkOrderDetails } from './workOrderTexts';

export interface PageQuery {
  readonly table: Table;
  readonly pageNumber: number;
  readonly pageSize: number;
}

/** The assignment to which the table of unsent changes is limited; empty for all. */
export const limitingAssignment = (): string =>
  IsFeatureEnabled('CachedTransactionsCount') ? store.selectedPrimaryKey : '';

const serverHasAnswered = (): Promise<void> =>
  new Promise((resolve) => {
    // Uses stop, which has its value only after listen has returned, so the events must come later
    // than that call. Success and failure both resolve: the waiting reader only needs the server
    // to be free.
    const end = (): void => {
      stop();
      resolve();
    };
    const stop = listen(store, { FETCH_TRANSACTIONS_DONE: end, FETCH_TRANSACTIONS_FAILED: end });
  });

function ask({ table, pageNumber, pageSize }: PageQuery) {
  const query = { pageNumber, pageSize, statusId: store.statusDropdownValue, date: store.selectedDateValue };
  if (table === 'processed') {
    const { workOrderTextBoxValue: orderText, internalOrderNumber } = store;
    return ViewTransactionActionCreator.fetchViewTransactionData({
      ...query,
      orderText,
      internalOrderNumber,
    });
  }
  // An empty ID asks for the unsent changes of all assignments.
  const assignmentId = limitingAssignment();
  return assignmentId
    ? ViewTransactionActionCreator.fetchLocalCacheTransactionDataWithServiceAssignmentID(assignmentId, query)
    : ViewTransactionActionCreator.fetchLocalCacheTransactionData(query);
}

/** Reads a page of a table with the store's filters. Gives undefined when nobody wants it any more. */
export async function readPage(
  query: PageQuery,
  isWanted: () => boolean,
): Promise<Outcome<TransactionListPage> | undefined> {
  // The server is asked for one page at a time, and a second question would be dropped.
  while (query.table === 'processed' && store.isFetchingViewTransactionData && isWanted())
    await serverHasAnswered();
  // Nothing is awaited between the last check of the loop and this call, so of several waiting
  // readers only one finds the store free; the others wait again.
  const outcome = isWanted() ? await ask(query) : undefined;
  if (!outcome?.ok) return outcome;
  // Opportunities come second: they carry a DataMap, so without an order number
  // addWorkOrderDetails would replace their names.
  const TransactionList = await nameOpportunities(
    addWorkOrderDetails(
      outcome.result.TransactionList,
      FilterListStore.getCalendarFilterData(),
      FilterListStore.getCalendarFilterLayout(),
    ),
  );
  return { ok: true, result: asOldAs(outcome.result, { ...outcome.result, TransactionList }) };
}
