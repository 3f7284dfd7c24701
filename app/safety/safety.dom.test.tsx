import 'tavrin-common/ui/testing/jsdom';
import { cleanup, fireEvent, render, screen, within } from '@testing-library/react';
import { atWork } from 'tavrin-common/actions/testing/atWork';
import type { FeatureConstants } from 'tavrin-common/common/constants';
import { assignment, element, elementValue, filterGroup, other } from 'tavrin-server/data/keys';
import { fieldServiceSettings } from 'tavrin-server/data/settings';
import { afterEach, expect, test, vi } from 'vitest';

Element.prototype.scrollIntoView = () => undefined;
afterEach(cleanup);

/** Job 2 of the demo: a voltage of at most 5, and "Area secured?". `inspection` changes the element of its tasks. */
async function beforeWork(inspection: object = {}, ...features: FeatureConstants[]) {
  const app = await atWork(features, ({ server }) => {
    server.switchTo({ features: Object.fromEntries(features.map((name) => [name, true])) });
    server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(102), ...inspection });
    server.store
      .table('ServiceAssignmentElementValue')
      .save({ PrimaryKey: elementValue(201), ReportedValue: '4' });
  });
  const { runSafetyCheck } = await import('./runSafetyCheck');
  const { DialogHost } = await import('tavrin-common/ui/kit/dialogs/DialogHost');
  app.dispatch('FIELD_SERVICE_SETTINGS_RECEIVED', fieldServiceSettings);
  render(<DialogHost />);
  return {
    ...app,
    runSafetyCheck,
    async onServer(): Promise<unknown[]> {
      await app.device.advance(120_000);
      const values = app.server.store.table('ServiceAssignmentElementValue');
      return [201, 202].map((n) => values.get(elementValue(n))?.ReportedValue);
    },
  };
}
/** Finds the first task's input once something can be entered there. */
const voltage = () =>
  vi.waitFor(() => {
    const box = screen.getByLabelText<HTMLInputElement>(/^Voltage at the isolator/);
    expect(box.matches(':enabled')).toBe(true);
    return box;
  });
const type = (box: HTMLElement, value: string) => fireEvent.change(box, { target: { value } });
const overList = async () => within(await screen.findByRole('alertdialog'));
const press = (name: string, place: Pick<typeof screen, 'getByRole'> = screen) =>
  fireEvent.click(place.getByRole('button', { name }));
async function secureArea(): Promise<void> {
  fireEvent.click(screen.getByRole('combobox'));
  fireEvent.click(await screen.findByRole('option', { name: 'Yes' }));
}

test('a refused check stays open with its tasks marked, and a double tap saves the corrected one once', async () => {
  const app = await beforeWork();
  const end = app.runSafetyCheck({ id: assignment(2) });
  const box = await voltage();
  expect(box.value).toBe('');
  screen.getByText('Each start of work needs a new safety check.');
  type(box, '1.25');
  screen.getByText('Enter a number. Decimals allowed: 1.');
  type(box, '');
  screen.getByText(/Please fill this in/);
  async function refuse(value: string, messages: readonly string[], failure: string): Promise<void> {
    type(box, value);
    press('Confirm');
    const refusal = await overList();
    expect(refusal.getAllByText(/[.:]$/).map((line) => line.textContent)).toEqual(messages);
    press('OK', refusal);
    expect(document.activeElement).toBe(box);
    screen.getByText(failure);
  }
  const isIncomplete = 'The safety check is not complete yet.';
  await refuse('3 V', [isIncomplete], 'Please enter a number: -5 to 5 V');
  const isUnsafe = 'Make it safe before you start. Not safe or not answered yet:';
  await refuse('9', [isIncomplete, isUnsafe], 'Out of range: -5 to 5 V');
  screen.getByText('This has to be answered.');

  await secureArea();
  await refuse('3 V', ['Please enter a number.'], 'Please enter a number: -5 to 5 V');
  type(box, '0,2');
  expect(document.querySelector('[aria-invalid]')).toBeNull();
  press('Confirm');
  press('Confirm');
  expect(await end).toBe('passed');
  expect(await app.onServer()).toEqual(['0.2', 'Yes']);
  expect(
    app.server.store
      .table('SafetyCheckLog')
      .all()
      .filter((log) => log.ServiceAssignmentID === assignment(2)),
  ).toHaveLength(1);
});

test('cancelling asks only after an entry; a new check begins empty, and the office keeps the old one until it is saved', async () => {
  const app = await beforeWork();
  const kept = app.runSafetyCheck({ id: assignment(2) }, { keepsValues: true });
  const box = await voltage();
  expect(box.value).toBe('4');
  type(box, '3');
  press('Cancel');
  press('Keep editing', await overList());
  expect((await voltage()).value).toBe('3');
  press('Cancel');
  press('Discard', await overList());
  expect([await kept, await app.onServer()]).toEqual(['closed', ['4', '']]);

  const anew = app.runSafetyCheck({ id: assignment(2) });
  await vi.waitFor(async () => expect((await voltage()).value).toBe(''));
  press('Cancel');
  expect([await anew, await app.onServer()]).toEqual(['closed', ['4', '']]);
  expect(await app.runSafetyCheck({ id: assignment(1) })).toBe('nothing to check');
});

