// New work, from the agenda's menu and through the screen's own Save button to the server's records.
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { base64 } from 'tavrin-common/core/codec/base64';
import { account, equipment, filterGroup, service } from 'tavrin-server/data/keys';
import { afterEach, expect, test, vi } from 'vitest';
import { type InDetail, inDetail, LISTS } from '../detail/testing/inDetail';
import type { Creation } from './openAssignment';

// The tests run the whole way of new work: `fillIn` sets the route and mounts the form, Save hands
// the record on, and the advanced time of the device lets it reach the test server, where `made`
// and `notesOf` read it. `openNewJob` comes back to such work from the agenda, to enter more on
// it. Each test gets its own app from `inDetail`, while rendered views belong to the page. Views
// that a test leaves open are therefore unmounted here.
afterEach(cleanup);

const AGENDA = filterGroup(1);
const ENTERED = { EquipmentID: equipment(1), ServiceID: service(1), Description: 'Leaks again' };
/**
 * Finds jobs by their description alone, so a test must leave that field as it was entered.
 * Comparing the result with an array also checks its length, so work that arrived twice fails the
 * test.
 */
const made = (app: InDetail) => app.onServer('ServiceAssignment').where({ Description: ENTERED.Description });

/**
 * Gives the text of every notebook row of the job, so notes sent twice show up as a second entry.
 */
const notesOf = (app: InDetail, ServiceAssignmentID: string) =>
  app
    .onServer('ServiceRepairNotebook')
    .where({ ServiceAssignmentID })
    .map(({ TextData }) => base64.decode(String(TextData)));

/** Shows the record that the path names, and gives what presses its Save. */
async function showScreen(app: InDetail) {
  const { ChildDetail } = await import('../detail/ChildDetail');
  const view = render(<ChildDetail />);
  // Looked up anew at each use, because rendering may replace the button.
  const button = () => view.container.querySelector<HTMLButtonElement>('[name="detail-btn-submit"]');
  // Time moves inside `act`, so that the state updates it sets off are rendered before the next
  // look at the page.
  const settle = (ms = 1_000) => act(() => app.device.advance(ms));
  // The form loads in several asynchronous steps. Each attempt moves the clock by another second,
  // and the expectation throws until the button is there, which makes `waitFor` try again.
  await vi.waitFor(async () => {
    await settle();
    expect(button()).not.toBeNull();
  });
  return {
    async save() {
      // The cast relies on the wait above. A second `save` works only if the first one has left
      // the form open, as a refused input does.
      fireEvent.click(button() as HTMLButtonElement);
      await settle(5_000);
    },
    close: view.unmount,
  };
}

/** Opens the form of new work from the agenda, and fills it in. */
async function fillIn(app: InDetail, kind: Creation) {
  const { createRecord } = await import('./openAssignment');
  app.leaveDetail();
  // The route has to be set before the screen is mounted, since the screen shows the record that
  // the path names. Typing comes last, when the form has its record.
  createRecord(kind, AGENDA);
  const screen = await showScreen(app);
  app.type('ServiceOrderHead', { AccountID: account(1) });
  app.type('ServiceAssignment', ENTERED);
  return screen;
}

/**
 * Loads the list anew at each call, so a test sees the rows as they are after its latest step.
 */
async function loadAgenda(app: InDetail) {
  const { ListActionCreator } = await import('./ListActionCreator');
  return app.resultOf(await app.during(ListActionCreator.fetchCalendarFilterList(AGENDA)));
}
/** Opens the only new job of the agenda, and gives its id. */
async function openNewJob(app: InDetail): Promise<string> {
  const { showJob } = await import('./openAssignment');
  const agenda = await loadAgenda(app);
  // Takes the first job in the cache, so the test must have kept just one. The row's key is put in
  // upper case to match `entityId`, but the key is returned as the row spells it. Callers that
  // compare it have to level the case themselves.
  const [job] = await app.LocalCache.getAllCachedEntitiesWithSubfilter('ServiceAssignment', []);
  const row = agenda?.rows.find(({ PrimaryKey }) => PrimaryKey.toUpperCase() === job?.entityId);
  if (!agenda || !row) throw new Error('The agenda has no new job');
  // This signal is never aborted, so `showJob` doesn't give the opening up halfway.
  const { signal } = new AbortController();
  // `showJob` opens without the checks that a tap on a card goes through, so no notice can stop
  // the test here.
  await app.during(showJob({ layout: agenda.layout, row, parentQueueId: row.ParentQueueId }, signal));
  await app.load();
  return row.PrimaryKey;
}

