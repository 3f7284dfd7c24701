import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import type { RequestOptions } from '../../core/types';
import { zelk } from '../../core/zelk';
import { renewToken, usesGateway } from './tokenRefresh';

const TIMEOUT_MS = 100_000;
const { oauth2 } = zelk.auth;

/** The header that names, after a developer's sign-in, the user for whom requests are made. */
export function runAsHeader(): Record<string, string> {
  const user = UserLocalStorage.shouldImpersonateUser() && UserLocalStorage.getImpersonatedUser();
  return user ? { 'X-Vorra-runas-user': user } : {};
}

/** Gives the request with the run-as header, unless the caller has set one. */
export const addImpersonationHeaders = (options: RequestOptions): RequestOptions => ({
  ...options,
  headers: { ...runAsHeader(), ...options.headers },
});

const complete = (options: RequestOptions): RequestOptions =>
  addImpersonationHeaders({ cache: false, timeout: TIMEOUT_MS, ...options });

/** Completes a request with the signed-in user's credentials, as they are now. */
export async function prepareRequest(options: RequestOptions): Promise<RequestOptions> {
  const prepared = complete(options);
  if (await usesGateway(options)) {
    await renewToken();
    const { Authorization: _, ...headers } = prepared.headers ?? {};
    const token = oauth2.getAuthToken();
    return {
      ...prepared,
      headers: token ? { ...headers, Authorization: token } : headers,
      zelk: { ...prepared.zelk, authType: 'OAUTH2' },
    };
  }
  const token = UserLocalStorage.authToken.get();
  return token ? { ...prepared, headers: { Authorization: token, ...prepared.headers } } : prepared;
}

/** Completes a request that keeps the caller's own credentials, or has none. A gateway token among them is renewed when it must be. */
export async function prepareRawRequest(options: RequestOptions): Promise<RequestOptions> {
  const prepared = complete(options);
  const given = prepared.headers?.Authorization;
  if (!given || given !== oauth2.getAuthToken()) return prepared;
  await renewToken();
  return { ...prepared, headers: { ...prepared.headers, Authorization: oauth2.getAuthToken() ?? given } };
}
