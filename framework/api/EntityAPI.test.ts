/*
 * Follows single records through EntityAPI: read with their pending change, kept, sent and
 * removed. Each test gets its own setUp, whose device can lose its network and whose clock is
 * moved by hand, so that queued events are posted when a test lets time pass. Expectations look at
 * three places: what LocalCache keeps, which requests went out and what the server's tables hold.
 */
import { expect, test } from 'vitest';
import type { EntityUploadRecord } from '../common/records/uploads';
import { startWork } from '../services/testing/work';

async function setUp() {
  const work = await startWork();
  const { EntityAPI } = await import('./EntityAPI');
  const { LocalCache } = await import('../common/cache/LocalCache');
  const assignment = work.server.store.table('ServiceAssignment').all()[0] ?? { PrimaryKey: '' };
  // Has just the two attributes that the reading uses: the name as key in the entity map, the id
  // to ask for sub-tables.
  const table = (name: string) => ({
    '@attributes': { name, tableid: work.server.store.table(name as never).definition.id },
  });
  // Builds a change with all that sending requires. Its childFilterParams are not empty, since
  // empty ones would be read back as null.
  const change = (status: EntityUploadRecord['status'], Description: string) =>
    ({
      entityId: assignment.PrimaryKey,
      entityName: 'ServiceAssignment',
      entityMap: { ServiceAssignment: { PrimaryKey: assignment.PrimaryKey, Description } },
      queueId: assignment.PrimaryKey,
      parentQueueId: '',
      filterGroupId: 'LIST',
      status,
      childFilterParams: { P0: 'parent' },
    }) as unknown as EntityUploadRecord;
  const read = (key = assignment.PrimaryKey) =>
    EntityAPI.fetchAllEntityAsPromise(
      table('ServiceAssignment'),
      [table('ServiceOrderHead'), table('ServiceRepairNotebook')],
      key,
    );
  return { ...work, EntityAPI, LocalCache, change, read, id: assignment.PrimaryKey };
}

test('a record is read with its sub-tables and what was changed in it, with and without a network', async () => {
  const { EntityAPI, change, read, device, id } = await setUp();
  expect(await read()).toMatchObject({
    Entity: { ServiceAssignment: { PrimaryKey: id }, ServiceOrderHead: { OrderNumber: expect.anything() } },
    CacheStatus: null,
  });
  await EntityAPI.saveToEntityCache(change('CACHED', 'changed'));
  device.setConnection('none');
  // Only Description was changed, so ServiceOrderHeadID and the order head must come from the
  // answers kept by the first read.
  expect(await read()).toMatchObject({
    Entity: {
      ServiceAssignment: { Description: 'changed', ServiceOrderHeadID: expect.anything() },
      ServiceOrderHead: { OrderNumber: expect.anything() },
    },
    CacheStatus: 'CACHED',
    ChildFilterParams: { P0: 'parent' },
  });
  // Without a network there is neither a kept answer nor a change to fall back on, so the error of
  // the main record is passed on.
  await expect(read('unknown')).rejects.toThrow();
  device.setConnection('wifi');
  await expect(read('unknown')).rejects.toThrow('There is no ServiceAssignment unknown');
});

test('notes that the office lacked when it was asked show without a network once they were sent, whatever else was read since', async () => {
  const { change, read, device, id } = await setUp();
  const { ServiceErrorReportAPI } = await import('./ServiceErrorReportAPI');
  const { EntityService } = await import('../services/EntityService');
  // This read leaves an empty answer for the notes on the device, older than the notes reported
  // next. It must not hide them later.
  expect((await read()).Entity).not.toHaveProperty('ServiceRepairNotebook');
  const { entityMap, ...report } = change('CACHED', 'changed');
  const notes = { TextData: 'Oil changed' };
  await ServiceErrorReportAPI.submitServiceErrorReportWithNotes({
    ...report,
    entityMap: { ...entityMap, ServiceRepairNotebook: notes },
  });
  await device.advance(120_000);
  // Asks for the main record alone, which makes its answer newer than the sent notes. The notes
  // still have to be measured by when their own table was asked for; measured by the latest
  // answer, they would count as outdated and vanish.
  await EntityService.get('ServiceAssignment', id);
  device.setConnection('none');
  expect((await read()).Entity).toMatchObject({ ServiceRepairNotebook: notes });
});

