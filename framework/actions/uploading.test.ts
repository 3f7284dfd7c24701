/*
 * Saves changes on a test device, uploads them with uploadPendingChanges and compares the requests
 * that arrive at the test server with what the change should send. The usual path is keep, which
 * stores a change, then uploadPendingChanges, which queues it and returns those it could not
 * queue, then sent, which lists the requests since it was last read. Tests that care about bodies
 * or timing read writes and move the device's clock instead. The later tests cover interrupted
 * work: removals and creations that were saved but not queued, queues held up by a bad change, and
 * uploads that overlap.
 */
import { assignment, element, elementValue, line, meter, order, other } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import type { FeatureConstants } from '../common/constants';
import type { EntityMap, EntityUpload } from '../common/records/uploads';
import { withChanges } from './testing/withChanges';

const JOB = assignment(3);
const NEW = other(9001);

/**
 * App modules are imported inside the tests and only after withChanges has finished; a static
 * import would load them before the device and its features are set up.
 */
async function setUp(...features: FeatureConstants[]) {
  const work = await withChanges(...features);
  const { ServiceAssignmentService } = await import('../services/ServiceAssignmentService');
  // Saves a status change the way the app does, with the whole report as its entity map. It is
  // queued under JOB, so it waits behind whatever is already in that queue.
  const changeStatus = (status: number) =>
    ServiceAssignmentService.updateAssignmentStatus(
      { assignmentId: JOB, elementId: element(3), status, date: work.device.now },
      { entityId: JOB, queueId: JOB, entityName: 'ServiceAssignment', entityMap: report },
    );
  return { ...work, ...(await import('../api/uploadPendingChanges')), changeStatus };
}

/**
 * The values are spread last, so a caller can replace even the PrimaryKey, as the test of costs
 * does to keep its five lines apart.
 */
const newLine = (values: object): EntityMap => ({
  ServiceLine: { PrimaryKey: NEW, ServiceAssignmentID: JOB, Qty: 1, ...values },
});
/**
 * Holds an element status of 140, yet uploading it as a report must not cause a status request.
 */
const report: EntityMap = {
  ServiceAssignment: { PrimaryKey: JOB },
  ServiceAssignmentElement: { PrimaryKey: element(3), Status: 140 },
  ServiceRepairNotebook: { TextData: 'Seal replaced' },
};
/**
 * The status decides whether anything is sent: 10 goes to the server, 0 is a draft and stays
 * unsent.
 */
const timeReport = (Status: number): EntityMap => ({
  ServiceAssignmentReportedTime: {
    PrimaryKey: NEW,
    ServiceAssignmentID: JOB,
    Status,
    TimeReportLineType: 31,
  },
});
const SAVE_LINE = 'POST /ServiceLine/SaveMultiple?Overwrite=true';

/**
 * The requests are compared in order and in full, query included. The last member is merged into
 * the stored change, for example to mark it as new or to name its queue.
 */
type Case = [
  name: string,
  id: string,
  table: string,
  map: EntityMap,
  sent: string[],
  more?: Partial<EntityUpload>,
];
const AS_NEW = { status: 'CACHED_NEW' } as const;
/**
 * An empty request list, as for the draft, means that nothing may be sent and that this is no
 * failure either. The deleted line is an ordinary stored line whose LineStatus 94 turns the update
 * into a removal. The closing has an id of its own, so its queueId is what ties it to the job's
 * queue.
 */
const CASES: Case[] = [
  ['material', NEW, 'ServiceLine', newLine({ LineType: 10 }), [SAVE_LINE], AS_NEW],
  [
    'a deleted line',
    line(301),
    'ServiceLine',
    { ServiceLine: { PrimaryKey: line(301), LineType: 10, LineStatus: 94 } },
    [`POST /ServiceLine/Update/Remove?ServiceLineID=${line(301)}`],
  ],
  [
    'a time report',
    NEW,
    'ServiceAssignmentReportedTime',
    timeReport(10),
    ['POST /ServiceAssignmentReportedTime/Save'],
    AS_NEW,
  ],
  ['a draft', NEW, 'ServiceAssignmentReportedTime', timeReport(0), []],
  [
    'a reading',
    meter(1),
    'AssignmentMeter',
    { EquipmentMeter: { PrimaryKey: meter(1), LastMeterReadingValue: 9999 } },
    [`POST /EquipmentMeter/Update/Assignment?ServiceAssignmentID=${JOB}`],
    { childFilterParams: { P0: `${JOB}_EQUIPMENT` } },
  ],
  [
    'an inspection',
    elementValue(1),
    'ServiceAssignmentElementValue',
    { ServiceAssignmentElementValue: { PrimaryKey: elementValue(1), ReportedValue: '1' } },
    ['POST /ServiceAssignmentElementValue/Update'],
  ],
  [
    'a report, also without its list, and never as a status change',
    JOB,
    'ServiceAssignment',
    report,
    ['POST /ServiceAssignment/Update', 'POST /ServiceRepairNotebook/Save?Overwrite=true'],
    { childFilterParams: {} },
  ],
  [
    'an order number',
    JOB,
    'ServiceAssignment',
    { ...report, ServiceOrderHead: { PrimaryKey: order(3), CustomerOrderNumber: 'X' } },
    [
      `POST /ServiceOrderHead/Update/CustomerOrderNumber?ServiceAssignmentID=${JOB}&ServiceAssignmentElementID=${element(3)}`,
    ],
    { linkEntityName: 'ServiceOrderHead' },
  ],
  [
    'the closing',
    `${JOB}_CLOSE`,
    'ServiceAssignment_Close',
    {},
    [`POST /ServiceAssignment/Update/Complete?ServiceAssignmentID=${JOB}`],
    { queueId: JOB },
  ],
];

