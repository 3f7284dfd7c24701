import { type FormatLocaleDefinition, formatLocale } from 'd3-format';
import { plainNumeral } from '../../locale/parseNumber';
import { type CultureRecord, current } from '../../locale/state';

export type Format = (value: unknown) => string;

function plainNumberOf(value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined;
}
/** A value as a finite number, also of a text such as "1,234.5". What is missing or no number gives undefined. */
export const numberOf = (value: unknown): number | undefined =>
  plainNumberOf(value) ??
  (typeof value === 'string' ? plainNumberOf(plainNumeral(value, { allowUnit: false })) : undefined);
export const amountOf = (value: unknown): number => numberOf(value) ?? 0;

/** The fraction that a part is of a whole; 0 of a whole that is 0. */
export const shareOf = (part: number, whole: number): number => (whole ? part / whole : 0);

/** The signs that a chart brought, and the culture that they stand in for. */
let chosen: { signs: FormatLocaleDefinition; culture: CultureRecord } | undefined;

export function setNumberLocale(signs: FormatLocaleDefinition): void {
  chosen = { signs, culture: current.locale.data };
}

/** More digits than any number has. */
const ALL_DIGITS = 400;

function signsOf({ numbers, currencySign, currencyFormat = '¤' }: CultureRecord): FormatLocaleDefinition {
  const [first, further] = numbers?.groupSizes ?? [3, 3];
  const sign = currencySign ?? '$';
  return {
    decimal: numbers?.decimal ?? '.',
    thousands: numbers?.group ?? ',',
    // D3 begins its list of sizes again at the end, while a culture repeats the last size.
    grouping: [first, ...Array<number>(12).fill(further || ALL_DIGITS)],
    percent: numbers?.percentSign ?? '%',
    minus: numbers?.minusSign ?? '-',
    currency: !currencySign || currencyFormat.startsWith('¤') ? [sign, ''] : ['', sign],
  };
}

/** The format of a specifier such as ",.2f", in the signs of the page's culture. Other texts stay as they are. */
export function numberFormat(specifier: string): Format {
  const culture = current.locale.data;
  const { format: formatBy } = formatLocale(chosen?.culture === culture ? chosen.signs : signsOf(culture));
  const format = formatBy(specifier);
  // "," and "" write 12 digits, which hides what sums of decimals are off by, but would write an exponent from 1e12 on.
  const formatLarge = /^,?$/.test(specifier) ? formatBy(`${specifier}.15`) : format;
  return (value) => {
    const number = plainNumberOf(value);
    if (number !== undefined) return (Math.abs(number) < 1e12 ? format : formatLarge)(number);
    return typeof value === 'string' ? value : '';
  };
}

/** The format of an axis that reaches up to a size: short enough for its margin, however large or small. */
export function tickFormat(size: number): Format {
  if (size >= 1e27 || (size > 0 && size < 0.001)) return numberFormat('.2~e');
  return numberFormat(size >= 10_000 ? '.3~s' : ',');
}
