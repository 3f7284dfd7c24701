import type { Control } from './Control';
import { Environment } from './Environment';

/**
 * Runs a step when an element goes out of sight with its part of the page: what it has opened in the body hears nothing of
 * that. A button that only shows while the pointer is beside it does not count. The result ends the wait.
 */
export function whenHidden(owner: Control, [element]: JQuery, run: () => void): () => void {
  if (!element || !Environment.features.resizeObserver) return () => {};
  const hasSize = (): boolean =>
    [element, element.parentElement].some((each) => each?.getClientRects().length);
  let isShown = hasSize();
  // Not at once: a size that changes inside an observer's call is reported as an error of the page.
  const runSoon = owner.debounced(0, run);
  const observer = new ResizeObserver(() => {
    const wasShown = isShown;
    isShown = hasSize();
    if (wasShown && !isShown) runSoon();
  });
  // An element that stands in a line of text has no size of its own to observe.
  for (const each of [element, element.parentElement]) if (each) observer.observe(each);
  return () => {
    observer.disconnect();
    runSoon.cancel();
  };
}
