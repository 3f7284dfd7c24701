/*
 * Measures whether three cache operations cost about the same on a device with many records as on
 * one with few. Two databases are filled through LocalCache before the tests, and each test then
 * runs the same work on both, with the environment's openDatabase deciding which one is used. The
 * fills must come first, since the work reads and changes records from the middle of what they
 * stored.
 */
import { startSqlWorker } from 'platform/sql/browser';
import { SqlDatabase } from 'platform/sql/database';
import { beforeAll, test } from 'vitest';
import { compare } from '../../../tools/compare';
import { environment, setEnvironment } from '../../core/environment';
import { settings } from '../../core/settings';
import { LocalCache } from './LocalCache';

const GROUP = 'LINES';
const PER_ASSIGNMENT = 10;
/**
 * Ten neighbours share an assignment through P0: numbers 50 to 59 all get ASSIGNMENT-5.
 */
const changeOf = (i: number) => ({
  entityId: `LINE-${i}`,
  queueId: `LINE-${i}`,
  entityName: 'ServiceLine',
  filterGroupId: GROUP,
  childFilterParams: { P0: `ASSIGNMENT-${Math.floor(i / PER_ASSIGNMENT)}` },
  entityMap: { ServiceLine: { PrimaryKey: `LINE-${i}`, Qty: i, Remark: 'changed on the way '.repeat(20) } },
});
const rowOf = (i: number) => ({
  PrimaryKey: `ROW-${i}`,
  Row: Array.from({ length: 12 }, (_, column) => ({
    ColumnOrder: column + 1,
    PrimaryKey: null,
    Value: `value ${i} of column ${column}`,
  })),
});

const call = startSqlWorker();
/** A device with so many pending changes and cached list rows. */
async function fill(name: string, changes: number, rows: number) {
  // The device keeps this one function because DatabaseFile finds an open file by the function's
  // identity; a fresh closure for each run would open the database again and add that to the cost.
  // The name in front keeps the two devices' files apart.
  const openDatabase = (file: string) => SqlDatabase.open(call, `${name}-${file}`);
  setEnvironment({ openDatabase });
  await LocalCache.storeEntitiesUpload(Array.from({ length: changes }, (_, i) => changeOf(i)));
  const content = { MainTableID: '', FilterRow: Array.from({ length: rows }, (_, i) => rowOf(i)) };
  await LocalCache.saveFilterContent(GROUP, '', content);
  return { openDatabase, changes, rows };
}
type Device = Awaited<ReturnType<typeof fill>>;
let few: Device;
let many: Device;

beforeAll(async () => {
  settings.remember('owner', 'ANN@DEMO');
  few = await fill(`few${environment.now()}`, 100, 100);
  many = await fill(`many${environment.now()}`, 10_000, 5_000);
}, 120_000);

const REPEATS = 20;
const on = (device: Device, work: (device: Device, i: number) => Promise<unknown>) => async () => {
  setEnvironment({ openDatabase: device.openDatabase });
  for (let i = 0; i < REPEATS; i++) await work(device, i);
};
/**
 * Starts halfway and moves on by one with each repeat: 50 to 69 among 100. The last list page
 * there still gets its full 30 rows, as 69 + 30 = 99.
 */
const middle = (count: number, i: number) => Math.floor(count / 2) + i;

test.each<[string, (device: Device, i: number) => Promise<unknown>]>([
  [
    "an assignment's changes",
    ({ changes }, i) =>
      LocalCache.getCachedTransactionsPerAssignment(
        `ASSIGNMENT-${Math.floor(middle(changes, i) / PER_ASSIGNMENT)}`,
      ),
  ],
  [
    'merging one change',
    ({ changes }, i) =>
      LocalCache.upsertEntityAndMergeEntityMap({
        entityId: `LINE-${middle(changes, i)}`,
        entityMap: { ServiceLine: { Qty: i } },
      }),
  ],
  [
    'a list page',
    ({ rows }, i) => LocalCache.getFilterContent(GROUP, { offset: middle(rows, i), count: 30 }),
  ],
])('%s', async (name, work) => {
  // The title states the sizes as plain text, so it must change along with the fills.
  await compare(`how cost grows: cache, ${name}, ${REPEATS} times, among 10,000 changes and 5,000 rows`, {
    beside: 'among 100',
    bare: on(few, work),
    ours: on(many, work),
    limit: 1.5,
  });
});
