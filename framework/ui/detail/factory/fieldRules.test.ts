/*
 * Checks, without rendering, the steps that turn a layout attribute into a field: the descriptor,
 * its value and codes, the control type, the flags for visible, disabled and required, and the
 * values that defaults and triggers put in. The functions are called directly with small records,
 * many of them with the shared record `A`. Features, the user and the memory of defaults already
 * given are global, so they are reset before each test, and a case that needs a feature switches
 * it on itself.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { EMPTY_GUID, type FeatureConstants, TableIDs } from '../../../common/constants';
import { LoggerUtils } from '../../../common/device/LoggerUtils';
import { conditionalRule } from '../../../common/dialogs/conditionalRule';
import { dispatch } from '../../../common/dispatch/CommonDispatcher';
import { features } from '../../../common/facts/features';
import type { EntityMap } from '../../../common/records/uploads';
import { UserLocalStorage } from '../../../common/storage/UserLocalStorage';
import { EditModeDefaultValueStore } from '../../../stores/EditModeDefaultValueStore';
import { ViewTransactionStore } from '../../../stores/ViewTransactionStore';
import { fieldDescriptor } from '../form/fieldDescriptor';
import { codesOf, fieldValue } from '../form/fieldValue';
import type { FieldDescriptor, TriggerOverride } from '../formTypes';
import { controlTypeOf } from './controlRules';
import { formFacts, getNoOfDecimals } from './fieldFacts';
import { fieldState } from './fieldState';
import { getDefaultValue, givenValues, languageIn, type RecordState } from './givenValues';
import { triggerValues } from './triggerValues';

const TEXT = 'SingleLineTextBox';
/**
 * Packs `data` the way a layout carries its rules: as URL-encoded JSON behind a prefix. Without
 * `data` the attribute stays undefined. `more` is spread last and can therefore replace the type
 * or the database type.
 */
const field = (name: string, data?: object, more: Record<string, string> = {}): FieldDescriptor =>
  fieldDescriptor({
    name,
    type: TEXT,
    dbtype: 'char',
    userdefineddata: data && `VOKL@Rules=${encodeURIComponent(JSON.stringify(data))}`,
    ...more,
  } as never);
/**
 * Replaces the whole list, so a call without names switches everything off.
 */
function switchOn(...names: FeatureConstants[]): void {
  features.list = names.map((FeatureID) => ({ FeatureID, Enabled: true }));
}
const form = { mainTableId: TableIDs.ServiceLine, isFromTransaction: false };
const record = (entities: EntityMap, more: Partial<RecordState> = {}): RecordState => ({
  entities,
  changes: {},
  isNewEntity: false,
  isEditMode: true,
  ...more,
});

// A default is given only once per column, and several cases use the same column "A.B". Without
// `clear` a later case would find its default already spent.
beforeEach(() => {
  switchOn();
  EditModeDefaultValueStore.clear();
  UserLocalStorage.crmUser.set({ PrimaryKey: 'U1', FacilityID: 'F1', LanguageID: 'L1' } as never);
});

test('a field is read once; steps and capitals count only where they are switched on', () => {
  const attributes = {
    name: 'A.B',
    type: TEXT,
    minuteinterval: '5',
    uppercaseonly: '1',
    codegroupid: EMPTY_GUID,
  };
  // `toBe` asks for the very same object: a second reading of the same attributes must not build a
  // new descriptor.
  expect(fieldDescriptor(attributes)).toBe(fieldDescriptor(attributes));
  expect(fieldDescriptor(attributes)).toMatchObject({ minuteInterval: undefined, upperCaseOnly: undefined });
  expect(codesOf(fieldDescriptor(attributes), { [EMPTY_GUID]: [{}] })).toEqual([]);
  // The group is written "c0de" in the field and "C0DE" in the map, so the lookup must ignore
  // case.
  expect(codesOf(field('A.B', undefined, { codegroupid: 'c0de' }), { C0DE: [{}] })).toEqual([{}]);
  switchOn('UpdateCustomerOrderNumberForDispatchedWO');
  // The attributes were read before the feature was on. What was kept from that reading must not
  // hide the change.
  expect(fieldDescriptor(attributes).upperCaseOnly).toBe(true);
});

