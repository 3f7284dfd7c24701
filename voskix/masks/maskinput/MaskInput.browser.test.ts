import $ from 'jquery';
import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import './MaskInput';

test.each([
  ['1234.567', '123.56', 2],
  ['-7.5', '-7.5', 2],
  ['12.5', '12', 0],
])('a field of the type "number" that is typed %s holds %s', async (keys, text, decimalLimit) => {
  const patternOptions = { integerLimit: 3, decimalLimit, allowNegative: true };
  const field = $('<input type="number">').appendTo('body').mask({ process: 'number', patternOptions });
  await userEvent.type(field[0] as HTMLElement, keys);
  expect(field.val()).toBe(text);
  field.remove();
});
