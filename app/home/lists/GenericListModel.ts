import { announce, type Outcome, resultOf } from 'tavrin-common/actions/announce';
import { DetailActionCreator } from 'tavrin-common/actions/DetailActionCreator';
import { FilterListActionCreator } from 'tavrin-common/actions/FilterListActionCreator';
import { ViewTransactionActionCreator } from 'tavrin-common/actions/ViewTransactionActionCreator';
import { requestTypeOf } from 'tavrin-common/api/transactions/corrections';
import { TableIDs } from 'tavrin-common/common/constants';
import { isFailedStatus } from 'tavrin-common/common/constants/syncStatuses';
import { ScreenUtils } from 'tavrin-common/common/device/ScreenUtils';
import { askedIn } from 'tavrin-common/common/dispatch/visits';
import type { RefusedRequest } from 'tavrin-common/common/entities/standing';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { storeChildFilterParameters } from 'tavrin-common/common/lists/childParameters';
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import { awaitsBackOffice, isRefusedRow, refusedIn } from 'tavrin-common/common/lists/transactionStatus';
import type { ColumnName } from 'tavrin-common/common/records/tables';
import { DialogLocalStorage } from 'tavrin-common/common/storage/DialogLocalStorage';
import { FilterSelectedItemLocalStorage } from 'tavrin-common/common/storage/FilterSelectedItemLocalStorage';
import { ParamLocalStorage } from 'tavrin-common/common/storage/ParamLocalStorage';
import { gathered } from 'tavrin-common/common/utils/gathered';
import { distributionLinesIsForEdit } from 'tavrin-common/common/validation/openOrder';
import { zelk } from 'tavrin-common/core/zelk';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { FilterListStore } from 'tavrin-common/stores/FilterListStore';
import type { SelectedStartMenu } from 'tavrin-common/stores/NavigationStore';
import { flushChanges } from 'tavrin-common/ui/kit/fields/useDelayedChange';
import { listen, ScreenModel } from 'tavrin-common/ui/kit/follow';
import { text } from 'tavrin-common/ui/kit/text';
import { currentSubFilterId } from 'tavrin-common/ui/lists/filter/subFilters';
import { ask, tell } from '../../base/dialogs/ask';
import { askToDiscard } from '../../base/dialogs/discard';
import { sayOffline } from '../../base/dialogs/say';
import { lockText, type OpenRecord, refusalText } from '../../detail/OpenRecord';
import { removeWithRequest } from '../../detail/pending/deleteRecord';
import { type Fate, fateOf, questionOf } from '../../detail/pending/fate';
import { readReportsForEdits } from '../../detail/records/reportsOfAgenda';
import { discardEdits, resumeEdit } from '../../detail/save/edits';
import { uploadRecord } from '../../detail/save/uploadRecord';
import { TimeReportUtils } from '../../rules/time/TimeReportUtils';
import { askAboutLocked } from './askAboutLocked';
import { timeReportEdit, timeReportIsForEdit } from './editPermission';
import { type ListSelection, readSelectedRecord, readSelection } from './ListSelection';
import {
  assignmentOfReport,
  giveUpReport,
  jobOfReport,
  openReport,
  openTimeReport,
  type PreparedReport,
  prepareReport,
  readCacheStatus,
  saveTimeReport,
  showReportInJob,
} from './timeLog';

export interface GenericListState {
  /** Which of the two a phone shows; a tablet shows both. */
  readonly visibleView: 'list' | 'detail';
  readonly selection?: ListSelection;
  /** The list was read, and the search in force has found something: its selection counts. */
  readonly hasContent: boolean;
  /** There is a row to tap. */
  readonly hasRows: boolean;
  readonly isListBusy: boolean;
  /** The open tab of the form has a field that can be changed. */
  readonly hasEditableFields: boolean;
  readonly earliestStart?: Record<string, number>;
  /** The last outcome of a queue, for the list to look at. */
  readonly syncData: { readonly queueId: string } | null;
  /** The last reload of a paged list, which reads its pages by itself. */
  readonly reload?: { readonly isQuiet: boolean };
}

/** Whether the back office may still change the selected record. */
const isAwaited = (selection: ListSelection | undefined): boolean =>
  selection !== undefined && awaitsBackOffice(selection.layout, selection.row);

/** Whether the selected record's last change was refused. */
const isRefused = (selection: ListSelection | undefined): boolean =>
  isRefusedRow(selection?.layout, selection?.row);

/** Whether the record has to be read anew: the back office is done with it, or has refused something of it. */
const isOvertaken = (before: ListSelection | undefined, now: ListSelection | undefined): boolean =>
  (isAwaited(before) && !isAwaited(now)) || (!isRefused(before) && isRefused(now));

