// What somebody is at outlasts what the page does with the rows and columns: an open edit as long as its record and its
// column are shown, and the place between two edits as long as its record is there.
import { isEnteredIn } from '../../core/entered';
import { keepingFocus } from '../../core/focus';
import { type Column, fieldValue, type Row } from '../columns/column';
import { type ColumnKey, columnIndexFor, columnKeyOf } from '../columns/columns';
import type { Datagrid } from '../Datagrid';
import { destroyControlsIn } from '../panes';
import { callDestroyCell } from '../rows/cellControls';
import type { DrawnRow } from '../rows/drawing';
import { heirOf, heirsAmong } from '../rows/heirs';
import type { Line } from '../rows/lines';
import { columnIndexOf, drawnRowOf } from '../rows/nodes';
import type { Edit } from './Edit';

/** Whether the lines to draw, and the columns, still have a place for the open edit. */
export function isEditShown({ edit, settings }: Datagrid, lines: readonly Line[]): boolean {
  const { editor, hidden } = settings.columns[edit?.cell ?? -1] ?? {};
  return Boolean(editor && !hidden) && lines.some(({ item, isHidden }) => item === edit?.item && !isHidden);
}

/** A cell on its way from one row of its record to the next. */
export interface KeptCell {
  cell: HTMLElement;
  /** The row from which it comes, and that row's element in the cell's pane. */
  row: DrawnRow;
  node: HTMLElement;
  column: ColumnKey;
}

/** The cell that is being edited, and those of the page's own fields in which something was entered. */
function cellsInUse(grid: Datagrid): KeptCell[] {
  const fields = grid.panes.flatMap(({ body }) => [...body.querySelectorAll('input, textarea, select')]);
  const cells = new Set([
    ...(grid.edit?.node ?? []),
    ...fields.flatMap((field) => field.closest('td') ?? []),
  ]);
  return [...cells].flatMap((cell) => {
    const row = drawnRowOf(grid, cell);
    const column = grid.drawnColumns[columnIndexOf(cell)];
    if (row?.line.kind !== 'data' || column === undefined) return [];
    const isOwn = !grid.columnSettings(columnIndexFor(grid, column)).inlineEditor && isEnteredIn(cell);
    const node = cell.parentElement;
    return node && (isOwn || grid.edit?.node.is(cell)) ? { cell, row, node, column } : [];
  });
}

/** Puts a cell into the new row of its record. The result is that row, if there is one. */
function placeCell(grid: Datagrid, { cell, row: { line }, column }: KeptCell): DrawnRow | undefined {
  const item = heirOf(grid, line.item);
  const row = grid.drawn.find((each) => each.line.kind === 'data' && each.line.item === item);
  const index = columnIndexFor(grid, column);
  const [fresh] = grid.cellNode(row?.nodes[0], index);
  if (!row || !fresh) return undefined;
  callDestroyCell(grid, [row], index);
  const state = [...cell.classList].filter((name) => /^(?:is-editing|has-singlecolumn|is-active)/.test(name));
  cell.className = fresh.className;
  cell.classList.add(...state);
  cell.setAttribute('aria-colindex', String(index + 1));
  fresh.replaceWith(cell);
  return row;
}

/**
 * Draws all rows anew. The cells in which somebody edits or has entered something go into their new rows as they are, with
 * the open editor, the text and the caret.
 */
export function drawAround(grid: Datagrid, draw: () => void): void {
  const { edit, keptCells } = grid;
  // While the grid's panes are made anew, a drawing within this one places the cells.
  keptCells.push(...cellsInUse(grid));
  if (!keptCells.length) {
    draw();
    return;
  }
  keepingFocus(() => {
    for (const { cell } of keptCells) cell.remove();
    draw();
    for (const kept of keptCells.splice(0)) {
      const row = placeCell(grid, kept);
      if (edit?.node.is(kept.cell)) edit.row = row?.line.index ?? edit.row;
      else if (!row) {
        // Its record has gone.
        kept.node.append(kept.cell);
        callDestroyCell(grid, [kept.row], columnIndexOf(kept.cell));
        destroyControlsIn(kept.cell);
      }
    }
  });
  if (edit && !edit.node[0]?.isConnected) grid.settleCellEdit();
}

/** Hands the active cell and the open edit on to new rows. An edit whose record goes ends while that is still the grid's. */
export function followRows(grid: Datagrid, rows: readonly Row[]): void {
  const { edit, activeCell } = grid;
  const known = new Set(grid.isArranged ? grid.flatRows : []);
  grid.isArranged &&= rows.every((row) => known.has(row));
  const heirs = heirsAmong(grid, rows);
  if (activeCell.item) activeCell.item = heirs.of(activeCell.item) ?? activeCell.item;
  const heir = edit && heirs.of(edit.item);
  if (edit && heir) followRecord(grid, edit, heir);
  else grid.settleCellEdit();
  grid.heirs = heirs;
}

function followRecord(grid: Datagrid, edit: Edit, heir: Row): void {
  if (heir !== edit.item && grid.settings.showDirty) {
    const own = fieldValue(heir, edit.column.field);
    const entry = { originalVal: own, originalField: own, isDirty: false };
    grid.dirtyCells.set(heir, new Map([[columnKeyOf(grid, edit.cell), entry]]));
  }
  edit.item = heir;
}

/** Takes new columns over. An edit goes with its column, or ends while that is still there. */
export function followColumns(grid: Datagrid, columns: readonly Column[], take: () => void): void {
  const { edit } = grid;
  const key = edit && columnKeyOf(grid, edit.cell);
  const stays = columns.some(({ id, editor, hidden }) => id !== undefined && id === key && editor && !hidden);
  if (!stays) grid.settleCellEdit();
  take();
  if (!grid.edit || key === undefined) return;
  grid.edit.cell = columnIndexFor(grid, key);
  grid.edit.column = grid.columnSettings(grid.edit.cell);
}
