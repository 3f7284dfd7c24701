import type { Actions } from './Actions';

/** One action of a dispatcher; testing its `type` narrows its `data`. */
export type Action<A = Actions> = { [T in keyof A]: { readonly type: T; readonly data: A[T] } }[keyof A];
/** The arguments after the name of an action or event: its data, which may be left out where it can be undefined. */
export type Data<D> = undefined extends D ? [data?: D] : [data: D];
export type ActionListener<A = Actions> = (action: Action<A>) => void;

/** Hands actions to its listeners, one action at a time. `A` gives the data of each action type. */
export class ActionDispatcher<A> {
  readonly #listeners = new Map<string, ActionListener<A>>();
  readonly #waiting: Action<A>[] = [];
  #isDispatching = false;
  /** The action that is being handed on, and how far each listener has come with it. */
  #round: { action: Action<A>; reached: Map<string, 'running' | 'done'> } | undefined;

  /** Gives the token by which other listeners can wait for this one. */
  register(listener: ActionListener<A>): string {
    const token = `ID_${this.#listeners.size + 1}`;
    this.#listeners.set(token, listener);
    return token;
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

  #handOn(action: Action<A>): void {
    this.#round = { action, reached: new Map() };
    for (const token of this.#listeners.keys()) this.#call(token);
    this.#round = undefined;
  }

  /** Calls a listener once a round. Its error surfaces as an uncaught one, so that the others still hear the action. */
  #call(token: string): void {
    if (!this.#round || this.#round.reached.has(token)) return;
    const { action, reached } = this.#round;
    reached.set(token, 'running');
    try {
      this.#listeners.get(token)?.(action);
    } catch (error) {
      setTimeout(() => {
        throw error;
      });
    }
    reached.set(token, 'done');
  }

  // This app uses nothing of what follows.

  /** Called inside a listener, it lets the listeners of these tokens hear the running action first. */
  waitFor(tokens: readonly string[]): void {
    if (!this.#round) throw new Error('waitFor must be called while an action is dispatched');
    for (const token of tokens) {
      if (!this.#listeners.has(token)) throw new Error(`No listener has the token ${token}`);
      if (this.#round.reached.get(token) === 'running')
        throw new Error(`Listeners wait for each other at ${token}`);
      this.#call(token);
    }
  }
  isDispatching(): boolean {
    return this.#isDispatching;
  }
}

/** Every listener hears every action, in the order of registration, before dispatch returns. */
export const CommonDispatcher = new ActionDispatcher<Actions>();

/** Sends an action to the framework's stores. Called during another dispatch, it is carried out right after that one. */
export function dispatch<T extends keyof Actions>(type: T, ...data: Data<Actions[T]>): void {
  CommonDispatcher.dispatch(type, ...data);
}
