import $ from 'jquery';
import { PLUGIN_MAPPINGS } from './pluginMappings';

/**
 * Defines a plugin that runs on each element and gives the collection back. With a selector, `Initialize` calls it
 * on the markup that matches.
 */
export function definePlugin<A extends unknown[]>(
  name: string,
  each: (element: HTMLElement, ...given: A) => void,
  selector?: string,
): void {
  $.fn.extend({
    [name](this: JQuery, ...given: A) {
      return this.each((_index, element) => each(element, ...given));
    },
  });
  if (selector) PLUGIN_MAPPINGS.push({ name, selector });
}

/** Calls a plugin whose name is data; nothing happens where it is not loaded. */
export function callPlugin(elements: JQuery, name: string, settings?: unknown): void {
  const plugin = (elements as unknown as Record<string, unknown>)[name];
  if (typeof plugin === 'function') plugin.call(elements, settings);
}