test.each(CASES)('%s is sent by its own request, once', async (_, id, table, map, requests, more) => {
  const { keep, uploadPendingChanges, sent } = await setUp();
  await keep(JOB, id, table, map, more);
  expect(await uploadPendingChanges([JOB])).toEqual([]);
  expect(await sent()).toEqual(requests);
  // The first sent() has already taken the requests above, so the empty list below speaks of this
  // second upload alone: a change that was queued once must not be queued again.
  await uploadPendingChanges([JOB]);
  expect(await sent()).toEqual([]);
});

const UPDATE_LINE = '/ServiceLine/UpdateMultiple';
const UPDATE_JOB = '/ServiceAssignment/Update';
const notes = { PrimaryKey: other(9002), ServiceAssignmentID: JOB, TextData: 'Seal replaced' };

// Each save is expected as a request with only its own values, plus those that must accompany
// them. The third save of the line sets just UsedQty to 3 but is sent with IsComplete 0 from the
// first save, while the Remark in between travels alone. Likewise both updates of the report carry
// ServiceReportSequenceNumber 0.
test.each<
  [name: string, id: string, table: string, saves: EntityMap[], sent: [string, object][], isNew?: true]
>([
  [
    'a line',
    line(301),
    'ServiceLine',
    [{ UsedQty: 2, IsComplete: 0 }, { Remark: 'From the van' }, { UsedQty: 3 }].map((ServiceLine) => ({
      ServiceLine,
    })),
    [
      [UPDATE_LINE, { UsedQty: 2, IsComplete: 0 }],
      [UPDATE_LINE, { Remark: 'From the van' }],
      [UPDATE_LINE, { UsedQty: 3, IsComplete: 0 }],
    ],
  ],
  [
    'a new line',
    NEW,
    'ServiceLine',
    [newLine({ UsedQty: 2 }), { ServiceLine: { Remark: 'From the van' } }],
    [
      ['/ServiceLine/SaveMultiple', { ServiceAssignmentID: JOB, Qty: 1, UsedQty: 2 }],
      [UPDATE_LINE, { Remark: 'From the van' }],
    ],
    true,
  ],
  [
    'a time report',
    NEW,
    'ServiceAssignmentReportedTime',
    [
      timeReport(10),
      { ServiceAssignmentReportedTime: { ForApproval: 1 } },
      { ServiceAssignmentReportedTime: { InjuryFreeFlag: 1 } },
    ],
    [
      [
        '/ServiceAssignmentReportedTime/Save',
        { ServiceAssignmentID: JOB, Status: 10, TimeReportLineType: 31 },
      ],
      ['/ServiceAssignmentReportedTime/Update', { ForApproval: 1 }],
      ['/ServiceAssignmentReportedTime/Update', { InjuryFreeFlag: 1 }],
    ],
    true,
  ],
  [
    'a report, whose notes are a request of their own',
    JOB,
    'ServiceAssignment',
    [
      { ServiceAssignment: { ServiceErrorSymptomText: 'Leaks' }, ServiceRepairNotebook: notes },
      { ServiceAssignment: { ServiceErrorCauseText: 'Worn' } },
    ],
    [
      [UPDATE_JOB, { ServiceErrorSymptomText: 'Leaks', ServiceReportSequenceNumber: 0 }],
      ['/ServiceRepairNotebook/Save', notes],
      [UPDATE_JOB, { ServiceErrorCauseText: 'Worn', ServiceReportSequenceNumber: 0 }],
    ],
  ],
])('each save of %s says once what it has changed, however late the first one arrives', async (...given) => {
  const [, id, table, saves, expected, isNew] = given;
  const { device, keep, uploadPendingChanges, writes, sent } = await setUp();
  // Without a connection no request can arrive between the saves, so each upload has to work out
  // what is new while the earlier ones are still waiting.
  device.setConnection('none');
  for (const saved of saves) {
    // Adds the key to the saved table and leaves the other tables of the map, such as the notes,
    // as they were given.
    const own = { [table]: { PrimaryKey: id, ...saved[table] } };
    // A new record keeps its new status on every save, yet only the first is expected as a Save;
    // the later ones must become updates.
    await keep(JOB, id, table, { ...saved, ...own }, isNew && AS_NEW);
    // Uploading after each save, not once at the end, is what makes separate requests of them.
    await uploadPendingChanges([JOB]);
  }
  device.setConnection('wifi');
  await device.advance(120_000);
  // Bodies come in two shapes: a list whose first item holds the record in Value, or the record
  // itself. The address is cut before the query, so "POST /ServiceLine/UpdateMultiple?…" becomes
  // "/ServiceLine/UpdateMultiple".
  const told = writes.map(({ line, body }) => {
    const [, address] = /^POST ([^?]+)/.exec(line) ?? [];
    return [address, Array.isArray(body) ? body[0].Value : body];
  });
  // The values come after the key, so the notes keep their own PrimaryKey while the other requests
  // get the id of the saved record.
  expect(told).toEqual(expected.map(([address, values]) => [address, { PrimaryKey: id, ...values }]));
  await uploadPendingChanges([JOB]);
  // This is the first call of sent() here, so it counts every request of the test; one more than
  // expected would mean that the last upload repeated something.
  expect(await sent()).toHaveLength(expected.length);
});

