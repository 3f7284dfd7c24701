import { ViewCachedTransactionActionCreator } from 'tavrin-common/actions/ViewCachedTransactionActionCreator';
import { ViewTransactionActionCreator } from 'tavrin-common/actions/ViewTransactionActionCreator';
import { EntitySyncStatus } from 'tavrin-common/common/constants';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { TransactionListPage, TransactionRow } from 'tavrin-common/common/records/transactions';
import { isUnanswered } from 'tavrin-common/core/errors';
import { zelk } from 'tavrin-common/core/zelk';
import { QmListenerService } from 'tavrin-common/services/QmListenerService';
import { stoppedQueues } from 'tavrin-common/services/queuelistener/stoppedQueues';
import { ViewTransactionStore as store } from 'tavrin-common/stores/ViewTransactionStore';
import { listen, ScreenModel } from 'tavrin-common/ui/kit/follow';
import { text } from 'tavrin-common/ui/kit/text';
import { CalendarActionCreator } from '../base/state/CalendarActionCreator';
import { limitingAssignment, readPage } from './readPage';
import { isOvertaken, type RowState, rowState, type Table } from './rowState';
import { TransactionRepairs } from './TransactionRepairs';

/** The server gets this long to note what it has received. All that is sent meanwhile costs one read. */
const FOLLOW_UP_MS = 2000;

export interface TransactionFilter {
  /** An order's number, or that and an operation's with "-" between. */
  readonly orderText: string;
  readonly statusId: string;
  /** "YYYY-MM-DD", or empty. */
  readonly date: string;
  /** The list was opened for one job. No field shows that. */
  readonly isOfJob: boolean;
}
export const NO_FILTER: TransactionFilter = { orderText: '', statusId: '', date: '', isOfJob: false };

/**
 * One page of the server's log or of the unsent changes. Table, page and filters lie in the store, so the way back from
 * a form finds them again. Only the last read counts; one that nobody has asked for leaves the rows standing meanwhile.
 */
export class TransactionModel extends ScreenModel {
  readonly repairs = new TransactionRepairs({
    table: () => this.#table,
    changed: () => this.changed(),
    reload: () => this.#load(this.#pageNumber, 'quietly'),
    reloadSoon: () => this.#reloadSoon(),
  });
  #table: Table = ZelkUtils.isOnline() && store.isTransactionHistory ? 'processed' : 'cached';
  #page: TransactionListPage | undefined;
  /** What that page was asked for by. */
  #shown = '';
  #pageNumber = store.pageNumber;
  #pageLimit = 10;
  #isTableLoading = true;
  #failure: Error | undefined;
  #cachedTransactionsCount: number | string = 0;
  /** Stands for the read that counts; undefined once the screen has gone. */
  #lastRead: object | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;

