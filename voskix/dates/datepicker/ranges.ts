// How picks make a range. The state stands in the setting `range`, which the month view shares and paints.
//
//     empty ─► a pick ─► half ─► a pick within the limits ─► complete, the popup closes ─► a pick ─► half
import { clock } from '../../core/dates';
import { asDate, asKey, type DayValue, dateOf, dateOfKey, daysBetween } from '../days';
import type { RangePart } from '../monthview/settings';
import type { DatePicker } from './DatePicker';
import { format, parse } from './pattern';

export interface CalendarDay {
  year: number;
  month: number;
  day: number;
}

function partOf(picker: DatePicker, date: Date): RangePart {
  const cell = picker.calendarAPI?.cellOf(asKey(picker, date));
  const row = cell?.parent();
  return { date: picker.inCalendar(date), cell, row, rowIdx: row?.index(), cellIdx: cell?.index() };
}

export function setRangeFirstPart(this: DatePicker, value: DayValue): void {
  const { range } = this.settings;
  this.setCurrentDate(value);
  range.first = partOf(this, asDate(value));
  const [min, max] = [0, -1].map((place) => this.calendarAPI?.dayMap.at(place));
  if (!min || !max) return;
  const [minDate, maxDate] = [min, max].map(({ key }) => this.inCalendar(dateOfKey(this, key)));
  range.extra = { minCell: min.elem, maxCell: max.elem, min: minDate, max: maxDate, cellLength: 7 };
}

/** The end that a pick gives a range: moved out to its least length, or nothing where it begins a new range. */
function endFor(picker: DatePicker, start: Date, pick: Date): Date | undefined {
  const { selectForward, selectBackward, minDays, maxDays } = picker.settings.range;
  const days = daysBetween(start, pick);
  if ((selectForward && days < 0) || (selectBackward && days > 0)) return undefined;
  const limit = (count: number): Date | undefined => {
    const reach = count > 0 ? picker.calendarAPI?.getDifferenceToDate(start, count) : undefined;
    const day = days < 0 || selectBackward ? reach?.before : reach?.after;
    return day && asDate(day);
  };
  const [nearest, farthest] = [limit(minDays), limit(maxDays)];
  if (farthest && Math.abs(days) > Math.abs(daysBetween(start, farthest))) return undefined;
  return nearest && Math.abs(days) < Math.abs(daysBetween(start, nearest)) ? nearest : pick;
}

function begin(picker: DatePicker, date: Date): void {
  picker.resetRange({ cell: picker.calendarAPI?.cellOf(asKey(picker, date)) });
  picker.setRangeFirstPart(date);
  picker.write(picker.isOpen() ? picker.getRangeValue() : format(picker, date));
  picker.setPlaceholder();
  const startDate = picker.inCalendar(date);
  picker.settings.range.data = {
    value: picker.text,
    dates: [startDate],
    startDate,
    start: format(picker, date),
  };
}

function complete(picker: DatePicker, one: Date, other: Date): void {
  const { range } = picker.settings;
  const [from, to] = other < one ? [other, one] : [one, other];
  range.first = partOf(picker, from);
  range.second = partOf(picker, to);
  picker.write(picker.getRangeValue());
  const [startDate, endDate] = [picker.inCalendar(from), picker.inCalendar(to)];
  const dates = picker.calendarAPI?.getDateRange(startDate, endDate) ?? [startDate];
  range.data = {
    value: picker.text,
    dates,
    startDate,
    start: format(picker, from),
    endDate,
    end: format(picker, to),
  };
  picker.closeCalendar();
  if (picker.isFocusAfterClose) picker.focusField();
  picker.isFocusAfterClose = false;
}

/** Adds a date to the range, and writes the field. With the popup closed, the date is a whole range. */
export function setRangeToElem(this: DatePicker, value?: DayValue | null, isFirst = false): void {
  const { first, second, end } = this.settings.range;
  const date = value ? asDate(value) : clock.now();
  this.setCurrentDate(date);
  if (!this.isOpen() && !isFirst) {
    const preset = typeof end === 'string' ? parse(this, end) : end;
    complete(this, date, (value && preset) || date);
    return;
  }
  const start = !isFirst && !second?.date && first?.date ? asDate(first.date) : undefined;
  const last = start && endFor(this, start, date);
  if (start && last) complete(this, start, last);
  else begin(this, date);
}

/** Forgets the ends of the range, and on request the last choice too. The given cell stays selected. */
export function resetRange(
  this: DatePicker,
  { cell, isData }: { cell?: JQuery; isData?: boolean } = {},
): void {
  const { range } = this.settings;
  if (!range.useRange) return;
  range.first = range.second = range.extra = undefined;
  if (isData) range.data = undefined;
  this.calendarAPI?.cells
    .removeClass('range range-next range-prev range-selection end-date is-selected')
    .removeAttr('aria-selected');
  cell?.addClass('is-selected');
}

export function clearRangeDates(this: DatePicker): void {
  const { range } = this.settings;
  if (range.useRange) Object.assign(range, { start: '', end: '', data: undefined });
}

/** Makes a week the range, and announces nothing. */
export function setWeekRange(this: DatePicker, first: CalendarDay, last: CalendarDay): void {
  const dayOf = ({ year, month, day }: CalendarDay): Date => dateOf(this, year, month, day);
  this.setCurrentDate(dayOf(last));
  complete(this, dayOf(first), dayOf(last));
  this.calendarAPI?.cells.removeClass('is-selected range').removeAttr('aria-selected');
}
