/*
 * Gathers the list definitions of this folder into one array.
 */
import type { ListDefinition } from '../../lists/ListDefinition';
import { agenda } from './agenda';
import { listsOfAssignment, timeLog } from './ofAssignment';
import { listsOfBaseData } from './ofBaseData';
import { listsOfFeatures } from './ofFeatures';
import { openOrders } from './openOrders';
import { receiving } from './receiving';
import { stockBrowse, vanStock } from './stock';

/**
 * A list added to one of the three spread objects gets in by itself; one that stands alone must be
 * named here.
 */
export const lists: readonly ListDefinition[] = [
  agenda,
  timeLog,
  receiving,
  openOrders,
  stockBrowse,
  vanStock,
  ...Object.values(listsOfAssignment),
  ...Object.values(listsOfBaseData),
  ...Object.values(listsOfFeatures),
];
