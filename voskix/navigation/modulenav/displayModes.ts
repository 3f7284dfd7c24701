// The display modes that the module navigation shares with its switcher and its settings button.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { isRTL } from '../../core/direction';
import { escapeHTML } from '../../core/escape';
import '../../overlays/tooltip/Tooltip';

/** The navigation is out of sight, a strip of icons, or a panel. */
export const MODULE_NAV_DISPLAY_MODES = [false, 'collapsed', 'expanded'] as const;
export type DisplayMode = (typeof MODULE_NAV_DISPLAY_MODES)[number];

export const isValidDisplayMode = (value: unknown): value is DisplayMode =>
  MODULE_NAV_DISPLAY_MODES.some((mode) => mode === value);

export function setDisplayMode(mode: unknown, element: JQuery | HTMLElement | undefined): void {
  $(element ?? [])
    .toggleClass('mode-collapsed', mode === 'collapsed')
    .toggleClass('mode-expanded', mode === 'expanded');
}

/** The side of the navigation on which the page lies. */
export const pageSide = (): 'left' | 'right' => (isRTL() ? 'left' : 'right');

/** Names an item by a tooltip while only its icon shows. */
export function configureNavItemTooltip(
  element: JQuery | HTMLElement,
  mode: unknown,
  textSource: JQuery | HTMLElement = element,
): void {
  const title = escapeHTML($(textSource).text().trim());
  if (mode === 'collapsed' && title)
    $(element).tooltip({ placement: pageSide(), placementOpts: { x: 16 }, title });
  else controlOf(element, 'tooltip')?.destroy();
}
