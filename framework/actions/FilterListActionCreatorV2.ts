/*
 * Drives lists of cards from reading columns and rows through paging, searching and sorting to
 * access rights. The columns must be in the list's state before rows are read, since the request
 * is built from them. Some results go out as dispatched actions, while appended pages, hits and
 * sorted rows are written straight into the state held by FilterListStoreV2, which then emits an
 * event. First and next pages share one LatestReads, keyed by list, so an answer that a newer read
 * has replaced is not announced.
 */
import { FilterAPI } from '../api/FilterAPI';
import type { SortOrder } from '../common/constants';
import { YorpUtils } from '../common/device/YorpUtils';
import { ZelkUtils } from '../common/device/ZelkUtils';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { IsFeatureEnabled } from '../common/facts/features';
import type { FilterRequest } from '../common/records/lists';
import type { ParamMap } from '../common/records/uploads';
import { ParamLocalStorage } from '../common/storage/ParamLocalStorage';
import { RequestError } from '../core/errors';
import { DetailStore } from '../stores/DetailStore';
import type { FilterListState, ListCard } from '../stores/FilterListState';
import { FilterListStoreV2, type ListEvent, ROWS_PER_PAGE } from '../stores/FilterListStoreV2';
import { announce } from './announce';
import { LatestReads } from './LatestReads';
import { forEachChildList } from './lists/childLayouts';
import { sortCards } from './lists/sortCards';

const NAME = 'FilterListActionCreatorV2';
/**
 * The cut is made before sorting, so a sorted search shows the first 90 hits found, put in order,
 * and not the top 90 of all hits.
 */
const MOST_HITS = 90;

const lists = new LatestReads();

/** Changes a list's state and keeps it; then the store says so, if there is an event. */
function change(filterGroupId: string, changes: Partial<FilterListState>, event?: ListEvent): void {
  // The changes are written into the object that currentState returns, and that object goes back
  // to the store. The event comes last, so that listeners already read the new values.
  const state = FilterListStoreV2.currentState(filterGroupId);
  FilterListStoreV2.updateFilterState(filterGroupId, Object.assign(state, changes));
  if (event) FilterListStoreV2.emit(event, { filterGroupId });
}

/**
 * Rejects before any request when the columns have not arrived. As both callers run it as the work
 * of a read, that error takes the same path as a failed request.
 */
async function readCards(request: FilterRequest, params: ParamMap, isOnline: boolean) {
  const { layout, codeGroup: codeGroups } = FilterListStoreV2.currentState(request.filterGroupId);
  if (!layout) throw new RequestError(`The list ${request.filterGroupId} has no layout yet`);
  return FilterAPI.getFilterListContents({ request, params, layout, codeGroups, isOnline });
}

function appendPage(
  { filterGroupId, pageNumber }: FilterRequest,
  cards: readonly ListCard[],
  isOnline: boolean,
) {
  // Rows go into content, which searches and sorts draw on, and into displayedContent, which is
  // what is shown.
  const state = FilterListStoreV2.currentState(filterGroupId);
  // Cards from the device come with those of the pages before.
  const known = new Set(state.content.map(({ PrimaryKey }) => PrimaryKey));
  // With 30 cards here, a device answer for page 2 may hold 60; the 30 known ones drop out and 30
  // are added.
  const added = cards.filter(({ PrimaryKey }) => !known.has(PrimaryKey));
  state.appendContent(added);
  state.appendDisplayContent(added);
  const { layout } = state;
  // Rights are asked for the added cards only, and are not awaited: the page appears at once and
  // the rights follow by their own action.
  if (isOnline && layout && added.length && YorpUtils.canDelete(layout.MainTableID))
    void FilterListActionCreatorV2.getAccessRights(layout.MainTableID, layout.FilterGroupID, added);
  // The remainder is taken from the whole answer, because the device returns earlier pages too: 60
  // cards may have a successor, 75 leave 15 over and end the list. An empty answer also has
  // remainder 0, hence the test for added cards. A list of exactly 120 rows therefore needs a
  // fifth, empty page before it ends.
  const hasNextPage = added.length > 0 && cards.length % ROWS_PER_PAGE === 0;
  change(
    filterGroupId,
    { loadMore: false, currentPage: pageNumber ?? 1, hasNextPage },
    'FILTER_NEXT_PAGE_FETCH_SUCCESSFUL',
  );
}

