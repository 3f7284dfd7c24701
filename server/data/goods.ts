import { other, product, warehouse } from './keys';
import { van1 } from './people';
import { rows, type Tables } from './rows';
import { smallPartList } from './smallParts';

/** States of an order: open, partly received, closed. Lines of a closed one can only be looked at. */
const state = { open: 20, partly: 50, closed: 90 } as const;
const heads = {
  seals: other(901),
  grease: other(902),
  filters: other(911),
  belts: other(912),
} as const;

const goods = 'OrderNumber LineNumber ProductID ProductNo Qty ReceivedQty RemainingQty';

/** Twelve closed orders of ten lines each: more than one page of the list. */
const earlierOrders = Array.from({ length: 12 }, (_, index) => ({
  PrimaryKey: other(6000 + index),
  OrderNumber: `Purchase ${6001 + index}`,
  Status: state.closed,
}));
const earlierLines = earlierOrders.flatMap(({ PrimaryKey, OrderNumber }, order) =>
  smallPartList.slice(order * 10, order * 10 + 10).map(({ ProductID, ProductNo }, line) => ({
    PrimaryKey: other(6100 + order * 10 + line),
    PurchaseOrderHeadID: PrimaryKey,
    OrderNumber,
    LineNumber: (line + 1) * 10,
    ProductID,
    ProductNo,
    Qty: 25,
    ReceivedQty: 25,
    RemainingQty: 0,
    IsArchived: 1,
  })),
);

/** The line whose goods come as a package. That is received in its place. */
export const packedLine = other(932);

/** What is on its way to the technician's van: bought, sent by the main warehouse, packed. */
export const expectedGoods: Tables = {
  PurchaseOrderHead: rows(
    'PrimaryKey OrderNumber Status',
    [heads.seals, 'Purchase 7001', state.open],
    [heads.grease, 'Purchase 7002', state.partly],
  ).concat(earlierOrders),
  PurchaseOrderLine: rows(
    `PrimaryKey PurchaseOrderHeadID ${goods}`,
    [other(921), heads.seals, 'Purchase 7001', 10, product(1), 'SEAL-12', 6, 0, 6],
    [other(922), heads.seals, 'Purchase 7001', 20, product(3), 'BEARING-9', 2, 0, 2],
    [other(923), heads.grease, 'Purchase 7002', 10, product(11), 'GREASE-2', 10, 4, 6],
  )
    .concat(earlierLines)
    .map(toVan),
  DistributionOrderHead: rows(
    'PrimaryKey OrderNumber Status',
    [heads.filters, 'Transfer 8001', state.open],
    [heads.belts, 'Transfer 8002', state.open],
  ),
  DistributionOrderLine: rows(
    `PrimaryKey DistributionOrderHeadID ${goods}`,
    [other(931), heads.filters, 'Transfer 8001', 10, product(2), 'FILTER-3', 5, 0, 5],
    [packedLine, heads.filters, 'Transfer 8001', 20, product(10), 'FUSE-16', 20, 0, 20],
    [other(933), heads.belts, 'Transfer 8002', 10, product(9), 'BELT-40', 2, 0, 2],
  ).map(toVan),
  PackageLine: rows(`PrimaryKey DistributionOrderLineID ${goods}`, [
    other(941),
    packedLine,
    'Package 9001',
    1,
    product(10),
    'FUSE-16',
    20,
    0,
    20,
  ]).map(toVan),
};

function toVan<T>(line: T) {
  return { ...line, WarehouseID: van1, WarehouseLocationID: warehouse(101) };
}
