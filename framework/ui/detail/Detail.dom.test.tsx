/*
 * Mounts the detail form in jsdom on a given dialog and record, works it as a technician would,
 * and compares the DOM with the changes the store holds. A test hands over its definition and
 * record, waits for the tab panel, begins an edit, then types, presses or sends an event. The
 * store, the renderers and the local storage outlive a test, so what one leaves behind reaches the
 * next unless it is cleared. The jsdom import stands first because modules are evaluated in the
 * order of their imports, and those after it may need a document.
 */
import '../testing/jsdom';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { DetailActionCreator } from '../../actions/DetailActionCreator';
import { EntityAPI } from '../../api/EntityAPI';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import type { DialogDefinition } from '../../common/records/dialogs';
import type { EntityRecord } from '../../common/records/uploads';
import { DialogLocalStorage } from '../../common/storage/DialogLocalStorage';
import { eventEmitter } from '../../core/eventEmitter';
import { DetailStore } from '../../stores/DetailStore';
import { listen } from '../kit/follow';
import { Detail } from './Detail';
import type { DetailProps } from './detailProps';
import { renderers } from './factory/renderers';
import { dialogOf, field, group, mainTableId, order, provide, when } from './testing/definitions';

// Unmounts first, so that no form still on the page answers to the emptying of the store.
// Renderers that a test has registered are not taken out again here.
afterEach(() => {
  cleanup();
  DetailStore.clearAll();
  localStorage.clear();
  vi.restoreAllMocks();
});

/**
 * Reads the store anew at each call. The keys carry their table, as in `Contact.A`, and an empty
 * object means that nothing waits to be saved.
 */
const changes = () => DetailStore.getDeltaEntityData();
/**
 * The input type is a claim to the compiler alone: outside an edit, or while a field is locked,
 * the label leads to an OUTPUT. Such a field is compared by `textContent`, since `value` tells
 * about inputs.
 */
const box = (label: string) => screen.getByLabelText<HTMLInputElement>(label);
const press = (name: string, role = 'button') => fireEvent.click(screen.getByRole(role, { name }));
/**
 * Sends no blur, so the field is left as it is between two keys. Tests of what Save or the end of
 * an edit does with unfinished typing depend on this; use `enter` where the value must have
 * reached the store.
 */
const type = (label: string, value: string) => fireEvent.input(box(label), { target: { value } });
function enter(label: string, value: string): void {
  type(label, value);
  fireEvent.blur(box(label));
}
/**
 * Drops all pending changes before it switches the mode, in both directions. `edit(false)`
 * therefore ends an edit without saving, and a test that wants to keep earlier entries must set
 * the mode on the store itself.
 */
const edit = (isOn = true) =>
  act(() => {
    DetailStore.clearDeltaEntityValueMap();
    DetailStore.setIsEditMode(isOn);
  });
/**
 * The async `act` also lets the promises that the event sets off run on, so a read begun by it can
 * be drawn before the next line.
 */
const syncEnds = () => act(async () => void eventEmitter.emit('QM_SYNC_WITH_SUCCESS', { queueId: 'other' }));
/**
 * The texts come in the order in which they are listed, and the array is empty when no list is
 * drawn.
 */
const faults = () => [...document.querySelectorAll('.definition-faults li')].map((item) => item.textContent);

/**
 * The answers are provided before the form is mounted, because mounting makes it read. The record
 * is not copied on the way: a test that changes its object afterwards changes what the next read
 * brings. `props` come last, so they can replace the key `C1`.
 */
async function show(dialog: DialogDefinition, record: EntityRecord, props: DetailProps = {}) {
  const given = provide(dialog, record);
  const view = render(<Detail mainTableId={mainTableId} primaryKey="C1" {...props} />);
  await screen.findByRole('tabpanel');
  return { ...given, ...view };
}
const plain = dialogOf([group('One', [field('A'), field('Count', { dbtype: 'int' })])]);

