/*
 * Checks the calculations behind the pickers without rendering: the month grid and its keys, the
 * lists of hours and minutes, and the way from a shown choice to an instant or a broken bound. The
 * locale settings and features are shared objects that the tests change in place, so they are put
 * back after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { features } from '../../../common/facts/features';
import { regional } from '../../../common/facts/regional';
import { dayAfterKey, firstDayOfWeek, monthGrid } from './monthGrid';
import { choiceOf, type PickRules, pickedInstant } from './pickedInstant';
import { displayClock, hourEntry, hourList, minuteList } from './timeLists';

const before = { ...regional };
// Assigning into `regional` keeps the object itself, which the tested modules import; a new object
// would not reach them.
afterEach(() => {
  Object.assign(regional, before);
  features.list = [];
  vi.unstubAllGlobals();
});
const useLocale = (serverLocale: string) => Object.assign(regional, { useDeviceLocale: false, serverLocale });
/**
 * Gives day and month without padding, the month counted from 1. A missing cell yields a text that
 * matches no expectation instead of throwing.
 */
const short = (day: Date | undefined): string => `${day?.getDate()}.${(day?.getMonth() ?? 0) + 1}.`;

// 1 March 2026 is a Sunday, so with weeks from Monday six days of February come before it: 23
// February is the first cell, and 41 days later 5 April is the last.
test.each([
  ['the 1st ends the first week', new Date(2026, 2, 15), 1, '23.2.', '5.4.'],
  ['the 1st is the first cell', new Date(2026, 7, 31), 6, '1.8.', '11.9.'],
  ['February fills four rows', new Date(2026, 1, 10), 0, '1.2.', '14.3.'],
])('the grid has six weeks when %s', (_, day, firstDay, first, last) => {
  const cells = monthGrid(day, firstDay).flat();
  expect([cells.length, short(cells[0]), short(cells.at(-1))]).toEqual([42, first, last]);
});

test('weeks start on Sunday unless the locale counts', () => {
  // `useDeviceLocale` is left as it was, so the German locale alone doesn't move the start of the
  // week.
  regional.serverLocale = 'de-DE';
  expect(firstDayOfWeek()).toBe(0);
  useLocale('de-DE');
  expect(firstDayOfWeek()).toBe(1);
});

// Each feature steers one of the two results. German is used for the first day and American
// English for the clock because there the locale differs from the defaults, Sunday and 24 hours.
test.each([
  ['', 0, false],
  ['CalendarAndDatePickerLabelsBasedOnSystemUserLanguage', 1, false],
  ['ExtendLocaleSelection', 0, true],
])(
  "with the feature '%s', the device's locale gives the first day %i and twelve hours: %s",
  (FeatureID, firstDay, isTwelveHour) => {
    features.list = [{ FeatureID, Enabled: true }];
    vi.stubGlobal('navigator', { language: 'de-DE' });
    expect(firstDayOfWeek()).toBe(firstDay);
    vi.stubGlobal('navigator', { language: 'en-US' });
    expect(displayClock().isTwelveHour).toBe(isTwelveHour);
  },
);

// With weeks from Monday, Saturday is column 5: Home goes back five days and End goes on one.
// PageDown cuts the 31st to the last day of February.
test.each([
  ['PageDown', '28.2.'],
  ['ArrowRight', '1.2.'],
  ['Home', '26.1.'],
  ['End', '1.2.'],
])('%s leads from Saturday, 31 January to %s', (key, expected) => {
  expect(short(dayAfterKey(key, new Date(2026, 0, 31), 1))).toBe(expected);
});

// Noon closes the PM list because its entries follow the face, 1 to 12, and 12 % 12 + 12 is 12
// again.
test.each([
  ['en-US', ['12', ' 3'], [' 1', '12'], [13, 12]],
  ['de-DE', ['00', '15'], ['00', '23'], [0, 23]],
])('the hours of %s', (locale, shown, ends, values) => {
  useLocale(locale);
  const clock = displayClock();
  const list = hourList(clock, 'PM');
  expect([0, 15].map((hour) => hourEntry(hour, clock).description)).toEqual(shown);
  expect([list[0]?.description, list.at(-1)?.description]).toEqual(ends);
  expect([list[0]?.value, list.at(-1)?.value]).toEqual(values);
});

// Steps of 7 give ceil(60 / 7) = 9 entries, the last 8 * 7 = 56. A step of 0 falls back to 1.
test.each([
  [15, 4, '45'],
  [7, 9, '56'],
  [0, 60, '59'],
])('minutes in steps of %i', (step, count, last) => {
  expect([minuteList(step).length, minuteList(step).at(-1)?.description]).toEqual([count, last]);
});

/** London's clocks go from 01:00 to 02:00 on 29 March 2026, and from 02:00 back to 01:00 on 25 October. */
const at = (time: string): number => Date.parse(`2026-${time}Z`);
type Case = [what: string, shown: string, rules: Partial<PickRules>, expected: string];
// In the repeated hour, 01:50 is both 00:50Z and 01:50Z. Opened at 01:25Z, the second is nearer
// (25 minutes against 35) but lies after the latest instant, so the first is taken.
test.each<Case>([
  ['summer time', '05-12T10:15', {}, '05-12T09:15'],
  ['a half-hour zone', '05-12T00:10', { zone: 'Asia/Kolkata' }, '05-11T18:40'],
  ['a time that spring skips', '03-29T01:30', {}, '03-29T01:30'],
  [
    'the repeated hour, opened in its second run',
    '10-25T01:10',
    { openedOn: at('10-25T01:20') },
    '10-25T01:10',
  ],
  [
    'the repeated hour, of which only the first run is past',
    '10-25T01:50',
    { openedOn: at('10-25T01:25'), latest: at('10-25T01:25') },
    '10-25T00:50',
  ],
  ['the minute that runs', '01-12T10:15', { latest: at('01-12T10:15:40') }, '01-12T10:15'],
  ['the next minute', '01-12T10:16', { latest: at('01-12T10:15:40') }, 'latest'],
  ['the minute of the lower bound', '01-12T10:15', { earliest: at('01-12T10:15:30') }, '01-12T10:15:30'],
  ['the minute before it', '01-12T10:14', { earliest: at('01-12T10:15:30') }, 'earliest'],
  [
    'now, with a lower bound in the future',
    '01-12T10:15',
    { earliest: at('01-12T11:00'), latest: at('01-12T10:15:40') },
    '01-12T10:15',
  ],
  [
    'today, without a time',
    '01-12T18:00',
    { isTimeEnabled: false, latest: at('01-12T10:00') },
    '01-12T10:00',
  ],
  ['tomorrow, without a time', '01-13T00:00', { isTimeEnabled: false, latest: at('01-12T23:59') }, 'latest'],
])('picking %s', (_, shown, rules, expected) => {
  const all = { zone: 'Europe/London', openedOn: at('01-01T00:00'), isTimeEnabled: true, ...rules };
  // Reading the text as UTC only turns its digits into a choice; `pickedInstant` then takes them
  // as the clocks of the rule's zone.
  const picked = pickedInstant(choiceOf(at(shown), 'UTC'), all);
  expect(picked.brokenBound ?? picked.instant).toBe(expected.includes('T') ? at(expected) : expected);
});
