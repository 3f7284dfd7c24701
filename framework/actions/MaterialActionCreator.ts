import { MaterialAPI } from '../api/MaterialAPI';
import { isMaterialSyncPoint } from '../api/material/cart';
import type { WarehouseType } from '../common/constants';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { askedIn } from '../common/dispatch/visits';
import { IsFeatureEnabled } from '../common/facts/features';
import type { EntityMap } from '../common/records/uploads';
import { WarehouseSettingsLocalStorage } from '../common/storage/WarehouseSettingsLocalStorage';
import { EntityService } from '../services/EntityService';
import { MaterialStore } from '../stores/MaterialStore';
import { announce, type Outcome } from './announce';
import { LatestReads } from './LatestReads';
import { SyncPointActions } from './SyncPointActions';

/** Reads for the open job. What comes after that was left would show its material, or send it to its customer's address. */
const read = <T>(
  what: string,
  work: () => Promise<T>,
  done: (result: T) => void,
  failed?: () => void,
): Promise<Outcome<T>> => announce(`MaterialActionCreator - ${what}`, work, done, failed, askedIn('record'));

/** The last search in each kind of warehouse: older answers no longer count. */
const searches = new LatestReads('record');

/** Keeps the cart's lines and gives their number. Only what is written leaves the cart. */
const saveCart = (): Promise<Outcome<number>> =>
  announce(
    'MaterialActionCreator - saveMaterialLines',
    async () => {
      const saved = await MaterialAPI.saveMaterialLines();
      const keys = saved.map(({ ServiceLine }) => String(ServiceLine?.PrimaryKey));
      dispatch(
        'REMOVE_CART_MATERIAL',
        keys.reduce(MaterialAPI.removeMaterialInCart, MaterialStore.cartMaterials),
      );
      const urgent = saved.find(({ ServiceLine = {} }) => isMaterialSyncPoint(ServiceLine));
      SyncPointActions.uploadAtSyncPoint(urgent?.ServiceLine?.ServiceAssignmentID);
      return saved.length;
    },
    (count) => {
      if (count) dispatch('UPDATE_ENTITY_DONE', {});
      dispatch('SUCCESSFUL_SAVE_MATERIAL');
    },
    (error) => dispatch('UPDATE_ENTITY_FAILED', { error }),
  );

let runningSave: Promise<Outcome<number>> | undefined;

