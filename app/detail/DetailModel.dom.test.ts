// The open record's model, without its page: the helper loads what the form would.
import { RowLinks, TableIDs, TransactionType } from 'tavrin-common/common/constants';
import { assignment, code, line, request } from 'tavrin-server/data/keys';
import { expect, onTestFinished, test, vi } from 'vitest';
import { type InDetail, inDetail, LISTS } from './testing/inDetail';

// The first compilation of the screen's modules is no part of the first test's time.
await import('./DetailModel');

/** Starts the model of the route that shows, and lets its form arrive. */
async function screenOf(app: InDetail, isTablet = true) {
  const { DetailModel } = await import('./DetailModel');
  const { ScreenUtils } = await import('tavrin-common/common/device/ScreenUtils');
  vi.spyOn(ScreenUtils, 'isTablet').mockReturnValue(isTablet);
  // The model keeps the route that it is given here. A test must therefore be at its record before
  // it calls this helper, and needs a new model after it has gone to another.
  const model = new DetailModel(app.route());
  // Started before the load, because the model takes the record when the store reports its
  // entities, and hears only what comes after it has subscribed.
  const stop = model.start();
  // The stores are shared, so a model left running would go on answering their events. A test that
  // opens a second screen stops the first itself; its stop then runs once more at the end.
  onTestFinished(stop);
  await app.load();
  // The form reads an existing record outside an edit.
  app.DetailStore.setIsEditMode(false);
  app.EntityActionCreator.fetchAllEntityDone(app.DetailStore.getEntities(), app.DetailStore.getCacheStatus());
  // Comes last: a view with a defined value makes the model resume an edit, and for that it needs
  // a loaded record.
  model.tabChanged({ areFieldsReadOnly: false });
  return { model, stop };
}

test.each([
  ['an open line', 301, true],
  ['an issued line', 303, false],
])('%s of material opens in its edit mode: %i, %s', async (_, number, isEditMode) => {
  const app = await inDetail(3);
  await app.open(LISTS.material, line(number));
  const { model } = await screenOf(app);
  // The helper has turned edit mode off, so true can only come from the model's own decision on
  // taking the record or showing its tab.
  expect(model.state.isEditMode).toBe(isEditMode);
});

test('a refused cost that is past changing opens to be corrected', async () => {
  const app = await inDetail(3);
  const [refused] = app.onServer('ORREXRequestTable').where({ Key: line(301) });
  const own = {
    PrimaryKey: request(90),
    Key: line(306),
    TransactionType: Number(TransactionType.AddMiscCost.Value),
  };
  const isOpen = async () => {
    await app.open(LISTS.costs, line(306));
    return (await screenOf(app)).model.state.isEditMode;
  };
  // Without a refusal the same line stays closed, so the true below is owed to the request saved
  // in between.
  expect(await isOpen()).toBe(false);
  await app.openJob();
  app.onServer('ORREXRequestTable').save({ ...refused, ...own });
  expect(await isOpen()).toBe(true);
});

test.each([
  ['back', 'goBack', { route: undefined }],
  ['cancel', 'cancelEdit', { route: TableIDs.ServiceAssignment, card: 0 }],
  ['another card', 'selectCard', { route: TableIDs.ServiceAssignment, card: 1 }],
] as const)('%s drops entries only when the technician agrees', async (_, step, after) => {
  const app = await inDetail(3);
  const { model } = await screenOf(app);
  const take = () => app.during(step === 'selectCard' ? model.selectCard(1) : model[step]());
  model.edit();
  app.type('ServiceAssignment', { Description: 'Typed' });

  app.answers.push(false, true);
  // Both taps come before the first question is answered. The model runs one such step at a time
  // and drops the second, so only `false` is used up and `true` remains for the next tap.
  await Promise.all([take(), take()]);
  expect([app.asked.length, model.state.isEditMode, model.state.panel.card]).toEqual([1, true, 0]);
  expect(app.DetailStore.isEntitiesChanged()).toBe(true);

  await take();
  expect([model.state.isEditMode, app.DetailStore.isEntitiesChanged()]).toEqual([false, false]);
  // Back leaves the record, so only the missing route is compared. Cancel has no step after
  // dropping the entries and stays on card 0; the other card puts card 1 into the form of the same
  // route.
  expect({ route: app.route().mainTableId || undefined, card: model.state.panel.card }).toMatchObject(after);
});

