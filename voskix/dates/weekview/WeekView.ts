/*
 * Shows events over a run of days and keeps the state that the drawing functions share. Building
 * adds the toolbar and then the days; the days come from showWeek if both dates are set, and
 * otherwise from setWeekFromDate. An update redraws only the days where it can, and goes through
 * init again where the toolbar is affected. Much of the work is done by functions of the
 * neighbouring modules, which are set as fields and reach the settings, the container and the day
 * map through "this".
 */
import $ from 'jquery';
import { Control, control } from '../../core/Control';
import { clock } from '../../core/dates';
import { equals } from '../../core/objects';
import type { Given } from '../../core/settings';
import { Locale } from '../../locale/Locale';
import { breakpoints } from '../../page/breakpoints';
import type { CalendarToolbar } from '../calendartoolbar/CalendarToolbar';
import { buildInCulture, settleLanguage } from '../culture';
import { asKey } from '../days';
import type { CalendarEvent, EventChange } from '../events/CalendarEvent';
import { changeEvents, eventOf, removeEvents } from '../events/calendarShared';
import { EventTooltips } from '../events/EventTooltips';
import * as dayMarks from './dayMarks';
import * as events from './events';
import * as navigation from './navigation';
import { WEEKVIEW_DEFAULTS, type WeekEventArgs, type WeekViewSettings } from './settings';
import { showWeek } from './showWeek';
import { addTimeLine } from './timeLine';
import * as toolbar from './toolbar';
import './WeekView.css';

export { WEEKVIEW_DEFAULTS, type WeekRecord, type WeekViewSettings } from './settings';

/**
 * One shown day. Its place in the day map is not used for finding cells; that goes by the index of
 * the header cell.
 */
export interface WeekDay {
  /**
   * The date in the calendar of the culture, such as 20240117, or 14450905 in Umm al-Qura.
   */
  key: string;
  /** The day's header cell. */
  elem: JQuery;
  footer?: JQuery;
  /**
   * Emptied and filled again by renderAllEvents. An event of three days is in the lists of all
   * three.
   */
  events: CalendarEvent[];
}

/** The settings that the toolbar is built from. While they stay, so does the toolbar, and the focus in it. */
const TOOLBAR_SETTINGS = [
  'locale',
  'language',
  'hideToolbar',
  'showToday',
  'showViewChanger',
  'hitbox',
  'attributes',
] as const;

/** The events of a day, a week or any run of days: in a table of hours, or stacked under each day. */
@control('weekview', WEEKVIEW_DEFAULTS, { selector: '.week-view:not(.calendar-weekview)' })
export class WeekView extends Control<WeekViewSettings> {
  locale = Locale.currentLocale.data;
  language = '';
  currentCalendar = Locale.calendar();
  isIslamic = false;
  isRTL = false;

  numberOfDays = 7;
  isDayView = false;
  hasIrregularDays = false;
  isMobileWidth = false;
  dayMap: WeekDay[] = [];

  /** The shown days: the table, or the stacked layout. */
  container = $();
  header = $();
  calendarToolbarAPI: CalendarToolbar | undefined;
  timeMarkers = $();
  stopTimeLine: (() => void) | undefined;
  readonly tooltips: EventTooltips<WeekEventArgs> = new EventTooltips(this);

  /**
   * These functions expect the view as "this", so they have to be called on it and not passed on
   * bare.
   */
  showWeek = showWeek;
  setWeekFromDate = navigation.setWeekFromDate;
  advanceDays = navigation.advanceDays;
  onBreakPointChange = navigation.onBreakPointChange;
  addToolbar = toolbar.addToolbar;
  showToolbarMonth = toolbar.showToolbarMonth;
  setToday = toolbar.setToday;
  addTimeLine = addTimeLine;
  renderDisable = dayMarks.renderDisable;
  renderDisableToContainer = dayMarks.renderDisableToContainer;
  renderLegend = dayMarks.renderLegend;
  renderAllEvents = events.renderAllEvents;
  renderEvent = events.renderEvent;
  createEventElement = events.createEventElement;
  appendEventToAllDay = events.appendEventToAllDay;
  appendEventToHours = events.appendEventToHours;
  appendToDayContainer = events.appendToDayContainer;

