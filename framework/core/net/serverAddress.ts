import { ZelkError } from '../errors';
import { settings } from '../settings';

/** Gives the endpoint's address without query and closing slash. Throws an error that says why it is no address. */
export function serverAddress(endpoint: string): string {
  if (!endpoint) throw new ZelkError('The address of the server is not set');
  const url = URL.canParse(endpoint) ? new URL(endpoint) : undefined;
  if (!url || !/^https?:$/.test(url.protocol)) {
    throw new ZelkError(`"${endpoint.replace(/\/\/[^/@]*@/, '//')}" is not the address of a server`);
  }
  if (url.username || url.password) {
    throw new ZelkError(`The address of ${url.host} must not contain a user name or password`);
  }
  url.search = '';
  url.hash = '';
  return url.href.replace(/\/+$/, '');
}

/** The address of this endpoint, or of the configured one; undefined when that is no address. */
export function serverOf(endpoint = settings.peek('endpointUrl') ?? ''): string | undefined {
  try {
    return serverAddress(endpoint);
  } catch {
    return undefined;
  }
}

/** Whether requests to this endpoint go to the configured server. */
export const isCoreServer = (endpoint?: string): boolean =>
  endpoint === undefined || serverOf(endpoint) === serverOf();

/** Gives a configured path the leading slash that it needs behind a server's address. */
export const withSlash = (path: string): string => (path.startsWith('/') ? path : `/${path}`);
