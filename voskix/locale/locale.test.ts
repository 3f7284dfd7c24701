/*
 * Checks how dates, times, numbers, texts and names are read and written, calling the functions
 * directly and loading no culture files. `beforeAll` fills the shared tables with records from the
 * build script and makes en-US current, the culture meant where a case names no other. A test that
 * changes the current culture or the time zone must put it back, because later tests read the same
 * state.
 */
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { cultureOf } from '../cultures/build.mjs';
import { calendar } from './calendar';
import { formatDate, formatHour, formatHourRange, getTimeZone } from './formatDate';
import { expandNumber, formatNumber } from './formatNumber';
import { correctLanguage, correctLocale } from './names';
import { dateToUTC, newDateObj, parseDate } from './parseDate';
import { convertNumberToEnglish, parseNumber } from './parseNumber';
import { parseTime } from './parseTime';
import { cultures, current, languages } from './state';
import { translate } from './translate';
import { gregorianToUmalqura, isIslamic, umalquraToGregorian } from './umalqura';

beforeAll(() => {
  for (const name of [
    'en-US',
    'en-GB',
    'de-DE',
    'es-419',
    'es-US',
    'en-IN',
    'en-ZA',
    'ar-SA',
    'tr-TR',
    'ko-KR',
  ]) {
    const data = { ...cultureOf(name), name };
    cultures[name] = data;
    // Texts go under the two-letter key, so "de" speaks the texts of de-DE; a culture without
    // messages adds no entry.
    if (data.messages) languages[name.slice(0, 2)] = { name: name.slice(0, 2), messages: data.messages };
  }
  current.locale = { name: 'en-US', data: cultures['en-US'] ?? {}, dataName: 'en-US' };
});

/**
 * Months count from 0: this is Tuesday, 5 March 2024. One-digit fields show the padding, and the
 * hour 12 must come out as PM.
 */
const NOON = new Date(2024, 2, 5, 12, 5, 9, 7);
// Letters inside words stay text: in "d de MMMM de yyyy" the first d is the day, but that of "de"
// is not. Brackets mark text too, so their "h" is no hour.
test.each([
  ['yyyy-MM-ddTHH:mm:ss.SSS', '2024-03-05T12:05:09.007'],
  ['yyyyMMdd', '20240305'],
  ['d. M. yy', '5. 3. 24'],
  ['EEE, MMM d, h:mm a', 'Tue, Mar 5, 12:05 PM'],
  ['d de MMMM de yyyy', '5 de March de 2024'],
  ['yyyy m. d d.', '2024 m. 5 d.'],
  ['HH[ h ]mm', '12 h 05'],
])('the pattern %s', (pattern, text) => expect(formatDate(NOON, pattern)).toBe(text));

// Empty values give undefined, but eight zeros give an empty text. The array holds date parts with
// the month from 0, so [2024, 2, 5] is in March.
test.each<[unknown, string | undefined]>([
  [0, undefined],
  ['', undefined],
  ['00000000', ''],
  ['2024-03-05T12:05:00', '3/5/2024'],
  ['3/5/2024', '3/5/2024'],
  [NOON.getTime(), '3/5/2024'],
  [[2024, 2, 5], '3/5/2024'],
  [new Date(Number.NaN), 'NaN/NaN/NaN'],
  ['no date', undefined],
])('the date of %j', (value, text) => expect(formatDate(value as string)).toBe(text));

test('a time stamp of a server, and a weekday that holds a "T"', () => {
  expect(formatDate('2024-03-01 10:20:30', { date: 'datetime' })).toBe('3/1/2024 10:20 AM');
  expect(formatDate('Tuesday, March 5, 2024', { date: 'full' })).toBe('Tuesday, March 5, 2024');
});

test('a day without a time is that day west of Greenwich too', () => {
  // JavaScript reads a bare "2024-03-05" as midnight UTC, which in New York is 7 PM on the 4th.
  // `newDateObj` adds T00:00 to make it local.
  vi.stubEnv('TZ', 'America/New_York');
  expect(formatDate('2024-03-05', { date: 'datetime' })).toBe('3/5/2024 12:00 AM');
  expect(newDateObj('2024-03-05').getDate()).toBe(5);
  vi.unstubAllEnvs();
});