/** Leaves a removal as a kill does: saved, and in no queue. */
async function leaveRemoval(change: EntityUpload): Promise<void> {
  const { removeRecord } = await import('../common/cache/removeRecord');
  // The rejecting callback breaks the removal off midway. Expecting its error also proves that the
  // removal got as far as calling it.
  await expect(removeRecord(change, () => Promise.reject(new Error('Killed')))).rejects.toThrow('Killed');
}

test.each([
  ['ServiceLine', line(301), `POST /ServiceLine/Update/Remove?ServiceLineID=${line(301)}`],
  [
    'ServiceAssignmentReportedTime',
    NEW,
    `DELETE /ServiceAssignmentReportedTime/Remove?ServiceAssignmentReportedTimeID=${NEW}`,
  ],
  ['ServiceMiscCostLine', NEW, `DELETE /ServiceMiscCostLine/Remove?ServiceMiscCostLineID=${NEW}`],
  [
    'ServiceAssignment',
    JOB,
    `POST /Transaction/DeleteTransaction?ORREXRequestTableID=${other(9003)}&TransactionType=11`,
  ],
])('the waiting removal of a %s is sent by its own request, once', async (table, id, request) => {
  const { keep, uploadPendingChanges, sent, statusOf, server } = await setUp();
  // What the office has not refused is no new work to take back.
  const creation = { TransactionType: 11, ServiceAssignmentID: JOB, ElementID: element(3), RequestStatus: 4 };
  // Only the job needs this record: its removal is sent as the deletion of its creation, and the
  // key 9003 returns in the expected request.
  if (id === JOB) server.store.table('ORREXRequestTable').save({ PrimaryKey: other(9003), ...creation });
  await keep(JOB, id, table, { [table]: { PrimaryKey: id } });
  // The id is enough here, because the record kept just before supplies the table and the queue.
  await leaveRemoval({ entityId: id });
  expect(await uploadPendingChanges([JOB])).toEqual([]);
  await uploadPendingChanges([JOB]);
  // A job goes after what was entered for it.
  const requests = await sent();
  // For the job only the last request counts, since others may go before it, and both sides of the
  // second item are true. For the other tables that item is the number of requests, which must be
  // 1.
  expect([requests.at(-1), id === JOB || requests.length]).toEqual([request, id === JOB || 1]);
  expect(await statusOf(id)).toBe('QM_SYNC_WITH_SUCCESS');
});

test('a waiting removal that belongs to no assignment is uploaded from its row', async () => {
  const { sent } = await setUp();
  const { ViewTransactionAPI } = await import('../api/ViewTransactionAPI');
  const { uploadAllCacheTransactions } = await import('./transactions/transactionUploads');
  // Nothing was kept under this id, so the entity name has to be given.
  await leaveRemoval({ entityId: NEW, entityName: 'Opportunity' });
  const { TransactionList } = await ViewTransactionAPI.fetchLocalCacheTransactionData();
  // The row has no assignment, so its upload id comes from the stored change, and with no
  // assignment there either it falls back to the change's own entityId.
  await uploadAllCacheTransactions(TransactionList);
  expect(await sent()).toEqual([`DELETE /Opportunity/Remove?OpportunityID=${NEW}`]);
});

