// A virtual grid draws the lines near the visible band, between two spacers that stand for the others.
import $ from 'jquery';
import { followActiveCell, returnFocus } from '../activeCell';
import { waitsForDrag } from '../arranging/draggedRow';
import type { Datagrid } from '../Datagrid';
import { showSelection } from '../selection/markers';
import { patchLines } from './drawing';
import type { Line } from './lines';
import { spanOf } from './markup';
import { metricsOf } from './rowHeight';

/** The band that is drawn, in pixels from the top of the data. */
export interface VirtualRange {
  rowHeight: number;
  top: number;
  bottom: number;
  totalHeight: number;
  bodyHeight: number;
  /** The first line in the band, and the one after its last. */
  first: number;
  end: number;
}

export function cacheVirtualStats(this: Datagrid): void {
  const { rowPx: rowHeight, headerPx } = metricsOf(this.settings.rowHeight);
  const totalHeight = rowHeight * this.lines.length;
  // A grid without a height of its own grows with its spacers; no more of it can be seen than the window shows.
  const height = this.element[0]?.offsetHeight ?? 0;
  const bodyHeight =
    (height > totalHeight || height <= headerPx + 2 ? Math.max(height, innerHeight) : height) - headerPx;
  // The pane is still scrolled as far as before when a filter has just made the data shorter.
  const scrolled = Math.min(this.bodyWrapperCenter[0]?.scrollTop ?? 0, Math.max(totalHeight - bodyHeight, 0));
  const buffer = (this.settings.virtualRowBuffer - 1) * rowHeight;
  const [top, bottom] = [Math.max(scrolled - buffer, 0), scrolled + bodyHeight + buffer];
  const [first, end] = [
    Math.ceil(top / rowHeight),
    Math.min(Math.ceil(bottom / rowHeight), this.lines.length),
  ];
  this.virtualRange = { rowHeight, top, bottom, totalHeight, bodyHeight, first, end };
}

export function linesInWindow(grid: Datagrid): readonly Line[] {
  if (grid.settings.virtualized) grid.cacheVirtualStats();
  else grid.virtualRange = undefined;
  return grid.virtualRange ? grid.lines.slice(grid.virtualRange.first, grid.virtualRange.end) : grid.lines;
}

export function isRowVisible(this: Datagrid, index: number): boolean {
  const { virtualized, paging, source, pagesize } = this.settings;
  if (virtualized) {
    if (index === 0) this.cacheVirtualStats();
    const { rowHeight = 0, top = 0, bottom = 0 } = this.virtualRange ?? {};
    return index * rowHeight >= top && index * rowHeight < bottom;
  }
  if (!paging || source || !this.pagerAPI || index <= 0) return true;
  const page = this.pagerAPI.activePage;
  return (page - 1) * pagesize <= index && index <= page * pagesize;
}

export function setVirtualHeight(this: Datagrid): void {
  if (!this.virtualRange) return;
  const { first, end, rowHeight } = this.virtualRange;
  // Whole rows, so that each row lies where it would without the window.
  const heights = { top: first * rowHeight, bottom: (this.lines.length - end) * rowHeight };
  for (const { name, body } of this.panes)
    for (const [side, height] of Object.entries(heights)) {
      let spacer = $(body).children(`.datagrid-virtual-row-${side}`);
      if (height <= 0) spacer.remove();
      else if (!spacer.length) {
        spacer = $(
          `<tr class="datagrid-virtual-row-${side}" aria-hidden="true"><td colspan="${spanOf(this, name)}"></td></tr>`,
        );
        $(body)[side === 'top' ? 'prepend' : 'append'](spacer);
      }
      spacer.css('height', height);
    }
}

/** Follows a scroll: rows are added at one end and removed at the other. The dataset is not gone through. */
export function renderWindow(this: Datagrid): void {
  if (waitsForDrag(this)) return;
  const before = this.virtualRange;
  const lines = linesInWindow(this);
  const { first, end } = this.virtualRange ?? {};
  if (before?.first === first && before?.end === end) return;
  const focused = document.activeElement;
  const scrolled = this.panes.map(({ wrapper }) => wrapper.scrollTop);
  const added = patchLines(this, lines);
  this.setVirtualHeight();
  // A chart that starts in a cell has the page laid out while the data is shorter, which scrolls a pane back.
  for (const [at, { wrapper }] of this.panes.entries())
    if (wrapper.scrollTop !== scrolled[at]) wrapper.scrollTop = scrolled[at] ?? 0;
  this.highlightKeyword(added);
  showSelection(this, added);
  this.createDraggableRows();
  this.setAlternateRowShading();
  this.activateFirstCell();
  followActiveCell(this, true);
  // The keys go on scrolling when the row with the focus has left.
  if (focused && !focused.isConnected) this.bodyWrapperCenter[0]?.focus({ preventScroll: true });
  returnFocus(this, added);
}
