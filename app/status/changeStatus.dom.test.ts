/*
 * Runs single status changes against a test server and a device whose clock, connection and
 * storage the tests control. Most cases make a change, let the uploads arrive, and compare the
 * server, the local queue and the status store. They pin down when a status may wait, in which
 * order things are sent, that a failed or interrupted write leaves nothing half done, and how long
 * a slow server may hold the technician up.
 */
import { fireEvent, screen } from '@testing-library/react';
import { assignment, element, line, timeReport } from 'tavrin-server/data/keys';
import { mara } from 'tavrin-server/data/people';
import { expect, test, vi } from 'vitest';
import { inTheField, modules, press, read } from './testing/inTheField';

const MINUTE_MS = 60_000;
const statuses = (times: readonly Record<string, unknown>[]) => times.map(({ Status }) => Status);

test('statuses wait for a sync point, also offline, and then arrive in order with their times', async () => {
  const app = await inTheField();
  const times = [30, 10, 5].map((ago) => app.device.now - ago * MINUTE_MS);
  const change = (status: string, date?: number) =>
    app.during(app.changeStatus(app.requestFor(2, status, { date })));
  await change('TravelStarted', times[0]);
  // The device is still online here, so it is the status itself that waits, not the connection.
  expect(await app.arrived(2)).toEqual([]);
  app.device.setConnection('none');
  await change('ArrivedOnSite', times[1]);
  await change('WorkStarted', times[2]);
  await change('WorkStopped');
  app.device.setConnection('wifi');
  // "WorkStarted" (145) is the sync point that takes the waiting 141 and 144 along. Each keeps the
  // time at which it was set, 30, 10 and 5 minutes ago, although all arrive together.
  // "WorkStopped" (146) comes after it and goes on waiting.
  expect((await app.arrived(2)).map(({ Status, UpdateDATE }) => [Status, UpdateDATE])).toEqual([
    [141, times[0]],
    [144, times[1]],
    [145, times[2]],
  ]);
  expect(await app.waiting(2)).toMatchObject([
    { entityMap: { ServiceAssignmentElement: { Status: '146' } } },
  ]);
});

test('a reset is followed by "Assigned", and the screens hear of it once', async () => {
  // Only 200, the reset, is a sync point, yet the 140 that follows it must arrive as well.
  const app = await inTheField({ settings: { syncPointsStatus: '200' } });
  const done = vi.fn();
  app.ServiceAssignmentStatusStore.addListener('CHANGE_ASSIGNMENT_STATUS_DONE', done);
  await app.change(2, 'Reset');
  expect(statuses(await app.arrived(2))).toEqual([200, 140]);
  const pair = { assignmentId: assignment(2), elementId: element(2) };
  expect(await app.LocalCache.getMaxChangeStatusDatePerId([pair], mara)).toMatchObject([{ Status: 140 }]);
  // Two statuses are written, but the listener may be called only once. The event can come later
  // than the upload, hence the wait.
  await vi.waitFor(() => expect(done).toHaveBeenCalledExactlyOnceWith({ assignmentID: assignment(2) }));
});

test('new dates of a deferral go out at once, while its status waits for a sync point', async () => {
  // The deferral has status 180, which is not in this list. So only the new dates are posted, and
  // the status stays in the queue.
  const app = await inTheField({ settings: { syncPointsStatus: '145,189,190' } });
  const plannedStart = Date.UTC(2026, 0, 9, 9);
  await app.during(app.changeStatus(app.requestFor(8, 'Deferred', { isReschedule: true, plannedStart })));
  expect(await app.arrived(8)).toEqual([]);
  expect(app.posts).toEqual(['/ServiceAssignment/Update/Reschedule']);
  expect(app.onServer('ServiceAssignment', assignment(8))?.AssignmentPlannedStartDATE).toBe(plannedStart);
  expect(await app.waiting(8)).toMatchObject([
    { entityMap: { ServiceAssignmentElement: { Status: '180' } } },
  ]);
});

test('an approval sends the definite report, the status and the closing, whatever the sync points are', async () => {
  const app = await inTheField({ settings: { syncPointsStatus: '' } });
  app.fileReport(5, 10);
  await app.change(5, 'WorkApprovedByCustomer');
  await app.arrived(5);
  // The query is cut off, and toEqual compares the order too: the report goes before the status,
  // and the closing comes last.
  expect(app.posts.map((post) => post.split('?')[0])).toEqual([
    '/ServiceAssignment/Update',
    '/ServiceAssignment/UpdateMultiple/Status',
    '/ServiceAssignment/Update/Complete',
  ]);
  expect(app.onServer('ServiceAssignment', assignment(5))).toMatchObject({
    ServiceReportStatus: 20,
    IsComplete: 1,
  });
  await vi.waitFor(() => expect(app.ServiceAssignmentStatusStore.getLastStatusRequest()).toBe(210));
});

