type Handler = (...args: never[]) => void;

/** Named events; handlers run in the order in which they were added. */
export class EventEmitter {
  readonly #handlers = new Map<string, readonly Handler[]>();

  on(name: string, handler: Handler): this {
    this.#handlers.set(name, [...(this.#handlers.get(name) ?? []), handler]);
    return this;
  }
  addListener(name: string, handler: Handler): this {
    return this.on(name, handler);
  }
  /** Takes one registration of the handler back. */
  removeListener(name: string, handler: Handler): this {
    const handlers = this.#handlers.get(name) ?? [];
    const at = handlers.lastIndexOf(handler);
    if (at >= 0) this.#handlers.set(name, handlers.toSpliced(at, 1));
    return this;
  }
  /** Calls all who listened when it began; an error of one is thrown when the others have heard too. */
  emit(name: string, ...args: unknown[]): boolean {
    const handlers = this.#handlers.get(name) ?? [];
    const errors: unknown[] = [];
    for (const handler of handlers) {
      try {
        handler(...(args as never[]));
      } catch (error) {
        errors.push(error);
      }
    }
    if (errors.length) throw errors[0];
    return handlers.length > 0;
  }

  // This app uses nothing of what follows.
  once(name: string, handler: Handler): this {
    const first = (...args: never[]): void => {
      this.removeListener(name, first);
      handler(...args);
    };
    return this.on(name, first);
  }
}

/** The framework's one emitter: network state, outcomes of the queues, progress of base data. */
export const eventEmitter = new EventEmitter();
