// Keeps a blocking indicator in the middle of what is seen of a host that scrolls.
import $ from 'jquery';
import { elementOf, type Target } from '../../core/elementOf';
import { isInViewport } from '../../core/measure';
import type { BusyIndicator } from './BusyIndicator';

/** The distance from the indicator's top to the middle of the view, and its height, in pixels. */
const [RISE, HEIGHT] = [58, 85];
/** The part of the window that a header takes. */
const HEADER = 60;

/** The element or the nearest one around it, short of the body, that scrolls. */
export function getScrollParent(target: Target): HTMLElement | null {
  for (let each = elementOf(target) ?? null; each && each !== document.body; each = each.parentElement) {
    const { overflow, overflowX, overflowY } = getComputedStyle(each);
    if (/auto|scroll/.test(overflow + overflowX + overflowY)) return each;
  }
  return null;
}

export function addScrollParent(this: BusyIndicator): void {
  const [host] = this.element;
  const scroller = this.getScrollParent(host);
  if (!this.blockUI || !this.container || !host || !scroller?.offsetHeight) return;
  if (scroller.offsetHeight > host.offsetHeight) return;
  this.removeScrollParent();
  this.scrollParent = $(scroller);
  this.listen(scroller, 'scroll.parent', () => centre(this, host, scroller));
  centre(this, host, scroller);
}

function centre({ container, overlay }: BusyIndicator, host: HTMLElement, scroller: HTMLElement): void {
  const windowHeight = innerHeight || document.documentElement.clientHeight;
  const middle = scroller.offsetHeight / 2 - RISE + scroller.scrollTop;
  if (host === scroller && overlay?.css('position') === 'absolute') {
    overlay.css('top', host.scrollTop);
    container?.css('top', middle);
  } else if (isInViewport(scroller) && scroller.clientHeight < windowHeight - HEADER) {
    if (container?.height()) container.css('top', middle);
  } else {
    const { top, height } = host.getBoundingClientRect();
    const seen = top < 0 ? Math.min(windowHeight, height + top) : windowHeight - top;
    container?.css('top', (seen - HEIGHT) / 2 - Math.min(top, 0));
  }
}
