/*
 * Saves one report or one inspection for several selected assignments and checks what reaches the
 * local cache and the server. `onAgenda` prepares two jobs on the test server and selects those a
 * test names. The test then validates the selection, which hands the assignments to the form,
 * opens the form, enters values and saves. One write or read is made to fail, so that a second
 * Save has to add just what is missing. The refusals are tested on bare records from `selection`,
 * without a form.
 */
import { atWork } from 'tavrin-common/actions/testing/atWork';
import { TableIDs } from 'tavrin-common/common/constants';
import { assignment, checkTask, element, elementValue, filterGroup, other } from 'tavrin-server/data/keys';
import { expect, test, vi } from 'vitest';
import type { ServiceAssignmentDetail } from './Batch';

const VALUE = 'ServiceAssignmentElementValue';
/** Jobs 4 and 5 are of one order. Here both have no report yet, and two tasks of one result each. */
const JOBS = [4, 5];

async function onAgenda(...selected: number[]) {
  const app = await atWork();
  const { store } = app.server;
  for (const job of JOBS) {
    store.table('ServiceAssignment').save({ PrimaryKey: assignment(job), ServiceReportStatus: 0 });
    // The two identities hold the same letters in another order, which passes as the same check
    // lists.
    store
      .table('ServiceAssignmentElement')
      .save({ PrimaryKey: element(job), InspectionIdentity: job === 4 ? 'AB' : 'BA' });
    store.table('ServiceAssignmentElement').save({
      PrimaryKey: element(900 + job),
      ServiceAssignmentID: assignment(job),
      ElementType: 5,
      Status: 145,
    });
    // The keys are 41 and 42 for job 4, 51 and 52 for job 5. Both values of a job belong to the
    // same check list task, so only their number among equal questions tells which value of job 5
    // answers to which of job 4.
    for (const n of [1, 2])
      store.table(VALUE).save({
        PrimaryKey: elementValue(job * 10 + n),
        ServiceAssignmentElementID: element(900 + job),
        ServiceCheckListTaskID: checkTask(3),
        SequenceNumber: n,
        ReportedValue: '',
      });
  }
  // Notes with text would count as a report, and the selection would be refused with `exists`.
  for (const notes of store.table('ServiceRepairNotebook').all())
    store.table('ServiceRepairNotebook').save({ PrimaryKey: notes.PrimaryKey, Status: 0, TextData: '' });
  const batch = {
    ...(await import('./MultipleSelectionActionCreator')),
    ...(await import('./MultipleSelectionStore')),
    ...(await import('./ServiceReportActionCreator')),
    ...(await import('./InspectionTaskReportActionCreator')),
    ...(await import('./batchForm')),
    ...(await import('tavrin-common/stores/InspectionTaskStore')),
  };
  const { CalendarFilterStore } = await import('../base/state/CalendarFilterStore');
  const { Dispatcher } = await import('../base/dispatch/Dispatcher');
  const { DialogActionCreator } = await import('tavrin-common/actions/DialogActionCreator');
  const { FilterListService } = await import('tavrin-common/services/FilterListService');
  const { Layout: layout, Content } = await app.during(
    FilterListService.getFilterLayoutAndContent(filterGroup(1), {}),
  );
  Dispatcher.dispatch('FETCH_CALENDAR_FILTER_LIST_FOR_ITEM_UPDATE_UPDATE', {
    layout,
    filter: Content ?? null,
    maxChangeStatusList: [],
  });
  // The list has to be in the store before anything is selected, since an assignment without a row
  // is not taken.
  await app.during(vi.waitFor(() => expect(CalendarFilterStore.getFilterList()).toBeDefined()));
  for (const job of selected) batch.MultipleSelectionActionCreator.selectAssignment(assignment(job));

  return {
    ...app,
    selected: () => batch.MultipleSelectionStore.serviceAssignmentDetails,
    ...batch,
    /** The agenda closes, and the form of an assignment opens. */
    async openForm() {
      // Clearing comes after the validation on purpose: the save has to find its assignments in
      // the form's own store, not in the selection.
      batch.MultipleSelectionActionCreator.clearSelection();
      app.resultOf(await app.during(DialogActionCreator.fetchDialog(TableIDs.ServiceAssignment, '2')));
      app.dispatch('INSPECTION_LIST_DISPLAYED', { filterGroupId: filterGroup(6) });
    },
    /** Lets the first write of that record fail. Gives the keys of all records that are written from now on. */
    failOnce(key: string): string[] {
      const [written, write] = [[] as string[], app.LocalCache.upsertEntityAndMergeEntityMap];
      // `delete` is true only the first time, so the first write of the key throws and the next
      // one goes through. A write that throws is not listed.
      const failing = new Set([key]);
      vi.spyOn(app.LocalCache, 'upsertEntityAndMergeEntityMap').mockImplementation(async (change) => {
        if (failing.delete(change.entityId)) throw new Error('The disk is full');
        written.push(change.entityId);
        return write(change);
      });
      return written;
    },
  };
}

