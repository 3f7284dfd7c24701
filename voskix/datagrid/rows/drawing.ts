// Puts lines into the panes and takes them out again. A row is in every pane or in none.
import $ from 'jquery';
import { keepingFocus } from '../../core/focus';
import { columnKeyOf } from '../columns/columns';
import type { Datagrid } from '../Datagrid';
import { destroyControlsIn } from '../panes';
import { endComponentsOf, startCells } from './cellControls';
import type { Line } from './lines';
import { lineHtml } from './markup';

const DETAIL = '.datagrid-expandable-row';

export interface DrawnRow {
  line: Line;
  /** The row's element in each pane, from left to right. */
  nodes: HTMLElement[];
}

/** The elements of rows together with their detail rows. */
const withDetails = (rows: readonly DrawnRow[]): HTMLElement[] =>
  rows.flatMap(({ nodes }) =>
    nodes.flatMap((node) => {
      const next = node.nextElementSibling;
      return next instanceof HTMLElement && next.matches(DETAIL) ? [node, next] : [node];
    }),
  );

/** Replaces all rows, with one piece of markup for each pane. */
export function drawLines(grid: Datagrid, lines: readonly Line[]): void {
  const markup = lines.map((line) => lineHtml(grid, line));
  const rows = lines.map((line): DrawnRow => ({ line, nodes: [] }));
  grid.drawnColumns = grid.settings.columns.map((_column, cell) => columnKeyOf(grid, cell));
  for (const { name, body } of grid.panes) {
    destroyControlsIn(body);
    $(body).empty();
    body.innerHTML = markup.map((each) => each[name]).join('');
    let at = 0;
    for (const node of body.rows) if (!node.matches(DETAIL)) rows[at++]?.nodes.push(node);
  }
  keep(grid, rows);
}

/**
 * Brings the rows in line with lines that are the drawn ones, with some more or fewer. Rows that stay keep their
 * elements, and so the focus and what is open in them. The result is the rows that are new.
 */
export function patchLines(grid: Datagrid, lines: readonly Line[]): DrawnRow[] {
  if (grid.edit && !lines.some(({ item }) => item === grid.edit?.item)) grid.settleCellEdit();
  const leaving = new Set(grid.drawn);
  // Of a group's two lines, which share their record, only the very same line stays.
  const keyOf = (line: Line): object => (line.kind === 'data' ? line.item : line);
  const present = new Map(grid.drawn.map((row) => [keyOf(row.line), row]));
  const rows = lines.map((line): DrawnRow => {
    const row = present.get(keyOf(line));
    return { line, nodes: row && leaving.delete(row) ? row.nodes : [] };
  });
  const gone = withDetails([...leaving]);
  const added = rows.filter(({ nodes }) => !nodes.length);
  const patch = (): void => {
    endComponentsOf(grid, [...leaving]);
    destroyControlsIn(...gone);
    $(gone).remove();
    addRows(grid, rows, added);
    keep(grid, rows);
    startCells(grid, added);
  };
  grid.entries.around(patch, (element) => gone.some((row) => row.contains(element)));
  return added;
}

/** Puts those rows into the panes that are new, each before the next one that stands there. */
function addRows(grid: Datagrid, rows: readonly DrawnRow[], added: readonly DrawnRow[]): void {
  const markup = new Map(added.map((row) => [row, lineHtml(grid, row.line)]));
  const parser = document.createElement('tbody');
  for (const [at, { name, body }] of grid.panes.entries()) {
    let next: Element | null = body.querySelector(':scope > .datagrid-virtual-row-bottom');
    for (const row of rows.toReversed()) {
      const fresh = markup.get(row)?.[name];
      if (fresh) {
        parser.innerHTML = fresh;
        const nodes = [...parser.rows];
        row.nodes.push(...nodes.slice(0, 1));
        for (const node of nodes) body.insertBefore(node, next);
      }
      next = row.nodes[at] ?? next;
    }
  }
}

/** Moves the elements of rows that stand out of order. A detail row goes with its row, and the focus stays. */
export function putInOrder(grid: Datagrid): void {
  const details = new Map(
    grid.drawn.flatMap(({ nodes }) => nodes.map((node) => [node, $(node).next(DETAIL).get()])),
  );
  keepingFocus(() => {
    for (const [at, { body }] of grid.panes.entries()) {
      let next: Element | null = body.querySelector(':scope > .datagrid-virtual-row-bottom');
      for (const { nodes } of grid.drawn.toReversed()) {
        const own = nodes.slice(at, at + 1);
        for (const node of [...own, ...own.flatMap((row) => details.get(row) ?? [])].reverse()) {
          if (node.nextElementSibling !== next) body.insertBefore(node, next);
          next = node;
        }
      }
    }
  });
}

function keep(grid: Datagrid, rows: DrawnRow[]): void {
  grid.drawn = rows;
  for (const row of rows) for (const node of row.nodes) grid.drawnByNode.set(node, row);
  const data = rows.map(({ line }) => line).filter(({ kind }) => kind === 'data');
  grid.currentPageRows = data.map(({ index }) => ({ dataIndex: index }));
  grid.runningCount = grid.originalDataset ? 0 : data.length;
  grid.visibleRowCount = (data.at(-1)?.position ?? -1) + 1;
}

/** Writes the numbers of the rows anew, the same in all panes. */
export function refreshIndexes(this: Datagrid): void {
  for (const { line, nodes } of this.drawn)
    if (line.kind === 'data')
      $(nodes).attr({
        'aria-rowindex': this.pagingRowIndex(line.position) + 1,
        'data-index': line.index,
        'data-lineage': line.tree?.lineage ?? null,
      });
}
