import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { tellEntry } from '../../core/tellEntry';
import { isComposing } from '../../core/typedCharacter';
import { uniqueId } from '../../core/uniqueId';
import { clearLeftOver } from '../../page/away';
import { modalManager } from '../../page/modalManager';
import { FIELDS } from '../../validation/fields';
import {
  decidingFields,
  isAwaited,
  offeredButtons,
  savingButtons,
  setPrimaryBtn,
} from '../../validation/primaryButton';
import { dropFindings, validate } from '../../validation/validate';
import '../../validation/plugins';
import { layPopovers } from '../tooltip/dismissal';
import { primaryOf } from './buttons';
import { focusFirstStop, holdFocus, placesInWaiting, placesToReturn } from './focus';
import { endSilence, enterPage, leavePage } from './frame';
import type { Modal } from './Modal';

/** The fields in which Enter means "done", and is not the field's own key. */
const PLAIN_FIELD =
  'input:not(:button, :submit, :reset, :file, .searchfield, .autocomplete, .datagrid-container *, .popdown *)';

/** The key that was pressed last. While it is being handled, it can still be stopped. */
let pressed: KeyboardEvent | undefined;
window.addEventListener('keydown', (event) => (pressed = event), true);

/** Gives the dialog its role and name, and an alert what it says. */
function describe(modal: Modal): void {
  const { element, settings } = modal;
  const title = element.find('.modal-title, .modal-header .title, .title').first().text().trim();
  modal.setAttr(element, {
    role: settings.isAlert ? 'alertdialog' : 'dialog',
    'aria-modal': true,
    tabindex: -1,
  });
  if (title && !element.is('[aria-labelledby]')) modal.setAttr(element, { 'aria-label': title });
  if (!settings.isAlert) return;
  const body = element.find('.modal-body').first();
  const id = body.attr('id') || uniqueId(body, 'modal', 'body');
  modal.setAttr(body, { id });
  modal.setAttr(element, { 'aria-describedby': id });
}

/** The button that a key presses in a field: the primary one at Enter. */
function buttonOfKey(modal: Modal, { key, target }: JQuery.KeyboardEventBase): HTMLElement | undefined {
  if (key !== 'Enter' || !$(target).is(PLAIN_FIELD) || modal.openSubComponents.length) return undefined;
  // An action panel has its buttons in the bar at its top. A form in it that has a button of its own, as a search, keeps it.
  const isOwnForm = $(target).closest('form').find(':submit').length > 0;
  return [...primaryOf(modal), ...(isOwnForm ? [] : savingButtons(modal.element))][0];
}

/**
 * Sends the "change" of a typed entry before Enter saves it, where a browser would send it only once the field is left. It
 * comes with "keydown", since React has an entry only when the event that brought it is over.
 */
function tellEntries(modal: Modal): void {
  const typed = new Set<EventTarget>();
  // What a control triggers itself, as a date picker with the picked dates, is told already.
  modal.on('input.open change.open', ({ originalEvent, target, type }) => {
    if (originalEvent) typed[type === 'input' ? 'add' : 'delete'](target);
  });
  modal.on('keydown.open', (event) => {
    const isSaving = !event.isDefaultPrevented() && !isComposing(event) && buttonOfKey(modal, event);
    if (!isSaving || !typed.has(event.target)) return;
    tellEntry(event.target, event);
    // The key still saves where the page has drawn the field anew or has led on to a button.
    if (event.isDefaultPrevented()) modal.after(0, () => modal.active && pressPrimary(modal, event));
  });
}

function pressPrimary(modal: Modal, event: JQuery.KeyboardEventBase): void {
  const primary = buttonOfKey(modal, event);
  if (!primary) return;
  event.preventDefault();
  modal.disableSubmit(); // or a field that was just corrected would still disable it
  primary.click();
  // The bar gives the focus to what is pressed in it, and whoever types on would be lost.
  if (modal.visible && document.activeElement === primary) event.target.focus();
}

