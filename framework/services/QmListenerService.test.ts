/*
 * Follows queued changes from the device to the server and checks that the state on each record
 * matches what became of its change. Each test starts its own work, orders failures from the
 * server, and moves the device's clock by hand so that sending, polling and time-outs run their
 * course. Most use one service line, which `keep` stores locally and `send` queues; the later ones
 * go through the services for assignment statuses and orders. States are read as a pair of status
 * and error text.
 */
import { expect, test } from 'vitest';
import { HOUR_MS, LINE, startWork, withServiceLine } from './testing/work';

const setUp = async () => withServiceLine(await startWork());

test('a change is kept, queued, sent, polled and done, and its record says so each time', async () => {
  const { device, server, requests, stateOf, arrived, keep, send } = await setUp();
  server.failures.order({ on: 'ServiceLine/SaveMultiple', failure: { kind: 'transactionSlow', polls: 2 } });
  device.setConnection('none');
  await keep();
  expect(await stateOf(LINE)).toEqual(['CACHED_NEW', '']);
  await send();
  await device.advance(HOUR_MS);
  // The state turns to in progress on queueing, not on sending: after an hour without a connection
  // no request has gone out.
  expect([await stateOf(LINE), requests]).toEqual([['QM_SYNC_IN_PROGRESS', ''], []]);

  device.setConnection('wifi');
  await device.advance(1_000);
  expect([await stateOf(LINE), arrived()]).toEqual([['QM_SYNC_IN_PROGRESS', ''], undefined]);
  await device.advance(60_000);
  expect([await stateOf(LINE), arrived()]).toEqual([['QM_SYNC_WITH_SUCCESS', ''], 2]);
  // The ids differ from run to run, so they are cut off. Two slow polls give three GETs: two that
  // find the transaction unfinished and one that finds it done.
  expect(requests.map(({ line }) => line.replace(/ID=.*/, 'ID'))).toEqual([
    'POST /ServiceLine/SaveMultiple?Overwrite=true',
    'GET /Transaction?TransactionID',
    'GET /Transaction?TransactionID',
    'GET /Transaction?TransactionID',
  ]);
});

// The third column is the end of both the state and the event name. A refusal gets the name of its
// HTTP status in front of the server's text, while a transaction that never ends has no text from
// the server and gets the time-out's own.
test.each([
  [
    'a failed transaction',
    { kind: 'transactionFailed', text: 'The line is closed' },
    'ERROR',
    'The line is closed',
  ],
  ['a refusal', { kind: 'error', status: 400, text: 'No such item' }, 'ERROR', 'Bad Request: No such item'],
  ['a transaction without end', { kind: 'transactionPending' }, 'TIMEOUT', 'ZELK timeout'],
] as const)('%s is told on the record, which goes out when it is resent', async (_, failure, why, text) => {
  const { device, server, zelk, stateOf, arrived, keep, send } = await setUp();
  const { QmListenerService } = await import('./QmListenerService');
  const announced: unknown[] = [];
  zelk.eventEmitter.on(`QM_SYNC_STOPPED_SINCE_${why}`, ({ queueId }: { queueId: string }) =>
    announced.push(queueId),
  );
  server.failures.order({ on: 'ServiceLine/SaveMultiple', failure });
  await keep();
  await send();
  await device.advance(6 * HOUR_MS);
  expect(await stateOf(LINE)).toEqual([`QM_SYNC_STOPPED_SINCE_${why}`, text]);
  // One event for the queue, not one per attempt, and nothing has reached the server yet.
  expect([announced, arrived()]).toEqual([[LINE], undefined]);
  expect(await QmListenerService.isQueueHasSyncStatusError()).toBe(true);

  // Matters for the endless transaction, which would otherwise still be pending at the resend. The
  // ordered failure is used up by then, so the second attempt goes through.
  server.transactions.release();
  await QmListenerService.syncAllWithSyncStatusError();
  await device.advance(HOUR_MS);
  expect([await stateOf(LINE), arrived()]).toEqual([['QM_SYNC_WITH_SUCCESS', ''], 2]);
  expect(await QmListenerService.getQueueIdForAllNonEmptyQueues()).toEqual([]);
});

test('an answer that never came is no answer: the change is sent again', async () => {
  const { device, server, requests, stateOf, arrived, keep, send } = await setUp();
  server.failures.order({ on: 'ServiceLine/SaveMultiple', failure: { kind: 'answerLost' } });
  await keep();
  await send();
  await device.advance(1_000);
  // A lost answer must not stop the queue as a refusal does, since nobody has turned the change
  // down.
  expect(await stateOf(LINE)).toEqual(['QM_SYNC_IN_PROGRESS', '']);
  await device.advance(HOUR_MS);
  expect([await stateOf(LINE), arrived()]).toEqual([['QM_SYNC_WITH_SUCCESS', ''], 2]);
  expect(requests.filter(({ line }) => line.startsWith('POST'))).toHaveLength(2);
});

test('a record that is edited while its former state is on its way goes on waiting', async () => {
  const { device, stateOf, keep, send } = await setUp();
  device.setConnection('none');
  await keep();
  await send();
  // This second edit is stored but not queued. When the queued former state is done, its success
  // must not overwrite CACHED_NEW, or the newer edit would pass for sent.
  await keep();
  device.setConnection('wifi');
  await device.advance(HOUR_MS);
  expect(await stateOf(LINE)).toEqual(['CACHED_NEW', '']);
});