test.each(['createWorkOrder', 'createWorkRequest'] as const)('%s arrives once it is saved', async (kind) => {
  const app = await inDetail(2);
  const screen = await fillIn(app, kind);
  await screen.save();
  // Nothing was told to the technician, and the route names no table any more: saving has left the
  // form.
  expect([app.told, app.route().mainTableId]).toEqual([[], '']);
  await app.device.advance(120_000);
  expect(made(app)).toMatchObject([ENTERED]);
});

test('new work that was being typed when the app was ended is in its next form, until it is saved', async () => {
  const app = await inDetail(2);
  const { createRecord } = await import('./openAssignment');
  // Opens a form without typing anything, unlike `fillIn`. Whatever is in it must come from what
  // was kept.
  const next = async (kind: Creation) => {
    app.dispatch('PREFETCH_STARTED');
    app.RouterAPI.replacePath('/');
    createRecord(kind, AGENDA);
    return showScreen(app);
  };
  (await fillIn(app, 'createWorkOrder')).close();
  // The kept input belongs to its kind: the form of a request starts unchanged, and opening it in
  // between must not use up what was typed for the order.
  (await next('createWorkRequest')).close();
  expect(app.DetailStore.isEntitiesChanged()).toBe(false);
  const again = await next('createWorkOrder');
  // Nothing was typed since the form was opened again, so the values that reach the server can
  // only be the kept ones.
  await again.save();
  again.close();
  await app.device.advance(120_000);
  expect([app.told, made(app)]).toMatchObject([[], [ENTERED]]);
  await next('createWorkOrder');
  expect(app.DetailStore.isEntitiesChanged()).toBe(false);
});

test.each(['createWorkOrder', 'createWorkRequest'] as const)(
  '%s that an earlier version has only kept is sent by the next start',
  async (kind) => {
    const app = await inDetail(2);
    await fillIn(app, kind);
    const { changeOf } = await import('../detail/save/changeOf');
    const { stamped } = await import('../rules/cacheRecord');
    const { sendWaitingCreations } = await import('tavrin-common/api/newwork/waitingCreations');
    // The record goes straight into the cache, past the Save button, so it is left to
    // `sendWaitingCreations` to find and send it.
    await app.LocalCache.upsertEntityAndMergeEntityMap(stamped(changeOf(app.record())));
    await app.during(sendWaitingCreations());
    await app.device.advance(120_000);
    expect(made(app)).toMatchObject([ENTERED]);
    expect(await app.LocalCache.getAllCachedEntitiesWithSubfilter('ServiceAssignment', [])).toEqual([]);
  },
);

