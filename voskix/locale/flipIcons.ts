import $ from 'jquery';
import { DIRECTED_ICONS } from '../core/directedIcons';
import '../core/icons';

/** Mirrors the directed icons for a page that reads from right to left, or takes that back. */
export function flipIconsHorizontally(flip = true): void {
  $('svg').each((_index, element) => {
    const icon = $(element);
    const isFlipped =
      flip && DIRECTED_ICONS.has(icon.getIconName() ?? '') && !icon.closest('.monthview').length;
    icon.toggleClass('icon-rtl-rotate', isFlipped);
  });
}
