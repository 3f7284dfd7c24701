/*
 * Compares queueing changes through the core with writing like rows straight into a second
 * database that has the same schema. The core is set up once, with ANNA signed in and a fetch that
 * answers at once; the bare side gets its statements from bareRows. The variable connection is
 * shared by all: it is 'none' while a comparison runs, so that nothing is sent meanwhile, and
 * 'wifi' while the second test empties its queues. That test first builds up a history of sent
 * changes and then repeats the first comparison.
 */
import { startSqlWorker } from 'platform/sql/browser';
import { SqlDatabase } from 'platform/sql/database';
import { beforeAll, test } from 'vitest';
import { compare } from '../../../tools/compare';
import { registerAuthorization } from '../auth/authorization';
import { setOwner } from '../auth/owner';
import { database, openCoreDatabase } from '../database/database';
import { migrate } from '../database/schema';
import { setEnvironment } from '../environment';
import { keep } from '../read/responseCache';
import { settings } from '../settings';
import { noSecrets } from '../testing/noSecrets';
import { create, update } from '../write/write';
import { queueHooks } from './hooks';
import { queueManager, startQueues } from './queueManager';

const CHANGES = 100;
/**
 * Divided by CHANGES this gives 100 passes of queueing and sending in the second test.
 */
const SENT_BEFORE = 10_000;
const ENDPOINT = 'https://server.test';
const LINE = { PrimaryKey: 'LINE', Qty: 2, Description: 'Hydraulic pump replaced. '.repeat(10) };
const NOW = '2026-01-05T08:00:00.000Z';
const numbers = Array.from({ length: CHANGES }, (_, number) => number);

const call = startSqlWorker();
const open = (name: string) => SqlDatabase.open(call, `queue-${name}`);
let connection = 'none';

/** Opens a new database: the browser's profile outlives a run. */
async function openEmpty(name: string): Promise<SqlDatabase> {
  // The database is opened to be removed and then opened anew, so migrate starts from an empty
  // one.
  await (await open(name)).remove();
  const db = await open(name);
  await migrate(db);
  return db;
}

beforeAll(async () => {
  setEnvironment({
    secrets: noSecrets,
    openDatabase: open,
    connectionType: () => connection,
    fetch: async () => Response.json({}),
  });
  await openEmpty('core');
  await openCoreDatabase();
  await settings.load({ endpointUrl: ENDPOINT });
  await setOwner('ANNA', ENDPOINT);
  registerAuthorization(async (options) => options);
  // With a settleRecords hook, deliverAll deletes each outcome once the hook resolves. Without one
  // it returns early, and the outcomes of sent changes would pile up.
  queueHooks.register({ settleRecords: async () => undefined });
  await startQueues();
});

/** The rows that a change leaves, written into a database of their own. */
async function bareRows(name: string) {
  const db = await openEmpty(name);
  // Counts on through all rounds, so no two rows get the same eventId.
  let eventId = 0;
  const insert = `INSERT INTO QueueEvent(eventId, owner, queueId, dependedQueueId, type, url, createDate, postData, ajaxOptions, delta)
    VALUES(?, 'ANNA', ?, '', 'UPDATE', '/ServiceLine/Update', ?, ?, ?, ?)`;
  const options = '{"type":"POST","urlResource":"/ServiceLine/Update"}';
  const event = (number: number, delta = '') => ({
    sql: insert,
    lists: [[++eventId, `Q${number}`, NOW, JSON.stringify(LINE), options, delta]],
  });
  const answer = () => ({
    sql: 'INSERT OR REPLACE INTO KeptAnswer(owner, key, timestamp, body) VALUES(?, ?, ?, ?)',
    lists: [['ANNA', '/LINE', NOW, JSON.stringify(LINE)]],
  });
  return { db, event, answer };
}

/**
 * Queues one change in each of Q0 to Q99 and awaits it before the next, so the changes cannot
 * share one write.
 */
async function queueChanges(write: typeof update, cache: boolean): Promise<void> {
  for (const number of numbers) {
    const carries = [{ id: 'LINE', revision: number, isLast: true }];
    await write({ urlResource: '/ServiceLine/Update', data: LINE, zelk: { cache, carries } }, `Q${number}`);
  }
}

async function compareQueueing(when: string): Promise<void> {
  const { db, event } = await bareRows('bare');
  await compare(`queueing ${CHANGES} changes one after another, ${when}`, {
    rounds: 45,
    limit: 1.2,
    bare: async () => {
      // One batch for each change, not one for all 100: the core's side also finishes a change
      // before it begins the next.
      for (const number of numbers) await db.batch([event(number)]);
    },
    ours: () => queueChanges(update, false),
  });
}

test('queueing changes', async () => {
  await compareQueueing('the first ones');

  const { db, event, answer } = await bareRows('bare');
  // Stores the answer that the changes with cache set are to show in; the bare side writes a delta
  // and an answer in its place.
  await keep('/ServiceLine/Get?ServiceLineID=LINE', LINE);
  const delta = JSON.stringify({ key: '/LINE', was: LINE });
  await compare(`queueing ${CHANGES} changes that show in a kept answer`, {
    rounds: 45,
    limit: 1.2,
    bare: async () => {
      for (const number of numbers) await db.batch([event(number, delta), answer()]);
    },
    ours: () => queueChanges(update, true),
  });
});

test('queueing does not slow down with what was sent', async () => {
  await database().exec('PRAGMA synchronous = off'); // these need not outlive a power cut
  const start = performance.now();
  // Each pass queues 100 changes offline and then sends them, so the history grows while the
  // waiting events stay few.
  for (let sent = 0; sent < SENT_BEFORE; sent += CHANGES) {
    connection = 'none';
    await queueChanges(create, false);
    connection = 'wifi';
    await queueManager.syncAllWithSyncStatusError();
    // Waits until no queue holds an event, and leaves 5 ms between looks for the sending to go on.
    while ((await queueManager.getQueueIdForAllNonEmptyQueues()).length) {
      await new Promise((resolve) => setTimeout(resolve, 5));
    }
  }
  console.log(
    `BENCH queueing and sending ${SENT_BEFORE} changes: ${((performance.now() - start) / 1000).toFixed(1)} s`,
  );
  // Offline and with full syncing again, so that the comparison measures neither sending nor
  // writes that skip the disk.
  connection = 'none';
  await database().exec('PRAGMA synchronous = full');
  await compareQueueing(`after ${SENT_BEFORE} sent ones`);
});
