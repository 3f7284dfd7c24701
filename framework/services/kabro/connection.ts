import { KabroConstants, SettingsKeys } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { ZelkUtils } from '../../common/device/ZelkUtils';
import type { KabroConnectionSettings } from '../../common/records/session';
import { RequestError } from '../../core/errors';
import { unlessSilent } from '../../core/net/silenceWatch';
import { syncAll } from '../../core/queue/syncLoop';
import { zelk } from '../../core/zelk';
import { toRequestError } from '../executor/errorText';
import { currentAuthorization, renewalOf } from '../executor/tokenRefresh';
import { askForTokens } from '../gateway/codeGrant';
import { SettingsService } from '../SettingsService';

const { oauth2 } = zelk.auth;

/** Says where the document server is. That is enough for queued requests: they get their credentials when they are sent. */
export async function documentServer(): Promise<Omit<KabroConnectionSettings, 'authToken'>> {
  const isOAuth2 =
    (await SettingsService.getConnectionType()) === 'ORREXAPI' &&
    (await SettingsService.getOrrexApiClientId()) !== '';
  if (!isOAuth2) return { url: await SettingsService.getGuvUrl(), isOAuth2 };
  const url = await SettingsService.getOrrexApiUrl();
  const place = `/${await SettingsService.getOrrexApiTenantID()}/KABRO`;
  return { url: !url || url.includes(place) ? url : url + place, isOAuth2 };
}

/** Does the same, and rejects when none is set up: what is queued for it would never leave. */
export async function requireDocumentServer(): ReturnType<typeof documentServer> {
  const server = await documentServer();
  if (!server.url) throw new RequestError(KabroConstants.KABRO_ERROR_USER_NOT_SIGNED_IN);
  return server;
}

/**
 * Gives the document server's connection settings, or rejects with a code of `KabroConstants`. Whoever has no sign-in
 * at the gateway yet is sent to its page.
 */
export async function getKabroConnectionSettings(): Promise<KabroConnectionSettings> {
  const { url, isOAuth2 } = await documentServer();
  if (isOAuth2) await ensureToken();
  const authToken = currentAuthorization(isOAuth2);
  if (!authToken || !url) throw new RequestError(KabroConstants.KABRO_ERROR_USER_NOT_SIGNED_IN);
  return { authToken, url, isOAuth2 };
}

async function ensureToken(): Promise<void> {
  const hasToken = oauth2.hasAuthToken();
  // Without a network only kept answers are read, and those need no valid token.
  if (hasToken && !(ZelkUtils.isOnline() && (await oauth2.isCurrentAuthTokenInvalid()))) return;
  if (!ZelkUtils.isOnline()) throw new RequestError(KabroConstants.KABRO_ERROR_OFFLINE);
  if (!hasToken) return signIn();
  const renewal = oauth2.refreshAuthToken();
  // Behind a silent gateway the old token goes on: the request that follows takes its kept answer, or waits itself.
  await unlessSilent([oauth2.awaitedEndpoint() ?? ''], renewal).catch((error: unknown) => {
    LoggerUtils.logZelkError('[kabroService - getKabroConnectionSettings] No new token:', error);
    // Whoever signs in by password needs the gateway for documents only, and can sign in there again.
    if (renewalOf(error) === 'REFUSED' && !zelk.settings.isOn(SettingsKeys.isORREXAPI)) return signIn();
    throw new RequestError('Cannot refresh authentication token');
  });
}

let wasAskedInVain = false;

/**
 * Asks for the sign-in at the gateway that what was just queued needs: without it, that would rest in silence. Whoever
 * declines is not asked again until the next start. Never rejects.
 */
export async function askForSignIn(): Promise<void> {
  if (wasAskedInVain || !ZelkUtils.isOnline()) return;
  try {
    if ((await documentServer()).isOAuth2) await getKabroConnectionSettings();
  } catch (error) {
    wasAskedInVain = true;
    LoggerUtils.logZelkError('[kabroService - askForSignIn] What is queued waits for a sign-in:', error);
  }
}

let openSignIn: Promise<void> | undefined;

/** Opens the gateway's page once; all who need the document server meanwhile wait for it. */
function signIn(): Promise<void> {
  openSignIn ??= signInAtGateway().finally(() => {
    openSignIn = undefined;
  });
  return openSignIn;
}

async function signInAtGateway(): Promise<void> {
  const { tokenType, accessToken, expiryTime, refreshToken, clientSecret } = await askForTokens().catch(
    (error: RequestError) => {
      throw new RequestError(`KABRO_${error.message}`);
    },
  );
  await oauth2.setTokens(tokenType, accessToken, expiryTime, refreshToken, clientSecret);
  void syncAll(); // uploads have waited for a token
}

/** Gives the settings that hold without a sign-in or a renewal; rejects when there are no credentials. */
export async function currentConnection(): Promise<KabroConnectionSettings> {
  const server = await documentServer();
  const authToken = currentAuthorization(server.isOAuth2);
  if (!authToken) throw new RequestError('Authentication token not found');
  if (!server.url) throw new RequestError(KabroConstants.KABRO_ERROR_USER_NOT_SIGNED_IN);
  return { ...server, authToken };
}

/** Gets a new gateway token for the refresh token, through the core: the gateway may take each of them only once. */
export async function getNewAuthTokenByRefresh(): Promise<void> {
  await oauth2.refreshAuthToken().catch((error: unknown) => {
    throw toRequestError(error);
  });
}

/** Says whether it makes sense to ask for documents now; opens no page. */
export async function getKabroIsLogIn(): Promise<boolean> {
  const { url, isOAuth2 } = await documentServer();
  return Boolean(url && currentAuthorization(isOAuth2));
}
