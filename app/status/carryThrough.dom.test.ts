/*
 * Plays status changes through to their end as the technician meets them: a request starts
 * carryThrough, the test reads and answers the dialogs, and then compares what has arrived on the
 * server with what still waits on the device. The promise of carryThrough is mostly kept unawaited
 * at first, because it settles only after its questions are answered. The cases cover pending
 * costs and hours, missing time, hand-backs and sign-offs in the notes.
 */
import { screen } from '@testing-library/react';
import { assignment, line, other, timeReport } from 'tavrin-server/data/keys';
import { expect, test, vi } from 'vitest';
import { inTheField, press, read } from './testing/inTheField';

const TIME = 'These hours are not handed in for approval yet. Hand them in and go on?';
const BOTH = 'These costs and hours are not handed in for approval yet. Hand them in and go on?';

test('costs and time that are submitted go out with the approval', async () => {
  const app = await inTheField();
  const end = app.carryThrough(app.requestFor(4, 'WorkApprovedByCustomer'));
  await read(BOTH);
  await press('Yes');
  // "Yes" makes answerRefusal submit the records and return true, upon which carryThrough calls
  // changeStatus a second time. Without that second call the outcome would stay a refusal.
  expect(await end).toBe('done');
  expect(await app.arrived(4)).toMatchObject([{ Status: 190 }]);
  expect(app.onServer('ServiceLine', line(401))?.MiscCostStatus).toBe(20);
  expect(app.onServer('ServiceAssignmentReportedTime', timeReport(6))?.ForApproval).toBe(1);
  expect(await app.waiting(4)).toEqual([]);
});

test.each([
  [0, /Drafts are handed in, too/],
  [15, /Rejected hours go in again as they stand.+"Time"/],
])('whoever hands in hours of status %s reads what becomes of them', async (Status, words) => {
  // The report of job 4 gets the status of the row before the request starts, since questionOf
  // picks its extra sentences from the statuses of the hours. The "No" at the end only lets the
  // promise settle.
  const app = await inTheField();
  app.save('ServiceAssignmentReportedTime', { PrimaryKey: timeReport(6), Status });
  const end = app.carryThrough(app.requestFor(4, 'WorkApprovedByCustomer'));
  await read(words);
  await press('No');
  await end;
});

test('offline, time that has left with one status is not asked about at the next', async () => {
  const app = await inTheField();
  const { ServiceAssignmentReportedTimeAPI: API } = await import(
    'tavrin-common/api/ServiceAssignmentReportedTimeAPI'
  );
  const { uploadPendingChanges } = await import('tavrin-common/api/uploadPendingChanges');
  // With the cost already past its pending state, only hours are left to ask about. That is why
  // the question is TIME and not BOTH.
  app.save('ServiceLine', { PrimaryKey: line(401), MiscCostStatus: 20 });
  const request = app.requestFor(4, 'WorkApprovedByCustomer');
  const declined = app.carryThrough(request);
  await read(TIME);
  await press('No');
  await declined;

  const [, pending] = await API.fetchPendingServiceAssignmentReportedTimeEntries(assignment(4));
  app.device.setConnection('none');
  await API.submitServiceAssignmentReportedTimeForApproval(pending);
  await uploadPendingChanges([assignment(4)]);
  // No dialog is answered here. If the hours that were submitted offline were asked about again,
  // this promise would not settle and the test would run out of time.
  expect(await app.carryThrough(request)).toBe('done');
});

test('a cost that has arrived just before the network went is asked about', async () => {
  const app = await inTheField();
  const { MiscCostReportingAPI: API } = await import('tavrin-common/api/MiscCostReportingAPI');
  const { changeOf } = await import('tavrin-common/api/assignmentRecords');
  const { LocalCache } = await import('tavrin-common/common/cache/LocalCache');
  const { uploadPendingChanges } = await import('tavrin-common/api/uploadPendingChanges');
  const pending = async () => (await API.fetchPendingServiceLineEntries(assignment(2)))[1];
  // Leaves the device offline with an empty queue. The check for waiting uploads matters: what is
  // pending afterwards cannot be explained by a change that is still to be sent.
  async function arriveAndGoOffline(): Promise<void> {
    app.device.setConnection('wifi');
    await uploadPendingChanges([assignment(2)]);
    await app.arrived(2);
    expect(await app.waiting(2)).toEqual([]);
    app.device.setConnection('none');
  }
  // This read takes place while no cost is pending, so the answer kept for offline use is an empty
  // list. The cost added next must show up in spite of it.
  expect(await pending()).toEqual([]); // this answer is kept
  const cost = {
    PrimaryKey: other(9001),
    ServiceAssignmentID: assignment(2),
    LineType: 2,
    MiscCostStatus: 10,
  };
  await LocalCache.upsertEntityAndMergeEntityMap(
    changeOf('ServiceLine', cost, { filterGroupId: '', isNew: true }),
  );
  await arriveAndGoOffline();
  expect(await pending()).toMatchObject([{ PrimaryKey: other(9001) }]);

  // It is asked about once, though the kept answer goes on calling it preliminary.
  app.device.setConnection('wifi');
  await API.submitServiceLineMiscCostForApproval(await pending());
  await arriveAndGoOffline();
  expect(await pending()).toEqual([]);
});

