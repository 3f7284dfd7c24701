import type { ReactNode } from 'react';
import { IconButton } from '../buttons/IconButton';
import { text } from '../text';

export interface CalendarHeaderProps {
  /** Turns the page back or on. Without it there are no arrows. */
  onTurn?: (pages: -1 | 1) => void;
  children: ReactNode;
}

/** The line above the days, months or years of a date picker. */
export function CalendarHeader({ onTurn, children }: CalendarHeaderProps) {
  return (
    <div className="calendar-header">
      {onTurn && (
        <IconButton
          source="#icon-caret-left"
          className="prev"
          label={text('Label_Previous', 'Previous')}
          onClick={() => onTurn(-1)}
        />
      )}
      <div className="calendar-title" aria-live="polite">
        {children}
      </div>
      {onTurn && (
        <IconButton
          source="#icon-caret-right"
          className="next"
          label={text('Label_Next', 'Next')}
          onClick={() => onTurn(1)}
        />
      )}
    </div>
  );
}
