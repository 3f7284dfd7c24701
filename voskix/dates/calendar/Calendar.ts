import $ from 'jquery';
import { Control, control } from '../../core/Control';
import { clock } from '../../core/dates';
import type { Given } from '../../core/settings';
import { Locale } from '../../locale/Locale';
import type { Tooltip } from '../../overlays/tooltip/Tooltip';
import type { ViewName } from '../calendartoolbar/settings';
import { buildInCulture, settleLanguage } from '../culture';
import { partsOf } from '../days';
import type { CalendarEvent, EventChange, EventDraft } from '../events/CalendarEvent';
import { changeEvents, cleanEvent, removeEvents } from '../events/calendarShared';
import { EventTooltips } from '../events/EventTooltips';
import type { MonthView } from '../monthview/MonthView';
import type { WeekView } from '../weekview/WeekView';
import * as contextMenu from './contextMenu';
import * as details from './details';
import * as eventForm from './eventForm';
import * as eventTypes from './eventTypes';
import * as monthEvents from './monthEvents';
import { handleReactions } from './reactions';
import { CALENDAR_DEFAULTS, type CalendarSettings, type MonthEventArgs } from './settings';
import * as templates from './templates';
import * as upcoming from './upcoming';
import * as views from './views';
import './Calendar.css';

export { CALENDAR_DEFAULTS, type CalendarSettings } from './settings';

/** A change of an event that an answer about the month may not know yet. */
export interface OwnChange {
  readonly at: number;
  /** The event as it is now; none where it was deleted. */
  readonly event?: CalendarEvent;
  /** The ids of all events before this one was added, which tell it apart: storing it may give it another id. */
  readonly known?: ReadonlySet<string>;
}

/** Events in a month, a week or a day, with a filter of their types, lists of them and a form to change one. */
@control('calendar', CALENDAR_DEFAULTS, { selector: '.calendar' })
export class Calendar extends Control<CalendarSettings> {
  locale = Locale.currentLocale.data;
  language = '';
  currentCalendar = Locale.calendar();
  isIslamic = false;
  isRTL = false;

  activeView: ViewName = 'month';
  monthView: MonthView | undefined;
  weekView: WeekView | undefined;
  /** A month has just been drawn: a double click that began in the one before means no day of this one. */
  isSwitchingMonth = false;
  /** The event types that the user has checked or unchecked. A new month or language leaves them so. */
  readonly checkedTypes = new Map<string, boolean>();
  /** What was changed here of late, by the events' ids. */
  readonly ownChanges = new Map<string, OwnChange>();
  readonly tooltips: EventTooltips<MonthEventArgs> = new EventTooltips(this);

  monthViewContainer = $();
  weekViewContainer = $();
  eventTypeContainer = $();
  eventLegend = $();
  upcomingEventsContainer = $();
  eventDetailsContainer = $();
  eventDetailsMobileContainer = $();
  /** The events whose details are shown, as text. */
  shownDetails: string | undefined;
  /** The open event form, the element on which it hangs, and its popover. */
  modalContents: JQuery | undefined;
  /** The month from which the form was opened. It closes with that month, not when events are drawn anew. */
  modalMonth = '';
  activeElem = $();
  popover: Tooltip | undefined;

  renderMonthView = views.renderMonthView;
  renderWeekView = views.renderWeekView;
  changeView = views.changeView;
  renderDay = views.renderDay;
  renderEventTypes = eventTypes.renderEventTypes;
  renderEventLegend = eventTypes.renderEventLegend;
  filterEventTypes = eventTypes.filterEventTypes;
  getEventTypeLabel = eventTypes.getEventTypeLabel;
  renderAllEvents = monthEvents.renderAllEvents;
  callOnRenderMonth = monthEvents.callOnRenderMonth;
  renderEvent = monthEvents.renderEvent;
  appendEvent = monthEvents.appendEvent;
  removeAllEvents = monthEvents.removeAllEvents;
  appendUpcomingEvent = upcoming.appendUpcomingEvent;
  clearUpcomingEvents = upcoming.clearUpcomingEvents;
  getDayEvents = details.getDayEvents;
  renderSelectedEventDetails = details.renderSelectedEventDetails;
  renderEventDetails = details.renderEventDetails;
  clearEventDetails = details.clearEventDetails;
  renderTmpl = templates.renderTmpl;
  translate = templates.translate;
  showEventModal = eventForm.showEventModal;
  showModalWithCallback = eventForm.showModalWithCallback;
  modalVisible = eventForm.modalVisible;
  removeModal = eventForm.removeModal;
  closePrevPopupmenu = contextMenu.closePrevPopupmenu;