test('what was typed when the app was ended shows again in edit mode, and with its own record alone', async () => {
  const app = await inDetail(3);
  const typed = { 'ServiceAssignment.ServiceActionText': 'Sealed' };
  app.type('ServiceAssignment', { ServiceActionText: 'Sealed' });
  app.dispatch('PREFETCH_STARTED');
  await app.openJob(assignment(2));
  const other = await screenOf(app);
  expect([other.model.state.isEditMode, other.model.record?.changes]).toEqual([false, {}]);
  // Otherwise two models, each with its own route, would listen to the one DetailStore while the
  // first job opens again.
  other.stop();

  await app.openJob();
  const { model } = await screenOf(app);
  // The entries are found again under the job they were typed for, and the model resumes the edit
  // although the helper had ended it.
  expect([model.state.isEditMode, model.record?.changes]).toEqual([true, typed]);
  app.answers.push(true);
  await app.during(model.cancelEdit());
  expect([model.state.isEditMode, model.record?.changes]).toEqual([false, {}]);
});

test('a phone returns from a line to the form, from there to the panel, and then leaves', async () => {
  const app = await inDetail(3);
  const job = await screenOf(app, false);
  expect(job.model.state.panel.isVisible).toBe(true);
  // Card 0 is already selected, so nothing changes in the form. On a phone the call still hides
  // the panel, which is how the form is reached.
  await job.model.selectCard(0);
  job.stop();
  await app.open(LISTS.material, line(301));
  const child = await screenOf(app, false);
  await child.model.cancelEdit();
  await child.model.goBack();
  child.stop();

  const { model } = await screenOf(app, false);
  // That the panel is hidden is kept in ChildDetailStore by the job's key, not in the model, so a
  // new model for the job still shows the form.
  expect([app.route().primaryKey, model.state.panel.isVisible]).toEqual([app.id, false]);
  await model.goBack();
  expect([app.route().primaryKey, model.state.panel.isVisible]).toEqual([app.id, true]);
  await app.during(model.selectCard(1));
  expect(model.state.shown.mainTableId).toBe(TableIDs.Account);
  // Going back from the customer does two things in one step: the panel returns, and the selected
  // card is the job's again.
  await app.during(model.goBack());
  expect([model.state.shown.mainTableId, model.state.panel.isVisible]).toEqual([
    TableIDs.ServiceAssignment,
    true,
  ]);
  // With the panel showing there is nothing left to return to within the job, so the same call now
  // leaves it.
  await model.goBack();
  expect(app.route().primaryKey).toBeUndefined();
});

test('a line stays with its entries after a failed write, and is left after the one that succeeds', async () => {
  const app = await inDetail(3);
  await app.open(LISTS.material, line(302));
  const { model } = await screenOf(app);
  app.type('ServiceLine', { UsedQty: 1 });
  app.failNextWrite();
  expect(await app.during(model.save())).toBe(false);
  // The saving flag is cleared even when the work fails, or the save that follows would be turned
  // away.
  expect([app.told.length, model.state.isSaving, model.record?.changes]).toEqual([
    1,
    false,
    { 'ServiceLine.UsedQty': 1 },
  ]);
  // The first call sets the saving flag before it waits for anything. The second finds it set and
  // returns false without writing, hence one true and one false.
  expect(await app.during(Promise.all([model.save(), model.save()]))).toEqual([true, false]);
  expect(app.route().primaryKey).toBe(app.id);
});

