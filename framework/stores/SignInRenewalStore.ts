import { type ActionHandlers, Store } from './Store';

/**
 * Whether the user has to sign in again to reach the server, though nobody can say for certain that his sign-in has ended.
 * He goes on with what is kept, for as long as he likes.
 */
class SignInRenewal extends Store {
  readonly #state = this.hold(() => ({ isDue: false }));

  isDue(): boolean {
    return this.#state.isDue;
  }

  protected override readonly handlers: ActionHandlers = {
    SIGN_IN_LAPSED: () => this.#note(true),
    SIGN_IN_RENEWED: () => this.#note(false),
    SIGNIN_DONE: () => this.#note(false),
    SIGNOUT_DONE: () => this.#note(false),
  };

  #note(isDue: boolean): void {
    if (this.#state.isDue === isDue) return;
    this.#state.set({ isDue });
    this.emitChange();
  }
}
export const SignInRenewalStore = new SignInRenewal();
