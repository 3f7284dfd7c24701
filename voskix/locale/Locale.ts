/*
 * Gathers the functions of the locale modules in one object and offers it both as an export and as
 * the global `Vosk.Locale`. The object keeps no values of its own: its accessors read and write
 * the state that the modules share, and its other members are mostly those modules' own functions
 * and records. The global is set when this module first runs, so a culture file that calls it has
 * to run later. A `Vosk` that already exists is kept.
 */
import { isRTL } from '../core/direction';
import { calendar, cultureOf } from './calendar';
import { flipIconsHorizontally } from './flipIcons';
import { formatDate, formatHour, formatHourRange, getTimeZone, pad } from './formatDate';
import { expandNumber, formatNumber, groupedNumber, truncateDecimals } from './formatNumber';
import * as loading from './loading';
import * as names from './names';
import { dateToUTC, isValidDate, newDateObj, parseDate } from './parseDate';
import { convertNumberToEnglish, parseNumber } from './parseNumber';
import { cultures, current, currentLanguage, languages, numbers, toLowerCase } from './state';
import { languageOf, translate } from './translate';
import { gregorianToUmalqura, isIslamic, umalquraToGregorian } from './umalqura';

/** The language of the page: its texts, dates, numbers and direction. */
export const Locale = {
  cultures,
  languages,
  // Read anew at each access; a plain property would hold on to the locale that was current when
  // the module loaded.
  get currentLocale() {
    return current.locale;
  },
  get currentLanguage() {
    return currentLanguage();
  },
  get culturesPath() {
    return loading.files.culturesPath;
  },
  // Writes into the `files` object of the loading module, so the path has one place and no copy
  // here.
  set culturesPath(folder: string) {
    loading.files.culturesPath = folder;
  },
  get minify() {
    return loading.files.minify;
  },
  set minify(isOn: boolean) {
    loading.files.minify = isOn;
  },
  dff: loading.arrivals,
  // A new array at each read, so changing it does not touch the arrivals.
  get appendedLocales() {
    return Object.keys(loading.arrivals);
  },
  /** Tells whether any culture is registered. */
  cultureInHead: () => Object.keys(cultures).length > 0,
  defaultLocales: names.defaultLocales,
  translatedLocales: names.translatedLocales,

  set: loading.set,
  setLanguage: loading.setLanguage,
  getLocale: loading.getLocale,
  setCurrentLocale: loading.setCurrentLocale,
  addCulture: loading.addCulture,
  appendLocaleScript: loading.appendLocaleScript,
  getCulturesPath: loading.getCulturesPath,
  updateLanguageTag: loading.updateLanguageTag,
  correctLocale: names.correctLocale,
  correctLanguage: names.correctLanguage,
  remapLanguage: names.remapLanguage,
  parentLocale: names.parentLocale,

  translate,
  useLanguage: languageOf,
  useLocale: cultureOf,
  isRTL,
  toLowerCase,
  flipIconsHorizontally,

  calendar,
  formatDate,
  formatHour,
  formatHourRange,
  getTimeZone,
  parseDate,
  newDateObj,
  isValidDate,
  dateToUTC,
  pad,
  isIslamic,
  gregorianToUmalqura,
  umalquraToGregorian,

  numbers,
  formatNumber,
  parseNumber,
  expandNumber,
  truncateDecimals,
  convertNumberToEnglish,
  toLocaleString: groupedNumber,
};

/**
 * Only `var` makes the name a property of `globalThis` for the type checker; `undefined` covers
 * the time before it is set.
 */
declare global {
  var Vosk: { readonly Locale: typeof Locale } | undefined;
}
// Culture files call `Vosk.Locale`, also where the library is part of a bundle.
globalThis.Vosk ??= { Locale };
