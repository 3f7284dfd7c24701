/*
 * Drives the save of a time report through a simulated device and server, from the typed values to
 * the stored record and the posted requests. Answers to the app's questions are queued in
 * `answers` before the save that asks them, so a queued `false` followed by `true` gives one
 * stopped save and then one that goes through. What the app asks gathers in `asked`, what it
 * merely tells in `told`. Requests go out when the test syncs or moves the device clock on.
 */
import { TableIDs, TRANSACTIONS_LIST } from 'tavrin-common/common/constants';
import { element, filterGroup, request, timeReport } from 'tavrin-server/data/keys';
import { expect, test, vi } from 'vitest';
import type { StatusChangeRequest } from '../../status/StatusChange';
import { type InDetail, inDetail, LISTS } from '../testing/inDetail';

const REPORT = 'ServiceAssignmentReportedTime';
const HOUR_MS = 3_600_000;

/**
 * Returns the key of a report that exists only on the form so far. Tests can therefore look it up
 * after a refused save and prove that nothing was stored. A `Status` in `values` would override
 * the 10, since it is spread later.
 */
async function newReport(app: InDetail, values: object): Promise<unknown> {
  await app.open(LISTS.time);
  app.type(REPORT, { Status: 10, ...values });
  return app.record().current[REPORT]?.PrimaryKey;
}
/**
 * Offsets are hours from the device clock, negative for the past: `during(app, -2, -1)` is a
 * report that ended an hour ago.
 */
const during = ({ device }: InDetail, from: number, to: number) => ({
  TimeReportLineType: 32,
  ActualStartDATE: device.now + from * HOUR_MS,
  ActualFinishDATE: device.now + to * HOUR_MS,
});

test('hours are converted once, however often the report is saved', async () => {
  const app = await inDetail(3);
  // Typed hours are hours and minutes, so '1.30' is 1 + 30/60 = 1.5.
  const key = await newReport(app, { TimeReportLineType: 31, LaborRunTimeHrs: '1.30' });
  app.failNextWrite();
  // The first save fails in its write and the second repeats it on the same form. If the failed
  // one left a converted value behind as typed text, the repeat would convert it again.
  expect([await app.save(), await app.save()]).toEqual(['stopped', 'saved']);
  // The reopened record already holds 1.5, which a third save must leave as it is.
  await app.open(LISTS.time, String(key));
  expect(await app.save()).toBe('saved');
  await app.sync();
  expect(app.onServer(REPORT).get(String(key))).toMatchObject({ LaborRunTimeHrs: 1.5, TimeReportMode: 1 });
});

test('more hours than a day has room for are saved once they are confirmed, and not asked about again', async () => {
  const app = await inDetail(2);
  const key = await newReport(app, { TimeReportLineType: 31, LaborRunTimeHrs: '45.00' });
  app.answers.push(false, true);
  expect([await app.save(), await app.save()]).toEqual(['stopped', 'saved']);
  await app.open(LISTS.time, String(key));
  // No answer is queued for this save. The remark is a real change, but the 45 hours were
  // confirmed before, so the save must get by without a question.
  app.type(REPORT, { Remark: 'Two days' });
  expect(await app.save()).toBe('saved');
  expect((await app.stored(key))?.entityMap[REPORT]).toMatchObject({ LaborRunTimeHrs: 45 });
});

test('a report that overlaps another one is refused, however slow the server is', async () => {
  const app = await inDetail(2);
  const { fetch } = app.device;
  // The server's list of reports never arrives, while other requests pass through. The overlap has
  // to be found without it, and the save must not hang on it.
  app.device.fetch = (request) =>
    request.url.includes(`${REPORT}/GetList`) ? new Promise(() => undefined) : fetch(request);
  await newReport(app, during(app, -3, -1));
  const first = await app.save();
  // This report shares the hour from -2 to -1 with the one just saved.
  await newReport(app, during(app, -2, -1));
  expect([first, await app.save()]).toEqual(['saved', 'stopped']);
});

