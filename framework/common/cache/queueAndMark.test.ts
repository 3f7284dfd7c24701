/*
 * Checks that a change handed to queueAndMark is never lost or marked without its event, even when
 * the app dies midway. The first test repeats one save on a fresh in-memory device, passing start
 * a count that grows by one each round, until the save finishes first. The second lets the send
 * itself fail and then tries again.
 */
import { MemoryDevice } from 'platform/sql/memory';
import { beforeEach, expect, test } from 'vitest';
import { environment } from '../../core/environment';
import { settings } from '../../core/settings';
import { start } from '../testing/cache';
import { LocalCache } from './LocalCache';
import { queueAndMark } from './queueAndMark';

const line = {
  entityId: 'line',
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
    const change = { ...line, entityId: `l${calls}` }; // the killed run never ends its record's turn
    const device = await MemoryDevice.create();
    void start(device);
    await (await queue()).exec('CREATE TABLE event(id INTEGER PRIMARY KEY, body TEXT)');
    // Stored with quantity 1 first, so that a quantity of 2 afterwards proves the new change was
    // written.
    await LocalCache.upsertEntityAndMergeEntityMap({ ...change, entityMap: { ServiceLine: { Qty: 1 } } });

    const killed = start(device, calls);
    const outcome = await Promise.race([killed, queueAndMark(change, send).then(() => 'done')]);
    void start(device);
    const kept = await LocalCache.getEntityUpload(change.entityId);
    const isWaiting =
      kept?.status === 'CACHED' && kept.entityMap.ServiceLine?.Qty === 2 && kept.isBeingQueued;
    const isQueued = (await eventCount()) === 1;
    if (isQueued) expect(kept).toMatchObject({ entityMap: change.entityMap });
    // The reverse need not hold: killed between sending and marking, the event exists while the
    // record still waits.
    if (kept?.status === 'QM_SYNC_IN_PROGRESS') expect(isQueued).toBe(true);
    // The queue is looked at before isWaiting, since a queued but unmarked record still looks like
    // a waiting one.
    seen.add(
      outcome === 'done' ? 'done' : isQueued ? 'queued, not marked' : isWaiting ? 'sent later' : 'never kept',
    );
  }
  // A Set keeps the order of first insertion, so this also checks that later kills reach later
  // stages.
  expect([...seen]).toEqual(['never kept', 'sent later', 'queued, not marked', 'done']);
});

test('a change that could not be queued waits', async () => {
  void start(await MemoryDevice.create());
  await expect(queueAndMark(line, () => Promise.reject(new Error('disk full')))).rejects.toThrow('disk full');
  expect(await LocalCache.getEntityUpload('line')).toMatchObject({
    status: 'CACHED',
    eventId: 'NO_EVENT_ID',
  });
  // The content is unchanged and still waiting, so the retry keeps its revision and only gains an
  // event.
  await queueAndMark(line, async () => '8');
  expect(await LocalCache.getEntityUpload('line')).toMatchObject({
    status: 'QM_SYNC_IN_PROGRESS',
    eventId: '8',
  });
});
