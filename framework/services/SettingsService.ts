import { SecretKeys, SettingsKeys, UserStatus } from '../common/constants';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { PluginUtils } from '../common/device/PluginUtils';
import type { UserContext } from '../common/records/session';
import { storedSecret } from '../common/storage/SecretStore';
import { UserLocalStorage } from '../common/storage/UserLocalStorage';
import { zelk } from '../core/zelk';
import { queuedAccessToken } from './entities/accessToken';

const { settings, auth, authenticatedRequests } = zelk;

/** Makes the getter of a setting; what is not stored reads as ''. */
const reader = (key: SettingsKeys) => (): Promise<string> => settings.get(key).catch(() => '');
const writer = (key: SettingsKeys) => (value: string) => settings.set(key, value);
const numberWriter = (key: SettingsKeys) => (value: number) => settings.set(key, String(value));

/** Makes the getter of a switch; it gives undefined while the switch has never been set. */
const switchReader = (key: SettingsKeys) => async (): Promise<boolean | undefined> => {
  const value = await reader(key)();
  return value === '' ? undefined : value.toUpperCase() === 'TRUE';
};
const switchWriter = (key: SettingsKeys) => (isOn: boolean) => settings.set(key, isOn ? 'TRUE' : 'FALSE');

const clientSecret = storedSecret(SecretKeys.orrexApiClientSecret);
const clientSecretToken = storedSecret(SecretKeys.orrexApiClientSecretToken);
const refreshToken = storedSecret(SecretKeys.orrexApiRefreshToken);

/** A cookie that stays is no reason to keep the user signed in. */
const clearCookies = (): Promise<void> =>
  PluginUtils.clearCookies().then(
    () => LoggerUtils.debug('Cookies cleared!'),
    (error: unknown) => LoggerUtils.logZelkError('[SettingsService - setUserToSignOut] Cookies stay:', error),
  );

/** The settings that are emptied when a user signs out: they come anew with the next sign-in. */
const DOCUMENT_SERVER_AND_GATEWAY_KEYS = [
  SettingsKeys.guvEndpointUrl,
  SettingsKeys.orrexApiUrl,
  SettingsKeys.orrexApiClientId,
  SettingsKeys.orrexApiRedirectURL,
  SettingsKeys.orrexApiAuthorizationServer,
  SettingsKeys.connectAuthorize,
  SettingsKeys.connectToken,
  SettingsKeys.kabroConnectionType,
  SettingsKeys.appConnectionType,
  SettingsKeys.orrexApiLastAuthorizationDateTime,
] as const;

