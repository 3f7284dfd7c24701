/*
 * Checks the rules of the detail form: which tabs a record shows, what a browsed row writes, where
 * a notes field is found, and how saving, the draft box and the confirmation are decided. Most
 * cases are rows of a table, each with its inputs and the expected result. The feature list is
 * shared by all of them, so a test switches on what it needs in its own body and the list is
 * emptied after each one.
 */
import { afterEach, expect, test } from 'vitest';
import { DialogGroupIDs, type FeatureConstants, RowLinks, TableIDs } from '../../common/constants';
import { features } from '../../common/facts/features';
import type { FilterColumn, FilterLayoutResponse } from '../../common/records/lists';
import { findControl } from './form/findControl';
import { pickedColumns } from './form/pickedColumns';
import { displayedTabs, type TabFacts } from './form/tabs';
import { confirmationOf, type DraftFacts, draftBox, type SaveScreen, saveAction } from './saveAction';
import { dialogOf, field, group } from './testing/definitions';

/**
 * Replaces the whole list instead of adding to it. Called without names, it leaves no feature on.
 */
function switchOn(...names: FeatureConstants[]): void {
  features.list = names.map((FeatureID) => ({ FeatureID, Enabled: true }));
}
afterEach(() => switchOn());

/**
 * The cast allows a column with just the members that the rules under test read. Type 2 leaves a
 * cell as it is; type 3, used for the due date below, has it converted.
 */
const column = (ColumnName: string, ColumnOrder: number, FilterFieldType = 2) =>
  ({ ColumnName, ColumnOrder, FilterFieldType }) as FilterColumn;
/**
 * Layout and content are both filled, even for a job without a machine, because `displayedTabs`
 * applies the assignment rules only where both exist. The column and its cell share ColumnOrder 1,
 * which ties the value to the name.
 */
const job = (mainEquipment: string | null, ReferenceOrderCategory: number): Partial<TabFacts> => ({
  mainTableId: TableIDs.ServiceAssignment,
  leftPanelLayout: {
    ColumnList: [column('ServiceAssignment.MainEquipmentID', 1)],
  } as unknown as FilterLayoutResponse,
  leftPanelContent: {
    FilterRow: [{ PrimaryKey: 'J', Row: [{ ColumnOrder: 1, PrimaryKey: null, Value: mainEquipment }] }],
  },
  orderHead: { ReferenceOrderCategory },
});
const { AS_BUILT_METER_READINGS, METER_READINGS, MISC_COSTS, DETAILS } = DialogGroupIDs;
const { AS_BUILT_INSTALL_COMPONENT, AS_BUILT_REMOVE_COMPONENT } = DialogGroupIDs;
/**
 * The order of this list matters: left-out tabs are compared as arrays, so the expected ids in
 * each row must follow it.
 */
const IDS = Object.values(DialogGroupIDs);

// Each row gives a title, the facts, the features to switch on and the tabs that must be missing.
// The two rows with categories 10 and 20 run without features, so the category alone decides about
// the costs.
test.each<[string, Partial<TabFacts>, FeatureConstants[], string[]]>([
  ['a service order', job('E', 7), ['HandlingNormalOrders'], [AS_BUILT_METER_READINGS]],
  ['an as-built machine', job('E', 7), ['AsBuiltRemoveAndInstall'], [METER_READINGS]],
  [
    'a work order',
    job(null, 6),
    ['HandlingNormalOrders', 'AsBuiltRemoveAndInstall'],
    [AS_BUILT_METER_READINGS, MISC_COSTS],
  ],
  ['an order of category 10', { ...job(null, 6), orderTypeCategory: '10' }, [], [AS_BUILT_METER_READINGS]],
  [
    'an order of category 20',
    { ...job(null, 6), orderTypeCategory: '20' },
    [],
    [AS_BUILT_METER_READINGS, MISC_COSTS],
  ],
  [
    'a removal',
    { mainTableId: TableIDs.AsBuiltRemoveInstall, asBuiltTransactionCode: 2 },
    [],
    [AS_BUILT_INSTALL_COMPONENT],
  ],
  [
    'an installation',
    { mainTableId: TableIDs.AsBuiltRemoveInstall, asBuiltTransactionCode: 3 },
    [],
    [AS_BUILT_REMOVE_COMPONENT],
  ],
  [
    'a refused order number',
    { isFromTransaction: true, transactionType: 43 },
    ['UpdateCustomerOrderNumberForDispatchedWO'],
    IDS.filter((id) => id !== DETAILS),
  ],
])('the tabs that %s does without', (_, facts, enabled, leftOut) => {
  switchOn(...enabled);
  // Lower-case ids show that the rules compare them regardless of case.
  const groups = IDS.map((id) => group(id.toLowerCase()));
  // Every id has its group at the same position, so a tab's index leads back to its id even after
  // others were dropped.
  const shown = displayedTabs(groups, { isNewEntity: false, ...facts }).map(({ index }) => IDS[index]);
  expect(IDS.filter((id) => !shown.includes(id))).toEqual(leftOut);
});

