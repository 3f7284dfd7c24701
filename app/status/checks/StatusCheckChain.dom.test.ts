/*
 * Runs status changes of service jobs from request to outcome against a simulated device and
 * server, and checks what the technician would be told. Every test builds its own app with
 * `inTheField`, then puts rows into the server's store or the device's cache, orders server
 * failures or cuts the connection, and asks for a change. `told` flattens the outcome so that a
 * refusal compares as its type followed by its text lines. Data and failures have to be in place
 * before the change that is to meet them, and a failure ordered with 'always' stays until `clear`.
 */
import { TableIDs } from 'tavrin-common/common/constants';
import { assignment, code, element, line, meter, request, timeReport } from 'tavrin-server/data/keys';
import { listsOfAssignment } from 'tavrin-server/data/lists/ofAssignment';
import { services } from 'tavrin-server/data/services';
import { expect, test } from 'vitest';
import type { StatusOutcome } from '../StatusChange';
import { inTheField } from '../testing/inTheField';

const HOUR_MS = 3_600_000;
const PARKING = 'Line 1 | PARKING | Quantity 1 pcs | Price per unit in EUR 6';

/** A refusal as its type and its lines; any other outcome as its end. */
const told = (outcome: StatusOutcome) =>
  outcome.end === 'refused' ? [outcome.refusal.type, ...outcome.refusal.text.split('\n')] : outcome.end;

test('work is not finished without its report, tasks and meters, and nothing of a refused change is kept', async () => {
  const app = await inTheField({ settings: { confirmservicereportasdefinite: '189' } });
  // Static imports would load these modules before the test body starts; here they load after
  // `inTheField` has set up the app.
  const { FilterListService } = await import('tavrin-common/services/FilterListService');
  const { ServiceAssignmentLocalStorage: Kept } = await import(
    'tavrin-common/common/storage/ServiceAssignmentLocalStorage'
  );
  const failure = { kind: 'error', status: 500, text: 'Not now' } as const;
  app.server.failures.order({ on: TableIDs.ServiceRepairNotebook, times: 'always', failure });
  // One line is expected although tasks and meters are missing too. The repair notes are a needed
  // table for this status, so the record rejects, and `walk` ends at `await asked.record` before
  // it collects any findings.
  expect(told(await app.change(3, 'WorkCompleted'))).toEqual([
    'HAS_PENDING_LINES',
    'The repair notes could not be read. Try again in a moment.',
  ]);
  app.server.failures.clear();
  Kept.inspectionTaskLayout.set(await FilterListService.getFilterLayout(listsOfAssignment.inspection.id));
  // With the record readable, the findings of three separate checks come together in one refusal,
  // so the technician can mend them in one go.
  expect(told(await app.change(3, 'WorkCompleted'))).toEqual([
    'HAS_PENDING_LINES',
    'The service report is still missing. It needs repair notes.',
    'The inspection is not finished. Still missing: Pressure at the inlet, Noises and vibration, in words, Condition of the coupling, …',
    'Not all meters are read yet. Each job needs a reading of its own. Still missing here: Operating hours',
  ]);
  app.save('ServiceAssignment', { PrimaryKey: assignment(3), ServiceActionCODE: code(421) });
  // Index 0 is the refusal's type, so index 1 is its first text line. With an action code on the
  // job the complaint narrows from the whole report to its repair notes.
  expect(told(await app.change(3, 'WorkCompleted'))[1]).toBe(
    'The repair notes of the service report are missing.',
  );
  app.fileReport(2, 10);
  expect(told(await app.change(2, 'WorkCompleted'))).toEqual([
    'HAS_PENDING_LINES',
    'The safety check is not complete. Still missing: Voltage at the isolator (5 V at most), Area secured?',
    'Not all meters are read yet. Each job needs a reading of its own. Still missing here: Operating hours',
  ]);
  // A refusal returns from `changeStatus` before `update` or `write` is reached, so neither job
  // has anything waiting and the server has received no post.
  expect([await app.waiting(2), await app.waiting(3), app.posts]).toEqual([[], [], []]);

  // A revert is not held to what is missing: no report was filed for job 5 in this test, yet the
  // change has to go through. `checkStatusChange` also asks for no needed tables when `isRevert`
  // is set.
  const stepBack = app.requestFor(5, 'WorkCompleted', { isRevert: true });
  expect(told(await app.during(app.changeStatus(stepBack)))).toBe('done');
});

