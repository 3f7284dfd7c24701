import $ from 'jquery';
import { getBaseURL } from './base';
import { DIRECTED_ICONS } from './directedIcons';
import { isRTL } from './direction';
import { escapeHTML } from './escape';
import { definePlugin } from './plugin';

export interface IconOptions {
  icon?: string;
  /** The classes, as a list or a text with blanks. "icon" is always among them. */
  classes?: string | readonly string[];
  class?: string | readonly string[];
}

const nameOf = (icon = ''): string => icon.replace(/^icon-/, '');
const isMirrored = (icon?: string): boolean => DIRECTED_ICONS.has(nameOf(icon)) && isRTL();

/** An icon of the page's sprite, as markup. It only decorates: what it means stands beside it. */
export function createIcon(options: string | IconOptions = { icon: 'user-profile' }): string {
  const given: IconOptions = typeof options === 'string' ? { icon: options } : options;
  const classes = [given.classes ?? given.class ?? []].flat().flatMap((each) => each.split(/\s+/));
  if (isMirrored(given.icon)) classes.push('icon-rtl-rotate');
  const all = [...new Set(['icon', ...classes])].filter(Boolean).join(' ');
  return (
    `<svg class="${escapeHTML(all)}" focusable="false" aria-hidden="true" role="presentation">` +
    `<use href="#icon-${escapeHTML(nameOf(given.icon))}"></use></svg>`
  );
}
export const createIconElement = (options?: string | IconOptions): JQuery => $(createIcon(options));

/** The reference to an icon, also right on a page with a base address. */
export function createIconPath(options: string | IconOptions = {}): string {
  return getBaseURL(`#icon-${nameOf(typeof options === 'string' ? options : options.icon)}`);
}
$.extend({ createIcon, createIconElement, createIconPath });

definePlugin('changeIcon', (element, icon?: string) => {
  if (!icon) return;
  const use = $(element).find('use').attr('href', createIconPath(icon));
  use.closest('svg').toggleClass('icon-rtl-rotate', isMirrored(icon));
});

function getIconName(this: JQuery): string | undefined {
  const use = this.find('use');
  const reference = use.length === 1 ? use.attr('href') || use.attr('xlink:href') : undefined;
  return reference ? reference.split('#icon-')[1] : this.attr('data-icon');
}
$.fn.extend({ getIconName });

declare global {
  interface JQuery {
    changeIcon(icon?: string): this;
    getIconName(): string | undefined;
  }
  interface JQueryStatic {
    createIcon: typeof createIcon;
    createIconElement: typeof createIconElement;
    createIconPath: typeof createIconPath;
  }
}
