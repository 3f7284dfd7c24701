/*
 * Exercises the life of pending changes in LocalCache on a real SQL engine in memory: how saves of
 * one record merge, whose they are, how they are found, and what cleaning leaves. Each test stores
 * uploads for the signed-in user and reads them back by id, assignment, list or status. The order
 * of saves matters throughout, because dates come from a clock that moves on at each reading and
 * lists are sorted by them.
 */
import { SqlDatabase } from 'platform/sql/database';
import { startSqlInMemory } from 'platform/sql/memory';
import { beforeEach, expect, test, vi } from 'vitest';
import { setEnvironment } from '../../core/environment';
import { settings } from '../../core/settings';
import { changedIn, newsOf } from '../entities/news';
import type { EntityRecord, EntityUploadRecord } from '../records/uploads';
import { LocalCache } from './LocalCache';

vi.spyOn(console, 'error').mockReturnValue(undefined); // what is refused here is logged

/**
 * Records are kept per owner, so a call of this in the middle of a test changes what all later
 * calls can see.
 */
const signIn = (owner: string) => settings.remember('owner', owner);
/**
 * What is given in `more` replaces a default as a whole: other childFilterParams, for example,
 * drop the P0 that ties the change to assignment a1.
 */
const change = (entityId: string, more: object = {}) => ({
  entityId,
  entityName: 'ServiceLine',
  entityMap: { ServiceLine: { PrimaryKey: entityId } },
  childFilterParams: { P0: 'a1' },
  ...more,
});
const idsOf = (uploads: readonly { entityId: string }[]) => uploads.map(({ entityId }) => entityId);

let now = 1000;
// The tests share the clock but not the data, and each begins signed in as the same user.
beforeEach(async () => {
  const call = await startSqlInMemory();
  setEnvironment({ openDatabase: (name) => SqlDatabase.open(call, name), now: () => now++ });
  signIn('ANN@DEMO');
});

test('overlapping changes of one record keep the fields of both', async () => {
  await LocalCache.upsertEntityAndMergeEntityMap({
    ...change('l1', { status: 'CACHED_NEW', errorMsg: 'old' }),
    entityMap: { ServiceLine: { Qty: 1, Remark: 'a', SerialNumber: null } },
  });
  // Neither save waits for the other. If both read the record before either wrote it, the later
  // write would lose the Qty or the Remark of the other.
  const written = await Promise.all([
    LocalCache.upsertEntityAndMergeEntityMap({ entityId: 'L1', entityMap: { ServiceLine: { Qty: 2 } } }),
    LocalCache.upsertEntityAndMergeEntityMap({
      entityId: 'l1',
      errorMsg: '',
      entityMap: { ServiceLine: { Remark: 'b', Qty: undefined }, ServiceLineAddress: { City: 'Ulm' } },
    }),
  ]);
  // An undefined Qty leaves the 2 of the other save alone, while the empty errorMsg does replace
  // "old". The status, which neither save names, stays, and so does the null.
  const entityMap = {
    ServiceLine: { Qty: 2, Remark: 'b', SerialNumber: null },
    ServiceLineAddress: { City: 'Ulm' },
  };
  // The second save gives back the merged map with the Qty of the first, so callers see what is
  // stored and not merely what they passed.
  expect(written[1]).toEqual(entityMap);
  expect(await LocalCache.getEntityUpload('l1')).toMatchObject({
    entityId: 'L1',
    status: 'CACHED_NEW',
    errorMsg: '',
    childFilterParams: { P0: 'a1' },
    entityMap,
  });
});

test('what the server has taken lies over older answers alone, and what was only read is not sent', async () => {
  const PrimaryKey = 'l1';
  const save = (ServiceLine: EntityRecord, more: object) =>
    LocalCache.upsertEntityAndMergeEntityMap({ ...change(PrimaryKey, more), entityMap: { ServiceLine } });
  await save({ PrimaryKey, Remark: 'a', Qty: 1 }, { status: 'QM_SYNC_WITH_SUCCESS' });
  // A time between the first save and the next ones: an answer asked for at this moment can
  // already hold the first, but not what follows.
  const later = now++;
  const typed = { Qty: 2, ProductNo: 'SEAL' };
  // In the first round Qty goes from a known 1 to 2. In the second the known value is 2 as well,
  // yet the change still waits and must not be dropped as being no difference.
  for (const Qty of [1, 2]) // the second save repeats what still waits
    await save(typed, { status: 'CACHED', known: { ServiceLine: { ...typed, Qty } } });

  const record = (await LocalCache.getEntityUpload(PrimaryKey)) ?? expect.unreachable();
  expect(record.entityMap.ServiceLine).toEqual({ PrimaryKey, Remark: 'a', Qty: 2, ProductNo: 'SEAL' });
  // ProductNo was typed just as it was known, so it is stored but not sent. The primary key goes
  // along to say which record it is.
  expect(changedIn(record)).toEqual({ ServiceLine: { PrimaryKey, Qty: 2 } });
  const newsFor = (askedAt: number) => newsOf(record, () => askedAt).ServiceLine;
  // The clock starts at 1000, so an answer asked for at 1 is older than both saves and gets Remark
  // and Qty laid over it. The one asked for in between lacks only the Qty.
  expect([newsFor(1), newsFor(later)]).toEqual([
    { PrimaryKey, Remark: 'a', Qty: 2 },
    { PrimaryKey, Qty: 2 },
  ]);
});