test('a check that is closed before the server has answered clears nothing', async () => {
  const app = await beforeWork();
  const first = app.runSafetyCheck({ id: assignment(2) }, { keepsValues: true });
  await voltage();
  press('Cancel');
  await first;
  const { fetch } = app.device;
  let answer = (): void => undefined;
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  app.device.fetch = (request) => answered.then(() => fetch(request));
  const second = app.runSafetyCheck({ id: assignment(2) });
  await screen.findByLabelText(/^Voltage at the isolator/);
  press('Cancel');
  expect(await second).toBe('closed');
  answer();
  expect((await app.onServer())[0]).toBe('4');
});

test('the tasks of a new version begin empty, and what is then entered is saved and stays', async () => {
  const app = await beforeWork({ NewVersion: 1 });
  const end = app.runSafetyCheck({ id: assignment(2) }, { keepsValues: true });
  expect((await voltage()).value).toBe('');
  type(await voltage(), '1');
  await secureArea();
  press('Confirm');
  expect([await end, await app.onServer()]).toEqual(['passed', ['1', 'Yes']]);
  void app.runSafetyCheck({ id: assignment(2) }, { keepsValues: true });
  expect((await voltage()).value).toBe('1');
});

test.each([
  ['taken out again', true],
  ['not reported anew', false],
])('a value that is %s is gone at the office and here', async (_, keepsValues) => {
  const app = await beforeWork();
  app.dispatch('FIELD_SERVICE_SETTINGS_RECEIVED', {
    ...fieldServiceSettings,
    reportingsafetyinspectionmandatory: 'false',
    reportsafetyinspectionagaintaskfailed: 'false',
  });
  const end = app.runSafetyCheck({ id: assignment(2) }, { keepsValues });
  const box = await voltage();
  if (keepsValues) type(box, '');
  await secureArea();
  press('Confirm');
  expect(await end).toBe('passed');
  void app.runSafetyCheck({ id: assignment(2) }, { keepsValues: true });
  expect((await voltage()).value).toBe('');
  expect(await app.onServer()).toEqual(['', 'Yes']);
});

test.each([
  [{ NewVersion: 1 }, '- Inspection 2', 'REVERT_ENTITY_SUCCESS', 'closed'],
  [{ Status: 198 }, '- 2 | Safety check', 'CANCEL_ENTITY_SUCCESS', 'nothing to check'],
])(
  'an element with %o is given up once its notice is confirmed',
  async (inspection, line, action, expected) => {
    const app = await beforeWork(inspection, 'HandleCreateEventsWithExistingEntities');
    const end = app.runSafetyCheck({ id: assignment(2) });
    const notice = await overList();
    notice.getByText(line);
    expect(app.heard).not.toContain(action);
    press('Confirm', notice);
    expect(await end).toBe(expected);
    expect(app.heard).toContain(action);
  },
);

test('with remarks each task has an input for every column, and no remark outlasts the value that it explains', async () => {
  const app = await beforeWork({}, 'AllowRemarksAgainstSafetyCheckTasks');
  const { DialogAPI } = await import('tavrin-common/api/DialogAPI');
  const { TableIDs } = await import('tavrin-common/common/constants');
  const { DialogUtils } = await import('tavrin-common/common/dialogs/DialogUtils');
  const { dialog } = await DialogAPI.getParsedDialogMeta(TableIDs.ServiceAssignment);
  const FieldAttributes = DialogUtils.getFieldsByType(dialog, ['EditableFilterControl'])
    .map((field) => field['@attributes'])
    .find(({ filtergroupid }) => filtergroupid?.toUpperCase() === filterGroup(7));
  app.ServiceAssignmentLocalStorage.safetyInspectionGroup.set({
    DialogGroupID: '',
    FilterGroupID: filterGroup(7),
    FieldAttributes,
  });

  const end = app.runSafetyCheck({ id: assignment(2) });
  const task = within(await screen.findByRole('group', { name: 'Voltage at the isolator (5 V at most)' }));
  const [value, remark] = [task.getByLabelText(/^Result/), task.getByLabelText<HTMLInputElement>(/^Remark/)];
  type(value, '9');
  type(remark, 'Still live');
  await secureArea();
  press('Confirm');
  press('OK', await overList());
  expect(remark.value).toBe('');
  type(value, '0');
  type(remark, 'Locked out');
  press('Confirm');
  expect([await end, await app.onServer()]).toEqual(['passed', ['0', 'Yes']]);
  const remarkAtOffice = () =>
    app.server.store.table('ServiceAssignmentElementValue').get(elementValue(201))?.Remark;
  expect(remarkAtOffice()).toBe('Locked out');

  const next = app.runSafetyCheck({ id: assignment(2) });
  const again = within(await screen.findByRole('group', { name: 'Voltage at the isolator (5 V at most)' }));
  await vi.waitFor(() => expect(again.getByLabelText(/^Result/).matches(':enabled')).toBe(true));
  type(again.getByLabelText(/^Result/), '1');
  await secureArea();
  press('Confirm');
  expect([await next, await app.onServer(), remarkAtOffice()]).toEqual(['passed', ['1', 'Yes'], '']);
});

test.each([
  [2003, /Area secured\? Yes/],
  [1, 'Nothing here.'],
])('the log entry %s', async (key, shown) => {
  await atWork();
  const { SafetyCheckNotebook } = await import('./SafetyCheckNotebook');
  render(<SafetyCheckNotebook serviceAssignmentId={assignment(3)} serviceAssignmentTimeID={other(key)} />);
  expect(await screen.findByText(shown)).toBeTruthy();
});