/** What the device remembers about servers, users and the switches of the server. Secrets lie in the protected store. */
export const SettingsService = {
  getEndpointUrl: reader(SettingsKeys.endpointUrlDbKey),
  setEndpointUrl: writer(SettingsKeys.endpointUrlDbKey),
  setEndpointUrlBasic: writer(SettingsKeys.endpointUrlBasic),
  setEndpointUrlORREXAPI: writer(SettingsKeys.endpointUrlORREXAPI),
  getLastEndpointUrl: reader(SettingsKeys.lastEndpointUrlDbKey),
  setLastEndpointUrl: writer(SettingsKeys.lastEndpointUrlDbKey),
  /** The endpoint in use becomes that of the last user. */
  async setLastUserEndpointUrl(): Promise<void> {
    await SettingsService.setLastEndpointUrl(await SettingsService.getEndpointUrl());
  },

  setLastUser: writer(SettingsKeys.lastLoginUserName),
  /** Gives null when the last user has signed out. */
  async getLastUserContext(): Promise<UserContext | null> {
    try {
      const context = JSON.parse(await settings.get(SettingsKeys.lastUserContext)) as UserContext | null;
      return context?.LoginName ? context : null;
    } catch {
      return null;
    }
  },
  setLastUserContext: (context: UserContext | null): Promise<void> =>
    settings.set(SettingsKeys.lastUserContext, JSON.stringify(context ?? {})),

  /** Says whether requests go through the gateway. */
  getIsORREXAPI: switchReader(SettingsKeys.isORREXAPI),
  setIsORREXAPI: switchWriter(SettingsKeys.isORREXAPI),
  getTavrinCoreHeader: switchReader(SettingsKeys.setTavrinCoreHeader),
  setTavrinCoreHeader: switchWriter(SettingsKeys.setTavrinCoreHeader),
  setIsOnPremParameter: switchWriter(SettingsKeys.isOnPrem),
  setApplicationConnectionType: writer(SettingsKeys.appConnectionType),

  /** How the document server is reached: "Basic", "ORREXAPI" or "". */
  getConnectionType: reader(SettingsKeys.kabroConnectionType),
  setConnectionType: writer(SettingsKeys.kabroConnectionType),
  getGuvUrl: reader(SettingsKeys.guvEndpointUrl),
  setGuvUrl: writer(SettingsKeys.guvEndpointUrl),

  getOrrexApiUrl: reader(SettingsKeys.orrexApiUrl),
  setOrrexApiUrl: writer(SettingsKeys.orrexApiUrl),
  getOrrexApiClientId: reader(SettingsKeys.orrexApiClientId),
  setOrrexApiClientId: writer(SettingsKeys.orrexApiClientId),
  setORREXApiClientSecret: clientSecret.set,
  setORREXApiClientSecretToken: clientSecretToken.set,
  getOrrexApiRedirectURL: reader(SettingsKeys.orrexApiRedirectURL),
  setOrrexApiRedirectURL: writer(SettingsKeys.orrexApiRedirectURL),
  getOrrexApiAuthorizationServer: reader(SettingsKeys.orrexApiAuthorizationServer),
  setOrrexApiAuthorizationServer: writer(SettingsKeys.orrexApiAuthorizationServer),
  getOrrexApiConnectAuthorize: reader(SettingsKeys.connectAuthorize),
  setOrrexApiConnectAuthorize: writer(SettingsKeys.connectAuthorize),
  getOrrexApiConnectToken: reader(SettingsKeys.connectToken),
  setOrrexApiConnectToken: writer(SettingsKeys.connectToken),
  getOrrexApiTenantID: reader(SettingsKeys.orrexApiTenantID),
  setOrrexApiTenantID: writer(SettingsKeys.orrexApiTenantID),
  /** Stores the lifetime of the last access token, in seconds. */
  setOrrexApiExpiresInToken: numberWriter(SettingsKeys.orrexApiExpiresInToken),
  /** Stores when the last token was given, in epoch ms. */
  setOrrexApiLastAuthorizationDateTime: numberWriter(SettingsKeys.orrexApiLastAuthorizationDateTime),

  /** Takes the interval in ms; the server's own setting counts seconds. */
  setTransactionPollingRetryInterval: numberWriter(SettingsKeys.transactionPollRetryInterval),

  getTechnicianSignatureMandatory: reader(SettingsKeys.techniciansignaturemandatory),
  getCustomerSignatureMandatory: reader(SettingsKeys.customersignaturemandatory),
  getHideDatePickerOnStatusChange: reader(SettingsKeys.hidedatepickeronstatuschange),
  getCustomerSignatureMultipleEnabled: reader(SettingsKeys.repstosignoffmultipletimes),
  getTechnicianSignatureMultipleEnabled: reader(SettingsKeys.techtosignoffmultipletimes),

  getHUXDateRange: reader(SettingsKeys.huxDateRange),
  getSelectedStartMenuDownloads: reader(SettingsKeys.huxSelectedStartMenuDownloads),
  async clearDownloadSettings(): Promise<void> {
    await Promise.all([
      settings.set(SettingsKeys.huxDateRange, ''),
      settings.set(SettingsKeys.huxSelectedStartMenuDownloads, ''),
    ]);
  },

  getSettingsAndSetToEmptyIfError: (key: SettingsKeys): Promise<string> => reader(key)(),
  /** Gives the values in the order of the keys, and null for what is not stored. */
  getSettings: (keys: readonly SettingsKeys[]): Promise<(string | null)[]> =>
    Promise.all(keys.map((key) => settings.get(key).catch(() => null))),

  /** Compares with the user whose base data is on the device, then with the one who signed in last. */
  async getUserStatus(userName: string): Promise<UserStatus> {
    const isSame = (other: string): boolean => other.toUpperCase() === userName.toUpperCase();
    const owner = await reader(SettingsKeys.lastQuilletLoginName)();
    if (!owner) return UserStatus.isFirstTimeUser;
    const isKnown = isSame(owner) || isSame(await reader(SettingsKeys.lastLoginUserName)());
    return isKnown ? UserStatus.isSameUser : UserStatus.isDifferentUser;
  },

  /** Ends the sign-in: nothing that needs a signed-in user leaves the device from now on. Queued changes stay. */
  async setUserToSignOut(keepsEndpoint = false): Promise<void> {
    await Promise.all([
      UserLocalStorage.authToken.set(null),
      queuedAccessToken.set(null),
      clearCookies(),
      authenticatedRequests.lockAuthenticatedRequests(),
      settings.set(SettingsKeys.isLoggedIn, '0'),
      SettingsService.clearKABROSettings(),
      SettingsService.setLastUserContext(null),
      keepsEndpoint ? undefined : SettingsService.setLastUserEndpointUrl(),
    ]);
  },

  /** Forgets how the document server and the gateway are reached, with all their tokens. */
  async clearKABROSettings(): Promise<void> {
    auth.oauth2.clearAuthTokens();
    await Promise.all([
      UserLocalStorage.orrexApiClientSecretToken.set(null),
      UserLocalStorage.guvSettings.set(null),
      clientSecretToken.set(null),
      ...DOCUMENT_SERVER_AND_GATEWAY_KEYS.map((key) => settings.set(key, '')),
      SettingsService.setOrrexApiExpiresInToken(0),
    ]);
  },

  // This app uses nothing of what follows.
  getIsOnPremParameter: switchReader(SettingsKeys.isOnPrem),
  /** Says how the user signed in: "ORREXAPI" at the gateway, else "". */
  getApplicationConnectionType: reader(SettingsKeys.appConnectionType),
  getOrrexApiRefreshToken: async (): Promise<string> => refreshToken.get() ?? '',
  setOrrexApiRefreshToken: refreshToken.set,
};
