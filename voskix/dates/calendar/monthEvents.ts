// Draws events into the days of the month view.
import $ from 'jquery';
import { addAttributes } from '../../core/attributes';
import { equals } from '../../core/objects';
import { textIn } from '../culture';
import { readDate } from '../days';
import type { CalendarEvent } from '../events/CalendarEvent';
import { completeEvent, daysOfEvent, shownEvents } from '../events/calendarShared';
import { eventElement } from '../events/eventElement';
import { nameByContent } from '../monthview/nameByContent';
import type { Calendar, OwnChange } from './Calendar';

/** The events that a day shows; further ones are counted. */
const MOST_EVENTS = 3;
/** How long a change may be on its way to where the answers about the month come from. */
const SENDING_MS = 10_000;

/** Draws all events again. The month callback is asked for them, unless they are its answer. */
export function renderAllEvents(this: Calendar, isAnswer = false): void {
  if (this.settings.onRenderMonth && !isAnswer) {
    // The answer may bring no events: until it comes, the day has none.
    this.renderSelectedEventDetails();
    this.callOnRenderMonth();
    return;
  }
  this.removeAllEvents();
  this.clearUpcomingEvents();
  for (const event of shownEvents(this.settings.events, this.filterEventTypes())) this.renderEvent(event);
  renderWeekEvents(this);
  this.renderSelectedEventDetails();
}

/** Hands the week view the calendar's own list and filter, and lets it draw. */
export function renderWeekEvents(calendar: Calendar): void {
  const { weekView, settings } = calendar;
  if (!weekView) return;
  Object.assign(weekView.settings, { events: settings.events, filteredTypes: calendar.filterEventTypes() });
  weekView.renderAllEvents();
}

/** Tells whether an answered event is one that was added here and got another id where it was stored. */
const isStoredAs = (each: CalendarEvent, { event, known }: OwnChange): boolean =>
  event !== undefined &&
  known?.has(each.id) === false &&
  each.subject === event.subject &&
  (['starts', 'ends'] as const).every((name) => equals(readDate(each[name]), readDate(event[name])));

/** An answer about the month, with the changes that it may not know yet. */
function withOwn(events: CalendarEvent[], own: Calendar['ownChanges']): CalendarEvent[] {
  if (!own.size) return events;
  for (const [id, change] of [...own]) {
    const stored = events.find((each) => !own.has(each.id) && isStoredAs(each, change));
    if (!stored || !change.event) continue;
    // From now on it has the id of the stored one, also in a form that is open for it.
    change.event.id = stored.id;
    own.delete(id);
    own.set(stored.id, { event: change.event, at: change.at });
  }
  const known = events.flatMap((each) => (own.has(each.id) ? (own.get(each.id)?.event ?? []) : each));
  const missing = [...own].filter(([id]) => !events.some((each) => each.id === id));
  return [...known, ...missing.flatMap(([, { event }]) => event ?? [])];
}

export function callOnRenderMonth(this: Calendar): void {
  const { month, year } = this.settings;
  const isCurrent = this.ticket('month');
  const askedAt = Date.now();
  for (const [id, { at }] of this.ownChanges) if (at < askedAt - SENDING_MS) this.ownChanges.delete(id);
  this.settings.onRenderMonth?.(
    this.element,
    (events, eventTypes) => {
      if (!isCurrent()) return;
      if (eventTypes?.length) {
        this.settings.eventTypes = eventTypes;
        if (this.weekView) this.weekView.settings.eventTypes = eventTypes;
        this.renderEventLegend();
        this.renderEventTypes();
      }
      if (!events) return;
      this.settings.events = withOwn(events, this.ownChanges);
      this.renderAllEvents(true);
    },
    { api: this, month, year },
  );
}

export function removeAllEvents(this: Calendar): void {
  this.tooltips.clear();
  this.monthViewContainer.find('.calendar-event, .calendar-event-more, .calendar-event-spacer').remove();
  for (const day of this.monthView?.dayMap ?? []) {
    day.events = [];
    const container = day.elem.children('.day-container');
    container.contents().not(container.children()).remove();
    day.elem.not(':has(.month-label)').removeAttr('aria-labelledby');
  }
}

export function renderEvent(this: Calendar, given: CalendarEvent): void {
  const event = completeEvent(this, given);
  const dayMap = this.monthView?.dayMap ?? [];
  const days = daysOfEvent(dayMap, event);
  for (const [index, day] of days.entries()) {
    const place =
      days.length === 1 ? 'start-end' : ({ 0: 'start', [days.length - 1]: 'end' }[index] ?? 'span');
    this.appendEvent(day.elem, event, `event-day-${place}`, dayMap.indexOf(day));
  }
  this.appendUpcomingEvent(event);
}

/** Draws the piece of an event on one day. */
export function appendEvent(
  this: Calendar,
  cell: JQuery,
  event: CalendarEvent,
  position: string,
  index: number,
): void {
  const day = this.monthView?.dayMap[index];
  if (day) day.events = [...(day.events ?? []), event];
  nameByContent(cell);
  const container = cell.find('.day-container');
  if (container.children('.calendar-event').length >= MOST_EVENTS) {
    countOneMore(this, cell);
    return;
  }
  const element = eventElement(event, position).attr('data-key', event.startKey ?? null);
  if (!position.includes('start')) {
    const missing = startPieceOf(this, event.id).index() - container.children().length;
    container.append('<span class="calendar-event-spacer"></span>'.repeat(Math.max(0, missing)));
  }
  // The blank keeps the words of a cell apart where its text is read as a whole.
  container.append(' ', element);
  addAttributes(element, this, this.settings.attributes, `event-${event.id}`);
  this.tooltips.attach(element, this.argsOf(event));
}

/** The first piece of an event of several days. */
export function startPieceOf(calendar: Calendar, id: string): JQuery {
  return calendar.monthViewContainer
    .find('.event-day-start')
    .filter((_index, each) => each.dataset.id === String(id));
}

function countOneMore(calendar: Calendar, cell: JQuery): void {
  const shown = cell.find('.calendar-event-more');
  const more = shown.length ? shown : $('<span class="calendar-event-more">');
  if (!shown.length) cell.find('.day-container').append(' ', more);
  const count = Number(more.attr('data-count') ?? 0) + 1;
  more
    .attr({ 'data-count': count, 'data-day': cell.attr('data-key') })
    .empty()
    .append($('<span>').text(`+ ${count} ${textIn(calendar, 'More').replace('...', '')}`));
}
