// A detail row beside frozen columns. It exists in every pane, with its content in the centre; the others take its
// height, and with `expandRowAcrossAllCells` the content is laid over all of them.
import $ from 'jquery';
import type { Pane } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import type { DrawnRow } from '../rows/drawing';

const ACROSS = 'is-expanded-frozen';

export const detailRowsOf = ({ nodes }: DrawnRow): JQuery => $(nodes).next('.datagrid-expandable-row');
export const detailsOf = (row: DrawnRow): JQuery =>
  detailRowsOf(row).children().children('.datagrid-row-detail');
export const isDetailOpen = ({ nodes: [node] }: DrawnRow): boolean =>
  node?.nextElementSibling?.matches('.datagrid-expandable-row.is-expanded:not(.is-collapsing)') ?? false;

const isFrozen = (grid: Datagrid): boolean => grid.hasLeftPane || grid.hasRightPane;
const byPane = (grid: Datagrid, details: JQuery): Partial<Record<Pane, JQuery>> =>
  Object.fromEntries(grid.panes.map(({ name }, at) => [name, details.eq(at)]));
/** Whether a detail has finished opening. One that waits for its content has no height yet. */
const isSettled = (details: JQuery): boolean =>
  details.get().every((each) => !$(each).isAnimating() && each.style.height !== '0px');

/** Gives the side panes' details something to open to. */
export function adjustExpandRowHeight(this: Datagrid, details: JQuery): void {
  const center = byPane(this, details).center?.[0];
  if (!isFrozen(this) || !center) return;
  const before = center.style.height;
  center.style.height = 'auto';
  const heightPx = center.offsetHeight - 1;
  center.style.height = before;
  if (heightPx > 0) details.not(center).children().css('height', heightPx);
}

/** Scrolls the pane of a detail that lies over all panes: its content hangs outside, where the browser would scroll nothing. */
function scrollPane(event: WheelEvent): void {
  const detail = event.currentTarget as HTMLElement;
  const pane = detail.closest('.datagrid-wrapper');
  const path = event.composedPath() as HTMLElement[];
  const scrolls = (each: HTMLElement): boolean =>
    each.scrollHeight > each.clientHeight && /auto|scroll/.test(getComputedStyle(each).overflowY);
  if (!pane || event.ctrlKey || path.slice(0, path.indexOf(detail)).some(scrolls)) return;
  const { scrollTop } = pane;
  pane.scrollTop += event.deltaY;
  if (pane.scrollTop !== scrollTop) event.preventDefault();
}

export function frozenExpandRowSetHeight(
  this: Datagrid,
  { left, center, right }: Partial<Record<Pane, JQuery | HTMLElement>>,
): void {
  const detail = $(center ?? []);
  const [padding] = detail.children('.datagrid-row-detail-padding');
  const [[frame], [pane]] = [this.element, this.bodyWrapperCenter];
  if (!isFrozen(this) || !padding || !frame || !pane) return;
  const takeHeight = (): number => {
    const { height } = padding.getBoundingClientRect();
    for (const each of [left, center, right]) $(each ?? []).css('height', height);
    return height;
  };
  let height = takeHeight();
  if (!this.settings.frozenColumns.expandRowAcrossAllCells) return;
  padding.addEventListener('wheel', scrollPane);
  // The content leaves the scroll bars free, one of which it may have brought by its height.
  const end = `${pane.offsetWidth - pane.clientWidth}px`;
  if (padding.style.insetInlineEnd !== end) {
    padding.style.insetInlineEnd = end;
    height = takeHeight();
  }
  const top = (detail.offset()?.top ?? 0) - (this.element.offset()?.top ?? 0) - frame.clientTop;
  const room = frame.clientHeight - (pane.offsetHeight - pane.clientHeight) - top;
  padding.style.top = `${top}px`;
  padding.style.clipPath = room < height ? `inset(0 0 ${height - room}px)` : '';
}

/** Lays the content of the open details over all panes. While one is still opening its content is not seen. */
export function frozenExpandRowAcrossAllCells(this: Datagrid): void {
  if (!isFrozen(this)) return;
  for (const row of this.drawn.filter(isDetailOpen)) {
    const panes = byPane(this, detailsOf(row));
    const isShown = isSettled(detailsOf(row));
    this.setClass(this.element, 'has-frozen-detail');
    detailRowsOf(row).addClass(ACROSS);
    panes.center?.closest('tr').toggleClass(ACROSS, isShown);
    panes.center?.children().css('opacity', isShown ? '' : 0);
    if (isShown) this.frozenExpandRowSetHeight(panes);
  }
}

/** Fits the open details to their content and place, after either may have changed. */
export function fitFrozenDetails(grid: Datagrid): void {
  if (!isFrozen(grid)) return;
  if (grid.settings.frozenColumns.expandRowAcrossAllCells) grid.frozenExpandRowAcrossAllCells();
  else
    for (const details of grid.drawn.filter(isDetailOpen).map(detailsOf).filter(isSettled))
      grid.frozenExpandRowSetHeight(byPane(grid, details));
}

/** Puts the content of a detail that begins to close back into its pane. */
export function unfreeze(row: DrawnRow): void {
  const rows = detailRowsOf(row);
  if (rows.hasClass(ACROSS)) detailsOf(row).children().css({ top: '', opacity: 0 });
  rows.removeClass(ACROSS);
}
