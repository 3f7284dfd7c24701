/*
 * Checks that `withStoredHours` converts typed hours and leaves a number alone, so both forms end
 * as 1.5.
 */
import { expect, test } from 'vitest';
import { withStoredHours } from './corrections';

test.each([
  ['typed as hours and minutes', '1.30'],
  ['left as they were stored', 1.5],
])('a corrected report has an hour and a half when its hours are %s', (_, LaborRunTimeHrs) => {
  expect(withStoredHours({ TimeReportLineType: 31, LaborRunTimeHrs })).toMatchObject({
    LaborRunTimeHrs: 1.5,
  });
});