test('killed at any write, the device has an approval with its report, closing and time, or nothing of it', async () => {
  const seen = new Set<string>();
  const first = await inTheField();
  first.fileReport(5, 10);
  const request = first.requestFor(5, 'WorkApprovedByCustomer');
  const { getServiceAssignmentRecord } = await import('./checks/assignmentRecord');
  // The record is read before the connection goes and before the first kill, so that the loop
  // interrupts the writing alone.
  const record = await first.during(getServiceAssignmentRecord(request, []));
  first.device.setConnection('none');
  // Each round lets the device live one call longer, starts the app again and notes what was kept.
  // The loop ends at the second distinct state. If a write could be cut in half, that partial
  // state would be the second one and fail the comparison below.
  for (let calls = 1; seen.size < 2 && calls < 30; calls++) {
    const { writeStatus } = await import('./update/writeStatus');
    first.device.killAfter(calls);
    // Not awaited, since a device that is killed midway may never settle this promise. Advancing
    // the device lets the write run instead.
    void writeStatus(request, record);
    await first.device.advance();
    await (await first.start()).verify();
    // The cache is fetched anew after the restart, so that the reading shows what was stored and
    // not what the killed app had in memory.
    const { LocalCache } = await modules();
    const kept = await LocalCache.getCachedTransactionsPerAssignment(assignment(5));
    const times = await LocalCache.getServiceAssignmentTime(assignment(5), element(5), mara);
    const names = kept.map(({ dataForCache }) => dataForCache.entityName);
    seen.add([...names, ...times.map(({ Status }) => Status)].join());
  }
  expect([...seen]).toEqual(['', 'ServiceAssignment,ServiceAssignment,ServiceAssignment_Close,190']);
});

test('a change that cannot be written is refused, and the screens stop waiting', async () => {
  const app = await inTheField();
  vi.spyOn(app.LocalCache, 'upsertEntities').mockRejectedValue(new Error('The disk is full'));
  const refusal = { type: null, text: 'The disk is full' };
  expect(await app.change(2, 'TravelStarted')).toEqual({ end: 'refused', refusal });
  const store = app.ServiceAssignmentStatusStore;
  await vi.waitFor(() => expect(store.getRefusal()).toEqual(refusal));
  expect([
    store.isLoading(),
    store.getLastStatusRequest(),
    store.getAssignmentLatestStatus(assignment(2)),
  ]).toEqual([false, null, '141']);
  expect((await app.change(2, 'NoSuchStatus')).end).toBe('refused');
});

test('automatic time follows the status, warns of an overlap, and rests while a report lies in the future', async () => {
  const app = await inTheField({ settings: { autoreporttime: 'true' } });
  const reportsOf = async (job: number) =>
    (await app.waiting(job)).filter(({ entityName }) => entityName === 'ServiceAssignmentReportedTime');
  // Only the first write fails. The refused change must leave no automatic report behind, and the
  // same change then succeeds with its report.
  vi.spyOn(app.LocalCache, 'upsertEntities').mockRejectedValueOnce(new Error('The disk is full'));
  expect((await app.change(2, 'TravelStarted')).end).toBe('refused');
  expect(await reportsOf(2)).toEqual([]);
  await app.change(2, 'TravelStarted');
  expect(await reportsOf(2)).toMatchObject([
    { entityMap: { ServiceAssignmentReportedTime: { TimeReportLineType: 42 } } },
  ]);

  // Rounds down to the full minute before going back. At 10:07:30, ago(60) is 09:07:00. The start
  // and finish of a report can thus be compared exactly.
  const ago = (minutes: number) => app.device.now - (app.device.now % MINUTE_MS) - minutes * MINUTE_MS;
  const [from, to] = [ago(240), ago(60)];
  await app.during(app.changeStatus(app.requestFor(8, 'WorkStarted', { date: from })));
  await app.during(app.changeStatus(app.requestFor(8, 'WorkStopped', { date: to })));
  // Start and stop give one report, not two: the stop at 60 minutes ago finishes what began 240
  // minutes ago, which makes three hours.
  expect(await reportsOf(8)).toMatchObject([
    { entityMap: { ServiceAssignmentReportedTime: { ActualStartDATE: from, ActualFinishDATE: to } } },
  ]);

  const typed = { PrimaryKey: timeReport(2), ActualStartDATE: ago(25), ActualFinishDATE: ago(5) };
  app.save('ServiceAssignmentReportedTime', typed);
  // The typed report covers the time from 25 to 5 minutes ago. The overlap is only a warning, so
  // the change still ends as "done".
  expect(await app.change(3, 'WorkStopped')).toMatchObject({
    end: 'done',
    warning: expect.stringMatching(/overlaps/),
  });

  const tomorrow = app.device.now + 24 * 60 * MINUTE_MS;
  app.save('ServiceAssignmentReportedTime', { PrimaryKey: timeReport(6), ActualStartDATE: tomorrow });
  expect(await app.change(4, 'TravelStarted')).toMatchObject({
    warning: expect.stringMatching(/not reported by itself/),
  });
  expect(await reportsOf(4)).toEqual([]);

  // It is moved out of the future by the same save that starts the work.
  const entityName = 'ServiceAssignmentReportedTime';
  const moved = { ActualStartDATE: ago(30), ActualFinishDATE: ago(20) };
  const timeReportOfSave = { entityId: timeReport(6), entityName, entityMap: { [entityName]: moved } };
  // The server still has the report starting tomorrow. The request brings the moved dates along,
  // and these must count, or automatic time would go on resting.
  const request = { ...app.requestFor(4, 'WorkStarted'), timeReport: timeReportOfSave };
  await app.during(app.changeStatus(request));
  expect(await reportsOf(4)).not.toEqual([]);
});

