import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import { isPlainObject } from '../../core/objects';
import { stripTags } from '../../core/sanitize';
import type { Given } from '../../core/settings';
import { Button, type ButtonSettings } from '../button/Button';
import './ButtonSet.css';

export const BUTTONSET_STYLES = ['default', 'modal'] as const;

/** The settings of one button of a set. Its `element` is used in place of a new one. */
export type ButtonEntry = Given<ButtonSettings> & { element?: HTMLElement };

export interface ButtonSetSettings {
  buttons: readonly ButtonEntry[];
  /** Whether the set adopts the buttons in its markup when `buttons` gives none. */
  detectHTMLButtons: boolean;
  style: (typeof BUTTONSET_STYLES)[number];
}
export const BUTTONSET_DEFAULTS: ButtonSetSettings = {
  buttons: [],
  detectHTMLButtons: false,
  style: 'default',
};

/** A row of buttons, made from their settings or found in the markup. */
@control('buttonset', BUTTONSET_DEFAULTS, {
  bare: 'ButtonSet component needs an HTMLElement as a base element.',
  refreshes: false,
})
export class ButtonSet extends Control<ButtonSetSettings, HTMLElement> {
  buttons: Button[] = [];

  set disabled(value: boolean) {
    this.setClass(this.element, 'is-disabled', value === true);
    for (const button of this.buttons) button.disabled = value;
  }

  override build(keepsButtons = false): void {
    this.render(true);
    if (!keepsButtons) this.reset();
    for (const entry of this.settings.buttons) this.add(entry);
    if (!this.settings.buttons.length) this.detectHTMLButtons();
  }
  render(skipsButtons = false): void {
    const isModal = this.settings.style === 'modal';
    this.setClass(this.element, 'buttonset', !isModal);
    this.setClass(this.element, 'modal-buttonset', isModal);
    if (!skipsButtons) for (const button of this.buttons) button.render();
  }

  /** Adds a button. An element that comes with the settings stays where it is, unless told to move. */
  add(entry: ButtonEntry, appendsElement = false): void {
    if (!isPlainObject(entry as unknown))
      throw new Error('Settings object is required to add a new button to the ButtonSet');
    const { element: given, ...settings } = entry;
    const element = given instanceof HTMLElement ? given : document.createElement('button');
    if (element !== given) element.setAttribute('type', 'button');
    const id = stripTags(entry.id);
    if (id) element.id = id;
    if (element !== given || appendsElement) this.element.append(element);

    const all = { ...settings, buttonsetAPI: this };
    this.buttons.push(controlOf(element, 'button')?.updated(all) ?? new Button(element, all));
  }
  /** Destroys a button, given as its control, its element or its id. */
  remove(target: Button | HTMLElement | string, removesElement = false): void {
    if (!target) throw new Error('No Button API, HTMLElement, or ID string provided');
    const button = this.buttonOf(target);
    if (!button)
      throw new Error('The provided Button API did not match a button existing in this ButtonSet.');
    button.destroy();
    if (removesElement) button.element.remove();
    this.buttons = this.buttons.filter((each) => each !== button);
  }
  removeAll(removesElements = false): void {
    for (const button of this.buttons) this.remove(button, removesElements);
  }
  reset(): void {
    this.buttons = [];
  }
  at(index = -1): Button | undefined {
    return this.buttons[index];
  }
  detectHTMLButtons(): void {
    if (!this.settings.detectHTMLButtons) return;
    this.reset();
    for (const element of this.element.querySelectorAll('button')) {
      const button = controlOf(element, 'button') ?? new Button(element);
      // The button has read its markup already; what it has drawn since must not pass for the page's.
      this.add({ ...button.markupSettings, disabled: undefined, element });
    }
  }
  /** The settings, with the present state of each button after the entries that were given. */
  toData(): ButtonSetSettings {
    const buttons = [
      ...this.settings.buttons.map((entry) => ({ ...entry })),
      ...this.buttons.map((each) => each.toData()),
    ];
    return { ...this.settings, buttons };
  }

  override updated(given?: Given<ButtonSetSettings>): this {
    const hasNewList = !!given?.buttons && given.buttons !== this.settings.buttons;
    this.merge(given);
    if (hasNewList) return this.teardown(true).init();
    this.render();
    return this;
  }
  override teardown(removesElements = false): this {
    this.removeAll(removesElements);
    return super.teardown();
  }
  override destroy(): void {
    this.removeAll(true);
    super.destroy();
  }

  private buttonOf(target: Button | HTMLElement | string): Button | undefined {
    if (typeof target !== 'string') return 'destroy' in target ? target : controlOf(target, 'button');
    return controlOf($(this.element).find(`#${$.escapeSelector(target.replace(/^#/, ''))}`), 'button');
  }
}
