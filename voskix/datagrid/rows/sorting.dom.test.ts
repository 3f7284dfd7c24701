import { expect, test, vi } from 'vitest';
import { heard, makeGrid, parts, partsTree, texts } from '../testing/grids';

test('a header turns its sort round, and only the sorted one says so', () => {
  const grid = makeGrid({ dataset: parts(3) });
  const events = heard(grid, 'sorted');
  for (const column of [0, 1, 1]) grid.headerNodes()[column]?.click();
  expect(texts(grid)).toEqual(['2', '1', '0']);
  expect(
    grid
      .headerNodes()
      .get()
      .map((header) => header.getAttribute('aria-sort')),
  ).toEqual([null, 'descending']);
  const [row] = grid.dataRowNode(0);
  grid.setSortColumn('name', false);
  expect(grid.dataRowNode(0)[0]).toBe(row);
  expect(events.at(3)).toEqual(['sorted', { sortId: 'name', sortAsc: false, sortField: 'name' }]);
});

test('a tree sorts its roots, and the selection follows', () => {
  const grid = makeGrid({ dataset: partsTree(), treeGrid: true, selectable: 'single' });
  grid.selectRow(2);
  grid.setSortColumn('name', false);
  expect(texts(grid, 1)).toEqual([...'eabcd']);
  expect(grid.selectedRows()).toMatchObject([{ idx: 4, data: { name: 'c' } }]);
});

test('with disableClientSort the source is asked, and its order stays', () => {
  const source = vi.fn((_request, respond) => respond(parts(3), { type: 'sorted' }));
  const grid = makeGrid({ source, disableClientSort: true });
  grid.setSortColumn('id', false);
  expect(source.mock.lastCall?.[0]).toMatchObject({ type: 'sorted', sortId: 'id', sortAsc: false });
  expect(texts(grid)).toEqual(['0', '1', '2']);
});
