import { announce } from '../../../actions/announce';
import { FilterListActionCreatorV2 as Lists } from '../../../actions/FilterListActionCreatorV2';
import { LocalCache } from '../../../common/cache/LocalCache';
import { DateUtils } from '../../../common/dates/DateUtils';
import { YorpUtils } from '../../../common/device/YorpUtils';
import { DeletedItemsLocalStorage } from '../../../common/storage/DeletedItemsLocalStorage';
import { SettingsService } from '../../../services/SettingsService';
import { DetailStore } from '../../../stores/DetailStore';
import type { FilterListState, ListCard } from '../../../stores/FilterListState';
import { FilterListStoreV2, ROWS_PER_PAGE } from '../../../stores/FilterListStoreV2';
import { listen, ScreenModel } from '../../kit/follow';
import { firstPageRequest, nextPageRequest, type RequestFacts } from './requestParameters';

/** What the owner of a list says about it; read anew for each request. */
export interface ListOptions {
  readonly accountId?: string | null;
  readonly isChildFilter?: boolean;
  readonly disabled?: boolean;
}
export interface ListV2State {
  readonly fetching: boolean;
  readonly isRefreshing: boolean;
  readonly isSearching: boolean;
  readonly hasError: boolean;
  /** The rights of the rows could not be read, and the user has yet to close the notice. */
  readonly lacksRights: boolean;
  readonly selectedItems: ReadonlySet<string>;
  /** The row whose sliding menu is open. */
  readonly selectedPrimaryKey: string | null;
}

/** A list whose rows lie in `FilterListStoreV2`: its pages, its refresh, and which rows are picked or slid open. */
export class ListV2 extends ScreenModel {
  state: ListV2State = {
    fetching: true,
    isRefreshing: false,
    isSearching: false,
    hasError: false,
    lacksRights: false,
    selectedItems: new Set(),
    selectedPrimaryKey: null,
  };
  readonly filterGroupId: string;
  #dateRange: string | null = null;
  /** Keys of the rows whose rights are on their way. */
  readonly #awaitingRights = new Set<string>();

  constructor(
    filterGroupId: string,
    readonly options: () => ListOptions,
  ) {
    super();
    this.filterGroupId = filterGroupId.toUpperCase();
  }

  get list(): FilterListState {
    return FilterListStoreV2.currentState(this.filterGroupId);
  }
  /** The rows to draw: the hits of a search or the pages so far, without those that were deleted here. */
  get rows(): readonly ListCard[] {
    const { filteredContent, displayedContent } = this.list;
    const deleted = new Set(DeletedItemsLocalStorage.get());
    return (this.state.isSearching ? (filteredContent ?? []) : displayedContent).filter(
      ({ PrimaryKey }) => !deleted.has(PrimaryKey),
    );
  }

  override start(): () => void {
    const own =
      (run: () => void) =>
      ({ filterGroupId }: { filterGroupId: string }): void => {
        if (filterGroupId.toUpperCase() === this.filterGroupId) run();
      };
    const load = (): void => void this.loadRows();
    const fail = (): void => this.set({ fetching: false, isRefreshing: false, hasError: true });
    const showAll = own(() => this.set({ isSearching: false }));
    const showHits = own(() => this.set({ isSearching: true }));
    const closeMenu = (): void => this.set({ selectedPrimaryKey: null });
    const stop = listen(FilterListStoreV2, {
      SUBFILTER_METADATA_FETCH_SUCCESSFUL: own(load),
      UPDATED_SUBFILTER: own(load),
      SYNC_EQUIPMENT_NOTES_DONE: load,
      FILTER_FETCH_SUCCESSFUL: own(() => this.set({ fetching: false, isRefreshing: false, hasError: false })),
      FILTER_FETCH_FAILED: own(fail),
      SUBFILTER_METADATA_FETCH_FAILED: own(fail),
      FILTER_NEXT_PAGE_FETCH_FAILED: own(fail),
      SYNC_EQUIPMENT_NOTES_ERROR: fail,
      DATABASE_ERROR: own(() => FilterListStoreV2.clearFilterContent(this.filterGroupId)),
      SEARCH_STOPPED: showAll,
      DISPLAYED_CONTENT_ASC_DESC: showAll,
      SEARCH_FINISHED: showHits,
      FILTERED_CONTENT_ASC_DESC: showHits,
      GET_FILTER_LIST_ACCESS_RIGHTS_FAILED: () => this.set({ lacksRights: true }),
      CLOSE_DOCUMENT_LIST: closeMenu,
      CLOSE_NOTEBOOK_DIALOG: closeMenu,
      START_REFRESH: own(
        () => this.options().isChildFilter && !this.options().disabled && this.reloadFilter(),
      ),
      ENTITY_REFRESH_FILTER: own(() => this.reloadFilter()),
    });
    this.reloadFilter();
    return stop;
  }

