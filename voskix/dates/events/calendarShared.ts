// What the month and the week view calculate of an event, and how they take one in.
import { clock, dateUtils } from '../../core/dates';
import { extend } from '../../core/objects';
import { uniqueId } from '../../core/uniqueId';
import { fillPattern } from '../../locale/formatDate';
import { Locale } from '../../locale/Locale';
import { parseNumber } from '../../locale/parseNumber';
import { type Clock, parseTime } from '../../locale/parseTime';
import type { CultureRecord } from '../../locale/state';
import { type CultureView, textIn } from '../culture';
import { asDate, daysBetween, keyOf, readDate } from '../days';
import type {
  CalendarEvent,
  CalendarEventType,
  CompletedEvent,
  EventChange,
  EventDraft,
} from './CalendarEvent';

type Types = readonly CalendarEventType[];
/** A view that draws events. */
export type EventView = CultureView & { settings: { events: CalendarEvent[]; eventTypes: Types } };

const HOUR_MS = 3_600_000;
const NEW_EVENT = 'NewEvent';
const ISO_DAY = /^\d{4}-\d\d-\d\d/;

const hourOf = (date: Date): number => date.getHours() + date.getMinutes() / 60;

/** The event's own colour, else that of its type, else the usual one. */
function getEventTypeColor(event: EventDraft, types: Types): string {
  return event.color || types.find((type) => type.id === event.type)?.color || 'azure';
}

/** Gives a completed copy. The caller's event stays as it is, so nothing calculated outlives a change of it. */
function addCalculatedFields(
  event: CalendarEvent,
  locale: CultureRecord,
  language: string,
  types: Types,
): CompletedEvent {
  const [starts, ends] = [readDate(event.starts), readDate(event.ends)];
  const hours = (ends.getTime() - starts.getTime()) / HOUR_MS;
  const isDays = event.isDays ?? (Boolean(event.isAllDay) || hours >= 24);
  const duration = event.duration ?? daysBetween(starts, ends) + 1;
  const durationHours = event.durationHours ?? Math.round(hours * 100) / 100;
  const unit = (isDays ? 'Day' : 'Hour') + (Number(isDays ? duration : durationHours) === 1 ? '' : 's');
  return {
    ...event,
    startsHour: hourOf(starts),
    endsHour: hourOf(ends),
    daysUntil: event.daysUntil ?? daysBetween(starts, clock.now()),
    isDays,
    duration,
    durationHours,
    durationUnits: event.durationUnits ?? textIn({ locale, language }, unit),
    color: event.color || types.find((type) => type.id === event.type)?.color,
  };
}

/** Writes the times of start and end into an event, as the culture writes them. */
function formateTimeString(event: CalendarEvent, locale: CultureRecord, language: string): void {
  const calendar = Locale.calendar(locale.name, language);
  const write = (time: Date | string): string =>
    fillPattern(readDate(time), calendar.dateFormat.hour ?? calendar.timeFormat, calendar, {});
  event.startsHourLocale = write(event.starts);
  event.endsHourLocale = write(event.ends);
}

/** Reads a start or an end: a date, an ISO text, or what a date field of the event form holds, with a time or without. */
export function readMoment(value: Date | string | undefined, locale: CultureRecord): Date | undefined {
  if (!value) return undefined;
  const patterns = typeof value === 'string' && !ISO_DAY.test(value) ? (['short', 'datetime'] as const) : [];
  const typed = patterns.map((date) => Locale.parseDate(String(value), { locale: locale.name, date }));
  // What `parseDate` reads in ar-SA are Umm al-Qura parts.
  const own = Array.isArray(value) ? asDate(value) : readDate(value);
  return [...typed.map((date) => date && asDate(date)), own].find(Locale.isValidDate);
}

const atTime = (day: Date, clock: Clock | undefined): Date | undefined =>
  clock && new Date(new Date(day).setHours(...clock, 0));

/** Gives a day that was typed without a time the one that the event has. */
function withTimeOf(stored: Date | string, typed: Date | string, locale: CultureRecord): Date | string {
  const day =
    typeof typed === 'string' && !ISO_DAY.test(typed)
      ? Locale.parseDate(typed, { locale: locale.name })
      : undefined;
  const time = readDate(stored);
  if (!day || !Locale.isValidDate(time)) return typed;
  return new Date(asDate(day).setHours(time.getHours(), time.getMinutes(), time.getSeconds()));
}