test.each([
  ['createWorkOrder', ['/SaveMultiple/WorkOrder', '/SaveMultiple', '/UpdateMultiple/Status']],
  ['createWorkRequest', ['/SaveMultiple/WorkRequest']],
] as const)('what is entered on a job that comes with %s follows the job', async (kind, creation) => {
  const app = await inDetail(2);
  const { KabroActionCreators } = await import('../documents/KabroActionCreators');
  const { ServiceAssignmentService } = await import('tavrin-common/services/ServiceAssignmentService');
  const { SettingsService } = await import('tavrin-common/services/SettingsService');
  await SettingsService.setGuvUrl('https://server.test/kabro');
  await loadAgenda(app);
  // A device keeps the templates of what is made without a network.
  await app.open(LISTS.material);
  await ServiceAssignmentService.createServiceAssignmentDocument();
  const screen = await fillIn(app, kind);
  // From here on the creation can't leave, and all that is entered later has to wait behind it.
  // What the job needs from the server was therefore loaded above.
  app.device.setConnection('none');
  await screen.save();
  screen.close();
  const id = await openNewJob(app);
  await app.open(LISTS.material);
  app.type('ServiceLine', { ProductNo: 'SEAL-12', Qty: 1, UsedQty: 1, LineType: 0, IssueMethod: 1 });
  expect([await app.save(), app.told]).toEqual(['saved', []]);
  const assignment = { serviceAssignmentID: id, workOrderNo: '', workOrderOperationNo: '' };
  const given = { kind: 'customer', signer: 'Ines', comment: '', image: 'UE5H' } as const;
  app.resultOf(await app.during(KabroActionCreators.uploadSignatureToKabro(assignment, given)));
  await app.during(app.uploadPendingChanges([id]));

  // Forgets the requests made so far, so that the comparison below sees only what leaves after the
  // connection is back.
  app.posts.length = 0;
  app.device.setConnection('wifi');
  await app.device.advance(120_000);
  // Order and number of the requests both count: the job must exist at the office before its
  // material and its signature arrive. For an order that makes 3 + 2 = 5 requests, for a work
  // request 1 + 2 = 3.
  expect(app.posts.map(({ address }) => address.replace(/\?.*/, ''))).toEqual([
    ...creation.map((path) => `/ServiceAssignment${path}`),
    '/ServiceLine/SaveMultiple',
    '/ServiceAssignmentDocument/Save',
  ]);
});

test('a service report that is written before the office has the job arrives with it', async () => {
  const app = await inDetail(2);
  await loadAgenda(app);
  const screen = await fillIn(app, 'createWorkOrder');
  app.device.setConnection('none');
  await screen.save();
  screen.close();
  const id = await openNewJob(app);
  const report = { ServiceErrorSymptomCODE: '10', ServiceActionText: 'Sealed' };
  app.type('ServiceAssignment', report);
  app.type('ServiceRepairNotebook', { TextData: base64.encode('All dry.') });
  expect([await app.save(), app.told]).toEqual(['saved', []]);
  // Still without a network, the report must already be in the record that the screen shows.
  expect(app.record().loaded).toMatchObject({ ServiceAssignment: report });

  app.device.setConnection('wifi');
  await app.device.advance(120_000);
  await app.during(app.uploadPendingChanges([id]));
  await app.device.advance(120_000);
  expect(made(app)).toMatchObject([report]);
  expect(notesOf(app, id)).toEqual(['All dry.']);
});

/** Saves a new order that the server refuses, and opens its job from the agenda. */
async function openRefusedOrder(app: InDetail): Promise<string> {
  await loadAgenda(app);
  // The refusal has to be in place before Save. It names the path of orders only, so requests for
  // other new work are not affected.
  app.server.failures.order({
    on: 'SaveMultiple/WorkOrder',
    failure: { kind: 'transactionFailed', text: 'No such service' },
  });
  const screen = await fillIn(app, 'createWorkOrder');
  await screen.save();
  screen.close();
  await app.device.advance(120_000);
  // Makes sure that the order was really refused, as the tests that build on this would otherwise
  // correct one that had arrived.
  expect(made(app)).toEqual([]);
  return openNewJob(app);
}

test('a refused order that is corrected arrives with all that was entered', async () => {
  const app = await inDetail(2);
  const id = await openRefusedOrder(app);
  app.type('ServiceAssignment', { ServiceActionText: 'Sealed', EquipmentSerialNumber: 'S-2' });
  app.type('ServiceRepairNotebook', { TextData: base64.encode('All dry.') });
  expect(await app.save()).toBe('saved');
  await app.device.advance(120_000);
  expect(made(app)).toMatchObject([
    { ...ENTERED, ServiceActionText: 'Sealed', EquipmentSerialNumber: 'S-2' },
  ]);
  expect([(await app.stored(id))?.status, notesOf(app, id)]).toEqual(['QM_SYNC_WITH_SUCCESS', ['All dry.']]);
});

