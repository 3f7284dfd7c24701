import { useState } from 'react';
import { CalendarViewType } from '../../../common/constants';
import { firstDayOfWeek, isSameDay } from '../dates/monthGrid';
import type { CalendarLook } from './calendarTypes';
import { eventsIn, nextOf, periodOf, type ShownEvent, shownNow } from './periods';

interface Beginning {
  readonly firstEventId?: string;
  readonly firstLook?: CalendarLook;
  readonly preferredEventId?: string;
}

interface Picked {
  readonly id?: string;
  /** The calendar has picked it. */
  readonly isAutomatic?: boolean;
  /** It has taken the place of a picked one that has gone. */
  readonly isReplacement?: boolean;
}

/**
 * Holds the view, the day and the event that the user looks at. Until an event is picked, the calendar picks the
 * preferred one, else the next of this day, week or month. A pick stays while its event does: the clock never swaps
 * the card under a finger.
 */
export function useCalendarChoice(
  events: readonly ShownEvent[],
  { firstEventId, firstLook, preferredEventId }: Beginning,
) {
  const now = shownNow();
  const withId = (wanted?: string) => events.find(({ id }) => id === wanted);
  const [view, setView] = useState<CalendarViewType>(firstLook?.view ?? CalendarViewType.MonthView);
  const [day, setDay] = useState(withId(firstEventId)?.starts ?? now);
  const [picked, setPicked] = useState<Picked>({ id: firstEventId });

  // A calendar that shows today goes on showing today, after midnight and in another time zone.
  const [today, setToday] = useState(now);
  if (!isSameDay(today, now)) {
    setToday(now);
    if (isSameDay(day, today)) setDay(now);
  }

  const event =
    withId(picked.id) ??
    withId(preferredEventId) ??
    nextOf(eventsIn(events, periodOf(view, now, firstDayOfWeek())), now);
  // A search that finds nothing leaves the pick for afterwards.
  if (event && event.id !== picked.id)
    setPicked({ id: event.id, isAutomatic: true, isReplacement: Boolean(picked.id) });

  const showDay = (date: Date): void => setDay((shown) => (isSameDay(shown, date) ? shown : date));
  /** A day with events brings one of them into the banner. */
  function pickDay(date: Date): void {
    showDay(date);
    const ofDay = eventsIn(events, periodOf(CalendarViewType.DayView, date));
    const first = ofDay.find(({ id }) => id === preferredEventId) ?? nextOf(ofDay, shownNow()) ?? ofDay[0];
    if (first) setPicked((last) => (ofDay.some(({ id }) => id === last.id) ? last : { id: first.id }));
  }
  return {
    ...{ view, setView, today, day, showDay, pickDay },
    eventId: event?.id,
    isAutomatic: Boolean(picked.isAutomatic),
    isReplacement: Boolean(picked.isReplacement),
    pickEvent: (id: string): void => setPicked({ id }),
  };
}
