// A range as the field's text, and back.
import { clock } from '../../core/dates';
import { Locale } from '../../locale/Locale';
import { asDate, type DayValue, readDate } from '../days';
import type { DatePicker } from './DatePicker';
import { format, parse } from './pattern';

export function getRangeValue(this: DatePicker): string {
  const { first, second, separator } = this.settings.range;
  if (!first?.date) return '';
  const end = second?.date ? format(this, second.date) : this.settings.placeholder && this.pattern;
  return format(this, first.date) + (end ? separator + end : '');
}

function readEnd(picker: DatePicker, end: Date | string): Date | undefined {
  if (end instanceof Date) return end;
  // An Umm al-Qura picker also takes Gregorian dates.
  const date = parse(picker, end) ?? (picker.isIslamic && /\d{4}/.test(end) ? readDate(end) : undefined);
  return Locale.isValidDate(date) && (!picker.isIslamic || Locale.gregorianToUmalqura(date))
    ? date
    : undefined;
}

/** The two ends as they stand in a text. The pattern that stands in for a missing end is none. */
function halvesOf(picker: DatePicker, text: string): string[] {
  const { separator } = picker.settings.range;
  // A text whose second date is missing has lost the separator's last blank.
  const halves = `${text} `.split(separator).map((half) => half.trim());
  return halves.filter((half) => half && half !== picker.pattern);
}

/**
 * Reads the ends of the range: from the last choice while the text is still that one's, else from the text, and
 * for an empty field from the presets. False when the last choice stands.
 */
export function setRangeValueFromField(this: DatePicker): boolean {
  const { range } = this.settings;
  const text = range.value || this.text;
  if (range.data?.value !== text) range.data = undefined;
  const { data } = range;
  const given = text ? halvesOf(this, text) : [range.start, range.end];
  const ends: (DayValue | undefined)[] = data
    ? [data.startDate, data.endDate]
    : given.map((end) => readEnd(this, end));
  const [one, other] = ends.map((end) => end && asDate(end));
  const [first, second] = one && other && other < one ? [other, one] : [one, other];

  range.first = first ? { date: this.inCalendar(first) } : {};
  range.second = second ? { date: this.inCalendar(second) } : {};
  if (!text && first && second)
    Object.assign(range, { start: format(this, first), end: format(this, second) });
  this.calendarAPI?.setRangeSelected();
  // A text with an end that is no date stays as it was typed, for the rule to report.
  if (first && (!text || (ends.length <= 2 && ends.every(Boolean)))) this.write(this.getRangeValue());
  return !data;
}

/** Reads the range, and makes its start the date on which the popup opens. */
export function readRange(picker: DatePicker): void {
  if (!picker.text) picker.resetRange({ isData: true });
  picker.setRangeValueFromField();
  picker.setCurrentDate(picker.settings.range.first?.date ?? clock.now());
}