test('what was typed just before Save is saved, once; a text that is no value stops the save', async () => {
  const [saved, displayErrorMsg] = [[] as unknown[], vi.fn()];
  // The promise is never resolved, so the first save stays under way for the whole test. That is
  // what the second press of Save has to run into.
  const onSave = (action: string) => new Promise<boolean>(() => saved.push([action, changes()]));
  await show(plain, { A: 'old', Count: 1 }, { onSave, displayErrorMsg });
  edit();
  // The column is an int, so 1.5 is refused although it is a number. The save callback must not be
  // reached, and the message begins with the field's label.
  type('Count', '1.5');
  press('Save');
  expect([saved, displayErrorMsg.mock.calls]).toEqual([[], [['Count: Please enter a number.']]]);

  // Neither field is left before Save is pressed, so Save itself has to fetch both texts. The
  // count arrives as the number 2, not as text.
  type('Count', '2');
  type('A', 'new');
  press('Save');
  press('Save');
  expect(saved).toEqual([['saveAsCache', { 'Contact.A': 'new', 'Contact.Count': 2 }]]);
});

test('an edit that the screen ends takes along what was typed last, and what the triggers made of it', async () => {
  const dialog = dialogOf(
    [group('One', [field('A'), field('B'), field('C')])],
    [when('A', 'x', order('hide', 'B'))],
  );
  // C starts with a text of its own, so that the end of the edit has something to return to.
  await show(dialog, { A: '', B: '', C: 'old' });
  edit();
  enter('A', 'x');
  // B is hidden by the trigger, and the one mark "Changed" belongs to A.
  expect([screen.queryByLabelText('B'), screen.getAllByText('Changed').length]).toEqual([null, 1]);
  type('C', 'half');
  // "half" was never followed by a blur. It must not be written late, after the changes have been
  // dropped, or it would turn up as a change outside an edit.
  edit(false);
  expect([changes(), box('B').tagName, box('C').textContent]).toEqual([{}, 'OUTPUT', 'old']);
});

test('the end of a queue reads the record again, but not before its edit has ended', async () => {
  const record = { A: 'first', Count: 1 };
  const { reads } = await show(plain, record);
  // The provided read hands out this same object, so the office's change is made by writing to it.
  record.A = 'second';
  await syncEnds();
  await screen.findByText('second');

  edit();
  enter('A', 'typed');
  record.A = 'third';
  await syncEnds();
  // Two reads: the one of mounting and the one after the first queue. The queue that ended during
  // the edit has not added a third yet.
  expect([reads.mock.calls.length, box('A').value, DetailStore.isEditMode()]).toEqual([2, 'typed', true]);
  // No further queue ends here. The read that was put off must follow from the end of the edit
  // alone.
  edit(false);
  await screen.findByText('third');
});

test('an edit that goes on after a restart opens at the tab with its entries', async () => {
  const dialog = dialogOf([group('One', [field('A')]), group('Two', [field('B')])]);
  const { unmount } = await show(dialog, { A: '', B: '' });
  press('Two', 'tab');
  edit();
  enter('B', 'half a sentence');
  // Unmounting, the dispatch and the emptied dialog storage together play the restart. The entry
  // has to survive all three.
  unmount();
  dispatch('PREFETCH_STARTED');
  DialogLocalStorage.clearAllStorage();
  await show(dialog, { A: '', B: '' });
  // `edit` would not do here, since it clears the changes first and would throw away the very
  // entry that is expected back.
  act(() => DetailStore.setIsEditMode(true));
  expect(box('B').value).toBe('half a sentence');
});

