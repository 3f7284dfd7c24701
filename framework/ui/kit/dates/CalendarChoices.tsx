import { useEffect, useRef } from 'react';

export interface CalendarChoicesProps {
  /** Twelve of them, which stand in four rows of three. */
  entries: readonly { value: number; description: string }[];
  selected: number;
  onChoose: (value: number) => void;
}

/** The months or years of a date picker. It takes the focus, since the button that opened it is gone. */
export function CalendarChoices({ entries, selected, onChoose }: CalendarChoicesProps) {
  const list = useRef<HTMLDivElement>(null);
  useEffect(() => list.current?.querySelector<HTMLElement>('.is-selected')?.focus(), []);
  return (
    <div ref={list} className="calendar-choices">
      {entries.map(({ value, description }) => (
        <button
          key={value}
          type="button"
          className={value === selected ? 'is-selected' : undefined}
          aria-pressed={value === selected}
          onClick={() => onChoose(value)}
        >
          {description}
        </button>
      ))}
    </div>
  );
}
