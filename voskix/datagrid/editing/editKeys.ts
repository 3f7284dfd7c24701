// The keys that edit.
//
//   on a cell      Enter, F2 or a typed character open it; Space ticks a box; Alt+Down opens a list or picker;
//                  Tab goes on when its entry has just been ticked or chosen, or Tab has led to it from an entry
//   in an editor   Enter commits and goes down, Tab to the next editable cell, with Shift back; Escape cancels
import $ from 'jquery';
import type { Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { reach, shownColumns, showWhole } from '../keys';
import { hasOtherPages } from '../paging';
import type { Line } from '../rows/lines';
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
  const { node, cell, cameBy } = this.activeCell;
  if (!node || cell === null) return false;
  const isEditable = this.isCellEditable(this.dataRowIndex(node), cell);
  // The entry itself may have locked its cell.
  if (!isEditable && cameBy !== 'choice') return false;
  const kind = this.columnSettings(cell).editor?.kind ?? '';
  const key = keyOf(event);
  if (key === 'Tab' && goesOnByTab(this, kind, event) && this.setNextActiveCell(event))
    event.preventDefault();
  // A button or link in the cell answers for itself.
  if (!isEditable || !node.is(event.target) || !opens(kind, event)) return false;
  if (typeof cameBy === 'object' && /^(?:Enter|[^ ])$/.test(key)) {
    // The page may have added a record meanwhile, and the user may turn back.
    if (key === 'Enter' && (event.shiftKey || this.activeRows().length > cameBy.passed))
      this.setNextActiveCell(event);
    return true;
  }
  // The button of a tree's row keeps Enter.
  if (key === 'Enter' && node.has('.datagrid-expand-btn:enabled').length) return false;
  if (!openActiveCell(this, event)) return false;
  // A typed character goes on into the field, which has the focus by now.
  if (key.length > 1 || key === ' ' || !$(document.activeElement ?? []).is('input, textarea'))
    event.preventDefault();
  return true;
}

/** Whether Tab goes on to an editable cell from one that is closed. Only after a choice may that lie in another record. */
function goesOnByTab(grid: Datagrid, kind: string, { shiftKey }: JQuery.KeyDownEvent): boolean {
  const { row, cell, item, cameBy } = grid.activeCell;
  if (grid.settings.actionableMode || (cameBy === 'choice' && !isToggle(kind))) return true;
  if (typeof cameBy !== 'string' || row === null || cell === null) return false;
  return nextEditable(grid, row, cell, shiftKey ? -1 : 1)?.[0] === item;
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
  const key = keyOf(event);
  const step = (key && event?.shiftKey) || key === 'ArrowUp' ? -1 : 1;
  let isAtEnd = false;
  const find = (): number | undefined => {
    const { row, cell, item } = this.activeCell;
    const next = (key === 'Tab' ? nextEditable : nextRecord)(this, row ?? 0, cell ?? 0, step);
    this.goal = next?.[0];
    isAtEnd = key !== 'Tab' && this.goal === item;
    return next?.[1];
  };
  const { row: before } = this.activeCell;
  let column = find();
  let isUsed = true;
  leaveEdit(this, () => {
    const { node, row, cell, item } = this.activeCell;
    if (!node || row === null || cell === null) return;
    // Where the entry has put its record elsewhere, or hidden it, the user still means the one that was next.
    if (row === before && node[0]?.isConnected) column = find();
    isUsed = column !== undefined;
    // From the last record only the page can have led on, as to one that it has added.
    if (isAtEnd && item !== this.goal) return;
    const at = reachableLines(this).findIndex(({ item }) => item === this.goal);
    if (column === undefined || at < 0) return;
    this.setActiveCell(reach(this, at - (this.virtualRange?.first ?? 0)), column);
    if (column !== cell) showWhole(this);
    const passed = step < 0 ? 0 : this.activeRows().length;
    this.activeCell.cameBy = key === 'Tab' ? key : isAtEnd && !isOnlyRecord(this) ? { passed } : undefined;
    const isTyped = !UNTYPED.test(this.columnSettings(column).editor?.kind ?? '');
    if (event && key && this.settings.actionableMode && isTyped && !isAtEnd)
      this.quickEditMode = (openActiveCell(this, event) && quickEditMode) || this.quickEditMode;
  });
  return isUsed;
}

/** The lines that the keys move through. A virtual grid has drawn only some of them. */
const reachableLines = (grid: Datagrid): readonly Line[] =>
  grid.virtualRange ? grid.lines : visibleRows(grid).map(({ line }) => line);

/** A record, and the index of a column. */
type Place = [item: Row | undefined, cell: number];

/** The place in the nearest record above or below, or the same one past the last. */
function nextRecord(grid: Datagrid, row: number, cell: number, step: number): Place {
  const lines = reachableLines(grid);
  const from = row + (grid.virtualRange?.first ?? 0);
  let at = from + step;
  while (lines[at] && lines[at]?.kind !== 'data') at += step;
  return [(lines[at] ?? lines[from])?.item, cell];
}

/** In the only record, what is typed next corrects the entry. */
const isOnlyRecord = (grid: Datagrid): boolean =>
  grid.lines.filter(({ kind, isHidden }) => kind === 'data' && !isHidden).length < 2 && !hasOtherPages(grid);

/** The place of the nearest editable cell in reading order. */
function nextEditable(grid: Datagrid, row: number, cell: number, step: number): Place | undefined {
  const [rows, columns] = [visibleRows(grid), shownColumns(grid)];
  const first = row * columns.length + columns.indexOf(cell) + step;
  for (let at = first; at >= 0 && at < rows.length * columns.length; at += step) {
    const column = columns[at % columns.length] ?? 0;
    const line = rows[Math.floor(at / columns.length)]?.line;
    if (line?.kind === 'data' && grid.isCellEditable(line.index, column)) return [line.item, column];
  }
  return undefined;
}
