import { dateUtils } from '../core/dates';
import { stringUtils } from '../core/strings';
import { calendar, cultureOf, gregorian } from '../locale/calendar';
import { CARET_TRAP, DIGITS_REGEX, type Mask, type MaskResult, type PatternOptions } from './constants';
import {
  agreement,
  DATE_MAX_VALUES,
  type DateField,
  type DateLayout,
  layoutOf,
  periodOf,
} from './dateFields';
import type { ConformResult, MaskOptions, PipeAnswer } from './MaskAPI';
import { namedDateMask } from './namedDateMask';

export const DEFAULT_DATETIME_MASK_OPTIONS = { format: 'M/d/yyyy' } satisfies PatternOptions;

const NOTHING = /(?!)/;
const escaped = stringUtils.escapeRegExp;
/** Whether a field of a date is written in letters. */
const isNamed = ({ token }: DateField): boolean => /^(MMM|E|z)/.test(token);

/** The mask of a date or time as its text now stands: a month of one digit takes one slot. */
export function dateMask(text: string, given: PatternOptions = {}): MaskResult {
  return maskOf(text, layoutOf(given.format || DEFAULT_DATETIME_MASK_OPTIONS.format), given.locale);
}

/** The mask of two dates of one pattern, joined by the separator of the range. */
export function rangeDateMask(text: string, given: PatternOptions = {}): MaskResult {
  return maskOf(text, rangeLayoutOf(given), given.locale);
}

function rangeLayoutOf({ format, delimeter = ' - ' }: PatternOptions): DateLayout {
  const { lead, fields } = layoutOf(format || DEFAULT_DATETIME_MASK_OPTIONS.format);
  const first = fields.map((field, index) =>
    index === fields.length - 1 ? { ...field, behind: field.behind + delimeter + lead } : field,
  );
  return { lead, fields: [...first, ...fields] };
}

const calendarOf = (locale?: string) => cultureOf({ locale }).calendars?.[0] ?? gregorian();
const givenLayout = (options: PatternOptions): DateLayout =>
  options.delimeter === undefined
    ? layoutOf(options.format || DEFAULT_DATETIME_MASK_OPTIONS.format)
    : rangeLayoutOf(options);

/** Tells whether a date says by its own separators which numbers it has, so that the mask need not guess. */
export function isSeparatedDate(text: string, options: PatternOptions): boolean {
  const { fields } = givenLayout(options);
  return !fields.some(isNamed) && separatesNumbers(text, fields);
}

/** A time with its day period, as in "9:30 pm". */
const HALF_DAY = /(?<!\d)(\d{1,2})((?:\D\d\d)*)\s*([ap])(?:\.?m\.?)?$/i;
/** A time after 19:59 in one number: its first digit alone would be an hour too. */
const EVENING = /^(2[0-3])([0-5]\d)$/;

/**
 * A typed date or time as its format writes it: "5/3/2024" becomes "5.3.2024", and "9:30 pm" 21:30 where the hours are
 * counted so. A separator that went unheard would join two numbers, and a lost "pm" make a morning of an evening.
 */
export function inOwnForm(text: string, options: PatternOptions): string {
  const { fields } = givenLayout(options);
  if (fields.some(isNamed)) return text;
  const ends = fields.filter(({ token, behind }) => token in DATE_MAX_VALUES && behind);
  const tokens = fields.map(({ token }) => token).join('');
  let index = 0;
  let own = text;
  if (tokens.startsWith('h')) own = own.replace(EVENING, `$1${ends[0]?.behind ?? ''}$2`);
  const [morning = 'AM', evening = 'PM'] = calendarOf(options.locale).dayPeriods ?? [];
  own = own.replace(HALF_DAY, (typed, hours, minutes, half) => {
    const isEvening = /p/i.test(half);
    if (!/h/i.test(tokens) || Number(hours) > 12 || (tokens.includes('a') && /^a/i.test(morning)))
      return typed;
    if (tokens.includes('a')) return `${hours}${minutes} ${isEvening ? evening : morning}`;
    return `${dateUtils.hoursTo24(Number(hours), isEvening ? 1 : 0)}${minutes || ':00'}`;
  });
  return own.replace(/(?<=\d)\D/g, (typed) => {
    const separator = ends[index++]?.behind ?? typed;
    return separator.includes(typed) || !/[./:-]/.test(typed) ? typed : (separator.trim()[0] ?? ' ');
  });
}

/** Tells whether separators part the numbers of a date, or the hour from its minutes, whatever the format makes of them. */
function separatesNumbers(text: string, fields: readonly DateField[]): boolean {
  const numbers = fields.filter(({ token }) => token in DATE_MAX_VALUES);
  const parted = Math.min(numbers.length - 1, 2);
  return parted > 0 && new RegExp(`^\\D*(?:(?:\\d{1,2}|\\d{4})\\D+){${parted}}`).test(text);
}