test('what the device has shows at once, and an edit begins with what the server answers', async () => {
  const { reads } = provide(plain, {});
  const recordWith = (A: string) => ({
    Entity: { Contact: { PrimaryKey: 'C1', A, Count: 1 } },
    CacheStatus: null,
    ChildFilterParams: null,
  });
  vi.spyOn(EntityAPI, 'fetchKeptEntity').mockResolvedValue(recordWith('kept'));
  // Replaced as soon as the promise below is made, because its executor runs at once. The server's
  // answer then stays open until the test calls this.
  let answer = (): void => undefined;
  reads.mockReturnValue(
    new Promise((resolve) => {
      answer = () => resolve(recordWith('changed by the office'));
    }),
  );
  render(<Detail mainTableId={mainTableId} primaryKey="C1" />);
  await screen.findByText('kept');
  edit();
  // The edit has been asked for but has not begun: the kept value is still shown as plain output
  // while the server's answer is open.
  expect([box('A').tagName, DetailStore.isEditMode()]).toEqual(['OUTPUT', false]);
  await act(async () => answer());
  // The edit is not asked for a second time. The earlier wish takes effect with the answer, and
  // the field begins with the office's value, not with "kept".
  await waitFor(() => expect([box('A').tagName, box('A').value]).toEqual(['INPUT', 'changed by the office']));
});

test('a new record shows its quick-entry tab alone, and is made only once', async () => {
  const dialog = dialogOf([
    group('Usual', [field('A')]),
    group('Quick', [field('B')], { quickentry: 'true' }),
  ]);
  // The key is the string `Undefined`, not the missing value; with it the form creates a record,
  // which `creations` counts.
  const hasQuickEntryCallback = vi.fn();
  const { creations } = await show(
    dialog,
    { A: '', B: '' },
    { primaryKey: 'Undefined', hasQuickEntryCallback },
  );
  expect(screen.getAllByRole('tab').map((tab) => tab.textContent)).toEqual(['Quick']);
  // The stored index still counts the tab that quick entry leaves out: Usual is 0, so Quick is 1
  // although it stands alone.
  expect(DialogLocalStorage.getState('FORM')?.selectedTabIndex).toBe(1);
  await waitFor(() => expect(hasQuickEntryCallback.mock.calls).toEqual([[true]]));

  // There is no call of `edit` before this, as a new record can be typed into at once. A queue
  // that ends now, or after the edit, must not create a second record over it.
  enter('B', 'typed');
  await syncEnds();
  expect(box('B').value).toBe('typed');
  edit(false);
  await syncEnds();
  expect([creations.mock.calls.length, DetailStore.isEditMode()]).toEqual([1, false]);
});

test('tabs are locked during an edit, and the selected one stays when a trigger hides one before it', async () => {
  // The trigger hangs on a field of the second tab and hides the first, so the selected tab moves
  // up by one place.
  const hideFirst = when('B', 'x', { type: 'group', id: 'First', action: 'hide' });
  const groups = [
    group('First', [field('A', { readonly: '1' })]),
    group('Second', [field('B')]),
    group('Third'),
  ];
  const onGroupChanged = vi.fn();
  await show(dialogOf(groups, [hideFirst]), { A: '', B: '' }, { onGroupChanged });
  // The one field of First is readonly, so the report for that tab is true; Second has a field
  // that can be edited and turns it to false.
  await waitFor(() => expect(onGroupChanged.mock.lastCall?.[0].isActiveTabFieldsAllReadOnly).toBe(true));
  press('Second', 'tab');
  expect(onGroupChanged.mock.lastCall?.[0].isActiveTabFieldsAllReadOnly).toBe(false);
  edit();
  // This press must come to nothing, because the edit has locked the tabs. It has to come before
  // the entry, which takes the tab First away.
  press('First', 'tab');
  enter('B', 'x');
  expect(screen.getByRole('tab', { selected: true }).textContent).toBe('Second');
  // Of three tabs two are left, and the stored index of Second has gone from 1 to 0. Had it stayed
  // 1, it would point to Third.
  expect([screen.getAllByRole('tab').length, DialogLocalStorage.getState('FORM')?.selectedTabIndex]).toEqual([
    2, 0,
  ]);
});

test('tabs are free again as soon as the screen says that its edit has ended', async () => {
  const { rerender } = await show(plain, { A: '', Count: 1 }, { isEditMode: true });
  const lock = () => screen.getByRole('tab').getAttribute('aria-disabled');
  expect(lock()).toBe('true');
  rerender(<Detail mainTableId={mainTableId} primaryKey="C1" isEditMode={false} />);
  // Read straight after the new props, without waiting, so an unlocking that came with some later
  // event would fail here.
  expect(lock()).toBeNull();
});

