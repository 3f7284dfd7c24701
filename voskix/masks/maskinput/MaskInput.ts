import { Control, control, controlOf } from '../../core/Control';
import { Environment } from '../../core/Environment';
import { utils } from '../../core/utils';
import { arrivals } from '../../locale/loading';
import { type CultureRecord, cultures, current } from '../../locale/state';
import type { Definitions, Mask, PatternFunction, PatternOptions } from '../constants';
import { type ConformResult, MaskAPI, type MaskOptions } from '../MaskAPI';
import { masks } from '../masks';
import { decimalOf, numberChars } from '../numberMask';
import { editDate, maskedDate, type TypedText } from './dateEdit';
import { Edit, type Held } from './Edit';
import { editNumber, fillNumber, isPageKey } from './editNumber';
import { fillMask } from './fillMask';
import { readNumberPicture, signOptions } from './numberOptions';
import { overwrite } from './overwrite';

export interface MaskInputSettings {
  /** The kind of mask: "number", "rangeNumber", "date" or "rangeDate". Any other leaves `pattern` as it is. */
  process?: string;
  pattern?: Mask | PatternFunction | string;
  patternOptions: PatternOptions;
  locale?: string;
  maskAPI: typeof MaskAPI;
  processOnInitialize: boolean;
  processOnBlur: boolean;
  /** Whether typing overwrites, as while the Insert key is held down. */
  useInsert: boolean;
  guide: boolean;
  keepCharacterPositions: boolean;
  placeholderChar: string;
  pipe?: MaskOptions['pipe'];
  definitions?: Definitions;
  mustComplete?: boolean | string;
  showSymbol?: string;
  /** Older names of `process` and of the option `allowThousandsSeparator`. */
  mode?: string;
  thousandsSeparator?: boolean;
}
export const MASK_INPUT_DEFAULTS: MaskInputSettings = {
  patternOptions: {},
  maskAPI: MaskAPI,
  processOnInitialize: true,
  processOnBlur: true,
  useInsert: false,
  guide: false,
  keepCharacterPositions: false,
  placeholderChar: masks.PLACEHOLDER_CHAR,
};

/** What the engine makes of a text, with the text for the field. */
type Conformed = ConformResult & { rawValue: string; text: string };

const PATTERNS: Readonly<Record<string, PatternFunction>> = {
  number: masks.numberMask,
  rangeNumber: masks.rangeNumberMask,
  date: masks.dateMask,
  rangeDate: masks.rangeDateMask,
};
/** Writes Arabic and Persian digits as 0 to 9, one for one. */
const withLatinDigits = (text: string): string =>
  text.replace(/[٠-٩۰-۹]/g, (digit) => String(digit.charCodeAt(0) % 16));

/** Keeps the text of a field within a mask while it is typed. */
@control('mask', MASK_INPUT_DEFAULTS, {
  selector: 'input[data-mask], input[data-mask-mode]',
  bare: 'Mask Input Component must be provided an HTMLInputElement',
  refreshes: false,
})
export class MaskInput extends Control<MaskInputSettings, HTMLInputElement> {
  mask = new MaskAPI();
  state: { previousMaskResult: string; previousPlaceholder?: string; initialValue?: string } = {
    previousMaskResult: '',
  };
  insertOn = false;
  hasTriggeredChangeEvent = false;
  /** What the field held before the edit that is under way. */
  private held?: Held;
  /** Whether the text is being masked because of an edit. */
  private isTyped = false;
  /** What was typed for the text that the field showed then. */
  typed: TypedText = { shown: '', text: '' };
  /** The options with which the present text was written. */
  private written?: PatternOptions;
  /** The picture of a number that has been read into the options. */
  private picture?: string;

  /** The culture that the field names, once it is loaded. */
  get locale(): CultureRecord | undefined {
    return cultures[this.settings.patternOptions.locale ?? ''];
  }

