import { clamp } from '../../core/numbers';
import { Locale } from '../../locale/Locale';
import { isClipped } from '../places';
import type { Popdown } from './Popdown';

/** The pixels between trigger and panel. */
const GAP = 11;
/** The room that the panel leaves at the window's right edge; from right to left, a scroll bar needs more. */
const MARGIN = { ltr: 2, rtl: 22 };

/** Puts the panel under its trigger and inside the window. The arrow goes where the panel had to move up. */
export function position(this: Popdown): void {
  const { popdown, arrow } = this;
  const trigger = this.trigger[0]?.getBoundingClientRect();
  if (!trigger) return;
  popdown.add(arrow).removeAttr('style');
  popdown.addClass('bottom').css('position', isClipped(popdown) ? 'fixed' : '');

  const [width, height] = [popdown.outerWidth() ?? 0, popdown.outerHeight() ?? 0];
  const rightLimit =
    (document.documentElement.clientWidth || innerWidth) - MARGIN[Locale.isRTL() ? 'rtl' : 'ltr'];
  const left = clamp(trigger.left, 0, rightLimit - width);
  const below = trigger.bottom + GAP;
  const top = clamp(below, 0, innerHeight - height);
  popdown.offset({ left: left + scrollX, top: top + scrollY });

  const tip = trigger.left + trigger.width / 2 - left;
  const half = (arrow.outerWidth() ?? 0) / 2;
  if (left === trigger.left) arrow.css('left', Math.min(tip, width / 2) - half);
  else arrow.css({ left: 'auto', right: Math.max(half, width - tip - half) });
  if (top !== below) arrow.hide();
}
