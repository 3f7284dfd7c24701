/*
 * Opens, creates and changes single records and checks what reaches the form. `heard` holds the
 * names of the announced actions, `posts` the requests that went out, and `DetailStore` the record
 * that is shown. Several reads are started together on purpose, since only the one asked for last
 * may be announced. The last test follows a new as-built record from the server's template through
 * the values taken from the screen.
 */
import { assignment, line, other } from 'tavrin-server/data/keys';
import { mara } from 'tavrin-server/data/people';
import { expect, test } from 'vitest';
import { TableIDs } from '../common/constants';
import { atWork } from './testing/atWork';

const table = (name: keyof typeof TableIDs) => ({ '@attributes': { name, tableid: TableIDs[name] } });

test('the form gets the record that was asked for last, also when its pending lines cannot be read', async () => {
  const { EntityActionCreator, DetailStore, server, heard } = await atWork();
  // `fetchAllEntity` reads the pending lines of an assignment on the side and only logs their
  // failure, so the form must open although each such request gets a 400.
  server.failures.order({
    on: 'Pending',
    times: 'always',
    failure: { kind: 'error', status: 400, text: 'No' },
  });
  // Neither read waits for the other. The service line is overtaken by the assignment, so its
  // result is dropped without any action, not even a failure.
  await Promise.all([
    EntityActionCreator.fetchAllEntity(table('ServiceLine'), [table('ServiceLineAddress')], line(301)),
    EntityActionCreator.fetchAllEntity(table('ServiceAssignment'), [], assignment(3)),
  ]);
  expect(heard).toEqual(['FETCH_ALL_ENTITY_DONE']);
  expect(DetailStore.getEntity('ServiceAssignment')?.PrimaryKey).toBe(assignment(3));

  // `fetchAllEntity` drops the error of its first read and turns to the device's cache; the
  // failure that is announced is that of this second try.
  const unknown = await EntityActionCreator.fetchAllEntity(table('ServiceLine'), [], line(999));
  expect([unknown, heard.at(-1)]).toMatchObject([
    { error: { message: 'result in NULL' } },
    'FETCH_ALL_ENTITY_FROM_CACHED_FAILED',
  ]);
});

test('a new time report, a new cost and a transaction that come late leave the next form alone', async () => {
  const { EntityActionCreator, DetailStore, heard } = await atWork();
  const { ServiceAssignmentReportedTimeActionCreator: Times } = await import(
    './ServiceAssignmentReportedTimeActionCreator'
  );
  const { ServiceMiscCostLineActionCreator: Costs } = await import('./ServiceMiscCostLineActionCreator');
  const { ViewTransactionActionCreator: Transactions } = await import('./ViewTransactionActionCreator');
  const mainTable = table('ServiceLine');
  // Four openings from four action creators start at once. The expected single action requires
  // that they all count as reads of the same form, as those of `EntityActionCreator` do through
  // `openRecord`.
  await Promise.all([
    Times.createEntity('ServiceAssignmentReportedTime'),
    Costs.createEntity('ServiceMiscCostLine'),
    Transactions.fetchTransactionEntity({
      requestId: null,
      transactionType: '2',
      mainTable,
      subTables: [],
      primaryKey: line(302),
    }),
    EntityActionCreator.fetchAllEntity(mainTable, [], line(301)),
  ]);
  expect([heard, DetailStore.isEditMode()]).toEqual([['FETCH_ALL_ENTITY_DONE'], false]);
  expect(DetailStore.getEntity('ServiceLine')?.PrimaryKey).toBe(line(301));
});

test('an incomplete change is refused to the form and to the caller, and nothing is sent', async () => {
  const { EntityActionCreator, heard, posts, device } = await atWork();
  const outcome = await EntityActionCreator.updateEntityMainOnly({
    entityId: line(301),
    entityName: 'ServiceLine',
  });
  // Gives a wrongly queued request ten seconds to go out, so that the empty `posts` means
  // something.
  await device.advance(10_000);
  expect([outcome, heard, posts]).toMatchObject([
    { error: { message: 'Incorrect arguments' } },
    ['UPDATE_ENTITY_FAILED'],
    [],
  ]);
});

// Code 3 puts the position '020' into `InstallPosition`, code 2 into `RemovalPosition`. A type
// with category 0 leaves room for the order, giving category 6 and number '4711'; a type with
// category 7 keeps it, and the order number stays empty.
test.each([
  [3, 0, { InstallPosition: '020', ReferenceOrderCategory: 6, ReferenceOrderNumber: '4711', Status: 20 }],
  [2, 7, { RemovalPosition: '020', ReferenceOrderCategory: 7, ReferenceOrderNumber: '', Status: 20 }],
] as const)(
  'as-built code %i, category %i: the template is filled where it is empty',
  async (transactionCode, category, filled) => {
    const { EntityActionCreator, dispatch, resultOf, server, device } = await atWork();
    // The warehouse is already set here, so the 'VAN' of the screen must not replace it, while
    // `Status` 0 counts as empty and becomes the 20 of the type.
    const template = { PrimaryKey: other(1), WarehouseID: 'OF-SERVER', Status: 0 };
    server.failures.order({ on: '/Create', failure: { kind: 'otherAnswer', body: template } });
    dispatch('FIELD_SERVICE_SETTINGS_RECEIVED', {
      defaultTranTypeForInstall: 'any',
      defaultTranTypeForRemoval: 'any',
    });
    // The settings name this type as 'any' and its code is 'ANY': the two must match whatever
    // their case for `AsBuiltUpdTransTypeID` to become 'T'.
    const type = {
      PrimaryKey: 'T',
      AsBuiltUpdTransTypeCODE: 'ANY',
      ReferenceOrderCategory: category,
      Status: 20,
    };
    dispatch('FETCH_AS_BUILT_UPDTRANSTYPE_DONE', [{ AsBuiltUpdTransType: [type] }]);
    // `createEntity` reads the selected structure before it asks for the template, so this has to
    // be dispatched first.
    dispatch('SET_AS_BUILT_REMOVE_INSTALL', {
      transactionCode,
      asBuiltStructure: { Position: '020' },
      serviceAssignment: { OrderNumber: '4711', ServiceAssignmentID: assignment(3) },
      warehouseID: 'VAN',
    });
    const create = async () => resultOf(await EntityActionCreator.createEntity('AsBuiltRemoveInstall'));
    const first = await create();
    expect(first).toMatchObject({
      ...filled,
      AsBuiltUpdTransTypeID: 'T',
      WarehouseID: 'OF-SERVER',
      ResponsibleCRMUserID: mara,
      ServiceAssignmentID: assignment(3),
    });

    // Offline the same template serves again: two records must not become one.
    device.setConnection('none');
    expect((await create())?.PrimaryKey).not.toBe(first?.PrimaryKey);
  },
);
