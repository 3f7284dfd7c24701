import { english } from 'voskix/cultures/english.mjs';
import { Locale } from 'voskix/locale/english';
import { DateUtils } from '../../../common/dates/DateUtils';
import { displayLocale } from '../../../common/dates/displayLocale';
import { firstDayOfWeek } from '../dates/monthGrid';
import { text } from '../text';

const NAME = 'en-US';

/**
 * The library's words that its calendars show, as texts of the app. Their date chooser only turns to another date: the
 * button that clears a field elsewhere just closes it.
 */
const WORDS: readonly (readonly [id: string, key: string, fallback: string])[] = [
  ['AllDay', 'Label_AllDay', 'All day'],
  ['Apply', 'Label_Apply', 'Apply'],
  ['Calendar', 'Label_Calendar', 'Calendar'],
  ['Cancel', 'Button_Cancel', 'Cancel'],
  ['Clear', 'Button_Cancel', 'Cancel'],
  ['DatePickerTriggerButton', 'Label_ChooseDate', 'Choose a date'],
  ['Hour', 'Label_Hour', 'Hour'],
  ['More', 'Label_More', 'More'],
  ['Next', 'Label_Next', 'Next'],
  ['NextMonth', 'Label_NextMonth', 'Next month'],
  ['NextYear', 'Label_NextYear', 'Next year'],
  ['PressDown', 'Label_PressDown', 'Press Down Arrow to select'],
  ['Previous', 'Label_Previous', 'Previous'],
  ['PreviousMonth', 'Label_PreviousMonth', 'Previous month'],
  ['PreviousYear', 'Label_PreviousYear', 'Previous year'],
];

const LIBRARY_TOKENS: Readonly<Record<string, string>> = { dddd: 'EEEE', YYYY: 'yyyy', DD: 'dd', D: 'd' };

/** Writes a pattern of Day.js in the library's tokens. */
const libraryPattern = (pattern: string): string =>
  pattern.replace(/\[.*?\]|dddd|YYYY|DD?/g, (token) => LIBRARY_TOKENS[token] ?? token);

/**
 * Gives the library's one bundled culture the names, the clock and the week of the app's display locale, and returns the
 * settings that make a view use it. No culture file has to be fetched, so this also works without a network.
 */
export function cultureSettings(): { locale: string; firstDayOfWeek: number } {
  const bundled = Locale.cultures[NAME] ?? {};
  const { AM, PM } = DateUtils.getMeridiem();
  const { timePattern, datePatterns, monthsBesideDay } = displayLocale();
  const time = timePattern.replace('A', 'a');
  const dates = Object.fromEntries(
    Object.entries(datePatterns).map(([name, pattern]) => [name, libraryPattern(pattern)]),
  );
  const abbreviated = DateUtils.getWeekDaysMin();
  const calendars = english.calendars?.map((calendar) => ({
    ...calendar,
    days: { wide: DateUtils.getWeekDays(), abbreviated, narrow: abbreviated.map((day) => day.slice(0, 2)) },
    months: {
      wide: DateUtils.getMonths(),
      besideDay: monthsBesideDay,
      abbreviated: DateUtils.getMonthsShort(),
    },
    dateFormat: { ...calendar.dateFormat, ...dates, hour: time },
    timeFormat: time,
    dayPeriods: [AM.description, PM.description],
  }));
  const words = WORDS.map(([id, key, fallback]) => [id, { id, value: text(key, fallback) }]);
  const messages = {
    ...bundled.messages,
    ...Object.fromEntries(words),
    Today: { id: 'Today', value: DateUtils.getToday() },
  };
  // The record is changed in place, because it is also the current one: the week view writes its hours in that.
  Locale.addCulture(NAME, Object.assign(bundled, { calendars, messages }));
  return { locale: NAME, firstDayOfWeek: firstDayOfWeek() };
}
