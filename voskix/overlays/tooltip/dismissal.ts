// All that hides a shown popup. The handlers are bound as ".open", and end with the showing.
import $ from 'jquery';
import '../../page/breakpoints';
import { listenFirst } from '../listenFirst';
import type { Tooltip } from './Tooltip';

const SCROLLING = ['.modal-body-wrapper', '.scrollable', '.datagrid-wrapper'];

/** Lets Escape hide the popup from its first moment. A popover keeps the key from the dialog that it stands in. */
export function bindEscape(tip: Tooltip): void {
  listenFirst(tip, 'keydown.open', (event) => {
    if (event.key !== 'Escape') return;
    tip.hide();
    if (tip.isPopover && !tip.showing) event.stopImmediatePropagation();
  });
  tip.listen(window, 'orientationchange.open', () => tip.hide());
  // A trigger that has left the page never tells that the pointer has left it. A popover may hold what was entered.
  if (!tip.isPopover) tip.listen(document, 'mouseover.open', () => tip.element[0]?.isConnected || tip.hide());
}

/** Whether a press on this element dismisses the popup. */
function dismisses(tip: Tooltip, target: JQuery): boolean {
  const { element, settings } = tip;
  if (settings.isError || settings.trigger === 'focus') return false;
  const isInEditorMenu =
    $('#colorpicker-menu').length || target.closest('.popupmenu, [class*="editor-modal-"]').length;
  if ($('#editor-popup').length && isInEditorMenu) return false;

  const popover = target.closest('.popover');
  if (popover.length) return element.prev().is('.datepicker') && !popover.is('.monthview-popup');
  if (target.closest('.dropdown-list').length) return false;
  // A menu or list of results stands in the body, and belongs to the field that it was opened from.
  const opener = $(target.closest('.popupmenu-wrapper').children('.popupmenu').data('trigger'));
  if (opener.closest(tip.tooltip).length) return false;
  // The click that follows is the trigger's to answer: after a hiding here, it would show the popup again.
  const isOnTrigger = target.closest(element).length > 0;
  const isPickerButton = element.is('button') && element.siblings('.datepicker, .timepicker').length > 0;
  return !(isOnTrigger && (settings.trigger === 'click' || isPickerButton || element.is('svg.icon')));
}

export function bindDismissal(tip: Tooltip): void {
  const { element, settings } = tip;
  const hide = (): void => tip.hide();
  tip.listen(document, tip.isTouch ? 'touchend.open' : 'mouseup.open', (event) => {
    if (dismisses(tip, $(event.target))) hide();
  });
  // On a phone it is the keyboard that resizes the page.
  if (!('orientation' in window))
    tip.listen(document.body, 'resize.open', () => void (settings.keepOpen ? tip.position() : hide()));
  for (const area of [$(document.body), ...SCROLLING.map((selector) => element.closest(selector))])
    tip.listen(area, 'scroll.open', hide);

  if (!settings.isError) return;
  tip.listen(document, 'keydown.open', hide);
  tip.listen(tip.tooltip, 'click.open', hide);
  if (!element.is(':visible, .dropdown') && element.is('[aria-describedby]')) hide();
}
