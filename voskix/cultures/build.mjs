// Makes the culture files from what Node itself knows of languages, and the translations beside this file.
import { existsSync, readFileSync } from 'node:fs';
import { gather } from '../gather.mjs';
import { dateFormats } from './english.mjs';
import { CASES, COMMAS, CURRENCIES, DAY_PERIODS, REGIONS, SAME_MESSAGES } from './exceptions.mjs';
import { umalqura } from './umalqura.mjs';

/** @typedef {import('../locale/state').CultureRecord} CultureRecord */
/** @typedef {import('../locale/state').CultureCalendar} CultureCalendar */
/** @typedef {import('../locale/state').CultureNumbers} CultureNumbers */
/** @typedef {import('../locale/state').Messages} Messages */

export const cultureNames = (
  'af-ZA ar-EG ar-SA bg-BG cs-CZ da-DK de-DE el-GR en-AU en-GB en-IN en-NZ en-US en-ZA es-419 es-AR es-ES es-MX ' +
  'es-US et-EE fi-FI fr-CA fr-FR he-IL hi-IN hr-HR hu-HU id-ID it-IT ja-JP ko-KR lt-LT lv-LV ms-bn ms-my nb-NO ' +
  'nl-NL nn-NO no-NO pl-PL pt-BR pt-PT ro-RO ru-RU sk-SK sl-SI sv-SE th-TH tl-PH tr-TR uk-UA vi-VN zh-CN zh-Hans ' +
  'zh-Hant zh-TW'
).split(' ');

/**
 * The entry of a culture, or of its language.
 * @template T
 * @param {Record<string, T>} table @param {string} name
 */
const entryOf = (table, name) => table[name] ?? table[name.slice(0, 2)];

// A Thursday in a month whose short name is short in every language, in the morning.
const SAMPLE = new Date(2024, 8, 5, 9, 7, 8);

/** Text of a pattern: plain blanks, no marks of direction. @param {string} text */
const plain = (text) => text.replace(/[\u00a0\u202f]/g, ' ').replace(/[\u200e\u200f\u061c]/g, '');

/**
 * @param {string} tag @param {Intl.DateTimeFormatOptions} options @param {Date} [date]
 * @returns {(type: string) => string}
 */
function partOf(tag, options, date = SAMPLE) {
  const parts = new Intl.DateTimeFormat(tag, options).formatToParts(date);
  return (type) => plain(parts.find((part) => part.type === type)?.value ?? '');
}

/**
 * The names of the months. Beside a day some languages inflect them; languages that count them have no names there.
 * @param {string} tag @param {string} calendar
 * @returns {CultureCalendar['months']}
 */
function monthsOf(tag, calendar) {
  const local = `${tag}-u-ca-${calendar}-nu-latn`;
  const month = new Intl.DateTimeFormat(`en-u-ca-${calendar}`, { month: 'numeric' });
  // The middle of twelve months in a row, whichever the calendar begins with.
  const dates = Array.from({ length: 12 }, (_, i) => new Date(2024, 0, 25 + Math.round(i * 29.55))).sort(
    (a, b) => Number.parseInt(month.format(a), 10) - Number.parseInt(month.format(b), 10),
  );
  /** @param {Intl.DateTimeFormatOptions} options */
  const names = (options) => dates.map((date) => partOf(local, options, date)('month'));
  const beside = { year: names({ month: 'long', year: 'numeric' }), nothing: names({ month: 'long' }) };
  const wide = beside.year.some((name) => /^\d+$/.test(name)) ? beside.nothing : beside.year;
  const short = names({ month: 'short', day: 'numeric' });
  const besideDay = names({ month: 'long', day: 'numeric' });
  const isInflected = besideDay.some((name, i) => name !== wide[i] && !/^\d+$/.test(name));
  return {
    wide,
    abbreviated: short.some((name) => /^\d+$/.test(name)) ? names({ month: 'short' }) : short,
    ...(isInflected && { besideDay }),
  };
}

/** @param {string} tag @returns {CultureCalendar['days']} */
function daysOf(tag) {
  /** @param {'long' | 'short' | 'narrow'} weekday */
  const names = (weekday) =>
    Array.from({ length: 7 }, (_, i) =>
      partOf(tag, { weekday, day: 'numeric', month: 'long' }, new Date(2024, 8, 1 + i))('weekday'),
    );
  return { wide: names('long'), abbreviated: names('short'), narrow: names('narrow') };
}

/**
 * The pattern that a format follows, found by what it makes of the sample.
 * @param {string} tag @param {Intl.DateTimeFormatOptions} options @param {CultureCalendar['months']} months
 */
