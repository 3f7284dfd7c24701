/*
 * Keeps the state behind the lists of customers, equipment and van inventory, and builds the query
 * that reads a list. The current screen is not stored but asked of NavigationStore, and the user's
 * data comes from SigninStore. Fetches run elsewhere: their results arrive as actions, whose
 * handlers update the state before they emit an event, so that a listener reads the new values.
 * Search, bookmarks and selections follow the user through the screens, while reloads and deferred
 * tables tell whether a list's data is still on its way.
 */
import { type GenericBaseDataType, keySet, TableIDs } from '../common/constants';
import type { EntityRecord } from '../common/records/uploads';
import { StringUtils } from '../common/utils/StringUtils';
import { messageOf } from '../core/messageOf';
import { LIST_PAGE_SIZE, type ListQuery, listQuery, pageColumnOf } from './basedata/listQueries';
import { NavigationStore } from './NavigationStore';
import { SigninStore } from './SigninStore';
import { type ActionHandlers, Store } from './Store';

type Rows = readonly EntityRecord[];

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    SELECT_ITEM: { item: EntityRecord | null };
    FETCH_SELECTQUERY: { pageNumber: number };
    FETCH_SELECTQUERY_DONE: { baseDataType: GenericBaseDataType; queryData: Rows; pageNumber: number };
    FETCH_SELECTQUERY_FAILED: { error: unknown };
    FETCH_CHILD_LIST_BASEDATA_DONE: { controlName: string; queryData: Rows };
    FETCH_CHILD_LIST_BASEDATA_FAILED: { error: unknown };
    FILTER_BASEDATA_LIST_CONTENT: { filterString: string };
    UPDATE_SEARCH_VISIBILITY: { isVisible: boolean };
    BLUR_SEARCH_BASEDATA: undefined;
    EMPTY_MESSAGE_REFRESH_BASEDATA: undefined;
    EMPTY_MESSAGE_RESET_SEARCH_BASEDATA: undefined;
    FETCH_DEFERRED_BASEDATA: { tableIDs: readonly string[] };
    FETCH_DEFERRED_BASEDATA_DONE: undefined;
    FETCH_DEFERRED_BASEDATA_FAILED: { error?: unknown };
    RELOAD_TABLEDATA: { baseDataType: GenericBaseDataType; tableIDs: readonly string[] };
    RELOAD_TABLEDATA_DONE: { baseDataType: GenericBaseDataType };
    RELOAD_TABLEDATA_FAILED: { baseDataType: GenericBaseDataType; error?: unknown };
    FETCH_WAREHOUSE_LIST_DONE: Readonly<Record<string, EntityRecord>>;
    FETCH_SERVICEFACILITY_LIST_DONE: Rows;
  }
}

/** The name of each browse screen, and the tables that are loaded anew together. */
const SCREENS: Readonly<
  Record<GenericBaseDataType, { readonly nameKey: string; readonly tables: readonly string[] }>
> = {
  CUSTOMER: {
    nameKey: 'Navigation_Customers',
    tables: [TableIDs.Account, TableIDs.AgreementHeader, TableIDs.Contact],
  },
  EQUIPMENT: {
    nameKey: 'Navigation_Equipment',
    tables: [
      TableIDs.Equipment,
      TableIDs.EquipmentAccount,
      TableIDs.EquipmentLocation,
      TableIDs.Product,
      TableIDs.ServiceWarranty,
      TableIDs.ServiceWarrantyType,
      TableIDs.AccountAddress,
    ],
  },
  VAN_INVENTORY: {
    nameKey: 'Navigation_VanInventory',
    tables: [
      TableIDs.Product,
      TableIDs.ProductDescription,
      TableIDs.ProductGroup,
      TableIDs.ProductWarehouse,
      TableIDs.WarehouseLocation,
    ],
  },
};
/**
 * Menu descriptions are free text, so they are checked before they index SCREENS. Object.hasOwn
 * also turns down inherited names such as "toString", which the `in` operator would accept.
 */
const isBrowseScreen = (type: string | undefined): type is GenericBaseDataType =>
  type !== undefined && Object.hasOwn(SCREENS, type);

/**
 * One list of names gives both the values offered as reloadStatus and the type ReloadStatus, so
 * the two cannot drift apart.
 */
const RELOAD_STATUS = keySet('NONE', 'IN_PROGRESS', 'DONE');
type ReloadStatus = keyof typeof RELOAD_STATUS;

