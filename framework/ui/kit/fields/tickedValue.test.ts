/*
 * Checks how a stored value is read and what a tap writes in its place.
 */
import { expect, test } from 'vitest';
import { isTicked, tickedValue } from './tickedValue';

// The old value picks the form: null converts to 0 and gives 1, undefined to NaN and gives true.
test.each<[value: unknown, isOn: boolean, next: number | boolean, controlName?: string]>([
  [1, true, 0],
  ['1', true, 0],
  [true, true, 0],
  [0, false, 1],
  [null, false, 1],
  [undefined, false, true],
  ['true', false, true],
  [0, true, 8, 'Service.WarrantyCheck'],
  [8, false, 0, 'Service.WarrantyCheck'],
])('%s is ticked: %s, and a tap makes it %s', (value, isOn, next, controlName) => {
  expect(isTicked(value, controlName)).toBe(isOn);
  expect(tickedValue(!isOn, value, controlName)).toBe(next);
});
