import { WarehouseType } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { zelk } from 'tavrin-common/core/zelk';
import { MaterialStore } from 'tavrin-common/stores/MaterialStore';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { text } from 'tavrin-common/ui/kit/text';

const { VanWarehouse, ReferenceWarehouse, MainWarehouse, OtherTechWarehouse, NonStockItem, ItemMaster } =
  WarehouseType;

/** Each kind of warehouse: its label, and the name of its check box. */
export const WAREHOUSES = {
  [VanWarehouse]: {
    label: ['Label_VanWarehouse', 'Van Warehouse'],
    box: 'vanWarehouseCheckbox',
  },
  [ReferenceWarehouse]: {
    label: ['Label_RefWarehouse', 'Reference Warehouse'],
    box: 'refWarehouseCheckbox',
  },
  [MainWarehouse]: {
    label: ['Label_MainWarehouse', 'Main Warehouse'],
    box: 'mainWarehouseCheckbox',
  },
  [OtherTechWarehouse]: {
    label: ['Label_OtherTechWarehouse', "Other Technician's Warehouse"],
    box: 'otherWarehouseCheckbox',
  },
  [NonStockItem]: {
    label: ['Label_NonStockItems', 'Non-stock Items'],
    box: 'nonStockWarehouseCheckbox',
  },
  [ItemMaster]: {
    label: ['Label_ItemMaster', 'Item Master'],
    box: 'itemMasterCheckbox',
  },
} as const;

export function warehouseLabel(type: WarehouseType): string {
  const [key, fallback] = WAREHOUSES[type].label;
  return text(key, fallback);
}

/** Whether the organisation decides which warehouses are offered. The ticks are then kept on the device. */
export const isAccessControlled = (): boolean => IsFeatureEnabled('AuthorizedWarehouseAccessControl');

/** The kinds of warehouse that the technician is offered, in the order of the check boxes and tabs. */
export function offeredWarehouses(): readonly WarehouseType[] {
  if (!isAccessControlled()) return MaterialStore.getAllWarehouses();
  const { vanWarehouseID, referenceWarehouseID } = MaterialStore.warehouseIDs;
  return MaterialStore.getOrderedWarehouses().filter(
    (type) =>
      (type !== VanWarehouse || vanWarehouseID) && (type !== ReferenceWarehouse || referenceWarehouseID),
  );
}

/** The kinds that are offered and shown as ticked: each has a tab in the results. */
export const chosenWarehouses = (): readonly WarehouseType[] =>
  offeredWarehouses().filter((type) => checkBoxOf(type, zelk.isServerUsable()).isTicked);

/** Selects the first tab, once the selected one has gone with its tick or with the network. */
export function selectOfferedTab(): void {
  const [first, ...others] = chosenWarehouses();
  const { selectedTabIndex } = MaterialStore;
  if (first !== undefined && ![first, ...others].includes(selectedTabIndex))
    MaterialStore.choose({ selectedTabIndex: first });
}

/** Whether only the server can search the warehouses of that kind. */
export const isSearchedOnline = (type: WarehouseType): boolean =>
  MaterialStore.getOnlineItemSearchWarehouses().includes(type);

/** How the check box of a kind is shown. What only the server can search is off while there is none. */
export function checkBoxOf(
  type: WarehouseType,
  isOnline: boolean,
): { isTicked: boolean; isEditable: boolean } {
  const isReachable = isOnline || !isSearchedOnline(type);
  const isAllowed: Partial<Record<WarehouseType, boolean>> = {
    [VanWarehouse]: false,
    [ReferenceWarehouse]: false,
    [MainWarehouse]: isAccessControlled() || SettingsStore.getMainTechWarehouse(),
    [OtherTechWarehouse]: isAccessControlled() || SettingsStore.getOtherTechWarehouse(),
  };
  return {
    isTicked: isReachable && MaterialStore.checkedWarehouses.has(type),
    isEditable: isReachable && (isAllowed[type] ?? true),
  };
}

/** Whether the technician can have more kinds of warehouse searched than those that are ticked. */
export const canChooseMore = (isOnline: boolean): boolean =>
  offeredWarehouses().some((type) => {
    const { isTicked, isEditable } = checkBoxOf(type, isOnline);
    return isEditable && !isTicked;
  });

/** Brings the ticks into line with the network, when the screen opens and at each change. */
export function followNetwork(isOnline: boolean): void {
  if (isAccessControlled()) MaterialStore.setLocalStorageAsStoreValues();
  else if (isOnline)
    MaterialStore.checkWarehouse(
      ReferenceWarehouse,
      Boolean(MaterialStore.warehouseIDs.referenceWarehouseID),
    );
  else MaterialStore.clearWarehouseDropdownWhenOffline();
}
