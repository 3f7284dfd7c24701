// What a grid hears, and the row events that it raises.
import $ from 'jquery';
import { controlOf } from '../core/Control';
import { controlAt } from '../core/controlAt';
import { whenShown } from '../core/whenShown';
import { cultureOf } from '../locale/calendar';
import { handleResizing } from './arranging/columnWidths';
import { handleCellClick } from './cellClick';
import type { Row } from './columns/column';
import { renderColumns } from './columns/widths';
import type { Datagrid } from './Datagrid';
import { handleInlineFocus, leaveEdit } from './editing/opening';
import { handleDetailEvents } from './expansion/details';
import { fitFrozenDetails } from './expansion/frozenDetails';
import { handlePaste } from './export/paste';
import { readFilterRow, renewRange } from './filtering/conditions';
import { openContextMenu } from './menus';
import { fitToBars } from './panes';
import { columnIndexOf } from './rows/nodes';
import { writeToolbarTexts } from './toolbar';

interface RowEvent {
  row: number;
  rowElem: JQuery;
  cell: number;
  cellElem: JQuery;
  item: Row;
  originalEvent: JQuery.TriggeredEvent;
}

/** Whether a cell is this grid's own: not the cell of a detail row, nor of a table or grid inside. */
export const isOwnCell = (grid: Datagrid, cell: HTMLElement): boolean =>
  cell.matches('th')
    ? grid.panes.some(({ table }) => table.tHead?.contains(cell))
    : grid.lineOf(cell) !== undefined;

export function handleEvents(grid: Datagrid): void {
  grid.on('click dblclick select', 'td', (event: JQuery.TriggeredEvent) => {
    if (isOwnCell(grid, event.currentTarget)) handleCellClick(grid, event);
  });
  grid.on('click', 'th[data-column-id]', ({ currentTarget, target }) => {
    if (isOwnCell(grid, currentTarget) && !target.closest('.datagrid-filter-wrapper'))
      pressHeader(grid, currentTarget);
  });
  grid.on('contextmenu', 'td, th', (event) => {
    const isInField = event.target.matches('input, textarea');
    if (isOwnCell(grid, event.currentTarget) && !isInField)
      openContextMenu(grid, $(event.currentTarget), event);
  });

  // The pointer is over one pane only, and the row runs through all of them.
  grid.on('mouseenter mouseleave', '.datagrid-row', ({ currentTarget, type }: JQuery.TriggeredEvent) => {
    if (grid.panes.length > 1)
      grid.dataRowNode(grid.dataRowIndex(currentTarget)).toggleClass('is-hover-row', type === 'mouseenter');
  });
  grid.on('focusin', 'td input', (event) => handleInlineFocus(grid, event));
  handleDetailEvents(grid);
  handleResizing(grid);
  handlePaste(grid);

  const refit = grid.debounced(100, ({ type }: JQuery.TriggeredEvent) => {
    const { offsetWidth = 0 } = grid.element[0] ?? {};
    // An open dialog only hides the page's scroll bar, which comes back without a word.
    if (type !== 'open' && offsetWidth && offsetWidth !== grid.elemWidth) {
      grid.elemWidth = 0;
      renderColumns(grid);
    }
    if (grid.settings.virtualized) grid.renderWindow();
    grid.setScrollClass();
  });
  // A grid that was built out of sight could not be measured.
  whenShown(grid, grid.element, () => {
    if (grid.elemWidth === grid.element[0]?.offsetWidth) return;
    grid.elemWidth = 0;
    grid.renderRows();
  });
  // The page may give the grid alone another size, which no event tells.
  const fitSoon = grid.debounced(0, () => {
    fitToBars(grid);
    fitFrozenDetails(grid);
  });
  if (grid.element[0] && 'ResizeObserver' in window)
    grid.own(new ResizeObserver(() => fitSoon())).observe(grid.element[0]);
  grid.listen(window, 'resize orientationchange', refit);
  grid.listen(document.body, 'open resize', refit);
  grid.listen(document.documentElement, 'themechanged', () => {
    grid.forgetWidths();
    grid.renderRows();
  });
  let { numbers } = cultureOf();
  grid.listen(document.documentElement, 'culturechanged', () => {
    // What stands in the filter row is read by the culture in which it was written.
    const conditions = readFilterRow(grid);
    for (const condition of [...conditions, ...grid.filterExpr]) renewRange(condition, numbers);
    ({ numbers } = cultureOf());
    writeToolbarTexts(grid);
    grid.rerender();
    grid.setFilterConditions(conditions);
    controlOf(grid.emptyMessageContainer.children(), 'emptymessage')?.updated();
    if (grid.isAnswered) grid.displayCounts(grid.lastCount);
  });
}

/** A header sorts by its column. That of the selection column selects all rows, or none when any is selected. */
export function pressHeader(grid: Datagrid, header: HTMLElement): void {
  const box = header.querySelector('.datagrid-column-wrapper .datagrid-checkbox');
  const { id } = grid.columnSettings(columnIndexOf(header));
  leaveEdit(grid, () => {
    if (!box) {
      if (id !== undefined && header.matches('.is-sortable')) grid.setSortColumn(id);
    } else if (!box.matches('.is-checked')) grid.selectAllRows();
    else if (grid.settings.selectAllCurrentPage) grid.unSelectAllRowsCurrentPage();
    else grid.unSelectAllRows();
  });
}

export function triggerRowEvent(
  this: Datagrid,
  name: string,
  event: JQuery.TriggeredEvent,
  stops = false,
): false {
  const cellElem = $<HTMLElement>(event.target).closest('td');
  const line = this.lineOf(cellElem);
  if (stops && !event.target.closest('a')) {
    event.stopPropagation();
    // An open editor and the page's own fields need their clicks, which tick boxes and open the file chooser.
    // A button submits a form only where its markup says so: pages leave the type out.
    const control = controlAt(event.currentTarget, event.target).not('button:not([type])');
    if (!cellElem.is('.is-editing') && !control.length) event.preventDefault();
  }
  if (line?.kind !== 'data') return false;
  const row = line.tree ? this.pagingRowIndex(line.position) : line.position;
  const told: RowEvent = {
    row,
    rowElem: cellElem.parent(),
    cell: cellElem.index(),
    cellElem,
    item: line.item,
    originalEvent: event,
  };
  this.raise(name, told);
  return false;
}
