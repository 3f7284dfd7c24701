import { keySet } from '../common/constants';
import type { CrmUser } from '../common/records/session';
import { type ActionHandlers, relay } from './handlers';
import { Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    USER_NOT_SIGNED_IN_CONFIRMED: undefined;
    QR_SCAN_ERROR: undefined;
  }
}

export interface SignedInUser {
  readonly user: CrmUser;
  readonly authToken: string;
}

class Signin extends Store {
  readonly events = keySet('SIGNIN_FAILED', 'USER_NOT_SIGNED_IN_CONFIRMED', 'SIGNIN_HAS_ALERT_MESSAGE');
  #current: SignedInUser | null = null;

  getCurrentUser(): SignedInUser | null {
    return this.#current;
  }
  isSignedIn(): boolean {
    return this.#current !== null;
  }

  protected override readonly handlers: ActionHandlers = {
    SIGNIN_DONE: ({ user, authToken }) => {
      this.#current = { user, authToken };
      this.emitChange();
    },
    SIGNOUT_DONE: () => {
      this.#current = null;
      this.emitChange();
    },
    SIGNIN_FAILED: ({ error }) => this.#signedOut('SIGNIN_FAILED', error),
    USER_NOT_SIGNED_IN_CONFIRMED: () => this.#signedOut('USER_NOT_SIGNED_IN_CONFIRMED'),
    SIGNIN_HAS_ALERT_MESSAGE: () => this.#signedOut('SIGNIN_HAS_ALERT_MESSAGE'),
    ...relay(this, 'QR_SCAN_ERROR', 'SIGNIN_TOGGLE_LOADING'),
  };

  #signedOut(event: keyof typeof this.events, ...details: unknown[]): void {
    this.#current = null;
    this.emit(event, ...details);
  }
}
export const SigninStore = new Signin();
