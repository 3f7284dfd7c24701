/*
 * Runs the generated source of the culture files and checks the resulting records against the
 * library's own formatters and parsers, against `Intl`, and against the tables of names. One hook
 * puts the records into the shared `cultures` table before the tests and another takes them out
 * again, so the tests of formats and names depend on that table. The last two tests do without it:
 * they compare message texts with the keys found in the library's source and with the
 * translations.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { formatDate } from '../locale/formatDate';
import { formatNumber } from '../locale/formatNumber';
import * as names from '../locale/names';
import { parseDate } from '../locale/parseDate';
import { parseNumber } from '../locale/parseNumber';
import { type CultureRecord, cultures, type DateFormats, type DateParts } from '../locale/state';
import { gregorianToUmalqura } from '../locale/umalqura';
import { cultureFile, cultureNames, englishTexts, translationOf } from './build.mjs';

beforeAll(() => {
  // Stands in for the global that a culture file calls. The generated record has no name of its
  // own, so it is added here from the first argument.
  const addCulture = (name: string, record: CultureRecord) => {
    cultures[name] = { ...record, name };
  };
  // The files themselves, as a page runs them.
  for (const name of cultureNames) new Function('Vosk', cultureFile(name))({ Locale: { addCulture } });
});
afterAll(() => {
  for (const name of cultureNames) delete cultures[name];
});

/**
 * Single digits in day, month and hour show whether padding survives. MIDNIGHT is 12:30 on a
 * twelve-hour clock, and EVENING lies in another century and in the second half of the day.
 */
const MORNING = new Date(2024, 2, 5, 9, 7, 8, 45);
const MIDNIGHT = new Date(2024, 10, 25, 0, 30, 0, 0);
const EVENING = new Date(1999, 4, 31, 21, 59, 58, 999);
/** Every name of a month and of a day must be told from the others. */
const MONTHS = Array.from({ length: 12 }, (_, month) => new Date(2024, month, 28 - month, 13));
const patterns = [
  'short',
  'medium',
  'long',
  'full',
  'datetime',
  'datetimeMillis',
  'timestampMillis',
] as const;

test.each(cultureNames)('what is written in %s is read back as the same value', (locale) => {
  for (const value of [0.5, 7, -1234.5, 1_234_567.891, -0.001, 98_765_432_109])
    expect(parseNumber(formatNumber(value, { locale }), { locale })).toBe(value);
  // Percent does not come back as the number given: -1234 is written as a hundred times as much,
  // and parsing returns the number as shown, -123400.
  for (const style of ['currency', 'percent'] as const)
    expect(parseNumber(formatNumber(-1234, { locale, style }), { locale })).toBe(
      style === 'percent' ? -123400 : -1234,
    );

  // Only the first calendar counts. That is the Islamic one for ar-SA, while ar-EG has it second
  // and is tested with plain dates.
  const isIslamic = cultures[locale]?.calendars?.[0]?.name === 'islamic-umalqura';
  for (const date of [MORNING, MIDNIGHT, EVENING, ...MONTHS])
    for (const name of patterns) {
      const value = isIslamic ? (gregorianToUmalqura(date) as DateParts) : date;
      const written = formatDate(value, { date: name, locale }) ?? '';
      const read = parseDate(written, { date: name, locale }, true);
      // A failed parse leaves `read` empty, which cannot equal the text. Equal text alone proves
      // too little: 1999 written as 99 and read as 2099 would look the same, hence the check of
      // the day below.
      expect(read && formatDate(read, { date: name, locale }), name).toBe(written);
      // What the pattern shows is what counts: the day, or the whole time.
      const start = (whole: DateParts | Date | undefined) =>
        whole instanceof Date ? whole.toDateString() : whole?.slice(0, 3);
      // The time-only pattern shows no day to compare.
      if (name !== 'timestampMillis') expect(start(read), written).toEqual(start(value));
      // The en-AU pattern, `h:mm.SSS a`, leaves out the seconds, so the 8 seconds of MORNING could
      // not return.
      if (name === 'datetimeMillis' && locale !== 'en-AU') expect(read).toEqual(value);
    }
});

/**
 * Where a culture differs from the browser on purpose. What all do is not listed: years have four digits, digits are
 * Latin, minus is the sign that keyboards have.
 */
const OWN_FORMS: Readonly<Record<string, string>> = {
  'ar-SA': 'percent',
  'en-AU': 'short hour percent',
  'en-GB': 'percent',
  'en-NZ': 'short medium percent',
  'en-US': 'percent',
  'en-ZA': 'full percent',
  'es-419': 'medium hour',
  'es-AR': 'hour percent',
  'es-MX': 'medium long full month year hour',
  'es-US': 'short medium long full month year hour percent',
  'fr-CA': 'hour', // "14 h 07" cannot be typed into a time field
  'ko-KR': 'hour',
};

