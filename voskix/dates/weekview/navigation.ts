// Moves the shown days. All steps are calendar days, so a change of the clocks shifts nothing.
import { clock, dateUtils } from '../../core/dates';
import { breakpoints } from '../../page/breakpoints';
import type { DateChange } from '../calendartoolbar/settings';
import { endOfDay, startOfDay } from '../days';
import type { WeekView } from './WeekView';

/**
 * The range is stored before drawing, so code that showWeek calls already finds the new days in
 * the settings.
 */
function show(view: WeekView, startDate: Date, endDate: Date): void {
  Object.assign(view.settings, { startDate, endDate });
  view.showWeek(startDate, endDate);
}

/**
 * The first day counts itself, hence one less is added: 7 days from the 4th end on the 10th.
 */
function showDaysFrom(view: WeekView, first: Date, count: number): void {
  show(view, startOfDay(first), endOfDay(dateUtils.add(first, count - 1), 59));
}

/** Shows the whole week of a date. */
export function setWeekFromDate(this: WeekView, date: Date): void {
  showDaysFrom(this, dateUtils.firstDayOfWeek(date, this.settings.firstDayOfWeek), 7);
}

export function advanceDays(this: WeekView, isForward: boolean): void {
  const { startDate, endDate } = this.settings;
  if (!startDate || !endDate) return;
  // numberOfDays comes from the last showWeek, so a run steps by its own length: the 4th to the
  // 10th becomes the 11th to the 17th.
  const step = (this.isDayView ? 1 : this.numberOfDays) * (isForward ? 1 : -1);
  const start = dateUtils.add(startDate, step);
  // In a day view both ends may be the same moment, so the full day is built anew from the start
  // alone.
  if (this.isDayView) show(this, startOfDay(start), endOfDay(start));
  else show(this, start, dateUtils.add(endDate, step));
}

/** Lets a responsive stacked layout change between one day and a week. */
export function onBreakPointChange(this: WeekView): void {
  const { responsive, startDate, endDate } = this.settings;
  // Stored before the early return, because showWeek reads it at its next drawing.
  this.isMobileWidth = breakpoints.isBelow('phone-to-tablet');
  if (!responsive || !this.isStackedView() || !startDate || !endDate) return;
  if (this.isMobileWidth && !this.isDayView) {
    // Today is preferred if it lies in the shown days; otherwise their first day stands for them.
    const day = dateUtils.isWithinRange(startDate, endDate, clock.now()) ? clock.now() : startDate;
    show(this, day, day);
  } else if (this.isDayView) this.setWeekFromDate(startDate);
}

export function handleNavigation(view: WeekView): void {
  // Dropping the earlier handlers first keeps a second call from making one click step twice.
  view.off('.weekview-days');
  view.on('change-date.weekview-days', (_event, { selectedDate, isToday }: DateChange) => {
    const date = isToday ? clock.now() : selectedDate;
    // Before the days are shown, whose title may name two months.
    if (isToday) view.setToday();
    // With five days shown, picking the 12th shows the 12th to the 16th; seven days snap to the
    // week around the date.
    if (view.isDayView) show(view, date, date);
    else if (view.hasIrregularDays) showDaysFrom(view, date, view.numberOfDays);
    else view.setWeekFromDate(date);
  });
  view.on('change-next.weekview-days', () => view.advanceDays(true));
  view.on('change-prev.weekview-days', () => view.advanceDays(false));
  view.listen(document.body, 'breakpoint-change.weekview-days', () => view.onBreakPointChange());
}
