import { timeReport } from 'tavrin-server/data/keys';
import { expect, test, vi } from 'vitest';
import { MINUTE_MS, onJob, type Switches } from './testing/onJob';

const TABLE = 'ServiceAssignmentReportedTime';
const AUTO = { settings: { autoreporttime: 'true' } };

async function setUp(job: number, switches?: Switches) {
  const work = await onJob(job, switches);
  const { ServiceAssignmentReportedTimeAPI: API } = await import('./ServiceAssignmentReportedTimeAPI');
  const { changeOfReport } = await import('./time/keepReport');
  const { id, elementId, device, LocalCache } = work;
  const begin = device.now;
  const reports = () => API.fetchServiceAssignmentReportedTimeEntries(id);
  const noteStatus = (status: number) =>
    LocalCache.saveServiceAssignmentTime(
      `${status}-${device.now}`,
      id,
      elementId,
      work.user,
      status,
      new Date(device.now).toISOString(),
    );
  const minutes = (time: number | null) => (time ? (time - begin) / MINUTE_MS : '');
  return {
    ...work,
    API,
    reports,
    noteStatus,
    changeOfReport,
    report: async (key: string) =>
      (await reports()).find(({ PrimaryKey }) => PrimaryKey.toUpperCase() === key) ?? expect.unreachable(),
    /** Changes the status every ten minutes; "<144" is a revert. Gives the result of the last change. */
    async walk(statuses: string) {
      const results = [];
      for (const step of statuses.split(' ')) {
        const status = Number(step.replace('<', ''));
        results.push(await API.processAutoTimeReporting(status, id, elementId, step.startsWith('<')));
        await noteStatus(status);
        await device.advance(10 * MINUTE_MS);
      }
      return results.at(-1);
    },
    /** "42 0-10 0": each report's line type, start and finish in minutes, and status. */
    spans: async () =>
      (await reports())
        .map(
          (one) =>
            `${one.TimeReportLineType} ${minutes(one.ActualStartDATE)}-${minutes(one.ActualFinishDATE)} ${one.Status}`,
        )
        .sort(),
  };
}

test.each([
  ['work closes the travel and opens labour', '141 145', ['32 10- 0', '42 0-10 0']],
  [
    'completion submits the last labour',
    '141 144 145 146 145 189',
    ['32 20-30 0', '32 40-50 10', '42 0-10 0'],
  ],
  ['a rejection submits the travel', '141 110', ['42 0-10 10']],
  ['a deferral leaves a draft', '145 180', ['32 0-10 0']],
  ['arriving again closes labour', '145 144', ['32 0-10 0']],
  ['a revert to the arrival drops the labour', '141 145 <144', ['42 0-10 0']],
  ['a reset that keeps the time ends what is running', '141 142 141 200', ['42 0-10 0', '42 20-30 0']],
  ['a revert to the beginning drops all', '141 145 <200', []],
])('%s', async (_, statuses, expected) => {
  const { walk, spans, writes } = await setUp(2, AUTO);
  expect(await walk(statuses)).toEqual({ hasOverlap: false, hasFailed: false });
  expect(await spans()).toEqual(expected);
  expect(writes()).toEqual([]);
});

test.each([{}, { ...AUTO, features: { EnhancedTimeReporting: false } }])(
  'nothing is reported by itself with %j',
  async (switches) => {
    const { walk, spans } = await setUp(2, switches);
    await walk('141 145 189');
    expect(await spans()).toEqual([]);
  },
);

test.each([
  ['alone', undefined, false, ['32 20- 0', '42 0-20 0']],
  ['beside a report that ends where it begins', [-10, 0], false, ['32 -10-0 10', '32 20- 0', '42 0-20 0']],
  ['across another report', [5, 8], true, ['32 20- 0', '32 5-8 10']],
])(
  'a travel report that was never opened is made from its status time: %s',
  async (_, other, hasOverlap, expected) => {
    const { walk, spans, noteStatus, device, server, id } = await setUp(2, AUTO);
    const [ActualStartDATE, ActualFinishDATE] = (other ?? []).map(
      (minute) => device.now + minute * MINUTE_MS,
    );
    const report = {
      PrimaryKey: timeReport(90),
      ServiceAssignmentID: id,
      TimeReportLineType: 32,
      Status: 10,
    };
    if (other) server.store.table(TABLE).save({ ...report, ActualStartDATE, ActualFinishDATE });
    await noteStatus(141);
    await device.advance(20 * MINUTE_MS);
    expect(await walk('145')).toEqual({ hasOverlap, hasFailed: false });
    expect(await spans()).toEqual(expected);
  },
);

