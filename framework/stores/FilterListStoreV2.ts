/*
 * Keeps one `FilterListState` for each filter group and changes it as metadata, rows, access
 * rights and user choices arrive. Changes go through `#update`, which writes the state and then
 * emits an event with just the list's id; listeners fetch the state with `currentState`. Metadata
 * has to arrive before rows, since it sets the `selectedFilterGroupID` against which rows are
 * checked. Actions that change nothing here are relayed. Ids are put in upper case for each
 * lookup, so their case does not matter.
 */
import type { FilterGroupMetadata, FilterLayoutResponse } from '../common/records/lists';
import type { EntityRecord } from '../common/records/uploads';
import { messageOf } from '../core/messageOf';
import { FilterListState, type ListCard } from './FilterListState';
import { type ActionHandlers, type Relayed, Store } from './Store';

type OfList = { filterGroupId: string };
type Failure = OfList & { err: unknown };
type OfRecord = { primaryKey: string; mainTableId: string };

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    SUBFILTER_METADATA_FETCH_SUCCESSFUL: OfList & {
      layout: FilterLayoutResponse | null;
      subFilter: FilterGroupMetadata | null;
      codeGroup: Readonly<Record<string, readonly EntityRecord[]>>;
    };
    SUBFILTER_METADATA_FETCH_FAILED: Failure;
    FILTER_FETCH_SUCCESSFUL: {
      FilterGroupID: string;
      ParentID: string | null;
      Content: readonly ListCard[] | null;
    };
    FILTER_FETCH_FAILED: Failure;
    FILTER_NEXT_PAGE_FETCH_STARTED: OfList;
    FILTER_NEXT_PAGE_FETCH_FAILED: Failure;
    SET_SELECTED_ITEM: OfList & { selectedItem: ListCard | null };
    UPDATED_SUBFILTER: OfList & { filterId: string };
    SEARCH_STOPPED: OfList;
    START_REFRESH: OfList;
    REFRESH: OfList;
    ENTITY_REFRESH_FILTER: OfList;
    FILTER_ITEM_REMOVED: OfList;
    SELECT_DOWNLOAD: OfList;
    RESET_SEARCH_BAR: OfList;
    SET_SORT_OPTION: OfList;
    DATABASE_ERROR: OfList & { error: unknown };
    GET_FILTER_LIST_ACCESS_RIGHTS_SUCCESS: OfList & { accessRights: Readonly<Record<string, number>> | null };
    GET_FILTER_LIST_ACCESS_RIGHTS_FAILED: { err: unknown };
    GET_FILTER_LIST_NEXT_PAGE_NON_PAGING: OfList;
    REFRESH_APPLICATION_HEADER: undefined;
    OPEN_SUBFILTER_MENU: undefined;
    OPEN_SELECT_MENU: undefined;
    OPEN_SEARCH_BAR: undefined;
    OPEN_DOCUMENT_LIST: OfRecord;
    CLOSE_DOCUMENT_LIST: { documentCount: number };
    OPEN_NOTEBOOK_DIALOG: OfRecord;
    CLOSE_NOTEBOOK_DIALOG: undefined;
    SYNC_EQUIPMENT_NOTES_DONE: { data: unknown };
    SYNC_EQUIPMENT_NOTES_ERROR: { err: unknown };
  }
}

/**
 * Serves both as the number of rows shown at first and as the page size by which `firstPage`
 * recognises a last page that is not full.
 */
export const ROWS_PER_PAGE = 30;

/** Events that say which list has changed. The action creator emits those that follow its own `updateFilterState`. */
export type ListEvent =
  | 'SUBFILTER_METADATA_FETCH_SUCCESSFUL'
  | 'SUBFILTER_METADATA_FETCH_FAILED'
  | 'FILTER_FETCH_SUCCESSFUL'
  | 'FILTER_FETCH_FAILED'
  | 'FILTER_NEXT_PAGE_FETCH_STARTED'
  | 'FILTER_NEXT_PAGE_FETCH_SUCCESSFUL'
  | 'FILTER_NEXT_PAGE_FETCH_FAILED'
  | 'SET_SELECTED_ITEM'
  | 'UPDATED_SUBFILTER'
  | 'SEARCH_FINISHED'
  | 'SEARCH_STOPPED'
  | 'START_REFRESH'
  | 'DATABASE_ERROR'
  | 'GET_FILTER_LIST_ACCESS_RIGHTS_SUCCESS'
  | 'FILTERED_CONTENT_ASC_DESC'
  | 'DISPLAYED_CONTENT_ASC_DESC';
/**
 * The list events carry only the id, not the changes, so a listener reads the state from the
 * store.
 */
