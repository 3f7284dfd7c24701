import { warnAboutDeprecation } from '../core/deprecation';
import { definedOnly } from '../core/objects';
import { cultureOf } from '../locale/calendar';
import { expandNumber } from '../locale/formatNumber';
import { type Numeral, numeralOf, parseNumber } from '../locale/parseNumber';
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
  // Where the page's decimal sign is a comma, one begins a fraction also in a field that writes a point.
  const isFraction = cultureOf().numbers?.decimal === ',' && !options.allowThousandsSeparator;
  const signs = numbers
    ? { decimal: numbers.decimal, thousands: numbers.group }
    : isFraction && { thousands: '' };
  const local = !options.symbols?.decimal && signs;
  const symbols = { ...DEFAULT_NUMBER_MASK_OPTIONS.symbols, ...local, ...options.symbols };
  return { ...DEFAULT_NUMBER_MASK_OPTIONS, ...definedOnly(options), symbols };
}

/** Groups digits as the culture does. It works on the digits, so no length is too long for it. */
function group(digits: string, locale: string, sign: string): string {
  const zeros = /^0*/.exec(digits)?.[0] ?? '';
  const sizes = cultureOf(locale ? { locale } : {}).numbers?.groupSizes ?? [3, 3];
  return zeros + expandNumber(digits.slice(zeros.length), sizes, sign);
}

type Options = ReturnType<typeof complete>;
const NOTHING: Numeral = { integer: '', sign: '', fraction: '' };

/** A number's text without minus, prefix and suffix. */
function bodyOf(text: string, { allowNegative, prefix, suffix, symbols }: Options): string {
  // The signs go first: one may hold the decimal symbol, as "kr." does.
  let body = allowNegative && text[0] === symbols.negative ? text.slice(1) : text;
  if (body.startsWith(prefix)) body = body.slice(prefix.length);
  // Digits may be typed behind the sign too: that is where a click puts the caret.
  return suffix ? body.replace(suffix, '') : body;
}

/** The parts of the number in a text, whatever else stands between its digits and signs. */
function read(body: string, { allowDecimal, locale, symbols }: Options): Numeral | undefined {
  const { decimal, thousands: group } = symbols;
  const kept = [...body].filter((char) => /[\d.,]/.test(char) || char === decimal || char === group).join('');
  // Either sign begins a fraction.
  if (!kept || kept === decimal || (allowDecimal && /^[.,]$/.test(kept))) return { ...NOTHING, sign: kept };
  // Zeros in front are no part of a group.
  const zeros = /^0+(?=\d)/.exec(kept)?.[0] ?? '';
  const signs = { locale, decimal, group };
  const digits = kept.slice(zeros.length);
  // Behind a sign that was just typed stands one group, and before it all digits so far.
  const number = numeralOf(digits, { ...signs, groupSizes: [3, 0] }) ?? numeralOf(digits, signs);
  return number && { ...number, integer: zeros + number.integer };
}

/**
 * The number in an edited text. Where a sign was typed that makes it none, the number before the edit holds; a text
 * that comes whole has its last decimal symbol.
 */
