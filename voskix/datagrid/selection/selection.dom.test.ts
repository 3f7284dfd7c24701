/*
 * Clicks, key presses, loads and page turns go through grids built in the DOM, and the tests then
 * check what became of the selection or of the activated row. `selecting` builds most of the
 * grids, `click`, `pressAll` and `turnTo` act on them, and `listed` and `boxes` read the result.
 * The list and the ticks are mostly compared together, because the grid keeps them apart: entries
 * on one side, marks drawn as boxes on the other. The order in `listed` matters, since it is the
 * order of selecting.
 */
import $ from 'jquery';
import { expect, test } from 'vitest';
import type { Given } from '../../core/settings';
import type { Datagrid, DatagridSettings, Row } from '../Datagrid';
import { editors } from '../editors';
import { formatters } from '../formatters';
import type { Source } from '../settings';
import { heard, makeGrid, parts, partsTree, texts } from '../testing/grids';

/**
 * The given settings are spread last, so a test can replace the mode, the rows or the columns.
 * Cell 0 is the box and cell 1 the name, and the cell numbers in the tests count on that.
 */
const selecting = (settings: Given<DatagridSettings>, host?: JQuery): Datagrid =>
  makeGrid(
    {
      columns: [
        { id: 'selectionCheckbox', formatter: formatters.SelectionCheckbox },
        { id: 'name', field: 'name', name: 'Name' },
      ],
      dataset: parts(5),
      selectable: 'multiple',
      ...settings,
    },
    host,
  );
/**
 * The click lands on the name unless a cell is given, so by default it tests the row and not its
 * box. For a cell that does not exist nothing is sent, and the test fails later, at its
 * expectation.
 */
const click = (grid: Datagrid, row: number, cell = 1, shiftKey = false): unknown =>
  grid.cellNode(row, cell)[0]?.dispatchEvent(new MouseEvent('click', { bubbles: true, shiftKey }));
const listed = (grid: Datagrid, field = 'id'): unknown[] =>
  grid.selectedRows().map(({ data }) => data[field]);
/**
 * Gives one character per box in document order: x for ticked, ~ for mixed, a dot for anything
 * else. Where the header has a box it comes first, so '~x.' means some selected, the first row
 * ticked and the second not.
 */
const boxes = (grid: Datagrid): string =>
  grid.element
    .find('.datagrid-checkbox')
    .get()
    .map((box) => ({ true: 'x', mixed: '~' })[String(box.getAttribute('aria-checked'))] ?? '.')
    .join('');
const pressAll = (grid: Datagrid): unknown => grid.headerNodes()[0]?.click();
/**
 * The type is 'next' whatever the direction; asking for the page that is already shown loads it
 * again.
 */
const turnTo = (grid: Datagrid, activePage: number): void =>
  grid.render(undefined, { activePage, pagesize: grid.settings.pagesize, type: 'next' });
/**
 * Each answer is a fresh clone, so a selected row can't be found again by object identity. The
 * rows are sliced at the time of asking: page 2 with a page size of 2 gives the rows 2 and 3, and
 * a reordered array shows at the next request.
 */
const pagesOf =
  (rows: Row[]): Source =>
  ({ activePage = 1, pagesize = 1, type }, respond) =>
    respond(structuredClone(rows.slice((activePage - 1) * pagesize, activePage * pagesize)), {
      activePage,
      pagesize,
      type,
      total: rows.length,
    });

test('a single selection moves with one event, and a second click deselects', () => {
  // The frozen column splits a row over two panes. The entry's `elem` must therefore hold the
  // row's elements from both, which the comparison with the aria-selected elements checks.
  const grid = selecting({ selectable: 'single', frozenColumns: { left: ['selectionCheckbox'] } });
  const events = heard(grid, 'selected');
  click(grid, 1);
  click(grid, 3);
  expect(grid.selectedRows()).toMatchObject([{ idx: 3, page: 1, pagingIdx: 3, pagesize: 25 }]);
  expect(grid.element.find('[aria-selected="true"]').get()).toEqual(grid.selectedRows()[0]?.elem?.get());
  expect(boxes(grid)).toBe('...x.');
  click(grid, 3);
  // Moving from row 1 to row 3 clears the old entry without announcing it, so there is no
  // 'deselect' between the two 'select' events.
  expect(events.map(([, , kind]) => kind)).toEqual(['select', 'select', 'deselect']);
  expect(grid.settings.dataset).toEqual(parts(5));
});

