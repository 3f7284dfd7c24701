// Order and proof through corrections, give-ups, kills and damage: the smallest cases of what seeded runs have found.
import { expect, test } from 'vitest';
import type { Send } from '../../common/cache/queueAndMark';
import { changedIn } from '../../common/entities/news';
import type { EntityRecord, EntityUpload } from '../../common/records/uploads';
import { createDevice, type Device } from '../../core/testing/device';
import { HOUR_MS } from '../testing/work';

const [SENT, REFUSED] = ['QM_SYNC_WITH_SUCCESS', 'QM_SYNC_STOPPED_SINCE_ERROR'];
const ENDPOINT = 'https://server.test/REST';

/** A device whose server notes each post as "address id value", and refuses those that match `refuses`. */
async function createPlace() {
  const device = await createDevice();
  // The starting pattern fits only an empty text, and a post holds at least its address, so
  // nothing is refused until a test sets another pattern.
  const server = { posts: [] as string[], refuses: /^$/ };
  device.fetch = async (request) => {
    // These requests are answered but not noted, so that the expected posts list only what carries
    // a change.
    if (request.method === 'HEAD') return Response.json({});
    const [, address] = request.url.split(`${ENDPOINT}/`);
    // Without its quotes a JSON body reads like {PrimaryKey:A,Qty:1}, which is what patterns such
    // as /Qty:1/ and the helper inShort rely on.
    const post = `${address} ${await request.text()}`.replaceAll('"', '').trim();
    server.posts.push(post);
    return Response.json({}, { status: server.refuses.test(post) ? 400 : 200 });
  };
  return { device, server, ...(await start(device)) };
}

/**
 * Called again with the same device, this plays the next start of the app after a kill or damage.
 * The modules are imported only once the app has started, so a test has to go on with the helpers
 * of the latest call.
 */
async function start(device: Device) {
  const { zelk } = await device.startBare(async () => (await import('../testing/app')).startApp());
  const { LocalCache } = await import('../../common/cache/LocalCache');
  const { queueAndMark } = await import('../../common/cache/queueAndMark');
  const { removeRecord } = await import('../../common/cache/removeRecord');
  const { EntityService } = await import('../EntityService');
  const { queueWrite } = await import('../executor/queueWrite');
  const to =
    (address: string): Send =>
    ({ entityId, entityMap }, write) =>
      queueWrite([address], `${entityId} ${entityMap.Line?.Qty}`, write);
  return {
    zelk,
    LocalCache,
    EntityService,
    // The first address goes to the send that queueAndMark requires, and further ones become
    // additional requests of the same save. A line A with quantity 1 is posted as "Work A 1".
    queue: (change: EntityUpload, first = 'Work', ...more: string[]) =>
      queueAndMark(change, to(first), ...more.map(to)),
    /** Queues the line as a row of its own, or in a list when the address takes several. */
    queueRow: (change: EntityUpload, address: string, query = {}) =>
      queueAndMark(change, ({ entityId, entityMap }, write) => {
        const Value = { PrimaryKey: entityId, ...entityMap.Line };
        return queueWrite([address], address.endsWith('Multiple') ? [{ Value }] : Value, { ...write, query });
      }),
    /** Saves these columns of a line, and queues what has to be sent of it. */
    queueChanges: (PrimaryKey: string, columns: EntityRecord, ...more: Send[]) =>
      queueAndMark(
        { entityId: PrimaryKey, entityName: 'Line', entityMap: { Line: { PrimaryKey, ...columns } } },
        (record, write) => queueWrite(['Line', 'Update'], changedIn(record).Line, write),
        ...more,
      ),
    remove: (change: EntityUpload) =>
      removeRecord(change, ({ entityId }, write) => EntityService.remove('Line', entityId, write)),
    /** The records' statuses after an hour. */
    async later(...ids: string[]) {
      // Without ids this only lets the hour pass, in which waiting requests get their turns and
      // retries.
      await device.advance(HOUR_MS);
      return Promise.all(ids.map(async (id) => (await LocalCache.getEntityUpload(id))?.status));
    },
  };
}

const line = (entityId: string, Qty: number, more?: Partial<EntityUpload>): EntityUpload => ({
  entityId,
  entityMap: { Line: { Qty } },
  ...more,
});

