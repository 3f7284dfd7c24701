import type { ShownEvent } from './periods';

export interface DayEventsProps {
  events: readonly ShownEvent[];
  selectedId?: string;
  onSelect: (id: string) => void;
}

/** The events of the selected day, each a target for a gloved finger. */
export function DayEvents({ events, selectedId, onSelect }: DayEventsProps) {
  return (
    <div className="day-events">
      {events.map(({ id, time, title, shortSubject, subject, location }) => (
        <button
          key={id}
          type="button"
          className="day-event"
          data-id={id}
          aria-pressed={id === selectedId}
          onClick={() => onSelect(id)}
        >
          <span className="day-event-time">{time}</span> <b>{title || shortSubject || subject}</b>{' '}
          {location && <span className="note">{location}</span>}
        </button>
      ))}
    </div>
  );
}
