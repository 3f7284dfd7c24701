import type { ActionData } from './ActionData';

export interface Action {
  readonly type: string;
  readonly data?: unknown;
}
export type Data<T> = T extends keyof ActionData
  ? ActionData[T] extends undefined
    ? []
    : [data: ActionData[T]]
  : [data?: unknown];
export type ActionListener = (action: Action) => void;

/** Hands actions to its listeners, one action at a time. */
export class ActionDispatcher {
  readonly #listeners: ActionListener[] = [];
  readonly #waiting: Action[] = [];
  #isDispatching = false;

  register(listener: ActionListener): void {
    this.#listeners.push(listener);
  }
  isDispatching(): boolean {
    return this.#isDispatching;
  }
  /** An action sent from inside a listener is handed on right after the running one. */
  send(action: Action): void {
    this.#waiting.push(action);
    if (this.#isDispatching) return;
    this.#isDispatching = true;
    try {
      for (let next = this.#waiting.shift(); next; next = this.#waiting.shift())
        for (const listener of this.#listeners) report(() => listener(next as Action));
    } finally {
      this.#isDispatching = false;
    }
  }
}

/** One failing listener must not keep an action from the others: its error surfaces as an uncaught one. */
function report(run: () => void): void {
  try {
    run();
  } catch (error) {
    setTimeout(() => {
      throw error;
    });
  }
}

/** Every listener hears every action, in the order of registration, before dispatch returns. */
export const CommonDispatcher = new ActionDispatcher();

/** Called during another dispatch, it is carried out right after that one. */
export function dispatch<T extends string>(type: T, ...[data]: Data<T>): void {
  CommonDispatcher.send({ type, data });
}
