import type { Control } from './Control';
import { Environment } from './Environment';

/**
 * Runs a step each time that an element gets a size after it had none: what is built or resized in a tab or dialog that
 * does not show can't be measured before.
 */
export function whenShown(owner: Control, [element]: JQuery, run: () => void): void {
  if (!element || !Environment.features.resizeObserver) return;
  let isShown = element.offsetWidth > 0;
  // Not at once: a size that changes inside an observer's call is reported as an error of the page.
  const runSoon = owner.debounced(0, run);
  const observer = new ResizeObserver(() => {
    const wasShown = isShown;
    isShown = element.offsetWidth > 0;
    if (isShown && !wasShown) runSoon();
  });
  owner.own(observer).observe(element);
}
