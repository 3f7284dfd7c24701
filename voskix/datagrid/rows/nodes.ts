// From a row's element to its record, and back.
//
//   data index     "data-index": the place in the active dataset. With a source that holds one page.
//   actual index   "aria-rowindex" less one: the data index plus the rows of a source's earlier pages.
//                  In a grouped grid it counts the data rows as they are shown.
//   visual index   the place among the rows that are drawn and not hidden, those of groups included.
import $ from 'jquery';
import { elementOf, type Target } from '../../core/elementOf';
import type { Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import type { DrawnRow } from './drawing';
import { type Line, pageOf } from './lines';

const nodesOf = (row?: DrawnRow): JQuery => $(row?.nodes ?? []);

/** The drawn row that holds an element. A detail row, and a grid inside it, belong to none. */
export function drawnRowOf(grid: Datagrid, target: Target): DrawnRow | undefined {
  const row = elementOf(target)?.closest('tr');
  return row ? grid.drawnByNode.get(row) : undefined;
}

/** The drawn row of a record, if it is on the page. */
export const rowShowing = (grid: Datagrid, record?: Row): DrawnRow | undefined =>
  grid.drawn.find(({ line }) => line.kind === 'data' && line.item === record);
/** The data index of a record, which may have been last seen at `row`; -1 once it has left the grid. */
export const indexOfRow = (grid: Datagrid, record: Row, row = -1): number =>
  grid.rowData(row) === record ? row : grid.activeRows().indexOf(record);

/** The drawn row in which, or in whose detail, an element lies. */
export function rowAround(grid: Datagrid, element: Element | null): DrawnRow | undefined {
  for (let row = element?.closest('tr'); row; row = row.parentElement?.closest('tr')) {
    // A detail stands behind its row, and may hold tables of its own.
    const drawn = grid.drawnByNode.get(row) ?? grid.drawnByNode.get(row.previousElementSibling ?? row);
    if (drawn) return drawn;
  }
  return undefined;
}

/** The line in which an element lies. Its `item` is the record that was drawn, also after the dataset has changed. */
export function lineOf(this: Datagrid, target: Target): Line | undefined {
  return drawnRowOf(this, target)?.line;
}

/** The rows that the keys move through. */
export const visibleRows = (grid: Datagrid): DrawnRow[] =>
  grid.drawn.filter(({ nodes: [node] }) => !node?.matches('.is-hidden, .is-filtered'));

const findRow = (grid: Datagrid, test: (line: Line) => boolean): JQuery =>
  nodesOf(grid.drawn.find(({ line }) => line.kind === 'data' && test(line)));

/** The data index of an element's row; NaN when that is no data row. */
export function dataRowIndex(this: Datagrid, target: Target): number {
  const line = this.lineOf(target);
  return line?.kind === 'data' ? line.index : Number.NaN;
}
export function actualRowIndex(this: Datagrid, target: Target): number {
  const line = this.lineOf(target);
  return line?.kind === 'data' ? this.pagingRowIndex(line.position) : Number.NaN;
}
export function visualRowIndex(this: Datagrid, target: Target): number {
  const row = drawnRowOf(this, target);
  return row ? visibleRows(this).indexOf(row) : -1;
}

/** The elements of a row in all panes; none when it is not drawn. */
export function dataRowNode(this: Datagrid, index: number): JQuery {
  return findRow(this, (line) => line.index === index);
}
export function actualRowNode(this: Datagrid, index: number): JQuery {
  const position = this.actualPagingRowIndex(index);
  return findRow(this, (line) => line.position === position);
}
export function visualRowNode(this: Datagrid, index: number): JQuery {
  return nodesOf(visibleRows(this)[index]);
}

/** A cell, by its row's element or actual index and the index of its column. */
export function cellNode(this: Datagrid, row: number | Target, cell: number): JQuery {
  const nodes = typeof row === 'number' ? this.actualRowNode(row) : nodesOf(drawnRowOf(this, row));
  return nodes.children(`[aria-colindex="${cell + 1}"]`);
}
/** The index of a cell's column; NaN for the cells of group rows. */
export const columnIndexOf = (cell: Target): number =>
  Number(elementOf(cell)?.getAttribute('aria-colindex') ?? Number.NaN) - 1;

/** The index over the whole result. Only a source's pages make it differ from the one given. */
export function pagingRowIndex(this: Datagrid, index: number): number {
  return index + this.rowOffset;
}
/** The index within the rows that the grid holds; -1 for a row of a source's earlier pages. */
export function actualPagingRowIndex(this: Datagrid, index: number): number {
  return index >= this.rowOffset ? index - this.rowOffset : -1;
}
/** The index by which operations name a row: its actual index, but in a grouped grid its data index. */
export const fromDataIndex = (grid: Datagrid, index: number): number =>
  grid.originalDataset ? index : grid.pagingRowIndex(index);
export const toDataIndex = (grid: Datagrid, index: number): number =>
  grid.originalDataset ? index : grid.actualPagingRowIndex(index);

export function calculatePagerInfo(this: Datagrid, index: number): { page: number } {
  return { page: pageOf(index, this.settings.pagesize) };
}
