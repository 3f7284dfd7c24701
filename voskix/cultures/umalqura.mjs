// The Umm al-Qura calendar of the Arabic culture files: its years as data, and the conversion that reads them.

/** @typedef {import('../locale/state').CultureCalendar} CultureCalendar */

const DAY_MS = 86_400_000;
const FIRST_YEAR = 1318;
const LAST_YEAR = 1500;
/** The calendar's first day, 1 Muharram 1318. */
const START = Date.UTC(1900, 3, 30);

const dayOfMonth = new Intl.DateTimeFormat('en-u-ca-islamic-umalqura-nu-latn', {
  day: 'numeric',
  timeZone: 'UTC',
});

/** Gives for each year the bits of its months of 30 days, the first month lowest, and its first day. */
function years() {
  /** @type {[number, number][]} */
  const rows = [];
  let start = START;
  for (let year = FIRST_YEAR; year <= LAST_YEAR; year++) {
    const first = start;
    let bits = 0;
    for (let month = 0; month < 12; month++) {
      const isLong = dayOfMonth.format(start + 29 * DAY_MS) === '30';
      if (isLong) bits |= 1 << month;
      start += (isLong ? 30 : 29) * DAY_MS;
    }
    rows.push([bits, first]);
  }
  return { yearInfo: rows, minDate: START, maxDate: start - 1 };
}

/**
 * Converts a date to Umm al-Qura parts. It travels as text in the culture file, so it uses nothing around it.
 * @this {CultureCalendar} @param {Date} date
 */
function fromGregorian(date) {
  const { yearInfo = [], minDate = 0, maxDate = 0 } = this;
  const time = date.getTime() - date.getTimezoneOffset() * 60_000;
  if (!(time >= minDate && time <= maxDate)) return undefined;
  const index = yearInfo.findLastIndex(([, start]) => start <= time);
  let [bits, start] = yearInfo[index] ?? [0, 0];
  let days = Math.floor((time - start) / 86_400_000);
  let month = 0;
  for (let length = 29 + (bits & 1); days >= length; length = 29 + (bits & 1)) {
    days -= length;
    bits >>= 1;
    month++;
  }
  const clock = [date.getHours(), date.getMinutes(), date.getSeconds(), date.getMilliseconds()];
  return [index + 1318, month, days + 1, ...clock];
}

/**
 * The Umm al-Qura calendar of a culture: the patterns of its Gregorian one, with other months.
 * @param {CultureCalendar} gregorian @param {(tag: string) => CultureCalendar['months']} monthsOf
 * @returns {CultureCalendar}
 */
export const umalqura = (gregorian, monthsOf) => ({
  ...gregorian,
  name: 'islamic-umalqura',
  months: monthsOf('islamic-umalqura'),
  ...years(),
  fromGregorian,
});
