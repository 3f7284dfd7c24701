import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import type { EventEmitter } from '../../core/eventEmitter';

/** What a screen can follow: every store, and the model of a screen. */
export interface Followed {
  readonly version: number;
  subscribe(listener: () => void): () => void;
}

/** Draws again after every change of the store. `read` may build new records. */
export function useStore<S extends Followed, T>(store: S, read: (store: S) => T): T {
  const subscribe = useCallback((listener: () => void) => store.subscribe(listener), [store]);
  useSyncExternalStore(subscribe, () => store.version);
  return read(store);
}

/** Draws again only when the text that `read` gives is another one. */
export function useTextOf<S extends Followed>(store: S, read: (store: S) => string): string {
  const subscribe = useCallback((listener: () => void) => store.subscribe(listener), [store]);
  return useSyncExternalStore(subscribe, () => read(store));
}

/** State outside a store that a component can follow with `useStore`. */
export abstract class Followable implements Followed {
  readonly #listeners = new Set<() => void>();
  #version = 0;
  get version(): number {
    return this.#version;
  }
  subscribe(listener: () => void): () => void {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }
  protected changed(): void {
    this.#version++;
    for (const listener of [...this.#listeners]) listener();
  }
}

/** State and operations of a screen with much behaviour; its view only draws them. */
export abstract class ScreenModel extends Followable {
  /** The screen shows: listen and load. The function it gives ends that; start may follow again. */
  abstract start(): () => void;
}
/** One model as long as the screen shows. Another record is another screen: give the component a `key`. */
export function useModel<M extends ScreenModel>(create: () => M): M {
  const [model] = useState(create);
  useEffect(() => model.start(), [model]);
  return useStore(model, (same) => same);
}

type Listener = (data: never) => void;
interface Emitting {
  addListener(event: never, listener: Listener): unknown;
  removeListener(event: never, listener: Listener): unknown;
}
/** A store's events are known by name and data; those of the core's emitter are not. */
type ListenersOf<S> = S extends { readonly eventData: infer E }
  ? { readonly [N in keyof E]?: (data: E[N]) => void }
  : Readonly<Record<string, Listener>>;

/** Hears events of a store or of the core, by name. Gives the function that ends it: fits `useEffect`. */
export function listen<S extends { readonly eventData: object } | EventEmitter>(
  source: S,
  listeners: NoInfer<ListenersOf<S>>,
): () => void {
  const emitting = source as Emitting;
  const entries = Object.entries(listeners) as [event: never, listener: Listener][];
  for (const [event, listener] of entries) emitting.addListener(event, listener);
  return () => {
    for (const [event, listener] of entries) emitting.removeListener(event, listener);
  };
}
