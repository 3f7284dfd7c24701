// The frame of a grid: a table in the centre, and one for the frozen columns on either side.
import $ from 'jquery';
import { callPlugin } from '../core/plugin';
import '../overlays/button/Button';
import { findComponentsOnElements } from '../page/findComponents';
import type { Pane } from './columns/column';
import type { Datagrid } from './Datagrid';
import { fitFrozenDetails } from './expansion/frozenDetails';
import { metricsOf } from './rows/rowHeight';

export interface PaneParts {
  name: Pane;
  wrapper: HTMLElement;
  table: HTMLTableElement;
  colgroup: HTMLElement;
  body: HTMLTableSectionElement;
}

/** Destroys the controls inside elements whose content is about to go. */
export function destroyControlsIn(...roots: Element[]): void {
  for (const root of roots) findComponentsOnElements(root.querySelectorAll('*'), 'destroy', [], true);
}

function buildPane(grid: Datagrid, name: Pane, scrolling: string): PaneParts {
  const [wrapper, table] = [document.createElement('div'), document.createElement('table')];
  const colgroup = table.appendChild(document.createElement('colgroup'));
  const body = table.createTBody();
  const isScrolledByKeys = scrolling && (grid.hasLeftPane || grid.hasRightPane);
  $(body).attr('role', 'rowgroup');
  $(table).attr({ class: 'datagrid', role: grid.settings.treeGrid ? 'treegrid' : 'grid' });
  $(wrapper)
    .addClass(`datagrid-wrapper ${name} ${scrolling}`)
    .attr('tabindex', isScrolledByKeys ? 0 : -1)
    .append(table)
    .appendTo(grid.element);
  // Scrolling does not bubble, and this handler goes with the pane.
  $(wrapper).on('scroll.datagrid', (event) => grid.handleScrollY(event));
  return { name, wrapper, table, colgroup, body };
}

/** Sets the classes that follow from the settings. */
export function applyLook(grid: Datagrid): void {
  const { settings } = grid;
  const looks = {
    'is-sticky': settings.stickyHeader,
    'is-gridlist': settings.isList,
    'is-virtualized': settings.virtualized,
    'has-hover-state': settings.showHoverState,
    'has-light-header': settings.headerBackgroundColor === 'light',
  };
  for (const [name, isOn] of Object.entries(looks)) grid.setClass(grid.element, name, Boolean(isOn));
  for (const { table } of grid.panes)
    $(table).attr({
      role: settings.treeGrid ? 'treegrid' : 'grid',
      'aria-multiselectable': settings.selectable && settings.selectable !== 'single' ? 'true' : null,
    });
}

export function firstRender(this: Datagrid): void {
  const { element, settings } = this;
  this.hasLeftPane = Boolean(settings.frozenColumns.left?.length);
  this.hasRightPane = Boolean(settings.frozenColumns.right?.length);
  this.drawn = [];
  this.panes = [
    this.hasLeftPane ? buildPane(this, 'left', '') : [],
    buildPane(this, 'center', this.hasRightPane ? 'scrollable-x' : 'scrollable-x scrollable-y'),
    this.hasRightPane ? buildPane(this, 'right', 'scrollable-y') : [],
  ].flat();
  this.setClass(element, 'datagrid', false);
  this.setClass(element, 'datagrid-container');
  this.setAttr(element, { 'x-ms-format-detection': 'none' });
  applyLook(this);
  if (metricsOf(settings.rowHeight).name !== 'normal') this.setRowHeightClass();

  this.renderRows();
  this.renderHeader();
  if (settings.emptyMessage) this.setEmptyMessage(settings.emptyMessage);
  callPlugin(this.tableBody.find(this.buttonSelector), 'button');
  this.handlePaging();
  this.attachPagingEvents();
  this.setScrollClass();
  this.triggerSource('initial');
}

/** Takes the panes out of the page, with all that lives in them. */
export function removePanes(grid: Datagrid): void {
  grid.triggerDestroyCell();
  destroyControlsIn(...grid.element);
  grid.element.empty();
  grid.emptyMessageContainer = $();
  grid.pagerAPI = undefined;
  grid.panes = [];
  grid.drawn = [];
}

/** Keeps the panes at one height, and a virtual grid's rows under the part that is seen. */
export function handleScrollY(this: Datagrid, { currentTarget }: { currentTarget: HTMLElement }): void {
  if (currentTarget === this.bodyWrapperCenter[0]) this.scrollLeft = currentTarget.scrollLeft;
  if (!this.dragging) this.resizeHandle.addClass('is-hidden');
  if (currentTarget.scrollTop === this.scrollTop) return;
  this.scrollTop = currentTarget.scrollTop;
  for (const { wrapper } of this.panes) if (wrapper !== currentTarget) wrapper.scrollTop = this.scrollTop;
  if (this.settings.virtualized) this.renderWindow();
  fitFrozenDetails(this);
}

export function hasScrollbarY(this: Datagrid): boolean {
  const [pane] = this.bodyWrapperCenter;
  return pane !== undefined && pane.scrollHeight > pane.clientHeight + 2;
}

/** Gives a pane a margin. Writing it again as it is would lay out all its rows anew. */
function setMargin({ style }: HTMLElement, side: 'marginInlineEnd' | 'marginBottom', px: number): void {
  if ((Number.parseFloat(style[side]) || 0) !== px) style[side] = `${px}px`;
}

/**
 * Lets all panes show the same rows where scroll bars take room. The panes at the sides end above the centre's lower bar, and
 * its upright one lies under the right pane, which has its own.
 */
export function fitToBars({
  panes,
  hasRightPane,
  hasLeftPane,
  totalWidths,
  bodyWrapperCenter,
}: Datagrid): void {
  const [center] = bodyWrapperCenter;
  if (!center || !(hasLeftPane || hasRightPane)) return;
  const barWidth = (): number => (totalWidths.right ? center.offsetWidth - center.clientWidth : 0);
  const width = barWidth();
  setMargin(center, 'marginInlineEnd', -width);
  // With that room the centre may need no bar.
  if (barWidth() !== width) setMargin(center, 'marginInlineEnd', -barWidth());
  const bars = panes.map(({ wrapper }) => wrapper.offsetHeight - wrapper.clientHeight);
  for (const [at, { wrapper }] of panes.entries())
    setMargin(wrapper, 'marginBottom', Math.max(...bars) - (bars[at] ?? 0));
}

export function setScrollClass(this: Datagrid): void {
  const [[pane], [header], [body]] = [this.bodyWrapperCenter, this.headerRow, this.tableBody];
  if (!header || !body || !pane?.offsetHeight) return;
  fitToBars(this);
  const isFrozen = this.hasLeftPane || this.hasRightPane;
  const states = {
    'has-visible-last-row': body.offsetHeight < pane.offsetHeight - header.offsetHeight,
    'has-vertical-scroll': isFrozen && this.hasScrollbarY(),
    'has-horizontal-scroll': isFrozen && pane.scrollWidth > pane.clientWidth,
  };
  for (const [name, isOn] of Object.entries(states)) this.setClass(this.element, name, isOn);
  fitFrozenDetails(this);
}
