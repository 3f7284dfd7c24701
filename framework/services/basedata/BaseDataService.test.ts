/*
 * Runs `BaseDataService` against a test server and checks which tables it asks for, what it keeps
 * on the device and when a failure ends the sign-in. The tests load everything with
 * `fetchBaseData` first, because the later delta loads need the time of that load. They then
 * change rows on the server, order failures or move the clock, and look at the recorded requests,
 * the stored times and `names`.
 */
import { expect, test } from 'vitest';
import { startWork } from '../testing/work';

async function setUp() {
  const work = await startWork();
  const { BaseDataService } = await import('./BaseDataService');
  const { names } = await import('../../common/facts/names');
  const { LocalCache } = await import('../../common/cache/LocalCache');
  const { DeltaUpdateLocalStorage } = await import('../../common/storage/DeltaUpdateLocalStorage');
  // Without stored times, each table's changes are first asked for from the time of the last full
  // load.
  DeltaUpdateLocalStorage.clear();
  const loaded = () => work.requests.filter(({ line }) => line.includes('TableData')).length;
  return { ...work, BaseDataService, names, LocalCache, DeltaUpdateLocalStorage, loaded };
}

test('base data is loaded once for a user, and anew for another one with all that was made of it', async () => {
  const { BaseDataService, LocalCache, actions, names, user, loaded } = await setUp();
  await BaseDataService.fetchBaseData('mlind');
  const count = loaded();
  expect(count).toBeGreaterThan(5);
  expect(actions.filter((type) => type === 'STATIC_DATA_FILE_DONE')).toHaveLength(count);
  expect(names.users.get(user)).toEqual({ FirstName: expect.any(String), Surname: 'Lind' });

  await LocalCache.saveFilterLayoutWebResponse('list', { ColumnList: [] });
  await BaseDataService.fetchBaseData('mlind');
  expect([loaded(), await LocalCache.getFilterLayoutWebResponse('list')]).toEqual([
    count,
    { ColumnList: [] },
  ]);
  // Another login name forces `reloadAll`, which requests every table again, hence twice the
  // count, and clears the cached layouts. For the same name neither happened.
  await BaseDataService.fetchBaseData('other');
  expect([loaded(), await LocalCache.getFilterLayoutWebResponse('list')]).toEqual([2 * count, undefined]);
  expect(await BaseDataService.isLoadBaseData('other')).toMatchObject({ reloadBaseData: false });
});

test('a failed load says why; what was there stays in use, and so does the sign-in unless it is refused', async () => {
  const { BaseDataService, LocalCache, UserLocalStorage, zelk, server, signIn, names } = await setUp();
  await BaseDataService.fetchBaseData('mlind');
  await LocalCache.saveFilterLayoutWebResponse('list', {});
  server.failures.order({
    on: 'TableData',
    times: 'always',
    failure: { kind: 'error', status: 503, text: 'Come later' },
  });
  await expect(BaseDataService.reloadBaseData('mlind')).rejects.toThrow(
    /^Failed to fetch base data: 503.*Come later/,
  );
  expect(UserLocalStorage.authToken.get()).toBeTruthy();
  // `reloadAll` clears the layouts only after the new tables have arrived, so a failed load leaves
  // them in place.
  expect(await LocalCache.getFilterLayoutWebResponse('list')).toEqual({});
  server.failures.clear();
  // This order names no request, so the check of the sign-in that follows a refused load is
  // refused as well. That is what signs the user out.
  server.failures.order({ times: 'always', failure: { kind: 'error', status: 403, text: 'Blocked' } });
  await expect(BaseDataService.reloadBaseData('mlind')).rejects.toThrow(/403.*Blocked/);
  expect([UserLocalStorage.authToken.get(), await zelk.settings.get('isLoggedIn')]).toEqual([null, '0']);
  server.failures.clear();
  await signIn();
  await BaseDataService.fetchBaseData('mlind');
  expect(names.users.size).toBeGreaterThan(0);
});

