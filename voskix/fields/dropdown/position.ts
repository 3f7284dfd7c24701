// Where the open list stands: over its field with the options below, or above them where there is more room.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { isRTL } from '../../core/direction';
import { Place } from '../../motion/place/Place';
import type { Dropdown } from './Dropdown';

/** The element that the setting `widthTarget` names: the one around the field, else the first. */
export function widthTargetOf({ element, settings: { widthTarget } }: Dropdown): JQuery {
  if (!widthTarget) return $();
  const around = element.closest(widthTarget);
  return around.length ? around : $(document.body).find(widthTarget).first();
}

function anchorOf(dropdown: Dropdown): JQuery {
  const cell = dropdown.isInGrid ? dropdown.element.closest('.datagrid-cell-wrapper') : $();
  return [widthTargetOf(dropdown), cell].find((each) => each.length) ?? dropdown.pseudoElem;
}

export function hasFieldMoved(dropdown: Dropdown): boolean {
  const [then, now] = [dropdown.placedAt, anchorOf(dropdown)[0]?.getBoundingClientRect()];
  return Boolean(then && now && Math.hypot(now.x - then.x, now.y - then.y) > 1);
}

/** Places the open list again if its field has got another width, as one does that is as wide as its text. */
export function followWidth(dropdown: Dropdown): void {
  const [then, now] = [dropdown.placedAt, anchorOf(dropdown)[0]?.getBoundingClientRect()];
  if (dropdown.isOpen() && then && now && Math.abs(now.width - then.width) > 1) dropdown.position();
}

/** Measures the field and gives the list its first width. Before the list enters the page, this saves laying it out twice. */
export function resetSize(dropdown: Dropdown): void {
  dropdown.placedAt = anchorOf(dropdown)[0]?.getBoundingClientRect();
  dropdown.list?.removeAttr('style').css('min-width', dropdown.placedAt?.width ?? '');
  dropdown.setListWidth();
}

/** Places the open list. It can keep its side while somebody taps in it: the next tap would hit what stands there. */
export function position(this: Dropdown, keepsSide = false): void {
  const { list, settings } = this;
  const anchor = anchorOf(this);
  const [element] = list ?? [];
  if (!list || !element || !this.isOpen()) return;
  this.scrollLock();
  resetSize(this);
  const place = controlOf(list, 'place') ?? new Place(list);

  const x = settings.placementOpts?.x ?? 0;
  const outcome = place.place({
    parent: anchor,
    parentXAlignment: isRTL() && !x ? 'right' : 'left',
    placement: keepsSide && list.hasClass('is-ontop') ? 'top' : 'bottom',
    strategies: [...(keepsSide ? [] : ['flip']), 'shrink-y', 'nudge'],
    x,
    y: settings.showSearchUnderSelected ? 0 : -(this.placedAt?.height ?? 0),
  });
  if (!Array.isArray(outcome) && !keepsSide) turn(this, list, outcome.wasFlipped);
  // A search changes the list's height, within the room that it has. Its width must not change under the reader's eyes.
  const { width, top, bottom } = element.getBoundingClientRect();
  const room = list.hasClass('is-ontop') ? bottom : innerHeight - top;
  list.css({
    width,
    height: '',
    maxHeight: Math.min(room, Number.parseFloat(list.css('max-height')) || room),
  });
  this.scrollRelease();
}

/** Puts the options on the side of the search field where the room is. */
function turn({ listUl, virtualScrollElem }: Dropdown, list: JQuery, isOnTop: boolean): void {
  if (list.hasClass('is-ontop') === isOnTop) return;
  list.toggleClass('is-ontop', isOnTop);
  if (!listUl || virtualScrollElem?.length) return;
  if (isOnTop) listUl.parent().prepend(listUl);
  else listUl.parent().append(listUl);
}

/**
 * Sets the widths that the settings ask for. The list is never narrower than its field, unless they say so; its
 * least and greatest width also hold while `Place` measures it.
 */
export function setListWidth(this: Dropdown): void {
  const { width, maxWidth } = this.settings;
  const fixed = widthTargetOf(this).innerWidth() ?? (typeof width === 'number' ? width : 0);
  const limit = typeof maxWidth === 'number' && maxWidth ? maxWidth : undefined;
  if (limit) this.list?.css({ maxWidth: limit, minWidth: Math.min(limit, this.placedAt?.width ?? 0) });
  if (fixed) {
    const pixels = Math.min(fixed, limit ?? fixed);
    this.list?.css({ width: pixels, minWidth: pixels, maxWidth: pixels });
  }
}

/** Keeps the search field of a list that opened upwards where it is, when a search changes the list's height. */
export function shrinkTop(this: Dropdown): void {
  const { list, placedAt, settings } = this;
  const [element] = list ?? [];
  if (!element || !placedAt || !list?.hasClass('is-ontop')) return;
  const bottom = settings.showSearchUnderSelected ? placedAt.top : placedAt.bottom;
  const top = Number.parseFloat(element.style.top) + bottom - element.getBoundingClientRect().bottom;
  list.css('top', top);
}
