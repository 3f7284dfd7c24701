/*
 * Holds what the transaction viewer shows: filters, page number, selected row, and marks for
 * refused requests that were corrected, resent or cancelled. Setters change the state and redraw;
 * fetched pages come in as actions, which update the state first and then send the event. A mark
 * goes both into the held list, which a change of user empties, and into a stored map by request
 * id; `lastWordOn` asks the list first and the map second. What belongs to recreating refused
 * records lives in the shared `recreation` state, which this store reads, writes and follows.
 */
import { TransactionStatus } from '../common/constants';
import type { TransactionListPage, TransactionRow } from '../common/records/transactions';
import type { EntityMap, EntityRecord } from '../common/records/uploads';
import { storedJson } from '../common/storage/LocalStore';
import { environment } from '../core/environment';
import { askedAtOf } from '../core/read/answerOrigin';
import { DetailStore } from './DetailStore';
import { readEntityList } from './detail/entityList';
import { recreation } from './detail/recreation';
import { type ActionHandlers, type Relayed, Store } from './Store';

type Page = { result: TransactionListPage; pageNumber: number };
type AgendaIcons = {
  SafetyCheckData: readonly EntityRecord[];
  AssignmentTransactionList: readonly EntityRecord[];
};
type FailedRequest = { ORREXRequestTableID?: string | null; TransactionType?: string | null };

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_TRANSACTIONS_DONE: Page;
    FETCH_TRANSACTIONS_FAILED: undefined;
    FETCH_LOCAL_TRANSACTIONS_DONE: Page;
    FETCH_LOCAL_TRANSACTIONS_FAILED: undefined;
    FETCH_CACHED_TRANSACTIONS_COUNT_DONE: { result: { cachedTransactionsCount: number | string } };
    FETCH_AGENDA_ICON_DATA_DONE: { result: AgendaIcons };
    HAS_FAILED_TIME_REPORT_TRANSACTION_DONE: FailedRequest | null;
    /** Successes carry the id of the server's request, failures the text for the technician. */
    EDIT_TRANSACTION_SUCCESS: string;
    EDIT_TRANSACTION_FAILED: string;
    RESEND_TRANSACTION_SUCCESS: string;
    RESEND_TRANSACTION_FAILED: string;
    DELETE_TRANSACTIONS: unknown;
    DELETE_TRANSACTIONS_SUCCESS: string;
    DELETE_TRANSACTIONS_FAILED: undefined;
    /** What mends a refused request has arrived. */
    REFUSED_REQUEST_MENDED: MendedRequest;
    PROCESS_EDIT_TRANSACTION: undefined;
    CONFIRM_RESEND_TRANSACTION: undefined;
    PROCESS_RECREATE_ASSIGNMENT_EDIT_TRANSACTION: undefined;
  }
}

export interface MendedRequest {
  readonly requestId: string;
  readonly status: keyof typeof TransactionStatus;
}
/** What became of a refused request. */
export interface StatusMark {
  readonly orrexRequestTableId: string;
  /**
   * The `description` of a `TransactionStatus` when marked on this device, the list's own
   * `RequestStatus` when the server has told it.
   */
  readonly requestStatus: string;
  /** Epoch ms. */
  readonly markedAt: number;
  /** The server has what mends the request since then: a refusal of which it tells later is a new one. */
  readonly hasArrived?: boolean;
}
/** What became last of each request that was mended on this device, by its id. Kept answers may still call it refused. */
const lastWords = storedJson<Readonly<Record<string, StatusMark>>>('KEY_MENDED_REQUESTS', {});
/** The values of one table from before a correction. */
export interface OriginalValue {
  readonly TableName: string;
  readonly TableID: string;
  readonly Value: EntityRecord;
}
/** How a check-list result is entered. */
export type CheckListResult = EntityRecord & {
  readonly ResultIdentity: string;
  readonly ResultType: unknown;
  readonly NoOfDecimals: unknown;
};

/**
 * Start values of the held state; a `reset` with names brings back just those fields.
 */
