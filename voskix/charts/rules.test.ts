/*
 * Checks the rules of the charts that can be tested without drawing one: colours, label texts,
 * shared axes, number formats, rounded shares, stacks and marked bars. Most tests are tables,
 * whose rows hold the input and the expected result. Culture and theme are shared state that some
 * tests overwrite, so both are put back after each test, and the order of the tests doesn't
 * matter.
 */
import { afterEach, expect, test } from 'vitest';
import { current } from '../locale/state';
import { theme } from '../themes/theme';
import { markedBar } from './bars/markedBar';
import { stackEntries } from './bars/stacks';
import { roundLargestRemainer, writeShares } from './pie/shares';
import { chartColor, chartColorName } from './services/colors';
import { formatToSettings, trimText } from './services/labels';
import { numberFormat, setNumberLocale, tickFormat } from './services/numbers';
import { alignPoints, isMissing, pointsOf } from './settings';

const { palette, status } = theme.themeColors();
/**
 * Kept from before the first test, because the tests replace this object as a whole.
 */
const culture = current.locale.data;
afterEach(() => {
  current.locale.data = culture;
  theme.setTheme('theme-new-light');
});

// Index 21 of a pie gets the colour that index 1 has in a line, so the sequence starts again. A
// `bar-single` has the first colour even at index 3, and a column without a word has none. A word
// can be a palette name, a status or a plain colour; `mauve07` is not accepted and falls back to
// the colour of its index.
test.each([
  [0, 'line', undefined, palette.azure[80].value, 'azure08'],
  [21, 'pie', undefined, palette.turquoise[40].value, 'turquoise04'],
  [3, 'bar-single', undefined, palette.azure[80].value, 'azure08'],
  [0, 'column', undefined, '', ''],
  [0, 'column', 'ruby10', palette.ruby[100].value, 'ruby10'],
  [0, 'line', 'good', status.success.value, 'alert04'],
  [0, 'line', 'neutral', palette.graphite[30].value, 'graphite03'],
  [0, 'line', '#123456', '#123456', '#123456'],
  [1, 'line', 'mauve07', palette.turquoise[40].value, 'turquoise04'],
])('colour %i of a %s with the word %s', (index, type, color, value, name) => {
  // Value and name are compared together, so that the two functions can't drift apart.
  expect([chartColor(index, type, { color }), chartColorName(index, type, { color })]).toEqual([value, name]);
});

test('the classic themes have their own sequence', () => {
  theme.setTheme('theme-classic-dark');
  expect(chartColor(0, 'line')).toBe(palette.azure[70].value);
});

// A third would round to 33, so the 34 shows that whole percentages come from `percentRound`. Only
// `.1%` reads the exact `percent`. An unknown word gives the bare value without its format.
test.each([
  ['value', ',', '1,200'],
  ['label', undefined, 'Seals'],
  ['label (percent)', undefined, 'Seals (34%)'],
  ['label (value)', ',', 'Seals (1,200)'],
  ['percent', '.0f', '34%'],
  ['percent', '.1%', '33.3%'],
  ['other', ',', '1200'],
])('the label "%s" in the format %s', (show, formatter, text) => {
  // The slice is passed bare and then wrapped, as the arcs of a pie hold it. Its own `data` must
  // not be mistaken for such a wrapper, and the wrapper's value of 1 must not be shown.
  const slice = { name: 'Seals', value: 1200, percent: 1 / 3, percentRound: 34, data: { name: 'payload' } };
  expect(formatToSettings(slice, { show, formatter })).toBe(text);
  expect(formatToSettings({ data: slice, value: 1 }, { show, formatter })).toBe(text);
});

test('a text is cut between its letters', () => {
  // Each wrench takes two code units. A cut after six units would split the first one; counted by
  // letters, it stays whole.
  expect([trimText('Pump', 4), trimText('Pump 🔧🔧', 6)]).toEqual(['Pump', 'Pump 🔧...']);
});

// Each word is a series after aligning: `x` is a point of its own, `-` a filled gap. The days
// become 31 January, 1 and 2 February, so the first series lacks the middle one. Falling years
// stay falling, and the text `2024` meets the number. A day read twice keeps two places, of which
// the other series fills one. With one number in each, 3 stays before 1. In the last row nothing
// is filled.
test.each([
  ['days', ['2024-01-31', '2024-02-02'], ['2024-02-01'], 'x-x -x-'],
  ['dates', [new Date(1), new Date(3)], [new Date(2), new Date(3)], 'x-x -xx'],
  ['times of day', ['9:30', '11:00'], ['10:00'], 'x-x -x-'],
  ['falling years, once as texts', [2024, 2022], ['2024', '2023'], 'x-x xx-'],
  ['hours from 0, of which one is missing', [0, 1, 2], [0, 2], 'xxx x-x'],
  ['days of which one was read twice', [1, 2, 2, 3], [1, 2, 3], 'xxxx xx-x'],
  ['names without an order of their own', ['3/5', '11/5'], ['4/5', '11/5'], 'x-x -xx'],
  ['numbers, one in each', [3], [1], 'x- -x'],
  ['the names of the series', [2023, 2023], [2024], 'xx x'],
])('two series share an axis of %s', (_, first, second, places) => {
  const dataset = [first, second].map((names) => ({ data: names.map((name) => ({ name: name as string })) }));
  alignPoints(dataset);
  const rows = dataset.map((series) => pointsOf(series).map((point) => (isMissing(point) ? '-' : 'x')));
  expect(rows.map((row) => row.join('')).join(' ')).toBe(places);
});

