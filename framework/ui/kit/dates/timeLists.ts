import { FeatureConstants } from '../../../common/constants';
import { displayLocale } from '../../../common/dates/displayLocale';
import { IsFeatureEnabled } from '../../../common/facts/features';
import { regional } from '../../../common/facts/regional';
import { StringUtils } from '../../../common/utils/StringUtils';

/** How hours are written. */
export interface Clock {
  readonly isTwelveHour: boolean;
  readonly hourPadding: '0' | ' ';
}
export interface TimeEntry {
  value: number;
  description: string;
}
export type Meridiem = 'AM' | 'PM';

/** Twelve hours where the locale's own time has a meridiem and the locale counts; else twenty-four. */
export function displayClock(): Clock {
  const followsLocale = IsFeatureEnabled(FeatureConstants.ExtendLocaleSelection) || !regional.useDeviceLocale;
  const tokens = displayLocale().timePattern.replace(/\[.*?\]/g, '');
  const isTwelveHour = followsLocale && tokens.includes('A');
  return { isTwelveHour, hourPadding: !isTwelveHour || /hh/i.test(tokens) ? '0' : ' ' };
}

export const meridiemOf = (hour: number): Meridiem => (hour < 12 ? 'AM' : 'PM');
/** The hour, 0 to 23, that the clock's face shows the same in that half of the day. */
export const hourIn = (meridiem: Meridiem, hour: number): number =>
  (hour % 12) + (meridiem === 'PM' ? 12 : 0);

/** The value is the hour of the day, 0 to 23, on either clock. */
export const hourEntry = (hour: number, { isTwelveHour, hourPadding }: Clock): TimeEntry => ({
  value: hour,
  description: StringUtils.padLeft(isTwelveHour ? hour % 12 || 12 : hour, 2, hourPadding),
});

/** 00 to 23, or 1 to 12 of that half of the day. */
export const hourList = (clock: Clock, meridiem: Meridiem): TimeEntry[] =>
  clock.isTwelveHour
    ? Array.from({ length: 12 }, (_, index) => hourEntry(hourIn(meridiem, index + 1), clock))
    : Array.from({ length: 24 }, (_, hour) => hourEntry(hour, clock));

export const minuteEntry = (minute: number): TimeEntry => ({
  value: minute,
  description: StringUtils.padLeft(minute, 2),
});

export function minuteList(minuteInterval = 1): TimeEntry[] {
  const step = minuteInterval >= 1 ? Math.floor(minuteInterval) : 1;
  return Array.from({ length: Math.ceil(60 / step) }, (_, index) => minuteEntry(index * step));
}
