import './CalendarMonthView.css';
import { useState } from 'react';
import { DateUtils } from '../../../common/dates/DateUtils';
import { CalendarDays } from './CalendarDays';
import { CalendarHeader } from './CalendarHeader';
import { MonthListPicker } from './MonthListPicker';
import { addMonths, dayInMonth } from './monthGrid';
import { YearListPicker } from './YearListPicker';

export interface CalendarMonthViewProps {
  /** Today when there is none. The owner hands the picked day back. */
  currentSelectedDate?: Date | null;
  onDateChanged: (day: Date) => void;
}

/** The days of a month. Its name and its year lead to the other months and years, in the same place. */
export function CalendarMonthView({ currentSelectedDate, onDateChanged }: CalendarMonthViewProps) {
  const selectedDate = currentSelectedDate ?? DateUtils.todayToLocaleDate();
  const [cursor, setCursor] = useState(selectedDate);
  const [face, setFace] = useState<'days' | 'months' | 'years' | 'daysAgain'>('days');
  const [year, month] = [cursor.getFullYear(), cursor.getMonth()];
  const monthName = DateUtils.getMonths()[month] ?? '';

  function jumpTo(toYear: number, toMonth: number): void {
    const day = dayInMonth(toYear, toMonth, DateUtils.todayToLocaleDate().getDate());
    setCursor(day);
    setFace('daysAgain');
    onDateChanged(day);
  }
  function select(day: Date): void {
    // A day of a neighbouring month is chosen where it stands: the grid doesn't move under the finger.
    if (day.getMonth() === month) setCursor(day);
    onDateChanged(day);
  }

  return (
    <div className="calendar-month-view">
      {face === 'months' && (
        <MonthListPicker selectedMonth={month} month={monthName} onMonthChange={(to) => jumpTo(year, to)} />
      )}
      {face === 'years' && <YearListPicker selectedYear={year} onYearChange={(to) => jumpTo(to, month)} />}
      {(face === 'days' || face === 'daysAgain') && (
        <>
          <CalendarHeader onTurn={(months) => setCursor(addMonths(cursor, months))}>
            <button type="button" className="month" onClick={() => setFace('months')}>
              {monthName}
            </button>{' '}
            <button type="button" className="year" onClick={() => setFace('years')}>
              {year}
            </button>
          </CalendarHeader>
          <CalendarDays
            cursor={cursor}
            selectedDate={selectedDate}
            label={`${monthName} ${year}`}
            startsFocused={face === 'daysAgain'}
            onMove={setCursor}
            onSelect={select}
          />
        </>
      )}
    </div>
  );
}