/** The values of the page column in the first and the last row of a page that has been shown. */
export interface PageBookmark {
  /**
   * A page with the rows Abel, Berg and Cole is kept as Abel to Cole; with a single row both texts
   * are the same.
   */
  readonly startString: string;
  readonly endString: string;
  readonly pageNumber: number;
}

/**
 * A function and not a constant, because the Maps are changed in place: a shared initial Map would
 * bring old entries back after a reset.
 */
const empty = () => ({
  searchString: '',
  isSearchVisible: false,
  bookmarks: new Map<GenericBaseDataType, readonly PageBookmark[]>(),
  item: null as EntityRecord | null,
  /** The record that is open in each browse screen. */
  selected: new Map<GenericBaseDataType, EntityRecord>(),
  reloads: new Map<GenericBaseDataType, ReloadStatus>(),
  /** Tables that the first start left for later and that are being loaded now. */
  deferredTableIds: null as readonly string[] | null,
  warehouses: {} as Readonly<Record<string, EntityRecord>>,
  serviceFacilities: [] as Rows,
});

interface Events {
  SELECTING_ITEM: EntityRecord | null;
  CHILD_LIST_BASEDATA_FETCHED: { controlName: string; queryData: Rows };
  CHILD_LIST_BASEDATA_FAILED: unknown;
  DEFERRED_BASEDATA_FAILED: string;
  SELECTQUERY_FETCHED: { pageNumber: number; queryData: Rows };
  SELECTQUERY_FAILED: unknown;
  RELOAD_BASEDATA_DONE: GenericBaseDataType;
  RELOAD_BASEDATA_FAILED: { message: string; baseDataType: GenericBaseDataType };
  SEARCH_VISIBILITY_UPDATED: boolean;
  DEFERRED_BASEDATA_FETCHED: undefined;
  FETCHING_SELECTQUERY: { pageNumber: number };
  RELOAD_BASEDATA: undefined;
  REFRESH_BASEDATA: undefined;
  RESET_SEARCH_BASEDATA: undefined;
  BLURRED_SEARCH_BASEDATA: undefined;
}

type Unheard = 'CHILD_LIST_BASEDATA_FAILED' | 'CHILD_LIST_BASEDATA_FETCHED' | 'SELECTING_ITEM';

/** The browse screens of the base data: search, selection, and which of their tables are being loaded. */
class BaseData extends Store<Events, Unheard> {
  readonly reloadStatus = RELOAD_STATUS;
  readonly #state = this.hold(empty);

  /** The browse screen that the start menu has opened. */
  getCurrentBaseDataType(): GenericBaseDataType | undefined {
    // Worked out at each call, so it follows the menu without an action of its own. It is
    // undefined when the menu entry is of another type or names no known screen.
    const menu = NavigationStore.getSelectedStartMenu();
    return menu?.type === 'basedata' && isBrowseScreen(menu.description) ? menu.description : undefined;
  }
  getBaseDataListSelectQuery(list: {
    baseDataType: GenericBaseDataType;
    searchString?: string | null;
    pageNumber?: number;
  }): ListQuery {
    // The user's data goes into the query because a list may depend on it: van inventory needs the
    // user's warehouse and language, and finds nothing without a user.
    const user = SigninStore.getCurrentUser()?.user;
    return listQuery(list.baseDataType, list.searchString ?? '', user, list.pageNumber);
  }

