import { english } from 'voskix/cultures/english.mjs';
import { Locale } from 'voskix/locale/english';
import { DateUtils } from '../../../common/dates/DateUtils';
import { displayLocale } from '../../../common/dates/displayLocale';
import { firstDayOfWeek } from '../dates/monthGrid';

const NAME = 'en-US';

/**
 * Gives the library's one bundled culture the names, the clock and the week of the app's display locale, and returns the
 * settings that make a view use it. No culture file has to be fetched, so this also works without a network.
 */
export function cultureSettings(): { locale: string; firstDayOfWeek: number } {
  const bundled = Locale.cultures[NAME] ?? {};
  const { AM, PM } = DateUtils.getMeridiem();
  const time = displayLocale().timePattern.replace('A', 'a');
  const abbreviated = DateUtils.getWeekDaysMin();
  const calendars = english.calendars?.map((calendar) => ({
    ...calendar,
    days: { wide: DateUtils.getWeekDays(), abbreviated, narrow: abbreviated.map((day) => day.slice(0, 2)) },
    months: { wide: DateUtils.getMonths(), abbreviated: DateUtils.getMonthsShort() },
    dateFormat: { ...calendar.dateFormat, hour: time },
    timeFormat: time,
    dayPeriods: [AM.description, PM.description],
  }));
  const messages = { ...bundled.messages, Today: { id: 'Today', value: DateUtils.getToday() } };
  // The record is changed in place, because it is also the current one: the week view writes its hours in that.
  Locale.addCulture(NAME, Object.assign(bundled, { calendars, messages }));
  return { locale: NAME, firstDayOfWeek: firstDayOfWeek() };
}
