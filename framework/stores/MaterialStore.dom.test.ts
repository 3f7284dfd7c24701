/*
 * Drives the shared MaterialStore through real dispatches and saved warehouse settings, then reads
 * its getters. The store is one instance for all tests here, so each relies on the cleanup after
 * the one before.
 */
import { afterEach, expect, it } from 'vitest';
import { FeatureConstants, WarehouseType } from '../common/constants';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { WarehouseSettingsLocalStorage } from '../common/storage/WarehouseSettingsLocalStorage';
import { MaterialStore } from './MaterialStore';

const { VanWarehouse, MainWarehouse, NonStockItem, ItemMaster } = WarehouseType;
const enable = (...ids: string[]) =>
  dispatch('GET_FEATURE_LIST_SUCCESS', {
    featureList: ids.map((FeatureID) => ({ FeatureID, Enabled: true })),
  });
// No name is taken from this module: only loading it matters, before the first feature list is
// dispatched.
await import('./FeatureStore');
afterEach(() => {
  localStorage.clear();
  // Comes before the store is cleared, because clearing chooses the warehouses anew and asks for
  // the access feature. The cart survives both steps.
  enable();
  MaterialStore.clearMaterialStore();
});

it('the technician finds the own choice of warehouses again where the feature allows it', () => {
  WarehouseSettingsLocalStorage.updateWarehousesChecked(MainWarehouse, true);
  WarehouseSettingsLocalStorage.otherWarehouseId.set('W');
  MaterialStore.clearMaterialStore();
  expect([...MaterialStore.checkedWarehouses]).toEqual([VanWarehouse]);

  enable(FeatureConstants.AuthorizedWarehouseAccessControl);
  MaterialStore.clearMaterialStore();
  expect(MaterialStore.checkedWarehouses).toContain(MainWarehouse);
  // Without a stored user the van's id is undefined, where the static default is '', so this shows
  // that the saved settings were taken.
  expect(MaterialStore.warehouseIDs).toMatchObject({ otherWarehouseID: 'W', vanWarehouseID: undefined });
});

it('offline, only what the device knows itself stays checked', () => {
  for (const type of [MainWarehouse, NonStockItem, ItemMaster]) MaterialStore.checkWarehouse(type, true);
  // Unchecked again because going offline keeps a checked ItemMaster too. Van, main and non-stock
  // are left, and only main is then dropped.
  MaterialStore.checkWarehouse(ItemMaster, false);
  MaterialStore.clearWarehouseDropdownWhenOffline();
  expect([...MaterialStore.checkedWarehouses]).toEqual([VanWarehouse, NonStockItem]);
});

it('the search begins at the first tab of the order that was chosen', () => {
  WarehouseSettingsLocalStorage.updateWarehouseOrder([ItemMaster, VanWarehouse]);
  MaterialStore.resetPageNumberAndTabIndex();
  expect(MaterialStore.selectedTabIndex).toBe(VanWarehouse);
  enable(FeatureConstants.DefineWarehouseListOrder);
  MaterialStore.resetPageNumberAndTabIndex();
  expect(MaterialStore.selectedTabIndex).toBe(ItemMaster);
});

it('a failed search makes room for the next, and the cart outlives the search', () => {
  dispatch('SAVE_SERVICELINE_TO_CART_DONE', { ServiceLine: { Qty: 1 } });
  MaterialStore.startSearch([VanWarehouse], []);
  dispatch('FETCH_MATERIALS_FAILED');
  expect(MaterialStore.awaited.size).toBe(0);
  MaterialStore.clearMaterialStore();
  expect(MaterialStore.cartMaterials).toHaveLength(1);
});

it("what was found in one technician's warehouse is not shown as another's", () => {
  const rows = [{ Product_ProductNo: 'BELT-40' }];
  const type = WarehouseType.OtherTechWarehouse;
  const found = {
    otherTechWarehouseMaterials: rows,
    materialResultCount: { otherTechWarehouseCount: 1 },
    materialResultError: {},
  };
  // MATERIALS_FOUND counts only for a kind that is awaited, so without this start the rows would
  // be ignored.
  MaterialStore.startSearch([type], MaterialStore.pageNumber);
  dispatch('MATERIALS_FOUND', { type, found });
  const choose = (otherWarehouseID: string) => {
    MaterialStore.choose({ warehouseIDs: { ...MaterialStore.warehouseIDs, otherWarehouseID } });
    return MaterialStore.results;
  };
  // '' is the id already set, so the results stay; 'W2' differs, and rows and count become
  // undefined, which means not searched, rather than 0.
  expect(choose('')?.otherTechWarehouseMaterials).toEqual(rows);
  expect(choose('W2')?.otherTechWarehouseMaterials).toBeUndefined();
  expect(MaterialStore.results?.materialResultCount.otherTechWarehouseCount).toBeUndefined();
});
