/*
 * Checks helpers that turn values into other values: numbers, texts, colours, dates, the browser's
 * description of itself and the warnings about old names. Most tests are tables that compare a
 * result with a fixed one, and the colour test also goes there and back. Dates are built from
 * local parts, so the expectations don't depend on the time zone of the machine.
 */
import { expect, test, vi } from 'vitest';
import { colorUtils } from './colors';
import { dateUtils } from './dates';
import { deprecateMethod, warnAboutDeprecation } from './deprecation';
import { readEnvironment } from './Environment';
import { math, numberUtils, roundToIncrement } from './numbers';
import { stringUtils } from './strings';

const { rgbToHsl, hslToRgb, getContrastColor } = colorUtils;

// The results are worked out while the table is built, so an error in one helper stops the file
// from loading instead of failing its own row. Helpers passed straight to `map` also get the index
// as a second argument and must ignore it. For decimals, 1.5e-7 has eight: seven from the exponent
// and one of its own. 0.31 must give exactly 0.3, although 3 * 0.1 is 0.30000000000000004.
test.each<[string, unknown, unknown]>([
  ['decimals', [1.25, 3, 1e-7, 1.5e-7, 1e21].map(numberUtils.decimalPlaces), [2, 0, 7, 8, 0]],
  [
    'increments',
    [roundToIncrement(0.31, 0.1), roundToIncrement(7, 5), roundToIncrement(7.3, 0), roundToIncrement(7.3)],
    [0.3, 5, 7.3, 7.3],
  ],
  ['frames', [400, 0, 3].map(math.convertDelayToFPS), [24, 1, 1]],
  ['day key', stringUtils.padDate(2024, 0, 9), '20240109'],
  ['literal pattern', new RegExp(stringUtils.escapeRegExp('a.b*(c)[d]\\')).test('a.b*(c)[d]\\'), true],
  ['markup or text', ['<b>x</b>', 'a < b > c', 'x'].map(stringUtils.containsHTML), [true, false, false]],
  [
    'layout between tags',
    stringUtils.stripWhitespace('\n <ul>\n  <li>a <b>b</b> <i>c</i></li>\n</ul>\n'),
    '<ul><li>a <b>b</b> <i>c</i></li></ul>',
  ],
  ['spliced text', stringUtils.splice('abcd', 1, 2, 'X'), 'aXd'],
])('%s', (_, result, expected) => {
  expect(result).toEqual(expected);
});

test('every colour survives the way to hue, saturation, lightness and back', () => {
  expect(rgbToHsl(255, 0, 0)).toEqual({ h: 0, s: 100, l: 50 });
  expect(hslToRgb({ h: 240, s: 100, l: 50 })).toEqual({ r: 0, g: 0, b: 255 });
  // The list has short and long notation, and greys, whose hue is undefined since their channels
  // are equal. Up to two steps of 255 may be lost on the way.
  for (const hex of ['#0066d4', '#2578a9', '#fff', '#000', '#e84f4f', '#80ce4d', '#808080']) {
    const { r, g, b } = colorUtils.hexToRgb(hex);
    const back = hslToRgb(rgbToHsl(r, g, b));
    for (const [channel, value] of Object.entries({ r, g, b }))
      expect(Math.abs(back[channel as 'r'] - value), `${hex} ${channel}`).toBeLessThanOrEqual(2);
  }
});

test('text colours and shades, also without a colour', () => {
  expect(['#0066d4', '#ffff00', undefined].map(getContrastColor)).toEqual(['white', 'black', 'white']);
  // The factor comes as text and is added to 1: 102 * 1.3 is 132.6, rounded to 133 (85 in hex),
  // and 212 * 1.3 is beyond 255 and is held there.
  expect(colorUtils.getLuminousColorShade('#0066d4', '0.3')).toBe('#0085ff');
  expect(colorUtils.getLuminousColorShade(undefined, '-0.3')).toBe('#000000');
  expect(colorUtils.hexToRgba('#0066d4', 0.5)).toBe('rgba(0, 102, 212, 0.5)');
});

test('weeks, months and days of the calendar', () => {
  // Months count from 0, so this is 6 March. The second argument of the week methods is the first
  // weekday, here Monday, and the time of day is kept. Sunday 3 March therefore belongs to the
  // week that began on 26 February, not to the one that follows.
  const wednesday = new Date(2024, 2, 6, 14);
  expect(dateUtils.firstDayOfWeek(wednesday, 1)).toEqual(new Date(2024, 2, 4, 14));
  expect(dateUtils.lastDayOfWeek(wednesday, 1)).toEqual(new Date(2024, 2, 10, 14));
  expect(dateUtils.firstDayOfWeek(new Date(2024, 2, 3), 1)).toEqual(new Date(2024, 1, 26));
  // Counts calendar months and ignores the days: November to March is 4, though little more than
  // three months have passed.
  expect(dateUtils.monthDiff(new Date(2023, 10, 30), wednesday)).toBe(4);
  expect(dateUtils.add(new Date(2024, 2, 30, 2, 30), 1)).toEqual(new Date(2024, 2, 31, 2, 30));
  // The second number is 0 for the morning and 1 for the afternoon, so 12 becomes 0 or stays 12.
  // With -1 the hour is already on the 24-hour clock.
  expect(
    [
      [12, 0],
      [12, 1],
      [3, 1],
      [15, -1],
    ].map(([hour = 0, half = 0]) => dateUtils.hoursTo24(hour, half)),
  ).toEqual([0, 12, 15, 15]);
});

// The agents contain each other's names: Edge also says Chrome and Safari, and Chrome says Safari,
// so the order of the checks matters. A tablet may call itself a Macintosh and is told apart by
// its touch points, while a Windows computer with a touch screen must not count as mobile.
test.each([
  [
    'Mozilla/5.0 (Linux; Android 14; Pixel 8) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/131.0.0.0 Mobile Safari/537.36',
    0,
    'Chrome 131.0.0.0',
    'Android 14',
    true,
  ],
  [
    'Mozilla/5.0 (iPhone; CPU iPhone OS 17_5 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.5 Mobile/15E148 Safari/604.1',
    5,
    'Safari 17.5',
    'iOS 17.5',
    true,
  ],
  [
    'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.5 Safari/605.1.15',
    5,
    'Safari 17.5',
    'iOS',
    true,
  ],
  [
    'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/131.0.0.0 Safari/537.36 Edg/131.0.0.0',
    10,
    'Microsoft Edge 131.0.0.0',
    'Windows 10.0',
    false,
  ],
])('%s', (agent, touchPoints, browser, system, isMobile) => {
  const { devicespecs } = readEnvironment(agent, touchPoints);
  expect(devicespecs).toMatchObject({ browserVersionName: browser, os: system, isMobile });
});

test('old names work and warn', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  // Needs its name, since the warning takes "close" from the function itself. Adding to `this`
  // shows that the wrapper passes on both the receiver and the argument.
  function close(this: number, by: number) {
    return this + by;
  }
  expect(deprecateMethod(close, 'hide').call(1, 2)).toBe(3);
  warnAboutDeprecation('state', 'pagingInfo', 'Pager');
  expect(warn.mock.calls.flat()).toEqual([
    'JOV Enterprise: "hide" is deprecated. Please use "close()" instead.',
    'JOV Enterprise (Pager): "pagingInfo" is deprecated. Please use "state" instead.',
  ]);
});