// A change to null wins over the loaded 2, so it is the presence of the change that counts.
// "Line.LineID" stands for the primary key of `Line`: it reads "old" from the record and "new"
// from the change to "Line.PrimaryKey".
test.each([
  ['Line.Qty', {}, 2, 2],
  ['Line.Qty', { 'Line.Qty': null }, 2, null],
  ['Line.LineID', { 'Line.PrimaryKey': 'new' }, 'old', 'new'],
  ['Other.Qty', {}, null, null],
])('%s with the changes %j was %j and is %j', (name, changes, initialValue, value) => {
  expect(fieldValue(field(name), { Line: { PrimaryKey: 'old', Qty: 2 } }, changes)).toEqual({
    initialValue,
    value,
  });
});

test('notes take what was typed into their chapter, and the loaded ones stay as they are', () => {
  const notes = [{ AccountNotebookCODE: 'a', Notebook: 'old' }];
  // The last part of the key is the chapter's code. Chapter a replaces its loaded text, b has no
  // loaded note and gets a new one with its code, and c, without text, adds no entry.
  const changes = { 'AccountNotebook.Notebook.a': 'one', 'AccountNotebook.Notebook.b': 'two' };
  const codes = ['a', 'b', 'c'].map((PrimaryKey) => ({ PrimaryKey }));
  expect(
    fieldValue(field('AccountNotebook.Notebook'), { AccountNotebook: notes as never }, changes, codes),
  ).toMatchObject({
    initialValue: [{ Notebook: 'old' }],
    value: [{ Notebook: 'one' }, { Notebook: 'two', AccountNotebookCODE: 'b' }],
  });
});

const FROM_TABLE = { Col: ['A.B'], Tbl: 'A' };
// Several rows fit more than one rule and so pin the order. A BigInt with `FROM_TABLE` becomes a
// number box, not a list, while an int laid out as a combo box stays one. In the last row `ESType`
// alone is not enough: the layout type is not the online browse, so "Unknown" is kept.
test.each<[FieldDescriptor, string, EntityMap?]>([
  [field('Account.Address', undefined, { type: 'ComboBox' }), 'AddressControl'],
  [field('Contact.Fax', undefined, { dbtype: 'int' }), 'PhoneControl'],
  [field('Contact.Phone2'), TEXT],
  [field('Contact.EMail'), 'MailControl'],
  [field('SalesStatistics.AccountID', FROM_TABLE), 'SingleLineTextBoxOverrideValue'],
  [field('QuoteHeader.AccountID'), 'SingleLineTextBoxOverrideValue'],
  [field('A.B', FROM_TABLE, { dbtype: 'BigInt' }), 'NumericTextBox'],
  [field('A.B', undefined, { type: 'ComboBox', dbtype: 'int' }), 'ComboBox'],
  [field('ServiceLine.PriceOrigin'), 'ComboBox'],
  [field('ServiceMiscCostLine.PriceOrigin'), TEXT],
  [field('A.B', { Switch: {}, ...FROM_TABLE }), 'SwitchComboBox'],
  [field('A.B', { Switch: {} }, { type: 'ComboBox' }), TEXT, { ServiceLineAddress: { AddressSource: '6' } }],
  [field('A.B', FROM_TABLE), 'VirtualizedSearchComboBox', { ServiceAssignmentElementValue: {} }],
  [field('A.B', { ESIndex: 'x' }, { type: 'OnlineFilterBrowseControl' }), 'ElasticSearchControl'],
  [field('A.B', { ESType: 'x' }, { type: 'Unknown' }), 'Unknown'],
])('control %#: $columnName', (one, type, entities = {}) => {
  expect(controlTypeOf({ ...formFacts(form, entities), field: one })).toBe(type);
});

