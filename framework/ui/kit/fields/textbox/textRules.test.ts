import { expect, test, vi } from 'vitest';
import { TextboxValueHandler } from '../../../../common/validation/TextboxValueHandler';
import { isCommaDecimalSign } from './decimalSign';
import { keptText, reportedText, settledText, steppedText, type TextRules, textError } from './textRules';

vi.mock('./decimalSign', () => ({ isCommaDecimalSign: vi.fn(() => false) }));

const number: TextRules = { type: 'number' };
const days: TextRules = { type: 'number', minValue: 1, maxValue: 30, allowDecimal: false };

test.each<[typed: string, before: string, kept: string, rules: TextRules]>([
  ['1.2.3', '12.3', '12.3', number], // would be ten times less
  ['.', '', '0.', number], // or the next digit would take the zero's place
  ['-,', '-', '-.', number],
  ['.5', '1.5', '.5', number],
  ['.5', '.', '.', days],
  ['05', '0', '5', number],
  ['-', '', '-', number],
  ['-1a', '-1', '-1', number],
  ['-1', '', '1', { type: 'number', allowNegative: false }],
  ['1.256', '1.25', '1.25', { numberOfQuantityDecimals: 2 }],
  ['1.256', '1.25', '1.256', { numberOfQuantityDecimals: 2, columnDbType: 'char' }],
  ['45', '4', '30', days],
  ['', '7', '', days],
  ['1.5', '', '1.', days],
  ['a-1 b', '', 'a1b', { type: 'alphanumeric' }],
  ['abcdef', '', 'abc', { maxLength: 3 }],
])('%s typed over "%s" leaves "%s"', (typed, before, kept, rules) => {
  expect(keptText(typed, before, rules)).toBe(kept);
});

test.each<[keys: string, decimalSign: string, value: string, rules: TextRules]>([
  ['1,500', ',', '1.500', number],
  ['1,500', '.', '1500', number],
  ['1,500', '.', '1500', { numberOfQuantityDecimals: 1 }],
  ['1,500', '.', '1500', { ...number, allowDecimal: false }],
  ['-1,234,567.5', '.', '-1234567.5', number],
  ['12,5', '.', '12.5', number],
  ['0,125', '.', '0.125', number],
  ['1,25', '.', '1.2', { numberOfQuantityDecimals: 1 }],
  ['1,5', '.', '1', days],
  ['1,500', '.', '30', days],
])('%s typed where the decimal sign is "%s" gives %s', (keys, decimalSign, value, rules) => {
  vi.mocked(isCommaDecimalSign).mockReturnValue(decimalSign === ',');
  const shown = [...keys].reduce((before, key) => keptText(before + key, before, rules), '');
  expect([reportedText(shown, rules), settledText(shown, rules)]).toEqual([value, value]);
});

test('a number too small is corrected when the box is left, and so is an empty box', () => {
  const low = { ...days, minValue: 10 };
  expect(['2', '', '12'].map((text) => settledText(text, low))).toEqual(['10', '10', '12']);
  expect([steppedText('30', 1, days), steppedText('1', -1, days), steppedText('', 1, days)]).toEqual([
    '30',
    '1',
    '1',
  ]);
});

test('validators speak after the test of the type, and learn of a text that is no number', () => {
  const { validateNullOrEmpty, validateMaxNoDecimalValue } = TextboxValueHandler;
  const rules: TextRules = {
    ...number,
    noOfDecimals: 1,
    valueValidators: [validateNullOrEmpty, validateMaxNoDecimalValue],
  };
  expect(textError('', rules)).toBe(false);
  expect(textError('1.5', rules)).toBeNull();
  expect(textError('1.55', rules)).toMatchObject({ message: 'Invalid input value. Too many decimals.' });
  expect(textError('', { ...rules, allowNull: true })).toMatchObject({ message: "Can't be blank" });
  expect(textError('-', { ...rules, allowNull: true })).toMatchObject({
    message: 'Please specify a valid number',
  });
  expect(reportedText('-', rules)).toBe('');
});