test('finished work is written first, and its unreported material is asked about afterwards', async () => {
  const app = await inTheField();
  const unreported = { ServiceAssignmentID: assignment(4), IssueMethod: 4 };
  app.save('ServiceLine', { PrimaryKey: line(301), ...unreported }); // nothing of it was picked
  // Of the 3 picked, 1 is already reported, which leaves the 2 pcs that the question names.
  const partly = { Qty: 5, ReportedPickQty: 3, ReportedQty: 1, UsedQty: 1 };
  app.save('ServiceLine', { PrimaryKey: line(302), ...unreported, ...partly });
  const end = app.carryThrough(app.requestFor(4, 'WorkCompleted'), true);
  await read('These parts were picked for the job, but are not reported yet. Report them as used?');
  await read('Quantity 2 pcs');
  fireEvent(screen.getByRole('alertdialog'), new Event('cancel')); // it stays until it is answered
  // The status has arrived while the question is still open. The same check after "Yes" shows that
  // the answer does not send it again.
  expect(statuses(await app.arrived(4))).toEqual([189]);
  await press('Yes');
  expect(await end).toBe('done');
  expect(statuses(await app.arrived(4))).toEqual([189]);
  expect(app.onServer('ServiceLine', line(302))).toMatchObject({ UsedQty: 2, IsComplete: 1 });
  expect(app.onServer('ServiceLine', line(301))?.IsComplete).toBeFalsy();
});

test('with a silent server an approval takes at most 7 s longer than offline', async () => {
  const app = await inTheField({ features: { AllowAppendSignOffEventsInRepairNotes: true } });
  await app.change(4, 'WorkApprovedByCustomer');
  // This promise neither resolves nor rejects, so only a time limit within the app can end the
  // wait. Time is measured on the device's clock.
  app.device.fetch = () => new Promise(() => undefined);
  const before = app.device.now;
  expect((await app.change(4, 'WorkApprovedByCustomer', true)).end).toBe('done');
  expect(app.device.now - before).toBeLessThanOrEqual(7_000);
});

test('a slow server holds a status up for 2 s at most, and the time reports that are known hold automatic ones back', async () => {
  const app = await inTheField({ settings: { autoreporttime: 'true' } });
  const tomorrow = app.device.now + 24 * 60 * MINUTE_MS;
  app.save('ServiceAssignmentReportedTime', { PrimaryKey: timeReport(6), ActualStartDATE: tomorrow });
  // Made while the server is still quick, this change lets the device learn of tomorrow's report.
  await app.change(4, 'TravelStarted');
  // Each answer now takes 4 s, longer than the 2.5 s allowed below. The warning must therefore
  // rest on the reports that the device already knows.
  app.device.fetch = (request) => app.device.wait(4_000).then(() => app.server.fetch(request));
  const before = app.device.now;
  expect(await app.change(4, 'WorkStarted')).toMatchObject({
    warning: expect.stringMatching(/not reported by itself/),
  });
  expect(app.device.now - before).toBeLessThanOrEqual(2_500);
});
