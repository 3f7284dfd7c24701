import dayjs from 'dayjs';
import { regional } from '../facts/regional';
import { storedJson } from '../storage/LocalStore';

/** Latin digits and our calendar in every locale: the same numbers stand in fields that the technician types into. */
const PLAIN = { calendar: 'gregory', numberingSystem: 'latn', timeZone: 'UTC' } as const;

export interface DisplayLocale {
  /** The locale's name in Day.js: `dayjs(...).locale(name)`. */
  readonly name: string;
  readonly code: string;
  /** Texts of a date's part: the months as they read without a day, the weekdays. */
  names(type: 'month' | 'weekday', length: 'long' | 'short'): string[];
  /** The months as they read beside a day, which some languages inflect. */
  readonly monthsBesideDay: readonly string[];
  readonly weekStart: number;
  /** The short time in the tokens of Day.js, such as "h:mm A". */
  readonly timePattern: string;
  /** Dates in the tokens of Day.js: a day in words, the same with its weekday, and its month with the year. */
  readonly datePatterns: Readonly<Record<'long' | 'full' | 'year', string>>;
}

const EXAMPLE = Date.UTC(2024, 8, 1, 8, 5); // a Sunday; day, month and hour have one digit
const MONTHS = Array.from({ length: 12 }, (_, month) => Date.UTC(2024, month, 1));
const HOURS = Array.from({ length: 24 }, (_, hour) => Date.UTC(2024, 0, 1, hour));
const WEEKDAYS = Array.from({ length: 7 }, (_, day) => Date.UTC(2024, 8, 1 + day));

type Part = Intl.DateTimeFormatPart;
const isNumber = (text: string): boolean => /^\d+$/.test(text);

/** Day.js' token for a part of a formatted date. */
function tokenOf({ type, value }: Part, hasMeridiem: boolean): string {
  switch (type) {
    case 'weekday':
      return 'dddd';
    case 'day':
      return value.length > 1 ? 'DD' : 'D';
    case 'month':
      if (!isNumber(value)) return 'MMMM';
      return value.length > 1 ? 'MM' : 'M';
    case 'year':
      return 'YYYY';
    case 'hour':
      return (hasMeridiem ? 'h' : 'H').repeat(value.length);
    case 'minute':
      return 'mm';
    case 'second':
      return 'ss';
    case 'dayPeriod':
      return 'A';
    default: {
      const text = value.replaceAll('\u202f', ' ');
      return /\p{L}/u.test(text) ? `[${text}]` : text;
    }
  }
}

/** The device's answers about its locales. A renewed browser may write dates otherwise. */
export const keptAnswers = storedJson<Record<string, unknown>>('dateWords', {});
const browser = globalThis.navigator?.userAgent;
let answers: Record<string, unknown> | undefined;

/**
 * Asks the device once for all starts. It is slow to answer, and to the first question it reads all its locales, for which
 * the first cards would wait.
 */
export function askOnce<T>(question: string, ask: () => T): T {
  if (!answers) {
    const known = keptAnswers.get();
    answers = known.browser === browser ? known : { browser };
  }
  if (!Object.hasOwn(answers, question)) {
    answers[question] = ask();
    keptAnswers.set(answers);
  }
  return answers[question] as T;
}

const questionOf = (code: string, options: Intl.DateTimeFormatOptions): string =>
  `${code} ${JSON.stringify(options)}`;

const patternOf = (code: string, options: Intl.DateTimeFormatOptions): string =>
  askOnce(questionOf(code, options), () => {
    const parts = new Intl.DateTimeFormat(code, { ...PLAIN, ...options }).formatToParts(EXAMPLE);
    const hasMeridiem = parts.some((part) => part.type === 'dayPeriod');
    return parts.map((part) => tokenOf(part, hasMeridiem)).join('');
  });

