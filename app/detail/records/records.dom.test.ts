// The way from record to record, and the panel and notices of the assignment.
import { TableIDs } from 'tavrin-common/common/constants';
import { assignment, element, equipment, filterGroup, line } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import type { SignatureKind } from '../../documents/signatureRecords';
import { afterDispatches, inDetail, LISTS } from '../testing/inDetail';

test('back from a row, a new record or a link, the job has its row and its parameters again', async () => {
  const app = await inDetail(3);
  // Route, row and parameters are compared together, since opening a record changes all three and
  // a way back that restores only some of them must fail.
  const state = () => [app.route(), app.DetailDataStore.getData(), app.ParamLocalStorage.getAllParams()];
  const ofJob = state();
  const { layout, rowOf } = await app.list(LISTS.material);
  const tap = () => app.openChildRecord(app.route(), layout, rowOf(line(301)));

  // Both taps start before either has ended. The second must be swallowed: with two rows on the
  // stack, the single leaveDetail below would not bring the job's own row back.
  await app.during(Promise.all([tap(), tap()]));
  expect(app.route()).toMatchObject({
    mainTableId: TableIDs.ServiceLine,
    rowLink: 'Material',
    primaryKey: line(301),
  });
  expect(app.LeftPanelStore.getLayout()).toBeUndefined();
  await app.load();
  // An unsaved entry, so that leaving shows that it closes the record without opening a dialog.
  app.type('ServiceLine', { UsedQty: 1 });
  app.leaveDetail();
  expect([state(), app.DetailStore.getDialog()]).toEqual([ofJob, null]);

  await app.load();
  await app.during(app.addItem(app.route(), layout));
  expect(app.LeftPanelStore.getServiceAssignmentElementId()).toBe(element(3));
  await app.load();
  // What a new form is filled with does not count as an edit.
  expect(app.record().changes).toEqual({});
  app.leaveDetail();
  // A new record puts no row on the stack, so leaving must not take one off either, or the job
  // would lose its own.
  expect(state()).toEqual(ofJob);

  await app.during(app.openLinkedRecord(TableIDs.Equipment, equipment(2)));
  // The key of the linked equipment goes into P2, while P0 still names the job.
  expect(app.ParamLocalStorage.getAllParams()).toMatchObject({ P0: app.id, P2: equipment(2) });
  app.leaveDetail();
  expect(state()).toEqual(ofJob);
});

test('a step that the way back has overtaken opens and says nothing, and leaves no row behind', async () => {
  const app = await inDetail(3);
  const { layout, rowOf } = await app.list(LISTS.material);
  const costs = await app.list(LISTS.costs);
  const from = app.route();
  // The costs list is tried besides material because adding a cost passes a further check, whose
  // refusal must stay unsaid as well once the job is left.
  const steps = [
    () => app.openChildRecord(from, layout, rowOf(line(301))),
    () => app.addItem(from, layout),
    () => app.addItem(from, costs.layout),
    () => app.openLinkedRecord(TableIDs.Equipment, equipment(2)),
  ];
  for (const step of steps) {
    // Not awaited: the step has begun, and the job is left while it is still under way.
    const late = step();
    app.leaveDetail();
    await app.during<unknown>(late);
    // The path is still the start page, and the row data is the temporary one again, so the late
    // step has neither navigated nor kept its row.
    expect([app.RouterAPI.history.location.pathname, app.DetailDataStore.getData().isTempData]).toEqual([
      '/',
      true,
    ]);
    // The round has closed the job, so the next step needs it open again.
    await app.openJob();
  }
  // Checked once after the loop, so it covers all four steps.
  expect(app.told).toEqual([]);
});

