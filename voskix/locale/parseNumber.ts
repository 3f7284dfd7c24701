import { stringUtils } from '../core/strings';
import { cultureOf } from './calendar';
import type { LocaleChoice } from './state';

export interface Signs extends LocaleChoice {
  decimal?: string;
  group?: string;
  currencySign?: string;
  /** Digits in the group before the decimal sign, and in each further one; 0 for a culture that groups once. */
  groupSizes?: readonly [number, number];
}
export interface ParseNumberOptions extends Signs {
  percentSign?: string;
  /** Whether something may stand behind the number, as in "12 pcs"; false takes it for no number then. */
  allowUnit?: boolean;
}

/** The digits of a number, and the sign that stands between them. */
export interface Numeral {
  integer: string;
  sign: string;
  fraction: string;
}

/** An integer in full groups. A zero begins no group: "0.125" is a fraction wherever it was written. */
const grouped = (sign: string, first: number, further: number): string =>
  `[1-9]${further ? `\\d{0,${further - 1}}(?:${sign}\\d{${further}})*` : '\\d*'}${sign}\\d{${first}}`;
const form = (integer: string, decimal: string): RegExp =>
  new RegExp(`^(?=.*\\d)(${integer})(?:(${decimal})(\\d*))?$`);

/** How other cultures write numbers, those first that need no group signs. */
const FOREIGN = [
  form('\\d*', '[.,]'),
  ...[',.', '.,', ' ,', ' .', "'."].map(([group = '', decimal = '']) =>
    form(grouped(`[${group}]`, 3, 3), `[${decimal}]`),
  ),
];
const plainSigns = (text: string): string =>
  text.replaceAll('\u200e', '').replace(/\s/g, ' ').replaceAll('’', "'");

/**
 * Cuts digits and signs into integer and fraction: as the culture writes them, or as others do where that leaves no
 * doubt. A point or comma with no full group behind it is the decimal sign. Where digits are left over, it is nothing.
 */
export function numeralOf(text: string, options: Signs = {}): Numeral | undefined {
  const { numbers } = cultureOf(options);
  const group = stringUtils.escapeRegExp(plainSigns(options.group ?? numbers?.group ?? ','));
  const decimal = stringUtils.escapeRegExp(options.decimal ?? numbers?.decimal ?? '.');
  const [first, further] = options.groupSizes ?? numbers?.groupSizes ?? [3, 3];
  // Groups of three are common also where a culture's own are shorter: "100,000" in India.
  const integers = group ? `\\d*|${grouped(group, first || 3, further)}|${grouped(group, 3, 3)}` : '\\d*';
  const plain = plainSigns(text);
  for (const each of [form(integers, decimal), ...FOREIGN]) {
    const [, integer, sign = '', fraction = ''] = each.exec(plain) ?? [];
    if (integer !== undefined) return { integer: integer.replace(/\D/g, ''), sign, fraction };
  }
  return undefined;
}

/** Writes the number that a text begins with as programs do, digit for digit: "1.234,50" gives "1234.50". */
export function plainNumeral(value: string, options: ParseNumberOptions = {}): string | undefined {
  const { numbers, currencySign } = cultureOf(options);
  // The signs of money and per cent go first: the group sign may be part of one, as in "kr.".
  const signs = [
    options.percentSign ?? numbers?.percentSign ?? '%',
    options.currencySign ?? currencySign ?? '$',
    '$',
  ];
  const text = signs
    .reduce((rest, sign) => rest.replace(sign, ''), value.replaceAll('\u200e', ''))
    .replace(numbers?.minusSign || '-', '-');
  const own = stringUtils.escapeRegExp(`${options.group ?? ''}${options.decimal ?? ''}`);
  const [, minus, digits = '', exponent = '', unit = ''] =
    new RegExp(
      `^\\s*(-?)\\s*([.,${own}]?\\d(?:[\\d\\s.,'’${own}]*\\d)?[.,${own}]?)(e[+-]?\\d+)?(.*)$`,
      'is',
    ).exec(text) ?? [];
  const numeral = numeralOf(digits, options);
  if (!numeral || /\d/.test(unit) || (unit.trim() && options.allowUnit === false)) return undefined;
  const { integer, fraction } = numeral;
  return `${minus}${integer || 0}${fraction && `.${fraction}`}${exponent}`;
}

/**
 * Reads the number that a text begins with. A text without one gives NaN. 18 characters and more are beyond a
 * number's digits and stay text.
 */
export function parseNumber(
  value: number | string | null | undefined,
  options: ParseNumberOptions = {},
): number | string {
  if (typeof value === 'number') return value;
  const plain = plainNumeral(value ?? '', options) ?? '';
  return plain.length >= 18 ? plain : Number.parseFloat(plain);
}

// Ten digits each: Arabic, Devanagari, Chinese of banks (traditional, simplified) and of every day.
const DIGITS = '٠١٢٣٤٥٦٧٨٩०१२३४५६७८९零壹貳叄肆伍陸柒捌玖零壹贰叁肆伍陆柒捌玖〇一二三四五六七八九';

/** Reads a number that is written in Arabic, Devanagari or Chinese digits. */
export function convertNumberToEnglish(text: string): number {
  const latin = Array.from(text.replace(/[,٬]/g, ''), (char) => {
    const index = DIGITS.indexOf(char);
    return index < 0 ? char : String(index % 10);
  });
  return Number.parseFloat(latin.join(''));
}
