// The assignment's own record: service report, order number, inspection values, new work.
import { RowLinks, TableIDs } from 'tavrin-common/common/constants';
import { base64 } from 'tavrin-common/core/codec/base64';
import {
  account,
  elementValue,
  equipment,
  filterGroup,
  order,
  request,
  service,
} from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { type InDetail, inDetail, LISTS } from '../testing/inDetail';

const NOTEBOOK = 'ServiceRepairNotebook';
/**
 * Gives the decoded text of each notebook that the server holds for the open job. The tests
 * compare the whole array, so a second notebook for the same job fails them as surely as a wrong
 * text.
 */
const notesOnServer = (app: InDetail) =>
  app
    .onServer(NOTEBOOK)
    .where({ ServiceAssignmentID: app.id })
    .map(({ TextData }) => base64.decode(String(TextData)));
/**
 * Notes are held in base64 in the form, and `notesOnServer` decodes them again, so both must keep
 * the same codec.
 */
const write = (app: InDetail, notes: string) => app.type(NOTEBOOK, { TextData: base64.encode(notes) });

// Each pair names how the first notes are saved and then how the changed ones are. With 'save' the
// change waits on the device for a sync point; with 'upload' it is queued at once.
test.each([
  ['save', 'save'],
  ['save', 'upload'],
  ['upload', 'upload'],
] as const)('the first notes of a job stay one notebook, by %s and %s', async (road, then) => {
  const app = await inDetail(2);
  await app.load({ hasNotebookField: true });
  write(app, 'Seal changed.');
  expect(app.DetailStore.isEntitiesChanged()).toBe(true);
  app.type('ServiceAssignment', { EquipmentReadyDATE: app.device.now - 60_000 });
  // Both calls start before either is awaited, like a double tap. `saveAlone` lets one run and
  // gives 'stopped' for the other without a message, hence the empty `told`. Sorting makes the
  // check independent of which of the two was let through.
  expect([(await Promise.all([app[road](), app[road]()])).sort(), app.told]).toEqual([
    ['saved', 'stopped'],
    [],
  ]);
  // `prepareAssignment` raises the report's status and marks the notebook together, and only where
  // there is text and the report is still below draft. The notebook's 20 is `NOTES_TO_SEND`.
  expect(app.record()).toMatchObject({
    isEditMode: false,
    changes: {},
    loaded: { ServiceAssignment: { ServiceReportStatus: 5 }, [NOTEBOOK]: { Status: 20 } },
  });

  // Moves the device's clock on by two minutes, so that what either road left behind has reached
  // the server before it is read.
  await app.device.advance(120_000);
  expect(notesOnServer(app)).toEqual(['Seal changed.']);

  // After a save the form has not heard of the key that the sync point gave the notebook.
  write(app, 'Seal and filter changed.');
  // The form's notebook still has no key here. `linkAssignment` therefore sends its key and job as
  // undefined instead of empty, and the stored notebook is changed. Were it sent as new, the array
  // below would hold two texts.
  expect(await app[then]()).toBe('saved');
  await app.sync();
  expect(notesOnServer(app)).toEqual(['Seal and filter changed.']);
  expect(app.told).toEqual([]);
});

test.each(['save', 'upload'] as const)(
  'by %s, notes that are deleted go at the office too, and a form without a change files no report',
  async (road) => {
    const app = await inDetail(2);
    await app.load({ hasNotebookField: true });
    // Without a change the save still ends as 'saved', but nothing may be stored on the device for
    // the job.
    expect([await app[road](), await app.stored(app.id)]).toEqual(['saved', null]);
    write(app, 'Wrong job.');
    app.type('ServiceAssignment', { EquipmentReadyDATE: app.device.now - 60_000 });
    expect([await app[road](), app.told]).toEqual(['saved', []]);
    await app.sync();
    expect(notesOnServer(app)).toEqual(['Wrong job.']);
    // Removing the text is a change too, and must replace what the server has. The notebook itself
    // stays, so one entry is still expected at the end.
    write(app, '');
    await app[road]();
    await app.sync();
    expect(notesOnServer(app)).toEqual(['']);
  },
);

test("a report that waits is not lost to the customer's order number", async () => {
  const app = await inDetail(2, {
    features: { UpdateCustomerOrderNumberForDispatchedWO: true },
    settings: { seviceerrorreport: 'false' },
  });
  write(app, 'Seal changed.');
  await app.save();
  // The report saved above still waits on the device. This column makes `changesOrder` true, so
  // the upload is linked to 'ServiceOrderHead' and the report to `REPORT_LINK`. Both must arrive,
  // neither in place of the other.
  app.type('ServiceOrderHead', { CustomerOrderNumber: 'PO-77' });
  const orderId = String(app.record().loaded.ServiceOrderHead?.PrimaryKey);
  expect([await app.upload(), app.toasts]).toEqual([
    'saved',
    ['Sending...', expect.stringContaining('Sent')],
  ]);
  await app.sync();
  expect(notesOnServer(app)).toEqual(['Seal changed.']);
  expect(app.onServer('ServiceOrderHead').get(orderId)).toMatchObject({ CustomerOrderNumber: 'PO-77' });
});

