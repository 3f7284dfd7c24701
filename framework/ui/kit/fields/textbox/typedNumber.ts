// The one reader of typed numbers. It takes a text for the number that it means, or for none: no sign or digit is dropped.
import { numeralOf } from 'voskix/locale/parseNumber';
import { Constants } from '../../../../common/constants';
import { numberSigns } from '../../../../common/dates/decimalSign';
import { getString } from '../../../../common/facts/texts';
import { isPlainNumber } from '../../../../common/utils/ParseUtils';
import { StringUtils } from '../../../../common/utils/StringUtils';
import { writtenNumber } from '../../../../common/utils/writtenNumber';

/** Reads "1.250,5" as "1250.5" where a comma is the decimal sign. undefined: the text is no number. */
export function plainNumber(typed: string): string | undefined {
  const [, minus, digits = ''] = /^([-\u2212]?)(.*)$/s.exec(typed.trim()) ?? [];
  const numeral = numeralOf(digits, numberSigns());
  if (!numeral) return undefined;
  const integer = numeral.integer.replace(/^0+(?=\d)/, '') || '0';
  return `${minus && '-'}${integer}${numeral.fraction && `.${numeral.fraction}`}`;
}

/** Writes a typed number with group signs without them: whoever leaves its field sees what was read. */
export function withoutGroups(typed: string): string {
  const plain = plainNumber(typed);
  const countSigns = (text: string): number => text.replace(/\d/g, '').length;
  return plain && countSigns(typed) > countSigns(plain) ? writtenNumber(plain) : typed;
}

export interface NumberLimits {
  readonly allowNegative?: boolean;
  readonly allowDecimal?: boolean;
  /** Most digits behind the decimal sign. */
  readonly decimals?: number;
  /** Most digits in all. */
  readonly digits?: number;
}

/** Says why a reported text cannot be taken; undefined: it is a number within these limits. */
export function numberFault(reported: string, limits: NumberLimits): string | undefined {
  const { allowNegative = true, allowDecimal = true, decimals = Number.POSITIVE_INFINITY, digits } = limits;
  if (!isPlainNumber(reported))
    return getString('ToolTip_PleaseSpecifyANumber', 'Please specify a valid number');
  if (!allowNegative && Number(reported) < 0)
    return getString('MessageBox_NegativeNotAllowed', 'Negative numbers are not allowed');
  const mostDecimals = allowDecimal ? decimals : 0;
  if (StringUtils.decimalPlaces(reported) > mostDecimals)
    return getString(
      'MessageBox_QuantityInvalidOnDecimals',
      'Invalid input value. Too many decimals.',
      mostDecimals,
    );
  return digits && reported.replace(/\D/g, '').length > digits
    ? tooManyDigits(digits)
    : lengthFault(Number(reported));
}

/** Says that a number has more digits before its decimal sign than these, or than can be kept: the last ones would be lost. */
export function lengthFault(number: number, mostDigits = Number.POSITIVE_INFINITY): string | undefined {
  const most = Math.min(mostDigits, Constants.FIELD_FLOAT_MAX_DIGIT);
  return Math.abs(number) >= 10 ** most ? tooManyDigits(most) : undefined;
}

export const tooManyDigits = (digits: number): string =>
  getString('MessageBox_DigitLimitAllowed', 'At most {0} digits are allowed', digits);
