/*
 * Checks both ends of each range: February 2026 has no 31st, so a month back gives 3 March, and an
 * unknown code keeps the time.
 */
import { expect, test } from 'vitest';
import { rangeAround } from './CalendarQueueManager';

test.each([
  ['ONE_WEEK', new Date(2026, 2, 24), new Date(2026, 3, 7)],
  ['TWO_WEEKS', new Date(2026, 2, 17), new Date(2026, 3, 14)],
  ['ONE_MONTH', new Date(2026, 2, 3), new Date(2026, 4, 1)],
  ['OTHER', new Date(2026, 2, 31, 9), new Date(2026, 2, 31, 9)],
])('the range %s around the 31st of March', (code, from, to) => {
  expect(rangeAround(new Date(2026, 2, 31, 9), code)).toEqual([from.getTime(), to.getTime()]);
});