// The third click meets a row that is already selected. By default it deselects row 0 and leaves
// [1]; with disableRowDeselection it does nothing. Where row 1 is disabled or refused, row 0 goes
// on and off again and nothing is left.
test.each<[Given<DatagridSettings>, number[]]>([
  [{ disableRowDeselection: true }, [0, 1]],
  [{ isRowDisabled: (index) => index === 1 }, []],
  [{ onBeforeSelect: ({ idx }) => idx !== 1 }, []],
  [{ clickToSelect: false }, []],
  [{ selectable: false }, []],
  [{}, [1]],
])('with %o, clicks on the rows 0, 1 and 0 select %j', (settings, expected) => {
  const grid = selecting(settings);
  for (const row of [0, 1, 0]) click(grid, row);
  expect(listed(grid)).toEqual(expected);
});

test('Space selects, with Shift a range, and with keyRowSelect the arrows do', () => {
  const grid = selecting({});
  const press = (key: string, shiftKey = false): unknown =>
    document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key, shiftKey, bubbles: true }));
  // Space selects row 0, two arrows move to row 2, and Shift with Space fills in 1 and 2. The last
  // arrow then adds row 3 by itself.
  grid.setActiveCell(0, 1);
  for (const key of [' ', 'ArrowDown', 'ArrowDown']) press(key);
  press(' ', true);
  grid.settings.keyRowSelect = true;
  press('ArrowDown');
  expect(listed(grid)).toEqual([0, 1, 2, 3]);
});

test('with dblClickApply only the double click announces', () => {
  const grid = selecting({ selectable: 'single', dblClickApply: true });
  const events = heard(grid, 'selected ischanged');
  // The single click does select the row, but silently. The double click selects it once more, and
  // that time with the event.
  click(grid, 2);
  grid.cellNode(2, 1).trigger('dblclick');
  expect([events.map(([type]) => type), listed(grid)]).toEqual([['ischanged', 'selected'], [2]]);
});

test('select-all leaves out what is filtered, and the header tells all, some and none', () => {
  const grid = selecting({ dataset: parts(4).map((row) => ({ ...row, _isFilteredOut: row.id === 1 })) });
  pressAll(grid);
  // Row 1 is filtered out and not drawn, so the four marks are the header and three rows. The
  // header counts just the rows that pass, which is why three of four records give a full tick.
  expect([listed(grid), boxes(grid)]).toEqual([[0, 2, 3], 'xxxx']);
  click(grid, 2);
  expect(boxes(grid)).toBe('~x.x');
  grid.removeSelected();
  expect([grid.settings.dataset.map(({ id }) => id), boxes(grid)]).toEqual([[1, 2], '..']);
});

test('selectAllCurrentPage takes and drops one page', () => {
  // The header box speaks for the shown page alone: it is empty on page 2 while 0 and 1 are
  // selected. The last press finds that page full and drops 2 and 3, not the rows of page 1.
  const grid = selecting({ paging: true, pagesize: 2, selectAllCurrentPage: true });
  pressAll(grid);
  turnTo(grid, 2);
  expect(boxes(grid)).toBe('...');
  pressAll(grid);
  expect(listed(grid)).toEqual([0, 1, 2, 3]);
  pressAll(grid);
  expect(listed(grid)).toEqual([0, 1]);
});

test('a range runs over the rows as groups show them', () => {
  // Site 0 holds the records 0, 2 and 4, and site 1 holds 1 and 3, so the rows are shown as 0, 2,
  // 4, 1, 3. Shown rows 2 to 3 are the records 4 and 1; a range over data indexes would have taken
  // 2 and 3 as well.
  const dataset = parts(5).map((row, index) => ({ ...row, site: index % 2 }));
  const grid = selecting({ dataset, groupable: { fields: ['site'] } });
  click(grid, 2);
  click(grid, 3, 1, true);
  expect(grid.selectedRows()).toMatchObject([
    { idx: 4, group: { site: 0 } },
    { idx: 1, group: { site: 1 } },
  ]);
});

