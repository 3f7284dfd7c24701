/*
 * Checks sorting through whole grids: a test builds one, sorts it by a click or a call, and reads
 * back the drawn texts, the selection or the events. The cases cover headers, trees, sources,
 * saved orders and groups, where sorting meets other state of the grid.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import type { Row } from '../Datagrid';
import { heard, makeGrid, parts, partsTree, texts } from '../testing/grids';

test('a header turns its sort round, and only the sorted one says so', () => {
  const grid = makeGrid({ dataset: parts(3) });
  const events = heard(grid, 'sorted');
  // The first click sorts column 0, the second column 1 ascending, and the third turns column 1 to
  // descending.
  for (const column of [0, 1, 1]) grid.headerNodes()[column]?.click();
  expect(texts(grid)).toEqual(['2', '1', '0']);
  expect(
    grid
      .headerNodes()
      .get()
      .map((header) => header.getAttribute('aria-sort')),
  ).toEqual([null, 'descending']);
  const [row] = grid.dataRowNode(0);
  // Same column and direction as before, so nothing is drawn again and the row keeps its element.
  // The event is raised all the same, as the fourth after three clicks.
  grid.setSortColumn('name', false);
  expect(grid.dataRowNode(0)[0]).toBe(row);
  expect(events.at(3)).toEqual(['sorted', { sortId: 'name', sortAsc: false, sortField: 'name' }]);
});

test('a tree sorts its roots, and the selection follows', () => {
  const grid = makeGrid({ dataset: partsTree(), treeGrid: true, selectable: 'single' });
  grid.selectRow(2);
  grid.setSortColumn('name', false);
  // Only the roots `a` and `e` change places; `b`, `c` and `d` stay in order below `a`. The
  // selected `c` thus becomes the fourth entry, and its `idx` counts from 1.
  expect(texts(grid, 1)).toEqual([...'eabcd']);
  expect(grid.selectedRows()).toMatchObject([{ idx: 4, data: { name: 'c' } }]);
});

test('with disableClientSort the source is asked, and its order stays', () => {
  const source = vi.fn((_request, respond) => respond(parts(3), { type: 'sorted' }));
  const grid = makeGrid({ source, disableClientSort: true });
  grid.setSortColumn('id', false);
  expect(source.mock.lastCall?.[0]).toMatchObject({ type: 'sorted', sortId: 'id', sortAsc: false });
  // The source answers in ascending order although descending was asked for, so a sort in the grid
  // would show here.
  expect(texts(grid)).toEqual(['0', '1', '2']);
});

test('new rows come in the order that the user has chosen, and a dragged row stays where it was dropped', () => {
  // Cleared even if the test fails, since a saved order would reach later grids with the same
  // `uniqueId`.
  onTestFinished(() => localStorage.clear());
  const kept = { uniqueId: 'kept', saveUserSettings: { sortOrder: true }, rowReorder: true };
  const names = (...ids: string[]) => ids.map((id) => ({ id }));
  // This grid serves only to save the order. The next one has the same `uniqueId` and starts
  // descending without being told.
  makeGrid({ ...kept, dataset: names('a') }).setSortColumn('id', false);
  const grid = makeGrid({ ...kept, dataset: names('a', 'c', 'b') });
  expect(texts(grid)).toEqual(['c', 'b', 'a']);
  grid.reorderRow(0, 2);
  // Drawing again must not sort the dropped row back, whereas the new data below is sorted once
  // more.
  grid.renderRows();
  expect(texts(grid)).toEqual(['b', 'a', 'c']);
  grid.loadData(names('d', 'f', 'e'));
  expect(texts(grid)).toEqual(['f', 'e', 'd']);
  grid.updated({ dataset: names('g', 'i', 'h') });
  expect(texts(grid)).toEqual(['i', 'h', 'g']);
});

test('a closed group stays closed after a sort and an added row, and no range takes its rows', () => {
  const dataset = ['x', 'y', 'z'].flatMap((site) => [1, 2].map((id) => ({ id, site })));
  const grid = makeGrid({ dataset, groupable: { fields: ['site'] }, selectable: 'multiple' });
  grid.element.find('.datagrid-rowgroup-header .datagrid-expand-btn')[1]?.click();
  grid.setSortColumn('id', false);
  grid.addRow({ id: 3, site: 'y' });
  expect(texts(grid)).toHaveLength(4);
  // The range covers all seven rows, two of `x`, three of `y` and two of `z`, but the closed `y`
  // gives none.
  grid.selectRowsBetweenIndexes([0, 6]);
  expect(grid.selectedRows().map(({ data }) => data.site)).toEqual(['x', 'x', 'z', 'z']);
});

test('records may have a field "values" of their own, and stay fit for JSON', () => {
  const groupable = { fields: ['id'], showOnlyGroupRow: true };
  const own = [{ id: 1, values: [5] }, { id: 2 }] as unknown as Row[];
  const grid = makeGrid({ dataset: [{ id: 0, values: [{ id: 4 }] }], groupable });
  grid.loadData(own);
  // `JSON.stringify` throws on circular references, so the records must not point back to their
  // groups. Of the grid's own fields they carry just `idx`.
  expect([texts(grid), JSON.parse(JSON.stringify(own))]).toEqual([
    ['1', '2'],
    [
      { id: 1, idx: 0, values: [5] },
      { id: 2, idx: 1 },
    ],
  ]);
});