  /**
   * Whether the page's culture brings the field's signs. A fraction without groups is written as programs write it, and so is
   * the number of a spin box, which counts with it.
   */
  private get followsPage(): boolean {
    const { process, patternOptions, showSymbol } = this.settings;
    const { allowDecimal, allowThousandsSeparator, symbols } = patternOptions;
    if (showSymbol || this.picture) return true;
    const isLocal = process === 'number' && (allowThousandsSeparator || allowDecimal === false);
    return isLocal && !symbols?.decimal && !controlOf(this.element, 'spinbox');
  }

  /** The field's text as it was typed: "130pm" for "1:30 PM". */
  get typedText(): string {
    const { value } = this.element;
    return this.typed.shown === value ? this.typed.text : value;
  }

  override build(): this {
    this._replaceLegacySettings();
    const { settings } = this;
    const { process = '', patternOptions } = settings;
    const locale = settings.locale || (this.followsPage && current.locale.dataName);
    if (locale && !patternOptions.locale) this.lendOptions({ locale });
    if (PATTERNS[process]) settings.pattern = PATTERNS[process];
    // A number field gives and takes its text as programs write it, in every culture.
    if (this.element.type === 'number')
      patternOptions.symbols = { ...patternOptions.symbols, decimal: '.', thousands: '' };

    const { dateFormat } = (controlOf(this.element, 'datepicker')?.settings ?? {}) as { dateFormat?: string };
    if (dateFormat && (process === 'rangeDate' || (process === 'date' && !patternOptions.format)))
      this.lendOptions({ format: dateFormat });

    this.element.classList.toggle('is-number-mask', process === 'number');
    this.element.classList.toggle('is-range-number-mask', process === 'rangeNumber');
    this.undo(() => this.element.classList.remove('is-number-mask', 'is-range-number-mask'));

    this.mask = new settings.maskAPI(settings);
    if (process === 'number') this.followCulture();
    this.state = { previousMaskResult: '' };
    return this;
  }

  /** Takes the number along when the page has changed its culture: "$1,234" would be a fraction in German. */
  private followCulture(): void {
    const { element, settings, state, written } = this;
    const { patternOptions } = settings;
    // A number as programs write it needs no care, and may be one for which the field has no room.
    const isPlain = !patternOptions.allowThousandsSeparator && Number.isFinite(Number(element.value));
    const isOwnText = !isPlain && element.value !== '' && element.value === state.previousMaskResult;
    if (written && isOwnText && written.locale !== patternOptions.locale)
      element.value = numberChars(element.value, written, decimalOf(patternOptions)).join('');
    this.written = { ...patternOptions };
  }

  /** Sets pattern options that follow from other settings, until `teardown`: those settings may then be others. */
  private lendOptions(lent: Pick<PatternOptions, 'prefix' | 'suffix' | 'locale' | 'format'>): void {
    for (const [name, value] of Object.entries(lent) as [keyof typeof lent, string][]) {
      const before = this.settings.patternOptions[name];
      this.settings.patternOptions[name] = value;
      this.undo(() => {
        if (this.settings.patternOptions[name] === value) this.settings.patternOptions[name] = before;
      });
    }
  }

