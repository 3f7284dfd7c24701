import { callers, isTool, patch } from './patch';

interface Listener {
  readonly target: EventTarget;
  readonly type: string;
  readonly listener: EventListener;
  readonly capture: boolean;
  readonly signal: AbortSignal | undefined;
  readonly place: string;
}
type Options = boolean | AddEventListenerOptions | undefined;
type Bind = (this: EventTarget, type: string, listener: EventListener, options?: Options) => void;
interface Observer {
  observe(target: Element, options?: unknown): void;
  unobserve?(target: Element): void;
  disconnect(): void;
}

const captures = (options: Options): boolean => !!(typeof options === 'object' ? options.capture : options);
/** Whether a target outlives the control: the window, a media query, or a node of the page. */
const lasts = (target: EventTarget): boolean =>
  target instanceof Node ? target.isConnected : target === window || target instanceof MediaQueryList;

/** Keeps track of the listeners and observers that are added without jQuery, from its construction until `stop`. */
export class NativeListeners {
  private listeners: Listener[] = [];
  private readonly observers = new Map<Observer, { place: string; targets: Set<Element> }>();
  private readonly restores = [
    ...this.trackListeners(),
    ...[ResizeObserver, MutationObserver, IntersectionObserver].flatMap(({ prototype }) =>
      this.trackObservers(prototype as Observer),
    ),
  ];

  /** Describes the listeners and observers that are still at work. */
  leaks(): string[] {
    return [
      ...this.listeners
        .filter(({ target, signal }) => lasts(target) && !signal?.aborted)
        .map(({ type, place }) => `listener for "${type}" from ${place}`),
      ...[...this.observers]
        .filter(([, { targets }]) => targets.size)
        .map(([observer, { place }]) => `${observer.constructor.name} from ${place}`),
    ];
  }

  /** Ends the tracking, and all that is left, so that it cannot disturb the next example. */
  stop(): void {
    for (const restore of this.restores) restore();
    for (const each of this.listeners)
      each.target.removeEventListener(each.type, each.listener, each.capture);
    for (const observer of this.observers.keys()) observer.disconnect();
  }

  private trackListeners(): (() => void)[] {
    const tracker = this;
    const forget: Bind = function (type, listener, options) {
      tracker.listeners = tracker.listeners.filter(
        (each) =>
          each.target !== this ||
          each.type !== type ||
          each.listener !== listener ||
          each.capture !== captures(options),
      );
    };
    const add = (original: Bind): Bind =>
      function (type, listener, options) {
        original.call(this, type, listener, options);
        const [place = ''] = callers();
        // What jQuery binds is counted by its handlers.
        if (isTool(place) || /jquery|^page\/listeners/.test(place)) return;
        const { once, signal } = typeof options === 'object' ? options : {};
        const target = this ?? window;
        tracker.listeners.push({ target, type, listener, capture: captures(options), signal, place });
        if (once) original.call(target, type, () => forget.call(target, type, listener, options), options);
      };
    const remove = (original: Bind): Bind =>
      function (type, listener, options) {
        original.call(this, type, listener, options);
        forget.call(this ?? window, type, listener, options);
      };
    // The test runner has given the window functions of its own, which pass the prototype's by.
    return [window as EventTarget, EventTarget.prototype].flatMap((owner) => [
      patch(owner, 'addEventListener', add),
      patch(owner, 'removeEventListener', remove),
    ]);
  }

  private trackObservers(prototype: Observer): (() => void)[] {
    const { observers } = this;
    const also = (name: keyof Observer, note: (observer: Observer, target: Element) => void) =>
      patch(
        prototype,
        name,
        (original) =>
          original &&
          function (this: Observer, target: Element, options?: unknown) {
            Reflect.apply(original, this, [target, options]);
            note(this, target);
          },
      );
    return [
      also('observe', (observer, target) => {
        const [place = ''] = callers();
        const targets = observers.get(observer)?.targets ?? new Set();
        if (!isTool(place)) observers.set(observer, { place, targets: targets.add(target) });
      }),
      also('unobserve', (observer, target) => observers.get(observer)?.targets.delete(target)),
      also('disconnect', (observer) => observers.delete(observer)),
    ];
  }
}
