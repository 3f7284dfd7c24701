/*
 * Drives the store of the open form by dispatching a form and then a record, entering values by
 * column name, and reading back what the store makes of them. The stores are single instances
 * shared by all tests, so the form, the application id and the features are reset before each one.
 * Entered values are held apart from the loaded record, and most tests check how the two are
 * compared or merged.
 */
import { beforeEach, expect, test } from 'vitest';
import { typedEntries } from '../common/cache/typedEntries';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { application } from '../common/facts/application';
import { features } from '../common/facts/features';
import type { DialogMeta, DialogTrigger } from '../common/records/dialogs';
import type { EntityMap } from '../common/records/uploads';
import { DetailStore } from './DetailStore';
import { EditableFilterStore } from './EditableFilterStore';
import { InspectionTaskStore } from './InspectionTaskStore';
import { ViewTransactionStore } from './ViewTransactionStore';

/**
 * The id follows from the name, as in 'ServiceAssignment-id'. The test of re-created work orders
 * relies on this when it names a table by its id.
 */
const table = (name: string) => ({ '@attributes': { name, tableid: `${name}-id` } });
/**
 * Every field is mandatory, which the tests of empty fields count on. A field's name is its column
 * with the table in front.
 */
const tab = (name: string, ...fields: string[]) => ({
  '@attributes': { id: `${name}-id`, translatedname: name },
  section: [
    {
      '@attributes': { id: `${name}-section`, translatedname: '' },
      fields: {
        field: fields.map((field) => ({
          '@attributes': { name: field, type: 'SingleLineTextBox', mandatory: '1', translatedname: field },
        })),
      },
    },
  ],
});
/**
 * Applies on loading a record with Status 10, and hides the second tab.
 */
const hideTexts: DialogTrigger = {
  event: 'onload',
  operator: 'and',
  conditions: [{ column: 'ServiceAssignment.Status', operator: 'equal', value: '10' }],
  setters: [{ type: 'group', id: 'texts-id', action: 'hide' }],
};
/**
 * Entering Status 20 makes this trigger order a value for Description, which the test of typed
 * values then overrules.
 */
const describeIt: DialogTrigger = {
  event: 'onchanged',
  operator: 'and',
  conditions: [{ column: 'ServiceAssignment.Status', operator: 'equal', value: '20' }],
  setters: [{ type: 'column', name: 'ServiceAssignment.Description', action: 'setvalue', value: 'usual' }],
};
/**
 * Holds just the parts of a form that these tests need, hence the cast. The main table is a single
 * object, whereas the subtables are an array.
 */
const meta = {
  PrimaryKey: 'form',
  dialog: {
    maintables: { table: table('ServiceAssignment') },
    subtables: { table: [table('ServiceOrderHead')] },
    groups: {
      group: [
        tab('main', 'ServiceAssignment.Description'),
        tab('texts', 'ServiceAssignment.ServiceActionText'),
      ],
    },
    triggers: [hideTexts, describeIt],
  },
} as unknown as DialogMeta;

/**
 * Sends the form before the record, since the triggers and tabs that apply to a record come from
 * the form. It does not clear earlier entries: a test that wants a fresh start calls clearAll
 * first.
 */
function open(entityData: EntityMap): void {
  dispatch('FETCH_DIALOG_DONE', { dialog: meta });
  dispatch('FETCH_ALL_ENTITY_DONE', { entityData, cacheStatus: null, childFilterParams: null });
}

beforeEach(() => {
  DetailStore.clearAll();
  application.id = 'VOKL';
  features.list = [];
});

test('the form knows its tabs when it hears of the record', () => {
  let title: string | null = null;
  const read = (): void => {
    DetailStore.extractDetailsScreenHeaderText();
    title = DetailStore.getDetailScreenHeaderText();
  };
  // The title is read inside the listener, not after open(), so the test fails if the event comes
  // before the tabs are known.
  DetailStore.addListener('ALL_ENTITIES_FETCHED', read);
  open({ ServiceAssignment: { Status: 10 } });
  expect(title).toBe('main');
});

test('what was typed over a value that a trigger has set stays when the record is read again', () => {
  // Enters a value, runs the triggers for changes anew and counts the columns they still want to
  // set. The value has to be written first, so that the triggers see it.
  const ordered = (column: string, value: unknown) => {
    DetailStore.updateDeltaEntityValueMap(`ServiceAssignment.${column}`, value);
    DetailStore.removeColumnSetterFromTriggerMap();
    DetailStore.reEvalTrigger('onchanged', true);
    return DetailStore.getDialogTriggeredMap()?.column.filter(({ setValue }) => setValue).length;
  };
  const record = { ServiceAssignment: { Status: 10, Description: '', ServiceActionText: '' } };
  open(record);
  // Status 20 orders 'usual' for Description, giving 1. Once Description has been typed in, the
  // order is gone, giving 0.
  expect([ordered('Status', 20), ordered('Description', 'typed')]).toEqual([1, 0]);
  // Status 20 and the typed Description outlive this second reading, so the trigger's condition
  // still holds, yet it must not order 'usual' over 'typed' again.
  open(record);
  expect(ordered('ServiceActionText', 'more')).toBe(0);
});

