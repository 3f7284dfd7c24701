import { assignment, element, line, meter, other, request, timeReport } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { type FeatureConstants, TableIDs } from '../common/constants';
import type { EntityMap } from '../common/records/uploads';
import { withChanges } from './testing/withChanges';

const JOB = assignment(3);
const NEW = other(9001);

async function setUp(...features: FeatureConstants[]) {
  const work = await withChanges(...features);
  const { ViewTransactionActionCreator: viewer } = await import('./ViewTransactionActionCreator');
  const { ViewTransactionStore: store } = await import('../stores/ViewTransactionStore');
  const { resultOf } = await import('./announce');
  return {
    ...work,
    viewer,
    store,
    serverPage: async (query = {}) => {
      const outcome = await work.during(viewer.fetchViewTransactionData(query));
      return outcome && resultOf(outcome);
    },
    cachedPage: async (query = {}) => resultOf(await viewer.fetchLocalCacheTransactionData(query)),
  };
}
const lineOf = (PrimaryKey: string, values = {}): EntityMap => ({
  ServiceLine: {
    PrimaryKey,
    ServiceAssignmentID: JOB,
    LineType: 11,
    ServiceLineNumber: 0,
    Qty: 1,
    ...values,
  },
});

test("the server's log is read one page at a time, filtered, and known as kept when it is", async () => {
  const { viewer, serverPage, reads, device } = await setUp();
  const [first, second] = await Promise.all([serverPage(), viewer.fetchViewTransactionData()]);
  expect([first?.NoOfRecords, first?.IsKept, second]).toEqual([5, false, undefined]);
  const failed = await serverPage({ statusId: '4' });
  expect(failed?.TransactionList.map((row) => [row.TransactionType, row.ResponseErrorMessage])).toEqual([
    ['2', 'The van was being counted. Save this once more.'],
    ['36', 'The office was closing the month. Save this once more.'],
  ]);
  expect(failed?.TransactionList.map(({ Assignment }) => Assignment)).toEqual([
    '0004000103-10',
    '0004000105-10',
  ]);
  device.setConnection('none');
  expect((await serverPage())?.IsKept).toBe(true);
  device.setConnection('wifi');

  await serverPage({ orderText: '47-10-1', pageNumber: '2', date: '2026-01-04' });
  expect(Object.fromEntries(reads.at(-1)?.searchParams ?? [])).toMatchObject({
    OrderNo: '47',
    OperationNo: '10',
    PageNumber: '1',
    FromDate: String(Date.UTC(2026, 0, 4)),
    ToDate: String(Date.UTC(2026, 0, 5) - 1),
  });
});

test('a row that the server sends incomplete costs that row; an answer without a list is none', async () => {
  const { viewer, serverPage, device, during, store } = await setUp(
    'OptimizedViewingOfTransactionManagerInMobile',
  );
  const whole = { ORREXRequestTableID: 'R', Key: 'K', RequestStatus: 'Failed', TransactionType: 1 };
  const TransactionList = [whole, { ...whole, ORREXRequestTableID: undefined }, null];
  device.fetch = async () => Response.json({ NoOfRecords: 3, TransactionList });
  expect((await serverPage())?.TransactionList).toMatchObject([
    { CanEdit: true, CanResend: true, ResponseErrorMessage: '' },
    {
      IsUnreadable: true,
      CanResend: false,
      ResponseErrorMessage: expect.stringContaining('ORREXRequestTableID'),
    },
    { IsUnreadable: true },
  ]);
  device.fetch = async () => Response.json({});
  expect((await serverPage())?.IsKept).toBe(true);
  expect(await during(viewer.fetchViewTransactionData({ pageNumber: 2 }))).toMatchObject({ ok: false });
  expect(store.isFetchingViewTransactionData).toBe(false);
});