test('where dates are counted by Umm al-Qura, a Gregorian date has its own month', () => {
  expect(formatDate(NOON, { date: 'long', locale: 'ar-SA' })).toBe('5 مارس 2024');
  expect(formatDate(NOON, { date: 'long', locale: 'ar-SA', toUmalqura: true })).toBe('24 شعبان 1445');
});

// Expected are hours, minutes and seconds on the 24-hour clock: "12:05:09 am" is 0 5 9.
test.each<[text: string, time: string | undefined, locale?: string]>([
  ['9:30', '9 30 0'],
  ['8 PM', '20 0 0'],
  ['12:05:09 am', '0 5 9'],
  ['0930', '9 30 0'],
  ['9.30', '9 30 0', 'de-DE'],
  ['3:30 p.m.', '15 30 0', 'es-US'],
  ['8:', undefined],
  ['25:00', undefined],
  ['13:00 PM', undefined],
  ['9 o', undefined],
  ['3/5/2024 9:30', undefined],
  ['', undefined],
])('the time "%s" is %s', (text, time, locale) => {
  expect(parseTime(text, { locale })?.join(' ')).toBe(time);
});

test('the time zone is that of the date, not of today', () => {
  const zones = [new Date(2024, 0, 1), new Date(2024, 6, 1)].map((date) => formatDate(date, 'zzzz'));
  // Where clocks change, January and July have different names. Taking the expected ones from
  // `getTimeZone` lets the test hold in other zones too.
  expect(zones).toEqual([
    getTimeZone(new Date(2024, 0, 1), 'long'),
    getTimeZone(new Date(2024, 6, 1), 'long'),
  ]);
});

// An impossible day rolls over and is caught: 2/30 becomes 1 March, whose month no longer matches.
// A two-digit year lies at most twenty years ahead, so 68 means 1968 until 2048 comes. Strict HH
// wants two digits, which "9:05" lacks; "25:00" has them but fails as an hour.
test.each<[string, Parameters<typeof parseDate>[1], string | undefined]>([
  ['2/30/2024', 'M/d/yyyy', undefined],
  ['13/1/2024', 'M/d/yyyy', undefined],
  ['1/5/24', 'M/d/yyyy', '2024-01-05 00:00'],
  ['1/5/68', 'M/d/yyyy', '1968-01-05 00:00'],
  ['20240105', 'yyyyMMdd', '2024-01-05 00:00'],
  ['1/5/2024 12:30 am', 'M/d/yyyy h:mm a', '2024-01-05 00:30'],
  ['1/5/2024 13:30 PM', 'M/d/yyyy h:mm a', undefined],
  ['5. märz 2024', { date: 'long', locale: 'de-DE' }, '2024-03-05 00:00'],
  ['5 de mayo de 2024', { date: 'long', locale: 'es-419' }, '2024-05-05 00:00'],
  ['25:00', { dateFormat: 'HH:mm', strictTime: true }, undefined],
  ['9:05', { dateFormat: 'HH:mm', strictTime: true }, undefined],
])('%s read by %j', (text, options, result) => {
  const date = parseDate(text, options);
  expect(date && formatDate(date, 'yyyy-MM-dd HH:mm')).toBe(result);
});

