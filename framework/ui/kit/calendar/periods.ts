// The library draws dates by the device's clock, while the app shows the display zone. So every date in this folder is
// one whose local fields are what the clocks of the display zone show.
import type { CalendarViewType } from '../../../common/constants';
import { DateUtils } from '../../../common/dates/DateUtils';
import { DEVICE_ZONE, fromWallTime, toWallTime } from '../../../common/dates/displayZone';
import { addDays } from '../dates/monthGrid';
import type { PlannedEvent } from './calendarTypes';

export interface ShownEvent
  extends Pick<PlannedEvent, 'id' | 'subject' | 'shortSubject' | 'title' | 'location' | 'status'> {
  readonly starts: Date;
  readonly ends: Date;
  /** The start as the user reads it. */
  readonly time: string;
  readonly [field: string]: unknown;
}
/** The first and the last moment. */
export type Period = readonly [start: Date, end: Date];

const shownDate = (instant: number): Date => new Date(fromWallTime(toWallTime(instant), DEVICE_ZONE));
export const shownNow = (): Date => shownDate(DateUtils.nowToEpochTime());

/** An event that ends at midnight has nothing of the day that begins then. */
function lastMoment(starts: Date, ends: Date): Date {
  const isAtMidnight = ends.getTime() === addDays(ends, 0).getTime();
  return isAtMidnight && ends > starts ? new Date(ends.getTime() - 1) : ends;
}

/** Gives the events by their start. One without a readable start has no day; an unreadable end is taken as the start. */
export function shownEvents(events: readonly PlannedEvent[]): ShownEvent[] {
  return events
    .flatMap((event) => {
      const start = Date.parse(event.starts);
      if (Number.isNaN(start)) return [];
      const starts = shownDate(start);
      const time = event.isUntimed ? '' : String(DateUtils.utcDateTimeToLocalDateTime(start, 3));
      return { ...event, starts, ends: lastMoment(starts, shownDate(Date.parse(event.ends) || start)), time };
    })
    .sort((one, other) => one.starts.getTime() - other.starts.getTime());
}

/** Gives the day, the week or the month in which a date lies. */
export function periodOf(view: CalendarViewType, date: Date, firstWeekday = 0): Period {
  const [year, month] = [date.getFullYear(), date.getMonth()];
  const intoWeek = (date.getDay() - firstWeekday + 7) % 7;
  const bounds: Record<CalendarViewType, Period> = {
    day: [addDays(date, 0), addDays(date, 1)],
    week: [addDays(date, -intoWeek), addDays(date, 7 - intoWeek)],
    month: [new Date(year, month, 1), new Date(year, month + 1, 1)],
  };
  const [start, next] = bounds[view];
  return [start, new Date(next.getTime() - 1)];
}

export const eventsIn = (events: readonly ShownEvent[], [start, end]: Period): ShownEvent[] =>
  events.filter(({ starts, ends }) => starts <= end && ends >= start);

/** Gives the first event that is going on or still to come, else the first that is late. */
export const nextOf = (events: readonly ShownEvent[], now: Date): ShownEvent | undefined =>
  events.find(({ ends }) => ends >= now) ?? events.find(({ isOpen }) => isOpen);
