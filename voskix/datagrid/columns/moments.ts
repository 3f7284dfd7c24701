// Dates and times in the cells of a column: what the value of a row stands for, and how a typed one is written back in
// the same kind and form. Whoever shows, edits, sorts, filters or pastes them asks here.
import { asDate, type DayValue, readDate, startOfDay } from '../../dates/days';
import { calendar } from '../../locale/calendar';
import { formatDate, partsOf } from '../../locale/formatDate';
import { isValidDate, type ParseOptions, parseDate } from '../../locale/parseDate';
import { type Clock, parseTime } from '../../locale/parseTime';
import { type Field, patternParts } from '../../locale/pattern';
import { gregorianToUmalqura } from '../../locale/umalqura';
import type { Column } from './column';

export type MomentKind = 'date' | 'time';

/** The order in which the locale lists the parts of a date. */
const PARTS: readonly Field[] = ['year', 'month', 'day', 'hour', 'minute', 'second', 'ms'];
/** How many values each part has at most within the one before. */
const SIZES = [1, 12, 32, 24, 60, 60, 1000];
/** How far two days lie apart on the line of `momentScale`. */
export const DAY_STEP = 24 * 60 * 60 * 1000;
/** A date as programs write it: alone, or with a time, and then perhaps with the zone in which both count. */
const ISO = /^\d{4}-\d\d-\d\d(?:([T ])\d\d:\d\d(?::\d\d(?:\.\d+)?)?(Z|[+-]\d\d:?\d\d)?)?$/;
const CLOCK = /^(\d{1,2}):\d\d(:\d\d)?$/;
/** The time at the end of a text, with the day period that some languages put before it. */
const TIME_AT_END =
  /(\p{L}[\p{L}\p{M}.\s]{0,20})?(?<![\d.:/-])(\d{1,2}[:.]\d\d(?:[:.]\d\d)?)(?:\.\d{3,})?(\D*)$/u;

/** The pattern that a column's date format stands for. */
export function datePatternOf(format: Column['dateFormat']): string | undefined {
  if (typeof format !== 'object') return format;
  return format.pattern ?? (format.date && calendar().dateFormat[format.date]);
}

/** The pattern in which a column's cells show times. That of the rows may also have a day, which is left out. */
export function timePatternOf({ editorOptions, sourceFormat, timeFormat }: Column): string {
  const given = editorOptions?.timeFormat ?? datePatternOf(sourceFormat) ?? timeFormat;
  const parts = patternParts(String(given || calendar().timeFormat));
  const isOfTime = ({ field }: { field?: Field }): boolean =>
    /^(?:hour|minute|second|ms|period)$/.test(field ?? '');
  const [first, last] = [parts.findIndex(isOfTime), parts.findLastIndex(isOfTime)];
  const ofTime = parts.slice(Math.max(first, 0), last + 1).map(({ text }) => text);
  return ofTime.join('') || calendar().timeFormat;
}

/**
 * Reads a date in the culture's calendar, or else as a Gregorian one, which cells show in Umm al-Qura cultures too. Only a
 * full year tells one from the other: a date without one is rather Gregorian.
 */
export function readDay(text: string, format?: string | ParseOptions): DayValue | undefined {
  const options = typeof format === 'object' ? format : { pattern: format };
  const pattern = options.pattern || calendar().dateFormat[options.date ?? 'short'];
  const hasFullYear = patternParts(pattern ?? '').some((part) => /^y(?:yyy)?$/.test(part.text));
  const ways = [options, { ...options, pattern, calendarName: 'gregorian' }];
  const [first, second] = hasFullYear ? ways : ways.reverse();
  return parseDate(text, first) ?? parseDate(text, second);
}

/** The time of day that a text ends with, and what stands before it: rows may hold it behind a date. */
function timeIn(text: string): { head: string; clock: Clock } | undefined {
  const match = TIME_AT_END.exec(text);
  const [, before = '', digits = '', behind = ''] = match ?? [];
  const whole = digits && parseTime(before + digits + behind);
  const clock = whole || (digits && parseTime(digits + behind));
  return clock
    ? { head: text.slice(0, (match?.index ?? 0) + (whole ? 0 : before.length)), clock }
    : undefined;
}
function readTime(text: string): Date | undefined {
  const { clock } = timeIn(text) ?? {};
  // Not today: on the day the clocks go forward, one hour does not exist.
  return clock && new Date(2001, 0, 1, ...clock);
}

/** What the value of a row stands for; undefined for one that is no date or time. */
export function momentIn(value: unknown, column: Column, kind: MomentKind = 'date'): DayValue | undefined {
  let moment: DayValue | undefined;
  if (typeof value === 'string') moment = momentInText(value, column, kind);
  else if (value instanceof Date) moment = value;
  else if (typeof value === 'number' && value) moment = new Date(value);
  return moment && isValidDate(asDate(moment)) ? moment : undefined;
}
function momentInText(text: string, column: Column, kind: MomentKind): DayValue | undefined {
  const { sourceFormat, dateFormat } = column;
  const stored = text && sourceFormat && readDay(text, sourceFormat);
  if (stored) return stored;
  const [isIso, separator] = ISO.exec(text) ?? [];
  if (isIso && (separator || kind === 'date')) return readDate(text.replace(' ', 'T'));
  return kind === 'time' ? readTime(text) : readDay(text, dateFormat);
}

