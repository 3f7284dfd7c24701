// The one tooltip of a grid, and what shows and hides it.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { sanitizeHTML } from '../../core/sanitize';
import { Place } from '../../motion/place/Place';
import { PlacementObject } from '../../motion/place/PlacementObject';
import '../../overlays/arrow.css';
import '../../overlays/tooltip/Tooltip.css';
import '../../page/LongPress';
import type { Datagrid } from '../Datagrid';
import { isOwnCell } from '../events';
import { COLUMN_WRAPPER, DATA_KEY, FILTER_BUTTON, type GridTooltipData, HEADER_ICON } from './content';

/**
 * The wait before showing and also before hiding, which leaves time to move the pointer onto the
 * tooltip.
 */
const DELAY_MS = 400;
/** The part of a cell's width that its text cannot use. */
const PADDING_PX = 35;
const CELLS = 'tr.datagrid-row > td[role="gridcell"]:not(.rowstatus-cell)';
/**
 * CELLS holds no comma, so each icon class can be appended to it. The joined result is one
 * selector for four kinds of icon.
 */
const ICONS = ['alert', 'success', 'error', 'info'].map((type) => `${CELLS} .icon-${type}`).join();
const MESSAGES = 'td .datagrid-message-icon';
const ROW_STATUS = 'td > .icon-rowstatus';

/**
 * Replaces an earlier tooltip with a new, hidden one. It hangs on the body and not in the grid, so
 * removeTooltip has to take it away explicitly. The classes are remembered because showTooltip
 * starts from them each time.
 */
export function appendTooltip(this: Datagrid, extraClass = ''): void {
  this.tooltip.remove();
  this.tooltipClasses = `tooltip grid-tooltip ${extraClass}`.trim();
  this.tooltip = $('<div role="tooltip"><div class="arrow"></div><div class="tooltip-content"></div></div>')
    .attr({ id: this.uniqueId('tooltip'), class: `${this.tooltipClasses} is-hidden` })
    .toggleClass('is-touchable', this.isTouch)
    .appendTo(document.body);
}

function headerTargets({ settings }: Datagrid): string {
  if (settings.filterable) return `th ${COLUMN_WRAPPER}, th ${FILTER_BUTTON}, ${HEADER_ICON}`;
  return settings.columns.some(({ headerIconTooltip }) => headerIconTooltip) ? HEADER_ICON : 'th';
}

/** Binds the handlers. Without `enableTooltips` only a row status or a cell's message asks for them. */
export function setupTooltips(this: Datagrid, hasRowStatus = false, isForced = false): void {
  const { enableTooltips } = this.settings;
  if (!hasRowStatus && !isForced && !enableTooltips) return;
  // A row status alone leaves ordinary cells without tooltips; message icons and status icons are
  // among the targets in either case.
  const cells = enableTooltips || !hasRowStatus ? [CELLS, ICONS] : [];
  const targets = [headerTargets(this), ...cells, MESSAGES, ROW_STATUS].join();
  // One pending step is shared by all the handlers below, so a new event replaces the last one.
  // Moving from one cell to the next thus cancels the hiding that the first cell had asked for.
  let cancel = (): void => {};
  const later = (step: () => void): void => {
    cancel();
    // The ticket is checked when the wait ends. removeTooltip takes a newer one, so that a step
    // still waiting does nothing.
    const isCurrent = this.ticket('tooltip');
    cancel = this.after(DELAY_MS, () => isCurrent() && step());
  };
  const hide = (element: JQuery): void => {
    // A pointer that rests on the tooltip keeps it open.
    if (this.tooltip.is(':hover')) return;
    this.hideTooltip();
    // The next showing is to read the operator that is chosen by then.
    if (element.is(FILTER_BUTTON)) this.removeTooltipData(element);
  };
  const bind = (root: JQuery, selector: string, namespace: string): void => {
    const on = (events: string, step: (element: JQuery, event: JQuery.TriggeredEvent) => void): void =>
      this.listen(
        root,
        events.replace(/\S+/g, `$&.${namespace}`),
        selector,
        (event: JQuery.TriggeredEvent) => {
          const element = $<HTMLElement>(event.currentTarget);
          const [cell] = element.closest('td, th');
          // A delegated event reaches each matching ancestor in turn. For an icon in a cell both
          // the icon and the cell match, and only the innermost may act.
          const isInner = $(event.target).closest(selector).is(element);
          // Inside the grid the cell must also be the grid's own, which leaves out one that
          // belongs to a nested grid. The toolbar has no such cells.
          if (isInner && (root !== this.element || (cell && isOwnCell(this, cell)))) step(element, event);
        },
      );
    // Old handlers go first, so a repeated setup does not bind twice. This also clears the keydown
    // and mousemove handlers, which is why those are bound after the calls of bind.
    this.off(`.${namespace}`);
    on('mouseenter', (element) => later(() => showFor(this, element)));
    // Focus lands on the cell, so the icon inside it is looked up; the pointer reaches the icon by
    // itself.
    on('focusin', (element) => later(() => showFor(this, messageIn(element))));
    on('mouseleave click focusout', (element) => later(() => hide(element)));
    on('longpress', (element) => showFor(this, messageIn(element)));
  };
  bind(this.element, targets, 'gridtooltip');
  bind(this.toolbar, '.table-errors .icon', 'tableerrortooltip');
  this.on('keydown.gridtooltip', 'td, th', (event) => {
    const element = messageIn($(event.target).closest(`td, th, ${targets}`));
    if (event.shiftKey && (event.key === 'F1' || event.which === 112) && element.length)
      showFor(this, element);
  });
  this.on('mousemove.gridtooltip', ({ target }) => {
    if (this.isGridtooltip() && !target.closest('.datagrid')) hide($());
  });
}

