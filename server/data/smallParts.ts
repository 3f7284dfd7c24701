/*
 * Generates a large stock of similar items by crossing kinds with sizes, then derives three tables
 * from that one list: the products, their English names and their stock. All three use the
 * position in the list for their keys, so reordering kinds or sizes gives existing numbers other
 * keys.
 */
import { units } from './codes';
import { other, product } from './keys';
import { languages, mainWarehouse } from './people';
import type { Tables } from './rows';

const KINDS = [
  ['BOLT', 'Hexagon bolt'],
  ['CLAMP', 'Hose clamp'],
  ['GASKET', 'Flat gasket'],
  ['NUT', 'Lock nut'],
  ['ORING', 'O-ring'],
  ['WASHER', 'Spring washer'],
] as const;
/**
 * 6, 8 and so on up to 44: with six kinds that makes 120 items.
 */
const SIZES_MM = Array.from({ length: 20 }, (_, index) => 6 + 2 * index);

/** Enough items for several pages of every list and search. They lie in the main warehouse only. */
export const smallPartList = KINDS.flatMap(([kind, name]) =>
  SIZES_MM.map((size) => ({
    ProductNo: `${kind}-${String(size).padStart(2, '0')}`,
    name: `${name} ${size} mm`,
    size,
  })),
).map((part, index) => ({ ...part, ProductID: product(1000 + index) }));

/**
 * Names take the keys from 4000 and stock rows those from 5000 in the same series, so the list
 * must stay below 1000 items. A size of 6 costs 0.30 with 440 in stock, a size of 44 costs 2.20
 * with 60.
 */
export const smallParts: Tables = {
  Product: smallPartList.map(({ ProductID, ProductNo, size }) => ({
    PrimaryKey: ProductID,
    ProductNo,
    BasicUnitCODE: units.piece,
    LotControl: 0,
    InventoryAccounting: 1,
    SalesPrice: size / 20,
    NumberOfPriceDecimals: 2,
    NumberOfQuantityDecimals: 0,
    ProductGroupID: other(201),
  })),
  ProductDescription: smallPartList.map(({ ProductID, name }, index) => ({
    PrimaryKey: other(4000 + index),
    ProductID,
    LanguageID: languages.english,
    ProductName: name,
    ProductDescription: `${name}, for general use`,
  })),
  ProductWarehouse: smallPartList.map(({ ProductID, size }, index) => ({
    PrimaryKey: other(5000 + index),
    ProductID,
    WarehouseID: mainWarehouse,
    IssueMethod: 1,
    StockQuantity: 500 - 10 * size,
  })),
};