test('hours and spans of hours', () => {
  // 7.33 hours are 7 hours and 19.8 minutes, and the rest is cut off. 9 + 10 / 60 is not exact in
  // binary, yet must not drop to 9:09.
  expect([7.5, '7:30', 7.33, 9 + 10 / 60, 0].map((hour) => formatHour(hour))).toEqual([
    '7:30 AM',
    '7:30 AM',
    '7:19 AM',
    '9:10 AM',
    '12:00 AM',
  ]);
  const spans = [
    [9, 11],
    [13, 15],
    [9.5, 11],
    [11, 13],
  ] as const;
  // When both hours share AM or PM it is written once, at the end, and a whole first hour loses
  // its ":00".
  expect(spans.map(([from, to]) => formatHourRange(from, to))).toEqual([
    '9 - 11:00 AM',
    '1 - 3:00 PM',
    '9:30 - 11:00 AM',
    '11:00 AM - 1:00 PM',
  ]);
  const english = current.locale;
  // `current` is shared by the modules, so its field is put back, also when an expectation fails.
  onTestFinished(() => void Object.assign(current, { locale: english }));
  current.locale = { name: 'ko-KR', data: cultures['ko-KR'] ?? {}, dataName: 'ko-KR' };
  expect(spans.map(([from, to]) => formatHourRange(from, to))).toEqual([
    '오전 9:00 - 11:00',
    '오후 1:00 - 3:00',
    '오전 9:30 - 11:00',
    '오전 11:00 - 오후 1:00',
  ]);
});

// With `maximumFractionDigits`, further digits are cut unless `round` is set: 1.2399 gives 1.23.
// Binary remainders must not show: 4.35 * 100 is 434.99999999999994 but has to give 435.
// JavaScript writes 1e21 and 1e-7 with an exponent, which must be expanded.
test.each<[number | string, Parameters<typeof formatNumber>[1], string]>([
  [1234.5, {}, '1,234.50'],
  [-1234.5, { style: 'currency' }, '-$1,234.50'],
  [0.285, { style: 'percent' }, '29 %'],
  [1234, { style: 'integer' }, '1,234'],
  [-0.4, { style: 'integer' }, '0'],
  [12.5, { minimumFractionDigits: 0, maximumFractionDigits: 2 }, '12.5'],
  [1.2399, { maximumFractionDigits: 2 }, '1.23'],
  [1.005, { maximumFractionDigits: 2, round: true }, '1.01'],
  [9.999, { maximumFractionDigits: 2, round: true }, '10.00'],
  [1e21, { style: 'integer' }, '1,000,000,000,000,000,000,000'],
  [1e-7, {}, '0.00'],
  [0.15 + 0.3, { style: 'currency' }, '$0.45'],
  [4.35 * 100, { style: 'integer' }, '435'],
  [12_345_678_901_234.56, {}, '12,345,678,901,234.56'],
  [1234567, { locale: 'es-US', style: 'integer' }, '1234,567'],
  [1234.5, { locale: 'de-DE' }, '1.234,50'],
  [1234.5, { locale: 'de-DE', language: 'en' }, '1.234,50'],
  ['1,234.5', { maximumFractionDigits: 0 }, '1,234'],
  ['abc', {}, 'NaN'],
])('%s as %j', (value, options, text) => expect(formatNumber(value, options)).toBe(text));

// One separator before three digits can depend on the culture: "1,234" is 1234 in English and
// 1.234 in German. A leading 0 rules grouping out, as in "0.125". The 18-digit text exceeds the
// integers that a number holds exactly, so it stays a string.
test.each<[text: string, enUS: number | string, deDE?: number | string]>([
  ['1.5', 1.5],
  ['1,5', 1.5],
  ['0.125', 0.125],
  ['1,234', 1234, 1.234],
  ['1.234', 1.234, 1234],
  ['1234.5', 1234.5],
  ['12345.678', 12_345.678],
  ['$1,234.50', 1234.5],
  ['1.234,50 €', 1234.5],
  ['1 234,50 €', 1234.5],
  ['1,234,567', 1_234_567],
  ['-.5', -0.5],
  ['12 pcs', 12],
  ['12. ', 12],
  ['1e3', 1000],
  ['123456789012345678', '123456789012345678'],
  ['1,23,4', Number.NaN],
  ['5.3.2024', Number.NaN],
  ['12:30', Number.NaN],
  ['about 5', Number.NaN],
  ['', Number.NaN],
])('%j is the number %s, in German %s', (text, english, german = english) => {
  expect([parseNumber(text), parseNumber(text, { locale: 'de-DE' })]).toEqual([english, german]);
});