test('triggers set each other off, also on other tabs; a value of loading is written only in an edit', async () => {
  const onLoad = { ...when('A', 'old', order('setvalue', 'Given', 'default')), event: 'onload' as const };
  const triggers = [
    onLoad,
    when('A', 'x', order('setvalue', 'B', 'y')),
    when('B', 'y', order('clearvalue', 'C')),
  ];
  const dialog = dialogOf(
    [group('One', [field('A'), field('Given')]), group('Two', [field('B'), field('C')])],
    triggers,
  );
  await show(dialog, { A: 'old', Given: null, B: null, C: 'full' });
  // The load trigger's value is shown at once, but outside an edit it must not become a pending
  // change.
  expect([box('Given').textContent, changes()]).toEqual(['default', {}]);
  edit();
  // With the edit the default is written, yet the record does not count as changed: the technician
  // has not done anything, and no field is marked.
  expect([changes(), DetailStore.isEntitiesChanged()]).toEqual([{ 'Contact.Given': 'default' }, false]);
  expect(screen.queryByText('Changed')).toBeNull();
  // One entry runs through two triggers: A becomes "x", which sets B to "y", which clears C. B and
  // C lie on the other tab, and the cleared C is kept as an empty text, not as null.
  enter('A', 'x');
  expect(changes()).toMatchObject({ 'Contact.A': 'x', 'Contact.B': 'y', 'Contact.C': '' });
});

test('what the form has given during an edit is worked out anew from a later answer, and what was typed stays', async () => {
  const triggers = [{ ...when('A', 'old', order('setvalue', 'Given', 'default')), event: 'onload' as const }];
  const dialog = dialogOf([group('One', [field('A'), field('Given'), field('Typed')])], triggers);
  await show(dialog, { A: 'old', Given: null, Typed: null });
  edit();
  enter('Typed', 'mine');
  expect(box('Given').value).toBe('default');
  // A is no longer "old", so the load trigger does not hold for this answer. The pending "default"
  // has to go and the office's value shows, while the typed entry stands against the office's own.
  const Contact: EntityRecord = { A: 'new', Given: 'office', Typed: 'office' };
  const answer = { entityData: { Contact }, cacheStatus: null, childFilterParams: null };
  act(() => dispatch('FETCH_ALL_ENTITY_DONE', answer));
  expect([box('Given').value, changes()]).toEqual(['office', { 'Contact.Typed': 'mine' }]);
});

test('a field shows what the form has kept when a trigger takes its value back', async () => {
  const dialog = dialogOf(
    [group('One', [field('A'), field('Tick', { type: 'CheckBox', dbtype: 'int' })])],
    [when('A', 'bad', order('clearvalue', 'A')), when('Tick', '1', order('clearvalue', 'Tick'))],
  );
  await show(dialog, { A: '', Tick: 0 });
  edit();
  // The last two entries are the hard case. After the third the form holds an empty text, and
  // after the fourth it holds the same again, so a field that followed only a change of the kept
  // value would go on showing "bad".
  const shown = ['bad', 'fine', 'bad', 'bad'].map((typed) => {
    enter('A', typed);
    return box('A').value;
  });
  fireEvent.click(screen.getByRole('checkbox'));
  expect([shown, screen.getByRole<HTMLInputElement>('checkbox').checked]).toEqual([
    ['', 'fine', '', ''],
    false,
  ]);
});

test('a choice fills only what follows from it, and takes back only what it has given', async () => {
  // Plays the answer to a choice in Kind: the values that follow from it, by bare column name,
  // with the control they come from.
  const follow = (values: object) =>
    act(() => dispatch('CHANGE_VALUES_FINISHED', { ...values, controlName: 'Contact.Kind' }));
  const fields = ['Kind', 'City', 'Zip', 'Name'].map((name) => field(name));
  await show(dialogOf([group('One', fields)]), { Kind: '', City: '', Zip: '', Name: '' });
  edit();
  enter('Name', 'Typed');
  follow({ City: 'Oslo', Zip: '0150' });
  enter('Zip', '0160');
  // The second choice brings nothing. City still holds what the first gave and goes to null; Zip
  // was typed over from 0150 to 0160 and is now the technician's; Name was never given.
  follow({});
  expect(changes()).toMatchObject({ 'Contact.City': null, 'Contact.Zip': '0160', 'Contact.Name': 'Typed' });
});

