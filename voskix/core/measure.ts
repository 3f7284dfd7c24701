/*
 * Measures elements for layout: their size even while hidden, the scroll positions around them,
 * whether they fit in the window, and the height their siblings leave. `getHiddenSize` changes
 * inline styles for a moment and restores them before it returns, so its steps depend on their
 * order; the other functions only read. Without an element the results are zeros, an empty list or
 * false.
 */
import $ from 'jquery';
import { elementOf, type Target } from './elementOf';

const NO_SIZE = { width: 0, height: 0, innerWidth: 0, innerHeight: 0, outerWidth: 0, outerHeight: 0 };

export interface HiddenSize extends Readonly<typeof NO_SIZE> {
  readonly scrollWidth?: number;
  readonly scrollHeight?: number;
  /** The paddings as style texts: "12px". */
  readonly padding?: Readonly<Record<'top' | 'right' | 'bottom' | 'left', string>>;
}
interface Options {
  /**
   * Used only when there is no element to measure: these values then replace the zeros.
   */
  dims?: Partial<HiddenSize>;
  /** An element in which a copy is measured instead. */
  parentElement?: Target;
  includeMargin?: boolean;
}

/** The size that an element would have if it and what it stands in were shown. */
export function getHiddenSize(target: Target, options: Options = {}): HiddenSize {
  const { dims, parentElement, includeMargin = false } = options;
  const original = elementOf(target);
  if (!original) return { ...NO_SIZE, ...dims };
  const parent = elementOf(parentElement);
  // The copy takes its width and inherited styles from the given parent. The original stays where
  // it is.
  const element = parent ? parent.appendChild(original.cloneNode(true) as HTMLElement) : original;

  const restore: (() => void)[] = [];
  for (const each of $(element).add($(element).parents())) {
    const isHidden = getComputedStyle(each).display === 'none';
    // Ancestors that are shown stay untouched. The element itself goes on even when shown, so that
    // a running transition can't distort its size.
    if (!isHidden && each !== element) continue;
    const style = each.getAttribute('style');
    // Keeps the whole attribute, so priorities such as "!important" come back too, and an element
    // that had none is not left with an empty one.
    restore.push(() => (style === null ? each.removeAttribute('style') : each.setAttribute('style', style)));
    each.style.setProperty('transition', 'none', 'important');
    if (!isHidden) continue;
    // Takes up room in the layout without being seen.
    each.style.setProperty('visibility', 'hidden', 'important');
    each.style.setProperty('display', 'block', 'important');
  }
  const measured = $(element);
  // The computed style is live, so the paddings are read out before the styles are restored.
  const { paddingTop, paddingRight, paddingBottom, paddingLeft } = getComputedStyle(element);
  const size = {
    width: measured.width() ?? 0,
    height: measured.height() ?? 0,
    innerWidth: measured.innerWidth() ?? 0,
    innerHeight: measured.innerHeight() ?? 0,
    outerWidth: measured.outerWidth(includeMargin) ?? 0,
    outerHeight: measured.outerHeight(includeMargin) ?? 0,
    scrollWidth: element.scrollWidth,
    scrollHeight: element.scrollHeight,
    padding: { top: paddingTop, right: paddingRight, bottom: paddingBottom, left: paddingLeft },
  };
  for (const step of restore) step();
  if (parent) element.remove();
  return size;
}
$.fn.extend({
  getHiddenSize(this: JQuery, options?: Options) {
    return getHiddenSize(this, options);
  },
});

const SCROLLING =
  '.scrollable, .scrollable-x, .scrollable-y, .modal, .card-content, .widget-content, .tab-panel, .datagrid-content';

/** How far the containers around an element are scrolled, the nearest first, the page last. */
export function getContainerScrollDistance(
  target: Target,
): { element: HTMLElement; left: number; top: number }[] {
  const element = elementOf(target);
  if (!element) return [];
  const containers = $(element).parents(SCROLLING).get();
  // The body counts as scrolling unless the class "no-scroll" is on it.
  if (!document.body.classList.contains('no-scroll')) containers.push(document.body);
  return containers.map((each) => ({ element: each, left: each.scrollLeft, top: each.scrollTop }));
}

/** Whether all of the element lies in the window. */
export function isInViewport(target: Target): boolean {
  const box = elementOf(target)?.getBoundingClientRect();
  // The edges count as inside: in a window 800 high, a box from 0 to 800 passes and one from -1
  // doesn't.
  return !!box && box.top >= 0 && box.left >= 0 && box.bottom <= innerHeight && box.right <= innerWidth;
}

export function getSiblingsHeight(target: Target): number {
  const siblings = $(elementOf(target) ?? [])
    .siblings()
    .get();
  // Counts margins in full: siblings of 50 and 30, each with margins of 10 above and below, give
  // 70 + 50 = 120.
  return siblings.reduce((sum, each) => sum + ($(each).outerHeight(true) ?? 0), 0);
}

/** The height of the element's parent, less that of its siblings. */
export function getParentAvailableHeight(target: Target): number {
  // A parent 300 high with siblings of 120 leaves 180. The result is negative when the siblings
  // need more than the parent has.
  return (
    ($(elementOf(target) ?? [])
      .parent()
      .height() ?? 0) - getSiblingsHeight(target)
  );
}

declare global {
  interface JQuery {
    getHiddenSize(options?: Options): HiddenSize;
  }
}