test('an inspection list is not saved as a list of lines, although it registers as one', async () => {
  const app = await inDetail(3);
  const { model } = await screenOf(app);
  model.edit();
  // A row link alone would make this an editable list of lines; the kind 'inspection' is what
  // exempts it.
  model.formChanged({ list: 'inspection', editableListRowLink: 'Inspection Tasks' });
  await app.during(model.save());
  expect([...app.told, ...app.toasts]).not.toContain('Nothing was entered. Enter a value, or press Cancel.');
  expect(model.state.isEditMode).toBe(false);
});

test('a cancelled job shows its notice, and is left when that is confirmed', async () => {
  const app = await inDetail(11);
  const { model } = await screenOf(app);
  expect(model.state.notice).toMatchObject({ kind: 'cancelled', of: 'assignment' });
  await app.during(model.answerNotice());
  expect(app.route().primaryKey).toBeUndefined();
});

test('a batch report has one tab, and its job keeps all of them, also one that was saved with the status of a batch', async () => {
  const app = await inDetail(4);
  const { InternalStatus } = app.record().loaded.ServiceAssignment ?? {};
  const { visibleGroups } = await import('tavrin-common/common/dialogs/visibleGroups');
  const tabs = () =>
    visibleGroups(app.DetailStore.getDialog(), app.DetailStore.getDialogTriggeredMap()).length;
  // Counted on the ordinary form, before the route becomes that of a batch, as the measure for the
  // job's own tabs.
  const all = tabs();
  const open = async (rowLink?: string) => {
    // Without an argument `rowLink` is undefined and overwrites the one in the current route, so
    // the second call opens the plain job again.
    app.RouterAPI.replacePath(app.detailPath({ ...app.route(), rowLink }));
    await app.load();
    const { model, stop } = await screenOf(app);
    const shown = { tabs: tabs(), status: model.record?.loaded.ServiceAssignment?.InternalStatus };
    stop();
    return shown;
  };
  expect(await open(RowLinks.multipleServiceErrorReportUpdate)).toEqual({ tabs: 1, status: InternalStatus });
  app.onServer('ServiceAssignment').save({ PrimaryKey: app.id, InternalStatus: 4 });
  // Status 4 is stored now, yet all tabs show: the row link of the route makes a batch report, not
  // the status of the record.
  expect(await open()).toEqual({ tabs: all, status: 4 });
});

test('a report for several jobs has its one tab at once, and nothing of what the first job says; a correction keeps that', async () => {
  const app = await inDetail(2); // the office has planned it for a leak
  const { visibleGroups } = await import('tavrin-common/common/dialogs/visibleGroups');
  const { showKeptRecord } = await import('tavrin-common/ui/detail/form/readRecord');
  const symptom = () => app.DetailStore.getFieldValue('ServiceAssignment', 'ServiceErrorSymptomCODE');
  const open = async (isFromTransaction: boolean) => {
    const rowLink = RowLinks.multipleServiceErrorReportUpdate;
    app.RouterAPI.replacePath(app.detailPath({ ...app.route(), rowLink, isFromTransaction }));
    return screenOf(app);
  };
  const { stop } = await open(true);
  // Opened from a transaction, the report is a correction and keeps the symptom that was entered;
  // opened afresh below, it starts with null.
  expect(symptom()).toBe(code(401));
  stop();
  await open(false);
  expect(symptom()).toBeNull();

  const dialog = app.DetailStore.getDialog();
  app.DetailStore.clearEntities();
  // The dialog was fetched before the entities were cleared, and the kept record is shown without
  // a model, so the single tab is checked while the reading is still preliminary.
  if (dialog) await app.during(showKeptRecord(dialog, app.route()));
  expect(app.DetailStore.getReading().isPreliminary).toBe(true);
  expect(visibleGroups(dialog, app.DetailStore.getDialogTriggeredMap())).toHaveLength(1);
});
