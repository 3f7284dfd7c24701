// The life of a pending record through its entrances, on both databases and against the demo server.
import { expect, test } from 'vitest';
import type { Send } from '../../common/cache/queueAndMark';
import type { EntityUpload } from '../../common/records/uploads';
import { createPlace, HOUR_MS, LINE } from '../testing/work';

const [SENT, ON_ITS_WAY, REFUSED] = [
  'QM_SYNC_WITH_SUCCESS',
  'QM_SYNC_IN_PROGRESS',
  'QM_SYNC_STOPPED_SINCE_ERROR',
];
/**
 * An order without `times` is used up by one request: the next post to `ServiceLine/` gets
 * through, which the tests with a retry or a correction rely on.
 */
const REFUSAL = { on: 'ServiceLine/', failure: { kind: 'error', status: 400, text: 'No' } } as const;
const OTHER = '33333333-AAAA-4AAA-8AAA-333333333333';

type Place = Awaited<ReturnType<typeof createPlace>>;

/** Starts the app, anew when it is given the place of an earlier start. */
async function setUp(earlier?: Place) {
  // An earlier place brings along its device, its server and what was stored there, so a second
  // call acts as a restart of the same app and not as a fresh installation.
  const place = earlier ?? (await createPlace());
  const { device, server, requests } = place;
  const { zelk } = await place.start();
  // The app's modules are loaded after the start. The top of the file takes only types from them,
  // which are gone at run time.
  const { LocalCache } = await import('../../common/cache/LocalCache');
  const { queueAndMark } = await import('../../common/cache/queueAndMark');
  const { discardChange, removeRecord } = await import('../../common/cache/removeRecord');
  const { TableIDs, WebApiModes } = await import('../../common/constants');
  const { EntityService } = await import('../EntityService');
  const { MultipleEntityService } = await import('../MultipleEntityService');
  const { QmListenerService } = await import('../QmListenerService');
  const assignment = server.store.table('ServiceAssignment').all()[0]?.PrimaryKey ?? '';

  // Record and row share one key, and `childFilterParams` names the same assignment as the row, by
  // which `due` asks for waiting records. The quantity tells the versions of a line apart in the
  // expectations.
  const line = (Qty: number, entityId = LINE): EntityUpload => ({
    entityId,
    entityName: 'ServiceLine',
    status: 'CACHED_NEW',
    entityMap: { ServiceLine: { PrimaryKey: entityId, ServiceAssignmentID: assignment, Qty } },
    childFilterParams: { P0: assignment },
  });
  // The options that `queueAndMark` hands over have to go along with the request. `mode` and
  // `query` stand behind the spread, so they win over what `write` may hold under these names.
  const send: Send = ({ entityMap }, write) =>
    MultipleEntityService.updateToQM(
      'ServiceLine',
      [{ TableID: TableIDs.ServiceLine, Value: entityMap.ServiceLine ?? {} }],
      { ...write, mode: WebApiModes.SAVE, query: { Overwrite: true } },
    );
  const due = async () =>
    (await LocalCache.getCachedTransactionsPerAssignment(assignment)).map(({ dataForCache }) => dataForCache);
  return {
    ...{ place, device, server, zelk, assignment, LocalCache, QmListenerService },
    ...{ queueAndMark, discardChange, line, send, due },
    // Stores the edit in the record and queues nothing. It reaches the server when `syncPoint` or
    // another entrance sends it, whereas `queue` stores and queues in one step.
    save: (change: EntityUpload) => LocalCache.upsertEntityAndMergeEntityMap(change),
    queue: (Qty: number) => queueAndMark(line(Qty), send),
    // Without an argument the removal knows just the key. A test can pass a copy read earlier
    // instead, to act as a screen that still shows an old state. The request names LINE in either
    // case.
    remove: (change: EntityUpload = { entityId: LINE }) =>
      removeRecord(change, (_, write) => EntityService.remove('ServiceLine', LINE, write)),
    async syncPoint() {
      // The list is read once, before the first record is sent, and the records go one after the
      // other in its order.
      for (const record of await due()) await queueAndMark(record, send);
    },
    /** The methods of all requests that change something. The question whether the server is there is a POST, too. */
    writes: () =>
      requests
        .filter(({ line }) => !/^(GET|HEAD) |CreateUserContext/.test(line))
        .map(({ line }) => line.split(' ')[0]),
    /** Lets time pass, and gives the record's status, its quantity on the device, and that on the server. */
    async later(ms = HOUR_MS) {
      // Time has to pass before anything is read, as the queue does its work meanwhile. A record
      // that is gone gives undefined twice, and a line that the server lacks gives undefined in
      // the third place.
      await device.advance(ms);
      const record = await LocalCache.getEntityUpload(LINE);
      return [
        record?.status,
        record?.entityMap.ServiceLine?.Qty,
        server.store.table('ServiceLine').get(LINE)?.Qty,
      ];
    },
  };
}

