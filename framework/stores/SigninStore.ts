import type { Data } from '../common/dispatch/CommonDispatcher';
import type { CrmUser } from '../common/records/session';
import { type ActionHandlers, type Relayed, Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    USER_NOT_SIGNED_IN_CONFIRMED: undefined;
    QR_SCAN_ERROR: undefined;
  }
}

/** The failure that SIGNIN_FAILED carries in place of a bare "401". */
export const WRONG_CREDENTIALS = 'Incorrect username or password';

export interface SignedInUser {
  readonly user: CrmUser;
  readonly authToken: string;
}

interface Events extends Relayed<'QR_SCAN_ERROR' | 'SIGNIN_TOGGLE_LOADING'> {
  SIGNIN_FAILED: string;
  USER_NOT_SIGNED_IN_CONFIRMED: undefined;
  SIGNIN_HAS_ALERT_MESSAGE: undefined;
}

type Unheard = 'QR_SCAN_ERROR' | 'SIGNIN_HAS_ALERT_MESSAGE' | 'SIGNIN_TOGGLE_LOADING';

class Signin extends Store<Events, Unheard> {
  readonly #state = this.hold(() => ({ current: null as SignedInUser | null, isSuccessful: false }));

  getCurrentUser(): SignedInUser | null {
    return this.#state.current;
  }
  isSignedIn(): boolean {
    return this.#state.current !== null;
  }

  protected override readonly handlers: ActionHandlers = {
    SIGNIN_DONE: ({ user, authToken }) => {
      this.#state.set({ current: { user, authToken }, isSuccessful: true });
      this.emitChange();
    },
    SIGNOUT_DONE: () => {
      this.#state.set({ current: null });
      this.emitChange();
    },
    SIGNIN_FAILED: ({ error }) =>
      this.#signedOut('SIGNIN_FAILED', error === '401' ? WRONG_CREDENTIALS : error),
    USER_NOT_SIGNED_IN_CONFIRMED: () => this.#signedOut('USER_NOT_SIGNED_IN_CONFIRMED'),
    SIGNIN_HAS_ALERT_MESSAGE: () => this.#signedOut('SIGNIN_HAS_ALERT_MESSAGE'),
    ...this.relay('QR_SCAN_ERROR', 'SIGNIN_TOGGLE_LOADING'),
  };

  #signedOut<N extends keyof Events>(event: N, ...data: Data<Events[N]>): void {
    this.#state.reset();
    this.emit(event, ...data);
  }

  // This app uses nothing of what follows.

  /** Whether the last attempt to sign in worked. Signing out does not change it. */
  isSuccessful(): boolean {
    return this.#state.isSuccessful;
  }
  /** The general text for a failed sign-in; the reason comes with SIGNIN_FAILED. */
  getErrorMessage(): string {
    return 'Login failed.';
  }
  /** Always false: USER_NOT_SIGNED_IN_CONFIRMED says when the check has ended. */
  getConfirmSignInStateDone(): boolean {
    return false;
  }
}
export const SigninStore = new Signin();
