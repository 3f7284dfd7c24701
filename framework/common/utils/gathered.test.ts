/*
 * Drives `gathered` with fake timers and records which state of the news each run saw.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { gathered } from './gathered';

afterEach(() => void vi.useRealTimers());

test('what is asked for in a row is done at once and once again, and the last call is never lost', () => {
  vi.useFakeTimers();
  let news = 0;
  const seen: number[] = [];
  const reading = gathered(() => seen.push(news));
  const hear = (): void => {
    news++;
    reading.ask();
  };
  // 300 calls within three seconds make three runs: at once, after 2 s, and after 4 s with the
  // last news.
  for (let count = 0; count < 300; count++) {
    hear();
    vi.advanceTimersByTime(10);
  }
  vi.advanceTimersByTime(10_000);
  expect([seen[0], seen.at(-1), seen.length]).toEqual([1, 300, 3]);

  hear();
  hear();
  // Drops the waiting run for 302, and the next call runs at once.
  reading.stop();
  vi.advanceTimersByTime(10_000);
  expect(seen.at(-1)).toBe(301);
  hear();
  expect(seen.at(-1)).toBe(303);
});
