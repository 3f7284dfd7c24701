/*
 * Checks positionTree with rows written in shorthand and with the resulting tree drawn as one
 * string, so that order and nesting are compared together.
 */
import { expect, test } from 'vitest';
import { type Position, positionTree } from './positionTree';

/** "B<A" is the position B inside A. */
const rowOf = (short: string) => {
  // Without "<" the holder stays null, which is what makes a row a candidate for the top.
  const [Name = '', higher = null] = short.split('<');
  return {
    ModelSitePositionID: Name,
    HigherPositionID: higher,
    Name,
    ProductNo: '',
    Description: '',
    Status: '',
  };
};
const drawn = ({ lines, children }: Position): string =>
  lines[0] + (children.length ? `(${children.map(drawn).join(' ')})` : '');

test.each([
  ['children are sorted by character codes', 'b<A A B<A D<B', 'N | North(A(B(D) b))'],
  ['only the first top position is shown', 'A X Y<X', 'N | North(A)'],
  ['without a top the first row is it, and a ring ends', 'A<B B<A', 'N | North(A(B))'],
])('%s', (_, rows, expected) => {
  // In the ring no row has a null holder, so A, the first, becomes the top and isn't placed again
  // below B.
  const tree = positionTree(rows.split(' ').map(rowOf), 'N', 'North');
  expect(tree && drawn(tree)).toBe(expected);
});
