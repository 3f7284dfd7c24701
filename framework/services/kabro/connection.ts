import { KabroConstants } from '../../common/constants';
import { ZelkUtils } from '../../common/device/ZelkUtils';
import { askedIn } from '../../common/dispatch/visits';
import type { KabroConnectionSettings } from '../../common/records/session';
import { isUnanswered, NoAnswerError, RequestError } from '../../core/errors';
import { probe } from '../../core/net/connectivity';
import { unlessSilent } from '../../core/net/silenceWatch';
import { syncAllNow } from '../../core/queue/syncLoop';
import { zelk } from '../../core/zelk';
import { toRequestError } from '../executor/errorText';
import { currentAuthorization, lacksGatewaySignIn, type Renewal, renewToken } from '../executor/tokenRefresh';
import { askForTokens } from '../gateway/codeGrant';
import { SettingsService } from '../SettingsService';
import { getDisplayTextFromError } from './errorTexts';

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

/** Asks the document server. A sign-in that turns out to have ended is made again first. */
export async function askDocumentServer<T>(
  ask: (settings: KabroConnectionSettings) => Promise<T>,
): Promise<T> {
  const settings = await getKabroConnectionSettings();
  try {
    return await ask(settings);
  } catch (error) {
    if (!settings.isOAuth2 || !lacksGatewaySignIn()) throw error;
    return ask(await getKabroConnectionSettings());
  }
}

async function ensureToken(): Promise<void> {
  if (!ZelkUtils.isOnline()) {
    if (oauth2.hasAuthToken()) return; // only kept answers are read, and those need no valid token
    throw new RequestError(KabroConstants.KABRO_ERROR_OFFLINE);
  }
  let renewal: Renewal = 'DONE';
  const renewing = renewToken().then((end) => {
    renewal = end;
  });
  // Behind a silent gateway the old token goes on: the request that follows takes its kept answer, or waits itself.
  await unlessSilent([oauth2.awaitedEndpoint() ?? ''], renewing);
  if (!oauth2.hasAuthToken() || lacksGatewaySignIn()) return signIn();
  if (renewal !== 'DONE') throw new NoAnswerError('Cannot refresh authentication token');
}

const never = (): boolean => false;
/** Whether the user has declined to sign in for the documents that wait. */
let hasDeclined = never;

/**
 * Asks for the sign-in at the gateway that queued documents wait for, if the gateway is there. Rejects when the user
 * declines; he is not asked again until he has signed in there by himself, or the app starts anew.
 */
export async function askForSignIn(): Promise<void> {
  if (hasDeclined() || !lacksGatewaySignIn()) return;
  const gateway = await SettingsService.getOrrexApiAuthorizationServer();
  if (await probe(gateway).then(never, isUnanswered)) return;
  try {
    await signIn();
  } catch (error) {
    hasDeclined = askedIn('user');
    throw error;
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
  const question = getDisplayTextFromError(KabroConstants.KABRO_ERROR_USER_NOT_SIGNED_IN);
  const { tokenType, accessToken, expiryTime, refreshToken, clientSecret } = await askForTokens(
    question,
  ).catch((error: RequestError) => {
    throw new RequestError(`KABRO_${error.message}`);
  });
  await oauth2.setTokens(tokenType, accessToken, expiryTime, refreshToken, clientSecret);
  hasDeclined = never;
  void syncAllNow(); // uploads have waited for a token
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
  if (isOAuth2 && ZelkUtils.isOnline() && lacksGatewaySignIn()) return false;
  return Boolean(url && currentAuthorization(isOAuth2));
}