const empty = () => ({
  /** True: the server's list. False: the changes on this device. */
  isTransactionHistory: true,
  isFetchingViewTransactionData: false,
  pageNumber: 1,
  /** Order number, or order and operation number with "-" between. */
  workOrderTextBoxValue: '',
  statusDropdownValue: '',
  selectedDateValue: '',
  internalOrderNumber: '',
  /** The assignment whose changes are shown; empty for all. */
  selectedPrimaryKey: '',
  /** What was done about refused requests, until the server's list says the same. */
  cacheTransactionStatuses: [] as readonly StatusMark[],
  localPage: null as TransactionListPage | null,
  originalValue: [] as readonly OriginalValue[],
  selectedRow: {} as Partial<TransactionRow>,
  checkListResults: [] as readonly CheckListResult[],
  icons: { SafetyCheckData: [], AssignmentTransactionList: [] } as AgendaIcons,
  failedTimeReport: {
    hasFailed: false,
    requestId: null,
    type: null,
  } as { hasFailed: boolean; requestId: string | null; type: string | null },
});

interface Events
  extends Relayed<
    | 'EDIT_TRANSACTION_SUCCESS'
    | 'RESEND_TRANSACTION_SUCCESS'
    | 'DELETE_TRANSACTIONS_SUCCESS'
    | 'PROCESS_EDIT_TRANSACTION'
    | 'EDIT_TRANSACTION_FAILED'
    | 'CONFIRM_RESEND_TRANSACTION'
    | 'RESEND_TRANSACTION_FAILED'
    | 'DELETE_TRANSACTIONS'
    | 'DELETE_TRANSACTIONS_FAILED'
    | 'PROCESS_RECREATE_ASSIGNMENT_EDIT_TRANSACTION'
    | 'CREATE_NEW_ENTITIES_FROM_TRANSACTION_FAILED'
    | 'SAVE_MULTIPLE_ENTITY_FROM_TRANSACTION_DONE'
    | 'SAVE_MULTIPLE_ENTITY_FROM_TRANSACTION_FAILED'
    | 'FETCH_AGENDA_ICON_DATA_DONE'
    | 'HAS_FAILED_TIME_REPORT_TRANSACTION_DONE'
  > {
  /**
   * Page events carry the list alone; its number is read from `pageNumber`, which is set before
   * the event.
   */
  FETCH_TRANSACTIONS_DONE: TransactionListPage;
  FETCH_LOCAL_TRANSACTIONS_DONE: TransactionListPage;
  FETCH_CACHED_TRANSACTIONS_COUNT_DONE: { cachedTransactionsCount: number | string };
  /**
   * Failures carry an empty list, though their actions carry nothing.
   */
  FETCH_TRANSACTIONS_FAILED: readonly [];
  FETCH_LOCAL_TRANSACTIONS_FAILED: readonly [];
  CREATE_NEW_ENTITIES_FROM_TRANSACTION_DONE: readonly [];
}

type Unheard =
  | 'CREATE_NEW_ENTITIES_FROM_TRANSACTION_DONE'
  | 'CREATE_NEW_ENTITIES_FROM_TRANSACTION_FAILED'
  | 'DELETE_TRANSACTIONS'
  | 'DELETE_TRANSACTIONS_FAILED'
  | 'DELETE_TRANSACTIONS_SUCCESS'
  | 'EDIT_TRANSACTION_FAILED'
  | 'EDIT_TRANSACTION_SUCCESS'
  | 'FETCH_AGENDA_ICON_DATA_DONE'
  | 'FETCH_CACHED_TRANSACTIONS_COUNT_DONE'
  | 'FETCH_LOCAL_TRANSACTIONS_DONE'
  | 'FETCH_LOCAL_TRANSACTIONS_FAILED'
  | 'HAS_FAILED_TIME_REPORT_TRANSACTION_DONE'
  | 'RESEND_TRANSACTION_FAILED'
  | 'RESEND_TRANSACTION_SUCCESS'
  | 'SAVE_MULTIPLE_ENTITY_FROM_TRANSACTION_DONE'
  | 'SAVE_MULTIPLE_ENTITY_FROM_TRANSACTION_FAILED';