test('of two changes to the same status, each is told its own outcome', async () => {
  const { device, server, user, LocalCache } = await setUp();
  const { ServiceAssignmentService } = await import('./ServiceAssignmentService');
  const element = server.store.table('ServiceAssignmentElement').where({ CRMUserID: user })[0];
  const assignmentId = String(element?.ServiceAssignmentID);
  const elementId = String(element?.PrimaryKey);
  const record = { entityId: assignmentId, queueId: assignmentId, entityName: 'ServiceAssignment' };
  // The first and third change carry the same status, so an outcome matched by status alone would
  // land on the wrong one.
  for (const status of [141, 142, 141]) {
    await ServiceAssignmentService.updateAssignmentStatus(
      { assignmentId, elementId, status, date: device.now },
      { ...record, entityMap: { ServiceAssignmentElement: { PrimaryKey: elementId, Status: status } } },
    );
  }
  const waiting = await LocalCache.getCachedTransactionsPerAssignment(assignmentId);
  expect(waiting).toHaveLength(3);
  // Orders are used up in turn: the first two changes succeed at once and the third fails.
  server.failures.order({ on: 'Status', failure: { kind: 'transactionSlow', polls: 0 }, times: 2 });
  server.failures.order({ on: 'Status', failure: { kind: 'transactionFailed', text: 'Too late' } });
  for (const { dataForCache } of waiting) await ServiceAssignmentService.uploadAssignmentStatus(dataForCache);
  await device.advance(HOUR_MS);
  const states = await Promise.all(waiting.map(({ entityId }) => LocalCache.getEntityUpload(entityId)));
  // Each waiting change has an entity id of its own, under which its outcome is kept; the first
  // 141 stays without an error although the last 141 failed.
  expect(states.map((state) => state?.errorMsg)).toEqual(['', '', 'Too late']);
  // 142 is the last change that succeeded; the failed return to 141 leaves it in place.
  expect(server.store.table('ServiceAssignmentElement').get(elementId)?.Status).toBe(142);
});

test('taking over new work leaves what waits on it as it is', async () => {
  const { device, server, user, LocalCache, stateOf } = await setUp();
  const { ServiceAssignmentService } = await import('./ServiceAssignmentService');
  const element = server.store.table('ServiceAssignmentElement').where({ CRMUserID: user, Status: 130 })[0];
  const [assignmentId, elementId] = [String(element?.ServiceAssignmentID), String(element?.PrimaryKey)];
  // An unsent text is put on the assignment first. It shares its id with the queue used below, so
  // a success noted under that id would hit this record too.
  await LocalCache.upsertEntityAndMergeEntityMap({
    entityId: assignmentId,
    entityName: 'ServiceAssignment',
    entityMap: { ServiceAssignment: { PrimaryKey: assignmentId, ServiceActionText: 'Seal changed' } },
    status: 'CACHED',
  });
  const [queued] = await ServiceAssignmentService.updateAllTechAllocatedToDispatchStatus([
    { assignmentId, elementId, status: 140, date: device.now, queueId: assignmentId },
  ]);
  await device.advance(HOUR_MS);
  expect(server.store.table('ServiceAssignmentTime').get(queued?.assignmentTimeID ?? '')?.Status).toBe(140);
  expect(server.store.table('ServiceAssignmentElement').get(elementId)?.Status).toBe(140);
  // The status has arrived, but the text has not been sent, so the record must still say CACHED.
  expect(await stateOf(assignmentId)).toEqual(['CACHED', '']);
});

test('an order that the server has made in spite of a time-out is not made twice', async () => {
  const { device, server, requests, stateOf } = await setUp();
  const { TableIDs, WebApiModes } = await import('../common/constants');
  const { MultipleEntityService } = await import('./MultipleEntityService');
  const { QmListenerService } = await import('./QmListenerService');
  const [orderId, assignmentId] = ['0', '1'].map((n) => `22222222-AAAA-4AAA-8AAA-00000000000${n}`);
  const assignment = { PrimaryKey: assignmentId, ServiceOrderHeadID: orderId };
  // The server takes the request but its transaction never finishes, so the device cannot tell
  // whether the order was made.
  server.failures.order({ on: 'WorkOrder', failure: { kind: 'transactionPending' } });
  await MultipleEntityService.updateToQM(
    'ServiceAssignment',
    [{ TableID: TableIDs.ServiceAssignment, Value: assignment }],
    {
      queueId: String(assignmentId),
      mode: WebApiModes.SAVE,
      path: ['WorkOrder'],
      query: { Overwrite: true },
    },
  );
  await device.advance(6 * HOUR_MS);
  // An order ends in a failed state of its own instead of the QM_SYNC_STOPPED states seen above.
  expect(await stateOf(String(assignmentId))).toEqual(['CACHED_SERVICE_REPORT_FAILED', 'ZELK timeout']);

  // Puts the order into the server's table under the id that the device had chosen, as if the work
  // had been finished after the time-out. The transaction itself is not released.
  server.store.table('ServiceOrderHead').save({ PrimaryKey: String(orderId) });
  await QmListenerService.syncAllWithSyncStatusError();
  await device.advance(HOUR_MS);
  expect(await stateOf(String(assignmentId))).toEqual(['CACHED_SERVICE_REPORT', '']);
  // The single POST is the first attempt. The resend finds the order made and settles the record
  // without posting again, which also empties the queue.
  expect(requests.filter(({ line }) => line.startsWith('POST'))).toHaveLength(1);
  expect(await QmListenerService.getQueueIdForAllNonEmptyQueues()).toEqual([]);
});