// Sizes count from the decimal sign, and the last one repeats: `[3, 2]` gives one group of three
// and then pairs. A 0 ends the grouping and leaves the remaining digits in one piece.
test.each([
  [[3, 3], '1.234.567.890,5'],
  [[3, 2], '1.23.45.67.890,5'],
  [[3, 0], '1234567.890,5'],
])('numbers follow a culture with the groups %j', (groupSizes, text) => {
  current.locale.data = { numbers: { decimal: ',', group: '.', groupSizes } as never };
  expect(numberFormat(',')(1_234_567_890.5)).toBe(text);
});

test('a large figure is written out, and a sum of decimals rounded', () => {
  // Adding 0.1 a thousand times gives slightly less than 100, which must not show in the text.
  const sum = Array(1000)
    .fill(0.1)
    .reduce((total, each) => total + each, 0);
  expect([1_234_567_890_123, sum].map((value) => numberFormat(',')(value))).toEqual([
    '1,234,567,890,123',
    '100',
  ]);
});

test('the signs that a chart brings hold until the culture changes', () => {
  current.locale.data = {};
  setNumberLocale({ decimal: ',', thousands: "'", grouping: [3], currency: ['', ''] });
  expect(numberFormat(',')(1234.5)).toBe("1'234,5");
  // This object is as empty as the one before, but it is a new one, and that is enough to drop the
  // chart's signs.
  current.locale.data = {};
  expect(numberFormat(',')(1234.5)).toBe('1,234.5');
});

// Each size serves both as the size that picks the format and as the number that is written.
test('ticks are short at any size', () => {
  expect([5000, 25_000, 2e9, 4e30, 0.002, 0.0002].map((size) => tickFormat(size)(size))).toEqual([
    '5,000',
    '25k',
    '2G',
    '4e+30',
    '0.002',
    '2e-4',
  ]);
});

// Three times 33.33 is cut to 99, so one point is missing; six times 16.67 is cut to 96, so four
// are. Among equal remainders the first positions get them, as the sort is stable.
test.each([
  [3, [34, 33, 33]],
  [6, [17, 17, 17, 17, 16, 16]],
])('%i equal shares add up to 100', (count, rounded) => {
  expect(roundLargestRemainer(Array(count).fill(100 / count))).toEqual(rounded);
});

// The first row is cut to 10, 20 and 69; the missing point goes to 20.7, which has the largest
// remainder. In the last row only 3 and 1 count, out of a total of 4. A total of 0 gives 0 to each
// slice.
test.each([
  [
    [10.2, 20.7, 69.1],
    [10, 21, 69],
  ],
  [
    [0, 0],
    [0, 0],
  ],
  [
    [-5, 3, 1, null],
    [0, 75, 25, 0],
  ],
])('slices of %j have the shares %j', (values, shares) => {
  // Starting from -1 shows that even a share of 0 has really been written.
  const slices = values.map((value) => ({ value, percentRound: -1 }));
  writeShares(slices);
  expect(slices.map((slice) => slice.percentRound)).toEqual(shares);
});

test('negative values stack away from the positive ones', () => {
  const dataset = [3, -2, 1, -4].map((value) => ({ data: [{ value }] }));
  const spans = (isNormalized: boolean) =>
    stackEntries(dataset, isNormalized)
      .flat()
      .map(({ x0, x }) => [x0, x]);
  // Each pair is a start and a signed length, not an end: the 1 starts at 3, where the first
  // positive value stops, and the -4 starts at -2.
  expect(spans(false)).toEqual([
    [0, 3],
    [0, -2],
    [3, 1],
    [-2, -4],
  ]);
  // Normalized, each figure is divided by the sum of the absolute values, here 10.
  expect(spans(true)).toEqual([
    [0, 0.3],
    [0, -0.2],
    [0.3, 0.1],
    [-0.2, -0.4],
  ]);
});

// Each word is a series and each letter a point. `.x .x` marks the same point in both series,
// which is an entry in grouped columns but a single bar in stacked ones; there, the whole series
// of `.. xx` is the entry. Where a single bar is expected, it is the first marked one, with
// `group` as its series and `position` as its point. Without marks there is no result.
test.each([
  ['grouped columns', '.x .x', { entry: 1 }],
  ['grouped columns', '.. xx', { group: 1, position: 0 }],
  ['grouped columns', '.x xx', { group: 0, position: 1 }],
  ['grouped columns', 'x . .', { group: 0, position: 0 }],
  ['grouped columns', 'x x x', { entry: 0 }],
  ['grouped bars', '.x xx', { entry: 1 }],
  ['grouped bars', 'x . .', { group: 0, position: 0 }],
  ['stacked columns', '.. xx', { entry: 1 }],
  ['stacked columns', '.x .x', { group: 0, position: 1 }],
  ['stacked bars', '.. xx', { group: 1, position: 0 }],
  ['stacked bars', '.. ..', undefined],
])('%s with the marks "%s"', (kind, marks, expected) => {
  const dataset = marks
    .split(' ')
    .map((row) => ({ data: [...row].map((mark) => ({ selected: mark === 'x' })) }));
  const shape = {
    isSingle: false,
    isGrouped: kind.startsWith('grouped'),
    isHorizontal: kind.endsWith('bars'),
  };
  expect(markedBar(dataset, shape)).toEqual(expected);
});
