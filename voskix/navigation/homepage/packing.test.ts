/*
 * Checks the packing rules as plain functions, with no page: column counts, the order of
 * full-width blocks, and places in a grid that is written as text.
 */
import { expect, test } from 'vitest';
import { columnCount, firstFit, moveFullWidthForward, occupy } from './packing';

// Three columns take 3 * 100 + 2 * 10 = 320 px, and the page must be wider than that: 320 gives 2,
// 321 gives 3.
test.each([
  [0, 6, 1],
  [320, 6, 2],
  [321, 6, 3],
  [2000, 3, 3],
  [2000, 9, 6],
])('%i px, and at most %i columns of 100 px with gutters of 10, give %i', (width, wanted, count) => {
  expect(columnCount(width, 100, 10, wanted)).toBe(count);
});

test.each([
  ['1311', '3111'],
  ['1131', '1131'],
  ['3131', '3311'],
])('on three columns the widths %s become %s', (given, packed) => {
  const blocks = [...given].map((w) => ({ w: Number(w), h: 1 }));
  moveFullWidthForward(blocks, 3);
  expect(blocks.map(({ w }) => w).join('')).toBe(packed);
});

/**
 * Rows are parted by blanks; a dot is a free cell, anything else a taken one.
 */
const matrixOf = (text: string) => text.split(' ').map((row) => [...row].map((cell) => cell === '.'));

test.each([
  ['#.. ...', 2, 2, { row: 0, col: 1 }],
  ['##. ...', 2, 1, { row: 1, col: 0 }],
  ['.#.. ....', 2, 1, { row: 1, col: 0 }],
  ['#.. ##.', 1, 2, { row: 1, col: 2 }],
  ['##.', 2, 1, undefined],
])('in "%s" a block of %i by %i goes to %o', (matrix, w, h, cell) => {
  expect(firstFit(matrixOf(matrix), { w, h })).toEqual(cell);
});

test('a block takes its cells, and a full row opens the next', () => {
  const matrix = matrixOf('#..');
  occupy(matrix, { row: 0, col: 1 }, { w: 2, h: 2 }, 3);
  occupy(matrix, { row: 1, col: 0 }, { w: 1, h: 1 }, 3);
  expect(matrix).toEqual(matrixOf('### ### ...'));
});
