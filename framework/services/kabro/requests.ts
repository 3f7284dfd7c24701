import type { KabroConnectionSettings } from '../../common/records/session';
import type { RequestOptions } from '../../core/types';
import { isDocumentSearch } from '../answerForms';
import { address } from '../executor/queueWrite';
import { documentServer } from './connection';

export const JSON_TYPE = 'application/json; charset=utf-8';
export const TEXT_TYPE = 'text/plain; charset=utf-8';
/** Every search asks for 50 documents. */
const rangeFrom = ($offset: number) => ({ $offset, $limit: 50, $includeCount: true });

/** Addresses a request to the document server, and marks it when that stands behind the gateway. */
export function toDocumentServer<T extends Partial<RequestOptions>>(
  { url, isOAuth2 }: Omit<KabroConnectionSettings, 'authToken'>,
  options: T,
): T & Pick<RequestOptions, 'endpointUrl' | 'zelk'> {
  return {
    ...options,
    endpointUrl: url,
    zelk: { ...options.zelk, authType: isOAuth2 ? 'OAUTH2' : undefined },
  };
}

/** Addresses a queued request to where the document server is by now, if there still is one. */
export async function toPresentServer(options: RequestOptions): Promise<RequestOptions> {
  const server = await documentServer();
  return server.url ? toDocumentServer(server, options) : options;
}

/** Completes a request that is sent at once with the server's address and the usual headers. */
export function directRequest(
  settings: KabroConnectionSettings,
  options: RequestOptions,
  contentType = 'application/json',
): RequestOptions {
  const headers = {
    'Content-Type': contentType,
    Authorization: settings.authToken,
    Accept: 'application/json',
  };
  return toDocumentServer(settings, { ...options, headers });
}

/** Builds a search for a query in plain text. Only the answer to a GET is kept for offline use. */
export function getKabroOptions(
  settings: KabroConnectionSettings,
  query: string,
  isGet = true,
  offset = 0,
): RequestOptions {
  const path = ['api', 'items', 'search'];
  const options: RequestOptions = isGet
    ? {
        urlResource: address(path),
        data: { $query: query, ...rangeFrom(offset) },
        zelk: { isWellFormed: isDocumentSearch },
      }
    : {
        type: 'POST',
        urlResource: address(path, rangeFrom(offset)),
        data: query,
        zelk: { mode: 'ONLY_FROM_NETWORK', persistInCache: false },
      };
  return directRequest(settings, options, 'text/plain');
}
