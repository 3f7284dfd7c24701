import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { displayZone } from 'tavrin-common/common/dates/displayZone';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { DeviceSettingsStore } from 'tavrin-common/stores/DeviceSettingsStore';
import { text } from 'tavrin-common/ui/kit/text';

const CHECK_INTERVAL_MS = 5_000;

/** Gives the day of a date on the device's own calendar as "YYYY-MM-DD". */
export const dayKey = (date: Date): string =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()]
    .map((part) => StringUtils.padLeft(part, 2))
    .join('-');

/** Moves by calendar days: the time of day stays, also across a change of the clocks. */
export function addDays(date: Date, days: number): Date {
  const moved = new Date(date);
  moved.setDate(date.getDate() + days);
  return moved;
}

/** Names a day "YYYY-MM-DD": "Today", "Tomorrow" or its weekday. */
export function dayName(day: string): string {
  const today = DateUtils.todayToLocaleDate();
  const isAsDevice = DeviceSettingsStore.useDeviceRegionalSettings;
  if (day === dayKey(today)) return isAsDevice ? DateUtils.getToday() : text('Label_Today', 'Today');
  if (day === dayKey(addDays(today, 1)))
    return isAsDevice ? DateUtils.getTomorrow() : text('Label_Tomorrow', 'Tomorrow');
  return DateUtils.customFormat(day, 'dddd');
}

export const longDate = (day: string): string => DateUtils.customFormat(day, 'LL');

/** Gives the title of a day "YYYY-MM-DD": "Today, May 2, 2024". */
export const dayTitle = (day: string): string => `${dayName(day)}, ${longDate(day)}`;

export const noJobsOnDay = (): string => text('Label_NoJobsOnDay', 'No assignments on this day');

/**
 * Calls back after midnight and when the device has moved to another time zone. No event tells either, and a timer
 * that is set for midnight stands still while the device sleeps. Gives the function that ends it.
 */
export function followDay(onChange: () => void): () => void {
  const read = (): string =>
    `${dayKey(DateUtils.todayToLocaleDate())} ${displayZone()} ${new Date().getTimezoneOffset()}`;
  let known = read();
  function check(): void {
    if (known === read()) return;
    known = read();
    onChange();
  }
  const timer = setInterval(check, CHECK_INTERVAL_MS);
  document.addEventListener('visibilitychange', check);
  return () => {
    clearInterval(timer);
    document.removeEventListener('visibilitychange', check);
  };
}
