import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { environment, setEnvironment } from '../../core/environment';
import { logger } from '../../core/log/logger';
import { regional } from '../facts/regional';
import { DateUtils } from './DateUtils';
import { fromWallTime, toWallTime } from './displayZone';

const before = { regional: { ...regional }, now: environment.now, zone: process.env.TZ };

function showIn(zone: string, locale = 'en-GB', deviceZone = 'UTC'): void {
  Object.assign(regional, {
    useDeviceLocale: false,
    useDeviceTimeZone: false,
    serverLocale: locale,
    serverTimeZone: zone,
  });
  process.env.TZ = deviceZone;
}
const at = (text: string): number => Date.parse(text);
const itIs = (text: string): void => setEnvironment({ now: () => at(text) });

beforeEach(() => {
  vi.spyOn(logger, 'warn').mockImplementation(() => undefined);
  showIn('Europe/Berlin');
});
afterEach(() => {
  vi.restoreAllMocks();
  Object.assign(regional, before.regional);
  setEnvironment({ now: before.now });
  if (before.zone === undefined) delete process.env.TZ;
  else process.env.TZ = before.zone;
});

describe('server time shown in a zone', () => {
  test.each([
    ['before the clocks go forward', 'Europe/Berlin', 'UTC', '2024-03-31T00:59:00', '31/03/2024 01:59'],
    ['after they went forward', 'Europe/Berlin', 'UTC', '2024-03-31T01:00:00', '31/03/2024 03:00'],
    ['before they go back', 'Europe/Berlin', 'UTC', '2024-10-27T00:30:00', '27/10/2024 02:30'],
    ['after they went back', 'Europe/Berlin', 'UTC', '2024-10-27T01:30:00', '27/10/2024 02:30'],
    ['half an hour off', 'Asia/Kolkata', 'UTC', '2024-05-02T18:45:00', '03/05/2024 00:15'],
    [
      'in an hour that the device skips',
      'Asia/Kolkata',
      'Europe/Berlin',
      '2024-03-30T21:00:00',
      '31/03/2024 02:30',
    ],
    ['in a zone that nobody knows', 'Middle-earth', 'Asia/Tokyo', '2024-05-02T00:00:00', '02/05/2024 09:00'],
  ])('%s', (_, zone, deviceZone, utc, shown) => {
    showIn(zone, 'en-GB', deviceZone);
    expect(DateUtils.utcDateTimeToLocalDateTime(utc, 6)).toBe(shown);
    expect(DateUtils.utcDateTimeToLocalDateTime(at(`${utc}Z`), 6)).toBe(shown);
  });

  test('a text that is local already keeps its time, unless it names a zone', () => {
    expect(DateUtils.utcDateTimeToLocalDateTime('2024-05-02T08:15:00', 3, '', true)).toBe('08:15');
    expect(DateUtils.utcDateTimeToLocalDateTime('2024-05-02T08:15:00Z', 3, '', true)).toBe('10:15');
    expect(DateUtils.customFormat('2024-05-02', 'YYYY-MM-DD')).toBe('2024-05-02');
  });

  test.each([null, undefined, '', 0, 'soon'])('%j comes back as it is', (value) => {
    expect(DateUtils.utcDateTimeToLocalDateTime(value, 1)).toBe(value);
  });
});

test.each([
  ['en-US', '09/01/2024', 'Sunday, September 1, 2024 6:05 PM', 0, 'January'],
  ['de-DE', '01.09.2024', 'Sonntag, 1. September 2024 18:05', 1, 'Januar'],
  ['ar-EG', '01‏/09‏/2024', 'الأحد، 1 سبتمبر 2024 6:05 م', 6, 'يناير'],
  ['he_IL', '01.09.2024', 'יום ראשון, 1 בספטמבר 2024 18:05', 0, 'ינואר'],
  ['el', '01/09/2024', 'Κυριακή 1 Σεπτεμβρίου 2024 6:05 μ.μ.', 1, 'Ιανουάριος'],
  ['ru', '01.09.2024', 'воскресенье, 1 сентября 2024 г. 18:05', 1, 'январь'],
  ['no such locale', '09/01/2024', 'Sunday, September 1, 2024 6:05 PM', 0, 'January'],
])('dates and weeks in %s', (locale, short, full, firstWeekday, january) => {
  showIn('UTC', locale);
  expect(DateUtils.utcDateTimeToLocalDateTime('2024-09-01T18:05:00', 5)).toBe(short);
  expect(DateUtils.utcDateTimeToLocalDateTime('2024-09-01T18:05:00', 0)).toBe(full);
  expect(DateUtils.getFirstDayOfWeek()).toBe(firstWeekday);
  expect(DateUtils.getMonths()[0]).toBe(january);
});

test('a wall time that is skipped moves on; of two that are the same the first counts', () => {
  const skipped = fromWallTime(at('2024-03-31T02:30Z'));
  expect(toWallTime(skipped)).toBe(at('2024-03-31T03:30Z'));
  expect(fromWallTime(at('2024-10-27T02:30Z'))).toBe(at('2024-10-27T00:30Z'));
});

test('a picker on the device shows the display zone, also for a date beyond a clock change', () => {
  showIn('Europe/Berlin', 'en-GB', 'America/New_York');
  itIs('2024-07-01T12:00Z');
  for (const instant of [at('2024-01-15T08:00Z'), at('2024-03-20T08:00Z'), at('2024-07-15T08:00Z')]) {
    const picked = instant + DateUtils.getOffsetInEpochTime(false, instant);
    expect(new Date(picked).getHours()).toBe(new Date(toWallTime(instant)).getUTCHours());
    expect(picked + DateUtils.getOffsetInEpochTime(true, picked)).toBe(instant);
  }
});

test('today is the day that it is in the display zone', () => {
  showIn('Asia/Kolkata', 'en-GB', 'America/New_York');
  itIs('2024-05-02T19:00Z');
  expect(DateUtils.customFormat(DateUtils.todayToEpochTime(), 'YYYY-MM-DD HH:mm')).toBe('2024-05-03 00:00');
  const today = DateUtils.todayToLocaleDate();
  expect([today.getMonth(), today.getDate(), today.getHours()]).toEqual([4, 3, 0]);
});

test.each([
  ['2024-05-02T08:00:00', '2024-05-03T10:01:02', 'future', [1, 2, 1, 2]],
  ['2024-05-02T08:00:00', '2024-05-02T08:00:00', 'future', [0, 0, 0, 0]],
  ['2024-05-02T08:00:00', '2024-05-02T07:59:59', 'present', [0, 1, 0, 0]],
  ['2024-05-02T09:00:01', '2024-05-02T07:00:00', 'past', [0, 0, 0, 1]],
  ['2024-05-02T08:00:00', '', 'present', [0, 1, 0, 0]],
])('at %s an event that starts at %j', (now, start, scheduledAt, [days, hours, minutes, seconds]) => {
  const remaining = DateUtils.calculateRemainingTime(start, '2024-05-02T09:00:00', now);
  expect(remaining).toEqual({ scheduledAt, days, hours, minutes, seconds });
});
