import { sendWaitingRequests } from '../../api/upload/waitingRequests';
import { SettingsKeys } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import type { CrmUser, UserContext } from '../../common/records/session';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { environment } from '../../core/environment';
import { zelk } from '../../core/zelk';
import { QmListenerService } from '../../services/QmListenerService';
import { SettingsService } from '../../services/SettingsService';

export interface Session {
  readonly user: CrmUser;
  /** Value of the Authorization header. */
  readonly authToken: string;
  readonly userContext: UserContext;
}

/** Keeps the user for the next start. On a full device the user can work all the same. */
export async function keepUser({ user, userContext }: Omit<Session, 'authToken'>): Promise<void> {
  UserLocalStorage.userContext.set(userContext);
  UserLocalStorage.crmUser.set(user);
  await SettingsService.setLastUserContext(userContext).catch((error: unknown) =>
    LoggerUtils.error(`[signinDone - keepUser] The user is not kept: ${error}`),
  );
}

/** The first screen stands before anything more is loaded, asked and stored. */
const HEAD_START_MS = 1000;

export const isSignedIn = (): boolean => zelk.settings.peek(SettingsKeys.isLoggedIn) === '1';

/** Does that in a moment, unless the sign-in has ended by then. */
export function soonAfterSignIn(work: () => Promise<unknown>): void {
  const owner = zelk.auth.currentOwner();
  environment.schedule(() => {
    if (isSignedIn() && zelk.auth.currentOwner() === owner) void work();
  }, HEAD_START_MS);
}

/** No sync point may ever come for a new order that was saved and not queued when the app was killed. */
async function sendWhatWaits(): Promise<void> {
  try {
    const { sendWaitingCreations } = await import('../../api/newwork/waitingCreations');
    await sendWaitingCreations();
    await sendWaitingRequests();
  } catch (error) {
    LoggerUtils.logZelkError('[signinDone - what waits in no queue]', error);
  }
}

/** Lets the queues go on and tells everyone. */
export async function signinDone(session: Session): Promise<void> {
  // Before new outcomes come in, records learn of those that were missed.
  await QmListenerService.catchUp().catch((error: unknown) =>
    LoggerUtils.logZelkError('[signinDone - catchUp]', error),
  );
  await zelk.authenticatedRequests.unlockAuthenticatedRequests();
  dispatch('SIGNIN_DONE', session);
  soonAfterSignIn(sendWhatWaits);
}