test('what is added to a copy of a record does not take back a save that was made meanwhile', async () => {
  const save = (Qty: number) =>
    LocalCache.upsertEntityAndMergeEntityMap({ entityId: 'l1', entityMap: { ServiceLine: { Qty } } });
  const amend = async (copy: EntityUploadRecord | null) =>
    copy &&
    LocalCache.amendEntityUpload({
      ...copy,
      entityMap: { ...copy.entityMap, Product: { PrimaryKey: 'p1' } },
    });
  await save(1);
  const copy = await LocalCache.getEntityUpload('l1');
  await save(2);
  // The copy still says Qty 1 while 2 is stored. The whole amendment is passed over, Product
  // included, because writing it would bring the 1 back.
  await amend(copy);
  expect((await LocalCache.getEntityUpload('l1'))?.entityMap).toEqual({ ServiceLine: { Qty: 2 } });
  // With a fresh copy the same addition is accepted, so a caller whose amendment was passed over
  // can read again and repeat it.
  await amend(await LocalCache.getEntityUpload('l1'));
  expect((await LocalCache.getEntityUpload('l1'))?.entityMap.Product).toEqual({ PrimaryKey: 'p1' });
});

test('a change belongs to its user, and no cleaning takes it away', async () => {
  // One change still waits and one has already succeeded; only the first is expected to outlast
  // the cleaning below.
  await LocalCache.storeEntitiesUpload([change('l1'), change('l2', { status: 'QM_SYNC_WITH_SUCCESS' })]);
  for (const assignment of ['a1', 'a2'])
    await LocalCache.saveTimeReport(assignment, `${assignment}-l1`, 1, 2, 3);
  signIn('BOB@DEMO');
  expect(await LocalCache.getServiceLines('a1')).toEqual([]);
  expect(await LocalCache.retrieveCacheTransactionsCount('0', 0, 0)).toBe(0);
  // Another user now tries each way of removing: by id, by assignment and by clearing everything.
  await LocalCache.removeEntityUpload('l1');
  await LocalCache.removeChildEntityUpload('a1');
  await LocalCache.clearLocalCache();
  // With nobody signed in, a read finds nothing, but a save is refused with an error, since a
  // change without an owner would never be sent.
  signIn('');
  expect(await LocalCache.getEntityUpload('l1')).toBeNull();
  await expect(LocalCache.upsertEntityAndMergeEntityMap(change('l3'))).rejects.toThrow('nobody is signed in');
  signIn('ANN@DEMO');
  expect(idsOf(await LocalCache.getServiceLines('A1'))).toEqual(['L1']);
  // The report of a1 outlasts the clearing along with the unsent change of that assignment; a2 has
  // no such change and loses its report.
  expect(await LocalCache.getTimeReport('a1')).toHaveLength(1);
  expect(await LocalCache.getTimeReport('a2')).toHaveLength(0);
});

test('an empty id matches nothing, and an id in any letter case its own', async () => {
  // One record has a real parent, one has none and one has an empty text for it. A careless
  // comparison with an empty id could hit either of the last two.
  await LocalCache.storeEntitiesUpload([
    change('l1', { filterGroupId: 'g' }),
    change('l2', { childFilterParams: {} }),
    change('l3', { childFilterParams: { P0: '' } }),
  ]);
  await LocalCache.removeChildEntityUpload('');
  await LocalCache.removeEntityUpload('');
  expect(await LocalCache.updateParentSyncStatusOfDependentQueue({ queueId: '', status: 'CACHED' })).toBe(0);
  // The percent sign is an id like any other here; as a wildcard it would match every assignment.
  expect(await LocalCache.getCachedTransactionsOfMultipleAssignments(['', '%'])).toEqual([]);
  expect(await LocalCache.getLinkedEntities('', '')).toEqual([]);
  expect(await LocalCache.getCachedFilterEntities('', {}, true)).toEqual([]);
  expect(await LocalCache.getCachedFilterEntities('G', { P0: '' }, false, true)).toEqual([]);
  // All three are still there, so the two removals with an empty id took nothing.
  expect(await LocalCache.retrieveCacheTransactionsCount('0', 0, 0)).toBe(3);
  await LocalCache.removeEntityUpload('l2');
  // Takes l1, whose P0 is "a1", and leaves L3 with its empty P0.
  await LocalCache.removeChildEntityUpload('A1');
  expect(idsOf(await LocalCache.retrieveCacheTransactions(10, 0, '0', 0, 0))).toEqual(['L3']);
});