test('cards stand in the order of their selection, and one without a row cannot be selected', async () => {
  // Job 4 is chosen first, once more after 5, and then again with an address. It ends up behind 5
  // and stands there once; 99 has no row and is left out.
  const { MultipleSelectionStore, MultipleSelectionActionCreator } = await onAgenda(4, 5, 99, 4);
  MultipleSelectionActionCreator.selectAssignment(assignment(4), 'Dock Road 18');
  expect(MultipleSelectionStore.serviceAssignmentDetails).toMatchObject([
    { ServiceAssignmentID: assignment(5), OrderNumber: '0004000104', ServiceAssignmentElementID: element(5) },
    { ServiceAssignmentID: assignment(4), addressValue: 'Dock Road 18' },
  ]);
});

const plain = {
  ServiceAssignmentID: assignment(4),
  ServiceOrderHeadID: 'O',
  OrderNumber: '1',
  AssignmentNumber: 10,
  InspectionIdentity: 'AB',
};
/**
 * The unchanged `plain` record comes first, so each override describes a further assignment that
 * is compared with it.
 */
const selection = (...others: object[]) =>
  [{}, ...others].map((own) => ({ ...plain, ...own }) as ServiceAssignmentDetail);
const notAllowed = { reason: 'not allowed' };

// An empty selection and one of two orders are not allowed, and the second holds even where a text
// exists. Notebook status 40, the text "NULL" and report status 2 do not count as a report. In the
// last case report status "5", notebook status 20 and a real text each do: three of the four
// assignments are named, and one without an order number is named by its assignment number alone.
test.each([
  [[], notAllowed],
  [selection({ RepairNotebookStatus: 40, TextData: 'NULL', ServiceReportStatus: 2 }), undefined],
  [selection({ TextData: 'Done' }, { ServiceOrderHeadID: 'P' }), notAllowed],
  [
    selection(
      { ServiceReportStatus: '5' },
      { RepairNotebookStatus: 20, OrderNumber: null },
      { TextData: 'Done', AssignmentNumber: 20 },
    ),
    { reason: 'exists', assignments: ['1-10', '10', '1-20'] },
  ],
])('one report for selection %#', async (assignments, refusal) => {
  const { ServiceReportAPI } = await import('./ServiceReportAPI');
  expect(ServiceReportAPI.validateAssignmentsForServiceReport(assignments)).toEqual(refusal);
});

