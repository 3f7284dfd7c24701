import { typedEntries } from '../common/cache/typedEntries';
import { FeatureConstants, WarehouseType } from '../common/constants';
import { IsFeatureEnabled } from '../common/facts/features';
import type { EntityMap, EntityRecord, EntriesPlace, TypedEntries } from '../common/records/uploads';
import { UserLocalStorage } from '../common/storage/UserLocalStorage';
import { WarehouseSettingsLocalStorage } from '../common/storage/WarehouseSettingsLocalStorage';
import { SettingsStore } from './SettingsStore';
import { type ActionHandlers, type Relayed, Store } from './Store';

type Rows = readonly EntityRecord[];

/** How the answer of a search calls what it has found in each kind of warehouse. */
export const ANSWER_NAMES = {
  [WarehouseType.VanWarehouse]: { rows: 'vanWarehouseMaterials', stem: 'vanWarehouse' },
  [WarehouseType.ReferenceWarehouse]: { rows: 'referenceWarehouseMaterials', stem: 'referenceWarehouse' },
  [WarehouseType.MainWarehouse]: { rows: 'mainWarehouseMaterials', stem: 'mainWarehouse' },
  [WarehouseType.OtherTechWarehouse]: { rows: 'otherTechWarehouseMaterials', stem: 'otherTechWarehouse' },
  [WarehouseType.NonStockItem]: { rows: 'nonStockMaterials', stem: 'nonStockMaterials' },
  [WarehouseType.ItemMaster]: { rows: 'itemMasterMaterials', stem: 'itemMaster' },
} as const;
type Names = (typeof ANSWER_NAMES)[WarehouseType];

/**
 * One page of rows for each kind of warehouse, with the number of all matches, or why there are none. A kind that was not
 * searched has neither rows nor a number.
 */
export interface MaterialSearchAnswer extends Readonly<Partial<Record<Names['rows'], Rows>>> {
  readonly materialResultCount: Readonly<Partial<Record<`${Names['stem']}Count`, number>>>;
  readonly materialResultError: Readonly<Partial<Record<`${Names['stem']}Error`, unknown>>>;
}
/** Lays what was found in some kinds of warehouse over what an earlier search has found. */
export const joinAnswers = (
  earlier: MaterialSearchAnswer | null,
  found: MaterialSearchAnswer,
): MaterialSearchAnswer => ({
  ...earlier,
  ...found,
  materialResultCount: { ...earlier?.materialResultCount, ...found.materialResultCount },
  materialResultError: { ...earlier?.materialResultError, ...found.materialResultError },
});

const OTHER_NOT_SEARCHED: MaterialSearchAnswer = {
  otherTechWarehouseMaterials: undefined,
  materialResultCount: { otherTechWarehouseCount: undefined },
  materialResultError: { otherTechWarehouseError: undefined },
};

/** The warehouse of another technician, whose key `id` is. */
export interface OtherTechWarehouse {
  readonly id: string;
  readonly value: string;
  readonly description: string;
}

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    MATERIALS_FOUND: { type: WarehouseType; found: MaterialSearchAnswer };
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
    GET_CART_MATERIALS: readonly EntityMap[];
    SHOW_CART: boolean;
    SHOW_CART_PREVIEW: boolean;
    EMPTY_MESSAGE_RESET_MATERIAL_SEARCH: undefined;
    REFRESH_MATERIAL_VIEW: undefined;
  }
}

const ALL = Object.values(WarehouseType);
const FIRST_PAGES: readonly number[] = ALL.map(() => 1);
const NONE: ReadonlySet<WarehouseType> = new Set();
const NO_WAREHOUSES = {
  vanWarehouseID: '' as string | undefined,
  referenceWarehouseID: '' as string | undefined,
  mainFacilityWarehouseID: '',
  otherWarehouseID: '',
};

const empty = () => ({
  serviceAssignmentId: '',
  /** The id of the list that the search was opened from. */
  filterGroupId: '',
  // The search
  /** The template is on its way. */
  isFetchingRecords: false,
  searchBarValue: '',
  /** The kinds of warehouse that have not answered yet. */
  awaited: NONE,
  results: null as MaterialSearchAnswer | null,
  selectedTabIndex: WarehouseType.VanWarehouse as WarehouseType,
  /** The page shown for each kind of warehouse. */
  pageNumber: FIRST_PAGES,
  // Where it looks
  checkedWarehouses: new Set([WarehouseType.VanWarehouse]) as ReadonlySet<WarehouseType>,
  warehouseIDs: NO_WAREHOUSES,
  /** The id of the technician who has the other warehouse. */
  otherWarehouseTechnicianID: '',
  otherTechWhsList: [] as readonly OtherTechWarehouse[],
  warehouseIdentifierList: [] as Rows,
  // The cart
  cartMaterials: [] as readonly EntityMap[],
  cartPageNumber: 1,
  /** An empty line, from which those of the cart are made. */
  serviceLineTemplate: {} as EntityRecord,
  /** The row that is being added, with what the technician chose for it. */
  currentRowData: {} as EntityRecord,
  /** Where the material is delivered. */
  materialAddress: {} as EntityRecord,
});
/** The fields that the technician sets on the screen. */
type Choices = Pick<
  ReturnType<typeof empty>,
  | 'searchBarValue'
  | 'selectedTabIndex'
  | 'pageNumber'
  | 'warehouseIDs'
  | 'otherWarehouseTechnicianID'
  | 'cartPageNumber'
  | 'currentRowData'
  | 'materialAddress'
