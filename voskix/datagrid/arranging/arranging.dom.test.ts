/*
 * Checks how a grid keeps, restores and rearranges its columns and rows, by calling its methods
 * and reading texts, settings and attributes. Several tests share browser storage: one grid writes
 * what the user arranged under a key made of its id and the kind of setting, and a later grid with
 * the same id reads it. Others write such records by hand before the grid is made, or pass a
 * record straight to it. The rest follow marks, selections, details and sort orders while rows and
 * columns move.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { Column, Datagrid } from '../Datagrid';
import { editors } from '../editors';
import { formatters } from '../formatters';
import { heard, makeGrid, parts, partsTree, texts } from '../testing/grids';

const EVERYTHING = Object.fromEntries(
  ['columns', 'rowHeight', 'sortOrder', 'pagesize', 'showPageSizeSelector', 'activePage', 'filter'].map(
    (kind) => [kind, true],
  ),
);
/**
 * Fresh objects on each call, so a grid that changes its columns cannot affect what a later test
 * compares with.
 */
const columns = (): Column[] => [
  { id: 'id', field: 'id', name: 'Number' },
  { id: 'name', field: 'name', name: 'Name', formatter: formatters.Readonly, filterType: 'text' },
];
/**
 * The fixed id makes each call read what the one before has stored. With five of thirty rows on a
 * page, a lost page, size, sort or filter shows in the texts.
 */
const visit = (): Datagrid =>
  makeGrid({
    columns: columns(),
    dataset: parts(30),
    paging: true,
    pagesize: 5,
    filterable: true,
    uniqueId: 'orders',
    saveUserSettings: EVERYTHING,
  });
// Storage outlives the grids, and a record left behind would change the next test.
afterEach(() => localStorage.clear());

test('what the user has arranged is there at the next visit', () => {
  const first = visit();
  // The page and its size are given as text and must still work as numbers. The filter keeps Part
  // 1 and Part 10 to 19; from 19 down, two on a page, the third page holds 15 and 14.
  first.restoreUserSettings({
    columns: first.settings.columns.toReversed(),
    rowHeight: 'small',
    sortOrder: { sortId: 'id', sortAsc: false },
    pagesize: '2',
    filter: [{ columnId: 'name', operator: 'contains', value: 'Part 1' }],
    activePage: '3',
  });
  // These two changes go through the grid's own methods, so the next visit shows that they were
  // saved without a further call.
  first.hideColumn('id');
  first.setColumnWidth('name', 222);
  expect(texts(first)).toEqual(['Part 15', 'Part 14']);
  first.destroy();
  const next = visit();
  expect(texts(next)).toEqual(['Part 15', 'Part 14']);
  expect(next.settings).toMatchObject({
    rowHeight: 'small',
    columns: [
      { id: 'name', width: 222, formatter: formatters.Readonly },
      { id: 'id', hidden: true },
    ],
  });
  // The third visit shows that restoring does not spoil the stored record.
  next.destroy();
  expect(texts(visit())).toEqual(['Part 15', 'Part 14']);
});

// The groups start over ABC and DE, while F stands under none. In BCDAEF, A has come between D and
// E, so the counts go from 3 and 2 to 2 and 3. In AFBCDE, F has joined the first group, which
// grows to 4.
test.each([
  ['ABCDEF', [3, 2]],
  ['BCDAEF', [2, 3]],
  ['AFBCDE', [4, 2]],
  ['EABCDF', [4, 1]],
])('columns stored as %s stand under the groups that they were moved to', (order, colspans) => {
  const named = (ids: string) => [...ids].map((id) => ({ id }));
  localStorage.setItem('orders-usersettings-columns', JSON.stringify(named(order)));
  const { settings } = makeGrid({
    columns: named('ABCDEF'),
    columnGroups: [{ colspan: 3 }, { colspan: 2 }],
    uniqueId: 'orders',
    saveUserSettings: EVERYTHING,
  });
  expect(settings.columnGroups?.map(({ colspan }) => colspan)).toEqual(colspans);
});

test('a source is asked once, for the stored page, order and filter', () => {
  const filter = [{ columnId: 'name', operator: 'contains', value: 'Part' }];
  const stored = { 'active-page': 2, pagesize: 3, 'sort-order': { sortId: 'name', sortAsc: false }, filter };
  for (const [kind, value] of Object.entries(stored))
    localStorage.setItem(`orders-usersettings-${kind}`, JSON.stringify(value));
  // The mock hands back no rows, so only the requests count. A second call, for instance one made
  // before the stored values were read, would make the list too long.
  const source = vi.fn();
  const settings = { paging: true, filterable: true, uniqueId: 'orders', saveUserSettings: EVERYTHING };
  makeGrid({ ...settings, columns: columns(), source });
  expect(source.mock.calls.map(([request]) => request)).toMatchObject([
    { activePage: 2, pagesize: 3, sortId: 'name', sortAsc: false, filterExpr: filter },
  ]);
});

test('a dirty mark stays with its cell when its column and its row move', () => {
  const grid = makeGrid({
    columns: columns().map((column) => ({ ...column, editor: editors.Input })),
    dataset: parts(3),
    editable: true,
    showDirty: true,
    columnReorder: true,
  });
  grid.cellNode(0, 1)[0]?.click();
  grid.cellNode(0, 1).find('input').val('Seal');
  grid.commitCellEdit();
  // Moving the first column right puts the names at index 0. The edited row then goes from 0 to 2,
  // so both coordinates of the mark have changed.
  grid
    .headerNodes()[0]
    ?.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight', altKey: true, bubbles: true }));
  grid.reorderRow(0, 2);
  // Draws the cells from the data again, so a class that merely stayed on an old node would not
  // pass.
  grid.renderRows();
  expect([texts(grid), grid.element.find('.is-dirty-cell').text()]).toEqual([
    ['Part 1', 'Part 2', 'Seal'],
    'Seal',
  ]);
});

