import { MemoryDevice } from 'platform/sql/memory';
import { beforeEach, expect, test } from 'vitest';
import { environment } from '../../core/environment';
import { settings } from '../../core/settings';
import { start } from '../testing/cache';
import { LocalCache } from './LocalCache';
import { queueAndMark } from './queueAndMark';

const change = {
  entityId: 'l1',
  entityName: 'ServiceLine',
  status: 'QM_SYNC_WITH_SUCCESS', // of the change before this one
  entityMap: { ServiceLine: { Qty: 2 } },
  childFilterParams: { P0: 'a1' },
} as const;

const queue = () => environment.openDatabase('queue');
async function send(): Promise<string> {
  const { insertId } = await (await queue()).exec(`INSERT INTO event(body) VALUES('l1')`);
  return String(insertId);
}
const eventCount = async () => (await (await queue()).exec('SELECT * FROM event')).rows.length;

beforeEach(() => settings.remember('owner', 'ANN@DEMO'));

test('killed at any step, the change is queued, or waits to be sent, or was never confirmed', async () => {
  const seen = new Set<string>();
  for (let calls = 0; !seen.has('done'); calls++) {
    const device = await MemoryDevice.create();
    void start(device);
    await (await queue()).exec('CREATE TABLE event(id INTEGER PRIMARY KEY, body TEXT)');
    await LocalCache.upsertEntityAndMergeEntityMap({ ...change, entityMap: { ServiceLine: { Qty: 1 } } });

    const killed = start(device, calls);
    const outcome = await Promise.race([killed, queueAndMark(change, send).then(() => 'done')]);
    void start(device);
    const kept = await LocalCache.getEntityUpload('l1');
    const isWaiting = kept?.status === 'CACHED' && kept.entityMap.ServiceLine?.Qty === 2;
    const isQueued = (await eventCount()) === 1;
    if (isQueued) expect(kept).toMatchObject({ entityMap: change.entityMap });
    if (kept?.status === 'QM_SYNC_IN_PROGRESS') expect(isQueued).toBe(true);
    seen.add(outcome === 'done' ? 'done' : isQueued ? 'sent twice' : isWaiting ? 'sent later' : 'never kept');
  }
  expect([...seen]).toEqual(['never kept', 'sent later', 'sent twice', 'done']);
});

test('what the server answered meanwhile is not overwritten; a change that could not be queued waits', async () => {
  void start(await MemoryDevice.create());
  await queueAndMark(change, async () => {
    await LocalCache.upsertEntityAndMergeEntityMap({ entityId: 'L1', status: 'QM_SYNC_STOPPED_SINCE_ERROR' });
    return '7';
  });
  expect(await LocalCache.getEntityUpload('l1')).toMatchObject({ status: 'QM_SYNC_STOPPED_SINCE_ERROR' });

  await expect(queueAndMark(change, () => Promise.reject(new Error('disk full')))).rejects.toThrow(
    'disk full',
  );
  expect(await LocalCache.getEntityUpload('l1')).toMatchObject({ status: 'CACHED', eventId: 'NO_EVENT_ID' });
  await queueAndMark(change, async () => '8');
  expect(await LocalCache.getEntityUpload('l1')).toMatchObject({
    status: 'QM_SYNC_IN_PROGRESS',
    eventId: '8',
  });
});