test('a No, and a submission that is not saved, leave the status as it was', async () => {
  const app = await inTheField();
  const request = app.requestFor(4, 'WorkApprovedByCustomer');
  const declined = app.carryThrough(request);
  await press('No');
  expect(await declined).toBe('stopped');

  // From here on the submission cannot be written to the device. The earlier "No" has handed
  // nothing in, so the same request leads to the same question again.
  vi.spyOn(app.LocalCache, 'upsertEntityAndMergeEntityMap').mockRejectedValue(new Error('The disk is full'));
  const failed = app.carryThrough(request);
  await read(BOTH);
  await press('Yes');
  await read('This could not be saved. Try again.');
  screen.getByText('The disk is full');
  await press('Close');
  expect(await failed).toBe('stopped');
  // The first list is what the server has received, the second what waits on the device. Both are
  // empty, so the status was not tried again after the failed submission.
  expect([await app.arrived(4), await app.waiting(4)]).toEqual([[], []]);
});

test('after its questions a hand-back is admitted, not written', async () => {
  const app = await inTheField();
  const end = app.carryThrough(app.requestFor(4, 'ToBeReassigned'));
  await read(BOTH);
  await press('Yes');
  expect(await end).toBe('admitted');
  // Only the two submissions wait, costs before hours as handIn sends them, and no status among
  // them. For a hand-back, carryThrough returns after the answered question instead of calling
  // changeStatus again.
  expect((await app.waiting(4)).map(({ entityName }) => entityName)).toEqual([
    'ServiceLine',
    'ServiceAssignmentReportedTime',
  ]);
});

/**
 * Sets up job 5 so that its approval stops at the question about missing time: the feature and the
 * setting switch the check on, and a report is on file.
 */
async function withoutTime() {
  const app = await inTheField({
    features: { AdditionalChecksOnWorkCompletionForTimeReports: true },
    settings: { timereportingpriortooperationcompletion: '2' },
  });
  app.fileReport(5, 10);
  return { ...app, request: app.requestFor(5, 'WorkApprovedByCustomer') };
}

test('work without any time is approved with a report of zero hours', async () => {
  const app = await withoutTime();
  const end = app.carryThrough(app.request);
  await press('It took none');
  // After the zero report is saved, the change goes on through writeCheckedChange, so the question
  // does not come a second time.
  expect(await end).toBe('done');
  expect(await app.arrived(5)).toMatchObject([{ Status: 190 }]);
  const reports = app.server.store.table('ServiceAssignmentReportedTime');
  expect(reports.where({ ServiceAssignmentID: assignment(5) })).toMatchObject([{ LaborRunTimeHrs: 0 }]);
  expect(app.onServer('ServiceAssignment', assignment(5))?.ServiceReportStatus).toBe(20);
});

test('or it waits for a report by hand, and is then sent behind that', async () => {
  const app = await withoutTime();
  const { RouterAPI } = await import('../base/navigation/RouterAPI');
  const end = app.carryThrough(app.request);
  await press('Enter time');
  // The approval has ended as "stopped", yet the very same request is kept for later, and nothing
  // of it has been queued.
  expect([await end, app.waitingChange(), await app.waiting(5)]).toEqual(['stopped', app.request, []]);
  expect(RouterAPI.history.location.pathname).toMatch(/^\/childdetail\/FA78ACC3-.*\/TimeReport\/null$/);
  await vi.waitFor(() => expect(app.ServiceAssignmentStatusStore.isLoading()).toBe(false));

  // Stands in for the save of the form, which would hand over the queue id of its report. The
  // closing must carry that id as its parent, so that it is sent behind the report.
  await app.completeWaitingChange(app.request, timeReport(99));
  expect(app.waitingChange()).toBeUndefined();
  expect(await app.LocalCache.getEntityUpload(`${assignment(5)}_CLOSE`)).toMatchObject({
    parentQueueId: timeReport(99),
  });
  expect(await app.arrived(5)).toMatchObject([{ Status: 190 }]);
});