type Removal = (record: OpenRecord, key: string) => Promise<Outcome<unknown>>;

/** Gives up what was refused of goods that were received. */
const giveUpReceipt: Removal = async ({ table, row, standing }, key) => {
  // Refused on its way, the receipt is still on the device, and the row's request is an earlier one.
  if (isFailedStatus(row?.Content?.FilterRow[0]?.CacheStatus))
    return ViewTransactionActionCreator.deleteCachedTransaction({ ChangeID: key });
  const type = requestTypeOf({ entityId: key, entityName: table });
  return ViewTransactionActionCreator.deleteTransaction(standing.refused[0]?.id ?? '', key, type);
};

/** A list of the server with the form of its selected row: the time log, the goods to receive. */
export class GenericListModel extends ScreenModel {
  state: GenericListState = {
    visibleView: 'list',
    hasContent: false,
    hasRows: false,
    isListBusy: false,
    hasEditableFields: false,
    syncData: null,
  };
  readonly filterGroupId: string;
  /** The list is the time log, and its reports may be edited here. */
  readonly isTimeLog: boolean;
  readonly #readAtOutcomes = gathered(() => void this.#read('WAIT_FOR_NETWORK_FALLBACK_TO_CACHE'));
  /** A change was given up. The queue that tells the office is no row's own: it may be any that ends from then on. */
  #hasGivenUp = false;
  #prepared: PreparedReport | undefined;
  /** The failed request of the open report, once that is known. */
  #refusal: RefusedRequest | undefined;

  constructor(readonly menu: SelectedStartMenu) {
    super();
    this.filterGroupId = menu.filterGroupId ?? '';
    this.isTimeLog =
      menu.mainTableId?.toUpperCase() === TableIDs.ServiceAssignmentReportedTime &&
      IsFeatureEnabled('EditEditableTimeSummaryScreen');
  }

