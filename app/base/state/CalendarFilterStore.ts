import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import type { FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { type AppActionHandlers, BaseStore } from '../dispatch/BaseStore';
import type {
  AgendaRow,
  CachedCount,
  CalendarFilterListResult,
  LatestStatusChange,
  OpenWork,
} from './AgendaList';
import { daysWithWork } from './agendaColumns';
import { calendarFilterSetting } from './calendarFilterSetting';

type LoadedList = Pick<CalendarFilterListResult, 'layout' | 'filter' | 'maxChangeStatusList'>;

declare module '../dispatch/AppActionData' {
  interface AppActionData {
    FETCH_CALENDAR_FILTER_LIST_DONE: CalendarFilterListResult;
    /** The list as loaded after a change of one job; it keeps its place. */
    FETCH_CALENDAR_FILTER_LIST_FOR_ITEM_UPDATE_UPDATE: LoadedList;
    FETCH_CALENDAR_FILTER_LIST_FAILED: { error: unknown };
    /** This action and the next three say that `calendarFilterSetting` has changed. */
    FILTER_CALENDAR_FILTER_LIST: undefined;
    SORT_CALENDAR_FILTER_LIST: undefined;
    GROUP_CALENDAR_FILTER_LIST: undefined;
    RESET_CALENDAR_FILTER_LIST: undefined;
    /** A status was changed on this device. While a record is open, no load of the list would tell. */
    STATUS_CHANGE_KEPT: LatestStatusChange;
    /** Whether a queue has stopped on an error. */
    QM_SYNC_ERROR: boolean;
  }
}

interface List {
  readonly layout?: FilterLayoutResponse;
  readonly rows?: readonly AgendaRow[];
}
const rowOf = ({ rows }: List, primaryKey: string): AgendaRow | undefined =>
  rows?.find((row) => StringUtils.equalsIgnoreCase(row.PrimaryKey, primaryKey));

interface Events {
  FETCH_LIST_FAILED: unknown;
  FETCH_LIST_DONE: undefined;
  UPDATE_LIST_DISPLAY: undefined;
  QM_SYNC_ERROR: undefined;
  RESET_LIST_DISPLAY: undefined;
}

type Unheard = 'FETCH_LIST_FAILED' | 'QM_SYNC_ERROR' | 'UPDATE_LIST_DISPLAY';

/** The technician's agenda as last loaded, and whether something waits for the technician's help to be sent. */
class CalendarFilter extends BaseStore<Events, Unheard> {
  readonly #state = this.hold(() => ({
    shown: {} as List,
    /** The last list, which is still known while a record is open and the list itself is put away. */
    last: {} as List,
    reportingRows: undefined as List['rows'],
    cachedCounts: [] as readonly CachedCount[],
    days: [] as readonly Date[],
    statusChanges: [] as readonly LatestStatusChange[],
    openWork: [] as readonly OpenWork[],
    isLoading: true,
    isItemUpdate: false,
    isManualRefresh: false,
    hasFailed: false,
    hasSyncError: false,
  }));

  /** The list was put away or is refreshed, and the next load has not ended yet. */
  isFetchingData(): boolean {
    return this.#state.isLoading;
  }
  getIsFromManualRefresh(): boolean {
    return this.#state.isManualRefresh;
  }
  isEmptyStateErrorDisplayed(): boolean {
    return this.#state.hasFailed;
  }
  isQMSyncErrorEncounterred(): boolean {
    return this.#state.hasSyncError;
  }

  getLayout(): FilterLayoutResponse | undefined {
    return this.#state.shown.layout;
  }
  getFilterList(): readonly AgendaRow[] | undefined {
    return this.#state.shown.rows;
  }
  getSelectedFilterRow(primaryKey: string): AgendaRow | undefined {
    return rowOf(this.#state.shown, primaryKey);
  }
  getServiceAssignmentIDList(): string[] {
    return (this.#state.shown.rows ?? []).map((row) => row.PrimaryKey);
  }
  /** Midnights of the days on which work is planned to start. */
  getIndicatorDates(): readonly Date[] {
    return this.#state.days;
  }
  getMaxChangeStatusList(): readonly LatestStatusChange[] {
    return this.#state.statusChanges;
  }
  getWithIncompleteAndPendingTransactions(): readonly OpenWork[] {
    return this.#state.openWork;
  }

  setCachedTransactionsCount(cachedCounts: readonly CachedCount[]): void {
    this.#state.set({ cachedCounts });
  }

  getFilterListForReportingSetting(): readonly AgendaRow[] | undefined {
    return this.#state.reportingRows;
  }
  getFilterLayoutForTimeLogSummary(): FilterLayoutResponse | undefined {
    return this.#state.last.layout;
  }
  getSelectedFilterRowForTimeLogSummary(primaryKey: string): AgendaRow | undefined {
    return rowOf(this.#state.last, primaryKey);
  }

  /** A new load begins. */
  initializeStore(): void {
    this.clearTemporaryDataInStore();
    this.#state.reset('last', 'reportingRows', 'openWork');
    this.emit('UPDATE_LIST_DISPLAY');
  }
  /** The rows are read anew, and stay until the new ones are there. */
  startRefresh(): void {
    this.#state.set({ isLoading: true, hasFailed: false });
    this.emit('UPDATE_LIST_DISPLAY');
  }
  /** Empties the shown list before another screen opens, which still finds the last list. */
  clearTemporaryDataInStore(clearsSyncError = false): void {
    this.#state.reset('isLoading', 'shown', 'days');
    if (clearsSyncError) this.#state.set({ hasSyncError: false });
  }

  protected override readonly handlers: AppActionHandlers = {
    PREFETCH_STARTED: () => this.clearTemporaryDataInStore(true),
    SCREEN_LEFT: () => this.clearTemporaryDataInStore(),
    GO_TO_DETAIL: ({ from }) => {
      if (from === 'list') this.clearTemporaryDataInStore();
    },

    FETCH_CALENDAR_FILTER_LIST_DONE: (result) => {
      this.#state.set({
        hasFailed: false,
        isManualRefresh: result.isFromManualRefresh,
        openWork: result.withIncompleteAndPendingTransactions,
      });
      this.#show(result, false);
    },
    FETCH_CALENDAR_FILTER_LIST_FOR_ITEM_UPDATE_UPDATE: (list) => this.#show(list, true),
    FETCH_CALENDAR_FILTER_LIST_FAILED: ({ error }) => {
      this.#state.set({ isLoading: false, hasFailed: true });
      this.emit('FETCH_LIST_FAILED', error);
    },
    STATUS_CHANGE_KEPT: (change) => {
      const others = this.#state.statusChanges.filter(
        (each) =>
          !StringUtils.equalsIgnoreCase(each.ServiceAssignmentElementId, change.ServiceAssignmentElementId),
      );
      this.#state.set({ statusChanges: [...others, change] });
    },
    FILTER_CALENDAR_FILTER_LIST: () => this.#draw(),
    SORT_CALENDAR_FILTER_LIST: () => this.#draw(),
    GROUP_CALENDAR_FILTER_LIST: () => this.#draw(),
    RESET_CALENDAR_FILTER_LIST: () => {
      this.emit('RESET_LIST_DISPLAY');
    },
    QM_SYNC_ERROR: (hasSyncError) => {
      this.#state.set({ hasSyncError });
      this.emit('QM_SYNC_ERROR');
    },
  };

  #show({ layout, filter, maxChangeStatusList }: LoadedList, isItemUpdate: boolean): void {
    const shown = { layout, rows: filter?.FilterRow };
    const days = daysWithWork(layout, shown.rows);
    this.#state.set({
      shown,
      last: shown,
      reportingRows: shown.rows,
      days,
      statusChanges: maxChangeStatusList,
      isItemUpdate,
      isLoading: false,
    });
    this.emit('FETCH_LIST_DONE');
  }
  #draw(): void {
    this.#state.set({ isLoading: false });
    this.emit('UPDATE_LIST_DISPLAY');
  }

  // This app uses nothing of what follows.
  isFetchListForUpdate(): boolean {
    return this.#state.isItemUpdate;
  }
  /** A job's status as it stands in its row: a number or its text; null when there is none. */
  getStatusInNumeric(primaryKey: string): unknown {
    const { layout } = this.#state.shown;
    return getValueFromFilterRow(
      layout,
      this.getSelectedFilterRow(primaryKey),
      'ServiceAssignmentElement.Status',
    );
  }

  getCachedTransactionsCount(): readonly CachedCount[] {
    return this.#state.cachedCounts;
  }
  getFilterListForTimeLogSummary(): readonly AgendaRow[] | undefined {
    return this.#state.last.rows;
  }
  /** Forgets the list, and how the technician searched, sorted and grouped it. */
  clearStore(): void {
    calendarFilterSetting.clear();
    this.clearTemporaryDataInStore(true);
    this.#state.reset('reportingRows');
  }
}
export const CalendarFilterStore = new CalendarFilter();
