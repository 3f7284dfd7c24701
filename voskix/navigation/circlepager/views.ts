// The views of a carousel, and the controls that lead to them.
import { translate } from '../../locale/translate';
import type { CirclePagerSettings } from './settings';

/** A group of slides that are shown together. */
export interface View {
  readonly text: string;
  readonly href: string;
  readonly isDisabled: boolean;
  /** Whether the markup names it as the view to start on. */
  readonly isMarked: boolean;
}
export type Layout = 'bullets' | 'arrows' | 'text' | 'pager';

const BULLET_PX = 44;
const ARROWS_PX = 100;
/**
 * An attribute written as `disabled="false"` counts as enabled.
 */
const DISABLED = '.is-disabled, [disabled]:not([disabled="false"])';

const fill = (text: string, values: readonly unknown[]): string =>
  text.replace(/\{(\d)\}/g, (_place, index: string) => String(values[Number(index)]));
/**
 * Slide 2 of 5 gives "#slide-2-of-5", and the group 1, 2 and 3 of 6 gives
 * "#slides-1-2-and-3-of-6".
 */
const linkOf = (text: string, values: readonly unknown[]): string =>
  fill(text, values).replace(/[\s,-]+/g, '-');

/**
 * Five slides at two per view make three views: 1 and 2, 3 and 4, and 5 alone. Only a view with a
 * single slide takes its text and its disabled or marked state from the slide; a group is always
 * enabled and never marked.
 */
export function viewsOf(slides: readonly HTMLElement[], perView: number): View[] {
  return Array.from({ length: Math.ceil(slides.length / perView) }, (_view, index) => {
    const own = slides.slice(index * perView, (index + 1) * perView);
    const numbers = own.map((_slide, at) => index * perView + at + 1);
    const [only] = own.length === 1 ? own : [];
    if (only) {
      const values = [numbers[0], slides.length];
      const text = only.dataset.buttonText || fill(translate('SlideOf'), values);
      const isDisabled = only.matches(DISABLED);
      const isMarked = !isDisabled && only.matches('.active');
      return { text, href: linkOf('#slide {0} of {1}', values), isDisabled, isMarked };
    }
    const values = [numbers.slice(0, -1).join(', '), numbers.at(-1), slides.length];
    const text = fill(translate('SlidesOf'), values);
    return { text, href: linkOf('#slides {0} and {1} of {2}', values), isDisabled: false, isMarked: false };
  });
}

/**
 * The width must exceed the sum: five views do not fit in 220 pixels, but do in 221.
 */
export const bulletsFit = (widthPx: number, count: number): boolean => widthPx > BULLET_PX * count;

/**
 * For five views with arrows wanted, up to 220 pixels give the text or the pager, 221 to 319 the
 * pager, and 320 or more the arrows.
 */
export function layoutFor(widthPx: number, count: number, settings: CirclePagerSettings): Layout {
  if (!bulletsFit(widthPx, count)) return settings.hideBulletsOnOverflow ? 'text' : 'pager';
  if (!settings.showArrows) return 'bullets';
  return widthPx < BULLET_PX * count + ARROWS_PX ? 'pager' : 'arrows';
}

/** The index of the next enabled view in a direction; the given one where there is none. */
export function stepFrom(views: readonly View[], from: number, by: 1 | -1, loop: boolean): number {
  // Stops before a full round, so `from` itself is never tested.
  for (let steps = 1; steps < views.length; steps++) {
    // Adding the length keeps the remainder from going negative: from 0 back among 5 gives 4.
    // Without `loop`, an index past either end finds no view and is passed over.
    const index = loop ? (from + by * steps + views.length) % views.length : from + by * steps;
    if (views[index]?.isDisabled === false) return index;
  }
  return from;
}
