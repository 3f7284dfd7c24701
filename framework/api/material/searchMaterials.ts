import { WarehouseType } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { messageOf } from '../../core/messageOf';
import { type MaterialPage, MaterialSearchService } from '../../services/MaterialSearchService';
import { type MaterialSearchAnswer, MaterialStore } from '../../stores/MaterialStore';
import {
  getNonStockMaterialCount,
  getNonStockMaterials,
  getVanWarehouseMaterialCount,
  getVanWarehouseMaterials,
} from './localMaterials';

/** One page of what a place has found. A place that could not be searched has found nothing, and says why. */
export interface Found extends MaterialPage {
  readonly Error?: unknown;
}

const NOTHING: Found = { Total: 0, ItemList: [] };

export const getOffsetValue = (pageNumber: number, pageSize: number): number =>
  Math.max(0, pageNumber - 1) * pageSize;

/** Drops the blanks and line ends that a keyboard or a scanner leaves around a text. */
export const parseOnlineSearchText = (text: string): string => text.trim();

async function search(failureText: string, read: () => Promise<MaterialPage>): Promise<Found> {
  try {
    const page = await read();
    return page?.ItemList?.length ? page : NOTHING;
  } catch (error) {
    LoggerUtils.error(`${failureText} ${messageOf(error)}`);
    return { ...NOTHING, Error: error };
  }
}

export async function searchMaterialOnline(
  searchText: string,
  pageNumber: number,
  pageSize: number,
  warehouseId: string | undefined,
  isChecked: boolean,
): Promise<Found> {
  if (!isChecked || !warehouseId) return NOTHING;
  const text = parseOnlineSearchText(searchText);
  return search(
    `[MaterialAPI - searchMaterialOnline] Error encountered when searching material with warehouseID: ${warehouseId}`,
    () => MaterialSearchService.searchMaterialByWarehouse(text, pageNumber, pageSize, warehouseId),
  );
}

export async function searchItemMasterOnline(
  searchText: string,
  pageNumber: number,
  pageSize: number,
  isChecked: boolean,
): Promise<Found> {
  if (!isChecked) return NOTHING;
  return search('[MaterialAPI - searchItemMasterOnline] Error encountered when searching item master:', () =>
    MaterialSearchService.searchItemMaster(parseOnlineSearchText(searchText), pageNumber, pageSize),
  );
}

/** Searches all six places at once, each on its own page: `pageNumbers` goes by `WarehouseType`. Never rejects. */
export async function fetchMaterials(
  searchText = '',
  pageNumbers: readonly number[] = [],
  pageSize = 10,
): Promise<MaterialSearchAnswer> {
  const { checkedWarehouses: checked, warehouseIDs: ids } = MaterialStore;
  const pageOf = (type: WarehouseType): number => pageNumbers[type] ?? 1;
  const onDevice = (
    type: WarehouseType,
    readRows: typeof getNonStockMaterials,
    count: typeof getNonStockMaterialCount,
  ) =>
    search('[MaterialAPI - fetchMaterials] Error encountered when searching the base data:', async () => {
      const offset = getOffsetValue(pageOf(type), pageSize);
      const [ItemList, Total] = await Promise.all([
        readRows(searchText, pageSize, offset),
        count(searchText),
      ]);
      return { ItemList, Total };
    });
  const onServer = (type: WarehouseType, warehouseId: string | undefined) =>
    searchMaterialOnline(searchText, pageOf(type), pageSize, warehouseId, checked.has(type));

  const { ItemMaster } = WarehouseType;
  const [van, nonStock, main, otherTech, reference, itemMaster] = await Promise.all([
    onDevice(WarehouseType.VanWarehouse, getVanWarehouseMaterials, getVanWarehouseMaterialCount),
    onDevice(WarehouseType.NonStockItem, getNonStockMaterials, getNonStockMaterialCount),
    onServer(WarehouseType.MainWarehouse, ids.mainFacilityWarehouseID),
    onServer(WarehouseType.OtherTechWarehouse, ids.otherWarehouseID),
    onServer(WarehouseType.ReferenceWarehouse, ids.referenceWarehouseID),
    searchItemMasterOnline(searchText, pageOf(ItemMaster), pageSize, checked.has(ItemMaster)),
  ]);
  return {
    materialResultError: {
      vanWarehouseError: van.Error,
      nonStockMaterialsError: nonStock.Error,
      mainWarehouseError: main.Error,
      referenceWarehouseError: reference.Error,
      otherTechWarehouseError: otherTech.Error,
      itemMasterError: itemMaster.Error,
    },
    materialResultCount: {
      vanWarehouseCount: van.Total,
      nonStockMaterialsCount: nonStock.Total,
      mainWarehouseCount: main.Total,
      referenceWarehouseCount: reference.Total,
      otherTechWarehouseCount: otherTech.Total,
      itemMasterCount: itemMaster.Total,
    },
    vanWarehouseMaterials: van.ItemList,
    nonStockMaterials: nonStock.ItemList,
    mainWarehouseMaterials: main.ItemList,
    otherTechWarehouseMaterials: otherTech.ItemList,
    referenceWarehouseMaterials: reference.ItemList,
    itemMasterMaterials: itemMaster.ItemList,
  };
}
