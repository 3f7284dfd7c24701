import { FeatureConstants, WarehouseType } from '../common/constants';
import { IsFeatureEnabled } from '../common/facts/features';
import type { EntityMap, EntityRecord } from '../common/records/uploads';
import { UserLocalStorage } from '../common/storage/UserLocalStorage';
import { WarehouseSettingsLocalStorage } from '../common/storage/WarehouseSettingsLocalStorage';
import { type ActionHandlers, announce } from './handlers';
import { Store } from './Store';

type Rows = readonly EntityRecord[];
type Searched = `${'van' | 'main' | 'reference' | 'otherTech'}Warehouse` | 'itemMaster';

/** One page of rows for each kind of warehouse, with the number of all matches, or why there are none. */
export interface MaterialSearchAnswer
  extends Readonly<Record<`${Searched}Materials` | 'nonStockMaterials', Rows>> {
  readonly materialResultCount: Readonly<Record<`${Searched | 'nonStockMaterials'}Count`, number>>;
  readonly materialResultError: Readonly<Partial<Record<`${Searched | 'nonStockMaterials'}Error`, unknown>>>;
}
/** The warehouse of another technician, whose key `id` is. */
export interface OtherTechWarehouse {
  readonly id: string;
  readonly value: string;
  readonly description: string;
}

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_MATERIALS_DONE: { result: MaterialSearchAnswer; pageNumber: readonly number[] };
    FETCH_MATERIALS_FAILED: undefined;
    FETCH_OTHER_TECH_WHS_DONE: readonly OtherTechWarehouse[];
    FETCH_OTHER_TECH_WHS_FAILED: undefined;
    FETCH_MAIN_WHS_DONE: string;
    FETCH_MAIN_WHS_FAILED: undefined;
    FETCH_SERVICELINE_ENTITY_DONE: EntityRecord;
    FETCH_SERVICELINE_ENTITY_FAILED: undefined;
    FETCH_MATERIALADDRESS_DONE: EntityRecord;
    FETCH_WAREHOUSE_IDENTIFIER_DONE: Rows;
    SAVE_SERVICELINE_TO_CART_DONE: EntityMap;
    REMOVE_CART_MATERIAL: readonly EntityMap[];
    /** One page. */
    GET_CART_MATERIALS: unknown;
    SHOW_CART: boolean;
    SHOW_CART_PREVIEW: boolean;
    EMPTY_MESSAGE_RESET_MATERIAL_SEARCH: undefined;
    REFRESH_MATERIAL_VIEW: undefined;
  }
}

const ALL = Object.values(WarehouseType);
const FIRST_PAGES: readonly number[] = ALL.map(() => 1);
const NO_WAREHOUSES = {
  vanWarehouseID: '' as string | undefined,
  referenceWarehouseID: '' as string | undefined,
  mainFacilityWarehouseID: '',
  otherWarehouseID: '',
};

/** What a technician searches for, finds and puts into the cart. The screens write most fields themselves. */
class Material extends Store {
  serviceAssignmentId = '';
  /** Of the list that the search was opened from. */
  filterGroupId = '';

  // The search
  /** One search or one fetch of the template at a time. */
  isFetchingRecords = false;
  searchBarValue = '';
  results: MaterialSearchAnswer | null = null;
  selectedTabIndex: WarehouseType = WarehouseType.VanWarehouse;
  /** By kind of warehouse. */
  pageNumber = FIRST_PAGES;

  // Where it looks
  checkedWarehouses: ReadonlySet<WarehouseType> = new Set();
  warehouseIDs = NO_WAREHOUSES;
  /** Whose warehouse the other one is. */
  otherWarehouseTechnicianID = '';
  otherTechWhsList: readonly OtherTechWarehouse[] = [];
  warehouseIdentifierList: Rows = [];

  // The cart
  cartMaterials: readonly EntityMap[] = [];
  cartPageNumber = 1;
  /** An empty line, from which those of the cart are made. */
  serviceLineTemplate: EntityRecord = {};
  /** The row that is being added, with what the technician chose for it. */
  currentRowData: EntityRecord = {};
  /** Where the material is delivered. */
  materialAddress: EntityRecord = {};

  constructor() {
    super();
    this.#chooseWarehouses();
  }

  checkWarehouse(type: WarehouseType, isChecked: boolean): void {
    const others = [...this.checkedWarehouses].filter((other) => other !== type);
    this.checkedWarehouses = new Set(isChecked ? [...others, type] : others);
  }
  getAllWarehouses(): readonly WarehouseType[] {
    return ALL;
  }
  /** Those that the server searches. */
  getOnlineItemSearchWarehouses(): readonly WarehouseType[] {
    const { ReferenceWarehouse, MainWarehouse, OtherTechWarehouse, ItemMaster } = WarehouseType;
    return [ReferenceWarehouse, MainWarehouse, OtherTechWarehouse, ItemMaster];
  }
  setStaticValuesAsStoreValues(): void {
    this.checkedWarehouses = new Set([WarehouseType.VanWarehouse]);
    this.warehouseIDs = NO_WAREHOUSES;
    this.otherWarehouseTechnicianID = '';
  }
  /** The technician's own choices. */
  setLocalStorageAsStoreValues(): void {
    const user = UserLocalStorage.crmUser.get();
    this.checkedWarehouses = new Set(WarehouseSettingsLocalStorage.getFilteredWarehousesChecked());
    this.warehouseIDs = {
      ...this.warehouseIDs,
      vanWarehouseID: user?.WarehouseID,
      referenceWarehouseID: user?.RefWarehouseID,
      otherWarehouseID: WarehouseSettingsLocalStorage.otherWarehouseId.get(),
    };
    this.otherWarehouseTechnicianID = WarehouseSettingsLocalStorage.otherWarehouseTechnicianId.get();
  }
  /** Other warehouses are on the server. */
  clearWarehouseDropdownWhenOffline(): void {
    const { VanWarehouse, NonStockItem, ItemMaster } = WarehouseType;
    const kept = [NonStockItem, ItemMaster].filter((type) => this.checkedWarehouses.has(type));
    this.checkedWarehouses = new Set([VanWarehouse, ...kept]);
    this.warehouseIDs = { ...this.warehouseIDs, otherWarehouseID: '' };
    this.otherWarehouseTechnicianID = '';
  }

