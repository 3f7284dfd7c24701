// The days that cannot be chosen, and the months that cannot be reached.

import { isPromise } from '../../core/answers';
import { Locale } from '../../locale/Locale';
import { disablesNow, isAvailable, withLists } from '../../validation/rules/disabledDays';
import { asDate, type DayValue, dateOf, daysBetween, keyOf, partsOf, readDate } from '../days';
import type { MonthView } from './MonthView';

/** Whether the rules name a day, before `isEnable` turns their meaning round. A callback answers by promise. */
export function isDateDisabled(
  this: MonthView,
  year: number,
  month: number,
  day: number,
): boolean | Promise<boolean> {
  const { disable } = this.settings;
  if (disable.callback) return Promise.resolve(disable.callback(year, month, day)).then(Boolean);
  const date = dateOf(this, year, month, day);
  return Locale.isValidDate(date) && !isAvailable(date, { ...withLists(disable), isEnable: false });
}

/** Whether a day is disabled, as far as is known at once. A callback that answers later counts by the cell's mark. */
export function isKnownDisabled(view: MonthView, date: Date): boolean {
  const { disable } = view.settings;
  if (!disable.callback) return !isAvailable(date, disable);
  const answer = disable.callback(...partsOf(view, date));
  return disablesNow(answer) || (isPromise(answer) && view.cellOf(keyOf(view, date)).hasClass('is-disabled'));
}

export function setDisabled(this: MonthView, cell: JQuery, year: number, month: number, day: number): void {
  const mark = (): void => {
    cell.addClass('is-disabled').attr('aria-disabled', 'true');
    cell.removeClass('is-selected range').removeAttr('aria-selected');
  };
  cell.removeClass('is-disabled').removeAttr('aria-disabled');
  const answer = this.isDateDisabled(year, month, day);
  if (typeof answer === 'boolean') {
    if (answer !== Boolean(this.settings.disable.isEnable)) mark();
    return;
  }
  // By the time of the answer, the cell may show a day of another month.
  const isCurrent = this.ticket(`cell ${cell.parent().index()} ${cell.index()}`);
  answer.then(
    (isDisabled) => isDisabled && isCurrent() && mark(),
    () => undefined,
  );
}

const monthNumber = ([year = 0, month = 0]: readonly number[]): number => year * 12 + month;

/** The first and the last month that may be shown, counted from the year 0; nothing where all may. */
function allowedMonths(view: MonthView): { min: number; max: number } | undefined {
  const { restrictMonths, minDate, maxDate } = view.settings.disable;
  if (!restrictMonths || !minDate || !maxDate) return undefined;
  const monthOf = (bound: Date | string): number => monthNumber(partsOf(view, readDate(bound)));
  return { min: monthOf(minDate), max: monthOf(maxDate) };
}

export function isMonthReachable(view: MonthView, date: Date): boolean {
  const allowed = allowedMonths(view);
  const month = monthNumber(partsOf(view, date));
  return !allowed || !(month < allowed.min || month > allowed.max);
}

export function validatePrevNext(this: MonthView): void {
  const allowed = allowedMonths(this);
  if (!allowed) return;
  const { currentYear: year, header } = this;
  const shown = monthNumber([year, this.currentMonth]);
  const isOutside = year < Math.floor(allowed.min / 12) || year > Math.floor(allowed.max / 12);
  header.find('.btn-icon.prev').prop('disabled', isOutside || shown <= allowed.min);
  header.find('.btn-icon.next').prop('disabled', isOutside || shown >= allowed.max);
}

/** False for a day that a run of weeks does not show, or that is not between its bounds. */
export function validateDisplayRange(this: MonthView, given: DayValue): boolean {
  if (!this.hasDisplayRange) return true;
  const date = asDate(given);
  const { minDate, maxDate } = this.settings.disable;
  const { start, end } = this.settings.displayRange;
  const [lower, upper] = minDate && maxDate ? [minDate, maxDate] : [start, end];
  const isOutside = daysBetween(readDate(lower), date) <= 0 || daysBetween(date, readDate(upper)) <= 0;
  return !isOutside && this.cellOf(keyOf(this, date)).length > 0;
}
