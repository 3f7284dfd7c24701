import { expect, test } from 'vitest';
import type { Column, Row } from '../columns/column';
import { operatorsOf } from './operators';
import { rowTestOf } from './rowTest';
import { markTree, settleChildren } from './treeMarks';

const VALUES: Record<string, unknown[]> = {
  text: ['Pump & Seal', 'seal', ' ', undefined],
  lookup: ['9', '10', 'A2', null],
  decimal: [0, 2.5, '-3', ''],
  date: [new Date(2026, 2, 4, 15), '2026-03-05', '3/9/2026', 'never'],
  time: ['08:30', '14:00:20', new Date(2026, 0, 1, 9), ''],
  checkbox: [true, 1, '0', undefined],
  multiselect: ['a', ['b', 'c'], 1, ''],
};

test.each<[type: string, operator: string, value: unknown, passing: number[]]>([
  ['text', 'contains', 'SEAL', [0, 1]],
  ['text', 'contains', '&', [0]],
  ['text', 'does-not-contain', 'pump', [1, 2, 3]],
  ['text', 'equals', 'seal', [1]],
  ['text', 'start-with', 's', [1]],
  ['text', 'does-not-end-with', 'al', [2, 3]],
  ['text', 'is-empty', '', [2, 3]],
  ['lookup', 'less-than', '10', [0]],
  ['decimal', 'equals', 0, [0]],
  ['decimal', 'is-not-empty', '', [0, 1, 2]],
  ['decimal', 'less-equals', '0', [0, 2]],
  ['decimal', 'in-range', '-3 - 0', [0, 2]],
  ['decimal', 'in-range', '(2.5)-(0)', [0, 1]],
  ['decimal', 'in-range', '-5--1', [2]],
  ['decimal', 'in-range', 'many', []],
  ['date', 'equals', '3/4/2026', [0]],
  ['date', 'greater-than', '3/4/2026', [1, 2]],
  ['date', 'in-range', '3/4/2026 - 3/5/2026', [0, 1]],
  ['date', 'does-not-equal', new Date(2026, 2, 5, 9), [0, 2, 3]],
  ['time', 'equals', '14:00', [1]],
  ['time', 'less-equals', '9:00', [0, 2]],
  ['checkbox', 'selected', '', [0, 1]],
  ['checkbox', 'not-selected', '', [2, 3]],
  ['checkbox', 'selected-notselected', '', [0, 1, 2, 3]],
  ['multiselect', 'equals', ['c', '1'], [1, 2]],
])('%s %s %s', (filterType, operator, value, passing) => {
  const column = { id: 'x', field: 'in.x', filterType, dateFormat: 'M/d/yyyy' };
  const passes = rowTestOf([{ columnId: 'x', operator, value }], [column]);
  expect(VALUES[filterType]?.flatMap((x, index) => (passes({ in: { x } }, index) ? index : []))).toEqual(
    passing,
  );
});

test.each([
  ['M/d/yyyy h:mm a', 'equals', '3/4/2026 12:00 AM', [0, 1]],
  ['M/d/yyyy h:mm a', 'less-equals', '3/4/2026 12:00 AM', [0, 1]],
  ['M/d/yyyy h:mm a', 'in-range', '3/4/2026 12:00 AM - 3/5/2026 12:00 AM', [0, 1, 2]],
  ['M/d/yyyy h:mm a', 'equals', '3/4/2026 3:20 PM', [1]],
  ['M/d/yyyy h:mm a', 'in-range', '3/4/2026 12:00 AM - 3/4/2026 9:00 AM', [0]],
  ['MMMM yyyy', 'equals', 'March 2026', [0, 1, 2]],
])('dates with times in %s, %s %s', (dateFormat, operator, value, passing) => {
  const rows = [
    new Date(2026, 2, 4),
    new Date(2026, 2, 4, 15, 20, 30),
    '2026-03-05T18:00',
    '2026-04-01T00:00',
  ];
  const passes = rowTestOf(
    [{ columnId: 'x', operator, value }],
    [{ id: 'x', field: 'x', filterType: 'date', dateFormat }],
  );
  expect(rows.flatMap((x, index) => (passes({ x }, index) ? index : []))).toEqual(passing);
});

test.each<[Column, string[], string]>([
  [
    { filterType: 'text', filterConditions: ['equals', { value: 'contains', selected: true }] },
    ['equals', 'contains'],
    'contains',
  ],
  [
    { filterType: 'date', filterConditions: ['less-than', 'contains', 'equals'] },
    ['equals', 'less-than'],
    'less-than',
  ],
])('a column’s own operators %#', (column, offered, first) => {
  expect(operatorsOf(column)).toEqual({ offered, first });
});

test.each([
  [false, false, 'pump rotor shaft'],
  [true, false, 'pump seal rotor shaft nut'],
  [true, true, 'pump seal rotor shaft'],
  [false, true, 'pump rotor shaft'],
])(
  'a tree with children on a match %s, only then %s',
  (allowChildExpandOnMatch, allowChildExpandOnMatchOnly, shown) => {
    const node = (name: string, ...children: Row[]): Row => ({ name, ...(children.length && { children }) });
    const rows = [
      node('pump', node('seal')),
      node('rotor', node('shaft'), node('nut')),
      node('fan', node('belt')),
    ];
    const rules = { childrenField: 'children', allowChildExpandOnMatch, allowChildExpandOnMatchOnly };
    markTree(rows, ({ name }) => name === 'pump' || name === 'shaft', rules);
    settleChildren(rows, rules);
    const names = (list: Row[] = []): unknown[] =>
      list.flatMap((row) => (row._isFilteredOut ? [] : [row.name, ...names(row.children)]));
    expect(names(rows).join(' ')).toBe(shown);
    expect(Boolean(rows[0]?.isAllChildrenFiltered)).toBe(!allowChildExpandOnMatch);
  },
);