test('what was reported on the device counts before the server has it', async () => {
  const app = await inTheField();
  app.fileReport(3);
  // Takes every row of the server's table, whichever job it belongs to, and stores a value for it
  // on the device under job 3. The server's own rows stay as they were, so a pass depends on the
  // device's changes being merged in.
  for (const { PrimaryKey } of app.server.store.table('ServiceAssignmentElementValue').all())
    await app.LocalCache.upsertEntityAndMergeEntityMap({
      entityId: PrimaryKey,
      entityName: 'ServiceAssignmentElementValue',
      entityMap: { ServiceAssignmentElementValue: { PrimaryKey, ReportedValue: '1' } },
      childFilterParams: { P0: assignment(3) },
    });
  for (const { PrimaryKey } of app.server.store.table('EquipmentMeter').all())
    await app.LocalCache.storeEquipmentMeterReading({
      equipmentMeterId: PrimaryKey.toLowerCase(),
      serviceAssignmentId: assignment(3),
      readingValue: '5300',
      meterEventDate: app.device.now,
    });
  // The `true` says that costs and hours are handed in. That leaves out the two steps marked
  // 'handed in', so the end depends on the report, tasks and meters and not on open hours.
  expect(told(await app.change(3, 'WorkCompleted', true))).toBe('done');
});

test('a reading that the office has deleted since is missing again', async () => {
  const app = await inTheField();
  app.fileReport(3);
  const read = { equipmentMeterId: meter(1), serviceAssignmentId: assignment(3), readingValue: '5300' };
  await app.LocalCache.storeEquipmentMeterReading({ ...read, meterEventDate: app.device.now });
  // An asymmetric matcher works with `toContainEqual`, which compares by equality; `toContain`
  // compares by identity and would not find it.
  const askFor = expect.stringContaining('Each job needs a reading of its own');
  const reading = { entityId: meter(1), entityName: 'AssignmentMeter' };
  // While the upload is still CACHED, the device's reading counts as made.
  await app.LocalCache.storeEntityUpload(meter(1), { ...reading, status: 'CACHED' });
  expect(told(await app.change(3, 'WorkCompleted'))).not.toContainEqual(askFor);
  // The reading itself stays on the device and just the upload's state changes. Once it is synced
  // the server's word counts, and nothing here has given the server such a reading, so the meter
  // is asked for again.
  await app.LocalCache.storeEntityUpload(meter(1), { ...reading, status: 'QM_SYNC_WITH_SUCCESS' });
  expect(told(await app.change(3, 'WorkCompleted'))).toContainEqual(askFor);
});

test('an approval wants the material, and then asks about costs and hours', async () => {
  const app = await inTheField();
  app.fileReport(3);
  // The labor total is more than the 20 min and 1 h listed above it because it includes earlier
  // reports. The two empty strings are blank lines between the list and the totals.
  expect(told(await app.change(3, 'ToBeReassigned'))).toEqual([
    'HAS_PENDING_REPORTS',
    'Line 5 | PARKING | Quantity 1 pcs | Price per unit in EUR 6',
    'Travel, hours | 30 min',
    expect.stringMatching(/^Labor, start and finish \| .*2026.*:\d\d.* \| 20 min$/),
    'Labor, hours | 1 h | Rejected: correct it and hand it in | Wrong time | The gate log says half an hour.',
    '',
    '',
    'Labor on this job, with earlier reports: 2 h 50 min',
    'Travel on this job, with earlier reports: 30 min',
  ]);
  // The same job still has open costs and hours, but the exact array leaves no room for them: what
  // must be mended is told first, without the question about approval.
  expect(told(await app.change(3, 'WorkApprovedByCustomer'))).toEqual([
    'HAS_PENDING_LINES',
    expect.stringContaining('Some material is not reported yet.'),
    expect.stringContaining('Line 1 | SEAL-12'),
    expect.stringContaining('Line 2 | FILTER-3 | Oil filter'),
    expect.stringContaining('warehouse: BEARING-9. Ask the office'),
  ]);
});

