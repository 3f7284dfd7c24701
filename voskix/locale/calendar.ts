import { deepCopy } from '../core/objects';
import { parentLocale } from './names';
import {
  type CultureCalendar,
  type CultureRecord,
  cultures,
  current,
  type LocaleChoice,
  numbers,
} from './state';

/** The calendar of a culture that brings none: it has patterns, but no names. */
export const gregorian = (): CultureCalendar => ({
  name: 'gregorian',
  dateFormat: {
    separator: '/',
    timeSeparator: ':',
    short: 'M/d/yyyy',
    medium: 'MMM d, yyyy',
    long: 'MMMM d, yyyy',
    full: 'EEEE, MMMM d, y',
    month: 'MMMM d',
    year: 'MMMM yyyy',
    timestamp: 'h:mm:ss a',
    datetime: 'M/d/yyyy h:mm a',
  },
  timeFormat: 'HH:mm:ss',
  dayPeriods: ['AM', 'PM'],
});

/**
 * The calendar of a culture as a copy, with the names of another language if asked. The one asked for by name is
 * the registered record itself.
 */
export function calendar(locale?: string, language?: string, calendarName?: string): CultureCalendar {
  const record = (locale && cultures[locale]) || (locale ? undefined : current.locale.data);
  const [first] = record?.calendars ?? [];
  const named = calendarName && record?.calendars?.find((each) => each.name === calendarName);
  if (named) return named;
  if (!first) return gregorian();

  const copy = deepCopy(first);
  const lang = language?.slice(0, 2);
  const speaker =
    lang && lang !== locale?.slice(0, 2) ? cultures[parentLocale(lang).default ?? ''] : undefined;
  const names = speaker?.calendars?.[0];
  if (names) {
    const { days, months, dayPeriods } = deepCopy(names);
    Object.assign(copy, { days, months, dayPeriods });
  }
  return copy;
}

/** The culture of a formatting call. Another language changes the calendar's names, not the signs of the numbers. */
export function cultureOf({ locale, language }: LocaleChoice = {}): CultureRecord {
  const record = (locale && cultures[locale]) || current.locale.data;
  record.numbers ??= numbers();
  if (!language || !record.calendars?.length) return record;
  const [, ...others] = record.calendars;
  return { ...record, calendars: [calendar(record.name, language), ...others] };
}
