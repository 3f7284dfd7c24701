/*
 * Checks sorting and grouping on plain arrays, without a grid. The sort cases go through both
 * `rowComparison` and `sortRows`, which must agree. The grouping tests compare row positions,
 * figures and the result of a reducer registered on `groupBy`.
 */
import { expect, test } from 'vitest';
import type { Row } from '../columns/column';
import { groupBy } from './groupBy';
import { rowComparison, type SortColumn, sortRows } from './sortOrder';

const day = (date: number): Date => new Date(2026, 0, date);
const MIXED = ['', 10, 'Banana', undefined, '9', 'apple'];

// `Number(' ')` is 0, yet a blank stays a text because nothing is left of it when trimmed. So it
// follows the 5 instead of landing between -1 and 5.
test.each<[string, unknown[], boolean, unknown[], SortColumn['sortFunction']?]>([
  ['numbers, texts, empty ones', MIXED, true, ['9', 10, 'apple', 'Banana', '', undefined]],
  ['empty ones last when descending too', MIXED, false, ['Banana', 'apple', 10, '9', '', undefined]],
  ['equal keys as they stood', ['b', 'a', 'B', 'A'], false, ['b', 'B', 'a', 'A']],
  ['dates', [day(20), null, day(3)], true, [day(3), day(20), null]],
  ['a blank is no number', [' ', 5, -1], true, [-1, 5, ' ']],
  ['other kinds as texts', ['zinc', true, 'Brass', false], true, ['Brass', false, true, 'zinc']],
  [
    'by the column’s function',
    ['ccc', '', 'z', 'bb'],
    true,
    ['z', 'bb', 'ccc', ''],
    (v) => String(v).length || '',
  ],
])('sorts %s', (_name, values, isAscending, expected, sortFunction) => {
  const rows = values.map((value) => ({ part: { value } }));
  const column = { field: 'part.value', sortFunction };
  // This must come before `sortRows`, which reorders `rows` itself, while `toSorted` leaves them
  // unsorted for it.
  const compared = rows.toSorted(rowComparison(column, isAscending));
  sortRows(rows, column, isAscending);
  expect(rows.map(({ part }) => part.value)).toEqual(expected);
  expect(compared).toEqual(rows);
});

test('groups come in the order of their first rows, also by dates, and keep texts and numbers apart', () => {
  // The equal dates and the two `{ a: 1 }` are separate objects, so they share a group only when
  // compared by content.
  const rows = [day(2), 1, day(2), '1', { a: 1 }, { a: 1 }, { a: 2 }].map((due) => ({ due, site: 'North' }));
  const indexes = groupBy(rows, ['site', 'due']).map(({ values }) => values.map(({ idx }) => idx));
  expect(indexes).toEqual([[0, 2], [1], [3], [4, 5], [6]]);
});

test.each([
  ['sum', 4.5],
  ['count', 4],
  ['avg', 1.5],
  ['max', 2],
  ['min', 1],
] as const)('%s leaves out what is missing, and all but the count what is no number', (name, figure) => {
  // '1,5' counts as 1.5, so the sum is 1 + 2 + 1.5 = 4.5 and the average 4.5 / 3 = 1.5. The count
  // is 4 because it takes in 'ill' too.
  const rows = [1, '2', '1,5', null, undefined, '', 'ill'].map((hours) => ({ site: 'North', hours }));
  expect(groupBy[name](rows, ['site'], 'hours')).toEqual([{ site: 'North', values: rows, [name]: figure }]);
});

test('the list has each row’s fields that hold something, and a registered reducer gets the extra', () => {
  const rows: Row[] = [
    { a: 1, b: 0 },
    { a: 1, c: true },
  ];
  // Without fields, all rows form one group. The 0 in `b` is left out as holding nothing, and the
  // second row's list is empty because its `c` is set.
  const [group] = groupBy.list(rows, [], { list: ['a', 'b'], exclude: 'c' });
  expect(group?.list).toEqual([[{ value: 1, key: 'a' }], []]);
  groupBy.register<number>('times', ({ values }, factor = 1) => ({ times: values.length * factor }));
  expect(Reflect.get(groupBy, 'times')(rows, ['a'], 3)).toEqual([{ times: 6 }]);
});
