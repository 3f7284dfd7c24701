/*
 * Ties a calendar object of the library, which draws itself into a DOM element, to the life of a
 * React component. One effect creates the control on mount and destroys it on unmount. A second
 * hands it new settings or events, but only when their identity differs from what was last taken
 * for drawing. A third keeps the chosen event highlighted. They stand in this order so that
 * creation has been tried before the others look at the result.
 */
import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { type Calendar, type CalendarEvent, clock, type WeekView } from 'voskix/dates/index';
import { LoggerUtils } from '../../../common/device/LoggerUtils';
import type { EventsViewProps } from './calendarTypes';
import { shownNow } from './periods';

// Set once on load, for the library as a whole: its "now" then has the same shifted local fields
// as the dates from `periods`.
clock.now = shownNow;

/** Changes that come together are drawn once. */
const REFRESH_DELAY_MS = 10;

interface Plan<C, S> {
  /** Another object refreshes the control. */
  readonly settings: S;
  create(element: HTMLElement, settings: S & { events: CalendarEvent[] }): C;
  update(control: C, settings: S & { events: CalendarEvent[] }): void;
}

/** Marks the pieces of one event, also those that the library draws later. */
function keepHighlighted(element: HTMLElement, id: string): () => void {
  const mark = (): void => {
    for (const piece of element.querySelectorAll<HTMLElement>('.calendar-event'))
      piece.classList.toggle('is-chosen', piece.dataset.id === id);
  };
  const observer = new MutationObserver(mark);
  // Only added and removed nodes are watched, so the class changes that `mark` makes don't call it
  // again.
  observer.observe(element, { childList: true, subtree: true });
  mark();
  return () => observer.disconnect();
}

/** Makes a calendar of the library once, hands it new settings and events, and ends it with its component. */
export function useLibraryControl<C extends Calendar | WeekView, S extends object>(
  props: EventsViewProps,
  plan: Plan<C, S>,
): { element: RefObject<HTMLDivElement | null>; control: RefObject<C | undefined> } {
  const { calendarEvents, selectedEvent = '' } = props;
  const { settings } = plan;
  const element = useRef<HTMLDivElement>(null);
  const control = useRef<C>(undefined);
  const drawn = useRef({ settings, calendarEvents });

  /** The library writes into the events that it gets, so it gets copies. */
  const take = () => {
    drawn.current = { settings, calendarEvents };
    return { ...settings, events: calendarEvents.map((event) => ({ ...event })) };
  };
  // The library's listener is attached once, yet a click reaches the handler of the latest props.
  const onClick = useEffectEvent((event: CalendarEvent) => {
    props.onClickEventHandler?.(event);
  });
  const begin = useEffectEvent(() => props.displayLoadingIndicator?.());
  const create = useEffectEvent((container: HTMLElement) => {
    try {
      control.current = plan.create(container, take());
      control.current.element.on('eventclick', (_, { event }: { event: CalendarEvent }) => onClick(event));
    } catch (error) {
      LoggerUtils.logZelkError('[useLibraryControl - create]', error);
    }
    // Also called when creation failed, so that an owner who waits for the drawing hears of its
    // end.
    props.calendarIsRendered?.();
  });
  const refresh = useEffectEvent((made: C) => {
    made.clearEvents();
    plan.update(made, take());
    props.calendarIsRendered?.();
  });

  useEffect(() => {
    begin();
    if (element.current) create(element.current);
    return () => {
      control.current?.element.off();
      control.current?.destroy();
      control.current = undefined;
    };
  }, []);
  useEffect(() => {
    const made = control.current;
    const isDrawn = drawn.current.settings === settings && drawn.current.calendarEvents === calendarEvents;
    if (!made || isDrawn) return;
    begin();
    // A change 4 ms after another clears the first timer, so a single refresh comes 10 ms after
    // the second.
    const timer = setTimeout(() => refresh(made), REFRESH_DELAY_MS);
    return () => clearTimeout(timer);
  }, [settings, calendarEvents]);
  useEffect(
    () => (element.current ? keepHighlighted(element.current, selectedEvent) : undefined),
    [selectedEvent],
  );
  return { element, control };
}