  /** Reads the columns; the rows follow. */
  reloadFilter(): void {
    this.set({ fetching: true });
    void Lists.getFilterLayoutAndMetaData(this.filterGroupId);
  }
  async loadRows(startsAnew = this.state.isRefreshing): Promise<void> {
    this.#dateRange = await SettingsService.getHUXDateRange().catch(() => null);
    const facts = this.#facts();
    if (facts)
      await Lists.getFilterListContents(firstPageRequest(facts, startsAnew), {
        P8: facts.today,
      });
  }
  /** Shows 30 more rows: from the server where it has pages, else from those that are here. */
  loadNextPage(): void {
    const facts = this.#facts();
    if (!facts || this.list.loadMore) return;
    void (this.needsServer
      ? Lists.getFilterListContentsNextPage(nextPageRequest(facts))
      : Lists.getFilterListContentsNextPageNonPaging(this.filterGroupId));
  }
  get needsServer(): boolean {
    return this.list.subFilter?.UsePaging === 1 && !this.list.isEndOfContent;
  }
  /** Forgets the rows that the device has kept, and resolves when the first page has come anew. */
  async refresh(keepsFetching = false): Promise<void> {
    const deleted = await announce('ListV2 - refresh', () =>
      LocalCache.deleteCachedFilterContents(this.filterGroupId, this.list.selectedSubFilter),
    );
    if (!deleted.ok) return;
    this.set({ isRefreshing: !keepsFetching, fetching: keepsFetching });
    await this.loadRows(true);
  }

  /** Reads the rights that the shown rows lack, a page at a time. Without them their check boxes stay locked. */
  async readRights(): Promise<void> {
    const { layout, accessRights } = this.list;
    if (!layout || !YorpUtils.canDelete(layout.MainTableID)) return;
    const awaiting = this.#awaitingRights;
    const rows = this.rows.filter(({ PrimaryKey: key }) => !(key in accessRights) && !awaiting.has(key));
    for (const { PrimaryKey } of rows) awaiting.add(PrimaryKey);
    for (let first = 0; first < rows.length; first += ROWS_PER_PAGE) {
      const page = rows.slice(first, first + ROWS_PER_PAGE);
      if (!(await Lists.getAccessRights(layout.MainTableID, this.filterGroupId, page)).ok) break;
    }
    for (const { PrimaryKey } of rows) awaiting.delete(PrimaryKey);
  }
  togglePicked(primaryKey: string): void {
    const selectedItems = new Set(this.state.selectedItems);
    if (!selectedItems.delete(primaryKey)) selectedItems.add(primaryKey);
    this.set({ selectedItems });
  }
  set(changes: Partial<ListV2State>): void {
    this.state = { ...this.state, ...changes };
    this.changed();
  }

  #facts(): RequestFacts | undefined {
    const { layout, subFilter, selectedSubFilter: filterId, currentPage } = this.list;
    if (!layout || !subFilter) return undefined;
    const { accountId, isChildFilter } = this.options();
    const recordKey = DetailStore.getMainTableEntity()?.PrimaryKey;
    return {
      filterGroupId: this.filterGroupId,
      subFilter,
      filterId,
      currentPage,
      accountId,
      isChildFilter,
      recordKey: recordKey ? String(recordKey) : undefined,
      dateRange: this.#dateRange,
      today: new Date(DateUtils.todayToEpochTime()).toISOString(),
    };
  }
}