>;

interface Events
  extends Relayed<
    | 'FETCH_MATERIALS_FAILED'
    | 'FETCH_OTHER_TECH_WHS_DONE'
    | 'FETCH_OTHER_TECH_WHS_FAILED'
    | 'FETCH_MAIN_WHS_DONE'
    | 'FETCH_SERVICELINE_ENTITY_DONE'
    | 'SAVE_SERVICELINE_TO_CART_DONE'
    | 'REMOVE_CART_MATERIAL'
    | 'SHOW_CART'
    | 'SHOW_CART_PREVIEW'
    | 'GET_CART_MATERIALS'
    | 'EMPTY_MESSAGE_RESET_MATERIAL_SEARCH'
    | 'REFRESH_MATERIAL_VIEW'
  > {
  FETCH_MATERIALS_DONE: MaterialSearchAnswer;
  FETCH_MAIN_WHS_FAILED: string;
  FETCH_SERVICELINE_ENTITY_FAILED: EntityRecord;
}

type Unheard =
  | 'FETCH_MAIN_WHS_DONE'
  | 'FETCH_MAIN_WHS_FAILED'
  | 'FETCH_MATERIALS_DONE'
  | 'FETCH_MATERIALS_FAILED'
  | 'FETCH_OTHER_TECH_WHS_DONE'
  | 'FETCH_OTHER_TECH_WHS_FAILED'
  | 'FETCH_SERVICELINE_ENTITY_DONE'
  | 'FETCH_SERVICELINE_ENTITY_FAILED'
  | 'GET_CART_MATERIALS'
  | 'REFRESH_MATERIAL_VIEW'
  | 'REMOVE_CART_MATERIAL'
  | 'SAVE_SERVICELINE_TO_CART_DONE';

/** What lies in a job's cart, by the keys of the lines. */
type Cart = Readonly<Record<string, EntityMap>>;
const cartOf = (serviceAssignmentId: string): EntriesPlace => [`CART ${serviceAssignmentId.toUpperCase()}`];

/** What a technician searches for, finds and puts into the cart. */
class Material extends Store<Events, Unheard> {
  readonly #state = this.hold(empty);

  get serviceAssignmentId() {
    return this.#state.serviceAssignmentId;
  }
  get filterGroupId() {
    return this.#state.filterGroupId;
  }
  get isFetchingRecords() {
    return this.#state.isFetchingRecords;
  }
  get awaited() {
    return this.#state.awaited;
  }
  get searchBarValue() {
    return this.#state.searchBarValue;
  }
  get results() {
    return this.#state.results;
  }
  get selectedTabIndex() {
    return this.#state.selectedTabIndex;
  }
  get pageNumber() {
    return this.#state.pageNumber;
  }
  get checkedWarehouses() {
    return this.#state.checkedWarehouses;
  }
  get warehouseIDs() {
    return this.#state.warehouseIDs;
  }
  get otherWarehouseTechnicianID() {
    return this.#state.otherWarehouseTechnicianID;
  }
  get otherTechWhsList() {
    return this.#state.otherTechWhsList;
  }
  get warehouseIdentifierList() {
    return this.#state.warehouseIdentifierList;
  }
  get cartMaterials() {
    return this.#state.cartMaterials;
  }
  get cartPageNumber() {
    return this.#state.cartPageNumber;
  }
  get serviceLineTemplate() {
    return this.#state.serviceLineTemplate;
  }
  get currentRowData() {
    return this.#state.currentRowData;
  }
  get materialAddress() {
    return this.#state.materialAddress;
  }

  constructor() {
    super();
    this.#chooseWarehouses();
  }

