/*
 * Pins the path from a dataset to the lines of a page without building a grid. `shown` finds the
 * passing units, takes one page of them, turns that page into lines and writes these as words, so
 * flat rows, groups and trees are compared as plain strings. The last test checks the totals of
 * the aggregators instead.
 */
import { expect, test } from 'vitest';
import type { Row } from '../columns/column';
import { aggregators } from './aggregators';
import { linesOf, pageOf, passingUnits, type Shape, unitsOfPage } from './lines';
import { treeDepthOf } from './treeDepth';

const row = (name: string, more?: Row): Row => ({ name, ...more });
const OUT = { _isFilteredOut: true };
/** The lines of a page as words; one that is hidden stands in brackets. */
const shown = (shape: Shape, page = 1, size = 99): string =>
  linesOf(shape, unitsOfPage(passingUnits(shape), page, size))
    .map(({ kind, item, index, isHidden }) => {
      const word = kind === 'data' ? `${item.name}${index}` : kind;
      return isHidden ? `(${word})` : word;
    })
    .join(' ');

test('a page holds only rows that pass, which keep their index', () => {
  // The passing indexes are 0, 2, 3 and 5, so with two units to a page the third page is empty.
  const dataset = [row('a'), row('b', OUT), row('c'), row('d'), row('e', OUT), row('f')];
  expect([1, 2, 3].map((page) => shown({ dataset }, page, 2))).toEqual(['a0 c2', 'd3 f5', '']);
  expect([0, 24, 25, 30].map((index) => pageOf(index, 25))).toEqual([1, 1, 2, 2]);
});

test.each([
  [{}, true, 'group a2 group d3 e4'],
  [{ groupFooterRow: true }, false, 'group (a2) (footer) group (d3) (e4) (footer)'],
  [{ suppressGroupRow: true }, false, 'a2 d3 e4'],
  [{ showOnlyGroupRow: true }, true, 'group a2 group d3'],
])('groups with %o, open: %s', (settings, isOpen, expected) => {
  // Each `idx` differs from the row's place in `values`, so "a2" shows that a line carries `idx`.
  // The middle group has no passing row and gets no line, not even a header.
  const dataset = [
    { values: [row('a', { idx: 2 }), row('b', { idx: 0, ...OUT })] },
    { values: [row('c', { idx: 1, ...OUT })] },
    { values: [row('d', { idx: 3 }), row('e', { idx: 4 })] },
  ];
  expect(shown({ dataset, groupable: { fields: [], ...settings }, isGroupOpen: () => isOpen })).toBe(
    expected,
  );
});

test('a tree is paged by its roots, and a closed branch hides all that is under it', () => {
  const dataset = [
    row('a', {
      expanded: true,
      children: [row('b', { children: [row('c', { expanded: true, children: [row('d')] })] }), row('e')],
    }),
    row('f', OUT),
    row('g', { ...OUT, children: [row('h')] }),
  ];
  const shape = { dataset, treeDepth: treeDepthOf(dataset) };
  // `g` does not pass, but `h` under it does, which makes root 6 the second unit. `g` is hidden
  // without hiding `h`.
  expect([1, 2].map((page) => shown(shape, page, 1))).toEqual(['a0 b1 (c2) (d3) e4', '(g6) h7']);
  // `f` gets no line, yet it takes place 1 among the roots, so `g` has lineage 2.
  expect(
    linesOf(shape, [0, 6])
      .map(({ tree }) => tree?.lineage)
      .join(' '),
  ).toBe('0 0.0 0.0.0 0.0.0.0 0.1 2 2.0');
  expect(shape.treeDepth[3]).toMatchObject({ idx: 4, depth: 4, parents: [0, 1, 2] });
});

test('totals are exact, leave out rows that do not pass, and stand under their path', () => {
  const rows = [{ price: { net: 0.1 } }, { price: { net: '0.2' } }, {}, { price: { net: 9 }, ...OUT }];
  const columns = [
    { field: 'price.net', aggregator: 'sum' },
    { field: 'other', aggregator: 'max' },
  ];
  // Plain floating-point addition would give 0.30000000000000004.
  expect(aggregators.aggregate(rows, columns)).toEqual({ price: { net: 0.3 } });
});
