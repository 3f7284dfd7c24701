// What `Intl` does not know, or what this library has always written in another way.
import { dateFormats, ENGLISH_NAMES, english } from './english.mjs';

/** @typedef {import('../locale/state').CultureRecord} CultureRecord */
/** @typedef {import('../locale/state').CultureNumbers} CultureNumbers */
/** @typedef {import('../locale/state').DateFormats} DateFormats */

/** Currency by culture, or by the language of all its cultures. */
export const CURRENCIES = /** @type {Record<string, string>} */ ({
  af: 'ZAR',
  'ar-EG': 'EGP',
  'ar-SA': 'SAR',
  cs: 'CZK',
  da: 'DKK',
  'en-IN': 'INR',
  'fr-CA': 'CAD',
  he: 'ILS',
  hi: 'INR',
  hu: 'HUF',
  id: 'IDR',
  ja: 'JPY',
  ko: 'KRW',
  'ms-bn': 'BND',
  'ms-my': 'MYR',
  nb: 'NOK',
  nn: 'NOK',
  no: 'NOK',
  pl: 'PLN',
  'pt-BR': 'BRL',
  ro: 'RON',
  ru: 'RUB',
  sv: 'SEK',
  th: 'THB',
  tl: 'PHP',
  tr: 'TRY',
  uk: 'UAH',
  vi: 'VND',
  zh: 'CNY',
  'zh-Hant': 'TWD',
  'zh-TW': 'TWD',
});
export const COMMAS = /** @type {Record<string, string>} */ ({ ar: '،', ja: '、', zh: '，' });

/** Day periods that people write, where `Intl` gives the English ones. */
export const DAY_PERIODS = /** @type {Record<string, [string, string]>} */ ({ ko: ['오전', '오후'] });

/** Cultures that use the texts of another one's file. */
export const SAME_MESSAGES = /** @type {Record<string, string>} */ ({ 'no-NO': 'nb-NO', 'zh-TW': 'zh-Hant' });

/** The case mapping of languages that have their own: in Turkish, "I" is no "i". */
export const CASES = /** @type {Record<string, Pick<CultureRecord, 'toUpperCase' | 'toLowerCase'>>} */ ({
  'tr-TR': {
    toUpperCase: (text) => text.toLocaleUpperCase('tr'),
    toLowerCase: (text) => text.toLocaleLowerCase('tr'),
  },
});

const latinMonths =
  'enero febrero marzo abril mayo junio julio agosto septiembre octubre noviembre diciembre';
const latinDays = 'domingo lunes martes miércoles jueves viernes sábado';
/** @param {string} names */
const capitalized = (names) => names.replace(/(?<=^| )./g, (letter) => letter.toUpperCase());
/**
 * @param {string} days @param {string} shortDays @param {string} narrowDays
 * @param {string} months @param {string} shortMonths
 */
const names = (days, shortDays, narrowDays, months, shortMonths) => ({
  days: { wide: days.split(' '), abbreviated: shortDays.split(' '), narrow: narrowDays.split(' ') },
  months: { wide: months.split(' '), abbreviated: shortMonths.split(' ') },
});
const shortDays = 'Dom. Lun. Mar. Mié. Jue. Vie. Sáb.';
const NAMES = {
  latin: names(
    latinDays,
    shortDays.toLowerCase(),
    'DO LU MA MI JU VI SA',
    latinMonths,
    'ene. feb. mar. abr. may. jun. jul. ago. sep. oct. nov. dic.',
  ),
  argentina: names(
    latinDays,
    shortDays,
    'D L M X J V S',
    latinMonths,
    'ene feb mar abr may jun jul ago sep oct nov dic',
  ),
  capitalized: names(
    capitalized(latinDays),
    shortDays,
    'D L M X J V S',
    capitalized(latinMonths),
    'Ene Feb Mar Abr May Jun Jul Ago Sept Oct Nov Dic',
  ),
};

/**
 * @param {string} language @param {[englishName: string, nativeName?: string]} called
 * @param {Parameters<typeof dateFormats>[0]} formats
 * @param {{ dayPeriods: string[]; firstDayofWeek?: number; names?: typeof ENGLISH_NAMES }} calendar
 * @param {Partial<CultureNumbers>} numbers @param {string} currencySign
 * @returns {CultureRecord}
 */
