/*
 * Pins the precedence between the two orders: an open distribution order is overruled by a closed
 * purchase order, and no order at all means closed.
 */
import { expect, test } from 'vitest';
import { distributionLinesIsForEdit } from './openOrder';

test('the purchase order decides before the distribution order, and a line without either is closed', () => {
  const DistributionOrderHead = { Status: 20 };
  expect(distributionLinesIsForEdit({ DistributionOrderHead })).toBe(true);
  expect(distributionLinesIsForEdit({ DistributionOrderHead, PurchaseOrderHead: { Status: 90 } })).toBe(
    false,
  );
  expect(distributionLinesIsForEdit({})).toBe(false);
});
