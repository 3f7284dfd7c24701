import { withTimeout } from '../../api/withTimeout';
import { SettingsKeys } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { ZelkUtils } from '../../common/device/ZelkUtils';
import type { UserContext } from '../../common/records/session';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { RequestError } from '../../core/errors';
import { zelk } from '../../core/zelk';
import { CrmUserService } from '../../services/CrmUserService';
import { SettingsService } from '../../services/SettingsService';
import { checkEdition, INCOMPATIBLE } from './edition';
import type { Session } from './signinDone';

/** Nobody waits longer for a server before the day's work begins. */
const PATIENCE_MS = 5_000;

/** The sign-in of the last time. undefined: there is none, or no data to work with yet. */
export async function keptSignIn(): Promise<Session | undefined> {
  const { settings, staticData } = zelk;
  const isSignedIn = settings.peek(SettingsKeys.isLoggedIn) === '1';
  const authToken = UserLocalStorage.authToken.get();
  const crmUserId = settings.peek(SettingsKeys.lastCrmUserID);
  if (!isSignedIn || !authToken || !crmUserId || !(await staticData.lastUpdate())) return undefined;

  const stored = UserLocalStorage.crmUser.get();
  const user = stored?.PrimaryKey === crmUserId ? stored : await CrmUserService.getCrmUser(crmUserId);
  const userContext: UserContext = (await SettingsService.getLastUserContext()) ?? {
    User: crmUserId,
    LoginName: user.LoginName,
    UserLanguage: user.LanguageID,
  };
  return { user, authToken, userContext };
}

/** As the server sees it now. Rejects only when it refuses; without an answer everything stays as it was. */
export async function renewed(kept: Session): Promise<Session> {
  if (!ZelkUtils.isOnline()) return kept;
  try {
    return await withTimeout(askServer(kept), PATIENCE_MS, 'The check of the sign-in');
  } catch (error) {
    if (error instanceof RequestError && isFinal(error)) throw error;
    LoggerUtils.logZelkError('[keptSignIn - renewed] The server does not answer, the sign-in stays:', error);
    return { ...kept, authToken: currentToken(kept) };
  }
}

const isFinal = ({ status, message }: RequestError): boolean =>
  status === 401 || status === 403 || message === INCOMPATIBLE;

/** The gateway may have given a new one for the first request. */
const currentToken = ({ authToken }: Session): string => UserLocalStorage.authToken.get() ?? authToken;

async function askServer(kept: Session): Promise<Session> {
  const endpointUrl = await SettingsService.getEndpointUrl();
  const { LoginName } = kept.user;
  const userContext = await CrmUserService.getCrmUserContext(LoginName, kept.authToken, endpointUrl);
  const authToken = currentToken(kept);
  await checkEdition(authToken);
  return { user: await CrmUserService.getCrmUser(userContext.User), authToken, userContext };
}
