// The list of the events of the coming days.
import $ from 'jquery';
import { addAttributes } from '../../core/attributes';
import { formatIn } from '../culture';
import { partsOf, readDate } from '../days';
import type { CalendarEvent } from '../events/CalendarEvent';
import type { Calendar } from './Calendar';

/** The days of an event: "March 5, 2025", "March 5-7, 2025" or "March 30 - April 2, 2025". */
function daysText(calendar: Calendar, event: CalendarEvent): string {
  const [starts, ends] = [readDate(event.starts), readDate(event.ends)];
  // Both dates are split by the calendar's own culture, so the comparisons below use its years,
  // months and days.
  const [[startYear, startMonth, startDay], [year, month, day]] = [
    partsOf(calendar, starts),
    partsOf(calendar, ends),
  ];
  const first = `${formatIn(calendar, starts, 'MMMM')} ${startDay}`;
  // Only the end's year is written: December 30, 2024 to January 2, 2025 reads "December 30 -
  // January 2, 2025".
  if (startYear !== year || startMonth !== month)
    return `${first} - ${formatIn(calendar, ends, 'MMMM')} ${day}, ${year}`;
  return startDay === day ? `${first}, ${year}` : `${first}-${day}, ${year}`;
}

export function appendUpcomingEvent(this: Calendar, event: CalendarEvent): void {
  const { daysUntil = Number.NaN, color = '' } = event;
  // Days ahead count as negative: with the default of 14, -14 and 0 pass while -15 and 1 do not. A
  // missing `daysUntil` becomes NaN, which fails both comparisons.
  const isUpcoming = daysUntil <= 0 && -daysUntil <= this.settings.upcomingEventDays;
  if (!isUpcoming || !this.upcomingEventsContainer.length) return;
  // Texts go in through `.text()`, so markup in a subject or status shows as plain characters.
  const part = (name: string, text = ''): JQuery => $(`<span class="calendar-upcoming-${name}">`).text(text);
  const length = event.isDays ? event.duration : event.durationHours;
  // A click on the entry hands `data-key` to `renderDay`. Without a start key the attribute is
  // left out, and the click handler falls back to an empty key.
  const entry = $('<a href="#" class="calendar-upcoming-event">')
    .attr('data-key', event.startKey ?? null)
    .append(
      part('date', daysText(this, event)),
      part('event-color', color).addClass(`calendar-color ${color}`).attr('aria-hidden', 'true'),
      part('description', event.subject),
      part('status-text', event.status),
      part('duration', `${length ?? ''} ${event.durationUnits ?? ''}`),
    );
  addAttributes(entry, this, this.settings.attributes, `upcoming-event-${event.id}`);
  this.upcomingEventsContainer.append(entry);
}

export function clearUpcomingEvents(this: Calendar): void {
  this.upcomingEventsContainer.empty();
}
