/*
 * Opens and closes branches, groups and detail rows in grids that are really built, and reads the
 * outcome from the page, the records and the events told. The tests share no state, only the small
 * makers and readers below: one gives a tree whose rows are told apart by their last letter,
 * another gives four rows with a detail each. Where an answer or a content comes late, the test
 * holds it back itself, changes the grid meanwhile and then looks where it ended up.
 */
import $ from 'jquery';
import { expect, test } from 'vitest';
import type { Given } from '../../core/settings';
import type { Datagrid, DatagridSettings } from '../Datagrid';
import { formatters } from '../formatters';
import { heard, makeGrid, parts, partsTree, texts } from '../testing/grids';

/**
 * The settings of a test are spread last, so they can replace even the columns or the dataset.
 */
const tree = (settings?: Given<DatagridSettings>): Datagrid =>
  makeGrid({
    columns: [{ id: 'name', field: 'name', formatter: formatters.Tree }],
    dataset: partsTree(),
    treeGrid: true,
    ...settings,
  });
const shown = (grid: Datagrid): string =>
  texts(grid)
    .map((text) => text.at(-1))
    .join('');
/**
 * Takes the actual index of a row, which counts hidden rows too. Where the row isn't drawn nothing
 * is pressed and nothing is thrown.
 */
const toggle = (grid: Datagrid, row: number): unknown => grid.dataRowNode(row).find('button')[0]?.click();
const details = (settings?: Given<DatagridSettings>): Datagrid =>
  makeGrid({
    columns: [{ id: 'name', field: 'name', formatter: formatters.Expander }],
    dataset: parts(4),
    rowTemplate: '<p>About {{name}}</p>',
    ...settings,
  });
/**
 * A detail that is collapsing still has `is-expanded`, so an empty text also means that the
 * closing has run to its end.
 */
const openText = (grid: Datagrid): string => grid.element.find('.datagrid-expandable-row.is-expanded').text();

// The rows a to f have the indexes 0 to 5. Pressing 1 closes b and hides c; pressing 0 closes a
// and then opens it again, with b still closed. Then 4 opens e, and 1 brings c back.
test.each([false, true])('a branch opens as it was left (virtual: %s)', (virtualized) => {
  const grid = tree({ virtualized });
  const steps = [1, 0, 0, 4, 1].map((row) => {
    toggle(grid, row);
    return shown(grid);
  });
  expect(steps).toEqual(['abde', 'ae', 'abde', 'abdef', 'abcdef']);
  expect([grid.dataRowNode(4).attr('aria-expanded'), grid.rowData(4)?.expanded]).toEqual(['true', true]);
});

// The handler refuses the first press, so the callback isn't asked. The second press takes the
// promise of 0, which refuses too. One answer is left, and its undefined lets the third press open
// e.
test('a handler or callback can refuse, also later', async () => {
  const answers = [Promise.resolve(0), Promise.resolve(undefined)];
  const grid = tree({ onExpandChildren: () => answers.shift() });
  grid.element.one('expandrow', () => 'False');
  toggle(grid, 4);
  toggle(grid, 4);
  // One turn of the microtask queue ends the wait for the settled promise. Until then a further
  // press on the same row is dropped.
  await Promise.resolve();
  expect([shown(grid), answers.length]).toEqual(['abcde', 1]);
  toggle(grid, 4);
  await expect.poll(() => shown(grid)).toBe('abcdef');
});

// Where rows can be selected, a click in the cell is left to the selection, and only the button
// closes a.
test.each([
  [false, 'ae'],
  ['single', 'abcde'],
] as const)('with selectable %s, a click beside the button shows %s', (selectable, expected) => {
  const grid = tree({ selectable });
  grid.cellNode(0, 0)[0]?.click();
  expect(shown(grid)).toBe(expected);
});

