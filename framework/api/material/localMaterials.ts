// The material that is found without a network: the van's stock, and items that no warehouse keeps.
import type { EntityRecord } from '../../common/records/uploads';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { type Condition, containsText } from '../../common/utils/containsText';
import { searchesFor } from '../../common/utils/findItems';
import { BaseDataDbService } from '../../services/basedata/BaseDataDbService';
import { PRODUCT_DESCRIPTION, userLanguage } from '../../stores/basedata/listQueries';
import { MaterialStore } from '../../stores/MaterialStore';

/** Where a search looks. `where` has one "?", for `value`. */
interface Place {
  readonly tables: string;
  readonly where: string;
  readonly value: unknown;
  readonly columns: readonly string[];
  readonly searched: readonly string[];
}

const ITEM_COLUMNS = [
  'Product.ProductNo',
  'Product.BasicUnitCODE',
  'Product.SalesPrice',
  'Product.LotControl',
  'Product.NumberOfPriceDecimals',
  'ProductDescription.ProductName',
  'ProductDescription.ProductDescription',
  'Code.GlobalCodeId',
];
const STOCK_COLUMNS = [
  'StockQuantity',
  'SerialNumber',
  'WarehouseID',
  'WarehouseLocationID',
  'IssueMethod',
].map((column) => `ProductWarehouse.${column}`);
const ITEM_TEXTS = [
  'Product.ProductNo',
  'ProductDescription.ProductName',
  'ProductDescription.ProductDescription',
];

const van = (): Place => ({
  tables: 'ProductWarehouse JOIN Product ON Product.PrimaryKey = ProductWarehouse.ProductID',
  where: 'ProductWarehouse.WarehouseID = ? COLLATE NOCASE', // the case of its index
  // The store knows the van only where the choice of warehouses is stored.
  value: MaterialStore.warehouseIDs.vanWarehouseID || UserLocalStorage.crmUser.get()?.WarehouseID,
  columns: [...ITEM_COLUMNS, ...STOCK_COLUMNS],
  searched: [...ITEM_TEXTS, 'ProductWarehouse.SerialNumber'],
});
/** Costs and time are kept in no warehouse either, but are no material. */
const NON_STOCK: Place = {
  tables: 'Product',
  where: 'Product.InventoryAccounting + 0 = ? AND coalesce(Product.NonMaterialType, 0) + 0 = 0',
  value: 0,
  columns: ITEM_COLUMNS,
  searched: ITEM_TEXTS,
};

/** The condition that each of these texts stands in one of the searched columns. */
function hasAll({ searched }: Place, texts: readonly string[]): Condition {
  const found = texts.map((text) => searched.map((column) => containsText(column, text)));
  return [
    found.map((columns) => `(${columns.map(([condition]) => condition).join(' OR ')})`).join(' AND '),
    ...found.flat().flatMap(([, ...values]) => values),
  ];
}
/** Finds the rows that have all words of a text, in any place. First come those that have the `whole` text as it stands. */
function matches(place: Place, text: string) {
  const whole = searchesFor(text).map((wanted) => hasAll(place, wanted));
  const [condition, ...patterns] = whole.pop() ?? [];
  return {
    from: `FROM ${place.tables} ${PRODUCT_DESCRIPTION} LEFT JOIN Code ON Code.PrimaryKey = Product.BasicUnitCODE
      WHERE ${place.where} AND ${condition}`,
    values: [userLanguage(), place.value ?? '', ...patterns],
    whole,
  };
}

/** Reads a page by item number, its columns named like those of the server's search: "Product_ProductNo". */
function readPage(place: Place, text: string, pageSize: number, offset: number): Promise<EntityRecord[]> {
  const { from, values, whole } = matches(place, text);
  const order = [...whole.map(([isWhole]) => `${isWhole} IS TRUE DESC`), ...place.searched];
  const columns = place.columns.map((column) => `${column} AS ${column.replace('.', '_')}`);
  return BaseDataDbService.query(
    `SELECT Product.PrimaryKey AS Product_ProductID, ${columns.join(', ')} ${from}
      ORDER BY ${order.join(', ')} LIMIT ? OFFSET ?`,
    [...values, ...whole.flatMap(([, ...patterns]) => patterns), pageSize, offset],
  );
}

async function count(place: Place, text: string): Promise<number> {
  const { from, values } = matches(place, text);
  const [row] = await BaseDataDbService.query<{ Total: number }>(`SELECT count(*) AS Total ${from}`, values);
  return row?.Total ?? 0;
}

export const getVanWarehouseMaterials = (text: string, pageSize: number, offset: number) =>
  readPage(van(), text, pageSize, offset);
export const getVanWarehouseMaterialCount = (text: string) => count(van(), text);

export const getNonStockMaterials = (text: string, pageSize: number, offset: number) =>
  readPage(NON_STOCK, text, pageSize, offset);
export const getNonStockMaterialCount = (text: string) => count(NON_STOCK, text);
