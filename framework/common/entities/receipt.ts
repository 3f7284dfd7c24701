// Goods that have come. A line of an order has room for one receipt, and the next one takes its place there.

/** The lines that say when goods have come. */
export type Arrival = 'PurchaseOrderLine' | 'DistributionOrderLine';
/** The tables whose lines are received, each with that line. That of a package is the line that it was packed for. */
const ARRIVALS: Readonly<Partial<Record<string, Arrival>>> = {
  PurchaseOrderLine: 'PurchaseOrderLine',
  DistributionOrderLine: 'DistributionOrderLine',
  PackageLine: 'DistributionOrderLine',
};

/** Gives the line that says when goods of the table have come; undefined where a table is no receipt. */
export const arrivalOf = (table: string): Arrival | undefined => ARRIVALS[table];

/** Whether goods of the table's lines may come in several receipts. A package is received as a whole. */
export const isReceivedInParts = (table: string): table is Arrival => arrivalOf(table) === table;

/** The columns of a line that say what was received with one receipt. */
export const OF_RECEIPT = ['ReportQuantity', 'TransactionDATE', 'WarehouseLocationID', 'LotNumber'] as const;