// Site 0 has the ids 0 and 2, site 1 has 1 and 3. With the first group closed, the one footer in
// sight is that of site 1: 1 + 3 = 4. On opening, the detail told holds two rows and a footer,
// counted in the centre table alone and not once for each pane.
test.each([false, true])('a group closes with its footer, in all panes (virtual: %s)', (virtualized) => {
  const grid = makeGrid({
    dataset: parts(4).map((row, index) => ({ ...row, site: index % 2 })),
    groupable: { fields: ['site'], groupFooterRow: true, aggregator: 'sum', aggregate: 'id' },
    frozenColumns: { left: ['id'] },
    virtualized,
  });
  const events = heard(grid, 'collapserow expandrow');
  const press = (): unknown => grid.element.find('.datagrid-expand-btn')[0]?.click();
  press();
  expect([texts(grid), texts(grid, 1)]).toEqual([
    ['1', '3'],
    ['Part 1', 'Part 3'],
  ]);
  expect(grid.tableBodyLeft.find('.datagrid-rowgroup-footer:not(.is-hidden)').text()).toBe('4');
  press();
  expect(events).toMatchObject([
    ['collapserow', { row: 0 }],
    ['expandrow', { row: 0, detail: { length: 3 } }],
  ]);
});

// The other detail closes before the pressed one opens, which fixes the order of the events. The
// lists must also agree in length, so a closing told twice would fail.
test('opening a detail closes the other one, and each closing is told once', () => {
  const grid = details();
  const events = heard(grid, 'collapserow expandrow');
  toggle(grid, 1);
  toggle(grid, 2);
  expect([openText(grid), grid.activatedRow()[0].row]).toEqual(['About Part 2', 2]);
  toggle(grid, 2);
  expect(openText(grid)).toBe('');
  expect(events).toMatchObject([
    ['expandrow', { row: 1 }],
    ['collapserow', { row: 1, item: { id: 1 } }],
    ['expandrow', { row: 2 }],
    ['collapserow', { row: 2 }],
  ]);
});

test('onExpandRow may fill a detail, and a row is found by its place on the page', () => {
  const grid = details({
    paging: true,
    pagesize: 2,
    allowOneExpandedRow: false,
    onExpandRow: ({ row }, show) => show(row === 3 ? '<b>Loaded</b>' : undefined),
  });
  grid.render(undefined, { activePage: 2 });
  // Row 0 isn't drawn on the second page, so the number is taken as a place there: 0 + (2 - 1) * 2
  // = 2.
  grid.toggleRowDetail(0);
  toggle(grid, 3);
  expect(openText(grid)).toBe('About Part 2Loaded');
});

test.each<[string, (grid: Datagrid) => unknown]>([
  ['adds a row', (grid) => grid.addRows([{ name: 'new' }])],
  ['removes another', (grid) => grid.removeRow(0)],
  ['sorts', (grid) => grid.setSortColumn('name', false)],
  ['loads its rows as new records', (grid) => grid.loadData(parts(4))],
  ['freezes a column', (grid) => grid.updated({ frozenColumns: { left: ['id'] } })],
  ['changes the theme', () => $('html').trigger('themechanged')],
])('a form in an open detail stays with its text and the focus when the page %s', (_name, change) => {
  const columns = [
    { id: 'id', field: 'id' },
    { id: 'name', field: 'name', formatter: formatters.Expander },
  ];
  const grid = details({ columns, rowTemplate: '<input>' });
  toggle(grid, 2);
  // Keeps the element itself, since a new input with the same text would no longer have the focus.
  const [field] = grid.dataRowNode(2).next().find('input').val('half a no').trigger('focus');
  change(grid);
  // Goes from the field back to its row, because the change may have moved the row to another
  // index.
  const row = $(field ?? []).closest('tr');
  expect([
    document.activeElement === field,
    row.hasClass('is-expanded'),
    row.prev().text().slice(-6),
  ]).toEqual([true, true, 'Part 2']);
  expect(row.prev().find('button').attr('aria-expanded')).toBe('true');
});