test("an address of the order is not sent as the customer's order number", async () => {
  const app = await inDetail(2, { features: { UpdateCustomerOrderNumberForDispatchedWO: true } });
  write(app, 'Seal changed.');
  // The column is 'ServiceOrderHeadAddress.Phone'. `isOfOrder` looks for the prefix
  // 'ServiceOrderHead.' with its dot, so this one does not match and the change goes with the
  // report. Without the dot it would count as the order's.
  app.type('ServiceOrderHeadAddress', { Phone: '555 0112' });
  expect(await app.upload()).toBe('saved');
  await app.sync();
  expect(app.posts.filter(({ address }) => address.includes('CustomerOrderNumber'))).toEqual([]);
  expect(notesOnServer(app)).toEqual(['Seal changed.']);
});

test('an order number that waits is not lost to a report for several jobs', async () => {
  const app = await inDetail(2, { features: { UpdateCustomerOrderNumberForDispatchedWO: true } });
  const { ServiceReportAPI } = await import('../../selection/ServiceReportAPI');
  const orderId = String(app.record().loaded.ServiceOrderHead?.PrimaryKey);
  app.type('ServiceOrderHead', { CustomerOrderNumber: 'PO-78' });
  expect(await app.save()).toBe('saved');
  const job = { ServiceAssignmentID: app.id } as Parameters<typeof ServiceReportAPI.saveServiceReport>[0];
  const entered = { ServiceAssignment: { ServiceActionText: 'Sealed' } };
  const dialog = app.DetailStore.getDialog();
  // The guard is for the type. If there were no dialog, the report would not be saved and the last
  // expectation would miss its `ServiceActionText`.
  if (dialog) await app.during(ServiceReportAPI.saveServiceReport(job, entered, dialog, 'LIST'));
  await app.sync();
  expect(app.onServer('ServiceOrderHead').get(orderId)).toMatchObject({ CustomerOrderNumber: 'PO-78' });
  expect(app.onServer('ServiceAssignment').get(app.id)).toMatchObject(entered.ServiceAssignment);
});

test('inspection values are saved unless one is blank or wrong, and the job stays open', async () => {
  const app = await inDetail(3);
  const { layout } = await app.list(LISTS.tasks);
  app.dispatch('INSPECTION_LIST_DISPLAYED', { filterGroupId: layout.FilterGroupID });
  await app.load({ list: 'inspection' });
  // Enters a value at the same place each time and saves. The error is handed in ready-made, so
  // this tests what the save does with an error, not how a value is judged.
  const enter = (reportValue: string, error?: object) => {
    const place = {
      primaryKey: elementValue(301),
      serviceAssignmentElementID: '',
      resultIdentity: 'BAR',
      sequenceNumber: 10,
    };
    app.dispatch('ON_INSPECTION_ITEM_CHANGED', { ...place, reportValue, error });
    return app.save();
  };
  // The awaits run from left to right, so each save sees only the latest entry. The third call
  // passes no error, which must clear the one that came with 2.55.
  expect([
    await enter('  '),
    await enter('2.55', { message: 'Too many decimals.' }),
    await enter('2.5'),
  ]).toEqual(['stopped', 'stopped', 'saved']);
  // Two messages for three saves: the blank value and the wrong one are each explained, the good
  // one passes silently.
  expect(app.told).toEqual([expect.stringContaining('star'), 'Pressure at the inlet: Too many decimals.']);
  expect([app.route().primaryKey, app.DetailStore.isEditMode()]).toEqual([app.id, false]);
  await app.sync();
  expect(app.onServer('ServiceAssignmentElementValue').get(elementValue(301))).toMatchObject({
    ReportedValue: '2.5',
  });
});

const NEW_ORDER = { EquipmentID: equipment(1), ServiceID: service(1), Description: 'Leaks again' };
/**
 * Creates an order through the form, waits until it has been sent, and returns the key of its job.
 */
