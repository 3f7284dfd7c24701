import type { CalendarEvent, CalendarEventType, SelectedDayArgs, WeekRecord } from 'voskix/dates/index';
import type { CalendarViewType } from '../../../common/constants';

/** An event as the calendar is given it: `starts` and `ends` are UTC texts. */
export interface PlannedEvent extends CalendarEvent {
  starts: string;
  ends: string;
  /** The line under its title in the list of its day. */
  location?: string;
  /** Its start says only on which day it stands: that day's list shows no time. */
  isUntimed?: boolean;
  /** It is still to be done, also once its time has gone by. */
  isOpen?: boolean;
}

/** Which days the calendar shows, and whether hours and weeks without a choice are left out. */
export interface CalendarLook {
  readonly view: CalendarViewType;
  readonly isCompressed: boolean;
}

/** Changes are recognised by identity: keep the list and the functions between two drawings. */
export interface CalendarViewSettings {
  readonly eventTypes: readonly CalendarEventType[];
  readonly showEventLegend: boolean;
  readonly showViewChanger: boolean;
  /** The day that a month calendar begins with. */
  readonly firstSelectedDay?: Date;
  readonly onSelected?: (cell: unknown, day: SelectedDayArgs) => void;
  readonly stacked?: boolean;
  readonly showTimeLine?: boolean;
  readonly startDate?: Date;
  readonly endDate?: Date;
  readonly startHour?: number;
  readonly endHour?: number;
  readonly onChangeWeek?: (week: WeekRecord) => void;
  /** A day was picked above a week or a day; none: "Today" was pressed. */
  readonly onPickDay?: (day?: Date) => void;
}

export interface EventsViewProps {
  /** Another list draws the view anew. */
  calendarEvents: readonly CalendarEvent[];
  settings: CalendarViewSettings;
  /** The id of the event to highlight. */
  selectedEvent?: string;
  className?: string;
  onClickEventHandler?: (event: CalendarEvent) => void;
  /** The view is about to be drawn. */
  displayLoadingIndicator?: () => void;
  calendarIsRendered?: () => void;
}