  override handleEvents(): this {
    this.on('keydown', ({ key }) => {
      if (key === 'Insert') this.insertOn = true;
    });
    this.on('keyup', ({ key }) => {
      if (key === 'Insert') this.insertOn = false;
    });
    this.on('change', () => {
      if (this.settings.process === 'number') fillNumber(this, this.element.value);
      this.hasTriggeredChangeEvent = true;
    });
    this.on('focus', () => {
      this.state.previousMaskResult = this.state.initialValue = this.element.value;
    });
    this.on('beforeinput', ({ originalEvent }) => {
      const { selectionStart, selectionEnd, validity, value } = this.element;
      const length = value.length;
      // A number field hides a text that is no number yet: it reads as empty.
      const text = value || (validity.badInput ? this.state.previousMaskResult : '');
      // A phone's keyboard selects the number that it is composing, and sends all of it again with each key.
      const { inputType } = (originalEvent ?? {}) as InputEvent;
      const isComposed = inputType === 'insertCompositionText' && this.settings.process === 'number';
      const start = isComposed ? selectionEnd : selectionStart;
      this.held = { text, start: start ?? length, end: selectionEnd ?? length };
    });
    this.on('input', (event) => {
      this.hasTriggeredChangeEvent = false;
      this.process(event);
    });
    this.on('blur', (event) => {
      if (this.settings.processOnBlur) {
        if (this.element.readOnly) return event.preventDefault();
        // Browsers send no "change" for a text that was written by code.
        if (this._hasChangedValue() && !this.hasTriggeredChangeEvent) {
          this.raise('change');
          this.hasTriggeredChangeEvent = true;
        }
      }
      this.state.initialValue = undefined;
      this.process(event);
    });
    this.restoreAtReset(undefined, () => {
      // Whoever leaves the field then has entered nothing in it yet.
      this.hasTriggeredChangeEvent = true;
      // The browser gives back 12.5 as it stands in the markup.
      if (this.followsPage) this.after(0, () => this.process());
    });
    // The page may get another culture without `initialize`. The mask of a date follows its picker.
    if (this.settings.process === 'number')
      this.listen(document.documentElement, 'culturechanged', () => this.startAgain());
    // The culture's file may still be on its way.
    const arrival = this.followsPage ? arrivals[current.locale.name] : undefined;
    const isCurrent = this.ticket();
    if (arrival?.state() === 'pending') arrival.always(() => isCurrent() && this.startAgain());
    else if (this.settings.processOnInitialize) this.process();
    return this;
  }

  /** Makes the field's text fit the mask, and tells whether a new text was written. */
  process(event?: { readonly type: string; readonly originalEvent?: Event }): boolean {
    const { element, settings, state } = this;
    if (!settings.pattern) return true;
    if (!this.mask.pattern) this.mask.configure(settings);
    const { patternOptions, process = '' } = settings;
    const decimal = patternOptions.symbols?.decimal ?? this.locale?.numbers?.decimal ?? '.';
    const isInput = event?.type === 'input';
    const held = this.held ?? { text: state.previousMaskResult, start: Infinity, end: Infinity };
    this.held = undefined;
    this.isTyped = isInput;
    if (isInput) state.previousMaskResult = held.text;

    const value = this._getSafeRawValue();
    // A list of slots may ask for the digits of another script itself.
    const latin = Array.isArray(settings.pattern) ? value : withLatinDigits(value);
    // With Arabic digits comes their decimal sign, without which an amount would grow tenfold.
    let text = process === 'number' ? latin.replaceAll('\u2212', '-').replaceAll('\u066b', decimal) : latin;
    const { inputType, data } = (event?.originalEvent ?? {}) as InputEvent;
    const isTyped = inputType === 'insertText';
    const isHidden = isTyped && !text;
    if (isHidden && data === '-' && patternOptions.allowNegative && !held.text) return false;
    if (isHidden) text = held.text;
    // A text that was dropped into the field is selected.
    let caret = process === 'number' ? element.selectionEnd : element.selectionStart;
    if (text === held.text) {
      if (value !== text || (isTyped && data === decimal && text.includes(decimal))) {
        element.value = '';
        element.value = text;
        if (caret !== null) utils.safeSetSelection(element, caret);
      }
      return false;
    }

    if (this._isAndroid() && !held.text && caret !== element.selectionEnd) caret = text.length;
    if (caret !== null && process !== 'number' && (this.insertOn || settings.useInsert))
      ({ text, caret } = overwrite(this, text, caret));
    // A text that comes whole is an edit that has changed nothing yet.
    const edit = new Edit(isInput ? held : { ...held, text }, text, caret);
    const isDate = /^(date|rangeDate)$/.test(process);
    if (isDate && !isInput) return this.show(maskedDate(this, text) ?? text, edit.end);
    if (process === 'number') {
      // To take back what was dragged elsewhere changes a text in two places.
      const isEdit = held.text.endsWith(edit.behind) && (inputType || isPageKey(edit, patternOptions));
      return isEdit ? editNumber(this, edit) : fillNumber(this, text);
    }
    return isDate && !settings.guide ? editDate(this, edit) : fillMask(this, edit, isInput);
  }