test('a report that fails for one assignment is saved for the others, and a second Save brings it to the server too', async () => {
  const app = await onAgenda(4, 5);
  app.dispatch('FIELD_SERVICE_SETTINGS_RECEIVED', { seviceerrorreport: 'true' });
  const save = () => app.during(app.ServiceReportActionCreator.saveMultipleServiceReport(filterGroup(1)));
  // Before the validation the form has no assignments, which is checked first. After it they are
  // there, and only the dialog is missing.
  expect(await save()).toMatchObject({ error: { message: 'Invalid Parameters' } });
  expect(app.ServiceReportActionCreator.validateMultipleSelection(app.selected())).toBeUndefined();
  expect(await save()).toMatchObject({ error: { message: 'No dialog found.' } });

  await app.openForm();
  app.DetailStore.updateDeltaEntityValueMap('ServiceRepairNotebook.TextData', 'Burner cleaned');
  const written = app.failOnce(assignment(5));
  const first = await save();
  expect(!first.ok && app.failedUpdatesOf(first.error)).toEqual(['0004000104-20']);
  expect((await save()).ok).toBe(true);
  // Job 4 is listed once although Save ran twice: its entries had not changed, so the second run
  // skipped it. Job 5 is listed for its second attempt only.
  expect(written).toEqual(JOBS.map(assignment));

  // Two minutes on the device's clock let the cached changes go to the server.
  await app.device.advance(120_000);
  const notes = app.server.store
    .table('ServiceRepairNotebook')
    .all()
    .filter(({ TextData }) => TextData);
  expect(notes.map(({ ServiceAssignmentID }) => ServiceAssignmentID).sort()).toEqual(JOBS.map(assignment));
});

test('a job whose notes cannot be read is named, and gets no second notebook', async () => {
  const app = await onAgenda(4, 5);
  app.dispatch('FIELD_SERVICE_SETTINGS_RECEIVED', { seviceerrorreport: 'true' });
  const notebooks = app.server.store.table('ServiceRepairNotebook');
  const ofJob = () => notebooks.where({ ServiceAssignmentID: assignment(5) });
  // Job 5 needs a notebook of its own here, as a second one could not be told from a rightful
  // first one otherwise.
  if (!ofJob().length) notebooks.save({ PrimaryKey: other(7005), ServiceAssignmentID: assignment(5) });
  app.ServiceReportActionCreator.validateMultipleSelection(app.selected());
  await app.openForm();
  app.DetailStore.updateDeltaEntityValueMap('ServiceRepairNotebook.TextData', 'Burner cleaned');
  const failure = { kind: 'error', status: 500, text: 'Not now' } as const;
  app.server.failures.order({ on: TableIDs.ServiceRepairNotebook, record: assignment(5), failure });
  const save = () => app.during(app.ServiceReportActionCreator.saveMultipleServiceReport(filterGroup(1)));
  const first = await save();
  expect(!first.ok && app.failedUpdatesOf(first.error)).toEqual(['0004000104-20']);
  expect((await save()).ok).toBe(true);
  await app.device.advance(120_000);
  // The array has to match in length too, so a second notebook would fail this even if the text
  // were right.
  expect(ofJob()).toMatchObject([{ TextData: 'Burner cleaned' }]);
});

test('inspection at once needs the same check lists, a released order and nothing reported', async () => {
  const { during, server, LocalCache } = await onAgenda();
  const { InspectionTaskAPI } = await import('./InspectionTaskAPI');
  const { DownloadedSALocalStorage } = await import('tavrin-common/common/storage/DownloadedSALocalStorage');
  const { ZelkUtils } = await import('tavrin-common/common/device/ZelkUtils');
  const answer = (other: object = {}) =>
    during(InspectionTaskAPI.validateAssignmentsForInspectionTasks(selection(other)));
  expect(await answer({ InspectionIdentity: 'BA', InternalStatus: '20' })).toBeUndefined();
  // The comparison is strict about blanks: "AB " is not "AB". A missing identity and the internal
  // status 10 are refused as well.
  for (const other of [{ InspectionIdentity: 'AB ' }, { InspectionIdentity: null }, { InternalStatus: 10 }])
    expect(await answer(other)).toEqual(notAllowed);
  server.store.table(VALUE).save({ PrimaryKey: elementValue(41), ReportedValue: '1' });
  expect(await answer()).toMatchObject({ reason: 'exists' });

  // Without the server an assignment can be checked only if it was downloaded. The answer then
  // comes from the device: the result that value 41 has on the server is not seen, and only the
  // cached one of value 42 makes it `exists`.
  vi.spyOn(ZelkUtils, 'isServerUsable').mockReturnValue(false);
  expect(await answer()).toEqual(notAllowed);
  DownloadedSALocalStorage.add(assignment(4));
  expect(await answer()).toBeUndefined();
  await LocalCache.upsertEntityAndMergeEntityMap({
    entityId: elementValue(42),
    entityName: VALUE,
    entityMap: { [VALUE]: { ReportedValue: '2' } },
    childFilterParams: { P0: assignment(4) },
  });
  expect(await answer()).toMatchObject({ reason: 'exists' });
});

