import $ from 'jquery';
import type { AutomationAttributes } from '../../core/attributes';
import { Control, control, controlOf } from '../../core/Control';
import { Environment } from '../../core/Environment';
import { numberUtils } from '../../core/numbers';
import type { Given } from '../../core/settings';
import type { MaskInputSettings } from '../../masks/maskinput/MaskInput';
import { numberChars } from '../../masks/numberMask';
import * as handlers from './handlers';
import * as markup from './markup';
import './Spinbox.css';

export interface SpinboxSettings {
  /** Leaving the field replaces a value outside the bounds by the nearer bound. */
  autocorrectOnBlur: boolean;
  /** The bounds and the step. The field's attributes of the same names win, and are what the control works with. */
  min: number | string;
  max: number | string;
  step: number | string | null;
  /** Replaces the settings of the built-in number mask. */
  maskOptions: Given<MaskInputSettings> | null;
  attributes: AutomationAttributes;
}
export const SPINBOX_DEFAULTS: SpinboxSettings = {
  autocorrectOnBlur: true,
  min: -2147483647,
  max: 2147483647,
  step: null,
  maskOptions: null,
  attributes: null,
};

type ButtonOrEvent = JQuery | { readonly currentTarget: HTMLElement };

/** A field for a whole number, between a minus and a plus button that repeat while they are held. */
@control('spinbox', SPINBOX_DEFAULTS, { selector: 'input.spinbox' })
export class Spinbox extends Control<SpinboxSettings> {
  inlineLabel = $();
  wrapper = $();
  buttons = { down: $(), up: $() };
  /** Cancels the next repeat of a held button. */
  longPress: (() => void) | undefined;

  setWidth = markup.setWidth;
  setInitialValue = markup.setInitialValue;
  addMarkup = markup.addMarkup;
  enableLongPress = handlers.enableLongPress;
  disableLongPress = handlers.disableLongPress;
  handleClick = handlers.handleClick;
  handleKeyDown = handlers.handleKeyDown;
  handleKeyup = handlers.handleKeyup;
  bindEvents = handlers.bindEvents;

  get isTouch(): boolean {
    return Environment.features.touch;
  }
  get isWrapped(): boolean {
    return this.element.parent().hasClass('spinbox-wrapper');
  }
  get isInlineLabel(): boolean {
    return this.element.parent().hasClass('inline');
  }
  get isLocked(): boolean {
    return this.isDisabled() || this.isReadonly();
  }
  /** The working bounds. A missing one is infinite. */
  get bounds(): { min: number; max: number } {
    const read = (name: string, missing: number): number => Number(this.element.attr(name) || missing);
    return { min: read('min', -Infinity), max: read('max', Infinity) };
  }

  override build(): void {
    this.inlineLabel = this.element.closest('label');
    this.setInitialValue();
    this.addMarkup();
    this.setWidth();
    // The browser gives the field its first value, which may come late, but knows nothing of the buttons.
    const drawValue = (): void => this.updateAria(this.element.val());
    this.restoreAtReset(undefined, () => void this.after(0, drawValue));
    for (const input of this.element)
      this.own(new MutationObserver(drawValue)).observe(input, { attributeFilter: ['value'] });
  }
  override handleEvents(): void {
    this.bindEvents();
  }
  /** Takes settings over. The markup and the field's attributes stay as they are. */
  override updated(given?: Given<SpinboxSettings>): this {
    this.merge(given);
    return this;
  }

  increaseValue(): void {
    this.updateVal(Math.min(this.stepped(1), this.bounds.max));
  }
  decreaseValue(): void {
    this.updateVal(Math.max(this.stepped(-1), this.bounds.min));
  }
  correctValue(): void {
    const text = String(this.element.val() ?? '');
    if (!text || this.isLocked) return;
    const value = Number(this.settled(text));
    const { min, max } = this.bounds;
    if (!/\d/.test(text)) this.updateVal('');
    else if (value < min) this.updateVal(min);
    else if (value > max) this.updateVal(max);
  }
  handleAfterPaste(): void {
    const value = this.checkForNumeric(this.element.val());
    // What is no number was refused: an empty field stays empty.
    if (value === '') return;
    const { min, max } = this.bounds;
    this.updateVal(Math.min(Math.max(value, min), max));
  }
  updateVal(value: number | string): void {
    this.element.val(value);
    this.raise('change');
    this.updateAria(value);
  }
  /** The number in a text: the whole text's, else its leading digits', else 0. An empty text stays empty. */
  checkForNumeric(text: unknown): number | '' {
    if (text === '') return '';
    const settled = this.settled(text);
    return Number.isFinite(Number(settled)) ? Number(settled) : Number.parseInt(settled, 10) || 0;
  }
  updateAria(given: unknown): void {
    const value = this.checkForNumeric(given);
    const { min, max } = this.bounds;
    this.setAttr(this.element, {
      'aria-valuenow': value || 0,
      'aria-valuemin': this.element.attr('min') ?? null,
      'aria-valuemax': this.element.attr('max') ?? null,
      autocomplete: 'off',
    });
    this.setIsDisabled(this.buttons.up, value !== '' && value >= max);
    this.setIsDisabled(this.buttons.down, value !== '' && value <= min);
  }

  addButtonStyle(button: ButtonOrEvent): void {
    if (!this.isLocked) buttonOf(button).addClass('is-active');
  }
  removeButtonStyle(button: ButtonOrEvent): void {
    if (!this.isLocked) buttonOf(button).removeClass('is-active');
  }
  /** Switches a button off, or on again for false and "enable". */
  setIsDisabled(button: JQuery, state: boolean | string = true): void {
    const isOff = !!state && state !== 'enable';
    button.toggleClass('is-disabled', isOff).prop('disabled', isOff);
  }

  enable(): void {
    this.element.prop({ disabled: false, readOnly: false });
    this.drawState();
  }
  disable(): void {
    this.element.attr('disabled', 'disabled');
    this.drawState();
  }
  readonly(): void {
    this.element.prop('readOnly', true);
    this.drawState();
  }
  /** Shows whether the field is locked, whoever has locked it. */
  drawState(): void {
    this.showLocked(this.wrapper, this.isDisabled(), this.isReadonly());
  }
  isReadonly(): boolean {
    return this.element.prop('readOnly') === true;
  }
  isDisabled(): boolean {
    return this.element.is(':disabled');
  }

  /** The number in a text as programs write it, which the mask may show with groups, or with a comma for the point. */
  settled(given: unknown): string {
    const text = String(given ?? '');
    const { process, patternOptions } = controlOf(this.element, 'mask')?.settings ?? {};
    const isPlain = Number.isFinite(Number(text)) && !patternOptions?.allowThousandsSeparator;
    return process === 'number' && !isPlain ? numberChars(text, patternOptions, '.').join('') : text;
  }
  /** The value one step up or down, without the stray decimals that binary fractions leave. */
  private stepped(direction: 1 | -1): number {
    const value = Number(this.checkForNumeric(this.element.val()));
    const step = Number(this.element.attr('step')) || 1;
    const places = Math.max(...[value, step].map(numberUtils.decimalPlaces));
    return Number((value + direction * step).toFixed(Math.min(places, 100)));
  }
}

const buttonOf = (given: ButtonOrEvent): JQuery =>
  'currentTarget' in given ? $(given.currentTarget) : given;
