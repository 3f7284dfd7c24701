// Text that was copied from a dark page is white, and would not be seen on a white ground.
import { contrast } from '../../core/colors';
import { hexOf } from '../../themes/hexOf';
import { each, rewrite } from './tree';

/** The contrast under which a text can hardly be seen. */
const MIN_CONTRAST = 2;

function groundOf(place: Element | null | undefined): string {
  const color = place ? getComputedStyle(place).backgroundColor : 'white';
  const isClear = !color || color === 'transparent' || /, 0\)$/.test(color);
  return isClear ? groundOf(place?.parentElement) : (hexOf(color) ?? '');
}

/** Markup in which no text has a colour that can't be seen in this place. One with a ground of its own keeps it. */
export function keepReadable(html: string, place: Element | undefined): string {
  if (!/\bcolor:/i.test(html)) return html;
  const ground = groundOf(place);
  const isSeen = new Map<string, boolean>();
  const step = each('[style*="color:" i]', (element) => {
    const { style } = element as HTMLElement;
    const { color } = style;
    if (!color || element.closest('[style*="background" i]')) return;
    if (!isSeen.has(color)) isSeen.set(color, contrast(hexOf(color), ground) >= MIN_CONTRAST);
    if (isSeen.get(color)) return;
    style.removeProperty('color');
    if (!style.length) element.removeAttribute('style');
  });
  return rewrite(html, [step]);
}
