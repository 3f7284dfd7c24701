import { keySet } from 'tavrin-common/common/constants/keySet';
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import type { FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import type { ActionHandlers } from 'tavrin-common/stores/handlers';
import { BaseStore } from '../dispatch/BaseStore';
import type { AgendaRow, CalendarFilterListResult, LatestStatusChange, OpenWork } from './AgendaList';
import { daysWithWork } from './agendaColumns';

type LoadedList = Pick<CalendarFilterListResult, 'layout' | 'filter' | 'maxChangeStatusList'>;

declare module 'tavrin-common/common/dispatch/ActionData' {
  interface ActionData {
    FETCH_CALENDAR_FILTER_LIST_DONE: CalendarFilterListResult;
    /** After a change of one job: the list keeps its place. */
    FETCH_CALENDAR_FILTER_LIST_FOR_ITEM_UPDATE_UPDATE: LoadedList;
    FETCH_CALENDAR_FILTER_LIST_FAILED: { error: unknown };
    /** These four: `calendarFilterSetting` has changed. */
    FILTER_CALENDAR_FILTER_LIST: undefined;
    SORT_CALENDAR_FILTER_LIST: undefined;
    GROUP_CALENDAR_FILTER_LIST: undefined;
    RESET_CALENDAR_FILTER_LIST: undefined;
    /** Whether a queue has stopped on an error. */
    QM_SYNC_ERROR: boolean;
  }
}

interface List {
  readonly layout?: FilterLayoutResponse;
  readonly rows?: readonly AgendaRow[];
}
const rowOf = ({ rows }: List, primaryKey: string): AgendaRow | undefined =>
  rows?.find((row) => row.PrimaryKey === primaryKey);

/** The technician's agenda as last loaded, and whether something waits for the technician's help to be sent. */
class CalendarFilter extends BaseStore {
  readonly events = keySet(
    'FETCH_LIST_DONE',
    'UPDATE_LIST_DISPLAY',
    'QM_SYNC_ERROR',
    'FETCH_LIST_FAILED',
    'RESET_LIST_DISPLAY',
  );
  #shown: List = {};
  /** Still known while a record is open and the list itself is put away. */
  #last: List = {};
  #days: readonly Date[] = [];
  #statusChanges: readonly LatestStatusChange[] = [];
  #openWork: readonly OpenWork[] = [];
  #isLoading = true;
  #isItemUpdate = false;
  #isManualRefresh = false;
  #hasFailed = false;
  #hasSyncError = false;

  /** The list was put away and the next load has not ended yet. */
  isFetchingData(): boolean {
    return this.#isLoading;
  }
  isFetchListForUpdate(): boolean {
    return this.#isItemUpdate;
  }
  getIsFromManualRefresh(): boolean {
    return this.#isManualRefresh;
  }
  isEmptyStateErrorDisplayed(): boolean {
    return this.#hasFailed;
  }
  isQMSyncErrorEncounterred(): boolean {
    return this.#hasSyncError;
  }

  getLayout(): FilterLayoutResponse | undefined {
    return this.#shown.layout;
  }
  getFilterList(): readonly AgendaRow[] | undefined {
    return this.#shown.rows;
  }
  getSelectedFilterRow(primaryKey: string): AgendaRow | undefined {
    return rowOf(this.#shown, primaryKey);
  }
  getServiceAssignmentIDList(): string[] {
    return (this.#shown.rows ?? []).map((row) => row.PrimaryKey);
  }
  /** As it stands in the row: a number or its text; null when there is none. */
  getStatusInNumeric(primaryKey: string): unknown {
    const { layout } = this.#shown;
    return getValueFromFilterRow(
      layout,
      this.getSelectedFilterRow(primaryKey),
      'ServiceAssignmentElement.Status',
    );
  }
  /** Midnights of the days on which work is planned to start. */
  getIndicatorDates(): readonly Date[] {
    return this.#days;
  }
  getMaxChangeStatusList(): readonly LatestStatusChange[] {
    return this.#statusChanges;
  }
  getWithIncompleteAndPendingTransactions(): readonly OpenWork[] {
    return this.#openWork;
  }

  getFilterListForReportingSetting(): readonly AgendaRow[] | undefined {
    return this.#last.rows;
  }
  getFilterLayoutForTimeLogSummary(): FilterLayoutResponse | undefined {
    return this.#last.layout;
  }
  getSelectedFilterRowForTimeLogSummary(primaryKey: string): AgendaRow | undefined {
    return rowOf(this.#last, primaryKey);
  }

  /** A new load begins. */
  initializeStore(): void {
    this.clearTemporaryDataInStore();
    this.#last = {};
    this.#openWork = [];
    this.emit(this.events.UPDATE_LIST_DISPLAY);
  }
  /** Another screen opens; it still finds the last list. */
  clearTemporaryDataInStore(clearsSyncError = false): void {
    this.#isLoading = true;
    this.#shown = {};
    this.#days = [];
    if (clearsSyncError) this.#hasSyncError = false;
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_CALENDAR_FILTER_LIST_DONE: (result) => {
      this.#hasFailed = false;
      this.#isManualRefresh = result.isFromManualRefresh;
      this.#openWork = result.withIncompleteAndPendingTransactions;
      this.#show(result, false);
    },
    FETCH_CALENDAR_FILTER_LIST_FOR_ITEM_UPDATE_UPDATE: (list) => this.#show(list, true),
    FETCH_CALENDAR_FILTER_LIST_FAILED: ({ error }) => {
      this.#isLoading = false;
      this.#hasFailed = true;
      this.emit(this.events.FETCH_LIST_FAILED, error);
    },
    FILTER_CALENDAR_FILTER_LIST: () => this.#draw(),
    SORT_CALENDAR_FILTER_LIST: () => this.#draw(),
    GROUP_CALENDAR_FILTER_LIST: () => this.#draw(),
    RESET_CALENDAR_FILTER_LIST: () => {
      this.emit(this.events.RESET_LIST_DISPLAY);
    },
    QM_SYNC_ERROR: (hasSyncError) => {
      this.#hasSyncError = hasSyncError;
      this.emit(this.events.QM_SYNC_ERROR);
    },
  };

  #show({ layout, filter, maxChangeStatusList }: LoadedList, isItemUpdate: boolean): void {
    this.#shown = { layout, rows: filter?.FilterRow };
    this.#last = this.#shown;
    this.#days = daysWithWork(layout, filter?.FilterRow);
    this.#statusChanges = maxChangeStatusList;
    this.#isItemUpdate = isItemUpdate;
    this.#isLoading = false;
    this.emit(this.events.FETCH_LIST_DONE);
  }
  #draw(): void {
    this.#isLoading = false;
    this.emit(this.events.UPDATE_LIST_DISPLAY);
  }
}
export const CalendarFilterStore = new CalendarFilter();
