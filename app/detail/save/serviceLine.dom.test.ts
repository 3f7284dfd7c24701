/*
 * Checks, with at most one feature on at a time, which edits of an unused material line count as
 * worth caching.
 */
import { features } from 'tavrin-common/common/facts/features';
import { expect, test } from 'vitest';
import { isServiceLineUpdateAllowedToBeCached } from './serviceLine';

const UNUSED = {
  LineType: 10,
  Qty: 1,
  UsedQty: 0,
  ComponentPrice: 5,
  UserDefinedText1: 'blue',
  SupplierID: null,
};
/**
 * `capitals` differs from UNUSED in case alone and no row lists it, so such an edit must not count
 * under any feature tested here.
 */
const EDITS = {
  price: { ComponentPrice: 7 },
  supplier: { SupplierID: 'S1' },
  capitals: { UserDefinedText1: 'BLUE' },
};

test.each([
  ['', []],
  ['SetComponentPriceForMaterial', ['price']],
  ['DisplayEditRelatedColumnsNonStockMaterial', ['price', 'supplier']],
])('with the feature "%s", an unused line is saved for a change of %j', (FeatureID, saved) => {
  features.list = [{ FeatureID, Enabled: true }];
  const counted = Object.entries(EDITS).filter(([, edit]) =>
    isServiceLineUpdateAllowedToBeCached({ ...UNUSED, ...edit }, UNUSED),
  );
  expect(counted.map(([name]) => name)).toEqual(saved);
});