test('a browsed row writes its columns that belong to a table, dates as instants; no row empties them', () => {
  // ProductName has no dot and thus no table, so it must not appear among the updates.
  const columns = [column('Line.ProductID', 1), column('ProductName', 2), column('Line.DueDATE', 3, 3)];
  const Row = ['P', 'Seal', '1970-01-02T00:00:00'].map((Value, at) => ({
    ColumnOrder: at + 1,
    PrimaryKey: null,
    Value,
  }));
  // Object.values turns each update into a pair of name and value. The due date lies one day after
  // the epoch in UTC: 24 × 60 × 60 × 1000 = 86,400,000 milliseconds.
  expect(pickedColumns(columns, { PrimaryKey: 'R', Row }).map(Object.values)).toEqual([
    ['Line.ProductID', 'P'],
    ['Line.DueDATE', 86_400_000],
  ]);
  // Two updates, not three: without a row the column that has no table is still left out, and the
  // others are set to null.
  expect(pickedColumns(columns, null).map(({ Value }) => Value)).toEqual([null, null]);
});

test('the last field of the notes is found, counted without the quick-entry tab', () => {
  const notes = field('Text', { type: 'NotebookControl' });
  // The quick-entry group stands first on purpose. It is skipped before counting, so 'One' gets
  // groupIndex 0, and the second of its two fields gives fieldsIndex 1.
  const bare = dialogOf([group('Quick', [notes], { quickentry: 'true' }), group('One', [notes, notes])]);
  const dialog = {
    ...bare,
    subtables: { table: [{ '@attributes': { name: 'ContactNotebook', tableid: '' } }] },
  };
  const wanted = { fieldType: 'NotebookControl', controlName: 'Contact', defaultNotebook: 'N' };
  expect(findControl(dialog, wanted)).toEqual({
    groupIndex: 0,
    sectionIndex: 0,
    fieldsIndex: 1,
    defaultNotebook: 'N',
  });
  // The same groups give null here, because this dialog lacks the notebook subtable added above.
  expect(findControl(bare, wanted)).toBeNull();
});

const TIME = { mainTableId: TableIDs.ServiceAssignmentReportedTime, isSaveAsCacheShown: true };
const LEAD = { mainTableId: TableIDs.Opportunity, isSaveAsCacheShown: true };
const JOB_LIST = { mainTableId: TableIDs.ServiceAssignment, hasSaveAsCache: false };

