import { ParseUtils } from '../../../common/utils/ParseUtils';
import { StringUtils } from '../../../common/utils/StringUtils';
import type { UserDefinedData } from '../../kit/fields/fieldTypes';
import { text } from '../../kit/text';

const forbids = (allowed: unknown): boolean => String(allowed).toLowerCase() === 'false';
const tooManyDigits = (digits: number, limit: unknown): string | false =>
  digits > ParseUtils.parseWithDefault(limit, Number.POSITIVE_INFINITY) &&
  text('MessageBox_DecimalNumberLimitAllowed', 'At most {0} decimals are allowed', limit);

/** What a number breaks of its field's limits. Of several, the last one is said. Negative numbers have no limit of digits. */
export function brokenLimit(
  number: number,
  limits: UserDefinedData | null | undefined,
  zeroMessage: string,
): string | undefined {
  const { AllowZero, AllowNegative, MaxDec, MaxWholeNum } = limits ?? {};
  const findings = [
    number === 0 && forbids(AllowZero) && zeroMessage,
    number < 0 &&
      forbids(AllowNegative) &&
      text('MessageBox_NegativeNotAllowed', 'Negative numbers are not allowed'),
    number > 0 && tooManyDigits(StringUtils.decimalPlaces(number), MaxDec),
    number > 0 && tooManyDigits(String(Math.trunc(number)).length, MaxWholeNum),
  ];
  return findings.findLast(Boolean) || undefined;
}