function patternOf(tag, options, months) {
  const isShort = months?.abbreviated[8] !== months?.wide[8];
  /** @param {string} value */
  const month = (value) => {
    if (/^\d+$/.test(value)) return value.length === 2 ? 'MM' : 'M';
    return isShort && value === months?.abbreviated[8] ? 'MMM' : 'MMMM';
  };
  const parts = new Intl.DateTimeFormat(tag, options).formatToParts(SAMPLE).map(({ type, value }) => {
    if (type === 'year') return 'yyyy'; // always whole: two digits read back as another century
    if (type === 'month') return month(plain(value));
    if (type === 'day') return value.length === 2 ? 'dd' : 'd';
    return type === 'weekday' ? 'EEEE' : plain(value);
  });
  return parts.join('').trim();
}

/** @param {string} tag */
function timeOf(tag) {
  const parts = new Intl.DateTimeFormat(tag, { timeStyle: 'medium' }).formatToParts(SAMPLE);
  const types = parts.map((part) => part.type);
  const isTwelveHour = types.includes('dayPeriod');
  const hour = parts.find((part) => part.type === 'hour')?.value ?? '';
  const between = parts[types.indexOf('hour') + 1]?.value;
  const separator = between === '.' ? '.' : ':';
  const digits = (isTwelveHour ? 'h' : 'H').repeat(hour.length);
  const clock = [digits, 'mm', 'ss'].join(separator);
  if (!isTwelveHour) return { separator, timestamp: clock };
  // "9:07 AM", but "오전 9:07" and "上午9:07"
  const before = types[0] === 'dayPeriod' && (types[1] === 'literal' ? 'a ' : 'a');
  return { separator, timestamp: before ? before + clock : `${clock} a` };
}

/** @param {string} name @param {string} tag @returns {CultureCalendar} */
function gregorianOf(name, tag) {
  const months = monthsOf(tag.split('-u-')[0] ?? '', 'gregory');
  const short = patternOf(tag, { dateStyle: 'short' }, months);
  const time = timeOf(tag);
  const weekdayAndDay = new Intl.DateTimeFormat(tag, { weekday: 'short', day: 'numeric' }).formatToParts(
    SAMPLE,
  );
  const dateFormat = dateFormats({
    separator: /[^\p{L}\s\d]/u.exec(short)?.[0],
    timeSeparator: time.separator,
    short,
    medium: patternOf(tag, { dateStyle: 'medium' }, months),
    long: patternOf(tag, { dateStyle: 'long' }, months),
    full: patternOf(tag, { dateStyle: 'full' }, months),
    month: patternOf(tag, { month: 'long', day: 'numeric' }, months),
    year: patternOf(tag, { month: 'long', year: 'numeric' }, months),
    dayOfWeek: weekdayAndDay[0]?.type === 'day' ? 'd EEE' : 'EEE d',
    timestamp: time.timestamp,
  });
  const locale = /** @type {any} */ (new Intl.Locale(tag));
  const { firstDay } = locale.getWeekInfo?.() ?? locale.weekInfo;
  /** @param {number} hour */
  const period = (hour) =>
    partOf(tag, { hour: 'numeric', hour12: true }, new Date(2024, 8, 5, hour))('dayPeriod');
  return {
    name: 'gregorian',
    dateFormat,
    days: daysOf(tag),
    months,
    timeFormat: dateFormat.hour ?? '',
    dayPeriods: entryOf(DAY_PERIODS, name) ?? [period(9), period(15)],
    firstDayofWeek: firstDay % 7,
  };
}