test('tables are asked for what has changed since they were last asked', async () => {
  const { BaseDataService, DeltaUpdateLocalStorage, device, server, requests, names, user } = await setUp();
  await BaseDataService.fetchBaseData('mlind');
  const { lastFullReloadTimestamp } = await BaseDataService.isLoadBaseData('mlind');
  const people = server.store.table('CRMUser');
  const id = people.definition.id;
  // An id that is neither offered as differences nor on the device leaves nothing to load, which
  // is an error.
  await expect(BaseDataService.reloadDeltaUpdateByTableIds('VOKL', ['unknown'])).rejects.toThrow(
    'empty updatedFilterOfflineData',
  );

  await device.advance(3_600_000);
  const start = new Date(device.now).toISOString();
  people.save({ ...people.get(user), PrimaryKey: user, Surname: 'Lindqvist' });
  await BaseDataService.reloadDeltaUpdateByTableIds('VOKL', [id]);
  expect(names.users.get(user)?.Surname).toBe('Lindqvist');
  const timeOf = (table: string) =>
    DeltaUpdateLocalStorage.get().find(({ TableID }) => TableID === table)?.LastUpdateTimestamp;
  const other = server.store.table('Warehouse').definition.id;
  // Only the table that was asked for moves on to the start of this load. The others keep the time
  // of the full load, or their changes since then would be missed.
  expect([timeOf(id), timeOf(other)]).toEqual([start, lastFullReloadTimestamp]);

  // The array is emptied in place because the test device goes on adding to this same one.
  requests.length = 0;
  await device.advance(3_600_000);
  await BaseDataService.reloadAllDeltaUpdate('VOKL', lastFullReloadTimestamp);
  expect(timeOf(id)).toBe(timeOf(other));
  expect(requests.every(({ line }) => !line.endsWith('Since='))).toBe(true);

  device.setConnection('none');
  requests.length = 0;
  await BaseDataService.reloadAllDeltaUpdate('VOKL', lastFullReloadTimestamp);
  expect(requests).toEqual([]);
});

test('a table that is loaded after the first ones is refreshed too, though the server lists no differences of it', async () => {
  const { BaseDataService, server, zelk } = await setUp();
  await BaseDataService.fetchBaseData('mlind');
  const stock = server.store.table('ProductWarehouse');
  const ids = [stock.definition.id, server.store.table('Product').definition.id];
  // The table has to be on the device before its refresh, as only tables found there are loaded
  // whole when no differences are offered.
  await BaseDataService.reloadPartialAwaited([stock.definition.id]);
  await BaseDataService.reloadAllDeltaUpdate('VOKL', await zelk.staticData.lastUpdate());
  const { PrimaryKey } = stock.all()[0] ?? {};
  stock.save({ PrimaryKey: String(PrimaryKey), StockQuantity: 4711 });
  await BaseDataService.reloadDeltaUpdateByTableIds('VOKL', ids);
  const [row] = await zelk.staticData.get('ProductWarehouse', 'PrimaryKey', PrimaryKey);
  expect(row?.StockQuantity).toBe(4711);
});

test('a failed delta load has its own text, and ends the sign-in only when the user is refused', async () => {
  const { BaseDataService, DeltaUpdateLocalStorage, UserLocalStorage, server } = await setUp();
  await BaseDataService.fetchBaseData('mlind');
  const { lastFullReloadTimestamp } = await BaseDataService.isLoadBaseData('mlind');
  const failure = { kind: 'error', status: 403, text: 'Blocked' } as const;
  server.failures.order({ on: 'TableData', times: 'always', failure });
  const people = server.store.table('CRMUser').definition.id;
  await expect(BaseDataService.reloadDeltaUpdateByTableIds('VOKL', [people])).rejects.toThrow(
    'reload delta failed',
  );
  // `reloadDeltaUpdateByTableIds` passes the error on without checking the sign-in, so even a 403
  // leaves the token.
  expect(UserLocalStorage.authToken.get()).toBeTruthy();
  // The first failure still holds, so the load is refused again. `reloadAllDeltaUpdate` then has
  // the sign-in confirmed, and this second failure refuses that too.
  server.failures.order({ on: 'CreateUserContext', times: 'always', failure });
  await expect(BaseDataService.reloadAllDeltaUpdate('VOKL', lastFullReloadTimestamp)).rejects.toThrow(
    'reload delta update failed',
  );
  // The times are stored only after a successful load, so none are there after two failures.
  expect([UserLocalStorage.authToken.get(), DeltaUpdateLocalStorage.get()]).toEqual([null, []]);
});
