/*
 * Plays cancelling, reverting and taking back of work against a test server, and compares two
 * results: which entries are left on the device, and which requests went out. setUp gives a test
 * its helpers and action creators, and the test keeps changes, gives something up and asks left
 * and sent. The connection and device.fetch are switched in between, so their order matters: what
 * is done under 'none' can only show in sent after the switch back to 'wifi'.
 */
import { assignment, element, elementValue, line, meter, other, request } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { TableIDs, WebApiModes } from '../common/constants';
import { withChanges } from './testing/withChanges';

const [JOB, OTHER_JOB] = [assignment(3), assignment(4)];
/**
 * ORDER is the queue above FIRST and SECOND in createOrder, where LINE hangs below FIRST. The
 * element test uses LINE on JOB instead.
 */
const [ORDER, FIRST, SECOND, LINE] = [other(9000), other(9001), other(9002), other(9003)];

/**
 * The action creators are spread after the helpers of withChanges, so on an equal name the
 * creator's method would win.
 */
async function setUp() {
  const work = await withChanges();
  const { store } = work.server;
  const log = store.table('ORREXRequestTable');
  for (const { PrimaryKey } of log.all()) log.remove(PrimaryKey); // what was refused before would be passed on once more
  // Both records start with a new version that can be confirmed. The test of repeated
  // confirmations overwrites this value with 0 or 1 before it confirms again.
  store.table('ServiceAssignment').save({ PrimaryKey: JOB, NewVersion: 1 });
  store.table('ServiceAssignmentElement').save({ PrimaryKey: element(3), NewVersion: 1 });
  const { CancelEntityActionCreator } = await import('./CancelEntityActionCreator');
  const { TransactionActionCreator } = await import('./TransactionActionCreator');
  const { uploadPendingChanges } = await import('../api/uploadPendingChanges');
  // The job is given twice, as the place where the line is kept and as the ServiceAssignmentID in
  // its record. Through more, a caller sets the status and the parent queue, as createOrder does
  // for a line of new work.
  const keepLine = (job: string, id: string, more = {}) =>
    work.keep(
      job,
      id,
      'ServiceLine',
      { ServiceLine: { PrimaryKey: id, ServiceAssignmentID: job, LineType: 10 } },
      more,
    );

  /** Queues a new order with two assignments, and a line of the first. */
  async function createOrder(): Promise<void> {
    const { queueAndMarkAll } = await import('../common/cache/queueAndMark');
    const { MultipleEntityService } = await import('../services/MultipleEntityService');
    const values = [FIRST, SECOND].map((PrimaryKey) => ({ PrimaryKey, ServiceOrderHeadID: ORDER }));
    // Two entries, one save: both assignments have ORDER as their parent queue, and the single
    // request is queued under that same id. So giving up one of them concerns the other too.
    await queueAndMarkAll(
      values.map((Value) => ({
        entityId: Value.PrimaryKey,
        queueId: Value.PrimaryKey,
        parentQueueId: ORDER,
        entityName: 'ServiceAssignment',
        entityMap: { ServiceAssignment: Value },
        status: 'CACHED_NEW',
      })),
      (_, carries) =>
        MultipleEntityService.updateToQM(
          'ServiceAssignment',
          values.map((Value) => ({ TableID: TableIDs.ServiceAssignment, Value })),
          {
            queueId: ORDER,
            mode: WebApiModes.SAVE,
            path: ['WorkOrder'],
            query: { Overwrite: true },
            carries,
          },
        ),
    );
    await keepLine(FIRST, LINE, { status: 'CACHED_NEW', parentQueueId: FIRST });
    // An entry with no status of a pending change. The test of taking back an order expects it to
    // disappear along with the rest.
    await work.keep(FIRST, other(9004), 'ServiceAssignmentValue', {}, { status: 'NO_ENTITY_STATUS' });
    await uploadPendingChanges([FIRST]);
  }
  // Gives those of the ids that still have a status, in the order in which they were asked for. An
  // empty list means that all of them are gone.
  const left = async (...ids: string[]) => {
    const statuses = await Promise.all(ids.map(work.statusOf));
    return ids.filter((_, index) => statuses[index]);
  };
  return {
    ...work,
    ...CancelEntityActionCreator,
    ...TransactionActionCreator,
    uploadPendingChanges,
    keepLine,
    createOrder,
    left,
  };
}

test("a cancelled assignment's status changes are deleted; what was reported on it waits, also when it was queued", async () => {
  const { device, keep, keepLine, uploadPendingChanges, cancelServiceAssignment, sent, left, actions } =
    await setUp();
  // Offline from the start, so that the lines and the status change are still on the device when
  // the assignment is cancelled.
  device.setConnection('none');
  await keepLine(JOB, other(1));
  await uploadPendingChanges([JOB]);
  // Entered after the upload call, so this line is merely kept while the first one was already
  // queued. The cancellation must spare both.
  await keepLine(JOB, other(2));
  await keep(JOB, `${JOB}_1`, 'ServiceAssignment', { ServiceAssignment: { PrimaryKey: JOB } });
  await cancelServiceAssignment(JOB);
  expect(actions.at(-1)).toBe('CANCEL_ENTITY_SUCCESS');
  device.setConnection('wifi');
  // The cancellation goes out alone. The two lines stay behind unsent, and the status change is
  // neither sent nor left.
  expect(await sent()).toEqual([`POST /Transaction/Cancel?ServiceAssignmentID=${JOB}`]);
  expect(await left(other(1), other(2), `${JOB}_1`)).toEqual([other(1), other(2)]);
});

