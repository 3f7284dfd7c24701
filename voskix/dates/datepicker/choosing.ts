// What a day, a month, Today and the buttons of the popup write into the field.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { Locale } from '../../locale/Locale';
import { formatAs } from '../culture';
import { asDate, type DayValue, dateOf, keyOf, partsOf, weekOf } from '../days';
import { markSelected, revealDay } from '../monthview/selection';
import type { SelectedDayArgs } from '../monthview/settings';
import { hasGoneOn } from '../pickerfield/popover';
import { showClock } from '../timepicker/selectors';
import type { DatePicker } from './DatePicker';
import { parse } from './pattern';
import type { CalendarDay } from './ranges';

export function leave(picker: DatePicker): void {
  picker.closeCalendar();
  if (!hasGoneOn(picker)) picker.focusField();
}

/** Answers a day that was picked in the month view. */
export function pickDay(picker: DatePicker, { year, month, day, close }: SelectedDayArgs): void {
  const { range } = picker.settings;
  const date = dateOf(picker, year, month, day);
  picker.setCurrentDate(date);
  if (range.useRange && range.selectWeek) {
    const named = (each: Date): CalendarDay => {
      const parts = partsOf(picker, each);
      return { year: parts[0], month: parts[1], day: parts[2] };
    };
    const [first, last] = weekOf(date, picker.calendarAPI?.firstWeekday);
    picker.setWeekRange(named(first), named(last));
    picker.raiseChange();
    leave(picker);
    return;
  }
  picker.insertDate(date);
  // Enter and Space close the popup. After a tap it stays, until Apply.
  if (close && !range.useRange) leave(picker);
}

/** Writes a date of the popup into the field, unless it is disabled, and marks its cell. */
export function insertDate(this: DatePicker, value: DayValue, isToday = false): void {
  const { calendarAPI: view, settings } = this;
  let date = Array.isArray(value) || value instanceof Date ? asDate(value) : undefined;
  if (!view || !this.isOpen() || !Locale.isValidDate(date)) return;
  const cell = revealDay(view, keyOf(this, date));
  if (!cell.hasClass('is-disabled')) {
    if (settings.showTime && isToday) this.time = formatAs(this, date, 'hour');
    if (settings.showTime && (!isToday || settings.roundToInterval)) date = this.setTime(date);
    this.setValue(date, true);
    if (!this.isOpen()) return;
    if (isToday && this.timepicker) showClock(this.timepicker, date);
    const selected = view.cells.filter('.is-selected').removeAttr('aria-selected');
    if (!settings.range.useRange) selected.removeClass('is-selected range');
    markSelected(view, cell);
  }
  view.activeTabindex(cell, !hasGoneOn(this));
}

/** Gives the day that the field holds the time that was just chosen. A day is written at once too, without Apply. */
export function takeTime(picker: DatePicker): void {
  const day = picker.settings.range.useRange ? undefined : parse(picker, picker.text);
  const date = day && picker.setTime(day);
  if (date && date.getTime() !== day.getTime()) picker.setValue(date, true);
}

export function insertSelectedDate(this: DatePicker, given?: JQuery | HTMLElement): void {
  const view = this.calendarAPI;
  const cell = given ? $(given) : view?.cells.filter('.is-selected').last();
  if (!view || !cell?.length) return;
  const { year, month, day } = view.getCellDate(cell);
  this.insertDate(dateOf(this, year, month, day));
}

/** Writes today while the popup is open. It begins a range, or completes one. */
export function insertToday(picker: DatePicker, today: Date, movesFocus: boolean): void {
  if (picker.settings.range.second?.date) picker.resetRange({ isData: true });
  picker.insertDate(today, true);
  if (movesFocus && picker.isOpen() && !hasGoneOn(picker))
    picker.calendarAPI?.cellOf(keyOf(picker, today))[0]?.focus();
}

function clear(picker: DatePicker): void {
  if (!picker.settings.isMonthPicker) {
    picker.setValue('');
    picker.raiseChange(false);
  }
  leave(picker);
}

const closePane = ({ calendarAPI }: DatePicker): void =>
  controlOf(calendarAPI?.monthYearPane, 'expandablearea')?.close();

/** Makes the first day of the month that is selected in the pane the current date. */
function takeMonth(picker: DatePicker): Date | undefined {
  const selection = picker.calendarAPI?.getPaneSelection();
  if (!selection) return undefined;
  const date = dateOf(picker, selection.year, selection.month, 1);
  if (Locale.isValidDate(date)) picker.setCurrentDate(date);
  return date;
}

function applyMonth(picker: DatePicker): void {
  const date = takeMonth(picker);
  if (picker.settings.range.useRange) picker.isFocusAfterClose = false;
  else if (date) {
    picker.insertDate(date);
    leave(picker);
  }
}

function showMonth(picker: DatePicker): void {
  takeMonth(picker);
  picker.calendarAPI?.setMonthYearFromPane();
  picker.popup.find('.btn-primary')[0]?.focus();
}

function apply(picker: DatePicker): void {
  const result = picker.calendarAPI?.setRangeSelByClick();
  if (result === 3) return;
  if (result === 2) picker.raiseChange();
  else if (result !== 1) picker.insertSelectedDate();
  leave(picker);
}

/** What each button of the popup does, by its class. The month view changes the classes while its pane is open. */
export const BUTTONS: Readonly<Record<string, (picker: DatePicker) => void>> = {
  'is-cancel': clear,
  'is-cancel-month-pane': closePane,
  'is-select-month': applyMonth,
  'is-select-month-pane': showMonth,
  'is-select': apply,
};
