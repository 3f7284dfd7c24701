import $ from 'jquery';
import { type AutomationAttributes, addAttributes } from './attributes';
import { type Given, mergeSettings } from './settings';

export type ControlName = Extract<keyof VoskControls, string>;
type SettingsOf<K extends ControlName> = VoskControls[K]['settings'];
type Events = JQuery.TypeToTriggeredEventMap<HTMLElement, undefined, HTMLElement, HTMLElement>;
type NameOf<T extends string> = T extends `${infer Name}.${string}` ? Name : T;
type Handler<T extends string> = (this: HTMLElement, event: Events[NameOf<T>], ...extra: never[]) => unknown;
type Binding<T extends string> = [handler: Handler<T>] | [selector: string, handler: Handler<T>];
type Target = JQuery | HTMLElement | Document | Window;

export interface ControlOptions {
  /** Data key and event namespace, where they are not the plugin's name. */
  key?: string;
  /** Further names of the same plugin. */
  aliases?: readonly ControlName[];
  /** What the plugin does with one element; false: there is no plugin. Without it: create or update. */
  plugin?: false | ((element: HTMLElement, given: never) => void);
  /** `element` stays the plain element; the text is the error for anything else. */
  bare?: string;
  /** False: the event "updated" on the element leaves this control alone. */
  refreshes?: boolean;
  /** `updated` merges over the defaults instead of the current settings. */
  restarts?: boolean;
}
interface Definition extends ControlOptions {
  readonly key: string;
  readonly defaults: object;
}

const definitions = new WeakMap<object, Definition>();
const keys = new Map<string, string>();
let count = 0;

/**
 * Makes a class a control: `@control('spinbox', SPINBOX_DEFAULTS)`. It gets its plugin, and it starts when its
 * constructor has run to the end, so its fields have their first values before `build` sees them.
 */
export function control<K extends ControlName>(
  name: K,
  defaults: SettingsOf<K>,
  options: ControlOptions = {},
) {
  return <C extends abstract new (...given: never[]) => Control<object, JQuery | HTMLElement>>(
    Class: C,
    _: unknown,
  ): C => {
    const Base = Class as unknown as new (...given: unknown[]) => Control;
    const Started = class extends Base {
      constructor(...given: unknown[]) {
        super(...given);
        if (new.target === Started) this.init();
      }
    };
    Object.defineProperty(Started, 'name', { value: Class.name });
    const key = options.key ?? name;
    definitions.set(Started, { ...options, key, defaults });

    const createOrUpdate = (element: HTMLElement, given: never): void => {
      const existing = controlOf(element, name) as Control | undefined;
      if (existing) existing.updated(given);
      else new Started(element, given);
    };
    const apply = options.plugin ?? createOrUpdate;
    for (const each of [name, ...(options.aliases ?? [])]) {
      keys.set(each, key);
      if (!apply) continue;
      $.fn.extend({
        [each](this: JQuery, given?: never) {
          return this.each((_index, element) => apply(element, given as never));
        },
      });
    }
    return Started as unknown as C;
  };
}

/** The control of that name on an element, if there is one. This is how controls reach each other. */
export function controlOf<K extends ControlName>(
  element: JQuery | Element | null | undefined,
  name: K,
): VoskControls[K] | undefined {
  const [first] = $(element ?? []);
  // Not `.data()`, which also finds the text of an attribute such as "data-mask".
  return first && ($.data(first, keys.get(name) ?? name) as VoskControls[K] | undefined);
}

/** What every control shares. A control writes `build` and `handleEvents`, and says how to undo what it built. */
export abstract class Control<S extends object = object, E extends JQuery | HTMLElement = JQuery> {
  readonly element: E;
  settings: S;
  /** Unique in the page; also the namespace by which `teardown` finds this control's own handlers. */
  readonly uid = `c${++count}`;
  readonly #definition: Definition;
  readonly #listened = new Set<Target>();
  readonly #undo: (() => void)[] = [];
  readonly #timers = new Set<ReturnType<typeof setTimeout>>();
  #options: string | undefined;

  constructor(element: JQuery | Element | null | undefined, given?: Given<S>) {
    const definition = definitions.get(new.target);
    if (!definition) throw new Error(`${new.target.name} is no control: @control is missing`);
    if (definition.bare && !(element instanceof HTMLElement)) throw new Error(definition.bare);
    this.#definition = definition;
    this.element = (definition.bare ? element : $(element ?? [])) as E;
    this.settings = this.#merged(given);
    const [host] = $(this.element);
    if (host) $.data(host, this.key, this);
  }

