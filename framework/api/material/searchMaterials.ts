import { WarehouseType } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { messageOf } from '../../core/messageOf';
import { type MaterialPage, MaterialSearchService } from '../../services/MaterialSearchService';
import {
  ANSWER_NAMES,
  joinAnswers,
  type MaterialSearchAnswer,
  MaterialStore,
} from '../../stores/MaterialStore';
import {
  getNonStockMaterialCount,
  getNonStockMaterials,
  getVanWarehouseMaterialCount,
  getVanWarehouseMaterials,
} from './localMaterials';

/** One page of what a place has found. One that failed has found nothing, and says why; one that was not searched is empty. */
export interface Found extends Partial<MaterialPage> {
  readonly Error?: unknown;
}

const NOTHING: Found = { Total: 0, ItemList: [] };
const NOT_SEARCHED: Found = {};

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
    return { ItemList: [], Error: error }; // nobody knows how many there are
  }
}

export async function searchMaterialOnline(
  searchText: string,
  pageNumber: number,
  pageSize: number,
  warehouseId: string | undefined,
  isChecked: boolean,
): Promise<Found> {
  if (!isChecked || !warehouseId) return NOT_SEARCHED;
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
  if (!isChecked) return NOT_SEARCHED;
  return search('[MaterialAPI - searchItemMasterOnline] Error encountered when searching item master:', () =>
    MaterialSearchService.searchItemMaster(parseOnlineSearchText(searchText), pageNumber, pageSize),
  );
}

const searchDevice = (
  readRows: typeof getNonStockMaterials,
  count: typeof getNonStockMaterialCount,
  ...[text, page, size]: [string, number, number]
): Promise<Found> =>
  search('[MaterialAPI - fetchMaterials] Error encountered when searching the base data:', async () => {
    const [ItemList, Total] = await Promise.all([
      readRows(text, size, getOffsetValue(page, size)),
      count(text),
    ]);
    return { ItemList, Total };
  });

/** Searches one kind of warehouse. The two that lie on the device need no tick. */
function searchIn(type: WarehouseType, ...asked: [text: string, page: number, size: number]): Promise<Found> {
  const { checkedWarehouses, warehouseIDs } = MaterialStore;
  const isChecked = checkedWarehouses.has(type);
  switch (type) {
    case WarehouseType.VanWarehouse:
      return searchDevice(getVanWarehouseMaterials, getVanWarehouseMaterialCount, ...asked);
    case WarehouseType.NonStockItem:
      return searchDevice(getNonStockMaterials, getNonStockMaterialCount, ...asked);
    case WarehouseType.MainWarehouse:
      return searchMaterialOnline(...asked, warehouseIDs.mainFacilityWarehouseID, isChecked);
    case WarehouseType.OtherTechWarehouse:
      return searchMaterialOnline(...asked, warehouseIDs.otherWarehouseID, isChecked);
    case WarehouseType.ReferenceWarehouse:
      return searchMaterialOnline(...asked, warehouseIDs.referenceWarehouseID, isChecked);
    case WarehouseType.ItemMaster:
      return searchItemMasterOnline(...asked, isChecked);
  }
}

/**
 * Searches these kinds of warehouse at once, each on its own page: `pageNumbers` goes by `WarehouseType`. `onFound` hears
 * of each as soon as it has answered. Never rejects.
 */
export async function fetchMaterials(
  searchText = '',
  pageNumbers: readonly number[] = [],
  pageSize = 10,
  types = MaterialStore.getAllWarehouses(),
  onFound?: (type: WarehouseType, found: MaterialSearchAnswer) => void,
): Promise<MaterialSearchAnswer> {
  const answers = types.map(async (type): Promise<MaterialSearchAnswer> => {
    const answer = await searchIn(type, searchText, pageNumbers[type] ?? 1, pageSize);
    const { rows, stem } = ANSWER_NAMES[type];
    const found = {
      [rows]: answer.ItemList,
      materialResultCount: { [`${stem}Count`]: answer.Total },
      materialResultError: { [`${stem}Error`]: answer.Error },
    };
    onFound?.(type, found);
    return found;
  });
  return (await Promise.all(answers)).reduce(joinAnswers);
}
