// What the calendar does when its month changes, a filter is set, or a day or an event is clicked.
import $ from 'jquery';
import { clock } from '../../core/dates';
import { deepCopy } from '../../core/objects';
import type { DateChange } from '../calendartoolbar/settings';
import { dateOfKey } from '../days';
import { cleanEvent, eventOf } from '../events/calendarShared';
import type { Calendar } from './Calendar';
import { startPieceOf } from './monthEvents';

/** How long a click on an event waits for the second one of a double click. */
const CLICK_WAIT_MS = 100;
const MONTH_SWITCH_MS = 500;

export function handleReactions(calendar: Calendar): void {
  const { monthViewContainer: month, eventDetailsContainer: panel } = calendar;
  calendar.off('.calendar-views .calendar-upcoming .calendar-mobile .calendar-event');
  const endSwitch = calendar.debounced(MONTH_SWITCH_MS, () => {
    calendar.isSwitchingMonth = false;
  });
  calendar.on('monthrendered.calendar-views', (event, shown: { year: number; month: number }) => {
    if (!month.is(event.target)) return;
    calendar.isSwitchingMonth = true;
    if (calendar.modalMonth !== `${shown.year}-${shown.month}`) calendar.removeModal();
    Object.assign(calendar.settings, { year: shown.year, month: shown.month });
    calendar.renderAllEvents();
    endSwitch();
  });
  calendar.listen(month, 'selected.calendar-views', (event) => {
    if (month.is(event.target)) calendar.renderSelectedEventDetails();
  });
  // The week is shown by now, which has selected its first day.
  const selectChosenDay = (_event: unknown, { selectedDate, isToday }: DateChange): void =>
    calendar.monthView?.selectDay(isToday ? clock.now() : selectedDate, false, true);
  calendar.listen(calendar.weekViewContainer, 'change-date.calendar-views', selectChosenDay);
  // The only pane of a day cannot be closed, by a click or by a key.
  calendar.listen(panel, 'beforecollapse.calendar-views', () => !panel.hasClass('has-only-one'));
  calendar.listen(calendar.eventTypeContainer, 'change.calendar-views', '.checkbox', ({ currentTarget }) => {
    const { name, checked } = currentTarget as HTMLInputElement;
    calendar.checkedTypes.set(name, checked);
    calendar.renderAllEvents(true);
  });
  calendar.listen(
    calendar.upcomingEventsContainer,
    'click.calendar-upcoming',
    '.calendar-upcoming-event',
    (event) => {
      event.preventDefault();
      calendar.renderDay(event.currentTarget.dataset.key ?? '');
    },
  );
  calendar.listen(calendar.eventDetailsMobileContainer, 'click.calendar-mobile', (event) => {
    const row = $(event.target).closest('li');
    openEvent(calendar, row, row);
  });
  // A double click means what its first click met: that may empty the details, and the page moves below the pointer.
  let pressed: JQuery | undefined;
  calendar.listen(document, 'mousedown.calendar-views', ({ detail, target }) => {
    if (detail === 1) pressed = $(target);
  });
  const meantBy = ({ detail, target }: JQuery.TriggeredEvent): JQuery => (detail && pressed) || $(target);
  calendar.on('dblclick.calendar-views', 'td[data-key]', (event) => {
    const ownKey = event.currentTarget.dataset.key ?? '';
    const meant = meantBy(event);
    const key = meant.closest('td').attr('data-key') ?? ownKey;
    const cell = calendar.monthView?.cellOf(key) ?? $();
    if (calendar.isSwitchingMonth || cell.hasClass('is-disabled') || meant.closest('.calendar-event').length)
      return;
    event.stopPropagation();
    if (key !== ownKey) calendar.monthView?.selectDay(key, false, true);
    startNewEvent(calendar, key);
  });
  handleEventClicks(calendar, meantBy);
}

function handleEventClicks(calendar: Calendar, meantBy: (event: JQuery.TriggeredEvent) => JQuery): void {
  const waiting = new Set<() => void>();
  // Not delegated: a click on a day of the next month has redrawn the grid, and its target has left the page.
  calendar.on('click.calendar-event', (event) => {
    const target = $(event.target);
    const day = target.closest('.calendar-event-more').attr('data-day');
    if (day) {
      calendar.monthView?.selectDay(day, false, true);
      calendar.changeView('day');
    }
    const element = target.closest('.calendar-event');
    if (!element.length) return;
    const cancel = calendar.after(CLICK_WAIT_MS, () => {
      waiting.delete(cancel);
      const isFollowing = element.is('.event-day-span, .event-day-end');
      const piece = isFollowing ? startPieceOf(calendar, element.attr('data-id') ?? '') : element;
      openEvent(calendar, element, piece.find('.calendar-event-title'));
    });
    waiting.add(cancel);
  });
  calendar.on('dblclick.calendar-event', '.calendar-event', (click) => {
    for (const cancel of waiting) cancel();
    waiting.clear();
    const event = eventOf(calendar, meantBy(click).closest('.calendar-event')[0]);
    if (event) calendar.raise('eventdblclick', calendar.argsOf(event));
  });
}

function openEvent(calendar: Calendar, element: JQuery, anchor: JQuery): void {
  const event = eventOf(calendar, element[0]);
  if (!event) return;
  calendar.showModalWithCallback(event, false, anchor);
  calendar.ask('eventclick', calendar.argsOf(event));
}

function startNewEvent(calendar: Calendar, key: string): void {
  const days = {
    startKey: key,
    endKey: key,
    starts: dateOfKey(calendar, key),
    ends: dateOfKey(calendar, key),
  };
  const draft = { ...deepCopy(calendar.settings.newEventDefaults), ...days };
  const eventData = cleanEvent(calendar, draft, false, calendar.currentDate());
  calendar.showModalWithCallback(eventData, true);
  calendar.ask('dblclick', { eventData, api: calendar });
}
