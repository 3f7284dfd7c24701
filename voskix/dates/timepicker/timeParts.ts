// A time as text, and as its parts. No date is involved: on the day the clocks go forward, 2:30 is still a time.
import { dateUtils } from '../../core/dates';
import { fillPattern, pad } from '../../locale/formatDate';
import type { CultureCalendar } from '../../locale/state';

export interface TimeParts {
  hours: string;
  minutes: string;
  /** The seconds, only in a format that has them. */
  seconds?: string;
  /** The name of the day period; only in a format of twelve hours. */
  period?: string;
}
/** A time of the day, with the hours from 0 to 23. */
export type Clock = [hours: number, minutes: number, seconds: number];

export const hourText = (hour: number | string, format: string): string =>
  pad(Number(hour), /hh/i.test(format) ? 2 : 1);

const lettersOf = (text: string): string => text.toLowerCase().replace(/[^\p{L}\p{M}]/gu, '');

/** Reads what can be read of a text, in whichever order and with whichever separators the culture writes it. */
export function readParts(text: string, format: string, dayPeriods: readonly string[]): TimeParts {
  const [hours = 1, minutes = 0, seconds = 0] = (
    text.match(/hmm/i.test(format) ? /\d\d?/g : /\d+/g) ?? []
  ).map(Number);
  const letters = lettersOf(text);
  // One name may hold the other.
  const period = [...dayPeriods]
    .sort((a, b) => b.length - a.length)
    .find((name) => letters.includes(lettersOf(name)));
  return {
    hours: hourText(hours, format),
    minutes: pad(minutes),
    ...(format.includes('ss') && { seconds: pad(seconds) }),
    ...(!format.includes('H') && { period: period ?? dayPeriods[0] }),
  };
}

export function clockOf(
  { hours, minutes, seconds, period }: TimeParts,
  dayPeriods: readonly string[],
): Clock {
  return [
    dateUtils.hoursTo24(Number(hours), dayPeriods.indexOf(period ?? '')),
    Number(minutes),
    Number(seconds ?? 0),
  ];
}

export const writeClock = (clock: Clock, format: string, calendar: CultureCalendar): string =>
  fillPattern([2001, 0, 1, ...clock], format, calendar, {});

/** The time with its minutes on the nearest step. After the last step comes the next hour, and after 23 comes 0. */
export function roundClock([hours, minutes, seconds]: Clock, step: number): Clock {
  const rounded = Math.round(minutes / step) * step;
  return rounded < 60 ? [hours, rounded, seconds] : [(hours + 1) % 24, 0, seconds];
}