test('other differences from what the browser writes are the listed ones', () => {
  const plain = (text = '') =>
    text
      .replace(/\s/g, ' ')
      .replace(/[\u200e\u200f\u061c]/g, '')
      .replace('\u2212', '-');
  const differences = (locale: string): string => {
    const tag = `${locale}-u-ca-gregory-nu-latn`;
    // A 24 standing alone is taken for a short year: 3/5/24 becomes 3/5/2024, while 2024 stays.
    // This works only while MORNING is in 2024 and has no other part that is written as 24.
    const date = (options: Intl.DateTimeFormatOptions) =>
      new Intl.DateTimeFormat(tag, options).format(MORNING).replace(/(?<!\d)24(?!\d)/, '2024');
    // Five whole digits make the grouping visible, since some languages, such as Spanish in Spain,
    // leave four digits ungrouped.
    const number = (options: Intl.NumberFormatOptions) =>
      new Intl.NumberFormat(tag, options).format(-12_345.5);
    const theirs = {
      short: date({ dateStyle: 'short' }),
      medium: date({ dateStyle: 'medium' }),
      long: date({ dateStyle: 'long' }),
      full: date({ dateStyle: 'full' }),
      month: date({ month: 'long', day: 'numeric' }),
      year: date({ month: 'long', year: 'numeric' }),
      hour: date({ timeStyle: 'short' }),
      number: number({ minimumFractionDigits: 2 }),
      percent: number({ style: 'percent' }),
    };
    const ours = (name: string): string | undefined => {
      if (name === 'number') return formatNumber(-12_345.5, { locale });
      if (name === 'percent') return formatNumber(-12_345.5, { locale, style: 'percent' });
      return formatDate(MORNING, { date: name as keyof DateFormats, locale });
    };
    const different = Object.entries(theirs).filter(([name, text]) => plain(ours(name)) !== plain(text));
    // The names keep the order of `theirs`, so the strings in OWN_FORMS must list them in that
    // order too.
    return different.map(([name]) => name).join(' ');
  };
  const found = cultureNames.map((name) => [name, differences(name)]).filter(([, names]) => names);
  // Equality works both ways: a new difference fails, and so does a listed one that has
  // disappeared.
  expect(Object.fromEntries(found)).toEqual(OWN_FORMS);
});

test('the tables of names agree with the files', () => {
  expect(names.cultureNames).toEqual([...cultureNames].sort());
  const speakers = [...names.defaultLocales.map((row) => row.default), ...names.translatedLocales].sort();
  // A culture that borrows a translation, as no-NO does from nb-NO, has messages too and must be
  // in the tables.
  expect(cultureNames.filter((name) => cultures[name]?.messages).sort()).toEqual(speakers);
});

test('all texts that the controls ask for are there in English, each key with one text', () => {
  const { entries, conflicts } = englishTexts();
  expect(conflicts).toEqual([]);
  const english = Object.keys(entries);
  const library = new URL('../', import.meta.url);
  const sources = readdirSync(library, { recursive: true, encoding: 'utf8' }).filter((file) =>
    /^(?!node_modules|dist).*(?<!\.test|\.example|\.d)\.ts$/.test(file),
  );
  const asked = sources.flatMap((file) => {
    const code = readFileSync(new URL(file, library), 'utf8');
    // Finds literal keys in single quotes, as in `translate('close'` or `titleKey: 'close'`. A key
    // held in a variable goes unnoticed.
    return [...code.matchAll(/(?:\btranslate\(\s*|Key: )'(\w+)'/g)].map((match) => match[1]);
  });
  expect(asked.filter((key) => !english.includes(String(key)))).toEqual([]);
});

test.each(cultureNames.filter(translationOf))(
  '%s has every English text, with the same placeholders',
  (name) => {
    // Placeholders are sorted because a translation may change their order, but each must occur as
    // often as in English. An empty text stays an empty string instead of becoming a list, so it
    // does not match an English text that has words.
    const shapes = (texts: (readonly [key: string, text: string])[]) =>
      Object.fromEntries(
        texts.map(([key, text]) => [key, text && (text.match(/\{\w\}|<.+?>/g) ?? []).sort()]),
      );
    const english = Object.entries(englishTexts().entries).map(([key, { value }]) => [key, value] as const);
    // Surplus keys fail here as well as missing ones, whereas the build only warns of missing
    // texts.
    expect(shapes(Object.entries(translationOf(name) ?? {}))).toEqual(shapes(english));
  },
);
