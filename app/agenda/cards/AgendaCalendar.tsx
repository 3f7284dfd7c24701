import { useMemo } from 'react';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { perRecord } from 'tavrin-common/common/utils/perRecord';
import { SigninStore } from 'tavrin-common/stores/SigninStore';
import { CalendarV2 } from 'tavrin-common/ui/kit/calendar/CalendarV2';
import { EventTimer } from 'tavrin-common/ui/kit/calendar/EventTimer';
import { packageUrl } from 'tavrin-common/ui/kit/device';
import { text } from 'tavrin-common/ui/kit/text';
import { calendarFilterSetting } from '../../base/state/calendarFilterSetting';
import type { AgendaModel } from '../AgendaModel';
import { dayKey, dayTitle, noJobsOnDay } from '../days';
import { CalendarCardV2 } from './CalendarCardV2';
import { calendarEvent, eventIdOf } from './calendarEvent';
import { type CardActions, refused } from './cardParts';
import { cardPropsOf } from './cardProps';
import { textOn } from './cardRecords';
import { closedOrderOf, isBegun, isDone, isRunning } from './cardStatus';

const SETTINGS = {
  eventTypes: [{ id: 'workorder', label: 'Work Order', translationKey: 'WorkOrder', checked: true }],
  showEventLegend: false,
  showViewChanger: true,
  showTimeLine: true,
  startHour: 0,
  endHour: 23,
};

const eventOf = perRecord(calendarEvent);

/** The job that was picked last. Its card is still there after a look at another screen: the next status is meant for it. */
let lastPicked = '';

function greeting(): string {
  const name = SigninStore.getCurrentUser()?.user.FirstName;
  return `${[text('Label_Hi', 'Hi'), name].filter(Boolean).join(' ')}!`;
}

export interface AgendaCalendarProps {
  model: AgendaModel;
  actions: CardActions;
  /** The key of the job that was opened or changed last, in upper case. Back from a job, the banner has that job. */
  lastUsed: string;
}

/** The agenda in the modern look: the jobs in a calendar, and the selected one as a card in the banner above it. */
export function AgendaCalendar({ model, actions, lastUsed }: AgendaCalendarProps) {
  const { groups, words, statusOf } = model.state;
  const cards = useMemo(() => groups.flatMap((group) => group.cards), [groups]);
  const today = DateUtils.epochTimeToUTCDateTime(DateUtils.todayToEpochTime());
  const events = cards.map((card) =>
    eventOf(card, words, today, statusOf(card).status, refused({ card, facts: model.factsOf(card) })),
  );
  // The calendar draws itself anew for every new list.
  const shown = JSON.stringify(events.map(({ attributes: _, ...event }) => event));
  // biome-ignore lint/correctness/useExhaustiveDependencies: `shown` stands for the events, `words` for the time zone
  const calendarEvents = useMemo(() => events, [shown, words]);

  const cardOf = (eventId: string) => cards.find((card) => eventIdOf(card) === eventId);
  const running = cards.find((card) => isRunning(statusOf(card).status) && !closedOrderOf(card));

  function bannerCard(eventId: string) {
    const card = cardOf(eventId);
    if (!card) return undefined;
    const { status } = statusOf(card);
    return (
      <CalendarCardV2 key={eventId} {...cardPropsOf(model, actions)(card)}>
        {!isDone(status) && (
          <EventTimer
            startDateString={isBegun(status) ? '' : textOn(card, 'plannedStart')}
            endDateString={textOn(card, 'plannedFinish')}
          />
        )}
      </CalendarCardV2>
    );
  }
  return (
    <CalendarV2
      calendarEvents={calendarEvents}
      calendarCards={{ get: bannerCard }}
      titleOfDay={(day) => dayTitle(dayKey(day))}
      emptyDayLabel={noJobsOnDay()}
      firstEventId={[lastUsed, lastPicked].find(cardOf)}
      preferredEventId={running && eventIdOf(running)}
      settings={SETTINGS}
      firstLook={calendarFilterSetting.get().calendarLook}
      switcherLabel={text('Label_Compressed', 'Compressed')}
      noEventLabel={text('Label_NoWorkOrdersFor', 'You have no ongoing or upcoming work orders for')}
      bannerImagePath={`url("${packageUrl('images/banner.svg')}")`}
      greetingText={greeting()}
      onLookChanged={(calendarLook) => calendarFilterSetting.change({ calendarLook })}
      onSelectedCalendarEventChanged={(eventId, isAutomatic) => {
        if (!isAutomatic) lastPicked = eventId;
        model.select(eventId);
      }}
      onOpenEvent={(eventId) => {
        const card = cardOf(eventId);
        if (card) actions.open(card);
      }}
      onDayShown={(eventIds) => model.setInSight(new Set(eventIds))}
    />
  );
}