test('what is typed stays when another choice would fill it, but no unit and no serial number of the one before', async () => {
  const fields = [field('Price'), field('Unit', { codegroupid: 'UNITS' }), field('SerialNumber')];
  await show(dialogOf([group('One', fields)]), { Price: '', Unit: '', SerialNumber: '' });
  edit();
  for (const name of ['Price', 'Unit', 'SerialNumber']) enter(name, 'Own');
  // All three fields hold a typed "Own". Price keeps it, while the unit and the serial number are
  // replaced, since those of another item would be wrong for this one.
  const values = { Price: '5', Unit: 'l', SerialNumber: 'S-2', controlName: 'Contact.Item' };
  act(() => dispatch('CHANGE_VALUES_FINISHED', values));
  expect(changes()).toEqual({ 'Contact.Price': 'Own', 'Contact.Unit': 'l', 'Contact.SerialNumber': 'S-2' });
});

test('another kind of address empties the place of the earlier one, with what it had filled', async () => {
  // The value of Kind picks the entry of `Switch`: 1 stands for an address, 2 for a piece of
  // equipment. `City` is what a chosen place fills in.
  const place = {
    Cmp: 'Contact.Kind',
    SetTbl: 'Contact',
    SetVal: ['City'],
    Switch: { 1: ['AccountAddress', 'AccountID=Contact.AccountID', '='], 2: ['Equipment', '', '='] },
  };
  const fields = [field('Kind'), field('Place', {}, place), field('City'), field('Name')];
  await show(dialogOf([group('One', fields)]), { Kind: '1', Place: 'p-1', City: 'Leeds', Name: 'Kept' });
  edit();
  enter('Name', 'Also kept');
  // A change in some other field must leave the place alone; it is emptied by a change of Kind,
  // not by every new drawing.
  expect(changes()).toEqual({ 'Contact.Name': 'Also kept' });
  enter('Kind', '2');
  expect(changes()).toMatchObject({ 'Contact.Place': null, 'Contact.City': null });
});

test('a refresh during an edit keeps the entries and what they have hidden', async () => {
  const dialog = dialogOf(
    [group('One', [field('A'), field('B'), field('C')])],
    [when('A', 'x', order('hide', 'B'))],
  );
  const record = { A: '', B: '', C: 'old' };
  const { rerender } = await show(dialog, record);
  edit();
  enter('A', 'x');
  // C has not been touched in the edit, so it may take the new value. Waiting for that value
  // proves that the refresh has arrived before A and B are looked at.
  record.C = 'new';
  rerender(<Detail mainTableId={mainTableId} primaryKey="C1" reloadKey={1} />);
  await screen.findByDisplayValue('new');
  expect([box('A').value, screen.queryByLabelText('B')]).toEqual(['x', null]);
});

test("Save agrees with the stars, also with those of a field's own rule, and marks what is empty", async () => {
  // With A empty, B is not mandatory and C is not shown, so nothing is missing. With "x" in A both
  // are required and empty, which gives the two messages.
  const rule = (Action: string) => ({ Col: [['Contact.A']], Optr: [['==']], TriggerVal: [['x']], Action });
  const fields = [
    field('A'),
    field('B', {}, rule('Mandatory')),
    field('C', { mandatory: '1' }, rule('Show')),
  ];
  await show(dialogOf([group('One', fields)]), { A: '', B: '', C: '' });
  edit();
  expect(DetailStore.validateMandatory()).toBe(true);
  enter('A', 'x');
  // Validating also marks the fields, so it runs within `act`. The `void` keeps its result from
  // being returned to `act`.
  act(() => void DetailStore.validateMandatory());
  expect(screen.getAllByText("Can't be blank.")).toHaveLength(2);
  enter('B', 'filled');
  expect([box('B').ariaInvalid, box('C').ariaInvalid]).toEqual([null, 'true']);
});