test.each([
  ['has arrived', 'stored', 'wifi'],
  ['is queued', 'stored', 'none'],
  ['has arrived', 'queued', 'wifi'],
] as const)(
  'the next start sends the notes of a corrected order that %s, if they were not %s',
  async (_, missed, connection) => {
    const app = await inDetail(2);
    const id = await openRefusedOrder(app);
    const { ServiceErrorReportAPI } = await import('tavrin-common/api/ServiceErrorReportAPI');
    const { EntityService } = await import('tavrin-common/services/EntityService');
    const { sendWaitingCreations } = await import('tavrin-common/api/newwork/waitingCreations');
    const { uploadLeftBehind } = await import('./load/uploadLeftBehind');
    app.type('ServiceRepairNotebook', { TextData: base64.encode('All dry.') });
    app.device.setConnection(connection);
    // Only the first call fails, and later ones reach the real method. That imitates an app that
    // ends between two steps: either before the notes are stored, or before they are handed to the
    // queue.
    if (missed === 'queued') vi.spyOn(EntityService, 'updateToQM').mockRejectedValueOnce('killed');
    else vi.spyOn(ServiceErrorReportAPI, 'submitServiceErrorReportWithNotes').mockRejectedValueOnce('killed');
    await app.save();
    await app.device.advance(120_000);
    // With a network the order has arrived without its notes, without one neither has: 1 or 0
    // jobs, and no notes in each case.
    expect([made(app).length, notesOf(app, id)]).toEqual([connection === 'wifi' ? 1 : 0, []]);

    // Two starts in a row show that the second doesn't send the notes again. `uploadLeftBehind`
    // gets no agenda here, so it looks only at changes on their way to a queue and at work that
    // had reached a sync point.
    for (let starts = 0; starts < 2; starts++) {
      await app.during(sendWaitingCreations());
      await app.during(uploadLeftBehind());
    }
    app.device.setConnection('wifi');
    await app.device.advance(120_000);
    expect([made(app).length, notesOf(app, id)]).toEqual([1, ['All dry.']]);
  },
);

test('a refused order that gets another service is about that one, here and at the office', async () => {
  const app = await inDetail(2);
  const id = await openRefusedOrder(app);
  const { BaseDataActionCreator } = await import('tavrin-common/actions/BaseDataActionCreator');
  await app.during(BaseDataActionCreator.fetchDeferredBaseData());
  app.type('ServiceAssignment', { ServiceID: service(2) });
  await app.save();
  await app.device.advance(120_000);
  expect(made(app)).toMatchObject([{ ...ENTERED, ServiceID: service(2) }]);
  // The stored job carries the joined service record beside its key, and both have to change.
  expect((await app.stored(id))?.entityMap.Service?.PrimaryKey).toBe(service(2));
});

test('the card of a refused order says so until its correction has arrived', async () => {
  const app = await inDetail(2);
  const id = await openRefusedOrder(app);
  const { CardHeading } = await import('./cards/cardParts');
  const { cardRecord } = await import('./cards/cardRecords');
  const actions = {
    open: vi.fn(),
    toggleSelected: vi.fn(),
    settleChanges: vi.fn(),
    showPendingItems: vi.fn(),
  };
  // Loads the agenda and renders the heading anew each time, so the sign reflects the present
  // state and not an earlier view. `queryByRole` gives null for a missing sign, where `getByRole`
  // would throw.
  const saysSo = async () => {
    const agenda = await loadAgenda(app);
    const row = agenda?.rows.find(({ PrimaryKey }) => PrimaryKey.toUpperCase() === id.toUpperCase());
    if (!agenda || !row) throw new Error('The agenda has no new job');
    const shown = {
      card: cardRecord(agenda.layout, row),
      words: { codeGroups: {}, statusList: {} },
      actions,
    };
    const view = render(
      <CardHeading {...shown} facts={{}} status={0} hasPendingItems={false} isDownloaded={false} canOpen />,
    );
    const sign = view.queryByRole('button', { name: 'The office has refused something' });
    view.unmount();
    return sign !== null;
  };
  expect(await saysSo()).toBe(true);
  app.device.setConnection('none');
  app.type('ServiceAssignment', { ServiceActionText: 'Sealed' });
  await app.save();
  // A correction that is only queued doesn't take the sign away, since the office hasn't accepted
  // it yet.
  expect([(await app.stored(id))?.status, await saysSo()]).toEqual(['QM_SYNC_IN_PROGRESS', true]);
  app.device.setConnection('wifi');
  await app.device.advance(120_000);
  expect([made(app).length, await saysSo()]).toEqual([1, false]);
});

