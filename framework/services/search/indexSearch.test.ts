/*
 * Checks how a typed text becomes a query, how that query travels, and whose credentials go with
 * it. The query builder is tested on its own; the searches then run through the executor, first
 * against the demo server and then against a replaced `fetch` that records the Authorization
 * header.
 */
import { expect, test } from 'vitest';
import { startWork } from '../testing/work';

const SETTINGS = { url: 'https://server.test/REST', authToken: `Basic ${btoa('mlind:demo')}` };

// Words are lowercased and repeated as a group for each field, operators are escaped, and an empty
// text becomes a lone `*`. The spaces count: each field ends with one, and a condition brings its
// own after that of the template, hence two before AND.
test.each([
  ['pump', ['F'], { S: 20 }, '((F:*pump* )  AND S:20)'],
  ['Oil Pump', ['F', 'G'], {}, '((F:*oil* *pump* G:*oil* *pump* ) )'],
  ['', ['F'], {}, '((F:* ) )'],
  ['a)||S:9', ['F'], {}, '((F:*a\\)\\|\\|s\\:9* ) )'],
  ['pump', ['F'], undefined, undefined],
])('the query for "%s" in %j with %j', async (text, fields, filter, query) => {
  const { createSearchQuery } = await import('./indexSearch');
  expect(createSearchQuery(text, fields, filter)).toBe(query);
});

test('a search gives its hits, asked in the address or in the body', async () => {
  const { server, requests } = await startWork();
  const { createSearchQuery, searchQuery } = await import('./indexSearch');
  const query = createSearchQuery('lind', ['Surname'], {}) ?? '';
  const search = { index: 'demo', type: 'crmuser', query, sortField: 'Surname', isAscending: false };
  for (const isGet of [true, false]) {
    expect(await searchQuery(SETTINGS, { ...search, isGet })).toMatchObject([
      { _source: { Surname: 'Lind' } },
    ]);
  }
  expect(requests.map(({ line }) => decodeURIComponent(line))).toEqual([
    `GET /demo/crmuser/_search?q=${query}&size=10&from=0&sort=Surname:desc`,
    'POST /demo/crmuser/_search?size=10&from=0',
  ]);
  expect(await requests[1]?.copy.json()).toEqual({
    query: { query_string: { query, lowercase_expanded_terms: false } },
    sort: [{ Surname: { order: 'desc' } }],
  });

  server.failures.order({ on: '_search', failure: { kind: 'otherAnswer', body: { hits: {} } } });
  await expect(searchQuery(SETTINGS, search)).rejects.toThrow('searchQuery error: Unexpected format');
});

test('a search server that answers with a page never sees the credentials of the user', async () => {
  const { device } = await startWork();
  const { searchQuery } = await import('./indexSearch');
  const seen = new Set<string | null>();
  device.fetch = async ({ headers }) => {
    seen.add(headers.get('Authorization'));
    return new Response('<html>Not found</html>', { status: 404 });
  };
  const settings = { url: 'https://search.test', authToken: 'Bearer OWN' };
  await expect(searchQuery(settings, { index: 'demo', type: 'crmuser', query: 'lind' })).rejects.toThrow(
    '404',
  );
  // One entry means that each request carried the search server's own token; a single one with the
  // user's Basic credentials would add a second.
  expect([...seen]).toEqual(['Bearer OWN']);
});
