import $ from 'jquery';
import { elementOf, type Target } from './elementOf';
import { definePlugin } from './plugin';
import { type Given, mergeSettings } from './settings';

const TRANSITION = 'cubic-bezier(.17, .04, .03, .94)';
export const ANIMATE_OPEN_DEFAULTS = {
  direction: 'vertical' as 'vertical' | 'horizontal',
  /** The size to open to: pixels, or "auto" for that of the content. */
  distance: 'auto' as number | string,
  timing: 300,
  transition: TRANSITION,
};
export const ANIMATE_CLOSED_DEFAULTS = {
  direction: 'vertical' as 'vertical' | 'horizontal',
  timing: 300,
  transition: TRANSITION,
};
type AnimationSettings = typeof ANIMATE_OPEN_DEFAULTS;

/** The function that ends each element's running animation without an event, so that the next can take over. */
const running = new WeakMap<HTMLElement, () => void>();

function animate(
  element: HTMLElement,
  settings: AnimationSettings,
  name: 'animateopen' | 'animateclosed',
): void {
  const { direction, distance, timing, transition } = settings;
  const host = $(element);
  const size = direction === 'horizontal' ? 'width' : 'height';
  const pixels = Number.parseInt(String(distance), 10);
  const target = Number.isNaN(pixels) ? 'auto' : `${pixels}px`;

  host.triggerHandler(`${name}start`);
  const from = getComputedStyle(element)[size];
  const isIgnored = host.data('ignore-animation-once'); // which ending the running animation takes away
  running.get(element)?.();
  host.data('is-animating', true);

  const stop = (): void => {
    clearTimeout(timer);
    running.delete(element);
    host.removeData('is-animating').removeData('ignore-animation-once');
    element.style.transition = '';
  };
  const finish = (): void => {
    stop();
    element.style[size] = target;
    host.trigger(`${name}complete`);
  };
  const timer = setTimeout(finish, timing);
  running.set(element, stop);

  const isStill =
    host.is(':hidden') ||
    host.hasClass('no-transition') ||
    isIgnored ||
    matchMedia('(prefers-reduced-motion: reduce)').matches;
  if (isStill) {
    finish();
    return;
  }
  element.style[size] = target;
  const to = getComputedStyle(element)[size]; // "auto" has no transition, its pixels have
  element.style[size] = from;
  element.getBoundingClientRect(); // lays the page out, so that the transition has a start
  element.style.transition = `${size} ${timing}ms ${transition}`;
  element.style[size] = to;
}

definePlugin('animateOpen', (element, given?: Given<AnimationSettings>) =>
  animate(element, mergeSettings(null, given, ANIMATE_OPEN_DEFAULTS), 'animateopen'),
);
definePlugin('animateClosed', (element, given?: Given<typeof ANIMATE_CLOSED_DEFAULTS>) =>
  animate(element, { ...mergeSettings(null, given, ANIMATE_CLOSED_DEFAULTS), distance: 0 }, 'animateclosed'),
);
$.fn.extend({
  isAnimating(this: JQuery): boolean {
    return this.data('is-animating') === true;
  },
});

export const transitionEndName = (): string => 'transitionend';
/** Whether the browser knows a style property, such as "animation". */
export const cssPropSupport = (property: string): boolean => property in document.documentElement.style;
$.extend({ transitionEndName, cssPropSupport });
$.fn.extend({ transitionEndName, cssPropSupport });

/** Waits for the transition of one style property; at once when none runs. */
export async function waitForTransitionEnd(target: Target, property: string): Promise<void> {
  const transitions = (elementOf(target)?.getAnimations?.() ?? []).filter(
    (each) => each instanceof CSSTransition && each.transitionProperty === property,
  );
  await Promise.allSettled(transitions.map((each) => each.finished));
}

declare global {
  interface JQuery {
    animateOpen(settings?: Given<AnimationSettings>): this;
    animateClosed(settings?: Given<AnimationSettings>): this;
    isAnimating(): boolean;
    transitionEndName(): string;
    cssPropSupport(property: string): boolean;
  }
  interface JQueryStatic {
    transitionEndName(): string;
    cssPropSupport(property: string): boolean;
  }
}
