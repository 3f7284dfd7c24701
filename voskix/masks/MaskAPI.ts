/*
 * Turns the raw text of a field into masked text and a caret position, and lets a caller's pipe
 * accept, change or refuse the outcome. Settings go through configure into fields; process then
 * takes or computes the mask, has conform fit the text into it, and runs the pipe last. The
 * previous masked text has to come in with the options. That object is also written to: a computed
 * mask leaves its caret traps there for conform and the pipe.
 */
import { caretPosition } from './caretPosition';
import { type ConformOptions, conform, DEFAULT_CONFORM_OPTIONS, placeholderOf } from './conform';
import {
  CARET_TRAP,
  type Definitions,
  LEGACY_DEFS,
  type Mask,
  type MaskResult,
  type PatternFunction,
  type PatternOptions,
} from './constants';

export interface MaskOptions extends ConformOptions {
  patternOptions?: PatternOptions;
  /** Corrects the conformed text, or refuses the edit with false. */
  pipe?: (result: ConformResult, options: MaskOptions) => PipeAnswer;
}
export type PipeAnswer =
  string | false | { result?: boolean; value: string; characterIndexes?: readonly number[] };

export interface ConformResult {
  originalValue?: string;
  caretPos: number;
  caretTrapIndexes?: readonly number[];
  conformedValue?: string;
  charactersRejected?: boolean;
  placeholder?: string;
  placeholderChar?: string;
  /** Whether the text was conformed: false when there was no mask, or conforming failed. */
  maskResult: boolean;
  pipeResult?: boolean;
  pipedValue?: string;
  pipedCharIndexes?: readonly number[];
}
export interface MaskApiSettings {
  locale?: string;
  pattern?: Mask | PatternFunction | string;
  definitions?: Definitions;
  patternOptions?: PatternOptions;
}

/** Makes the text of a field fit a mask after each edit. It remembers nothing between two calls. */
export class MaskAPI {
  settings: MaskApiSettings;
  pattern: Mask | PatternFunction | undefined;
  patternOptions: PatternOptions | undefined;
  locale: string | undefined;

  /**
   * Only stores the settings. A pattern takes effect through configure, which fills the fields
   * that process reads.
   */
  constructor(settings: MaskApiSettings = {}) {
    this.settings = settings;
  }

  /**
   * A setting that is missing or empty keeps its earlier value. Definitions count only together
   * with a string pattern, where they override the legacy ones.
   */
  configure(settings?: MaskApiSettings): this {
    const { locale, pattern, definitions, patternOptions } = settings ?? {};
    if (locale) this.locale = locale;
    if (pattern) {
      this.pattern =
        typeof pattern === 'string'
          ? this._convertPatternFromString(pattern, { ...LEGACY_DEFS, ...definitions })
          : pattern;
    }
    if (patternOptions) this.patternOptions = patternOptions;
    return this;
  }

  process(rawValue: string, options: MaskOptions = {}): ConformResult {
    if (typeof rawValue !== 'string') throw new Error('No string provided');
    const unmasked = {
      originalValue: rawValue,
      caretPos: options.selection?.start ?? rawValue.length,
      maskResult: false,
    };
    // Stands outside the try block: an error thrown by a pattern function reaches the caller,
    // while one from conform gives back the unmasked result.
    const maskResult = this.#maskFor(rawValue, options, unmasked.caretPos);
    if (maskResult.mask === false) return unmasked;

    let result: ConformResult;
    try {
      result = { ...unmasked, ...this._conformToMask(rawValue, maskResult, options) };
    } catch {
      return unmasked; // the field keeps what was typed
    }
    const { conformedValue = '' } = result;
    // Comes before the pipe, which therefore sees the caret already moved to the end.
    if (options.patternOptions?.delimeter && conformedValue && conformedValue !== rawValue) {
      result.caretPos = conformedValue.length;
    }
    return options.pipe ? { ...result, ...pipeResult(result, options) } : result;
  }

  #maskFor(rawValue: string, options: MaskOptions, caretPos: number): MaskResult {
    const { pattern } = this;
    if (typeof pattern !== 'function') return { mask: pattern ?? [] };
    options.patternOptions ??= {};
    const made = pattern(rawValue, {
      ...this.patternOptions,
      ...options.patternOptions,
      caretPos,
      previousMaskResult: options.previousMaskResult,
    });
    // A function may give a bare mask or a whole result; an array has no `mask` key and is
    // wrapped.
    const result: MaskResult = 'mask' in made ? made : { mask: made };
    if (result.mask === false) return result;
    const { maskWithoutCaretTraps, indexes } = this._processCaretTraps(result.mask);
    options.caretTrapIndexes = indexes;
    return { ...result, mask: maskWithoutCaretTraps, caretTrapIndexes: indexes };
  }

  _conformToMask(rawValue: string, maskResult: MaskResult, options: MaskOptions = {}): ConformResult {
    return conform(rawValue, maskResult, { ...DEFAULT_CONFORM_OPTIONS, ...options });
  }

  _convertMaskToPlaceholder = placeholderOf;
  adjustCaretPosition = caretPosition;

  /**
   * A trap takes no place in the text, so its index is that of the element after it in the
   * stripped mask: "$", a trap and a digit slot give index 1.
   */
  _processCaretTraps(mask: Mask): { maskWithoutCaretTraps: Mask; indexes: number[] } {
    const indexes: number[] = [];
    const maskWithoutCaretTraps: (string | RegExp)[] = [];
    for (const element of mask) {
      if (element === CARET_TRAP) indexes.push(maskWithoutCaretTraps.length);
      else maskWithoutCaretTraps.push(element);
    }
    return { maskWithoutCaretTraps, indexes };
  }

  /**
   * A character without a definition stays as a literal: where only "0" is defined, "00/00"
   * becomes two slots, a slash and two slots.
   */
  _convertPatternFromString(pattern: string, definitions: Definitions): Mask {
    return Array.from(pattern, (char) => definitions[char] ?? char);
  }
}

function pipeResult(result: ConformResult, options: MaskOptions): Partial<ConformResult> {
  let answer: PipeAnswer = false;
  try {
    answer = options.pipe?.(result, options) ?? false;
  } catch {
    // counts as a refusal
  }
  // A refusal brings back the previous text, or an empty one if there was none; `conformedValue`
  // stays beside it in the merged result.
  if (answer === false) return { pipeResult: false, pipedValue: options.previousMaskResult ?? '' };
  if (typeof answer === 'string') return { pipeResult: true, pipedValue: answer, pipedCharIndexes: [] };
  return {
    pipeResult: answer.result ?? true,
    pipedValue: answer.value,
    pipedCharIndexes: answer.characterIndexes,
  };
}