interface Events
  extends Record<ListEvent, OfList>,
    Relayed<
      | 'REFRESH'
      | 'ENTITY_REFRESH_FILTER'
      | 'FILTER_ITEM_REMOVED'
      | 'SELECT_DOWNLOAD'
      | 'RESET_SEARCH_BAR'
      | 'SET_SORT_OPTION'
      | 'OPEN_SUBFILTER_MENU'
      | 'OPEN_SELECT_MENU'
      | 'OPEN_SEARCH_BAR'
      | 'GET_FILTER_LIST_ACCESS_RIGHTS_FAILED'
      | 'REFRESH_APPLICATION_HEADER'
      | 'OPEN_DOCUMENT_LIST'
      | 'OPEN_NOTEBOOK_DIALOG'
      | 'CLOSE_NOTEBOOK_DIALOG'
      | 'SYNC_EQUIPMENT_NOTES_DONE'
      | 'SYNC_EQUIPMENT_NOTES_ERROR'
      | 'GET_FILTER_LIST_NEXT_PAGE_NON_PAGING'
    > {
  CLOSE_DOCUMENT_LIST: { count: number };
}

type Unheard =
  | 'FILTER_ITEM_REMOVED'
  | 'GET_FILTER_LIST_NEXT_PAGE_NON_PAGING'
  | 'OPEN_DOCUMENT_LIST'
  | 'OPEN_NOTEBOOK_DIALOG'
  | 'OPEN_SEARCH_BAR'
  | 'OPEN_SELECT_MENU'
  | 'OPEN_SUBFILTER_MENU'
  | 'REFRESH'
  | 'REFRESH_APPLICATION_HEADER'
  | 'SELECT_DOWNLOAD'
  | 'SET_SORT_OPTION';

/** The paged lists, one state for each filter group. */
class FilterListsV2 extends Store<Events, Unheard> {
  /**
   * The map and its states are changed in place, so methods that touch them call `changed`
   * themselves.
   */
  readonly #state = this.hold(() => ({ states: new Map<string, FilterListState>() }));

  /** A new one, which is not kept, for a list that is not known yet. */
  currentState(filterGroupId?: string | null): FilterListState {
    // A known list gives the live object and not a copy. Whoever changes the result has to pass it
    // to `updateFilterState`, or the change is lost for a list that was unknown.
    return this.#state.states.get(filterGroupId?.toUpperCase() ?? '') ?? new FilterListState();
  }
  updateFilterState(filterGroupId: string, state: FilterListState): void {
    this.#state.states.set(filterGroupId.toUpperCase(), state);
    this.changed();
  }
  clearFilterContent(filterGroupId: string): void {
    // Asks the map directly, because `currentState` would give a new state for an unknown list and
    // the change would be announced for nothing.
    const state = this.#state.states.get(filterGroupId.toUpperCase());
    if (!state) return;
    // Layout, metadata and `selectedFilterGroupID` stay, so rows fetched afterwards are still
    // accepted. The paging members are not reset either.
    Object.assign(state, { content: [], displayedContent: [], filteredContent: null, accessRights: {} });
    this.changed();
  }