  getPageSize(): number {
    return LIST_PAGE_SIZE;
  }
  /** The height in pixels of a row whose texts need one line each. */
  getRowHeight(type: GenericBaseDataType): number {
    return type === 'EQUIPMENT' ? 117 : 97;
  }
  getPageBookmarks(type: GenericBaseDataType): readonly PageBookmark[] {
    return this.#state.bookmarks.get(type) ?? [];
  }
  clearPageBookmark(type: GenericBaseDataType): void {
    // Map.delete tells whether there was an entry, so clearing a screen without bookmarks reports
    // no change.
    if (this.#state.bookmarks.delete(type)) this.changed();
  }

  getSearchString(): string {
    return this.#state.searchString;
  }
  getSearchBarVisible(): boolean {
    return this.#state.isSearchVisible;
  }
  clearSearchSetting(): void {
    this.#state.reset('searchString', 'isSearchVisible');
  }

  /**
   * Concerns the single item set by SELECT_ITEM. The records of setSelectedData() are kept apart
   * from it, one for each browse screen, and do not count here.
   */
  hasItemSelected(): boolean {
    return this.#state.item !== null;
  }
  getSelectedData(type: GenericBaseDataType): EntityRecord | null {
    return this.#state.selected.get(type) ?? null;
  }
  /**
   * Passing null removes the entry, so getSelectedData() gives null again. The Map is altered in
   * place without #state.set, which is why changed() is called here.
   */
  setSelectedData(type: GenericBaseDataType, row: EntityRecord | null): void {
    if (row) this.#state.selected.set(type, row);
    else this.#state.selected.delete(type);
    this.changed();
  }

  /**
   * Takes any text and gives an empty list for an unknown type, where indexing SCREENS directly
   * would throw.
   */
  getRelatedEntityTableIDs(type: string): readonly string[] {
    return isBrowseScreen(type) ? SCREENS[type].tables : [];
  }
  getReloadStatus(type: GenericBaseDataType): ReloadStatus {
    return this.#state.reloads.get(type) ?? 'NONE';
  }
  /** The text key of the browse screen whose tables are being loaded anew. */
  getDLInProgressBaseDataStringKey(): string | undefined {
    // If several reloads run at once, the screen that entered the Map first is named. With none
    // running, the empty array leaves `type` undefined, and that is returned.
    const [type] = [...this.#state.reloads].find(([, status]) => status === 'IN_PROGRESS') ?? [];
    return type && SCREENS[type].nameKey;
  }
  /** Whether the list of that type has to wait for its tables. */
  isFetchingDeferredBaseData(type: GenericBaseDataType): boolean {
    // One shared table is enough to wait. While Product is awaited, EQUIPMENT and VAN_INVENTORY
    // both wait, but CUSTOMER does not.
    const awaited = this.#state.deferredTableIds ?? [];
    return SCREENS[type].tables.some((id) =>
      awaited.some((other) => StringUtils.equalsIgnoreCase(id, other)),
    );
  }
  isDownloadingTable(): boolean {
    // Deferred loading is told by null and not by the length of the list, so a load begun with no
    // tables also counts until it is reported done or failed.
    return this.#state.deferredTableIds !== null || this.getDLInProgressBaseDataStringKey() !== undefined;
  }

  getWarehouse(id: string | null | undefined): EntityRecord | undefined {
    // Searches by PrimaryKey instead of by the record's own keys, since the ids may differ in
    // case.
    const isWanted = ({ PrimaryKey }: EntityRecord) => StringUtils.equalsIgnoreCase(String(PrimaryKey), id);
    return Object.values(this.#state.warehouses).find(isWanted);
  }

  /** Clears search and selection when another browse screen opens in place of the last one. */
  reinitializeData(): void {
    this.clearSearchSetting();
    this.#state.set({ item: null });
  }
  clearAll(): void {
    this.#state.reset();
  }

  protected override readonly handlers: ActionHandlers = {
    PREFETCH_STARTED: () => this.clearAll(),
    SCREEN_LEFT: ({ keepsSearch }) => {
      // Drops the open records of all browse screens, not just of the one being left. Bookmarks
      // and reload statuses outlast the change of screen.
      this.#state.reset('selected', 'item');
      if (!keepsSearch) this.clearSearchSetting();
    },

    SELECT_ITEM: ({ item }) => {
      this.#state.set({ item });
      this.emit('SELECTING_ITEM', item);
    },

    FETCH_SELECTQUERY: (page) => this.emit('FETCHING_SELECTQUERY', page),
    FETCH_SELECTQUERY_DONE: ({ baseDataType, pageNumber, queryData }) => {
      // The user may have gone on to another screen, which must not take these rows for its own.
      if (baseDataType !== this.getCurrentBaseDataType()) return;
      // DONE lasts until the list is read again, and this answer is that reading. A reload still
      // IN_PROGRESS keeps its status, as rows may arrive while it runs.
      if (this.getReloadStatus(baseDataType) === 'DONE') this.#state.reloads.set(baseDataType, 'NONE');
      // Marked before the event, so that a listener already finds the bookmark of this page.
      this.#markPage(baseDataType, pageNumber, queryData);
      this.emit('SELECTQUERY_FETCHED', { pageNumber, queryData });
    },
    FETCH_SELECTQUERY_FAILED: ({ error }) => this.emit('SELECTQUERY_FAILED', error),
    FETCH_CHILD_LIST_BASEDATA_DONE: (list) => this.emit('CHILD_LIST_BASEDATA_FETCHED', list),
    FETCH_CHILD_LIST_BASEDATA_FAILED: ({ error }) => this.emit('CHILD_LIST_BASEDATA_FAILED', error),

    FILTER_BASEDATA_LIST_CONTENT: ({ filterString }) => {
      this.#state.set({ searchString: filterString });
      // The bookmarks describe pages of the former search, whose first and last rows no longer
      // hold for the new text. Those of other screens are kept.
      const type = this.getCurrentBaseDataType();
      if (type) this.clearPageBookmark(type);
    },
    UPDATE_SEARCH_VISIBILITY: ({ isVisible }) => {
      this.#state.set({ isSearchVisible: isVisible });
      this.emit('SEARCH_VISIBILITY_UPDATED', isVisible);
    },
    BLUR_SEARCH_BASEDATA: () => this.emit('BLURRED_SEARCH_BASEDATA'),
    EMPTY_MESSAGE_REFRESH_BASEDATA: () => this.emit('REFRESH_BASEDATA'),
    EMPTY_MESSAGE_RESET_SEARCH_BASEDATA: () => this.emit('RESET_SEARCH_BASEDATA'),

    FETCH_DEFERRED_BASEDATA: ({ tableIDs }) => {
      this.#state.set({ deferredTableIds: tableIDs });
    },
    FETCH_DEFERRED_BASEDATA_DONE: () => {
      this.#state.set({ deferredTableIds: null });
      this.emit('DEFERRED_BASEDATA_FETCHED');
    },
    FETCH_DEFERRED_BASEDATA_FAILED: ({ error }) => {
      // A failure ends the waiting just as success does; otherwise isDownloadingTable() would stay
      // true and the lists would go on waiting.
      this.#state.set({ deferredTableIds: null });
      this.emit('DEFERRED_BASEDATA_FAILED', messageOf(error, 'FETCH_DEFERRED_BASEDATA_FAILED'));
    },

    RELOAD_TABLEDATA: ({ baseDataType }) => {
      // The status belongs to the screen named in the action, which need not be the open one. The
      // table ids sent along are not used here.
      this.#state.reloads.set(baseDataType, 'IN_PROGRESS');
      this.emit('RELOAD_BASEDATA');
    },
    RELOAD_TABLEDATA_DONE: ({ baseDataType }) => {
      this.#state.reloads.set(baseDataType, 'DONE');
      this.emit('RELOAD_BASEDATA_DONE', baseDataType);
    },
    RELOAD_TABLEDATA_FAILED: ({ baseDataType, error }) => {
      // Back to NONE, as if no reload had begun. The error is not stored, so its message is found
      // in the event alone.
      this.#state.reloads.set(baseDataType, 'NONE');
      const message = messageOf(error, 'RELOAD_TABLEDATA_FAILED');
      this.emit('RELOAD_BASEDATA_FAILED', { message, baseDataType });
    },

    FETCH_WAREHOUSE_LIST_DONE: (warehouses) => {
      this.#state.set({ warehouses });
    },
    FETCH_SERVICEFACILITY_LIST_DONE: (facilities) => {
      this.#state.set({ serviceFacilities: facilities });
    },
  };

  #markPage(type: GenericBaseDataType, pageNumber: number, rows: Rows): void {
    const known = this.getPageBookmarks(type);
    // Pages without rows have no ends to mark, and a page already known keeps its first bookmark,
    // so that reading it again adds no duplicate.
    if (!rows.length || known.some((bookmark) => bookmark.pageNumber === pageNumber)) return;
    // at(-1) takes the last row. A missing or null value in the page column becomes an empty text,
    // so a bookmark always holds strings.
    const textAt = (index: number): string => String(rows.at(index)?.[pageColumnOf(type)] ?? '');
    this.#state.bookmarks.set(type, [
      ...known,
      { startString: textAt(0), endString: textAt(-1), pageNumber },
    ]);
  }

  // This app uses nothing of what follows.

  /** The column by which the rows of that screen are ordered. */
  getPageColumn(type: GenericBaseDataType): string {
    return pageColumnOf(type);
  }
  clearSelectedData(): void {
    // Leaves the item of SELECT_ITEM untouched, unlike SCREEN_LEFT, which resets both.
    this.#state.reset('selected');
  }
  getServiceFacilityList(): Rows {
    return this.#state.serviceFacilities;
  }
}
export const BaseDataStore = new BaseData();