test('each task of a further assignment gets its own value in its own element, and the values stay until all are saved', async () => {
  const app = await onAgenda(4, 5);
  // The safety check is reported before the work.
  for (const job of JOBS) {
    // The result "0" is a filled string and so counts as reported. Both jobs would be left out if
    // the tasks of the safety check were not excepted.
    const ofSafety = {
      PrimaryKey: element(950 + job),
      ServiceAssignmentID: assignment(job),
      ElementType: 5,
      InspectionIdentity: 'Safety check',
    };
    app.server.store.table('ServiceAssignmentElement').save(ofSafety);
    app.server.store.table(VALUE).save({
      PrimaryKey: elementValue(job * 10 + 9),
      ServiceAssignmentElementID: ofSafety.PrimaryKey,
      ServiceCheckListTaskID: checkTask(1),
      ReportedValue: '0',
    });
  }
  const { validateMultipleSelection, saveMultipleInspectionTask } = app.InspectionTaskReportActionCreator;
  // The second call finds the first one still at work and is turned away at once.
  expect(
    await app.during(
      Promise.all([validateMultipleSelection(app.selected()), validateMultipleSelection(app.selected())]),
    ),
  ).toEqual([undefined, 'running']);
  await app.openForm();
  // Value 42 is entered as "2.5" before 41 as "1.5", so the values must be matched by question,
  // not by the order of entry.
  for (const n of [2, 1]) {
    const place = {
      primaryKey: elementValue(40 + n),
      serviceAssignmentElementID: element(904),
      resultIdentity: 'BAR',
      sequenceNumber: n,
    };
    app.dispatch('ON_INSPECTION_ITEM_CHANGED', { ...place, reportValue: `${n}.5` });
  }
  const written = app.failOnce(elementValue(51));
  expect(await app.during(saveMultipleInspectionTask())).toMatchObject({
    error: { message: 'Failed to update inspection report.' },
  });
  expect((await app.during(saveMultipleInspectionTask())).ok).toBe(true);
  // The first Save writes 42, 41 and 52 and fails on 51, which the second Save adds alone. A
  // failure must therefore not stop the writes after it, and what is written must not be written
  // again.
  expect(written).toEqual([42, 41, 52, 51].map(elementValue));
  expect(app.InspectionTaskStore.getChangedInspectionItems()).toEqual({});

  const saved = await app.LocalCache.getInspectionTasks(assignment(5));
  // Value 51 gets "1.5" and 52 gets "2.5", each with the key, sequence and element 905 of job 5,
  // although they were entered in element 904. The two entries are also all there are: the safety
  // check's value 59 is not touched.
  expect(saved.toSorted((one, other) => one.entityId.localeCompare(other.entityId))).toMatchObject(
    [1, 2].map((n) => ({
      status: 'CACHED',
      entityMap: {
        [VALUE]: {
          PrimaryKey: elementValue(50 + n),
          ReportedValue: `${n}.5`,
          SequenceNumber: n,
          ServiceAssignmentElementID: element(905),
        },
      },
    })),
  );
});
