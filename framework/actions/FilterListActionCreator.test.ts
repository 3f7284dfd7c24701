/*
 * Reads lists of several kinds and checks which rows come out when the server's rows meet unsent
 * changes, kept copies, pages and late answers. Most tests put changes into `LocalCache` or rows
 * into the server's store, read through `FilterListActionCreator`, and compare keys by `keysOf`.
 * `holdNext` makes an answer arrive after a newer read. The last group sets up an approved
 * assignment in different ways and checks whether the equipment's history shows it and whether its
 * kept change is given up.
 */
import { assignment, element, equipment, filterGroup, line, timeReport } from 'tavrin-server/data/keys';
import { describe, expect, test } from 'vitest';
import { TableIDs } from '../common/constants';
import { getValueFromFilterRow } from '../common/lists/rowValues';
import type { EntityUpload } from '../common/records/uploads';
import { atWork, type Work } from './testing/atWork';

/**
 * `map` gives an array whose length the compiler does not know; the cast makes each of the five
 * names a plain string.
 */
const [AGENDA, MATERIAL, HISTORY, TIME_LOG, RECEIVING] = [1, 3, 11, 13, 17].map(filterGroup) as [
  string,
  string,
  string,
  string,
  string,
];
const keysOf = (rows: readonly { PrimaryKey: string }[] = []) => rows.map(({ PrimaryKey }) => PrimaryKey);

/** Holds back the answer to the next request whose address has that text. Gives the function that lets it through. */
function holdNext({ device }: Work, text: string): () => void {
  const { fetch } = device;
  let release = (): void => undefined;
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  device.fetch = async (request) => {
    if (!request.url.includes(text)) return fetch(request);
    // Put back before the wait, so that only one request is held: later ones pass at once, even if
    // their address has the same text.
    device.fetch = fetch;
    await released;
    return fetch(request);
  };
  return release;
}

test('the time log shows unsent reports of any list, hides deleted ones, and can be searched', async () => {
  const app = await atWork(['CacheAndDraftsInTimeLogSummaryScreen', 'EditEditableTimeSummaryScreen']);
  const lists = app.FilterListActionCreator;
  const { layout } = app.resultOf(await lists.fetchFilterLayoutAndMetadata(TIME_LOG));
  const read = async () =>
    keysOf(app.resultOf(await lists.fetchFilterContent({ filterGroupId: TIME_LOG }, { P8: null }))?.content);
  const before = await read();
  const [deleted = '', ...others] = before;
  // Copies the first row of the log under the given key and changes only the given values. No
  // `filterGroupId` is passed, so the change belongs to no particular list.
  const keep = (PrimaryKey: string, values: object) =>
    app.LocalCache.upsertEntityAndMergeEntityMap({
      entityId: PrimaryKey,
      entityName: 'ServiceAssignmentReportedTime',
      entityMap: {
        ServiceAssignmentReportedTime: {
          ...app.server.store.table('ServiceAssignmentReportedTime').get(deleted),
          PrimaryKey,
          ...values,
        },
      },
    });
  await keep(deleted, { Status: 99 });
  // Dated one day ahead, and expected before the other rows. The odd number of hours is the text
  // that the search below looks for.
  await keep(timeReport(900), { TransactionDATE: app.device.now + 86_400_000, LaborRunTimeHrs: 98765 });

  expect(await read()).toEqual([timeReport(900), ...others]);
  const page = lists.fetchFilterContentByPage({ filterGroupId: TIME_LOG, pageNumber: 1 });
  expect(keysOf(app.resultOf(await page)?.content)).toEqual([timeReport(900), ...others]);
  expect(keysOf(app.resultOf(await lists.filterFilterListContent(layout, '98765')))).toEqual([
    timeReport(900),
  ]);

  // With this feature alone the deleted report is back in the list, so hiding it depends on the
  // other one. With no feature at all the unsent report goes too, and the list is as it was at
  // first.
  app.features.list = [{ FeatureID: 'CacheAndDraftsInTimeLogSummaryScreen', Enabled: true }];
  expect(await read()).toContain(deleted);
  app.features.list = [];
  expect(await read()).toEqual(before);
});

