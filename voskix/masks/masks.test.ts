/*
 * Drives the number, range and date masks through the MaskAPI engine without a page field. The
 * helper `type` replays keys one by one, feeding each result back in as the previous text, and
 * returns the final text with "|" at the caret. The tests about typing, open slots and caret traps
 * go through it, while those for whole texts, masks that cannot be and pipes call `process`
 * directly, since there only the result of a single pass matters.
 */
import { expect, test } from 'vitest';
import { CARET_TRAP, type PatternFunction, type PatternOptions } from './constants';
import { autocorrectedDatePipe, dateMask, rangeDateMask } from './dateMask';
import { MaskAPI, type MaskApiSettings, type MaskOptions } from './MaskAPI';
import { numberMask } from './numberMask';
import { adjustRangeNumber, rangeNumberMask } from './rangeNumberMask';

const D = /\d/;

/** A field of one line that is typed into: "<" deletes, "^" goes to the start, all else is typed. */
function type(keys: string, settings: MaskApiSettings, options: MaskOptions = {}): string {
  const engine = new MaskAPI().configure(settings);
  let [text, placeholder, caret] = ['', '', 0];
  for (const key of keys) {
    if (key === '^') {
      caret = 0;
      continue;
    }
    // "<" leaves out the character in front of the caret: from "12.3|" it makes "12.", and the
    // mask then also drops the point, so the table expects "12|".
    const before = text.slice(0, key === '<' ? caret - 1 : caret) + (key === '<' ? '' : key);
    const raw = before + text.slice(caret);
    const adjusted = adjustRangeNumber(
      raw,
      {
        guide: false,
        ...options,
        previousMaskResult: text,
        selection: { start: before.length, end: before.length },
      },
      { settings: { process: settings.pattern === rangeNumberMask ? 'rangeNumber' : '' } },
    );
    const result = engine.process(adjusted.rawValue, adjusted.opts);
    // A pipe's text goes before the mask's own. With `??` an empty result counts as a result, so a
    // field can become empty and does not fall back to the raw text.
    const conformed = result.pipedValue ?? result.conformedValue ?? raw;
    // The caret is worked out while `text` and `placeholder` still hold the state before this key,
    // so this has to come before both are replaced below.
    caret = engine.adjustCaretPosition({
      ...result,
      conformedValue: conformed,
      previousMaskResult: text,
      previousPlaceholder: placeholder,
      rawValue: adjusted.rawValue,
    });
    [text, placeholder] = [conformed, result.placeholder ?? ''];
  }
  return `${text.slice(0, caret)}|${text.slice(caret)}`;
}

const quantity: PatternOptions = { allowDecimal: true, decimalLimit: 2, integerLimit: 5 };
const money: PatternOptions = { prefix: '$', allowThousandsSeparator: true };

// With two decimals "1,50" may still be a fraction, but a third digit has no room, so "1,500" ends
// as 1500.
test.each<[keys: string, text: string, pattern: PatternFunction, options?: PatternOptions]>([
  ['1234567', '12345|', numberMask, quantity],
  ['12345.678', '12345.67|', numberMask, quantity],
  ['.5', '0.5|', numberMask, quantity],
  ['12a3', '123|', numberMask, quantity],
  ['-5', '5|', numberMask, quantity],
  ['12.3<', '12|', numberMask, quantity],
  ['1234^9', '9|1234', numberMask, quantity],
  ['-5', '-5|', numberMask, { ...quantity, allowNegative: true }],
  ['05', '5|', numberMask, quantity],
  ['12.3.4', '12.34|', numberMask, quantity],
  [',5', '0,5|', numberMask, quantity],
  ['-,5', '-,5|', numberMask, { ...quantity, allowNegative: true }],
  ['-.5', '-.5|', numberMask, { ...quantity, allowNegative: true }],
  ['1,5', '1,5|', numberMask, quantity],
  ['1,500', '1500|', numberMask, quantity],
  ['12.5', '12.|', numberMask, { allowDecimal: false }],
  ['12345,6', '$12345,6|', numberMask, money],
  ['1,234,567', '$1,234,567|', numberMask, money],
  ['1234<', '$123|', numberMask, money],
  ['12345', '$12,345|', numberMask, money],
  ['5', '5|/', dateMask, { format: 'M/d/yyyy' }],
  ['5/1/2026', '5/1/2026|', dateMask, { format: 'M/d/yyyy' }],
  ['12312026', '12/31/2026|', dateMask, { format: 'M/d/yyyy' }],
  ['930xp', '9:30 p|', dateMask, { format: 'h:mm a' }],
  ['9:15', '9:15|', dateMask, { format: 'HH:mm' }],
  ['12)30)', '(12)-(30)|', rangeNumberMask, {}],
  ['12312026', '12/31/2026| - ', rangeDateMask, { format: 'M/d/yyyy', delimeter: ' - ' }],
])('typing %s gives %s', (keys, text, pattern, patternOptions) => {
  expect(type(keys, { pattern, patternOptions })).toBe(text);
});

