/*
 * Opens, fills and closes the popup of a time picker, which holds these functions as its own
 * methods and is their `this`. An opening builds the lists, binds their events and then starts the
 * set button. Closing only hides the popover; the hide event on the trigger then leads to the
 * cleanup. With a `parentElement` the picker builds the lists straight into the page, with neither
 * popover nor set button.
 */
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { freeId } from '../../core/uniqueId';
import { Button } from '../../overlays/button/Button';
import { textIn } from '../culture';
import { closeOtherPickers, cycleFocus, removePopover, showPopover } from '../pickerfield/popover';
import { bindSelectors, drawSelectors } from './selectors';
import type { TimePicker } from './TimePicker';

const NAME = 'timepicker-popup';

export function openTimePopup(this: TimePicker): void {
  if (!this.trigger.length || this.isDisabled() || this.isReadonly()) return;
  this.setup();
  closeOtherPickers();
  this.setClass(this.element, 'is-active is-open');
  if (this.settings.mode === 'range') return;
  this.buildStandardPopup();
  this.setupStandardEvents();
  this.afterShow(this.popup);
}

/** Builds the lists into the caller's container, or into a popover with the set button. */
export function buildStandardPopup(this: TimePicker): void {
  const content = drawSelectors(this);
  const { parentElement } = this.settings;
  if (parentElement) {
    this.popup = this.own(content.addClass(NAME).attr('id', freeId(NAME)).appendTo($(parentElement)));
    return;
  }
  const set = $('<button type="button" class="btn-modal-primary set-time">').text(textIn(this, 'SetTime'));
  content.append($('<div class="modal-buttonset">').append(set));
  this.popup = showPopover(this, NAME, content);
}

/** Starts the set button of the shown popup, and gives its first list the focus. */
export function afterShow(this: TimePicker, popup: JQuery): void {
  const button = new Button(popup.find('.set-time'));
  // The popup's controls end with it, when `onPopupHide` unwinds this stack.
  this.drawn.push(() => button.destroy());
  this.mark(button.element, 'btn');
  popup.find('div.dropdown')[0]?.focus({ preventScroll: true });
}

export function setupStandardEvents(this: TimePicker): void {
  bindSelectors(this);
  if (this.settings.parentElement) return;
  this.listen(this.popup, 'click.popup', '.set-time', (event) => {
    event.preventDefault();
    // The time is read from the lists, so it must be written before closing ends their controls
    // and empties `popup`.
    this.setTimeOnField();
    this.closeTimePopup();
  });
  this.listen(this.popup, 'keydown.popup', (event) => {
    if (event.key === 'Tab') cycleFocus(this.popup, event);
    else if (event.key === 'Escape') {
      this.closeTimePopup();
      this.focusField();
    } else return true;
    // Keeps the browser's own Tab from moving the focus a second time.
    return false;
  });
  this.listen(this.trigger, 'hide.popup', () => {
    // A press on another field has moved the focus on already.
    const isFocusFree = this.isFocused || document.activeElement === document.body;
    // The focus is looked at before this call, because removing a focused element leaves the focus
    // on the body, which would then pass for free.
    this.onPopupHide();
    if (this.settings.returnFocus && isFocusFree) this.focusField();
  });
}

export function closeTimePopup(this: TimePicker): void {
  controlOf(this.trigger, 'popover')?.hide();
}

/**
 * Also runs at teardown, so it must do no harm when nothing is open. The listeners go first, so
 * that destroying the popover cannot lead back here through a hide event.
 */
export function onPopupHide(this: TimePicker): void {
  this.off('.popup');
  this.drawn.unwind();
  if (this.trigger.length) removePopover(this);
  this.popup = $();
  this.element.removeClass('is-active is-open');
}
