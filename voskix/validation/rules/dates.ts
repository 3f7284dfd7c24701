// The built-in checks of dates and times.
import $ from 'jquery';
import { parseSettings } from '../../core/settings';
import { Locale } from '../../locale/Locale';
import type { ParseOptions } from '../../locale/parseDate';
import { type DisabledDays, isAvailable, withLists } from './disabledDays';
import type { BuiltInCheck, CellContext } from './ValidationRule';

/** What the checks read of a date or time picker, or of a grid column's editor. */
interface PickerSettings {
  dateFormat?: string;
  timeFormat?: string;
  showTime?: boolean;
  useUTC?: boolean;
  disable?: DisabledDays;
  /**
   * Without a separator, `rangeDate` splits at " - ".
   */
  range?: { separator?: string };
  locale?: string | null;
  language?: string | null;
}
interface Picker {
  settings: PickerSettings;
  pattern?: string;
  locale?: { name?: string };
  currentCalendar?: { name?: string };
}

/** The patterns that name no whole date, and are read leniently. */
const PARTIAL_PATTERNS = ['MMMM', 'MMM', 'MM', 'MMMM d', 'd MMMM', 'yyyy'];

/**
 * Reads the first element only, and gives undefined for an empty set or a field without such a
 * picker.
 */
const pickerOf = ([field]: JQuery, name: 'datepicker' | 'timepicker'): Picker | undefined =>
  field && $.data(field, name);

/** The culture and calendar in which a picker reads and writes. */
export const cultureOf = (picker: Picker | undefined): ParseOptions => ({
  locale: picker?.locale?.name ?? picker?.settings.locale ?? undefined,
  language: picker?.settings.language ?? undefined,
  calendarName: picker?.currentCalendar?.name,
});

/** The value as the date that a grid's cell stands for, or that the column's formatter makes of it. */
function cellValue(value: unknown, { row, cell, column, moment }: CellContext = {}): unknown {
  // The row's own date comes before anything that would have to be formatted or read first.
  if (moment) return moment;
  const formatted = column?.formatter?.(row, cell, value, column, true);
  // A formatter that answers with text is ignored, and the raw value goes on to be parsed.
  return formatted instanceof Date ? formatted : value;
}

export const date: BuiltInCheck = (rule, given, { field, context }) => {
  const picker = pickerOf(field, 'datepicker');
  // Set before the outcome is known; the text matters only if the check fails.
  rule.message = Locale.translate(picker?.settings.showTime ? 'InvalidDateTime' : 'InvalidDate');
  const value = cellValue(given, context);
  // A date object has no text to compare with a pattern, so only its validity counts.
  if (value instanceof Date) return Locale.isValidDate(value);

  const text = String(value ?? '');
  const { datetime, short } = Locale.calendar().dateFormat;
  const named = [context?.column?.sourceFormat, context?.column?.dateFormat, picker?.pattern];
  // The column's formats come before the picker's. With none of them a colon decides: "5.3.2024
  // 14:30" is read as date and time, "5.3.2024" as a short date.
  const pattern = named.find((each) => typeof each === 'string') ?? (text.includes(':') ? datetime : short);
  // A picker also takes "5.3.2024", and writes it in full when it was typed.
  const isStrict = !picker && !PARTIAL_PATTERNS.includes(pattern);
  // An empty field passes, as it is for the rule "required" to object to it.
  return text === '' || !!Locale.parseDate(text, { ...cultureOf(picker), pattern }, isStrict);
};

function patternOf({ dateFormat, timeFormat, showTime }: PickerSettings): string {
  const calendar = Locale.calendar();
  const day = dateFormat && dateFormat !== 'locale' ? dateFormat : calendar.dateFormat.short;
  const time = timeFormat || calendar.timeFormat;
  // The time is added only where the day's pattern lacks it: "yyyy-MM-dd" with "HH:mm" gives
  // "yyyy-MM-dd HH:mm", while a `dateFormat` that already ends in "HH:mm" stays as it is.
  return showTime && !day.includes(time) ? `${day} ${time}` : day;
}

