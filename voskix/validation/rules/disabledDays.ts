import { isPromise } from '../../core/answers';
import { dateToUTC } from '../../locale/parseDate';

type Day = Date | string;

/** The setting `disable` of a date picker. */
export interface DisabledDays {
  callback?: ((year: number, month: number, day: number) => unknown) | null;
  dates?: Day | readonly Day[];
  years?: number | string | readonly (number | string)[];
  /** The bounds are unavailable themselves. */
  minDate?: Day;
  maxDate?: Day;
  dayOfWeek?: readonly number[];
  /** The days that are named are the only available ones. */
  isEnable?: boolean;
}

/** The local midnight of a day; NaN, which equals nothing, for what names none. */
function midnightOf(day: Day | undefined, useUTC: boolean): number {
  if (!day) return Number.NaN;
  // "2024-03-05" alone would be midnight in Greenwich, which further west is the day before.
  const isBare = typeof day === 'string' && /^\d+-\d+-\d+$/.test(day);
  const date = useUTC ? dateToUTC(day) : new Date(isBare ? day.replaceAll('-', '/') : day);
  return date.setHours(0, 0, 0, 0);
}

/** Turns a single year or date of the setting into a list, in place. */
export function withLists(disable: DisabledDays): DisabledDays {
  if (disable.years && !Array.isArray(disable.years)) disable.years = [disable.years].flat();
  if (disable.dates && !Array.isArray(disable.dates)) disable.dates = [disable.dates].flat();
  return disable;
}

/** Whether a callback's answer disables its day at once. A promise does not: its answer is still to come. */
export function disablesNow(answer: unknown): boolean {
  if (!isPromise(answer)) return Boolean(answer);
  Promise.resolve(answer).catch(() => undefined);
  return false;
}

/** Whether a picker's `disable` setting leaves a day available. */
export function isAvailable(given: Date, disable: DisabledDays, useUTC = false): boolean {
  const date = useUTC ? dateToUTC(given) : given;
  if (typeof disable.callback === 'function')
    return !disablesNow(disable.callback(date.getFullYear(), date.getMonth(), date.getDate()));
  const midnight = midnightOf(date, false);
  const isNamed =
    !!disable.dayOfWeek?.includes(date.getDay()) ||
    midnight <= midnightOf(disable.minDate, useUTC) ||
    midnight >= midnightOf(disable.maxDate, useUTC) ||
    [disable.years ?? []].flat().some((year) => Number(year) === date.getFullYear()) ||
    [disable.dates ?? []].flat().some((day) => midnightOf(day, useUTC) === midnight);
  return isNamed === Boolean(disable.isEnable);
}
