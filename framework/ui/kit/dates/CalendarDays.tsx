/*
 * Draws the month of `cursor` as a grid of day buttons and turns keys and clicks into calls of
 * `onMove` and `onSelect`. It holds neither the cursor nor the selection: both come back from the
 * owner as props. Its one piece of state counts requests for focus, so that the browser's focus
 * follows the cursor after a key, but isn't pulled into the grid when the owner turns the page.
 */
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { DateUtils } from '../../../common/dates/DateUtils';
import { displayLocale } from '../../../common/dates/displayLocale';
import { readingKey } from '../readingKey';
import { dayAfterKey, firstDayOfWeek, isSameDay, monthGrid, weekdaysFrom } from './monthGrid';

export interface CalendarDaysProps {
  /** The day that the keyboard is on. Its month is shown. */
  cursor: Date;
  selectedDate: Date;
  label: string;
  /** The cursor has the focus from the start. */
  startsFocused: boolean;
  onMove: (cursor: Date) => void;
  onSelect: (day: Date) => void;
}

/** Six weeks of days. Tab stops at one of them; the arrows, Home, End, Page Up and Page Down move on from there. */
export function CalendarDays(props: CalendarDaysProps) {
  const { cursor, selectedDate, label, onMove, onSelect } = props;
  const table = useRef<HTMLTableElement>(null);
  // A count and not a flag, because each further move by key must run the effect again. From 0,
  // nothing is focused until the first such move makes it 1; from 1, the cursor's button is
  // focused on mount.
  const [focusRequests, setFocusRequests] = useState(Number(props.startsFocused));
  useEffect(() => {
    if (focusRequests) table.current?.querySelector<HTMLElement>('[tabindex="0"]')?.focus();
  }, [focusRequests]);

  const firstDay = firstDayOfWeek();
  const today = DateUtils.todayToLocaleDate();
  const [shortNames, names] = [DateUtils.getWeekDaysMin(), DateUtils.getWeekDays()];
  // The Gregorian calendar is fixed because the buttons show `getDate()`: a locale with another
  // default calendar would read out a different day number.
  const spoken = new Intl.DateTimeFormat(displayLocale().code, { dateStyle: 'full', calendar: 'gregory' });

  function onKeyDown(event: KeyboardEvent, day: Date): void {
    const next = dayAfterKey(readingKey(event), day, firstDay);
    // A key that leads to no day keeps what it does in the browser.
    if (!next) return;
    event.preventDefault();
    onMove(next);
    // Drawn together with the owner's new cursor, so the effect finds `tabindex="0"` on the new
    // day, also when that lies in another month.
    setFocusRequests(focusRequests + 1);
  }
  function cell(day: Date) {
    const [isSelected, isToday] = [isSameDay(day, selectedDate), isSameDay(day, today)];
    const isOfOtherMonth = day.getMonth() !== cursor.getMonth();
    const classes = [isSelected && 'is-selected', isToday && 'is-today', isOfOtherMonth && 'alternate'];
    return (
      <td key={day.getDay()} className={classes.filter(Boolean).join(' ') || undefined}>
        <button
          type="button"
          tabIndex={isSameDay(day, cursor) ? 0 : -1}
          aria-label={spoken.format(day)}
          aria-pressed={isSelected}
          aria-current={isToday ? 'date' : undefined}
          onClick={() => onSelect(day)}
          onKeyDown={(event) => onKeyDown(event, day)}
        >
          {day.getDate()}
        </button>
      </td>
    );
  }

  return (
    // biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: screen readers hand the arrows only to a grid
    <table ref={table} className="calendar-table" role="grid" aria-label={label}>
      <thead>
        <tr>
          {weekdaysFrom(firstDay).map((weekday) => (
            <th key={weekday} scope="col" abbr={names[weekday]}>
              {shortNames[weekday]}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {monthGrid(cursor, firstDay).map((week) => (
          <tr key={String(week[0])}>{week.map(cell)}</tr>
        ))}
      </tbody>
    </table>
  );
}