test('what is missing is told as soon as one answer can have come', async () => {
  const { change, device, server } = await inTheField();
  device.fetch = (request) => device.wait(1_000).then(() => server.fetch(request));
  const begunAt = device.now;
  expect(told(await change(5, 'WorkCompleted'))).toContain('HAS_PENDING_LINES');
  // The limit is strict: two requests made one after the other would take 2 × 1,000 ms and fail.
  // It holds because `walk` begins the checks before it awaits the record.
  expect(device.now - begunAt).toBeLessThan(2_000);
});

test('costs are asked about where the order is a service order', async () => {
  const app = await inTheField();
  const PrimaryKey = String(
    app.server.store.table('ServiceAssignment').get(assignment(4))?.ServiceOrderHeadID,
  );
  // With 7 the open parking cost is asked about. With 6 `isOfNormalOrder` holds, and the findings
  // of `pendingCosts` are dropped.
  for (const [ReferenceOrderCategory, isAsked] of [
    [7, true],
    [6, false],
  ] as const) {
    app.save('ServiceOrderHead', { PrimaryKey, ReferenceOrderCategory });
    // `includes` fits both shapes that `told` returns: a whole line in an array, or a part of the
    // text when the outcome is a plain end.
    expect(told(await app.change(4, 'Rejected')).includes(PARKING)).toBe(isAsked);
  }
});

test('refused transactions and components on their way block an approval, but not that of a plant position', async () => {
  const app = await inTheField();
  const failed = { RequestStatus: 4, ServiceAssignmentID: assignment(9), ElementID: element(9) };
  app.fileReport(9);
  app.save('ORREXRequestTable', { PrimaryKey: request(1), ...failed });
  app.save('ORREXRequestTable', {
    PrimaryKey: request(3),
    TableID: TableIDs.ServiceLine,
    Key: line(401),
    ...failed,
  });
  const isPending = 'The office still has to confirm a change of parts. Try again in a few minutes.';
  expect(told(await app.change(9, 'WorkApprovedByCustomer'))).not.toContain(isPending);
  const [part] = app.server.store.table('AsBuiltStructure').all();
  app.save('AsBuiltStructure', { PrimaryKey: part?.PrimaryKey ?? '', HasPending: true, HasFailed: true });
  const time = 'A time report was refused. "Sent to the office" in the main menu says why.';
  // The refused time report comes first although the parts are checked before it in `CHECKS`;
  // `refusalOf` sets the order of the lines, not the order of the steps.
  expect(told(await app.change(9, 'WorkApprovedByCustomer'))).toEqual([
    'HAS_PENDING_LINES',
    time,
    isPending,
    'A change of parts was refused. "Sent to the office" in the main menu says why.',
    'A cost was refused. "Sent to the office" in the main menu says why.',
  ]);
  // What the office has said of parts earlier refuses nothing.
  app.device.setConnection('none');
  // The parts are asked for with ONLY_FROM_NETWORK, so the answer fetched a moment ago does not
  // stand in for a missing connection, and no flag is raised.
  expect(told(await app.change(9, 'WorkApprovedByCustomer'))).not.toContain(isPending);
  app.device.setConnection('wifi');
  app.save('ServiceAssignment', { PrimaryKey: assignment(9), ServiceID: services.plant });
  // For a plant position the steps marked 'site' are left out, which removes both lines about
  // parts and the one about costs. `failedTimeReports` has no such mark and still refuses.
  expect(told(await app.change(9, 'WorkApprovedByCustomer'))).toEqual(['HAS_PENDING_LINES', time]);
  const failure = { kind: 'error', status: 500, text: 'Not now' } as const;
  for (const table of ['Service', 'ServiceOrderHead'] as const)
    app.server.failures.order({ on: app.server.store.table(table).definition.id, times: 'always', failure });
  // Neither failing table is among the needed ones, so the change is still judged. The unchanged
  // refusal shows that the job must go on counting as a plant position while the server cannot
  // deliver its service.
  expect(told(await app.change(9, 'WorkApprovedByCustomer'))).toEqual(['HAS_PENDING_LINES', time]);
  expect(told(await app.change(9, 'Rejected'))).toEqual(['HAS_PENDING_LINES', time]);
});

