/*
 * Draws the days that CalendarStore gives as rows of seven and marks those with work from
 * CalendarFilterStore. Taps, the page buttons and swipes change nothing here: they go out through
 * CalendarActionCreator, and the strip draws again from what the stores then hold.
 */
import './Calendar.css';
import { useEffect, useReducer } from 'react';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { DeviceSettingsStore } from 'tavrin-common/stores/DeviceSettingsStore';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { useStore } from 'tavrin-common/ui/kit/follow';
import { text } from 'tavrin-common/ui/kit/text';
import { CalendarActionCreator } from '../../base/state/CalendarActionCreator';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';
import { calendarFilterSetting } from '../../base/state/calendarFilterSetting';
import { COLUMN } from '../columns';
import { addDays, dayKey, dayTitle, followDay, longDate, noJobsOnDay } from '../days';
import { CalendarStore } from './CalendarStore';
import { useSwipe } from './useSwipe';

/**
 * Counts from the first day shown, not from the selected one, so paging goes on from wherever the
 * strip stands. With one week from 21 December, 1 gives 28 December and -1 gives 14 December; with
 * four weeks the step is 28 days.
 */
function turnPage(direction: number): void {
  const first = addDays(CalendarStore.getStartOfWeek(), direction * CalendarStore.getDayIncrement());
  if (direction > 0) CalendarActionCreator.displayNextPage(first);
  else CalendarActionCreator.displayPrevPage(first);
}

/** The strip of one or four weeks above the agenda. A tap on a day takes the list there. */
export function Calendar() {
  const dates = useStore(CalendarStore, (store) => store.getCalendarWeekList());
  const withWork = useStore(CalendarFilterStore, (store) => new Set(store.getIndicatorDates().map(dayKey)));
  // Until there is a list, an empty set of days with work proves nothing, so the note must not say
  // that a day has no jobs.
  const isListKnown = useStore(CalendarFilterStore, (store) => Boolean(store.getFilterList()));
  const groupedBy = useStore(CalendarFilterStore, (store) =>
    calendarFilterSetting.groupByColumn(store.getLayout()),
  );
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useEffect(() => followDay(redraw), []);
  // The value is dropped here, but the store reads the same setting to find where a week begins,
  // so a change has to draw the strip again.
  useStore(DeviceSettingsStore, (store) => store.useDeviceRegionalSettings); // the day with which weeks begin
  const swipe = useSwipe(turnPage);

  // Days are compared by key, since two Date objects for the same day are never equal.
  const selected = dayKey(CalendarStore.getSelectedDate());
  const today = dayKey(DateUtils.todayToLocaleDate());
  const weekdays = DateUtils.getWeekDaysMin();
  // 28 dates give four rows, the second being dates 7 to 13; 7 dates give one.
  const weeks = Array.from({ length: dates.length / 7 }, (_, week) => dates.slice(week * 7, week * 7 + 7));

  /** Says what stands below where that is not the selected day. */
  function note(): string | undefined {
    // This note goes first: in a list sorted by another column, what the selected day lacks says
    // little about the rows below.
    if (groupedBy && groupedBy.ColumnName !== COLUMN.plannedStart)
      return text('Label_AllDaysSortedBy', 'Below: all days, sorted by {0}', groupedBy.Caption);
    return isListKnown && !withWork.has(selected) ? noJobsOnDay() : undefined;
  }
  function dayCell(date: Date) {
    const day = dayKey(date);
    // The selected day takes no other mark, even when it is today or has work. Its button still
    // tells both through aria-current and the label.
    const marks =
      day === selected
        ? ['selected']
        : [day === today && 'today', withWork.has(day) && 'assignmentIndicator'];
    // The rows hold the very Date objects of the list, so comparing by identity finds the first
    // day. A page from 28 December names the month on the 28th and again on 1 January.
    const isNamed = date === dates[0] || date.getDate() === 1;
    const label = [longDate(day), withWork.has(day) && text('Label_HasAssignments', 'has assignments')];
    return (
      <td key={day} className={marks.filter(Boolean).join(' ')}>
        <button
          type="button"
          aria-label={label.filter(Boolean).join(', ')}
          aria-pressed={day === selected}
          aria-current={day === today ? 'date' : undefined}
          data-month={isNamed ? DateUtils.customFormat(day, 'MMM') : undefined}
          onClick={() => CalendarActionCreator.selectDate(date)}
        >
          {date.getDate()}
        </button>
      </td>
    );
  }
  return (
    <section
      className={weeks.length > 1 ? 'agenda-calendar is-four-week' : 'agenda-calendar'}
      aria-label={text('Label_Calendar', 'Calendar')}
    >
      <div className="selected-date">
        <p>{dayTitle(selected)}</p>
        <span className="note">{note()}</span>
      </div>
      <IconButton
        source="#icon-previous-page"
        label={text('Label_PreviousDates', 'Previous dates')}
        onClick={() => turnPage(-1)}
      />
      <table {...swipe}>
        <thead>
          <tr>
            {weeks[0]?.map((date) => (
              <th key={date.getDay()} scope="col">
                {weekdays[date.getDay()]}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {weeks.map((week) => (
            <tr key={String(week[0])}>{week.map(dayCell)}</tr>
          ))}
        </tbody>
      </table>
      <IconButton
        source="#icon-next-page"
        label={text('Label_NextDates', 'Next dates')}
        onClick={() => turnPage(1)}
      />
    </section>
  );
}