  startFetchingRecords(): void {
    this.isFetchingRecords = true;
  }
  resetPageNumberAndTabIndex(): void {
    const isOrdered = IsFeatureEnabled(FeatureConstants.DefineWarehouseListOrder);
    const [first] = isOrdered ? WarehouseSettingsLocalStorage.getWarehouseOrderedList() : [];
    this.pageNumber = FIRST_PAGES;
    this.selectedTabIndex = first ?? WarehouseType.VanWarehouse;
  }
  /** The search ends; the cart stays. */
  clearMaterialStore(): void {
    this.#chooseWarehouses();
    this.isFetchingRecords = false;
    this.searchBarValue = '';
    this.results = null;
    this.selectedTabIndex = WarehouseType.VanWarehouse;
    this.pageNumber = FIRST_PAGES;
    this.otherTechWhsList = [];
    this.warehouseIdentifierList = [];
    this.cartPageNumber = 1;
    this.currentRowData = {};
    this.materialAddress = {};
  }
  clearCartContent(): void {
    this.cartMaterials = [];
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_MATERIALS_DONE: ({ result, pageNumber }) => {
      this.isFetchingRecords = false;
      this.results = result;
      this.pageNumber = pageNumber;
      this.emitChange({ event: 'FETCH_MATERIALS_DONE', data: result });
    },
    FETCH_MATERIALS_FAILED: () => {
      this.isFetchingRecords = false;
      this.results = null;
      this.emitChange({ event: 'FETCH_MATERIALS_FAILED' });
    },
    FETCH_OTHER_TECH_WHS_DONE: (warehouses) => {
      this.otherTechWhsList = warehouses;
      this.emitChange({ event: 'FETCH_OTHER_TECH_WHS_DONE', data: warehouses });
    },
    FETCH_OTHER_TECH_WHS_FAILED: () => {
      this.otherTechWhsList = [];
      this.emitChange({ event: 'FETCH_OTHER_TECH_WHS_FAILED' });
    },
    FETCH_MAIN_WHS_DONE: (id) => this.#setMainWarehouse('FETCH_MAIN_WHS_DONE', id),
    FETCH_MAIN_WHS_FAILED: () => this.#setMainWarehouse('FETCH_MAIN_WHS_FAILED', ''),
    FETCH_WAREHOUSE_IDENTIFIER_DONE: (identifiers) => {
      this.warehouseIdentifierList = identifiers;
    },

    FETCH_SERVICELINE_ENTITY_DONE: (line) => this.#setTemplate('FETCH_SERVICELINE_ENTITY_DONE', line),
    FETCH_SERVICELINE_ENTITY_FAILED: () => this.#setTemplate('FETCH_SERVICELINE_ENTITY_FAILED', {}),
    FETCH_MATERIALADDRESS_DONE: (address) => {
      this.materialAddress = address;
    },
    SAVE_SERVICELINE_TO_CART_DONE: (entry) => {
      this.cartMaterials = [...this.cartMaterials, entry];
      this.emitChange({ event: 'SAVE_SERVICELINE_TO_CART_DONE', data: entry });
    },
    REMOVE_CART_MATERIAL: (cart) => {
      this.cartMaterials = cart;
      this.emitChange({ event: 'REMOVE_CART_MATERIAL', data: cart });
    },
    ...announce(this, 'SHOW_CART', 'SHOW_CART_PREVIEW', 'GET_CART_MATERIALS'),
    ...announce(this, 'EMPTY_MESSAGE_RESET_MATERIAL_SEARCH', 'REFRESH_MATERIAL_VIEW'),
  };

  #chooseWarehouses(): void {
    this.setStaticValuesAsStoreValues();
    if (IsFeatureEnabled(FeatureConstants.AuthorizedWarehouseAccessControl))
      this.setLocalStorageAsStoreValues();
  }
  #setMainWarehouse(event: string, mainFacilityWarehouseID: string): void {
    this.warehouseIDs = { ...this.warehouseIDs, mainFacilityWarehouseID };
    this.emitChange({ event, data: mainFacilityWarehouseID });
  }
  #setTemplate(event: string, line: EntityRecord): void {
    this.isFetchingRecords = false;
    this.serviceLineTemplate = line;
    this.emitChange({ event, data: line });
  }
}
export const MaterialStore = new Material();