// The comparison ignores the type of a number but not letter case. Null and '' are both nothing,
// whereas 0 is a value, so emptying it is a change.
test.each([
  ['the same number as text', 5, '5', false],
  ['another number', 5, '6', true],
  ['an emptied zero', 0, '', true],
  ['an emptied text', 'abc', undefined, true],
  ['nothing in place of nothing', null, '', false],
  ['another letter case', 'abc', 'ABC', true],
])('%s: changed or not', (_, loaded, entered, isChanged) => {
  open({ ServiceAssignment: { ServiceActionText: loaded } });
  DetailStore.updateDeltaEntityValueMap('ServiceAssignment.ServiceActionText', entered);
  expect(DetailStore.isEntitiesChanged()).toBe(isChanged);
  // The entry shows up here even where it counts as no change, as with '5' over 5. An undefined
  // entry is given as null, and the loaded record itself stays as it was.
  expect(DetailStore.getCurrentEntities(true)).toEqual({
    ServiceAssignment: { ServiceActionText: entered ?? null },
  });
  expect(DetailStore.getEntities()).toEqual({ ServiceAssignment: { ServiceActionText: loaded } });
});

test('names that every object has are no tables, and no kinds of setters', () => {
  // Status 10 meets the condition of this trigger, so the setter is really reached. A lookup of
  // 'constructor' in a plain object would find the one inherited from Object.
  const strange = { ...hideTexts, setters: [{ type: 'constructor' as never, action: 'hide' }] };
  dispatch('FETCH_DIALOG_DONE', { dialog: { ...meta, dialog: { ...meta.dialog, triggers: [strange] } } });
  const entityData = { ServiceAssignment: { Status: 10 } };
  dispatch('FETCH_ALL_ENTITY_DONE', { entityData, cacheStatus: null, childFilterParams: null });
  DetailStore.updateDeltaEntityValueMap('__proto__.toString', 'typed');
  expect(DetailStore.getCurrentEntities(true).toString).toBe(Object.prototype.toString);
});

test('default values alone are no change, and hide none that the technician made', () => {
  open({ ServiceAssignment: { ServiceActionText: null, Description: null } });
  // The last argument marks the value as a default, which by itself does not make the form
  // changed.
  DetailStore.updateDeltaEntityValueMap('ServiceAssignment.ServiceActionText', 'default', null, true);
  expect(DetailStore.isEntitiesChanged()).toBe(false);
  DetailStore.updateDeltaEntityValueMap('ServiceAssignment.Description', 'typed');
  DetailStore.updateDeltaEntityValueMap('ServiceAssignment.Description', 'default', null, true);
  expect(DetailStore.isEntitiesChanged()).toBe(true);
  // Asked about ServiceOrderHead, the answer is no, although ServiceAssignment has a change.
  expect(DetailStore.isEntitiesChanged({ ServiceOrderHead: '' })).toBe(false);
});

test('a write that is called a default afterwards hides no earlier change either', () => {
  open({ ServiceAssignment: { ServiceActionText: null } });
  DetailStore.updateDeltaEntityValueMap('ServiceAssignment.ServiceActionText', 'default');
  // Here the mark comes after the write instead of with it. With one write before it the form
  // counts as unchanged; after the mark was taken off and another write followed, setting it again
  // no longer hides the change.
  DetailStore.setIsForInitialValue(true);
  expect(DetailStore.isEntitiesChanged()).toBe(false);
  DetailStore.setIsForInitialValue(false);
  DetailStore.updateDeltaEntityValueMap('ServiceAssignment.ServiceActionText', 'other default');
  DetailStore.setIsForInitialValue(true);
  expect(DetailStore.isEntitiesChanged()).toBe(true);
});