test('time in the future or of more than a day has to be corrected, and is not offered for approval', async () => {
  const app = await inTheField({ features: { AllowTechToReportEarlierDatesAndTimes: true } });
  const tooLong = 'A time report covers more than one day. Correct it first.';
  const future = 'A time report lies in the future. Correct it first.';
  // Start and finish are hours from now. -25 to 1 is 26 h long and ends in the future, so both
  // lines come; 1 to 2 is short but in the future. Without a finish the report runs until now, 25
  // h. -25 to -1 is exactly 24 h, which is still allowed, so it is offered for approval.
  const cases = [
    [-25, 1, 'WorkCompleted', ['HAS_PENDING_LINES', tooLong, future]],
    [1, 2, 'Rejected', ['HAS_PENDING_LINES', future]],
    [-25, null, 'WorkCompleted', ['HAS_PENDING_LINES', tooLong]],
    [-25, null, 'WorkApprovedByCustomer', expect.arrayContaining([tooLong])],
    [-25, -1, 'WorkCompleted', expect.arrayContaining(['HAS_PENDING_REPORTS'])],
  ] as const;
  for (const [start, finish, status, expected] of cases) {
    // Overwrites the same report for each case. `finish &&` passes null through, which keeps the
    // report open instead of ending it now.
    app.save('ServiceAssignmentReportedTime', {
      PrimaryKey: timeReport(6),
      TimeReportLineType: 32,
      AutoReporting: 1,
      ActualStartDATE: app.device.now + start * HOUR_MS,
      ActualFinishDATE: finish && app.device.now + finish * HOUR_MS,
    });
    expect(told(await app.change(4, status)), `${start} to ${finish}`).toEqual(expected);
  }
  // What runs since yesterday ends when the work did.
  app.save('ServiceAssignmentReportedTime', { PrimaryKey: timeReport(6), ActualFinishDATE: null });
  // The report still starts 25 h ago, from the last case. Measured to the requested date, 20 h
  // ago, it lasts about 5 h and is no longer too long.
  const yesterday = app.requestFor(4, 'WorkCompleted', { date: app.device.now - 20 * HOUR_MS });
  const outcome = await app.during(app.changeStatus(yesterday), 100);
  expect(told(outcome)[0]).toBe('HAS_PENDING_REPORTS');
});

test('without the features that look at it, such time is offered for approval like any other', async () => {
  const app = await inTheField({
    features: { HandlingFutureTimeInterval: false, AllowTechToReportEarlierDatesAndTimes: false },
  });
  app.save('ServiceAssignmentReportedTime', {
    PrimaryKey: timeReport(6),
    TimeReportLineType: 32,
    ActualStartDATE: app.device.now - 25 * HOUR_MS,
    ActualFinishDATE: app.device.now + HOUR_MS,
  });
  // The report is again 26 h long and ends in the future, like the first case of the previous
  // test, but with both features off it leads to the approval question instead of a correction.
  expect(told(await app.change(4, 'WorkCompleted'))[0]).toBe('HAS_PENDING_REPORTS');
});