test('future time is kept as a draft, which is not sent', async () => {
  const app = await inDetail(2);
  const key = await newReport(app, during(app, 1, 2));
  app.answers.push(false, true);
  expect([await app.save(), await app.save()]).toEqual(['stopped', 'saved']);
  // The form was typed with status 10, so the 0 comes from the confirmed save.
  expect((await app.stored(key))?.entityMap[REPORT]).toMatchObject({ Status: 0 });
  expect(app.SyncPointStore.isSyncPointReached()).toBe(false);
});

test('where future time is not handled, it is refused without a question', async () => {
  const app = await inDetail(2, { features: { HandlingFutureTimeInterval: false } });
  const key = await newReport(app, during(app, 1, 2));
  // With no answer queued and `asked` still empty, the refusal has to come as a plain message, and
  // the record must not reach the store.
  expect([await app.save(), await app.stored(key), app.asked]).toEqual(['stopped', null, []]);
  expect(app.told).toEqual([expect.stringMatching(/future/i)]);
});

test('where one operation runs at a time, a report is saved only once its work is started', async () => {
  const app = await inDetail(2);
  const { ScreenUtils } = await import('tavrin-common/common/device/ScreenUtils');
  const { ReportingSettingsLocalStorage } = await import(
    'tavrin-common/common/storage/ReportingSettingsLocalStorage'
  );
  const { CalendarFilterStore } = await import('../../base/state/CalendarFilterStore');
  vi.spyOn(ScreenUtils, 'isTablet').mockReturnValue(true);
  // The mocked setting decides the outcome: with 0 the report is refused with a message, with 2
  // the save asks and then starts the work.
  const setting = vi.spyOn(ReportingSettingsLocalStorage, 'getAllowParallelOperation').mockReturnValue(0);
  const key = await newReport(app, during(app, -2, -1));
  expect([await app.save(), app.told]).toEqual(['stopped', [expect.stringMatching(/type with hours/)]]);

  setting.mockReturnValue(2);
  const other = {
    ServiceAssignmentId: 'OTHER',
    ServiceAssignmentElementId: '',
    Status: 145,
    ChangeStatusDate: '',
  };
  vi.spyOn(CalendarFilterStore, 'getMaxChangeStatusList').mockReturnValue([other]);
  // Three saves use these up. The first question is dismissed, so the work is not even started.
  // The second is confirmed, but the start gives `false`, so nothing is stored. The third is
  // confirmed and started. That makes two calls of `startWork`, not three.
  app.answers.push(undefined, true, true);
  app.startWork.mockResolvedValueOnce(false);
  expect([await app.save(), await app.save(), await app.stored(key)]).toEqual(['stopped', 'stopped', null]);
  expect(await app.save()).toBe('saved');
  expect(app.startWork.mock.calls).toEqual(
    Array(2).fill(['WorkStarted', true, expect.objectContaining({ entityId: key })]),
  );
});

test('while nobody knows whether several operations may run, a report is saved with the start of its work', async () => {
  const app = await inDetail(2);
  const { ScreenUtils } = await import('tavrin-common/common/device/ScreenUtils');
  const { dispatch } = await import('tavrin-common/common/dispatch/CommonDispatcher');
  vi.spyOn(ScreenUtils, 'isTablet').mockReturnValue(true);
  // Marks the reporting settings as unread. The work is still started, but with `false` as the
  // second argument, where the known setting above gives `true`.
  dispatch('DAY_FACT_NOT_READ', { fact: 'reporting' });
  await newReport(app, during(app, -2, -1));
  expect([await app.save(), app.startWork.mock.calls]).toEqual([
    'saved',
    [['WorkStarted', false, expect.anything()]],
  ]);
});