test.each([
  [1, 'NumericTextBox'],
  [2, TEXT],
  [3, 'VirtualizedSearchComboBox'],
])('an inspection result of type %i is a %s, from a list and from a transaction', (ResultType, type) => {
  ViewTransactionStore.setServiceCheckListResultList([{ ResultIdentity: 'R', ResultType, NoOfDecimals: 2 }]);
  const entities = { ServiceAssignmentElementValue: { ResultIdentity: 'R' } };
  // Lower case on purpose: the table must be recognised however its id is written.
  const alone = { ...form, mainTableId: TableIDs.ServiceAssignmentElementValue.toLowerCase() };
  const ColumnList = ['ResultType', 'NoOfDecimals'].map((name, ColumnOrder) => ({
    ColumnName: `ServiceCheckListResult.${name}`,
    ColumnOrder,
  }));
  // A cell belongs to the column with the same `ColumnOrder`. The list says 3 decimals and the
  // transaction's result says 2, so the expected [3, 2, undefined] shows which source was read.
  const Row = [String(ResultType), 3].map((Value, ColumnOrder) => ({ Value, ColumnOrder, PrimaryKey: null }));
  const origins = [
    {
      ...alone,
      leftPanelLayout: { ColumnList } as never,
      leftPanelContent: { FilterRow: [{ PrimaryKey: '', Row }] },
    },
    { ...alone, isFromTransaction: true },
    alone,
  ];
  const one = field('A.B', FROM_TABLE, { type: 'ComboBox' });
  expect(origins.map((each) => controlTypeOf({ ...formFacts(each, entities), field: one }))).toEqual([
    type,
    type,
    TEXT,
  ]);
  expect(origins.map((each) => getNoOfDecimals(each, entities))).toEqual([3, 2, undefined]);
});

/**
 * `Text` contains a quote and operators, so a condition that ran its values as code would come out
 * differently from one that compares them.
 */
const A = { A: { Qty: 10, Text: "x' || 1 == 1", Empty: '', Tick: 1 } };
// 10 > "9" holds only as numbers. With 10 <= 9 false and the tick true, "&&" fails and "OR" holds.
// The inner lists are alternatives: 10 != 10 fails, but the absent column equals "null", so the
// fourth row holds despite "&&". An unknown operator, an unknown join or a missing value makes the
// whole condition false, even where another part holds.
test.each<[columns: unknown, operators: unknown, values: unknown, join: unknown, holds: boolean]>([
  [[['A.Qty']], [['>']], [['9']], undefined, true],
  [[['A.Qty', 'A.Tick']], [['<=', '==']], [[9, 'true']], '&&', false],
  [[['A.Qty', 'A.Tick']], [['<=', '==']], [[9, 'true']], 'OR', true],
  [[['A.Qty'], ['Absent.X']], [['!='], ['==']], [[10], ['null']], '&&', true],
  [[['A.Text']], [['==']], [["'x'"]], '&&', false],
  [[['A.Text']], [['equal']], [[`"x' || 1 == 1"`]], '&&', true],
  [[['A.Empty']], [['isnull']], undefined, '&&', true],
  [[['A.Qty', 'A.Tick']], [['==', 'constructor']], [[10, 1]], '||', false],
  [[['A.Qty', 'A.Tick']], [['==', '==']], [[10, 1]], ';', false],
  [[['A.Qty']], [['!=']], [[]], '&&', false],
])('the condition %j %j %j, joined by %s: %s', (Col, Optr, TriggerVal, EventOptr, holds) => {
  expect(conditionalRule(field('A.B', { Col, Optr, TriggerVal, EventOptr, Action: 'Show' }), 'Show', A)).toBe(
    holds,
  );
});

test('a rule that cannot be read is complained of once', () => {
  const warn = vi.spyOn(LoggerUtils, 'warn').mockClear();
  const broken = field('A.B', { Col: [['A.Qty']], Action: 'Show' });
  // The same descriptor is used twice, as a form would when it draws again; the second pass must
  // stay silent.
  for (let times = 0; times < 2; times++) conditionalRule(broken, 'Show', A);
  expect(warn).toHaveBeenCalledOnce();
});

/**
 * `A.Qty` is 10, so a rule made with 10 holds and one made with 9 does not.
 */