test('costs and hours are sent as reported, and a planned cost is saved as deleted', async () => {
  const { keep, uploadPendingChanges, device, writes } = await setUp('MiscCostReporting');
  // These match the expected statuses by position: type 2 goes from 20 to 25, type 3 from 0 to 90,
  // and 25, 1 and 94 are sent unchanged.
  const lines = [
    { LineType: 2, LineStatus: 20 },
    { LineType: 3, LineStatus: 0 },
    { LineType: 4, LineStatus: 25 },
    { LineType: 10, LineStatus: 1 },
    { LineType: 2, LineStatus: 94, TransactionNumber: 0, ServiceLineNumber: 10 },
  ];
  const statuses: unknown[] = [];
  for (const [index, values] of lines.entries()) {
    await keep(
      JOB,
      other(9100 + index),
      'ServiceLine',
      newLine({ ...values, PrimaryKey: other(9100 + index) }),
    );
    await uploadPendingChanges([JOB]);
    await device.advance(60_000);
    // Each line is uploaded and delivered before the next is kept, so the last write is the
    // current line's. Had nothing been written at all, reading Value would throw and fail the
    // test.
    statuses.push(Object(writes.at(-1)?.body)[0].Value.LineStatus);
  }
  expect(statuses).toEqual([25, 90, 25, 1, 94]);
});

test('what cannot be queued is given back and holds its queue; the rest goes', async () => {
  const { keep, changeStatus, uploadPendingChanges, sent, statusOf, actions } = await setUp();
  // An empty map leaves nothing to build a request from. Being first in JOB's queue, this change
  // also holds back the status change that follows, while the new line, kept without that queueId,
  // still goes.
  await keep(JOB, other(9002), 'ServiceLine', {}, { queueId: JOB });
  await changeStatus(160);
  await keep(JOB, NEW, 'ServiceLine', newLine({ LineType: 10 }), AS_NEW);
  const failed = await uploadPendingChanges([JOB]);
  expect(failed.map(({ dataForCache }) => dataForCache.entityName)).toEqual([
    'ServiceLine',
    'ServiceAssignment',
  ]);
  expect(await sent()).toEqual([SAVE_LINE]);
  expect(await statusOf(other(9002))).toBe('CACHED');
  // The upload announces its end even though two changes were given back.
  expect(actions.filter((type) => type.startsWith('SYNC_'))).toEqual(['SYNC_ONGOING', 'SYNC_POINT_ENDED']);
});

test('a waiting creation that is saved again while it is being queued is sent with that save', async () => {
  const { LocalCache, device, writes } = await withChanges();
  const { carrying } = await import('../api/newwork/creation');
  const { sendWaitingCreation } = await import('../api/newwork/waitingCreations');
  const { TableIDs } = await import('../common/constants');
  const entityId = other(9100);
  const Value = { PrimaryKey: entityId, Description: 'First' };
  const list = [{ TableID: TableIDs.ServiceAssignment, Value }];
  await LocalCache.upsertEntityAndMergeEntityMap(
    carrying(
      {
        entityId,
        entityName: 'ServiceAssignment',
        status: 'CACHED_NEW',
        entityMap: { ServiceAssignment: Value },
      },
      { entityName: 'ServiceAssignment', list, requests: [{ queueId: entityId }], firstStatuses: [] },
    ),
  );
  // Read before the second save, so this copy still says 'First', as does the list that the
  // creation carries. The request must nevertheless contain 'Second'.
  const read = await LocalCache.getEntityUpload(entityId);
  const entityMap = { ServiceAssignment: { Description: 'Second' } };
  await Promise.all([
    read && sendWaitingCreation(read),
    LocalCache.upsertEntityAndMergeEntityMap({ entityId, entityMap }),
  ]);
  await device.advance(1_000);
  expect(writes[0]?.body).toMatchObject([{ Value: { Description: 'Second' } }]);
});

