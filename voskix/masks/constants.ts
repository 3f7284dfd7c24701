export const EMPTY_STRING = '';
/** The marker in a mask at which the caret stops. It is longer than any literal, so it is never taken for one. */
export const CARET_TRAP = '[]';
export const DIGITS_REGEX = /\d/;
export const NON_DIGITS_REGEX = /\D/g;
export const PLACEHOLDER_CHAR = '_';

/** The slots for the characters of a text pattern; all other characters are literals. */
export const LEGACY_DEFS: Definitions = {
  '#': DIGITS_REGEX,
  0: DIGITS_REGEX,
  x: /[a-z]/i,
  '*': /[a-z\d]/i,
};

export type Definitions = Readonly<Record<string, RegExp>>;
/** Literals, slots for one character each, and caret traps. */
export type Mask = readonly (string | RegExp)[];

export interface MaskResult {
  /** The mask, or false when the text gets none. */
  mask: Mask | false;
  /** The literal characters of a date or time format. */
  literals?: readonly string[];
  literalRegex?: RegExp;
  caretTrapIndexes?: readonly number[];
}
interface MaskSymbols {
  decimal?: string;
  thousands?: string;
  negative?: string;
}
export interface PatternOptions {
  prefix?: string;
  suffix?: string;
  symbols?: MaskSymbols;
  allowDecimal?: boolean;
  decimalLimit?: number;
  /** The most digits before the decimal symbol; 0 is no limit. */
  integerLimit?: number;
  requireDecimal?: boolean;
  /** Without it, a number field turns -100 into 100. */
  allowNegative?: boolean;
  allowLeadingZeros?: boolean;
  /** Old name of `allowLeadingZeros`. */
  allowLeadingZeroes?: boolean;
  allowThousandsSeparator?: boolean;
  locale?: string;
  /** Pattern of a date or time. */
  format?: string;
  /** The text between the two values of a range, spelled as callers know it. */
  delimeter?: string;
  caretPos?: number;
  previousMaskResult?: string;
}
export type PatternFunction = (rawValue: string, options: PatternOptions) => Mask | MaskResult;

/** The mask of a text: each digit becomes a slot, everything else a literal. */
export const digitMask = (text: string): (string | RegExp)[] =>
  Array.from(text, (char) => (DIGITS_REGEX.test(char) ? DIGITS_REGEX : char));
