// The culture that the library speaks when nothing else is loaded, written by hand: it must not change with the
// version of Node that builds the library.

/** @typedef {import('../locale/state').DateFormats} DateFormats */

/** @param {string} names */
const list = (names) => names.split(' ');

/** The names of all English cultures. */
export const ENGLISH_NAMES = {
  days: {
    wide: list('Sunday Monday Tuesday Wednesday Thursday Friday Saturday'),
    abbreviated: list('Sun Mon Tue Wed Thu Fri Sat'),
    narrow: list('S M T W T F S'),
  },
  months: {
    wide: list('January February March April May June July August September October November December'),
    abbreviated: list('Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'),
  },
};

/**
 * All patterns of a culture: those with a time follow from the date and the time with seconds.
 * @param {Pick<DateFormats, 'short' | 'medium' | 'long' | 'full' | 'month' | 'year' | 'timestamp'> & Partial<DateFormats>} given
 * @returns {DateFormats}
 */
export function dateFormats({ short, medium, long, full, month, year, timestamp, ...others }) {
  const hour = timestamp.replace(/.ss/, '');
  const timestampMillis = timestamp.replace('ss', 'ss.SSS');
  const { separator = '/', timeSeparator = ':', dayOfWeek = 'EEE d' } = others;
  const { datetimeMillis = `${short} ${timestampMillis}` } = others;
  return {
    separator,
    timeSeparator,
    short,
    medium,
    long,
    full,
    month,
    year,
    dayOfWeek,
    timestamp,
    timestampMillis,
    hour,
    datetime: `${short} ${hour}`,
    datetimeMillis,
    timezone: `${short} ${hour} zz`,
    timezoneLong: `${short} ${hour} zzzz`,
  };
}

/** @type {import('../locale/state').CultureRecord} */
export const english = {
  language: 'en',
  englishName: 'English (United States)',
  nativeName: 'English (United States)',
  direction: 'left-to-right',
  calendars: [
    {
      name: 'gregorian',
      dateFormat: dateFormats({
        short: 'M/d/yyyy',
        medium: 'MMM d, yyyy',
        long: 'MMMM d, yyyy',
        full: 'EEEE, MMMM d, y',
        month: 'MMMM d',
        year: 'MMMM yyyy',
        timestamp: 'h:mm:ss a',
      }),
      ...ENGLISH_NAMES,
      timeFormat: 'h:mm a',
      dayPeriods: ['AM', 'PM'],
      firstDayofWeek: 0,
    },
  ],
  currencySign: '$',
  currencyFormat: '¤###',
  numbers: {
    percentSign: '%',
    percentFormat: '### %',
    percentSuffix: ' %',
    percentPrefix: '',
    minusSign: '-',
    decimal: '.',
    group: ',',
    groupSizes: [3, 3],
  },
  punctuation: { comma: ',' },
};
