// All that hides a shown popup. The handlers are bound as ".open", and end with the showing.
import $ from 'jquery';
import '../../page/breakpoints';
import { modalManager } from '../../page/modalManager';
import { listenFirst } from '../listenFirst';
import { watchDistance } from '../places';
import { ownerOf } from './popup';
import type { Tooltip } from './Tooltip';

/** Whether a dialog has opened over a popover, which then waits until that has closed. */
function isWaiting({ isPopover, dialogs }: Tooltip): boolean {
  const { currentlyActive: active } = modalManager;
  return isPopover && !!active && !dialogs.includes(active);
}

/** Lays the popovers that wait beneath the dialogs, and the others above them. */
export function layPopovers(): void {
  for (const popup of $('.popover.is-open')) {
    const tip = ownerOf($(popup));
    if (tip) $(popup).css('z-index', isWaiting(tip) ? 'var(--vosk-z-menu)' : '');
  }
}

/** Lets Escape hide the popup from its first moment. A popover keeps the key from the dialog that it stands in. */
export function bindEscape(tip: Tooltip): void {
  listenFirst(tip, 'keydown.open', (event) => {
    if (event.key !== 'Escape' || isWaiting(tip)) return;
    tip.hide();
    if (tip.isPopover && !tip.showing) event.stopImmediatePropagation();
  });
  tip.listen(window, 'orientationchange.open', () => tip.hide());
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
    if (!isWaiting(tip) && dismisses(tip, $(event.target))) hide();
  });
  // On a phone it is the keyboard that resizes the page.
  if (!('orientation' in window))
    tip.listen(document.body, 'resize.open', () => void (settings.keepOpen ? tip.position() : hide()));
  const hasMoved = watchDistance(tip.activeElement, tip.tooltip);
  tip.listen(element.parents(), 'scroll.open', () => hasMoved() && hide());

  if (!settings.isError) return;
  tip.listen(document, 'keydown.open', hide);
  tip.listen(tip.tooltip, 'click.open', hide);
  if (!element.is(':visible, .dropdown') && element.is('[aria-describedby]')) hide();
}