test('in a tree a parent takes its descendants, and its box tells of them', () => {
  // In this tree a holds b and d, b holds c, and e holds f. Descendants enter the list before the
  // row that brought them, hence c before b.
  const grid = selecting({ dataset: partsTree(), treeGrid: true });
  click(grid, 1);
  expect([listed(grid, 'name'), boxes(grid)]).toEqual([['c', 'b'], '~~xx...']);
  grid.renderRows();
  expect(boxes(grid)).toBe('~~xx...');
  click(grid, 0);
  click(grid, 2);
  // A parent's box tells of its descendants and not of itself. Row b is still in the list, yet its
  // box is empty because its one child c is not selected; a is mixed with two of three.
  expect([listed(grid, 'name'), boxes(grid)]).toEqual([['b', 'd', 'a'], '~~..x..']);
  // What is not ticked stays, and so does what it lies in.
  grid.removeSelected();
  expect(grid.activeRows().map(({ name }) => name)).toEqual(['a', 'b', 'c', 'e', 'f']);
});

test('a selected row that goes with its parent hands its selection to no other', () => {
  const grid = selecting({ dataset: partsTree(), treeGrid: true, selectable: 'single' });
  click(grid, 2);
  grid.removeRow(1);
  expect([listed(grid), boxes(grid)]).toEqual([[], '....']);
});

test.each([
  [true, '~.x.'],
  [false, '....'],
])('a load with preserveSelected %s shows %s', (preserveSelected, expected) => {
  const grid = selecting({});
  // Record 4 has no successor among the three new rows, and without a source its entry can't wait
  // for one, so it is dropped even when the selection is preserved.
  grid.selectRows([1, 4]);
  grid.loadData(parts(3), { preserveSelected });
  expect([boxes(grid), listed(grid)]).toEqual([expected, preserveSelected ? [1] : []]);
});

test('siblings replace the selection', () => {
  const grid = selecting({ dataset: partsTree(), treeGrid: true, selectable: 'siblings' });
  // The clicked row comes last, after its siblings: the other root for a, then b for d. Clicking
  // b, which is selected by then, deselects d along with it.
  click(grid, 0);
  expect(listed(grid, 'name')).toEqual(['e', 'a']);
  click(grid, 3);
  expect(listed(grid, 'name')).toEqual(['b', 'd']);
  click(grid, 1);
  expect(listed(grid)).toEqual([]);
});

test('across a source’s pages rows are known by their keys, also where their ids are the same', () => {
  const rows = ['A-1', 'B', 'A1', 'C'].map((name) => ({ name }));
  const settings = { paging: true, pagesize: 2, allowSelectAcrossPages: true, columnIds: ['name'] };
  const grid = selecting({ ...settings, source: pagesOf(rows) });
  click(grid, 0);
  turnTo(grid, 2);
  expect(boxes(grid)).toBe('...');
  click(grid, 2);
  // `idx` counts within the page that the grid holds, `pagingIdx` through the whole source. The
  // first row of page 2 therefore has 0 and 2.
  expect(grid.selectedRows()).toMatchObject([{ pagingIdx: 0 }, { idx: 0, pagingIdx: 2, page: 2 }]);
  turnTo(grid, 1);
  expect(boxes(grid)).toBe('~x.');
  click(grid, 0);
  expect(listed(grid, 'name')).toEqual(['A1']);
  grid.settings.columnIds = ['id', 'name'];
  expect(grid.getUniqueRowID({ id: 12, name: 'Alpha Beta' })).toBe('rowId12AlphaBeta');
});

test('a source need not name the occasion: ticks outlast a page turn, and not a new request', () => {
  const source: Source = ({ activePage = 1 }, respond) =>
    respond([{ name: `Part ${activePage}` }], { activePage, total: 2 });
  const settings = { paging: true, pagesize: 1, allowSelectAcrossPages: true, columnIds: ['name'] };
  const grid = selecting({ ...settings, source });
  click(grid, 0);
  turnTo(grid, 2);
  click(grid, 1);
  expect(listed(grid, 'name')).toEqual(['Part 1', 'Part 2']);
  grid.triggerSource();
  expect(listed(grid)).toEqual([]);
});

