import { SettingsKeys } from '../../common/constants';
import { DateUtils } from '../../common/dates/DateUtils';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { PluginUtils } from '../../common/device/PluginUtils';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { hasTexts } from '../../common/facts/texts';
import type { CrmUser, UserContext } from '../../common/records/session';
import { StringTableForPrefetchLocalStorage } from '../../common/storage/StringTableForPrefetchLocalStorage';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { RequestError } from '../../core/errors';
import { zelk } from '../../core/zelk';
import { CrmUserService } from '../../services/CrmUserService';
import type { GatewayTokens } from '../../services/gateway/codeGrant';
import { SettingsService } from '../../services/SettingsService';
import { StringTableService } from '../../services/StringTableService';
import { checkEdition } from './edition';
import { handOver } from './handOver';
import { keepUser, signinDone } from './signinDone';

const IOS_PATIENCE_MS = 15_000;

export interface Credentials {
  /** The user's name as it was typed, or as the gateway knows it. */
  readonly loginName: string;
  /** Value of the Authorization header. */
  readonly authToken: string;
  readonly endpointUrl: string;
  /** The user for whom a developer makes requests. */
  readonly runAs?: string;
  /** The tokens of a sign-in at the gateway. */
  readonly tokens?: GatewayTokens;
}

function runAs(name: string | undefined): void {
  UserLocalStorage.setShouldImpersonateUser(name !== undefined);
  if (name !== undefined) UserLocalStorage.setImpersonatedUser(name);
}

async function storeCredentials({ authToken, tokens, ...credentials }: Credentials): Promise<void> {
  runAs(credentials.runAs);
  UserLocalStorage.setloggedIn(false); // `handOver` has dropped the token of Office 365
  await UserLocalStorage.authToken.set(tokens ? null : authToken); // the gateway's lie in a place of their own
  await SettingsService.setIsORREXAPI(tokens !== undefined);
  await SettingsService.setApplicationConnectionType(tokens ? 'ORREXAPI' : '');
  if (!tokens) return;
  const { tokenType, accessToken, expiryTime, refreshToken, clientSecret } = tokens;
  await zelk.auth.oauth2.setTokens(tokenType, accessToken, expiryTime, refreshToken, clientSecret);
  await SettingsService.setOrrexApiLastAuthorizationDateTime(DateUtils.nowToEpochTime());
}

/** Asked once the server has said who signs in. False: he doesn't want to, after all. */
export type Confirmation = (userContext: UserContext) => Promise<boolean>;

/**
 * Signs in with credentials that nobody has tried yet. Whatever is on the device stays as it is until the server has
 * accepted them and the user has confirmed it. Rejects with a `RequestError`.
 */
export async function newSignIn(credentials: Credentials, isConfirmed: Confirmation): Promise<void> {
  const { loginName, authToken, endpointUrl } = credentials;
  await SettingsService.setTavrinCoreHeader(true);
  runAs(credentials.runAs);
  const patience = PluginUtils.isIos() ? IOS_PATIENCE_MS : undefined;
  const userContext = await CrmUserService.getCrmUserContext(loginName, authToken, endpointUrl, patience);
  await checkEdition(authToken);
  if (!(await isConfirmed(userContext))) return;

  // The gateway may know the user by another name than the server does.
  const knownName = credentials.tokens ? userContext.LoginName : loginName;
  const isOtherUser = await handOver({
    crmUserId: userContext.User,
    loginName: knownName,
    endpointUrl,
    isByGateway: credentials.tokens !== undefined,
  });
  if (isOtherUser && credentials.tokens) await LoggerUtils.clearLogFile();
  await storeCredentials(credentials);
  globalThis.document?.dispatchEvent(new Event('checkForUpdatedBrandingParameters'));

  const user = await readUser(userContext, credentials);
  await keepFirstTexts(credentials.tokens ? userContext.UserLanguage : user.LanguageID);
  await zelk.settings.set(SettingsKeys.lastCrmUserID, userContext.User);
  await zelk.settings.set(SettingsKeys.isLoggedIn, '1');
  await keepUser({ user, userContext });
  await signinDone({ user, authToken, userContext });
}

/** Reads the user's record. A sign-in by password that fails here says only that it has failed; the log has the cause. */
async function readUser({ User }: UserContext, credentials: Credentials): Promise<CrmUser> {
  try {
    return await CrmUserService.getCrmUser(User);
  } catch (error) {
    const isByPassword = !credentials.tokens && credentials.runAs === undefined;
    throw isByPassword ? new RequestError('Login failed.') : error;
  }
}

/** Takes the texts that serve until the base data brings them. English does for a start when they cannot be had. */
async function keepFirstTexts(languageId: string): Promise<void> {
  if (hasTexts()) return;
  try {
    const stringTable = await StringTableService.getStringTableFromAPI(languageId);
    StringTableForPrefetchLocalStorage.saveStringTable(stringTable);
    dispatch('FETCH_STRING_TABLE_DONE', { stringTable });
  } catch (error) {
    LoggerUtils.logZelkError('[newSignIn - keepFirstTexts]', error);
  }
}
