import { stringUtils } from '../core/strings';
import { cultureOf, gregorian } from './calendar';
import { newDateObj, type ParseOptions, parseDate } from './parseDate';
import { type Field, isBesideDay, patternParts } from './pattern';
import { type CultureCalendar, current, type DateParts } from './state';
import { gregorianToUmalqura, umalquraToGregorian } from './umalqura';

export type DateValue = Date | number | string | DateParts | null | undefined;
export interface DateOptions extends ParseOptions {
  /** Show the Umm al-Qura date of a Gregorian value. */
  fromGregorian?: boolean;
  toUmalqura?: boolean;
  /** Show the Gregorian date of Umm al-Qura parts. */
  toGregorian?: boolean;
  fromUmalqura?: boolean;
}

/** A number with at least that many digits. */
export const pad = (value: number, width = 2): string => String(value).padStart(width, '0');

/** Writes a date in a pattern, or in one that the culture has a name for: `{date: 'long'}`. */
export function formatDate(
  value: DateValue,
  given: string | DateOptions = { date: 'short' },
): string | undefined {
  if (typeof value === 'string' && /^0{4}(00){0,2}$/.test(value)) return '';
  const options = typeof given === 'string' ? { pattern: given } : given;
  const date = readDate(value, options);
  if (!date) return undefined;
  const calendar = calendarOf(date, options);
  const formats = calendar.dateFormat;
  const pattern = options.pattern || (options.date && formats[options.date]) || formats.short;
  return fillPattern(date, pattern, calendar, options);
}

/** The culture's calendar; the Gregorian one for a date that is shown as such, in whose months it counts. */
function calendarOf(date: Date | DateParts, options: DateOptions): CultureCalendar {
  const calendars = cultureOf(options).calendars ?? [];
  const isGregorian =
    date instanceof Date
      ? !(options.fromGregorian || options.toUmalqura)
      : options.toGregorian || options.fromUmalqura;
  return (isGregorian && calendars.find(({ name }) => name === 'gregorian')) || calendars[0] || gregorian();
}

function readDate(value: DateValue, options: DateOptions): Date | DateParts | undefined {
  if (!value) return undefined;
  if (typeof value === 'number') return new Date(value);
  if (typeof value !== 'string') return value;
  if (/^\d{4}-\d\d.*[TZ]/.test(value)) return newDateObj(value);
  const date = parseDate(value, options);
  // "2024-03-01 10:20:30", as servers write it
  const isStamp = !date && options.date === 'datetime' && /^\d{4}-\d\d-\d\d/.test(value);
  return isStamp ? newDateObj(value.slice(0, 19).replace(/^(.{10})./, '$1T')) : date;
}

/** Writes a date in a pattern, with the names of the given calendar. */
export function fillPattern(
  date: Date | DateParts,
  pattern: string,
  calendar: CultureCalendar,
  options: DateOptions,
): string {
  let parts = date instanceof Date ? partsOf(date) : date;
  if (options.fromGregorian || options.toUmalqura)
    parts = (date instanceof Date && gregorianToUmalqura(date)) || parts;
  else if (options.toGregorian || options.fromUmalqura) {
    const converted = umalquraToGregorian(parts);
    parts = converted ? partsOf(converted) : parts;
  }
  const [year = 0, month = 0, day = 1, hours = 0, minutes = 0, seconds = 0, ms = 0] = parts;
  const tokens = patternParts(pattern);
  const isTwelveHour = tokens.some((part) => part.field === 'period');
  const hour = isTwelveHour || hours > 12 ? hours % 12 || 12 : hours;
  const { days, months, dayPeriods } = calendar;
  const wideMonths = (isBesideDay(tokens) && months?.besideDay) || months?.wide;
  const weekday = (): number => (date instanceof Date ? date : umalquraToGregorian(date))?.getDay() ?? 0;

  const fields: Record<Field, (token: string) => string | number | undefined> = {
    year: (token) => (token === 'yy' ? pad(year % 100) : year),
    month: (token) =>
      ({ MMMM: wideMonths?.[month], MMM: months?.abbreviated[month], MM: pad(month + 1) })[token] ??
      month + 1,
    day: (token) => (token === 'dd' ? pad(day) : day),
    weekday: (token) => ({ EEEE: days?.wide, EEE: days?.abbreviated, EE: days?.narrow })[token]?.[weekday()],
    hour: (token) => {
      const shown = token.startsWith('H') ? hours : hour;
      return token.length === 2 ? pad(shown) : shown;
    },
    minute: () => pad(minutes),
    second: () => pad(seconds),
    ms: () => pad(ms, 3),
    period: () => dayPeriods[hours < 12 ? 0 : 1],
    zone: (token) =>
      getTimeZone(date instanceof Date ? date : new Date(), token === 'zzzz' ? 'long' : 'short'),
  };
  return tokens
    .map(({ text, field }) => (field ? (fields[field](text) ?? '') : text))
    .join('')
    .replace(/&lrm;|\u200e/gi, ' ')
    .trim();
}

/** The parts of a date in local time, from the year on. */
export const partsOf = (date: Date): DateParts => [
  date.getFullYear(),
  date.getMonth(),
  date.getDate(),
  date.getHours(),
  date.getMinutes(),
  date.getSeconds(),
  date.getMilliseconds(),
];

export interface HourOptions {
  locale?: string;
  timeSeparator?: string;
}

/** An hour of the day, such as 7.5 or "7:30", as the current culture writes it. */
export function formatHour(hour: number | string, options: HourOptions = {}): string {
  const calendar = cultureOf(options).calendars?.[0] ?? gregorian();
  const separator = options.timeSeparator ?? calendar.dateFormat.timeSeparator;
  // Not today: on the day the clocks go forward, one hour does not exist.
  const date = new Date(2001, 0, 1);
  if (typeof hour === 'number') {
    // A little more than the fraction: 9:10 is stored as 9.1666..., which must not become 9:09.
    const minutes = Math.floor((hour % 1) * 60 + 1e-6);
    date.setHours(Math.floor(hour), minutes);
  } else {
    const [hours, minutes = 0] = hour.split(hour.includes(separator) ? separator : ':').map(Number);
    date.setHours(hours ?? 0, minutes);
  }
  return formatDate(date, { date: 'hour' }) ?? '';
}

/** Two hours as a span, without what they have in common: "9 - 11:00 AM". */
export function formatHourRange(
  from: number | string,
  to: number | string,
  options: HourOptions = {},
): string {
  const { dayPeriods } = cultureOf(options).calendars?.[0] ?? gregorian();
  const both = `${formatHour(from, options)} - ${formatHour(to, options)}`;
  const period = dayPeriods.find((each) => stringUtils.count(both, each) > 1) ?? '';
  // The one that stands between the hours goes.
  const at = both.startsWith(period) ? both.lastIndexOf(period) : both.indexOf(period);
  const text = stringUtils.splice(both, at, period.length).replace('  ', ' ');
  return /:00 [AP]M -/.test(both) ? text.replace(':00 -', ' -') : text;
}

/** The name of the page's time zone at a date. */
export function getTimeZone(date: Date, style: 'long' | 'short' = 'short'): string {
  if (Number.isNaN(date.getTime())) return '';
  const format = new Intl.DateTimeFormat(current.locale.name || 'en-US', {
    timeZoneName: style === 'long' ? 'long' : 'short',
  });
  return format.formatToParts(date).find((part) => part.type === 'timeZoneName')?.value ?? '';
}
