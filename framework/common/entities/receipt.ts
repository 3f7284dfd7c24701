// Goods that have come. A line of an order has room for one receipt, and the next one takes its place there.

/** Whether goods of the table's lines may come in several receipts. A package is received as a whole. */
export const isReceivedInParts = (table: string): table is 'PurchaseOrderLine' | 'DistributionOrderLine' =>
  table === 'PurchaseOrderLine' || table === 'DistributionOrderLine';

/** The columns of a line that say what was received with one receipt. */
export const OF_RECEIPT = ['ReportQuantity', 'TransactionDATE', 'WarehouseLocationID', 'LotNumber'] as const;
