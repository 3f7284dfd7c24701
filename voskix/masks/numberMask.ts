import { warnAboutDeprecation } from '../core/deprecation';
import { definedOnly } from '../core/objects';
import { cultureOf } from '../locale/calendar';
import { expandNumber } from '../locale/formatNumber';
import { cultures } from '../locale/state';
import {
  CARET_TRAP,
  DIGITS_REGEX,
  digitMask,
  type Mask,
  type MaskResult,
  NON_DIGITS_REGEX,
  type PatternOptions,
} from './constants';

export const DEFAULT_NUMBER_MASK_OPTIONS = {
  prefix: '',
  suffix: '',
  symbols: { decimal: '.', negative: '-', thousands: ',' },
  allowDecimal: true,
  decimalLimit: 2,
  integerLimit: 0,
  requireDecimal: false,
  allowNegative: false,
  allowLeadingZeros: false,
  allowThousandsSeparator: false,
  locale: '',
} satisfies PatternOptions;

/** Fills the options up with the defaults. A field that names its locale gets that culture's signs. */
function complete(given: PatternOptions) {
  const { allowLeadingZeroes, ...options } = given;
  if (allowLeadingZeroes !== undefined) {
    warnAboutDeprecation('allowLeadingZeros', 'allowLeadingZeroes', 'Number Mask');
    options.allowLeadingZeros = allowLeadingZeroes;
  }
  const numbers = cultures[options.locale ?? '']?.numbers;
  const local = numbers &&
    !options.symbols?.decimal && { decimal: numbers.decimal, thousands: numbers.group };
  const symbols = { ...DEFAULT_NUMBER_MASK_OPTIONS.symbols, ...local, ...options.symbols };
  return { ...DEFAULT_NUMBER_MASK_OPTIONS, ...definedOnly(options), symbols };
}

/** Groups digits as the culture does. It works on the digits, so no length is too long for it. */
function group(digits: string, locale: string, sign: string): string {
  const zeros = /^0*/.exec(digits)?.[0] ?? '';
  const sizes = cultureOf(locale ? { locale } : {}).numbers?.groupSizes ?? [3, 3];
  return zeros + expandNumber(digits.slice(zeros.length), sizes, sign);
}

/** A mask for the number as it stands: it grows and shrinks with the text. */
export function numberMask(typed: string, given: PatternOptions = {}): Mask | MaskResult {
  const options = complete(given);
  const { allowDecimal, decimalLimit, integerLimit, requireDecimal } = options;
  const { decimal, negative, thousands } = options.symbols;
  const [prefix, suffix] = [[...options.prefix], [...options.suffix]];
  // Right-to-left cultures write a mark of direction before the minus sign.
  const text = typeof typed === 'string' ? typed.replaceAll('\u200e', '') : '';

  if (!text || text === prefix[0]) return [...prefix, DIGITS_REGEX, ...suffix];
  if (text === decimal && allowDecimal) {
    return [...prefix, '0', CARET_TRAP, decimal, CARET_TRAP, DIGITS_REGEX, ...suffix];
  }

  const isNegative = options.allowNegative && text[0] === negative;
  // The signs go first: one may hold the decimal symbol, as "kr." does.
  let body = isNegative ? text.slice(1) : text;
  if (body.startsWith(options.prefix)) body = body.slice(options.prefix.length);
  if (options.suffix && body.endsWith(options.suffix)) body = body.slice(0, -options.suffix.length);
  const point = body.lastIndexOf(decimal);
  let digits = body.slice(0, point < 0 ? undefined : point).replace(NON_DIGITS_REGEX, '');
  if (integerLimit) digits = digits.slice(0, integerLimit);
  if (!options.allowLeadingZeros) digits = digits.replace(/^0+(?=\d)/, '');
  if (options.allowThousandsSeparator) digits = group(digits, options.locale, thousands);

  const mask = digitMask(digits);
  if ((point >= 0 && allowDecimal) || requireDecimal) {
    const isTypedTwice = point > 0 && body[point - 1] === decimal;
    if (!isTypedTwice) mask.push(CARET_TRAP);
    mask.push(decimal, CARET_TRAP);
    const decimals = point < 0 ? '' : body.slice(point + decimal.length).replace(NON_DIGITS_REGEX, '');
    mask.push(...digitMask(decimals.slice(0, decimalLimit)));
    if (requireDecimal && isTypedTwice) mask.push(DIGITS_REGEX);
  }
  mask.unshift(...prefix);
  if (isNegative) {
    if (mask.length <= prefix.length) mask.push(DIGITS_REGEX);
    mask.unshift(/-/);
  }
  return { mask: [...mask, ...suffix] };
}