const when = (Action: string, quantity: number) => ({
  Col: [['A.Qty']],
  Optr: [['==']],
  TriggerVal: [[quantity]],
  Action,
});
const trigger = (more: Partial<TriggerOverride>) => ({
  visible: true,
  enable: true,
  mandatory: false,
  clearValue: false,
  ...more,
});
// Read-only comes from the layout, whereas rules, triggers and the screen disable. A trigger that
// disables wins over a rule that enables, yet `mandatory: false` in a trigger does not undo a rule
// that requires. A filled text locks the field that watches it; the number 10 does not.
test.each<[string, FieldDescriptor, TriggerOverride | undefined, string[]]>([
  [
    'the layout',
    field('A.B', undefined, { mandatory: '1', readonly: '1' }),
    undefined,
    ['isVisible', 'isReadOnly', 'isRequired'],
  ],
  ['a trigger', field('A.B', undefined, { mandatory: '1' }), trigger({ visible: false }), []],
  [
    'a trigger over a rule',
    field('A.B', when('Enable', 10)),
    trigger({ enable: false }),
    ['isVisible', 'isDisabled'],
  ],
  ['a rule to enable', field('A.B', when('Enable', 9)), undefined, ['isVisible', 'isDisabled']],
  ['a rule to show', field('A.B', when('Show', 9)), undefined, []],
  ['a rule to require', field('A.B', when('Mandatory', 10)), trigger({}), ['isVisible', 'isRequired']],
  ['the screen', field('A.Locked'), undefined, ['isVisible', 'isDisabled']],
  [
    'a filled text',
    field('A.B', { DisableOnFieldSet: { FieldToCheck: 'A.Text' } }),
    undefined,
    ['isVisible', 'isDisabled'],
  ],
  ['a number', field('A.B', { DisableOnFieldSet: { FieldToCheck: 'A.Qty' } }), undefined, ['isVisible']],
])('the state of a field by %s', (_, one, override, flags) => {
  const state = fieldState(
    { field: one, entities: A },
    { isEditMode: true, overrideDisabled: { 'A.Locked': true } },
    override,
  );
  // Keeps the names of the flags that are on, in the order in which `fieldState` returns them, so
  // the expected lists depend on that order.
  expect(Object.entries(state).flatMap(([flag, isOn]) => (isOn ? flag : []))).toEqual(flags);
});

const defaultRule = (Operator: string, ...Column: string[]) => ({
  Condition: { Column, Value: Column.map(() => 'IsNullOrEmpty'), Operator },
  ValueSource: { EntitySource: 'A.Qty' },
});
// An empty text meets the condition, but a column that the record lacks does not. The operator may
// be in either case, and an unknown one gives no default. Without a condition the default 10
// applies at once.
test.each([
  [defaultRule('AND', 'A.Empty'), 10],
  [defaultRule('AND', 'A.Absent'), null],
  [defaultRule('and', 'A.Empty', 'A.Text'), null],
  [defaultRule('or', 'A.Empty', 'A.Text'), 10],
  [defaultRule('XOR', 'A.Empty', 'A.Empty'), null],
  [{ Condition: null, ValueSource: { EntitySource: 'A.Qty' } }, 10],
  [null, null],
])('the default of %j is %j, once', (rule, defaultValue) => {
  expect(getDefaultValue('A.B', rule, A)).toEqual({ hasDefault: defaultValue !== null, defaultValue });
  // The second call asks for the same column again and must get nothing, or a default would return
  // after the user has emptied the field.
  expect(getDefaultValue('A.B', rule, A).hasDefault).toBe(false);
});

