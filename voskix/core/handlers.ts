import $ from 'jquery';

interface BoundHandler {
  /** The event as it was named: "mouseenter", which jQuery files under "mouseover". */
  readonly origType: string;
  readonly namespace: string;
  readonly handler: (...args: never[]) => unknown;
}
/** The handlers of one event. The delegated ones stand first, and are counted. */
export type HandlerList = BoundHandler[] & { delegateCount: number };

/** The handlers that jQuery has bound on an element, by event. This is the one place that reads its private data. */
export function handlersOf(element: EventTarget | undefined): Record<string, HandlerList> | undefined {
  const { _data } = $ as unknown as { _data(element: EventTarget, key: string): never };
  return element && _data(element, 'events');
}
