/*
 * Runs uploading, deleting, giving up, ignoring and resending of changes in the detail view of job
 * 3, against an app whose server, clock and dialog answers the tests control. Answers are queued
 * before the action that asks, and are used up in order. Toasts and posts pile up in the app, so
 * an expectation sees all of them since the start unless a test empties the list.
 */
import { RowLinks, TableIDs } from 'tavrin-common/common/constants';
import type { EntityMap, EntityUpload } from 'tavrin-common/common/records/uploads';
import { line, request, timeReport } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { kabroItem } from '../../documents/kabroItem';
import { inDetail, LISTS } from '../testing/inDetail';

const REPORT = 'ServiceAssignmentReportedTime';

async function onJob3() {
  const app = await inDetail(3);
  const pending = {
    ...(await import('./deleteRecord')),
    ...(await import('./failedTransaction')),
    ...(await import('./pendingChanges')),
  };
  // Puts a change into the device's cache as a saved one of this job. `more` is spread last, so it
  // can override the status and the filter parameters.
  const keep = (
    entityId: string,
    entityName: string,
    entityMap: EntityMap,
    more: Partial<EntityUpload> = {},
  ) =>
    app.LocalCache.upsertEntityAndMergeEntityMap({
      ...{ entityId, entityName, entityMap, queueId: entityId, filterGroupId: 'LIST' },
      ...{ status: 'CACHED', childFilterParams: { P0: app.id }, ...more },
    });
  // `remove` reads the open record anew at each call, so a second call acts on whatever is open by
  // then.
  return { ...app, ...pending, keep, remove: () => app.during(pending.deleteRecord(app.record())) };
}

test('drafts and an empty report are nothing to upload; an upload counts what it could not queue', async () => {
  const app = await onJob3();
  const upload = () => app.during(app.uploadChanges(app.id));
  await app.keep(timeReport(1), REPORT, { [REPORT]: { PrimaryKey: timeReport(1), Status: 0 } });
  // A null status still goes on to the comparison with Draft in `isEmptyReport`. Were the field
  // left out, the change would not pass for an empty report.
  await app.keep(app.id, 'ServiceAssignment', {
    ServiceAssignment: { PrimaryKey: app.id, ServiceReportStatus: null },
  });
  await upload();
  // `splice(0)` hands over the toasts and empties the list, so that the next expectation sees the
  // later ones alone.
  expect([await app.hasPendingChanges(app.id), app.toasts.splice(0)]).toEqual([
    false,
    [expect.stringMatching(/^There is nothing to send. To send a draft/)],
  ]);

  // With an empty entity map the line counts as pending but cannot be queued, hence the 1 in the
  // message.
  await app.keep(line(301), 'ServiceLine', {});
  expect(await app.hasPendingChanges(app.id)).toBe(true);
  await upload();
  expect([app.toasts.splice(0), app.told]).toEqual([
    ['Sending...'],
    [expect.stringContaining('could not be sent: 1.')],
  ]);

  await app.keep(line(301), 'ServiceLine', { ServiceLine: { PrimaryKey: line(301), UsedQty: 1 } });
  // Two uploads at the same time must act as one: a single pair of toasts.
  await Promise.all([upload(), upload()]);
  expect([await app.hasPendingChanges(app.id), app.toasts]).toEqual([
    false,
    ['Sending...', expect.stringContaining('Sent')],
  ]);
});

test.each([
  ['server', 'transactionFailed', 'main menu, "Sent to the office", "Not sent yet".'],
  ['back office', 'backOfficeFailed', 'main menu, "Sent to the office".'],
] as const)('an upload that the %s refuses a moment later says where to see why', async (_, kind, place) => {
  const app = await onJob3();
  app.server.failures.order({ on: 'ServiceLine/', failure: { kind, text: 'No' } });
  await app.keep(line(301), 'ServiceLine', { ServiceLine: { PrimaryKey: line(301), UsedQty: 1 } });
  await app.during(app.uploadChanges(app.id));
  // The upload itself has ended by now; the refusal becomes known only as the clock moves on.
  await app.device.advance(60_000);
  expect(app.toasts).toEqual(['Sending...', `Refused changes: 1. See why: ${place}`]);
});

