/*
 * Checks for each culture that dates, ranges and numbers written by `Locale` come through a mask
 * unchanged in meaning. A text is formatted, put into a fresh field by `entered`, and then
 * compared as text or parsed back. The culture is state of the whole page, so it has to be set
 * before anything is formatted or masked. The table at the end covers a typed comma, whose meaning
 * depends on culture and options.
 */
import $ from 'jquery';
import { beforeEach, describe, expect, test } from 'vitest';
import { Locale } from '../locale/Locale';
import type { DateParts } from '../locale/state';
import { cultureNames, inCulture } from '../testing/cultures';
import { insert } from '../testing/typing';
import { MaskInput } from './maskinput/MaskInput';

type Settings = ConstructorParameters<typeof MaskInput>[1];

/** What a masked field holds after these pieces were put in at its caret: one for a paste, many for typing. */
function entered(pieces: Iterable<string>, settings: Settings): string {
  const input = $<HTMLInputElement>('<input>').appendTo('body')[0] as HTMLInputElement;
  new MaskInput(input, settings);
  input.focus();
  // A string is iterable by character, so `entered(text, …)` types key by key, while
  // `entered([text], …)` inserts everything in one edit.
  for (const data of pieces) insert(input, data);
  $(input).remove();
  return input.value;
}

/** Every month and weekday, with days and hours of one digit and of two, before noon and after. */
const DATES = Array.from(
  { length: 12 },
  (_, month) =>
    new Date(2024, month, [1, 5, 28, 13, 3, 30, 9, 20, 2, 31, 10, 25][month], month * 2 + (month % 2), 7, 8),
);

describe.each(cultureNames)('what %s writes passes its mask and is read back', (name) => {
  beforeEach(() => inCulture(name));
  const inCalendar = (date: Date) =>
    Locale.isIslamic() ? (Locale.gregorianToUmalqura(date) as DateParts) : date;

  test('dates and times', () => {
    const { dateFormat: formats, timeFormat } = Locale.calendar();
    const { short, medium, long, full, year, datetime, timestamp } = formats;
    // Formats that are spelled alike in a culture run only once.
    for (const format of new Set([short, medium, long, full, year, datetime, timestamp, timeFormat]))
      for (const date of DATES) {
        const text = Locale.formatDate(inCalendar(date), format) ?? '';
        const settings = { process: 'date', keepCharacterPositions: true, patternOptions: { format } };
        const pasted = entered([text], settings);
        expect.soft(pasted, `pasted as ${format}`).toBe(text);
        // Typing costs one edit per character, so only January, June and November (months 0, 5 and
        // 10) are typed as well.
        if (date.getMonth() % 5 === 0) expect.soft(entered(text, settings), `typed as ${format}`).toBe(text);
        // A format may leave out the time or the day, so the parsed date is written again and the
        // texts are compared, not the dates.
        expect(Locale.formatDate(Locale.parseDate(pasted, format), format)).toBe(text);
      }
  });

  test('a range of dates', () => {
    const format = Locale.calendar().dateFormat.short;
    // Dropping the second of three dates leaves 1 January and 28 March: one day of one digit and
    // one of two.
    const text = DATES.slice(0, 3)
      .toSpliced(1, 1)
      .map((date) => Locale.formatDate(inCalendar(date), format))
      .join(' - ');
    expect(entered([text], { process: 'rangeDate', patternOptions: { format, delimeter: ' - ' } })).toBe(
      text,
    );
  });

  test('numbers, money and per cent', () => {
    const patternOptions = { allowNegative: true, allowThousandsSeparator: true };
    for (const style of ['decimal', 'currency', 'percent'] as const)
      for (const value of [7, -1234.5, 1_234_567.89]) {
        const text = Locale.formatNumber(value, { style }) ?? '';
        const settings = {
          process: 'number',
          patternOptions,
          ...(style === 'decimal' ? { locale: name } : { showSymbol: style }),
        };
        // The mask may group or place signs differently from the formatter, so both texts are
        // compared as numbers.
        expect
          .soft(Locale.parseNumber(entered([text], settings)), `pasted ${text}`)
          .toBe(Locale.parseNumber(text));
        // Keys are typed without group separators and without a left-to-right mark, which no
        // keyboard user would enter.
        const keys = Locale.formatNumber(value, { group: '' })?.replace('\u200e', '') ?? '';
        expect.soft(Locale.parseNumber(entered(keys, settings)), `typed ${keys} as ${style}`).toBe(value);
      }
  });
});

test.each([
  ['de-DE', {}, '12.125'],
  ['de-DE', { symbols: { decimal: '.' } }, '12125'],
  ['de-DE', { allowThousandsSeparator: true }, '12,125'],
  ['en-US', {}, '12125'],
])('in %s, a comma typed into a number field with %j gives %s', async (name, options, text) => {
  await inCulture(name);
  // With room for three decimals, "12,125" can be a fraction or a grouped whole number, so only
  // the culture and the options decide.
  const patternOptions = { decimalLimit: 3, ...options };
  expect(entered('12,125', { process: 'number', patternOptions })).toBe(text);
});
