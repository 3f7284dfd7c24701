// The keys of the grid. The selection goes with the focus, but not onto a disabled day, nor while a range is open.
import $ from 'jquery';
import { dateUtils } from '../../core/dates';
import { Locale } from '../../locale/Locale';
import { dateOfKey, dayInMonth, keyOf, partsOf } from '../days';
import { isMonthReachable } from './disabledDays';
import type { MonthView } from './MonthView';
import { revealDay } from './selection';

/**
 * A move works out a date and changes nothing; `moveTo` then decides whether the view may go
 * there.
 */
type Move = (from: Date, view: MonthView, hasShift: boolean) => Date;

/**
 * In a right-to-left locale the next day lies to the left, so ArrowLeft with its step of -1 adds
 * one day.
 */
const along =
  (step: number): Move =>
  (from) =>
    dateUtils.add(from, Locale.isRTL() ? -step : step);
const byPage =
  (step: number): Move =>
  (from, view, hasShift) => {
    // Months count from 0, so PageDown in the last month asks for month 12 of the same year, and
    // with Shift for month 23.
    const [year, month, day] = partsOf(view, from);
    return dayInMonth(view, year, month + step * (hasShift ? 12 : 1), day);
  };
const MOVES: Readonly<Record<string, Move>> = {
  ArrowLeft: along(-1),
  ArrowRight: along(1),
  ArrowUp: (from) => dateUtils.add(from, -7),
  ArrowDown: (from) => dateUtils.add(from, 7),
  Home: (from, view) => dateUtils.firstDayOfWeek(from, view.firstWeekday),
  End: (from, view) => dateUtils.lastDayOfWeek(from, view.firstWeekday),
  PageUp: byPage(-1),
  PageDown: byPage(1),
};

export function handleKeys(this: MonthView): void {
  // Taking the old listener off first lets this run again without answering a key twice.
  this.off('.monthview-keys');
  this.listen(this.days, 'keydown.monthview-keys', (event) => {
    // A picker of whole weeks gives the focus to a row.
    const target = $(event.target);
    const cell = target.is('tr') ? target.children().first() : target.closest('td');
    const key = cell.attr('data-key');
    // `onKeyDown` stops the key by returning exactly false; returning nothing lets it through.
    if (!key || this.settings.onKeyDown?.(event, { cell, key }) === false) return;
    const move = MOVES[event.key];
    const isChoice = event.key === 'Enter' || event.key === ' ';
    // Shift is not refused here, since it makes the page keys step by a year.
    if ((!move && !isChoice) || event.altKey || event.ctrlKey || event.metaKey) return;
    event.preventDefault();
    event.stopPropagation();
    if (move) moveTo(this, move(dateOfKey(this, key), this, event.shiftKey));
    else choose(this, cell, key);
  });
}

function moveTo(view: MonthView, date: Date): void {
  // These checks come before the focus moves, so that a refused move leaves it on its present day.
  if (!Locale.isValidDate(date) || !view.validateDisplayRange(date) || !isMonthReachable(view, date)) return;
  const { range, selectable } = view.settings;
  const key = keyOf(view, date);
  const cell = revealDay(view, key);
  view.activeTabindex(cell, true);
  // With ranges in use but no first date yet, an arrow key still falls through to `selectDay`
  // where days are selectable.
  if (range.useRange && range.first?.date) view.setRangeOnCell(cell);
  else if (selectable && !cell.hasClass('is-disabled')) view.selectDay(key, false);
}

function choose(view: MonthView, cell: JQuery, key: string): void {
  // The date picker hears the ends of a range as clicks.
  if (view.settings.range.useRange) cell[0]?.click();
  else if (view.settings.selectable && !cell.hasClass('is-disabled')) view.selectDay(key, true, true);
}
