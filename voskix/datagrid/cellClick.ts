// A click in a cell, step by step: the row event, the active cell, opening, selecting, editing, the column's own.
import $ from 'jquery';
import type { Column } from './columns/column';
import type { Datagrid } from './Datagrid';
import { leaveEdit } from './editing/opening';
import { formatters } from './formatters';
import { openCellMenu } from './menus';
import type { Line } from './rows/lines';
import { columnIndexOf } from './rows/nodes';
import { SELECTION_BOX } from './selection/markers';
import { selectRangeTo } from './selection/selecting';

const NO_TEXT_FIELD =
  '.dropdown, :file, :image, input:button, :submit:not(button), :reset, :checkbox, :radio';

/** What stands in a cell, without the icons of messages and of the row's status, which need not come back with a new row. */
const PARTS = ':not(.datagrid-message-icon, .datagrid-message-icon *, .icon-rowstatus, .icon-rowstatus *)';

interface Click {
  grid: Datagrid;
  event: JQuery.TriggeredEvent;
  target: JQuery;
  cell: JQuery;
  column: Column;
}

/**
 * Commits the entry in another cell, before the clicked row tells of itself. The page may draw that row anew for it. The click
 * then goes on at the same part of the new cell, which the active one has followed. The columns may have another width by then.
 */
function commitFirst(grid: Datagrid, event: JQuery.TriggeredEvent): void {
  const parts = $(event.currentTarget).find(PARTS);
  grid.setActiveCell(event.currentTarget);
  grid.commitCellEdit();
  const [cell] = grid.activeCell.node ?? [];
  if (!cell || event.target.isConnected) return;
  const drawn = $(cell).find(PARTS);
  const target = drawn.length === parts.length ? drawn[parts.index(event.target)] : undefined;
  Object.assign(event, { currentTarget: cell, target: target ?? cell });
}

export function handleCellClick(grid: Datagrid, event: JQuery.TriggeredEvent): void {
  // Pressing a cell has given the focus to its pane. A button in a cell keeps it.
  const pane = grid.panes.find(({ wrapper }) => wrapper === document.activeElement);
  if (grid.edit && pane) {
    commitFirst(grid, event);
    // The page may have removed the clicked row for that entry.
    if (!event.currentTarget.isConnected) {
      pane.wrapper.focus({ preventScroll: true });
      return;
    }
  }
  const [cell, target] = [$<HTMLElement>(event.currentTarget), $<HTMLElement>(event.target)];
  const column = grid.columnSettings(columnIndexOf(cell));
  const click = { grid, event, target, cell, column };
  const line = grid.lineOf(cell);
  if (event.type === 'select') {
    // The event comes late, and the focus may have moved on.
    if (column.inlineEditor && target.is(':focus')) offerForEditing(click);
    return;
  }
  // A double click comes after its two clicks, and would count as a third.
  if (event.type === 'dblclick' && !grid.settings.dblClickApply) return;
  // A label's field is clicked next, and that click counts.
  const field = target.closest<HTMLLabelElement>('label')[0]?.control;
  if (event.type === 'click' && field?.matches(':enabled') && !field.contains(event.target)) return;
  if (cell.is('.has-btn-actions') && !target.closest('.btn-actions').length) {
    grid.setActiveCell(cell);
    return;
  }
  if (target.closest('a[disabled]').length && column.formatter === formatters.Hyperlink) {
    event.preventDefault();
    event.stopImmediatePropagation();
    return;
  }
  if (!target.closest('td').is(cell)) event.preventDefault();
  grid.triggerRowEvent(event.type, event, true);
  // A handler of that event may have drawn the rows anew.
  if (!cell[0]?.isConnected && grid.element[0]?.isConnected) return;
  grid.setActiveCell(cell);

  if (target.closest('.datagrid-expand-btn').length) {
    // An edit in a closed group could not be seen, and would refuse whatever the user does next.
    leaveEdit(grid, () => toggleRow(click));
  } else if (line?.kind === 'data') {
    if (line.tree && !target.closest('a, button').length)
      grid.toggleChildren(event, grid.actualRowIndex(cell));
    select(click);
    askColumn(click, line);
  }
}