test('a new record stays new when it is saved again', async () => {
  const { LocalCache, later } = await createPlace();
  await LocalCache.upsertEntityAndMergeEntityMap(line('A', 1, { status: 'CACHED_NEW' }));
  await LocalCache.upsertEntityAndMergeEntityMap(line('A', 2, { status: 'CACHED' }));
  expect(await later('A')).toEqual(['CACHED_NEW']);
});

test('the second request of a save can be corrected, and does not pass for the first', async () => {
  const { device, server, queue, later } = await createPlace();
  server.refuses = /Faults A 1/;
  await queue(line('A', 1), 'Work', 'Faults');
  expect(await later('A')).toEqual([REFUSED]);
  const answer = device.fetch;
  // Only Work fails, as it would without a network, and before anything is noted. That is no
  // refusal, so the request stays queued and is tried again.
  device.fetch = (request) =>
    request.url.endsWith('Work') ? Promise.reject(new TypeError()) : answer(request);
  await queue(line('A', 2), 'Work', 'Faults');
  // The first two posts were "Work A 1" and "Faults A 1", hence the slice. "Faults A 2" takes the
  // place of the refused request and arrives, yet the record has to stay in progress as long as
  // "Work A 2" is still due.
  expect([await later('A'), server.posts.slice(2)]).toEqual([['QM_SYNC_IN_PROGRESS'], ['Faults A 2']]);
  device.fetch = answer;
  expect(await later('A')).toEqual([SENT]);
});

/** A post of `queueRow` as "address quantity". */
const inShort = (post: string): string => post.replace(/ .*Qty:(\d).*/, ' $1');

// In the second case Update 1 is refused and SaveMultiple 2 waits behind it. The third save goes
// out as Update 3, and the waiting request then has to bring 3 as well: with its own 2 it would
// put an older value over the newer one.
test.each([
  ['corrects the refused event', ['SaveMultiple', 'Update'], ['SaveMultiple 2', 'Update 2']],
  ['lets no older value land last', ['Update', 'SaveMultiple', 'Update'], ['Update 3', 'SaveMultiple 3']],
])('a correction that goes to another address than an older save %s', async (_, addresses, posts) => {
  const { server, queueRow, later } = await createPlace();
  server.refuses = /Qty:1/;
  for (const [index, address] of addresses.entries()) {
    if (index === addresses.length - 1) expect(await later('A')).toEqual([REFUSED]);
    // Emptied before each save, so that in the end only the posts after the last one are compared.
    server.posts.length = 0;
    await queueRow(line('A', index + 1), address);
  }
  expect([await later('A'), server.posts.map(inShort)]).toEqual([[SENT], posts]);
});

test('the server has a record once its corrected creation has arrived, whatever becomes of the saves behind', async () => {
  const { server, LocalCache, queue, later } = await createPlace();
  // The creation fails with quantity 1 and passes with 3. The request to Date behind it is refused
  // whatever its quantity, so the record ends as refused although the server has it.
  server.refuses = /Work A 1|Date/;
  await queue(line('A', 1, { status: 'CACHED_NEW' }));
  await queue(line('A', 2), 'Date');
  await later();
  await queue(line('A', 3));
  await later();
  expect(await LocalCache.getEntityUpload('A')).toMatchObject({
    serverHasIt: 'YES',
    status: REFUSED,
  });
});

test('a reading for another assignment is no correction of the refused one', async () => {
  const { server, queueRow, later } = await createPlace();
  server.refuses = /Qty:1/;
  await queueRow(line('A', 1), 'Update', { JobID: 'X' });
  await later();
  await queueRow(line('A', 2), 'Update', { JobID: 'Y' });
  // The last post is still the one for X: the reading for Y neither replaces the refused request
  // nor leaves ahead of it.
  expect([await later('A'), inShort(server.posts.at(-1) ?? '')]).toEqual([[REFUSED], 'Update?JobID=X 1']);
});

test('a child waits again when the creation of its parent is given up', async () => {
  const { server, EntityService, queue, later } = await createPlace();
  server.refuses = /PARENT/;
  await queue(line('PARENT', 1, { status: 'CACHED_NEW' }));
  await queue(line('CHILD', 1, { parentQueueId: 'PARENT' }));
  await later();
  await EntityService.removeRequestInQueue('PARENT');
  // Both records go back to the status from before they were queued, and the single post shows
  // that the child has not left without its parent.
  expect([await later('PARENT', 'CHILD'), server.posts]).toEqual([
    ['CACHED_NEW', 'CACHED'],
    ['Work PARENT 1'],
  ]);
});

