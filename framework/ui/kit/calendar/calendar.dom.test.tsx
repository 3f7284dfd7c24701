/*
 * Runs `CalendarV2` and `EventTimer` in jsdom against a clock that stands at 10:00 UTC on 12 May
 * 2026. `calendar` renders the view beside a search field, `drawn` waits for what the lazily
 * loaded library draws, and `inBanner` and `inDay` read what React shows at once. The tests follow
 * how a picked day, a picked event, the time and the zone decide the card and the selected day.
 * The regional settings are shared by all of them and are put back after each.
 */
import '../../testing/jsdom';
// Loading the library takes long on a busy machine: it is done before the tests' time runs.
import './CalendarEventsView';
import './WeekEventsView';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { regional } from '../../../common/facts/regional';
import { CalendarV2 } from './CalendarV2';
import type { PlannedEvent } from './calendarTypes';
import { EventTimer } from './EventTimer';

const SETTINGS = { eventTypes: [], showEventLegend: false, showViewChanger: true, startHour: 0, endHour: 23 };
/**
 * A copy, since the tests write into the shared `regional` object itself.
 */
const usual = { ...regional };
// jsdom has no such method, and `CalendarV2` calls it on the banner after an event is picked.
Element.prototype.scrollIntoView = () => undefined;

beforeEach(() => {
  // Only `Date` is replaced: `waitFor` and the loading of the views still need real timers.
  vi.useFakeTimers({ now: Date.parse('2026-05-12T10:00:00Z'), toFake: ['Date'] });
  Object.assign(regional, { useDeviceTimeZone: false, serverTimeZone: 'UTC' });
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  Object.assign(regional, usual);
});

const event = (id: string, start: string): PlannedEvent => ({
  id,
  subject: id,
  starts: `2026-05-${start}:00:00Z`,
  ends: `2026-05-${start}:30:00Z`,
});
/**
 * Deliberately not in order of time. At 10:00 `past` has been over since 8:30, `next` comes at
 * 14:00 the same day, and `later` three days on.
 */
const EVENTS = [event('later', '15T08'), event('past', '12T08'), event('next', '12T14')];

function calendar(
  events: readonly PlannedEvent[],
  onSelected?: (id: string) => void,
  firstEventId?: string,
  preferredEventId?: string,
) {
  return (
    <>
      <input aria-label="Search" />
      <CalendarV2
        calendarEvents={events}
        calendarCards={new Map(events.map(({ id }) => [id, <h3 key={id}>{id}</h3>]))}
        firstEventId={firstEventId}
        preferredEventId={preferredEventId}
        settings={SETTINGS}
        switcherLabel="Compressed"
        noEventLabel="Nothing for"
        onSelectedCalendarEventChanged={onSelected}
      />
    </>
  );
}
const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];
/**
 * Finds the `h3` of a card or, without a card, the `p` that says there is no event.
 */
const inBanner = () => all('.hero-banner :is(h3, p)')[0]?.textContent;
const inDay = () => all('.day-event b').map((one) => one.textContent);
const drawn = (selector: string) =>
  waitFor(() => {
    const [found] = all(selector);
    // Throwing makes `waitFor` try again until the element is there.
    if (!found) throw new Error(`No ${selector}`);
    return found;
  });
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));

test('the banner shows the next event, then that of the day or the event that is tapped, in every view', async () => {
  const onSelected = vi.fn();
  render(calendar(EVENTS, onSelected));
  expect([inBanner(), inDay()]).toEqual(['next', ['past', 'next']]);
  fireEvent.click(await drawn('td[data-key="20260515"]'));
  expect([inBanner(), inDay()]).toEqual(['later', ['later']]);
  fireEvent.click(await drawn('.calendar-monthview [data-id="past"]'));
  await drawn('.calendar-monthview .is-chosen[data-id="past"]');

  press('Week');
  fireEvent.click(await drawn('.yorp-weekview [data-id="later"]'));
  // The second `next` comes from going back to the 12th, whose automatic event is reported before
  // the tapped `past`.
  expect(onSelected.mock.calls.map(([id]) => id)).toEqual(['next', 'later', 'next', 'past', 'later']);
  press('Day');
  // Picking `later` in the week has not moved the selected day, so "Day" still shows the 12th.
  await drawn('.yorp-weekview.is-day-view [data-id="next"]');
  expect(all('[data-id="later"]')).toEqual([]);
  fireEvent.click(screen.getByRole('switch'));
  await drawn('.yorp-weekview.stacked-view');
});

test('"Today" above a week chooses today, also where another day of this week was shown', async () => {
  render(calendar(EVENTS));
  fireEvent.click(await drawn('td[data-key="20260515"]'));
  press('Week');
  await drawn('.yorp-weekview [data-id="later"]');
  // The 15th lies in the same week as today, so `onChangeWeek` would keep it. It is `onPickDay`,
  // called without a date, that leads to the 12th.
  press('Today');
  press('Day');
  await drawn('.yorp-weekview.is-day-view [data-id="next"]');
  press('Week');
  for (const name of ['Next', 'Next', 'Today', 'Day']) press(name);
  await drawn('.yorp-weekview.is-day-view [data-id="next"]');
});

test('a day that is picked above a week is the one that "Day" shows', async () => {
  render(calendar([...EVENTS, event('picked', '28T08')]));
  press('Week');
  await drawn('.yorp-weekview [data-id="later"]');
  fireEvent.click(await drawn('.calendar-toolbar .datepicker'));
  // The date has to arrive through `onPickDay`; `onChangeWeek` alone would choose the start of
  // that week, where `picked` does not stand.
  fireEvent.click(await drawn('.popover td[data-key="20260528"]'));
  press('Day');
  await drawn('.yorp-weekview.is-day-view [data-id="picked"]');
});