type App = Awaited<ReturnType<typeof inTheField>>;
const notesOf = ({ server }: App) =>
  server.store.table('ServiceRepairNotebook').where({ ServiceAssignmentID: assignment(5) })[0];
/** Leaves the notes of job 5 unsent. */
const keepNotes = (app: App) =>
  app.LocalCache.upsertEntityAndMergeEntityMap({
    ...{ entityId: assignment(5), entityName: 'ServiceAssignment', linkEntityName: 'ServiceErrorReport' },
    entityMap: {
      ServiceAssignment: { PrimaryKey: assignment(5) },
      ServiceRepairNotebook: { ...notesOf(app) },
    },
    childFilterParams: { P0: assignment(5) },
  });

async function sign(): Promise<void> {
  const { KabroActionCreators } = await import('../documents/KabroActionCreators');
  await KabroActionCreators.uploadSignatureToKabro(
    { serviceAssignmentID: assignment(5), workOrderNo: '0004000104', workOrderOperationNo: '10' },
    { kind: 'customer', signer: 'Ines', comment: '', image: 'UE5H' },
  );
}

// Each row gives the report status, the answer and the AppendSignOff values expected in the posts
// of the notes. With status 10 the notes are still unsent: they go out once with "false", and
// "Yes" adds a second post with "true". With status 20 they have gone already, so only the "true"
// post follows.
test.each([
  ['go with this upload', 10, 'Yes', ['false', 'true']],
  ['went with an earlier one', 20, 'Yes', ['true']],
  ['are to stay as they are', 10, 'No', ['false']],
])(
  'sign-offs are asked about before the offer to print, for notes that %s',
  async (_, report, answer, appends) => {
    const app = await inTheField({
      features: { AllowAppendSignOffEventsInRepairNotes: true },
      settings: { disableprintprompt: 'false' },
    });
    app.fileReport(5, report);
    if (report === 10) await keepNotes(app);
    await sign();
    if (report === 20) await app.arrived(5); // only the document server knows of the signature now
    // The second argument says that pending records have been dealt with. The order of the presses
    // below is part of the test: the sign-off question has to come before the print offer that
    // "Cancel" closes.
    const end = app.carryThrough(app.requestFor(5, 'WorkApprovedByCustomer'), true);
    await read(/say who has signed/);
    await press(answer);
    await press('Cancel');
    expect(await end).toBe('done');
    await app.arrived(5);
    // A post that does not match yields an empty array, which flatMap drops. What remains is the
    // list of captured values in the order of sending.
    expect(app.posts.flatMap((post) => /Notebook.*AppendSignOff=(\w+)/.exec(post)?.[1] ?? [])).toEqual(
      appends,
    );
  },
);

test('sign-offs are added to the notes as a colleague has left them since they were sent', async () => {
  const app = await inTheField({ features: { AllowAppendSignOffEventsInRepairNotes: true } });
  app.fileReport(5, 20);
  await sign();
  await keepNotes(app);
  const { uploadPendingChanges } = await import('tavrin-common/api/uploadPendingChanges');
  await uploadPendingChanges([assignment(5)]);
  await app.arrived(5);
  // The text has 24 characters, a multiple of three, so its Base64 form has 32 characters and no
  // padding. If words are added behind it and the whole is encoded anew, this string is still
  // found in the result. With another length, toContain could fail although the colleague's words
  // were kept.
  const TextData = btoa('Done, and the filter too');
  app.save('ServiceRepairNotebook', { PrimaryKey: String(notesOf(app)?.PrimaryKey), TextData });
  const end = app.carryThrough(app.requestFor(5, 'WorkApprovedByCustomer'), true);
  await read(/say who has signed/);
  await press('Yes');
  expect(await end).toBe('done');
  await app.arrived(5);
  expect(notesOf(app)?.TextData).toContain(TextData);
});
