// Fills the table with days. Rows and cells are used again, since the date picker holds on to them.
import $ from 'jquery';
import { clock, dateUtils } from '../../core/dates';
import { stringUtils } from '../../core/strings';
import { Locale } from '../../locale/Locale';
import { formatAs } from '../culture';
import {
  asDate,
  dateOf,
  dayInMonth,
  daysBetween,
  daysFrom,
  keyOf,
  partsOf,
  readDate,
  weekNumberOf,
} from '../days';
import type { MonthView } from './MonthView';
import { nameByContent } from './nameByContent';
import { markSelected } from './selection';

/** The rows of a small view, which keeps its height from month to month. */
const SMALL_ROWS = 6;
const ROW = `<tr>${'<td role="gridcell"></td>'.repeat(7)}</tr>`;

/** Shows a month; -1 and 12 are those of the years around. Outside a range the selected day comes along. */
export function showMonth(this: MonthView, month: number, year: number): void {
  // `Number` accepts a month or year given as text, such as the value of a list. The parts are
  // then read back from the date, so month 12 of one year turns into month 0 of the next.
  const date = dayInMonth(this, Number(year), Number(month), this.currentDay);
  if (!Locale.isValidDate(date)) return;
  const [shownYear, shownMonth] = partsOf(this, date);
  // With ranges in use, paging changes the shown month but leaves the current date alone.
  if (this.settings.range.useRange) [this.currentYear, this.currentMonth] = [shownYear, shownMonth];
  else this.setCurrentDate(date);

  // Day 0 of the following month stands for the last day of this one.
  const [first, last] = [dateOf(this, shownYear, shownMonth, 1), dateOf(this, shownYear, shownMonth + 1, 0)];
  const rows = this.element.hasClass('is-fullsize') ? weeksBetween(this, first, last) : SMALL_ROWS;
  fill(this, first, rows, this.currentDate, (cell, day) => {
    if (daysBetween(first, day) < 0) cell.addClass('alternate prev-month');
    if (daysBetween(last, day) > 0) cell.addClass('alternate next-month');
  });
  this.calendarToolbarAPI?.setInternalDate(date);
  this.appendMonthYearPicker(shownMonth, shownYear);
  this.validatePrevNext();
  this.setRangeSelection();
  // This has to follow the filling and the marking of the range, because it acts just where no
  // cell has a `tabindex` yet.
  keepTabStop(this);
  this.raise('monthrendered', { year: shownYear, month: shownMonth, elem: this.element, api: this });
}

/** Shows the weeks from that of one day through that of another. */
export function showRange(this: MonthView, from: Date | string, to: Date | string): void {
  const [start, end] = [readDate(from), readDate(to)];
  if (!Locale.isValidDate(start) || !Locale.isValidDate(end)) return;
  const { settings } = this;
  const { months } = this.currentCalendar;
  const names = settings.displayRange.months.showAbbr ? months?.abbreviated : months?.wide;
  // The bounds must be in the settings before the grid is filled, since `fill` disables days by
  // them as it writes each cell.
  boundDays(this, start, end);

  fill(
    this,
    start,
    weeksBetween(this, start, end),
    this.currentDate ?? activeDay(this),
    (cell, day, index) => {
      const [, month, number] = partsOf(this, day);
      // The month's name goes on the first cell and on each first of a month up to the end of the
      // run. A first that lies after `end`, in the rest of the last week, stays a plain number.
      if (index > 0 && (number !== 1 || daysBetween(day, end) < 0)) return;
      cell
        .find('.day-text')
        .addClass('month-label')
        .text(`${names?.[month] ?? ''} ${number}`);
      nameByContent(cell);
    },
  );
  // With no cell in the tab order so far, today is marked as selected if it is among the shown
  // days; otherwise `keepTabStop` finds a cell.
  if (!this.cells.is('[tabindex]')) markSelected(this, this.cells.filter('.is-today'));
  keepTabStop(this);

  const parts = partsOf(this, start);
  // Active parts that are already set are kept; the start of the run fills in where there are
  // none.
  if (this.isIslamic) settings.activeDateIslamic ??= parts;
  const year = parts[0] < 1000 ? this.todayYear : parts[0];
  this.raise('rangerendered', { year, month: parts[1], elem: this.element, api: this });
}

function activeDay({ settings, isIslamic }: MonthView): Date {
  // A valid Gregorian active date wins over Umm al-Qura parts, and the present day serves where
  // neither is given.
  if (Locale.isValidDate(settings.activeDate)) return settings.activeDate;
  return isIslamic && settings.activeDateIslamic ? asDate(settings.activeDateIslamic) : clock.now();
}

