// The content of the popup: the month view, the time part and the buttons.

import $ from 'jquery';
import { clock } from '../../core/dates';
import { Locale } from '../../locale/Locale';
import { formatIn, textIn } from '../culture';
import { startOfDay } from '../days';
import { MonthView } from '../monthview/MonthView';
import { offer } from '../timepicker/selectors';
import { TimePicker } from '../timepicker/TimePicker';
import { pickDay } from './choosing';
import type { DatePicker } from './DatePicker';
import { timePatternOf } from './pattern';

/** The settings that the month view takes as they are. */
const SHARED = [
  'locale',
  'calendarName',
  'firstDayOfWeek',
  'disable',
  'legend',
  'showLegend',
  'hideDays',
  'showMonthYearPicker',
  'showWeekNumber',
  'yearsAhead',
  'yearsBack',
  'range',
  'showToday',
  'showTime',
  'isMonthPicker',
  'hitbox',
  'attributes',
] as const;

/**
 * Binds no handlers: the classes are the keys under which `BUTTONS` in choosing.ts holds the
 * actions, so a class renamed here loses its action.
 */
function drawButtons(picker: DatePicker): JQuery {
  const { hideDays } = picker.settings;
  const button = (classes: string, key: string, suffix: string): JQuery => {
    const made = $('<button type="button">').addClass(classes).text(textIn(picker, key));
    picker.mark(made, suffix);
    return made;
  };
  return $('<div class="popup-footer">').append(
    button('btn-secondary is-cancel', 'Clear', 'btn-cancel'),
    button('btn-primary is-select', 'Apply', 'btn-select').toggleClass('is-select-month', hideDays),
  );
}

/**
 * Needs `picker.calendar` to be the new container already, since the time lists are drawn into it.
 */
function addTimePart(picker: DatePicker): void {
  const { settings, currentDate, currentCalendar } = picker;
  const { locale, language, calendarName, minuteInterval, secondInterval, mode, roundToInterval } = settings;
  // The field's own pattern comes first, so `M/d/yyyy H:mm` gives `H:mm`; a pattern without a time
  // falls back to the culture's.
  const timeFormat = timePatternOf(picker.pattern) ?? currentCalendar.timeFormat;
  const date = currentDate ?? clock.now();
  // An empty field starts at midnight unless `useCurrentTime` is set; otherwise the time of `date`
  // is kept.
  const shown = picker.text || settings.useCurrentTime ? date : startOfDay(date);
  const parentElement = $('<div class="datepicker-time">').appendTo(picker.calendar);
  const own = { locale, language, calendarName, minuteInterval, secondInterval, mode, roundToInterval };
  const field = $('<input>').val(formatIn(picker, shown, timeFormat));
  picker.timepicker = new TimePicker(field, { ...own, timeFormat, parentElement });
  picker.timepickerControl = picker.timepicker;
  // Must follow the assignment of `picker.timepicker`, without which it returns at once.
  picker.setUseCurrentTime();
}

/**
 * Replaces the parts of the last popup, which stay on the picker until now, and returns the
 * container for the caller to place.
 */
export function drawContent(picker: DatePicker): JQuery {
  const { settings, pattern } = picker;
  picker.calendarAPI?.destroy();
  // Cleared even when no time part follows, or `setTime` would go on reading the lists of the last
  // popup.
  picker.timepicker = picker.timepickerControl = undefined;
  // With `hideDays`, the pattern `MMMM` adds `is-monthonly` and `yyyy` adds `is-yearonly`, while
  // `MM/yyyy` leaves `is-monthyear` alone.
  picker.calendar = $('<div class="monthview">')
    .toggleClass('is-monthyear', settings.hideDays)
    .toggleClass('is-monthonly', settings.hideDays && /^M+$/.test(pattern))
    .toggleClass('is-yearonly', settings.hideDays && pattern === 'yyyy');
  if (settings.showTime) addTimePart(picker);
  picker.calendar.append(drawButtons(picker));

  // Later entries win over the shared ones, so `hideDays` forces the month and year picker on
  // whatever its own setting says.
  const view = new MonthView(picker.calendar, {
    ...Object.fromEntries(SHARED.map((name) => [name, settings[name]])),
    ...(settings.hideDays && { showMonthYearPicker: true }),
    language: picker.language,
    year: picker.currentYear,
    month: picker.currentMonth,
    day: picker.currentDay,
    isPopup: true,
    headerStyle: 'simple',
    onSelected: (_cell, day) => pickDay(picker, day),
  });
  // One record for both: the picker chooses the ends, and the view paints them.
  view.settings.range = settings.range;
  picker.calendarAPI = view;
  return picker.calendar;
}

/** Puts the present minute and second into lists that lack them, and those of the last Today. */
export function setUseCurrentTime(this: DatePicker): void {
  const { timepicker, currentDate } = this;
  if (!this.settings.useCurrentTime || !timepicker) return;
  const add = (select: JQuery, value: number): void => {
    const text = Locale.pad(value);
    // With lists in steps of 15, minute 7 is looked up as "07", not found, and added; a missing
    // list is skipped.
    if (select.length && !select.children(`[value="${text}"]`).length) offer(select, text);
  };
  // A time that the field holds stays selected.
  const held = this.text
    ? [timepicker.minuteSelect, timepicker.secondSelect].map((select) => [select, select.val()] as const)
    : [];
  // The current date comes second, so after a Today its minute and second are offered after those
  // of the present moment.
  for (const date of [clock.now(), ...(this.time && currentDate ? [currentDate] : [])]) {
    add(timepicker.minuteSelect, date.getMinutes());
    add(timepicker.secondSelect, date.getSeconds());
  }
  // Runs after the loop so that the values noted in `held` have the last word.
  for (const [select, value] of held) if (select.length) offer(select, String(value));
}