test("a second job, somebody else's job, a cost without an agreement and a table without a form do not open", async () => {
  const app = await inDetail(8);
  const here = app.route();
  const [agenda, costs] = [await app.list(LISTS.agenda), await app.list(LISTS.costs)];
  await app.during(app.openChildRecord(here, agenda.layout, agenda.rowOf(assignment(2))));
  // Without the stored summary no job counts as open, so the next tap gets past that check and
  // reaches the one for the employee.
  app.LeftPanelLocalStorage.clearStorage();
  // An empty row gives no employee number, and a job without one is refused like somebody else's.
  await app.during(app.openChildRecord(here, agenda.layout, { PrimaryKey: assignment(2), Row: [] }));
  await app.during(app.addItem(here, costs.layout));
  // Only the table is swapped. The form is asked for before costs are checked, so the answer is
  // the missing access and not the refusal of costs.
  await app.during(app.addItem(here, { ...costs.layout, MainTableID: filterGroup(999) }));
  expect(app.told).toEqual([
    expect.stringContaining(''),
    'This job belongs to another technician.',
    expect.stringContaining('takes no costs'),
    'You have no access here. Ask your administrator.',
  ]);
  expect(app.route()).toEqual(here);
});

// The device holds 145 in both cases. With the feature off it stays 145; with it on, the 190 from
// the server replaces it.
test.each([
  [false, 145],
  [true, 190],
])(
  "the device's last status stands in the summary; the server's approval wins: %s",
  async (SyncCompletedStatusFromK8, status) => {
    const app = await inDetail(6, { features: { SyncCompletedStatusFromK8 } });
    const { UserLocalStorage } = await import('tavrin-common/common/storage/UserLocalStorage');
    await app.LocalCache.saveServiceAssignmentTime(
      'T',
      app.id,
      element(6),
      UserLocalStorage.getCrmUserId() ?? '',
      145,
      '2024-01-01 08:00:00',
    );
    // The id is passed in lower case, so the summary has to be found whatever the case of the key.
    const read = app.LeftPanelActionCreator.fetchChildFilterLayoutAndContentWithEntityId(
      filterGroup(1),
      app.ParamLocalStorage.getAllParams(),
      app.id.toLowerCase(),
    );
    await app.during(read);
    expect(app.record().summary).toMatchObject({
      statusInNumeric: status,
      workOrderNo: '0004000105',
      ServiceAssignment_EquipmentID: equipment(1),
    });
    app.LeftPanelActionCreator.setSelectedMode(3);
    // The panel now points at the equipment, with the same key that the summary holds.
    expect(app.LeftPanelStore.getLeftPanelSelectedIdAndTableId()).toEqual({
      primaryKey: equipment(1),
      mainTableId: TableIDs.Equipment,
    });
  },
);

test('the row of a job that was left does not become the summary of the next', async () => {
  const app = await inDetail(3);
  // Left running on purpose: the answer for job 3 arrives when job 2 is already on the screen.
  const late = app.LeftPanelActionCreator.fetchChildFilterLayoutAndContentWithEntityId(
    filterGroup(1),
    app.ParamLocalStorage.getAllParams(),
    app.id,
  );
  app.goToDetail({ mainTableId: TableIDs.ServiceAssignment, primaryKey: assignment(2) }, 'list');
  // The read itself succeeds; its row is merely not taken over.
  expect(await app.during(late)).toMatchObject({ ok: true });
  // Without this wait the empty summary could just mean that the dispatch had not come yet.
  await afterDispatches();
  expect([app.LeftPanelLocalStorage.serviceAssignmentData.get(), app.LeftPanelStore.getLayout()]).toEqual([
    null,
    undefined,
  ]);
});

