import { useEffect, useEffectEvent, useMemo } from 'react';
import { Calendar, type WeekRecord } from 'voskix/dates/index';
import { CalendarViewType } from '../../../common/constants';
import type { EventsViewProps } from './calendarTypes';
import { cultureSettings } from './culture';
import { useLibraryControl } from './useLibraryControl';

export interface CalendarEventsViewProps extends EventsViewProps {
  /** Gets the selected day, which has come along into the month that is shown. */
  onMonthRenderedEventHandler?: (selectedDay: Date) => void;
  /** The calendar has gone to a day by itself, after a tap on the count of its further events. */
  onWeekRenderedEventHandler?: (week: WeekRecord) => void;
}

/** The library's calendar, held to its month view. */
export function CalendarEventsView(props: CalendarEventsViewProps) {
  const {
    showViewChanger,
    showEventLegend,
    onSelected,
    eventTypes,
    firstSelectedDay: first,
  } = props.settings;
  const { element, control } = useLibraryControl(props, {
    settings: useMemo(
      () => ({ showViewChanger, showEventLegend, onSelected, eventTypes }),
      [showViewChanger, showEventLegend, onSelected, eventTypes],
    ),
    create(container, settings) {
      const day = first && { year: first.getFullYear(), month: first.getMonth(), day: first.getDate() };
      return new Calendar(container, { ...settings, ...day, ...cultureSettings() });
    },
    update(calendar, settings) {
      const { monthView } = calendar.updated(settings);
      // Selecting takes the focus, perhaps from the search field: it is done only when the mark has been lost.
      if (monthView && !monthView.cells.is('.is-selected'))
        monthView.selectDay(calendar.currentDate(), false, true);
    },
  });

  const onMonth = useEffectEvent((day: Date) => props.onMonthRenderedEventHandler?.(day));
  const onWeek = useEffectEvent((week: WeekRecord) => props.onWeekRenderedEventHandler?.(week));
  useEffect(() => {
    const calendar = control.current;
    calendar?.element
      .on('monthrendered', () => void onMonth(calendar.currentDate()))
      .on('weekrendered', (_, week: WeekRecord) => void onWeek(week));
  }, [control]);
  useEffect(() => control.current?.changeView(CalendarViewType.MonthView));

  return (
    <div className={`events-view is-month ${props.className ?? ''}`.trim()}>
      <div className="full-height full-width">
        <div ref={element} className="calendar crm-calendar" data-init="false">
          <div className="vosk-calendar-events" />
          <div className="calendar-monthview" />
          <div className="calendar-weekview" />
          <div
            className="calendar-event-details accordion"
            data-init="false"
            data-options="{'allowOnePane': false}"
          />
          <div className="calendar-event-details-mobile listview" data-init="false" />
        </div>
      </div>
    </div>
  );
}