const at = (time: string): number => Date.parse(`2030-01-01T${time}Z`);
// The record runs from 09:00 to 09:30. A start at 10:00 passes the end, which moves to 10:30 to
// keep the half hour; an end at 08:00 pulls the start to 07:30. A start at 09:15 is still before
// the end and moves nothing. In a ServiceAssignment the other time stays put, even when the start
// passes it.
test.each([
  ['Opportunity', 'StartDATE', '10:00', ['10:00', '10:30']],
  ['Opportunity', 'EndDATE', '08:00', ['07:30', '08:00']],
  ['Opportunity', 'StartDATE', '09:15', ['09:15', '09:30']],
  ['ServiceAssignment', 'StartDATE', '10:00', ['10:00', '09:30']],
])('%s: a new %s of %s', (name, column, time, expected) => {
  const dialog = { ...meta.dialog, maintables: { table: table(name) } };
  dispatch('FETCH_DIALOG_DONE', { dialog: { ...meta, dialog } });
  const record = { StartDATE: at('09:00'), EndDATE: at('09:30') };
  dispatch('CREATE_ENTITY_DONE', { entityName: name, entityData: record });
  const columnName = `${name}.${column}`;
  DetailStore.updateDeltaEntityValueMap(columnName, at(time), { dbType: 'datetime', columnName });
  const { StartDATE, EndDATE } = DetailStore.getCurrentEntities(true)[name] ?? {};
  expect([StartDATE, EndDATE]).toEqual(expected.map(at));
});

test('the reminder of an activity moves with its start', () => {
  application.id = 'HUX';
  const dialog = { ...meta.dialog, maintables: { table: table('Activity') } };
  dispatch('FETCH_DIALOG_DONE', { dialog: { ...meta, dialog } });
  const record = { StartDATE: at('09:00'), EndDATE: at('09:30'), OutlookReminderDATE: at('08:45') };
  dispatch('CREATE_ENTITY_DONE', { entityName: 'Activity', entityData: record });
  const columnName = 'Activity.EndDATE';
  DetailStore.updateDeltaEntityValueMap(columnName, at('08:00'), { dbType: 'datetime', columnName });
  // The end at 08:00 pulls the start from 09:00 to 07:30, and the reminder keeps its 15 minutes
  // before the start: 07:15.
  expect(DetailStore.getDeltaEntityData()['Activity.OutlookReminderDATE']).toBe(at('07:15'));
});

test('an empty mandatory field is named, on the selected tab only', () => {
  open({ ServiceAssignment: { Description: 'x', ServiceActionText: null } });
  // ServiceActionText is empty and mandatory too, but it is on the second tab, which is not
  // selected.
  expect(DetailStore.validateMandatory()).toBe(true);
  const heard: unknown[] = [];
  DetailStore.addListener('VALIDATE_MANDATORY_FAILED', (data) => heard.push(data));
  // Blanks alone count as empty.
  DetailStore.updateDeltaEntityValueMap('ServiceAssignment.Description', '  ');
  expect(DetailStore.validateMandatory('Header')).toBe(false);
  expect(heard).toEqual([
    { dialogClassName: 'Header', columnTranslatedName: 'ServiceAssignment.Description' },
  ]);
});

test('an empty mandatory field is missed also in new work, whose record has no empty columns', () => {
  dispatch('FETCH_DIALOG_DONE', { dialog: meta });
  const missedIn = (ServiceAssignment: EntityMap['ServiceAssignment'], newWork?: 'order') => {
    const entityData = { ServiceAssignment };
    dispatch('FETCH_ALL_ENTITY_DONE', { entityData, cacheStatus: null, childFilterParams: null, newWork });
    return DetailStore.getEmptyMandatoryColumns().length;
  };
  // A column that the record lacks is not missed in ordinary work, but is in new work; one that is
  // there with null is missed in both. The count is 1, not 2, as the second tab's field is left
  // out.
  expect([missedIn({}), missedIn({}, 'order'), missedIn({ Description: null })]).toEqual([0, 1, 1]);
});

test('a refused work order with another equipment is created anew and keeps what was entered', () => {
  open({ ServiceAssignment: { EquipmentID: 'old', ServiceID: 's', Description: 'leaks' } });
  DetailStore.updateDeltaEntityValueMap('ServiceAssignment.EquipmentID', 'new');
  // Re-creation takes both the enabled feature and the code '9': the code without the feature, and
  // the feature with '12', each leave the flag false.
  DetailStore.isEntitiesChanged(null, '9');
  expect(ViewTransactionStore.isDeleteAndCreateNewEntities).toBe(false);
  features.list = [{ FeatureID: 'HandleFailedCreateWOOrWRTransactions', Enabled: true }];
  DetailStore.isEntitiesChanged(null, '12');
  expect(ViewTransactionStore.isDeleteAndCreateNewEntities).toBe(false);
  DetailStore.isEntitiesChanged(null, '9');
  expect(ViewTransactionStore).toMatchObject({
    isDeleteAndCreateNewEntities: true,
    editedFieldName: 'ServiceAssignment.EquipmentID',
  });

  // The table id differs from the form's in letter case and must still match, while an id that the
  // form does not know is dropped.
  dispatch('CREATE_NEW_ENTITIES_FROM_TRANSACTION_DONE', {
    entityData: [
      { TableID: 'SERVICEASSIGNMENT-ID', Value: { PrimaryKey: 'k', EquipmentID: null, Description: null } },
      { TableID: 'unknown', Value: {} },
    ],
  });
  DetailStore.reCreateEntitiesAndUpdateDeltaEntityValueMap();
  // The key comes from the new record and EquipmentID from the entry. ServiceID and Description
  // are carried over from the old record, though the new one has null for the latter and lacks the
  // former.
  expect(DetailStore.getCurrentEntities(true)).toEqual({
    ServiceAssignment: { PrimaryKey: 'k', EquipmentID: 'new', ServiceID: 's', Description: 'leaks' },
    ServiceOrderHead: {},
  });
  ViewTransactionStore.clearItemsForDeleteAndCreateNewEntities();
  expect(ViewTransactionStore).toMatchObject({ isDeleteAndCreateNewEntities: false, newEntities: {} });
});

