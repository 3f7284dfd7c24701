import $ from 'jquery';
import { RenderLoopItem, type RenderLoopItemSettings, renderLoop } from '../page/renderLoop';
import { type AutomationAttributes, attributeValues } from './attributes';
import { type ControlName, controlOf, type Definition, definitions, type SettingsOf } from './definitions';
import type { Target } from './elementOf';
import { hasNoFocus } from './focus';
import { keepFocus } from './keepFocus';
import { callPlugin } from './plugin';
import { raise } from './raise';
import { type Given, mergeSettings } from './settings';
import { UndoStack } from './UndoStack';

export { type ControlName, control, controlOf } from './definitions';

type Events = JQuery.TypeToTriggeredEventMap<HTMLElement, undefined, HTMLElement, HTMLElement>;
type NameOf<T extends string> = T extends `${infer Name}.${string}` ? Name : T;
type Handler<T extends string> = (this: HTMLElement, event: Events[NameOf<T>], ...extra: never[]) => unknown;
type Binding<T extends string> = [handler: Handler<T>] | [selector: string, handler: Handler<T>];
type Source = JQuery | Element | Document | Window;
/** What can end with a control: markup, an observer, or a child control. */
type Belonging = JQuery | Element | { disconnect(): void } | { destroy(): unknown };
type Values<V> = Readonly<Record<string, V | null | undefined>>;

const elementsOf = (target: Target): JQuery => $((target ?? []) as HTMLElement);
/** Controls that were destroyed, which their owner must not destroy again. */
const destroyed = new WeakSet<object>();
type AnyControl = Control<object, JQuery | HTMLElement>;
/** The control whose part is made next. */
let maker: AnyControl | undefined;
let count = 0;

/**
 * The life cycle that all controls share. A control writes `build` and `handleEvents`; whatever it binds, starts,
 * sets or owns through the operations below ends at `teardown`, and so at `updated` and `destroy`.
 */
export abstract class Control<S extends object = object, E extends JQuery | HTMLElement = JQuery> {
  readonly element: E;
  settings: S;
  /** A name that is unique in the page, and the namespace by which `teardown` finds this control's handlers. */
  readonly uid = `c${++count}`;
  /** The control that this one is a part of. */
  #owner: AnyControl | undefined;
  #isStartedAgain = false;
  /** Whether nobody has given the control any settings yet, as when `initialize` has made it. */
  awaitsSettings: boolean;
  readonly #definition: Definition;
  readonly #listened = new Set<Source>();
  readonly #undo = new UndoStack();
  readonly #timers = new Set<ReturnType<typeof setTimeout>>();
  #tickets = new Map<string, object>();
  #ticketsOfObjects = new WeakMap<object, object>();
  #loopItems: RenderLoopItem[] = [];
  /** The value that the control began with. */
  #first: { value: unknown } | undefined;
  /** The text of "data-options" at the last merge. */
  #markupOptions: string | undefined;

