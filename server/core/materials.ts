/*
 * Searches the parts in the store, either the stock of a warehouse or the whole list of products,
 * and answers a few questions about single products. Both searches run through found, which joins,
 * flattens and filters the records, and then through answer, which cuts the page.
 */
import { findItems } from 'tavrin-common/common/utils/findItems';
import type { Call, Resources } from '../Demo';
import { parameter, requiredParameter } from '../http/input';
import { JoinedRow } from '../lists/JoinedRow';
import { pageOf } from '../lists/page';
import type { Fields } from '../store/Table';
import { searchedText } from './search';

/**
 * Read through a joined row, so the same names serve whether the row starts from Product or from
 * ProductWarehouse.
 */
const itemColumns = [
  'Product.ProductID',
  'Product.ProductNo',
  'ProductDescription.ProductName',
  'ProductDescription.ProductDescription',
  'Product.BasicUnitCODE',
  'Product.SalesPrice',
  'Product.LotControl',
  'Product.InventoryAccounting',
  'Product.NumberOfPriceDecimals',
];
/**
 * Asked for only in the search by warehouse, where each row is a stock record.
 */
const stockColumns = [
  'ProductWarehouse.StockQuantity',
  'ProductWarehouse.SerialNumber',
  'ProductWarehouse.WarehouseID',
  'ProductWarehouse.WarehouseLocationID',
  'ProductWarehouse.IssueMethod',
];

/** The search for parts beyond the van. */
export const materials: Resources = (server, { store }) => {
  /** The items that match the request, as flat records: "Table_Column". */
  const found = (
    c: Call,
    table: 'Product' | 'ProductWarehouse',
    columns: readonly string[],
  ): readonly Fields[] => {
    // Optional here: without it records of all warehouses pass.
    const warehouse = parameter(c, 'WarehouseID')?.toUpperCase();
    // The dot gives way to an underscore, so "Product.SalesPrice" is sent as Product_SalesPrice.
    // The unit's global code is looked up by the product's unit, and is empty text where there is
    // none.
    const items = store
      .table(table)
      .all()
      .map((record) => new JoinedRow(store, table, record))
      .filter((row) => !warehouse || row.main.WarehouseID === warehouse)
      .map((row) => ({
        ...Object.fromEntries(columns.map((name) => [name.replace('.', '_'), row.value(name)])),
        Code_GlobalCodeId: store.table('Code').get(row.value('Product.BasicUnitCODE'))?.GlobalCodeId ?? '',
      }));
    return findItems(items, parameter(c, 'SearchText'), (item) => [searchedText(item)]);
  };
  // Total counts the items before the page is cut, so the client can tell how many there are
  // beyond it.
  const answer = (c: Call, items: readonly Fields[]): Response =>
    c.json({ Total: items.length, ItemList: pageOf(c, items, { usualSize: 20 }) });

  server.get('/Material/SearchByWarehouse', (c) => {
    // The value is not used here. The call refuses a request without a warehouse, which found
    // would answer with the stock of all of them.
    requiredParameter(c, 'WarehouseID');
    return answer(c, found(c, 'ProductWarehouse', [...itemColumns, ...stockColumns]));
  });
  /** Costs and time are items too, but no material. */
  server.get('/Material/SearchItemMaster', (c) =>
    answer(
      c,
      found(c, 'Product', [...itemColumns, 'Product.NonMaterialType']).filter(
        ({ Product_NonMaterialType }) => !Number(Product_NonMaterialType),
      ),
    ),
  );

  // Gives undefined for an unknown number, for which the route below answers 0 decimals.
  const productNumbered = (ProductNo: string) => store.table('Product').where({ ProductNo })[0];
  server.get('/Product/GetNumberOfDecimals', (c) =>
    c.json(Number(productNumbered(requiredParameter(c, 'ProductNo'))?.NumberOfQuantityDecimals ?? 0)),
  );
  /** Only single pieces with a serial number are sent back under warranty. */
  server.get('/Product/GetReturnProcessing', (c) =>
    c.json(
      requiredParameter(c, 'ProductIDList')
        .split(',')
        .map((ProductID) => ({
          ProductID,
          ReturnProcessing: Number(store.table('Product').get(ProductID)?.LotControl) === 2,
        })),
    ),
  );
};