test('without keys an entry follows a new page size, and a lookup keeps it', () => {
  const host = $('<div class="lookup-modal">');
  const grid = selecting({ source: pagesOf(parts(60)), paging: true, allowSelectAcrossPages: true }, host);
  turnTo(grid, 2);
  click(grid, 47);
  // Row 47 was picked with 25 rows to a page. With 10 its place is worked out anew from
  // `pagingIdx`: 47 % 10 gives index 7, on page 5. The entry survives unSelectAllRows because its
  // row is not held and the grid stands in a lookup's dialog.
  grid.settings.pagesize = 10;
  turnTo(grid, 1);
  grid.unSelectAllRows();
  expect(grid.selectedRows()).toMatchObject([{ idx: 7, page: 5, pagesize: 10 }]);
  turnTo(grid, 5);
  expect(grid.tableBody.find('.is-selected').text()).toBe('Part 47');
});

test('without keys a record is found wherever the source has sorted it', () => {
  const rows = ['a', 'b', 'c', 'd'].map((name) => ({ name }));
  const source = pagesOf(rows);
  const grid = selecting({ source, paging: true, pagesize: 4, allowSelectAcrossPages: true });
  click(grid, 0);
  rows.reverse();
  grid.setSortColumn('name', false);
  // Loading twice more checks that the entry, once moved to the new place, is not lost or moved
  // again by later answers.
  for (const _reload of [1, 2]) turnTo(grid, 1);
  expect([listed(grid, 'name'), boxes(grid)]).toEqual([['a'], '~...x']);
});

test('a ticked record stays the ticked one when the page puts another above it', () => {
  const grid = selecting({ dataset: [{ name: 'a' }, { name: 'b' }] });
  click(grid, 1);
  grid.loadData([{ name: 'new' }, { name: 'a' }, { name: 'b' }], { preserveSelected: true });
  expect([listed(grid, 'name'), boxes(grid)]).toEqual([['b'], '~..x']);
});

test('a click on its box takes a tick away, also while a cell is edited', () => {
  const name = { id: 'name', field: 'name', editor: editors.Input };
  const box = { id: 'selectionCheckbox', formatter: formatters.SelectionCheckbox };
  const grid = selecting({ editable: true, columns: [box, name] });
  grid.selectRows([1, 2]);
  click(grid, 0);
  // Row 2 is selected already, and while an editor is open a click on such a row must not deselect
  // it. The click on the box further down does.
  click(grid, 2);
  expect(listed(grid)).toEqual([1, 2, 0]);
  grid.cellNode(1, 0).find('.datagrid-checkbox')[0]?.click();
  expect(listed(grid)).toEqual([2, 0]);
});

test("a tick waits for the column's word on what is entered in another row", async () => {
  const name = { id: 'name', field: 'name', editor: editors.Input, beforeCommitCellEdit: async () => true };
  const box = { id: 'selectionCheckbox', formatter: formatters.SelectionCheckbox };
  const grid = selecting({ editable: true, columns: [box, name] });
  grid.makeCellEditable(0, 1);
  // The changed value makes the click on another row's box wait for the promise of
  // beforeCommitCellEdit, so the list is polled and not read at once.
  grid.editor?.input.val('x');
  grid.cellNode(2, 0).find('.datagrid-checkbox')[0]?.click();
  await expect.poll(() => listed(grid)).toEqual([2]);
  expect(grid.activeCell.row).toBe(2);
});

test('Shift selects from the row that was selected last, wherever a sort has put it', () => {
  const grid = selecting({ dataset: parts(5) });
  click(grid, 4);
  grid.setSortColumn('name', false);
  // The start of the range is kept as a record. Sorted downwards, record 4 stands in row 0, so the
  // range covers the rows 0 to 2; the old index 4 would have given the records 2, 1 and 0.
  click(grid, 2, 1, true);
  expect(listed(grid)).toEqual([4, 3, 2]);
});

test.each<[string, Row[], Given<DatagridSettings>]>([
  [
    'groups',
    [0, 1, 2].map((id) => ({ id })),
    { groupable: { fields: ['id'], expanded: (...[, , , , { id }]) => id !== 1 } },
  ],
  ['branches', [{ id: 0, children: [{ id: 1 }] }, { id: 2 }], { treeGrid: true, selectChildren: false }],
])('a range by Shift leaves out the rows of closed %s', (_name, dataset, settings) => {
  const grid = selecting({ dataset, ...settings });
  click(grid, 0);
  click(grid, 2, 1, true);
  expect(listed(grid)).toEqual([0, 2]);
});

