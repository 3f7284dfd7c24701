/*
 * Pins the edge cases of `StringUtils` and `ParseUtils` in tables: what counts as empty, what
 * counts as a number, and how texts are put together.
 */
import { expect, test } from 'vitest';
import { ParseUtils } from './ParseUtils';
import { StringUtils } from './StringUtils';

// 0 and a blank are values, while false is empty. A date has no keys of its own, yet must not pass
// for an empty object.
test.each([
  [undefined, true],
  ['', true],
  [[], true],
  [{}, true],
  [false, true],
  ['null', true],
  ['Undefined', true],
  [0, false],
  [' ', false],
  [new Date(0), false],
  [{ a: 0 }, false],
])('%j is empty: %j', (value, isEmpty) => {
  expect(StringUtils.isNullOrEmptyOrNULLString(value)).toBe(isEmpty);
});

// Whole numbers are cut towards zero, so -3.5 gives -3. For -0.5 the result must be 0, since
// `toEqual` tells it from -0.
test.each([
  ['-3.5', -3.5, -3],
  ['12.', 12, 12],
  ['.5', 0.5, 0],
  [' 7 ', 7, 7],
  ['1e3', 1000, 1000],
  [-0.5, -0.5, 0],
])('%j is a number', (value, number, whole) => {
  expect(StringUtils.isNumeric(value)).toBe(true);
  expect([ParseUtils.parseFloat(value), ParseUtils.parseInt(value)]).toEqual([number, whole]);
});

test.each([
  ['', 0],
  ['-', 0],
  ['abc', 0],
  ['1,5', 1],
  ['12 h', 12],
  [undefined, 0],
  [Number.NaN, 0],
])('%j is none, and begins with %d', (value, start) => {
  expect(StringUtils.isNumeric(value)).toBe(false);
  expect(ParseUtils.parseFloat(value)).toBe(start);
  expect(ParseUtils.parseWithDefault(value, null)).toBeNull();
});

test('a number is held within its bounds, an emptied field stays empty', () => {
  const parse = (text: string) => ParseUtils.parseWithBoundaries(text, ParseUtils.parseInt, 1, 30);
  expect(['0', '12', '31', '', 'x'].map(parse)).toEqual([1, 12, 30, undefined, undefined]);
});

test('what is put into a text is not searched for places again', () => {
  // The "{1}" that comes in as a value stays as it is, and "{2}", which has no value, vanishes.
  expect(StringUtils.getCompositeString('{1}, {0}{2}', ['{1}', 'a'])).toBe('a, {1}');
});

test.each([
  [[], ''],
  [['a'], 'a'],
  [['a', 'b'], 'a and b'],
  [['a', 'b', 'c'], 'a, b, and c'],
])('%j joined', (texts, joined) => {
  expect(StringUtils.joinInOxfordComma(texts, 'and')).toBe(joined);
});

// The exponent shifts the count: 1e-7 has 0 + 7 places, "1.5e1" has 1 - 1.
test.each([
  [1.5, 1],
  ['1.50', 2],
  [1e-7, 7],
  ['1.5e1', 0],
  [12, 0],
])('%j has %d decimal places', (value, places) => {
  expect(StringUtils.decimalPlaces(value)).toBe(places);
});

test('languages by their English names', async () => {
  // The last code is no valid tag, so `Intl` throws and the code itself comes back.
  const codes = ['de-AT', 'sv_SE', 'zh-TW', '??'];
  const names = await Promise.all(codes.map(StringUtils.localeToString));
  expect(names).toEqual(['German', 'Swedish', 'Chinese (Traditional)', '??']);
});
