// The month view and the week view, and the change between them.
import type { ViewChange, ViewName } from '../calendartoolbar/settings';
import { endOfDay, startOfDay, weekOf } from '../days';
import { MonthView } from '../monthview/MonthView';
import { WeekView } from '../weekview/WeekView';
import type { Calendar } from './Calendar';

/** The settings that both views get. */
function sharedSettings(calendar: Calendar) {
  const { locale, language, showToday, showViewChanger, disable, dayLegend, hitbox, attributes } =
    calendar.settings;
  const onChangeView = (change: ViewChange): void => {
    if (calendar.settings.onChangeView) calendar.settings.onChangeView(change);
    else {
      calendar.changeView(change.viewName);
      // The changer's list closes after this, and gives the focus to a field that is hidden by then.
      calendar.after(0, () => focusToolbar(calendar));
    }
  };
  const legend = { showLegend: dayLegend !== null, legend: dayLegend };
  return {
    locale,
    language,
    showToday,
    showViewChanger,
    disable,
    hitbox,
    attributes,
    onChangeView,
    ...legend,
  };
}

/** Gives the focus to the view changer of the shown view, or to its first button. */
function focusToolbar({ activeView, monthView, weekView }: Calendar): void {
  const header = (activeView === 'month' ? monthView : weekView)?.header;
  (header?.find('div.dropdown')[0] ?? header?.find('button')[0])?.focus({ preventScroll: true });
}

/** The first day of the week view's weeks: the month's, unless the page chooses another than Sunday. */
const firstWeekday = ({ settings, monthView }: Calendar): number =>
  (settings.firstDayOfWeek ?? settings.weekViewSettings.firstDayOfWeek) || (monthView?.firstWeekday ?? 0);

export function renderMonthView(this: Calendar): void {
  const { month, year, day, firstDayOfWeek, displayRange } = this.settings;
  this.activeView = 'month';
  const view = new MonthView(this.monthViewContainer, {
    ...sharedSettings(this),
    onSelected: (cell, args) => this.settings.onSelected?.(cell, args),
    selectable: true,
    month,
    year,
    day,
    firstDayOfWeek,
    displayRange,
  });
  this.monthView = this.own(view);
  Object.assign(this.settings, { month: view.currentMonth, year: view.currentYear });
  this.renderAllEvents();
  this.mark(this.element);
  this.mark(this.monthViewContainer, 'monthview');
}

export function renderWeekView(this: Calendar): void {
  const container = this.weekViewContainer;
  if (!container.length) return;
  const { eventTypes, events, weekViewSettings } = this.settings;
  const [startDate, endDate] = weekOf(this.currentDate(), firstWeekday(this));
  /** A tooltip function hears of the week's events as it does of the month's. */
  const tooltip = (source: Calendar['settings']['eventTooltip']): WeekView['settings']['eventTooltip'] =>
    typeof source === 'function' ? (args) => source({ ...args, ...this.argsOf(args.event) }) : source;
  this.setClass(container, 'week-view hidden');
  const view = new WeekView(container, {
    ...sharedSettings(this),
    ...weekViewSettings,
    firstDayOfWeek: firstWeekday(this),
    filteredTypes: this.filterEventTypes(),
    eventTooltip: tooltip(this.settings.eventTooltip),
    iconTooltip: tooltip(this.settings.iconTooltip),
    startDate,
    endDate,
    eventTypes,
    events,
  });
  this.weekView = this.own(view);
  view.settings.onChangeWeek = (week) => {
    // A hidden week is drawn anew when the page's culture comes, and must not choose a day.
    if (this.activeView !== 'month') this.monthView?.selectDay(week.startDate, false, true);
  };
  this.mark(container, 'weekview');
}

/** Fills the month view as the settings say, with its events. */
export function showMonthOrRange(calendar: Calendar): void {
  const { displayRange, month, year } = calendar.settings;
  if (displayRange.start && displayRange.end) {
    calendar.monthView?.showRange(displayRange.start, displayRange.end);
    calendar.renderAllEvents();
  } else calendar.monthView?.showMonth(month, year); // the events follow on "monthrendered"
}

export function changeView(this: Calendar, name: ViewName): void {
  const { monthView, weekView } = this;
  if (name === this.activeView || !monthView || !weekView) return;
  const date = this.currentDate();
  const hadFocus = this.monthViewContainer.find(':focus').length > 0;
  this.activeView = name;
  this.setClass(this.monthViewContainer, 'hidden', name !== 'month');
  this.setClass(this.weekViewContainer, 'hidden', name === 'month');
  if (name === 'month') {
    showMonthOrRange(this);
    monthView.calendarToolbarAPI?.setViewChangerValue(name);
    if (!monthView.hasDisplayRange || monthView.validateDisplayRange(date))
      monthView.selectDay(date, false, true);
    return;
  }
  weekView.settings.filteredTypes = this.filterEventTypes();
  showInWeekView(this, date);
  this.clearEventDetails();
  if (hadFocus) focusToolbar(this);
}

/** Selects a day, and shows it in the view that is active. */
export function renderDay(this: Calendar, key: string): void {
  this.monthView?.selectDay(key);
  if (this.activeView !== 'month') showInWeekView(this, this.currentDate());
}

function showInWeekView(calendar: Calendar, date: Date): void {
  const { weekView } = calendar;
  if (calendar.activeView === 'day') {
    weekView?.showWeek(startOfDay(date), endOfDay(date));
    return;
  }
  weekView?.showWeek(...weekOf(date, firstWeekday(calendar)));
  // Showing a week has selected its first day.
  calendar.monthView?.selectDay(date, false, true);
  weekView?.selectHeader(date);
}
