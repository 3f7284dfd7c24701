import dayjs from 'dayjs';
import localizedFormat from 'dayjs/plugin/localizedFormat';
import utc from 'dayjs/plugin/utc';
import { environment } from '../../core/environment';
import { regional } from '../facts/regional';
import { calendarNames } from './calendarNames';
import { differences } from './differences';
import { displayLocale } from './displayLocale';
import { DEVICE_ZONE, displayZone, fromWallTime, toWallTime } from './displayZone';
import { parseDateText, serverTime } from './serverTime';

dayjs.extend(utc);
dayjs.extend(localizedFormat);

const MINUTE_MS = 60_000;
const DAY_MS = 86_400_000;

/** The formats 0 to 6 of `utcDateTimeToLocalDateTime`; 4 is a pattern of the caller. */
const FORMATS = ['LLLL', 'LLL', 'LL', 'LT', undefined, 'L', 'L LT'] as const;
export type DateFormat = 0 | 1 | 2 | 3 | 4 | 5 | 6;

const formatWallTime = (wallTime: number, pattern: string): string =>
  dayjs.utc(wallTime).locale(displayLocale().name).format(pattern);

/** What the clocks of the display zone show. A text without zone is UTC, or such a wall time already. */
function wallTimeOf(value: number | string, isWallTime: boolean): number {
  if (typeof value === 'number') return toWallTime(value);
  const { time, hasZone } = parseDateText(value);
  return Number.isNaN(time) || (isWallTime && !hasZone) ? time : toWallTime(time);
}

function format(value: number | string, pattern: string, isWallTime: boolean): string {
  const wallTime = wallTimeOf(value, isWallTime);
  return Number.isNaN(wallTime) ? String(value) : formatWallTime(wallTime, pattern);
}

const now = (): number => environment.now();
const startOfToday = (): number => Math.floor(toWallTime(now()) / DAY_MS) * DAY_MS;

/**
 * Dates of the server are UTC; records carry epoch ms. They are shown in the display zone and the display locale, which
 * are looked up at every call: there is nothing to set when they change.
 */
export const DateUtils = {
  ...serverTime,
  ...differences,
  ...calendarNames,

  /** What is no date comes back unchanged, as do an empty value and 0. */
  utcDateTimeToLocalDateTime<T extends number | string | null | undefined>(
    value: T,
    type: DateFormat,
    pattern = '',
    isWallTime = false,
  ): string | T {
    return value ? format(value, FORMATS[type] ?? pattern, isWallTime) : value;
  },
  /** A text without zone keeps its day and time. */
  customFormat: (time: number | string, pattern: string): string => format(time, pattern, true),

  nowToEpochTime: now,
  nowToEpochTimeZeroSec: (): number => Math.floor(now() / MINUTE_MS) * MINUTE_MS,
  nowToEpochTimeZeroMS: (): number => Math.floor(now() / 1000) * 1000,
  nowToUTCStringZeroMs: (): string => new Date(DateUtils.nowToEpochTimeZeroMS()).toISOString(),
  nowToLocalTime: (pattern: string): string => formatWallTime(toWallTime(now()), pattern),

  todayToEpochTime: (): number => fromWallTime(startOfToday()),
  /** Midnight on the device's own clocks, of the day that it is in the display zone. */
  todayToLocaleDate: (): Date => new Date(fromWallTime(startOfToday(), DEVICE_ZONE)),

  addHoursInEpochTime: (hours: number, time: number): number => time + hours * 60 * MINUTE_MS,

  /**
   * Date pickers know the device's clocks only. Ms to add to an instant so that these show the display zone's time; with
   * `isBack`, to add to the picked time to have the instant again.
   */
  getOffsetInEpochTime(isBack: boolean, instant = now()): number {
    const [from, to] = isBack ? [DEVICE_ZONE, displayZone()] : [displayZone(), DEVICE_ZONE];
    return fromWallTime(toWallTime(instant, from), to) - instant;
  },

  /** Gives the locale of the server's configuration. */
  getLocaleFromQuillet: (): string => regional.serverLocale ?? '',
  getTimezoneFromQuillet: (): string => regional.serverTimeZone ?? '',
  /** Gives the names of the two halves of the day, for lists that offer a choice of the half of the day. */
  getMeridiem: () => ({
    AM: { value: 'AM', description: formatWallTime(0, 'A') },
    PM: { value: 'PM', description: formatWallTime(DAY_MS / 2, 'A') },
  }),
} as const;