export const MaterialActionCreator = {
  // The search

  /** Searches all kinds of warehouse, or these. Each shows what it has found as soon as it has answered. */
  fetchMaterials(
    searchText = '',
    pageNumbers = MaterialStore.pageNumber,
    pageSize?: number,
    types = MaterialStore.getAllWarehouses(),
  ) {
    const isLatest = new Map(types.map((type) => [type, searches.begin({ key: String(type) })]));
    MaterialStore.startSearch(types, pageNumbers);
    return read(
      'fetchMaterials',
      () =>
        MaterialAPI.fetchMaterials(searchText, pageNumbers, pageSize, types, (type, found) => {
          if (isLatest.get(type)?.()) dispatch('MATERIALS_FOUND', { type, found });
        }),
      (result) => dispatch('FETCH_MATERIALS_DONE', { result, pageNumber: pageNumbers }),
      () => dispatch('FETCH_MATERIALS_FAILED'),
    );
  },
  resetMaterialSearchBar: (): void => dispatch('EMPTY_MESSAGE_RESET_MATERIAL_SEARCH'),
  refreshMaterialView: (): void => dispatch('REFRESH_MATERIAL_VIEW'),

  // Where it looks

  getOtherTechWarehouse: (technicians: readonly { readonly CRMUserID: string }[] | null) =>
    read(
      'getOtherTechWarehouse',
      () => MaterialAPI.getOtherTechWarehouseList(technicians),
      (warehouses) => dispatch('FETCH_OTHER_TECH_WHS_DONE', warehouses),
      () => dispatch('FETCH_OTHER_TECH_WHS_FAILED'),
    ),
  getMainWarehouse: (facilityId: string) =>
    read(
      'getMainWarehouse',
      () => MaterialAPI.getMainWarehouse(facilityId),
      (warehouseId) => dispatch('FETCH_MAIN_WHS_DONE', warehouseId),
    ),
  getWarehouseIdentifierList: () =>
    read(
      'getWarehouseIdentifierList - Error on fetching Warehouse Identifier:',
      MaterialAPI.getWarehouseIdentifierList,
      (identifiers) => dispatch('FETCH_WAREHOUSE_IDENTIFIER_DONE', identifiers),
      () => dispatch('FETCH_WAREHOUSE_IDENTIFIER_DONE', []),
    ),
  /** Ticks a kind of warehouse. The tick outlasts a restart only where the access to warehouses is controlled. */
  checkWarehouse(type: WarehouseType, isChecked: boolean): void {
    if (IsFeatureEnabled('AuthorizedWarehouseAccessControl'))
      WarehouseSettingsLocalStorage.updateWarehousesChecked(type, isChecked);
    MaterialStore.checkWarehouse(type, isChecked);
  },
  setOtherWarehouseID(otherWarehouseID: string): void {
    WarehouseSettingsLocalStorage.otherWarehouseId.set(otherWarehouseID);
    MaterialStore.choose({ warehouseIDs: { ...MaterialStore.warehouseIDs, otherWarehouseID } });
  },
  setOtherWarehouseTechnicianID(otherWarehouseTechnicianID: string): void {
    WarehouseSettingsLocalStorage.otherWarehouseTechnicianId.set(otherWarehouseTechnicianID);
    MaterialStore.choose({ otherWarehouseTechnicianID });
  },

  // What new lines are made of

  /** Reads the empty line, unless it is on its way. */
  async fetchServiceLineEntity(): Promise<void> {
    if (MaterialStore.isFetchingRecords) return;
    MaterialStore.startFetchingRecords();
    await read(
      'fetchServiceLineEntity',
      () => EntityService.create('ServiceLine'),
      (template) => dispatch('FETCH_SERVICELINE_ENTITY_DONE', template),
      () => dispatch('FETCH_SERVICELINE_ENTITY_FAILED'),
    );
  },
  getMaterialAddress: () =>
    read('getMaterialAddress', MaterialAPI.getMaterialAddress, (address) => {
      if (address) dispatch('FETCH_MATERIALADDRESS_DONE', address);
      else LoggerUtils.error('[MaterialActionCreator - getMaterialAddress] Address Type 7 not found');
    }),
  fetchTransactionEntity: MaterialAPI.fetchTransactionEntity,

  // The cart

  showCart: (isVisible: boolean): void => dispatch('SHOW_CART', isVisible),
  showCartPreview: (isVisible: boolean): void => dispatch('SHOW_CART_PREVIEW', isVisible),
  putIntoCart: (entry: EntityMap): void => dispatch('SAVE_SERVICELINE_TO_CART_DONE', entry),
  removeMaterialInCart: (primaryKey: string): void =>
    dispatch(
      'REMOVE_CART_MATERIAL',
      MaterialAPI.removeMaterialInCart(MaterialStore.cartMaterials, primaryKey),
    ),
  /** Saves the cart and empties it; after a failure it stays as it is. A second tap joins the save that is running. */
  saveMaterialLines(): Promise<Outcome<number>> {
    runningSave ??= saveCart().finally(() => {
      runningSave = undefined;
    });
    return runningSave;
  },

  // This app uses nothing of what follows.

  /** Adds the store's current row, with the records of the form that asked for details. */
  addMaterialToCart: (entered?: EntityMap | null): void =>
    MaterialActionCreator.putIntoCart(MaterialAPI.addMaterialToCart(entered)),
  /** Forgets the stored choices; those of the open screen stay. */
  resetStore: (): void => WarehouseSettingsLocalStorage.resetWarehouseSettings(),
  getCartMaterials: (pageSize: number, pageNumber: number): void =>
    dispatch('GET_CART_MATERIALS', MaterialAPI.getCartMaterials(pageSize, pageNumber)),
};