/** A date or time that was typed, and the parts of it that the text names. */
export interface Typed {
  moment: DayValue;
  parts: ReadonlySet<Field | undefined>;
}
const partsIn = (pattern?: string): Typed['parts'] =>
  new Set(patternParts(pattern || calendar().dateFormat.short).map(({ field }) => field));

/** Reads what was typed or pasted in the form that the cell shows, else in the culture's, that of the rows or as ISO text. */
export function readTyped(text: string, column: Column, kind: MomentKind = 'date'): Typed | undefined {
  const time = kind === 'time' ? readTime(text) : undefined;
  if (time) return { moment: time, parts: partsIn(timePatternOf(column)) };
  for (const format of new Set([column.dateFormat, undefined, column.sourceFormat])) {
    const moment = readDay(text, format);
    if (moment && isValidDate(asDate(moment))) return { moment, parts: partsIn(datePatternOf(format)) };
  }
  const [isIso, separator] = ISO.exec(text) ?? [];
  const moment = momentIn(isIso, column);
  return moment && { moment, parts: partsIn(separator ? 'yyyy-MM-dd HH:mm:ss.SSS' : 'yyyy-MM-dd') };
}

/** Gives the function that puts moments on a line of numbers, by the parts that a pattern shows of them. */
export function momentScale(pattern?: string): (moment: DayValue) => number {
  const parts = partsIn(pattern);
  return (moment) => {
    const values = partsOf(asDate(moment));
    return PARTS.reduce(
      (place, field, at) => place * (SIZES[at] ?? 1) + (parts.has(field) ? (values[at] ?? 0) : 0),
      0,
    );
  };
}

/** A moment with the parts that were typed, in whose calendar it is then. The others stay. */
function corrected(old: DayValue, { moment, parts }: Typed): DayValue {
  const isIslamic = !(moment instanceof Date);
  const before = (isIslamic && gregorianToUmalqura(asDate(old))) || partsOf(asDate(old));
  const now = isIslamic ? moment : partsOf(moment);
  const merged = PARTS.map((field, at) => (parts.has(field) ? now[at] : before[at]) ?? 0);
  if (isIslamic) return merged;
  const [year = 0, month = 0, day = 1, ...time] = merged;
  return new Date(year, month, Math.min(day, new Date(year, month + 1, 0).getDate()), ...time);
}

/** Writes a date as the ISO text that stood there: as precisely, and in the same zone. */
function likeIso(old: string, date: Date): string {
  const [, separator, zone = ''] = ISO.exec(old) ?? [];
  const [, sign = '+', hours = 0, minutes = 0] = /^([+-])(\d\d):?(\d\d)$/.exec(zone) ?? [];
  const fromUtc = zone
    ? Number(`${sign}1`) * (Number(hours) * 60 + Number(minutes))
    : -date.getTimezoneOffset();
  const hasTime = separator ?? (date.getHours() || date.getMinutes());
  const length = separator || !hasTime ? old.length - zone.length : 'yyyy-MM-ddTHH:mm'.length;
  const text = new Date(date.getTime() + fromUtc * 60_000).toISOString().replace('Z', '').slice(0, length);
  return text.replace('T', separator ?? 'T').padEnd(length, '0') + zone;
}

/** Writes a moment in the kind and form of another value of its column. */
function written(moment: DayValue, like: unknown, column: Column, kind: MomentKind): unknown {
  if (like instanceof Date) return asDate(moment);
  if (typeof like === 'number') return asDate(moment).getTime();
  const text = String(like);
  const { sourceFormat, dateFormat } = column;
  if (sourceFormat) {
    const format = typeof sourceFormat === 'object' ? sourceFormat : { pattern: sourceFormat };
    const stored = readDay(text, format);
    // The row keeps the calendar of its date, whichever one was typed in.
    const [toGregorian, toUmalqura] = [stored instanceof Date, Array.isArray(stored)];
    return formatDate(moment, { ...format, ...(Array.isArray(moment) ? { toGregorian } : { toUmalqura }) });
  }
  const [isIso, separator] = ISO.exec(text) ?? [];
  if (isIso && (separator || kind === 'date')) return likeIso(text, asDate(moment));
  if (kind === 'date') return formatDate(moment, dateFormat);
  const { head = '' } = timeIn(text) ?? {};
  const [, hours, seconds] = CLOCK.exec(text.slice(head.length)) ?? [];
  const pattern = hours && `${hours.length > 1 ? 'HH' : 'H'}:mm${seconds ? ':ss' : ''}`;
  return head + formatDate(moment, pattern || timePatternOf(column));
}

/**
 * The value that a row is to hold for a typed date or time: that of the cell with what was typed, or in an empty cell
 * one `like` those of the other rows. Undefined for a text that is no date or time.
 */
export function typedInto(old: unknown, text: string, column: Column, kind: MomentKind, like = old): unknown {
  const typed = readTyped(text, column, kind);
  if (!typed) return undefined;
  // A time alone is one of today.
  const before = momentIn(old, column, kind) ?? (kind === 'time' ? startOfDay(new Date()) : undefined);
  const value = written(before ? corrected(before, typed) : typed.moment, like, column, kind);
  return typeof value === 'string' && value.includes('NaN') ? undefined : value;
}