// The event carries 2 while the record already holds 5. The refusal of 2 shows on the record,
// which stays due. Once the retry brings 2 to the server, the record is `CACHED` and not sent,
// because 5 is still missing there; the sync point then sends 5.
test('a refusal shows, a newer edit waits behind it, and the success of the older one does not call it sent', async () => {
  const { device, server, QmListenerService, queue, save, line, due, syncPoint, later } = await setUp();
  server.failures.order(REFUSAL);
  device.setConnection('none');
  await queue(2);
  await save(line(5));
  device.setConnection('wifi');
  expect([await later(), (await due()).length]).toEqual([[REFUSED, 5, undefined], 1]);
  // A queue goes by the key of its record, so LINE serves here as the queue's id.
  await QmListenerService.retryQueue(LINE);
  expect(await later()).toEqual(['CACHED', 5, 2]);
  await syncPoint();
  expect(await later()).toEqual([SENT, 5, 5]);
});

test.each(['before', 'after'])(
  'an update that is queued %s its record hears of its given-up creation waits again',
  async (when) => {
    const { server, zelk, queue, queueAndMark, save, line, due, syncPoint, later } = await setUp();
    const { EntityService } = await import('../EntityService');
    const { inTurn } = await import('../../common/cache/inTurn');
    // Queues a change of the line, unlike `send`, which saves it as a whole. With the creation
    // given up, the server has no line that this could change, so the record has to end as
    // `CACHED_NEW` again.
    const update: Send = ({ entityMap }, write) =>
      EntityService.updateToQM('ServiceLine', entityMap.ServiceLine ?? {}, { ...write, mode: 0 });
    server.failures.order(REFUSAL);
    await queue(2);
    await save(line(5));
    await later();
    // The default stands in for an empty list. Its quantity of 0 matches none of the quantities
    // expected below.
    const [read = line(0)] = await due();
    const giveUp = () => zelk.queue.giveUp(LINE, false);
    // In the first case both start together, so the update is queued while the creation is being
    // given up. In the second an hour passes in between, in which the record hears of it. The copy
    // in `read` is the same in both.
    if (when === 'before') await Promise.all([inTurn([LINE], giveUp), queueAndMark(read, update)]);
    else await giveUp().then(() => later().then(() => queueAndMark(read, update)));
    expect(await later()).toEqual(['CACHED_NEW', 5, undefined]);
    await syncPoint();
    expect(await later()).toEqual([SENT, 5, 5]);
  },
);

test('of two queued states only the second one marks the record as sent', async () => {
  const { device, server, queue, later } = await setUp();
  // Failures are used up in the order in which they are placed: the post of 2 gets the transaction
  // that completes, the post of 5 the one that stays pending. So the server shows 2 while the
  // record, at 5, is still on its way.
  server.failures.order({ on: 'ServiceLine/', failure: { kind: 'transactionSlow', polls: 0 } });
  server.failures.order({ on: 'ServiceLine/', failure: { kind: 'transactionPending' } });
  device.setConnection('none');
  await queue(2);
  await queue(5);
  device.setConnection('wifi');
  expect(await later()).toEqual([ON_ITS_WAY, 5, 2]);
});

test('a save that takes two requests is sent only when both have arrived', async () => {
  const { server, queueAndMark, line, send, later } = await setUp();
  server.failures.order({ on: 'ServiceLine/', failure: { kind: 'transactionSlow', polls: 0 } });
  server.failures.order({ on: 'ServiceLine/', failure: { kind: 'transactionPending' } });
  // Both requests carry the same quantity. The server has 2 from the first one already, yet the
  // record must wait for the second before it counts as sent.
  await queueAndMark(line(2), send, send);
  expect(await later()).toEqual([ON_ITS_WAY, 2, 2]);
});

test('sending what was read writes no older copy back, and two sync points send it once', async () => {
  const { queueAndMark, save, line, send, due, writes, later } = await setUp();
  await save(line(2));
  const [read = line(0)] = await due();
  await save(line(5));
  // Both calls bring the outdated copy with 2. What goes out is the record's present state, 5, and
  // the call that comes second finds nothing left to send, hence the single POST.
  await Promise.all([queueAndMark(read, send), queueAndMark(read, send)]);
  expect([await later(), writes()]).toEqual([[SENT, 5, 5], ['POST']]);
});