test.each(['from its form', 'from the transactions'])(
  'a reading that is deleted %s no longer counts as read on its assignment',
  async (where) => {
    const { keep, LocalCache } = await setUp();
    const { EntityAPI } = await import('../api/EntityAPI');
    const { ViewTransactionAPI } = await import('../api/ViewTransactionAPI');
    // Four readings, two meters on each of two assignments. Deleting meter 1 of JOB must leave
    // meter 2 there and both on OTHER_JOB, so matching by the meter alone would take one too many.
    for (const serviceAssignmentId of [JOB, OTHER_JOB])
      for (const equipmentMeterId of [meter(1), meter(2)])
        await LocalCache.storeEquipmentMeterReading({
          ...{ serviceAssignmentId, equipmentMeterId },
          ...{ meterEventDate: 5, readingValue: '7' },
        });
    await keep(`${JOB}_EQUIPMENT`, meter(1), 'AssignmentMeter', { EquipmentMeter: { PrimaryKey: meter(1) } });

    // Neither way of deleting is told the assignment. Only the meter's id is passed, while the
    // change itself was kept under a name that begins with JOB.
    if (where === 'from its form') await EntityAPI.remove('EquipmentMeter', meter(1), true);
    else await ViewTransactionAPI.deleteCachedTransaction({ ChangeID: meter(1) });
    const readOn = async (job: string) =>
      (await LocalCache.getReportedAssignmentMeterReading(job)).map((one) => one.EquipmentMeterID);
    expect([await readOn(JOB), await readOn(OTHER_JOB)]).toEqual([[meter(2)], [meter(1), meter(2)]]);
  },
);

test("the new version of an element takes that element's changes, and not the assignment's report", async () => {
  const { keep, keepLine, revertNewVersionServiceAssignmentElement, sent, left } = await setUp();
  const shown = {
    ServiceAssignment: { PrimaryKey: JOB },
    ServiceAssignmentElement: { PrimaryKey: element(3) },
  };
  await keep(JOB, JOB, 'ServiceAssignment', shown);
  // This entry differs from the one before only in its id. The suffix marks it as a status change,
  // which goes, whereas the entry under the plain JOB is the report, which stays.
  await keep(JOB, `${JOB}_1`, 'ServiceAssignment', shown);
  await keep(JOB, elementValue(1), 'ServiceAssignmentElementValue', {});
  await keepLine(JOB, LINE);
  // The second argument lists the element's values that are given up. The line is not among them
  // and is therefore expected to survive.
  await revertNewVersionServiceAssignmentElement(element(3), [elementValue(1)], JOB);
  expect(await left(JOB, `${JOB}_1`, elementValue(1), LINE)).toEqual([JOB, LINE]);
  expect(await sent()).toEqual([
    `POST /Transaction/Cancel?ServiceAssignmentID=${JOB}&ServiceAssignmentElementID=${element(3)}&NewVersion=true`,
  ]);
});

test.each(['assignment', 'element'])(
  'what is entered after the new version of an %s was confirmed offline outlives a second confirmation',
  async (kind) => {
    const work = await setUp();
    const confirm = () =>
      kind === 'element'
        ? work.revertNewVersionServiceAssignmentElement(element(3), [elementValue(1)], JOB)
        : work.revertNewVersionServiceAssignment(JOB);
    work.device.setConnection('none');
    await confirm();
    await work.keep(JOB, elementValue(1), 'ServiceAssignmentElementValue', {});
    // The first confirmation is still waiting here. The second must neither delete the value
    // entered since nor queue another request, hence one entry and one request below.
    await confirm();
    work.device.setConnection('wifi');
    expect([await work.left(elementValue(1)), (await work.sent()).length]).toEqual([[elementValue(1)], 1]);
  },
);

