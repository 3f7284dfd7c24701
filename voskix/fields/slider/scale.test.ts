/*
 * Checks the slider's arithmetic with plain numbers and without a page: the values it starts from,
 * the steps and jumps of a handle, and the ticks with their colours.
 */
import { expect, test } from 'vitest';
import { colorAt, firstValue, jumpTo, stepFrom, ticksOf } from './scale';

const BOUNDS = { min: 10, max: 100 };

test.each([
  ['20,high', false, [20, 100]],
  ['low,30.7', true, [10, 30]],
  ['high', false, [55]],
  ['', false, [10]],
  [12.5, true, [12.5, 100]],
  [['12.5', 40], true, [12, 40]],
] as const)('the value %j (range: %s) starts as %j', (given, isRange, expected) =>
  expect(firstValue(given, BOUNDS, isRange)).toEqual(expected),
);

test('with steps of a fraction, a stored fraction is kept', () =>
  expect(firstValue('0.5', { min: 0, max: 1, step: 0.1 }, false)).toEqual([0.5]));

// In floating point, 3 times 0.1 is 0.30000000000000004, so the step from 0.2 also shows that
// results are cut to the increment's decimals.
test.each([
  [stepFrom, 42, 5, 1, 47],
  [stepFrom, 42.5, 5, -1, 40],
  [stepFrom, 1.5, 0.5, -1, 1],
  [stepFrom, 0.2, 0.1, 1, 0.3],
  [stepFrom, -2.5, 1, -1, -3],
  [jumpTo, 41, 5, 1, 45],
  [jumpTo, 40, 5, -1, 40],
  [jumpTo, 41.4, 0, 1, 41],
] as const)('%o: %d by %d in direction %d is %d', (move, from, increment, direction, to) =>
  expect(move(from, increment, direction)).toBe(to),
);

test('ticks begin and end at the bounds, and the last one reached gives the colour', () => {
  const given = [{ value: 100, color: 'odd' }, { color: 'poor' }, { value: 50, color: 'good' }];
  const ticks = ticksOf(given, BOUNDS);
  expect(ticks.map((tick) => tick.value)).toEqual([10, 50, 100]);
  // At 49 the start tick at 10 is the only one reached, and it has no colour. "odd" is no grade,
  // so it ends at the default of the dark palette.
  const colors = [colorAt(ticks, 49), colorAt(ticks, 50, 'contrast'), colorAt(ticks, 100, 'dark')];
  expect(colors).toEqual([undefined, '#76b051', '#ffffff']);
});