// Each row is a screen, whether the draft box is ticked, and the action expected. A request id
// that is the text 'null' counts as none, so that transaction is saved like an ordinary record.
test.each<[SaveScreen, boolean, string]>([
  [{}, false, 'saveAsCache'],
  [{ isDetailsTabSelected: true, isFromTransaction: true, orrexRequestTableId: 'R' }, true, 'saveAndSubmit'],
  [{ isFromTransaction: true, orrexRequestTableId: 'R' }, false, 'executeTransactionAction'],
  [{ isFromTransaction: true, orrexRequestTableId: 'null' }, false, 'saveAsCache'],
  [JOB_LIST, false, 'saveAsCache'],
  [{ ...JOB_LIST, rowLink: RowLinks.multipleInspectionTaskReportUpdate }, false, 'saveAsCache'],
  [{ ...JOB_LIST, rowLink: RowLinks.serviceAssignment }, false, 'saveAndSubmit'],
  [LEAD, true, 'saveAsCache'],
  [LEAD, false, 'saveAndSubmit'],
  [TIME, false, 'saveAsCache'],
])('Save of %j, as a draft: %s, does %s', (screen, isDraft, action) => {
  switchOn('UpdateCustomerOrderNumberForDispatchedWO');
  expect(saveAction(screen, isDraft)).toBe(action);
});

/**
 * Loaded and current are the same object, so a report made here has no unsaved change.
 */
const report = (values: object) => {
  const record = { ServiceAssignmentReportedTime: { Status: 0, TimeReportLineType: 32, ...values } };
  return { loaded: record, current: record };
};
const LOG = { ...TIME, isTimeLogSummaryScreen: true };

// Each row gives a title, the screen, the facts that differ from the usual, the user's choice and
// the expected box. An undefined choice means that the box was not touched; an undefined fixedBy,
// that nothing holds it in place. The first row shows that being offline overrides an earlier
// choice to clear it.
test.each<
  [
    string,
    SaveScreen,
    Partial<DraftFacts>,
    boolean | undefined,
    [fixedBy: string | undefined, isTicked: boolean],
  ]
>([
  ['offline, whatever was chosen before', LEAD, { isOnline: false }, false, ['no network', true]],
  ['for a kept draft', { ...LEAD, cacheStatus: 'CACHED' }, {}, undefined, [undefined, true]],
  ['for a kept draft, once cleared', { ...LEAD, cacheStatus: 'CACHED' }, {}, false, [undefined, false]],
  [
    'for a preliminary time report',
    { ...TIME, cacheStatus: 'CACHED' },
    report({ Status: 10 }),
    undefined,
    [undefined, false],
  ],
  [
    'for a report that runs',
    TIME,
    { isAutoReporting: true, ...report({ AutoReporting: 1 }) },
    undefined,
    ['running time', true],
  ],
  [
    'for an automatic report, offline',
    TIME,
    { isAutoReporting: true, isOnline: false, ...report({}) },
    undefined,
    [undefined, true],
  ],
  ["for the server's draft in the time log", LOG, report({}), undefined, ['time log', true]],
  [
    "for the device's draft in the time log",
    LOG,
    { ...report({}), loadedCacheStatus: 'CACHED_NEW' },
    undefined,
    [undefined, true],
  ],
])('"Save as draft" %s', (_, screen, facts, choice, [fixedBy, isTicked]) => {
  switchOn('EditEditableTimeSummaryScreen');
  // The facts of a row are spread over these, so a row names only what departs from an online,
  // unchanged record.
  const usual = { isOnline: true, isAutoReporting: false, loaded: {}, current: {}, loadedCacheStatus: null };
  expect(draftBox(screen, { ...usual, ...facts }, choice)).toMatchObject({ fixedBy, isTicked });
});

// An undefined last member means that nothing is asked. The rows show that an unchanged
// transaction asks only without a request id, while the multiple error report asks about uploading
// although it has changed.
test.each<[SaveScreen, boolean, string | undefined]>([
  [{}, false, 'ACTION_CONFIRM_DIALOG'],
  [{}, true, undefined],
  [{ orrexRequestTableId: 'R' }, false, undefined],
  [{ rowLink: RowLinks.multipleServiceErrorReportUpdate }, true, 'ACTION_CONFIRM_UPLOAD_DIALOG'],
])('a transaction %j, changed: %s, asks %s', (screen, isChanged, asked) => {
  switchOn('AllowTechEditCacheInTransactionManager');
  expect(confirmationOf({ isFromTransaction: true, ...screen }, () => isChanged)).toBe(asked);
});
