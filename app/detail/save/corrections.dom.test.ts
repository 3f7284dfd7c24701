// Records whose request the back office has refused, corrected in the form that the transaction manager or a list opens.
import { RowLinks, TableIDs, TransactionType } from 'tavrin-common/common/constants';
import { base64 } from 'tavrin-common/core/codec/base64';
import { line, request } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { type InDetail, inDetail, LISTS } from '../testing/inDetail';

const NOTES = 'ServiceRepairNotebook';
/**
 * Notes are stored as base64, so they are decoded before a test compares them. The result is a
 * list: a second notebook for the same job would show up as an extra entry.
 */
const notesOnServer = (app: InDetail) =>
  app
    .onServer(NOTES)
    .where({ ServiceAssignmentID: app.id })
    .map(({ TextData }) => base64.decode(String(TextData)));
/**
 * Gives undefined when the request is no longer in the table, so `not.toBe(4)` holds for a request
 * that has gone as well as for one whose status has changed.
 */
const statusOf = (app: InDetail, id: string) => app.onServer('ORREXRequestTable').get(id)?.RequestStatus;

/**
 * The kinds whose request is about another table than the job's own. For a kind that is missing
 * here, `refuse` takes ServiceAssignment.
 */
const TABLES: Partial<Record<keyof typeof TransactionType, keyof typeof TableIDs>> = {
  UpdateMCO: 'ServiceOrderHead',
  UpdateServiceRepairNotebook: NOTES,
};

/** Opens the job's own record from the transaction manager. Without an id its change never left the device. */
async function openFromLog(
  app: InDetail,
  kind: keyof typeof TransactionType,
  orrexRequestTableId: string | undefined,
  rowLink?: string,
) {
  const transactionType = Number(TransactionType[kind].Value);
  const { elementId } = app.route();
  // The main table is ServiceAssignment whatever the kind is, because the order number, the report
  // and the notes are all edited in the job's record. The kind travels only as `transactionType`.
  app.goToDetail(
    {
      ...{ mainTableId: TableIDs.ServiceAssignment, filterGroupId: 'LOG', rowLink, primaryKey: app.id },
      ...{ elementId, isFromTransaction: true, orrexRequestTableId, transactionType },
    },
    'list',
  );
  await app.load({ hasNotebookField: true });
}

/** Lets the back office refuse a request about the open job's own record. */
function refuse(app: InDetail, kind: keyof typeof TransactionType): void {
  const transactionType = Number(TransactionType[kind].Value);
  // The key is the job's id for each kind, even where the table is that of the order or the
  // notebook. Request 90 with status 4 is what the tests look up afterwards to see that the
  // refusal has been dealt with.
  app.onServer('ORREXRequestTable').save({
    ...{ PrimaryKey: request(90), TransactionType: transactionType, RequestStatus: 4 },
    ...{ TableID: TableIDs[TABLES[kind] ?? 'ServiceAssignment'], Key: app.id, ServiceAssignmentID: app.id },
    ...{ ElementID: app.LeftPanelStore.getServiceAssignmentElementId(), CreateDATE: app.device.now },
  });
}
/** Does the same, and opens the record from the transaction manager. */
async function openRefused(app: InDetail, kind: keyof typeof TransactionType, rowLink?: string) {
  // The request has to be on the server before the form opens, since the route refers to it by its
  // id.
  refuse(app, kind);
  await openFromLog(app, kind, request(90), rowLink);
}

test("a report that waits is sent before the job's refused order number is corrected", async () => {
  const app = await inDetail(2, {
    features: { UpdateCustomerOrderNumberForDispatchedWO: true },
    settings: { seviceerrorreport: 'false' },
  });
  app.type(NOTES, { TextData: base64.encode('Seal changed.') });
  app.type('ServiceAssignment', {
    ServiceActionText: 'New seal',
    EquipmentReadyDATE: app.device.now - 60_000,
  });
  // This leaves the report as a change that waits on the device. The refusal is created only after
  // it, so the upload below meets both.
  await app.save();
  await openRefused(app, 'UpdateMCO');
  app.type('ServiceOrderHead', { CustomerOrderNumber: 'PO-77' });
  // Read while the form is still open: the upload ends with 'leave'.
  const orderId = String(app.record().loaded.ServiceOrderHead?.PrimaryKey);
  expect([await app.upload(), app.told]).toEqual(['leave', []]);
  await app.device.advance(120_000);
  expect(notesOnServer(app)).toEqual(['Seal changed.']);
  expect(app.onServer('ServiceAssignment').get(app.id)).toMatchObject({ ServiceActionText: 'New seal' });
  expect(app.onServer('ServiceOrderHead').get(orderId)).toMatchObject({ CustomerOrderNumber: 'PO-77' });
});

