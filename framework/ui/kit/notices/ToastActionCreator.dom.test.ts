/*
 * Checks with a simulated clock how long notices stand, and that repeated words leave a single
 * one.
 */
import { expect, test, vi } from 'vitest';
import { ToastActionCreator } from './ToastActionCreator';

test('a notice that says what to do stands until it can be read, unless somebody has timed it', () => {
  vi.useFakeTimers();
  // These 88 characters at 80 ms each give 7040 ms. "Saved" gets the minimum of 5000 ms, and the
  // timed notice its own 2000 ms, so the checks at 2000, 5500 and 8500 ms each find one fewer.
  const advice = 'What waits is sent with "Start work". To send it at once, open the "Details" of the job.';
  const shown = () => [...document.querySelectorAll('.toast')].map((toast) => toast.textContent);
  ToastActionCreator.displayToast(advice);
  ToastActionCreator.displayToast(`${advice} Now.`, 2_000);
  ToastActionCreator.displayToast('Saved');
  vi.advanceTimersByTime(2_000);
  expect(shown()).toEqual([advice, 'Saved']);
  vi.advanceTimersByTime(3_500);
  expect(shown()).toEqual([advice]);
  vi.advanceTimersByTime(3_000);
  expect(shown()).toEqual([]);
});

test('a notice that still stands is not shown twice, whoever says it again', () => {
  vi.useFakeTimers();
  const shown = () => [...document.querySelectorAll('.toast')].map((toast) => toast.textContent);
  const waits = 'To be sent once you are online';
  // The subjects differ or are absent, so only the equal words can make each notice replace the
  // one before.
  ToastActionCreator.displayToast(waits, undefined, 'info', 'upload signature');
  ToastActionCreator.displayToast(waits, undefined, 'info', 'upload');
  ToastActionCreator.displayToast(waits);
  expect(shown()).toEqual([waits]);
  vi.runAllTimers();
  expect(shown()).toEqual([]);
});