test('a child that waited for a given-up creation does not overtake its parent when that is queued anew at once', async () => {
  const { server, EntityService, queue, later } = await createPlace();
  server.refuses = /PARENT 1/;
  await queue(line('PARENT', 1, { status: 'CACHED_NEW' }));
  await queue(line('CHILD', 1, { parentQueueId: 'PARENT' }));
  await later();
  await EntityService.removeRequestInQueue('PARENT');
  await queue(line('PARENT', 2));
  // Only the parent is posted a second time. The child has gone back to CACHED and needs to be
  // queued again, even though its parent has arrived by now.
  expect([await later('CHILD'), server.posts]).toEqual([['CACHED'], ['Work PARENT 1', 'Work PARENT 2']]);
});

test('a removal that a sync point has read is not sent after the record was saved again', async () => {
  const { server, LocalCache, remove, later } = await createPlace();
  const { removeRecord } = await import('../../common/cache/removeRecord');
  // The send fails, which leaves a removal that is saved but not queued. The copy read next is
  // what a sync point would hold while the technician goes on working.
  await removeRecord(line('A', 1), () => Promise.reject(new Error('Full'))).catch(() => undefined);
  const read = await LocalCache.getEntityUpload('A');
  await LocalCache.upsertEntityAndMergeEntityMap(line('A', 2));
  // The copy is out of date by now, as the record was saved with quantity 2 in between. Sending
  // its removal would delete a record that is in use again.
  await remove(read ?? line('A', 1));
  expect([await later('A'), server.posts]).toEqual([['CACHED'], []]);
});

test('killed at any step of a save behind its refused request, a record never rests as on its way', async () => {
  // Each count of calls stops the device at a different step, and each gets a new place, so that
  // no run inherits what an earlier one has left.
  for (let calls = 6; calls <= 12; calls++) {
    const { device, server, queue, later } = await createPlace();
    server.refuses = /Work/;
    await queue(line('A', 1));
    await later();
    device.killAfter(calls);
    // Not awaited, since a device that is killed midway may never settle this promise. The advance
    // below drives the save up to the kill.
    void queue(line('A', 2), 'Date');
    await device.advance();
    expect(await (await start(device)).later('A')).not.toEqual(['QM_SYNC_IN_PROGRESS']);
  }
});

test('a change does not pass to the user who signs in while it is being queued', async () => {
  const { server, zelk, later } = await createPlace();
  const { queueWrite } = await import('../executor/queueWrite');
  // Deliberately not awaited yet: the write has to fall into the middle of the change of user, and
  // must fail rather than be queued for either of them.
  const signingIn = zelk.auth.setOwner('BEN', ENDPOINT);
  await expect(queueWrite(['Work'], 'A', { queueId: 'A' })).rejects.toThrow('Another user');
  await signingIn;
  expect([await later(), server.posts]).toEqual([[], []]);
});

test('a change is not posted with the credentials of a user who is about to sign in', async () => {
  const { server, zelk, queue, later } = await createPlace();
  zelk.auth.registerAuthorization(async (options) => {
    // The lock comes while the request is already being authorized, which is the last moment
    // before it would be posted. The change has to stay queued and in progress.
    await zelk.authenticatedRequests.lockAuthenticatedRequests();
    return options;
  });
  await queue(line('A', 1));
  expect([await later('A'), server.posts]).toEqual([['QM_SYNC_IN_PROGRESS'], []]);
});

test('a damaged table of outcomes is found at the start', async () => {
  const { device } = await createPlace();
  // The callback picks the page to damage, here the table's first. If the start did not notice,
  // the save below could not end as sent.
  await device.damage('core', ['QueueOutcome'], ([page]) => page);
  const { queue, later } = await start(device);
  await queue(line('A', 1));
  expect(await later('A')).toEqual([SENT]);
});

test('what a damaged file has kept does not overtake what it has lost', async () => {
  const { device, server, queue } = await createPlace();
  const ids = ['A', 'B', 'C'];
  // Without a network all three requests are still queued when the damage happens.
  device.setConnection('none');
  for (const id of ids) await queue(line(id, 1, { queueId: 'JOB' }), 'Status'.padEnd(2_500, '_')); // a page each
  // The second page is the first leaf, which holds the earliest event, that of A. B and C are
  // still there but stand in the same queue, so they must not leave before A: all three go back to
  // CACHED and nothing is posted.
  await device.damage('core', ['QueueEvent'], ([, firstLeaf]) => firstLeaf);
  device.setConnection('wifi');
  const { later } = await start(device);
  expect([await later(...ids), server.posts]).toEqual([['CACHED', 'CACHED', 'CACHED'], []]);
});

