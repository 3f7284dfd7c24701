import { LoggerUtils } from '../../common/device/LoggerUtils';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import type { CrmUser, UserContext } from '../../common/records/session';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { zelk } from '../../core/zelk';
import { SettingsService } from '../../services/SettingsService';

export interface Session {
  readonly user: CrmUser;
  /** Value of the Authorization header. */
  readonly authToken: string;
  readonly userContext: UserContext;
}

/**
 * Keeps the sign-in for the next start, lets the queues go on and tells everyone. On a full device the user can work
 * all the same.
 */
export async function signinDone({ user, authToken, userContext }: Session): Promise<void> {
  UserLocalStorage.userContext.set(userContext);
  UserLocalStorage.crmUser.set(user);
  UserLocalStorage.loggedIn.set('false');
  const stored = await Promise.allSettled([
    UserLocalStorage.authToken.set(authToken),
    UserLocalStorage.office365Authentication.set(null),
    SettingsService.setLastUserContext(userContext),
  ]);
  for (const one of stored)
    if (one.status === 'rejected') LoggerUtils.error(`[signinDone] The sign-in is not kept: ${one.reason}`);
  await zelk.authenticatedRequests.unlockAuthenticatedRequests();
  dispatch('SIGNIN_DONE', { user, authToken, userContext });
}