/** Gives the order that the technician has chosen, where lists can be sorted at all. */
const chosenOrder = (filterGroupId: string): SortOrder | null =>
  IsFeatureEnabled('ChildFilterSortButton')
    ? FilterListStoreV2.currentState(filterGroupId).lastSortOptionList.selectedSortOrderType
    : null;

const withoutColumns = (filterGroupId: string) => (err: Error) =>
  dispatch('SUBFILTER_METADATA_FETCH_FAILED', { filterGroupId, err });

/** The lists whose rows are cards, shown 30 at a time. `FilterListStoreV2` has a state for each. */
export const FilterListActionCreatorV2 = {
  getFilterLayoutAndMetaData: (filterGroupId: string) =>
    announce(
      `${NAME} - getFilterLayoutAndMetaData`,
      () => FilterAPI.getFilterLayoutAndMetaData(filterGroupId),
      ({ layout, subFilter, codeGroups: codeGroup }) =>
        dispatch('SUBFILTER_METADATA_FETCH_SUCCESSFUL', { filterGroupId, layout, subFilter, codeGroup }),
      withoutColumns(filterGroupId),
    ),

  /** Reads the first page. The result is undefined when a later read of the list has replaced this one. */
  getFilterListContents(filter: FilterRequest, params: ParamMap, isOnline = ZelkUtils.isServerUsable()) {
    // An empty accountId falls through to codeId, and with neither the parent is null.
    const { filterGroupId, accountId, codeId } = filter;
    const ParentID = accountId || codeId || null;
    change(filterGroupId, { loadMore: false }); // a next page that is still on its way will not count
    return lists.announce({
      what: `${NAME} - getFilterListContents`,
      key: filterGroupId,
      work: () => readCards(filter, params, isOnline),
      done: (Content) =>
        dispatch('FILTER_FETCH_SUCCESSFUL', { FilterGroupID: filterGroupId, ParentID, Content }),
      failed: (err) => dispatch('FILTER_FETCH_FAILED', { filterGroupId, err }),
    });
  },
  /** Appends the server's page `pageNumber`. */
  getFilterListContentsNextPage(filter: FilterRequest, isOnline = ZelkUtils.isServerUsable()) {
    // The start is announced before the read, and both outcomes finish it: appendPage clears
    // loadMore itself, a failure goes out as an action. The parameters come from storage, since
    // the caller passes none here.
    const { filterGroupId } = filter;
    dispatch('FILTER_NEXT_PAGE_FETCH_STARTED', { filterGroupId });
    return lists.announce({
      what: `${NAME} - getFilterListContentsNextPage`,
      key: filterGroupId,
      continues: true,
      work: () => readCards(filter, ParamLocalStorage.getAllParams(), isOnline),
      done: (cards) => appendPage(filter, cards, isOnline),
      failed: (err) => dispatch('FILTER_NEXT_PAGE_FETCH_FAILED', { filterGroupId, err }),
    });
  },
  /** Shows the next 30 of the rows that are here already. */
  async getFilterListContentsNextPageNonPaging(filterGroupId: string): Promise<void> {
    dispatch('FILTER_NEXT_PAGE_FETCH_STARTED', { filterGroupId });
    await Promise.resolve(); // called from a store's event, the action above is handled only after that event
    const state = FilterListStoreV2.currentState(filterGroupId);
    const shown = state.displayedContent.length;
    // The number of rows shown serves as the position in content: with 30 shown, rows 30 to 59
    // follow. After a sort all rows are shown already, so the slice is empty and paging ends.
    const next = state.content.slice(shown, shown + ROWS_PER_PAGE);
    state.appendDisplayContent(next);
    // A full slice counts as a sign of more, so 120 rows take one further call, with nothing to
    // add, before this turns false.
    const hasNextPage = next.length === ROWS_PER_PAGE;
    change(filterGroupId, { loadMore: false, hasNextPage }, 'FILTER_NEXT_PAGE_FETCH_SUCCESSFUL');
  },

  /** Searches the rows that have been received, and keeps the first 90 hits. */
  getFilterResultsFromDB: (searchText: string, filterGroupId: string) =>
    announce(
      `${NAME} - getFilterResultsFromDB`,
      async () => FilterAPI.getFilterResultsFromDB(searchText, filterGroupId).slice(0, MOST_HITS),
      (filteredContent): void => {
        // No choice, a disabled sort feature and the order 'None' all count as unsorted.
        const isSorted = (chosenOrder(filterGroupId) ?? 'None') !== 'None';
        // For sorted lists the hits are stored silently and sortBySelected emits the event, so
        // listeners hear of the search once, with the hits already in order.
        change(filterGroupId, { filteredContent }, isSorted ? undefined : 'SEARCH_FINISHED');
        if (isSorted) FilterListActionCreatorV2.sortBySelected(filterGroupId, 'SEARCH_FINISHED', searchText);
      },
      (error) => dispatch('DATABASE_ERROR', { filterGroupId, error }),
    ),
  /** Ends the search. */
  clearFilterResults(filterGroupId: string): void {
    // The hits are dropped without an event, because one of the two branches below announces the
    // end. Any chosen order, 'None' included, goes through sortBySelected, which rebuilds
    // displayedContent from all received rows.
    change(filterGroupId, { filteredContent: null });
    if (chosenOrder(filterGroupId)) FilterListActionCreatorV2.sortBySelected(filterGroupId, 'SEARCH_STOPPED');
    else dispatch('SEARCH_STOPPED', { filterGroupId });
  },
  setSortOption(
    filterGroupId: string,
    selectedSortBy: string | null,
    selectedSortOrderType: SortOrder | null,
  ) {
    // Stores the choice before announcing it, so that handlers of the action find it in the state.
    // No rows are reordered here; that is the work of sortBySelected.
    change(filterGroupId, { lastSortOptionList: { selectedSortBy, selectedSortOrderType } });
    dispatch('SET_SORT_OPTION', { filterGroupId });
  },
  /** Sorts the hits when there is a search text; otherwise all received rows, which are then all shown. */
  sortBySelected(filterGroupId?: string | null, event?: ListEvent | null, searchText?: string | null): void {
    const state = FilterListStoreV2.currentState(filterGroupId);
    // Without a list or a chosen order nothing changes and the given event is not emitted.
    if (!filterGroupId || !state.lastSortOptionList.selectedSortOrderType) return;
    const sorted = (cards: readonly ListCard[]) => sortCards(cards, state, DetailStore.getCodeGroups());
    // The source is content, not displayedContent, so rows not yet paged in are sorted along. Hits
    // that are null stay null. When no event is given, the default depends on whether hits exist,
    // not on the search text.
    const { content, filteredContent } = state;
    change(
      filterGroupId,
      searchText
        ? { filteredContent: filteredContent && sorted(filteredContent) }
        : { displayedContent: sorted(content) },
      event ?? (filteredContent ? 'FILTERED_CONTENT_ASC_DESC' : 'DISPLAYED_CONTENT_ASC_DESC'),
    );
  },

  /** Reads what the user may do with these rows. */
  getAccessRights: (
    mainTableId: string,
    filterGroupId: string,
    rows: readonly Pick<ListCard, 'PrimaryKey'>[],
  ) =>
    announce(
      `${NAME} - getAccessRights`,
      () => FilterAPI.getAccessRights(mainTableId, filterGroupId, rows),
      (rights) => {
        dispatch('REFRESH_APPLICATION_HEADER');
        dispatch('GET_FILTER_LIST_ACCESS_RIGHTS_SUCCESS', rights);
      },
      (err) => dispatch('GET_FILTER_LIST_ACCESS_RIGHTS_FAILED', { err }),
    ),

  resetSearchBar: (filterGroupId: string): void => dispatch('RESET_SEARCH_BAR', { filterGroupId }),
  // A record is named by its key together with its table.
  openDocumentList: (primaryKey: string, mainTableId: string): void =>
    dispatch('OPEN_DOCUMENT_LIST', { primaryKey, mainTableId }),
  openNoteBookDialog: (primaryKey: string, mainTableId: string): void =>
    dispatch('OPEN_NOTEBOOK_DIALOG', { primaryKey, mainTableId }),

  // This app uses nothing of what follows.

  /** Asks for the columns of a list and of the lists within its records, so that they are known without a network. */
  getFilterLayoutAndMetaDataPlusDialogChildFilter: (filterGroupId: string) =>
    announce(
      `${NAME} - getFilterLayoutAndMetaDataPlusDialogChildFilter`,
      async (): Promise<void> => {
        // The layout is needed first, as it names the table whose child lists are read next.
        // Success dispatches nothing here; a failed read of this layout is reported under the
        // outer list's id.
        const { layout } = await FilterAPI.getFilterLayoutAndMetaData(filterGroupId);
        await FilterListActionCreatorV2.getDialogChildFilterLayoutAndMetaData(layout.MainTableID);
      },
      undefined,
      withoutColumns(filterGroupId),
    ),
  // Passes no handlers, so it dispatches no outcome of its own.
  getDialogChildFilterLayoutAndMetaData: (tableId: string) =>
    announce(`${NAME} - getDialogChildFilterLayoutAndMetaData`, () =>
      forEachChildList(tableId, FilterAPI.getFilterLayoutAndMetaData, ['FilterListControl']),
    ),
  updateEquipmentNotes: (equipmentId: string) =>
    announce(
      `${NAME} - updateEquipmentNotes`,
      () => FilterAPI.syncEquipmentNotes(equipmentId),
      (data) => dispatch('SYNC_EQUIPMENT_NOTES_DONE', { data }),
      (err) => dispatch('SYNC_EQUIPMENT_NOTES_ERROR', { err }),
    ),

  // The selection is sent per list, and null stands for no selected card.
  setSelectedItem: (filterGroupId: string, selectedItem: ListCard | null): void =>
    dispatch('SET_SELECTED_ITEM', { filterGroupId, selectedItem }),
  /** Despite its name this chooses the sub-filter. */
  getSelectedSubFilter: (filterId: string, filterGroupId: string): void =>
    dispatch('UPDATED_SUBFILTER', { filterId, filterGroupId }),
  // Only dispatches: reading the rows again is left to whoever handles the action. The same holds
  // for nextPage.
  startRefresh: (filterGroupId: string): void => dispatch('START_REFRESH', { filterGroupId }),
  nextPage: (filterGroupId: string): void => dispatch('PAGE_CHANGED', { filterGroupId }),
  selectDownload: (filterGroupId: string): void => dispatch('SELECT_DOWNLOAD', { filterGroupId }),
  // Unlike the actions above, this one and the two menu actions carry no list id, so a handler
  // cannot tell from them which list is meant.
  openSearchBar: (): void => dispatch('OPEN_SEARCH_BAR'),
  openSubFilterMenu: (): void => dispatch('OPEN_SUBFILTER_MENU'),
  openSelectMenu: (): void => dispatch('OPEN_SELECT_MENU'),
  refreshApplicationHeader: (): void => dispatch('REFRESH_APPLICATION_HEADER'),
  closeDocumenList: (documentCount: number): void => dispatch('CLOSE_DOCUMENT_LIST', { documentCount }),
  closeNoteBookDialog: (): void => dispatch('CLOSE_NOTEBOOK_DIALOG'),
};
