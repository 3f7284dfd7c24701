import $ from 'jquery';

/** A plugin that is no control of its own: runs on each element, gives the collection back. */
export function definePlugin<A extends unknown[]>(
  name: string,
  each: (element: HTMLElement, ...given: A) => void,
): void {
  $.fn.extend({
    [name](this: JQuery, ...given: A) {
      return this.each((_index, element) => each(element, ...given));
    },
  });
}

/** Calls a plugin whose name is data; nothing happens where it is not loaded. */
export function callPlugin(elements: JQuery, name: string, settings?: unknown): void {
  const plugin = (elements as unknown as Record<string, unknown>)[name];
  if (typeof plugin === 'function') plugin.call(elements, settings);
}
