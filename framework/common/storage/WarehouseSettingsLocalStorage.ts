/*
 * Keeps which types of warehouse are ticked, in which order they come, and two ids for another
 * warehouse. A chosen order goes before the default order, which is every value of WarehouseType
 * until one is stored.
 */
import { SettingsKeys, WarehouseType } from '../constants';
import { storedJson, storedText } from './LocalStore';

type Warehouses = readonly WarehouseType[];

/** The technician cannot tick these two, so they are there from the start. */
const OWN: Warehouses = [WarehouseType.VanWarehouse, WarehouseType.ReferenceWarehouse];
const ALL: Warehouses = Object.values(WarehouseType);

/**
 * One unknown type makes the whole list count as absent. An empty list fits, so unticking
 * everything does not bring back the two own types.
 */
const isListOfTypes = (list: Warehouses | null): boolean =>
  Boolean(list?.every((type) => ALL.includes(type)));
const checked = storedJson<Warehouses>(SettingsKeys.warehousesChecked, OWN, isListOfTypes);
const order = storedJson<Warehouses | null>(SettingsKeys.warehouseOrder, null, isListOfTypes);
const defaultOrder = storedJson<Warehouses>(SettingsKeys.defaultWarehouseOrder, ALL, isListOfTypes);
const otherWarehouseId = storedText(SettingsKeys.otherWarehouseID, '');
const otherWarehouseTechnicianId = storedText(SettingsKeys.otherWarehouseTechnicianID, '');

/** Where the technician looks for material, and in which order. */
export const WarehouseSettingsLocalStorage = {
  getFilteredWarehousesChecked: checked.get,
  updateWarehousesChecked(type: WarehouseType, isChecked: boolean): void {
    // Taking the type out first avoids a repeat; ticking one that is already there moves it to the
    // end.
    const others = checked.get().filter((other) => other !== type);
    checked.set(isChecked ? [...others, type] : others);
  },
  // Only an absent order gives way to the default; an empty list that was stored is returned as it
  // is.
  getWarehouseOrderedList: (): Warehouses => order.get() ?? defaultOrder.get(),
  updateWarehouseOrder: order.set,
  otherWarehouseId,
  otherWarehouseTechnicianId,

  // This app uses nothing of what follows.
  resetWarehouseSettings(): void {
    for (const entry of [checked, order, defaultOrder, otherWarehouseId, otherWarehouseTechnicianId])
      entry.clear();
  },
};
