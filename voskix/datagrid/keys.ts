// The keys of a grid. They move through the cells and the header; Enter and Space act on the cell that has the focus.
import $ from 'jquery';
import { isRTL } from '../core/direction';
import { FIELDS } from '../core/focus';
import { hasFocusInside, setTabStop } from './activeCell';
import { headerOver } from './columns/header';
import type { Datagrid } from './Datagrid';
import { isInPopup } from './editing/opening';
import { isOwnCell, pressHeader } from './events';
import { columnIndexOf, fromDataIndex, visibleRows } from './rows/nodes';
import { metricsOf } from './rows/rowHeight';
import { selectRangeTo } from './selection/selecting';

/** The row that stands for the header, above the first. */
const HEADER = -1;
const ANSWERS_ITSELF = `${FIELDS}, .datagrid-filter-wrapper`;
const PRESSABLE = '.datagrid-expand-btn:enabled, button:enabled:not([aria-hidden]), a[href]';

export function handleKeys(this: Datagrid): void {
  // Whoever opens the cell, or comes back to it, means this one. A drawing takes the focus away without a next place.
  this.on('focusout', 'td', ({ relatedTarget }) => {
    if (relatedTarget) this.activeCell.cameBy = undefined;
  });
  // A click on an empty part of the page names no next place either, but the Tab key leads back from there.
  this.on('keyup', 'td', ({ key }) => {
    if (key === 'Tab' && typeof this.activeCell.cameBy === 'object') this.activeCell.cameBy = undefined;
  });
  // Whoever has gone on to another field is not called back by a drawing: the next keys would land in the record here.
  this.listen(document, 'focusin', ({ target }) => {
    const isInCell = Boolean(this.lineOf(target));
    if (isInCell || ($(target).is(FIELDS) && !isInPopup(this, target))) this.activeCell.isFocused = isInCell;
  });
  // Only a moment later it shows who has left the grid: a drawing gives the focus back.
  this.on('focusout', () =>
    this.after(0, () => {
      this.keepsOrder &&= Boolean(this.edit) || hasFocusInside(this);
    }),
  );
  // When a row is scrolled away, a pane has its focus too, but that comes from no other element.
  this.on('focusin', ({ target, relatedTarget }) => {
    this.activeCell.isPaneWanted =
      Boolean(relatedTarget) && target.matches('.datagrid-wrapper:focus-visible');
  });
  this.on('keydown', 'td, th', (event) => {
    const cell = event.currentTarget;
    if (!isOwnCell(this, cell) || event.isDefaultPrevented()) return;
    if (cell.matches('td')) {
      // The Tab key brings the focus without making the cell active.
      if (!this.activeCell.node?.is(cell)) this.setActiveCell(cell);
      if (this.settings.onKeyDown?.(event, this.activeCell) === false || this.handleEditKey(event)) return;
    }
    if (event.altKey || event.target.closest(ANSWERS_ITSELF)) return;
    if (move(this, cell, event) || press(this, cell, event)) event.preventDefault();
  });
}

/** The indexes of the columns as they stand on the screen. */
export const shownColumns = (grid: Datagrid, cell?: HTMLElement): number[] =>
  cell?.matches('th')
    ? grid.headerNodes().not('.is-hidden').get().map(columnIndexOf)
    : grid.panes.flatMap(({ name }) =>
        grid.settings.columns.flatMap(({ id, hidden }, index) =>
          !hidden && grid.getContainer(id) === name ? index : [],
        ),
      );

function move(grid: Datagrid, cell: HTMLElement, event: JQuery.KeyDownEvent): boolean {
  const { cellNavigation, rowHeight, keyRowSelect } = grid.settings;
  const isHeader = cell.matches('th');
  const columns = shownColumns(grid, cell);
  const row = isHeader ? HEADER : grid.visualRowIndex(cell);
  const at = columns.indexOf(isHeader ? columnIndexOf(cell) : (grid.activeCell.cell ?? 0));
  const rowsInView = Math.max(
    1,
    Math.floor(Math.min(grid.element.height() ?? 0, innerHeight) / metricsOf(rowHeight).rowPx) - 2,
  );
  const forward = isRTL() ? -1 : 1;
  const toEnds = event.ctrlKey || event.metaKey || !cellNavigation;
  const steps: Record<string, readonly [rows: number, columns: number]> = {
    ArrowUp: [-1, 0],
    ArrowDown: [1, 0],
    ArrowLeft: [0, -forward],
    ArrowRight: [0, forward],
    PageUp: [-rowsInView, 0],
    PageDown: [rowsInView, 0],
    Home: [toEnds ? -Infinity : 0, -Infinity],
    End: [toEnds ? Infinity : 0, Infinity],
  };
  const [down, across] = steps[event.key] ?? [];
  if (down === undefined || across === undefined || (!down && !cellNavigation && !isHeader)) return false;
  const column = columns[Math.min(Math.max(at + across, 0), columns.length - 1)] ?? 0;
  if (isHeader ? down <= 0 : row === 0 && down === -1 && !grid.virtualRange?.first) {
    const header = headerOver(grid, column);
    if (header.length) setTabStop(grid, header);
    header[0]?.focus();
    grid.activeCell.isFocused = false;
    return true;
  }
  grid.setActiveCell(reach(grid, row + down), column);
  if (across) showWhole(grid);
  const index = fromDataIndex(grid, grid.dataRowIndex(grid.activeCell.node));
  if (keyRowSelect && down && index >= 0) grid.selectRow(index);
  return true;
}

/** Scrolls the active cell into sight. The focus leaves one as it is of which a part shows. */
export const showWhole = ({ activeCell: { node } }: Datagrid): void =>
  node?.[0]?.scrollIntoView?.({ block: 'nearest', inline: 'nearest' });

/** The visual index of the row nearest to the one wanted. A virtual grid scrolls until that row is drawn. */
export function reach(grid: Datagrid, wanted: number): number {
  const range = grid.virtualRange;
  if (!range) return Math.min(Math.max(wanted, 0), visibleRows(grid).length - 1);
  const line = Math.min(Math.max(range.first + wanted, 0), grid.lines.length - 1);
  if (line < range.first || line >= range.end) {
    for (const { wrapper } of grid.panes) wrapper.scrollTop = line * range.rowHeight;
    grid.renderWindow();
  }
  return line - (grid.virtualRange?.first ?? 0);
}

function press(grid: Datagrid, cell: HTMLElement, event: JQuery.KeyDownEvent): boolean {
  if (event.key !== 'Enter' && event.key !== ' ') return false;
  const control = cell.querySelector<HTMLElement>(PRESSABLE);
  const selects = event.key === ' ' && grid.settings.selectable && grid.lineOf(cell)?.kind === 'data';
  // A button or link that has the focus answers by itself.
  if (event.target !== cell) return false;
  if (cell.matches('th')) pressHeader(grid, cell);
  else if (selects && event.shiftKey && selectRangeTo(grid, cell)) return true;
  else if (selects) grid.toggleRowSelection($(cell).parent());
  else if (control) control.click();
  else if (event.key === 'Enter') cell.click();
  else return false;
  return true;
}