test('the changes of an assignment come oldest first, those of an equipment by their list', async () => {
  const meter = { entityName: 'EquipmentMeter', filterGroupId: 'meters' };
  await LocalCache.upsertEntityAndMergeEntityMap(change('l1'));
  // This P0 joins an assignment and an equipment, so the change counts for a1 as well as for the
  // meters of e1.
  await LocalCache.upsertEntityAndMergeEntityMap(
    change('m1', { ...meter, childFilterParams: { P0: 'a1_e1' } }),
  );
  await LocalCache.upsertEntityAndMergeEntityMap(change('m2', { ...meter, childFilterParams: { P2: 'E1' } }));
  // "a11" begins with "a1" and must not be counted there: a search by prefix alone would give a1
  // three changes.
  await LocalCache.upsertEntityAndMergeEntityMap(change('x1', { childFilterParams: { P0: 'a11' } }));
  // Saving l1 again makes it younger than m1, so age goes by the last save and not by the first.
  await LocalCache.upsertEntityAndMergeEntityMap({ entityId: 'l1', entityMap: { ServiceLine: { Qty: 2 } } });

  expect(idsOf(await LocalCache.getCachedTransactionsPerAssignment('A1'))).toEqual(['M1', 'L1']);
  // a2 has no changes and gets no row instead of a zero. The ids come back as they were asked for.
  expect(await LocalCache.getCachedTransactionsCountByAssignmentIDs(['a1', 'a2', 'A11'])).toEqual([
    { CachedTransactionsCount: 2, serviceAssignmentID: 'a1' },
    { CachedTransactionsCount: 1, serviceAssignmentID: 'A11' },
  ]);
  const list = (params: object, offline?: boolean) =>
    LocalCache.getCachedFilterEntities('METERS', params, false, offline).then(idsOf);
  expect(await list({ P0: 'A1_E1' })).toEqual(['M1']);
  // Offline, the equipment decides: m1 was saved under another assignment and m2 names E1 in P2,
  // yet both belong to the list of E1.
  expect(await list({ P0: 'A9_E1' }, true)).toEqual(['M1', 'M2']);
});

test('the transaction viewer pages by status and date, newest first', async () => {
  const statuses = [
    'CACHED',
    'QM_SYNC_IN_PROGRESS',
    'QM_SYNC_STOPPED_SINCE_ERROR',
    'NO_ENTITY_STATUS',
    'CACHED_NEW',
  ];
  // Each save reads the clock once, so the record li is dated start + i. A further reading within
  // a save would shift the dates asked for below.
  const start = now;
  for (const [i, status] of statuses.entries()) {
    await LocalCache.upsertEntityAndMergeEntityMap(change(`l${i}`, { status }));
  }
  const page = (...asked: Parameters<typeof LocalCache.retrieveCacheTransactions>) =>
    LocalCache.retrieveCacheTransactions(...asked).then(idsOf);
  // The second argument counts pages from zero, not rows. Newest first the order is L4, L3, L2,
  // L1, L0, and page 1 of size 2 skips the first two.
  expect(await page(2, 1, '0', 0, 0)).toEqual(['L2', 'L1']);
  // The status argument stands for a group: "2" covers CACHED and CACHED_NEW, while "0" above sets
  // no limit. Dates of 0 set none either.
  expect(await page(9, 0, '2', 0, 0)).toEqual(['L4', 'L0']);
  // Both ends of the range belong to it: L0 is dated exactly start and L1 exactly start + 1.
  expect(await page(9, 0, '0', start, start + 1)).toEqual(['L1', 'L0']);
  expect(await LocalCache.retrieveCacheTransactionsCountWithServiceAssignmentID('A1', '3', 0, 0)).toBe(1);
  expect(await LocalCache.getEntityCountByStatus(['CACHED', 'CACHED_NEW'])).toBe(2);
});

test('a reading counts on the assignment where it is taken as soon as it is saved, and on the one before', async () => {
  const readOn = async (job: string) =>
    (await LocalCache.getReportedAssignmentMeterReading(job)).map(({ ReadingValue }) => ReadingValue);
  // The same record is saved twice, and the second save moves it to a2. The reading on a1 can then
  // no longer come from the record, only from the note that changeRecords writes along with each
  // save.
  for (const [job, LastMeterReadingValue] of Object.entries({ a1: 7, a2: 9 }))
    await LocalCache.upsertEntityAndMergeEntityMap({
      ...{ entityId: 'm1', entityName: 'AssignmentMeter', status: 'CACHED' },
      ...{ entityMap: { EquipmentMeter: { LastMeterReadingValue } }, childFilterParams: { P0: `${job}_e1` } },
    });
  // Readings come back as text although they were saved as numbers.
  expect([await readOn('a1'), await readOn('a2')]).toEqual([['7'], ['9']]);
});