// A single blank still counts as empty, and "x" is no number for the int column. Each right text
// is typed without a blur, so the message has to go with the key and not on leaving the field.
test.each([
  ['A', ' ', 'f'],
  ['Count', 'x', '2'],
])(
  'the message under the empty field %s stays with "%s", and goes as soon as "%s" is typed',
  async (name, wrong, right) => {
    const must = { mandatory: '1' };
    await show(dialogOf([group('One', [field('A', must), field('Count', { ...must, dbtype: 'int' })])]), {
      A: '',
      Count: null,
    });
    edit();
    act(() => void DetailStore.validateMandatory());
    type(name, wrong);
    expect(box(name).ariaInvalid).toBe('true');
    type(name, right);
    expect(box(name).ariaInvalid).toBeNull();
  },
);

test('a collapsed section opens for a field that is refused, and stays open once that is filled', async () => {
  const section = {
    '@attributes': { id: 'One', translatedname: 'Deliver to', collapsible: 'true' },
    fields: { field: [field('A', { mandatory: '1' })] },
  };
  await show(dialogOf([{ ...group('One'), section: [section] }]), { A: '' });
  // The field stays in the document while its section is closed, under an ancestor with `hidden`,
  // so its label finds it either way.
  const isOpen = () => !box('A').closest('[hidden]');
  edit();
  expect(isOpen()).toBe(false);
  act(() => void DetailStore.validateMandatory());
  expect(isOpen()).toBe(true);
  enter('A', 'x');
  // Filling the field removes the reason for opening the section, but closing it now would take
  // the field away from under the technician's hands.
  expect([box('A').ariaInvalid, isOpen()]).toEqual([null, true]);
});

test('Save opens the section of a field that holds no value of its form', async () => {
  const section = {
    '@attributes': { id: 'One', translatedname: 'Deliver to', collapsible: 'true' },
    fields: { field: [field('A', {}, { type: '@FormatField', Format: ['nnnn'] })] },
  };
  await show(dialogOf([{ ...group('One'), section: [section] }]), { A: '1234' });
  edit();
  // "12" is too short for the format `nnnn`. The section stays closed at first, and Save is what
  // brings the field into view.
  enter('A', '12');
  expect(box('A').closest('[hidden]')).toBeTruthy();
  fireEvent.click(screen.getByRole('button', { name: 'Save' }));
  expect(box('A').closest('[hidden]')).toBeNull();
  // `getByText` throws when it finds nothing, so this line is a check in itself.
  screen.getByText('Enter it like this: 1234');
  enter('A', '1234');
  expect(box('A').ariaInvalid).toBeNull();
});

test('a faulty definition draws the rest, does no harm, and says each fault once', async () => {
  const warn = vi.spyOn(LoggerUtils, 'warn').mockReturnValue();
  // Serves as label and as value, and must come out as plain text in both places, without an image
  // element being made.
  const markup = '<img src=x onerror=alert(1)>';
  // Every plain object inherits a `constructor`, so a careless lookup by type would find something
  // to draw. Gone is left out of the record on purpose.
  const fields = [field('A'), field('Odd', { type: 'constructor', translatedname: markup }), field('Gone')];
  // One trigger with three faults: action, column and operator. Each is to be named by itself,
  // with triggers counted from 1.
  const broken = {
    ...when('A', '1', order('explode', 'A')),
    conditions: [{ column: 'Nowhere.X', operator: 'near' }],
  };
  // Runs in a circle: A goes from "1" over empty to "2", and over empty back to "1". The form has
  // to stop by itself and name the column.
  const loop = [
    when('A', '1', order('clearvalue', 'A'), order('setvalue', 'A', '2')),
    when('A', '2', order('clearvalue', 'A'), order('setvalue', 'A', '1')),
  ];
  const dialog = dialogOf([group('One', fields)], [broken, ...loop]);
  // The form is opened twice, and the entry made twice in each. The list shows six faults both
  // times, but the log gets six in all, not twelve.
  for (const _ of ['first', 'again']) {
    const { unmount } = await show(dialog, { A: '', Odd: markup });
    edit();
    enter('A', '1');
    enter('A', '1');
    expect([box(markup).textContent, document.querySelector('img')]).toEqual([markup, null]);
    expect(faults().sort()).toEqual([
      'The field Contact.Odd has the unknown type "constructor".',
      'The record has no column Contact.Gone.',
      'The triggers of Contact.A set each other off without end.',
      'Trigger 1 names the missing column Nowhere.X.',
      'Trigger 1 names the unknown action "explode".',
      'Trigger 1 names the unknown operator "near".',
    ]);
    unmount();
  }
  expect(warn).toHaveBeenCalledTimes(6);
});

