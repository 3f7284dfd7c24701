// Cards that are drawn from a dataset.
import { extend } from '../../core/objects';
import { type Given, parseSettings } from '../../core/settings';
import { stringUtils } from '../../core/strings';
import { Tmpl } from '../../core/Tmpl';
import type { Cards } from './Cards';
import type { CardsSettings } from './settings';

const markupOf = (id: string): string | undefined => document.getElementById(id)?.innerHTML;

/** The caller's settings, and over them what the element's attributes say. */
export function withMarkupOptions(element: JQuery, given?: Given<CardsSettings>): Given<CardsSettings> {
  const options = parseSettings(element);
  // A text is the name of a global variable: "jobs" stands for window.jobs.
  const dataset = options.dataset ?? element.attr('data-dataset');
  // A text is tried as an element's id first, and taken as the markup itself if there is no such
  // element.
  const template = options.template ?? element.attr('data-tmpl');
  return extend({}, given, {
    ...options,
    dataset: typeof dataset === 'string' ? Reflect.get(window, dataset) : dataset,
    template: typeof template === 'string' && template ? (markupOf(template) ?? template) : undefined,
  });
}

export function renderTemplate(this: Cards): void {
  const { element } = this;
  const { template, dataset } = this.settings;
  if (!template) return;
  const text = typeof template === 'string' ? template : template.html();
  // Text without any markup is an id; what comes out of an element is used as it is.
  const isId = typeof template === 'string' && !stringUtils.containsHTML(text);
  const markup = Tmpl.compile((isId ? markupOf(text) : text) ?? '', { dataset });

  // Detached nodes keep their handlers and data, so undoing the template puts the very same
  // elements back.
  const before = element.contents().detach();
  this.undo(() => void element.empty().append(before));
  // An empty container stands in when there are neither records nor markup.
  element.html(markup.trim() || dataset?.length ? markup : '<div class="cards auto-height"></div>');
}
