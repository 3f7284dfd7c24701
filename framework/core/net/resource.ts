import type { RequestOptions } from '../types';

/** The path with the query of a read's `data` record. */
export function resourceWithQuery({ urlResource, data, type = 'GET' }: RequestOptions): string {
  if (type !== 'GET' && type !== 'HEAD') return urlResource;
  const query = typeof data === 'string' ? data : queryText(data);
  return query ? `${urlResource}${urlResource.includes('?') ? '&' : '?'}${query}` : urlResource;
}

function queryText(data: unknown): string {
  if (typeof data !== 'object' || data === null) return '';
  const pairs = Object.entries(data).map(([name, value]) => [name, String(value ?? '')]);
  return new URLSearchParams(pairs).toString();
}
