// The widths of the wrapper and the input, open and collapsed.
import $ from 'jquery';
import { breakpoints } from '../../page/breakpoints';
import type { SearchField } from './SearchField';
import { MAX_TOOLBARSEARCHFIELD_EXPAND_SIZE, TOOLBARSEARCHFIELD_EXPAND_SIZE } from './settings';

/** An edge of the room: a place in the window, or the element that begins there. */
type Edge = number | string | JQuery | HTMLElement | null | undefined;

/** The gap after the button set's edge, and the one before the field's neighbour, in pixels. */
const [GAP_BEFORE, GAP_AFTER] = [10, 6];

function normalised(edge: Edge): number | HTMLElement {
  if (typeof edge !== 'object' || !edge) return Number.parseInt(String(edge), 10) || 0;
  const elements = $(edge);
  return (elements.is('.title') ? elements.next('.buttonset') : elements)[0] ?? 0;
}

/** The pixels between two edges, within the least and the greatest width of an open field. */
export function getFillSize(startEdge?: Edge, endEdge?: Edge): number {
  const [start, end] = [normalised(startEdge), normalised(endEdge)];
  const left = typeof start === 'number' ? start : start.getBoundingClientRect().left;
  const right =
    typeof end === 'number'
      ? end
      : end.getBoundingClientRect()[end === start || end.matches('.buttonset') ? 'right' : 'left'];
  return Math.min(Math.max(right - left, TOOLBARSEARCHFIELD_EXPAND_SIZE), MAX_TOOLBARSEARCHFIELD_EXPAND_SIZE);
}

export function calculateOpenWidth(this: SearchField): void {
  if (!this.buttonsetElem) return;
  const buttonset = $(this.buttonsetElem);
  if (this.shouldBeFullWidth()) {
    const share = breakpoints.isBelow('desktop') ? '90%' : '100%';
    this.openWidth = this.element.closest('.tab-container.module-tabs').length
      ? `calc(${share} - 1px)`
      : share;
    return;
  }
  const next = this.wrapper.next();
  const start = (buttonset.offset()?.left ?? 0) + GAP_BEFORE;
  const end = next.is('.title') ? buttonset : next.length ? next : start + (buttonset.outerWidth(true) ?? 0);
  this.openWidth = `${this.getFillSize(start, end) - GAP_AFTER}px`;
}

function buttonsWidth({ categoryButton, goButton }: SearchField, withMargins: boolean): number {
  return (categoryButton.outerWidth(withMargins) ?? 0) + (goButton.outerWidth(withMargins) ?? 0);
}

export function setOpenWidth(this: SearchField): void {
  this.setStyle(this.wrapper, { width: this.openWidth });
  const extra = buttonsWidth(this, false);
  if (extra > 0)
    this.setStyle(this.element, {
      width: `calc(100% - ${extra + (this.wrapper.hasClass('alternate') ? 2 : 0)}px)`,
    });
  this.openWidth = undefined;
}

/** Narrows the input by the buttons beside it. */
export function calculateSearchfieldWidth(this: SearchField): void {
  const extra = buttonsWidth(this, true);
  this.setStyle(this.element, { width: extra > 0 ? `calc(100% - ${extra}px)` : undefined });
}

/** Gives a collapsed field that holds text the width that `collapseSize` asks for. */
export function setInitalWidth(this: SearchField): void {
  if (!this.isCollapsible || this.shouldBeFullWidth() || !this.hasText) return;
  const { collapseSize } = this.settings;
  const size =
    typeof collapseSize === 'function' ? collapseSize(this) : Number.parseInt(String(collapseSize), 10);
  this.setStyle(this.wrapper, { width: Number.isFinite(size) ? `${size}px` : null });
}

export function clearWidths(field: SearchField): void {
  field.setStyle(field.wrapper.add(field.element), { width: null });
}
