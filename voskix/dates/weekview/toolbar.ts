/*
 * Builds the toolbar above the days and keeps its month and title in step with them. addToolbar
 * makes it from the settings; afterwards showWeek titles each range through showToolbarMonth, and
 * the navigation calls setToday before it shows today. Both reach the toolbar through
 * calendarToolbarAPI and do nothing when there is none.
 */
import $ from 'jquery';
import { clock } from '../../core/dates';
import { CalendarToolbar } from '../calendartoolbar/CalendarToolbar';
import { formatAs, formatIn } from '../culture';
import { dateOf, daysBetween, partsOf } from '../days';
import type { WeekView } from './WeekView';

export function addToolbar(this: WeekView): void {
  const { locale, language, showToday, showViewChanger, hitbox, attributes, startDate, endDate } =
    this.settings;
  // Cleared before the early return, so a hidden toolbar leaves no old one to be called.
  this.calendarToolbarAPI = undefined;
  if (this.settings.hideToolbar) return;
  this.header = this.own($('<div class="week-view-header"><div class="calendar-toolbar"></div></div>'));
  const [year, month] = partsOf(this, startDate ?? clock.now());
  this.calendarToolbarAPI = this.own(
    new CalendarToolbar(this.header.appendTo(this.element).children(), {
      // Read from the settings at the time of the call, so it follows the days shown by then.
      onOpenCalendar: () => this.settings.startDate,
      onChangeView: (change) => this.settings.onChangeView?.(change),
      viewChangerValue: startDate && endDate && daysBetween(startDate, endDate) === 0 ? 'day' : 'week',
      firstDayOfWeek: this.settings.firstDayOfWeek,
      isAlternate: false,
      isMenuButton: true,
      isMonthPicker: true,
      locale,
      language,
      year,
      month,
      showToday,
      showViewChanger,
      hitbox,
      attributes,
    }),
  );
}

/** Titles the shown days with their month, or with both that they lie in. */
export function showToolbarMonth(this: WeekView, start: Date, end: Date): void {
  const [[startYear, startMonth], [endYear, endMonth]] = [partsOf(this, start), partsOf(this, end)];
  const span = (from: string, to: string): string =>
    `${formatIn(this, start, from)} - ${formatIn(this, end, to)}`;
  let title = formatAs(this, end, 'year');
  // A range from December 2024 to January 2025 names both years; one from March to April 2025
  // names the year once, at the end.
  if (startYear !== endYear) title = span('MMM yyyy', 'MMM yyyy');
  else if (startMonth !== endMonth) title = span('MMM', 'MMMM yyyy');
  this.calendarToolbarAPI?.setInternalDate(start).setTitle(title);
}

/** Sets the toolbar to the present month. */
export function setToday(this: WeekView): void {
  const [year, month] = partsOf(this, clock.now());
  // The first of the month is enough here; the title follows when the days are drawn.
  this.calendarToolbarAPI?.setInternalDate(dateOf(this, year, month, 1));
}
