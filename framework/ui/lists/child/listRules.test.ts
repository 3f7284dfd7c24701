/*
 * Checks the rules of child lists as plain functions, without drawing a component: which columns
 * are edited, when adding zero time needs a step, which inspections need a notice, which rows
 * show, and what an empty list says. The feature list is shared state that is filled again before
 * each test, so a test may empty it without changing the next one.
 */
import { beforeEach, expect, test } from 'vitest';
import { RowLinks, TableIDs } from '../../../common/constants';
import { features } from '../../../common/facts/features';
import { layoutOf, rowOf } from '../testing/rows';
import { childEmptyState } from './childEmptyState';
import { editableColumnsOf } from './editableColumns';
import { inspectionNotices } from './inspection/inspectionNotices';
import { type RowSource, shownRows } from './shownRows';
import { zeroRunTimeOf } from './zeroRunTime';

beforeEach(() => {
  const on = [
    'MiscCostReporting',
    'AllowZeroReporting',
    'ChildFilterSortButton',
    'AttributeValueDescription',
  ];
  features.list = on.map((FeatureID) => ({ FeatureID, Enabled: true }));
});

// Columns are paired by place: a single 'U' belongs to A, and B gets none. The text 'null' counts
// as no name, and so does the number 7. `toEqual` passes over undefined keys, so an absent
// `readOnlyColumnName` is left out here.
test.each([
  [
    { Col: 'A', ReadOnlyRightColumn: 'U' },
    { columnName: 'A', readOnlyColumnName: 'U' },
  ],
  [
    { Col: ['A', 'B'], ReadOnlyRightColumn: 'U' },
    [{ columnName: 'A', readOnlyColumnName: 'U' }, { columnName: 'B' }],
  ],
  [
    { Col: ['A', 'B'], ReadOnlyRightColumn: ['null', 'U'] },
    [{ columnName: 'A' }, { columnName: 'B', readOnlyColumnName: 'U' }],
  ],
  [{ Col: 7 }, undefined],
])('the editable columns of %j', (rules, columns) => {
  expect(editableColumnsOf(rules)).toEqual(columns);
});

// With 0 planned, type 2 asks even at run time 4, but type 1 only at run time 0. A planned time of
// null is not taken as 0. The last two cases differ in `reportsZeroTime` alone.
test.each([
  ['2', 0, 4, {}, 'ASKS'],
  ['1', 0, 0, {}, 'ASKS'],
  ['1', 0, 4, {}, undefined],
  ['2', null, 0, {}, undefined],
  ['3', 0, 0, {}, undefined],
  ['2', 0, 0, { isWarningHidden: true }, undefined],
  ['2', 0, 0, { isWarningHidden: true, reportsZeroTime: true }, 'IS_REPORTED_BY_ITSELF'],
])(
  'adding time to type %s, planned %s, run time %s, %j: %s',
  (ElementType, planned, RunTime, settings, step) => {
    const layout = layoutOf([], { MainTableID: TableIDs.ServiceAssignmentReportedTime });
    const entities = {
      ServiceAssignment: { PlannedCompletionTime: planned },
      ServiceAssignmentElement: { ElementType, RunTime },
    };
    expect(
      zeroRunTimeOf(layout, entities, { reportsZeroTime: false, isWarningHidden: false, ...settings }),
    ).toBe(step);
  },
);

test('each cancelled or replaced inspection gives one notice, with the values of all its tasks', () => {
  const columns = ['ServiceAssignmentElementID', 'Status', 'NewVersion'];
  const layout = layoutOf(columns.map((name) => `ServiceAssignmentElement.${name}`));
  // The first two ids differ only in case and make one notice. Element b has a new version, but
  // its status 199 rules it out. The layout has no column for the value's key, so the row keys
  // serve as `valueIds`.
  const elements = [
    ['a', 198, 1],
    ['A', 198, 1],
    ['b', 199, 1],
    ['c', 20, '1'],
    ['d', 20, 0],
  ];
  expect(
    inspectionNotices(
      layout,
      elements.map((values, place) => rowOf(`V${place}`, values)),
    ),
  ).toMatchObject([
    { kind: 'CANCELLED', elementId: 'A', valueIds: ['V0', 'V1'] },
    { kind: 'NEW_VERSION', elementId: 'C', valueIds: ['V3'] },
  ]);
});

/**
 * `Secret` has no `CardViewIndex` and holds x in each row, so a search for x that finds only Axle
 * shows that it is not searched.
 */
const layout = layoutOf([
  { ColumnName: 'Name', CardViewIndex: 0 },
  { ColumnName: 'AssignmentStatus', CardViewIndex: 1 },
  { ColumnName: 'Amount', CardViewIndex: 1, FilterFieldType: 8, Caption: 'Used' },
  'Secret',
]);
const rows = [
  rowOf('B', ['belt', 7, 0, 'x']),
  rowOf('A', ['Axle', 8, 10, 'x']),
  rowOf('C', ['Cap', 8, 9, 'x']),
];

