/*
 * Runs whole loads of the agenda against a simulated server, network and clock, and checks which
 * jobs are listed, what reaches the server and what stays on the device. The tests start with
 * `onAgenda` and then change data, connection or answers between loads, so the order of the calls
 * is the scenario itself. `app.network.instead` replaces the answer to a path, and undefined
 * leaves the usual one. Reading ahead goes on after a load has ended, so tests that look at its
 * results first move the clock on by a minute.
 */
import { assignment, element, filterGroup, other } from 'tavrin-server/data/keys';
import { vanStock } from 'tavrin-server/data/lists/stock';
import { jonas } from 'tavrin-server/data/people';
import { expect, test, vi } from 'vitest';
import { AGENDA, onAgenda } from '../testing/onAgenda';

/**
 * Stands for a silent server: the request stays open, and a caller gets on only by giving up
 * waiting. `failure` answers at once with a 500, which leaves the read to be tried again.
 */
const never = () => new Promise<Response>(() => undefined);
const failure = async () => new Response('{}', { status: 500 });

test('allocated work is received once, and approved work leaves when nothing of it is open', async () => {
  const app = await onAgenda();
  // Nothing has been read yet, so the device alone has no rows. The server's list then gives 1 to
  // 15 without the approved job 7.
  expect(await app.load('device')).toEqual([]);
  expect(await app.load()).toEqual([1, 2, 3, 4, 5, 6, 8, 9, 10, 11, 12, 13, 14, 15]);
  // This load meets job 1 a second time, and the single 140 below shows that it was not received
  // twice.
  await app.load();
  expect((await app.arrived(1)).map(({ Status }) => Status)).toEqual([140]);

  // The kept rows still say "allocated", and still hold job 7.
  app.device.setConnection('none');
  expect(await app.load()).not.toContain(7);
  app.device.setConnection('wifi');
  expect(await app.arrived(1)).toHaveLength(1);
  await app.load(); // what was to be read ahead may have met no network
  await vi.waitFor(async () => {
    await app.device.advance(1_000); // a read that was lost is sent again a little later
    expect(localStorage.getItem('KEY_MATERIAL_FILTER_GROUP_ID_STORAGE')).toBeTruthy();
  });
});

test('approved work stays while a change of it is unsent, or the server is silent about it', async () => {
  const app = await onAgenda({ features: { RetainCompletedWOWithPendingTimeReportsInAgendaList: false } });
  const entityMap = { ServiceAssignment: { PrimaryKey: assignment(7), Description: 'Report' } };
  // The upload holds a description and no status, so an unsent change of another kind has to keep
  // the job listed too.
  await app.LocalCache.storeEntityUpload(assignment(7), {
    entityName: 'ServiceAssignment',
    status: 'CACHED',
    entityMap,
  });
  expect(await app.load()).toContain(7);
  // The load must not have used up the very change that holds the job back.
  expect(await app.LocalCache.getEntityUpload(assignment(7))).not.toBeNull();

  await app.LocalCache.removeEntityUpload(assignment(7));
  const { fetchViewTransactionData } = await import('tavrin-common/api/transactions/serverRows');
  await app.during(fetchViewTransactionData({ orderText: '0004000106-10', pageSize: 1000 }));
  // With the upload gone, only the silence can keep job 7. The list itself still comes; just the
  // requests under `/Transaction/` stay open.
  app.network.instead = (path) => (path.startsWith('/Transaction/') ? never() : undefined);
  expect(await app.load()).toContain(7);
});

test('work that went to someone else leaves, also offline, and its unsent changes stay', async () => {
  const app = await onAgenda({ settings: { syncPointsStatus: '' } });
  await app.load();
  await app.change(8, 'Deferred');
  const unsent = await app.waiting(8);
  // Were nothing waiting here, the comparison after the loads would hold without proving anything.
  expect(unsent).not.toEqual([]);
  app.save('ServiceAssignmentElement', { PrimaryKey: element(8), CRMUserID: other(1) });

  expect(await app.load()).not.toContain(8);
  // Asked of the device alone, the list must leave out job 8 as well, though its row was kept by
  // the first load.
  expect(await app.load('device')).not.toContain(8);
  expect(await app.waiting(8)).toEqual(unsent);

  const { mara } = await import('tavrin-server/data/people');
  app.save('ServiceAssignmentElement', { PrimaryKey: element(8), CRMUserID: mara });
  // Losing the job is not final: once the element is given back, the next load lists it again.
  expect(await app.load()).toContain(8);
});

