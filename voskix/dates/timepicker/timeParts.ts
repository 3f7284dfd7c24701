// A time as text, and as its parts. No date is involved: on the day the clocks go forward, 2:30 is still a time.
import { dateUtils } from '../../core/dates';
import { fillPattern, pad } from '../../locale/formatDate';
import type { Clock } from '../../locale/parseTime';
import type { CultureCalendar } from '../../locale/state';

export interface TimeParts {
  hours: string;
  minutes: string;
  /** The seconds, only in a format that has them. */
  seconds?: string;
  /** The name of the day period; only in a format of twelve hours. */
  period?: string;
}
export const hourText = (hour: number | string, format: string): string =>
  pad(Number(hour), /hh/i.test(format) ? 2 : 1);

/** The parts of a time as a format has them. */
export function partsOf(
  [hours, minutes, seconds]: Clock,
  format: string,
  dayPeriods: readonly string[],
): TimeParts {
  const isTwelveHour = !format.includes('H');
  return {
    hours: hourText(isTwelveHour ? hours % 12 || 12 : hours, format),
    minutes: pad(minutes),
    ...(format.includes('ss') && { seconds: pad(seconds) }),
    ...(isTwelveHour && { period: dayPeriods[hours < 12 ? 0 : 1] }),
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
