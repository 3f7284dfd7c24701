import { environment } from '../environment';
import { ZelkError } from '../errors';
import { logger } from '../log/logger';
import { sendRequest } from '../net/http';
import { serverOf, withSlash } from '../net/serverAddress';
import { watchForSilence } from '../net/silenceWatch';
import { settings } from '../settings';
import type { RequestOptions } from '../types';

/** Keys of the protected store. */
const SECRET = {
  accessToken: 'oauth2-accessToken',
  refreshToken: 'orrexApiRefreshToken',
  /** A `Grant` as JSON. */
  grant: 'oauth2-grant',
  /** Stands beside a token from before there were grants. */
  clientSecret: 'orrexApiClientSecretToken',
} as const;
const EXPIRY = 'oauth2-expirationDate';
const LIFETIME = 'oauth2-lifetimeMs';
const RENEW_AHEAD_MS = 600_000;

/** Where a token was given, and to which client: it can be renewed nowhere else. */
interface Grant {
  readonly server: string;
  readonly path: string;
  readonly clientId: string;
  readonly clientSecret: string;
}

/** The gateway as the settings name it. The document server's settings may put another client there at any time. */
const grantOfSettings = (clientSecret: string): Grant => ({
  server: settings.peek('orrexApiAuthorizationServer') ?? '',
  path: settings.peek('connectToken') ?? '',
  clientId: settings.peek('orrexApiClientId') ?? '',
  clientSecret,
});
function currentGrant(): Grant {
  const { secrets } = environment;
  const kept = secrets.get(SECRET.grant);
  return kept ? (JSON.parse(kept) as Grant) : grantOfSettings(secrets.get(SECRET.clientSecret) ?? '');
}

/** Asks the gateway for a token. A client with a secret proves itself by that, and another one only gives its id. */
export const tokenRequest = (
  { server, path, clientId, clientSecret }: Grant,
  form: Readonly<Record<string, string>>,
): RequestOptions => ({
  type: 'POST',
  endpointUrl: server,
  urlResource: withSlash(path),
  headers: {
    'Content-Type': 'application/x-www-form-urlencoded',
    ...(clientSecret && { Authorization: `Basic ${base64OfBytes(`${clientId}:${clientSecret}`)}` }),
  },
  data: new URLSearchParams({ ...form, ...(!clientSecret && { client_id: clientId }) }).toString(),
});

/** Says when a token that the gateway has just given expires. If it tells no time, the token serves until it is refused. */
export const expiryOf = ({ expires_in }: Readonly<Record<string, unknown>>): number =>
  environment.now() + (Number(expires_in) || Number.POSITIVE_INFINITY) * 1000;

async function keepExpiry(expiryTime: number): Promise<void> {
  await settings.set(EXPIRY, String(expiryTime));
  await settings.set(LIFETIME, String(expiryTime - environment.now()));
}

let ongoingRefresh: Promise<void> | undefined;

/** Tokens of the API gateway. */
export const oauth2 = {
  type: 'OAUTH2',

  /** The value of the Authorization header: token type, blank, access token. */
  getAuthToken: (): string | undefined => environment.secrets.get(SECRET.accessToken) || undefined,
  hasAuthToken: (): boolean => Boolean(environment.secrets.get(SECRET.accessToken)),

  isCurrentAuthTokenInvalid: async (): Promise<boolean> => isTokenDue(),

  /** The address of the token endpoint while requests have to wait for a new token, else undefined. */
  awaitedEndpoint: (): string | undefined =>
    ongoingRefresh || (oauth2.hasAuthToken() && isTokenDue()) ? tokenEndpoint() : undefined,

  /** Takes tokens that the gateway of the settings has just given. */
  async setTokens(
    tokenType: string,
    accessToken: string,
    expiryTime: number,
    refreshToken: string,
    clientSecret: string,
  ): Promise<void> {
    const { secrets } = environment;
    await Promise.all([
      secrets.set(SECRET.refreshToken, refreshToken),
      secrets.set(SECRET.grant, JSON.stringify(grantOfSettings(clientSecret))),
      secrets.set(SECRET.accessToken, `${tokenType} ${accessToken}`),
      keepExpiry(expiryTime),
    ]);
  },

  /** Removes the token, and everything with which another one could be had. */
  clearAuthTokens(): void {
    for (const key of Object.values(SECRET)) {
      environment.secrets
        .remove(key)
        .catch((error: unknown) => logger.error(`ZELK | A gateway token was not removed: ${String(error)}`));
    }
  },

  /** Gets a new token. All callers share one request: the gateway may take a refresh token once only. */
  refreshAuthToken(): Promise<void> {
    ongoingRefresh ??= refresh().finally(() => {
      ongoingRefresh = undefined;
    });
    return ongoingRefresh;
  },
};

/** Whether the token has expired or is about to. A short-lived one is kept for half its life, or each request would renew it. */
function isTokenDue(): boolean {
  const expiry = Number(settings.peek(EXPIRY) || Number.NaN);
  const lifetimeMs = Number(settings.peek(LIFETIME) || Number.POSITIVE_INFINITY);
  return !(expiry - Math.min(RENEW_AHEAD_MS, lifetimeMs / 2) > environment.now());
}

/** The token endpoint counts as a server of its own: it can be silent while the gateway's other paths answer. */
function tokenEndpoint(): string | undefined {
  const { server, path } = currentGrant();
  const gateway = serverOf(server);
  return gateway && serverOf(gateway + withSlash(path));
}

async function refresh(): Promise<void> {
  const { secrets } = environment;
  const grant = currentGrant();
  const { server, path, clientId } = grant;
  const refreshToken = secrets.get(SECRET.refreshToken) ?? '';
  const needed = {
    'authorization server': server,
    'token path': path,
    'client id': clientId,
    'refresh token': refreshToken,
  };
  const missing = Object.entries(needed).flatMap(([name, value]) => (value ? [] : [name]));
  if (missing.length) throw new ZelkError(`The gateway's settings lack: ${missing.join(', ')}`);

  const request = tokenRequest(grant, { grant_type: 'refresh_token', refresh_token: refreshToken });
  const endpoint = tokenEndpoint();
  const watch = watchForSilence(endpoint ? [endpoint] : []);
  const { body } = await sendRequest(request, { server: endpoint }).finally(watch.end);
  const answer = Object(body) as Record<string, unknown>;
  if (typeof answer.access_token !== 'string' || !answer.access_token) {
    throw new ZelkError('The gateway answered without an access token');
  }
  // Signed out or in anew meanwhile: this token is nobody's.
  if (secrets.get(SECRET.refreshToken) !== refreshToken) return;

  const now = environment.now();
  // The refresh token is stored first: without it no further token can be had.
  if (typeof answer.refresh_token === 'string' && answer.refresh_token) {
    await secrets.set(SECRET.refreshToken, answer.refresh_token);
  }
  await secrets.set(SECRET.grant, JSON.stringify(grant));
  await secrets.set(SECRET.accessToken, `${answer.token_type ?? 'Bearer'} ${answer.access_token}`);
  await keepExpiry(expiryOf(answer));
  await settings.set('orrexApiExpiresInToken', String(answer.expires_in ?? 0));
  await settings.set('orrexApiLastAuthorizationDateTime', String(now));
}

function base64OfBytes(text: string): string {
  return btoa(String.fromCharCode(...new TextEncoder().encode(text)));
}
