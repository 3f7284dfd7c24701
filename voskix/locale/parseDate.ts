import { stringUtils } from '../core/strings';
import { cultureOf, gregorian } from './calendar';
import { type Field, isBesideDay, type PatternPart, patternParts } from './pattern';
import type { CultureCalendar, DateFormats, DateParts, LocaleChoice } from './state';
import { gregorianToUmalqura, umalquraToGregorian } from './umalqura';

export interface ParseOptions extends LocaleChoice {
  pattern?: string;
  /** The name of one of the culture's patterns. */
  date?: keyof DateFormats;
  /** A pattern of the time fields, with `strictTime`. */
  dateFormat?: string;
  strictTime?: boolean;
  calendarName?: string;
}

/**
 * Reads a date written in a pattern: a date in local time, or the parts of an Umm al-Qura date. What the pattern
 * leaves open is today's year, the first day, midnight; a time alone is today's. Nothing when the text does not
 * fit or names no real day. Strict reading wants as many digits as the pattern has.
 */
export function parseDate(
  text: string,
  given: string | ParseOptions = {},
  strict = false,
): Date | DateParts | undefined {
  const options = typeof given === 'string' ? { pattern: given } : given;
  const calendars = cultureOf(options).calendars ?? [];
  const calendar =
    calendars.find((each) => each.name === options.calendarName) ?? calendars[0] ?? gregorian();
  const formats = calendar.dateFormat;
  const pattern =
    options.pattern || options.dateFormat || (options.date && formats[options.date]) || formats.short;

  const parts = patternParts(pattern);
  const isStrict = strict || options.strictTime === true;
  const match = new RegExp(`^\\s*${expression(parts, calendar, isStrict)}\\s*$`, 'iu').exec(text);
  return match?.groups && dateOf(match.groups, parts, calendar);
}

const anyOf = (names: readonly string[]): string =>
  [...names]
    .sort((a, b) => b.length - a.length)
    .map((name) => flexible(name))
    .join('|');
/** The expression for a text, with blanks of any kind and number: nobody types a non-breaking one. */
const flexible = (text: string): string =>
  stringUtils
    .escapeRegExp(text)
    .replaceAll('\\-', '-')
    .replace(/[\s\u200e]+/g, '\\s*');

function monthNames(
  parts: readonly PatternPart[],
  token: string,
  { months }: CultureCalendar,
): readonly string[] {
  if (token === 'MMM') return months?.abbreviated ?? [];
  return (isBesideDay(parts) && months?.besideDay) || months?.wide || [];
}

function expression(parts: readonly PatternPart[], calendar: CultureCalendar, strict: boolean): string {
  const { days, dayPeriods } = calendar;
  return parts
    .map(({ text, field }, index) => {
      // What closes a date, as the point of "2024. 3. 5.", may be left out.
      if (!field) return index && index === parts.length - 1 ? `(?:${flexible(text)})?` : flexible(text);
      if (field === 'zone') return '.*';
      if (field === 'weekday')
        return `(?:${anyOf([...(days?.wide ?? []), ...(days?.abbreviated ?? []), ...(days?.narrow ?? [])])})`;
      if (field === 'period') return `(?<period>${anyOf(dayPeriods)})`;
      if (/^MMM/.test(text)) return `(?<month>${anyOf(monthNames(parts, text, calendar))})`;
      // Beside another number only the number of digits tells where one ends.
      const isExact = strict || parts[index + 1]?.field || parts[index - 1]?.field;
      return `(?<${field}>${digits(text, Boolean(isExact))})`;
    })
    .join('');
}

function digits(token: string, isExact: boolean): string {
  if (token === 'y') return '\\d{1,4}';
  if (token === 'SSS') return '\\d{3}';
  if (token === 'yyyy') return isExact ? '\\d{4}' : '\\d{4}|\\d{2}';
  return token.length === 2 && isExact ? '\\d{2}' : '\\d{1,2}';
}

