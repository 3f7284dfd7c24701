/*
 * Checks which replies may replace an answer that is kept for work without a network. Each test
 * calls `setUp`, reads through the real services, then changes what the server replies with
 * `server.failures.order` or cuts the connection with `device.setConnection`, and reads again. A
 * reply in the wrong form must leave the earlier result standing, while a null body from the
 * server counts as an answer and replaces it.
 */
import type { Failure } from 'tavrin-server/failures/Failures';
import { expect, test } from 'vitest';
import { startWork } from './testing/work';

/**
 * The services are imported only after `startWork` has resolved; static imports at the top would
 * load their modules before it.
 */
async function setUp() {
  const work = await startWork();
  const { agenda } = await import('tavrin-server/data/lists/agenda');
  const { FilterListService } = await import('./FilterListService');
  const { EntityService } = await import('./EntityService');
  const { KabroService } = await import('./KabroService');
  const { LocalCache } = await import('../common/cache/LocalCache');
  await (await import('./SettingsService')).SettingsService.setGuvUrl('https://server.test/kabro');
  const job = work.server.store.table('ServiceAssignment').all()[0]?.PrimaryKey ?? '';
  const reads = {
    layout: async () => {
      // Without this, the layout saved by an earlier read could answer, and the failing server
      // would go untested.
      await LocalCache.clearFilterLayoutWebResponseCache();
      return FilterListService.getFilterLayout(agenda.id);
    },
    metadata: () => FilterListService.getMetadata(agenda.id),
    rows: () => FilterListService.getFilterContent({ filterGroupId: agenda.id }),
    record: () => EntityService.get('ServiceAssignment', job),
    documents: () => KabroService.searchItemInKabro('1'),
    children: () => EntityService.getEntityChildList('Account', 'AccountContact', 'A'),
  };
  return { ...work, EntityService, FilterListService, LocalCache, list: agenda.id, job, reads };
}

// Three of these replies have status 200 or are plain data, so the status alone cannot tell them
// from a right answer.
test.each<[string, Failure]>([
  ['an empty page', { kind: 'page', status: 200, text: '' }],
  ['a sign-in page', { kind: 'page', status: 200, text: '<html>Hotel</html>' }],
  ['a page of a proxy', { kind: 'page', status: 403, text: '<html>Forbidden</html>' }],
  ['a "Not found" page', { kind: 'page', status: 404, text: '<!DOCTYPE html><title>Router</title>' }],
  ['the error page of a stopped server', { kind: 'page', status: 500, text: '<html>Error</html>' }],
  ['text in place of data', { kind: 'otherAnswer', body: 'OK' }],
  ["a gateway's own data", { kind: 'otherAnswer', body: { message: 'Please sign in' } }],
])('%s takes the place of no kept answer, then or later', async (_, failure) => {
  const { device, server, reads } = await setUp();
  // Results keep the order of `reads`, so they compare one by one; a single rejected read fails
  // the test.
  const readAll = () => Promise.all(Object.values(reads).map((read) => read()));
  const right = await readAll();
  server.failures.order({ times: 'always', failure });
  expect(await readAll()).toEqual(right);
  // Reading again offline shows that the bad reply was not stored either.
  device.setConnection('none');
  expect(await readAll()).toEqual(right);
});

test('a device that has kept an empty layout reads it anew', async () => {
  const { FilterListService, LocalCache, list } = await setUp();
  // `{}` has no `ColumnList`, so returning it as kept would make `.length` throw below.
  await LocalCache.saveFilterLayoutWebResponse(list, {});
  expect((await FilterListService.getFilterLayout(list)).ColumnList.length).toBeGreaterThan(0);
});

test('"there is none" is an answer of the server itself, and for a list an empty one', async () => {
  const { device, server, EntityService, job, reads } = await setUp();
  const right = await reads.record();
  // A network has opened just after its empty page.
  server.failures.order({
    on: 'ServiceAssignment',
    times: 1,
    failure: { kind: 'page', status: 200, text: '' },
  });
  expect(await reads.record()).toEqual(right);
  server.failures.order({
    on: 'ServiceAssignment',
    times: 'always',
    failure: { kind: 'otherAnswer', body: null },
  });
  expect(await EntityService.get('ServiceAssignment', job)).toBeUndefined();
  server.failures.order({ on: 'ContactList', failure: { kind: 'otherAnswer', body: null } });
  expect(await reads.children()).toEqual([]);
  // Offline, the null replies must still hold: undefined for the record, not the earlier `right`,
  // and `[]` for the list.
  device.setConnection('none');
  expect([await reads.record(), await reads.children()]).toEqual([undefined, []]);
});
