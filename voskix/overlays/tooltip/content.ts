import $ from 'jquery';
import { sanitizeHTML } from '../../core/sanitize';
import { Locale } from '../../locale/Locale';
import type { TooltipContent } from './settings';
import type { Tooltip } from './Tooltip';

const paragraph = (markup: string): string => `<p>${sanitizeHTML(markup)}</p>`;

/** The elements that a text such as "#help" names. "#4711 is late" is no selector, and names none. */
function elementsNamed(text: string): JQuery | undefined {
  try {
    const found = text.startsWith('#') ? $(document).find(text) : undefined;
    return found?.length ? (found as JQuery<unknown> as JQuery) : undefined;
  } catch {
    return undefined;
  }
}

function resolve(tip: Tooltip, source: unknown): string | JQuery | undefined {
  if (!source) return undefined;
  if (source === tip.content) return tip.content;
  if (typeof source === 'function') {
    const result: unknown = source.call(tip.element[0]);
    return typeof result === 'string' && result ? paragraph(result) : undefined;
  }
  if (typeof source === 'string') {
    const text = Locale.translate(source, { showAsUndefined: true }) ?? source;
    return elementsNamed(text) ?? paragraph(text);
  }
  const elements = source as JQuery;
  if (!elements.jquery || !elements.length) return undefined;
  // The elements wait unseen in the page until the popup shows them.
  tip.setClass(elements.not(tip.tooltip.find('.tooltip-content > *')), 'hidden');
  return elements;
}

/** Resolves a content, or that of the settings, and draws it unless told not to. False when there is none. */
export function setContent(this: Tooltip, given?: TooltipContent | null, dontRender = false): boolean {
  const { content: setting } = this.settings;
  const content = resolve(this, typeof setting === 'function' ? setting : given || setting);
  if (!content) return false;
  this.content = content;
  if (dontRender) return true;
  this.addAria();
  this.render();
  return true;
}

/** Marks the links of a markup content, which take clicks though the tooltip around them does not. */
export function addClassToLinks(this: Tooltip): void {
  if (typeof this.content !== 'string' || !/<a\b/i.test(this.content)) return;
  const inert = Object.assign(document.createElement('template'), { innerHTML: this.content });
  for (const link of inert.content.querySelectorAll('a')) link.classList.add('links-clickable');
  this.content = inert.innerHTML;
}
