import { DateUtils } from '../../common/dates/DateUtils';
import { fromWallTime, toWallTime } from '../../common/dates/displayZone';

/** The day that a list is limited to: "2031-03-17", or an instant of it. Empty for no limit. */
export type ChosenDay = string | number | null | undefined;
/** The first and the last time in epoch ms, both included; 0 is no bound. */
type Bounds = [from: number, to: number];

const DAY_MS = 86_400_000;
const USUAL_DAYS = 14;

const startOfDay = (time: number): number => Math.floor(time / DAY_MS) * DAY_MS;
const timeOf = (day: string | number): number =>
  typeof day === 'number' ? day : DateUtils.utcDateTimeToEpochTime(day);
const isDayText = (day: ChosenDay): boolean => typeof day === 'string' && /^\d{4}-\d\d-\d\d$/.test(day);

/**
 * Gives the day that the server's log is asked for; without a day, the last two weeks. A day's text is meant as the log
 * is shown, on the clocks of the display zone. An instant stands for the UTC day after its own.
 */
export function serverBounds(day: ChosenDay): Bounds {
  if (!day) return [startOfDay(DateUtils.nowToEpochTime()) - USUAL_DAYS * DAY_MS, 0];
  if (isDayText(day)) return localBounds(day);
  const from = startOfDay(timeOf(day)) + DAY_MS;
  return [from, from + DAY_MS - 1];
}

/** Gives the day on the clocks of the display zone, which has 23 or 25 hours when they are changed. */
export function localBounds(day: ChosenDay): Bounds {
  if (!day) return [0, 0];
  const midnight = startOfDay(isDayText(day) ? timeOf(day) : toWallTime(timeOf(day)));
  return [fromWallTime(midnight), fromWallTime(midnight + DAY_MS) - 1];
}