  constructor(element: Target, given?: Given<S>) {
    const definition = definitions.get(new.target);
    if (!definition) throw new Error(`${new.target.name} is no control: @control is missing`);
    if (definition.bare && !(element instanceof HTMLElement)) throw new Error(definition.bare);
    this.#definition = definition;
    [this.#owner, maker] = [maker, undefined];
    this.element = (definition.bare ? element : elementsOf(element)) as E;
    this.settings = this.#merged(given);
    this.awaitsSettings = given === undefined;

    const [host] = $(this.element);
    if (!host) return;
    const first: unknown = $.data(host, this.key);
    if (first instanceof Control && !(definition.several && host.matches(definition.several)))
      first.destroy();
    $.data(host, this.key, this);
  }

  /** The data key and event namespace. */
  get key(): string {
    return this.#definition.key;
  }

  // ---- Life cycle

  /**
   * Whether `initialize` is starting the control again, or the one that it is a part of. Then `build` neither takes,
   * gives, opens, focuses nor reports anything.
   */
  get isStartedAgain(): boolean {
    return this.#isStartedAgain || Boolean(this.#owner?.isStartedAgain);
  }

  init(): this {
    destroyed.delete(this);
    if (this.#definition.refreshes !== false)
      this.on('updated', (event, given?: Given<S>) => {
        // An owner on the same element has heard the event first, and may have destroyed this control.
        if (event.target === event.currentTarget && !destroyed.has(this))
          this.updated($.isPlainObject(given) ? given : undefined);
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

  /** Takes the settings that the page gives to the plugin of a control that is there already. */
  take(given?: Given<S>): void {
    const isFirst = this.awaitsSettings && given !== undefined;
    if (isFirst) this.awaitsSettings = false;
    const hadFocus = !hasNoFocus();
    if (isFirst) this.takeFirst(given);
    else this.updated(given);
    if (hadFocus) this.catchFocus();
  }
  /** Takes a focus that was lost with a part: who works by keyboard would be at the top of the page. */
  private catchFocus(): void {
    const [host] = $(this.element).not('body');
    if (!host || !(hasNoFocus() || host === document.activeElement)) return;
    // The first settings may have put a new control in the place of this one.
    const present: AnyControl = $.data(host, this.key) ?? this;
    // A text that is written in place can be focused without the attribute, which would keep Tab from it.
    if (host.tabIndex < 0 && !host.isContentEditable) present.setAttr(host, { tabindex: -1 });
    host.focus({ preventScroll: true });
  }
  /** Takes the first settings after `initialize` has made the control without any. They must count as in a new one. */
  takeFirst(given: Given<S>): void {
    this.updated(given);
  }
  /** Makes a new control in place of this one. */
  protected replace(given: Given<S>): void {
    this.destroy();
    new (this.constructor as new (element: E, given: Given<S>) => unknown)(this.element, given);
  }
  updated(given?: Given<S>): this {
    const present = this.present(given);
    this.merge(given);
    for (const [name, value] of Object.entries(present))
      if (given?.[name as keyof S] === undefined) Object.assign(this.settings, { [name]: value });
    return this.teardown().init();
  }
  /** Starts the control again, as `initialize` does whenever the page has grown: nobody who works with it may notice. */
  startAgain(): void {
    if (destroyed.has(this)) return; // by who has heard the same event before
    this.off('.again');
    if (this.isInUse) {
      this.listen(
        document,
        'focusin.again focusout.again',
        () => void this.after(0, () => this.startAgain()),
      );
      return;
    }
    const returnFocus = keepFocus();
    this.#isStartedAgain = true;
    try {
      this.updated();
    } finally {
      this.#isStartedAgain = false;
    }
    returnFocus();
  }
  /** Whether the user is in the field, or has opened its list, popup or dialog: it is started again afterwards. */
  get isInUse(): boolean {
    return $(this.element).is(':focus, .is-open');
  }

  /** The settings as the user has changed them, which a new start keeps unless the caller gives others. */
  present(_given?: Given<S>): Partial<S> {
    return {};
  }
  /** Takes settings over and leaves what is built as it is. */
  merge(given?: Given<S>): void {
    this.settings = this.#merged(given, this.#definition.restarts && given ? undefined : this.settings);
  }
  teardown(): this {
    // The handlers end first, so that the control does not hear its children being destroyed.
    this.#stop();
    this.#undo.unwind();
    this.#stop();
    return this;
  }
  destroy(): void {
    destroyed.add(this);
    this.teardown();
    const [host] = $(this.element);
    if (host && $.data(host, this.key) === this) $.removeData(host, this.key);
  }

  // ---- Events

  /** Binds on the own element, until `teardown`. */
  on<T extends string>(events: T, handler: Handler<T>): void;
  on<T extends string>(events: T, selector: string, handler: Handler<T>): void;
  on<T extends string>(events: T, ...rest: Binding<T>): void {
    this.listen(this.element, events, ...rest);
  }
  /** Binds on another element, the document or the window, until `teardown`. */
  listen<T extends string>(target: Source, events: T, ...rest: Binding<T>): void {
    const [handler, selector] = [...rest].reverse();
    const named = events.replace(/\S+/g, (event) => `${event}.${this.key}.${this.uid}`);
    $(target as HTMLElement).on(named, selector as string | undefined, undefined, handler as () => void);
    for (const each of $(target as HTMLElement)) this.#listened.add(each);
  }
  /** Runs a step whenever a field was locked or unlocked, also by the page through an attribute or a fieldset around it. */
  whenLocked(field: JQuery, run: () => void): void {
    const observer = this.own(new MutationObserver(run));
    for (const each of field.add(field.parents('fieldset')))
      observer.observe(each, { attributeFilter: ['disabled', 'readonly'] });
  }
  /** Greys a field's frame and the `.field` around it while it is disabled, and marks one that is read-only. */
  showLocked(frame: JQuery, isDisabled: boolean, isReadonly: boolean): void {
    // Another field in the same `.field` may have greyed that.
    if (isDisabled !== frame.hasClass('is-disabled'))
      this.setClass(frame.closest('.field'), 'is-disabled', isDisabled);
    this.setClass(frame, 'is-disabled', isDisabled);
    this.setClass(frame, 'is-readonly', isReadonly);
  }
  /**
   * Ends handlers before `teardown`, named as they were bound: what only an open popup needs is bound as
   * "keydown.open", and `off('.open')` ends it all.
   */
  off(events: string): void {
    const named = events.replace(/\S+/g, (event) => `${event}.${this.uid}`);
    for (const target of this.#listened) $(target as HTMLElement).off(named);
  }
  /**
   * Writes the control's first value again when its form is reset. The browser knows only that of plain fields, which
   * have theirs a moment later. The page may write the next record by then, so that only drawing may wait for them.
   */
  restoreAtReset<V>(value: V, restore: (first: V) => void): void {
    this.#first ??= { value };
    const { value: first } = this.#first as { value: V };
    const form = $(this.element).closest('form');
    if (!form.length) return;
    const restoreUnlessRefused = (event: JQuery.TriggeredEvent): void => {
      if (!form.is(event.target)) return;
      late.cancel();
      if (!(event.originalEvent?.defaultPrevented ?? event.isDefaultPrevented())) restore(first);
    };
    // Until the event has come to the window, the page may refuse the reset. It may also stop the event on its way, and
    // that of a form outside the page ends at the form.
    const late = this.debounced(0, restoreUnlessRefused);
    this.listen(window, 'reset', restoreUnlessRefused);
    this.listen(form, 'reset', (event) => (form[0]?.isConnected ? late : restoreUnlessRefused)(event));
  }
  /** Triggers an event that bubbles, never the element's method of that name. False when a handler refused. */
  raise(type: string, ...extra: unknown[]): boolean {
    return raise(this.element, type, ...extra);
  }
  /** Asks the element's own handlers only; gives the result of the last one that returned any. */
  ask(type: string, ...extra: unknown[]): unknown {
    return $(this.element).triggerHandler(type, extra as JQuery.PlainObject[]);
  }

  // ---- Markup and children

  /** Adds a step for `teardown`, which runs the last one first. */
  undo(step: () => void): void {
    this.#undo.push(step);
  }
  /** Ends something at `teardown`: markup is removed, an observer disconnected, a control destroyed. */
  own<T extends Belonging>(thing: T): T {
    if (thing instanceof Control) thing.#owner = this;
    this.undo(() => end(thing));
    return thing;
  }
  /**
   * Applies a plugin to one element and gives its control. One that this call created is destroyed at `teardown`;
   * one that the page had made is updated and stays.
   */
  childControl<K extends ControlName>(
    target: Target,
    name: K,
    settings?: Given<SettingsOf<K>>,
  ): VoskControls[K] | undefined {
    const existing = controlOf(target, name);
    maker = existing ? undefined : this;
    try {
      callPlugin(elementsOf(target).first(), name, settings);
    } finally {
      maker = undefined;
    }
    const child = controlOf(target, name);
    if (child && child !== existing) this.own(child);
    return child;
  }
  /** Sets attributes until `teardown`. Null removes one, undefined leaves it, and false is written as "false". */
  setAttr(target: Target, values: Values<string | number | boolean>): void {
    for (const element of elementsOf(target))
      for (const [name, value] of Object.entries(values))
        if (value !== undefined)
          this.#undo.setAttribute(element, name, value === null ? null : String(value));
  }
  /** Adds or removes classes until `teardown`. */
  setClass(target: Target, names: string | null | undefined, isOn = true): void {
    for (const element of elementsOf(target))
      for (const name of names?.match(/\S+/g) ?? []) this.#undo.setClass(element, name, isOn);
  }
  /** Sets inline styles until `teardown`, written as in CSS: `{ 'max-width': '200px' }`. Null removes one. */
  setStyle(target: Target, values: Values<string>): void {
    for (const element of elementsOf(target))
      for (const [name, value] of Object.entries(values))
        if (value !== undefined) this.#undo.setStyle(element, name, value ?? '');
  }
  /** Writes the automation attributes of the settings onto a part, until `teardown`. */
  mark(part: Target, suffix?: string): void {
    const { attributes } = this.settings as { attributes?: AutomationAttributes };
    if (attributes) this.setAttr(part, attributeValues(this, attributes, suffix));
  }

  // ---- Time

  /** Starts a timer that ends at `teardown`; the result cancels it. */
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
  /** Gives a function that runs once a burst of calls is over. `teardown` and `cancel` drop a waiting call. */
  debounced<A extends unknown[]>(
    waitMs: number,
    run: (...args: A) => void,
  ): ((...args: A) => void) & { cancel(): void } {
    let cancel = (): void => {};
    const call = (...args: A): void => {
      cancel();
      cancel = this.after(waitMs, () => run(...args));
    };
    return Object.assign(call, { cancel: () => cancel() });
  }
  /** Registers an item with the render loop; `teardown` ends it without its timeout. */
  inLoop(settings: RenderLoopItemSettings): RenderLoopItem {
    const item = renderLoop.register(new RenderLoopItem(settings));
    this.#loopItems = [...this.#loopItems.filter((each) => renderLoop.items.includes(each)), item];
    return item;
  }
  /**
   * Tells an awaited answer from an outdated one. The result says true until the next ticket of that name or about that
   * object, or `teardown`: `const isCurrent = this.ticket(); const rows = await source(); if (isCurrent()) draw(rows)`.
   * A ticket about an object outlasts a new start by `initialize`.
   */
  ticket(about: string | object = ''): () => boolean {
    const ticket = {};
    if (typeof about === 'string') {
      this.#tickets.set(about, ticket);
      return () => this.#tickets.get(about) === ticket;
    }
    this.#ticketsOfObjects.set(about, ticket);
    return () => this.#ticketsOfObjects.get(about) === ticket;
  }

  /** Ends the handlers, timers, render-loop items and tickets. */
  #stop(): void {
    for (const target of this.#listened) $(target as HTMLElement).off(`.${this.uid}`);
    this.#listened.clear();
    for (const timer of this.#timers) clearTimeout(timer);
    this.#timers.clear();
    for (const item of this.#loopItems.splice(0)) item.destroy(true);
    this.#tickets = new Map();
    // Whoever waits for an answer must not notice a new start.
    if (!this.isStartedAgain || destroyed.has(this)) this.#ticketsOfObjects = new WeakMap();
  }
  /** The given settings merged over the current ones, or over a fresh copy of the defaults. */
  #merged(given: Given<S> | undefined, current?: S): S {
    // The markup counts again only when it has changed: it must not win over what was set since.
    const options = $(this.element).attr('data-options');
    const readsMarkup = !current || options !== this.#markupOptions;
    this.#markupOptions = options;
    const base = current ?? ($.extend(true, {}, this.#definition.defaults) as S);
    return this.settle(mergeSettings(readsMarkup ? $(this.element) : null, given, base), given ?? {});
  }
}

function end(thing: Belonging): void {
  if (thing instanceof Element || 'jquery' in thing) elementsOf(thing).remove();
  else if ('disconnect' in thing) thing.disconnect();
  else if (!destroyed.has(thing)) thing.destroy();
}