test('values of the user and defaults are given, but never over what was entered', () => {
  dispatch('FETCH_CRM_USER_LANGUAGE_DONE', { Name: 'Danish' });
  const language = field('A.Language', { ColumnValue: 'CRMUser.LanguageID' });
  const fields = [
    language,
    field('A.Facility', { ColumnValue: 'CRMUser.FacilityID' }),
    field('A.Typed', { ColumnValue: 'CRMUser.FacilityID' }),
    field('A.Text', { ColumnValue: 'CRMUser.FacilityID' }), // somebody else's
    field('A.Unknown', { ColumnValue: 'CRMUser.constructor' }),
    field('A.Copy', { DefaultValue: defaultRule('OR', 'A.Empty') }),
  ];
  // Null is an entry too: whoever emptied the field must not get the user's facility back.
  const changes = { 'A.Typed': null };
  const facility = { ColumnName: 'A.Facility', Value: 'F1' };
  // Outside edit mode the user's facility is given but the default for "A.Copy" is not, and it is
  // not used up either: the next call, in edit mode, still gets its 10.
  expect(givenValues(fields, record(A, { changes, isEditMode: false }))).toEqual([facility]);
  expect(givenValues(fields, record(A, { changes }))).toEqual([
    facility,
    { ColumnName: 'A.Copy', Value: 10 },
  ]);
  // The language is not among the given values; its name is looked up separately, and only for the
  // field that asks for the user's language.
  expect(fields.map(languageIn)).toEqual(['Danish', ...Array(5).fill(undefined)]);
});

const NOTES = 'ServiceRepairNotebook.TextData';
const CAUSE = 'ServiceAssignment.ServiceErrorCauseCODE';
// Clearing depends on the database type: 0 for a bigint, an empty text for char, null for a
// datetime. `Qty` already holds 10, so 2.5 is refused on an existing record and cut to 2 on a new
// one. A time without a zone is read as UTC, and "soon" gives no update. Notes take an ordered
// text only with the feature on.
test.each<
  [
    column: string,
    dbtype: string,
    order: string,
    state: Partial<RecordState>,
    values: unknown[],
    type?: string,
    hasDefaultText?: boolean,
  ]
>([
  ['A.Qty', 'bigint', 'clear', {}, [0]],
  ['A.Text', 'char', 'clear', {}, ['']],
  ['A.Qty', 'datetime', 'clear', {}, [null]],
  [NOTES, 'binary', 'clear', { isEditMode: false }, []],
  [NOTES, 'binary', 'text', {}, ['text']],
  [NOTES, 'binary', 'clear', { isEditMode: false }, [''], TEXT, false],
  [NOTES, 'binary', 'text', {}, [], TEXT, false],
  ['A.Qty', 'int', '2.5', {}, []],
  ['A.Qty', 'int', '2.5', { isNewEntity: true }, [2]],
  ['A.Absent', 'float', '2.5', {}, [2.5]],
  ['A.Absent', 'datetime', '2026-05-12T10:00:00', {}, [Date.UTC(2026, 4, 12, 10)]],
  ['A.Absent', 'datetime', 'soon', {}, []],
  ['A.Tick', 'int', '1', { changes: { 'A.Tick': 0 } }, [1], 'CheckBox'],
  [CAUSE, 'char', 'C2', {}, ['C2']],
  [CAUSE, 'char', 'C2', { isEditMode: false }, []],
  ['Account.Responsible', 'char', '[CRMUser.UserAlias]', {}, ['MLIND']],
])(
  'a trigger on %s (%s) orders "%s" in %j: %j',
  (name, dbtype, order, state, values, type = TEXT, hasDefaultText = true) => {
    // On unless a row passes false, since `beforeEach` has switched all features off.
    if (hasDefaultText) switchOn('DefaultServiceErrorReportText');
    // The key is that of the user set in `beforeEach`; the placeholder in the last row is filled
    // with this entry's alias.
    dispatch('FETCH_CRM_USER_LIST_DONE', { U1: { UserAlias: 'MLIND' } });
    // "clear" is this table's own word for `clearValue`; any other order is passed on as the value
    // to set.
    const ordered =
      order === 'clear' ? { clearValue: true } : { setValue: true, value: order, columnToSet: name };
    const map = {
      group: [],
      section: [],
      column: [{ name, visible: true, enable: true, mandatory: false, ...ordered }],
    };
    const entities = {
      ...A,
      ServiceAssignment: { ServiceErrorCauseCODE: 'C1' },
      ServiceRepairNotebook: { TextData: 'old' },
    };
    const updates = triggerValues([field(name, undefined, { dbtype, type })], map, record(entities, state));
    expect(updates.map(({ Value }) => Value)).toEqual(values);
  },
);
