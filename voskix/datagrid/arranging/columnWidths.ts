// The width of a column: set by the caller, by the handle at the end of its header, or with Alt, Shift and an arrow key.
import $ from 'jquery';
import { isRTL } from '../../core/direction';
import { clamp } from '../../core/numbers';
import type { Column } from '../columns/column';
import { columnsUnderHeader } from '../columns/header';
import { fixedWidthOf } from '../columns/widths';
import type { Datagrid } from '../Datagrid';
import { columnIndexOf } from '../rows/nodes';
import { dragOnce } from './dragOnce';

const LEAST_PX = 12;
const MOST_PX = { resized: 2000, neighbour: 1000 };
const KEY_STEP_PX = 16;

/** Sets a width in pixels; a text is a percentage of the grid's. With `isShownNow` it does not wait for a render. */
export function setColumnWidth(this: Datagrid, id: string, width: number | string, isShownNow = false): void {
  const index = this.columnIdxById(id);
  const column = this.settings.columns[index];
  const number = Number.parseFloat(String(width));
  if (!column || !(number > 0)) return;
  const isShare = typeof width === 'string' && !width.endsWith('px');
  const widthPx = isShare ? (number * (this.element.outerWidth() ?? 0)) / 100 : number;
  if (Math.abs(widthPx - Number(column.width)) < 2) return;
  column.width = widthPx / (Number(column.colspan) || 1);
  if (isShownNow) showWidth(this, index, column.width);
  const header = this.headerNodes().filter(`[aria-colindex="${index + 1}"]`);
  this.raise('columnchange', { type: 'resizecolumn', index: header.index(), columns: this.settings.columns });
  this.saveUserSettings();
}

const pixelsOf = (col?: HTMLElement): number =>
  col?.style.width.endsWith('px') ? Number.parseFloat(col.style.width) : 0;

/** Gives a column's element a width. A frozen pane is as wide as its columns together. */
function showWidth(grid: Datagrid, index: number, widthPx: number): void {
  const [col] = grid.columnNode(index);
  const name = grid.getContainer(grid.columnSettings(index).id);
  if (!col) return;
  grid.totalWidths[name] += widthPx - (pixelsOf(col) || widthPx);
  col.style.width = `${widthPx}px`;
  if (name !== 'center') $(col).closest('table').css('width', grid.totalWidths[name]);
}

const isResizable = (grid: Datagrid, column: Column): boolean =>
  column.id !== undefined && (column.resizable ?? true) && !fixedWidthOf(grid, column);

/** A column while it is resized. Under a header that spans columns, the first of them takes the whole change. */
function resizing(grid: Datagrid, header: HTMLElement, mostPx: number) {
  const index = columnIndexOf(header);
  const { id = '', minWidth, maxWidth, colspan } = grid.columnSettings(index);
  const span = Number(colspan) || 1;
  const widths = columnsUnderHeader(grid, index)
    .filter((each) => !grid.columnSettings(each).hidden)
    .map((each) => pixelsOf(grid.columnNode(each)[0]) || header.offsetWidth / span);
  const [startPx = 0] = widths;
  let widthPx: number | undefined;
  return {
    /** How much wider than their widths the columns are drawn, where they do not fill their pane. */
    stretch: header.offsetWidth / widths.reduce((sum, each) => sum + each, 0) || 1,
    /** False when that would take the column beyond its bounds. */
    change(byPx: number): boolean {
      const wanted = Math.round(startPx + byPx);
      if (wanted < (minWidth ?? LEAST_PX) || wanted > (maxWidth ?? mostPx)) return false;
      widthPx = wanted;
      showWidth(grid, index, wanted);
      return true;
    },
    save(): void {
      if (widthPx) grid.setColumnWidth(id, widthPx * span);
    },
  };
}