async function newOrder(app: InDetail): Promise<string> {
  app.goToDetail(
    {
      mainTableId: TableIDs.ServiceAssignment,
      filterGroupId: filterGroup(1),
      rowLink: RowLinks.createWorkOrder,
    },
    'list',
  );
  await app.load();
  app.type('ServiceOrderHead', { AccountID: account(1) });
  // Planned from one hour ahead to two hours ahead of the device's clock: 3,600,000 and 7,200,000
  // milliseconds.
  app.type('ServiceAssignment', {
    ...NEW_ORDER,
    AssignmentPlannedStartDATE: app.device.now + 3_600_000,
    AssignmentPlannedFinishDATE: app.device.now + 7_200_000,
  });
  // The form has the new job's key before anything is sent, so it is read here and not from the
  // server's answer.
  const key = String(app.record().current.ServiceAssignment?.PrimaryKey);
  expect([await app.upload(), app.told]).toEqual(['saved', []]);
  await app.device.advance(120_000);
  return key;
}
/**
 * Finds jobs by their description, because an order that is made anew gets a job with another key.
 */
const made = (app: InDetail) =>
  app.onServer('ServiceAssignment').where({ Description: NEW_ORDER.Description });

test.each([
  ['equipment', { EquipmentID: equipment(2) }],
  ['service', { ServiceID: service(2) }],
])(
  'a refused order with %s is made anew with all else that was entered, and only then cancelled',
  async (what, corrected) => {
    const app = await inDetail(2);
    const { ViewTransactionActionCreator } = await import(
      'tavrin-common/actions/ViewTransactionActionCreator'
    );
    const primaryKey = await newOrder(app);
    // The server is asked with the key in capitals, here and in the request below, while the
    // form's own key is used as it stands for the route.
    const [{ PrimaryKey: ElementID = '' } = {}] = app
      .onServer('ServiceAssignmentElement')
      .where({ ServiceAssignmentID: primaryKey.toUpperCase() });
    const refused = {
      PrimaryKey: request(90),
      TransactionType: 9,
      TableID: TableIDs.ServiceOrderHead,
      Key: order(1),
      RequestStatus: 4,
    };
    // The order itself went through, so its refusal is written straight into the server's table.
    // Its key is the `orrexRequestTableId` of the route, which ties the opened form to this
    // request.
    app
      .onServer('ORREXRequestTable')
      .save({ ...refused, ServiceAssignmentID: primaryKey.toUpperCase(), ElementID });
    const transaction = { isFromTransaction: true, orrexRequestTableId: request(90), transactionType: 9 };
    app.goToDetail(
      {
        mainTableId: TableIDs.ServiceAssignment,
        filterGroupId: 'LOG',
        rowLink: RowLinks.createWorkOrder,
        primaryKey,
        ...transaction,
      },
      'list',
    );
    await app.load();
    app.type('ServiceAssignment', corrected);

    // The answers to the two questions to come: the first no must end the save as 'stopped', the
    // yes after it as 'leave'.
    app.answers.push(false, true);
    for (const end of ['stopped', 'leave']) {
      // The transaction's action is started again before each upload, since the first attempt
      // ended without doing anything.
      expect(ViewTransactionActionCreator.executeTransactionAction('9')).toBe(
        'PROCESS_RECREATE_ASSIGNMENT_EDIT_TRANSACTION',
      );
      expect([await app.upload(), app.told]).toEqual([end, []]);
    }
    await app.device.advance(120_000);
    expect(app.asked.map(({ message }) => message)).toEqual(Array(2).fill(expect.stringContaining(what)));
    // Exactly two jobs: the refused one as it was, and the new one with the correction laid over
    // the same entries. A third would mean that the attempt answered with no had made one as well.
    expect(made(app)).toMatchObject([NEW_ORDER, { ...NEW_ORDER, ...corrected }]);
    expect(app.onServer('ORREXRequestTable').get(request(90))).toMatchObject({ RequestStatus: 6 });
  },
);

test('a further operation joins the order of the open job', async () => {
  const app = await inDetail(4);
  // Read before the creation form opens, because `record()` then gives the new operation instead
  // of the open job.
  const { ServiceOrderHeadID } = app.record().loaded.ServiceAssignment ?? {};
  app.createAssignment(app.route());
  await app.load();
  app.type('ServiceAssignment', { Description: NEW_ORDER.Description });
  expect([await app.upload(), app.told, app.toasts]).toEqual([
    'saved',
    [],
    [expect.stringContaining('The new job is in your agenda')],
  ]);
  // After the upload the detail is back on the job it started from, not on the new one.
  expect([app.route().primaryKey, app.DetailDataStore.getData().primaryKey]).toEqual([app.id, app.id]);
  await app.device.advance(120_000);
  expect(made(app)).toMatchObject([{ ServiceOrderHeadID }]);
  // The new operation starts from the open job's records, and `removeServiceRepairNotebook`
  // empties the notebook's key and text. The open job must still have its one notebook.
  expect(notesOnServer(app)).toHaveLength(1);
});
