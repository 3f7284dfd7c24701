import { LocalCache } from '../../common/cache/LocalCache';
import { ServiceLineTypes } from '../../common/constants';
import { mergeEntityMaps } from '../../common/entities/entityMaps';
import type { EntityMap, EntityRecord, EntityUpload } from '../../common/records/uploads';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { MaterialStore } from '../../stores/MaterialStore';
import { SettingsStore } from '../../stores/SettingsStore';
import { changeOf } from '../assignmentRecords';
import { getOffsetValue } from './searchMaterials';
import { setupServiceLineEntity, warehouseOf } from './serviceLineEntities';

type Cart = readonly EntityMap[];

const BY_PICK_LIST = 1;

/** Line type → whether such a line is sent at once. */
const IS_SYNC_POINT: Readonly<Record<number, (line: EntityRecord) => boolean>> = {
  [ServiceLineTypes.Material_LineType_0]: ({ IssueMethod }) =>
    ParseUtils.parseInt(IssueMethod) === BY_PICK_LIST && SettingsStore.getMaterialLineWithLineType0(),
  [ServiceLineTypes.Material_LineType_1]: () => SettingsStore.getMaterialLineWithLineType1(),
  [ServiceLineTypes.Material_LineType_2]: () => SettingsStore.getMaterialLineWithLineType2(),
  [ServiceLineTypes.Material_LineType_3]: () => SettingsStore.getMaterialLineWithLineType3(),
};

/** Whether the server's settings want a change of this material line sent at once. */
export const isMaterialSyncPoint = (line: EntityRecord): boolean =>
  IS_SYNC_POINT[ParseUtils.parseInt(line.LineType)]?.(line) ?? false;

/** Builds the cart's entry for the store's current row. `entered` are the records of the form that asked for details. */
export function addMaterialToCart(entered?: EntityMap | null): EntityMap {
  const line = mergeEntityMaps(setupServiceLineEntity(), entered);
  // The form may have chosen another warehouse than that of the row.
  const entry = { ...line, Warehouse: warehouseOf(line.ServiceLine?.WarehouseID) };
  if (!entry.ServiceLineAddress?.PrimaryKey) return entry;
  return mergeEntityMaps(entry, { ServiceLineAddress: { ServiceLineID: entry.ServiceLine?.PrimaryKey } });
}

export function getCartMaterials(pageSize: number, pageNumber: number): Cart {
  const offset = getOffsetValue(pageNumber, pageSize);
  return MaterialStore.cartMaterials.slice(offset, offset + pageSize);
}

export const removeMaterialInCart = (cart: Cart, primaryKey: string): Cart =>
  cart.filter(({ ServiceLine }) => ServiceLine?.PrimaryKey !== primaryKey);

/** Makes the pending change of a cart's entry. */
export async function getMaterialEntity(entry: EntityMap): Promise<EntityUpload> {
  const { filterGroupId } = MaterialStore;
  return {
    ...changeOf('ServiceLine', entry.ServiceLine ?? {}, { filterGroupId, isNew: true }),
    entityMap: entry,
    typed: MaterialStore.typedOf(entry),
    isBeingQueued: isMaterialSyncPoint(entry.ServiceLine ?? {}),
  };
}

/** Keeps the cart's lines on the device, all or none, and gives the entries that it has kept. */
export async function saveMaterialLines(): Promise<Cart> {
  const cart = MaterialStore.cartMaterials;
  await LocalCache.storeEntitiesUpload(await Promise.all(cart.map(getMaterialEntity)));
  return cart;
}
