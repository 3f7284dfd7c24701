import $ from 'jquery';
import type { AutomationAttributes } from '../../core/attributes';
import { Control, controlOf } from '../../core/Control';
import { createIcon } from '../../core/icons';
import { labelsById } from '../../core/labelsOf';
import type { Given } from '../../core/settings';
import { Locale } from '../../locale/Locale';
import type { MaskInputSettings } from '../../masks/maskinput/MaskInput';
import '../../masks/maskinput/MaskInput';
import '../../overlays/button/Button';
import '../../validation/Validator';
import { audibleText } from '../../core/audibleText';
import { dropWaiting } from '../../validation/validate';
import type { CultureSettings } from '../culture';
import './PickerField.css';

export interface PickerFieldSettings extends CultureSettings {
  /** Whether the Tab key reaches the button. */
  tabbable: boolean;
  attributes: AutomationAttributes;
}

/** What the date picker and the time picker share: a text field with a button, a mask, rules and a popup. */
export abstract class PickerField<S extends PickerFieldSettings> extends Control<S> {
  locale = Locale.currentLocale.data;
  language = '';
  currentCalendar = Locale.calendar();
  isIslamic = false;
  isRTL = false;

  trigger = $();
  label = $();
  popup = $();
  /** Whether the picker has put its own rules on the field. */
  addedValidation = false;
  /** What the field held when the focus came, or what the picker has written since. */
  private ownText: unknown;
  /** Whether the focus has left the window, and not the field: the user goes on with a half-typed text. */
  private isWindowLeft = false;
  /** What the picker itself has written last. */
  private written = '';
  /** Whether the text came while the file of the page's culture was on its way, so that it is written for that one. */
  protected isAhead = false;

  get text(): string {
    return String(this.element.val() ?? '').trim();
  }
  /** The text as it was typed, where the mask shows another: "130pm" for "1:30 PM". */
  get typedText(): string {
    return controlOf(this.element, 'mask')?.typedText.trim() ?? this.text;
  }
  /** Whether the field holds what it did when the focus came. */
  get isUntouched(): boolean {
    return this.ownText === this.element.val();
  }
  /** Whether the picker has written the field's text, in the form of its present culture. */
  get isWritten(): boolean {
    return this.text !== '' && this.written === this.element.val();
  }
  /** Whether the focus is on the field or its button, in the popup, or in a list that was opened from there. */
  get isFocused(): boolean {
    const places = this.element.add(this.trigger).add(this.popup);
    return (
      $(document.activeElement ?? []).closest(places).length > 0 ||
      this.popup.has('.dropdown.is-open').length > 0
    );
  }
  isOpen(): boolean {
    return !!this.popup[0]?.isConnected && !this.popup.hasClass('is-hidden');
  }

  isDisabled(): boolean {
    return this.element.prop('disabled') === true;
  }
  isReadonly(): boolean {
    return this.element.is('[readonly]');
  }
  enable(): void {
    this.setState(false, false);
  }
  disable(): void {
    this.setState(true, false);
  }
  readonly(): void {
    this.setState(false, true);
  }
  makeTabbable(isTabbable: boolean): void {
    this.setAttr(this.trigger, { tabindex: isTabbable ? 0 : -1 });
  }
  focusField(): void {
    this.element[0]?.focus();
  }

  /** Puts a text into the field. The mask is told, so that it neither cuts the text nor reports it as typed. */
  write(text: string): void {
    this.element.val(text);
    this.ownText = this.written = text;
    const state = controlOf(this.element, 'mask')?.state;
    if (!state) return;
    state.previousMaskResult = text;
    if (state.initialValue !== undefined) state.initialValue = text;
  }

  /** Reads a text. The result writes the same day or time in the form that the picker has by then. */
  protected abstract noted(text: string): (() => string) | undefined;
  /** The same for a text that the picker would have written so itself, and not for a culture that is on its way. */
  protected notedOwn(text: string): (() => string) | undefined {
    const write = this.isAhead ? undefined : this.noted(text);
    return write?.() === text ? write : undefined;
  }

  override updated(given?: Given<S>): this {
    const field = this.element.filter('input');
    const note = (text: unknown) => (given ? undefined : this.notedOwn(String(text ?? '')));
    const first = note(field.prop('defaultValue'));
    const original = note(field.data('original'));
    super.updated(given);
    // What a reset gives back, and what changes are told by, stay the same day and time in another culture. Nothing is written
    // before that has come.
    if (first?.()) field.prop('defaultValue', first());
    if (original?.()) field.data('original', original());
    if (!this.addedValidation) controlOf(this.element, 'validate')?.updated();
    return this;
  }

