import { hideSplash } from 'platform/screen';
import { AssignmentSelectionActionCreator } from 'tavrin-common/actions/AssignmentSelectionActionCreator';
import { announce } from 'tavrin-common/actions/announce';
import { BaseDataActionCreator } from 'tavrin-common/actions/BaseDataActionCreator';
import { PENDING_RECORDS_CHANGED } from 'tavrin-common/common/cache/changeRecords';
import { TableIDs } from 'tavrin-common/common/constants';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { isRefused } from 'tavrin-common/common/lists/transactionStatus';
import { FilterSelectedItemLocalStorage } from 'tavrin-common/common/storage/FilterSelectedItemLocalStorage';
import { gathered } from 'tavrin-common/common/utils/gathered';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import type { QmSyncEventPayload } from 'tavrin-common/core/types';
import { zelk } from 'tavrin-common/core/zelk';
import { BaseDataDbService } from 'tavrin-common/services/basedata/BaseDataDbService';
import { AssignmentSelectionStore } from 'tavrin-common/stores/AssignmentSelectionStore';
import { DeviceSettingsStore } from 'tavrin-common/stores/DeviceSettingsStore';
import { listen, ScreenModel } from 'tavrin-common/ui/kit/follow';
import { whenServerIsBack } from 'tavrin-common/ui/kit/whenServerIsBack';
import { CalendarFilterStore } from '../base/state/CalendarFilterStore';
import { calendarFilterSetting } from '../base/state/calendarFilterSetting';
import { MultipleSelectionActionCreator } from '../selection/MultipleSelectionActionCreator';
import { MultipleSelectionStore } from '../selection/MultipleSelectionStore';
import { ServiceAssignmentStatusStore } from '../status/ServiceAssignmentStatusStore';
import { AgendaLoader } from './AgendaLoader';
import { followApprovals } from './approvals';
import type { AgendaCard } from './cards/AgendaCard';
import type { CardFacts } from './cards/CardFactsStore';
import { CardFactsStore } from './cards/CardFactsStore';
import { type Arrangement, CardList } from './cards/CardList';
import { type CardWords, firstText, isAddressCell, isPhoneCell } from './cards/cardLines';
import { textOn } from './cards/cardRecords';
import { KnownFacts } from './cards/KnownFacts';
import { followDay } from './days';
import { cardsInRange, downloadEntry } from './downloadRange';

const SIGNS_PAUSE_MS = 30_000;

export interface AgendaState extends Arrangement {
  readonly words: CardWords;
  /** There are no rows yet, not even earlier ones. */
  readonly isLoading: boolean;
  readonly hasFailed: boolean;
  /** Earlier rows show while new ones are on their way, or because these could not be read. */
  readonly refresh?: 'running' | 'failed';
  readonly isStatusChanging: boolean;
}

/** The agenda's list. It loads when it shows, and again after a status change, a sync and at a new day or time zone. */
export class AgendaModel extends ScreenModel {
  readonly #navigationData: { filterGroupId: string };
  readonly #loader: AgendaLoader;
  readonly #list = new CardList();
  readonly #facts = new KnownFacts();
  readonly #loadAtOutcomes = gathered(() => void this.#loader.load());
  readonly #readFactsAtOutcomes = gathered(() => this.#readDeviceFacts());
  /** Each of them asks the server about all cards in sight, beside the changes that are on their way to it. */
  readonly #askAtOutcomes = gathered(() => this.#askAboutSigns(), SIGNS_PAUSE_MS);
  readonly #approvals = followApprovals(() => this.#lookForApprovals());
  /** The keys of the cards that can be seen, in upper case. */
  #inSight: ReadonlySet<string> = new Set();
  /** The key of the card that the calendar shows, in upper case. */
  #selected = '';

  constructor(navigationData: { filterGroupId: string }) {
    super();
    this.#navigationData = navigationData;
    this.#loader = new AgendaLoader(navigationData.filterGroupId);
  }

  get state(): AgendaState {
    const isRunning = CalendarFilterStore.isFetchingData();
    const hasFailed = CalendarFilterStore.isEmptyStateErrorDisplayed() && !isRunning;
    const hasRows = Boolean(CalendarFilterStore.getFilterList());
    const refresh = isRunning ? 'running' : hasFailed ? 'failed' : undefined;
    return {
      ...this.#list.arrangement,
      words: this.#list.words,
      isLoading: !hasRows && !hasFailed,
      hasFailed: !hasRows && hasFailed,
      refresh: hasRows ? refresh : undefined,
      isStatusChanging: ServiceAssignmentStatusStore.isLoading(),
    };
  }
  factsOf(card: AgendaCard): CardFacts {
    return CardFactsStore.of(card.PrimaryKey);
  }

