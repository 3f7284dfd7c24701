import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import type { EventEmitter } from '../../core/eventEmitter';
import { Store, type StoreChange } from '../../stores/Store';

/** What a screen can follow: every store, and the model of a screen. */
export interface Followed {
  readonly version: number;
  subscribe(listener: () => void): () => void;
}

/** Draws again after every event of the store. `read` may build new records. */
export function useStore<S extends Followed, T>(store: S, read: (store: S) => T): T {
  const subscribe = useCallback((listener: () => void) => store.subscribe(listener), [store]);
  useSyncExternalStore(subscribe, () => store.version);
  return read(store);
}

/** State and operations of a screen with much behaviour; its view only draws them. */
export abstract class ScreenModel implements Followed {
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
  /** The screen shows: listen and load. The function it gives ends that; start may follow again. */
  abstract start(): () => void;
}
/** One model as long as the screen shows. Another record is another screen: give the component a `key`. */
export function useModel<M extends ScreenModel>(create: () => M): M {
  const [model] = useState(create);
  useEffect(() => model.start(), [model]);
  return useStore(model, (same) => same);
}
/** Hears events by name, be they named ones or a store's change records. Gives the function that ends it: fits `useEffect`. */
export function listen(
  source: EventEmitter,
  handlers: Readonly<Record<string, (data: never) => void>>,
): () => void {
  const onChange = (change?: StoreChange) => change && handlers[change.event]?.(change.data as never);
  for (const [name, handler] of Object.entries(handlers)) source.on(name, handler);
  if (source instanceof Store) source.addChangeListener(onChange);
  return () => {
    for (const [name, handler] of Object.entries(handlers)) source.removeListener(name, handler);
    if (source instanceof Store) source.removeChangeListener(onChange);
  };
}
