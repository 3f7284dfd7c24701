export const EMPTY_STRING = '';
/** Stands in a mask where the caret stops. Longer than any literal, so it is never taken for one. */
export const CARET_TRAP = '[]';
export const DIGITS_REGEX = /\d/;
export const NON_DIGITS_REGEX = /\D/g;
export const PLACEHOLDER_CHAR = '_';

/** What the characters of a text pattern stand for; all others stand for themselves. */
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
  /** False: the text gets no mask. */
  mask: Mask | false;
  /** The literal characters of a date or time format. */
  literals?: readonly string[];
  literalRegex?: RegExp;
  caretTrapIndexes?: readonly number[];
}
export interface MaskSymbols {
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
  /** 0: no limit. */
  integerLimit?: number;
  requireDecimal?: boolean;
  allowNegative?: boolean;
  allowLeadingZeros?: boolean;
  /** Old name of `allowLeadingZeros`. */
  allowLeadingZeroes?: boolean;
  allowThousandsSeparator?: boolean;
  locale?: string;
  /** Pattern of a date or time. */
  format?: string;
  /** Between the two values of a range. Spelled as callers know it. */
  delimeter?: string;
  caretPos?: number;
  previousMaskResult?: string;
}
export type PatternFunction = (rawValue: string, options: PatternOptions) => Mask | MaskResult;

/** Each digit becomes a slot, everything else stays. */
export const digitMask = (text: string): (string | RegExp)[] =>
  Array.from(text, (char) => (DIGITS_REGEX.test(char) ? DIGITS_REGEX : char));
