import { announce } from '../../../actions/announce';
import { CancelEntityActionCreator } from '../../../actions/CancelEntityActionCreator';
import { FilterListActionCreator } from '../../../actions/FilterListActionCreator';
import { withPendingChanges } from '../../../actions/lists/childList';
import { isNoticeAnswered } from '../../../api/cancel/newVersions';
import { PENDING_RECORDS_CHANGED } from '../../../common/cache/changeRecords';
import { LoggerUtils } from '../../../common/device/LoggerUtils';
import { ZelkUtils } from '../../../common/device/ZelkUtils';
import type { FilterLayoutResponse } from '../../../common/records/lists';
import { CRMUserLocalStorage } from '../../../common/storage/CRMUserLocalStorage';
import { LeftPanelLocalStorage } from '../../../common/storage/LeftPanelLocalStorage';
import { gathered } from '../../../common/utils/gathered';
import { StringUtils } from '../../../common/utils/StringUtils';
import { unchanged, unchangedRows } from '../../../common/utils/unchanged';
import { eventEmitter } from '../../../core/eventEmitter';
import { askedAtOf, noteAskedAt } from '../../../core/read/answerOrigin';
import { confirmedNotices } from '../../../services/assignments/confirmedNotices';
import { DetailStore } from '../../../stores/DetailStore';
import type { ChildList as ReadList } from '../../../stores/detail/ChildLists';
import { EditableFilterStore } from '../../../stores/EditableFilterStore';
import { EntityStore } from '../../../stores/EntityStore';
import { InspectionTaskStore } from '../../../stores/InspectionTaskStore';
import { SettingsStore } from '../../../stores/SettingsStore';
import { listen, ScreenModel } from '../../kit/follow';
import { LateAnswers } from '../../kit/LateAnswers';
import type { EditableColumn } from '../rowTypes';
import { childListParams } from './childListParams';
import { type GroupsByRow, inlineEditGroups } from './inlineEditGroups';
import { type InspectionNotice, inspectionNotices } from './inspection/inspectionNotices';
import { fetchMissingFlags, type WarrantyFlags, withFlags } from './itemWarranty';
import { type EditableField, ListEditing } from './ListEditing';
import {
  announceList,
  announceListRemoved,
  type LoadedList,
  loadBaseDataOf,
  loadDecimals,
  openAssignmentId,
} from './listCompanions';
import { hasCostRows, isEditableType, isInspectionList, isMaterialList } from './listKind';
import { listenToSync, uploadsOnRefresh, uploadWithRefresh } from './listSync';
import { type ZeroRunTime, zeroRunTimeOf } from './zeroRunTime';

export interface ChildListField extends EditableField {
  /** The type of the form's field; "EditableFilterControl" makes the list editable. */
  readonly listType: string;
  /** The assignment that the rows belong to; by default the open one. */
  readonly serviceAssignmentID?: string | null;
  readonly isEditMode?: boolean;
  readonly onAddItemClick?: (layout: FilterLayoutResponse) => void;
}

const NO_COLUMNS: readonly EditableColumn[] = [];

/**
 * A list within the open record. Rows that are shown stay until the next ones are ready, and while they are typed into
 * nothing reads them again:
 *
 *   start, refresh, a save, a sync result ─► read ─► codes, units, the forms of costs ─► shown
 *                                             ▲
 *                  during an edit: noted ─────┘ when the edit ends
 */
export class ChildList extends ScreenModel {
  /** The layout and rows; undefined until the first rows are ready. Rows that cannot be read again stay. */
  list: LoadedList | undefined;
  /** Known also when only the rows could not be read. */
  layout: FilterLayoutResponse | undefined;
  isLoading = true;
  hasError = false;
  /** The server is out of reach, and the device has no rows of this list: it may well have some. */
  isNotDownloaded = false;
  dialogGroups: GroupsByRow | undefined;
  warranty: WarrantyFlags | undefined;
  notices: readonly InspectionNotice[] = [];
  zeroRunTime: ZeroRunTime | undefined;

