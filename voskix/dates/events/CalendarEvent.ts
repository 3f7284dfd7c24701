/** An entry of a calendar. Further fields of the caller, and those of the event form, stay on it. */
export interface CalendarEvent {
  id: string;
  /** A date, or a text that the platform reads as one. */
  starts: Date | string;
  ends: Date | string;
  subject?: string;
  /** Stands on the event's elements in place of the subject. */
  shortSubject?: string;
  /** The title of the event form. */
  title?: string;
  isAllDay?: boolean;
  /** The id of an event type. */
  type?: string;
  icon?: string;
  status?: string;
  /** The name of a palette colour, or a colour value. */
  color?: string;
  borderColor?: string;
  /** A class in place of the colour's. */
  cssClass?: string;
  comments?: string;

  /** The length in days, which counts with `isDays`. */
  duration?: number;
  /** The length in hours. It is a text while it comes from the event form. */
  durationHours?: number | string;
  durationUnits?: string;
  isDays?: boolean;
  /** The days from the start to today: less than 0 for what is still to come. */
  daysUntil?: number;
  /** Start and end as hours of their day: 9:30 is 9.5. */
  startsHour?: number;
  endsHour?: number;
  /** The times of start and end as the culture writes them. */
  startsHourLocale?: string;
  endsHourLocale?: string;
  startKey?: string;
  endKey?: string;
  [field: string]: unknown;
}
/** An event that may still lack its id and its times. */
export type EventDraft = Partial<CalendarEvent>;
/** The id of an event, with the fields that are to change. */
export type EventChange = EventDraft & { id: string };
/** An event with all that is calculated of it. */
export type CompletedEvent = CalendarEvent & { startsHour: number; endsHour: number; daysUntil: number };

export interface CalendarEventType {
  id: string;
  label: string;
  /** The key of the check box's text, in place of the label. */
  translationKey?: string;
  /** The name of a palette colour. */
  color?: string;
  /** The check box takes `color` as its class, without a shade. */
  custom?: boolean;
  checked?: boolean;
  disabled?: boolean;
  borderColor?: string;
  click?: () => void;
}