  /** Data key and event namespace. */
  get key(): string {
    return this.#definition.key;
  }

  init(): this {
    if (this.#definition.refreshes !== false)
      this.on('updated', (event, given?: Given<S>) => {
        if (event.target === event.currentTarget) this.updated($.isPlainObject(given) ? given : undefined);
      });
    this.build();
    this.handleEvents();
    return this;
  }
  build(): unknown {
    return this;
  }
  handleEvents(): unknown {
    return this;
  }
  /** Corrects merged settings: old names, values out of range. Runs at every merge. */
  settle(settings: S, _given: Given<S>): S {
    return settings;
  }

  updated(given?: Given<S>): this {
    this.merge(given);
    return this.teardown().init();
  }
  /** Takes settings over and leaves what is built as it is. */
  merge(given?: Given<S>): void {
    this.settings = this.#merged(given, this.#definition.restarts && given ? undefined : this.settings);
  }
  teardown(): this {
    for (const target of this.#listened) $(target as HTMLElement).off(`.${this.uid}`);
    this.#listened.clear();
    for (const timer of this.#timers) clearTimeout(timer);
    this.#timers.clear();
    while (this.#undo.length) this.#undo.pop()?.();
    return this;
  }
  destroy(): void {
    this.teardown();
    const [host] = $(this.element);
    if (host && $.data(host, this.key) === this) $.removeData(host, this.key);
  }

  /** Binds on the own element, until `teardown`. */
  on<T extends string>(events: T, handler: Handler<T>): void;
  on<T extends string>(events: T, selector: string, handler: Handler<T>): void;
  on<T extends string>(events: T, ...rest: Binding<T>): void {
    this.listen(this.element, events, ...rest);
  }
  /** Binds on another element, the document or the window, until `teardown`. */
  listen<T extends string>(target: Target, events: T, ...rest: Binding<T>): void {
    const [handler, selector] = [...rest].reverse();
    const named = events.replace(/\S+/g, (event) => `${event}.${this.key}.${this.uid}`);
    $(target as HTMLElement).on(named, selector as string | undefined, undefined, handler as () => void);
    this.#listened.add(target);
  }
  /**
   * Ends handlers before `teardown`, named as they were bound: what only an open popup needs is bound as
   * "keydown.open", and `off('.open')` ends it all.
   */
  off(events: string): void {
    const named = events.replace(/\S+/g, (event) => `${event}.${this.uid}`);
    for (const target of this.#listened) $(target as HTMLElement).off(named);
  }

  /** Triggers an event that bubbles. False when a handler returned false or prevented it. */
  raise(type: string, ...extra: unknown[]): boolean {
    const event = $.Event(type);
    $(this.element).trigger(event, extra as JQuery.PlainObject[]);
    return !event.isDefaultPrevented();
  }
  /** Asks the element's own handlers only; gives the result of the last one that returned any. */
  ask(type: string, ...extra: unknown[]): unknown {
    return $(this.element).triggerHandler(type, extra as JQuery.PlainObject[]);
  }

  /** What to take back at `teardown`, last first. */
  undo(step: () => void): void {
    this.#undo.push(step);
  }
  /** A timer that ends with the control; the result cancels it. */
  after(delayMs: number, run: () => void): () => void {
    const cancel = (): void => {
      clearTimeout(timer);
      this.#timers.delete(timer);
    };
    const timer = setTimeout(() => {
      cancel();
      run();
    }, delayMs);
    this.#timers.add(timer);
    return cancel;
  }
  /** Writes the automation attributes of the settings onto a part. */
  mark(part: JQuery | Element | null | undefined, suffix?: string): void {
    addAttributes(part, this, (this.settings as { attributes?: AutomationAttributes }).attributes, suffix);
  }

  /** Over the current settings, or over a fresh copy of the defaults. */
  #merged(given: Given<S> | undefined, current?: S): S {
    // The markup counts again only when it has changed: it must not win over what was set since.
    const options = $(this.element).attr('data-options');
    const reads = !current || options !== this.#options;
    this.#options = options;
    const base = current ?? ($.extend(true, {}, this.#definition.defaults) as S);
    return this.settle(mergeSettings(reads ? $(this.element) : null, given, base), given ?? {});
  }
}