test.each<[string, Given<DatagridSettings>, (grid: Datagrid) => unknown]>([
  [
    'turns the page and back',
    { paging: true, pagesize: 2 },
    (grid) => {
      grid.render(undefined, { activePage: 2 });
      // The records are replaced while row 1 is on the page that isn't drawn.
      grid.loadData(parts(4), { activePage: 2, preserveSelected: true });
      grid.render(undefined, { activePage: 1 });
    },
  ],
  [
    'searches another row',
    {},
    (grid) => {
      for (const word of ['part 3', '']) grid.keywordSearch(word);
    },
  ],
  [
    'opens another detail there',
    { paging: true, pagesize: 2 },
    (grid) => {
      grid.render(undefined, { activePage: 2 });
      // Only one detail may be open, also across pages: this closes the one on page 1, but what
      // was entered there is kept.
      toggle(grid, 2);
      grid.render(undefined, { activePage: 1 });
      expect(openText(grid)).toBe('');
      toggle(grid, 1);
    },
  ],
])('what was entered in a detail is there when the user %s', (_name, settings, act) => {
  const grid = details({ rowTemplate: '<p>{{name}}<input></p>', ...settings });
  toggle(grid, 1);
  grid.dataRowNode(1).next().find('input').val('half a no');
  act(grid);
  expect([openText(grid), grid.dataRowNode(1).next().find('input').val()]).toEqual(['Part 1', 'half a no']);
});

// The new row goes on top, so the first `show` belongs to the row now in second place and the
// second to the new one. Read from the top, '1' comes before '0'.
test('two details that wait for their content both get it, wherever their rows have moved', () => {
  const shows: ((content: string) => void)[] = [];
  const grid = details({ allowOneExpandedRow: false, onExpandRow: (_told, show) => void shows.push(show) });
  grid.toggleRowDetail(0);
  grid.addRow({ name: 'new' });
  grid.toggleRowDetail(0);
  for (const [at, show] of shows.entries()) show(`${at}`);
  expect(openText(grid)).toBe('10');
});

test('a branch shows the children that have come as it opened, and two presses ask once', async () => {
  let asked = 0;
  const grid = tree({
    dataset: [{ name: 'a', children: [] }, { name: 'd' }],
    onExpandChildren: async ({ rowData }) => {
      asked++;
      await Promise.resolve();
      rowData.children?.push({ name: 'b', children: [{ name: 'c' }], expanded: true });
    },
  });
  // The second press comes while the first is still waiting for the children, and is dropped.
  for (const _press of [1, 2]) toggle(grid, 0);
  await expect.poll(() => shown(grid)).toBe('abcd');
  expect(asked).toBe(1);
});

test('a detail that only shows its record stays open and up to date', () => {
  const grid = details({ columnIds: ['id'] });
  toggle(grid, 1);
  grid.loadData(parts(4).map((row) => ({ ...row, name: 'Pump' })));
  expect(openText(grid)).toBe('About Pump');
  grid.keywordSearch('pump');
  grid.keywordSearch('');
  expect(openText(grid)).toBe('About Pump');
});

test('a detail may be filled after its rows were drawn anew', () => {
  const fill: ((content: string) => void)[] = [];
  const grid = details({ onExpandRow: (_told, show) => void fill.push(show) });
  toggle(grid, 1);
  grid.renderRows();
  fill[0]?.('Loaded');
  expect(openText(grid)).toBe('Loaded');
});

// The new record makes South the first group, and North must stay closed in its new place. The
// digits are indexes after the insertion: the new row has 0, and the other two of South have 2 and
// 4.
test('a row that is added among closed groups leaves every row under its own header, as that is drawn', () => {
  const dataset = parts(4).map((row, index) => ({ ...row, site: index % 2 ? 'South' : 'North' }));
  const grid = makeGrid({ dataset, groupable: { fields: ['site'] } });
  grid.toggleGroupChildren(grid.tableBody.children().first());
  grid.addRow({ id: 4, site: 'South' }, 0);
  const rows = grid.tableBody.children(':not(.is-hidden)').get();
  expect(
    rows.map((row) => row.dataset.index ?? row.querySelector('button + span')?.textContent).join(''),
  ).toBe(' South024 North');
});
