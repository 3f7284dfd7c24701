/*
 * Takes typed texts through the stages of a box: what it keeps of them, what it reports and why
 * that may be refused, what it makes of them on leaving, and what the validators add. The
 * functions under test keep no state of their own, but numbers are read by the locale in the
 * shared `regional` object, which a case sets and `afterEach` puts back.
 */
import { afterEach, expect, test } from 'vitest';
import { regional } from '../../../../common/facts/regional';
import { TextboxValueHandler } from '../../../../common/validation/TextboxValueHandler';
import {
  faultOfNumber,
  keptText,
  reportedText,
  settledText,
  shownText,
  steppedText,
  type TextRules,
  textError,
} from './textRules';

const speak = (serverLocale: string) => Object.assign(regional, { useDeviceLocale: false, serverLocale });
afterEach(() => void speak('en-US'));

const number: TextRules = { type: 'number' };
const days: TextRules = { type: 'number', minValue: 1, maxValue: 30, allowDecimal: false };

// `before` decides what is cut. From "abcd" to "abXYcd" with room for 5, the "cd" behind the caret
// matches and stays, so "abX" + "cd" is left and the Y goes. "acdef" is longer than 3 but shorter
// than its former 6, so it stays whole. A number is not cut at `maxLength`; `faultOfNumber`
// refuses it instead.
test.each<[typed: string, kept: string, rules: TextRules, before?: string]>([
  ['1.2.3', '1.2.3', number], // refused when the box is left, and never 1.23
  ['45', '30', days],
  ['', '', days],
  ['a-1 b', 'a1b', { type: 'alphanumeric' }],
  ['abcdef', 'abc', { maxLength: 3 }],
  ['acdef', 'acdef', { maxLength: 3 }, 'abcdef'],
  ['abXYcd', 'abXcd', { maxLength: 5 }, 'abcd'],
  ['123456', '123456', { ...number, maxLength: 3 }],
])('of "%s" the box keeps "%s"', (typed, kept, rules, before) => {
  expect(keptText(typed, rules, before)).toBe(kept);
});

const NO_NUMBER = 'Please specify a valid number';
const TOO_FINE = 'Invalid input value. Too many decimals.';
type Typed = [typed: string, locale: string, reported: string, fault: string | undefined, rules: TextRules];
// The same text can mean two numbers: "1,500" is 1.500 in German, with its zeros kept, and 1500 in
// English. A limit on quantity decimals makes a number box even without a type, but a `char`
// column lifts that limit, so its case needs the type as well.
test.each<Typed>([
  ['1,500', 'de-DE', '1.500', undefined, number],
  ['1,500', 'en-US', '1500', undefined, number],
  ['1.250,5', 'de-DE', '1250.5', undefined, number],
  ['1,250.5', 'en-US', '1250.5', undefined, number],
  ['-1,234,567.5', 'en-US', '-1234567.5', undefined, number],
  ['12345.678', 'de-DE', '12345.678', undefined, number],
  ...['fr-FR', 'sv-SE', 'nb-NO', 'fi-FI', 'pl-PL', 'cs-CZ', 'de-CH'].map(
    (locale): Typed => ['2.375', locale, '2.375', undefined, number],
  ),
  ['12 375,5', 'fr-FR', '12375.5', undefined, number],
  ["12'375.5", 'de-CH', '12375.5', undefined, number],
  ['12,5', 'en-US', '12.5', undefined, number],
  ['0,125', 'en-US', '0.125', undefined, number],
  ['.5', 'en-US', '0.5', undefined, number],
  ['007', 'en-US', '7', undefined, number],
  ['1e5', 'en-US', '1e5', NO_NUMBER, number],
  ['1:30', 'en-US', '1:30', NO_NUMBER, number],
  ['12 pcs', 'en-US', '12 pcs', NO_NUMBER, number],
  ['-', 'en-US', '-', NO_NUMBER, number],
  ['1,25', 'en-US', '1.25', TOO_FINE, { numberOfQuantityDecimals: 1 }],
  ['1,25', 'en-US', '1.25', undefined, { ...number, numberOfQuantityDecimals: 1, columnDbType: 'char' }],
  ['1,5', 'en-US', '1.5', TOO_FINE, days],
  ['-1', 'en-US', '-1', 'Negative numbers are not allowed', { ...number, allowNegative: false }],
  ['12345678901234567', 'en-US', '12345678901234567', 'At most 15 digits are allowed', number],
  ['1234', 'en-US', '1234', 'At most 3 digits are allowed', { ...number, maxLength: 3 }],
])('%s typed in %s is reported as %s (%s)', (typed, locale, reported, fault, rules) => {
  speak(locale);
  expect([reportedText(typed, rules), faultOfNumber(reported, rules)]).toEqual([reported, fault]);
  // What the box shows for an accepted number must be read back as that same number in the same
  // locale.
  if (!fault) expect(reportedText(shownText(reported, rules), rules)).toBe(reported);
});

test('a number too small is corrected when the box is left, and so is an empty box', () => {
  const low = { ...days, minValue: 10 };
  // An empty text counts as 0 and so rises to 10, while "5 d" gives NaN, which is not below any
  // bound, and stays to be refused.
  expect(['2', '', '12', '5 d'].map((text) => settledText(text, low))).toEqual(['10', '10', '12', '5 d']);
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
  // No quantity decimals are set, so the test of the type lets 1.55 pass and the message comes
  // from the validator.
  expect(textError('1.55', rules)).toMatchObject({ message: 'Invalid input value. Too many decimals.' });
  expect(textError('', { ...rules, allowNull: true })).toMatchObject({ message: "Can't be blank" });
  // The fault of the number returns first, so no validator sees this text.
  expect(textError('-', { ...rules, allowNull: true })).toMatchObject({ message: NO_NUMBER });
});