test('a report that is moved with the start of the work no longer takes the time that it had', async () => {
  const { API, report, device, server, id, elementId } = await setUp(2, AUTO);
  const at = (minute: number) => device.now + minute * MINUTE_MS;
  const PrimaryKey = timeReport(90);
  const labour = { PrimaryKey, ServiceAssignmentID: id, TimeReportLineType: 32, Status: 10 };
  server.store.table(TABLE).save({ ...labour, ActualStartDATE: at(-60), ActualFinishDATE: at(-30) });
  const typed = { ...(await report(PrimaryKey)), ActualStartDATE: at(-120), ActualFinishDATE: at(-90) };
  const start = { status: 145, assignmentId: id, elementId, date: at(-60), typed };
  expect(await API.timeChangesOf(start)).toMatchObject({ hasOverlap: false, saved: [{}] });
});

// Each shift lasts three hours, whatever the clocks on the wall say.
test.each([
  ['midnight', 'Europe/London', '2026-01-09T22:30Z', '22:30', '01:30'],
  ['the change to summer time', 'Europe/London', '2026-03-28T23:30Z', '23:30', '03:30'],
  ['the change to winter time', 'Europe/London', '2026-10-24T23:30Z', '00:30', '02:30'],
  ['midnight in a half-hour zone', 'Asia/Kolkata', '2026-01-09T17:00Z', '22:30', '01:30'],
  ['a clock change of half an hour', 'Australia/Lord_Howe', '2026-10-03T14:00Z', '00:30', '04:00'],
])(
  'a shift over %s counts its real minutes, as a record and as a row',
  async (_, timezone, start, ...onTheWall) => {
    const { API, device, id, elementId, reports, waiting } = await setUp(2, {
      settings: { ...AUTO.settings, timezone },
    });
    const { DateUtils } = await import('../common/dates/DateUtils');
    (await import('../common/facts/regional')).regional.useDeviceTimeZone = false;
    device.now = Date.parse(start);
    await API.processAutoTimeReporting(145, id, elementId);
    device.now += 180 * MINUTE_MS;
    await API.processAutoTimeReporting(189, id, elementId);
    expect(API.getTotalTimeForLaborAndTravel(await reports())).toEqual([180, 0]);

    const names = ['ActualStartDATE', 'ActualFinishDATE', `${TABLE}ID`, 'UpdateDATE'];
    const ColumnList = names.map((name, index) => ({
      ColumnName: `${TABLE}.${name}`,
      ColumnOrder: index + 1,
    }));
    const [row] = API.mergeServiceAssignmentReportedTimeResults([], { ColumnList } as never, await waiting());
    const [from, to] = (row?.Row ?? []).map(({ Value }) => String(Value));
    expect(API.getTotalTimeInMins(32, null, from, to)).toBe(180);
    expect([from, to].map((time) => DateUtils.utcDateTimeToLocalDateTime(time, 4, 'HH:mm'))).toEqual(
      onTheWall,
    );
  },
);

test('offline, without a template and with the clock set back, a report is still made and does not end before it began', async () => {
  const { walk, spans, device } = await setUp(2, AUTO);
  device.setConnection('none');
  await walk('145');
  device.setClockBack(60 * MINUTE_MS);
  expect(await walk('189')).toEqual({ hasOverlap: false, hasFailed: false });
  expect(await spans()).toEqual(['32 0-0 10']);
});