/** What the transaction viewer shows: what the server did with the changes sent, and those that still wait. */
class ViewTransactions extends Store<Events, Unheard> {
  readonly #state = this.hold(empty);

  constructor() {
    super();
    // Several getters below read `recreation`, which is not held state of this store: without this
    // call, a change made to it by a setter would not redraw the screens that follow this store.
    recreation.subscribe(() => this.changed());
  }

  get isTransactionHistory() {
    return this.#state.isTransactionHistory;
  }
  get isFetchingViewTransactionData() {
    return this.#state.isFetchingViewTransactionData;
  }
  get pageNumber() {
    return this.#state.pageNumber;
  }
  get workOrderTextBoxValue() {
    return this.#state.workOrderTextBoxValue;
  }
  get statusDropdownValue() {
    return this.#state.statusDropdownValue;
  }
  get selectedDateValue() {
    return this.#state.selectedDateValue;
  }
  get internalOrderNumber() {
    return this.#state.internalOrderNumber;
  }
  get selectedPrimaryKey() {
    return this.#state.selectedPrimaryKey;
  }
  get cacheTransactionStatuses() {
    return this.#state.cacheTransactionStatuses;
  }
  /** What was done about a refused request or, once the server's list knows of that, what it has said last. */
  lastWordOn(requestId: string): StatusMark | undefined {
    // Marks are appended, so the last match is the newest: after "corrected" and then "resent" for
    // one request, the "resent" mark is found.
    const mark = this.#state.cacheTransactionStatuses.findLast(
      ({ orrexRequestTableId }) => orrexRequestTableId === requestId,
    );
    // Reached when the list has no mark for the request, for example after its removal. Gives
    // undefined when there is no stored word either.
    return mark ?? lastWords.get()[requestId];
  }

  setWorkOrderTextBoxValue(text: string): void {
    this.#state.set({ workOrderTextBoxValue: text });
  }
  setStatusDropdownValue(status: string): void {
    this.#state.set({ statusDropdownValue: status });
  }
  setSelectedDateValue(date: string): void {
    this.#state.set({ selectedDateValue: date });
  }
  setWorkOrderInternalOrderNumber(number: string): void {
    this.#state.set({ internalOrderNumber: number });
  }
  setSelectedPrimaryKey(primaryKey: string): void {
    this.#state.set({ selectedPrimaryKey: primaryKey });
  }
  setPageNumber(pageNumber: number): void {
    this.#state.set({ pageNumber });
  }
  setIsTransactionHistory(isTransactionHistory: boolean): void {
    this.#state.set({ isTransactionHistory });
  }

  clearStatusDropdownValue(): void {
    this.#state.reset('statusDropdownValue');
  }
  clearWorkOrderInternalOrderNumber(): void {
    this.#state.reset('internalOrderNumber');
  }
  resetSelectedPrimaryKey(): void {
    this.#state.set({ selectedPrimaryKey: '' });
  }
  startFetchingViewTransactionData(): void {
    // Goes off when a page of either list arrives or fails; `clearViewTransactionStore` leaves it
    // as it is.
    this.#state.set({ isFetchingViewTransactionData: true });
  }
  deleteCacheTransactionStatus(index: number): void {
    // The index must be a position in the present list, since a removal shifts the marks behind
    // it: of three marks, index 1 leaves the first and the third. A negative index counts from the
    // end, so -1 would take the newest. The stored word on the request stays.
    this.#state.set({ cacheTransactionStatuses: this.#state.cacheTransactionStatuses.toSpliced(index, 1) });
  }

  getSelectedTransactionRow(): Partial<TransactionRow> {
    return this.#state.selectedRow;
  }
  setSelectedTransactionRow(row: Partial<TransactionRow>): void {
    this.#state.set({ selectedRow: row });
  }
  getServiceCheckListResultList(): readonly CheckListResult[] {
    return this.#state.checkListResults;
  }
  setServiceCheckListResultList(results: readonly CheckListResult[]): void {
    this.#state.set({ checkListResults: results });
  }

  /** Values that a correction lays over its records before it is sent. */
  getOriginalValue(): readonly OriginalValue[] {
    return this.#state.originalValue;
  }

  getSafetyCheckInspection(assignmentKey: string): EntityRecord[] {
    return ofAssignment(this.#state.icons.SafetyCheckData, assignmentKey);
  }
  getFailedTransactionList(assignmentKey: string): EntityRecord[] {
    return ofAssignment(this.#state.icons.AssignmentTransactionList, assignmentKey);
  }

  get isDeleteAndCreateNewEntities(): boolean {
    return recreation.state.isNeeded;
  }
  resetIsDeleteAndCreateNewEntities(): void {
    recreation.state.set({ isNeeded: false });
  }
  /** The refused records that the open form's new ones replace. */
  get refusedEntities(): EntityMap {
    return recreation.state.refusedEntities;
  }
  get isDeleteAndCreateNewEntitiesConfirmed(): boolean {
    return recreation.state.isConfirmed;
  }
  setIsDeleteAndCreateNewEntitiesConfirmed(flag: boolean): void {
    recreation.state.set({ isConfirmed: flag });
  }
  get editedFieldName(): string {
    return recreation.state.editedFieldName;
  }
  clearItemsForDeleteAndCreateNewEntities(): void {
    // Resets all of the shared state, including the refused records and the edited field name,
    // which `clearViewTransactionStore` keeps.
    recreation.state.reset();
  }

  /** The viewer is opened anew. */
  clearViewTransactionStore(): void {
    // Only the named fields go back to their start values. The selected row, the original values,
    // the agenda icons, the failed time report and the fetching flag outlast the reopening.
    this.#state.reset(
      'workOrderTextBoxValue',
      'statusDropdownValue',
      'selectedDateValue',
      'internalOrderNumber',
    );
    this.#state.reset('selectedPrimaryKey', 'cacheTransactionStatuses', 'pageNumber', 'isTransactionHistory');
    this.#state.reset('checkListResults', 'localPage');
    recreation.state.reset('isNeeded', 'isConfirmed', 'newEntities');
  }

  protected override readonly handlers: ActionHandlers = {
    DETAIL_LEFT: () => this.clearItemsForDeleteAndCreateNewEntities(),
    FETCH_TRANSACTIONS_DONE: (page) => {
      // Comes before the event, so that a listener that asks `lastWordOn` can find what this page
      // says.
      this.#noteTold(page.result);
      this.#showPage('FETCH_TRANSACTIONS_DONE', page);
    },
    FETCH_TRANSACTIONS_FAILED: () => this.#showNoPage('FETCH_TRANSACTIONS_FAILED'),
    FETCH_LOCAL_TRANSACTIONS_DONE: (page) => {
      // The local page is kept as well as sent; the server's page goes out with the event only.
      this.#state.set({ localPage: page.result });
      this.#showPage('FETCH_LOCAL_TRANSACTIONS_DONE', page);
    },
    FETCH_LOCAL_TRANSACTIONS_FAILED: () => this.#showNoPage('FETCH_LOCAL_TRANSACTIONS_FAILED'),
    // Takes the count out of its wrapper; the store does not keep it.
    FETCH_CACHED_TRANSACTIONS_COUNT_DONE: ({ result }) =>
      this.emit('FETCH_CACHED_TRANSACTIONS_COUNT_DONE', result),

    EDIT_TRANSACTION_SUCCESS: (id) => this.#mark('EDIT_TRANSACTION_SUCCESS', id, 'corrected'),
    RESEND_TRANSACTION_SUCCESS: (id) => this.#mark('RESEND_TRANSACTION_SUCCESS', id, 'resent'),
    DELETE_TRANSACTIONS_SUCCESS: (id) => this.#mark('DELETE_TRANSACTIONS_SUCCESS', id, 'cancelled'),
    // A log that was read since the tap, but before this, still calls the request refused.
    REFUSED_REQUEST_MENDED: ({ requestId, status }) => {
      // Noted afresh so that `markedAt` moves to the arrival. With the tap at 1000, a log asked
      // for at 1500 and the arrival at 2000, the mark now says 2000 and that log is the older of
      // the two.
      const mark = { ...this.#note(requestId, status), hasArrived: true };
      const marks = this.#state.cacheTransactionStatuses;
      // Marks are replaced in place and none is added: for a request that is not in the list, only
      // the stored word changes. No event goes out; the state change redraws.
      this.#state.set({
        cacheTransactionStatuses: marks.map((each) => (each.orrexRequestTableId === requestId ? mark : each)),
      });
    },
    ...this.relay('PROCESS_EDIT_TRANSACTION', 'EDIT_TRANSACTION_FAILED'),
    ...this.relay('CONFIRM_RESEND_TRANSACTION', 'RESEND_TRANSACTION_FAILED'),
    ...this.relay('DELETE_TRANSACTIONS', 'DELETE_TRANSACTIONS_FAILED'),
    ...this.relay('PROCESS_RECREATE_ASSIGNMENT_EDIT_TRANSACTION'),
    ...this.relay('CREATE_NEW_ENTITIES_FROM_TRANSACTION_FAILED'),
    ...this.relay('SAVE_MULTIPLE_ENTITY_FROM_TRANSACTION_DONE'),
    ...this.relay('SAVE_MULTIPLE_ENTITY_FROM_TRANSACTION_FAILED'),

    CREATE_NEW_ENTITIES_FROM_TRANSACTION_DONE: ({ entityData }) => {
      const created = readEntityList(entityData, DetailStore.getDialog());
      // Records from several answers add up; under the same key the later answer replaces the
      // earlier one.
      recreation.state.set({ newEntities: { ...recreation.state.newEntities, ...created } });
      this.emit('CREATE_NEW_ENTITIES_FROM_TRANSACTION_DONE', []);
    },
    FETCH_AGENDA_ICON_DATA_DONE: (data) => {
      this.#state.set({ icons: data.result });
      this.emit('FETCH_AGENDA_ICON_DATA_DONE', data);
    },
    HAS_FAILED_TIME_REPORT_TRANSACTION_DONE: (answer) => {
      // A null answer gives two undefined values and so counts as no failure.
      const { ORREXRequestTableID: requestId, TransactionType: type } = answer ?? {};
      // A failure needs both id and type. Otherwise only `hasFailed` is switched off and the last
      // id and type remain: after a failure with id "7", a null answer gives false but still "7".
      this.#state.set({
        failedTimeReport:
          requestId && type
            ? { hasFailed: true, requestId, type }
            : { ...this.#state.failedTimeReport, hasFailed: false },
      });
      // Passes the answer on as it came, null included.
      this.emit('HAS_FAILED_TIME_REPORT_TRANSACTION_DONE', answer);
    },
  };

  #noteTold(page: TransactionListPage): void {
    // A kept page may be older than what was done on this device, so it must not overwrite the
    // stored words.
    if (page.IsKept) return;
    const known = lastWords.get();
    // Only requests that already have a stored word are updated: with words on A and B and a page
    // that lists A and C, A gets the server's status, B stays and C is not added. The time is the
    // one that `askedAtOf` gives for the page, not the present one. Marks in the held list are not
    // touched, and `lastWordOn` prefers them until they are removed.
    const told = page.TransactionList.flatMap(({ ORREXRequestTableID: id, RequestStatus: requestStatus }) =>
      id && known[id] ? [[id, { orrexRequestTableId: id, requestStatus, markedAt: askedAtOf(page) }]] : [],
    );
    // Nothing is written when the page tells of no known request. A request listed twice ends with
    // its later row.
    if (told.length) lastWords.set({ ...known, ...Object.fromEntries(told) });
  }
  #showPage(event: `FETCH_${'' | 'LOCAL_'}TRANSACTIONS_DONE`, { result, pageNumber }: Page): void {
    // The page that arrived sets the number, whatever `setPageNumber` said before, and the number
    // is in place when listeners hear the event.
    this.#state.set({ isFetchingViewTransactionData: false, pageNumber });
    this.emit(event, result);
  }
  #showNoPage(event: `FETCH_${'' | 'LOCAL_'}TRANSACTIONS_FAILED`): void {
    // The page number and the last local page stay as they were.
    this.#state.set({ isFetchingViewTransactionData: false });
    this.emit(event, []);
  }
  /**
   * Common end of the three successes: notes the outcome, adds it to the list and sends the event
   * with the request's id. Earlier marks for the same request are kept, which is why `lastWordOn`
   * searches from the end.
   */
  #mark(
    event: Extract<keyof Events, `${string}_SUCCESS`>,
    orrexRequestTableId: string,
    status: keyof typeof TransactionStatus,
  ): void {
    const mark = this.#note(orrexRequestTableId, status);
    this.#state.set({ cacheTransactionStatuses: [...this.#state.cacheTransactionStatuses, mark] });
    this.emit(event, orrexRequestTableId);
  }
  #note(orrexRequestTableId: string, status: keyof typeof TransactionStatus): StatusMark {
    const { description: requestStatus } = TransactionStatus[status];
    const mark = { orrexRequestTableId, requestStatus, markedAt: environment.now() };
    // One word for each request: a newer one replaces the older. The map is not held state, so the
    // base does not empty it when the user changes.
    lastWords.set({ ...lastWords.get(), [orrexRequestTableId]: mark });
    return mark;
  }

  // This app uses nothing of what follows.

  /** The page of unsent changes that was read last. */
  get localCacheTransactionData() {
    return this.#state.localPage;
  }

  clearWorkOrderTextBoxValue(): void {
    this.#state.reset('workOrderTextBoxValue');
  }
  clearSelectedDateValue(): void {
    this.#state.reset('selectedDateValue');
  }
  clearCacheTransactionStatuses(): void {
    // After this `lastWordOn` answers from the stored words, which stay.
    this.#state.reset('cacheTransactionStatuses');
  }
  clearServiceCheckListResultList(): void {
    this.#state.reset('checkListResults');
  }
  clearLocalCacheTransactionData(): void {
    this.#state.reset('localPage');
  }
  resetIsTransactionHistory(): void {
    this.#state.reset('isTransactionHistory');
  }
  resetPageNumber(): void {
    this.#state.set({ pageNumber: 1 });
  }
  setOriginalValue(originalValue: readonly OriginalValue[]): void {
    this.#state.set({ originalValue });
  }

  checkFailedTimeReportTransaction(): boolean {
    // Ask this before using the two getters below, whose values outlast the failure.
    return this.#state.failedTimeReport.hasFailed;
  }
  getFailedTimeReportTransactionID(): string | null {
    return this.#state.failedTimeReport.requestId;
  }
  getFailedTimeReportTransactionType(): string | null {
    return this.#state.failedTimeReport.type;
  }
  setIsDeleteAndCreateNewEntities(flag: boolean): void {
    recreation.state.set({ isNeeded: flag });
  }
  resetIsDeleteAndCreateNewEntitiesConfirmed(): void {
    recreation.state.set({ isConfirmed: false });
  }
  get newEntities(): EntityMap {
    return recreation.state.newEntities;
  }
  resetNewEntities(): void {
    // New records pile up over several answers until this, `clearViewTransactionStore` or a full
    // reset drops them.
    recreation.state.reset('newEntities');
  }
  setEditedFieldName(editedFieldName: string): void {
    recreation.state.set({ editedFieldName });
  }
}

/**
 * Compares ids without regard to letter case, so "ab-1" finds "AB-1". An id that is not a string
 * is turned into text first, and an entry without an id matches no key that has text. The result
 * is a new array, empty when nothing matches.
 */
function ofAssignment(entries: readonly EntityRecord[], assignmentKey: string): EntityRecord[] {
  const key = assignmentKey.toUpperCase();
  return entries.filter(({ ServiceAssignmentID: id }) => String(id ?? '').toUpperCase() === key);
}
export const ViewTransactionStore = new ViewTransactions();