function toggleRow({ grid, event, cell }: Click): void {
  const row = cell.parent();
  const index = grid.actualRowIndex(row);
  if (!Number.isNaN(index)) grid.toggleRowDetail(index);
  grid.toggleGroupChildren(row);
  if (!Number.isNaN(index)) grid.toggleChildren(event, index);
}

function select({ grid, event, target, cell }: Click): void {
  const { selectable, clickToSelect, dblClickApply } = grid.settings;
  const row = cell.parent();
  const index = grid.actualRowIndex(row);
  const isOnBox = target.is(SELECTION_BOX) || target.find(SELECTION_BOX).length === 1;
  if (selectable === 'mixed' && !isOnBox) {
    const from = grid.actualRowIndex(grid.tableBody.children('.is-rowactivated'));
    if (event.shiftKey && from >= 0) grid.selectRowsBetweenIndexes([from, index]);
    grid.toggleRowActivation(row);
    return;
  }
  if (!selectable || !(clickToSelect || isOnBox) || target.closest('.datagrid-drilldown').length) return;
  // While a cell is edited, a click into the text of a selected row leaves that selected. One on its box means the box.
  const choose = (): void => {
    // While the entry was asked about, its own cell was the active one.
    if (!grid.activeCell.node?.is(cell)) grid.setActiveCell(cell);
    if (event.shiftKey && selectRangeTo(grid, row)) {
      event.preventDefault();
      return;
    }
    grid.toggleRowSelection(row, event.type === 'dblclick');
    if (dblClickApply && event.type === 'click') grid.ask('ischanged');
  };
  if (isOnBox) leaveEdit(grid, choose);
  else choose();
}

function offerForEditing({ grid, event, cell }: Click): void {
  if (!grid.activeCell.node?.is(cell)) grid.setActiveCell(cell);
  const isOpened = grid.makeCellEditable(grid.actualRowIndex(cell), columnIndexOf(cell), event);
  if (isOpened && grid.settings.actionableMode)
    grid.after(0, () => {
      if (cell.has('textarea, input').length && !cell.has(NO_TEXT_FIELD).length) grid.quickEditMode = true;
    });
}

function askColumn(click: Click, line: Line): void {
  const { grid, event, target, cell, column } = click;
  const kind = column.editor?.kind;
  if (Number.isNaN(columnIndexOf(cell)) || (kind === 'checkbox' && !target.is('.datagrid-checkbox'))) return;
  // Enter clicks a cell itself, which gives no star. A pointer gives one so, since an empty cell may show none.
  if (kind === 'favorite' && target.is(cell) && event.detail === 0) return;
  if ($('#colorpicker-menu').is('.is-open')) return;
  // A click on a row's box waits for the open edit itself, and a second step would take its place.
  if (!grid.edit || !cell.has(SELECTION_BOX).length) offerForEditing(click);
  if (column.click && isOnControl(click))
    column.click(event, [
      { row: line.index, cell: grid.activeCell.cell, item: line.item, originalEvent: event },
    ]);
  if (column.inlineEditor && event.target instanceof HTMLInputElement) {
    event.target.focus();
    event.target.select();
    event.stopPropagation();
  }
  if (column.menuId) openCellMenu(grid, cell, column);
}

/** Whether a click has hit what a column's `click` stands for. A button counts even in a cell that is read only. */
function isOnControl({ grid, target, cell }: Click): boolean {
  const control = target
    .closest('button:not(.trigger), input:checkbox, a, img')
    .filter((_at, each) => cell.has(each).length > 0);
  if (!control.length || control.is('[disabled]')) return false;
  if (cell.is('.is-focusable') && !control.is(grid.buttonSelector)) return false;
  return !cell.is('.is-cell-readonly') || control.is('button');
}
