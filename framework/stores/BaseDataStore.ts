import { type GenericBaseDataType, keySet, TableIDs } from '../common/constants';
import type { EntityRecord } from '../common/records/uploads';
import { StringUtils } from '../common/utils/StringUtils';
import { type ListQuery, listQuery } from './basedata/listQueries';
import { type ActionHandlers, errorText } from './handlers';
import { NavigationStore } from './NavigationStore';
import { SigninStore } from './SigninStore';
import { Store } from './Store';

type Rows = readonly EntityRecord[];

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    SELECT_ITEM: { item: EntityRecord | null };
    FETCH_SELECTQUERY: undefined;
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

/** Of each browse screen: its name, and the tables that are loaded anew together. */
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
const isBrowseScreen = (type: string | undefined): type is GenericBaseDataType =>
  type !== undefined && Object.hasOwn(SCREENS, type);

const RELOAD_STATUS = keySet('NONE', 'IN_PROGRESS', 'DONE');
type ReloadStatus = keyof typeof RELOAD_STATUS;

const NOT_SEARCHED = { searchString: '', isSearchVisible: false };
const EMPTY = {
  ...NOT_SEARCHED,
  item: null as EntityRecord | null,
  /** The record that is open in each browse screen. */
  selected: new Map<GenericBaseDataType, EntityRecord>(),
  reloads: new Map<GenericBaseDataType, ReloadStatus>(),
  /** Tables that the first start left for later and that are being loaded now. */
  deferredTableIds: null as readonly string[] | null,
  warehouses: {} as Readonly<Record<string, EntityRecord>>,
  serviceFacilities: [] as Rows,
};

/** The browse screens of the base data: search, selection, and which of their tables are being loaded. */
class BaseData extends Store {
  readonly events = keySet(
    'SELECTING_ITEM',
    'CHILD_LIST_BASEDATA_FETCHED',
    'CHILD_LIST_BASEDATA_FAILED',
    'DEFERRED_BASEDATA_FETCHED',
    'DEFERRED_BASEDATA_FAILED',
    'FETCHING_SELECTQUERY',
    'SELECTQUERY_FETCHED',
    'SELECTQUERY_FAILED',
    'RELOAD_BASEDATA',
    'RELOAD_BASEDATA_DONE',
    'RELOAD_BASEDATA_FAILED',
    'REFRESH_BASEDATA',
    'RESET_SEARCH_BASEDATA',
    'SEARCH_VISIBILITY_UPDATED',
    'BLURRED_SEARCH_BASEDATA',
  );
  readonly reloadStatus = RELOAD_STATUS;
  #state = structuredClone(EMPTY);

  /** The browse screen that the start menu has opened. */
  getCurrentBaseDataType(): GenericBaseDataType | undefined {
    const menu = NavigationStore.getSelectedStartMenu();
    return menu?.type === 'basedata' && isBrowseScreen(menu.description) ? menu.description : undefined;
  }
  getBaseDataListSelectQuery(list: {
    baseDataType: GenericBaseDataType;
    searchString?: string | null;
  }): ListQuery {
    const warehouseId = SigninStore.getCurrentUser()?.user.WarehouseID;
    return listQuery(list.baseDataType, list.searchString ?? '', warehouseId);
  }