function readEdited(body: string, options: Options): Numeral {
  const { decimal, thousands } = options.symbols;
  const before = bodyOf(options.previousMaskResult ?? '', options);
  const numberBefore = before ? read(before, options) : undefined;
  // The mask has written the group signs itself, but for one that was typed at the end.
  const isMasked = options.allowThousandsSeparator && ['', decimal].includes(numberBefore?.sign ?? ' ');
  const { length } = isMasked ? before : '';
  const typed = body.slice(0, length).replaceAll(thousands, '') + body.slice(length);
  const number = read(typed, options) ?? numberBefore;
  if (number) return number;
  const point = body.lastIndexOf(decimal);
  const digitsOf = (part: string): string => part.replace(NON_DIGITS_REGEX, '');
  if (point < 0) return { ...NOTHING, integer: digitsOf(body) };
  return { integer: digitsOf(body.slice(0, point)), sign: decimal, fraction: digitsOf(body.slice(point)) };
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
  if (allowDecimal && (text === decimal || /^[.,]$/.test(text))) {
    return [...prefix, '0', CARET_TRAP, text, CARET_TRAP, DIGITS_REGEX, ...suffix];
  }

  const isNegative = options.allowNegative && text[0] === negative;
  const { integer, sign, fraction } = readEdited(bodyOf(text, options), options);
  let digits = options.allowLeadingZeros ? integer : integer.replace(/^0+(?=\d)/, '');
  const hasLostZeros = digits.length < integer.length && digits !== '0';
  if (integerLimit) digits = digits.slice(0, integerLimit);

  // A group sign stays as it was typed until its group is full, or the number turns out to be a fraction.
  const isOpen = sign === thousands && /^[1-9]/.test(integer) && fraction.length < 3;
  const isForeign = sign !== decimal && sign !== '' && fraction.length < 3;
  if (options.allowThousandsSeparator && !isForeign) digits = group(digits, options.locale, thousands);

  const mask = digitMask(digits);
  if (hasLostZeros) mask[0] = /[1-9]/;
  if (sign || requireDecimal) {
    const isTypedTwice = text.includes(decimal + decimal);
    if (!isTypedTwice) mask.push(CARET_TRAP);
    mask.push(isForeign ? sign : decimal, CARET_TRAP);
    // In a whole number the digits behind an open group sign show once their group is full.
    const limit = allowDecimal ? Math.max(decimalLimit, isOpen ? 2 : 0) : 0;
    mask.push(...digitMask(fraction.slice(0, limit)));
    if (requireDecimal && isTypedTwice) mask.push(DIGITS_REGEX);
  }
  mask.unshift(...prefix);
  if (isNegative) {
    if (mask.length <= prefix.length) mask.push(DIGITS_REGEX);
    mask.unshift(/-/);
  }
  return { mask: [...mask, ...suffix] };
}

/** The decimal symbol of a field with these options. */
export const decimalOf = (given: PatternOptions): string => complete(given).symbols.decimal;

/**
 * The digits, the minus and the decimal sign in a text, each in its place, and nothing for what is written around them. A
 * typed sign stands for the decimal symbol only once that is given.
 */
export function numberChars(text: string, given: PatternOptions = {}, decimal = '', mayHaveGroup = false) {
  const options = complete(given);
  // A prefix or suffix may have digits and signs of its own, as "CO2 " does.
  const hidden = (sign: string): string => '_'.repeat(sign.length);
  const bare = text.replace(options.prefix, hidden).replace(options.suffix, hidden);
  const sign = read(bare, options)?.sign;
  const point = sign ? bare.lastIndexOf(sign) : -1;
  // Three digits that may be a group keep their zeros: a pasted "2.500" is no 2.50.
  const mayBeGroup = mayHaveGroup && /^\D*[1-9]\d{0,2}[.,]\d{3}\D*$/.test(bare);
  // Other zeros for which there is no room say nothing in a number that comes whole.
  const end = point + (options.allowDecimal ? options.decimalLimit + 1 : 0);
  const hasSurplus = sign && decimal && !mayBeGroup && !/[1-9]/.test(bare.slice(end));
  return [...bare].map((char, i) => {
    if (hasSurplus && i >= end) return '';
    if (i === point) return decimal || char;
    const isMinus = char === options.symbols.negative && !/\d/.test(bare.slice(0, i));
    return isMinus || /\d/.test(char) ? char : '';
  });
}

/** The number that stands in a text which a page or a paste brings. A text that is more than a number holds none. */
export function wholeNumber(text: string, given: PatternOptions, mayHaveGroup = false): string | undefined {
  const { locale, prefix, suffix, symbols } = complete(given);
  const { decimal, thousands: group } = symbols;
  const bare = text.replace(prefix, '').replace(suffix, '');
  // A minus behind a number, or brackets around it, are its sign too, and no mask keeps them.
  if (/\d\s*-|\(.*\d/.test(bare)) return undefined;
  // What stands in front may be another sign of money, or zeros that are no part of a group.
  const plain = bare.replace(/^[^\d.,-]+/, '').replace(/^(-?)0+(?=\d)/, '$1');
  const number = numberChars(text, given, decimal, mayHaveGroup).join('');
  const [meant, read] = [plain, number].map((each) => parseNumber(each, { locale, decimal, group }));
  return meant === read ? number : undefined;
}
