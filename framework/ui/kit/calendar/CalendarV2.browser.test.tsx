/*
 * Checks in a real browser what depends on layout: where stacked events stand, which hour is
 * scrolled to the head, and whether a card takes a tap. The library's style sheet is loaded
 * because the measured places depend on it. The tests render `CalendarV2`, wait for the lazily
 * loaded view where they measure it, and then compare rectangles or hit points.
 */
import 'voskix/css/index.css';
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { CalendarV2 } from './CalendarV2';

afterEach(cleanup);

const SETTINGS = { eventTypes: [], showEventLegend: false, showViewChanger: true, startHour: 0, endHour: 23 };
const inMinutes = (count: number): string => new Date(Date.now() + count * 60_000).toISOString();
const onOpen = vi.fn();

const calendar = (...ids: readonly string[]) => (
  <CalendarV2
    calendarEvents={ids.map((id) => ({ id, subject: id, starts: inMinutes(0), ends: inMinutes(1) }))}
    calendarCards={
      new Map(
        ids.map((id) => [
          id,
          <button key={id} type="button" id={id} onClick={() => onOpen(id)}>
            {id}
          </button>,
        ]),
      )
    }
    firstEventId={ids[0]}
    settings={SETTINGS}
    switcherLabel="Compressed"
  />
);
const isTappable = (id: string): boolean => {
  const card = document.getElementById(id);
  const { x = 0, y = 0, width = 0, height = 0 } = card?.getBoundingClientRect() ?? {};
  // The card counts as tappable only if it is itself the topmost element at its centre. The check
  // for a missing card is needed because `elementFromPoint` may give null as well, and null would
  // equal null.
  return Boolean(card) && document.elementFromPoint(x + width / 2, y + height / 2) === card;
};

test('on a phone, the days of a compact week stand one below the other, however many events they have', async () => {
  await page.viewport(390, 844);
  const day = new Date();
  day.setHours(12, 0);
  // Counts from noon, so that an hour gained or lost by a clock change does not lead to another
  // date. On a Wednesday `getDay()` is 3, which goes back three days.
  const sunday = day.getTime() - day.getDay() * 86_400_000;
  const events = Array.from({ length: 10 }, (_, at) => {
    // Events 0 to 7 fall on Sunday and 8 and 9 on Monday, so a crowded day stands before another
    // one.
    const start = new Date(sunday + (at < 8 ? 0 : 86_400_000)).toISOString();
    return { id: `${at}`, subject: `Job ${at}`, starts: start, ends: start };
  });
  render(
    <CalendarV2
      calendarEvents={events}
      calendarCards={new Map()}
      firstLook={{ view: 'week', isCompressed: true }}
      settings={SETTINGS}
      switcherLabel="Compact"
    />,
  );
  const shown = () => [...document.querySelectorAll('.stacked-view .calendar-event')];
  await vi.waitFor(() => expect(shown()).toHaveLength(events.length));
  const places = shown().map((one) => one.getBoundingClientRect());
  // Collects each event that begins above the end of the one before it; the first is compared with
  // 0.
  expect(places.filter(({ top }, at) => top < (places[at - 1]?.bottom ?? 0))).toEqual([]);
});

test.each([
  ['the first event', 10, '10'],
  ['the morning', undefined, '7'],
])('a day with an event of all day opens at the hour of %s, with its name in sight', async (_, hour, row) => {
  await page.viewport(390, 844);
  const at = (hours: number): string => new Date(new Date().setHours(hours, 40, 0, 0)).toISOString();
  // Hour 47 runs over into tomorrow at 23:40, so this event covers the rest of today from 0:40 and
  // must not decide the hour that is scrolled to.
  const events = [{ id: 'long', subject: 'Long', starts: at(0), ends: at(47) }];
  if (hour) events.push({ id: 'short', subject: 'Short', starts: at(hour), ends: at(hour + 1) });
  render(
    <CalendarV2
      calendarEvents={events}
      calendarCards={new Map()}
      firstLook={{ view: 'day', isCompressed: false }}
      settings={SETTINGS}
      switcherLabel="Compact"
    />,
  );
  const hours = () => document.querySelector('.week-view-container') ?? document.body;
  await vi.waitFor(() => expect(document.querySelectorAll('.calendar-event').length).toBe(events.length));
  const head = document.querySelector('thead')?.getBoundingClientRect().bottom ?? 0;
  const top = hours().querySelector(`[data-hour="${row}"]`)?.getBoundingClientRect().top ?? 0;
  // Leaves room for fractions of a pixel, which scrolling may round.
  expect(Math.abs(top - head)).toBeLessThan(1);
});

test('a tap that was meant for a card that has just gone does not open the one in its place', async () => {
  const { rerender } = render(calendar('done', 'next'));
  expect(isTappable('done')).toBe(true);
  rerender(calendar('next'));
  expect(isTappable('next')).toBe(false);
  await userEvent.click(document.getElementById('next') as HTMLElement); // waits until it takes a tap
  expect(onOpen).toHaveBeenCalledWith('next');
});
