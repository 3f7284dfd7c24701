import type { DayValue } from '../../dates/days';
import { calendar } from '../../locale/calendar';
import { type ParseOptions, parseDate } from '../../locale/parseDate';

/** Reads a date in the culture's calendar, or else as a Gregorian one, which cells show in Umm al-Qura cultures too. */
export function readDay(text: string, format?: string | ParseOptions): DayValue | undefined {
  const options = typeof format === 'object' ? format : { pattern: format };
  const pattern = options.pattern || calendar().dateFormat[options.date ?? 'short'];
  return parseDate(text, options) ?? parseDate(text, { ...options, pattern, calendarName: 'gregorian' });
}
