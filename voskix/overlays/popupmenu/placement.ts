import { Locale } from '../../locale/Locale';
import { setArrowPosition } from '../../motion/place/arrow';
import { Place } from '../../motion/place/Place';
import { PlacementObject, type PlacementRequest } from '../../motion/place/PlacementObject';
import { isClipped } from '../places';
import type { PopupMenu } from './PopupMenu';
import type { PointerPlace } from './settings';

/** The place of an event in the page; 0 and 0 for one that has none, such as a key. */
export function getPositionFromEvent(event?: PointerPlace | null): { x?: number; y?: number } {
  if (!event) return {};
  const { pageX = 0, pageY = 0 } = event.changedTouches?.[0] ?? event;
  if (pageX || pageY) return { x: pageX, y: pageY };
  const { clientX = 0, clientY = 0 } = event;
  return clientX || clientY ? { x: clientX + scrollX, y: clientY + scrollY } : { x: 0, y: 0 };
}

/** The edge of the trigger with which the menu lines up, where its kind asks for one. */
function edgeOf(trigger: JQuery): 'start' | 'end' | undefined {
  if (trigger.is('.btn-menu')) {
    if (trigger.is('.pager-pagesize *')) return 'end';
    const hasSections = trigger.closest('.toolbar').children('.buttonset, .title').length > 1;
    return hasSections && !trigger.is('.title *') ? 'end' : 'start';
  }
  if (trigger.is('.btn-actions, .tab-more')) return 'end';
  const leads = trigger.is('.btn-split-menu, .tab, .searchfield-category-button');
  return leads && !trigger.is('.pager-pagesize > *') ? 'start' : undefined;
}

function requestOf(menu: PopupMenu, event: PointerPlace | null | undefined): PlacementRequest {
  const { element, settings } = menu;
  const { x: pointerX = 0, y: pointerY = 0 } = getPositionFromEvent(event ?? settings.eventObj);
  const [x, offsetY] = [settings.offset.x || 0, settings.offset.y || 0];
  const isRTL = Locale.isRTL();
  const side = (edge: 'start' | 'end'): string => ((edge === 'start') === isRTL ? 'right' : 'left');
  const reference = element.is('.tab svg, .tab .icon') ? element.closest('.tab') : element;
  const y = offsetY + (reference.is('.header .toolbar *') ? 5 : 0) + (reference.is('.masthead *') ? 15 : 0);
  const container = element.closest('.page-container:not(.tab-container)');
  const request = { ...settings.placementOpts, ...(container.length > 0 && { container }) };

  const isAtPointer =
    settings.trigger === 'rightClick' || (settings.trigger === 'immediate' && !!settings.eventObj);
  if (isAtPointer && (pointerX || pointerY)) {
    const left = isRTL ? pointerX - (menu.menu.outerWidth() ?? 0) - x : pointerX + x;
    return { ...request, parent: null, x: left, y: pointerY + y, strategies: ['flip', 'shrink-y'] };
  }
  const edge = edgeOf(reference) ?? (isAtPointer ? 'start' : undefined);
  return {
    ...request,
    ...(edge && { parentXAlignment: side(edge) }),
    x,
    y,
    parent: element,
    placement: 'bottom',
    strategies: ['flip', 'shrink-y', 'nudge'],
  };
}

/** Places the open menu: under its trigger, or at the pointer. */
export function position(this: PopupMenu, event?: PointerPlace | null): void {
  const { element, menu, wrapper } = this;
  if (!this.mount) return;
  // Where it stood before, a menu that has grown would make a phone's page wider, which then scrolls elsewhere.
  this.wrapperPlace = new Place(wrapper);
  // The last placing's sizes would pass for the list's own.
  if (menu[0]?.style.height) menu.css('height', '');
  if (isClipped(wrapper)) wrapper.css('position', 'fixed');
  const triggerWidth = element.outerWidth() ?? 0;
  if (this.settings.trigger === 'click' && triggerWidth > (menu.outerWidth() ?? 0))
    menu.outerWidth(triggerWidth);
  wrapper.children('.arrow').removeAttr('style');

  const placed = this.wrapperPlace.place(requestOf(this, event));
  if (placed instanceof PlacementObject) this.handleAfterPlace(event, placed);
}

type Placed = Pick<PlacementObject, 'element' | 'parent' | 'placement' | 'height' | 'width'>;

/** Aims the arrow, and hands the size that was found for the wrapper on to the list, which scrolls. */
export function handleAfterPlace<P extends Placed>(this: PopupMenu, event: unknown, placement: P): P {
  const { menu, wrapper } = this;
  const { height, width, parent } = placement;
  setArrowPosition(event, placement as Placed as PlacementObject, wrapper);
  if (!parent) wrapper.children('.arrow').hide();
  const isShrunk = !!height && Number.parseFloat(String(height)) < (menu[0]?.scrollHeight ?? 0);
  if (menu.hasClass('colorpicker')) this.mount?.setClass(menu, 'has-scrollbar', isShrunk);

  const arrowRoom = (wrapper.innerHeight() ?? 0) - (wrapper.height() ?? 0);
  const length = (size: number | string, less = 0): string =>
    /(?:px|%)$/.test(String(size)) ? String(size) : `${Number(size) - less}px`;
  if (height) menu.css('height', length(height, arrowRoom));
  if (width) menu.css('width', length(width));
  wrapper.css({ height: '', width: '' }).triggerHandler('popupmenuafterplace', [placement]);
  return placement;
}
