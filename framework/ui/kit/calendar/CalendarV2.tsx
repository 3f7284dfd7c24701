import './CalendarV2.css';
import { lazy, type ReactNode, Suspense, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { CalendarViewType } from '../../../common/constants';
import { CalendarViewConstants } from '../../../common/utils/CalendarViewConstants';
import { firstDayOfWeek } from '../dates/monthGrid';
import { SwitchToggle } from '../fields/SwitchToggle';
import { BusyIndicator } from '../notices/BusyIndicator';
import { type BannerTexts, CalendarHeroBanner } from './CalendarHeroBanner';
import type { CalendarLook, CalendarViewSettings, PlannedEvent } from './calendarTypes';
import { DayEvents } from './DayEvents';
import { eventsIn, periodOf, shownEvents } from './periods';
import { useCalendarChoice } from './useCalendarChoice';

// The library's calendars, and jQuery with them, are loaded when one is shown. The banner and the day's list do not wait.
const Month = lazy(async () => ({ default: (await import('./CalendarEventsView')).CalendarEventsView }));
const Week = lazy(async () => ({ default: (await import('./WeekEventsView')).WeekEventsView }));

const { MonthView, WeekView, DayView } = CalendarViewType;

export interface CalendarV2Props extends BannerTexts {
  /** Another list draws the calendar anew. */
  calendarEvents: readonly PlannedEvent[];
  /** What the banner shows for an event, by its id. */
  calendarCards: Pick<ReadonlyMap<string, ReactNode>, 'get'>;
  /** Stands above the list of a day. */
  titleOfDay?: (day: Date) => string;
  /** Stands in the list of a day that has no events. */
  emptyDayLabel?: string;
  settings: CalendarViewSettings;
  switcherLabel: string;
  /** The event that the user had picked when the calendar was left. It begins with that event and its day. */
  firstEventId?: string;
  /** How the calendar was looked at when it was left. */
  firstLook?: CalendarLook;
  /** The event to show until the user picks one. */
  preferredEventId?: string;
  onLookChanged?: (look: CalendarLook) => void;
  onSelectedDateChanged?: (day: Date) => void;
  /** `isAutomatic`: the calendar has picked it, not the user. */
  onSelectedCalendarEventChanged?: (id: string, isAutomatic: boolean) => void;
  /** Hears a press on the event that is selected already. */
  onOpenEvent?: (id: string) => void;
  /** Gets the ids of the selected day's events. */
  onDayShown?: (ids: readonly string[]) => void;
}

/** A month, a week or a day of events, under a banner with the card of the selected one. */
export function CalendarV2(props: CalendarV2Props) {
  const { calendarEvents, settings, switcherLabel } = props;
  const events = useMemo(() => shownEvents(calendarEvents), [calendarEvents]);
  const choice = useCalendarChoice(events, props);
  const { view, day, eventId, isAutomatic } = choice;
  const ofDay = useMemo(() => eventsIn(events, periodOf(DayView, day)), [events, day]);
  const [isCompressed, setCompressed] = useState(props.firstLook?.isCompressed ?? false);
  const [isDrawing, setDrawing] = useState(false);
  const banner = useRef<HTMLDivElement>(null);

  const tellDay = useEffectEvent((date: Date) => props.onSelectedDateChanged?.(date));
  const tellEvent = useEffectEvent((...event: [string, boolean]) =>
    props.onSelectedCalendarEventChanged?.(...event),
  );
  const tellLook = useEffectEvent((look: CalendarLook) => props.onLookChanged?.(look));
  useEffect(() => void tellLook({ view, isCompressed }), [view, isCompressed]);
  useEffect(() => void tellDay(day), [day]);
  const tellShown = useEffectEvent((shown: typeof ofDay) => props.onDayShown?.(shown.map(({ id }) => id)));
  useEffect(() => void tellShown(ofDay), [ofDay]);
  useEffect(() => void (eventId && tellEvent(eventId, isAutomatic)), [eventId, isAutomatic]);

  // The views are drawn anew for another function, so these stay the same.
  const latest = useRef(choice);
  latest.current = choice;
  const [listeners] = useState<Partial<CalendarViewSettings>>({
    onSelected: (_, date) => latest.current.pickDay(new Date(date.year, date.month, date.day)),
    onChangeWeek({ startDate, endDate }) {
      const { day: shown, today, showDay } = latest.current;
      const isIn = (date: Date): boolean => date >= startDate && date <= endDate;
      if (!isIn(shown)) showDay(isIn(today) ? today : startDate);
    },
    onPickDay: (date = latest.current.today) => latest.current.showDay(date),
  });
  const [startDate, endDate] = useMemo(() => periodOf(view, day, firstDayOfWeek()), [view, day]);

  function showEvent(id: string): void {
    if (id === eventId) {
      props.onOpenEvent?.(id);
      return;
    }
    choice.pickEvent(id);
    banner.current?.scrollIntoView({ block: 'nearest' }); // on a phone it may have scrolled out of sight
  }
  const ofView = {
    calendarEvents: events,
    selectedEvent: eventId,
    onClickEventHandler: ({ id }: { id: string }) => showEvent(id),
    displayLoadingIndicator: () => setDrawing(true),
    calendarIsRendered: () => setDrawing(false),
  };
  const shared = { ...settings, ...listeners, showViewChanger: false };
  const names = CalendarViewConstants.getItems();
  return (
    <div className="calendar-v2">
      <CalendarHeroBanner
        {...props}
        ref={banner}
        isReplacement={choice.isReplacement}
        selectedCalendarCard={eventId && props.calendarCards.get(eventId)}
        selectedCalendarView={view}
        currentMonth={day}
      />
      <div className="calendar-v2-toolbar">
        {settings.showViewChanger && (
          <div className="button-group">
            {[MonthView, WeekView, DayView].map((name) => (
              <button
                key={name}
                type="button"
                aria-pressed={name === view}
                onClick={() => choice.setView(name)}
              >
                {names[name]}
              </button>
            ))}
          </div>
        )}
        <SwitchToggle label={switcherLabel} isOn={isCompressed} onChange={setCompressed} />
      </div>
      <div className={`calendar-v2-body is-${view}`} aria-busy={isDrawing}>
        <Suspense fallback={<BusyIndicator />}>
          {view === MonthView ? (
            <Month
              key={choice.today.getTime()}
              {...ofView}
              className={isCompressed ? 'is-compressed' : ''}
              settings={{ ...shared, firstSelectedDay: day }}
              onMonthRenderedEventHandler={choice.showDay}
              onWeekRenderedEventHandler={({ isDayView }) => isDayView && choice.setView(DayView)}
            />
          ) : (
            <Week {...ofView} settings={{ ...shared, stacked: isCompressed, startDate, endDate }} />
          )}
        </Suspense>
        {view === MonthView && (
          <DayEvents
            title={props.titleOfDay?.(day)}
            emptyLabel={props.emptyDayLabel}
            events={ofDay}
            selectedId={eventId}
            onSelect={showEvent}
          />
        )}
      </div>
    </div>
  );
}
