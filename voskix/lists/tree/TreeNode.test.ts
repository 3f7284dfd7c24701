/*
 * Checks how `arranged` nests flat records by their `parent`, comparing a short text outline of
 * the result.
 */
import { expect, test } from 'vitest';
import { arranged, type TreeNode } from './TreeNode';

const outline = (records: readonly TreeNode[]): string =>
  records.map(({ id, children }) => (children ? `${id}(${outline(children)})` : id)).join(' ');

// In the circle, a and b each wait for the other, so neither reaches the top level; only c, whose
// parent is null, is left.
test.each<[string, TreeNode[], string]>([
  ['parents in any order', [{ id: 'c', parent: 'b' }, { id: 'b', parent: 'a' }, { id: 'a' }], 'a(b(c))'],
  ['an unknown parent', [{ id: 'a' }, { id: 'b', parent: 'x' }], 'a'],
  ['a child under its parent already', [{ id: 'a', children: [{ id: 'b', parent: 'a' }] }], 'a(b)'],
  [
    'a circle',
    [
      { id: 'a', parent: 'b' },
      { id: 'b', parent: 'a' },
      { id: 'c', parent: null },
    ],
    'c',
  ],
])('arranges records with %s, and leaves the given ones alone', (_what, records, expected) => {
  // A deep copy, since nested `children` must be unchanged too.
  const before = structuredClone(records);
  expect(outline(arranged(records))).toBe(expected);
  expect(records).toEqual(before);
});
