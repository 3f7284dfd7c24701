/*
 * Lists the given events as buttons, under an optional heading, with an optional sentence when
 * there are none. It keeps no state: the caller says which id is selected, and a press hands an id
 * back.
 */
import type { ShownEvent } from './periods';

export interface DayEventsProps {
  title?: string;
  emptyLabel?: string;
  events: readonly ShownEvent[];
  selectedId?: string;
  /**
   * Is called for the selected event too; `CalendarV2` tells that case apart and opens the event
   * instead of picking it.
   */
  onSelect: (id: string) => void;
}

/** The events of the selected day, each a target for a gloved finger. */
export function DayEvents({ title: heading, emptyLabel, events, selectedId, onSelect }: DayEventsProps) {
  return (
    <div className="day-events">
      {heading && <h2>{heading}</h2>}
      {!events.length && emptyLabel && <p>{emptyLabel}</p>}
      {events.map(({ id, time, title, shortSubject, subject, location, status }) => (
        <button
          key={id}
          type="button"
          className="day-event"
          data-id={id}
          aria-pressed={id === selectedId}
          onClick={() => onSelect(id)}
        >
          <span className="day-event-time">{time}</span> <b>{title || shortSubject || subject}</b>{' '}
          {status && <strong className="note">{status}</strong>}{' '}
          {location && <span className="note">{location}</span>}
        </button>
      ))}
    </div>
  );
}