test('a list that was never read fails offline, and one that was is shown', async () => {
  const app = await atWork();
  const read = (filterGroupId: string) => app.FilterListActionCreator.fetchFilterContent({ filterGroupId });
  const online = await read(AGENDA);
  app.device.setConnection('none');
  expect(keysOf(app.resultOf(await read(AGENDA))?.content)).toEqual(keysOf(app.resultOf(online)?.content));
  // The agenda was read online and can be shown from the device. The time log was not, and has to
  // fail rather than look empty.
  expect(await read(TIME_LOG)).toMatchObject({
    error: { message: `No Layout/FilterRow retrieved for ${TIME_LOG}` },
  });
  expect(app.heard.at(-1)).toBe('FETCH_FILTER_CONTENT_FAILED');
});

test('pages add up, and neither the rows nor a late page of another sub-filter get among them', async () => {
  const app = await atWork();
  const page = async (part: number, pageNumber: number) => {
    const filter = { filterGroupId: RECEIVING, filterId: filterGroup(part), pageNumber };
    return app.resultOf(await app.FilterListActionCreator.fetchFilterContentByPage(filter))?.content.length;
  };
  // The second call gives the rows of both pages: 100 from the first and 20 more make 120.
  expect([await page(217, 1), await page(217, 2)]).toEqual([100, 120]);

  const release = holdNext(app, 'PageNumber=2');
  // This page is asked for first but answered last, after the other sub-filter has been opened
  // with its 6 rows.
  const late = page(217, 2);
  expect(await page(117, 1)).toBe(6);
  release();
  expect(await late).toBeUndefined();
  // Had the late page been added, its 20 rows would make 26 here.
  expect(await app.LocalCache.getFilterContent(RECEIVING)).toHaveLength(6);
});

test('a child list has its own unsent changes, and a slow answer for the record that was left does not replace it', async () => {
  const app = await atWork();
  const open = (P0: string) => app.FilterListActionCreator.fetchChildFilterLayoutAndContent(MATERIAL, { P0 });
  // Makes one unsent line for each of two assignments, with `Qty` 3 and 4. Both belong to the same
  // filter group, so only `P0` tells them apart.
  for (const n of [3, 4])
    await app.LocalCache.upsertEntityAndMergeEntityMap({
      entityId: line(900 + n),
      entityName: 'ServiceLine',
      entityMap: { ServiceLine: { PrimaryKey: line(900 + n), Qty: n } },
      status: 'CACHED_NEW',
      filterGroupId: MATERIAL,
      childFilterParams: { P0: assignment(n) },
    });
  // Has to be set before the list is opened, as it only catches requests made afterwards.
  const release = holdNext(app, assignment(4));
  const left = open(assignment(4));
  await open(assignment(3));
  release();
  await left;

  const { layout, content } = app.DetailStore.getChildFilterLayoutAndContent(MATERIAL) ?? {};
  expect(keysOf(content?.FilterRow)).toContain(line(301));
  const unsent = content?.FilterRow.filter(({ CacheStatus }) => CacheStatus) ?? [];
  // The 4 would show up here if the late answer had replaced the list, or if unsent lines were
  // matched by filter group alone.
  expect(unsent.map((row) => getValueFromFilterRow(layout, row, 'ServiceLine.Qty'))).toEqual([3]);
});

test('rows that the server refuses are not taken for none', async () => {
  const app = await atWork();
  // Only the rows are refused. The layout still arrives and must be usable, while the failure is
  // announced so that nobody takes the list for an empty one.
  app.server.failures.order({ on: 'GetFilterContent', failure: { kind: 'error', status: 400, text: 'No' } });
  await app.FilterListActionCreator.fetchChildFilterLayoutAndContent(MATERIAL, { P0: assignment(3) });
  expect(app.heard.at(-1)).toBe('FETCH_CHILD_FILTER_LAYOUT_AND_CONTENT_FAILED');
  expect(app.DetailStore.getChildFilterLayoutAndContent(MATERIAL)?.layout?.RowLink).toBe('Material');
});