  protected override readonly handlers: ActionHandlers = {
    SUBFILTER_METADATA_FETCH_SUCCESSFUL: ({ filterGroupId, layout, subFilter, codeGroup }) => {
      // Incomplete metadata is dropped without a change or an event.
      if (!layout || !subFilter) return;
      this.#update('SUBFILTER_METADATA_FETCH_SUCCESSFUL', filterGroupId, {
        layout,
        subFilter,
        codeGroup,
        selectedFilterGroupID: subFilter.FilterGroupID,
        selectedSubFilter: subFilter.SubFilterList[0]?.FilterID ?? null,
        currentPage: 1,
      });
    },
    SUBFILTER_METADATA_FETCH_FAILED: ({ filterGroupId, err }) =>
      this.#update('SUBFILTER_METADATA_FETCH_FAILED', filterGroupId, {
        errorMessage: messageOf(err),
        fetching: false,
      }),

    FILTER_FETCH_SUCCESSFUL: ({ FilterGroupID, ParentID, Content }) => {
      const { selectedFilterGroupID, subFilter } = this.currentState(FilterGroupID);
      // Until metadata has arrived the left side is undefined or null-derived and equals no id, so
      // the rows are not accepted.
      const isAccepted = selectedFilterGroupID?.toUpperCase() === FilterGroupID.toUpperCase();
      const page = { ...firstPage(Content ?? [], subFilter), parentId: ParentID };
      // Rows that are not accepted leave the state alone, but the event goes out all the same, so
      // listeners still learn that the fetch has ended.
      this.#update('FILTER_FETCH_SUCCESSFUL', FilterGroupID, isAccepted ? page : undefined);
    },
    // Old rows go as well, and the two paging flags mark the end of the list.
    // `selectedFilterGroupID` stays, so a later fetch can fill the list again.
    FILTER_FETCH_FAILED: ({ filterGroupId, err }) =>
      this.#update('FILTER_FETCH_FAILED', filterGroupId, {
        content: [],
        displayedContent: [],
        filteredContent: [],
        errorMessage: messageOf(err),
        fetching: false,
        hasNextPage: false,
        isEndOfContent: true,
        currentPage: 1,
      }),
    // `loadMore` goes up here and down again on failure. Success has an event but no handler in
    // this store, so lowering the flag then falls to the code that stores the new page.
    FILTER_NEXT_PAGE_FETCH_STARTED: ({ filterGroupId }) =>
      this.#update('FILTER_NEXT_PAGE_FETCH_STARTED', filterGroupId, { loadMore: true }),
    FILTER_NEXT_PAGE_FETCH_FAILED: ({ filterGroupId }) =>
      this.#update('FILTER_NEXT_PAGE_FETCH_FAILED', filterGroupId, { loadMore: false }),

    SET_SELECTED_ITEM: ({ filterGroupId, selectedItem }) =>
      this.#update('SET_SELECTED_ITEM', filterGroupId, { selectedItem }),
    // Paging starts over with the new subfilter, while the rows at hand stay until others replace
    // them.
    UPDATED_SUBFILTER: ({ filterGroupId, filterId }) =>
      this.#update('UPDATED_SUBFILTER', filterGroupId, { selectedSubFilter: filterId, currentPage: 1 }),
    // Null and not an empty array, which would mean a search without matches.
    SEARCH_STOPPED: ({ filterGroupId }) =>
      this.#update('SEARCH_STOPPED', filterGroupId, { filteredContent: null }),
    START_REFRESH: ({ filterGroupId }) => this.#update('START_REFRESH', filterGroupId, { hasNextPage: true }),
    DATABASE_ERROR: ({ filterGroupId, error }) =>
      this.#update('DATABASE_ERROR', filterGroupId, { errorMessage: messageOf(error) }),
    GET_FILTER_LIST_ACCESS_RIGHTS_SUCCESS: ({ filterGroupId, accessRights }) => {
      if (!accessRights) return;
      const known = this.currentState(filterGroupId).accessRights;
      // Rights are merged, so those of rows received earlier survive, and a new value wins for the
      // same key: A=1 with A=3 and B=2 gives A=3 and B=2.
      this.#update('GET_FILTER_LIST_ACCESS_RIGHTS_SUCCESS', filterGroupId, {
        accessRights: { ...known, ...accessRights },
        fetching: false,
      });
    },

    ...this.relay('REFRESH', 'SELECT_DOWNLOAD', 'RESET_SEARCH_BAR', 'SET_SORT_OPTION'),
    ...this.relay('ENTITY_REFRESH_FILTER', 'FILTER_ITEM_REMOVED'),
    ...this.relay('OPEN_SUBFILTER_MENU', 'OPEN_SELECT_MENU', 'OPEN_SEARCH_BAR'),
    ...this.relay('GET_FILTER_LIST_ACCESS_RIGHTS_FAILED', 'REFRESH_APPLICATION_HEADER'),
    ...this.relay('OPEN_DOCUMENT_LIST', 'OPEN_NOTEBOOK_DIALOG', 'CLOSE_NOTEBOOK_DIALOG'),
    ...this.relay(
      'SYNC_EQUIPMENT_NOTES_DONE',
      'SYNC_EQUIPMENT_NOTES_ERROR',
      'GET_FILTER_LIST_NEXT_PAGE_NON_PAGING',
    ),
    // Not relayed like its neighbours, because the event calls the number `count`.
    CLOSE_DOCUMENT_LIST: ({ documentCount }) => this.emit('CLOSE_DOCUMENT_LIST', { count: documentCount }),
  };

  #update(event: ListEvent, filterGroupId: string, changes?: Partial<FilterListState>): void {
    // `Object.assign` changes the existing state object, so anyone who holds it sees the new
    // values; for an unknown list the new state is kept from here on. Without `changes` only the
    // event goes out. The state is written first because listeners read it during the event.
    if (changes)
      this.updateFilterState(filterGroupId, Object.assign(this.currentState(filterGroupId), changes));
    this.emit(event, { filterGroupId });
  }

  // This app uses nothing of what follows.
  filterStates(): ReadonlyMap<string, FilterListState> {
    return this.#state.states;
  }
}

/** The state of a list whose rows came in one piece: 30 of them are shown at first. */
function firstPage(
  rows: readonly ListCard[],
  subFilter: FilterGroupMetadata | null,
): Partial<FilterListState> {
  // A last page that is not full: the server has no more, the rest is here already.
  const isPartial = subFilter?.UsePaging === 1 && rows.length % ROWS_PER_PAGE !== 0;
  // With paging on, 70 rows leave a remainder of 10: 30 are displayed and `isEndOfContent` is
  // true. With 60 rows the remainder is 0, so the server may have more and it is false. With 20
  // rows it is false too, since all of them are already displayed. `currentPage` comes from the
  // last row, or is 1 when there are no rows or no page is given.
  return {
    content: rows,
    displayedContent: rows.slice(0, ROWS_PER_PAGE),
    fetching: false,
    hasNextPage: true,
    isEndOfContent: rows.length > ROWS_PER_PAGE && isPartial,
    currentPage: rows.at(-1)?.Page ?? 1,
  };
}
export const FilterListStoreV2 = new FilterListsV2();
