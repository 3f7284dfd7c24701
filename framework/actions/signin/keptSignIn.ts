import { SettingsKeys } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { ZelkUtils } from '../../common/device/ZelkUtils';
import type { UserContext } from '../../common/records/session';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { messageOf } from '../../core/messageOf';
import { zelk } from '../../core/zelk';
import { CrmUserService } from '../../services/CrmUserService';
import { confirmSignIn } from '../../services/executor/confirmSignIn';
import { currentAuthorization } from '../../services/executor/tokenRefresh';
import { SettingsService } from '../../services/SettingsService';
import { isSignedIn, keepUser, type Session, soonAfterSignIn } from './signinDone';

/** The sign-in of the last time. undefined: there is none, or its first download has never been completed. */
export async function keptSignIn(): Promise<Session | undefined> {
  const { settings } = zelk;
  const authToken = currentAuthorization();
  const crmUserId = settings.peek(SettingsKeys.lastCrmUserID);
  // Not the data itself: after a rebuild of the database it comes anew without another sign-in.
  const hasHadData = Boolean(settings.peek(SettingsKeys.lastQuilletLoginName));
  if (!isSignedIn() || !authToken || !crmUserId || !hasHadData) return undefined;

  const stored = UserLocalStorage.crmUser.get();
  const user = stored?.PrimaryKey === crmUserId ? stored : await CrmUserService.getCrmUser(crmUserId);
  const userContext: UserContext = (await SettingsService.getLastUserContext()) ?? {
    User: crmUserId,
    LoginName: user.LoginName,
    UserLanguage: user.LanguageID,
  };
  return { user, authToken, userContext };
}

/** Asks the server while the user works already. What it knows better counts from the next start on. */
async function renewUser(): Promise<void> {
  if (!ZelkUtils.isOnline()) return;
  const owner = zelk.auth.currentOwner();
  const word = await confirmSignIn();
  if (word.is !== 'ACCEPTED') return;
  try {
    const renewed = {
      ...UserLocalStorage.crmUser.get(),
      ...(await CrmUserService.getCrmUser(word.context.User)),
    };
    if (zelk.auth.currentOwner() === owner) await keepUser({ user: renewed, userContext: word.context });
  } catch (error) {
    LoggerUtils.info(`[keptSignIn - renewUser] ${messageOf(error)}`);
  }
}

/** Has the server confirm a kept sign-in. */
export const confirmSignInSoon = (): void => soonAfterSignIn(renewUser);