test('a refused order is deleted with all that hangs on it, here and at the office', async () => {
  const app = await inDetail(2);
  const id = await openRefusedOrder(app);
  const { showsDelete } = await import('../detail/header/deleteButton');
  const { deleteRecord } = await import('../detail/pending/deleteRecord');
  expect(showsDelete(app.record())).toBe(true);
  // The answer to the question that deleting asks must be ready before the call.
  app.answers.push(true);
  expect(await app.during(deleteRecord(app.record()))).toBe(true);
  await app.device.advance(120_000);
  expect([await app.stored(id), made(app), app.toasts]).toEqual([null, [], ['Done']]);
  const { zelk } = await import('tavrin-common/core/zelk');
  // An empty queue shows that no request is left that could still create the order later.
  expect(await zelk.queue.getCurrentState()).toEqual([]);
});

test('an operation joins the order of the job that is open, or was open last, with its work centre', async () => {
  const app = await inDetail(4);
  // Read before the new form opens, because `app.record()` then gives the new record.
  const { ServiceOrderHeadID, ServiceCenterID, EquipmentID, ServiceID } =
    app.record().loaded.ServiceAssignment ?? {};
  const { createRecord } = await import('./openAssignment');
  app.createAssignment(app.route());
  const beside = await showScreen(app);
  app.type('ServiceAssignment', { Description: ENTERED.Description });
  await beside.save();
  beside.close();
  expect([app.told, app.route().primaryKey]).toEqual([[], app.id]);

  app.leaveDetail();
  createRecord('createAssignment', AGENDA);
  const after = await showScreen(app);
  app.type('ServiceAssignment', { Description: ENTERED.Description, ServiceOrderHeadID: null });
  await after.save();
  // `splice(0)` reads the messages and empties the list, so the check after the second save sees
  // only what is told from then on.
  expect(app.told.splice(0)).toEqual(['Choose the work order that the new job belongs to.']);
  // What had come with the proposed order has gone with it.
  app.type('ServiceAssignment', { ServiceOrderHeadID, ServiceCenterID, EquipmentID, ServiceID });
  await after.save();
  await app.device.advance(120_000);
  expect(app.told).toEqual([]);
  // One job was made beside the open one and one from the agenda, and both must carry the same
  // order and work centre.
  expect(made(app)).toMatchObject(Array(2).fill({ ServiceOrderHeadID, ServiceCenterID }));
});

test('the card of new work shows its customer, machine and service before the office lists it', async () => {
  const app = await inDetail(2);
  await loadAgenda(app);
  const { BaseDataActionCreator } = await import('tavrin-common/actions/BaseDataActionCreator');
  // The names come from base data on the device, so it is fetched while there is a network. After
  // the cut the server can't supply them.
  await app.during(BaseDataActionCreator.fetchDeferredBaseData());
  const screen = await fillIn(app, 'createWorkOrder');
  app.device.setConnection('none');
  await screen.save();
  screen.close();
  await openNewJob(app);
  const summary = app.record().summary;
  expect(summary).toMatchObject({
    Account_Name1: 'Northgate Dairy',
    Service_Service: 'YEARLY',
    Equipment_ModelDescription: 'Process pump of filling line 2',
  });
});