test('numbers of other forms', () => {
  expect(parseNumber('1 234,5', { locale: 'en-ZA' })).toBe(1234.5);
  for (const text of ['1,00,000', '100,000']) expect(parseNumber(text, { locale: 'en-IN' })).toBe(100_000);
  expect(parseNumber(1234.5, { locale: 'de-DE' })).toBe(1234.5);
  expect(parseNumber('12 pcs', { allowUnit: false })).toBeNaN();

  // The group sizes count from the right: 567 first, then 34, and 12 is left.
  expect(expandNumber('1234567', [3, 2], ',')).toBe('12,34,567');
  expect(['١٬٢٣٤', '一二三', '१००', '贰零', 'x'].map(convertNumberToEnglish)).toEqual([
    1234,
    123,
    100,
    20,
    Number.NaN,
  ]);
});

test('texts: own language, English, the key', () => {
  expect(translate('Light')).toBe('Light');
  expect(translate('Light', { language: 'de' })).toBe('Hell');
  expect(translate('Nobody')).toBe('[Nobody]');
  // A name that plain objects inherit must not pass for a text.
  expect(translate('toString')).toBe('[toString]');
  expect(translate('Nobody', { showBrackets: false })).toBe('Nobody');
  expect(translate('Nobody', true)).toBeUndefined();
  expect(translate('&nsbp;')).toBe('');
});

test('a calendar can speak another language', () => {
  const british = calendar('en-GB', 'de');
  expect([british.dateFormat.short, british.months?.wide[2]]).toEqual(['dd/MM/yyyy', 'März']);
  expect(calendar('en-GB').months?.wide[2]).toBe('March');
  expect(calendar('fr-FR').months).toBeUndefined();
  expect(formatDate(NOON, { date: 'long', locale: 'en-GB', language: 'de' })).toBe('5 März 2024');
});

test('Umm al-Qura dates there and back, and nothing beyond the published years', () => {
  expect(gregorianToUmalqura(new Date(2024, 2, 11))).toEqual([1445, 8, 1, 0, 0, 0, 0]);
  const saudi = calendar('ar-SA');
  // Steps of 13 days from 1901 into 2065 land at least twice in a month of 29 or 30 days, and 8:30
  // shows that the time survives both ways.
  for (let day = 0; day < 60_000; day += 13) {
    const date = new Date(1901, 0, 1 + day, 8, 30);
    const parts = gregorianToUmalqura(date);
    expect(parts && umalquraToGregorian(parts)).toEqual(date);
    expect(saudi.fromGregorian?.(date)).toEqual(parts);
  }
  expect(gregorianToUmalqura(new Date(1700, 0, 1))).toBeUndefined();
  expect(umalquraToGregorian(1200, 1, 1)).toBeUndefined();
  expect(umalquraToGregorian(1445, '1' as unknown as number, 1)).toBeUndefined();
  expect([isIslamic('ar-SA'), isIslamic('de-DE')]).toEqual([true, false]);
});

test('the Turkish i', () => {
  // Turkish pairs i with İ and ı with I; the plain JavaScript methods would give "ISTANBUL" and
  // "isparta".
  const { toLowerCase, toUpperCase } = cultures['tr-TR'] ?? {};
  expect([toUpperCase?.('istanbul'), toLowerCase?.('ISPARTA')]).toEqual(['İSTANBUL', 'ısparta']);
});

test('requested names', () => {
  const asked = ['de', 'de-AT', 'MS-BN', 'zh-tw', 'ga-IE', '../evil', ''];
  // "de-AT" is not listed and falls back to de-DE, "ga-IE" has no listed language and stays as
  // asked, and "../evil" fails the name pattern.
  expect(asked.map(correctLocale)).toEqual(['de-DE', 'de-DE', 'ms-bn', 'zh-TW', 'ga-IE', '', '']);
  expect(['de-AT', 'zh-TW', 'pt-BR', 'en-GB'].map(correctLanguage)).toEqual(['de', 'zh-TW', 'pt-BR', 'en']);
});

test('a date in UTC terms', () => {
  // The local fields take the UTC values, so the text does not shift with the machine's zone.
  expect(formatDate(dateToUTC('2024-03-05T23:30:00Z'), 'yyyy-MM-dd HH:mm')).toBe('2024-03-05 23:30');
});
