import { ActionDispatcher, type Data } from './CommonDispatcher';

/** Has listeners of its own and hands them each action a tick later, in order, never within the call. */
export class DeferredDispatcher<A> extends ActionDispatcher<A> {
  override dispatch<T extends keyof A>(type: T, ...data: Data<A[T]>): void {
    setTimeout(() => super.dispatch(type, ...data), 1);
  }
}
