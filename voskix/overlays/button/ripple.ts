// The ring that spreads from where a button was pressed.
import $ from 'jquery';
import { cssPropSupport } from '../../core/animation';
import { Environment } from '../../core/Environment';
import type { Button } from './Button';

/**
 * Shared by the scripted animation and the timer that removes the ring.
 */
const RIPPLE_MS = 1000;
const RADIUS = 100;
const RIPPLE =
  '<svg class="ripple-effect" focusable="false" aria-hidden="true" role="presentation">' +
  '<circle r="0" class="ripple-circle"></circle></svg>';

type Press = Pick<JQuery.TriggeredEvent, 'type' | 'which' | 'pageX' | 'pageY' | 'touches'>;

export function createRipple(this: Button, event?: Press): void {
  // A missing or zero button number, as with a touch, counts as the main button; 3, the right one,
  // does not.
  const isMainPress = !event || ((event.which || 1) === 1 && /^(?:click|touchstart)$/.test(event.type));
  if (this.disabled || !isMainPress) return;
  const { element } = this;
  element.find('svg.ripple-effect').stop().remove();

  const ground = this.hitboxArea.length ? this.hitboxArea : element;
  // A single touch carries its own place; otherwise the event's is used. With pageX 130 and a
  // ground that starts at 100, the ripple starts at 30px.
  const point = event?.touches?.length === 1 ? event.touches[0] : event;
  const { left = 0, top = 0 } = ground.offset() ?? {};
  // A key has no place: its ripple starts in the middle.
  const ripple = $(RIPPLE)
    .css('left', `${point?.pageX ? point.pageX - left : (ground.outerWidth() ?? 0) / 2}px`)
    .css('top', `${point?.pageY ? point.pageY - top : (ground.outerHeight() ?? 0) / 2}px`)
    .prependTo(ground);

  const { browser, features } = Environment;
  const needsScript = browser.isFirefox() || (browser.isSafari() && !features.touch);
  if (needsScript || !cssPropSupport('animation')) this.animateWithJS(ripple);
  else ripple.addClass('is-animation');
  this.after(RIPPLE_MS, () => ripple.stop().remove());
}

export function animateWithJS(ripple: JQuery): void {
  // The ring then stands still, and the timer in createRipple still removes it.
  if (matchMedia('(prefers-reduced-motion: reduce)').matches) return;
  // Moving by the radius while growing to twice the radius keeps the centre in place: from left 30
  // to -70 with a width of 200, the middle is still 30.
  const grown = { left: `-=${RADIUS}`, top: `-=${RADIUS}`, width: 2 * RADIUS, height: 2 * RADIUS };
  ripple
    .removeClass('is-animation')
    .css('opacity', 0.4)
    .animate({ ...grown, opacity: 0 }, RIPPLE_MS);
}
