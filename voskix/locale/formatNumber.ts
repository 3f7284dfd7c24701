import { cultureOf } from './calendar';
import { parseNumber, type Signs } from './parseNumber';

export interface NumberOptions extends Signs {
  style?: 'decimal' | 'integer' | 'currency' | 'percent';
  minimumFractionDigits?: number;
  maximumFractionDigits?: number;
  /** Round what is beyond the last digit shown, instead of cutting it off. */
  round?: boolean;
  currencyFormat?: string;
  /** Whether a text is read as a number first; false takes it as it is. */
  parseNumber?: boolean;
}

/** Writes a number as the culture does: 1234.5 is "1,234.50", as "currency" "$1,234.50". */
export function formatNumber(
  value: number | string | null | undefined,
  options: NumberOptions = {},
): string | undefined {
  if (value === undefined || value === null || value === '') return undefined;
  const culture = cultureOf(options);
  const { numbers } = culture;
  const { style } = options;
  const [fewest, most] = fractionDigits(options);

  const number =
    typeof value === 'string' && options.parseNumber !== false ? parseNumber(value, options) : value;
  let text = plainText(number, most + 1);
  // The last binary digits of a product are noise: 0.285 is 28.5 %, not 28.499999999999996.
  if (style === 'percent') text = Number((Number(text) * 100).toPrecision(15)).toFixed(fewest);
  text = truncateDecimals(text, fewest, most, options.round);

  const isNegative = text.startsWith('-') && /[1-9]/.test(text);
  const [integer = '', fraction = ''] = text.replace('-', '').split('.');
  const sizes = options.groupSizes ?? numbers?.groupSizes ?? [3, 3];
  const shown = fraction.slice(0, fewest) + fraction.slice(fewest).replace(/0+$/, '');
  const written =
    expandNumber(integer, sizes, options.group ?? numbers?.group ?? ',') +
    (shown && (options.decimal ?? numbers?.decimal ?? '.') + shown);

  let format = '###';
  if (style === 'percent')
    format = (numbers?.percentFormat ?? '### %').replace('¤', () => numbers?.percentSign ?? '%');
  if (style === 'currency')
    format = (options.currencyFormat ?? culture.currencyFormat ?? '¤###').replace(
      '¤',
      () => options.currencySign ?? culture.currencySign ?? '$',
    );
  // The mark keeps the sign before the digits where text runs from right to left.
  const minus = (culture.direction === 'right-to-left' ? '\u200e' : '') + (numbers?.minusSign || '-');
  return (isNegative ? minus : '') + format.replace('###', () => written);
}

/** The decimals that a number is written with. */
export function fractionDigits(options: NumberOptions): [fewest: number, most: number] {
  const { style, minimumFractionDigits: least, maximumFractionDigits } = options;
  if (style === 'integer') return [0, 0];
  const most = maximumFractionDigits ?? (style === 'currency' || style === 'percent' ? 2 : least || 3);
  return [Math.min(least ?? (style === 'percent' ? 0 : 2), most), most];
}

/**
 * The digits of a number, never as a power of ten and without binary noise: 0.15 + 0.3 is 0.45, not
 * 0.44999999999999996. Fifteen digits are certain; a number that needs more stays as it is.
 */
function plainText(value: number | string, decimals: number): string {
  const isNoisy = typeof value === 'number' && Math.abs(value) * 10 ** decimals < 1e15;
  const text = String(isNoisy ? Number(value.toPrecision(15)) : value);
  if (!/\de/i.test(text)) return text;
  return Number(value).toLocaleString('en-US', {
    useGrouping: false,
    maximumFractionDigits: Math.min(decimals, 20),
  });
}

/** A decimal text with at least the fewest and at most the most decimals. */
export function truncateDecimals(
  value: number | string,
  fewest: number,
  most: number,
  round = false,
): string {
  const text = plainText(value, most + 1);
  if (!/^-?\d/.test(text)) return text;
  const [integer = '', fraction = ''] = text.split('.');
  // Rounded as it is written: in binary, 1.005 is a little less.
  const up = round && Number(fraction[most] ?? 0) >= 5;
  const cut = fraction.slice(0, most);
  const digits = up ? increment(integer.replace('-', '') + cut) : integer.replace('-', '') + cut;
  const point = digits.length - cut.length;
  const decimals = digits.slice(point).padEnd(fewest, '0');
  const sign = text.startsWith('-') ? '-' : '';
  return `${sign}${digits.slice(0, point)}${decimals && '.'}${decimals}`;
}
const increment = (digits: string): string => String(BigInt(digits) + 1n).padStart(digits.length, '0');

/** Puts group signs between the digits. */
export function expandNumber(
  digits: string,
  [first, further]: readonly [number, number],
  group: string,
): string {
  if (digits.startsWith('-')) return `-${expandNumber(digits.slice(1), [first, further], group)}`;
  if (digits.length <= 3 || !first || digits.length <= first || !/^\d+$/.test(digits)) return digits;
  const runs = [digits.slice(-first)];
  let rest = digits.slice(0, -first);
  while (further && rest.length > further) {
    runs.unshift(rest.slice(-further));
    rest = rest.slice(0, -further);
  }
  return [rest, ...runs].join(group);
}

/** A number with the group sizes of a culture and a group sign of the caller's choice. */
export function groupedNumber(
  value: number,
  locale?: string,
  options: { maximumFractionDigits?: number; useGrouping?: boolean } = {},
  group?: string,
): string {
  return (
    formatNumber(value, {
      ...(locale && { locale }),
      minimumFractionDigits: 0,
      maximumFractionDigits: options.maximumFractionDigits ?? 3,
      ...(group !== undefined && { group }),
      ...(options.useGrouping === false && { group: '' }),
    }) ?? ''
  );
}