test('a line is deleted after a Yes, and stays open when that cannot be written', async () => {
  const app = await onJob3();
  await app.open(LISTS.material, line(302));
  // The No ends the first removal before anything is written, the first Yes meets the failing
  // write, and the second Yes succeeds. Hence there are two toasts for three attempts.
  app.answers.push(false, true, true);
  expect(await app.remove()).toBe(false);
  app.failNextWrite();
  expect([await app.remove(), app.route().primaryKey, app.posts]).toEqual([false, line(302), []]);
  expect([await app.remove(), app.route().primaryKey]).toEqual([true, app.id]);
  expect(app.toasts).toEqual([
    expect.stringContaining('Deleting failed.'),
    expect.stringContaining('Deleted here'),
  ]);
  // Until this sync the deletion is only a change on the device, which is why the toast says
  // "Deleted here" and nothing was posted before.
  await app.sync();
  expect(app.posts.map(({ address }) => address)).toEqual([
    expect.stringContaining('/ServiceLine/Update/Remove'),
  ]);
});

test('a removal that ends after its record was left closes no other', async () => {
  const app = await onJob3();
  await app.open(LISTS.time, timeReport(1));
  app.answers.push(true);
  // The removal is deliberately not awaited, so that the time report is left while it runs.
  // `deleteRecord` must then see that its record is no longer shown; otherwise it would close the
  // job as well.
  const removal = app.deleteRecord(app.record());
  app.RouterAPI.goBackFromDetail();
  expect([await app.during(removal), app.route().primaryKey]).toEqual([true, app.id]);
});

test('a record that the office never accepted goes with its failed request, and only with its own', async () => {
  const app = await onJob3();
  // The line number 0 makes this a line that the office never accepted, so its removal does not
  // take the way of an accepted line.
  app.onServer('ServiceLine').save({ PrimaryKey: line(301), ServiceLineNumber: 0 });
  await app.open(LISTS.material, line(301));
  const failed = app.record();
  expect(failed).toMatchObject({ standing: { refused: [{ id: request(2) }] } });
  expect(
    app.readOpenRecord({ ...failed.route, primaryKey: line(302) }, failed.view)?.standing.refused,
  ).toEqual([]);
  app.answers.push(true);
  expect(await app.remove()).toBe(true);
  expect(app.asked.at(-1)?.message).toContain('It is gone then');
  await app.sync();
  expect(app.onServer('ORREXRequestTable').get(request(2))).toMatchObject({ RequestStatus: 6 });
  expect(app.posts).toEqual([
    { address: expect.stringContaining(`Remove?ServiceLineID=${line(301)}`), body: '' },
  ]);
});

test('ignoring the error of a line that stays asks before it drops what was typed', async () => {
  const app = await onJob3();
  app.onServer('ServiceLine').save({ PrimaryKey: line(301), ServiceLineNumber: 0 });
  await app.open(LISTS.material, line(301));
  app.type('ServiceLine', { Remark: 'Not sent yet' });
  // Yes to ignoring the error, No to dropping the typed remark. The second question comes only
  // because a line that was never accepted has the fate KEPT.
  app.answers.push(true, false);
  expect(await app.during(app.ignoreEntityError(app.record()))).toBe('stopped');
  expect([app.record().changes, app.posts]).toEqual([{ 'ServiceLine.Remark': 'Not sent yet' }, []]);
});

test('whoever gives a refused change up is asked once, also when he has typed over it', async () => {
  const app = await onJob3();
  await app.open(LISTS.material, line(301));
  app.type('ServiceLine', { Remark: 'Not sent yet' });
  // The No must stay unused: this line is accepted, so its fate is AS BOOKED and the typed entries
  // raise no question of their own. If they did, the end would be "stopped".
  app.answers.push(true, false);
  expect(await app.during(app.ignoreEntityError(app.record()))).toBe('saved');
  expect(app.asked).toHaveLength(1);
});

test("ignoring a line's error does not take its waiting change for sent", async () => {
  const app = await onJob3();
  await app.keep(line(301), 'ServiceLine', { ServiceLine: { PrimaryKey: line(301), UsedQty: 2 } });
  await app.open(LISTS.material, line(301));
  app.answers.push(true);
  expect(await app.during(app.ignoreEntityError(app.record()))).toBe('saved');
  await app.device.advance(120_000);
  // Ignoring has to move the request out of its refused status 4, while the waiting quantity stays
  // on the device and arrives with the next sync.
  expect(app.onServer('ORREXRequestTable').get(request(2))?.RequestStatus).not.toBe(4);
  await app.sync();
  expect(app.onServer('ServiceLine').get(line(301))).toMatchObject({ UsedQty: 2 });
});

