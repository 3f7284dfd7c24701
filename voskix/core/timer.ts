/*
 * Gives jQuery collections a timer that starts at once, counts in fixed steps and reports through
 * `triggerHandler`, so its events do not bubble. `interval` is set only while it runs, which keeps
 * `resume` from starting a second one.
 */
import $ from 'jquery';

const TICK_MS = 10;

interface TimerHandle {
  event: JQuery;
  cancel(): void;
  pause(): void;
  resume(): void;
}

/** Counts up to a time and tells the element about each tick. */
export function timer(this: JQuery, callback: (() => void) | undefined, timeoutMs: number): TimerHandle {
  let counter = 0;
  let interval: ReturnType<typeof setInterval> | undefined;
  const stop = (): void => {
    clearInterval(interval);
    interval = undefined;
  };
  const tick = (): void => {
    counter += TICK_MS;
    this.triggerHandler('update', [{ counter }]);
    // The limit itself still passes: for 20 ms the ticks at 10 and 20 go on, and the one at 30
    // ends it.
    if (counter <= timeoutMs) return;
    // Stopped and reset before the handlers run, so that `resume` called from one of them begins a
    // new round at 0.
    stop();
    counter = 0;
    this.triggerHandler('timeout');
    callback?.();
  };
  const start = (): void => {
    interval ??= setInterval(tick, TICK_MS);
  };
  start();
  return {
    event: this,
    cancel: () => {
      this.triggerHandler('cancel');
      stop();
      counter = 0;
    },
    pause: () => {
      this.triggerHandler('pause');
      stop();
    },
    resume: () => {
      this.triggerHandler('resume');
      start();
    },
  };
}
$.fn.extend({ timer });

declare global {
  interface JQuery {
    timer(callback: (() => void) | undefined, timeoutMs: number): TimerHandle;
  }
}
