import { useMemo } from 'react';
import { type DateChange, WEEKVIEW_DEFAULTS as DEFAULTS, WeekView } from 'voskix/dates/index';
import type { EventsViewProps } from './calendarTypes';
import { cultureSettings } from './culture';
import { useLibraryControl } from './useLibraryControl';

/** The hour at which a day begins that has no event of its own. */
const MORNING = 7;

/**
 * Brings the hour of the first event into view, or the morning: those of the night are empty. Events of all day stand
 * above.
 */
function scrollToEvents(view: WeekView): WeekView {
  const [hours] = view.container;
  const rows = view.container.find('tbody tr:has(.calendar-event)').toArray();
  const first = rows.length ? Math.floor(Number(rows[0]?.dataset.hour)) : MORNING;
  const row = hours?.querySelector(`[data-hour="${first}"]`);
  if (!hours || hours.scrollTop || !row) return view;
  const header = hours.querySelector('thead')?.getBoundingClientRect().bottom ?? 0;
  hours.scrollTop = row.getBoundingClientRect().top - header;
  return view;
}

/** The library's week view: the events of a week or of one day. */
export function WeekEventsView(props: EventsViewProps) {
  const {
    showViewChanger,
    showEventLegend,
    eventTypes,
    stacked = false,
    onChangeWeek = null,
  } = props.settings;
  const { startDate = null, endDate = null, showTimeLine = DEFAULTS.showTimeLine } = props.settings;
  const { startHour = DEFAULTS.startHour, endHour = DEFAULTS.endHour } = props.settings;
  const settings = {
    showViewChanger,
    showEventLegend,
    showTimeLine,
    eventTypes,
    stacked,
    startDate,
    endDate,
    startHour,
    endHour,
    onChangeWeek,
  };
  function create(container: HTMLElement, given: typeof settings): WeekView {
    const view = new WeekView(container, { ...given, ...cultureSettings() });
    view.element.on('change-date', (_, { isToday, selectedDate }: DateChange) =>
      props.settings.onPickDay?.(isToday ? undefined : selectedDate),
    );
    return scrollToEvents(view);
  }
  const { element } = useLibraryControl(props, {
    // biome-ignore lint/correctness/useExhaustiveDependencies: the settings change when one of their values does
    settings: useMemo(() => settings, Object.values(settings)),
    create,
    update: (view, given) => scrollToEvents(view.updated(given)),
  });
  return (
    <div className={`events-view ${props.className ?? ''}`.trim()}>
      <div ref={element} className="week-view yorp-weekview" data-init="false" />
    </div>
  );
}