  override start(): () => void {
    const onSync = (syncData: { queueId: string }): void => {
      this.#set({ syncData });
      if (this.#hasGivenUp) this.#readAtOutcomes.ask();
    };
    const ends = [
      listen(FilterListStore, {
        SUBFILTER_CHANGED: () => void this.#showSubFilter(),
        REFRESH_FILTER: () => void this.refresh(),
        INITIAL_CONTENT_RETRIEVED: ({ hasRows }) => this.#set({ hasContent: true, hasRows }),
        CONTENT_FILTERED: ({ content: { length } }) =>
          this.#set({ hasContent: length > 0, hasRows: length > 0 }),
        SELECTED_ITEM_CHANGED: (row) => this.#set({ visibleView: row ? 'detail' : 'list' }),
      }),
      listen(DetailStore, {
        ALL_ENTITIES_FETCHED: () => void this.#onRecord(),
        // A window that is narrowed during the edit goes on with the record.
        IS_EDIT_MODE_CHANGED: () => (this.isEditMode ? this.#set({ visibleView: 'detail' }) : this.changed()),
      }),
      listen(zelk.eventEmitter, {
        QM_SYNC_WITH_SUCCESS: onSync,
        QM_SYNC_STOPPED_SINCE_ERROR: onSync,
        QM_SYNC_STOPPED_SINCE_TIMEOUT: onSync,
      }),
      this.#readAtOutcomes.stop,
      readReportsForEdits(),
    ];
    return () => {
      for (const end of ends) end();
    };
  }

  // The list

  /** Takes over the row that the list has selected. Another record starts without anything of the last one. */
  followSelection(): void {
    if (this.isEditMode) return;
    const selection = this.state.hasContent
      ? readSelection(this.filterGroupId, this.menu.mainTableId)
      : undefined;
    if (JSON.stringify(selection) === JSON.stringify(this.state.selection)) return;
    if (selection?.primaryKey !== this.state.selection?.primaryKey) {
      this.#prepared = undefined;
      this.#refusal = undefined;
      DetailStore.clear();
      DialogLocalStorage.clearAllStorage();
      ParamLocalStorage.clearStorage();
      storeChildFilterParameters(selection?.layout, selection?.row, false);
      this.#set({ hasEditableFields: false });
    } else if (isOvertaken(this.state.selection, selection)) DetailActionCreator.onDetailRefresh();
    this.#set({ selection });
  }
  /** Reads the rows anew, and the record that stands beside them. */
  async refresh(): Promise<void> {
    const isOnline = zelk.isOnline();
    if (!isOnline) void sayOffline();
    if (!isOnline && !this.isTimeLog) return;
    await this.#readBusily('WAIT_FOR_NETWORK_FALLBACK_TO_CACHE');
    DetailActionCreator.onDetailRefresh();
  }
  /** Hears from the list whether the queue that has ended was that of a row. The kept rows are older than its change. */
  onSyncDone(isOfRow: boolean): void {
    if (isOfRow) this.#readAtOutcomes.ask();
  }
  async #showSubFilter(): Promise<void> {
    this.followSelection();
    await this.#readBusily();
  }
  async #readBusily(mode?: 'WAIT_FOR_NETWORK_FALLBACK_TO_CACHE'): Promise<void> {
    this.#set({ isListBusy: true });
    const reading = this.#read(mode);
    // A refresh waits for the server's own answer. While that is silent, the rows that are there come back until it has come.
    await (mode ? zelk.unlessServerSilent(reading) : reading);
    this.#set({ isListBusy: false });
  }
  async #read(mode?: 'WAIT_FOR_NETWORK_FALLBACK_TO_CACHE' | 'ONLY_FROM_CACHE'): Promise<void> {
    const { filterGroupId } = this;
    if (FilterListStore.getMetaData(filterGroupId)?.UsePaging === 1)
      return this.#set({ reload: { isQuiet: !this.state.isListBusy } });
    const request = { filterGroupId, filterId: currentSubFilterId(filterGroupId), mode, standsAlone: true };
    await FilterListActionCreator.fetchFilterContent(request, ParamLocalStorage.getAllParams());
  }

  // The record

  get isEditMode(): boolean {
    return DetailStore.isEditMode();
  }
  get isEditable(): boolean {
    if (!this.state.selection || !this.state.hasEditableFields || DetailStore.getReading().isPreliminary)
      return false;
    if (!this.isTimeLog) return distributionLinesIsForEdit(DetailStore.getCurrentEntities(true));
    return Boolean(assignmentOfReport()) && timeReportIsForEdit(openReport());
  }
  /** The selected record as it stands now. Whatever is done to it takes this along. */
  get #record(): OpenRecord | undefined {
    const { selection } = this.state;
    const record = selection && (this.isTimeLog ? openTimeReport(selection) : readSelectedRecord(selection));
    const refused = this.#refusal ? [this.#refusal] : refusedIn(selection?.layout, selection?.row);
    return record && { ...record, standing: { ...record.standing, refused } };
  }
  /** Says what the office has refused of the record, and why it takes no entries where the form itself doesn't show that. */
  get notices(): { refusal?: string; lock?: string } {
    const record = this.#record;
    if (!record) return {};
    const lock = lockText(record, this.isEditable || record.isEditMode);
    return { refusal: refusalText(record), lock };
  }
  /** What becomes of a record of which something was refused, once that is given up. */
  get fateOfRefused(): Fate | undefined {
    const record = this.#record;
    return record && this.state.hasEditableFields && isRefused(this.state.selection)
      ? fateOf(record)
      : undefined;
  }
  onDetailTabChanged({ isActiveTabFieldsAllReadOnly }: { isActiveTabFieldsAllReadOnly: boolean }): void {
    this.#set({ hasEditableFields: !isActiveTabFieldsAllReadOnly });
    void this.#resumeEdit();
  }
  async #onRecord(): Promise<void> {
    const prepared = this.isTimeLog && assignmentOfReport() ? prepareReport(this.state.selection) : undefined;
    this.#prepared = prepared;
    this.#refusal = undefined;
    this.#set({ earliestStart: undefined });
    void prepared?.earliestStart.then((earliestStart) => {
      if (prepared === this.#prepared) this.#set({ earliestStart });
    });
    const refusal = await prepared?.refusal;
    if (prepared === this.#prepared) this.#refusal = refusal;
  }
  /** Shows a record with entries in edit mode, unless it can only be read or deleted by now. */
  async #resumeEdit(): Promise<void> {
    const { selection } = this.state;
    await this.#prepared?.refusal;
    // The row of the record may have been read anew.
    const isSameRecord = selection?.primaryKey === this.state.selection?.primaryKey;
    if (!isSameRecord || DetailStore.getReading().isPreliminary) return;
    const isOffered = this.isEditable && this.#meaningOfEdit !== 'refused';
    resumeEdit(isOffered ? () => DetailStore.setIsEditMode(true) : undefined);
  }
  /** The row knows that the back office has refused a report, also while its request cannot be read. */
  get #hasFailedRequest(): boolean {
    const { row } = this.state.selection ?? {};
    return Boolean(this.#refusal || (row && !row.CacheStatus && isRefused(this.state.selection)));
  }
  get #meaningOfEdit(): ReturnType<typeof timeReportEdit> {
    return this.isTimeLog ? timeReportEdit(openReport(this.#hasFailedRequest)) : 'edit';
  }
  get canDelete(): boolean {
    return (
      this.isEditMode && this.#meaningOfEdit === 'edit or delete' && TimeReportUtils.evaluateDeleteButton()
    );
  }

  async edit(): Promise<void> {
    // Without a wait in between, the fields take the next key.
    const record = this.#record;
    if (record && this.#meaningOfEdit === 'refused') {
      // The change that the form has read may have left the device since.
      const report = { ...openReport(this.#hasFailedRequest), cacheStatus: await readCacheStatus(record) };
      if (timeReportEdit(report) === 'refused') return this.#offerToGiveUp(record);
      if (!this.#isSelected(record)) return;
    }
    DetailStore.clearGivenValues();
    DetailStore.setIsEditMode(true);
  }
  /** Ends the edit; unsaved entries go only if the technician says so. False: the edit goes on. */
  async cancelEdit(): Promise<boolean> {
    if (!this.isEditMode) return true;
    flushChanges();
    if (DetailStore.isEntitiesChanged() && !(await askToDiscard())) return false;
    this.#endEdit();
    return true;
  }
  /** Brings a phone back to the list. */
  async goBack(): Promise<void> {
    if (await this.cancelEdit()) FilterListActionCreator.setSelectedItem(null);
  }

  /** Answers the form's Save. After a refusal or a failure the entries stay. */
  async save(action: 'saveAsCache' | 'saveAndSubmit'): Promise<boolean> {
    const { selection } = this.state;
    if (!selection || (action === 'saveAsCache' && !this.isTimeLog)) return false;
    const isSaved = await (action === 'saveAsCache' ? saveTimeReport(selection) : this.#submit(selection));
    if (isSaved) this.#afterWrite();
    return isSaved;
  }
  async #submit(selection: ListSelection): Promise<boolean> {
    const record = readSelectedRecord(selection, this.filterGroupId);
    return record !== undefined && (await uploadRecord(record)) !== 'stopped';
  }
  async delete(): Promise<void> {
    const record = this.#record;
    const message = text('MessageBox_DeleteCachedTransaction');
    const answers = { yes: text('Button_Delete'), no: text('Button_Cancel') };
    if (record && (await ask({ message, ...answers, isDeletion: true })))
      await this.#remove(record, removeWithRequest);
  }
  async #offerToGiveUp(record: OpenRecord): Promise<void> {
    const fate = fateOf(record);
    const answer = await askAboutLocked(jobOfReport(record), fate);
    if (answer === 'show') showReportInJob(record);
    else if (answer && (await ask(questionOf(fate)))) await this.#remove(record, giveUpReport);
  }
  /** Gives up what was refused of the selected row: the request of an order line, or a report's. */
  async giveUpRefused(): Promise<void> {
    const [record, fate] = [this.#record, this.fateOfRefused];
    const { Layout, Content } = record?.row ?? {};
    const cell = (column: ColumnName): unknown =>
      getValueFromFilterRow(Layout, Content?.FilterRow[0], column);
    const order = cell('OrderLine.OrderNumber') ?? cell('ServiceOrderHead.OrderNumber');
    const usual = text('MessageBox_CancelOrderLine', undefined, order);
    if (record && fate && (await ask(questionOf(fate, usual))))
      await this.#remove(record, this.isTimeLog ? giveUpReport : giveUpReceipt);
  }
  /** Does away with a record or its change, and closes its form if that still shows. */
  async #remove(record: OpenRecord, remove: Removal): Promise<void> {
    if (record.standing.refused.some(({ id }) => !id))
      return tell(
        text('MessageBox_RequestNotRead', 'The refused request could not be read. Try again in a moment.'),
      );
    const isStillHere = askedIn('record');
    const removed = await announce('GenericListModel - remove', async () =>
      resultOf(await remove(record, record.route.primaryKey ?? '')),
    );
    if (!removed.ok)
      return tell(
        text('MessageBox_ChangeNotSaved', 'The change could not be saved. Try again.'),
        removed.error.message,
      );
    if (!isStillHere()) return;
    this.#hasGivenUp = true;
    if (!this.#isSelected(record)) void this.#read('ONLY_FROM_CACHE');
    else if (this.isTimeLog) {
      FilterSelectedItemLocalStorage.clear(this.filterGroupId);
      this.#afterWrite();
    } else {
      void this.#read();
      // The form still holds the goods that were not received.
      DetailActionCreator.onDetailRefresh();
    }
  }
  #isSelected({ route }: OpenRecord): boolean {
    return this.state.selection?.primaryKey === route.primaryKey;
  }

  #afterWrite(): void {
    this.#endEdit();
    if (!ScreenUtils.isWide()) FilterListActionCreator.setSelectedItem(null);
    void this.#read('ONLY_FROM_CACHE');
  }
  #endEdit(): void {
    DetailStore.clearFieldErrors();
    discardEdits();
  }
  #set(changes: Partial<GenericListState>): void {
    this.state = { ...this.state, ...changes };
    this.changed();
  }
}
