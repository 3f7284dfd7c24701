/*
 * Tells whether a line's order is still open by translating the order's status into a line status
 * name and looking that name up in one list shared by both kinds of order.
 */
import { CodeMappingUtils } from '../lists/CodeMappingUtils';
import type { EntityMap } from '../records/uploads';

const OPEN_LINES: readonly string[] = [
  'PurchaseOrderLineStatus_Open',
  'PurchaseOrderLineStatus_PartiallyReceived',
  'DistributionOrderLineStatus_Open',
];

/** Whether goods can still be received on the order of this line. */
export function distributionLinesIsForEdit({
  DistributionOrderHead: distribution,
  PurchaseOrderHead: purchase,
}: EntityMap): boolean {
  // A purchase order with a status settles the answer alone. One without a status, or with 0,
  // leaves it to the distribution order.
  if (purchase?.Status)
    return OPEN_LINES.includes(CodeMappingUtils.purchaseOrderLineStatusForEdit(String(purchase.Status)));
  return (
    Boolean(distribution?.Status) &&
    OPEN_LINES.includes(CodeMappingUtils.distributionOrderLineStatusForEdit(String(distribution?.Status)))
  );
}