test('a load uploads work that had reached a sync point when the app stopped, and no other', async () => {
  const app = await onAgenda();
  const { ServiceAssignmentService } = await import('tavrin-common/services/ServiceAssignmentService');
  // Of these five, 119, 110 and 145 are to be sent by the full load. Job 9 with 141 has to wait,
  // and job 14 is given to someone else before that load.
  for (const [job, status] of [
    [8, 119],
    [10, 110],
    [9, 141],
    [14, 190],
    [15, 145],
  ] as const) {
    const { data } = app.requestFor(job, 'Deferred');
    // The request is made for a deferral, so its element is replaced to agree with the change
    // stored below: for job 8, `Status` is '119' and `status` is 119.
    const entityMap = {
      ...data.entityMap,
      ServiceAssignmentElement: { PrimaryKey: element(job), Status: String(status) },
    };
    const change = { assignmentId: assignment(job), elementId: element(job), status, date: app.device.now };
    await ServiceAssignmentService.updateAssignmentStatus(change, { ...data, entityMap });
  }
  await app.load('device');
  // A load from the device shows rows but sends nothing, so the uploads further down come from the
  // full load.
  expect(await app.arrived(8)).toEqual([]);
  app.save('ServiceAssignmentElement', { PrimaryKey: element(14), CRMUserID: jonas }); // taken away meanwhile
  await app.load();
  expect((await app.arrived(8)).map(({ Status }) => Status)).toEqual([119]);
  expect((await app.arrived(10)).map(({ Status }) => Status)).toEqual([110]);
  expect((await app.arrived(15)).map(({ Status }) => Status)).toEqual([145]);
  expect(await app.arrived(9)).toEqual([]);
  expect(await app.arrived(14)).toEqual([]);
});

test.each([
  [false, []],
  [true, [141]],
])(
  'a refresh uploads what waits for a sync point: %s',
  async (UploadCachedTransactionsOnFilterRefresh, sent) => {
    const app = await onAgenda({
      features: { UploadCachedTransactionsOnFilterRefresh },
      settings: { syncPointsStatus: '' },
    });
    await app.change(9, 'TravelStarted');
    await app.load();
    // An ordinary load leaves the 141 of job 9 waiting in both cases; only the refresh that
    // follows may make the difference.
    expect(await app.arrived(9)).toEqual([]);
    await app.during(app.ListActionCreator.fetchCalendarFilterList(AGENDA, false, true), 50);
    expect((await app.arrived(9)).map(({ Status }) => Status)).toEqual(sent);
  },
);

test('what could not be read ahead is tried again by the next load, and the rest is not', async () => {
  const app = await onAgenda();
  const isOfJob2 = (path: string) => path.includes(assignment(2));
  app.network.instead = (path) => (isOfJob2(path) ? failure() : undefined);
  await app.load();
  await app.device.advance(60_000);
  // Two traces of a job that was read: its kept record, and its id among the known ones. The
  // second is false rather than undefined for job 2 because the other jobs have already filled
  // that store.
  const marks = (job: number) => [
    localStorage.getItem(`entityData_${assignment(job)}`) !== null,
    localStorage.getItem('KEY_ASSIGNMENT_IDS_STORAGE')?.includes(assignment(job)),
  ];
  expect([marks(2), marks(3)]).toEqual([
    [false, false],
    [true, true],
  ]);

  app.network.instead = undefined;
  // Emptied so that only the requests of the second load count; job 3 was certainly asked for
  // during the first.
  app.network.asked.length = 0;
  await app.load();
  await app.device.advance(60_000);
  expect(marks(2)).toEqual([true, true]);
  expect(app.network.asked.filter((path) => path.includes(assignment(3)))).toEqual([]);
});