  override settle(settings: WeekViewSettings, given: Given<WeekViewSettings>): WeekViewSettings {
    settleLanguage(this, settings, given);
    return settings;
  }
  override init(): this {
    return this.setLocaleThenBuild();
  }
  setLocaleThenBuild(): this {
    // The teardown is an argument and so runs before buildInCulture is entered. The callback needs
    // super.init, since this.init would lead back here without end.
    buildInCulture(this.teardown(), () => super.init());
    return this;
  }
  override build(): void {
    this.isMobileWidth = breakpoints.isBelow('phone-to-tablet');
    this.setClass(this.element, 'week-view');
    // The container is also set to an empty collection, because updated takes its length as the
    // sign that there is something to redraw.
    this.undo(() => {
      this.tooltips.clear();
      this.container.remove();
      this.container = $();
    });
    this.addToolbar();
    this.showDays();
  }
  override handleEvents(): void {
    // Removes the handlers of an earlier call first; otherwise one click would be raised twice.
    this.off('.weekview-event');
    navigation.handleNavigation(this);
    const raiseForEvent = (type: string, element: HTMLElement): void => {
      const event = eventOf(this, element);
      // An element whose event is not found raises nothing.
      if (event) this.raise(type, { settings: this.settings, event });
    };
    this.on('click.weekview-event', '.calendar-event', (event) => {
      event.preventDefault();
      raiseForEvent('eventclick', event.currentTarget);
    });
    this.on('dblclick.weekview-event', '.calendar-event', (event) =>
      raiseForEvent('eventdblclick', event.currentTarget),
    );
    this.on('keydown.weekview-event', '.calendar-event', (event) => {
      if (event.key !== 'Enter' && event.key !== ' ') return;
      // Keeps the space bar from scrolling the page. The click then runs through the handler
      // above, so the keyboard needs no event of its own.
      event.preventDefault();
      event.currentTarget.click();
    });
  }
  override takeFirst(given: Given<WeekViewSettings>): void {
    this.replace(given);
  }
  override updated(given?: Given<WeekViewSettings>): this {
    // Held before the merge, for the dates and for the comparison of the toolbar's settings.
    const before = this.settings;
    this.merge(given);
    const { settings } = this;
    // An update without dates stays where the user has gone. If only one date is given, it stands,
    // and the week around it is shown.
    if (!settings.startDate && !settings.endDate)
      Object.assign(settings, { startDate: before.startDate, endDate: before.endDate });
    const keepsToolbar = TOOLBAR_SETTINGS.every((name) => equals(settings[name], before[name]));
    // A new locale, for example, needs a full build, while new events or another layout only need
    // the days.
    if (!keepsToolbar || !this.container.length) return this.init();
    this.showDays();
    return this;
  }

  isStackedView(): boolean {
    return Boolean(this.settings.stacked);
  }
  /** Marks the header of one day. */
  selectHeader(day: Date | string): void {
    // A day that is not shown takes the mark off all headers. The filter leaves out the stacked
    // layout, whose headers are no table cells.
    const key = asKey(this, day);
    for (const entry of this.dayMap) entry.elem.filter('th').toggleClass('is-selected', entry.key === key);
  }
  attachTooltip(element: JQuery, event: CalendarEvent): void {
    this.tooltips.attach(element, { settings: this.settings, event });
  }

  updateEvent(change: EventChange): void {
    changeEvents(this, change, this.settings.startDate ?? clock.now());
    // All events are drawn again, not just this one, since widths and all-day lines depend on the
    // neighbours.
    this.renderAllEvents();
  }
  deleteEvent({ id }: { id: string }): void {
    removeEvents(this.settings.events, id);
    this.renderAllEvents();
  }
  clearEvents(): void {
    // Puts a new array in place and leaves the old one as it was.
    this.settings.events = [];
    this.renderAllEvents();
  }

  private showDays(): void {
    const { startDate, endDate } = this.settings;
    // Two dates give exactly that run of days. One date, or today if there is none, only picks the
    // week.
    if (startDate && endDate) this.showWeek(startDate, endDate);
    else this.setWeekFromDate(startDate ?? endDate ?? clock.now());
  }
}