test('an unsent report wins over the server’s; one that was sent is changed and deleted by the office', async () => {
  const { API, id, report, reports, waiting, letArrive, device, server } = await setUp(3);
  const key = timeReport(1);
  const count = (await reports()).length;
  device.setClockBack(600 * MINUTE_MS);
  await API.saveCacheAutoTimeReport({
    ...(await report(key)),
    PrimaryKey: key.toLowerCase(),
    TravelTimeHrs: 2,
  });
  expect(await reports()).toHaveLength(count);
  expect((await reports())[0]).toMatchObject({ TravelTimeHrs: 2 });

  for (const change of await waiting()) await API.saveEntity(change);
  await letArrive();
  server.store.table(TABLE).save({ PrimaryKey: key, TravelTimeHrs: 3, UpdateDATE: device.now });
  expect(await report(key)).toMatchObject({ TravelTimeHrs: 3 });
  server.store.table(TABLE).remove(key);
  expect(await reports()).toHaveLength(count - 1);
  const { readReportsOfAgenda } = await import('./time/readReports');
  expect(await readReportsOfAgenda([id])).toHaveLength(count - 1);
});

test('submitted reports wait for a sync point and then go to approval; a running automatic one is left alone', async () => {
  const { API, id, walk, waiting, reports, letArrive, onServer, writes } = await setUp(3, AUTO);
  await walk('141');
  const pending = async (widen = false) =>
    (await API.fetchPendingServiceAssignmentReportedTimeEntries(id, widen))[1];
  await API.submitServiceAssignmentReportedTimeForApproval(await pending());
  expect(writes()).toEqual([]);
  // Settings that could not be read don't say that nothing will end it.
  const { SettingsStore } = await import('../stores/SettingsStore');
  const { dispatch } = await import('../common/dispatch/CommonDispatcher');
  SettingsStore.initializeSettings();
  dispatch('DAY_FACT_NOT_READ', { fact: 'settings' });
  await API.submitServiceAssignmentReportedTimeForApproval(
    (await reports()).filter(({ AutoReporting }) => AutoReporting === 1),
  );
  const saved = (await waiting()).map(({ entityMap }) => entityMap[TABLE]);
  expect(saved).toMatchObject([
    { AutoReporting: 1, Status: 0, TimeReportMode: 0 },
    { PrimaryKey: timeReport(1), Status: 10, ForApproval: 1, TimeReportMode: 1 },
    { PrimaryKey: timeReport(2), Status: 10, ForApproval: 1, TimeReportMode: 2 },
    { PrimaryKey: timeReport(3), Status: 10, ForApproval: 1, TimeReportMode: 1 },
  ]);
  for (const change of (await waiting()).slice(1)) await API.saveEntity(change);
  await letArrive();
  expect(onServer(TABLE, timeReport(3))).toMatchObject({ Status: 20 });
  expect([(await pending()).length, (await pending(true)).length]).toEqual([1, 4]);
});

test('a submission that cannot save one report saves the others, says so and rejects', async () => {
  const { API, LocalCache, reports, waiting, actions } = await setUp(3);
  vi.spyOn(LocalCache, 'upsertEntityAndMergeEntityMap').mockRejectedValueOnce(new Error('The disk is full'));
  await expect(
    API.submitServiceAssignmentReportedTimeForApproval((await reports()).slice(0, 3)),
  ).rejects.toThrow();
  expect(await waiting()).toHaveLength(2);
  expect(actions).toContain('UPDATE_ENTITY_FAILED');
});

test('a removal follows a save that is under way, and the report counts as deleted meanwhile', async () => {
  const { API, id, server, waiting, letArrive, onServer, report, writes, changeOfReport, statusOf } =
    await setUp(2);
  await API.saveLaborTime(id, 1.5);
  const [change = expect.unreachable()] = await waiting();
  server.failures.order({ on: `/${TABLE}/Save`, failure: { kind: 'transactionPending' } });
  await API.saveEntity(change);
  await letArrive();
  await API.entityRemove(changeOfReport(await report(change.entityId)));
  await letArrive();
  expect(writes()).toEqual([`POST /${TABLE}/Save`]);
  expect(await report(change.entityId)).toMatchObject({ Status: 99 });

  server.transactions.release();
  await letArrive();
  await letArrive();
  expect(writes().at(-1)).toBe(`DELETE /${TABLE}/Remove?${TABLE}ID=${change.entityId}`);
  expect([onServer(TABLE, change.entityId), await statusOf(change.entityId)]).toEqual([
    undefined,
    'QM_SYNC_WITH_SUCCESS',
  ]);
});