  #field: ChildListField;
  readonly #editing: ListEditing | undefined;
  readonly #lateAnswers = new LateAnswers(
    () => this.#showLateAnswers(),
    () => void this.#reread(),
  );
  /** A notice is confirmed once, though the server may tell of it until the confirmation has arrived. */
  readonly #confirmed = new Set<string>();
  /** The parameters of the last read, as JSON; empty once the store has forgotten the rows. */
  #readWith = '';
  /** The parameters with which the shown rows were read, and when the server was asked for them, in epoch ms. */
  #shownWith = '';
  #askedAt = 0;
  #answers = 0;
  #isStale = false;
  #isShown = false;
  /** The read under way only looks for news of the office. Without any, nothing else is asked for. */
  #isLooking = false;
  /** The rows are the device's own, and stand in until the server has answered. A save would send them whole. */
  #isPreliminary = false;

  constructor(field: ChildListField) {
    super();
    this.#field = field;
    this.#editing = isEditableType(field.listType) ? new ListEditing(field) : undefined;
  }

  get editableColumns(): readonly EditableColumn[] {
    return this.#editing?.columns ?? NO_COLUMNS;
  }
  /** True while the rows are typed into. */
  get isEdited(): boolean {
    return Boolean(this.#editing && this.#field.isEditMode && !this.#isPreliminary);
  }
  /** True while an edit has to wait for the server's answer. */
  get isAwaited(): boolean {
    return Boolean(this.#editing && this.#isPreliminary && this.list);
  }

  start(): () => void {
    this.#isShown = true;
    this.#editing?.register();
    const refresh = (): void => void this.refresh();
    // A change that was handed to its queue says so at once, whatever becomes of it there.
    const ownChanges = gathered(() => this.list && !this.isEdited && void this.#showOwnChanges(this.list));
    const stops = [
      listen(DetailStore, {
        CHILD_FILTER_LAYOUT_AND_CONTENT_LOADED: (read) => this.#isOwn(read) && void this.#take(read),
        CHILD_FILTER_LAYOUT_AND_CONTENT_ERROR: (read) => this.#isOwn(read) && this.#fail(read),
        CHILD_FILTER_DATA_CLEARED: () => this.#forget(),
        ALL_ENTITIES_FETCHED: () => this.#readWith !== JSON.stringify(childListParams()) && void this.#read(),
      }),
      listen(
        EditableFilterStore,
        this.#editing ? { UPDATING_ITEMS_DONE: refresh, REFRESH_LIST: refresh } : {},
      ),
      listen(InspectionTaskStore, { UPDATING_INSPECTION_ITEMS_DONE: refresh }),
      listen(EntityStore, {
        TRIGGER_FETCH_ITEM_WARRANTY: () => this.#fetchWarranty(),
        FETCH_ITEM_WARRANTY_DONE: (flags) => this.#set({ warranty: withFlags(this.warranty, flags) }),
      }),
      listenToSync(
        () => this.list?.rows ?? [],
        () => void this.#reread(),
      ),
      this.#lateAnswers.follow(this.#field.filterGroupId),
      listen(eventEmitter, { [PENDING_RECORDS_CHANGED]: ownChanges.ask }),
      ownChanges.stop,
    ];
    void this.#read();
    return () => {
      this.#isShown = false;
      this.#answers++;
      for (const stop of stops) stop();
      announceListRemoved();
      this.#editing?.remove();
    };
  }

  /** Takes what the form says now. */
  update(field: ChildListField): void {
    const wasEdited = this.isEdited;
    this.#field = field;
    if (this.isEdited !== wasEdited) this.changed();
    if (wasEdited && !this.isEdited && this.#isStale) void this.refresh();
  }

  /** Reads the rows again. */
  refresh(): Promise<void> {
    return this.#reread(true);
  }
  /** Reads the rows again, without a sign of it, to see whether the office is done with one of them. */
  async lookAgain(): Promise<void> {
    this.#isLooking = true;
    await this.#reread();
    this.#isLooking = false;
  }
  /** The refresh that the technician asks for. It may upload first what waits for the open assignment. */
  async refreshWithUpload(): Promise<void> {
    if (!uploadsOnRefresh()) return this.refresh();
    this.#set({ isLoading: true });
    await uploadWithRefresh(openAssignmentId());
    await this.#reread(true);
  }

  add(): void {
    const { layout } = this;
    if (!layout) return;
    const zeroRunTime = zeroRunTimeOf(layout, DetailStore.getCurrentEntities(true), {
      reportsZeroTime: SettingsStore.getReportWhenRuntimeIsZero(),
      isWarningHidden: CRMUserLocalStorage.isZeroWarningHidden(),
    });
    if (zeroRunTime) this.#set({ zeroRunTime });
    else this.#field.onAddItemClick?.(layout);
  }
  answerZeroRunTime(reportsTime: boolean, hidesNextTime: boolean): void {
    this.#set({ zeroRunTime: undefined });
    if (hidesNextTime) CRMUserLocalStorage.hideZeroWarning(true);
    if (reportsTime && this.layout) this.#field.onAddItemClick?.(this.layout);
  }

  /** Gives up what was reported for inspections that were cancelled or replaced. */
  async confirm(notices: readonly InspectionNotice[]): Promise<void> {
    for (const { kind, elementId } of notices) this.#confirmed.add(kind + elementId);
    this.#set({ notices: this.notices.filter((notice) => !notices.includes(notice)) });
    const { cancelServiceAssignmentElement, revertNewVersionServiceAssignmentElement } =
      CancelEntityActionCreator;
    const assignmentId = this.#assignmentId() || String(childListParams().P0 ?? '');
    InspectionTaskStore.forgetTasks(notices.flatMap(({ valueIds }) => valueIds));
    for (const { kind, elementId, valueIds } of notices) {
      const giveUp =
        kind === 'CANCELLED' ? cancelServiceAssignmentElement : revertNewVersionServiceAssignmentElement;
      await giveUp(elementId, valueIds, assignmentId);
    }
    await this.refresh();
  }

  #set(state: Partial<ChildList>): void {
    Object.assign(this, state);
    this.changed();
  }
  #assignmentId(): string {
    return this.#field.serviceAssignmentID || openAssignmentId();
  }
  #isOwn({ filterGroupId }: { readonly filterGroupId: string }): boolean {
    return StringUtils.equalsIgnoreCase(filterGroupId, this.#field.filterGroupId);
  }

  /** The answer comes as an event of `DetailStore`, as does that of anybody else who reads this list. */
  async #read(): Promise<void> {
    if (!this.#isShown) return;
    const params = childListParams();
    this.#readWith = JSON.stringify(params);
    this.#isStale = false;
    await this.#lateAnswers.during(() =>
      FilterListActionCreator.fetchChildFilterLayoutAndContent(this.#field.filterGroupId, params, {
        isBrowsed: this.#isBrowsed,
        showsKept: !this.list,
      }),
    );
  }
  #showLateAnswers(): void {
    if (!this.#isShown || !this.#readWith || this.#waitsForEdit()) return;
    const { filterGroupId } = this.#field;
    const params = JSON.parse(this.#readWith);
    void FilterListActionCreator.showKeptChildList(filterGroupId, params, { isBrowsed: this.#isBrowsed });
  }
  get #isBrowsed(): boolean {
    return this.#field.listType === 'FilterBrowseControl';
  }
  async #reread(showsLoading = false): Promise<void> {
    if (this.#waitsForEdit()) return;
    if (showsLoading) this.#set({ isLoading: true });
    await this.#read();
  }

  /** During an edit the rows stay as they are. The save takes what it carries along from the newer answer. */
  #waitsForEdit(): boolean {
    const waits = this.isEdited && this.list !== undefined;
    if (waits) {
      this.#isStale = true;
      this.#set({ isLoading: false });
    }
    return waits;
  }
  async #take({ layout, content, isPreliminary = false }: ReadList, hasError = false): Promise<void> {
    if (this.#waitsForEdit()) return;
    if (!layout) return this.#fail({});
    const answer = ++this.#answers;
    const readWith = this.#readWith;
    const list = {
      layout: unchanged(this.list?.layout, layout),
      rows: unchangedRows(this.list?.rows ?? [], content?.FilterRow ?? []),
    };
    const hasRows = list.rows.length > 0;
    this.#editing?.takeLayout(layout);
    if (hasRows) announceList(list, this.#field.filterGroupId, Boolean(this.#editing));
    const isNews =
      !this.#isLooking ||
      this.#isPreliminary ||
      list.rows.some((row, index) => row !== this.list?.rows[index]);
    // The server is asked what entries are checked by. None is made before its rows are there.
    const canBeEdited = hasRows && !isPreliminary;
    const hasForms = canBeEdited && hasCostRows(layout) && this.editableColumns.length > 0;
    const [dialogGroups, notices] = await Promise.all([
      isNews ? hasForms && inlineEditGroups(layout, list.rows) : this.dialogGroups,
      isPreliminary ? [] : this.#noticesOf(list),
      hasRows && loadBaseDataOf(list),
      canBeEdited && isNews && loadDecimals(list),
    ]);
    if (answer !== this.#answers || this.#waitsForEdit()) return;
    this.#shownWith = readWith;
    this.#askedAt = askedAtOf(content);
    this.#isPreliminary = isPreliminary;
    this.#set({
      list,
      layout: list.layout,
      dialogGroups: dialogGroups || undefined,
      notices: notices.filter(({ kind, elementId }) => !this.#confirmed.has(kind + elementId)),
      isLoading: false,
      hasError,
      isNotDownloaded: !content && !ZelkUtils.isServerUsable(),
    });
  }
  #fail({ layout = this.layout }: ReadList): void {
    const list = this.#shownWith === this.#readWith ? this.list : undefined;
    if (list?.rows.length && this.#isPreliminary) {
      // A refusal is an answer: the device's rows take entries now, as without a network.
      const ofDevice = DetailStore.getChildFilterLayoutAndContent(this.#field.filterGroupId);
      return void this.#take({ ...ofDevice, layout: list.layout }, true);
    }
    this.#answers++;
    this.#isPreliminary = false;
    this.#set({
      list,
      layout,
      isLoading: false,
      hasError: true,
      isNotDownloaded: !ZelkUtils.isServerUsable(),
    });
    if (list) void this.#showOwnChanges(list);
  }
  /** Rows that stay because the next ones were refused show at least what was saved since. */
  async #showOwnChanges({ layout, rows }: LoadedList): Promise<void> {
    const answer = this.#answers;
    // What the server had taken by then, it has told of itself.
    const content = noteAskedAt({ MainTableID: layout.MainTableID, FilterRow: rows }, this.#askedAt);
    const merged = await announce('ChildList - own changes', () =>
      withPendingChanges(
        { Layout: layout, Content: content },
        this.#field.filterGroupId,
        JSON.parse(this.#readWith),
        LeftPanelLocalStorage.serviceAssignmentData.get(),
        false,
      ),
    );
    if (merged.ok && answer === this.#answers && !this.#waitsForEdit())
      this.#set({ list: { layout, rows: merged.result.Content?.FilterRow ?? rows } });
  }
  /** The form reads another record, or the same one anew: the rows follow when it has come. */
  #forget(): void {
    this.#answers++;
    this.#readWith = '';
    this.#set({ list: undefined, notices: [], isLoading: true });
  }

  async #noticesOf({ layout, rows }: LoadedList): Promise<readonly InspectionNotice[]> {
    if (!this.#editing || !isInspectionList(layout)) return [];
    const notices = inspectionNotices(layout, rows);
    LoggerUtils.debug(`[ChildFilterList] Cancelled and new inspections: ${JSON.stringify(notices)}`);
    for (const { kind, elementId } of notices)
      if (kind === 'NEW_VERSION') confirmedNotices.hear(elementId, askedAtOf(rows[0]));
    const areAnswered = await Promise.all(
      notices.map(
        ({ kind, elementId }) =>
          kind === 'NEW_VERSION' && isNoticeAnswered('ServiceAssignmentElement', elementId),
      ),
    );
    return notices.filter((_, index) => !areAnswered[index]);
  }
  #fetchWarranty(): void {
    if (this.list && isMaterialList(this.list.layout))
      void fetchMissingFlags(openAssignmentId(), this.list, this.warranty);
  }
}