test('an edit waits whatever status it brings along; an amendment sends nothing', async () => {
  const { LocalCache, queue, save, line, later } = await setUp();
  await queue(2);
  // The amendment changes the quantity on the device to 0 and leaves the status at sent, although
  // `line(0)` brings `CACHED_NEW` along. The server keeps 2.
  await LocalCache.amendEntityUpload(line(0));
  expect(await later()).toEqual([SENT, 0, 2]);
  // Here the opposite holds: the edit claims to be sent already, and must be marked as waiting all
  // the same, or 5 would stay on the device.
  await save({ ...line(5), status: 'QM_SYNC_WITH_SUCCESS' });
  expect(await later()).toEqual(['CACHED', 5, 2]);
});

test('changes are due in the order of their saves, whatever the clock says, and a new parent before its child', async () => {
  const { device, queueAndMark, save, line, send, due, writes } = await setUp();
  const order = async () => (await due()).map(({ entityId }) => entityId);
  await save(line(1));
  // The second save gets an earlier time than the first. Sorted by the clock, OTHER would come
  // before LINE.
  device.now -= HOUR_MS;
  await save(line(1, OTHER));
  expect(await order()).toEqual([LINE, OTHER]);

  // OTHER now names LINE as its parent, whose creation was not queued yet. Even with a connection
  // and an hour's time the child is not posted. LINE is then saved again, later than OTHER, and
  // still comes first in the list.
  await queueAndMark({ ...line(1, OTHER), parentQueueId: LINE }, send);
  await save(line(2));
  await device.advance(HOUR_MS);
  expect([await order(), writes()]).toEqual([[LINE, OTHER], []]);
});

test('a correction takes the place of the refused save', async () => {
  const { server, queue, writes, later } = await setUp();
  server.failures.order(REFUSAL);
  await queue(2);
  expect(await later()).toEqual([REFUSED, 2, undefined]);
  await queue(5);
  expect([await later(), writes()]).toEqual([
    [SENT, 5, 5],
    ['POST', 'POST'],
  ]);
});

// What the server may know decides how a removal goes out. If nothing was posted, or the post was
// refused, the record just disappears. If the answer was lost, the server may hold the line, so a
// DELETE has to follow and the record ends as sent.
test.each([
  ['not posted', undefined, [], undefined],
  ['refused', REFUSAL.failure, ['POST'], undefined],
  ['posted without an answer', { kind: 'answerLost' }, ['POST', 'POST', 'POST', 'DELETE'], SENT],
] as const)(
  'a new record is edited and removed while its creation is %s',
  async (_, failure, expected, left) => {
    const { device, server, QmListenerService, queue, remove, writes, later } = await setUp();
    device.setConnection('none');
    await queue(2);
    await queue(5);
    if (failure) {
      server.failures.order({ on: 'ServiceLine/', failure });
      device.setConnection('wifi');
      // The creation must meet its failure before the removal is asked for; otherwise this would
      // be the case that was not posted.
      await device.advance();
    }
    await remove();
    device.setConnection('wifi');
    const [status, , atServer] = await later();
    expect([status, atServer, writes()]).toEqual([left, undefined, expected]);
    // No event may stay behind in a queue, even where the record itself is gone.
    expect(await QmListenerService.getQueueIdForAllNonEmptyQueues()).toEqual([]);
  },
);

test('a record that two have read is removed once, however late the second one comes', async () => {
  const { LocalCache, queue, remove, writes, later } = await setUp();
  await queue(2);
  await later();
  // Read once and used for both removals, so the second one brings a copy from before the first. A
  // null becomes undefined, for which `remove` takes its default.
  const read = (await LocalCache.getEntityUpload(LINE)) ?? undefined;
  for (const _ of ['first', 'second']) {
    await remove(read);
    await later();
  }
  expect(writes()).toEqual(['POST', 'DELETE']);
});

test('a record whose event is given up waits again; one that is discarded takes its event along', async () => {
  const { device, server, assignment, QmListenerService, discardChange, queue, writes, later } =
    await setUp();
  server.failures.order(REFUSAL);
  await queue(2);
  await later();
  expect(await QmListenerService.isQueueToStartOrStartedProcessing(LINE)).toBe(false);
  // The key is passed in lower case, and the events of the assignment must be found all the same.
  // The refused one is given up, and the record waits as new.
  await QmListenerService.deleteAllWithSyncStatusErrorPerAssignment(assignment.toLowerCase());
  expect(await later()).toEqual(['CACHED_NEW', 2, undefined]);

  device.setConnection('none');
  await queue(3);
  expect(await QmListenerService.isQueueToStartOrStartedProcessing(LINE)).toBe(true);
  // The event queued without a connection has to go together with the record. The one POST counted
  // below is the refused one from before.
  await discardChange(LINE);
  device.setConnection('wifi');
  expect([await later(), writes()]).toEqual([[undefined, undefined, undefined], ['POST']]);
});