test('unsent changes are paged newest first, by status and day; one that cannot be read costs its own row', async () => {
  const { keep, cachedPage, device, viewer, sent } = await setUp();
  const { write } = await import('../common/cache/cacheDatabase');
  const numbers = {
    ServiceOrderHead: { OrderNumber: '4711' },
    ServiceAssignment: { ServiceAssignmentNumber: 10 },
  };
  for (const number of [1, 2, 3, 4]) {
    const isNew = { status: 'CACHED_NEW' } as const;
    await keep(JOB, other(number), 'ServiceLine', { ...numbers, ...lineOf(other(number)) }, isNew);
    device.now += 1_000;
  }
  await write(`UPDATE entity_upload SET entity_map = '{"Serv' WHERE entity_id = ?`, [other(4)]);
  await write(`UPDATE entity_upload SET entity_map = 'null' WHERE entity_id = ?`, [other(3)]);

  const unreadable = {
    IsUnreadable: true,
    CanEdit: false,
    ResponseErrorMessage: 'This change cannot be read any more. Give it up and enter it again.',
  };
  expect(await cachedPage({ pageSize: 3 })).toMatchObject({
    NoOfRecords: 4,
    TransactionList: [
      { ...unreadable, ChangeID: other(4) },
      unreadable,
      {
        RowNumber: '3',
        Assignment: '4711-10',
        Request: 'Add Material',
        RequestStatus: 'Queued',
        TableID: TableIDs.ServiceLine,
        ServiceAssignmentID: JOB,
        CanEdit: true,
      },
    ],
  });
  expect((await cachedPage({ pageNumber: 2, pageSize: 3 })).TransactionList).toMatchObject([
    { Key: other(1) },
  ]);
  const counts = [{ statusId: '2' }, { statusId: '3' }, { date: device.now }, { date: '2026-01-02' }].map(
    cachedPage,
  );
  expect((await Promise.all(counts)).map(({ NoOfRecords }) => NoOfRecords)).toEqual([4, 0, 4, 0]);

  // The unreadable rows name their assignment only through their record; they are not sent.
  const rows = (await cachedPage({ pageSize: 2 })).TransactionList;
  expect(await viewer.uploadAllCacheTransactions(rows)).toMatchObject({ result: [{}, {}] });
  expect((await cachedPage({ statusId: '1' })).NoOfRecords).toBe(2);
  expect(await sent()).toHaveLength(2);
  expect((await cachedPage()).NoOfRecords).toBe(2);
});

test("deleting a kept deferral takes its status time, and leaves the assignment's report", async () => {
  const { keep, cachedPage, viewer, LocalCache, device, statusOf } = await setUp();
  const { ServiceAssignmentService } = await import('../services/ServiceAssignmentService');
  const { mara } = await import('tavrin-server/data/people');
  const entityMap = { ServiceAssignment: { PrimaryKey: JOB }, ServiceAssignmentElement: { Status: 180 } };
  await keep(JOB, JOB, 'ServiceAssignment', entityMap, { linkEntityName: 'ServiceErrorReport' });
  await ServiceAssignmentService.updateAssignmentStatus(
    { assignmentId: JOB, elementId: element(3), status: 180, date: device.now },
    { entityId: JOB, queueId: JOB, entityName: 'ServiceAssignment', entityMap },
  );
  const row = (await cachedPage()).TransactionList.find(({ Request }) => Request === 'Reschedule Operation');
  expect([row?.Key, await LocalCache.getServiceAssignmentTime(JOB, element(3), mara)]).toEqual([
    JOB,
    [expect.anything()],
  ]);

  await viewer.deleteCachedTransaction(row ?? {});
  expect([(await cachedPage()).NoOfRecords, await statusOf(JOB)]).toEqual([1, 'CACHED']);
  expect(await LocalCache.getServiceAssignmentTime(JOB, element(3), mara)).toEqual([]);
});

test('a correction is sent with the original values, and its record keeps its list and assignment', async () => {
  const { viewer, store, keep, sent, server, LocalCache } = await setUp();
  const id = line(301);
  await keep(JOB, id, 'ServiceLine', lineOf(id));
  store.setOriginalValue([
    { TableName: 'ServiceLine', TableID: TableIDs.ServiceLine, Value: { LineType: 10 } },
  ]);
  const entityMap = lineOf(id, { Qty: 7 });
  const edited = { entityId: id, entityMap, filterGroupId: 'VIEWER', childFilterParams: {} };

  expect(await viewer.editTransaction(request(2), '13', edited)).toMatchObject({
    error: { message: 'The correction could not be saved. Invalid transaction type' },
  });
  await viewer.editTransaction(request(2), '1', edited);
  expect(await sent()).toEqual([
    `POST /Transaction/AddMaterial/Correction?ORREXRequestTableID=${request(2)}`,
  ]);
  expect(server.store.table('ServiceLine').get(id)).toMatchObject({ Qty: 7, LineType: 10 });
  expect(await LocalCache.getEntityUpload(id)).toMatchObject({
    status: 'QM_SYNC_WITH_SUCCESS',
    filterGroupId: 'LIST',
    childFilterParams: { P0: JOB },
  });
  expect(store.cacheTransactionStatuses).toMatchObject([
    { orrexRequestTableId: request(2), requestStatus: 'Corrected' },
  ]);
});