  get table(): Table {
    return this.#table;
  }
  get rows(): readonly TransactionRow[] {
    return this.#page?.TransactionList ?? [];
  }
  get total(): number {
    return this.#page?.NoOfRecords ?? 0;
  }
  get pageNumber(): number {
    return this.#pageNumber;
  }
  get pageLimit(): number {
    return this.#pageLimit;
  }
  get isTableLoading(): boolean {
    return this.#isTableLoading;
  }
  /** The page could not be read. Rows that it has shown before still stand. */
  get hasFailed(): boolean {
    return Boolean(this.#failure) && !this.#isTableLoading;
  }
  /** The server did not answer. What stands here is what the device has kept, if it has kept anything. */
  get isUnanswered(): boolean {
    return !this.#isTableLoading && (this.#page?.IsKept || isUnanswered(this.#failure));
  }
  /** When the server was asked for the page, in epoch ms; 0 for unsent changes, and without a page. */
  get askedAt(): number {
    return zelk.askedAtOf(this.#page);
  }
  /** A number, or "2k+" from a thousand on. */
  get cachedTransactionsCount(): number | string {
    return this.#cachedTransactionsCount;
  }
  get filter(): TransactionFilter {
    return {
      orderText: store.workOrderTextBoxValue,
      statusId: store.statusDropdownValue,
      date: store.selectedDateValue,
      isOfJob: Boolean(store.internalOrderNumber || store.selectedPrimaryKey),
    };
  }
  /** The job of which the log shows the requests; nothing where it shows those of all. New work has no number yet. */
  get loggedJob(): string {
    return store.workOrderTextBoxValue || (store.internalOrderNumber && text('Label_ThisJob', 'this job'));
  }
  /** How many filters the list stands under, whatever the fields of the closed dialog hold. */
  get filterCount(): number {
    const { statusId, date } = this.filter;
    const job = this.#table === 'processed' ? this.loggedJob : limitingAssignment();
    return [Number(statusId), date, job].filter(Boolean).length;
  }
  stateOf(row: TransactionRow): RowState {
    return rowState(row, this.#table, store.cacheTransactionStatuses);
  }

  override start(): () => void {
    const soon = (): void => this.#reloadSoon();
    const stop = listen(zelk.eventEmitter, {
      online: () => void this.#show('processed', this.#pageNumber),
      offline: () => void this.#show('cached', this.#pageNumber),
      // A server that was silent, or has lost a single read, comes back without a change of the network.
      [zelk.events.network.answersAgain]: () => void this.#load(this.#pageNumber, 'quietly'),
      [zelk.events.reads.answeredLate]: () => this.hasFailed && void this.#load(this.#pageNumber, 'quietly'),
      [EntitySyncStatus.qmEventSyncedWithSuccess]: soon,
      [EntitySyncStatus.qmSyncStoppedSinceError]: soon,
      [EntitySyncStatus.qmStoppedSinceTimeout]: soon,
    });
    this.#noteTable();
    void this.#load(this.#pageNumber);
    void ViewTransactionActionCreator.getServiceCheckListResultList();
    return () => {
      stop();
      clearTimeout(this.#timer);
      this.#timer = undefined;
      this.#lastRead = undefined;
    };
  }

  /** Reads the list again. Once nothing is on its way, the server's word counts also against a remembered status. */
  async refresh(): Promise<void> {
    if (this.#isTableLoading) return;
    const queues = await QmListenerService.getQueueIdForAllNonEmptyQueues().catch(() => undefined);
    await this.#load(this.#pageNumber, queues?.length === 0 ? 'trusting the server' : undefined);
  }
  fetchTransactions(pageNumber: number): Promise<void> {
    return this.#load(pageNumber);
  }
  changePageLimit(pageLimit: number): Promise<void> {
    this.#pageLimit = pageLimit;
    return this.#load(1);
  }
  switchTable(): Promise<void> {
    return this.#show(this.#table === 'processed' ? 'cached' : 'processed', 1);
  }

  applyFilter({ orderText, statusId, date, isOfJob }: TransactionFilter): Promise<void> {
    const order = this.#table === 'processed' ? orderText.trim() : '';
    // The agenda sets the order's internal number with its text, or alone for new work.
    if (!isOfJob || order !== store.workOrderTextBoxValue) store.clearWorkOrderInternalOrderNumber();
    if (!isOfJob) store.resetSelectedPrimaryKey();
    store.setWorkOrderTextBoxValue(order);
    store.setStatusDropdownValue(statusId);
    store.setSelectedDateValue(date);
    return this.#load(1);
  }
  clearFilter(): Promise<void> {
    return this.applyFilter(NO_FILTER);
  }

  #show(table: Table, pageNumber: number): Promise<void> {
    if (table !== this.#table) this.#page = undefined;
    this.#table = table;
    this.#noteTable();
    store.resetSelectedPrimaryKey();
    this.repairs.closeQuestion(); // it was about a row of the other table
    return this.#load(pageNumber);
  }

  /** The ids of the statuses mean other things in the other table: "3" is "Completed" here and "For Resending" there. */
  #noteTable(): void {
    const isTransactionHistory = this.#table === 'processed';
    if (isTransactionHistory !== store.isTransactionHistory) store.clearStatusDropdownValue();
    store.setIsTransactionHistory(isTransactionHistory);
  }

  #reloadSoon(): void {
    if (!this.#lastRead) return;
    this.#timer ??= setTimeout(() => {
      this.#timer = undefined;
      void this.#load(this.#pageNumber, 'quietly');
    }, FOLLOW_UP_MS);
  }

  async #load(pageNumber: number, how?: 'quietly' | 'trusting the server'): Promise<void> {
    if (how && !this.#lastRead) return;
    const read = {};
    const table = this.#table;
    const wanted = JSON.stringify([table, pageNumber, this.#pageLimit, this.filter, limitingAssignment()]);
    this.#lastRead = read;
    this.#pageNumber = pageNumber;
    this.#isTableLoading ||= how !== 'quietly';
    this.changed();
    if (table === 'processed') void this.#countCached();

    const outcome = await readPage(
      { table, pageNumber, pageSize: this.#pageLimit },
      () => this.#lastRead === read,
    );
    if (this.#lastRead) store.setPageNumber(this.#pageNumber); // the store takes that of every answer, also a late one
    if (this.#lastRead !== read || !outcome) return;
    const page = outcome.ok ? outcome.result : undefined;
    // The last rows have gone, or the other table had more pages.
    const lastPage = Math.max(Math.ceil((page?.NoOfRecords ?? 0) / this.#pageLimit), 1);
    if (page && !page.TransactionList.length && pageNumber > lastPage) return this.#load(lastPage, how);

    if (page || wanted !== this.#shown) this.#page = page;
    if (page) this.#shown = wanted;
    if (page || this.#isTableLoading) this.#failure = outcome.ok ? undefined : outcome.error;
    this.#isTableLoading = false;
    if (page && table === 'cached') void this.#noteStoppedQueues();
    if (page && !page.IsKept) this.#dropOvertakenMarks(how === 'trusting the server');
    this.changed();
  }

  async #countCached(): Promise<void> {
    if (!IsFeatureEnabled('CachedTransactionsCount')) return;
    const outcome = await ViewCachedTransactionActionCreator.fetchCachedTransactionsCount();
    if (!outcome.ok) return;
    this.#cachedTransactionsCount = outcome.result.cachedTransactionsCount;
    this.changed();
  }
  /** The sign is about all queues, and this page may hold one job's changes. Where they can't be read, it stays. */
  async #noteStoppedQueues(): Promise<void> {
    const stopped = await stoppedQueues().catch(() => undefined);
    if (stopped) CalendarActionCreator.displayQMSyncErrorNotification(stopped.length > 0);
  }
  #dropOvertakenMarks(trustsFailure: boolean): void {
    for (const [index, mark] of [...store.cacheTransactionStatuses.entries()].reverse()) {
      const isToldSince = Boolean(mark.hasArrived) && this.askedAt > mark.markedAt;
      if (isOvertaken(mark, this.rows, trustsFailure || isToldSince))
        store.deleteCacheTransactionStatus(index);
    }
  }
}