test('a start queues the first status of a creation that was queued without it, once', async () => {
  const { LocalCache, device, writes } = await withChanges();
  const { carrying, queueCreation } = await import('../api/newwork/creation');
  const { sendWaitingCreations } = await import('../api/newwork/waitingCreations');
  const { TableIDs } = await import('../common/constants');
  const entityId = other(9100);
  const Value = { PrimaryKey: entityId };
  const first = { assignmentId: entityId, queueId: entityId, elementId: other(9101), status: 140, date: 1 };
  const creation = {
    entityName: 'ServiceAssignment',
    list: [{ TableID: TableIDs.ServiceAssignment, Value }],
    requests: [{ queueId: entityId }],
    firstStatuses: [first],
  } as const;
  device.setConnection('none');
  // The stored creation carries its first status, but the call below queues it without one, which
  // is the gap that a start has to close.
  await LocalCache.upsertEntityAndMergeEntityMap(
    carrying(
      {
        entityId,
        entityName: 'ServiceAssignment',
        status: 'CACHED_NEW',
        entityMap: { ServiceAssignment: Value },
      },
      creation,
    ),
  );
  await queueCreation({ ...creation, firstStatuses: [] }, [{ entityId }]); // as far as the killed app came

  await sendWaitingCreations();
  // The second start must find the status already queued; otherwise a third write would appear in
  // the list below.
  await sendWaitingCreations();
  device.setConnection('wifi');
  await device.advance(60_000);
  expect(writes.map(({ body }) => JSON.stringify(body).includes('"Status":140'))).toEqual([false, true]);
});

test('a new assignment that was never queued is not sent as an update, and its lines wait for it', async () => {
  const { keep, uploadPendingChanges, sent } = await setUp();
  const job = other(9003);
  // Stored as new but without a creation attached by carrying, so there is no request that could
  // create it on the server.
  await keep(
    job,
    job,
    'ServiceAssignment',
    { ServiceAssignment: { PrimaryKey: job } },
    { status: 'CACHED_NEW' },
  );
  // The line names the job's queue as its parent and is therefore given back together with the
  // job, not sent ahead of it.
  await keep(job, NEW, 'ServiceLine', newLine({ LineType: 10 }), {
    status: 'CACHED_NEW',
    parentQueueId: job,
  });
  expect((await uploadPendingChanges([job])).map(({ entityId }) => entityId)).toEqual([job, NEW]);
  expect(await sent()).toEqual([]);
});

test('uploads run one at a time, and a sync point that is reached during one is not lost', async () => {
  const { changeStatus, uploadPendingChanges, sent, actions } = await setUp();
  const { SyncPointActions } = await import('./SyncPointActions');
  await changeStatus(160);

  // Runs while the first upload is under way and asks for another one at that moment.
  const reachesSyncPoint = (): boolean => {
    SyncPointActions.uploadAtSyncPoint(JOB);
    return false;
  };
  await uploadPendingChanges([JOB], reachesSyncPoint);
  // Empties the shared array in place, so that only what follows the first upload is compared.
  actions.length = 0;
  await uploadPendingChanges([JOB]);
  // Two closed pairs: one for the upload asked for during the first, one for the direct call.
  // Overlapping uploads would show two SYNC_ONGOING in a row. The status itself is still sent just
  // once.
  expect(actions).toEqual(['SYNC_ONGOING', 'SYNC_POINT_ENDED', 'SYNC_ONGOING', 'SYNC_POINT_ENDED']);
  expect(await sent()).toEqual(['POST /ServiceAssignment/UpdateMultiple/Status']);
});

test('the notes that an upload hands over can be sent again with their sign-offs, as the same notebook', async () => {
  const { keep, uploadPendingChanges, sent, server, statusOf } = await setUp(
    'AllowAppendSignOffEventsInRepairNotes',
  );
  const { NotebookStore } = await import('../stores/NotebookStore');
  const { ServiceAssignmentEntityUtils: utils } = await import('../api/ServiceAssignmentEntityUtils');
  const notebooks = () => server.store.table('ServiceRepairNotebook').all().length;
  await keep(JOB, JOB, 'ServiceAssignment', report);
  await uploadPendingChanges([JOB]);
  // Takes the requests of the first upload off the list, so that the check below sees only the
  // second sending.
  await sent();
  const before = notebooks();

  const handed = NotebookStore.getAppendSignOffUponCompletion();
  if (!handed) throw new Error('Nothing was handed over');
  const { currentCacheItem: item, cache } = handed;
  await Promise.all([utils.processServiceReport(item), utils.processRepairNotebook(item, cache, true)]);
  expect(await sent()).toEqual([
    'POST /ServiceAssignment/Update',
    'POST /ServiceRepairNotebook/Save?Overwrite=true&AppendSignOff=true',
  ]);
  // An unchanged count shows that the notebook was overwritten and no second one was added.
  expect([notebooks(), await statusOf(JOB)]).toEqual([before, 'QM_SYNC_WITH_SUCCESS']);
});