function region(
  language,
  [englishName, nativeName = englishName],
  formats,
  calendar,
  numbers = {},
  currencySign = '$',
) {
  const dateFormat = dateFormats(formats);
  const { dayPeriods, firstDayofWeek = 0 } = calendar;
  return {
    ...english,
    language,
    englishName,
    nativeName,
    calendars: [
      {
        name: 'gregorian',
        dateFormat,
        ...(calendar.names ?? ENGLISH_NAMES),
        timeFormat: dateFormat.hour ?? '',
        dayPeriods,
        firstDayofWeek,
      },
    ],
    currencySign,
    numbers: { .../** @type {CultureNumbers} */ (english.numbers), ...numbers },
  };
}

const closePercent = { percentFormat: '###%', percentSuffix: '%' };
const spanish = { long: 'd de MMMM de yyyy', month: 'd de MMMM', year: 'MMMM de yyyy' };
const wideFull = 'EEEE, d de MMMM de yyyy';
const english24 = { long: 'd MMMM yyyy', month: 'd MMMM', year: 'MMMM yyyy' };

/** Regional cultures that are written down whole: users know their formats by heart. */
export const REGIONS = /** @type {Record<string, CultureRecord>} */ ({
  'en-AU': region(
    'en',
    ['English (Australia)'],
    {
      ...english24,
      short: 'd/MM/yyyy',
      medium: 'd MMM yyyy',
      full: 'EEEE, d MMMM yyyy',
      timestamp: 'h:mm:ss a',
      datetimeMillis: 'd/MM/yyyy h:mm.SSS a',
    },
    { dayPeriods: ['AM', 'PM'] },
  ),
  'en-GB': region(
    'en',
    ['English (United Kingdom)'],
    {
      ...english24,
      short: 'dd/MM/yyyy',
      medium: 'd MMM yyyy',
      full: 'EEEE, d MMMM yyyy',
      timestamp: 'HH:mm:ss',
    },
    { dayPeriods: ['am', 'pm'], firstDayofWeek: 1 },
    {},
    '£',
  ),
  'en-NZ': region(
    'en',
    ['English (New Zealand)'],
    { ...english24, short: 'd/MM/yyyy', medium: 'd/MM/yyyy', full: 'EEEE, d MMMM y', timestamp: 'h:mm:ss a' },
    { dayPeriods: ['am', 'pm'], firstDayofWeek: 1 },
  ),
  'en-ZA': region(
    'en',
    ['English (South Africa)'],
    {
      ...english24,
      short: 'yyyy/MM/dd',
      medium: 'dd MMM yyyy',
      long: 'dd MMMM yyyy',
      full: 'EEEE, dd MMMM yy',
      dayOfWeek: 'd EEE',
      timestamp: 'HH:mm:ss',
    },
    { dayPeriods: ['AM', 'PM'] },
    { decimal: ',', group: ' ' },
    'S',
  ),
  'es-419': region(
    'es',
    ['Spanish (Latin America)', 'Español (America Latina)'],
    { ...spanish, short: 'd/M/yyyy', medium: 'd MMM yyyy', full: wideFull, timestamp: 'HH:mm:ss' },
    { dayPeriods: ['a.m.', 'p.m.'], names: NAMES.latin },
    closePercent,
  ),
  'es-AR': region(
    'es',
    ['Spanish (Argentina)', 'Español (Argentina)'],
    {
      ...spanish,
      short: 'd/M/yyyy',
      medium: 'd MMM y',
      full: 'EEEE, d de MMMM de y',
      timestamp: 'HH:mm:ss',
    },
    { dayPeriods: ['a.m.', 'p.m.'], names: NAMES.argentina },
    { decimal: ',', group: '.' },
  ),
  'es-MX': region(
    'es',
    ['Spanish (Mexico)', 'Español (Mexico)'],
    {
      short: 'dd/MM/yyyy',
      medium: 'd MMM y',
      long: 'dd de MMMM de yyyy',
      full: wideFull,
      month: 'dd de MMMM',
      year: 'MMMM de yyyy',
      timestamp: 'H:mm:ss',
    },
    { dayPeriods: ['a.m.', 'p.m.'], names: NAMES.capitalized },
    closePercent,
  ),
  'es-US': region(
    'es',
    ['Spanish (United States)', 'Español (Estados Unidos)'],
    {
      ...spanish,
      short: 'M/d/yyyy',
      medium: 'MMM d, yyyy',
      full: wideFull,
      month: 'MMMM d',
      timestamp: 'h:mm:ss a',
    },
    { dayPeriods: ['AM', 'PM'], names: NAMES.capitalized },
    { groupSizes: [3, 0] },
  ),
  'en-US': english,
});