// No previous text is given here, so nothing tells which sign came first: "12.3.4" is read as
// 123.4, whereas typed key by key it gives 12.34. Decimals beyond the limit are cut, not rounded.
test.each<[raw: string, text: string]>([
  ['', ''],
  ['.', '0.'],
  ['12.345', '12.34'],
  ['12.3.4', '123.4'],
  ['05', '5'],
  ['00123.40', '123.40'],
  ['1,234.5', '1234.5'],
  ['1.234,5', '1234,5'],
])('the whole text "%s" becomes "%s"', (raw, text) => {
  const engine = new MaskAPI().configure({ pattern: numberMask, patternOptions: quantity });
  expect(engine.process(raw, { guide: false }).conformedValue).toBe(text);
});

test('open slots can be shown, and kept in their places', () => {
  const pattern = [D, D, '/', D, D];
  expect(type('1', { pattern }, { guide: true })).toBe('1|_/__');
  const kept = { guide: true, keepCharacterPositions: true };
  // With positions kept, a 9 in front of the full "12/34" has no slot and changes nothing, not
  // even the caret.
  expect(type('1234^9', { pattern }, kept)).toBe('|12/34');
  // Two deletions leave "12/__", and the 5 fills the first open slot without moving the second.
  expect(type('1234<<5', { pattern }, kept)).toBe('12/5|_');
});

test('the caret stops at a trap, and the next digit goes behind the literal', () => {
  const pattern = () => [D, D, CARET_TRAP, '/', CARET_TRAP, D, D];
  // The slash is written as soon as the second digit is there, but the trap holds the caret in
  // front of it.
  expect(type('12', { pattern })).toBe('12|/');
  expect(type('123', { pattern })).toBe('12/3|');
});

test('a mask that cannot be, or a pipe that refuses, leaves the field as it was', () => {
  // "_" also marks an open slot, so it cannot be a literal of the mask as well.
  const clash = new MaskAPI().configure({ pattern: ['_', D] });
  expect(clash.process('1')).toMatchObject({ maskResult: false, originalValue: '1' });
  const refusing = new MaskAPI().configure({ pattern: [D, D] });
  const options = { previousMaskResult: '1', pipe: () => Promise.reject() as never };
  // A pipe that returns false brings back the previous text "1", not the "12" that the mask would
  // allow.
  expect(refusing.process('12', { ...options, pipe: () => false })).toMatchObject({ pipedValue: '1' });
});

test('the date pipe completes a month and refuses one that does not exist', () => {
  const engine = new MaskAPI().configure({ pattern: [D, D, '/', D, D] });
  const pipe = (text: string) =>
    autocorrectedDatePipe(engine.process(text, { guide: false }), { dateFormat: 'MM/dd' });
  // No month begins with 4, so a 0 is put in front, and index 0 reports the added character.
  expect(pipe('4')).toEqual({ value: '04', characterIndexes: [0] });
  expect(pipe('13')).toBe(false);
});