/** Disables the days around a run of weeks, unless the caller has set bounds. */
function boundDays(view: MonthView, start: Date, end: Date): void {
  const { disable } = view.settings;
  const { minDate, maxDate } = disable;
  // Bounds that an earlier run set here may be replaced by those of the next run. If either
  // differs from `ownBounds`, it came from the caller and both stay.
  const areOwn = minDate === view.ownBounds?.minDate && maxDate === view.ownBounds?.maxDate;
  if ((minDate || maxDate) && !areOwn) return;
  // The key is eight digits without separators, so "20300105" becomes "2030-01-05".
  const iso = (date: Date): string => keyOf({ isIslamic: false }, date).replace(/(.{4})(..)/, '$1-$2-');
  // The bounds lie one day outside the run because `validateDisplayRange` counts a bound itself as
  // outside; with `start` as the bound, the first day would be refused.
  view.ownBounds = { minDate: iso(dateUtils.add(start, -1)), maxDate: iso(dateUtils.add(end, 1)) };
  Object.assign(disable, view.ownBounds);
}

/**
 * Counts the days from the start of the first week through the last day, and rounds up to weeks. A
 * month of 31 days that begins in the sixth column gives 5 + 31 = 36 days, hence 6 rows.
 */
const weeksBetween = (view: MonthView, first: Date, last: Date): number =>
  Math.ceil((daysBetween(dateUtils.firstDayOfWeek(first, view.firstWeekday), last) + 1) / 7);

/** Gives that many rows the days from the week of the first one on. */
function fill(
  view: MonthView,
  first: Date,
  rows: number,
  selected: Date | undefined,
  finish: (cell: JQuery, day: Date, index: number) => void,
): void {
  const today = partsOf(view, clock.now());
  [view.todayYear, view.todayMonth, view.todayDay] = today;
  view.todayDateIslamic = view.isIslamic ? today : undefined;
  // A new filling settles what was picked in the pane, so closing the pane afterwards has no
  // earlier date to go back to.
  view.dateBeforePick = undefined;
  writeDayNames(view);
  // Rows are removed or added at the end alone, so a change from 6 to 5 weeks keeps the first 35
  // cells as the same elements.
  view.days.children().slice(rows).remove();
  view.days.append(ROW.repeat(Math.max(0, rows - view.days.children().length)));

  const { cells } = view;
  view.dayMap = daysFrom(dateUtils.firstDayOfWeek(first, view.firstWeekday), rows * 7).map((day, index) => {
    const cell = cells.eq(index);
    const key = writeDay(view, cell, day, selected);
    // Three days on is the middle of the row. In a week from Monday that is Thursday, the day that
    // decides which year an ISO week belongs to.
    if (index % 7 === 0 && view.settings.showWeekNumber)
      cell.attr('data-week', weekNumberOf(dateUtils.add(day, 3)));
    finish(cell, day, index);
    return { key, elem: cell };
  });
}

function writeDayNames(view: MonthView): void {
  const { days } = view.currentCalendar;
  if (!days) return;
  // A small view takes the narrow names where the calendar has them, and the abbreviated ones
  // otherwise.
  const names = (!view.element.hasClass('is-fullsize') && days.narrow) || days.abbreviated;
  view.dayNames.find('th').each((column, head) => {
    // With a first weekday of 1, column 0 is Monday and column 6 gives 7 % 7 = 0, Sunday.
    const weekday = (column + view.firstWeekday) % 7;
    $(head)
      .text(names[weekday] ?? '')
      .attr('abbr', days.wide[weekday] ?? null);
  });
}

function writeDay(view: MonthView, cell: JQuery, date: Date, selected: Date | undefined): string {
  const parts = partsOf(view, date);
  const key = stringUtils.padDate(...parts);
  const isToday = dateUtils.isToday(date);
  const container = view.settings.inPage ? 'day-container is-ripple' : 'day-container';
  // Writing `class` afresh, or removing it by null, wipes the marks of the day shown before, such
  // as `alternate` and `is-disabled`. So `finish` has to add its classes after this.
  cell
    .removeAttr('aria-selected aria-labelledby tabindex')
    .attr({
      class: isToday ? 'is-today' : null,
      'data-key': key,
      'aria-label': formatAs(view, date, 'full'),
      'aria-current': isToday ? 'date' : null,
    })
    .html(`<span class="${container}"><span class="day-text" aria-hidden="true">${parts[2]}</span></span>`);
  // Selection comes before `setDisabled`, which takes the mark away again if the day turns out to
  // be disabled.
  if (selected && daysBetween(selected, date) === 0) markSelected(view, cell);
  view.setDisabled(cell, ...parts);
  view.setLegendColor(cell, ...parts);
  return key;
}

/** Keeps a grid without a selected day within reach of the keyboard. */
function keepTabStop(view: MonthView): void {
  const { cells } = view;
  if (cells.is('[tabindex]')) return;
  // Prefers an enabled day of the shown month, and falls back to the first cell of the grid so
  // that there is still a tab stop.
  const free = cells.not('.alternate, .is-disabled');
  view.activeTabindex((free.length ? free : cells).first());
}