test('deleting one signature leaves the other, and the next job has neither', async () => {
  const app = await inDetail(4);
  const { Dispatcher } = await import('../../base/dispatch/Dispatcher');
  const signed = async () => {
    await afterDispatches();
    return (['customer', 'technician'] as const).map((kind) => app.ChildDetailStore.hasSigned(kind));
  };
  const of = (kind: SignatureKind, guvIdentifier: string) =>
    ({ kind, guvIdentifier, signee: '', date: 1, comment: '', standing: 'arrived', reason: '' }) as const;
  Dispatcher.dispatch('ASSIGNMENT_SIGNATURES_FOUND', {
    assignmentId: app.id,
    signatures: [of('customer', 'C'), of('technician', 'T')],
  });
  expect(await signed()).toEqual([true, true]);
  // The deletion names only the identifier, not the kind, so the store has to find out itself that
  // C was the customer's.
  Dispatcher.dispatch('DELETE_SIGNATURE_DONE', { guvIdentifier: 'C' });
  expect([await signed(), app.ChildDetailStore.getIsMainCustGuvIdentifierDeleted()]).toEqual([
    [false, true],
    true,
  ]);
  await app.openJob(assignment(5));
  // The technician's signature was still there before the switch, so two times false shows that
  // opening another job empties the store.
  expect(await signed()).toEqual([false, false]);
});

test('a cancellation comes before a new version', async () => {
  const app = await inDetail(12, { settings: { seviceerrorreport: 'false' } });
  const { confirmNotice, findNotice } = await import('../notices/assignmentNotices');
  const { loaded } = app.record();
  expect(await findNotice(loaded)).toMatchObject({
    kind: 'newVersion',
    of: 'element',
    id: element(12),
    assignmentId: app.id,
  });
  // A copy of the same record with only the status changed. The new version is still there, so
  // both notices apply and the cancellation must win.
  const cancelled = await findNotice({
    ...loaded,
    ServiceAssignment: { ...loaded.ServiceAssignment, Status: '98' },
  });
  expect(cancelled).toMatchObject({
    kind: 'cancelled',
    of: 'assignment',
    text: expect.stringContaining('taken this job back: 0004000111'),
  });

  // A saved change gives the cache something that confirming the cancellation could wrongly
  // remove.
  app.type('ServiceAssignment', { ServiceActionText: 'Sealed' });
  await app.save();
  if (cancelled) await app.during(confirmNotice(cancelled));
  expect(await app.stored(app.id)).not.toBeNull(); // the technician is asked about the report
});

test('a new version is told once, also without a network, and a further one again', async () => {
  const app = await inDetail(12);
  const { confirmNotice, findNotice } = await import('../notices/assignmentNotices');
  const { loaded } = app.record();
  // The notice is found and confirmed without a connection, so the device alone must remember that
  // it was told.
  app.device.setConnection('none');
  const notice = await findNotice(loaded);
  expect(notice?.kind).toBe('newVersion');
  if (notice) await app.during(confirmNotice(notice));
  expect(await findNotice(loaded)).toBeUndefined();
  app.device.setConnection('wifi');
  // Gives the device a minute with a network, after which the confirmed notice must not come back.
  await app.device.advance(60_000);
  expect(await findNotice(loaded)).toBeUndefined();
  app.server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(12), NewVersion: 1 });
  // The same loaded record is passed each time, yet the answers differ, so the notice cannot rest
  // on that record alone.
  expect((await findNotice(loaded))?.kind).toBe('newVersion');
});

test('a new version says when it starts, but not with a day that the technician has only asked for', async () => {
  const app = await inDetail(12);
  const { findNotice } = await import('../notices/assignmentNotices');
  const noticeText = async () => (await findNotice(app.record().loaded))?.text;
  expect(await noticeText()).toMatch(/Planned start: .+ 3:30 PM/);
  // The wish is a second cached entry of the job, with its own id but the job's key and queue, and
  // a planned start in 2030.
  await app.LocalCache.upsertEntityAndMergeEntityMap({
    ...{ entityId: `${app.id}_1`, entityName: 'ServiceAssignment', queueId: app.id, filterGroupId: 'LIST' },
    ...{ status: 'CACHED', childFilterParams: { P0: app.id } },
    entityMap: {
      ServiceAssignment: { PrimaryKey: app.id, AssignmentPlannedStartDATE: '2030-05-09T08:00:00Z' },
    },
  });
  // The planned start is dropped altogether: neither the earlier time nor the day asked for is
  // shown.
  expect(await noticeText()).not.toContain('Planned start');
});
