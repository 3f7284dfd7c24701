import { environment } from '../../core/environment';

const PAUSE_MS = 2_000;

/**
 * Makes one piece of work of many calls: the first is done at once, and those of the next two seconds together after
 * them. A device that is back online sends hundreds of changes in a row, and each may ask for the same reading.
 */
export function gathered(work: () => void): { readonly ask: () => void; readonly stop: () => void } {
  let isAsked = false;
  let cancelPause: (() => void) | undefined;
  const run = (): void => {
    isAsked = false;
    cancelPause = environment.schedule(() => {
      cancelPause = undefined;
      if (isAsked) run();
    }, PAUSE_MS);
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