  getSearchString(): string {
    return this.#state.searchString;
  }
  getSearchBarVisible(): boolean {
    return this.#state.isSearchVisible;
  }
  clearSearchSetting(): void {
    Object.assign(this.#state, NOT_SEARCHED);
  }

  hasItemSelected(): boolean {
    return this.#state.item !== null;
  }
  getSelectedData(type: GenericBaseDataType): EntityRecord | null {
    return this.#state.selected.get(type) ?? null;
  }
  setSelectedData(type: GenericBaseDataType, row: EntityRecord | null): void {
    if (row) this.#state.selected.set(type, row);
    else this.#state.selected.delete(type);
  }
  clearSelectedData(): void {
    this.#state.selected.clear();
  }

  getRelatedEntityTableIDs(type: string): readonly string[] {
    return isBrowseScreen(type) ? SCREENS[type].tables : [];
  }
  getReloadStatus(type: GenericBaseDataType): ReloadStatus {
    return this.#state.reloads.get(type) ?? 'NONE';
  }
  /** The text key of the browse screen whose tables are being loaded anew. */
  getDLInProgressBaseDataStringKey(): string | undefined {
    const [type] = [...this.#state.reloads].find(([, status]) => status === 'IN_PROGRESS') ?? [];
    return type && SCREENS[type].nameKey;
  }
  /** Whether the list of that type has to wait for its tables. */
  isFetchingDeferredBaseData(type: GenericBaseDataType): boolean {
    const awaited = this.#state.deferredTableIds ?? [];
    return SCREENS[type].tables.some((id) =>
      awaited.some((other) => StringUtils.equalsIgnoreCase(id, other)),
    );
  }
  isDownloadingTable(): boolean {
    return this.#state.deferredTableIds !== null || this.getDLInProgressBaseDataStringKey() !== undefined;
  }

  getWarehouse(id: string | null | undefined): EntityRecord | undefined {
    const isWanted = ({ PrimaryKey }: EntityRecord) => StringUtils.equalsIgnoreCase(String(PrimaryKey), id);
    return Object.values(this.#state.warehouses).find(isWanted);
  }
  getServiceFacilityList(): Rows {
    return this.#state.serviceFacilities;
  }

  /** Another browse screen opens in place of the last one. */
  reinitializeData(): void {
    this.clearSearchSetting();
    this.#state.item = null;
  }
  clearAll(): void {
    this.#state = structuredClone(EMPTY);
  }

  protected override readonly handlers: ActionHandlers = {
    SELECT_ITEM: ({ item }) => {
      this.#state.item = item;
      this.emit(this.events.SELECTING_ITEM, item);
    },

    FETCH_SELECTQUERY: () => this.emit(this.events.FETCHING_SELECTQUERY),
    FETCH_SELECTQUERY_DONE: ({ baseDataType, pageNumber, queryData }) => {
      // The user may have gone on to another screen, which must not take these rows for its own.
      if (baseDataType !== this.getCurrentBaseDataType()) return;
      if (this.getReloadStatus(baseDataType) === 'DONE') this.#state.reloads.set(baseDataType, 'NONE');
      this.emit(this.events.SELECTQUERY_FETCHED, { pageNumber, queryData });
    },
    FETCH_SELECTQUERY_FAILED: ({ error }) => this.emit(this.events.SELECTQUERY_FAILED, error),
    FETCH_CHILD_LIST_BASEDATA_DONE: (list) => this.emit(this.events.CHILD_LIST_BASEDATA_FETCHED, list),
    FETCH_CHILD_LIST_BASEDATA_FAILED: ({ error }) => this.emit(this.events.CHILD_LIST_BASEDATA_FAILED, error),

    FILTER_BASEDATA_LIST_CONTENT: ({ filterString }) => {
      this.#state.searchString = filterString;
    },
    UPDATE_SEARCH_VISIBILITY: ({ isVisible }) => {
      this.#state.isSearchVisible = isVisible;
      this.emit(this.events.SEARCH_VISIBILITY_UPDATED, isVisible);
    },
    BLUR_SEARCH_BASEDATA: () => this.emit(this.events.BLURRED_SEARCH_BASEDATA),
    EMPTY_MESSAGE_REFRESH_BASEDATA: () => this.emit(this.events.REFRESH_BASEDATA),
    EMPTY_MESSAGE_RESET_SEARCH_BASEDATA: () => this.emit(this.events.RESET_SEARCH_BASEDATA),

    FETCH_DEFERRED_BASEDATA: ({ tableIDs }) => {
      this.#state.deferredTableIds = tableIDs;
    },
    FETCH_DEFERRED_BASEDATA_DONE: () => {
      this.#state.deferredTableIds = null;
      this.emit(this.events.DEFERRED_BASEDATA_FETCHED);
    },
    FETCH_DEFERRED_BASEDATA_FAILED: ({ error }) => {
      this.#state.deferredTableIds = null;
      this.emit(this.events.DEFERRED_BASEDATA_FAILED, errorText(error, 'FETCH_DEFERRED_BASEDATA_FAILED'));
    },

    RELOAD_TABLEDATA: ({ baseDataType }) => {
      this.#state.reloads.set(baseDataType, 'IN_PROGRESS');
      this.emit(this.events.RELOAD_BASEDATA);
    },
    RELOAD_TABLEDATA_DONE: ({ baseDataType }) => {
      this.#state.reloads.set(baseDataType, 'DONE');
      this.emit(this.events.RELOAD_BASEDATA_DONE, baseDataType);
    },
    RELOAD_TABLEDATA_FAILED: ({ baseDataType, error }) => {
      this.#state.reloads.set(baseDataType, 'NONE');
      const message = errorText(error, 'RELOAD_TABLEDATA_FAILED');
      this.emit(this.events.RELOAD_BASEDATA_FAILED, message, baseDataType);
    },

    FETCH_WAREHOUSE_LIST_DONE: (warehouses) => {
      this.#state.warehouses = warehouses;
    },
    FETCH_SERVICEFACILITY_LIST_DONE: (facilities) => {
      this.#state.serviceFacilities = facilities;
    },
  };
}
export const BaseDataStore = new BaseData();
