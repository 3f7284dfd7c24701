import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import type { RequestOptions } from '../../core/types';
import { zelk } from '../../core/zelk';
import { currentAuthorization, renewToken, usesGateway } from './tokenRefresh';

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
  const isAtGateway = usesGateway(options);
  if (isAtGateway) await renewToken();
  const { Authorization: own, ...headers } = prepared.headers ?? {};
  const Authorization = (isAtGateway ? undefined : own) ?? currentAuthorization(isAtGateway);
  return {
    ...prepared,
    headers: Authorization ? { ...headers, Authorization } : headers,
    zelk: isAtGateway ? { ...prepared.zelk, authType: 'OAUTH2' } : prepared.zelk,
  };
}

/** Completes a request that keeps the caller's own credentials, or has none. A gateway token among them is renewed when it must be. */
export async function prepareRawRequest(options: RequestOptions): Promise<RequestOptions> {
  const prepared = complete(options);
  const given = prepared.headers?.Authorization;
  if (!given || given !== oauth2.getAuthToken()) return prepared;
  await renewToken();
  return { ...prepared, headers: { ...prepared.headers, Authorization: oauth2.getAuthToken() ?? given } };
}