/** A resize from its first step to its end. In "fit" mode the next column gives way; Shift turns that round. */
function beginResize(grid: Datagrid, header: HTMLElement) {
  const [next] = $(header).nextAll('th:not(.is-hidden)');
  const own = resizing(grid, header, MOST_PX.resized);
  const canFollow = next && isResizable(grid, grid.columnSettings(columnIndexOf(next)));
  const neighbour = canFollow ? resizing(grid, next, MOST_PX.neighbour) : undefined;
  let usedShift = false;
  return {
    step(rightwardsPx: number, withShift = false): boolean {
      const byPx = (isRTL() ? -rightwardsPx : rightwardsPx) / own.stretch;
      if (!own.change(byPx)) return false;
      usedShift ||= withShift;
      return (grid.settings.resizeMode === 'fit') === usedShift || (neighbour?.change(-byPx) ?? true);
    },
    end(): void {
      markCutText(header);
      own.save();
      neighbour?.save();
      grid.setScrollClass();
    },
  };
}

function markCutText(header: HTMLElement): void {
  const text = header.querySelector('.datagrid-header-text');
  header.classList.toggle('is-ellipsis-active', text !== null && text.scrollWidth > text.clientWidth);
}

export function handleResizing(grid: Datagrid): void {
  const isOffered = (header: HTMLElement): boolean =>
    grid.headerNodes().is(header) && isResizable(grid, grid.columnSettings(columnIndexOf(header)));
  grid.on('pointerover', 'th', ({ currentTarget: header }) => {
    if (grid.dragging || !isOffered(header)) return;
    grid.createResizeHandle();
    grid.currentHeader = $(header);
    placeHandle(grid);
  });
  grid.on('keydown', 'th', (event) => {
    const way = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    if (!way || !event.altKey || !event.shiftKey || !isOffered(event.target)) return;
    event.preventDefault();
    const resize = beginResize(grid, event.target);
    resize.step(way * KEY_STEP_PX);
    resize.end();
  });
}

/** Puts the handle on the end of the current header, while that end is in sight. */
function placeHandle({ resizeHandle: handle, currentHeader }: Datagrid): void {
  const box = currentHeader[0]?.getBoundingClientRect();
  const pane = currentHeader.closest('.datagrid-wrapper')[0]?.getBoundingClientRect();
  const edge = (isRTL() ? box?.left : box?.right) ?? 0;
  const isInSight = box?.width && pane && edge >= pane.left - 1 && edge <= pane.right + 1;
  handle.toggleClass('is-hidden', !isInSight);
  if (!isInSight) return;
  // It stays inside the pane, or the page would scroll sideways.
  const width = handle.outerWidth() ?? 0;
  handle.offset({ left: scrollX + clamp(edge - width / 2, pane.left, pane.right - width) });
}

export function createResizeHandle(this: Datagrid): void {
  if (this.resizeHandle.parent().is(this.bodyWrapperCenter)) return;
  const { filterable, columnGroups } = this.settings;
  const handle = $('<div class="resize-handle is-hidden" aria-hidden="true">').insertBefore(this.table);
  this.resizeHandle = handle.css('height', filterable ? 62 : columnGroups ? 80 : '');
  this.listen(handle, 'pointerdown', ({ button }) => {
    const [header] = this.currentHeader;
    if (!button && header?.isConnected) dragHandle(this, header);
  });
}

function dragHandle(grid: Datagrid, header: HTMLElement): void {
  const resize = beginResize(grid, header);
  let [startLeft, withShift] = [0, false];
  // The drag does not tell which keys are held.
  const noteShift = (event: PointerEvent): void => {
    withShift = event.shiftKey;
  };
  const listening = new AbortController();
  const options = { capture: true, signal: listening.signal };
  addEventListener('pointermove', noteShift, options);
  for (const type of ['pointerup', 'pointercancel']) addEventListener(type, () => listening.abort(), options);
  dragOnce(
    grid,
    grid.resizeHandle,
    { axis: 'x' },
    {
      start({ left }) {
        grid.dragging = true;
        startLeft = left;
        markCutText(header);
      },
      move({ left }) {
        grid.resizeHandle.css('cursor', resize.step(left - startLeft, withShift) ? '' : 'inherit');
        placeHandle(grid);
      },
      end() {
        grid.dragging = false;
        grid.resizeHandle.css('cursor', '');
        resize.end();
      },
    },
  );
}