  override settle(settings: CalendarSettings, given: Given<CalendarSettings>): CalendarSettings {
    settleLanguage(this, settings, given);
    return settings;
  }
  override init(): this {
    return this.setLocaleThenBuild();
  }
  setLocaleThenBuild(): this {
    buildInCulture(super.teardown(), () => super.init());
    return this;
  }
  override build(): void {
    this.setClass(this.element, 'calendar');
    this.monthViewContainer = this.element.find('.calendar-monthview').first();
    this.weekViewContainer = this.partOf('.calendar-weekview');
    this.eventTypeContainer = this.partOf('.calendar-event-types');
    this.upcomingEventsContainer = this.partOf('.calendar-upcoming-events');
    this.eventDetailsContainer = this.partOf('.calendar-event-details');
    this.eventDetailsMobileContainer = this.partOf('.calendar-event-details-mobile.listview');
    this.isSwitchingMonth = false;

    this.renderEventTypes();
    this.renderMonthView();
    this.renderWeekView();
    this.renderEventLegend();
    this.undo(() => {
      this.removeModal();
      this.removeAllEvents();
      this.clearEventDetails();
      this.clearUpcomingEvents();
      this.eventTypeContainer.empty();
      this.eventLegend.remove();
      this.monthView = this.weekView = undefined;
    });
  }
  override handleEvents(): void {
    handleReactions(this);
    contextMenu.handleContextMenu(this);
  }
  override get isInUse(): boolean {
    return this.modalVisible() || this.element.has('.has-open-tooltip').length > 0;
  }
  override takeFirst(given: Given<CalendarSettings>): void {
    this.merge(given);
    this.init();
  }
  override updated(given: Given<CalendarSettings> = {}): this {
    this.merge(given);
    const { activeView, monthView, weekView, settings } = this;
    if (monthView && !settings.language) {
      // The culture is another one by now. The month, the day and the view stay.
      const [shownYear, shownMonth, shownDay] = partsOf({ isIslamic: false }, this.currentDate());
      const { year = shownYear, month = shownMonth, day = shownDay } = given;
      Object.assign(settings, { year, month, day });
      this.init();
      this.changeView(activeView);
      return this;
    }
    if (!monthView || given.locale || given.template || given.mobileTemplate || given.upcomingEventDays)
      return this.init();
    if (weekView) {
      const { events, eventTypes: types } = settings;
      Object.assign(weekView.settings, { events, eventTypes: types }, given.weekViewSettings);
    }
    if (given.eventTypes) {
      this.renderEventTypes();
      this.renderEventLegend();
    }
    views.showMonthOrRange(this);
    return this;
  }
  /**
   * Ends the calendar, and also removes the handlers that the page has bound on the element. A rebuilding by
   * `updated` leaves them.
   */
  override teardown(): this {
    super.teardown();
    this.element.add(this.monthViewContainer).off();
    return this;
  }
  override destroy(): this {
    super.destroy();
    return this;
  }

  /** The selected day; now where there is none. */
  currentDate(): Date {
    const date = this.monthView?.currentDate;
    return Locale.isValidDate(date) ? date : clock.now();
  }
  /** What listeners and tooltip functions learn of an event. */
  argsOf(event: CalendarEvent): MonthEventArgs {
    return { month: this.settings.month, year: this.settings.year, event };
  }
  getString(value: unknown): string | null {
    return typeof value === 'string' || value ? String(value) : null;
  }

  addEvent(draft: EventDraft): void {
    const event = cleanEvent(this, draft, true, this.currentDate());
    const known = new Set(this.settings.events.map(({ id }) => id));
    this.settings.events.push(event);
    this.ownChanges.set(event.id, { event, known, at: Date.now() });
    this.renderEvent(event);
    this.renderSelectedEventDetails();
    monthEvents.renderWeekEvents(this);
  }
  updateEvent(change: EventChange): void {
    this.changeEvent(change);
    this.askForMonth();
  }
  deleteEvent({ id }: { id: string }): void {
    removeEvents(this.settings.events, id);
    this.ownChanges.set(id, { at: Date.now() });
    this.renderAllEvents(true);
    this.askForMonth();
  }
  clearEvents(): void {
    this.settings.events = [];
    this.weekView?.clearEvents();
    this.renderAllEvents();
  }

  /** Changes an event in the list, which both views share. */
  changeEvent(change: EventChange): void {
    changeEvents(this, change, this.currentDate());
    const event = this.settings.events.find(({ id }) => id === change.id);
    if (event) this.ownChanges.set(event.id, { ...this.ownChanges.get(event.id), event, at: Date.now() });
    this.renderAllEvents(true);
  }
  askForMonth(): void {
    if (this.settings.onRenderMonth) this.callOnRenderMonth();
  }
  /** A part within the element, else the page's first that belongs to no other calendar. */
  private partOf(selector: string): JQuery {
    const own = this.element.find(selector);
    return (own.length ? own : $(selector).not('.calendar *')).first();
  }
}