/** Where a sign stands beside the number: "### %". @param {Intl.NumberFormatPart[]} parts @param {string} sign */
function signFormat(parts, sign) {
  const isNumber = /** @param {Intl.NumberFormatPart} part */ ({ type }) =>
    ['integer', 'group', 'decimal', 'fraction'].includes(type);
  const texts = parts.map((part) => {
    if (isNumber(part)) return '#';
    return part.type === 'literal' ? plain(part.value) : sign;
  });
  return texts.join('').replace(/#+/, '###').trim();
}

/** @param {string} name @param {string} tag @returns {Pick<CultureRecord, 'currencySign' | 'currencyFormat' | 'numbers'>} */
function numbersOf(name, tag) {
  const parts = new Intl.NumberFormat(tag, { useGrouping: true }).formatToParts(123_456_789.5);
  /** @param {string} type */
  const sign = (type) => parts.find((part) => part.type === type)?.value ?? '';
  const [further, last] = parts.filter((part) => part.type === 'integer').slice(-2);
  const percentFormat = signFormat(new Intl.NumberFormat(tag, { style: 'percent' }).formatToParts(0.26), '%');
  const [percentPrefix = '', percentSuffix = ''] = percentFormat.split('###');
  const currency = new Intl.NumberFormat(tag, {
    style: 'currency',
    currency: entryOf(CURRENCIES, name) ?? 'EUR',
  }).formatToParts(1);
  return {
    currencySign: plain(currency.find((part) => part.type === 'currency')?.value ?? ''),
    currencyFormat: signFormat(currency, '¤'),
    numbers: {
      percentSign: '%',
      percentFormat,
      percentSuffix,
      percentPrefix,
      minusSign: '-', // the one that keyboards have
      decimal: sign('decimal'),
      group: sign('group').replace(/\s/, '\u00a0'),
      groupSizes: [last?.value.length ?? 3, further?.value.length ?? 3],
    },
  };
}

/** @param {string} name @returns {CultureRecord} */
function regionOf(name) {
  const tag = `${name}-u-ca-gregory-nu-latn`;
  const [language = ''] = name.split('-');
  const gregorian = gregorianOf(name, tag);
  const islamic = language === 'ar' && umalqura(gregorian, (calendar) => monthsOf(name, calendar));
  /** @param {string} speaker */
  const called = (speaker) => {
    const title =
      new Intl.DisplayNames([speaker], { type: 'language', languageDisplay: 'standard' }).of(name) ?? '';
    return title.charAt(0).toLocaleUpperCase(speaker) + title.slice(1);
  };
  const locale = /** @type {any} */ (new Intl.Locale(name));
  const { direction } = locale.getTextInfo?.() ?? locale.textInfo;
  return {
    language,
    englishName: called('en'),
    nativeName: called(name),
    direction: direction === 'rtl' ? 'right-to-left' : 'left-to-right',
    // Saudi Arabia counts its days by the Umm al-Qura calendar.
    calendars: islamic ? (name === 'ar-SA' ? [islamic, gregorian] : [gregorian, islamic]) : [gregorian],
    ...numbersOf(name, tag),
    punctuation: { comma: entryOf(COMMAS, name) ?? ',' },
  };
}

/**
 * The English texts of all controls, and the keys that two of them define with different texts.
 * @returns {import('../gather.mjs').Gathered<{ value: string; comment: string }>}
 */
export const englishTexts = () => gather('messages.json', (text) => text.value);

/** @param {string} name @returns {Record<string, string> | undefined} */
export function translationOf(name) {
  const file = new URL(`messages/${SAME_MESSAGES[name] ?? name}.json`, import.meta.url);
  return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined;
}

/**
 * The texts of a culture that has its own. `Locale.translate` takes the English one for each that is missing.
 * @param {string} name @returns {Messages | undefined}
 */
function messagesOf(name) {
  const english = englishTexts().entries;
  const texts = name === 'en-US' ? {} : translationOf(name);
  if (!texts) return undefined;
  const keys = Object.keys(english).sort();
  const known = name === 'en-US' ? keys : keys.filter((key) => texts[key]);
  return Object.fromEntries(
    known.map((key) => [key, { id: key, ...english[key], value: texts[key] ?? english[key]?.value ?? '' }]),
  );
}

/** @param {string} name @returns {CultureRecord} */
export function cultureOf(name) {
  const messages = messagesOf(name);
  return { ...(REGIONS[name] ?? regionOf(name)), ...(messages && { messages }), ...CASES[name] };
}

/** A value as source text: JSON with functions. @param {unknown} value @param {string} indent @returns {string} */
function source(value, indent) {
  /** @type {string[]} */
  const functions = [];
  const text = JSON.stringify(
    value,
    (_key, each) => (typeof each === 'function' ? `\0${functions.push(String(each)) - 1}` : each),
    indent,
  );
  return text.replace(/"\\u0000(\d+)"/g, (_match, index) => functions[index] ?? '');
}

/** The file of a culture; the short form has no line breaks. @param {string} name */
export const cultureFile = (name, isShort = false) =>
  `Vosk.Locale.addCulture("${name}", ${source(cultureOf(name), isShort ? '' : '  ')});\n`;

/**
 * A Vite plugin that puts the culture files, each in two forms, into a folder beside the result, and serves them
 * while developing. `Locale.culturesPath` says where that is.
 * @returns {import('vite').Plugin}
 */
export function cultureFiles(folder = 'cultures') {
  return {
    name: 'culture-files',
    configureServer({ middlewares }) {
      middlewares.use(`/${folder}`, (request, response, next) => {
        const [, name = '', min] = /^\/([\w-]+)(\.min)?\.js$/.exec(request.url ?? '') ?? [];
        if (!cultureNames.includes(name)) return next();
        response
          .setHeader('content-type', 'text/javascript; charset=utf-8')
          .end(cultureFile(name, Boolean(min)));
      });
    },
    generateBundle() {
      const { entries, conflicts } = englishTexts();
      if (conflicts.length) this.error(conflicts.join('\n'));
      for (const name of cultureNames) {
        const texts = translationOf(name);
        const missing = texts ? Object.keys(entries).filter((key) => !texts[key]) : [];
        if (missing.length)
          this.warn(`${name} shows ${missing.length} texts in English, such as ${missing[0]}`);
        for (const end of ['.js', '.min.js'])
          this.emitFile({
            type: 'asset',
            fileName: `${folder}/${name}${end}`,
            source: cultureFile(name, end === '.min.js'),
          });
      }
    },
  };
}