/** Completes an event in place: one to be stored, or a new one for the form. The form's times become its own. */
function cleanEventData(
  event: EventDraft,
  isStored: boolean,
  reference: Date,
  locale: CultureRecord,
  language: string,
  _events: readonly CalendarEvent[],
  types: Types,
): void {
  let starts = readMoment(event.starts, locale) ?? reference;
  let ends = readMoment(event.ends, locale) ?? starts;
  const lengthMs = ends.getTime() - starts.getTime();
  const typedHours = typeof event.durationHours === 'string' ? event.durationHours : undefined;
  if (!event.isAllDay) {
    const culture = { locale: locale.name, language };
    const hours = Number(parseNumber(typedHours, culture));
    starts = atTime(starts, parseTime(event.startsHourLocale ?? '', culture)) ?? starts;
    const typedEnd = atTime(ends, parseTime(event.endsHourLocale ?? '', culture));
    const byDuration = hours > 0 ? new Date(starts.getTime() + hours * HOUR_MS) : undefined;
    const byLength = new Date(starts.getTime() + lengthMs);
    // The end that the form shows counts, unless only the duration was changed.
    const isEndKept = typedEnd && hourOf(typedEnd) === hourOf(ends);
    ends =
      (isEndKept && !isSameLength(event, hours) ? byDuration : undefined) ??
      typedEnd ??
      byDuration ??
      byLength;
    // An event that is moved behind its end keeps its length. A night's work, from 22:00 to 2:00, ends on the next day.
    if (typedEnd && ends < starts) ends = isEndKept && lengthMs ? byLength : dateUtils.add(ends, 1);
  }
  if (ends < starts) ends = starts;
  for (const [field, time] of [
    ['starts', starts],
    ['ends', ends],
  ] as const)
    if (readDate(event[field] ?? '').getTime() !== time.getTime()) event[field] = time.toISOString();
  delete event.startsHourLocale;
  delete event.endsHourLocale;
  if (typedHours !== undefined) delete event.durationHours;

  event.id ||= uniqueId(undefined, 'event', Date.now().toString(36));
  const newTitle = textIn({ locale, language }, NEW_EVENT);
  const isNew = event.title === NEW_EVENT || event.title === newTitle;
  if (!isStored)
    Object.assign(event, { title: isNew ? newTitle : event.title, type: event.type ?? types[0]?.id });
  else if (isNew) {
    event.subject ||= newTitle;
    delete event.title;
  }
}

/** Whether an event lasts that many hours, as far as the form shows them. */
function isSameLength({ starts = '', ends = '' }: EventDraft, hours: number): boolean {
  return Math.abs((readDate(ends).getTime() - readDate(starts).getTime()) / HOUR_MS - hours) < 0.01;
}

export const calendarShared = { addCalculatedFields, cleanEventData, formateTimeString, getEventTypeColor };

/** Writes the keys of its first and last day into an event, and gives it completed. */
export function completeEvent(view: EventView, event: CalendarEvent): CompletedEvent {
  event.startKey = keyOf(view, readDate(event.starts));
  event.endKey = keyOf(view, readDate(event.ends));
  return addCalculatedFields(event, view.locale, view.language, view.settings.eventTypes);
}

/** Cleans an event with the view's culture, events and types. */
export function cleanEvent(
  view: EventView,
  event: EventDraft,
  isStored: boolean,
  reference: Date,
): CalendarEvent {
  const { events, eventTypes } = view.settings;
  cleanEventData(event, isStored, reference, view.locale, view.language, events, eventTypes);
  return event as CalendarEvent; // it has its id and its times now
}

/** Replaces each event of that id in the view's list by a changed copy. */
export function changeEvents(view: EventView, change: EventChange, reference: Date): void {
  const { events } = view.settings;
  for (const [index, event] of events.entries()) {
    if (event.id !== change.id) continue;
    const { starts = event.starts, ends = event.ends } = change;
    const times = {
      starts: withTimeOf(event.starts, starts, view.locale),
      ends: withTimeOf(event.ends, ends, view.locale),
    };
    // What was taken off a list must not stay on it.
    const lists = Object.fromEntries(Object.entries(change).filter(([, value]) => Array.isArray(value)));
    const changed = Object.assign(extend(true, event, change, times), lists);
    events[index] = cleanEvent(view, changed, true, reference);
  }
}

/** Takes each event of that id out of a list. */
export function removeEvents(events: CalendarEvent[], id: string): void {
  for (let index = events.length - 1; index >= 0; index--)
    if (events[index]?.id === id) events.splice(index, 1);
}

/** The event that an element stands for. */
export function eventOf(view: EventView, element: Element | undefined): CalendarEvent | undefined {
  const id = element?.getAttribute('data-id');
  return view.settings.events.find((event) => String(event.id) === id);
}

/** The events that are to be drawn, in the order of their starts. */
export function shownEvents(
  events: readonly CalendarEvent[],
  hiddenTypes: readonly string[],
): CalendarEvent[] {
  return events
    .filter(({ type }) => type === undefined || !hiddenTypes.includes(type))
    .sort((a, b) => readDate(a.starts).getTime() - readDate(b.starts).getTime());
}

/** The entries of a view's days on which an event lies. An event without readable times lies on none. */
export function daysOfEvent<D extends { key: string }>(dayMap: readonly D[], event: CalendarEvent): D[] {
  const { startKey = '', endKey = '' } = event;
  return /^\d+$/.test(startKey + endKey) ? dayMap.filter(({ key }) => key >= startKey && key <= endKey) : [];
}
