import $ from 'jquery';
import { warnAboutDeprecation } from './deprecation';

/** In-page references such as "#icon-close", also for pages that declare a base address. */
export const base = {
  get element(): JQuery {
    return $(document.head).children('base[href]');
  },
  /** The page's address without its fragment. It changes with the route, so it is read each time. */
  get url(): string {
    return location.href.replace(/#.*/, '');
  },
  get href(): string | undefined {
    return this.element.attr('href');
  },
  /** @deprecated `url` */
  getCurrentURL(): string {
    warnAboutDeprecation('url', 'getCurrentURL');
    return this.url;
  },
  getBaseURL(reference = ''): string {
    if ((this.href ?? '/') === '/' || reference.startsWith('/')) return reference;
    if (!reference) return this.url;
    return `${this.url}${reference.includes('#') ? '' : '#'}${reference}`;
  },
};

export const getBaseURL = (reference?: string): string => base.getBaseURL(reference);
$.extend({ getBaseURL });

declare global {
  interface JQueryStatic {
    getBaseURL: typeof getBaseURL;
  }
}
