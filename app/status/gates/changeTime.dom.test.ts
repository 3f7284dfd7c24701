/*
 * Checks the lower limit for the time of a change, with the present fixed at ten o'clock. An
 * expected undefined means that there is no limit.
 */
import { expect, test } from 'vitest';
import { job } from '../testing/inTheField';
import { earliestChange } from './changeTime';

/**
 * Month 0 is January. UTC keeps the results independent of the machine's time zone.
 */
const at = (hour: number) => Date.UTC(2026, 0, 5, hour);
const utc = (hour: number) => new Date(at(hour)).toISOString();

// A plan at 15, after the present, is expected to give no limit at all rather than 10.
test.each([
  ['the last change', 'WorkStarted', { lastChangeStatusDate: at(9), plannedStartDate: utc(7) }, at(9)],
  ['the plan of assigned work', 'Assigned', { lastChangeStatusDate: at(9), plannedStartDate: utc(7) }, at(7)],
  [
    'an acceptance before the plan',
    'Assigned',
    { plannedStartDate: utc(7), acceptedStatusDate: utc(6) },
    at(6),
  ],
  ['open for work begun ahead of its plan', 'Assigned', { plannedStartDate: utc(15) }, undefined],
  ['open when no date is known', 'Assigned', { plannedStartDate: '' }, undefined],
])('the earliest time of a change is %s', (_, status, dates, earliest) => {
  expect(earliestChange(job(2, status, dates), at(10))).toBe(earliest);
});
