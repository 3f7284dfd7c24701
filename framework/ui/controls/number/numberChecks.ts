import { Constants } from '../../../common/constants';
import { ParseUtils } from '../../../common/utils/ParseUtils';
import { StringUtils } from '../../../common/utils/StringUtils';
import type { UserDefinedData } from '../../kit/fields/fieldTypes';
import { lengthFault, tooManyDigits } from '../../kit/fields/textbox/typedNumber';
import { text } from '../../kit/text';

export interface NumberLimits {
  readonly userDefinedData?: UserDefinedData | null;
  readonly zeroMessage: string;
  readonly allowsNegative: boolean;
  /** The column holds whole numbers of 32 bits. */
  readonly isInteger: boolean;
  /** Most digits before the decimal sign, of negative numbers too. */
  readonly mostDigits?: number;
}

export const forbids = (allowed: unknown): boolean => String(allowed).toLowerCase() === 'false';
const limitOf = (limit: unknown): number => ParseUtils.parseWithDefault(limit, Number.POSITIVE_INFINITY);
const isBeyondInteger = (number: number): boolean =>
  number >= Constants.FIELD_INTEGER_MAX_RANGE || number <= Constants.FIELD_INTEGER_MIN_RANGE;

/**
 * Says what a number breaks of its field's limits. Of several, the last one is said. The definition's limits of digits
 * don't hold for negative numbers.
 */
export function brokenLimit(number: number, limits: NumberLimits): string | undefined {
  const { AllowZero, MaxDec, MaxWholeNum } = limits.userDefinedData ?? {};
  const mostDigits = Math.min(limitOf(limits.mostDigits), number > 0 ? limitOf(MaxWholeNum) : Infinity);
  const findings = [
    number === 0 && forbids(AllowZero) && limits.zeroMessage,
    number < 0 &&
      !limits.allowsNegative &&
      text('MessageBox_NegativeNotAllowed', 'Negative numbers are not allowed'),
    number > 0 &&
      StringUtils.decimalPlaces(number) > limitOf(MaxDec) &&
      text('MessageBox_DecimalNumberLimitAllowed', 'At most {0} decimals are allowed', MaxDec),
    limits.isInteger && isBeyondInteger(number) && tooManyDigits(Constants.FIELD_INT_MAX_DIGIT),
    lengthFault(number, mostDigits),
  ];
  return findings.findLast(Boolean) || undefined;
}
