/*
 * Checks which columns of the card are reported as missing from the rows, comparing the layout
 * with the cells that the rows carry.
 */
import { expect, test } from 'vitest';
import type { FilterLayoutResponse, FilterRow } from '../../../common/records/lists';
import { missingColumns } from './MissingColumns';

/**
 * The third column has a negative `CardViewIndex` and is expected in no result, though no row has
 * its cell.
 */
const layout = {
  ColumnList: [
    { ColumnName: 'Line.Name', ColumnOrder: 1, CardViewIndex: 0 },
    { ColumnName: 'Line.Price', ColumnOrder: 2, CardViewIndex: 1 },
    { ColumnName: 'Line.Hidden', ColumnOrder: 3, CardViewIndex: -1 },
  ],
} as unknown as FilterLayoutResponse;
/**
 * Makes a row with an empty cell for each given order; a column left out has no cell at all.
 */
const row = (orders: number[], more: Partial<FilterRow> = {}): FilterRow => ({
  PrimaryKey: 'A',
  Row: orders.map((ColumnOrder) => ({ ColumnOrder, PrimaryKey: null, Value: null })),
  ...more,
});

test.each([
  ['no row has its cell', [row([1])], ['Line.Price']],
  ['one row has it, though empty', [row([1]), row([1, 2])], []],
  ['the only row was made on the device', [row([1], { CacheStatus: 'CACHED_NEW' })], []],
  ['there are no rows', [], []],
])('a column of the card where %s', (_, rows, missing) => {
  expect(missingColumns(layout, rows)).toEqual(missing);
});
