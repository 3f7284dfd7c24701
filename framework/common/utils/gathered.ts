import { environment } from '../../core/environment';

const PAUSE_MS = 2_000;

/**
 * Makes one piece of work of many calls: the first is done at once, and those of the pause that follows together after
 * it. A device that is back online sends hundreds of changes in a row, and each may ask for the same reading.
 */
export function gathered(
  work: () => void,
  pauseMs = PAUSE_MS,
): { readonly ask: () => void; readonly stop: () => void } {
  let isAsked = false;
  let cancelPause: (() => void) | undefined;
  const run = (): void => {
    isAsked = false;
    cancelPause = environment.schedule(() => {
      cancelPause = undefined;
      if (isAsked) run();
    }, pauseMs);
    work();
  };
  return {
    ask() {
      if (cancelPause) isAsked = true;
      else run();
    },
    stop() {
      cancelPause?.();
      cancelPause = undefined;
    },
  };
}
