import { FeatureConstants } from '../../../common/constants';
import { DateUtils } from '../../../common/dates/DateUtils';
import { IsFeatureEnabled } from '../../../common/facts/features';
import { regional } from '../../../common/facts/regional';

/* A day is a `Date` of which only the local year, month and day count. */

const WEEKS = 6;
const WEEK = [0, 1, 2, 3, 4, 5, 6];

/** 0 (Sunday) to 6. */
export function firstDayOfWeek(): number {
  const followsLocale =
    IsFeatureEnabled(FeatureConstants.CalendarAndDatePickerLabelsBasedOnSystemUserLanguage) ||
    !regional.useDeviceLocale;
  return followsLocale ? DateUtils.getFirstDayOfWeek() : 0;
}

/** The weekdays in the order of the grid's columns. */
export const weekdaysFrom = (firstDay: number): number[] => WEEK.map((column) => (firstDay + column) % 7);

export const addDays = (day: Date, days: number): Date =>
  new Date(day.getFullYear(), day.getMonth(), day.getDate() + days);

export const isSameDay = (a: Date, b: Date): boolean => a.toDateString() === b.toDateString();

/** Gives a day of a month, or the month's last day when it has no such day. Months beyond 0 to 11 are of other years. */
export const dayInMonth = (year: number, month: number, day: number): Date =>
  new Date(year, month, Math.min(day, new Date(year, month + 1, 0).getDate()));

export const addMonths = (day: Date, months: number): Date =>
  dayInMonth(day.getFullYear(), day.getMonth() + months, day.getDate());

/** The six weeks that show the month of a day. */
export function monthGrid(day: Date, firstDay: number): Date[][] {
  const first = new Date(day.getFullYear(), day.getMonth(), 1);
  const start = -((first.getDay() - firstDay + 7) % 7);
  return Array.from({ length: WEEKS }, (_, week) =>
    WEEK.map((column) => addDays(first, start + week * 7 + column)),
  );
}

const KEY_MOVES: Readonly<Record<string, (day: Date, column: number) => Date>> = {
  ArrowLeft: (day) => addDays(day, -1),
  ArrowRight: (day) => addDays(day, 1),
  ArrowUp: (day) => addDays(day, -7),
  ArrowDown: (day) => addDays(day, 7),
  Home: (day, column) => addDays(day, -column),
  End: (day, column) => addDays(day, 6 - column),
  PageUp: (day) => addMonths(day, -1),
  PageDown: (day) => addMonths(day, 1),
};

/** The day to which a key moves the focus; undefined for a key that doesn't. */
export const dayAfterKey = (key: string, day: Date, firstDay: number): Date | undefined =>
  KEY_MOVES[key]?.(day, (day.getDay() - firstDay + 7) % 7);
