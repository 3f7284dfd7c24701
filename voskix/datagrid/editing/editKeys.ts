// The keys that edit.
//
//   on a cell      Enter, F2 or a typed character open it; Space ticks a box; Alt+Down opens a list or picker
//   in an editor   Enter commits and goes down, Tab to the next editable cell, with Shift back; Escape cancels
import $ from 'jquery';
import type { Datagrid } from '../Datagrid';
import { reach, shownColumns, showWhole } from '../keys';
import { hasNextPage } from '../paging';
import { columnIndexOf, visibleRows } from '../rows/nodes';
import { type Edit, isToggle, keyOf } from './Edit';
import { leaveEdit } from './opening';

/** The editors that take no typing. They open only when they are asked to. */
const UNTYPED = /checkbox|favorite|fileupload|colorpicker|editor/;
const WITH_POPUP = /dropdown|multiselect|date|time|lookup|colorpicker/;

/** Answers a key in a body cell; true when the grid is to do nothing more with it. */
export function handleEditKey(this: Datagrid, event: JQuery.KeyDownEvent): boolean {
  if (event.originalEvent?.isComposing) return true;
  if (this.edit?.node.is(event.currentTarget) && !this.edit.isWaiting) {
    if (answerInEditor(this, this.edit, event)) event.preventDefault();
    return true;
  }
  const { node, cell } = this.activeCell;
  if (!node || cell === null || !this.isCellEditable(this.dataRowIndex(node), cell)) return false;
  const kind = this.columnSettings(cell).editor?.kind ?? '';
  const key = keyOf(event);
  if (key === 'Tab' && this.settings.actionableMode && this.setNextActiveCell(event)) event.preventDefault();
  // A button or link in the cell answers for itself.
  if (!node.is(event.target) || !opens(kind, event)) return false;
  if (this.activeCell.isPassed && /^(?:Enter|[^ ])$/.test(key)) return true;
  // The button of a tree's row keeps Enter.
  if (key === 'Enter' && node.has('.datagrid-expand-btn:enabled').length) return false;
  if (!openActiveCell(this, event)) return false;
  // A typed character goes on into the field, which has the focus by now.
  if (key.length > 1 || key === ' ' || !$(document.activeElement ?? []).is('input, textarea'))
    event.preventDefault();
  return true;
}

function opens(kind: string, event: JQuery.KeyDownEvent): boolean {
  const key = keyOf(event);
  if (isToggle(kind)) return key === ' ' && !event.shiftKey;
  if (key === 'Enter' || key === 'F2') return true;
  if (key === 'ArrowDown') return event.altKey && WITH_POPUP.test(kind);
  if (kind === 'fileupload') return key === 'Backspace' || key === 'Delete';
  // Control with Alt is the key for a keyboard's third level.
  const isShortcut = event.metaKey || (event.ctrlKey && !event.altKey);
  return key.length === 1 && key !== ' ' && !isShortcut && !UNTYPED.test(kind);
}

function openActiveCell(grid: Datagrid, event: JQuery.TriggeredEvent): boolean {
  const { node } = grid.activeCell;
  if (!node || !grid.makeCellEditable(grid.actualRowIndex(node), columnIndexOf(node), event)) return false;
  if (grid.edit?.column.inlineEditor) node.find('input').trigger('focus').trigger('select');
  return true;
}

/** Whether the key was used. */
function answerInEditor(grid: Datagrid, { editor }: Edit, event: JQuery.KeyDownEvent): boolean {
  const key = keyOf(event);
  if (key === 'Tab') return grid.setNextActiveCell(event);
  if (key === 'Escape') {
    // The editor's list closes first.
    if (event.target.matches('[aria-expanded="true"]')) return false;
    grid.cancelCellEdit();
    event.stopPropagation(); // a dialog around the grid stays open
    return true;
  }
  const isLineBreak = event.target.matches('textarea') && !event.ctrlKey && !event.metaKey;
  const isStep = /^Arrow(?:Up|Down)$/.test(key) && grid.quickEditMode && editor.name === 'input';
  if (!isStep && (key !== 'Enter' || isLineBreak || event.target.matches('button'))) return false;
  grid.setNextActiveCell(event);
  event.stopPropagation(); // nor does Enter press its main button
  return true;
}

/**
 * Commits and moves on: by Tab to the next cell that can be edited, else to the cell below. In actionable mode a key
 * opens that cell too. False when there is no such cell, and the focus may leave the grid.
 */
export function setNextActiveCell(this: Datagrid, event?: JQuery.TriggeredEvent): boolean {
  const { quickEditMode } = this;
  let isUsed = true;
  leaveEdit(this, () => {
    const { node, row, cell } = this.activeCell;
    if (!node || row === null || cell === null) return;
    const key = keyOf(event);
    const step = (key && event?.shiftKey) || key === 'ArrowUp' ? -1 : 1;
    const next =
      key === 'Tab' ? nextEditable(this, row, cell, step) : ([reach(this, row + step), cell] as const);
    isUsed = Boolean(next);
    if (!next) return;
    this.setActiveCell(...next);
    if (next[1] !== cell) showWhole(this);
    this.activeCell.isPassed = step > 0 && this.activeCell.node?.is(node) && hasNextPage(this);
    const isTyped = !UNTYPED.test(this.columnSettings(next[1]).editor?.kind ?? '');
    if (event && key && this.settings.actionableMode && isTyped && !this.activeCell.node?.is(node))
      this.quickEditMode = (openActiveCell(this, event) && quickEditMode) || this.quickEditMode;
  });
  return isUsed;
}

/** The visual row and the column of the nearest editable cell in reading order. */
function nextEditable(grid: Datagrid, row: number, cell: number, step: number): [number, number] | undefined {
  const [rows, columns] = [visibleRows(grid), shownColumns(grid)];
  const first = row * columns.length + columns.indexOf(cell) + step;
  for (let at = first; at >= 0 && at < rows.length * columns.length; at += step) {
    const place: [number, number] = [Math.floor(at / columns.length), columns[at % columns.length] ?? 0];
    const line = rows[place[0]]?.line;
    if (line?.kind === 'data' && grid.isCellEditable(line.index, place[1])) return place;
  }
  return undefined;
}
