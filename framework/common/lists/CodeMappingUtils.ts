type Status = number | string | null | undefined;

/** The key of the text for the status of an order's head. Lines of an open or partly received order can be edited. */
const keyOf =
  (prefix: string, named: Readonly<Record<string, string>>) =>
  (headStatus: Status): string =>
    `${prefix}_${named[String(headStatus)] ?? headStatus}`;

export const CodeMappingUtils = {
  distributionOrderLineStatusForEdit: keyOf('DistributionOrderLineStatus', { 20: 'Open' }),
  purchaseOrderLineStatusForEdit: keyOf('PurchaseOrderLineStatus', { 20: 'Open', 50: 'PartiallyReceived' }),
};
