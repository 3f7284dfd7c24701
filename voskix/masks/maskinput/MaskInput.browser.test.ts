/*
 * Runs masked fields in a real browser, where the keys, the caret and the `input` events are the
 * browser's own. It covers fields of the type "number", corrections in the middle of a text,
 * digits of other scripts, and pasted texts that do not fit their pattern. Each case builds its
 * own field and removes it again.
 */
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
  // Such a field reports no caret (`selectionStart` is null), so the edit has to be found by
  // comparing the old text with the new one.
  const field = $('<input type="number">').appendTo('body').mask({ process: 'number', patternOptions });
  await userEvent.type(field[0] as HTMLElement, keys);
  expect(field.val()).toBe(text);
  field.remove();
});

// Separators count as a stop for the caret: in "1,234" with the caret behind the 1, the first
// Delete meets the comma and the second takes the 2, which leaves "134".
test.each([
  ['number', {}, '05', '5'],
  ['number', {}, '07.5', '7.5'],
  ['number', {}, '1.5{Backspace}7', '1.7'],
  ['number', { suffix: ' €' }, '12.5{Backspace}7', '12.7 €'],
  ['number', { requireDecimal: true }, '12.5', '12.5'],
  ['date', { format: 'M/d/yyyy' }, '1/3{Backspace}2/2024', '1/2/2024'],
  ['number', { allowThousandsSeparator: true }, '1234{Home}{ArrowRight}{Delete}{Delete}', '134'],
  ['number', { allowThousandsSeparator: true }, '1000{Home}{Delete}2', '2,000'],
  ['number', { prefix: '$' }, '1000{Home}{Delete}2', '$2000'],
  ['number', { allowThousandsSeparator: true }, '250{Home}3{ArrowRight}{Backspace}', '250'],
  ['date', { format: 'M/d/yyyy' }, '3/19/2026{Home}{ArrowRight}{Delete}{Delete}', '3/19/2026'],
  ['date', { format: 'M/d/yyyy' }, '٣/١٩/۲۰۲۶', '3/19/2026'],
  ['number', { allowThousandsSeparator: true }, '۱۲۳۴', '1,234'],
  ['number', { allowThousandsSeparator: true }, '١٢٣٤٫٥', '1,234.5'],
  ['number', {}, '1234{Home}{Shift>}{ArrowRight}{/Shift}۱۹', '19234'],
] as const)('a %s with %o that is typed %s is %s', async (process, patternOptions, keys, text) => {
  const field = $('<input>').appendTo('body').mask({ process, patternOptions }).trigger('focus');
  await userEvent.keyboard(keys);
  expect(field.val()).toBe(text);
  field.remove();
});

test.each([
  ['(###) ###-####', '+1 555 123 4567'],
  ['##/##', '12/2026'],
])('%s takes no part of a pasted %s', (pattern, text) => {
  const field = $('<input>').appendTo('body').mask({ pattern }).trigger('focus');
  // The text arrives as one edit. Eleven digits do not fit ten slots, and a part of them would be
  // another number, so the field stays empty.
  document.execCommand('insertText', false, text);
  expect(field.val()).toBe('');
  field.remove();
});