export const availableDate: BuiltInCheck = (rule, given, { field, rules, context }) => {
  rule.message = Locale.translate('UnavailableDate');
  if (given === '') return true;
  // Asks the registry, so that a page's own rule "date" decides here as well.
  if (!rules.date?.check(given, field, context)) {
    rule.message = ''; // the rule "date" says what is wrong
    return false;
  }
  const { column } = context ?? {};
  const picker = pickerOf(field, 'datepicker');
  // The column's editor options replace the picker's settings as a whole; the two are not merged.
  const settings = (column?.editorOptions as PickerSettings | undefined) ?? picker?.settings ?? {};
  if (!settings.disable) return true;

  const value = cellValue(given, context);
  const format = column?.sourceFormat || column?.dateFormat || picker?.pattern || patternOf(settings);
  // A format that is no string is taken as complete parse options, and then the picker's culture
  // is not added.
  const options =
    typeof format === 'string' ? { ...cultureOf(picker), pattern: format } : (format as ParseOptions);
  const read = value instanceof Date ? value : Locale.parseDate(String(value), options);
  // Parsing may give a date of the Umalqura calendar, but `isAvailable` reckons with a `Date`.
  const day = !read || read instanceof Date ? read : Locale.umalquraToGregorian(read);
  // What yields no day passes, since this rule judges only days that could be read. `withLists`
  // changes the picker's or column's own setting in place.
  return !day || isAvailable(day, withLists(settings.disable), settings.useUTC);
};

export const rangeDate: BuiltInCheck = (rule, value, { field, rules }) => {
  rule.message = Locale.translate('rangeDate');
  const picker = pickerOf(field, 'datepicker');
  // "1.3.2024 - 5.3.2024" gives two halves, and a single date gives one. Without a picker, or with
  // more than two parts, nothing is judged.
  const halves = String(value ?? '').split(picker?.settings.range?.separator ?? ' - ');
  if (!picker || halves.length > 2) return true;
  // While the second date is being chosen, the field shows the pattern in its place.
  const open = halves.length === 2 ? halves.indexOf(picker.pattern ?? '') : -1;
  // If no half is open, `open` is -1, which matches no index, and both are kept.
  const dates = halves.filter((_half, index) => index !== open);
  // Both halves go through "date" before either goes through "availableDate", so an unreadable
  // second date is reported ahead of an unavailable first one.
  for (const other of [rules.date, rules.availableDate])
    for (const half of dates)
      if (other && !other.check(half, field)) {
        // The other rule's message is read right after its check, which has just written it; the
        // next check would overwrite it. The half in brackets tells which of the two dates is
        // meant.
        rule.message = `${other.message} (${half})`;
        return false;
      }
  return true;
};

function maskFormatOf(field: JQuery): string | undefined {
  // Settings that can't be parsed count as naming no format, so that `time` falls back to the
  // calendar's instead of throwing.
  try {
    return (parseSettings(field).patternOptions as { format?: string } | undefined)?.format;
  } catch {
    return undefined;
  }
}

export const time: BuiltInCheck = (rule, given, { field, context }) => {
  const value = cellValue(given, context);
  // Empty values and date objects pass before the message is touched.
  if (!value || value instanceof Date) return true;
  rule.message = Locale.translate('InvalidTime');
  const picker = pickerOf(field, 'timepicker');
  const culture = cultureOf(picker);
  const { sourceFormat, timeFormat } = context?.column ?? {};
  // An empty format is skipped here, so that the next source gets its turn.
  const own = [sourceFormat, timeFormat].find((each) => typeof each === 'string' && each);
  // The first format found wins: the column's, the time picker's, that of the field's mask, then
  // the one usual in the picker's locale.
  const dateFormat =
    (own as string | undefined) ||
    picker?.settings.timeFormat ||
    maskFormatOf(field) ||
    Locale.calendar(culture.locale).timeFormat;
  // Only a field without a time picker is held strictly to the format.
  return !!Locale.parseDate(String(value), { ...culture, dateFormat, strictTime: !picker });
};
