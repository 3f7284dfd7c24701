import type { ActionData } from '../common/dispatch/ActionData';
import { CommonDispatcher, type Data } from '../common/dispatch/CommonDispatcher';
import { LifecycleActionTypes } from '../common/dispatch/lifecycle';
import '../common/dispatch/visits'; // ends visits before any store hears of it and lets a screen ask anew
import { EventEmitter } from '../core/eventEmitter';
import { type Held, held } from './held';

/** What a store does about each action that it hears; the data has the type that the action's senders are held to. */
export type ActionHandlers<A = ActionData> = { readonly [T in keyof A]?: (data: A[T]) => void };
/** Events that have the name and the data of an action. */
export type Relayed<T extends keyof ActionData> = Pick<ActionData, T>;

/** A store's own events, and the plain change that every store has. A store that sends data with it names its type. */
type WithChange<E> = E & { CHANGE_EVENT: unknown };
export type StoreChange<E> = { [N in keyof E]: { readonly event: N; readonly data: E[N] } }[keyof E];
/** Names of the actions whose data is fit for the event of the same name. */
type Relayable<E, A> = { [T in keyof E & keyof A]: A[T] extends E[T] ? T : never }[keyof E & keyof A] &
  string;

type Heard = { readonly type: string; readonly data: unknown };
const EVERY_EVENT = '*';

/**
 * The base of every store: state first, then the event. `E` gives the data of each of its events, `A` that of the
 * actions of its dispatcher. Screens draw with `useStore` and hear events with `listen`.
 *
 * `Unheard` names the events that no screen here hears: they are for other users of the framework, and `listen` does not
 * know them. Whoever starts to hear one takes it out of there.
 */
export abstract class Store<E = object, Unheard extends keyof E = never, A = ActionData> {
  /** The store's handler for each action type; other actions are ignored. */
  protected readonly handlers: ActionHandlers<A> = {};
  /** The names of the events, each under its own. It answers by name and cannot be listed. */
  readonly events = new Proxy({}, { get: (_, name) => name }) as { readonly [N in keyof WithChange<E>]: N };
  /** Exists for the compiler only: `listen` takes the types of the events from it. */
  declare readonly eventData: Omit<WithChange<E>, Unheard>;
  /** The token by which another listener of the dispatcher lets this store hear an action first: see `waitFor`. */
  readonly dispatchToken: string;

  readonly #emitter = new EventEmitter();
  readonly #followers = new Set<() => void>();
  readonly #held: { reset(): void }[] = [];
  #version = 0;

  constructor(dispatcher: { register(listener: (action: Heard) => void): string } = CommonDispatcher) {
    this.dispatchToken = dispatcher.register((action) => this.#hear(action));
    if (dispatcher === CommonDispatcher) return;
    CommonDispatcher.register((action) => {
      if (Object.hasOwn(LifecycleActionTypes, action.type)) this.#hear(action);
    });
  }

  #hear({ type, data }: Heard): void {
    if (type === 'USER_CHANGED') for (const state of this.#held) state.reset();
    if (!Object.hasOwn(this.handlers, type)) return;
    const version = this.#version;
    this.handlers[type as keyof A]?.(data as never);
    if (version === this.#version) this.changed();
  }

  /** Declares state of the signed-in user: a change to it redraws, and another user finds it as `empty` gives it. */
  protected hold<S extends object>(empty: () => S): Held<S> {
    const state = held(empty, () => this.changed());
    this.#held.push(state);
    return state;
  }
  /** Handlers that only pass their actions on, as events of the same name. */
  protected relay<T extends Relayable<E, A>>(...types: readonly T[]): Record<T, (data: unknown) => void> {
    const handlers = types.map((type) => [type, (data: unknown) => this.#emit(type, data)]);
    return Object.fromEntries(handlers);
  }
  /** Redraws without an event: for an operation that changes a held map or set in place. */
  protected changed(): void {
    this.#version++;
    for (const follower of [...this.#followers]) follower();
  }

  emit<N extends keyof E & string>(event: N, ...[data]: Data<E[N]>): void {
    this.#emit(event, data);
  }
  emitChange(): void {
    this.#emit('CHANGE_EVENT', undefined);
  }
  #emit(event: string, data: unknown): void {
    this.changed();
    this.#emitter.emit(event, data);
    this.#emitter.emit(EVERY_EVENT, { event, data });
  }

  /** Grows with every change, for `useStore`. */
  get version(): number {
    return this.#version;
  }
  /** Follows every change, with or without an event: what `useStore` is made of. */
  subscribe(listener: () => void): () => void {
    this.#followers.add(listener);
    return () => this.#followers.delete(listener);
  }
  /** Hears one event: what `listen` is made of. */
  addListener<N extends keyof WithChange<E> & string>(
    event: N,
    listener: (data: WithChange<E>[N]) => void,
  ): void {
    this.#emitter.on(event, listener);
  }
  removeListener(event: keyof WithChange<E> & string, listener: (data: never) => void): void {
    this.#emitter.removeListener(event, listener);
  }

  // This app uses nothing of what follows.
  emitChangeWithData(data: WithChange<E>['CHANGE_EVENT']): void {
    this.#emit('CHANGE_EVENT', data);
  }
  /** Hears every event with its name. It serves users of the framework that have no `listen`. */
  addChangeListener(listener: (change: StoreChange<WithChange<E>>) => void): void {
    this.#emitter.on(EVERY_EVENT, listener);
  }
  removeChangeListener(listener: (change: never) => void): void {
    this.#emitter.removeListener(EVERY_EVENT, listener);
  }
}
