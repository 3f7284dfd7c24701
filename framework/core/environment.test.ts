/*
 * Checks that `schedule` caps a delay of 1e12 ms, which a timer would otherwise run at once.
 */
import { expect, test, vi } from 'vitest';
import { environment } from './environment';

test('a delay that is too long for a timer does not run at once', () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const run = vi.fn();
  environment.schedule(run, 1e12);
  vi.advanceTimersByTime(86_400_000);
  expect(run).not.toHaveBeenCalled();
  vi.useRealTimers();
});