  override start(): () => void {
    calendarFilterSetting.change({ navigationData: this.#navigationData });
    CalendarFilterStore.initializeStore();
    const onSync = ({ queueId }: QmSyncEventPayload): void => this.#onSync(queueId);
    const ends = [
      CalendarFilterStore.subscribe(() => this.#rearrange()),
      CardFactsStore.subscribe(() => this.changed()),
      listen(CalendarFilterStore, { FETCH_LIST_DONE: () => this.#onRows() }),
      ServiceAssignmentStatusStore.subscribe(() => this.changed()),
      listen(ServiceAssignmentStatusStore, {
        CHANGE_ASSIGNMENT_STATUS_DONE: ({ assignmentID }) => {
          CardFactsStore.doubt(assignmentID); // its safety check may have been reported
          void this.#loader.load();
        },
      }),
      listen(zelk.eventEmitter, {
        // A signature or a print changes no status, and still waits.
        [PENDING_RECORDS_CHANGED]: this.#readFactsAtOutcomes.ask,
        [zelk.events.reads.answeredLate]: () => this.state.hasFailed && void this.#loader.load(),
        QM_SYNC_WITH_SUCCESS: onSync,
        QM_SYNC_STOPPED_SINCE_ERROR: onSync,
        QM_SYNC_STOPPED_SINCE_TIMEOUT: onSync,
      }),
      whenServerIsBack(() => void this.#loader.load()),
      listen(MultipleSelectionStore, { SELECTION_CHANGED: () => this.#onSelection() }),
      listen(AssignmentSelectionStore, {
        DATE_RANGE_CHANGED: () => this.changed(),
        DOWNLOAD_SELECTED_ASSIGNMENTS: (wish) => this.#download(wish.assignmentFilterGroupId),
        DOWNLOAD_SELECTED_ASSIGNMENTS_DONE: () => this.changed(),
      }),
      listen(DeviceSettingsStore, { CHANGE_EVENT: () => this.#onOtherClock() }),
      followDay(() => this.#onOtherClock()),
      this.#loadAtOutcomes.stop,
      this.#readFactsAtOutcomes.stop,
      this.#askAtOutcomes.stop,
      this.#approvals.stop,
      () => this.#loader.stop(),
      () => this.#facts.stop(),
    ];
    this.#rearrange();
    this.#approvals.begin();
    void this.#loader.load();
    return () => {
      for (const end of ends) end();
    };
  }

  reload(): void {
    CalendarFilterStore.startRefresh();
    this.#doubtAll();
    void this.#loader.load();
  }

  /** The list needs the signs of the cards in sight, and the calendar those of its day. */
  setInSight(primaryKeys: ReadonlySet<string>): void {
    // Each new drawing of the list names the same cards once more.
    const hasOthers = [...primaryKeys].some((key) => !this.#inSight.has(key));
    this.#inSight = new Set(primaryKeys);
    if (hasOthers) this.#askAboutSigns();
  }
  select(primaryKey: string): void {
    this.#selected = primaryKey;
    if (primaryKey) dispatch('ASSIGNMENT_CHOSEN', { primaryKey });
    this.#askAboutSigns();
  }

  /** Takes a card into the selection of several, or out of it. */
  toggleSelected(card: AgendaCard): void {
    FilterSelectedItemLocalStorage.primaryKey(card.FilterGroupId).clear();
    const { words } = this.#list;
    const [address, phone] = [isAddressCell, isPhoneCell].map((isOfKind) => firstText(card, isOfKind, words));
    MultipleSelectionActionCreator.selectAssignment(card.PrimaryKey, address, phone);
  }

  get cardsToDownload(): readonly AgendaCard[] {
    return cardsInRange(this.#list.arrangement.found, AssignmentSelectionStore.getDateRange());
  }
  /** Gives what the batch download needs to fetch the cards of the chosen days. */
  downloadRequest(filterGroupID: string) {
    const recordsToDL = this.cardsToDownload.map(downloadEntry);
    return { recordsToDL, filterGroupID, mainTableID: TableIDs.ServiceAssignment, hasLeftPanel: true };
  }

  /** The download announces its own end, unless its code cannot even be loaded. */
  #download(filterGroupId: string): void {
    const request = this.downloadRequest(filterGroupId);
    void announce(
      'AgendaModel - download',
      () => import('tavrin-common/batchdl/BatchDlManager'),
      ({ BatchDlManager }) => void BatchDlManager.startProcess(request),
      () => AssignmentSelectionActionCreator.downloadingAssignmentsDone(false),
    );
  }

  #doubtAll(): void {
    CardFactsStore.doubt(...this.#list.cards.map(({ PrimaryKey }) => PrimaryKey));
  }
  #askAboutSigns(): void {
    const selected = this.#list.cards.find(({ PrimaryKey }) => PrimaryKey.toUpperCase() === this.#selected);
    if (selected) void this.#facts.askAbout(selected);
    // The calendar marks refusals on all its days. The row may not know that one was mended since: the log tells.
    void this.#facts.askServer(
      this.#list.cards.filter(
        (card) =>
          this.#inSight.has(card.PrimaryKey.toUpperCase()) ||
          this.factsOf(card).transactions === 'Failed' ||
          isRefused({ requestStatus: textOn(card, 'requestStatus') }),
      ),
    );
  }
  #rearrange(): void {
    this.#list.rearrange();
    if (CalendarFilterStore.getFilterList()) {
      const shown = this.#list.arrangement.groups.flatMap(({ cards }) => cards);
      MultipleSelectionStore.showCards(shown.map(({ PrimaryKey }) => PrimaryKey));
    }
    if (!this.state.isLoading) hideSplash(); // the header is drawn with the first cards, and all is laid out once
    this.changed();
  }
  #onOtherClock(): void {
    this.#list.reword();
    this.changed();
    void this.#loader.load();
  }

  #onRows(): void {
    if (CalendarFilterStore.getIsFromManualRefresh()) this.#doubtAll();
    if (IsFeatureEnabled('AllowBlankFacilityInCreateWOWR'))
      void BaseDataActionCreator.getServiceFacilityList();
    void this.#readCodes();
    this.#readDeviceFacts();
    this.#askAboutSigns();
  }

  /** A batch ends by clearing the selection, and has left changes and signatures on the device. */
  #onSelection(): void {
    if (MultipleSelectionStore.isEmpty()) this.#readDeviceFacts();
    this.changed();
  }

  /** Approved work leaves the list, and what the office has refused of it is marked. */
  #lookForApprovals(): void {
    const waiting = this.#list.cards.filter((card) => this.factsOf(card).transactions === 'Pending');
    if (!waiting.length || !ZelkUtils.isServerUsable()) return;
    CardFactsStore.doubt(...waiting.map(({ PrimaryKey }) => PrimaryKey));
    void this.#loader.load();
  }

  #onSync(queueId: string): void {
    this.#approvals.begin();
    const isOfQueue = (id?: string): boolean => Boolean(queueId) && StringUtils.equalsIgnoreCase(id, queueId);
    const cards = this.#list.cards.filter(
      (card) => isOfQueue(card.PrimaryKey) || isOfQueue(card.ParentQueueId),
    );
    const { statusOf } = this.#list.arrangement;
    if (cards.length && cards.every((card) => statusOf(card).isHidden)) return;
    if (cards.length) this.#loadAtOutcomes.ask();
    else {
      // Hours or a photo have a queue of their own, which names no card.
      this.#readFactsAtOutcomes.ask();
      this.#askAtOutcomes.ask();
    }
  }

  #readDeviceFacts(): void {
    void this.#facts.readDevice(this.#list.cards);
  }

  /** Reads the codes that the cards show. The cards do not wait for them. */
  async #readCodes(): Promise<void> {
    const columns = CalendarFilterStore.getLayout()?.ColumnList ?? [];
    const ids = columns.flatMap(
      ({ CardViewIndex, CodeGroupID }) => (CardViewIndex > -1 && CodeGroupID) || [],
    );
    if (!ids.length) return;
    const codes = await announce('AgendaModel - codes', () => BaseDataDbService.fetchCodeGroupsFromDb(ids));
    if (!codes.ok || JSON.stringify(codes.result) === JSON.stringify(this.#list.words.codeGroups)) return;
    this.#list.reword(codes.result);
    this.changed();
  }
}