  /** The search opens for this job, with what lies in its cart. */
  setServiceAssignmentId(serviceAssignmentId: string): void {
    const cartMaterials = Object.values(typedEntries.read<Cart>(cartOf(serviceAssignmentId)) ?? {});
    this.#state.set({ serviceAssignmentId, cartMaterials });
  }
  setFilterGroupId(filterGroupId: string): void {
    this.#state.set({ filterGroupId });
  }
  choose(choices: Partial<Choices>): void {
    const { warehouseIDs, results } = this.#state;
    const { otherWarehouseID = warehouseIDs.otherWarehouseID } = choices.warehouseIDs ?? {};
    this.#state.set(choices);
    if (otherWarehouseID === warehouseIDs.otherWarehouseID) return;
    // Nobody has looked yet into the warehouse of another technician.
    this.#state.set({ awaited: this.#without(WarehouseType.OtherTechWarehouse) });
    if (results) this.#state.set({ results: joinAnswers(results, OTHER_NOT_SEARCHED) });
  }
  #without(answered: WarehouseType): ReadonlySet<WarehouseType> {
    return new Set([...this.#state.awaited].filter((type) => type !== answered));
  }

  checkWarehouse(type: WarehouseType, isChecked: boolean): void {
    const others = [...this.#state.checkedWarehouses].filter((other) => other !== type);
    this.#state.set({ checkedWarehouses: new Set(isChecked ? [...others, type] : others) });
  }
  getAllWarehouses(): readonly WarehouseType[] {
    return ALL;
  }
  /** The kinds of warehouse that the server searches. */
  getOnlineItemSearchWarehouses(): readonly WarehouseType[] {
    const { ReferenceWarehouse, MainWarehouse, OtherTechWarehouse, ItemMaster } = WarehouseType;
    return [ReferenceWarehouse, MainWarehouse, OtherTechWarehouse, ItemMaster];
  }
  setStaticValuesAsStoreValues(): void {
    this.#state.reset('checkedWarehouses', 'warehouseIDs', 'otherWarehouseTechnicianID');
  }
  /** The technician's own choices. */
  setLocalStorageAsStoreValues(): void {
    const user = UserLocalStorage.crmUser.get();
    this.#state.set({
      checkedWarehouses: new Set(WarehouseSettingsLocalStorage.getFilteredWarehousesChecked()),
      warehouseIDs: {
        ...this.#state.warehouseIDs,
        vanWarehouseID: user?.WarehouseID,
        referenceWarehouseID: user?.RefWarehouseID,
        otherWarehouseID: WarehouseSettingsLocalStorage.otherWarehouseId.get(),
      },
      otherWarehouseTechnicianID: WarehouseSettingsLocalStorage.otherWarehouseTechnicianId.get(),
    });
  }
  /** Falls back to the van when offline, since only the server knows the other warehouses. */
  clearWarehouseDropdownWhenOffline(): void {
    const { VanWarehouse, NonStockItem, ItemMaster } = WarehouseType;
    const kept = [NonStockItem, ItemMaster].filter((type) => this.#state.checkedWarehouses.has(type));
    this.#state.set({
      checkedWarehouses: new Set([VanWarehouse, ...kept]),
      warehouseIDs: { ...this.#state.warehouseIDs, otherWarehouseID: '' },
      otherWarehouseTechnicianID: '',
    });
  }

