/*
 * Holds the catalogue of the demo and turns it into tables for products, descriptions, groups and
 * stock. A single list of items feeds the product and description tables, while groups and stock
 * are written out by hand. The same list serves a lookup by product number, with which service
 * lines copy a product's details, so that lines and catalogue can't drift apart.
 */
import { units } from './codes';
import { other, product } from './keys';
import { languages, mainWarehouse, referenceWarehouse, van1, van2 } from './people';
import { rows, type Tables } from './rows';

/** The product groups of what is billed without being used up. */
export const costs = other(203);
/**
 * The key is 200 plus the group number in the last column of `items`: 5 for hours, 3 for costs.
 * Renumbering a group means changing both places.
 */
export const hours = other(205);

/** The items. Lot control 2 means that each piece has its own serial number. */
const items = [
  // number, name, description, unit, lot control, stocked, price, decimals of quantities, group
  [1, 'SEAL-12', 'Shaft seal', 'Shaft seal 12 mm, nitrile', units.piece, 0, 1, 18.5, 0, 1],
  [2, 'FILTER-3', 'Oil filter', 'Oil filter, 3 inch thread', units.piece, 0, 1, 24, 0, 1],
  [3, 'BEARING-9', 'Ball bearing', 'Deep groove ball bearing, 9 mm', units.piece, 2, 1, 61.2, 0, 1],
  [4, 'OIL-1', 'Gear oil', 'Synthetic gear oil ISO 220', units.litre, 0, 1, 9.75, 2, 2],
  [5, 'PARKING', 'Parking fee', 'Parking near the customer', units.piece, 0, 0, 6, 0, 3],
  [6, 'CLEANER', 'Cleaning agent, bought on the way', 'Kept in no warehouse', units.piece, 0, 0, 12, 0, 2],
  [7, 'TRAVEL', 'Travel time', 'Hours on the road', units.hour, 0, 0, 55, 2, 5],
  [8, 'WORK', 'Working time', 'Hours of work', units.hour, 0, 0, 80, 2, 5],
  [9, 'BELT-40', 'Drive belt', 'V-belt, 40 inch', units.piece, 0, 1, 15.9, 0, 1],
  [10, 'FUSE-16', 'Fuse', 'Fuse 16 A, slow', units.piece, 0, 1, 1.2, 0, 1],
  [11, 'GREASE-2', 'Bearing grease', 'Lithium grease, cartridge', units.piece, 0, 1, 7.4, 0, 2],
  [12, 'TOLL', 'Road toll', 'Tolls, bridges and ferries', units.piece, 0, 0, 8.5, 0, 3],
  [13, 'HOTEL', 'Hotel night', 'A night near the customer', units.piece, 0, 0, 95, 0, 3],
  [71, 'PUMP-70', 'Process pump', 'Process pump, 70 litres a minute', units.piece, 2, 1, 4200, 0, 4],
  [72, 'CRANE-20', 'Bridge crane 20 t', 'Bridge crane for 20 tonnes', units.piece, 2, 1, 98000, 0, 4],
  [73, 'BOILER-2', 'Steam boiler', 'Steam boiler, 2 bar', units.piece, 2, 1, 31000, 0, 4],
  [74, 'DOOR-4', 'Sliding door', 'Automatic sliding door', units.piece, 2, 1, 5200, 0, 4],
  [75, 'HOIST-5', 'Hoist unit', 'Hoist unit for bridge cranes', units.piece, 2, 1, 8700, 0, 4],
  [76, 'TROLLEY-5', 'Trolley', 'Trolley for hoist units', units.piece, 2, 1, 3900, 0, 4],
  [77, 'CONTROL-5', 'Radio control', 'Radio control for cranes', units.piece, 2, 1, 1500, 0, 4],
] as const;

/**
 * NonMaterialType is 1 just for the groups of costs and hours: PARKING in group 3 gets 1, SEAL-12
 * in group 1 gets 0. It doesn't follow from the stocked column, for CLEANER is not stocked and yet
 * counts as material. Descriptions take the keys 300 + n, so an item number above 100 would run
 * into those of the stock rows, which start at 401. The hoist HO-0777 in stock is the piece for
 * which machines.ts has a meter of its own.
 */
export const products: Tables = {
  Product: rows(
    'PrimaryKey ProductNo BasicUnitCODE LotControl InventoryAccounting NonMaterialType SalesPrice NumberOfPriceDecimals NumberOfQuantityDecimals ProductGroupID',
    ...items.map(([n, number, , , unit, lots, stocked, price, decimals, group]) => [
      product(n),
      number,
      unit,
      lots,
      stocked,
      Number([costs, hours].includes(other(200 + group))),
      price,
      2,
      decimals,
      other(200 + group),
    ]),
  ),
  ProductDescription: rows(
    'PrimaryKey ProductID ProductName ProductDescription LanguageID',
    ...items.map(([n, , name, description]) => [
      other(300 + n),
      product(n),
      name,
      description,
      languages.english,
    ]),
  ),
  ProductGroup: rows(
    'PrimaryKey ProductGroupNo ItemCategory',
    [other(201), 'PARTS', 'Spare parts'],
    [other(202), 'FLUIDS', 'Oils and greases'],
    [costs, 'COSTS', 'Costs'],
    [other(204), 'MACHINES', 'Machines'],
    [hours, 'HOURS', 'Hours'],
  ),
  ProductWarehouse: rows(
    'PrimaryKey ProductID WarehouseID SerialNumber IssueMethod StockQuantity',
    [other(401), product(1), van1, null, 0, 4],
    [other(402), product(2), mainWarehouse, null, 1, 12],
    [other(403), product(3), van1, null, 0, 1],
    [other(404), product(3), mainWarehouse, null, 1, 1],
    [other(405), product(4), van1, null, 0, 7.5],
    [other(406), product(4), mainWarehouse, null, 1, 200],
    [other(407), product(9), van1, null, 0, 2],
    [other(408), product(9), van2, null, 0, 3],
    [other(409), product(10), van1, null, 0, 20],
    [other(410), product(11), van2, null, 0, 6],
    [other(411), product(1), referenceWarehouse, null, 0, 9],
    [other(412), product(75), mainWarehouse, 'HO-0777', 1, 1],
    [other(413), product(76), mainWarehouse, 'TR-0102', 1, 1],
  ),
};
/** Number, name and unit of a product, as the lines of an assignment copy them. */
export function productOf(number: string) {
  // The match is exact, including upper and lower case. An unknown number throws, so a mistyped
  // product stops the building of the seed instead of leaving a line without a product.
  const item = items.find(([, productNo]) => productNo === number);
  if (!item) throw new Error(`There is no product ${number}`);
  // The places are those of the columns in `items`: the two gaps skip lot control and the stocked
  // flag, and the last two columns are left unread. A column inserted before the price would shift
  // what is copied here.
  const [n, ProductNo, ProductName, ProductDescription, QtyBasicUnitCODE, , , SalesPrice] = item;
  // OIL-1 gives `product(4)`, the unit litre and the price 9.75. Quantities and warehouse are left
  // to the caller, which spreads its own fields after these so that they win.
  return { ProductID: product(n), ProductNo, ProductName, ProductDescription, QtyBasicUnitCODE, SalesPrice };
}