test('each kind of correction has its own address and body', async () => {
  const { viewer, device, writes, store, statusOf } = await setUp('UseTkw402MiForMiscCost');
  const keyed = (...tables: string[]): EntityMap =>
    Object.fromEntries(tables.map((table) => [table, { PrimaryKey: table }]));
  const id = `ORREXRequestTableID=${request(1)}`;
  const operation = keyed('ServiceAssignment', 'ServiceAssignmentElement');
  const hours = { PrimaryKey: timeReport(5), TimeReportLineType: 41, TravelTimeHrs: '1.30' };
  store.setSelectedTransactionRow({ ORREXRequestTableID: request(1), ServiceAssignmentID: JOB });
  const cases: [type: string, entities: EntityMap, address: string, body: object][] = [
    ['11', operation, `AddOperation/Correction?${id}`, [{ TableID: TableIDs.ServiceAssignment }, {}]],
    [
      '9',
      { ...operation, ...keyed('ServiceOrderHead') },
      `AddWorkOrder/Correction?${id}`,
      [{ TableID: TableIDs.ServiceAssignment }, {}, { TableID: TableIDs.ServiceOrderHead }],
    ],
    [
      '4',
      keyed('ServiceMiscCostLine'),
      `AddMiscCost/ServiceMiscCostLine/Correction?${id}`,
      { PrimaryKey: 'ServiceMiscCostLine' },
    ],
    [
      '25',
      { EquipmentMeter: { PrimaryKey: meter(1) } },
      `UpdateAssignmentMeterReading/Correction?ServiceAssignmentID=${JOB}&${id}`,
      { PrimaryKey: meter(1) },
    ],
    ['20', operation, `AddServiceErrorReport/Correction?${id}`, { PrimaryKey: 'ServiceAssignment' }],
    [
      '43',
      { ...operation, ...keyed('ServiceOrderHead') },
      `UpdateMCO/Correction?ServiceAssignmentID=ServiceAssignment&ServiceAssignmentElementID=ServiceAssignmentElement&${id}`,
      { PrimaryKey: 'ServiceOrderHead' },
    ],
    [
      '23',
      keyed('DistributionOrderLine'),
      `ChangeDOLine/Correction?${id}`,
      { PrimaryKey: 'DistributionOrderLine' },
    ],
    ['24', keyed('PackageLine'), `AddPackageLine/Correction?${id}`, { PackageLineID: 'PackageLine' }],
    [
      '36',
      { ServiceAssignmentReportedTime: hours },
      `AddTimeTransaction/Correction?${id}`,
      { TravelTimeHrs: 1.5 },
    ],
  ];
  for (const [type, entityMap, address, body] of cases) {
    await viewer.editTransaction(request(1), type, {
      entityId: other(9100 + Number(type)),
      entityMap,
    });
    await device.advance(1_000);
    expect(writes.at(-1)).toMatchObject({ line: `POST /Transaction/${address}`, body });
  }
  const change = { entityId: other(9200), entityMap: operation };
  expect([await viewer.editTransaction(request(1), '9', change), await statusOf(other(9200))]).toMatchObject([
    { error: { message: expect.stringContaining('ServiceOrderHead') } },
    undefined,
  ]);
});

test('an edited change that never left the device goes on waiting, and is sent at its sync point', async () => {
  const { viewer, keep, sent, statusOf, server } = await setUp('AllowTechEditCacheInTransactionManager');
  await keep(JOB, NEW, 'ServiceLine', lineOf(NEW), { status: 'CACHED_NEW' });
  const entityMap = lineOf(NEW, { Qty: 5 });
  await viewer.editTransaction('null', '1', { entityId: NEW, entityMap, childFilterParams: {} });
  expect([await sent(), await statusOf(NEW)]).toEqual([[], 'CACHED_NEW']);
  await viewer.uploadCacheTransactionsPerAssignment(JOB);
  await sent();
  expect(server.store.table('ServiceLine').get(NEW)?.Qty).toBe(5);
});

