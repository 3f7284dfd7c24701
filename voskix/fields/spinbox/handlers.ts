// The keys of a spinbox's field, and presses on its buttons.
import $ from 'jquery';
import { isRTL } from '../../core/direction';
import type { Spinbox } from './Spinbox';

const REPEAT_MS = 250;

type Press = Pick<JQuery.TriggeredEvent, 'currentTarget' | 'preventDefault'>;
type Key = Pick<JQuery.TriggeredEvent, 'key'>;

export function handleClick(this: Spinbox, press: Press): void {
  press.preventDefault();
  if (this.isLocked) return;
  if (this.buttons.up.is(press.currentTarget)) this.increaseValue();
  else this.decreaseValue();
  this.element[0]?.focus();
}

/** Repeats a press while the pointer is over its button, until the mouse button is let go anywhere. */
export function enableLongPress(this: Spinbox, press: Press): void {
  const button: HTMLElement = press.currentTarget;
  const held: Press = { currentTarget: button, preventDefault: () => {} };
  const wait = (): void => {
    this.longPress = this.after(REPEAT_MS, () => {
      wait();
      if (button.matches(':hover')) this.handleClick(held);
    });
  };
  this.addButtonStyle(held);
  wait();
  this.listen(document, 'mouseup.held', () => {
    this.disableLongPress(held);
    this.element[0]?.focus();
  });
}

export function disableLongPress(this: Spinbox, press: Press): void {
  $(press.currentTarget).removeClass('is-active');
  this.longPress?.();
  this.longPress = undefined;
  this.off('.held');
}

export function handleKeyDown(this: Spinbox, { key }: Key): void {
  if (key === 'Enter') this.correctValue();
  if (this.isReadonly() || (key !== 'ArrowUp' && key !== 'ArrowDown')) return;
  this.addButtonStyle(this.buttons[key === 'ArrowUp' ? 'up' : 'down']);
  if (key === 'ArrowUp') this.increaseValue();
  else this.decreaseValue();
}

export function handleKeyup(this: Spinbox, { key = '' }: Key): void {
  if (this.isLocked) return;
  const { up, down } = this.buttons;
  const [right, left] = isRTL() ? [down, up] : [up, down];
  const released = { ArrowUp: up, ArrowDown: down, ArrowRight: right, ArrowLeft: left }[key];
  if (released) this.removeButtonStyle(released);
  this.updateAria(this.element.val());
}

export function bindEvents(this: Spinbox): void {
  const { element, wrapper } = this;
  const buttons = this.buttons.down.add(this.buttons.up);
  this.on('focus blur', ({ type }) => {
    this.setClass(element, 'no-hover', type === 'focus');
    this.setClass(wrapper, 'is-focused', type === 'focus');
    this.setClass(element, 'is-hovered', false);
    if (type === 'blur' && this.settings.autocorrectOnBlur) this.correctValue();
  });
  this.on('mouseover', () => this.setClass(element, 'is-hovered', !wrapper.hasClass('is-focused')));
  this.on('mouseleave', () => this.setClass(element, 'is-hovered', false));
  this.on('keydown', (event) => this.handleKeyDown(event));
  this.on('keyup', (event) => this.handleKeyup(event));
  this.on('afterpaste.mask', () => this.handleAfterPaste());
  this.on('input', ({ originalEvent }) => {
    if ((originalEvent as InputEvent | undefined)?.inputType === 'insertFromPaste') this.handleAfterPaste();
  });
  // The page may have written the value and the bounds, as from a record.
  this.on('input change', () => this.updateAria(element.val()));
  this.whenLocked(element, () => this.drawState());

  // A touch names no button: the tap counts by the "mousedown" that follows it, and a swipe not at all.
  this.listen(buttons, 'touchstart mousedown', (event) => {
    if (event.which !== 1 || this.longPress) return;
    // Held first: whoever hears the step's "change" may destroy the control, and with it the repeat.
    if (!this.isTouch) this.enableLongPress(event);
    this.handleClick(event);
  });
  this.listen(buttons, 'click.spinbox-control', () => {
    if (buttons.hasClass('is-disabled')) $('svg.ripple-effect').remove();
  });
}
