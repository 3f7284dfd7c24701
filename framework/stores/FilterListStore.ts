/*
 * Passes the outcome of fetching a server-defined list on to listeners and keeps the little that
 * is shared between them: subfilter, selected item, browse text and rows, and the agenda. Layout
 * and metadata are read from local storage at each call, and the cached rows only travel through
 * in the events. Many handlers come from `#say`, which sends an action's data on under an event's
 * name. The others write the state first, so a listener that asks the store back gets the new
 * values.
 */
import type { FlatRow, FlatRows } from '../common/cache/filterRows';
import type { ActionData } from '../common/dispatch/ActionData';
import type { Data } from '../common/dispatch/CommonDispatcher';
import type {
  FilterGroupMetadata,
  FilterLayoutResponse,
  FilterRow,
  ListContent,
} from '../common/records/lists';
import type { EntityRecord } from '../common/records/uploads';
import { FilterLayoutLocalStorage } from '../common/storage/FilterLayoutLocalStorage';
import { FilterSearchLocalStorage } from '../common/storage/FilterSearchLocalStorage';
import { findItems } from '../common/utils/findItems';
import { type ActionHandlers, Store } from './Store';

/** `content` is what the local cache gives back once it has the rows. */
type Content = { filterGroupId: string; content: FlatRows; rawContent: ListContent };
type Failure = { filterGroupId: string; error: unknown };
type Columns = { filterGroupId: string; layout: FilterLayoutResponse; metadata: FilterGroupMetadata };

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_FILTER_LAYOUT_AND_META_DATA_DONE: Columns;
    FETCH_FILTER_LAYOUT_AND_METADATA_FAILED: { error: unknown };
    FETCH_FILTER_CONTENT_DONE: Content;
    FETCH_FILTER_CONTENT_FAILED: Failure;
    /** `content` has the rows of all pages so far, `rawContent` those of this one. */
    FETCH_FILTER_CONTENT_BY_PAGE_DONE: Content & { pageNumber: number; pageSize: number };
    FETCH_FILTER_CONTENT_BY_PAGE_FAILED: Failure;
    /** The codes of a list's parts; null when they could not be read. */
    FETCH_FILTER_CODE_GROUP_DONE: {
      codeGroups: Readonly<Record<string, readonly EntityRecord[]>> | null;
      usePaging: FilterGroupMetadata['UsePaging'];
      subFilterList: FilterGroupMetadata['SubFilterList'];
    };
    FILTER_FILTER_CONTENT: { filterGroupId: string; content: FlatRows; searchString: string };
    /** The search text for `getBrowseFilterData`. */
    FILTER_BROWSE_FILTER_LIST: string;
    SET_FILTERLIST_SELECTED_ITEM: EntityRecord | null;
    EMPTY_MESSAGE_REFRESH_FILTER: undefined;
    EMPTY_MESSAGE_RESET_SEARCH_FILTER: undefined;
  }
}

/**
 * All members are optional: the empty object is the state in which no subfilter has been set.
 */
export interface CurrentSubfilter {
  readonly filterGroupId?: string;
  readonly subFilterId?: string;
  readonly headerValue?: string;
}

interface Events {
  /**
   * Null reports a failed fetch. Success and failure share this event, so a listener has to check
   * before it reads the columns.
   */
  LAYOUT_AND_METADATA_FETCHED: Columns | null;
  CONTENT_FETCHED: Content;
  CONTENT_FETCH_FAILED: Failure;
  CONTENT_PAGE_FETCHED: ActionData['FETCH_FILTER_CONTENT_BY_PAGE_DONE'];
  CONTENT_PAGE_FETCH_FAILED: Failure;
  CONTENT_FILTERED: ActionData['FILTER_FILTER_CONTENT'];
  CODE_GROUPS_FETCHED: ActionData['FETCH_FILTER_CODE_GROUP_DONE'];
  SELECTED_ITEM_CHANGED: EntityRecord | null;
  INITIAL_CONTENT_RETRIEVED: { readonly hasRows: boolean };
  SUBFILTER_CHANGED: undefined;
  REFRESH_FILTER: undefined;
  RESET_SEARCH_BAR: undefined;
}

