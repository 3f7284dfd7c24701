// The rules by which cards are packed into rows of equal cells.
import { arrayIndexMove } from '../../core/arrayIndexMove';

/** The width and height of a card, in cells. */
export interface Size {
  w: number;
  h: number;
}
export interface Cell {
  row: number;
  col: number;
}
/** Rows of cells; a free cell is true. */
export type Matrix = boolean[][];

const MOST_COLUMNS = 6;

export const freeRow = (columns: number): boolean[] => Array.from({ length: columns }, () => true);
export const widthOfColumns = (count: number, cell: number, gutter: number): number =>
  count * cell + (count - 1) * gutter;

/** The most columns that are narrower than the page, up to the wanted number. */
export function columnCount(pageWidth: number, cell: number, gutter: number, wanted: number): number {
  for (let count = 1; count < MOST_COLUMNS; count++)
    if (count === wanted || pageWidth <= widthOfColumns(count + 1, cell, gutter)) return count;
  return MOST_COLUMNS;
}

/** Moves each full-width block before a row that it would leave at most half full. */
export function moveFullWidthForward(blocks: Size[], columns: number): void {
  if (columns <= 1) return;
  const widthAt = (index: number): number => blocks[index]?.w ?? 0;
  let running = 0;
  let rowStart = 0;
  for (const index of blocks.keys()) {
    if (widthAt(index) >= columns && running > 0 && running <= columns / 2)
      arrayIndexMove(blocks, index, rowStart);
    running += widthAt(index);
    if (running < columns) continue;
    running = 0;
    rowStart = widthAt(rowStart) >= columns ? rowStart + 1 : index;
  }
}

/** The first place for a block. Only the first free cell of each row is tried, which keeps the cards in order. */
export function firstFit(matrix: Matrix, { w, h }: Size): Cell | undefined {
  for (const [row, cells] of matrix.entries()) {
    const col = cells.indexOf(true);
    if (col < 0 || col + w > cells.length) continue;
    const isFreeBelow = matrix.slice(row, row + h).every((below) => below[col]);
    if (isFreeBelow && cells.slice(col, col + w).every(Boolean)) return { row, col };
  }
  return undefined;
}

/** Takes the cells of a block, and opens the next row when its own is full. */
export function occupy(matrix: Matrix, { row, col }: Cell, { w, h }: Size, columns: number): void {
  while (matrix.length < row + h) matrix.push(freeRow(columns));
  for (const cells of matrix.slice(row, row + h)) cells.fill(false, col, col + w);
  if (!matrix[row]?.includes(true)) matrix[row + 1] ??= freeRow(columns);
}