test('drafts are offered for approval, and the totals below count them', async () => {
  const app = await inTheField();
  // The draft runs from two hours ago to one hour ago, and this hour is the whole travel total
  // expected below.
  app.save('ServiceAssignmentReportedTime', {
    PrimaryKey: timeReport(99),
    ServiceAssignmentID: assignment(4),
    TimeReportLineType: 42,
    Status: 0,
    ActualStartDATE: app.device.now - 2 * HOUR_MS,
    ActualFinishDATE: app.device.now - HOUR_MS,
  });
  const lines = told(await app.change(4, 'WorkCompleted'));
  expect(lines).toContainEqual(expect.stringMatching(/^Travel, start and finish \|.*\| Draft$/));
  expect(lines.slice(-2)).toEqual([
    'Labor on this job, with earlier reports: 1 h',
    'Travel on this job, with earlier reports: 1 h',
  ]);
});

test('a hand-back is only checked, and written unchecked once time is skipped', async () => {
  const app = await inTheField();
  for (const status of ['ToBeReassigned', 'Rejected']) {
    expect(told(await app.change(4, status))[0]).toBe('HAS_PENDING_REPORTS');
  }
  // Job 8 has nothing open, so the hand-back passes its checks. 'admitted' means just that:
  // `changeStatus` returns before writing, and the next line finds nothing waiting.
  expect(told(await app.change(8, 'Rejected'))).toBe('admitted');
  expect(await app.waiting(8)).toEqual([]);
  // A hand-back that is already handed in goes straight to `update` without `checkStatusChange`.
  expect(told(await app.change(6, 'Rejected', true))).toBe('done');
});

test('a job that cannot be read is refused, while checks without an answer let the work be finished', async () => {
  const app = await inTheField();
  // Runs while the server still answers, and its outcome is not looked at; the change of job 4
  // follows once the failures are ordered.
  await app.change(5, 'WorkCompleted');
  app.server.failures.order({
    on: '/REST/',
    times: 'always',
    failure: { kind: 'error', status: 500, text: 'Down' },
  });
  // Without the job's record nothing can be judged. `walk` rejects, and `checkStatusChange` turns
  // that into a refusal with a general text.
  expect(told(await app.change(4, 'WorkCompleted'))).toEqual([
    'HAS_PENDING_LINES',
    'This did not work. Please try again later.',
  ]);
  app.server.failures.clear();
  for (const on of ['/Transaction/', '/GetUnreported', '/ServiceAssignmentReportedTime/'])
    app.server.failures.order({ on, times: 'always', failure: { kind: 'error', status: 500, text: 'Down' } });
  // The record can be read again and just these checks fail. They have to log their failure and go
  // on: one that rejected would make `walk` throw, and the change would be refused.
  expect(told(await app.change(4, 'WorkCompleted'))).toBe('done');
});

test('planned hours that could not be read are not reported as none', async () => {
  const app = await inTheField({
    features: { AdditionalChecksOnWorkCompletionForTimeReports: true },
    settings: { timereportingpriortooperationcompletion: '1' },
  });
  app.fileReport(5);
  const failure = { kind: 'error', status: 500, text: 'Not now' } as const;
  app.server.failures.order({ on: TableIDs.ServiceAssignmentElement, times: 'always', failure });
  // The planned hours are in the failing table, which `labourTime` makes a needed one. Without
  // that rule an unread table would look like a job with no planned hours.
  expect(told(await app.change(5, 'WorkApprovedByCustomer', true))).toEqual([
    'HAS_PENDING_LINES',
    'The work order could not be read. Try again in a moment.',
  ]);
  app.server.failures.clear();
  expect(told(await app.change(5, 'WorkApprovedByCustomer', true))).toBe('done');
  await app.arrived(5);
  const reports = app.server.store.table('ServiceAssignmentReportedTime');
  // `toMatchObject` also compares the array's length, so exactly one report of half an hour may
  // exist: the refused attempt left none behind.
  expect(reports.where({ ServiceAssignmentID: assignment(5) })).toMatchObject([{ LaborRunTimeHrs: 0.5 }]);
});
