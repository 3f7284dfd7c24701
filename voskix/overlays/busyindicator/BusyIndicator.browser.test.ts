/*
 * Runs the indicator in a real page under fake timers, so that its delay, its fading of 600 ms and
 * its own time limit can be stepped through exactly. The cases cover settings against attributes,
 * starts that interrupt a fade, hosts whose content is replaced and hosts that scroll. Each test
 * leaves real timers and an empty body behind.
 */
import $ from 'jquery';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '../../css/index.css';
import '../../locale/english';
import { BusyIndicator } from './BusyIndicator';

const isShown = (): boolean => $('.busy-indicator-container').is(':visible');

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  $('body').empty();
});

// Row one: 10 is raised to the least delay of 20. Row two: an attribute of 20 is not above that
// least, so the setting of 50 counts, and an empty data-block-ui means false. Row three: 25 is
// above it and wins over 50.
test.each([
  ['', 10, { delay: 20 }],
  ['data-display-delay="20" data-block-ui=""', 50, { delay: 50, blockUI: false }],
  ['data-display-delay="25" data-completion-time="3000"', 50, { delay: 25, completionTime: 3000 }],
])('reads <div %s> beside a delay of %i', (attributes, displayDelay, expected) => {
  expect(new BusyIndicator($(`<div ${attributes}>`), { displayDelay })).toMatchObject(expected);
});

test('a wait shorter than the delay shows nothing; a start while fading blocks again at once', () => {
  const input = $('<input>').appendTo('body').busyindicator({ displayDelay: 100 });
  const hidden = vi.fn();
  input.on('hide.busyindicator', hidden).trigger('start').trigger('complete');
  // Long enough to pass the delay of 100 ms, yet short of the 600 ms of fading, so the next start
  // meets an indicator that is still there.
  vi.advanceTimersByTime(300);
  expect([isShown(), input.hasClass('is-loading')]).toEqual([false, false]);

  input.trigger('start');
  vi.advanceTimersByTime(1000);
  // No hide event has come, because the second start cancelled the pending removal.
  expect([isShown(), input.is('.is-loading.is-blocked'), hidden.mock.calls.length]).toEqual([true, true, 0]);
  expect($('.overlay')[0]?.getBoundingClientRect().x).toBe(input[0]?.getBoundingClientRect().x);

  input.trigger('complete');
  vi.advanceTimersByTime(600);
  expect([input.siblings('div').length, input.css('position'), hidden.mock.calls.length]).toEqual([
    0,
    'static',
    1,
  ]);
});

test.each(['complete', 'afterstart'])(
  'a host that is filled anew, and then hears "%s", is blocked when it loads again',
  (event) => {
    const host = $('<div>').appendTo('body').busyindicator({ displayDelay: 20 });
    for (const text of ['first', 'second']) {
      host.trigger('start');
      vi.advanceTimersByTime(100);
      expect([isShown(), host.children('.overlay:visible').length]).toEqual([true, 1]);
      // Replacing the content detaches the indicator without telling it. The next start must
      // notice that its container has no parent and draw a new one, whether or not a "complete"
      // came between.
      host.html(text).trigger(event);
    }
    vi.advanceTimersByTime(600);
    expect(host.html()).toBe('second');
  },
);

test('stays in the middle of a host that scrolls, and ends by itself in time', () => {
  const host = $('<div style="height: 400px; overflow: auto"><p style="height: 2000px"></p></div>').appendTo(
    'body',
  );
  const busy = new BusyIndicator(host, { timeToComplete: 3000 });
  busy.activate();
  vi.advanceTimersByTime(2999);
  host.scrollTop(100).trigger('scroll');
  expect([busy.overlay?.css('top'), busy.container?.css('top')]).toEqual(['100px', '242px']);
  vi.advanceTimersByTime(1);
  expect(busy.isActive()).toBe(false);
  // Started again while it fades, it has its whole time once more.
  busy.activate();
  // One millisecond short of the limit again: had the first run's timer counted on, or no new one
  // begun, one of the next two checks would fail.
  vi.advanceTimersByTime(2999);
  expect(busy.isActive()).toBe(true);
  vi.advanceTimersByTime(1);
  expect(busy.isActive()).toBe(false);
});
