/*
 * Measures how the cost of reading the first page of unsent changes grows when there are a hundred
 * times as many. Two databases are filled, with 50 and 5,000 changes, and `compare` gets the same
 * query for both, once for all statuses and once for the refused. Both share one worker and the
 * global environment, so each reading first switches to its own database.
 */
import { startSqlWorker } from 'platform/sql/browser';
import { SqlDatabase } from 'platform/sql/database';
import { expect, test } from 'vitest';
import { compare } from '../../../tools/compare';
import { write } from '../../common/cache/cacheDatabase';
import { LocalCache } from '../../common/cache/LocalCache';
import { openCoreDatabase } from '../../core/database/database';
import { environment, setEnvironment } from '../../core/environment';
import { settings } from '../../core/settings';
import { fetchLocalCacheTransactionData } from './cachedRows';

const REPEATS = 20;
/**
 * Taken in turn, so even among 50 changes 12 have the last status, enough for a full page of 10.
 */
const STATUSES = ['CACHED', 'CACHED_NEW', 'QM_SYNC_IN_PROGRESS', 'QM_SYNC_STOPPED_SINCE_ERROR'] as const;

const changeOf = (index: number) => ({
  entityId: `LINE-${index}`,
  entityName: 'ServiceLine',
  status: STATUSES[index % STATUSES.length],
  childFilterParams: { P0: `ASSIGNMENT-${Math.floor(index / 10)}` },
  entityMap: { ServiceLine: { LineType: 10, Qty: index, Remark: 'changed on the way '.repeat(20) } },
});

const call = startSqlWorker();

/** Fills a device with so many unsent changes, and gives the reading of their first page with their number. */
async function firstPageAmong(count: number): Promise<(statusId: string) => Promise<void>> {
  // The count keeps the files of the two devices apart.
  const name = `viewer${count}-${environment.now()}`;
  const openDatabase = (file: string) => SqlDatabase.open(call, `${name}-${file}`);
  setEnvironment({ openDatabase });
  await openCoreDatabase(); // it has the events of which a row tells
  await LocalCache.storeEntitiesUpload(Array.from({ length: count }, (_, index) => changeOf(index)));
  // A technician saves them one by one, not in the same millisecond.
  await write('UPDATE entity_upload SET update_date = update_date + rowid');
  // Makes sure that all changes are stored and found before anything is measured.
  expect((await fetchLocalCacheTransactionData()).NoOfRecords).toBe(count);
  return async (statusId) => {
    // Set again because filling or reading the other device has put that one's database in the
    // environment.
    setEnvironment({ openDatabase });
    for (let round = 0; round < REPEATS; round++) await fetchLocalCacheTransactionData({ statusId });
  };
}

test('the first page of the unsent changes', async () => {
  settings.remember('owner', 'ANN@DEMO');
  const few = await firstPageAmong(50);
  const many = await firstPageAmong(5_000);
  for (const [statusId, which] of [
    ['0', 'all'],
    ['3', 'the refused'],
  ] as const)
    await compare(
      `how cost grows: the viewer's first page of ${which}, ${REPEATS} times, among 5,000 unsent changes`,
      {
        beside: 'among 50',
        bare: () => few(statusId),
        ours: () => many(statusId),
        limit: 1.5,
      },
    );
}, 180_000);
