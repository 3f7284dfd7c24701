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

/**
 * Runs a step when the room may have changed: with the window, with the bar's own width, as the page shows or hides its
 * buttons, or as the font arrives.
 */
export function watchRoom(owner: Control, [bar]: JQuery, layOut: () => void): void {
  if (!bar) return;
  const watched = [bar, ...bar.querySelectorAll<HTMLElement>(':scope > .buttonset > :is(button, a)')];
  const widths = (): string => watched.map((each) => each.offsetWidth).join();
  let fitted = widths();
  const refit = (): void => {
    layOut();
    fitted = widths();
  };
  owner.listen(document.body, 'resize', refit);
  if (!Environment.features.resizeObserver) return;
  // Not at once: a size that changes inside an observer's call is reported as an error of the page.
  const refitSoon = owner.debounced(0, refit);
  const observer = owner.own(new ResizeObserver(() => widths() !== fitted && refitSoon()));
  for (const each of watched) observer.observe(each);
  const isCurrent = owner.ticket('fonts');
  if (document.fonts?.status === 'loading') void document.fonts.ready.then(() => isCurrent() && refit());
}