test('a revert to the beginning removes the server’s reports too, but for what was submitted', async () => {
  const { walk, spans } = await setUp(3, AUTO);
  await walk('<200');
  expect(await spans()).toEqual(['31 - 90']);
});

test('a report on an assignment that was made here is not queued before that', async () => {
  const { API, LocalCache, id, waiting, writes, letArrive } = await setUp(99);
  await LocalCache.upsertEntityAndMergeEntityMap({
    entityId: id,
    entityName: 'ServiceAssignment',
    status: 'CACHED_NEW',
  });
  await API.saveLaborTime(id, 1);
  for (const change of await waiting()) await API.saveEntity(change);
  await letArrive();
  expect(writes()).toEqual([]);
});

test('a new report is by hours, or else takes its times from the status changes', async () => {
  const byHours = await setUp(3, {
    settings: { defaultautoreporttimelabchargecode: 'NULL', defaultautoreporttimelabcosttype: 'C1' },
  });
  expect(await byHours.API.createEntity()).toMatchObject({
    ServiceAssignmentID: byHours.id,
    TechnicianCRMUserID: byHours.user,
    TimeReportLineType: 31,
    Status: 10,
    ActualStartDATE: null,
    LabourChargeCODE: null,
    LaborCostingTypeCODE: 'C1',
  });

  const { API, device, server, changeOfReport, report } = await setUp(3, {
    settings: { usehourfortimereporting: 'false' },
  });
  server.store.table(TABLE).save({ PrimaryKey: timeReport(2), ActualFinishDATE: null });
  const ago = (minutes: number) => device.now - minutes * MINUTE_MS;
  // Labour time is running, so the other kind is proposed.
  const travel = await API.createEntity();
  expect(travel).toMatchObject({
    TimeReportLineType: 42,
    ActualStartDATE: ago(60),
    ActualFinishDATE: ago(35),
  });
  device.setConnection('none');
  await API.entityRemove(changeOfReport(await report(timeReport(2))));
  const labour = await API.createEntity();
  expect(labour).toMatchObject({
    TimeReportLineType: 32,
    ActualStartDATE: ago(25),
    ActualFinishDATE: ago(0),
  });
  expect(travel.PrimaryKey).not.toBe(labour.PrimaryKey);
});

const checks = (rule: string): Switches => ({
  features: { AdditionalChecksOnWorkCompletionForTimeReports: true, AllowZeroReporting: true },
  settings: { timereportingpriortooperationcompletion: rule, reportwhenruntimeiszero: 'true' },
});
const zero: Switches = {
  features: { AdditionalChecksOnWorkCompletionForTimeReports: false, AllowZeroReporting: true },
  settings: { reportwhenruntimeiszero: 'true' },
};
test.each([
  ['the technician is asked', 2, checks('2'), 0, 0, true, []],
  ['nobody is asked who has reported', 3, checks('2'), 0, 0, false, []],
  ['the planned hours are reported', 2, checks('1'), 2.5, 1, false, [2.5]],
  ['the element’s hours stand in for them', 2, checks('1'), 0, 1.25, false, [1.25]],
  ['the setting goes before zero reporting', 2, checks('0'), 0, 0, false, []],
  ['zero is reported', 2, zero, 0, 0, false, [0]],
  ['zero is not reported for planned work', 2, zero, 1, 0, false, []],
])('before approval %s', async (_, job, switches, PlannedCompletionTime, RunTime, isAsked, hours) => {
  const { API, id, waiting } = await setUp(job, switches);
  const entities = {
    ServiceAssignment: { PrimaryKey: id, PlannedCompletionTime },
    ServiceAssignmentElement: { ElementType: 1, RunTime },
  };
  expect(await API.prepareCreationOfLaborTime(entities)).toBe(isAsked);
  expect((await waiting()).map(({ entityMap }) => entityMap[TABLE]?.LaborRunTimeHrs)).toEqual(hours);
});

