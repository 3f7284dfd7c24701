// Reading the field's text into a date, writing a date into it, and the keys that do so.
import { clock, dateUtils } from '../../core/dates';
import { Locale } from '../../locale/Locale';
import { parseTime } from '../../locale/parseTime';
import { asDate, type DayValue, dayInMonth, partsOf, startOfDay } from '../days';
import { insertToday } from './choosing';
import type { DatePicker } from './DatePicker';
import { format, hasField, lacksCulture, parse, timePatternOf } from './pattern';
import { readRange } from './rangeText';

const MONTH_DAY_YEAR = /\b(0?[1-9]|1[0-2])\/(0?[1-9]|[12]\d|3[01])\/(\d{4})/;

/** Reads a text, and puts in what the pattern leaves open. */
function read(picker: DatePicker, text: string): Date | undefined {
  const { pattern, calendarAPI: view, currentCalendar } = picker;
  const date = parse(picker, text);
  if (!date) return undefined;
  // The parser heeds the day period only beside a clock of twelve hours.
  const afternoon = picker.show24Hours && hasField(pattern, 'period') && currentCalendar.dayPeriods[1];
  if (afternoon && text.includes(afternoon) && date.getHours() < 12) date.setHours(date.getHours() + 12);
  if (hasField(pattern, 'day')) return date;

  const cell = view?.cells.filter('.is-selected');
  const day = view && cell?.length ? view.getCellDate(cell).day : partsOf(picker, clock.now())[2];
  const [year, month] = partsOf(picker, date);
  return new Date(
    dayInMonth(picker, year, month, day).setHours(date.getHours(), date.getMinutes(), date.getSeconds()),
  );
}

/** Reads a date with a time behind it as people type it: "3/5/2024 9 pm". */
function readWithTime(picker: DatePicker, text: string): Date | undefined {
  const { pattern, locale, language } = picker;
  const datePattern = pattern.replace(timePatternOf(pattern) ?? '', '').trim();
  if (datePattern === pattern) return undefined;
  for (const { 0: blank, index } of text.matchAll(/\s+/g)) {
    const date = parse(picker, text.slice(0, index), datePattern);
    const clock = date && parseTime(text.slice(index + blank.length), { locale: locale.name, language });
    if (clock) return new Date(date.setHours(...clock));
  }
  return undefined;
}

/** Makes the field's date the current one, and writes it in its proper form. What is no date stays as it was typed. */
export function setValueFromField(this: DatePicker): void {
  if (lacksCulture(this)) return;
  this.setCurrentCalendar();
  if (this.settings.range.useRange) {
    readRange(this);
    return;
  }
  const { text } = this;
  const date = read(this, text) ?? readWithTime(this, this.typedText);
  this.setCurrentDate(date ?? clock.now());
  if (!date || this.isUntouched) return;
  this.setValue(date, false);
  if (this.text !== text) this.raiseChange();
}

export function setValue(
  this: DatePicker,
  value?: DayValue | string | null,
  announces = false,
  skipsRange = false,
): void {
  this.writeLater = undefined;
  if (value && lacksCulture(this)) {
    this.writeLater = () => this.setValue(value, announces, skipsRange);
    return;
  }
  const date = typeof value === 'string' ? parse(this, value) : value && asDate(value);
  if (!value) {
    this.currentDate = null;
    this.write('');
    this.clearRangeDates();
  }
  if (!Locale.isValidDate(date)) return;
  this.setCurrentDate(date);
  const { useRange } = this.settings.range;
  if (!useRange) this.write(format(this, date));
  else if (!skipsRange) this.setRangeToElem(date, false);
  if (announces) this.raiseChange(!skipsRange);
}

/** A copy of the date with the time of the popup's lists; without them, at midnight. */
export function setTime<T extends DayValue>(this: DatePicker, value: T): T;
export function setTime(this: DatePicker, value: DayValue): DayValue {
  const { timepicker, settings } = this;
  if (!timepicker && settings.useCurrentTime) return value;
  const clock = timepicker?.selectedClock ?? [0, 0, 0];
  if (!(value instanceof Date)) return [...value.slice(0, 3), ...clock, timepicker ? (value[6] ?? 0) : 0];
  return timepicker ? new Date(new Date(value).setHours(...clock)) : startOfDay(value);
}

export function setToday(this: DatePicker, movesFocus = false): void {
  const now = clock.now();
  this.setCurrentDate(now);
  if (this.isReadonly() || this.isDisabled()) return;
  const today = this.settings.useCurrentTime ? now : this.setTime(now);
  if (this.isOpen()) insertToday(this, today, movesFocus);
  else this.setValue(today, true);
}

/** Steps the date by a day. */
export function adjustDay(this: DatePicker, goesUp: boolean, text = this.text): void {
  if (this.isReadonly() || this.isDisabled() || lacksCulture(this)) return;
  // What has been typed counts, also before the field is left.
  const typed = read(this, text);
  if (this.currentDate) this.setCurrentDate(typed ?? this.currentDate);
  else if (typed || MONTH_DAY_YEAR.test(text)) this.setValue(typed ?? new Date(text), true, true);
  if (!this.currentDate) this.setToday();

  const date = dateUtils.add(this.currentDate ?? clock.now(), goesUp ? 1 : -1);
  this.setCurrentDate(date);
  this.write(format(this, date));
  this.raiseChange(false);
}

/** Answers a key on the field; false when it has been used. */
export function handleFieldKey(picker: DatePicker, key: string): boolean {
  const { todayWithKeyboard, incrementWithKeyboard, dateFormat } = picker.settings;
  const steps = incrementWithKeyboard && !dateFormat.includes('-');
  if (key === 'ArrowDown' && !picker.isOpen()) picker.openCalendar();
  else if (key.toLowerCase() === 't' && todayWithKeyboard) picker.setToday();
  else if (['-', '+', '='].includes(key) && steps) picker.adjustDay(key !== '-');
  else return true;
  return false;
}
