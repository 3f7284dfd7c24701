/*
 * Checks the proposed time ranges, and the conversions and totals of hours, against worked
 * examples. Histories are written as short texts, which `times` turns into the status records that
 * both range functions take, with a fixed `NOW` as the present. The other tests call the functions
 * of `timeValues` directly.
 */
import { expect, test } from 'vitest';
import { defaultLaborTime, defaultTravelTime } from './timeRanges';
import {
  convertTimeValueInHrsMins,
  convertTimeValueInUnits,
  getTotalTimeForLaborAndTravel,
  getTotalTimeInMins,
} from './timeValues';

/**
 * Later than every time in the histories, so a finish of 1700 can only come from the fallback to
 * now.
 */
const NOW = 1700;
/** "145@900 189@1100": statuses with their times. */
const times = (text: string) =>
  text.split(' ').map((entry) => {
    const [Status, UpdateDATE] = entry.split('@').map(Number);
    return { Status: Status ?? 0, UpdateDATE: UpdateDATE ?? 0 };
  });

// The rows with two changes at 900 show that position decides: the start comes after the stop of
// the same minute, so that stop doesn't end it.
test.each([
  ['work until completed', defaultLaborTime, '145@900 189@1100', 900, 1100],
  ['work that goes on', defaultLaborTime, '145@900', 900, NOW],
  ['work after a break', defaultLaborTime, '145@800 146@900 145@1000 146@1130', 1000, 1130],
  ['work taken up again after completion', defaultLaborTime, '145@800 189@900 145@1000', 1000, NOW],
  ['work taken up again within the minute', defaultLaborTime, '145@800 146@900 145@900', 900, NOW],
  ['travel taken up again within the minute', defaultTravelTime, '141@800 142@900 141@900', 900, undefined],
  ['no work', defaultLaborTime, '141@800', undefined, undefined],
  ['the way there', defaultTravelTime, '141@800 142@845 144@900', 800, 845],
  ['still on the way there', defaultTravelTime, '141@800', 800, undefined],
  ['the way back', defaultTravelTime, '141@800 144@900 189@1200 151@1210 153@1300', 1210, 1300],
  ['the way back, not yet begun', defaultTravelTime, '141@800 189@1200', 1200, NOW],
  ['no travel', defaultTravelTime, '145@900', undefined, undefined],
])('%s', (_, range, history, start, finish) => {
  // `toEqual` takes an undefined property for a missing one, so `{}` passes where start and finish
  // are undefined.
  expect(range(times(history), NOW)).toEqual({ start, finish });
});

test('hours are entered as hours and minutes and stored as a fraction', () => {
  for (const [hours, entered] of [
    [1.5, '1.30'],
    [2 + 5 / 60, '2.05'],
    [1.999, '2.00'],
    [0, '0.00'],
  ] as const) {
    expect(convertTimeValueInHrsMins(hours)).toBe(entered);
    // 1.999 comes back as 2, which is off by 0.001 and within the 0.005 that two digits allow.
    expect(convertTimeValueInUnits(entered)).toBeCloseTo(hours, 2);
  }
  expect([convertTimeValueInUnits('1.3'), convertTimeValueInHrsMins('soon')]).toEqual([1.5, '']);
});

test('totals leave out drafts, deleted and open reports; dates may be texts', () => {
  const report = { TimeReportLineType: 31, Status: 10, LaborRunTimeHrs: 1.5 } as const;
  const none = { TravelTimeHrs: null, ActualStartDATE: null, ActualFinishDATE: null };
  const startStop = { ...none, LaborRunTimeHrs: null, Status: 90, ActualStartDATE: 60_000 };
  // 1.5 hours are 90 minutes of labour, and 360,000 less 60,000 ms are 5 minutes of travel. The
  // last report has no finish and adds 0.
  expect(
    getTotalTimeForLaborAndTravel([
      { ...none, ...report },
      { ...none, ...report, Status: 0 },
      { ...none, ...report, Status: 99 },
      { ...startStop, TimeReportLineType: 42, ActualFinishDATE: 360_000 },
      { ...startStop, TimeReportLineType: 32 },
    ]),
  ).toEqual([90, 5]);
  expect(getTotalTimeInMins('32', null, '2026-01-05T08:00:00', '2026-01-05T09:15:00')).toBe(75);
});
