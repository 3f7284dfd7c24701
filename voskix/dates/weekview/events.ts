// Places events: in the rows of their hours, in the all-day row, or in the list of their day.
import $ from 'jquery';
import { addAttributes } from '../../core/attributes';
import { Locale } from '../../locale/Locale';
import type { CalendarEvent, CompletedEvent } from '../events/CalendarEvent';
import { completeEvent, daysOfEvent, shownEvents } from '../events/calendarShared';
import { eventElement } from '../events/eventElement';
import type { WeekView } from './WeekView';

/** The height of half an hour's row, as the style sheet has it. */
export const ROW_PX = 26;
/** The height of an hour's event: a little less than its rows, so that two in a row stay apart. */
const HOUR_PX = 51.5;
const ALL_DAY_LINE_PX = 22;
const [PADDING_PX, LINE_PX] = [6, 18];

const timeRange = (event: CompletedEvent): string => Locale.formatHourRange(event.startsHour, event.endsHour);

/** Runs a drawing; an event that had the focus has it again afterwards. */
export function keepingEventFocus(view: WeekView, draw: () => void): void {
  const id = view.container.find('.calendar-event').filter(':focus').attr('data-id');
  draw();
  if (id === undefined) return;
  const drawn = view.container.find('.calendar-event').toArray();
  drawn.find((each) => each.dataset.id === id)?.focus({ preventScroll: true });
}

/** Draws all events again. The flag of a calendar, that they came from its callback, changes nothing here. */
export function renderAllEvents(this: WeekView, _isAnswer?: boolean): void {
  keepingEventFocus(this, () => {
    this.tooltips.clear();
    this.container.find('.calendar-event').remove();
    this.container.find('.week-view-all-day-wrapper').css('height', '');
    for (const day of this.dayMap) day.events = [];
    for (const event of shownEvents(this.settings.events, this.settings.filteredTypes))
      this.renderEvent(event);
  });
}

export function renderEvent(this: WeekView, given: CalendarEvent): void {
  const event = completeEvent(this, given);
  const days = daysOfEvent(this.dayMap, event);
  // An event of several days counts as long even if only one of them is shown: its hours are those of different days.
  const isLong = event.startKey !== event.endKey;
  for (const [index, day] of days.entries()) {
    day.events.push(event);
    if (days.length > 1) {
      const place = { 0: 'start', [days.length - 1]: 'ends' }[index] ?? 'continue';
      this.appendEventToAllDay(day.elem, event, `calendar-event-${place}`);
    } else if (event.isAllDay || isLong) this.appendEventToAllDay(day.elem, event);
    else if (this.isStackedView()) this.appendToDayContainer(event);
    else this.appendEventToHours(day.elem, event);
  }
}

export function createEventElement(this: WeekView, event: CalendarEvent, positionClass?: string): JQuery {
  const isFollowing = positionClass === 'calendar-event-continue' || positionClass === 'calendar-event-ends';
  const element = eventElement(event, positionClass);
  // A month names each day by what it shows, and has its events in words beside it.
  if (event.status) element.find('.calendar-event-icon').attr({ role: 'img', 'aria-label': event.status });
  return element.attr({ role: 'button', tabindex: isFollowing ? -1 : 0 });
}

function append(view: WeekView, element: JQuery, wrapper: JQuery, event: CalendarEvent): void {
  addAttributes(element.appendTo(wrapper), view, view.settings.attributes, `week-view-event-${event.id}`);
  view.attachTooltip(element, event);
}

export function appendEventToAllDay(
  this: WeekView,
  head: JQuery,
  event: CalendarEvent,
  positionClass?: string,
): void {
  const wrapper = head.find('.week-view-all-day-wrapper');
  if (!wrapper.length) return;
  const element = this.createEventElement(event, positionClass);
  const line = wrapper.children('.calendar-event').length;
  if (line >= 1) element.css('top', ALL_DAY_LINE_PX * line);
  const height = 44 + 23 * (line - 1);
  // Another day may have needed more.
  if (line >= 3 && !(Number.parseFloat(wrapper[0]?.style.height ?? '') > height))
    this.container.find('.week-view-all-day-wrapper').css('height', height);
  append(this, element, wrapper, event);
}

export function appendEventToHours(this: WeekView, head: JQuery, event: CompletedEvent): void {
  const { endsHour } = event;
  const [startHour, endHour] = [Number(this.settings.startHour), Number(this.settings.endHour)];
  // What began before the first row and still goes on is seen from there.
  const startsHour = endsHour > startHour ? Math.max(event.startsHour, startHour) : event.startsHour;
  const rowHour = Math.floor(startsHour * 2) / 2;
  const wrapper = this.container
    .find(`tr[data-hour="${rowHour}"] > td`)
    .eq(head.index())
    .children('.week-view-cell-wrapper');
  if (!wrapper.length) return;

  const hours = endsHour - startsHour;
  const isCutOff = endsHour > endHour;
  const height = Math.max(0.25, isCutOff ? endHour + 1 - startsHour : hours) * HOUR_PX;
  const element = this.createEventElement(event)
    .toggleClass('reduced-padding', hours < 0.5)
    .toggleClass('is-ellipsis', hours < 1.5)
    .toggleClass('is-cutoff', isCutOff)
    .css({ height, '--lines': Math.max(1, Math.floor((height - PADDING_PX) / LINE_PX)) });
  if (hours > 2)
    element.find('.calendar-event-title').append(document.createTextNode(` ${timeRange(event)}`));
  if (startsHour > rowHour) element.css('top', (startsHour - rowHour) * 2 * ROW_PX);
  append(this, element, wrapper, event);

  // Events of one row have no room below each other. Any other leaves the beginning of the one that it covers in sight.
  const sharing = wrapper.children('.calendar-event');
  if (sharing.length < 2) return;
  const share = 100 / sharing.length;
  sharing.css('width', `${share}%`).each((index, each) => {
    if (index) $(each).css(this.isRTL ? 'right' : 'left', `${index * share}%`);
  });
}

export function appendToDayContainer(this: WeekView, event: CompletedEvent): void {
  const element = this.createEventElement(event);
  element.find('.calendar-event-title').append('<br>', document.createTextNode(` ${timeRange(event)}`));
  this.container.find(`.week-view-body-cell[data-key="${event.startKey}"]`).append(element);
}
