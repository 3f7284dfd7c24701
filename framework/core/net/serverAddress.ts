import { ZelkError } from '../errors';

/** An endpoint in its one form, without a slash at its end. Fails with an error that names what is no address. */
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
