/*
 * Loads the deferred tables and searches a browse screen on a new test device. One listener
 * records how loads end, in order, and another keeps the rows of the latest query, so the checks
 * compare what the stores emit rather than what the actions return. Sign-in and the first load of
 * base data have to come before all of this.
 */
import { expect, test } from 'vitest';
import { newDevice } from './testing/newDevice';

test('deferred tables are loaded once, and a browse screen finds their rows', async () => {
  const { during, start } = await newDevice();
  const app = await start();
  await app.signIn();
  await app.loadBaseData();
  const { BaseDataActionCreator } = await import('./BaseDataActionCreator');
  const { BaseDataStore } = await import('../stores/BaseDataStore');
  const { NavigationStore } = await import('../stores/NavigationStore');
  const heard: string[] = [];
  for (const event of [
    'DEFERRED_BASEDATA_FETCHED',
    'DEFERRED_BASEDATA_FAILED',
    'RELOAD_BASEDATA_DONE',
  ] as const)
    BaseDataStore.addListener(event, () => heard.push(event));
  let rows: readonly unknown[] = [];
  BaseDataStore.addListener('SELECTQUERY_FETCHED', ({ queryData }: { queryData: readonly unknown[] }) => {
    rows = queryData;
  });

  await during(BaseDataActionCreator.fetchDeferredBaseData());
  // The second call finds rows in the first deferred table and returns before it dispatches
  // anything, so `heard` keeps a single entry.
  await during(BaseDataActionCreator.fetchDeferredBaseData());
  expect(heard).toEqual(['DEFERRED_BASEDATA_FETCHED']);

  // The selected menu entry gives the store its current base data type. Without one, a search
  // returns early and `rows` would stay empty.
  NavigationStore.setSelectedStartMenu({
    '@attributes': { type: 'basedata', name: '', description: 'EQUIPMENT' } as never,
    filter: { '@attributes': { id: '', maintableid: '', maintablename: '' } },
    dir: { '@attributes': { path: '' } },
  });
  await BaseDataActionCreator.filterBaseDataListContent('pump');
  const found = rows.length;
  expect(found).toBeGreaterThan(0);
  await during(
    BaseDataActionCreator.reloadTableData('EQUIPMENT', BaseDataStore.getRelatedEntityTableIDs('EQUIPMENT')),
  );
  // The query is run directly, since `filterBaseDataListContent` does nothing when asked for the
  // search string that is already set.
  await BaseDataActionCreator.fetchSelectQuery(
    BaseDataStore.getBaseDataListSelectQuery({ baseDataType: 'EQUIPMENT', searchString: 'pump' }),
  );
  expect([heard.at(-1), rows.length]).toEqual(['RELOAD_BASEDATA_DONE', found]);
});
