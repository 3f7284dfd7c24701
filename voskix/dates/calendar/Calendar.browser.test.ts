/*
 * Drives a calendar in a real browser with true key presses and clicks, and checks focus,
 * selection and layout. Each test builds its own calendar through create, in January 2024 with the
 * 17th as its day and a single event on the 25th, and a shared hook takes it down afterwards.
 * Steps that open or redraw something are polled, since their result may come a little later.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import '../../css/index.css';
import '../../locale/english';
import { Calendar, type CalendarSettings } from '..';

let calendar: Calendar;
afterEach(() => calendar.destroy().element.remove());

async function create(settings: Partial<CalendarSettings> = {}): Promise<void> {
  // A fixed window size keeps the layout, and with it the measured positions, the same in each
  // run.
  await page.viewport(1024, 800);
  const element = $(
    '<div class="calendar"><div class="calendar-monthview"></div><div class="calendar-weekview"></div></div>',
  );
  const events = [{ id: 'a', subject: 'Pump', starts: '2024-01-25T09:00', ends: '2024-01-25T11:00' }];
  calendar = new Calendar(element.appendTo('body'), { year: 2024, month: 0, day: 17, events, ...settings });
}
const focused = () => $(document.activeElement ?? []);

test('by keyboard alone: to a day, into its week, and through the form of an event', async () => {
  await create({
    modalTemplate: '<input id="subject" aria-label="Subject"><button data-action="submit">Save</button>',
  });
  calendar.element.find('.next')[0]?.focus();
  // From the 17th, down is a week later, the 24th, and right is one day more, the 25th, where the
  // event stands.
  await userEvent.keyboard('{Tab}{ArrowDown}{ArrowRight}');
  expect(focused().attr('data-key')).toBe('20240125');

  await userEvent.keyboard('{Shift>}{Tab}{Tab}{/Shift}{Enter}{ArrowDown}{Enter}');
  await expect.poll(() => focused().closest('.week-view-header').length).toBe(1);
  await userEvent.keyboard('{Tab}{Tab}{Enter}');
  await expect.poll(() => focused().attr('id')).toBe('subject');
  // Escape drops the typed text: the event is still called Pump, and the focus is back on it.
  await userEvent.keyboard('Lost{Escape}');
  expect([calendar.modalVisible(), focused().text()]).toEqual([false, 'Pump']);

  await userEvent.keyboard('{Enter}');
  await expect.poll(() => focused().attr('id')).toBe('subject');
  // The typed name must replace the old one and not be added to it; Tab then leads to the Save
  // button.
  await userEvent.keyboard('Valve{Tab}{Enter}');
  expect([calendar.modalVisible(), focused().text()]).toEqual([false, 'Valve']);
});

test('the title opens a picker at the shown month, and the picked day is selected', async () => {
  await create();
  await userEvent.click(page.getByRole('button', { name: 'Next month' }));
  await userEvent.click(page.getByText('February 2024'));
  // Moving on by a month keeps the day, so the 17th is selected in February as well.
  await expect.poll(() => $('#monthview-popup td.is-selected').attr('data-key')).toBe('20240217');
  await userEvent.click(page.getByRole('gridcell', { name: 'Friday, March 8, 2024' }));
  await expect.poll(() => $('#monthview-popup').length).toBe(0);
  // Months count from 0 in the settings too, so 2 is March.
  expect([calendar.currentDate(), calendar.settings.month]).toEqual([new Date(2024, 2, 8), 2]);
  await expect.element(page.getByText('March 2024')).toBeVisible();
});

test('an event stands at its hour, as tall as it is long', async () => {
  await create({ day: 25 });
  calendar.changeView('day');
  const box = (selector: string) => calendar.weekViewContainer.find(selector)[0]?.getBoundingClientRect();
  expect(box('.calendar-event')?.top).toBe(box('[data-hour="9"]')?.top);
  // The event ends one pixel above the line of 11 o'clock.
  expect(box('.calendar-event')?.bottom).toBe((box('[data-hour="11"]')?.top ?? 0) - 1);
});
