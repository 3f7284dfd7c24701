import { OrrexApiConstants } from '../common/constants';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { OrrexApiSettings } from '../common/records/session';
import { UserLocalStorage } from '../common/storage/UserLocalStorage';
import type { RequestError } from '../core/errors';
import { zelk } from '../core/zelk';
import { askForTokens, type GatewayTokens } from './gateway/codeGrant';
import { SettingsService } from './SettingsService';

type Gateway = Omit<OrrexApiSettings, 'endpointUrl'>;
const NO_GATEWAY: Gateway = {
  orrexApiUrl: '',
  orrexApiClientId: '',
  orrexApiRedirectURL: '',
  orrexApiAuthorizationServer: '',
  connectAuthorize: '',
  connectToken: '',
  tenantID: '',
};
const { oauth2 } = zelk.auth;

async function store(gateway: Gateway): Promise<void> {
  await Promise.all([
    UserLocalStorage.orrexApiClientSecretToken.set(gateway.orrexApiClientSecret),
    SettingsService.setORREXApiClientSecretToken(gateway.orrexApiClientSecret),
    SettingsService.setOrrexApiUrl(gateway.orrexApiUrl),
    SettingsService.setOrrexApiClientId(gateway.orrexApiClientId),
    SettingsService.setOrrexApiRedirectURL(gateway.orrexApiRedirectURL),
    SettingsService.setOrrexApiAuthorizationServer(gateway.orrexApiAuthorizationServer),
    SettingsService.setOrrexApiConnectAuthorize(gateway.connectAuthorize),
    SettingsService.setOrrexApiConnectToken(gateway.connectToken),
    SettingsService.setOrrexApiTenantID(gateway.tenantID),
  ]);
}

/** The API gateway: how it is reached, and the sign-in at it. */
export const orrexAPIService = {
  /** Stores how the gateway is reached; the document server is then reached through it, too. */
  async saveORREXAPISettings(gateway: Gateway): Promise<void> {
    await Promise.all([
      store(gateway),
      SettingsService.setGuvUrl(''),
      SettingsService.setConnectionType('ORREXAPI'),
    ]);
  },

  /** Stops reaching the document server through the gateway. Its settings stay for a user who signed in there. */
  async setToEmptyORREXAPISettings(): Promise<void> {
    await SettingsService.setConnectionType('');
    if (!(await SettingsService.getIsORREXAPI())) await store(NO_GATEWAY);
  },

  /** The user signs in on the gateway's page. Rejects with one of `OrrexApiConstants`; stores nothing. */
  async getOauthAccessToken(): Promise<GatewayTokens> {
    try {
      return await askForTokens();
    } catch (error) {
      const { message } = error as RequestError;
      if (message === OrrexApiConstants.ERROR_CONNECTION_ERROR) {
        dispatch('SIGNIN_TOGGLE_LOADING', false);
        dispatch('SIGNIN_HAS_ALERT_MESSAGE', { error: message });
      }
      throw error;
    }
  },

  // This app uses nothing of what follows.

  /** Gives the gateway's settings, without the client secret. */
  async getORREXAPISettings(): Promise<Gateway & { connectionType: string; isCurrentTokenValid: boolean }> {
    return {
      orrexApiUrl: await SettingsService.getOrrexApiUrl(),
      orrexApiClientId: await SettingsService.getOrrexApiClientId(),
      orrexApiRedirectURL: await SettingsService.getOrrexApiRedirectURL(),
      orrexApiAuthorizationServer: await SettingsService.getOrrexApiAuthorizationServer(),
      connectAuthorize: await SettingsService.getOrrexApiConnectAuthorize(),
      connectToken: await SettingsService.getOrrexApiConnectToken(),
      tenantID: await SettingsService.getOrrexApiTenantID(),
      connectionType: await SettingsService.getConnectionType(),
      isCurrentTokenValid: await orrexAPIService.isCurrentTokenValid(),
    };
  },

  isCurrentTokenValid: async (): Promise<boolean> =>
    oauth2.hasAuthToken() && !(await oauth2.isCurrentAuthTokenInvalid()),
};
