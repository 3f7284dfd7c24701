import { ActionDispatcher, type Data } from './CommonDispatcher';
import { askedIn } from './visits';

/**
 * Has listeners of its own and hands them each action a tick later, in order, never within the call. The next user hears
 * nothing of the last one's actions.
 */
export class DeferredDispatcher<A> extends ActionDispatcher<A> {
  override dispatch<T extends keyof A>(type: T, ...data: Data<A[T]>): void {
    const isStillThere = askedIn('user');
    setTimeout(() => {
      if (isStillThere()) super.dispatch(type, ...data);
    }, 1);
  }
}