type Unheard = 'CODE_GROUPS_FETCHED' | 'CONTENT_PAGE_FETCHED' | 'LAYOUT_AND_METADATA_FETCHED';

/** The server-defined list that is shown. Its columns lie in local storage, its rows in the local cache. */
class FilterLists extends Store<Events, Unheard> {
  readonly #state = this.hold(() => ({
    selectedItem: null as EntityRecord | null,
    subfilter: {} as CurrentSubfilter,
    browseText: '',
    browseRows: null as readonly FilterRow[] | null,
    agenda: {
      rows: null,
      layout: null,
    } as { rows: readonly FilterRow[] | null; layout: FilterLayoutResponse | null },
  }));

  /**
   * Keyed by the id in upper case, so "abc" and "ABC" mean the same list. It lies outside
   * `#state`, so `clearAll` does not remove the functions.
   */
  readonly #cardTexts = new Map<string, (row: FlatRow) => readonly string[]>();

  getLayout(filterGroupId: string): FilterLayoutResponse | undefined {
    return FilterLayoutLocalStorage(filterGroupId).get().layout;
  }
  getMetaData(filterGroupId: string): FilterGroupMetadata | undefined {
    return FilterLayoutLocalStorage(filterGroupId).get().metadata;
  }
  getSubFilterList(filterGroupId: string): FilterGroupMetadata['SubFilterList'] | null {
    return this.getMetaData(filterGroupId)?.SubFilterList ?? null;
  }

  /** One for all lists. */
  getSubFilterData(): CurrentSubfilter {
    return this.#state.subfilter;
  }
  setCurrentSubfilter({ filterGroupId, subFilterId, headerValue }: CurrentSubfilter): void {
    // Replaces the whole subfilter: a member that is not passed becomes undefined and does not
    // keep its earlier value.
    this.#state.set({ subfilter: { filterGroupId, subFilterId, headerValue } });
    this.emit('SUBFILTER_CHANGED');
  }
  /** The list says so itself. */
  isInitialContentRetrieved(hasRows: boolean): boolean {
    // The result is true even when there are no rows; whether there are any is told by the event
    // alone.
    this.emit('INITIAL_CONTENT_RETRIEVED', { hasRows });
    return true;
  }

  /** A list that shows says what stands on the card of a row: a search finds that, and nothing that is hidden. */
  setCardTexts(filterGroupId: string, textsOf: (row: FlatRow) => readonly string[]): void {
    // A later call for the same list replaces the earlier function.
    this.#cardTexts.set(filterGroupId.toUpperCase(), textsOf);
  }
  findRows(filterGroupId: string, rows: readonly FlatRow[], wanted: string): FlatRow[] {
    const textsOf = this.#cardTexts.get(filterGroupId.toUpperCase());
    // A list that has registered no card texts is searched in all its values, each turned into a
    // string.
    return findItems(rows, wanted, textsOf ?? ((row) => Object.values(row).map(String)));
  }

  getFilterSearchString(filterGroupId: string): string {
    return FilterSearchLocalStorage.get(filterGroupId).searchString;
  }
  getFilterSearchVisibility(filterGroupId: string): boolean {
    return FilterSearchLocalStorage.get(filterGroupId).searchBarVisible;
  }
  setFilterSearchVisibility(filterGroupId: string, searchBarVisible: boolean): void {
    FilterSearchLocalStorage.update(filterGroupId, { searchBarVisible });
    // The flag lies in local storage and not in `#state`, so the change is announced by hand.
    this.changed();
  }

  /** The agenda's rows, for lists that show something of their assignments. */
  saveCalendarFilter(rows: readonly FilterRow[] | null, layout: FilterLayoutResponse | null): void {
    // Rows and layout are replaced together, so that a reader never pairs new rows with the
    // columns of an earlier call.
    this.#state.set({ agenda: { rows, layout } });
  }
  getCalendarFilterData(): readonly FilterRow[] | null {
    return this.#state.agenda.rows;
  }
  getCalendarFilterLayout(): FilterLayoutResponse | null {
    return this.#state.agenda.layout;
  }

  /** Empties the store when another list is opened. The agenda stays known. */
  clearAll(): void {
    // Only the parts named here go back to their initial values; the selected item survives along
    // with the agenda. A part added to `#state` outlives a change of list unless it is named here
    // too.
    this.#state.reset('subfilter', 'browseText', 'browseRows');
  }

  protected override readonly handlers: ActionHandlers = {
    PREFETCH_STARTED: () => this.clearAll(),
    SCREEN_LEFT: () => this.clearAll(),

    FETCH_FILTER_LAYOUT_AND_META_DATA_DONE: this.#say('LAYOUT_AND_METADATA_FETCHED'),
    // The error is not passed on; listeners learn of the failure from the null.
    FETCH_FILTER_LAYOUT_AND_METADATA_FAILED: () => {
      this.emit('LAYOUT_AND_METADATA_FETCHED', null);
    },
    FETCH_FILTER_CONTENT_DONE: (fetched) => {
      // Keeps the raw rows for `getBrowseFilterData`. The handler for single pages does not touch
      // them, so browsing covers the last fetch that came through here.
      this.#state.set({ browseRows: fetched.rawContent.FilterRow });
      this.emit('CONTENT_FETCHED', fetched);
    },
    FETCH_FILTER_CONTENT_FAILED: this.#say('CONTENT_FETCH_FAILED'),
    FETCH_FILTER_CONTENT_BY_PAGE_DONE: this.#say('CONTENT_PAGE_FETCHED'),
    FETCH_FILTER_CONTENT_BY_PAGE_FAILED: this.#say('CONTENT_PAGE_FETCH_FAILED'),
    FETCH_FILTER_CODE_GROUP_DONE: this.#say('CODE_GROUPS_FETCHED'),
    FILTER_FILTER_CONTENT: this.#say('CONTENT_FILTERED'),
    FILTER_BROWSE_FILTER_LIST: (browseText) => {
      // Nothing is filtered at this point. The text is kept, and `getBrowseFilterData` applies it
      // whenever it is asked.
      this.#state.set({ browseText });
      this.emitChange();
    },
    SET_FILTERLIST_SELECTED_ITEM: (item) => {
      this.#state.set({ selectedItem: item });
      this.emit('SELECTED_ITEM_CHANGED', item);
    },
    EMPTY_MESSAGE_REFRESH_FILTER: this.#say('REFRESH_FILTER'),
    EMPTY_MESSAGE_RESET_SEARCH_FILTER: this.#say('RESET_SEARCH_BAR'),
  };

  /**
   * Makes a handler that emits the event with whatever data it receives; the rest parameter lets
   * one function serve events with and without data. It can be called while `handlers` is being
   * initialised, because private methods exist on an instance before its fields do.
   */
  #say<N extends keyof Events>(event: N) {
    return (...data: Data<Events[N]>): void => this.emit(event, ...data);
  }

  // This app uses nothing of what follows.
  getSelectedItem(): EntityRecord | null {
    return this.#state.selectedItem;
  }
  clearFilterSearchSetting(filterGroupId: string): void {
    // Goes further than `clearAll`, which leaves the search settings in local storage alone.
    FilterSearchLocalStorage.clear(filterGroupId);
    this.#state.reset('browseText');
    this.changed();
  }

  /** The rows of the last fetched content that have the browse text in one of their cells; null before there is one. */
  getBrowseFilterData(): readonly FilterRow[] | null {
    // Both sides are compared in lower case, so "PUMP" finds a cell with "Pump 12". Cells are
    // turned into strings first: "71" finds the number 4711.
    const wanted = this.#state.browseText.toLowerCase();
    const hasText = ({ Row }: FilterRow): boolean =>
      Row.some(({ Value }) =>
        String(Value ?? '')
          .toLowerCase()
          .includes(wanted),
      );
    // An empty array means that no row matched, null that no content has been fetched since the
    // last clearing.
    return this.#state.browseRows?.filter(hasText) ?? null;
  }
}
export const FilterListStore = new FilterLists();
