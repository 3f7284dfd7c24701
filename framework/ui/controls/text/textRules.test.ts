/*
 * Pins what maxLengthOf falls back to when rules name no length: 255 for one line, no limit for
 * several.
 */
import { expect, test } from 'vitest';
import { maxLengthOf } from './textRules';

test.each([
  ['a single line is cut at the usual length', false, 255],
  ['a longer text of several lines stays whole', true, undefined],
])('with rules that name no length, %s', (_, isMultiline, length) => {
  const field = { controlName: 'Notes.Text', userDefinedData: {}, isMultiline };
  expect(maxLengthOf(field)).toBe(length);
});