// The entry goes only when the device is online and the server's record has NewVersion 1. With 0
// there is nothing new to confirm, and offline the device cannot find out, so in both cases it
// stays.
test.each([
  ['ServiceAssignment', 'none', 0, 'stays'],
  ['ServiceAssignment', 'wifi', 0, 'stays'],
  ['ServiceAssignment', 'wifi', 1, 'goes'],
  ['ServiceAssignmentElement', 'none', 1, 'stays'],
  ['ServiceAssignmentElement', 'wifi', 0, 'stays'],
  ['ServiceAssignmentElement', 'wifi', 1, 'goes'],
] as const)(
  'a sent confirmation for a %s is repeated with connection %s and NewVersion %i: the entry %s',
  async (table, connection, NewVersion, fate) => {
    const work = await setUp();
    const PrimaryKey = table === 'ServiceAssignment' ? JOB : element(3);
    const entry = PrimaryKey === JOB ? `${JOB}_1` : elementValue(1);
    const kind = PrimaryKey === JOB ? 'ServiceAssignment' : 'ServiceAssignmentElementValue';
    const confirm = () =>
      PrimaryKey === JOB
        ? work.revertNewVersionServiceAssignment(JOB)
        : work.revertNewVersionServiceAssignmentElement(PrimaryKey, [elementValue(1)], JOB);
    await confirm();
    // This also takes the first confirmation out of the later count: a case that stays expects 0
    // requests, although one was sent here.
    expect(await work.sent()).toHaveLength(1);
    work.server.store.table(table).save({ PrimaryKey, NewVersion });
    await work.keep(JOB, entry, kind, {});
    work.device.setConnection(connection);
    await work.during(confirm());
    // Back online in the offline cases too, since a confirmation that was wrongly queued would
    // otherwise not show in sent.
    work.device.setConnection('wifi');
    const counts = [(await work.left(entry)).length, (await work.sent()).length];
    expect(counts).toEqual(fate === 'stays' ? [1, 0] : [0, 1]);
  },
);

test.each([
  ['a status of replaced work', `${JOB}_1`, 'ServiceAssignment', 'revertNewVersionServiceAssignment'],
  [
    'a result of a closed order',
    elementValue(1),
    'ServiceAssignmentElementValue',
    'cancelServiceAssignmentTransactions',
  ],
] as const)('%s that is given up while it is under way is not sent again', async (_, id, kind, giveUp) => {
  const { device, keep, uploadPendingChanges, sent, left, ...actions } = await setUp();
  const { fetch } = device;
  // A rejected fetch leaves open whether the request arrived, so the change counts as under way
  // and not as refused.
  device.fetch = async () => Promise.reject(new TypeError('The answer is lost'));
  // The record's key is the entry's id up to the first underscore, so the entry of the status
  // change names JOB itself as its record.
  await keep(JOB, id, kind, { [kind]: { PrimaryKey: id.replace(/_.*/, ''), Description: 'Old' } });
  await uploadPendingChanges([JOB]);
  await device.advance(1_000);
  await actions[giveUp](JOB);
  device.fetch = fetch;
  // Giving up may send a cancellation of its own, which is filtered out. Whatever remained would
  // be the old change sent once more.
  expect((await sent()).filter((request) => !request.includes('/Transaction/Cancel?'))).toEqual([]);
  expect(await left(id)).toEqual([]);
});

test.each(['cancelWorkOrderOrWorkRequest', 'removeCachedEntities'] as const)(
  '%s takes back an order that was made offline, and the server hears nothing',
  async (operation) => {
    const work = await setUp();
    work.device.setConnection('none');
    await work.createOrder();
    // Only FIRST is named, yet SECOND, the line and the value must go too, because the order was
    // made as a whole.
    expect(await work[operation](FIRST)).toMatchObject({ ok: true });
    work.device.setConnection('wifi');
    expect([await work.sent(), await work.left(FIRST, SECOND, LINE, other(9004))]).toEqual([[], []]);
  },
);

test('an order that may have arrived is cancelled on the server too', async () => {
  const { device, createOrder, cancelWorkOrderOrWorkRequest, sent, left, actions } = await setUp();
  const { fetch } = device;
  device.fetch = async () => Promise.reject(new TypeError('The answer is lost'));
  await createOrder();
  await device.advance(1_000);
  await cancelWorkOrderOrWorkRequest(FIRST);
  device.fetch = fetch;
  expect(actions).toContain('CANCEL_TRANSACTION_DONE');
  const cancelled = [FIRST, SECOND].map((id) => `POST /Transaction/Cancel?ServiceAssignmentID=${id}`);
  // As the order may exist on the server, each of its assignments needs its own cancellation.
  // Their sequence and further requests are left open.
  expect(await sent()).toEqual(expect.arrayContaining(cancelled));
  expect(await left(FIRST, SECOND)).toEqual([]);
});

test("cancelling a record's failed request doesn't send its refused change again", async () => {
  const { keepLine, uploadPendingChanges, cancelTransaction, sent, left, device, statusOf } = await setUp();
  const server = device.fetch;
  // A 400 is an answer, unlike a lost connection: the change is refused and its sending stops, as
  // the status below shows.
  device.fetch = async () => new Response('No', { status: 400 });
  await keepLine(JOB, line(301));
  await uploadPendingChanges([JOB]);
  await sent();
  expect(await statusOf(line(301))).toBe('QM_SYNC_STOPPED_SINCE_ERROR');
  // The server answers again before the cancellation, so a repeated sending of the refused line
  // would get through and be seen in sent.
  device.fetch = server;
  await cancelTransaction(request(2), line(301));
  expect(await sent()).toEqual([
    `POST /Transaction/Cancel?TransactionID=${request(2)}&PrimaryKey=${line(301)}`,
  ]);
  expect(await left(line(301))).toEqual([]);
});
