import $ from 'jquery';
import { DOM } from '../../core/elements';
import { clamp } from '../../core/numbers';
import { pageElement } from '../../core/pageElement';
import type { Side } from '../../motion/place/PlacementObject';
import { state } from './state';
import '../../overlays/arrow.css';
import '../../overlays/tooltip/Tooltip.css';

const ID = 'svg-tooltip';
const MARKUP =
  '<div class="tooltip right is-hidden"><div class="arrow"></div>' +
  '<div class="tooltip-content"><p><b>32</b> Element</p></div></div>';

export interface TooltipStyles {
  tooltip?: { 'max-width'?: string | number };
  arrow?: { left?: string | number };
}

/** The elements whose scrolling hides the tooltip that shows now. */
let scrollers = $();

/** Gives the one tooltip of all charts, and makes it if the page has none. */
export function appendTooltip(extraClass = ''): JQuery {
  const isNew = !document.getElementById(ID);
  const tooltip = pageElement(ID, MARKUP);
  if (isNew) tooltip.addClass(extraClass);
  if (isNew && state.isTouch) tooltip.css('pointer-events', 'auto').on('touchend.svgtooltip', hideTooltip);
  state.tooltip = tooltip;
  return tooltip;
}

function filled(content: string, styles?: TooltipStyles): JQuery {
  const tooltip = appendTooltip().css('max-width', styles?.tooltip?.['max-width'] ?? '');
  DOM.html(tooltip.children('.tooltip-content'), content, '*');
  return tooltip;
}

/** The size that the tooltip takes with a content. */
export function tooltipSize(content: string): { width: number; height: number } {
  const tooltip = filled(content);
  const wasHidden = tooltip.hasClass('is-hidden');
  tooltip.removeClass('is-hidden');
  const size = { width: tooltip.outerWidth() ?? 0, height: tooltip.outerHeight() ?? 0 };
  tooltip.toggleClass('is-hidden', wasHidden);
  return size;
}

/** Shows markup with the tooltip's corner at a place of the page. */
export function showTooltip(
  x: number,
  y: number,
  content: string,
  placement: Side,
  css?: TooltipStyles,
): void {
  filled(content, css)
    .css({ left: `${x < 0 ? 2 : x}px`, top: `${y}px` })
    .removeClass('top bottom left right is-hidden')
    .addClass(placement)
    .children('.arrow')
    .css('left', css?.arrow?.left ?? '');
  scrollers.off('.chart-tooltip');
  scrollers = $('body, .scrollable').on('scroll.chart-tooltip', hideTooltip);
}

export function hideTooltip(): void {
  state.tooltip?.addClass('is-hidden');
  scrollers.off('.chart-tooltip');
  scrollers = $();
}

export function removeTooltip(): void {
  hideTooltip();
  state.tooltip?.remove();
  state.tooltip = undefined;
}

/** An element's box in the coordinates of the page, in which the tooltip is placed. */
export function pageBox(element: Element) {
  const { left, top, width, height } = element.getBoundingClientRect();
  const [x, y] = [left + scrollX, top + scrollY];
  return { left: x, top: y, width, height, middle: x + width / 2, bottom: y + height };
}

/** Where a tooltip points: its middle, and its lower edge ("top") or its upper edge ("bottom"). */
export interface Aim {
  x: number;
  y: number;
  placement?: 'top' | 'bottom';
}
export function above(element: Element, gap: number): Aim {
  const { middle, top } = pageBox(element);
  return { x: middle, y: top - gap };
}

/** An aim lies a little above its mark. A tooltip that must stand below is this much lower, so its tip is on the mark. */
const FLIP_DROP_PX = 24;

/** Shows a chart's tooltip. It stays inside the window, if need be below its aim, and its arrow stays on the aim. */
export function pointTooltip(host: JQuery, content: string, { x, y, placement = 'top' }: Aim): void {
  if (!content) return;
  const { width, height } = tooltipSize(content);
  const centered = x - width / 2;
  // Without the page's scroll bar.
  const { clientWidth } = document.documentElement;
  const left = clamp(centered, scrollX + 2, scrollX + clientWidth - width - 2);
  const isFlipped = placement === 'top' && y - height < scrollY;
  const side = isFlipped ? 'bottom' : placement;
  const top = Math.max(scrollY + 2, side === 'top' ? y - height : y + (isFlipped ? FLIP_DROP_PX : 0));
  appendTooltip().toggleClass('is-personalizable', host.closest('.is-personalizable').length > 0);
  showTooltip(left, top, content, side, left === centered ? undefined : { arrow: { left: x - left } });
}
