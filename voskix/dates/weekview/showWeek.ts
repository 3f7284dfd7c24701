/*
 * Draws a run of days and tells the page about it. showWeek measures the range and leaves its
 * length on the view, where the navigation reads it later. drawDays then replaces the container
 * and rebuilds dayMap, on which the steps after it build. The page is asked for events last, and
 * its answer, at once or late, redraws events without redrawing the days. Tickets keep an
 * overtaken call from writing over a newer one.
 */
import $ from 'jquery';
import { dateUtils } from '../../core/dates';
import { daysBetween, daysFrom, keyOf } from '../days';
import { keepingEventFocus } from './events';
import { stackedMarkup, tableMarkup } from './markup';
import type { WeekRecord } from './settings';
import type { WeekView } from './WeekView';

const DAY_MS = 86_400_000;

/** Draws the days from one date to another with their events, and reports them. */
export function showWeek(this: WeekView, startDate: Date, endDate: Date): void {
  const { element, settings } = this;
  const isStackedView = this.isStackedView();
  // Rounding absorbs the missing last minute and a change of the clocks: 0:00 to 23:59 six days
  // later is 6.999, so 7. Equal dates give 0, which also counts as a day view.
  this.numberOfDays = Math.round((endDate.getTime() - startDate.getTime()) / DAY_MS);
  this.isDayView = this.numberOfDays <= 1;
  this.hasIrregularDays = this.numberOfDays !== 7;
  // The inner call gets equal dates, so it is a day view and does not come here again.
  if (settings.responsive && isStackedView && this.isMobileWidth && !this.isDayView) {
    this.showWeek(startDate, startDate);
    return;
  }
  this.setClass(element, 'is-day-view', this.isDayView);
  this.setClass(element, 'stacked-view', isStackedView);
  this.setClass(element, 'is-borderless', Boolean(settings.borderless));
  this.setClass(element, 'toolbar-hidden', Boolean(settings.hideToolbar));
  this.calendarToolbarAPI?.setViewChangerValue(this.isDayView ? 'day' : 'week');

  keepingEventFocus(this, () => {
    const count = daysBetween(startDate, endDate);
    // From the 4th at 0:00 to the 10th at 23:59 count is 6; start plus six days is not past the
    // end, so seven days are drawn.
    drawDays(this, daysFrom(startDate, dateUtils.add(startDate, count) > endDate ? count : count + 1));
    this.addTimeLine();
    this.showToolbarMonth(startDate, endDate);
    this.renderDisable();
    this.renderLegend();
    this.renderAllEvents();
  });

  const week: WeekRecord = {
    isDayView: this.isDayView,
    isStackedView,
    startDate,
    endDate,
    elem: element,
    api: this,
  };
  askForEvents(this, week);
  // Taken before the listeners run, so that a showWeek called by one of them outdates it.
  const isLatest = this.ticket('days');
  this.raise('weekrendered', week);
  this.settings.onChangeWeek?.(week);
  // A listener may have shown other days already.
  if (isLatest()) Object.assign(this.settings, { startDate: week.startDate, endDate: week.endDate });
}

function drawDays(view: WeekView, days: readonly Date[]): void {
  const container = $(view.isStackedView() ? stackedMarkup(view, days) : tableMarkup(view, days));
  // Read before the old container goes, since the new one starts at the top.
  const scrolled = view.container.scrollTop() ?? 0;
  view.tooltips.clear();
  view.container.remove();
  view.container = container.appendTo(view.element);
  if (scrolled) container.scrollTop(scrolled);
  const heads = container.find('.week-view-header-cell[data-key]');
  const footers = container.find('.week-view-footer-cell');
  view.dayMap = days.map((day, index) => ({
    key: keyOf(view, day),
    elem: heads.eq(index),
    footer: footers.length ? footers.eq(index) : undefined,
    events: [],
  }));
  // The style sheet lays the days out side by side or one below the other, by their number.
  if (view.isStackedView())
    for (const row of container.children())
      for (const [index, cell] of $(row).children().toArray().entries())
        cell.style.setProperty('--day', `${index + 1}`);
}

function askForEvents(view: WeekView, week: WeekRecord): void {
  const isCurrent = view.ticket('events');
  view.settings.onRenderWeek?.(
    view.element,
    (events, eventTypes) => {
      // An answer for days that have been left since is dropped.
      if (!isCurrent()) return;
      if (eventTypes?.length) view.settings.eventTypes = eventTypes;
      // An empty list clears the events, whereas an empty list of types above keeps the old types.
      if (events) view.settings.events = events;
      view.renderAllEvents();
    },
    week,
  );
}
