/*
 * Checks the first and last millisecond of a chosen day across time zones, and the default span
 * without one.
 */
import { afterEach, expect, test } from 'vitest';
import { regional } from '../../common/facts/regional';
import { setEnvironment } from '../../core/environment';
import { localBounds, serverBounds } from './dayBounds';

const before = { ...regional };
afterEach(() => {
  Object.assign(regional, before);
});
const texts = (bounds: number[]) => bounds.map((time) => new Date(time).toISOString());

// Clocks go forward on the first two days, leaving 23 hours; 19:00 UTC on 3 March is already 00:30
// on the 4th in Kolkata.
test.each([
  ['Europe/Berlin', '2026-03-29', '2026-03-28T23:00:00.000Z', '2026-03-29T21:59:59.999Z'],
  ['America/Los_Angeles', '2026-03-08', '2026-03-08T08:00:00.000Z', '2026-03-09T06:59:59.999Z'],
  ['Asia/Kolkata', Date.UTC(2026, 2, 3, 19), '2026-03-03T18:30:00.000Z', '2026-03-04T18:29:59.999Z'],
])('the local day in %s', (serverTimeZone, day, from, to) => {
  Object.assign(regional, { serverTimeZone, useDeviceTimeZone: false });
  expect(texts(localBounds(day))).toEqual([from, to]);
  // For an instant the two differ: serverBounds takes the UTC day after its own.
  if (typeof day === 'string') expect(texts(serverBounds(day))).toEqual([from, to]);
});

test("without a day the server's log is asked for the last two weeks", () => {
  setEnvironment({ now: () => Date.UTC(2026, 2, 20, 15) });
  // 15:00 is cut to midnight before 14 days come off; 0 leaves the end open.
  expect(serverBounds(null)).toEqual([Date.UTC(2026, 2, 6), 0]);
});
