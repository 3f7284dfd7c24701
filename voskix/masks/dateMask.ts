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
  return maskOf(text, layoutOf(given.format || DEFAULT_DATETIME_MASK_OPTIONS.format), given);
}

/** The mask of two dates of one pattern, joined by the separator of the range. */
export function rangeDateMask(text: string, given: PatternOptions = {}): MaskResult {
  return maskOf(text, rangeLayoutOf(given), given);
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

/** A time in one number, as far as it is typed: "130" is 1:30, "163" will be 16:30 and "1030pm" is in the evening. */
const JOINED_TIME = /^(\d(?=[0-5]\d\D*$)|[3-9]|\d\d)([0-5]\d?)(?=\D*$)/;
/** A time with or without its day period: "21:30", "9 pm". */
const TIME = /^(\d{1,2})((?:[^\d\p{L}\s]\d{0,2}){0,2})\s*(?:([ap])(?:\.?m\.?)?)?$/iu;
/** A day in one number that begins with its year: no other ends with a month and a day. */
const JOINED_YEAR_FIRST = /(?<!\d)(\d{4})(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])(?!\d)/g;

/** A typed time as its format writes it: "9:30 pm" is 21:30 where the hours are counted so, and 오후 9:30 in Korean. */
function timeInOwnForm(text: string, fields: readonly DateField[], periods: readonly string[] = []): string {
  const tokens = fields.map(({ token }) => token);
  const [hourAt, periodAt] = [tokens.findIndex((token) => /h/i.test(token)), tokens.indexOf('a')];
  if (hourAt < 0) return text;
  const isPeriodFirst = periodAt >= 0 && periodAt < hourAt;
  const dateFields = hourAt - Number(isPeriodFirst);
  const date = dateFields
    ? new RegExp(`^(?:[^\\d\\p{L}]*\\d+(?!\\d)){${dateFields}}[^\\d\\p{L}]+`, 'u').exec(text)?.[0]
    : '';
  if (date === undefined) return text;

  const time = text.slice(date.length);
  const parted = fields[hourAt]?.behind ? time.replace(JOINED_TIME, '$1:$2') : time;
  return (
    date +
    parted.replace(TIME, (typed, hours, behind, half) => {
      const isOnClock = hours <= (half ? 12 : 23);
      // A period that stands first must be there before a digit of the hour is.
      if (!(half && isOnClock) && !isPeriodFirst) return typed;
      const hour24 = dateUtils.hoursTo24(Number(hours), half ? Number(/p/i.test(half)) : -1);
      const rest = behind || (half ? ':00' : '');
      if (periodAt < 0) return hour24 + rest;
      const clock = (isOnClock ? hour24 % 12 || 12 : hours) + rest;
      const period = periods[hour24 < 12 ? 0 : 1] ?? '';
      return isPeriodFirst ? period + fields[periodAt]?.behind + clock : `${clock} ${period}`;
    })
  );
}

/** Two typed dates with the separator of their range between them, whatever stood there. */
function rangeInOwnForm(text: string, fields: readonly DateField[]): string {
  const count = fields.length / 2;
  const { token = '', behind = '' } = fields[count - 1] ?? {};
  if (!(token in DATE_MAX_VALUES)) return text;
  return text.replace(
    new RegExp(`^(\\D*\\d+(?:\\D+\\d+){${count - 1}})\\D+`),
    (_typed, date) => date + behind,
  );
}

/**
 * A typed date or time as its format writes it: "5/3/2024" becomes "5.3.2024". A separator that went unheard would join
 * two numbers, and a lost "pm" make a morning of an evening.
 */
export function inOwnForm(given: string, options: PatternOptions): string {
  const { fields } = givenLayout(options);
  if (fields.some(isNamed)) return given;
  const text = given.replace(JOINED_YEAR_FIRST, '$1-$2-$3');
  const isRange = options.delimeter !== undefined;
  const own = isRange
    ? rangeInOwnForm(text, fields)
    : timeInOwnForm(text, fields, calendarOf(options.locale).dayPeriods);
  const ends = fields.filter(({ token, behind }) => token in DATE_MAX_VALUES && behind);
  let index = 0;
  return own.replace(/(?<=\d)\D+/g, (typed, at) => {
    const separator = ends[index++]?.behind ?? typed;
    if (/\p{L}/u.test(typed)) return typed;
    if (at + typed.length < own.length) return separator;
    return separator.includes(typed) ? typed : (separator.trim()[0] ?? ' ');
  });
}

function maskOf(text: string, layout: DateLayout, { locale, caretPos }: PatternOptions): MaskResult {
  const { lead, fields } = layout;
  const names = calendarOf(locale);
  const literals = [...new Set(lead + fields.map(({ behind }) => behind).join(''))];
  // Names hold separators themselves ("jan.", "thg 2"), so there the engine must not jump at one.
  if (fields.some(isNamed))
    return { mask: namedDateMask(text, layout, names), literals, literalRegex: NOTHING };

  const classes = literals.map((char) => (char.trim() ? escaped(char) : '\\s')).join('');
  const literalRegex = classes ? new RegExp(`[${classes}]+`) : NOTHING;
  const mask: (string | RegExp)[] = lead ? [...lead, CARET_TRAP] : [];
  // A separator at the end that stands behind the caret was not typed: the number before it may go on.
  const typed = /[\d\p{L}]/u.test(text.slice(caretPos)) ? text : text.slice(0, caretPos);
  let rest = typed.startsWith(lead) ? typed.slice(lead.length) : typed;
  // A date that begins with its day or month, in a format that begins with the year, ends with its year.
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
    if (separator ? /^(\d\d|\d{4})$/.test(piece) : isForeign && /^\d{3,4}$/.test(piece))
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
