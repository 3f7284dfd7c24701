import { type Action, CommonDispatcher } from '../common/dispatch/CommonDispatcher';
import { EventEmitter } from '../core/eventEmitter';

export interface StoreChange {
  readonly event: string;
  readonly data?: unknown;
}
const CHANGE = 'STORE_CHANGED';

/** The base of every store: state first, then the event. Named events come from the emitter. */
export abstract class Store extends EventEmitter {
  /** By action type; what is not there is ignored. */
  protected readonly handlers: Readonly<Record<string, (data: never) => void>> = {};
  readonly #followers = new Set<() => void>();
  #version = 0;

  constructor(dispatcher: { register(listener: (action: Action) => void): void } = CommonDispatcher) {
    super();
    dispatcher.register(({ type, data }) => {
      if (Object.hasOwn(this.handlers, type)) this.handlers[type]?.(data as never);
    });
  }

  /** Grows with every event, for `useStore`. */
  get version(): number {
    return this.#version;
  }
  addChangeListener(listener: (change: StoreChange) => void): void {
    this.on(CHANGE, listener);
  }
  removeChangeListener(listener: (change: StoreChange) => void): void {
    this.removeListener(CHANGE, listener);
  }
  emitChange(change?: StoreChange): void {
    this.emit(CHANGE, change);
  }
  override emit(name: string, ...args: unknown[]): boolean {
    this.#version++;
    const heard = super.emit(name, ...args);
    for (const follower of [...this.#followers]) follower();
    return heard;
  }
  /** After every event, named ones too: for `useStore`. */
  subscribe(listener: () => void): () => void {
    this.#followers.add(listener);
    return () => this.#followers.delete(listener);
  }
}