test('a record whose event was lost with the core’s file waits again', async () => {
  const first = await setUp();
  first.device.setConnection('none');
  await first.queue(2);
  // Deletes the core's database, with the queued event in it. The record is kept elsewhere and
  // survives, so the next start has to notice that no event carries it any more.
  await (await import('../../core/database/database')).deleteDatabase({ isDamaged: true });

  const { device, syncPoint, later } = await setUp(first.place);
  device.setConnection('wifi');
  expect(await later()).toEqual(['CACHED_NEW', 2, undefined]);
  await syncPoint();
  expect(await later()).toEqual([SENT, 2, 2]);
});

// With one version, the assignment found on the server shows that the lost post arrived, so one
// post is enough. With two, it may stem from version 1 and proves nothing about version 2: two
// posts meet the unreachable server, and a third must follow.
test.each([
  ['is not posted again once the server has it', [1], 1],
  ['does not pass for the correction behind it', [1, 2], 3],
])('a new assignment whose answer was lost %s', async (_, versions, posts) => {
  const { device, server, queueAndMark, LocalCache, writes } = await setUp();
  const { TableIDs, WebApiModes } = await import('../../common/constants');
  const { MultipleEntityService } = await import('../MultipleEntityService');
  device.setConnection('none');
  for (const version of versions) {
    const Value = { PrimaryKey: OTHER, Description: `Version ${version}` };
    await queueAndMark(
      { entityId: OTHER, status: 'CACHED_NEW', entityMap: { ServiceAssignment: Value } },
      (_record, write) =>
        MultipleEntityService.updateToQM(
          'ServiceAssignment',
          [{ TableID: TableIDs.ServiceAssignment, Value }],
          {
            ...write,
            mode: WebApiModes.SAVE,
            query: { Overwrite: true },
          },
        ),
    );
  }
  server.store.table('ServiceAssignment').save({ PrimaryKey: OTHER }); // as the first post will have done
  server.failures.order({ on: 'SaveMultiple', times: versions.length, failure: { kind: 'unreachable' } });
  // A read of the assignment fails with 503. `hasArrived` takes that as `UNCLEAR`, neither as
  // arrived nor as missing, so it must not settle the matter.
  server.failures.order({
    on: 'ServiceAssignment/Get',
    failure: { kind: 'error', status: 503, text: 'Later' },
  });
  device.setConnection('wifi');
  await device.advance(HOUR_MS);
  expect([writes().length, (await LocalCache.getEntityUpload(OTHER))?.status]).toEqual([
    posts,
    'CACHED_SERVICE_REPORT',
  ]);
});

test('a new order whose arrival check only gets errors shows as failed, and is posted when it is resent', async () => {
  const { device, server, queueAndMark, LocalCache, QmListenerService, writes } = await setUp();
  const { WebApiModes } = await import('../../common/constants');
  const { queueWrite } = await import('../executor/queueWrite');
  server.failures.order({ on: 'SaveMultiple', failure: { kind: 'unreachable' } });
  // With each check answered by 500, it stays unknown whether the order arrived. Posting it again
  // unasked could create it twice, so after one post it shows as failed.
  server.failures.order({
    on: 'Head/Get',
    times: 'always',
    failure: { kind: 'error', status: 500, text: 'No' },
  });
  await queueAndMark({ entityId: OTHER, status: 'CACHED_NEW' }, (_, write) =>
    queueWrite(
      ['ServiceAssignment', 'SaveMultiple', 'WorkOrder'],
      [{ Value: { ServiceOrderHeadID: OTHER } }],
      {
        ...write,
        mode: WebApiModes.SAVE,
      },
    ),
  );
  await device.advance(HOUR_MS);
  expect([writes().length, (await LocalCache.getEntityUpload(OTHER))?.status]).toEqual([
    1,
    'CACHED_SERVICE_REPORT_FAILED',
  ]);
  // Resending is the user's decision, and it posts the order although the check still gets errors:
  // the count goes from 1 to 2.
  await QmListenerService.retryQueue(OTHER);
  await device.advance(HOUR_MS);
  expect(writes().length).toBe(2);
});