function dateOf(
  found: Partial<Record<Field, string>>,
  parts: readonly PatternPart[],
  calendar: CultureCalendar,
): Date | DateParts | undefined {
  const isIslamic = calendar.name === 'islamic-umalqura';
  const now = new Date();
  const [thisYear = 0, thisMonth = 0, today = 1] = (isIslamic && gregorianToUmalqura(now)) || [
    now.getFullYear(),
    now.getMonth(),
    now.getDate(),
  ];
  const isTimeOnly = !(found.year || found.month || found.day);
  const token = (field: Field): string => parts.find((part) => part.field === field)?.text ?? '';

  const year = found.year === undefined ? thisYear : fullYear(found.year, thisYear);
  const month = isTimeOnly ? thisMonth : monthIndex(found.month, monthNames(parts, token('month'), calendar));
  const day = isTimeOnly ? today : Number(found.day ?? 1);
  const hours = hourOf(found, token('hour').startsWith('h'), calendar.dayPeriods);
  const [minutes, seconds, ms] = [found.minute, found.second, found.ms].map((each) => Number(each ?? 0)) as [
    number,
    number,
    number,
  ];
  if (hours === undefined || minutes > 59 || seconds > 59) return undefined;

  if (isIslamic) {
    // There and back: the 30th of a short month comes back as the 1st of the next one.
    const date = umalquraToGregorian(year, month, day, hours, minutes, seconds, ms);
    const read = date && gregorianToUmalqura(date);
    return read?.[1] === month && read[2] === day ? read : undefined;
  }
  const date = new Date(year, month, day, hours, minutes, seconds, ms);
  date.setFullYear(year, month, day); // the constructor takes 24 for 1924
  return date.getMonth() === month && date.getDate() === day ? date : undefined;
}

/** The full year of what was typed. Two digits mean the year that is at most twenty years ahead. */
function fullYear(digitsRead: string, thisYear: number): number {
  const year = Number(digitsRead);
  if (digitsRead.length !== 2) return year;
  const inCentury = thisYear - (thisYear % 100) + year;
  return inCentury > thisYear + 20 ? inCentury - 100 : inCentury;
}

function monthIndex(text: string | undefined, names: readonly string[]): number {
  if (text === undefined) return 0;
  if (/^\d+$/.test(text)) return Number(text) - 1;
  const fits = (name: string): boolean => new RegExp(`^${flexible(name)}$`, 'iu').test(text);
  return names.findIndex(fits);
}

function hourOf(
  { hour, period }: Partial<Record<Field, string>>,
  isTwelveHour: boolean,
  dayPeriods: readonly string[],
): number | undefined {
  const hours = Number(hour ?? 0);
  if (!isTwelveHour || period === undefined) return hours < 24 ? hours : undefined;
  if (hours < 1 || hours > 12) return undefined;
  const isAfternoon = new RegExp(`^${flexible(dayPeriods[1] ?? '')}$`, 'iu').test(period);
  return (hours % 12) + (isAfternoon ? 12 : 0);
}

/** The date of an ISO text. A bare "2024-03-05" is that day here, not midnight in Greenwich. */
export const newDateObj = (value: Date | string | number): Date =>
  new Date(typeof value === 'string' && /^\d{4}-\d\d-\d\d$/.test(value) ? `${value}T00:00` : value);
export const isValidDate = (value: unknown): value is Date =>
  value instanceof Date && !Number.isNaN(value.getTime());

/** The date whose local fields are those that the given one has in UTC. */
export function dateToUTC(value: Date | string): Date {
  const date = new Date(value);
  return new Date(
    date.getUTCFullYear(),
    date.getUTCMonth(),
    date.getUTCDate(),
    date.getUTCHours(),
    date.getUTCMinutes(),
    date.getUTCSeconds(),
    date.getUTCMilliseconds(),
  );
}