// A status is searched by name: WORK finds code 7, but 7 finds nothing. A caption alone is no
// match, though it may accompany a value in any order. Names sort without regard to case (Axle,
// belt, Cap), and amounts as numbers (10, 9, 0).
test.each<[Partial<RowSource>, string]>([
  [{ searchText: 'WORK' }, 'B'],
  [{ searchText: '7' }, ''],
  [{ searchText: '0' }, 'BA'],
  [{ searchText: 'x' }, 'A'],
  [{ searchText: 'used 9' }, 'C'],
  [{ searchText: 'used' }, ''],
  [{ searchText: '9 used cap' }, 'C'],
  [{ sort: { selectedSortBy: 'Name', selectedSortOrderType: 'Ascending' } }, 'ABC'],
  [{ sort: { selectedSortBy: 'Amount', selectedSortOrderType: 'Descending' } }, 'ACB'],
])('with %j a list shows the rows "%s"', (asked, keys) => {
  const shown = shownRows({ layout, rows, isEdited: true, statusList: { 7: 'WorkStarted' }, ...asked });
  expect(shown.map(({ filterRow }) => filterRow.PrimaryKey).join('')).toBe(keys);
});

test('a deleted time report is not listed, and an attribute has one value', () => {
  const reports = layoutOf(['ServiceAssignmentReportedTime.Status'], {
    MainTableID: TableIDs.ServiceAssignmentReportedTime,
  });
  expect(shownRows({ layout: reports, rows: [rowOf('A', [90]), rowOf('B', [99])] })).toHaveLength(1);

  const attributes = layoutOf(
    [
      'Attribute.AttributeType',
      'EquipmentAttribute.AttributeValue',
      'EquipmentAttribute.AttributeValueAlpha',
    ],
    { MainTableID: TableIDs.EquipmentAttribute, RowLink: RowLinks.equipmentAttribute },
  );
  // A function, so that the rows are worked out again after the features are switched off. Type 2
  // keeps the 5 and type 1 keeps red; without the feature all three cells stay.
  const values = () =>
    shownRows({ layout: attributes, rows: [rowOf('A', [2, 5, '']), rowOf('B', [1, 0, 'red'])] }).map(
      ({ cells }) => cells.map(({ value }) => value),
    );
  expect(values()).toEqual([
    [2, 5],
    [1, 'red'],
  ]);
  features.list = [];
  expect(values()[1]).toEqual([1, 0, 'red']);
});

test('without their features a list is not sorted, has one editable column, and takes time unasked', () => {
  features.list = [];
  const sorted = shownRows({
    layout,
    rows,
    sort: { selectedSortBy: 'Name', selectedSortOrderType: 'Ascending' },
  });
  expect(sorted.map(({ filterRow }) => filterRow.PrimaryKey).join('')).toBe('BAC');
  expect(editableColumnsOf({ Col: ['A', 'B'] })).toEqual({ columnName: 'A' });
  const reports = layoutOf([], { MainTableID: TableIDs.ServiceAssignmentReportedTime });
  // The same values ask in the table above, so the emptied feature list makes the difference.
  const unplanned = {
    ServiceAssignment: { PlannedCompletionTime: 0 },
    ServiceAssignmentElement: { ElementType: '2', RunTime: 4 },
  };
  expect(
    zeroRunTimeOf(reports, unplanned, { reportsZeroTime: false, isWarningHidden: false }),
  ).toBeUndefined();
});

const act = (): void => undefined;
// Where flags meet, an error wins over a search, a search over adding, and adding over notes.
test.each([
  [{ hasError: true, isSearching: true }, 'Error Loading Data', 'reload'],
  [{ hasError: true, isNotDownloaded: true }, 'No records are downloaded for offline use.', 'reload'],
  [{ hasError: true, notesColumn: 'OrderNotes' }, 'Error Loading Data', undefined],
  [{ isSearching: true, onAdd: act }, 'No Matches Found', 'search'],
  [{ onAdd: act, notesColumn: 'OrderNotes' }, 'Add new Costs', 'add'],
  [{ notesColumn: 'OrderNotes' }, 'No Notes Found', undefined],
  [{}, 'No Costs found', undefined],
])('an empty list with %j says "%s"', (list, title, action) => {
  // Both handlers are given in each case, so a missing action is the card's own choice.
  const card = childEmptyState({ name: 'Costs', onReload: act, onResetSearch: act, ...list });
  expect([card.messageTitle, card.messageAction?.type]).toEqual([title, action]);
});
