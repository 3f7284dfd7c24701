import { environment } from '../environment';
import { ZelkError } from '../errors';
import { logger } from '../log/logger';
import { sendRequest } from '../net/http';
import { settings } from '../settings';

/** In the protected store. */
const SECRET = {
  accessToken: 'oauth2-accessToken',
  refreshToken: 'orrexApiRefreshToken',
  clientSecret: 'orrexApiClientSecretToken',
} as const;
const EXPIRY = 'oauth2-expirationDate';
const MARGIN_MS = 600_000;

let ongoing: Promise<void> | undefined;

/** Tokens of the API gateway. */
export const oauth2 = {
  type: 'OAUTH2',

  /** Token type, blank, access token. */
  getAuthToken: (): string | undefined => environment.secrets.get(SECRET.accessToken) || undefined,
  hasAuthToken: (): boolean => Boolean(environment.secrets.get(SECRET.accessToken)),

  /** A token about to expire counts as invalid, one that never lived that long only when it has expired. */
  async isCurrentAuthTokenInvalid(): Promise<boolean> {
    const expiry = Number(settings.peek(EXPIRY) || Number.NaN);
    const until = expiry > MARGIN_MS ? expiry - MARGIN_MS : expiry;
    return !(until > environment.now());
  },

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
      secrets.set(SECRET.clientSecret, clientSecret),
      secrets.set(SECRET.accessToken, `${tokenType} ${accessToken}`),
      settings.set(EXPIRY, String(expiryTime)),
    ]);
  },

  /** Nothing is left with which another token could be had. */
  clearAuthTokens(): void {
    for (const key of Object.values(SECRET)) {
      environment.secrets
        .remove(key)
        .catch((error: unknown) => logger.error(`ZELK | A gateway token was not removed: ${String(error)}`));
    }
  },

  /** One at a time: the gateway may take a refresh token once only. */
  refreshAuthToken(): Promise<void> {
    ongoing ??= refresh().finally(() => {
      ongoing = undefined;
    });
    return ongoing;
  },
};

async function refresh(): Promise<void> {
  const { secrets } = environment;
  const server = settings.peek('orrexApiAuthorizationServer') ?? '';
  const path = settings.peek('connectToken') ?? '';
  const clientId = settings.peek('orrexApiClientId') ?? '';
  const refreshToken = secrets.get(SECRET.refreshToken) ?? '';
  const needed = {
    'authorization server': server,
    'token path': path,
    'client id': clientId,
    'refresh token': refreshToken,
  };
  const missing = Object.entries(needed).flatMap(([name, value]) => (value ? [] : [name]));
  if (missing.length) throw new ZelkError(`The gateway's settings lack: ${missing.join(', ')}`);

  const { body } = await sendRequest({
    type: 'POST',
    endpointUrl: server,
    urlResource: path.startsWith('/') ? path : `/${path}`,
    headers: {
      'Content-Type': 'application/x-www-form-urlencoded',
      Authorization: `Basic ${base64OfBytes(`${clientId}:${secrets.get(SECRET.clientSecret) ?? ''}`)}`,
    },
    data: `grant_type=refresh_token&refresh_token=${encodeURIComponent(refreshToken)}`,
  });
  const answer = Object(body) as Record<string, unknown>;
  if (typeof answer.access_token !== 'string' || !answer.access_token) {
    throw new ZelkError('The gateway answered without an access token');
  }
  // Signed out or in anew meanwhile: this token is nobody's.
  if (secrets.get(SECRET.refreshToken) !== refreshToken) return;

  const now = environment.now();
  // First the one that the gateway takes next time.
  if (typeof answer.refresh_token === 'string' && answer.refresh_token) {
    await secrets.set(SECRET.refreshToken, answer.refresh_token);
  }
  await secrets.set(SECRET.accessToken, `${answer.token_type ?? 'Bearer'} ${answer.access_token}`);
  await settings.set(EXPIRY, String(now + Number(answer.expires_in ?? 0) * 1000));
  await settings.set('orrexApiLastAuthorizationDateTime', String(now));
}

function base64OfBytes(text: string): string {
  return btoa(String.fromCharCode(...new TextEncoder().encode(text)));
}