/** Binds what an open dialog hears, as ".open". */
function bindOpen(modal: Modal): void {
  const { element } = modal;
  const layOut = (): void => {
    modal.resize();
    if (element.find('.detailed-message').length === 1) modal.sizeInner();
  };
  layOut();
  modal.listen(document.body, 'resize.open', layOut);
  modal.on('afterpaging.open', '.paginated', layOut);
  if (!modal.settings.suppressEnterKey) {
    tellEntries(modal);
    modal.on('keypress.open', (event) => pressPrimary(modal, event));
  }
  // After a Cancel that was thought better of, a closing by the page is none.
  modal.on('pointerdown.open keydown.open', () => {
    modal.isCancelled = modal.isAnswering = false;
  });
  holdFocus(modal);
  followChanges(modal);
}

/** Keeps the open dialog's Tab stops and its primary button true, whatever the user enters and the page changes. */
function followChanges(modal: Modal): void {
  const { element } = modal;
  const follow = (): void => {
    modal.knownFocusables = undefined;
    if (element.find(FIELDS).length)
      (controlOf(element, 'validate') ?? modal.childControl(element, 'validate'))?.watchAdded();
    setPrimaryBtn(element);
  };
  const judge = ({ attributeName, target }: MutationRecord): void => {
    const field = $(target as HTMLElement);
    if (attributeName === 'data-validate' && !isAwaited(field)) validate(field, false, 0);
  };
  follow();
  modal.changeObserver ??= new MutationObserver((changes) => {
    changes.forEach(judge);
    follow();
  });
  const attributeFilter = ['class', 'data-validate', 'disabled', 'hidden', 'style', 'tabindex'];
  for (const dialog of element)
    modal.changeObserver.observe(dialog, { childList: true, subtree: true, attributeFilter });
  modal.on('change.open input.open focusout.open', () => setPrimaryBtn(element));
}

export function open(this: Modal, hasContent = false): void {
  const { element, settings } = this;
  if (!hasContent && settings.beforeShow) {
    if (!this.isAskingSource) this.callSource();
    if (!settings.content) return;
  }
  clearLeftOver(); // this dialog among them, if its part of the page is gone for good
  if (this.visible || this.life === 'ended') return;
  enterPage(this);
  modalManager.register(this);
  if (!this.raise('beforeopen', this)) {
    if (this.isGuest) leavePage(this);
    return;
  }

  // The key that opens the dialog would save it at once, write a blank into its first field, or leave that.
  if (pressed && /^(?:Enter| |Tab)$/.test(pressed.key)) pressed.preventDefault();
  const focused = $(document.activeElement as HTMLElement).not('body');
  if (!focused.length) this.opener = placesInWaiting();
  else if (!focused.closest(element).length) this.opener = placesToReturn(focused);
  this.isCancelled = this.isAnswering = false;
  this.offered = offeredButtons(element);
  endSilence(this);
  describe(this);
  element.css('display', '').removeClass('is-animating hidden');
  this.visible = true;
  this.isSeen = false;
  modalManager.currentlyActive = this;
  // Only now: the manager has to see the page's scroll bar go.
  this.removeNoScroll ||= !this.mainContent.hasClass('no-scroll');
  this.mainContent.addClass('no-scroll');
  this.overlay = modalManager.overlayElem;
  layPopovers();

  bindOpen(this);
  // A mistake that was cancelled is none of the next record's.
  for (const field of decidingFields(element)) if (isAwaited(field)) dropFindings(field);
  this.disableSubmit();
  if (settings.autoFocus) focusFirstStop(this);
  this.raise('open', this);
  const isCurrent = this.ticket('opening');
  this.inLoop({
    duration: 1,
    timeoutCallback: () => {
      if (!isCurrent() || !this.visible) return;
      this.isSeen = true;
      this.raise('afteropen', this);
    },
  });
}