test('only refused work without its numbers that was not begun can be taken back', async () => {
  const app = await onJob3();
  // The assignment number is fixed at 10, so the order and element numbers decide whether one is
  // lacking.
  const canBe = (OrderNumber: unknown, ElementNumber: unknown, Status: unknown, requestStatus = '4') => {
    const loaded = {
      ServiceOrderHead: { OrderNumber },
      ServiceAssignment: { ServiceAssignmentNumber: 10 },
      ServiceAssignmentElement: { ElementNumber, Status },
    };
    return app.isToTakeBack({ ...app.record(), loaded, summary: { requestStatus } });
  };
  // In the first case element 0 is no number and 140 is the initial status. In the second the
  // missing status counts as 0, which is untouched too.
  expect([canBe('7', 0, '140'), canBe('NULL', 0, undefined)]).toEqual([true, true]);
  // One condition fails in each: status 131 is begun, the numbers 7, 10 and 1 are complete, 145 is
  // begun, and request status 3 is no refusal.
  expect([canBe('7', 0, 131), canBe('7', 1, 140), canBe('', 0, 145), canBe('', 0, 140, '3')]).not.toContain(
    true,
  );
});

test.each([
  ['resendTransaction', request(2), 3],
  ['deleteTransaction', request(2), 6],
  ['deleteTransaction', undefined, 4],
] as const)(
  '%s of request %s leaves the refused one in status %i',
  async (operation, orrexRequestTableId, RequestStatus) => {
    const app = await onJob3();
    // Without a request id it is the waiting change that is given up, so there has to be one; the
    // refused request then keeps its status 4.
    if (!orrexRequestTableId)
      await app.keep(line(301), 'ServiceLine', { ServiceLine: { PrimaryKey: line(301), UsedQty: 1 } });
    const transaction = { isFromTransaction: true, orrexRequestTableId, transactionType: 1 };
    app.goToDetail(
      {
        mainTableId: TableIDs.ServiceLine,
        rowLink: RowLinks.material,
        primaryKey: line(301),
        ...transaction,
      },
      'list',
    );
    await app.load();
    app.answers.push(false, true);
    // The first round answers No and must change nothing that hinders the second, which answers
    // Yes and leaves the record.
    for (const end of ['stopped', 'leave']) expect(await app.during(app[operation](app.record()))).toBe(end);
    await app.device.advance(120_000);
    expect(app.onServer('ORREXRequestTable').get(request(2))).toMatchObject({ RequestStatus });
    expect(await app.stored(line(301))).toBeNull();
  },
);

// Only the first row has both the feature and the MO_0053 refusal; if either is lacking, the usual
// question about sending again appears.
test.each([
  [true, 'MO_0053 Far from the average', /far from the usual/],
  [true, 'No such meter', /again as it was/],
  [false, 'MO_0053 Far from the average', /again as it was/],
])(
  'meter readings are flagged: %s; a resend after "%s" asks %s',
  async (MeterReadingFlagging, refusal, asked) => {
    const app = await inDetail(3, { features: { MeterReadingFlagging } });
    const { resendTransaction } = await import('./failedTransaction');
    app.DetailStore.setResponseMessage(refusal);
    const route = { ...app.route(), isFromTransaction: true };
    await app.during(resendTransaction({ ...app.record(), route }));
    expect(app.asked[0]?.message).toMatch(asked);
  },
);

test('a video has no name: its upload says how it has ended without one', async () => {
  const app = await onJob3();
  const { followSyncResults } = await import('../syncResults');
  const { eventEmitter } = await import('tavrin-common/core/eventEmitter');
  const stop = followSyncResults({ mainTableId: '' }, () => undefined);
  const { workOrderNo, workOrderOperationNo } = app.readAssignmentSummary() ?? {};
  const about = {
    VOKL_DocType: 'Captured Images' as const,
    WO_Number: workOrderNo,
    WO_OpNum: workOrderOperationNo,
  };
  // The item carries the job's numbers but is a video, so the toasts must start with the outcome
  // and not with a name.
  const postData = kabroItem(about, { mimetype: 'video/webm', filename: 'a.webm' }, 'batch');
  for (const event of ['QM_SYNC_WITH_SUCCESS', 'QM_SYNC_STOPPED_SINCE_ERROR'])
    eventEmitter.emit(event, { queueId: 'video', queueEvent: { postData } });
  // Ends the subscription before the expectation, so that a failing test leaves no listener
  // behind.
  stop();
  expect(app.toasts).toEqual(['Sent', expect.stringMatching(/^Could not be sent\. See why/)]);
});