// The three flags tell whether the list was asked for in each round, and only the first round
// fails. After a 500 it is still due, so round two asks and succeeds, and round three is quiet. A
// 403 settles the matter at once, which gives [true, false, false].
test.each([
  ['could not be read is tried until it has come, and then no more', 500, [true, true, false]],
  ['is refused is not asked for again', 403, [true, false, false]],
])('a browse list that %s', async (_, status, expected) => {
  const app = await onAgenda();
  const answer = async () => new Response('{}', { status });
  // Other requests can carry the same id, so the path must also be one for content.
  const isOfVan = (path: string) => path.startsWith('/Filter/GetFilterContent') && path.includes(vanStock.id);
  const asked: boolean[] = [];
  for (const fails of [true, false, false]) {
    app.network.instead = (path) => (fails && isOfVan(path) ? answer() : undefined);
    app.network.asked.length = 0;
    await app.load();
    await app.device.advance(60_000);
    asked.push(app.network.asked.some(isOfVan));
  }
  expect(asked).toEqual(expected);
});

test.each([false, true])('a listed job has its safety tasks offline (remarks: %s)', async (hasRemarks) => {
  const app = await onAgenda({ features: { AllowRemarksAgainstSafetyCheckTasks: hasRemarks } });
  const { readSafetyInspectionTaskList } = await import('tavrin-common/api/safety/readTaskList');
  const { readSafetyInspectionTasks } = await import('tavrin-common/api/safety/readTasks');
  // Goes online to load and read ahead, then offline before it asks, so tasks can only come from
  // what the device has kept.
  async function tasksAfterLoad() {
    app.device.setConnection('wifi');
    await app.load();
    await app.device.advance(60_000);
    app.device.setConnection('none');
    return hasRemarks
      ? (await app.during(readSafetyInspectionTaskList(assignment(2))))?.tasks
      : app.during(readSafetyInspectionTasks(assignment(2)));
  }
  app.network.instead = (path) => (path.includes('/GetSafetyTasks') ? failure() : undefined);
  // The failing round shows that the tasks do not come from elsewhere. It also leaves the job
  // unfinished, so the next load reads it again.
  await expect(tasksAfterLoad()).rejects.toThrow();
  app.network.instead = undefined;
  expect(await tasksAfterLoad()).toHaveLength(2);
});

test('a device in use checks tasks with remarks once it knows their list, and the plain ones until then', async () => {
  const app = await onAgenda();
  const { FeatureActionCreator } = await import('tavrin-common/actions/FeatureActionCreator');
  const { hasRemarks } = await import('tavrin-common/api/safety/tasks');
  const { BaseDataService } = await import('tavrin-common/services/basedata/BaseDataService');
  await app.load();
  await app.device.advance(60_000);
  app.server.switchTo({ features: { AllowRemarksAgainstSafetyCheckTasks: true } });
  await app.during(FeatureActionCreator.getFeatureList('WAIT_FOR_NETWORK'));
  // The feature alone is not enough: until the form's new list is known, the jobs were read with
  // the plain tasks, and those must go on working.
  expect(hasRemarks()).toBe(false);
  await app.during(BaseDataService.reloadBaseData('mlind')); // the form has another list now
  // The mark of a job names its list of safety tasks, so a new list makes jobs that were already
  // read due again.
  await app.load();
  await app.device.advance(60_000);
  expect(hasRemarks()).toBe(true);
});

test('a refresh shows the kept rows once the server is silent, and a list that cannot be read says so', async () => {
  const app = await onAgenda();
  const { CalendarFilterStore } = await import('../../base/state/CalendarFilterStore');
  await app.load();
  await app.until(() => expect(CalendarFilterStore.getFilterList()).toBeDefined());
  await app.device.advance(60_000);

  app.network.instead = never;
  // The store is emptied first, so the 14 rows can only come from this refresh. Its promise is not
  // awaited, because the clock has to move before the silent server is given up.
  CalendarFilterStore.initializeStore();
  void app.ListActionCreator.fetchCalendarFilterList(AGENDA, false, true);
  await app.device.advance(7_000);
  await app.until(() => expect(CalendarFilterStore.getFilterList()).toHaveLength(14));

  const unknown = filterGroup(99);
  // The network is still silent and nothing was ever kept for this group, so there is nothing to
  // fall back on.
  const outcome = await app.during(app.ListActionCreator.fetchCalendarFilterList(unknown));
  expect(!outcome.ok && outcome.error.message).toBe(
    `Error retrieving layout and content for filtergroupID: ${unknown}`,
  );
  await app.until(() => expect(CalendarFilterStore.isEmptyStateErrorDisplayed()).toBe(true));
});
