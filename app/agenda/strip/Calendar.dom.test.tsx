/*
 * Drives the strip through its real store and action creators, then checks the swipe rule by
 * itself as a pure function. The first test is one continuous story: each step starts from the
 * page and selected day that the step before it left, so the order of its steps matters.
 */
import 'tavrin-common/ui/testing/jsdom';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { regional } from 'tavrin-common/common/facts/regional';
import { expect, test } from 'vitest';
import { CalendarActionCreator } from '../../base/state/CalendarActionCreator';
import { Calendar } from './Calendar';
import { swipeDirection } from './useSwipe';

/**
 * Waits until the strip reads as expected: first weekday head, month and number of the first day,
 * number of the last.
 */
const shown = (expected: string) =>
  waitFor(() => {
    const days = [...document.querySelectorAll('td button')].map(
      (day) => `${day.getAttribute('data-month') ?? ''}${day.textContent}`,
    );
    expect(`${document.querySelector('th')?.textContent} ${days[0]}-${days.at(-1)}`).toBe(expected);
  });

test('the strip pages by what it shows, and comes back to the week of the selected day', async () => {
  Object.assign(regional, { useDeviceLocale: false, serverLocale: 'en-GB' });
  render(<Calendar />);
  CalendarActionCreator.selectDate(new Date(2026, 11, 27));
  CalendarActionCreator.displayOneWeekCalendar();
  await shown('Mon Dec21-27');
  fireEvent.click(screen.getByRole('button', { name: 'Next dates' }));
  await shown('Mon Dec28-3');
  expect(document.querySelector('td.selected')).toBeNull();

  CalendarActionCreator.displayFourWeekCalendar();
  // Changing to four weeks keeps the paged start: 28 December plus 27 days is 24 January.
  await shown('Mon Dec28-24');
  fireEvent.touchStart(screen.getByRole('table'), { touches: [{ clientX: 10, clientY: 0 }] });
  // The move to 30 already pages and clears the start point, so the one to 60 does nothing. Two
  // pages back would show 2 November.
  for (const clientX of [30, 60])
    fireEvent.touchMove(screen.getByRole('table'), { touches: [{ clientX, clientY: 0 }] });
  await shown('Mon Nov30-27');

  CalendarActionCreator.displayOneWeekCalendar();
  await shown('Mon Dec21-27');
  // A refresh can bring other settings; the selected day stays.
  act(() => dispatch('USE_DEVICE_REGIONAL_SETTINGS_CHANGED', true));
  await shown('Sun Dec27-2');
  expect(document.querySelector('td.selected')?.textContent).toBe('27');
});

// Sideways movement must exceed both 7 pixels and the downward movement, which must stay below 30.
test.each([
  [8, 5, -1],
  [-8, 5, 1],
  [7, 0, 0],
  [40, 30, 0],
  [20, 20, 0],
])('a move of %s across and %s down pages by %s', (clientX, clientY, direction) => {
  expect(swipeDirection({ clientX: 0, clientY: 0 }, { clientX, clientY })).toBe(direction);
});