/** One part of each instant, as it reads within a whole date or time. */
const partsOf = (
  code: string,
  options: Intl.DateTimeFormatOptions,
  type: Part['type'],
  instants: readonly number[],
): string[] =>
  askOnce(`${questionOf(code, options)} ${type}`, () => {
    const format = new Intl.DateTimeFormat(code, { ...PLAIN, ...options });
    return instants.map((at) => format.formatToParts(at).find((part) => part.type === type)?.value ?? '');
  });

/** Monday to Sunday are 1 to 7. */
interface WeekInfo {
  readonly firstDay: number;
}
type LocaleWithWeek = Intl.Locale & { getWeekInfo?(): WeekInfo; readonly weekInfo?: WeekInfo };

const weekStartOf = (code: string): number =>
  askOnce(`${code} week`, () => {
    const locale: LocaleWithWeek = new Intl.Locale(code);
    return ((locale.getWeekInfo?.() ?? locale.weekInfo)?.firstDay ?? 1) % 7;
  });

function makeLocale(code: string): DisplayLocale {
  const names: DisplayLocale['names'] = (type, length) => {
    if (type === 'month' && length === 'long') {
      // Greek inflects a month without a year, too. Chinese and Japanese only count one that has a year.
      const besideYear = partsOf(code, { month: 'long', year: 'numeric' }, type, MONTHS);
      if (!besideYear.some(isNumber)) return besideYear;
    }
    return askOnce(questionOf(code, { [type]: length }), () => {
      const { format } = new Intl.DateTimeFormat(code, { ...PLAIN, [type]: length });
      return (type === 'month' ? MONTHS : WEEKDAYS).map((instant) => format(instant));
    });
  };
  const meridiems = partsOf(code, { hour: 'numeric', hour12: true }, 'dayPeriod', HOURS);
  const meridiem = (hour: number): string => meridiems[hour] ?? '';
  const monthsOfDates = (length: 'long' | 'short'): string[] =>
    partsOf(code, { day: 'numeric', month: length }, 'month', MONTHS);

  const monthsBesideDay = monthsOfDates('long');
  const time = patternOf(code, { timeStyle: 'short' });
  const longDate = patternOf(code, { dateStyle: 'long' });
  const fullDate = patternOf(code, { dateStyle: 'full' });
  const weekStart = weekStartOf(code);
  const name = `device-${code.toLowerCase()}`;
  const locale = {
    name,
    weekStart,
    months: monthsBesideDay,
    monthsShort: monthsOfDates('short'),
    weekdays: names('weekday', 'long'),
    weekdaysShort: names('weekday', 'short'),
    weekdaysMin: names('weekday', 'short'),
    meridiem: (hour: number, _minute: number, isLower: boolean): string =>
      isLower ? meridiem(hour).toLowerCase() : meridiem(hour),
    formats: {
      LT: time,
      LTS: patternOf(code, { timeStyle: 'medium' }),
      L: patternOf(code, { year: 'numeric', month: '2-digit', day: '2-digit' }),
      LL: longDate,
      LLL: `${longDate} ${time}`,
      LLLL: `${fullDate} ${time}`,
    },
    relativeTime: {},
  };
  dayjs.locale(locale, undefined, true);
  const year = patternOf(code, { year: 'numeric', month: 'long' });
  return {
    name,
    code,
    names,
    monthsBesideDay,
    weekStart,
    timePattern: time,
    datePatterns: { long: longDate, full: fullDate, year },
  };
}

const locales = new Map<string, DisplayLocale>();

/** Made once from what the device knows about the locale, so that any locale works without a download. */
export function localeFor(code: string): DisplayLocale {
  const known = locales.get(code);
  if (known) return known;
  let locale: DisplayLocale;
  try {
    locale = makeLocale(code.replaceAll('_', '-'));
  } catch {
    locale = makeLocale('en'); // the server's code is none
  }
  locales.set(code, locale);
  return locale;
}

const deviceLocale = (): string => globalThis.navigator?.language || 'en';

/** The locale in which dates are shown: the server configuration's, or the device's own. */
export const displayLocale = (): DisplayLocale =>
  localeFor((regional.useDeviceLocale ? undefined : regional.serverLocale) || deviceLocale());