test('a change is sent and marked; one that lacks its place is neither kept nor sent', async () => {
  const { EntityAPI, LocalCache, change, device, server, requests, id } = await setUp();
  // Without filterGroupId the change is refused before anything is kept, which is why the cache
  // has no entry afterwards.
  const { filterGroupId: _, ...incomplete } = change('CACHED', 'lost');
  await expect(EntityAPI.updateEntityMainOnly(incomplete as EntityUploadRecord)).rejects.toThrow(
    'Incorrect arguments',
  );
  expect(await LocalCache.getEntityUpload(id)).toBeNull();

  await EntityAPI.updateEntityMainOnly(change('CACHED', 'sent'));
  // The status given was CACHED; queueing replaced it and noted the id of the event that carries
  // the change.
  expect(await LocalCache.getEntityUpload(id)).toMatchObject({
    status: 'QM_SYNC_IN_PROGRESS',
    eventId: expect.stringMatching(/^\d+$/),
  });
  await device.advance(120_000);
  expect(requests[0]?.line).toBe('POST /ServiceAssignment/Update');
  expect(server.store.table('ServiceAssignment').get(id)?.Description).toBe('sent');
});

test('what was never sent is removed without the server, all else through it', async () => {
  const { EntityAPI, LocalCache, change, device, requests, id } = await setUp();
  // CACHED_NEW says that the server has never had the record, so its removal ends on the device.
  await EntityAPI.saveToEntityCache(change('CACHED_NEW', 'new'));
  await EntityAPI.remove('ServiceAssignment', id);
  await device.advance(1_000);
  expect([await LocalCache.getEntityUpload(id), requests]).toEqual([null, []]);
  // The same id again, now with no change kept: it counts as a record of the server, and a DELETE
  // goes out.
  await EntityAPI.remove('ServiceAssignment', id);
  await device.advance(1_000);
  expect(requests[0]?.line).toBe(`DELETE /ServiceAssignment/Remove?ServiceAssignmentID=${id}`);
});

test('a change that still waits is not sent after the removal of its record', async () => {
  const { EntityAPI, LocalCache, change, device, id } = await setUp();
  // Offline, the change cannot leave before the removal is asked for.
  device.setConnection('none');
  await EntityAPI.saveToEntityCache({ ...change('CACHED', 'changed'), childFilterParams: { P0: id } });
  await EntityAPI.remove('ServiceAssignment', id);
  expect(await LocalCache.getCachedTransactionsPerAssignment(id)).toEqual([]);
  device.setConnection('wifi');
  await device.advance(60_000);
  // The entry stays, marked as removed, and its success is that of the removal.
  expect(await LocalCache.getEntityUpload(id)).toMatchObject({
    isRemoved: true,
    status: 'QM_SYNC_WITH_SUCCESS',
  });
});

test('rows of the agenda say what has become of their last status change', async () => {
  const { EntityAPI, change, id } = await setUp();
  const { updateCompleteFilterRowWithSyncStatus } = await import('./transactions/rowSyncStatus');
  const statusChange = change('QM_SYNC_STOPPED_SINCE_ERROR', '');
  await EntityAPI.saveToEntityCache({ ...statusChange, entityId: `${id}_1`, status: 'QM_SYNC_IN_PROGRESS' });
  // Saved after the one in progress, so the row has to show this status: the last change decides,
  // not the first.
  await EntityAPI.saveToEntityCache({ ...statusChange, entityId: `${id}_2` });
  const order = { ServiceOrderHead: { InternalOrderNumber: '0000100002' } };
  await EntityAPI.saveToEntityCache({ ...change('CACHED_NEW', ''), entityId: 'NEW', entityMap: order });
  // One row for each case: a lower-case key that must still match its changes, a new record that
  // gets its order number from the device, and a row without changes that comes back as it was.
  const rows = [id.toLowerCase(), 'NEW', 'OTHER'].map((PrimaryKey) => ({ PrimaryKey, Row: [] }));
  const { FilterRow } = await updateCompleteFilterRowWithSyncStatus({ MainTableID: '', FilterRow: rows });
  expect(FilterRow).toEqual([
    { ...rows[0], elementSyncStatus: 'QM_SYNC_STOPPED_SINCE_ERROR' },
    { ...rows[1], ServiceOrderHeadInternalOrderNumber: '0000100002' },
    rows[2],
  ]);
});
