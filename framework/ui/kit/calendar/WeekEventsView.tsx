import { useMemo } from 'react';
import { type DateChange, WEEKVIEW_DEFAULTS as DEFAULTS, WeekView } from 'voskix/dates/index';
import type { EventsViewProps } from './calendarTypes';
import { cultureSettings } from './culture';
import { useLibraryControl } from './useLibraryControl';

/** The row at which a day begins that has no event of its own. */
const MORNING = '[data-hour="7"]';

/** Brings the first event into view, or the morning: the hours of the night are empty. Events of all day stand above. */
function scrollToEvents(view: WeekView): WeekView {
  const [hours] = view.container;
  const body = view.container.find('tbody');
  const events = body.find('.calendar-event');
  const tops = (events.length ? events : body.find(MORNING))
    .toArray()
    .map((one) => one.getBoundingClientRect().top);
  if (!hours || hours.scrollTop || !tops.length) return view;
  const header = hours.querySelector('thead')?.offsetHeight ?? 0;
  hours.scrollTop = Math.min(...tops) - hours.getBoundingClientRect().top - header - 8;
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
    view.element.on('change-date', (_, change: DateChange) => change.isToday && props.settings.onToday?.());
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