test('the selection of a source’s page outlasts a new row', () => {
  const grid = selecting({ source: pagesOf(parts(4)), paging: true, pagesize: 2 });
  click(grid, 1);
  grid.addRow({ id: 'new', name: 'New' });
  // The new row comes on top, and the tick moves down with its record from the second row to the
  // third.
  expect([listed(grid), boxes(grid)]).toEqual([[1], '~..x']);
});

test('the selection of a source’s page ends with that page', () => {
  const grid = selecting({ source: pagesOf(parts(4)), paging: true, pagesize: 2 });
  click(grid, 0);
  turnTo(grid, 2);
  expect([listed(grid), boxes(grid), texts(grid, 1)]).toEqual([[], '...', ['Part 2', 'Part 3']]);
});

test('copies of selected rows are not selected when they are loaded', () => {
  const grid = selecting({});
  click(grid, 0);
  // The spread copies the `_selected` mark too, so the load has to take it off the incoming
  // records.
  grid.loadData(grid.activeRows().map((row) => ({ ...row })));
  expect([listed(grid), boxes(grid)]).toEqual([[], '......']);
});

test.each([false, true])(
  'a grid that ends takes its marks off the records (the page filters: %s)',
  (disableClientFilter) => {
    const dataset: Row[] = [...parts(3), { _selected: true, _isFilteredOut: true }];
    const grid = makeGrid({ dataset, selectable: 'multiple', disableClientFilter });
    grid.selectRow(0);
    grid.applyFilter([{ columnId: 'name', operator: 'contains', value: '1' }]);
    grid.destroy();
    // The mark set by selectRow must be gone, while the one that the last record brought along
    // stays. Its `_isFilteredOut` stays just where the page does the filtering.
    const own = { _selected: true, ...(disableClientFilter && { _isFilteredOut: true }) };
    expect(dataset).toEqual([...parts(3), own]);
  },
);

test('the contextual toolbar shows while rows are selected', () => {
  const bar = $(
    '<div class="contextual-toolbar toolbar is-hidden"><span class="selection-count"></span></div>',
  );
  const grid = selecting({});
  grid.element.before(bar);
  grid.appendToolbar();
  grid.selectRows([1, 2]);
  expect([bar.text(), bar.is('.is-hidden'), bar.css('display')]).toEqual(['2 Selected', false, 'block']);
  grid.unSelectAllRows();
  expect(bar.css('display')).toBe('none');
});

test('whoever was in the contextual toolbar goes on in the grid', async () => {
  const grid = selecting({});
  grid.element.before('<div class="contextual-toolbar"><button type="button"></button></div>');
  grid.appendToolbar();
  grid.selectRows([0]);
  grid.contextualToolbar.find('button').trigger('focus');
  // Removing the one selected row empties the selection and hides the bar with the focus inside.
  // The focus is moved on a timer, hence the poll.
  grid.removeSelected();
  await expect.poll(() => document.activeElement).toBe(grid.cellNode(0, 0)[0]);
});

test('in the mixed mode the box selects, and the rest of the row activates unless that is refused', async () => {
  const grid = selecting({ selectable: 'mixed' });
  const events = heard(grid, 'rowactivated rowdeactivated');
  click(grid, 0, 0);
  click(grid, 1);
  click(grid, 2);
  expect([listed(grid), grid.dataRowNode(0).is('.hide-selected-color')]).toEqual([[0], true]);
  expect(grid.activatedRow()).toMatchObject([{ row: 2, item: { id: 2, _rowactivated: true } }]);
  click(grid, 2);
  // Activating row 2 first deactivates row 1, so the two events come in that order.
  expect(events).toMatchObject([
    ['rowactivated', { row: 1 }],
    ['rowdeactivated', { row: 1 }],
    ['rowactivated', { row: 2 }],
    ['rowdeactivated', { row: 2 }],
  ]);
  // The string 'FALSE' counts as a refusal, so row 3 is not activated. For row 4 the answer is a
  // promise, and the activation follows once it resolves.
  grid.element.one('beforerowactivated', () => 'FALSE');
  click(grid, 3);
  grid.element.one('beforerowactivated', () => Promise.resolve(true));
  expect(grid.activatedRow()[0].row).toBe(-1);
  click(grid, 4);
  await expect.poll(() => grid.activatedRow()[0].row).toBe(4);
});