  /** Takes the button that follows the field, or makes one. */
  addTrigger(icon: string, options?: string): void {
    const { element, settings } = this;
    const present = element.next('button.trigger');
    const made = (): JQuery =>
      $('<button type="button" class="btn-icon trigger"><span class="audible"></span></button>')
        .attr('data-options', options ?? null)
        .append(createIcon(icon))
        .insertAfter(element);
    this.trigger = present.length ? present : this.own(made());
    this.setClass(element, this.key);
    if (element.hasClass('hidden')) this.setClass(this.trigger, 'hidden');
    this.keepBelowLabel();
    if (this.isReadonly()) this.readonly();
    else if (this.isDisabled()) this.disable();
    this.makeTabbable(element.attr('tabindex') !== '-1' && settings.tabbable);
    this.whenLocked(element, () => this.drawState());
    this.on('focus', () => {
      if (!this.isWindowLeft) this.ownText = element.val();
    });
    this.noteCulture();
    this.on('change', () => this.noteCulture());
    // The page may have got another culture without `initialize`.
    this.listen(document.documentElement, 'culturechanged', () => this.startAgain());
    // Bound before the rules, which want the text in its proper form.
    this.on('blur', ({ originalEvent }) => {
      // The field stays the active one then, as it may when a script triggers the event.
      this.isWindowLeft = document.activeElement === element[0] && originalEvent?.isTrusted === true;
      // A half-typed text is not judged either.
      if (this.isWindowLeft) this.after(0, () => dropWaiting(element));
      else this.readTyped();
    });
    this.on('keydown', ({ key }) => {
      if (key === 'Enter') this.readTyped();
    });
  }
  /** Keeps a field of a width of its own below its label, with its button: both stand at the end of the `.field` around them. */
  private keepBelowLabel(): void {
    const [field] = this.element.filter('.field > *');
    const holder = field?.parentElement;
    if (!holder) return;
    let last = '';
    const place = (): void => {
      // Where the page lays the parts of the field side by side, nothing has to be kept at its start.
      const width = /grid|none|^$/.test(getComputedStyle(holder).display) ? field.style.width : '';
      if (width === last) return;
      last = width;
      // A width such as "auto" gives no margin, and would leave the one before.
      for (const margin of [null, `max(0px, 100% - ${width})`])
        this.setStyle(this.element.add(this.trigger), { 'margin-inline-end': margin });
    };
    place();
    this.own(new MutationObserver(place)).observe(field, { attributeFilter: ['style'] });
    this.listen(document.body, 'resize', place); // a narrow window may have them below each other
  }
  private noteCulture(): void {
    const { name, dataName } = Locale.currentLocale;
    // A new start brings no new text.
    const isNew = !this.isStartedAgain || this.isAhead;
    this.isAhead = isNew && !this.settings.locale && name !== dataName;
  }
  /** Writes what was typed in the field's proper form, if it can be read. */
  protected abstract readTyped(): void;

  /** Gives field and button their roles, the label a hint, and the button its name. */
  describe(hint: string, buttonName: string): void {
    const { element, trigger } = this;
    this.setAttr(element, { role: 'combobox', 'aria-haspopup': 'dialog', 'aria-expanded': false });
    this.setAttr(trigger, { role: 'button', 'aria-haspopup': 'dialog' });
    trigger.children('.audible').text(buttonName);
    this.label = labelsById(element);
    this.label.children('.audible').remove();
    this.label.each((_index, each) => void this.own(audibleText(`. ${hint}`).appendTo(each)));
  }

  addDateMask(settings: Given<MaskInputSettings>): void {
    const patternOptions = { ...settings.patternOptions, locale: this.locale.name };
    this.childControl(this.element.filter('input'), 'mask', {
      keepCharacterPositions: true,
      ...settings,
      patternOptions,
    });
  }
  /** Has the field validated by these rules, each at its events, unless it names rules of its own. */
  addRules(eventsByRule: Readonly<Record<string, string>>): void {
    if (this.element.is('[data-validate]')) return;
    this.setAttr(this.element, {
      'data-validate': Object.keys(eventsByRule).join(' '),
      'data-validation-events': JSON.stringify(eventsByRule),
    });
    this.childControl(this.element, 'validate');
    this.addedValidation = true;
    this.undo(() => {
      this.addedValidation = false;
    });
  }

  private setState(isDisabled: boolean, isReadonly: boolean): void {
    this.element.attr({ disabled: isDisabled ? 'disabled' : null, readonly: isReadonly ? 'readonly' : null });
    this.drawState();
  }
  private drawState(): void {
    this.setClass(this.element.closest('.field'), 'is-disabled', this.isDisabled());
    this.trigger.prop('disabled', this.isDisabled());
  }
}
