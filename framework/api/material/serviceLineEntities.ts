import { TableIDs, WarehouseType } from '../../common/constants';
import type { EntityListItem, EntityMap, EntityRecord } from '../../common/records/uploads';
import { LeftPanelLocalStorage } from '../../common/storage/LeftPanelLocalStorage';
import { ServiceLineInternalNumberLocalStorage } from '../../common/storage/ServiceLineInternalNumberLocalStorage';
import { StringUtils } from '../../common/utils/StringUtils';
import { UuidGenerator } from '../../common/utils/UuidGenerator';
import { BaseDataStore } from '../../stores/BaseDataStore';
import { readEntityList } from '../../stores/detail/entityList';
import { MaterialStore } from '../../stores/MaterialStore';
import { lineAddress } from './deliveryAddress';

const NEW_IN_CART = 1;

const lineOf = (row: EntityRecord): EntityRecord => ({
  ...structuredClone(MaterialStore.serviceLineTemplate),
  PrimaryKey: UuidGenerator.generateUUID(), // the template is one for all lines
  InternalLineNumber: ServiceLineInternalNumberLocalStorage.generateNewInternalNumberForServiceLineStorage(),
  SalesPrice: row.Product_SalesPrice,
  ProductDescription: row.ProductDescription_ProductDescription,
  ProductName: row.ProductDescription_ProductName,
  ProductNo: row.Product_ProductNo,
  SerialNumber: row.ProductWarehouse_SerialNumber ?? '',
  ProductID: row.Product_ProductID,
  WarehouseID: row.ProductWarehouse_WarehouseID,
  WarehouseLocationID: row.ProductWarehouse_WarehouseLocationID,
  IssueMethod: row.ProductWarehouse_IssueMethod || '0',
  QtyBasicUnitCODE: row.Product_BasicUnitCODE,
  ServiceAssignmentID: MaterialStore.serviceAssignmentId,
  CodeGlobalCodeId: row.unitCode ?? '',
  Qty: row.qtyValue,
  LineType: row.lineTypeValue,
  ComponentPrice: null,
});

/** The record of a warehouse as lists show it. */
export function warehouseOf(WarehouseID: unknown): EntityRecord {
  const id = String(WarehouseID ?? '');
  const warehouse =
    BaseDataStore.getWarehouse(id) ??
    MaterialStore.warehouseIdentifierList.find(({ PrimaryKey }) =>
      StringUtils.equalsIgnoreCase(String(PrimaryKey), id),
    );
  return {
    WarehouseID,
    WarehouseIdentifier: warehouse?.WarehouseIdentifier ?? '',
    Name: warehouse?.Name ?? '',
  };
}

/** Builds a line for the row that is being added, with the records that lists and forms show beside it. */
function recordsOfCurrentRow(): EntityMap {
  const row = MaterialStore.currentRowData;
  const job = LeftPanelLocalStorage.serviceAssignmentData.get();
  return {
    ServiceLine: lineOf(row),
    ServiceLineAddress: {},
    Product: {
      InventoryAccounting: row.warehouseType === WarehouseType.NonStockItem ? 0 : 1,
      PrimaryKey: null,
      LotControl: row.Product_LotControl,
      SalesPriceCurrencyCODE: null,
      NumberOfPriceDecimals: row.Product_NumberOfPriceDecimals,
    },
    ProductWarehouse: {
      WarehouseID: row.ProductWarehouse_WarehouseID,
      ProductID: row.Product_ProductID,
      WarehouseLocationID: null,
      PrimaryStatus: 0,
      Status: 0,
      // An empty figure means that none is left; an item without any is not stocked.
      StockQuantity:
        row.ProductWarehouse_StockQuantity === undefined
          ? undefined
          : (row.ProductWarehouse_StockQuantity ?? ''),
    },
    Warehouse: warehouseOf(row.ProductWarehouse_WarehouseID),
    ServiceOrderHead: { OrderNumber: job?.workOrderNo ?? '' },
    ServiceAssignment: { ServiceAssignmentNumber: job?.workOrderOperationNo ?? '' },
  };
}

/** Lists the records with their tables' ids, as a form takes them. */
export const convertToEntityFormat = (entities: EntityMap): EntityListItem[] =>
  Object.entries(TableIDs).flatMap(([name, TableID]) => {
    const Value = entities[name];
    return Value ? [{ TableID, Value }] : [];
  });

/**
 * Builds the records of a new line from the store's current row. With `tables` they are for the form that asks for
 * details: a list that also has those tables, and the delivery address.
 */
export function setupServiceLineEntity(): EntityMap;
export function setupServiceLineEntity(tables: readonly EntityListItem[]): EntityListItem[];
export function setupServiceLineEntity(tables?: readonly EntityListItem[]): EntityMap | EntityListItem[] {
  const records = recordsOfCurrentRow();
  if (!tables) return records;
  return convertToEntityFormat({
    ...readEntityList(tables, null),
    ...records,
    ServiceLine: { ...records.ServiceLine, LineStatus: NEW_IN_CART },
    ServiceLineAddress: lineAddress(MaterialStore.materialAddress),
  });
}