test('stored values that are not sound are left out', () => {
  // Each record is wrong in its own way: an unknown column, values of the wrong type, text that
  // does not parse, a negative size, an empty filter entry and an operator that does not exist.
  // The row height is a name that plain objects inherit, so a bare lookup would seem to find it.
  const stored = {
    columns: JSON.stringify([
      { id: 'gone' },
      { id: 'name', name: '<img>', width: '1px"><img>', hidden: 'yes' },
    ]),
    'row-height': 'constructor',
    'sort-order': '{',
    pagesize: '-4',
    'active-page': 'NaN',
    filter: JSON.stringify([null, { columnId: 'name', operator: '"><img>', value: 'x' }]),
  };
  for (const [kind, text] of Object.entries(stored))
    localStorage.setItem(`orders-usersettings-${kind}`, text);
  const grid = visit();
  // Even the stored name is ignored, though it is a string. The rows stand unsorted and unfiltered
  // on the first page, five of them.
  expect(grid.settings.columns).toEqual(columns());
  expect([grid.settings.rowHeight, texts(grid)]).toEqual(['large', [...'01234']]);
});

test('a record with a page size and no page goes to the first', () => {
  const grid = visit();
  // Page 3 belongs to the old size of 5. Since the record names no page, the new size of 3 must
  // start at rows 0, 1 and 2.
  grid.render(undefined, { activePage: 3 });
  grid.restoreUserSettings({ pagesize: 3 });
  expect(texts(grid)).toEqual([...'012']);
});

test('a hidden column leaves its pane, its details and its width, and comes back', () => {
  const grid = makeGrid({
    columns: ['a', 'b', 'c', 'd'].map((id) => ({ id, width: 100 })),
    dataset: parts(1),
    frozenColumns: { left: ['a', 'b'] },
    expandableRow: true,
  });
  const events = heard(grid, 'columnchange');
  const state = () => [
    grid.tableLeft.find('.is-hidden').length,
    grid.tableLeft[0]?.style.width,
    grid.tableLeft.find('.datagrid-expandable-row > td').attr('colspan'),
  ];
  // Only the first call has an effect. The column is already hidden at the second and the third id
  // does not exist, so a single hide event may appear.
  for (const id of ['b', 'b', 'unknown']) grid.hideColumn(id);
  expect(state()).toEqual([3, '100px', '1']);
  grid.showColumn('b');
  expect(state()).toEqual([0, '200px', '2']);
  expect(events.map(([, change]) => change)).toMatchObject([
    { type: 'hidecolumn', index: 1 },
    { type: 'showcolumn', index: 1 },
  ]);
});

test('a moved row takes its selection and detail along in all panes, past rows that are filtered out', () => {
  const grid = makeGrid({
    dataset: parts(4).map((row) => ({ ...row, _isFilteredOut: row.id === 1 })),
    frozenColumns: { left: ['id'] },
    rowTemplate: '{{id}}',
    selectable: 'single',
  });
  grid.selectRow(0);
  // The indexes count shown rows, where 0 and 1 are the rows 0 and 2. In the dataset the row also
  // passes the filtered row 1, so 0123 becomes 1203.
  grid.reorderRow(0, 1);
  expect(grid.settings.dataset.map(({ id }) => id)).toEqual([1, 2, 0, 3]);
  expect([texts(grid), grid.tableBody.text()]).toEqual([[...'203'], 'Part 22Part 00Part 33']);
  // The selection is counted in the whole dataset: the row is second on the screen but has index
  // 2.
  expect([grid.selectedRows()[0]?.idx, grid.element.find('.is-selected').attr('data-index')]).toEqual([
    2,
    '2',
  ]);
});

test('rows that were dragged after a sort keep their places when they come again, until they are sorted or others come', () => {
  const grid = makeGrid({ dataset: parts(3) });
  // The steps run in turn on one grid. The dragged order 120 survives the same rows in the same or
  // in a new array. Sorting brings back 012, and after another drag an added row makes the grid
  // sort again, which puts -1 first.
  const orders = [
    () => grid.reorderRow(0, 2),
    () => grid.updated({ dataset: grid.flatRows }),
    () => grid.loadData([...grid.flatRows]),
    () => grid.setSortColumn('id', true),
    () => grid.reorderRow(0, 2),
    () => grid.loadData([...grid.flatRows, { id: -1 }]),
  ];
  grid.setSortColumn('id', true);
  const shown = orders.map((change) => {
    change();
    return texts(grid).join('');
  });
  expect(shown).toEqual(['120', '120', '120', '012', '120', '-1012']);
});

test('a tree row moves among its siblings only', () => {
  const grid = makeGrid({ dataset: partsTree(), treeGrid: true });
  grid.reorderRow(1, 4);
  grid.reorderRow(1, 3);
  expect(texts(grid, 1)).toEqual([...'adbce']);
});

test('settings that were kept as JSON leave the columns their formatters and editors', () => {
  const formatter = (_row: number, _cell: number, value: unknown) => `#${value}`;
  const columns = [
    { id: 'id', field: 'id', formatter },
    { id: 'name', field: 'name' },
  ];
  const grid = makeGrid({ columns, dataset: parts(1) });
  // JSON drops functions, so the record can carry order and width but no formatter. That has to
  // come from the column with the same id, which is why the second column still draws #0.
  const kept = JSON.stringify({ columns: [{ id: 'name', width: 90 }, { id: 'id' }] });
  grid.restoreUserSettings(JSON.parse(kept));
  expect([texts(grid), texts(grid, 1), grid.settings.columns[0]?.width]).toEqual([['Part 0'], ['#0'], 90]);
});