describe('an approved assignment', () => {
  const JOB = assignment(1);
  const report: EntityUpload = {
    entityId: JOB,
    entityName: 'ServiceAssignment',
    entityMap: { ServiceRepairNotebook: { TextData: 'Seal replaced' } },
  };
  const keep = (change: EntityUpload) => (app: Work) => app.LocalCache.storeEntitiesUpload([change]);
  // Adds a request to the server's log, with an existing row as the pattern and a key of its own,
  // so that only the status differs between the cases.
  const request = (RequestStatus: number) => (app: Work) =>
    app.server.store.table('ORREXRequestTable').save({
      ...app.server.store.table('ORREXRequestTable').all()[0],
      PrimaryKey: crypto.randomUUID().toUpperCase(),
      TableID: TableIDs.ServiceAssignment,
      ServiceAssignmentID: JOB,
      ElementID: element(1),
      RequestStatus,
    });
  // The log is read first, which leaves a copy on the device; after that its requests get no
  // answer. In the other order there would be no copy to go by.
  async function withKeptLog(app: Work): Promise<void> {
    const { fetchViewTransactionData } = await import('../api/transactions/serverRows');
    const job = app.server.store.table('ServiceAssignment').get(JOB);
    const head = app.server.store.table('ServiceOrderHead').get(job?.ServiceOrderHeadID);
    await fetchViewTransactionData({
      orderText: `${head?.OrderNumber}-${job?.ServiceAssignmentNumber}`,
      pageSize: 1000,
    });
    app.server.failures.order({ on: 'Transaction', times: 'always', failure: { kind: 'unreachable' } });
  }

  // Each case names how the assignment counts and what brings that about. 'perhaps completed' is
  // for knowledge that may be out of date: the job is shown in the history, but nothing kept on
  // the device is given up for it.
  test.each<[string, 'completed' | 'open' | 'perhaps completed', (app: Work) => unknown]>([
    ['whose report has arrived', 'completed', keep({ ...report, status: 'CACHED_SERVICE_REPORT' })],
    ['with a completed request', 'completed', request(3)],
    ['with a failed request', 'open', request(4)],
    ['with an unsent report', 'open', keep(report)],
    ['with an unsent line', 'open', keep({ entityId: line(900), childFilterParams: { P0: JOB } })],
    ['of which only a kept log is known', 'perhaps completed', withKeptLog],
  ])('%s counts as %s, and the history hides only open work', async (_, standing, prepare) => {
    const app = await atWork(['DisplayCompletedOperations']);
    const { store } = app.server;
    const log = store.table('ORREXRequestTable');
    // Requests that the test data already has for this assignment would decide its standing, so
    // they go before `prepare` adds the one that counts.
    for (const { PrimaryKey } of log.where({ ServiceAssignmentID: JOB })) log.remove(PrimaryKey);
    store.table('ServiceAssignmentElement').save({ PrimaryKey: element(1), Status: 190 });
    const { EquipmentID = equipment(1) } = store
      .table('ServiceAssignment')
      .save({ PrimaryKey: JOB, Status: 89 });
    await prepare(app);
    // Read after `prepare` and before the history, to be compared once the list has been read.
    const kept = await app.LocalCache.getEntityUpload(JOB);

    const { fetchChildFilterLayoutAndContent: read } = app.FilterListActionCreator;
    const isInHistory = async () => {
      const list = app.resultOf(await app.during(read(HISTORY, { P2: EquipmentID })));
      return keysOf(list?.content?.FilterRow).includes(JOB);
    };
    expect(await isInHistory()).toBe(standing !== 'open');
    // Reading the history gives up the kept change only when completion is certain. An unsent
    // report must survive, since it is the only copy of that work.
    expect(await app.LocalCache.getEntityUpload(JOB)).toEqual(standing === 'completed' ? null : kept);
    // With the element back from 190 to 160 the assignment is open work again, and the history
    // must hide it in all cases, also where it was shown a moment ago.
    store.table('ServiceAssignmentElement').save({ PrimaryKey: element(1), Status: 160 });
    expect(await isInHistory()).toBe(false); // opened again
  });
});
