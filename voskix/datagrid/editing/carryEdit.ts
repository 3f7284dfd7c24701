// What somebody is at outlasts what the page does with the rows and columns: an open edit as long as its record and its
// column are shown, and the place between two edits as long as its record is there.
import { keepingFocus } from '../../core/focus';
import type { Heirs } from '../../core/Heirs';
import { type Column, fieldValue, type Row } from '../columns/column';
import { type ColumnKey, columnIndexFor, columnKeyOf } from '../columns/columns';
import type { Datagrid } from '../Datagrid';
import { heirsAmong } from '../rows/heirs';
import type { Line } from '../rows/lines';
import { columnIndexOf, rowShowing } from '../rows/nodes';
import type { Edit } from './Edit';

/** Whether the lines to draw, and the columns, still have a place for the open edit. */
export function isEditShown({ edit, settings }: Datagrid, lines: readonly Line[]): boolean {
  const { editor, hidden } = settings.columns[edit?.cell ?? -1] ?? {};
  return Boolean(editor && !hidden) && lines.some(({ item, isHidden }) => item === edit?.item && !isHidden);
}

/** Puts the cell that is being edited into the new row of its record, with the open editor, the text and the caret. */
function placeEdit(grid: Datagrid, edit: Edit, cell: HTMLElement, column: ColumnKey): void {
  const row = rowShowing(grid, edit.item);
  const index = columnIndexFor(grid, column);
  const [fresh] = grid.cellNode(row?.nodes[0], index);
  if (!row || !fresh) return;
  const state = [...cell.classList].filter((name) => /^(?:is-editing|has-singlecolumn|is-active)/.test(name));
  cell.className = fresh.className;
  cell.classList.add(...state);
  cell.setAttribute('aria-colindex', String(index + 1));
  fresh.replaceWith(cell);
  edit.row = row.line.index;
}

/** Draws all rows anew around the cell that is being edited. */
export function drawAround(grid: Datagrid, draw: () => void): void {
  const { edit } = grid;
  const [cell] = edit?.node ?? [];
  const column = grid.drawnColumns[columnIndexOf(cell)];
  if (!edit || !cell || column === undefined) {
    draw();
    return;
  }
  keepingFocus(() => {
    cell.remove();
    draw();
    // While the grid's panes are made anew, a drawing within this one places it.
    if (!cell.isConnected) placeEdit(grid, edit, cell, column);
  });
  if (!cell.isConnected) grid.settleCellEdit();
}

/** Hands the active cell and the open edit on to new rows. An edit whose record goes ends while that is still the grid's. */
export function followRows(grid: Datagrid, rows: readonly Row[]): void {
  const { edit, activeCell } = grid;
  const known = new Set(grid.isArranged ? grid.flatRows : []);
  grid.isArranged &&= rows.every((row) => known.has(row));
  const heirs = heirsAmong(grid, rows);
  if (activeCell.item) activeCell.item = heirs.of(activeCell.item) ?? activeCell.item;
  grid.goal &&= heirs.of(grid.goal);
  grid.pasted = grid.pasted.map((item) => item && heirs.of(item));
  const heir = edit && heirs.of(edit.item);
  if (edit && heir) followRecord(grid, edit, heir);
  else grid.settleCellEdit();
  if (grid.settings.treeGrid) carryBranches(grid, heirs);
  // A source may send any record again.
  grid.entries.carry((item) => heirs.of(item) ?? (grid.settings.source ? item : undefined));
  grid.heirs = heirs;
}

/** Keeps the branches open that the user has opened, where the new rows do not say what is open. */
function carryBranches(grid: Datagrid, heirs: Heirs<Row>): void {
  for (const item of grid.activeRows()) {
    const heir = item.expanded ? heirs.of(item) : undefined;
    if (heir) heir.expanded ??= true;
  }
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
