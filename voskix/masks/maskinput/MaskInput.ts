import { Control, control, controlOf } from '../../core/Control';
import { Environment } from '../../core/Environment';
import { utils } from '../../core/utils';
import { type CultureRecord, cultures, current } from '../../locale/state';
import type { Definitions, Mask, PatternFunction, PatternOptions } from '../constants';
import { inOwnForm } from '../dateMask';
import { type ConformResult, MaskAPI, type MaskOptions } from '../MaskAPI';
import { masks } from '../masks';
import { settledNumber } from '../numberMask';
import { Edit } from './Edit';
import { readNumberPicture, signOptions } from './numberOptions';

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

const PATTERNS: Readonly<Record<string, PatternFunction>> = {
  number: masks.numberMask,
  rangeNumber: masks.rangeNumberMask,
  date: masks.dateMask,
  rangeDate: masks.rangeDateMask,
};
const LITERALS = '!@#$%^&*()_+-=\\[]{};\':"|,.<>/?';

/** Tells whether a text holds more than the literals of its mask. */
const fillsSlot = (text: string, { placeholder = '', placeholderChar }: ConformResult): boolean =>
  [...text].some((_char, i) => placeholder[i] === placeholderChar);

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
  /**
   * What was typed for the text that the field shows. A date is masked by that, and not as the mask has parted its first
   * digits; so is a text that begins with the pattern's own digits.
   */
  private typed = { shown: '', text: '' };
  /** The picture of a number that has been read into the options. */
  private picture?: string;

  /** The culture that the field names, once it is loaded. */
  get locale(): CultureRecord | undefined {
    return cultures[this.settings.patternOptions.locale ?? ''];
  }

  override build(): this {
    this._replaceLegacySettings();
    const { settings } = this;
    const { process = '', patternOptions } = settings;
    // A number with the culture's sign is written with the culture's decimal symbol too.
    const locale = settings.locale || (settings.showSymbol && current.locale.dataName);
    if (locale && !patternOptions.locale) this.lendOptions({ locale });
    if (PATTERNS[process]) settings.pattern = PATTERNS[process];

    const { dateFormat } = (controlOf(this.element, 'datepicker')?.settings ?? {}) as { dateFormat?: string };
    if (dateFormat && (process === 'rangeDate' || (process === 'date' && !patternOptions.format)))
      this.lendOptions({ format: dateFormat });

    this.element.classList.toggle('is-number-mask', process === 'number');
    this.element.classList.toggle('is-range-number-mask', process === 'rangeNumber');
    this.undo(() => this.element.classList.remove('is-number-mask', 'is-range-number-mask'));

    this.mask = new settings.maskAPI(settings);
    this.state = { previousMaskResult: '' };
    return this;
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
      this.writeSettled();
      this.hasTriggeredChangeEvent = true;
    });
    this.on('focus', () => {
      this.state.previousMaskResult = this.state.initialValue = this.element.value;
    });
    this.on('beforeinput', (event) => {
      const { selectionStart, selectionEnd, value } = this.element;
      const isAllSelected = selectionStart === 0 && selectionEnd === value.length;
      const { inputType } = event.originalEvent as InputEvent;
      if (isAllSelected && inputType.startsWith('insert')) this.state.previousMaskResult = '';
    });
    this.on('input', (event) => {
      this.hasTriggeredChangeEvent = false;
      this.process(event);
    });
    this.on('blur', (event) => {
      if (this.settings.processOnBlur) {
        if (this.element.readOnly) return event.preventDefault();
        if (this._hasChangedValue()) this.writeSettled();
        // Browsers send no "change" for a text that was written by code.
        if (this._hasChangedValue() && !this.hasTriggeredChangeEvent) {
          this.raise('change');
          this.hasTriggeredChangeEvent = true;
        }
      }
      this.state.initialValue = undefined;
      this.process(event);
    });
    if (this.settings.processOnInitialize) this.process();
    return this;
  }

  /** Makes the field's text fit the mask, and tells whether a new text was written. */
  process(event?: { readonly type: string; readonly originalEvent?: Event }): boolean {
    const { element, settings, state } = this;
    if (!settings.pattern) return true;
    if (!this.mask.pattern) this.mask.configure(settings);
    const { patternOptions } = settings;
    const decimal = patternOptions.symbols?.decimal ?? this.locale?.numbers?.decimal ?? '.';

    let text = this._getSafeRawValue();
    const { inputType, data } = (event?.originalEvent ?? {}) as InputEvent;
    const isTyped = inputType === 'insertText';
    // A number field hides a text that is no number yet: it reads as empty.
    const isHidden = isTyped && !text;
    if (isHidden && data === '-' && patternOptions.allowNegative && !state.previousMaskResult) return false;
    if (isHidden) text = state.previousMaskResult;
    if (text === state.previousMaskResult) {
      if (isHidden || (isTyped && data === decimal && text.includes(decimal))) {
        element.value = '';
        element.value = text;
      }
      return false;
    }

    const isNumber = settings.process === 'number';
    const isInput = event?.type === 'input';
    const isTypedDate = isInput && /^(date|rangeDate)$/.test(settings.process ?? '');
    let start = element.selectionStart ?? 0;
    let end = element.selectionEnd ?? 0;
    if (this._isAndroid() && !state.previousMaskResult && start !== end) start = end = text.length;
    if ((this.insertOn || settings.useInsert) && start < text.length && this.isTooLong(text, decimal)) {
      const next = text[start] ?? '';
      if (start > 0 && LITERALS.includes(next)) {
        text = text.slice(0, start - 1) + next + text[start - 1] + text.slice(start + 2);
        start++;
        end++;
      } else text = text.slice(0, start) + text.slice(start + 1);
    }

    const before = isInput ? state.previousMaskResult : text;
    const edit = new Edit(before, text, element.selectionStart === null ? undefined : start);
    const isTypedOn = isInput && edit.typed && !edit.removed && !/[\d\p{L}]/u.test(edit.behind);
    const typedText = (before && this.typed.shown === before ? this.typed.text : before) + edit.typed;
    const isAtEnd =
      isTypedOn && !settings.guide && (isTypedDate || (!settings.process && this.hasTypedLead(typedText)));
    if (isAtEnd) text = typedText;
    if (isTypedDate && edit.typed) text = inOwnForm(text, patternOptions);
    if (isAtEnd) start = end = text.length;
    if (isInput && isNumber && edit.joinsDigits(patternOptions)) return this.refuse(edit);
    // A number that lacks a digit must not take one from the next. A separator stays.
    if (isTypedDate && !settings.guide && !edit.typed && edit.behind)
      return this.show(/[\d\p{L}]/u.test(edit.removed) ? text : state.previousMaskResult, start);

    const { rawValue, opts } = masks.adjustRangeNumber(
      text,
      {
        guide: settings.guide,
        keepCharacterPositions: settings.keepCharacterPositions,
        patternOptions: { ...patternOptions },
        placeholderChar: settings.placeholderChar,
        previousMaskResult: isAtEnd ? '' : state.previousMaskResult,
        selection: { start, end, ...(start !== end && { contents: text.slice(start, end) }) },
        pipe: typeof settings.pipe === 'function' ? settings.pipe : undefined,
      },
      this,
    );
    const result = this.mask.process(rawValue, opts);
    if (!result.maskResult) return false;

    let conformed = result.pipedValue || result.conformedValue || '';
    const { suffix } = patternOptions;
    if (conformed && suffix && !conformed.includes(suffix)) conformed += suffix;
    const isKept = isAtEnd
      ? result.pipeResult !== false && (conformed || !before)
      : edit.keepsDigits(conformed, result.placeholder ?? '', isNumber);
    if (!isKept) {
      if (isInput && edit.typed) return this.refuse(edit);
      state.previousMaskResult = text;
      return false;
    }
    // What is left of an amount is nothing, not its sign; what is left of a pattern is not its own digits.
    if (isNumber && !edit.typed && !/\d/.test(conformed)) conformed = text.startsWith('-') ? '-' : '';
    if (isInput && !edit.typed && !settings.guide && !fillsSlot(conformed, result)) conformed = '';
    // A number field empties itself when it is given what is no number, and "12." is none.
    if (element.type === 'number') conformed = conformed.replace(/\.$/, '');
    const isRange = Boolean(opts.patternOptions?.delimeter && conformed);
    const caret = this.mask.adjustCaretPosition({
      previousMaskResult: isAtEnd ? '' : state.previousMaskResult,
      previousPlaceholder: state.previousPlaceholder ?? '',
      conformedValue: conformed,
      placeholder: result.placeholder,
      rawValue: isRange ? conformed : rawValue,
      caretPos: result.caretPos,
      placeholderChar: result.placeholderChar,
      indexesOfPipedChars: result.pipedCharIndexes,
      caretTrapIndexes: result.caretTrapIndexes,
    });

    state.previousPlaceholder = result.placeholder;
    if (isTypedOn && (conformed !== before || !/[\d\p{L}]/u.test(edit.typed)))
      this.typed = { shown: conformed, text: typedText };
    return this.show(conformed, caret);
  }

  /** Tells whether a text begins as the pattern itself does, up to its first slot and with digits: "+49 ". */
  private hasTypedLead(text: string): boolean {
    const lead = this.state.previousPlaceholder?.split(this.settings.placeholderChar)[0] ?? '';
    return /\d/.test(lead) && text.startsWith(lead);
  }

  /** Writes a text into the field, and tells whether it is another than before. */
  private show(text: string, caret: number): boolean {
    const { element, state } = this;
    const hasChanged = text !== state.previousMaskResult;
    state.previousMaskResult = text;
    if (element.value !== text) element.value = text;
    // Number and e-mail fields have no caret that a script may place.
    if (element.selectionStart !== null) utils.safeSetSelection(element, caret);
    if (hasChanged) this.raise('write.mask', text);
    return hasChanged;
  }

  /** Takes an edit back that does not fit. */
  private refuse({ before }: Edit): boolean {
    return this.show(this.state.previousMaskResult, before.length);
  }

  /** Writes a number as the field does, once it is left. */
  private writeSettled(): void {
    const { element, settings, state } = this;
    if (settings.process !== 'number') return;
    const text = settledNumber(element.value, settings.patternOptions);
    if (text !== element.value) element.value = state.previousMaskResult = text;
  }

  private isTooLong(text: string, decimal: string): boolean {
    const { process, pattern, patternOptions } = this.settings;
    if (process !== 'number') {
      const length = typeof pattern === 'string' ? pattern.length : this.state.previousPlaceholder?.length;
      return text.length > (length ?? Number.POSITIVE_INFINITY);
    }
    const { integerLimit = 0, decimalLimit = 0, allowNegative } = patternOptions;
    if (!integerLimit) return false;
    let limit = integerLimit;
    if (patternOptions.allowThousandsSeparator && integerLimit > 3)
      limit += Math.floor((integerLimit - 3) / 3);
    if (patternOptions.allowDecimal && text.includes(decimal)) limit += decimalLimit + 1;
    return text.length > limit + (allowNegative ? 1 : 0);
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
