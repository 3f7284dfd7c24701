// Where the focus goes when a dialog opens, while it is open, and when it has closed.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { focusableElems } from '../../core/elements';
import { fieldInUse, hasNoFocus } from '../../core/focus';
import { modalManager } from '../../page/modalManager';
import { type Focusables, reachesFocus, withEnds } from '../focusReach';
import { ownerOf } from '../tooltip/popup';
import { primaryOf } from './buttons';
import type { Modal } from './Modal';

/** What floats above a dialog, and may have the focus. */
const ABOVE = '.modal.is-active, .popover, .tooltip, .popupmenu-wrapper, .dropdown-list, .toast-container';

/** How long the focus may be outside an open dialog, which is too short for a key. */
const LEAD_ON_MS = 50;

const isShown = (element: HTMLElement): boolean =>
  element.checkVisibility?.({ visibilityProperty: true }) ?? true;

/** The elements that a setting names. A text is a selector, never markup. */
export function elementsOf(value: JQuery | HTMLElement | string): JQuery {
  if (typeof value === 'string') return $('html').find(value);
  return value instanceof HTMLElement ? $(value) : value;
}

export const tabStopsOf = (dialog: JQuery): Focusables =>
  withEnds(
    focusableElems(dialog, ['select']).filter(
      (each) => isShown(each) && !each.matches(':disabled, [tabindex="-1"]'),
    ),
  );

export function isFocused(modal: Modal): boolean {
  return (
    modal.element.has(document.activeElement as Element).length > 0 || reachesFocus(modal.focusableElems)
  );
}

export function setFocus(this: Modal, which: 'first' | 'last'): void {
  if (which !== 'first' && which !== 'last') return;
  const element = this.focusableElems[which] ?? this.element[0];
  if (!element) return;
  element.focus();
  element.classList.remove('hide-focus');
  this.settings.onFocusChange?.(this, element);
}

/** Focuses the first field; in an alert, or without one, the primary button. */
export function focusFirstStop(modal: Modal): void {
  const stops = $(modal.setFocusableElems());
  const fields = modal.settings.isAlert ? $() : stops.filter('.modal-body :not(a)');
  const choices = [fields, stops.filter(primaryOf(modal)), stops.not('.btn-close'), stops, modal.element];
  choices.find((each) => each.length)?.[0]?.focus();
}

/** Keeps the focus in the open dialog. It waits a moment, since the page may lead on before it closes the dialog. */
export function holdFocus(modal: Modal): void {
  modal.listen(document.body, 'focusin.open', ({ target }) => {
    if (!modal.active || modal.dontCheckFocus || modal.isFocused || $(target).closest(ABOVE).length) return;
    modal.after(LEAD_ON_MS, () => modal.active && $(target).is(':focus') && modal.setFocus('first'));
  });
}

const LISTS = '.listview, .tree, .datagrid-wrapper';

/**
 * The places to which the focus can go back from a dialog, the best first. What has it now may be gone by then: the search
 * field of an open list and a menu's entry close with it, a cell's editor ends, and rows are loaded anew.
 */
export function placesToReturn(focused: JQuery): JQuery {
  const menuButton: JQuery | undefined = focused.parents('.popupmenu').last().data('trigger');
  const field = focused.is('.dropdown-list *') ? $('.dropdown.is-open') : (menuButton ?? focused);
  const around = ['[role="gridcell"]', LISTS].map((each) => field.closest(each));
  return $([field, ...around].flatMap((each) => each.get()));
}

/**
 * The places of the dialogs that are still fading. One that follows on them at once, as for the next record, leads there, too:
 * those of a question lie in the dialog that has asked it, and have gone with that.
 */
export const placesInWaiting = (): JQuery =>
  $(
    modalManager.modals.flatMap(({ element }) => {
      const modal = controlOf(element, 'modal');
      return modal && !modal.visible ? modal.opener.get() : [];
    }),
  );

/** Gives the focus back. A list whose row is gone, or whose menu was used, stays where it is scrolled to. */
const focusPlace = (place: HTMLElement): void => place.focus({ preventScroll: place.matches(LISTS) });

export function returnFocus(modal: Modal): void {
  const { trigger, opener, settings } = modal;
  if (!modal.oldActive?.length && settings.triggerButton)
    modal.oldActive = elementsOf(settings.triggerButton);
  const named = $(modal.oldActive)
    .filter('a, button, input, textarea')
    .filter((_index, each) => isShown(each));
  const triggers = trigger.not('body, .toolbar *, .formatter-toolbar *');
  // Among several triggers, the one that was used comes first.
  const choices = [named.filter(opener), named, triggers.filter(opener), triggers, opener];
  const [target] = choices.find((each) => each.length) ?? [];
  // A dialog that has opened meanwhile keeps the focus.
  const next = modalManager.currentlyActive;
  // A popover stands in the body, and belongs to the dialog of its trigger.
  const place = target && (ownerOf($(target).closest('.popover'))?.element[0] ?? target);
  if (!next || (place && next.element.has(place).length)) {
    // The page may have led on to another field meanwhile.
    if (fieldInUse() && next?.isFocused !== false) return;
    if (target) focusPlace(target);
    // A list's row takes no focus once another one is the tab stop.
    if (target?.matches('li, tr') && hasNoFocus())
      $(target).siblings('[tabindex="0"]').first().trigger('focus');
    const isFromRecord = opener.is('[role="gridcell"]');
    for (const place of opener) {
      // A table that was drawn anew knows the record's new cell.
      const grid = controlOf(place.parentElement, 'datagrid');
      const cell = grid?.activeCell.node;
      if (isFromRecord && cell?.[0]?.isConnected && hasNoFocus()) grid?.setActiveCell(cell);
      if (hasNoFocus()) focusPlace(place);
    }
  } else if (!next.isFocused) next.setFocus?.('first');
}
