import type { EntityRecord } from '../common/records/uploads';
import { RequestError } from '../core/errors';
import { address, JSON_HEADERS } from './executor/queueWrite';
import { createSearchQuery, getOptions, searchQuery } from './search/indexSearch';
import { WebAPIExecutor } from './WebAPIExecutor';

/** Names of the server's search indexes. */
const SEARCH_TYPES: Readonly<Record<string, string>> = {
  Item: 'pokrel',
  ItemProduct: 'product',
  ItemProductGroup: 'productgroup',
  ItemWarehouse: 'pokzan',
  Location: 'pokwid',
};
const getElasticSearchType = (recordKind: string): string => SEARCH_TYPES[recordKind] ?? '';

/** Searches that run on the server, over more than the device has. */
export const SearchService = {
  /** How many records there are to search. */
  getTypeCount: (recordKind: string): Promise<number> =>
    WebAPIExecutor.getRequest({
      urlResource: '/Search/GetTypeCount',
      data: { Type: getElasticSearchType(recordKind) },
      zelk: { mode: 'WAIT_FOR_NETWORK_FALLBACK_TO_CACHE' },
    }),

  /** A page of flat records ("Product_ProductNo") that have all the words. Pages count from 0. */
  async searchOnline(
    kind: string,
    subKind: string,
    words: readonly string[],
    parameters: Readonly<Record<string, unknown>>,
    page = 0,
    pageSize = 10,
  ): Promise<readonly EntityRecord[]> {
    if (!kind || !subKind || !parameters) throw new RequestError('Invalid params');
    const query = new URLSearchParams([
      ...Object.entries(parameters).map(([name, value]) => [name, String(value ?? '')]),
      ...words.map((word) => ['SearchWord', word]),
      ['PageSize', String(pageSize)],
      ['PageNumber', String(page + 1)],
    ]);
    return WebAPIExecutor.getList({
      urlResource: `${address(['Search', kind, subKind])}?${query}`,
      headers: JSON_HEADERS,
      zelk: { mode: 'WAIT_FOR_NETWORK_FALLBACK_TO_CACHE' },
    });
  },

  // This app uses nothing of what follows.
  getElasticSearchType,
  createSearchQuery,
  getOptions,
  searchQuery,
};
export { SearchService as OnlineSearchService };
