import { calendar } from './calendar';
import type { DateParts } from './state';

// The platform knows the published calendar: the years 1300 to 1600, that is 1882 to 2174.
const reader = new Intl.DateTimeFormat('en-u-ca-islamic-umalqura-nu-latn', {
  year: 'numeric',
  month: 'numeric',
  day: 'numeric',
  timeZone: 'UTC',
});
const [FIRST_YEAR, LAST_YEAR] = [1300, 1600];
const DAY_MS = 86_400_000;
const MONTH_DAYS = 29.530588;
/** 1 Muharram 1300. */
const START = Date.UTC(1882, 10, 12);

/** Year, month from 0 and day of a day that is given as midnight UTC. */
function read(dayMs: number): [year: number, month: number, day: number] {
  const parts = reader.formatToParts(dayMs);
  const part = (type: string): number =>
    Number.parseInt(parts.find((each) => each.type === type)?.value ?? '', 10);
  return [part('year'), part('month') - 1, part('day')];
}

export function gregorianToUmalqura(date: Date): DateParts | undefined {
  if (!(date instanceof Date) || Number.isNaN(date.getTime())) return undefined;
  const day = read(Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()));
  if (day[0] < FIRST_YEAR || day[0] > LAST_YEAR) return undefined;
  return [...day, date.getHours(), date.getMinutes(), date.getSeconds(), date.getMilliseconds()];
}

/** The local date of Umm al-Qura parts, or of one list of them. Days beyond the end of a month run on. */
export function umalquraToGregorian(year: number | DateParts, ...rest: number[]): Date | undefined {
  const parts = typeof year === 'number' ? [year, ...rest] : year;
  const [y, m, d = typeof year === 'number' ? undefined : 0, ...time] = parts;
  if (![y, m, d].every((each) => typeof each === 'number' && !Number.isNaN(each))) return undefined;
  const months = (Number(y) - FIRST_YEAR) * 12 + Number(m);
  if (months < 0 || months >= (LAST_YEAR - FIRST_YEAR + 1) * 12) return undefined;

  // The middle of the month by its mean length is in the month; from there back to its first day.
  const middle = START + Math.round((months + 0.5) * MONTH_DAYS) * DAY_MS;
  const first = new Date(middle - (read(middle)[2] - 1) * DAY_MS);
  const [hours = 0, minutes = 0, seconds = 0, ms = 0] = time;
  const day = first.getUTCDate() + Number(d) - 1;
  return new Date(first.getUTCFullYear(), first.getUTCMonth(), day, hours, minutes, seconds, ms);
}

/** Tells whether a locale counts its dates by the Umm al-Qura calendar. */
export const isIslamic = (locale?: string): boolean => calendar(locale).name === 'islamic-umalqura';
