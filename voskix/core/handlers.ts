import $ from 'jquery';

export interface BoundHandler {
  readonly namespace: string;
  readonly handler: (...args: never[]) => unknown;
}
/** The handlers of one event; those for elements inside stand first, and are counted. */
export type HandlerList = BoundHandler[] & { delegateCount: number };

/** What jQuery has bound on an element, by event. The one place that reads its private data. */
export function handlersOf(element: Element | undefined): Record<string, HandlerList> | undefined {
  const { _data } = $ as unknown as { _data(element: Element, key: string): never };
  return element && _data(element, 'events');
}
