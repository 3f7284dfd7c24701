import { ActionDispatcher, type ActionListener, type Data } from './CommonDispatcher';

/** Has listeners of its own and hands them each action a tick later, in order, never within the call. */
export class DeferredDispatcher {
  readonly #dispatcher = new ActionDispatcher();

  register(listener: ActionListener): void {
    this.#dispatcher.register(listener);
  }
  isDispatching(): boolean {
    return this.#dispatcher.isDispatching();
  }
  dispatch<T extends string>(type: T, ...[data]: Data<T>): void {
    setTimeout(() => this.#dispatcher.send({ type, data }), 1);
  }
}