test('resending and cancelling are queued also offline; a cancelled time leaves the device, but no newer change of one', async () => {
  const { viewer, store, keep, sent, device, statusOf } = await setUp();
  const report = { ServiceAssignmentReportedTime: {} };
  const status = 'QM_SYNC_STOPPED_SINCE_ERROR';
  await keep(assignment(6), timeReport(5), 'ServiceAssignmentReportedTime', report, { status });
  await keep(assignment(6), timeReport(6), 'ServiceAssignmentReportedTime', report);
  device.setConnection('none');
  await viewer.resendTransaction(request(2));
  await viewer.deleteTransaction(request(1), timeReport(5), '36');
  await viewer.deleteTransaction(request(1), timeReport(6), '36');
  expect(store.cacheTransactionStatuses.map(({ requestStatus }) => requestStatus)).toEqual([
    'Resent',
    'Cancelled',
    'Cancelled',
  ]);
  expect([await statusOf(timeReport(5)), await statusOf(timeReport(6))]).toEqual([undefined, 'CACHED']);
  device.setConnection('wifi');
  const cancelled = `POST /Transaction/DeleteTransaction?ORREXRequestTableID=${request(1)}&TransactionType=36`;
  expect([...new Set(await sent())].sort()).toEqual([
    cancelled,
    `POST /Transaction/Resend?TransactionID=${request(2)}`,
  ]);
});

test("a transaction's record opens for editing; what is changed there decides between resending and correcting", async () => {
  const { viewer, during, device } = await setUp();
  const { DetailStore } = await import('../stores/DetailStore');
  const { DialogActionCreator } = await import('./DialogActionCreator');
  await DialogActionCreator.fetchDialog(TableIDs.ServiceLine, '2');
  const mainTable = { '@attributes': { name: 'ServiceLine', tableid: TableIDs.ServiceLine } };
  const transaction = {
    requestId: request(2),
    transactionType: '1',
    mainTable,
    subTables: [],
    primaryKey: line(301),
  };
  await during(viewer.fetchTransactionEntity(transaction));
  expect([DetailStore.isEditMode(), DetailStore.getFieldValue('ServiceLine', 'PrimaryKey')]).toEqual([
    true,
    line(301),
  ]);
  expect(viewer.executeTransactionAction('1')).toBe('CONFIRM_RESEND_TRANSACTION');
  DetailStore.updateDeltaEntityValueMap('ServiceLine.Qty', 99);
  expect(viewer.executeTransactionAction('1')).toBe('PROCESS_EDIT_TRANSACTION');

  device.setConnection('none');
  expect(await during(viewer.fetchTransactionEntity({ ...transaction, transactionType: '9' }))).toMatchObject(
    {
      error: { message: 'You are offline.' },
    },
  );
});

test("the agenda's icons are read in chunks, spread over time; a chunk that fails costs only its own", async () => {
  const { viewer, device, during } = await setUp();
  const started = device.now;
  const chunks: [afterMs: number, size: number, from: string | null][] = [];
  device.fetch = async (asked) => {
    const { ServiceAssignmentID: ids } = await asked.json();
    chunks.push([device.now - started, ids.length, new URL(asked.url).searchParams.get('FromDate')]);
    if (ids[0] === '25') return new Response('No', { status: 400 });
    return Response.json({ SafetyCheckData: [{ ServiceAssignmentID: ids[0] }] });
  };
  const ids = Array.from({ length: 60 }, (_, index) => String(index));
  expect(await during(viewer.fetchAgendaIconData(ids, 'Failed', Date.UTC(2026, 2, 3, 15)))).toMatchObject({
    result: { SafetyCheckData: [{ ServiceAssignmentID: '0' }, { ServiceAssignmentID: '50' }] },
  });
  const from = String(Date.UTC(2026, 2, 4));
  expect(chunks).toEqual([
    [0, 25, from],
    [250, 25, from],
    [500, 10, from],
  ]);
});
