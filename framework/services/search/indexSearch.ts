import { RequestError } from '../../core/errors';
import type { RequestOptions } from '../../core/types';
import { address, JSON_HEADERS } from '../executor/queueWrite';
import { WebAPIExecutor } from '../WebAPIExecutor';

/** How a search server is reached. */
export interface SearchSettings {
  readonly url: string;
  /** The value of the Authorization header. */
  readonly authToken: string;
}
/** One page of a search in an index. */
export interface IndexSearch {
  readonly index: string;
  readonly type: string;
  /** A query as `createSearchQuery` builds it. */
  readonly query: string;
  readonly from?: number;
  readonly size?: number;
  readonly sortField?: string;
  readonly isAscending?: boolean;
  /** The query travels in the address, and the answer is kept for offline use. */
  readonly isGet?: boolean;
}

/** Escapes the operators of the query language, so that what the user typed stays a word. */
const escaped = (word: string): string => word.replace(/[+\-=&|!(){}[\]^"~*?:\\/]/g, '\\$&');

/** Builds the query for the words of a text in these fields, narrowed by the filter: `((Name:*pump* )  AND Status:20)`. */
export function createSearchQuery(
  text: string,
  fieldNames: readonly string[] | undefined,
  filter: Readonly<Record<string, string | number | boolean>> | undefined,
): string | undefined {
  if (!fieldNames || !filter) return undefined;
  const patterns = text.split(' ').map((word) => `*${escaped(word.toLowerCase())}*`);
  const words = text ? patterns.join(' ') : '*';
  const fields = fieldNames.map((name) => `${name}:${words} `).join('');
  const conditions = Object.entries(filter).map(([name, value]) => ` AND ${name}:${value}`);
  return `((${fields}) ${conditions.join('')})`;
}

export function getOptions({ url, authToken }: SearchSettings, search: IndexSearch): RequestOptions {
  const { index, type, query, from = 0, size = 10, sortField, isAscending = true, isGet = false } = search;
  const path = [index, type, '_search'];
  const order = isAscending ? 'asc' : 'desc';
  const server = { endpointUrl: url, headers: { ...JSON_HEADERS, Authorization: authToken } };
  if (isGet) {
    const sort = sortField && { sort: `${sortField}:${order}` };
    const urlResource = address(path, { q: query, size, from, ...sort });
    return { ...server, urlResource, zelk: { mode: 'WAIT_FOR_NETWORK_FALLBACK_TO_CACHE' } };
  }
  return {
    ...server,
    type: 'POST',
    urlResource: address(path, { size, from }),
    data: JSON.stringify({
      query: { query_string: { query, lowercase_expanded_terms: false } },
      ...(sortField && { sort: [{ [sortField]: { order } }] }),
    }),
    zelk: { mode: 'WAIT_FOR_NETWORK', persistInCache: false },
  };
}

/** Gives the hits of a search. It is a raw request: the search server gets its own token, never the user's. */
export async function searchQuery(
  settings: SearchSettings,
  search: IndexSearch,
): Promise<readonly unknown[]> {
  const answer = await WebAPIExecutor.getRawRequest<{ hits?: { hits?: unknown } } | null>(
    getOptions(settings, search),
  );
  const hits = answer?.hits?.hits;
  if (!Array.isArray(hits)) throw new RequestError('searchQuery error: Unexpected format');
  return hits;
}
