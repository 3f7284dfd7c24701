// Fills the caller's templates with an event.
import $ from 'jquery';
import { DOM } from '../../core/elements';
import { stringUtils } from '../../core/strings';
import { Tmpl } from '../../core/Tmpl';
import { formatAs, textIn } from '../culture';
import { readDate } from '../days';
import type { CalendarEvent } from '../events/CalendarEvent';
import { calendarShared } from '../events/calendarShared';
import type { Calendar } from './Calendar';
import type { Template } from './settings';

function markupOf(template: Template): string {
  if (typeof template !== 'string') return $(template).html() ?? '';
  return stringUtils.containsHTML(template) ? template : (document.getElementById(template)?.innerHTML ?? '');
}

/** The event with the texts that only templates need. */
function templateData(calendar: Calendar, event: CalendarEvent): CalendarEvent {
  const [starts, ends] = [readDate(event.starts), readDate(event.ends)];
  const long = (date: Date): string => formatAs(calendar, date, 'long');
  const withHour = (date: Date): string => `${long(date)} ${formatAs(calendar, date, 'hour')}`;
  return {
    ...event,
    color: calendarShared.getEventTypeColor(event, calendar.settings.eventTypes),
    startsLong: long(starts),
    endsLong: long(ends),
    startsHoursLong: withHour(starts),
    endsHoursLong: withHour(ends),
    typeLabel: calendar.getEventTypeLabel(event.type),
  };
}

/** Draws an event into a container: after the others in it, or as its only one. */
export function renderTmpl(
  this: Calendar,
  event: CalendarEvent,
  template: Template | null,
  container: JQuery,
  appends = false,
): void {
  if (!template || !container.length) return;
  const markup = Tmpl.compile(markupOf(template), { event: templateData(this, event) });
  container.toggleClass('has-only-one', !appends);
  if (!appends) container.empty();
  // The form is not cleaned, since its fields are written back into the event and must hold its texts whole.
  if (container.hasClass('calendar-event-modal')) container.append(markup);
  else DOM.append(container, markup, '*');
}

/** Translates the texts that a template has marked with `data-translate="text"`. */
export function translate(this: Calendar, container: JQuery): void {
  for (const element of container.find('[data-translate="text"]'))
    $(element).text(textIn(this, element.dataset.translateKey || $(element).text()));
}
