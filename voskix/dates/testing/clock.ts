import $ from 'jquery';
import { afterEach, beforeEach, vi } from 'vitest';

/** Runs each test of a file in Berlin on Wednesday, 17 January 2024, at 10:30, with timers moved by hand. */
export function onWinterDayInBerlin(): void {
  beforeEach(() => {
    vi.stubEnv('TZ', 'Europe/Berlin');
    // Time also passes while a test awaits, since a deferred answers by a timer.
    vi.useFakeTimers({ shouldAdvanceTime: true });
    vi.setSystemTime(new Date(2024, 0, 17, 10, 30));
  });
  afterEach(() => {
    $('body').empty();
    vi.useRealTimers();
    vi.unstubAllEnvs();
  });
}

/** The day keys of elements. */
export const keysOf = (elements: JQuery): (string | undefined)[] =>
  elements.toArray().map((each) => each.dataset.key);

/** Collects what an event carries, each time it reaches an element. */
export function heard<T = Record<string, unknown>>(element: JQuery, type: string): T[] {
  const all: T[] = [];
  element.on(type, (_event, data: T) => void all.push(data));
  return all;
}