test('another record in the same form starts without the changes to the last one', () => {
  open({ ServiceAssignment: { ServiceActionText: 'a' } });
  DetailStore.updateDeltaEntityValueMap('ServiceAssignment.ServiceActionText', 'b');
  // Without this call 'b' would be laid over the next record, as entries outlive a mere reading.
  DetailStore.clearAll();
  open({ ServiceAssignment: { ServiceActionText: 'c' } });
  expect(DetailStore.getCurrentEntities(true)).toEqual({ ServiceAssignment: { ServiceActionText: 'c' } });
});

test('what was typed goes with its edit, and not with a look at the record before that went on', () => {
  const typed = { 'ServiceAssignment.ServiceActionText': 'half a sen' };
  typedEntries.write(['FORM_K'], typed);
  // The order matters, because the entries are written just once: the look without editing must
  // leave them for the second round, in which clearing an edit removes them. The key is made from
  // the record's 'k' in upper case.
  const left = [false, true].map((isEdited) => {
    open({ ServiceAssignment: { PrimaryKey: 'k' } });
    DetailStore.setIsEditMode(isEdited);
    DetailStore.clear();
    return typedEntries.read(['FORM_K']);
  });
  expect(left).toEqual([typed, undefined]);
});

test('results of inspection tasks that were kept are no rows of a list with quantities', () => {
  open({ ServiceAssignment: { PrimaryKey: 'k' } });
  const task = { primaryKey: 't', serviceAssignmentElementID: 'e', resultIdentity: 'r', sequenceNumber: 1 };
  InspectionTaskStore.openList('tasks');
  dispatch('ON_INSPECTION_ITEM_CHANGED', { ...task, reportValue: '7' });
  // Both stores open the list under the same name, so each could come upon what the other has kept
  // there. Only the inspection store may take the 7 as its own.
  for (const store of [EditableFilterStore, InspectionTaskStore]) store.openList('tasks');
  expect(EditableFilterStore.getEditedItems()).toEqual({});
  expect(InspectionTaskStore.getChangedInspectionItems()).toEqual({ t: '7' });
});

test('a change has its place in every column and table of the form, but not in a table that was not read', () => {
  const typed = {
    'ServiceAssignment.ServiceActionText': 'sealed',
    'ServiceOrderHead.CustomerOrderNumber': 'PO',
  };
  // Delivers a record and then enters both values again, returning the merged ServiceOrderHead and
  // the columns that found no place.
  const read = (record: EntityMap, unreadTables?: string[]) => {
    const entityData = { ServiceAssignment: { PrimaryKey: 'k' }, ...record };
    dispatch('FETCH_ALL_ENTITY_DONE', {
      entityData,
      cacheStatus: null,
      childFilterParams: null,
      unreadTables,
    });
    for (const [column, value] of Object.entries(typed)) DetailStore.updateDeltaEntityValueMap(column, value);
    return [DetailStore.getCurrentEntities(true).ServiceOrderHead, DetailStore.getUnplacedColumns()];
  };
  dispatch('FETCH_DIALOG_DONE', { dialog: meta });
  // A table reported as unread gives its entry no place, so the column is named as unplaced. If
  // the table was read and merely has no record, the entry starts one.
  expect(read({}, ['ServiceOrderHead'])).toEqual([undefined, ['ServiceOrderHead.CustomerOrderNumber']]);
  expect(read({})).toEqual([{ CustomerOrderNumber: 'PO' }, []]);
  expect(DetailStore.getCurrentEntities(true).ServiceAssignment).toMatchObject({
    ServiceActionText: 'sealed',
  });
  // Without the argument, entries are left out and just the loaded record is given.
  expect(DetailStore.getCurrentEntities()).toEqual({ ServiceAssignment: { PrimaryKey: 'k' } });

  const order = { ServiceOrderHead: { PrimaryKey: 'o' } };
  const merged = { PrimaryKey: 'o', CustomerOrderNumber: 'PO' };
  expect(read(order)).toEqual([merged, []]);
  // What was read before stays when the next answer lacks it.
  expect(read({}, ['ServiceOrderHead'])).toEqual([merged, []]);
});