test('where the reports cannot be read, no hours are invented and no revert passes for done', async () => {
  const { API, id, waiting, server, walk } = await setUp(3, {
    ...checks('1'),
    settings: { ...checks('1').settings, ...AUTO.settings },
  });
  server.failures.order({
    on: `${TABLE}/GetList`,
    times: 'always',
    failure: { kind: 'error', status: 500, text: 'Oops' },
  });
  const entities = { ServiceAssignment: { PrimaryKey: id, PlannedCompletionTime: 3 } };
  expect(await API.prepareCreationOfLaborTime(entities)).toBe(true);
  expect(await waiting()).toEqual([]);
  expect(await walk('<200')).toMatchObject({ hasFailed: true });
});

test.each([
  ['that runs since nobody knows when', 145, undefined, { saved: [], hasFailed: true }],
  ['that does not run', 146, undefined, { saved: [], hasFailed: false }],
  ['that was stopped elsewhere', 146, 145, { saved: [], hasFailed: false }],
  ['that was started here', 145, 145, { saved: [{ entityId: expect.any(String) }], hasFailed: false }],
])('without the server’s record, work %s gets no invented hours', async (_, status, own, expected) => {
  const { API, id, elementId, server, device, noteStatus } = await setUp(2, AUTO);
  server.failures.order({
    on: 'ServiceAssignmentElement/Get',
    times: 'always',
    failure: { kind: 'error', status: 500, text: 'Oops' },
  });
  if (own) await noteStatus(own);
  await device.advance(20 * MINUTE_MS);
  const change = { status: 189, assignmentId: id, elementId, before: { status } };
  expect(await API.timeChangesOf(change)).toMatchObject(expected);
});

test.each(['record', 'card'])(
  'work that was started on another device is reported from there on, as its %s says, whatever a colleague does meanwhile',
  async (source) => {
    const { API, id, elementId, server, device } = await setUp(2, AUTO);
    const begun = device.now;
    const started = { PrimaryKey: elementId, Status: 145, StatusChangeDATE: begun };
    server.store.table('ServiceAssignmentElement').save(started);
    await device.advance(20 * MINUTE_MS);
    const ofColleague = { PrimaryKey: server.newId(), ServiceAssignmentID: id, Status: 146 };
    server.store.table('ServiceAssignmentTime').save({ ...ofColleague, UpdateDATE: device.now });
    if (source === 'card') device.setConnection('none');
    const before = { status: 145, since: source === 'card' ? begun : undefined };
    const change = { status: 146, assignmentId: id, elementId, before };
    const { saved } = await API.timeChangesOf(change);
    expect(saved.map(({ entityMap }) => entityMap?.[TABLE])).toMatchObject([{ ActualStartDATE: begun }]);
  },
);

test('work that another device has stopped since its card was drawn gets no hours', async () => {
  const { API, id, elementId, server, device } = await setUp(2, AUTO);
  const stopped = { PrimaryKey: elementId, Status: 146, StatusChangeDATE: device.now };
  server.store.table('ServiceAssignmentElement').save(stopped);
  const before = { status: 145, since: device.now - 60 * MINUTE_MS };
  const change = { status: 189, assignmentId: id, elementId, before };
  expect(await API.timeChangesOf(change)).toMatchObject({ saved: [], hasFailed: false });
});

test('a failed time transaction is found for its own operation only, and is no failed cost', async () => {
  const { API } = await setUp(6);
  const { MiscCostReportingAPI } = await import('./MiscCostReportingAPI');
  const operation = { orderNumber: '0004000105', operationNumber: '10' };
  expect(await API.hasFailedTimeReportTransaction(operation)).toBe(true);
  // New work has no number yet, or only its order's internal one.
  for (const other of [
    { orderNumber: '0004000106' },
    { orderNumber: '' },
    { orderNumber: '', internalOrderNumber: '1' },
  ])
    expect(await API.hasFailedTimeReportTransaction({ ...operation, ...other })).toBe(false);
  expect(await MiscCostReportingAPI.hasFailedMiscCostTransaction(operation)).toBe(false);
});

test('the server is asked again about an assignment of the agenda only if it had reports', async () => {
  const asked: number[] = [];
  for (const job of [3, 8]) {
    const { requests, id } = await setUp(job);
    const { readReportsOfAgenda } = await import('./time/readReports');
    await readReportsOfAgenda([id]);
    const before = requests.length;
    await readReportsOfAgenda([id]);
    asked.push(requests.length - before);
  }
  expect(asked).toEqual([1, 0]);
});
