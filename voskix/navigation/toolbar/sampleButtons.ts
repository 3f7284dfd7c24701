/*
 * Builds the markup of five buttons, with a menu button and its list in third place; labels go
 * into the HTML unescaped, so they must be free of markup characters.
 */
import { createIcon } from '../../core/icons';

const button = (icon: string, label: string): string =>
  `<button type="button" class="btn">${createIcon(icon)}<span>${label}</span></button>`;

/** The buttons that the examples and tests of the toolbars show. */
export const sampleButtons = (): string => `
  ${button('add', 'Add part')}
  ${button('barcode', 'Scan')}
  <button type="button" class="btn-menu"><span>Sort</span></button>
  <ul class="popupmenu is-selectable">
    <li class="is-checked"><a href="#">By name</a></li>
    <li><a href="#">By shelf</a></li>
  </ul>
  ${button('cart', 'Order')}
  ${button('refresh', 'Refresh')}`;
