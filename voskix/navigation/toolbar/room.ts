// The room that a bar has for its buttons.
import type { Control } from '../../core/Control';
import { isRTL } from '../../core/direction';
import { Environment } from '../../core/Environment';
import '../../page/breakpoints';

/** Whether an item reaches the lower edge of its container, or the edge at which a line ends. */
export function reachesEdge([item]: JQuery, [container]: JQuery): boolean {
  if (!item || !container) return false;
  const [inner, outer] = [item.getBoundingClientRect(), container.getBoundingClientRect()];
  return inner.bottom >= outer.bottom || (isRTL() ? inner.left <= outer.left : inner.right >= outer.right);
}

/** Runs a step when the room may have changed: with the window, with the bar's own width, or as the font arrives. */
export function watchRoom(owner: Control, [bar]: JQuery, layOut: () => void): void {
  if (!bar) return;
  let fittedWidth = bar.offsetWidth;
  const refit = (): void => {
    fittedWidth = bar.offsetWidth;
    layOut();
  };
  owner.listen(document.body, 'resize', refit);
  if (!Environment.features.resizeObserver) return;
  // Not at once: a size that changes inside an observer's call is reported as an error of the page.
  const refitSoon = owner.debounced(0, refit);
  owner.own(new ResizeObserver(() => bar.offsetWidth !== fittedWidth && refitSoon())).observe(bar);
  const isCurrent = owner.ticket('fonts');
  if (document.fonts?.status === 'loading') void document.fonts.ready.then(() => isCurrent() && refit());
}
