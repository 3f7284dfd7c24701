// Days in the Gregorian and the Umm al-Qura calendar. The views walk local dates, and name them through these.
import { dateUtils } from '../core/dates';
import { stringUtils } from '../core/strings';
import type { DateParts } from '../locale/state';
import { gregorianToUmalqura, umalquraToGregorian } from '../locale/umalqura';

export { newDateObj as readDate } from '../locale/parseDate';

/** Year, month from 0 and day, in the calendar of a view. */
export type DayParts = [year: number, month: number, day: number];
/** A day as callers hand it over: a date, or Umm al-Qura parts. */
export type DayValue = Date | DateParts;
/** The calendar by which a view counts. */
export interface Reckoning {
  readonly isIslamic: boolean;
}

const DAY_MS = 86_400_000;
const LAST_UMALQURA_YEAR = 1600;
const GREGORIAN: Reckoning = { isIslamic: false };

export const startOfDay = (date: Date): Date => new Date(new Date(date).setHours(0, 0, 0, 0));
export const endOfDay = (date: Date, ms = 999): Date => new Date(new Date(date).setHours(23, 59, 59, ms));

const dayNumber = (date: Date): number =>
  Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / DAY_MS;
/** The calendar days from one date to another, whatever the clocks did between them. */
export const daysBetween = (from: Date, to: Date): number => dayNumber(to) - dayNumber(from);

/** Gives `count` days in a row, each at the time of the first. */
export const daysFrom = (first: Date, count: number): Date[] =>
  Array.from({ length: Math.max(0, count) }, (_, index) => dateUtils.add(first, index));

/** The first and the last moment of a date's week. */
export const weekOf = (date: Date, firstDay = 0): [start: Date, end: Date] => [
  startOfDay(dateUtils.firstDayOfWeek(date, firstDay)),
  endOfDay(dateUtils.lastDayOfWeek(date, firstDay)),
];

export function partsOf({ isIslamic }: Reckoning, date: Date): DayParts {
  const converted = isIslamic ? gregorianToUmalqura(date) : undefined;
  const [year = date.getFullYear(), month = date.getMonth(), day = date.getDate()] = converted ?? [];
  return [year, month, day];
}

/** The local midnight of a day; an invalid date for one that the calendar lacks. Months and days run on. */
export function dateOf({ isIslamic }: Reckoning, year: number, month: number, day: number): Date {
  if (!isIslamic) return new Date(year, month, day);
  return umalquraToGregorian(year, month, day) ?? new Date(Number.NaN);
}

/** The date of a value that may be Umm al-Qura parts. */
export const asDate = (value: DayValue): Date =>
  value instanceof Date ? value : (umalquraToGregorian(value) ?? new Date(Number.NaN));

export const monthLength = (by: Reckoning, year: number, month: number): number =>
  daysBetween(dateOf(by, year, month, 1), dateOf(by, year, month + 1, 1));

/**
 * Gives a day of a month, or the last one of a shorter month. A year beyond the Umm al-Qura calendar is read as a
 * Gregorian one, as the defaults of all views are.
 */
export function dayInMonth(view: Reckoning, year: number, month: number, day: number): Date {
  const by = year > LAST_UMALQURA_YEAR ? GREGORIAN : view;
  return dateOf(by, year, month, Math.min(day, monthLength(by, year, month)));
}

/** The key of a day: eight digits that sort in the order of the days. */
export const keyOf = (by: Reckoning, date: Date): string => stringUtils.padDate(...partsOf(by, date));
export const partsOfKey = (key: string): DayParts => [
  Number(key.slice(0, 4)),
  Number(key.slice(4, 6)) - 1,
  Number(key.slice(6, 8)),
];
export const dateOfKey = (by: Reckoning, key: string): Date => dateOf(by, ...partsOfKey(key));
/** The key of a day that is given as a key already, or as a date. */
export const asKey = (by: Reckoning, day: DayValue | string): string =>
  typeof day === 'string' ? day : keyOf(by, asDate(day));

/** The number of a date's week by ISO 8601: a week belongs to the year of its Thursday. */
export function weekNumberOf(date: Date): number {
  const thursday = dateUtils.add(dateUtils.firstDayOfWeek(date, 1), 3);
  return Math.floor(daysBetween(new Date(thursday.getFullYear(), 0, 1), thursday) / 7) + 1;
}