test('an approval that waits for its time goes on only after the report is written, and arrives after it', async () => {
  const app = await inDetail(4);
  const { keepWaitingChange, waitingChange } = await import('../../status/waitingChange');
  const { statusRequest } = await import('../../status/statusRecords');
  const { StatusFlowLocalStorage } = await import('../../base/state/StatusFlowLocalStorage');
  vi.spyOn(StatusFlowLocalStorage, 'retrieveStatusListStorage').mockReturnValue({
    WorkApprovedByCustomer: 190,
  });
  const assignment = {
    id: app.id,
    elementId: element(4),
    filterGroupId: filterGroup(1),
    workOrderNumber: '',
    operationNumber: '',
  };
  const approval: StatusChangeRequest = statusRequest({
    assignment: {
      ...assignment,
      status: 'WorkCompleted',
      listedSignatures: {},
    },
    newStatus: 'WorkApprovedByCustomer',
    date: app.device.now,
  });
  const key = await newReport(app, { TimeReportLineType: 31, LaborRunTimeHrs: '2.00' });
  // The approval has to be waiting before the save, which reads it from the open record.
  keepWaitingChange(approval);
  app.failNextWrite();
  // A failed write must leave the approval waiting, or it would be lost or overtake its report.
  expect([await app.save(), waitingChange()]).toEqual(['stopped', approval]);

  // A report that a status change waits for is written to the device even on upload. The form then
  // gives 'leave', because the status change goes on over the screen behind it.
  expect([await app.upload(), waitingChange()]).toEqual(['leave', undefined]);
  await app.device.advance(120_000);
  // The first post must be the report, and the approval reaches the server after it.
  expect(app.posts[0]).toMatchObject({ body: { PrimaryKey: key, LaborRunTimeHrs: 2 } });
  expect(app.onServer('ServiceAssignmentElement').get(element(4))).toMatchObject({ Status: 190 });
});

// Untouched hours come from the server as 1.5 and must not be converted, while a typed '1.45'
// becomes 1 + 45/60 = 1.75.
test.each([
  ['left as they are', {}, 1.5],
  ['typed', { LaborRunTimeHrs: '1.45' }, 1.75],
])('a refused report is corrected with its hours %s', async (_, typed, hours) => {
  const app = await inDetail(3);
  app.onServer(REPORT).save({ PrimaryKey: timeReport(5), LaborRunTimeHrs: 1.5 });
  const transaction = { isFromTransaction: true, orrexRequestTableId: request(1), transactionType: 36 };
  app.goToDetail(
    { mainTableId: TableIDs[REPORT], filterGroupId: 'LOG', primaryKey: timeReport(5), ...transaction },
    'list',
  );
  await app.load();
  // The date gives the first row a change to save, since it types no hours.
  app.type(REPORT, { TransactionDATE: app.device.now, ...typed });
  expect(await app.upload()).toBe('leave');
  await app.device.advance(120_000);
  expect(app.onServer(REPORT).get(timeReport(5))).toMatchObject({ LaborRunTimeHrs: hours });
  expect(app.onServer('ORREXRequestTable').get(request(1))?.RequestStatus).not.toBe(4);
});

test('a refused report that is corrected to a time ahead stays as a draft in the list of its job', async () => {
  const app = await inDetail(3, { features: { HandlingFutureTimeInterval: true } });
  app.onServer(REPORT).save({ PrimaryKey: timeReport(5), ServiceAssignmentID: app.id });
  const transaction = { isFromTransaction: true, orrexRequestTableId: request(1), transactionType: 36 };
  const route = { mainTableId: TableIDs[REPORT], filterGroupId: TRANSACTIONS_LIST };
  app.goToDetail({ ...route, primaryKey: timeReport(5), ...transaction }, 'list');
  await app.load();
  // The period lies 25 to 26 hours ahead, so the correction asks its one question and ends as a
  // draft instead of a post.
  app.type(REPORT, { Status: 10, ...during(app, 25, 26) });
  app.answers.push(true);
  await app.upload();
  await app.device.advance(120_000);
  expect([app.asked.length, app.posts]).toEqual([1, []]);
  // The report was opened from the transactions, so the job is opened afresh to see that its own
  // list shows the draft.
  await app.openJob();
  const { rowOf } = await app.list(LISTS.time);
  expect(rowOf(timeReport(5))).toMatchObject({ CacheStatus: 'CACHED' });
});