/** The icon that speaks for a cell or header. Keys cannot reach it and a finger hardly, so they get it from the cell. */
function messageIn(element: JQuery): JQuery {
  // An element that is not a cell or header finds nothing here and is returned as it is. Of
  // several icons the last one speaks.
  const icon = element
    .filter('td, th')
    .find(`.datagrid-message-icon, .icon-rowstatus, ${HEADER_ICON}`)
    .last();
  return icon.length ? icon : element;
}

/**
 * Decides between showing and hiding. A cell in editing, an open filter menu or an element that
 * left the page during the wait changes nothing at all.
 */
function showFor(grid: Datagrid, element: JQuery): void {
  const isBusy =
    element.is('.is-editing, .is-editing-inline') || element.filter(FILTER_BUTTON).is('.is-open');
  if (isBusy || !element[0]?.isConnected) return;
  // A status may change while its icon stays.
  const kept: GridTooltipData | undefined = element.not('.icon-rowstatus').data(DATA_KEY);
  // Data kept with the element is used again; a row status is worked out afresh each time.
  const data = kept ?? grid.cacheTooltip(element);
  const space =
    (element.is(`${COLUMN_WRAPPER}, ${HEADER_ICON}`) ? element.parent() : element).outerWidth() ?? 0;
  // A cell 170 wide has 170 - 35 = 135 for its text, so a text of 136 shows and one of 135 does
  // not, unless it is forced. A wrapper in the data takes the place of the element.
  if (data.content && (data.forced || (data.textwidth ?? 0) > space - PADDING_PX))
    grid.showTooltip({ wrapper: element, ...data });
  else grid.hideTooltip();
}

export function showTooltip(this: Datagrid, data: GridTooltipData): void {
  const { tooltip } = this;
  const { wrapper = this.element, placement = 'top', distance = 0, extraClassList = [] } = data;
  if (!tooltip.length) return;
  // Hiding first releases the handlers and the Place of the last showing, which would otherwise
  // pile up.
  this.hideTooltip();
  const content = tooltip.children('.tooltip-content').toggleClass('header-icon', wrapper.is(HEADER_ICON));
  // All content is cleaned at this point, including that of a column's function or its
  // tooltipOptions.
  for (const area of content) area.innerHTML = sanitizeHTML(data.content);
  // Setting the whole class drops is-hidden and whatever the last showing added. From here on
  // isGridtooltip is true.
  tooltip
    .attr('class', this.tooltipClasses)
    .addClass([placement, ...extraClassList])
    .toggleClass('is-touchable', this.isTouch)
    .toggleClass('is-error', Boolean(data.isError))
    .data(DATA_KEY, true);

  // The distance runs away from the wrapper: with 15, a tooltip on top gets x 0 and y 15, one on
  // the right x 15 and y 0.
  const isBeside = placement === 'left' || placement === 'right';
  const place = new Place(tooltip);
  const placed = place.place({
    x: isBeside ? distance : (data.x ?? 0),
    y: isBeside ? 0 : (data.y ?? distance),
    container: this.element.closest('.page-container.scrollable'),
    parent: wrapper,
    placement,
    strategies: ['flip', 'nudge'],
  });
  if (placed instanceof PlacementObject) place.setArrowPosition(undefined, placed, tooltip);
  bindDismissal(this);
}

/**
 * Everything is bound under the name shown, which hideTooltip unbinds in one go, so these handlers
 * live only as long as the tooltip is visible.
 */
function bindDismissal(grid: Datagrid): void {
  const hide = (): void => grid.hideTooltip();
  grid.listen(grid.tooltip, 'click.shown touchend.shown', hide);
  // Scroll events of elements do not bubble, so each scrolling area needs its own handler.
  for (const area of [document, $('body, .scrollable').add(grid.element.children('.datagrid-wrapper'))])
    grid.listen(area, 'scroll.shown', hide);
  grid.listen(grid.element.add(grid.toolbar), 'keydown.shown', (event) => {
    if (event.key !== 'Escape' && event.which !== 27) return true;
    hide();
    // The key is used up here, so that whatever surrounds the grid does not close on the same
    // Escape. Other keys pass.
    event.stopImmediatePropagation();
    return false;
  });
}

export function isGridtooltip(this: Datagrid): boolean {
  return this.tooltip.length > 0 && !this.tooltip.hasClass('is-hidden');
}

export function hideTooltip(this: Datagrid): void {
  // A second call does nothing, so callers need not check first.
  if (!this.isGridtooltip()) return;
  this.off('.shown');
  controlOf(this.tooltip, 'place')?.destroy();
  this.tooltip.addClass('is-hidden').children('.arrow').removeAttr('style');
}

/**
 * Hides while the tooltip still exists, then voids a pending wait, unbinds and forgets the data.
 * The empty set left at the end makes later calls of showTooltip return early.
 */
export function removeTooltip(this: Datagrid): void {
  this.hideTooltip();
  this.ticket('tooltip');
  this.off('.gridtooltip .tableerrortooltip');
  this.removeTooltipData(this.element.find('th, td, .icon-rowstatus'));
  this.tooltip.remove();
  this.tooltip = $();
}