test('a record that the server may lack says nothing of the definition', async () => {
  const { reads } = provide(dialogOf([group('One', [field('A'), field('Gone')])]), {});
  const Contact: EntityRecord = { A: 'made here' };
  const record = { Entity: { Contact }, CacheStatus: null, ChildFilterParams: null };
  // The first answer names Contact as a table of the device, and its missing column is not
  // reported. The second comes without that list, so the same gap is then a fault of the
  // definition.
  reads.mockResolvedValueOnce({ ...record, tablesOfDevice: ['Contact'] }).mockResolvedValue(record);
  render(<Detail mainTableId={mainTableId} primaryKey="C1" />);
  await screen.findByRole('tabpanel');
  expect(faults()).toEqual([]);
  await syncEnds();
  await waitFor(() => expect(faults()).toEqual(['The record has no column Contact.Gone.']));
});

test('a control that fails takes no other field with it', async () => {
  // Throws while being drawn, which the boundary around each field catches. The entry stays
  // registered for the tests that follow, so its name must not be one of a real control.
  renderers.set('Failing', () => {
    throw new Error('No');
  });
  await show(dialogOf([group('One', [field('A', { type: 'Failing' }), field('B')])]), { A: 'a', B: 'b' });
  await waitFor(() => expect(faults()).toEqual(['The field Contact.A cannot be drawn: No']));
  expect([box('A').textContent, box('B').textContent]).toEqual(['a', 'b']);
});

test('a quantity keeps its decimals while they are typed, and does not step below zero', async () => {
  await show(dialogOf([group('One', [field('A', { type: 'QuantityControl' })])]), { A: 0 });
  edit();
  press('Decrease');
  expect(box('A').value).toBe('0');
  // These are the two states of deleting the last digit of 1.05. The form keeps the number 1, but
  // a field redrawn from it would show "1" and lose the decimals that are still being typed.
  for (const typed of ['1.05', '1.0']) type('A', typed);
  expect([box('A').value, changes()]).toEqual(['1.0', { 'Contact.A': 1 }]);
});

test('rules that cannot be read drop the form, and name their field', async () => {
  provide(dialogOf([group('One', [field('A', { userdefineddata: 'VOKL@X={%22Max' })])]), {});
  const PARSE_DIALOG_FAILED = vi.fn();
  // Has to listen before the form is mounted, or the event could be missed. The store outlives the
  // test, so the listener is taken off at the end.
  const stop = listen(DetailStore, { PARSE_DIALOG_FAILED });
  render(<Detail mainTableId={mainTableId} primaryKey="C1" />);
  await screen.findByText('One: Contact.A');
  expect(PARSE_DIALOG_FAILED.mock.calls).toEqual([[{ groupName: 'One', fieldName: 'Contact.A' }]]);
  stop();
});

