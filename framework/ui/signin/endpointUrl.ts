import { serverAddress } from '../../core/net/serverAddress';

/** An address as it is stored and compared, whatever a thumb or a keyboard made of its slashes. */
export const formatHttpSlashes = (typed: string): string =>
  typed
    .trim()
    .replaceAll('\\', '/')
    .replace(/^(https?):\/*/i, (_, scheme: string) => `${scheme.toLowerCase()}://`)
    .replace(/(?<!:)\/{2,}/g, '/')
    .replace(/\/+$/, '');

export function isEndpointURLValid(url: string): boolean {
  try {
    return serverAddress(url) !== '';
  } catch {
    return false;
  }
}

/** Browsers let a page that came over HTTPS reach other machines over HTTPS only. */
export function isBlockedByBrowser(url: string, page = globalThis.location?.href ?? ''): boolean {
  if (!page.startsWith('https:') || !URL.canParse(url)) return false;
  const { protocol, hostname } = new URL(url);
  return protocol === 'http:' && !/^(localhost|127\..*|\[::1\])$/.test(hostname);
}