  /** Has the engine fit a text into the mask. */
  conform(text: string, start: number, previousMaskResult: string, given?: PatternOptions): Conformed {
    const { element, settings } = this;
    const { suffix = '' } = settings.patternOptions;
    const end = Math.max(start, Math.min(element.selectionEnd ?? 0, text.length));
    const options: MaskOptions = {
      guide: settings.guide,
      keepCharacterPositions: settings.keepCharacterPositions,
      patternOptions: { ...settings.patternOptions, ...given },
      placeholderChar: settings.placeholderChar,
      previousMaskResult,
      selection: { start, end, ...(start !== end && { contents: text.slice(start, end) }) },
      pipe: typeof settings.pipe === 'function' ? settings.pipe : undefined,
    };
    const { rawValue, opts } = masks.adjustRangeNumber(text, options, this);
    const result = this.mask.process(rawValue, opts);
    let masked = result.pipedValue || result.conformedValue || '';
    if (masked && !masked.includes(suffix)) masked += suffix;
    // A number field empties itself when it is given what is no number, and "12." is none.
    if (element.type === 'number') masked = masked.replace(/\.$/, '');
    return { ...result, rawValue, text: masked };
  }

  /** Writes a text into the field, and tells whether it is another than before. */
  show(text: string, start: number, end = start): boolean {
    const { element, state } = this;
    const hasChanged = text !== (this.isTyped ? state.previousMaskResult : element.value);
    state.previousMaskResult = text;
    if (element.value !== text) element.value = text;
    // Number and e-mail fields have no caret that a script may place.
    if (element.selectionStart !== null) utils.safeSetSelection(element, start, end);
    if (hasChanged) this.raise('write.mask', text);
    return hasChanged;
  }

  /** Takes an edit back. What was selected is selected again; a deletion of what must stay moves the caret on. */
  refuse({ held, before, typed }: Edit): boolean {
    const isKnown = typed && Number.isFinite(held.start);
    return isKnown ? this.show(held.text, held.start, held.end) : this.show(held.text, before.length);
  }

  _getSafeRawValue(): string {
    return String(this.element.value ?? '');
  }
  _hasChangedValue(): boolean {
    return this.element.value !== (this.state.initialValue ?? this.element.value);
  }
  _isAndroid(): boolean {
    return Environment.os.name === 'android';
  }

  /** Turns the settings and attributes of older pages into those of today. */
  _replaceLegacySettings(): void {
    const { settings } = this;
    const { mask, maskMode, thousands, mustComplete, showCurrency } = this.element.dataset;
    settings.patternOptions = { ...settings.patternOptions };
    settings.patternOptions.symbols = { ...settings.patternOptions.symbols };
    if (mask) settings.pattern = mask;
    if (maskMode && /^(group|number|date|time)$/.test(maskMode)) settings.mode = maskMode;
    if (settings.mode) {
      settings.process = /^(number|date|time)$/.test(settings.mode) ? settings.mode : undefined;
      settings.mode = undefined;
    }
    if (settings.process === 'number') {
      if (settings.thousandsSeparator !== undefined) {
        settings.patternOptions.allowThousandsSeparator = settings.thousandsSeparator;
        settings.thousandsSeparator = undefined;
      }
      if (thousands !== undefined) settings.patternOptions.allowThousandsSeparator = thousands === 'true';
      if (typeof settings.pattern === 'string' && settings.pattern !== this.picture) {
        this.picture = settings.pattern;
        readNumberPicture(this.picture, settings.patternOptions);
      }
    }
    if (mustComplete !== undefined) settings.mustComplete = mustComplete;
    if (showCurrency) settings.showSymbol = 'currency';
    this.lendOptions(signOptions(settings.showSymbol));
  }
}