test('a record that could not be read is tried again by its button; one that shows outlives a failure', async () => {
  const { reads } = provide(plain, { A: 'there', Count: 1 });
  reads.mockRejectedValueOnce(new Error('No'));
  render(<Detail mainTableId={mainTableId} primaryKey="C1" />);
  fireEvent.click(await screen.findByRole('button', { name: 'Reload' }));
  await screen.findByText('there');

  reads.mockRejectedValueOnce(new Error('No'));
  // Listens before asking for the refresh, and goes on once the store has reported the failure.
  // Without that wait the text would be found merely because nothing had happened yet.
  await act(async () => {
    await new Promise((failed) => {
      const stop = listen(DetailStore, { MAINTABLE_ENTITY_FETCH_FAILED: () => failed(stop()) });
      DetailActionCreator.onDetailRefresh();
    });
  });
  screen.getByText('there');
});

test('the late answer for a record that was left does not replace the next one', async () => {
  const { reads } = provide(plain, { A: 'next', Count: 1 });
  let answer = (): void => undefined;
  const left: EntityRecord = { A: 'left', Count: 1 };
  const late = { Entity: { Contact: left }, CacheStatus: null, ChildFilterParams: null };
  reads.mockImplementationOnce(
    () =>
      new Promise((resolve) => {
        // Set when the form makes its read, not before. Hence the wait for the call below: until
        // then `answer` does nothing, and the test would pass without any late answer.
        answer = () => resolve(late);
      }),
  );
  const { rerender } = render(<Detail mainTableId={mainTableId} primaryKey="C1" />);
  await waitFor(() => expect(reads).toHaveBeenCalled());
  rerender(<Detail mainTableId={mainTableId} primaryKey="C2" />);
  await screen.findByText('next');
  await act(async () => answer());
  screen.getByText('next');
});

test('the fields of a part that could not be read are locked, until it is read again', async () => {
  const phone = field('Phone', { name: 'Address.Phone' });
  const subtables = { table: [{ '@attributes': { name: 'Address', tableid: 'F1' } }] };
  const { reads } = provide({ ...dialogOf([group('One', [field('A'), phone])]), subtables }, {});
  const record = {
    Entity: { Contact: { PrimaryKey: 'C1', A: '' } },
    CacheStatus: null,
    ChildFilterParams: null,
  };
  // Only the first answer says that Address could not be read. Phone is then locked even in an
  // edit, while A, from a table that was read, stays open.
  reads.mockResolvedValueOnce({ ...record, unreadTables: ['Address'] }).mockResolvedValue(record);
  render(<Detail mainTableId={mainTableId} primaryKey="C1" />);
  await screen.findByRole('tabpanel');
  edit();
  expect([box('A').tagName, box('Phone').tagName]).toEqual(['INPUT', 'OUTPUT']);
  // Pressed while the edit is on: this read is asked for by hand and is not put off to the end of
  // the edit.
  press('Reload');
  await waitFor(() => expect(box('Phone').tagName).toBe('INPUT'));
  expect(screen.queryByRole('button', { name: 'Reload' })).toBeNull();
});

test('an order that could not be read is not said to have no number', async () => {
  const number = field('Order', { name: 'ServiceOrderHead.OrderNumber' });
  const { reads } = provide(dialogOf([group('One', [number])]), {});
  // The assignment points to the order O1, so there is an order even though its own table is
  // missing from the first answer. An empty field is right then; "No number yet" may be said once
  // the order is read and its number is null.
  const Entity = { Contact: { PrimaryKey: 'C1' }, ServiceAssignment: { ServiceOrderHeadID: 'O1' } };
  const record = { Entity, CacheStatus: null, ChildFilterParams: null };
  const ServiceOrderHead = { PrimaryKey: 'O1', OrderNumber: null };
  reads
    .mockResolvedValueOnce({ ...record, unreadTables: ['ServiceOrderHead'] })
    .mockResolvedValue({ ...record, Entity: { ...Entity, ServiceOrderHead } });
  render(<Detail mainTableId={mainTableId} primaryKey="C1" />);
  await screen.findByRole('tabpanel');
  expect(box('Order').textContent?.trim()).toBe('');
  press('Reload');
  await waitFor(() => expect(box('Order').textContent).toBe('No number yet'));
});