// They share the job's record, and are two requests.
test.each(['save', 'upload', 'log, on the row of the number', 'log, on the row of the report'] as const)(
  "a customer's order number and a report that are entered together both arrive: %s",
  async (road) => {
    // Without `AllowTechEditCacheInTransactionManager`, `correctedRequest` would not treat a
    // change opened from the log without an id as a correction. The two log roads open theirs in
    // that way.
    const app = await inDetail(2, {
      features: {
        UpdateCustomerOrderNumberForDispatchedWO: true,
        AllowTechEditCacheInTransactionManager: true,
      },
      settings: { seviceerrorreport: 'false' },
    });
    const orderId = String(app.record().loaded.ServiceOrderHead?.PrimaryKey);
    // The number is saved first and opened again from its own row, then the report is added to it.
    // PO-1 must give way to the PO-77 typed below.
    if (road === 'log, on the row of the number') {
      app.type('ServiceOrderHead', { CustomerOrderNumber: 'PO-1' });
      await app.save();
      await openFromLog(app, 'UpdateMCO', undefined);
    }
    app.type(NOTES, { TextData: base64.encode('Seal changed.') });
    app.type('ServiceAssignment', {
      ServiceActionText: 'New seal',
      EquipmentReadyDATE: app.device.now - 60_000,
    });
    // The other way round: the report already waits as a change, and the number is entered on the
    // report's row.
    if (road === 'log, on the row of the report') {
      await app.save();
      await openFromLog(app, 'AddServiceReport', undefined);
    }
    app.type('ServiceOrderHead', { CustomerOrderNumber: 'PO-77' });
    // Only the first road uses the plain save; the other three upload.
    await app[road === 'save' ? 'save' : 'upload']();
    expect(app.told).toEqual([]);
    await app.sync();
    expect(notesOnServer(app)).toEqual(['Seal changed.']);
    expect(app.onServer('ServiceAssignment').get(app.id)).toMatchObject({ ServiceActionText: 'New seal' });
    expect(app.onServer('ServiceOrderHead').get(orderId)).toMatchObject({ CustomerOrderNumber: 'PO-77' });
  },
);

test.each(['UpdateServiceReport', 'UpdateServiceRepairNotebook'] as const)(
  'the correction of a refused %s brings the report and its notes',
  async (kind) => {
    const app = await inDetail(4);
    const { ViewTransactionActionCreator } = await import(
      'tavrin-common/actions/ViewTransactionActionCreator'
    );
    // A function, because the answer depends on what has been typed so far: an untouched form
    // offers to resend the request, and one with an entry has it edited.
    const decide = () => ViewTransactionActionCreator.executeTransactionAction(TransactionType[kind].Value);
    await openRefused(app, kind, RowLinks.multipleServiceErrorReportUpdate);
    expect(decide()).toBe('CONFIRM_RESEND_TRANSACTION');
    app.type(NOTES, { TextData: base64.encode('Seal changed.') });
    expect(decide()).toBe('PROCESS_EDIT_TRANSACTION');
    app.type('ServiceAssignment', {
      ServiceActionText: 'New seal',
      EquipmentReadyDATE: app.device.now - 60_000,
    });
    // The notes and the report fields were both typed, while only one kind was refused. One upload
    // has to bring both, whichever of the two kinds the request has.
    expect([await app.upload(), app.told]).toEqual(['leave', []]);
    await app.device.advance(120_000);
    expect(notesOnServer(app)).toEqual(['Seal changed.']);
    expect(app.onServer('ServiceAssignment').get(app.id)).toMatchObject({ ServiceActionText: 'New seal' });
    expect(statusOf(app, request(90))).not.toBe(4);
  },
);

// `ofJob` chooses by the changed columns: an order number corrects only an UpdateMCO request, and
// report fields only the report kinds. Each row types into the table that its refused kind is
// about.
test.each([
  ['UpdateMCO', 'ServiceOrderHead', { CustomerOrderNumber: 'PO-77' }],
  ['UpdateServiceReport', 'ServiceAssignment', { ServiceActionText: 'New seal' }],
] as const)("a refused %s is corrected by a save of the job's own form", async (kind, table, typed) => {
  const app = await inDetail(2, { features: { UpdateCustomerOrderNumberForDispatchedWO: true } });
  refuse(app, kind);
  // The job is opened again after the refusal was put on the server, so that the form can know of
  // it.
  await app.openJob();
  const key = String(app.record().loaded[table]?.PrimaryKey);
  app.type(table, typed);
  // The form was not opened from the transaction manager, so `correctTransaction` ends with
  // 'saved' and the record stays open.
  expect([await app.save(), app.told]).toEqual(['saved', []]);
  await app.device.advance(120_000);
  expect(app.onServer(table).get(key)).toMatchObject(typed);
  expect(statusOf(app, request(90))).not.toBe(4);
});

test.each(['log', 'list'] as const)(
  'a refused return that is corrected from the %s is a return, and no refusal stays beside it',
  async (from) => {
    const app = await inDetail(3);
    app.onServer('ORREXRequestTable').save({
      ...{ PrimaryKey: request(90), TransactionType: 2, RequestStatus: 4 },
      ...{ TableID: TableIDs.ServiceLine, Key: line(304), ServiceAssignmentID: app.id },
    });
    if (from === 'list') await app.open(LISTS.material, line(304));
    else {
      // These three route fields are what sets the log's road apart: they name the request
      // directly, whereas from the list it has to be found among the refused ones of the line.
      const transaction = {
        isFromTransaction: true,
        orrexRequestTableId: request(90),
        transactionType: 2,
      };
      app.goToDetail(
        {
          ...{ mainTableId: TableIDs.ServiceLine, rowLink: RowLinks.material, primaryKey: line(304) },
          ...transaction,
        },
        'list',
      );
      await app.load();
    }
    // The technician types a return as a positive amount. The 0.5 entered here must reach the
    // server as -0.5.
    app.type('ServiceLine', { UsedQty: 0.5 });
    // The answer is queued before the save, which would otherwise have none ready for a question
    // it asks.
    app.answers.push(true);
    expect([await app[from === 'list' ? 'save' : 'upload'](), app.told]).toEqual([
      from === 'list' ? 'saved' : 'leave',
      [],
    ]);
    await app.device.advance(120_000);
    expect(app.onServer('ServiceLine').get(line(304))).toMatchObject({ UsedQty: -0.5 });
    expect(statusOf(app, request(90))).not.toBe(4);
    // Comparing the addresses instead of a count lets a failure show which posts there were.
    expect(app.posts.map(({ address }) => address)).toEqual([]);
  },
);
