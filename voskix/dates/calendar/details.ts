// The events of the selected day: an accordion of them, and a list for phones.
import { controlOf } from '../../core/Control';
import { deepCopy } from '../../core/objects';
import '../../lists/listview/ListView';
import '../../navigation/accordion/Accordion';
import { asKey } from '../days';
import type { CalendarEvent } from '../events/CalendarEvent';
import { calendarShared, completeEvent } from '../events/calendarShared';
import type { Calendar } from './Calendar';

export interface DayEvents {
  date?: Date;
  events?: CalendarEvent[];
  /** The day's cell, or its header in the week view. */
  elem?: JQuery;
}

/** The events of a day, by default the selected one; an empty record for a day that is not shown. */
export function getDayEvents(this: Calendar, day: Date | string = this.currentDate()): DayEvents {
  const key = asKey(this, day);
  const view = this.activeView === 'month' ? this.monthView : this.weekView;
  const entry = view?.dayMap.find((each) => each.key === key);
  return entry ? { date: this.monthView?.currentDate, events: entry.events ?? [], elem: entry.elem } : {};
}

export function clearEventDetails(this: Calendar): void {
  const { eventDetailsContainer: panel, eventDetailsMobileContainer: list } = this;
  this.shownDetails = undefined;
  controlOf(panel, 'accordion')?.destroy();
  controlOf(list, 'listview')?.destroy();
  panel.add(list.addClass('listview')).empty().removeClass('has-only-one');
}

export function renderSelectedEventDetails(this: Calendar): void {
  const { events = [] } = this.getDayEvents();
  const { eventDetailsContainer: panel, eventDetailsMobileContainer: list } = this;
  // Panes that the user has closed stay closed while the day has the same events.
  const details = JSON.stringify(this.activeView === 'month' ? events : []);
  if (details === this.shownDetails) return;
  this.clearEventDetails();
  this.shownDetails = details;
  if (!events.length || this.activeView !== 'month') return;
  for (const { id } of events) this.renderEventDetails(id, events.length);
  this.setStyle(this.element.find('.list-detail'), { display: 'block' });
  panel.accordion();
  list.listview({ selectable: false, hoverable: false });
  this.element.find('.accordion-pane').removeClass('no-transition');
}

/** Draws the details of one of that many events. */
export function renderEventDetails(this: Calendar, id: string, count: number): void {
  const stored = this.settings.events.find((each) => each.id === id);
  if (!stored || this.activeView !== 'month') return;
  const { eventDetailsContainer: panel, eventDetailsMobileContainer: list, settings } = this;
  const event = deepCopy(completeEvent(this, stored));
  if (event.durationHours && !event.isDays)
    calendarShared.formateTimeString(event, this.locale, this.language);
  controlOf(panel, 'accordion')?.destroy();
  this.renderTmpl(event, settings.template, panel, count > 1);
  this.renderTmpl(event, settings.mobileTemplate, list, count > 1);
  this.translate(panel.add(list));
}
