import type { Actions } from './Actions';

/** One action of a dispatcher; testing its `type` narrows its `data`. */
export type Action<A = Actions> = { [T in keyof A]: { readonly type: T; readonly data: A[T] } }[keyof A];
/** The arguments after the name of an action or event: its data, which may be left out where it can be undefined. */
export type Data<D> = undefined extends D ? [data?: D] : [data: D];
export type ActionListener<A = Actions> = (action: Action<A>) => void;

/** Hands actions to its listeners, one action at a time. `A` gives the data of each action type. */
export class ActionDispatcher<A> {
  readonly #listeners: ActionListener<A>[] = [];
  readonly #waiting: Action<A>[] = [];
  #isDispatching = false;

  register(listener: ActionListener<A>): void {
    this.#listeners.push(listener);
  }
  isDispatching(): boolean {
    return this.#isDispatching;
  }
  /** An action sent from inside a listener is handed on right after the running one. */
  dispatch<T extends keyof A>(type: T, ...[data]: Data<A[T]>): void {
    this.#waiting.push({ type, data } as Action<A>);
    if (this.#isDispatching) return;
    this.#isDispatching = true;
    try {
      for (let next = this.#waiting.shift(); next; next = this.#waiting.shift()) this.#handOn(next);
    } finally {
      this.#isDispatching = false;
    }
  }

  /** One failing listener must not keep an action from the others: its error surfaces as an uncaught one. */
  #handOn(action: Action<A>): void {
    for (const listener of this.#listeners) {
      try {
        listener(action);
      } catch (error) {
        setTimeout(() => {
          throw error;
        });
      }
    }
  }
}

/** Every listener hears every action, in the order of registration, before dispatch returns. */
export const CommonDispatcher = new ActionDispatcher<Actions>();

/** Sends an action to the framework's stores. Called during another dispatch, it is carried out right after that one. */
export function dispatch<T extends keyof Actions>(type: T, ...data: Data<Actions[T]>): void {
  CommonDispatcher.dispatch(type, ...data);
}
