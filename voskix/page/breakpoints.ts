import $ from 'jquery';
import { elementOf, type Target } from '../core/elementOf';
import { definePlugin } from '../core/plugin';

/** The breakpoints and their least widths, in the order of `available`. */
const WIDTHS = {
  phone: 320,
  slim: 400,
  phablet: 610,
  'phone-to-tablet': 767,
  'wide-tablet': 968,
  'tablet-to-desktop': 1280,
  desktop: 1024,
  'desktop-to-extralarge': 1600,
} as const;

/** The ending of the "hidden-" class for each breakpoint that the style sheet reports. */
const SIZES: Readonly<Record<string, string>> = {
  phonedown: 'xs',
  phone: 'sm',
  tablet: 'md',
  desktop: 'lg',
  extralarge: 'xl',
};

const widthOf = (name: string): number => (WIDTHS as Readonly<Record<string, number>>)[name] ?? Number.NaN;

export const breakpoints = {
  ...WIDTHS,
  available: Object.keys(WIDTHS),
  last: '',

  current: (): string => getComputedStyle(document.body, '::after').content.replaceAll('"', ''),
  isAbove: (name: string): boolean => innerWidth >= widthOf(name),
  /** A phone's `innerWidth` also counts what stands out of the page while it loads. The media query does not. */
  isBelow: (name: string): boolean =>
    innerWidth < widthOf(name) || Boolean(globalThis.matchMedia?.(`(width < ${widthOf(name)}px)`).matches),

  compare(): void {
    const [previous, current] = [this.last, this.current()];
    if (previous === current) return;
    this.last = current;
    $(document.body).triggerHandler('breakpoint-change', [{ previous, current }]);
  },
  isHidden(target: Target): boolean {
    const classes = elementOf(target)?.classList;
    if (!classes) return false;
    const size = SIZES[this.current()];
    return classes.contains('hidden') || (!!size && classes.contains(`hidden-${size}`));
  },
};

/** Makes a burst of calls one: the last when it is over, or the first at once. Controls use `this.debounced`. */
export function debounce<T, A extends unknown[]>(
  run: (this: T, ...args: A) => unknown,
  waitMs = 250,
  immediate = false,
): (this: T, ...args: A) => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  return function (this: T, ...args: A): void {
    if (timer) clearTimeout(timer);
    else if (immediate) run.apply(this, args);
    timer = setTimeout(() => {
      timer = undefined;
      if (!immediate) run.apply(this, args);
    }, waitMs || 250);
  };
}

definePlugin('debouncedResize', (element, handler?: (event: JQuery.TriggeredEvent) => void) => {
  if (handler) $(element).on('resize', debounce(handler) as () => void);
  else $(element).trigger('debouncedResize');
});
$.fn.extend({
  isHiddenAtBreakpoint(this: JQuery): boolean {
    return breakpoints.isHidden(this);
  },
});

// Controls listen to the body: it also hears of changes that come from other controls.
$(window).on('resize.breakpoints', (event) => {
  if (event.target === window) $(document.body).triggerHandler('resize');
});
$(window).on('resize.breakpoints', debounce(() => breakpoints.compare()) as () => void);

declare global {
  interface JQuery {
    isHiddenAtBreakpoint(): boolean;
    debouncedResize(handler?: (event: JQuery.TriggeredEvent) => void): this;
  }
}
