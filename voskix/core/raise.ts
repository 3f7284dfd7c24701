import $ from 'jquery';
import type { Target } from './elementOf';

/**
 * Triggers an event that bubbles; false when a handler returned false or prevented it. Unlike `.trigger()` it
 * never runs the element's method of that name, which for "remove" would take the element out of the page.
 */
export function raise(target: Target, type: string, ...extra: unknown[]): boolean {
  let isAllowed = true;
  for (const element of $(target ?? [])) {
    const event = $.Event(type);
    for (const node of pathOf(element)) {
      $(node).triggerHandler(event, extra as JQuery.PlainObject[]);
      if (event.isPropagationStopped()) break;
    }
    if (event.isDefaultPrevented()) isAllowed = false;
  }
  return isAllowed;
}

/** The element, its ancestors, and the window if it is in the page. Taken first, since handlers may move it. */
function pathOf(element: Node): (Node | Window)[] {
  const path: (Node | Window)[] = [];
  for (let node: Node | null = element; node; node = node.parentNode) path.push(node);
  return element.isConnected ? [...path, window] : path;
}