function maskOf(text: string, layout: DateLayout, locale?: string): MaskResult {
  const { lead, fields } = layout;
  const names = calendarOf(locale);
  const literals = [...new Set(lead + fields.map(({ behind }) => behind).join(''))];
  // Names hold separators themselves ("jan.", "thg 2"), so there the engine must not jump at one.
  if (fields.some(isNamed))
    return { mask: namedDateMask(text, layout, names), literals, literalRegex: NOTHING };

  const classes = literals.map((char) => (char.trim() ? escaped(char) : '\\s')).join('');
  const literalRegex = classes ? new RegExp(`[${classes}]+`) : NOTHING;
  const mask: (string | RegExp)[] = lead ? [...lead, CARET_TRAP] : [];
  let rest = text.startsWith(lead) ? text.slice(lead.length) : text;
  // Each number stands as it was typed then: a day in the place of the month or the year is no date.
  const isSeparated = separatesNumbers(text, fields);
  const isForeign = /^y/.test(fields[0]?.token ?? '') && /^\d{1,2}\D/.test(rest);
  for (const [index, { token, behind }] of fields.entries()) {
    const touchesNext = !behind && index < fields.length - 1;
    if (token === 'a') {
      const { period, slots } = periodOf(rest, names.dayPeriods);
      // A separator inside a period, as the blank of "p. m.", is written like those between the fields.
      mask.push(...slots.map((slot, i) => literals.find((char) => char === period[i]) ?? slot));
      rest = rest.slice(agreement(rest, period));
    }
    const separator = touchesNext ? null : literalRegex.exec(rest);
    const end = touchesNext ? String(DATE_MAX_VALUES[token] ?? '').length : (separator?.index ?? rest.length);
    const piece = rest.slice(0, end);
    if (isSeparated && (separator ? /^(\d\d|\d{4})$/.test(piece) : isForeign && /^\d{3,4}$/.test(piece)))
      mask.push(...Array.from(piece, () => DIGITS_REGEX));
    else if (token !== 'a') mask.push(...numberSlots(token, piece, Boolean(separator)));
    rest = rest.slice(end + (separator?.[0].length ?? 0));
    if (behind || touchesNext) mask.push(CARET_TRAP, ...behind, CARET_TRAP);
  }
  return { mask, literals, literalRegex };
}

/** A number takes one slot where no second digit can follow, or where the text has gone on behind it. */
function numberSlots(token: string, piece: string, hasGoneOn: boolean): Mask {
  const digits = String(DATE_MAX_VALUES[token]);
  // A zero alone is no day and no month, but it is the hour after midnight.
  const isEnded = hasGoneOn && piece.length === 1 && (piece !== '0' || /^H/.test(token));
  const isSingle = isEnded || (token.length === 1 && Number(piece[0]) > Number(digits[0]));
  return Array.from(isSingle ? '1' : digits, () => DIGITS_REGEX);
}

const SMALLEST: Readonly<Record<string, number>> = { yy: 0 };

/** Puts a zero before a digit that can only be the second one, and refuses days and months that do not exist. */
export function autocorrectedDatePipe(
  { conformedValue = '', placeholder = '', placeholderChar = '_' }: ConformResult,
  options: MaskOptions & { dateFormat?: string } = {},
): PipeAnswer {
  const format = options.dateFormat ?? calendar().dateFormat.short;
  const tokens = format.split(/[^dMy]+/).filter(Boolean);
  const chars = [...conformedValue];
  const characterIndexes: number[] = [];
  for (const token of tokens) {
    const position = format.indexOf(token);
    const highest = Number(String(DATE_MAX_VALUES[token] ?? '9')[0]);
    if (Number(chars[position]) > highest) {
      chars[position + 1] = chars[position] ?? '';
      chars[position] = '0';
      characterIndexes.push(position);
    }
  }
  const runs = placeholder.split(new RegExp(`[^${escaped(placeholderChar)}]+`));
  const parts = conformedValue.split(/\D+/);
  const isWrong = tokens.some((token, k) => {
    const part = parts[k] ?? '';
    const isComplete = part.length >= Math.max(runs[k]?.length ?? 0, token.length);
    return (
      Number(part) > (DATE_MAX_VALUES[token] ?? Number.POSITIVE_INFINITY) ||
      (isComplete && Number(part) < (SMALLEST[token] ?? 1))
    );
  });
  return isWrong ? false : { value: chars.join(''), characterIndexes };
}
