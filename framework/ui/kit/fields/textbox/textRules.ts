import { StringUtils } from '../../../../common/utils/StringUtils';
import { ValueValidation } from '../../../../common/validation/ValueValidation';
import { isCommaDecimalSign } from './decimalSign';
import { numberText } from './numberMask';

export interface TextError {
  type: string;
  message: string;
}
type TextValidator = (
  text: string,
  box: TextRules,
  /** The browser's own message, which is not empty when something stands in the box that is no number. */
  validationMessage: string,
) => TextError | null;

export interface TextRules {
  type?: 'text' | 'number' | 'alphanumeric' | 'password' | 'email' | 'tel' | 'url';
  isNumeric?: boolean;
  allowNegative?: boolean;
  allowDecimal?: boolean;
  /** Check an empty text as well. */
  allowNull?: boolean;
  maxLength?: number;
  /** The lower bound; 0 or none means no bound. */
  minValue?: number | null;
  maxValue?: number | null;
  /** Decimals of a quantity; 0 and none: any. A text column has no such limit. */
  numberOfQuantityDecimals?: number | null;
  columnDbType?: string;
  /** The number of decimals, for the validator of the same name. */
  noOfDecimals?: number | string | null;
  valueValidators?: TextValidator | readonly TextValidator[] | null;
}

const quantityDecimals = (rules: TextRules): number | undefined =>
  rules.columnDbType === 'char' ? undefined : rules.numberOfQuantityDecimals || undefined;

export const isNumberBox = (rules: TextRules): boolean =>
  rules.type === 'number' || Boolean(rules.isNumeric) || quantityDecimals(rules) !== undefined;

/** A whole number with commas that part its thousands, and whatever follows it. */
const THOUSANDS = /^-?[1-9]\d*(,\d{3})+/;
/** A number whose comma may still turn out to part its thousands. */
const UNDECIDED = /^-?[1-9]\d*,\d{0,2}$/;

/**
 * What the box keeps of a typed or pasted text. `before` stood there until now. Where the decimal sign is a point, a
 * comma goes once three digits follow it: "1,500" is 1500 there, but "1,5" is never 15.
 */
export function keptText(typed: string, before: string, rules: TextRules): string {
  const { maxLength, allowNegative = true } = rules;
  if (rules.type === 'alphanumeric') return typed.replace(/[^a-z\d]/gi, '').slice(0, maxLength);
  if (!isNumberBox(rules)) return typed.slice(0, maxLength);
  if (isCommaDecimalSign()) return keptNumber(typed, before, rules);

  const text = typed.replace(THOUSANDS, (whole) => whole.replaceAll(',', ''));
  if (!UNDECIDED.test(text)) return keptNumber(text, before, rules);
  return (allowNegative ? text : text.replace('-', '')).slice(0, maxLength);
}

/** Fits a text into the box's form of number, with a comma taken as the point. */
function keptNumber(typed: string, before: string, rules: TextRules): string {
  const { maxLength, maxValue } = rules;
  // A second point is a slip of the finger, not another number.
  const text = typed.replaceAll(',', '.');
  if (text.split('.').length > 2) return before;
  const { allowNegative, allowDecimal } = rules;
  const kept = numberText(text, { allowNegative, allowDecimal, decimalLimit: quantityDecimals(rules) });
  return maxValue && Number(kept) > maxValue ? String(maxValue) : kept.slice(0, maxLength);
}

/** The number as it stands if nothing more is typed: an undecided comma is the point, and a whole number has none. */
function finished(text: string, rules: TextRules): string {
  const number = UNDECIDED.test(text) ? keptNumber(text, text, rules) : text;
  return rules.allowDecimal === false ? number.replace(/\.$/, '') : number;
}

/** What the box makes of its text when it is left: only then is a number too small, not while it is typed. */
export function settledText(text: string, rules: TextRules): string {
  const { minValue } = rules;
  if (!isNumberBox(rules)) return text;
  const number = finished(text, rules);
  return minValue && !(Number(number) >= minValue) ? String(minValue) : number;
}

/** One up or down; the same text at a bound. */
export function steppedText(text: string, by: 1 | -1, rules: TextRules): string {
  const { minValue, maxValue, allowNegative = true } = rules;
  const next = StringUtils.parseInt(finished(text, rules)) + by;
  if (next < 0 && !allowNegative) return text;
  const isBeyond = by > 0 ? maxValue && next > maxValue : minValue && next < minValue;
  return isBeyond ? text : String(next);
}

/** What the box reports: a lone "-" is no number yet. */
export function reportedText(text: string, rules: TextRules): string {
  if (!isNumberBox(rules)) return text;
  const number = finished(text, rules);
  return StringUtils.isNumeric(number) ? number : '';
}

/** Gives what is wrong with a text. False: an empty text that may be empty. Null: nothing is wrong. */
export function textError(text: string, rules: TextRules): TextError | null | false {
  const { type, allowNull = false, allowDecimal, allowNegative, valueValidators } = rules;
  const value = reportedText(text, rules);
  if (!value && !allowNull) return false;
  const isRightKind =
    type === 'number'
      ? ValueValidation.numericOnly(value, allowDecimal, allowNegative)
      : type === 'alphanumeric'
        ? ValueValidation.isAlphanumeric(value, false)
        : allowNull || ValueValidation.notNull(value);
  if (!isRightKind) return null;
  const validators = typeof valueValidators === 'function' ? [valueValidators] : (valueValidators ?? []);
  for (const validate of validators) {
    const error = validate(value, rules, value === text ? '' : text);
    if (error) return error;
  }
  return null;
}