  startFetchingRecords(): void {
    this.#state.set({ isFetchingRecords: true });
  }
  /** Awaits these kinds of warehouse, on the pages that are asked for. The others keep what they have found. */
  startSearch(types: readonly WarehouseType[], pageNumber: readonly number[]): void {
    this.#state.set({ awaited: new Set([...this.#state.awaited, ...types]), pageNumber });
  }
  /** The kinds of warehouse that the organisation shows, in the technician's own order where he may choose one. */
  getOrderedWarehouses(): readonly WarehouseType[] {
    const isControlled = IsFeatureEnabled(FeatureConstants.AuthorizedWarehouseAccessControl);
    const shown = isControlled ? SettingsStore.getShownWarehouseList() : ALL;
    if (!IsFeatureEnabled(FeatureConstants.DefineWarehouseListOrder)) return shown;
    const order = WarehouseSettingsLocalStorage.getWarehouseOrderedList();
    return [
      ...order.filter((type) => shown.includes(type)),
      ...shown.filter((type) => !order.includes(type)),
    ];
  }
  resetPageNumberAndTabIndex(): void {
    const isOrdered = IsFeatureEnabled(FeatureConstants.DefineWarehouseListOrder);
    const [first] = isOrdered ? this.getOrderedWarehouses() : [];
    this.#state.set({ pageNumber: FIRST_PAGES, selectedTabIndex: first ?? WarehouseType.VanWarehouse });
  }
  /** The search ends; the cart stays. */
  clearMaterialStore(): void {
    this.#chooseWarehouses();
    this.#state.reset('isFetchingRecords', 'awaited', 'searchBarValue', 'results');
    this.#state.reset('selectedTabIndex', 'pageNumber');
    this.#state.reset('otherTechWhsList', 'warehouseIdentifierList');
    this.#state.reset('cartPageNumber', 'currentRowData', 'materialAddress');
  }
  /** `Qty` may be what is half typed: the screen checks it before the cart is saved. */
  setCartQuantity(primaryKey: string, Qty: number | string): void {
    const cartMaterials = this.#state.cartMaterials.map((entry) =>
      entry.ServiceLine?.PrimaryKey === primaryKey
        ? { ...entry, ServiceLine: { ...entry.ServiceLine, Qty } }
        : entry,
    );
    this.#setCart(cartMaterials);
  }
  clearCartContent(): void {
    this.#setCart([]);
  }
  /** The search has closed. The cart stays with its job. */
  closeCart(): void {
    this.#state.reset('cartMaterials');
  }
  /** Gives what is kept of the cart's entry, which ends once its line is written. */
  typedOf(entry: EntityMap): TypedEntries {
    return {
      place: cartOf(this.#state.serviceAssignmentId),
      entries: { [String(entry.ServiceLine?.PrimaryKey)]: entry },
    };
  }
  #setCart(cartMaterials: readonly EntityMap[]): void {
    this.#state.set({ cartMaterials });
    const cart = cartMaterials.map((entry): [string, EntityMap] => [
      String(entry.ServiceLine?.PrimaryKey),
      entry,
    ]);
    typedEntries.write(cartOf(this.#state.serviceAssignmentId), Object.fromEntries(cart));
  }

  protected override readonly handlers: ActionHandlers = {
    MATERIALS_FOUND: ({ type, found }) => {
      const { awaited, results } = this.#state;
      if (awaited.has(type))
        this.#state.set({ awaited: this.#without(type), results: joinAnswers(results, found) });
    },
    FETCH_MATERIALS_DONE: ({ result }) => this.emit('FETCH_MATERIALS_DONE', result),
    FETCH_MATERIALS_FAILED: () => {
      this.#state.set({ awaited: NONE, results: null });
      this.emit('FETCH_MATERIALS_FAILED');
    },
    FETCH_OTHER_TECH_WHS_DONE: (warehouses) => {
      this.#state.set({ otherTechWhsList: warehouses });
      this.emit('FETCH_OTHER_TECH_WHS_DONE', warehouses);
    },
    FETCH_OTHER_TECH_WHS_FAILED: () => {
      this.#state.set({ otherTechWhsList: [] });
      this.emit('FETCH_OTHER_TECH_WHS_FAILED');
    },
    FETCH_MAIN_WHS_DONE: (id) => this.#setMainWarehouse('FETCH_MAIN_WHS_DONE', id),
    FETCH_MAIN_WHS_FAILED: () => this.#setMainWarehouse('FETCH_MAIN_WHS_FAILED', ''),
    FETCH_WAREHOUSE_IDENTIFIER_DONE: (identifiers) => {
      this.#state.set({ warehouseIdentifierList: identifiers });
    },

    FETCH_SERVICELINE_ENTITY_DONE: (line) => this.#setTemplate('FETCH_SERVICELINE_ENTITY_DONE', line),
    FETCH_SERVICELINE_ENTITY_FAILED: () => this.#setTemplate('FETCH_SERVICELINE_ENTITY_FAILED', {}),
    FETCH_MATERIALADDRESS_DONE: (address) => {
      this.#state.set({ materialAddress: address });
    },
    SAVE_SERVICELINE_TO_CART_DONE: (entry) => {
      this.#setCart([...this.#state.cartMaterials, entry]);
      this.emit('SAVE_SERVICELINE_TO_CART_DONE', entry);
    },
    REMOVE_CART_MATERIAL: (cart) => {
      this.#setCart(cart);
      this.emit('REMOVE_CART_MATERIAL', cart);
    },
    ...this.relay('SHOW_CART', 'SHOW_CART_PREVIEW', 'GET_CART_MATERIALS'),
    ...this.relay('EMPTY_MESSAGE_RESET_MATERIAL_SEARCH', 'REFRESH_MATERIAL_VIEW'),
  };

  #chooseWarehouses(): void {
    this.setStaticValuesAsStoreValues();
    if (IsFeatureEnabled(FeatureConstants.AuthorizedWarehouseAccessControl))
      this.setLocalStorageAsStoreValues();
  }
  #setMainWarehouse(event: `FETCH_MAIN_WHS_${'DONE' | 'FAILED'}`, mainFacilityWarehouseID: string): void {
    this.#state.set({ warehouseIDs: { ...this.#state.warehouseIDs, mainFacilityWarehouseID } });
    this.emit(event, mainFacilityWarehouseID);
  }
  #setTemplate(event: `FETCH_SERVICELINE_ENTITY_${'DONE' | 'FAILED'}`, line: EntityRecord): void {
    this.#state.set({ isFetchingRecords: false, serviceLineTemplate: line });
    this.emit(event, line);
  }
}
export const MaterialStore = new Material();
