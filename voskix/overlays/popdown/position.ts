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
  const scrolled = popdown.scrollTop() ?? 0;
  popdown.add(arrow).removeAttr('style');
  popdown.removeClass('is-cut').addClass('bottom');
  popdown.css('position', isClipped(popdown) ? 'fixed' : '');

  // On a phone, the window's own height grows with a page that is too wide.
  const bottom = Math.min(innerHeight, document.documentElement.clientHeight || innerHeight);
  const below = trigger.bottom + GAP;
  const room = bottom - below;
  const isCut = (popdown.outerHeight() ?? 0) > room;
  // Over its trigger it would hide what closes it.
  if (isCut && room >= bottom / 2) popdown.css('max-height', room);
  popdown.toggleClass('is-cut', isCut).scrollTop(scrolled);
  const [width, height] = [popdown.outerWidth() ?? 0, popdown.outerHeight() ?? 0];
  const rightLimit =
    (document.documentElement.clientWidth || innerWidth) - MARGIN[Locale.isRTL() ? 'rtl' : 'ltr'];
  const left = clamp(trigger.left, 0, rightLimit - width);
  const top = clamp(below, 0, bottom - height);
  popdown.offset({ left: left + scrollX, top: top + scrollY });

  const tip = trigger.left + trigger.width / 2 - left;
  const half = (arrow.outerWidth() ?? 0) / 2;
  if (left === trigger.left) arrow.css('left', Math.min(tip, width / 2) - half);
  else arrow.css({ left: 'auto', right: Math.max(half, width - tip - half) });
  if (isCut || top !== below) arrow.hide();
}
