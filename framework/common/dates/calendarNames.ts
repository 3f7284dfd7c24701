import { regional } from '../facts/regional';
import { getString } from '../facts/texts';
import { askOnce, displayLocale, localeFor } from './displayLocale';

/** The months as the keys of their texts name them. */
const ENGLISH_MONTHS =
  'January February March April May June July August September October November December'.split(' ');

/** "Today" and "Tomorrow" as a heading begins. */
function relativeDay(daysFromToday: number): string {
  const { code } = displayLocale();
  return askOnce(`${code} ${daysFromToday}`, () => {
    const word = new Intl.RelativeTimeFormat(code, { numeric: 'auto' }).format(daysFromToday, 'day');
    return word.charAt(0).toLocaleUpperCase(code) + word.slice(1);
  });
}

/** Names of months and weekdays in the locale in which dates are shown, unless said otherwise. */
export const calendarNames = {
  getToday: (): string => relativeDay(0),
  getTomorrow: (): string => relativeDay(1),
  /** Sunday first. */
  getWeekDays: (): string[] => displayLocale().names('weekday', 'long'),
  getWeekDaysMin: (): string[] => displayLocale().names('weekday', 'short'),
  getMonths: (): string[] => displayLocale().names('month', 'long'),
  getMonthsShort: (): string[] => displayLocale().names('month', 'short'),
  /** Gives the months' names in the user's language, which can differ from the locale. */
  getTranslatedMonths: (): string[] => ENGLISH_MONTHS.map((month) => getString(`Label_${month}`, month)),
  /** Gives the week's first day, 0 (Sunday) to 6, by the server's configuration. */
  getFirstDayOfWeek: (): number =>
    (regional.serverLocale ? localeFor(regional.serverLocale) : displayLocale()).weekStart,
};