test('a status whose outcome is lost with a damaged file is not sent again after a later one', async () => {
  const { device, server, zelk, queue } = await createPlace();
  // Records cannot be settled, so the outcome of A stays in its table until the damage destroys
  // it. B waits behind A in the queue and is never posted.
  zelk.queueHooks.register({ settleRecords: () => Promise.reject(new Error('Not now')) });
  for (const id of ['A', 'B']) await queue(line(id, 1, { queueId: 'JOB' }), 'Status');
  await device.advance(HOUR_MS);
  await device.damage('core', ['QueueOutcome'], ([page]) => page);
  const { later } = await start(device);
  // A was posted once and its record does not know it. Both records rest as CACHED, since sending
  // A again could put an older status over a later one.
  expect([await later('A', 'B'), server.posts]).toEqual([['CACHED', 'CACHED'], ['Status A 1']]);
});

test('catching up that has failed is tried again by itself', async () => {
  const { device, zelk, queue, later } = await createPlace();
  const { QmListenerService } = await import('../QmListenerService');
  const { database } = await import('../../core/database/database');
  zelk.setOfflineMode(true);
  await queue(line('A', 1));
  // Takes the event away behind the back of its record, which still says that it is in progress.
  // Catching up has to find this mismatch.
  await database().exec('DELETE FROM QueueEvent');
  device.isDiskFull = () => true;
  await expect(QmListenerService.catchUp()).rejects.toThrow('full');
  expect(await later('A')).toEqual(['QM_SYNC_IN_PROGRESS']);
  device.isDiskFull = () => false;
  // Nobody has called catchUp again: with room on the disk, the passing hour alone has to bring
  // the record back to CACHED.
  expect(await later('A')).toEqual(['CACHED']);
});

test('after a loss of events, a new record that was never marked as queued is removed on the server too', async () => {
  const { device, server } = await createPlace();
  const { queueAndMark } = await import('../../common/cache/queueAndMark');
  // This send never ends, so the record is saved as new but not marked as queued.
  void queueAndMark(line('A', 1, { status: 'CACHED_NEW' }), () => new Promise(() => undefined));
  await device.advance();
  await device.damage('core', ['QueueEvent'], ([root]) => root);
  const { remove, later } = await start(device);
  await remove({ entityId: 'A' });
  // A new record could usually be dropped on the device alone. With the events lost, nothing tells
  // whether its creation has left, so the removal has to go to the server.
  expect([await later('A'), server.posts]).toEqual([['QM_SYNC_WITH_SUCCESS'], ['Line/Remove?LineID=A']]);
});

test('killed while a later save is queued, a device repeats nothing that the server has taken', async () => {
  for (let calls = 10; calls <= 18; calls += 2) {
    const { device, server, queueChanges } = await createPlace();
    const answer = device.fetch;
    let take = () => {};
    // Holds the answer back until take is called, so that the first save is on its way while the
    // second is being queued.
    device.fetch = (request) =>
      new Promise((resolve) => {
        take = () => resolve(answer(request));
      });
    await queueChanges('A', { Used: 2 });
    // Lets the request start, which is what sets take. Before that, calling it would do nothing.
    await device.advance();
    device.fetch = answer;
    device.killAfter(calls);
    void queueChanges('A', { Remark: 'Hi' });
    take();
    await device.advance();
    await (await start(device)).later('A');
    // Whether the kill came before or after the answer was written down, the column Used may reach
    // the server only once. The later save has to bring its Remark alone.
    expect(server.posts.filter((post) => post.includes('Used'))).toHaveLength(1);
  }
});

test('a save of which only the first request could be queued is not repeated once that has arrived', async () => {
  const { device, server, queueChanges, later } = await createPlace();
  device.setConnection('none');
  const full: Send = () => Promise.reject(new Error('Full'));
  // The first request is queued and the second fails, so the save as a whole is reported as failed
  // although Remark is going to leave.
  await expect(queueChanges('A', { Remark: 'Hi' }, full)).rejects.toThrow('Full');
  await queueChanges('A', { Lot: 'L' });
  device.setConnection('wifi');
  await later('A');
  // Exactly two posts: the first brings Remark, and the one for Lot must not bring it again.
  expect(server.posts.map((post) => post.includes('Remark'))).toEqual([true, false]);
});
