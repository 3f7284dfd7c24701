import { StringUtils } from '../../../../common/utils/StringUtils';
import { writtenNumber } from '../../../../common/utils/writtenNumber';
import { ValueValidation } from '../../../../common/validation/ValueValidation';
import { type NumberLimits, numberFault, plainNumber } from './typedNumber';

export interface TextError {
  type: string;
  message: string;
}
type TextValidator = (text: string, box: TextRules) => TextError | null;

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

const numberLimits = (rules: TextRules): NumberLimits => ({
  allowNegative: rules.allowNegative,
  allowDecimal: rules.allowDecimal,
  decimals: quantityDecimals(rules),
  digits: rules.maxLength,
});

/**
 * A text may grow up to the greatest length; one that was stored longer loses only what is deleted. Where it grows beyond,
 * what was typed last gives way, and not what stood behind it.
 */
function cut(typed: string, before: string, maxLength: number | undefined): string {
  const room = maxLength ? Math.max(maxLength, before.length) : typed.length;
  if (typed.length <= room) return typed;
  let behind = 0;
  while (behind < before.length && typed.at(-1 - behind) === before.at(-1 - behind)) behind++;
  return typed.slice(0, room - behind) + typed.slice(typed.length - behind);
}

/** What a field keeps of a typed text. A number stays as it was typed, unless it is beyond the greatest. */
export function keptText(typed: string, rules: TextRules, before = ''): string {
  const { type, maxLength, maxValue } = rules;
  if (type === 'alphanumeric') return cut(typed.replace(/[^a-z\d]/gi, ''), before, maxLength);
  if (!isNumberBox(rules)) return cut(typed, before, maxLength);
  return maxValue && Number(plainNumber(typed)) > maxValue ? String(maxValue) : typed;
}

/** What the box makes of its text when it is left: only then is a number too small, not while it is typed. */
export function settledText(text: string, rules: TextRules): string {
  const { minValue } = rules;
  const number = Number(text && plainNumber(text)); // a text that is none stays, and is refused
  return isNumberBox(rules) && minValue && number < minValue ? String(minValue) : text;
}

/** One up or down; the same text at a bound. */
export function steppedText(text: string, by: 1 | -1, rules: TextRules): string {
  const { minValue, maxValue, allowNegative = true } = rules;
  const next = StringUtils.parseInt(plainNumber(text)) + by;
  if (next < 0 && !allowNegative) return text;
  const isBeyond = by > 0 ? maxValue && next > maxValue : minValue && next < minValue;
  return isBeyond ? text : String(next);
}

/** What the box reports: of a number its plain form. A text that is none is reported too, and refused by its owner. */
export const reportedText = (text: string, rules: TextRules): string =>
  isNumberBox(rules) ? (plainNumber(text) ?? text.trim()) : text;

/** What the box shows of a reported text. */
export const shownText = (reported: string, rules: TextRules): string =>
  isNumberBox(rules) ? writtenNumber(reported) : reported;

/** Says why the owner of a number box must not take a reported text; an emptied box is for its owner to judge. */
export const faultOfNumber = (reported: string, rules: TextRules): string | undefined =>
  isNumberBox(rules) && reported ? numberFault(reported, numberLimits(rules)) : undefined;

/** Gives what is wrong with a text. False: an empty text that may be empty. Null: nothing is wrong. */
export function textError(text: string, rules: TextRules): TextError | null | false {
  const { type, allowNull = false, valueValidators } = rules;
  const value = reportedText(text, rules);
  if (!value && !allowNull) return false;
  const fault = faultOfNumber(value, rules);
  if (fault) return { type: 'Error', message: fault };
  if (type === 'alphanumeric' && !ValueValidation.isAlphanumeric(value, false)) return null;
  if (!allowNull && !ValueValidation.notNull(value)) return null;
  const validators = typeof valueValidators === 'function' ? [valueValidators] : (valueValidators ?? []);
  for (const validate of validators) {
    const error = validate(value, rules);
    if (error) return error;
  }
  return null;
}