test('new events are drawn without taking the focus, and the selected day stays', async () => {
  const { rerender } = render(calendar(EVENTS));
  fireEvent.click(await drawn('td[data-key="20260520"]'));
  const search = screen.getByLabelText('Search');
  search.focus();
  // Replaces the whole list, so the three old events must go and one remains. The 20th had no
  // event until now.
  rerender(calendar([event('new', '20T09')]));
  await drawn('td.is-selected [data-id="new"]');
  expect(all('.calendar-monthview .calendar-event')).toHaveLength(1);
  expect(document.activeElement).toBe(search);
  expect([inBanner(), inDay()]).toEqual(['new', ['new']]);
});

test('it begins with the event at which it was left, on the day of that event', () => {
  render(calendar(EVENTS, undefined, 'later'));
  expect([inBanner(), inDay()]).toEqual(['later', ['later']]);
});

test('after a look at another day the banner has the preferred event again', async () => {
  // `past` is over, yet being preferred it wins over `next` on the 12th; on the 15th only `later`
  // can be shown.
  render(calendar(EVENTS, undefined, undefined, 'past'));
  for (const [day, event] of [
    ['15', 'later'],
    ['12', 'past'],
  ] as const) {
    fireEvent.click(await drawn(`td[data-key="202605${day}"]`));
    expect(inBanner()).toBe(event);
  }
});

test.each([
  ['today', '20260512', '20260513'],
  ['another day', '20260515', '20260515'],
])(
  'at midnight a calendar that shows %s keeps its card, and shows the right day',
  async (_, before, after) => {
    const { rerender } = render(calendar(EVENTS));
    fireEvent.click(await drawn(`td[data-key="${before}"]`));
    const card = inBanner();
    // Moving the clock renders nothing by itself, hence the `rerender`. Today's date is the key of
    // the month view, which is therefore mounted anew.
    vi.setSystemTime('2026-05-13T00:00:01Z');
    rerender(calendar(EVENTS));
    await drawn(`td.is-selected[data-key="${after}"]`);
    expect(inBanner()).toBe(card);
  },
);

test('today and each event stand on their days in the display zone, and an event without a start on none', async () => {
  regional.serverTimeZone = 'Pacific/Auckland';
  // Auckland is 12 hours ahead of UTC in May, so both this moment and `night` fall on the 13th at
  // 2:00.
  vi.setSystemTime('2026-05-12T14:00:00Z');
  render(calendar([event('night', '12T14'), { id: 'odd', starts: 'Z', ends: '' }]));
  await drawn('td.is-today[data-key="20260513"] [data-id="night"]');
  expect(all('[data-id="odd"]')).toEqual([]);
});

test('an event that ends at midnight is not on the next day', async () => {
  // The end is exclusive: `late` runs from 23:00 to 0:00 and gets one cell, while `early`, which
  // starts at 0:00, belongs to the 12th.
  render(calendar([{ ...event('late', '11T23'), ends: '2026-05-12T00:00:00Z' }, event('early', '12T00')]));
  await drawn('td[data-key="20260511"] [data-id="late"]');
  expect([all('td [data-id="late"]').length, inDay()]).toEqual([1, ['early']]);
});

test('without work to come the banner says so for the period of the view', () => {
  render(calendar([event('past', '12T08')]));
  expect(inBanner()).toBe('Nothing for May 2026');
  press('Week');
  expect(inBanner()).toBe('Nothing for this week');
  press('Day');
  expect(inBanner()).toBe('Nothing for today');
});

test('with only late work the banner has the first that is still to be done', () => {
  // Both are over by 10:00. `done` is earlier but not open, so `isOpen` decides for `late`.
  render(calendar([event('done', '11T08'), { ...event('late', '12T08'), isOpen: true }]));
  expect(inBanner()).toBe('late');
});

// Seen from 10:00:00, the odd second keeps the words the same after one tick: 13:05:01 leaves
// 3:05:01, then 3:05:00. Minutes are dropped once there are days, hours when they are 0, and 41
// seconds read as 0 minutes.
test.each([
  ['14T13:10:01', '14T15:00:00', 'Starts in 2 day(s) 3 hour(s)'],
  ['14T10:10:01', '14T15:00:00', 'Starts in 2 day(s)'],
  ['12T13:05:01', '12T15:00:00', 'Starts in 3 hour(s) 5 minute(s)'],
  ['12T10:00:41', '12T15:00:00', 'Starts in 0 minute(s)'],
  ['12T09:00:00', '12T11:20:01', 'Ends in 1 hour(s) 20 minute(s)'],
  ['12T08:00:00', '12T09:00:00', ''],
  ['', '12T11:20:01', 'Ends in 1 hour(s) 20 minute(s)'],
])('the countdown from %s to %s reads "%s"', (start, end, words) => {
  // Now the interval is faked too, so that a tick can be made by hand; `Date.now()` carries the
  // time already set over.
  vi.useFakeTimers({ now: Date.now(), toFake: ['Date', 'setInterval', 'clearInterval'] });
  const { container } = render(
    <EventTimer startDateString={start && `2026-05-${start}`} endDateString={`2026-05-${end}`} />,
  );
  expect(container.textContent).toBe(words);
  act(() => vi.advanceTimersByTime(1_000));
  expect(container.textContent).toBe(words);
  // A countdown that has words keeps its interval; one without words must have ended it.
  expect(vi.getTimerCount()).toBe(words ? 1 : 0);
});
