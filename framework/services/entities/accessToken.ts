import { storedSecret } from '../../common/storage/SecretStore';

type HeaderMap = Readonly<Record<string, string>>;

/**
 * The newest access token that a caller gave with a queued removal. Such a request
 * is stored with an empty header "AccessToken"; the token waits in the protected store until the request is sent.
 */
export const queuedAccessToken = storedSecret('queuedAccessToken');

/** Keeps the token, and gives the header by which a queued request asks for it. */
export async function accessTokenPlaceholder(token: string): Promise<HeaderMap> {
  await queuedAccessToken.set(token);
  return { AccessToken: '' };
}

/** Puts the kept token into the headers of a request that asks for it. */
export function withAccessToken(headers: HeaderMap = {}): HeaderMap {
  const { AccessToken: placeholder, ...others } = headers;
  const token = placeholder === undefined ? null : queuedAccessToken.get();
  return token ? { ...others, AccessToken: token } : others;
}
