/*
 * Drives the grid's cell editing through a real DOM and checks what ends up in the page's own
 * records. Most cases follow one path: a grid is built over records that the case keeps hold of, a
 * cell is opened, text is put in and committed, and then the record, the events, the focus or the
 * marks are looked at. Some set a field's value directly, which tests the commit alone; others
 * type into the focused element, so that a lost focus shows as lost letters. Where a page, a user
 * or a later answer steps in between, the order of the calls is the thing under test. Two shared
 * tables, of options and of page actions, feed several cases.
 */
import $ from 'jquery';
import { expect, test, vi } from 'vitest';
import { inCulture } from '../../testing/cultures';
import { type } from '../../testing/typing';
import type { Column, Datagrid, Row } from '../Datagrid';
import { editors } from '../editors';
import { formatters } from '../formatters';
import { editable, enter } from '../testing/edits';
import { heard, partsTree, texts } from '../testing/grids';

/**
 * Cases that need more settings spread this into a new object, as with a source format, so that
 * the shared column stays as it is for the next one.
 */
const DATE: Column = { editor: editors.Date, formatter: formatters.Date };
const TIME: Column = { editor: editors.Time, formatter: formatters.Time };
/**
 * The values are numbers, while an option element in the page holds text. A stored 1 instead of
 * '1' thus shows that the choice was led back to the option's own value.
 */
const OPTIONS = [
  { value: 1, label: 'One' },
  { value: 2, label: 'Two' },
];
/**
 * For the spinbox that writes thousands in groups: '2,400' has to be read as 2400, with the comma
 * taken as a separator and not as a decimal sign.
 */
const GROUPS = { maskOptions: { process: 'number', patternOptions: { allowThousandsSeparator: true } } };

// A row gives the column, the old value, the typed text and what is to be stored. The type follows
// the old value and the column's settings, not the look of the text: '7' over the number 0 gives
// 7, but over the text '5' it gives '7'. A 17-digit entry stays a text even over a number, since a
// double is exact for whole numbers up to 9007199254740991 and would round it. Months count from 0
// in the Date constructor, so month 3 is the April of '4/2/2026', and 8:15 is carried over from
// the old date.
test.each<[string, Column, unknown, string, unknown]>([
  ['a grouped number', {}, 1, '1,234.5', 1234.5],
  ['a negative number', {}, 1, '-5', -5],
  ['a word over a number', {}, 1, 'abc', 'abc'],
  ['digits over a text', {}, 'a', '007', '007'],
  ['a numeral with a zero before it', { filterType: 'integer' }, '007', '008', '008'],
  [
    'a long numeral',
    { filterType: 'integer' },
    '12345678901234567',
    '12345678901234569',
    '12345678901234569',
  ],
  ['a grouped numeral', { filterType: 'decimal' }, '1.5', '1,234.50', '1234.50'],
  ['more digits than a number holds', {}, 1, '12345678901234569', '12345678901234569'],
  ['a number in an emptied cell', { filterType: 'integer' }, '', '1,200', 1200],
  ['a number in an emptied sum', { aggregator: 'sum' }, null, '7', 7],
  ['a negative number over another', { numberFormat: { maximumFractionDigits: 2 } }, 7, '-3', -3],
  [
    'a date over a date, with its time',
    DATE,
    new Date(2026, 2, 1, 8, 15),
    '4/2/2026',
    new Date(2026, 3, 2, 8, 15),
  ],
  ['a time over a date', TIME, new Date(2026, 2, 1, 8, 15), '2:30 PM', new Date(2026, 2, 1, 14, 30)],
  ['a time behind a date', TIME, '3/4/2024 1:45 PM', '2:30 PM', '3/4/2024 2:30 PM'],
  ['an emptied number', { numberFormat: { maximumFractionDigits: 2 } }, 1, '', ''],
  ['per cent', { numberFormat: { style: 'percent' } }, 0.1, '45 %', 0.45],
  ['markup and entities', {}, 'a', '<b>&amp; console.info(1)', '<b>&amp; console.info(1)'],
  ['a serializer', { serialize: (value) => `#${value}` }, 'a', 'b', '#b'],
  ['a serializer without an answer', { serialize: () => undefined }, 1, '2', '2'],
  ['a source format', { ...DATE, sourceFormat: 'yyyyMMdd' }, '20260301', '4/2/2026', '20260402'],
  ['a spinbox', { editor: editors.Spinbox }, 0, '7', 7],
  [
    'a fraction in a spinbox',
    { editor: editors.Spinbox, editorOptions: { maskOptions: {} } },
    2.5,
    '3.5',
    3.5,
  ],
  ['a spinbox with groups', { editor: editors.Spinbox, editorOptions: GROUPS }, 5, '2,400', 2400],
  ['a number over one that is a text', { editor: editors.Spinbox }, '5', '7', '7'],
  [
    'a day without its year',
    { ...DATE, dateFormat: 'd MMM' },
    new Date(2024, 2, 1, 8),
    '2 Apr',
    new Date(2024, 3, 2, 8),
  ],
  ['capitals', { uppercase: true }, 'a', 'bc', 'BC'],
  [
    'a number beside which the page puts a unit',
    { formatter: (_row, _cell, value) => `${value} kg` },
    12,
    '13',
    13,
  ],
  [
    'a date that the page formats itself',
    { editor: editors.Date, formatter: () => 'in March' },
    '2026-03-01',
    '4/2/2026',
    '2026-04-02',
  ],
  ['a typed option', { editor: editors.Dropdown, options: OPTIONS }, '', '1', 1],
])('stores %s', (_name, column, old, typed, stored) => {
  // The record is kept here because the edit is written into this very object; reading it back
  // needs no help from the grid.
  const item = { value: old };
  const grid = editable(column, [item]);
  enter(grid, 0, typed);
  // Equality goes by content, so that two Date objects of the same moment pass.
  expect(item.value).toEqual(stored);
  // One count covers two things: typed markup has made no bold element in the cell, and no cell is
  // left in editing.
  expect(grid.element.find('td b, .is-editing')).toHaveLength(0);
});

// Values that could come back altered if the editor's text were stored without a change by the
// user. With one fraction digit, -1.256 reads as -1.3; 9 is not among the options; and a list or a
// date would come back as a new object.
test.each<[string, Column, unknown]>([
  ['blanks at the ends', {}, ' a '],
  ['a missing value', {}, null],
  ['a date', DATE, new Date(2026, 2, 1, 8, 15)],
  ['an empty date', DATE, '00000000'],
  ['a time', { editor: editors.Time, formatter: formatters.Time }, '14:30'],
  ['a long fraction', { numberFormat: { maximumFractionDigits: 1 } }, -1.256],
  ['an option that is not offered', { editor: editors.Dropdown, options: OPTIONS }, 9],
  ['a list', { editor: editors.MultiSelect, options: OPTIONS }, [2]],
  ['a time that the page formats itself', { editor: editors.Time, formatter: () => 'early' }, '14:30'],
  ['an empty spinbox', { editor: editors.Spinbox }, ''],
])('opening and leaving a cell keeps %s', (_name, column, value) => {
  const item = { value };
  // The marking of dirty cells has to be on, as noteFirstValue records nothing without it and the
  // empty list at the end would prove less.
  const grid = editable(column, [item], { showDirty: true });
  const events = heard(grid, 'beforeentereditmode entereditmode cellchange exiteditmode');
  enter(grid, 0);
  // Compared by identity, so a date or list that was read back and stored as an equal copy fails.
  expect(item.value).toBe(value);
  // The listener also waits for cellchange; its absence from this list is what shows that the page
  // is told of no change.
  expect(events.map(([name]) => name)).toEqual(['beforeentereditmode', 'entereditmode', 'exiteditmode']);
  expect(grid.getModifiedRows()).toEqual([]);
});

test('numbers and dates are edited as the culture writes them', async () => {
  // The culture has to be in place before the grids are made, since both the text in the editor
  // and the reading of the entry depend on it.
  await inCulture('de-DE');
  const [number, date] = [{ value: 1.5 }, { value: '2026-03-01' }];
  const grid = editable({}, [number]);
  grid.makeCellEditable(0, 0);
  expect(grid.editor?.input.val()).toBe('1,5');
  enter(grid, 0, '1,55');
  // Here the day comes first, so '02.04.2026' is 2 April. It is stored by the column's source
  // format as '2026-04-02', not as it was typed.
  enter(editable({ ...DATE, sourceFormat: 'yyyy-MM-dd' }, [date]), 0, '02.04.2026');
  expect([number.value, date.value]).toEqual([1.55, '2026-04-02']);
});

// After '1x' the sole row holds a text, so neither it nor a neighbour speaks for numbers any more.
// The aggregator still does, and '1,5' becomes 1.5.
test('a number that corrects a typing error is one again', async () => {
  await inCulture('de-DE');
  const rows = [{ value: 3 }];
  const grid = editable({ aggregator: 'sum' }, rows);
  enter(grid, 0, '1x');
  enter(grid, 0, '1,5');
  expect(rows).toEqual([{ value: 1.5 }]);
});

// The counterpart to the case before: the filter type names a number here too, but the neighbour
// holds '4' as a text, and the corrected value takes that form.
test('a number that corrects a typing error is a text where the others are', () => {
  const rows = [{ value: '3' }, { value: '4' }];
  const grid = editable({ filterType: 'decimal' }, rows);
  enter(grid, 0, '1x');
  enter(grid, 0, '5');
  expect(rows[0]).toEqual({ value: '5' });
});

// The new value keeps the type of the old one where it has a pair: 0 becomes 1, '0' becomes '1', 1
// becomes 0 and true becomes false. The empty text has none and becomes true. The text 'true' also
// becomes true, as the cell does not show it as ticked.
test('a tick is stored as the row has it, and turns what the cell shows', () => {
  const dataset = ['true', 0, '0', 1, '', true].map((value) => ({ value }));
  const column = { editor: editors.Checkbox, formatter: formatters.Checkbox };
  const grid = editable(column, dataset);
  for (const row of dataset.keys()) {
    const [target] = grid.cellNode(row, 0).find('.datagrid-checkbox');
    // The event's target is the box itself, so opening the cell is already the tick. No commit
    // follows, and the value has to be stored by this call alone.
    grid.makeCellEditable(row, 0, $.Event('click', { target }) as JQuery.TriggeredEvent);
  }
  expect(dataset.map(({ value }) => value)).toEqual([true, 1, '1', 0, true, false]);
});

// The first row is unticked and gets the tick; the others show which values the column uses. 'on'
// is taken from the second row. Two rows of 'N' offer no ticked value, yet 'Y' is its known
// partner. With 'broken' there are three values, so no clear pair is left and plain true is
// stored.
test.each([
  [['N', 'Y'], 'Y'],
  [['N', 'N'], 'Y'],
  [['off', 'on'], 'on'],
  [['off', 'broken', 'on'], true],
])('among %j, a tick is stored as %s', (values, stored) => {
  const dataset = values.map((value): Row => ({ value }));
  const isChecked = (value: unknown): boolean => value === 'Y' || value === 'on';
  const grid = editable({ editor: editors.Checkbox, formatter: formatters.Checkbox, isChecked }, dataset);
  // A native click on the box takes the way of a user's press through the grid's handlers, unlike
  // the direct call in the case before.
  grid.cellNode(0, 0).find('.datagrid-checkbox')[0]?.click();
  expect(dataset[0]?.value).toBe(stored);
});

// 9 is not among the options, so the select element cannot hold it; choosing 2 as well has to give
// 1, 2 and 9. In the second row, taking 2 away leaves the list [1] and not a bare 1.
test('another choice keeps what is no longer offered, and a list stays one', () => {
  const dataset = [{ value: [1, 9] }, { value: [1, 2] }];
  const grid = editable({ editor: editors.MultiSelect, options: OPTIONS }, dataset);
  for (const [row, isChosen] of [true, false].entries()) {
    grid.makeCellEditable(row, 0);
    grid.editor?.input.find('option[value=2]').prop('selected', isChosen);
    grid.commitCellEdit();
  }
  // The order within a list is not at issue, so both are sorted first. Sorting as text is enough
  // for single digits.
  expect(dataset.map(({ value }) => value.sort())).toEqual([[1, 2, 9], [1]]);
});

// The last case shows the difference: 1250 is drawn as '1.25 kg', while its editor has to begin
// with '1250'. Otherwise the unit or the scaled figure would be committed as the value.
test.each<[string, Column, unknown]>([
  ['a tag', { formatter: formatters.Tag, editorOptions: { clickable: true } }, 'abcd'],
  ['a link', { formatter: formatters.Hyperlink, text: 'View' }, 'https://example.com/'],
  ['a bar', { formatter: formatters.TargetedAchievement }, 60],
  ["a page's own scale", { formatter: (_row, _cell, value) => `${Number(value) / 1000} kg` }, 1250],
])('the editor of %s begins with the value, without what the cell puts around it', (_name, column, value) => {
  const grid = editable(column, [{ value }]);
  grid.makeCellEditable(0, 0);
  expect(grid.editor?.input.val()).toBe(String(value));
});

test('options are matched without case on request, and several keep their types', () => {
  const options = [{ value: 'x' }, { value: 'abc' }];
  const one = editable({ editor: editors.Dropdown, options, caseInsensitive: true }, [{ value: 'ABC' }]);
  one.makeCellEditable(0, 0);
  // The editor answers with the option's spelling, not with that of the record.
  expect(one.editor?.val()).toBe('abc');
  const several = editable({ editor: editors.MultiSelect, options: OPTIONS }, [{ value: [1, 2] }]);
  several.makeCellEditable(0, 0);
  // The comparison tells 1 from '1', so the texts that a select element gives would fail here.
  expect(several.editor?.val()).toEqual([1, 2]);
});

test.each<[string, Column, object]>([
  ['the grid', {}, { editable: false }],
  ['the column', { readonly: true }, {}],
  ['the row', {}, { isRowDisabled: () => true }],
  ['the callback', { isEditable: (_row, _cell, value) => value !== 'a' }, {}],
  ['a missing editor', { editor: undefined }, {}],
])('%s can forbid editing', (_name, column, settings) => {
  // The answer has to be false itself. A row that is no record, such as the summary row, gives
  // undefined instead, as a later case checks.
  expect(editable(column, [{ value: 'a' }], settings).makeCellEditable(0, 0)).toBe(false);
});

// Row numbers count what the grid shows, not places in the dataset. In the tree, row 2 is the
// grandchild of the first record, because its parents take rows 0 and 1.
test('an edit lands in its record: in trees, in groups, on a source’s later page and in nested fields', () => {
  const tree = partsTree();
  enter(editable({ field: 'name', formatter: formatters.Tree }, tree, { treeGrid: true }), 2, 'new');
  expect(tree[0]?.children?.[0]?.children?.[0]?.name).toBe('new');

  const rows = ['x', 'y', 'x'].map((kind) => ({ kind }));
  // Grouping brings both records of kind 'x' together, so the second data row is the third record.
  // It has no site yet, and the nested object has to be made for the entry.
  enter(editable({ field: 'site.city' }, rows, { groupable: { fields: ['kind'] } }), 1, 'Ulm');
  expect(rows[2]).toMatchObject({ site: { city: 'Ulm' } });

  const page = [{ value: 'c' }, { value: 'd' }];
  // The source does nothing; the case hands over the second page itself by loadData.
  const paged = editable({}, [], { paging: true, pagesize: 2, source: () => {} });
  const changes = heard(paged, 'cellchange');
  paged.loadData(page, { activePage: 2, total: 4 });
  enter(paged, 3, 'new');
  // Row 3 counts over the whole source. With two rows to a page, the second page starts at 2, so
  // the edit lands in its record 3 - 2 = 1. The event gives both numbers.
  expect([page[1]?.value, changes[0]?.[1]]).toMatchObject(['new', { row: 1, relativeRow: 3, oldValue: 'd' }]);
});

// Whatever ends the edit has to commit it first. The record is looked at directly, as by then the
// grid may hold other rows, other columns or nothing.
test.each<[string, (grid: ReturnType<typeof editable>) => unknown]>([
  ['the user’s sort', (grid) => grid.headerNodes()[0]?.click()],
  ['other rows', (grid) => grid.loadData([{ value: 'top' }])],
  ['new columns', (grid) => grid.updateColumns([{ id: 'other', field: 'other' }])],
  ['a press outside', () => $('body').trigger('pointerdown')],
  ['the grid’s end', (grid) => grid.destroy()],
])('what was typed survives %s', (_name, interrupt) => {
  const item = { value: 'a' };
  const grid = editable({}, [item, { value: 'b' }]);
  grid.makeCellEditable(0, 0);
  grid.editor?.input.val('typed');
  interrupt(grid);
  expect([item.value, grid.editor]).toEqual(['typed', null]);
});

/**
 * Types into whatever has the focus, not into a given editor. If the grid has lost or moved the
 * focus, the letters go missing or land elsewhere, and the case fails. Without a focused input it
 * does nothing.
 */
const typeOn = (text: string): void => {
  const field = document.activeElement;
  if (field instanceof HTMLInputElement) type(field, text);
};
/**
 * Both columns carry fixed ids, so a page can hand them over in another order and they can still
 * be told apart.
 */
const VALUE = { id: 'value', field: 'value', name: 'Value', editor: editors.Input };
const OTHER = { id: 'other', field: 'other', name: 'Other', editor: editors.Input };

/** What a page may do while somebody works in the cell "b". */
const BY_PAGE: [string, (grid: Datagrid, rows: Row[]) => unknown][] = [
  ['adds a row above', (grid) => grid.addRow({ value: 'new' })],
  ['adds rows', (grid) => grid.addRows([{ value: 'new' }, { value: 'more' }])],
  ['removes a row above', (grid) => grid.removeRow(0)],
  ['sorts', (grid) => grid.setSortColumn('value', false)],
  ['draws the rows', (grid) => grid.renderRows()],
  ['puts a column in front', (grid) => grid.updateColumns([OTHER, VALUE])],
  ['writes into another cell', (grid) => grid.updateCellNode(0, 1, 'total')],
  ['updates the row', (grid) => grid.updateRow(1, { other: 'x' })],
  ['loads the rows once more', (grid, rows) => grid.loadData([...rows].reverse())],
  [
    'takes new settings',
    (grid, rows) => grid.updated({ dataset: [{ value: 'new' }, ...rows], columns: [OTHER, VALUE] }),
  ],
  ['groups', (grid) => grid.updated({ groupable: { fields: ['site'] } })],
  ['filters', (grid) => grid.applyFilter([{ columnId: 'value', operator: 'contains', value: 'b' }])],
  ['searches', (grid) => grid.keywordSearch('b')],
  ['shows the filter row', (grid) => grid.toggleFilterRow()],
  [
    'hides another column for a while',
    (grid) => {
      // Hiding and showing follow each other at once, so the open cell has to get over two changes
      // of the columns with no pause between.
      grid.hideColumn('other');
      grid.showColumn('other');
    },
  ],
  ['freezes a column', (grid) => grid.updated({ frozenColumns: { left: ['other'] } })],
  ['names the page that is shown', (grid) => grid.render(undefined, { activePage: 1 })],
  ['moves the row', (grid) => grid.reorderRow(1, 2)],
];
/**
 * A function, so that a case starts with fresh records that no earlier edit has touched. The ids
 * equal the places at the start, and the one site keeps the rows in a single group when a case
 * groups them.
 */
const siteRows = () => ['a', 'b', 'c'].map((value, id) => ({ id, value, other: '', site: 'North' }));

test.each(BY_PAGE)(
  'letters go on into the cell where they are typed when the page %s',
  async (_name, interrupt) => {
    const rows = siteRows();
    // The grid gets a list of its own but the same records. Rows that it adds, removes or sorts
    // leave the order of the case's list alone, and the values can still be read from it.
    const grid = editable({}, [...rows], { columns: [VALUE, OTHER] });
    const events = heard(grid, 'exiteditmode');
    grid.setActiveCell(1, 0);
    grid.makeCellEditable(1, 0);
    typeOn('ad');
    // The caret is put between 'a' and 'd', so 'bc' gives 'abcd' only if the caret survives too.
    // With the focus alone restored, the letters could land at an end, as in 'adbc'.
    (document.activeElement as HTMLInputElement).setSelectionRange(1, 1);
    interrupt(grid, rows);
    // Leaves time for what is put off by a timer, which might still take the focus or draw the
    // cell again.
    await new Promise((done) => setTimeout(done, 120));
    typeOn('bc');
    // The editor must have stayed open throughout. Closing and opening it again would save the
    // text as well, but the page would hear of an end that the user did not ask for.
    expect(events).toEqual([]);
    grid.commitCellEdit();
    expect(rows.map(({ value }) => value)).toEqual(['a', 'abcd', 'c']);
    expect(document.activeElement?.textContent).toBe('abcd');
  },
);

test.each([true, false])(
  '… and when it sends the row with another field changed (with ids: %s)',
  (hasIds) => {
    // In the second run the records have no id, so the changed copy has to be recognised by
    // something else.
    const rows = siteRows().map(({ id, ...row }) => (hasIds ? { id, ...row } : row));
    const grid = editable({}, rows);
    grid.setActiveCell(1, 0);
    grid.makeCellEditable(1, 0);
    typeOn('new');
    // What is typed is not committed yet, so the record still holds 'b' at this point, and the
    // copy of that row alone gets the 'x'.
    grid.loadData(rows.map((row) => ({ ...row, other: row.value === 'b' ? 'x' : '' })));
    typeOn('er');
    grid.commitCellEdit();
    // The old records are out of use after the load. The entry has to be in the new copy, beside
    // the field that the page changed, and neither may overwrite the other.
    expect(grid.flatRows[1]).toMatchObject({ value: 'newer', other: 'x' });
  },
);

/**
 * New objects with the same content, as rows have that are fetched once more: a record cannot be
 * found again among them by identity.
 */
const copies = (rows: readonly Row[]): Row[] => rows.map((row) => ({ ...row }));
// The same page actions as above, now with a cell that is active but closed, and a few more. There
// is no open editor here to hold the place.
test.each<(typeof BY_PAGE)[number]>([
  ...BY_PAGE,
  ['loads its rows as new records', (grid, rows) => grid.loadData([{ value: 'new' }, ...copies(rows)])],
  [
    'loads them with other values, known by their keys',
    (grid, rows) => {
      // With the key field named, the record can be found by its id although another field differs
      // in the new copies.
      grid.settings.columnIds = ['id'];
      grid.loadData(copies(rows).map((row) => ({ ...row, other: 'x' })));
    },
  ],
  ['adds a row to another grid', () => editable({}, []).addRow({ value: 'new' })],
])('between two entries the keys stay at their record when the page %s', async (_name, interrupt) => {
  const rows = siteRows();
  const grid = editable({}, [...rows], { columns: [VALUE, OTHER] });
  grid.setActiveCell(1, 0);
  interrupt(grid, rows);
  await new Promise((done) => setTimeout(done, 120));
  expect([document.activeElement?.textContent, grid.activeCell.item?.value]).toEqual(['b', 'b']);
  // The grid's idea of the active cell and the browser's focus have to be the same node. A node
  // left over from an earlier drawing could show the same text.
  expect(grid.activeCell.node?.[0]).toBe(document.activeElement);
});

// Each entry takes its record out of its place: sorted, the 5 goes behind the 4; filtered, it
// vanishes. Enter must still lead to the record that was next when the user pressed it. By row
// number alone, the 6 would skip the record holding 2.
test.each<[string, (grid: Datagrid) => unknown]>([
  ['in order of it', (grid) => grid.setSortColumn('value', true)],
  ['filtered by it', (grid) => grid.applyFilter([{ columnId: 'value', operator: 'less-than', value: '5' }])],
])(
  'what is typed line by line goes into the records of a table that is drawn anew each time, %s',
  (_name, arrange) => {
    const rows = [1, 2, 3, 4].map((value, id) => ({ id, value }));
    const grid = editable({ filterType: 'integer' }, copies(rows));
    // The page answers a change by replacing the rows with copies, while the commit is still under
    // way and before the keys have moved on.
    grid.element.on('cellchange', () =>
      grid.updateDataset(copies(grid.flatRows), { preserveSelected: true }),
    );
    arrange(grid);
    grid.setActiveCell(0, 0);
    for (const text of ['5', '6', '7']) {
      // The row is asked for anew each time, since sorting, filtering and the new rows shift it.
      grid.makeCellEditable(grid.actualRowIndex(grid.activeCell.node), 0);
      grid.editor?.input.val(text);
      grid.setNextActiveCell($.Event('keydown', { key: 'Enter' }) as JQuery.TriggeredEvent);
    }
    // The rows stand in the order of their values, so the pairs are sorted by id for the
    // comparison. The fourth record keeps its 4, which shows that no entry went astray.
    expect(grid.flatRows.map(({ id, value }) => [id, value]).sort()).toEqual([
      [0, 5],
      [1, 6],
      [2, 7],
      [3, 4],
    ]);
  },
);

// One new record in front moves the edited one from row 1 to row 2, and so with two rows to a page
// onto the next page. In the tree it moves from row 5 to row 6.
test('letters go on where they are typed when new rows put the record on another page, or have its branch closed', () => {
  const pages = { paging: true, pagesize: 2 };
  const flat = editable({}, siteRows(), pages);
  const tree = editable({ field: 'name' }, partsTree(), { treeGrid: true, ...pages });
  // Opens the branch that holds row 5. The tree that is loaded later is a fresh one, in which this
  // branch has not been opened.
  tree.setExpandedInDataset(4, true);
  tree.renderRows();
  const refreshed: [Datagrid, number, Row[]][] = [
    [flat, 1, [{ value: 'new' }, ...siteRows()]],
    [tree, 5, [{ name: 'new' }, ...partsTree()]],
  ];
  for (const [grid, row, rows] of refreshed) {
    grid.makeCellEditable(row, 0);
    typeOn('1');
    grid.loadData(rows);
    typeOn('2');
    grid.commitCellEdit();
  }
  // '1' was typed before the load and '2' after it; both have to be in the new record.
  expect([flat.flatRows[2]?.value, tree.rowData(6)?.name]).toEqual(['12', '12']);
});

// The emptied cell is both changed and wrong, as a value is required. Copies that keep the
// selection count as the same rows, so both marks stay; without that option they count as saved,
// and both go.
test.each([
  ['come by themselves', true, [1, 1]],
  ['were saved', false, [0, 0]],
])(
  'copies of the rows that %s keep the marks of changed and wrong cells: %s',
  async (_name, preserveSelected, marks) => {
    const grid = editable({ validate: 'required' }, siteRows(), { showDirty: true });
    enter(grid, 0, '');
    grid.updateDataset(copies(grid.flatRows), { preserveSelected });
    await new Promise((done) => setTimeout(done));
    expect([grid.getModifiedRows().length, grid.element.find('.is-dirty-cell.error').length]).toEqual(marks);
  },
);

test.each([true, false])(
  'the page stays with whom works on it when rows come and go (typing: %s)',
  async (isTyping) => {
    const grid = editable({}, siteRows(), { paging: true, pagesize: 2 });
    grid.setActiveCell(1, 0);
    if (isTyping) grid.makeCellEditable(1, 0);
    // Taken after the cell may have been opened, so it is the editor's field when typing and the
    // cell itself otherwise.
    const [focused, pages] = [document.activeElement, [] as unknown[]];
    for (const change of [
      () => grid.addRow({ value: 'last' }, 'bottom'),
      () => grid.addRows([{ value: 'more' }], 'bottom'),
      () => grid.addRow({ value: 'first' }),
      () => grid.removeRow(0),
    ]) {
      change();
      await new Promise((done) => setTimeout(done, 120));
      pages.push(grid.pagerAPI?.activePage);
    }
    // The record 'b' starts at index 1. Rows added at the bottom leave it on page 1; 'first'
    // pushes it to index 2 and so to page 2; removing that row brings it back to page 1.
    expect(pages).toEqual([1, 1, 2, 1]);
    // While typing, the very same field has to keep the focus. A closed cell may be drawn anew, so
    // its text is enough there.
    if (isTyping) expect(document.activeElement).toBe(focused);
    else expect(document.activeElement?.textContent).toBe('b');
  },
);

test('letters go nowhere once the record is gone, and what was typed is in it', () => {
  const rows = ['a', 'b', 'c'].map((value) => ({ value }));
  const grid = editable({}, [...rows]);
  grid.setActiveCell(1, 0);
  grid.makeCellEditable(1, 0);
  typeOn('new');
  grid.removeRow(1);
  expect(rows.map(({ value }) => value)).toEqual(['a', 'new', 'c']);
  // The focus falls to the body instead of a neighbouring cell, where further letters would have
  // gone into the wrong record.
  expect([document.activeElement, texts(grid)]).toEqual([document.body, ['a', 'c']]);
});

test('a cell of another column that the page works out takes no focus from the next', () => {
  const columns = [VALUE, { id: 'total', field: 'total' }, OTHER];
  const grid = editable({}, [{ value: 1, total: 0, other: '' }], { columns });
  // The page writes into a column without an editor in the middle of the commit. That redrawing
  // must not draw the focus to itself.
  grid.element.on('cellchange', (_event, { cell }) => {
    if (cell === 0) grid.updateCellNode(0, 1, 10);
  });
  grid.setActiveCell(0, 0);
  grid.makeCellEditable(0, 0);
  typeOn('5');
  grid.setNextActiveCell($.Event('keydown', { key: 'Tab' }) as JQuery.TriggeredEvent);
  // From column 0, Tab tries column 1, which has no editor, and stops at column 2.
  expect([grid.activeCell.cell, document.activeElement]).toEqual([2, grid.cellNode(0, 2)[0]]);
});

const pressEnter = (field: JQuery) => field.trigger($.Event('keydown', { key: 'Enter' }));
// The second entry is what the grid shows once the request has gone through. With one row to a
// page that is 'a' in most cases; the larger page shows both rows, with the 'x' already stored.
test.each<[string, string, (grid: Datagrid) => unknown]>([
  ['sort', 'a', (grid) => grid.headerNodes()[0]?.click()],
  ['filter', 'a', (grid) => pressEnter(grid.headerNodes().find('input').first().val('a'))],
  ['search', 'a', (grid) => pressEnter(grid.toolbar.find('.searchfield').val('a'))],
  ['page', 'a', (grid) => grid.pagerAPI?.pagerBar.find('.pager-next button')[0]?.click()],
  ['page of another size', 'x,a', (grid) => grid.pagerAPI?.changePageSize($('<a>5</a>'))],
])(
  'what a column refuses stays open when the user asks for a %s, which a later yes brings',
  async (_name, shown, ask) => {
    // The column reads this at the moment it is asked, so the case can turn a refusal into a later
    // yes without a new grid.
    let answer: unknown = false;
    const columns = [{ ...VALUE, filterType: 'text', beforeCommitCellEdit: () => answer as boolean }];
    const bars = { paging: true, pagesize: 1, filterable: true, toolbar: { keywordFilter: true } };
    const grid = editable({}, [{ value: 'b' }, { value: 'a' }], { columns, ...bars });
    await new Promise((done) => setTimeout(done)); // until the pager has told of its first page
    grid.makeCellEditable(0, 0);
    typeOn('x');
    ask(grid);
    // Neither the text nor the focus may be lost by the refusal, and the sort has not been taken
    // over either. A request that went ahead would draw the rows anew under the open editor.
    expect([grid.editor?.input.val(), document.activeElement, grid.sortColumn.sortId]).toEqual([
      'x',
      grid.editor?.input[0],
      undefined,
    ]);
    expect(grid.pagerAPI?.state).toMatchObject({ activePage: 1, pagesize: 1 });
    // The yes now comes as a promise, so the request has to be kept until it settles and then be
    // carried out without a second press.
    answer = Promise.resolve(true);
    ask(grid);
    await expect.poll(() => String(texts(grid))).toBe(shown);
  },
);

// The last two entries are the value that the record holds and the text of an editor that is still
// open. The group stays expanded exactly when there is such an editor.
test.each([
  ['the user, while its value is refused,', false, false, 'a', 'x'],
  ['the user', true, false, 'x', undefined],
  ['the page', true, true, 'x', undefined],
])('no group closes over an open edit: %s', (_name, passes, isByPage, value, open) => {
  const rows = [{ value: 'a', site: 'North' }];
  const grid = editable({ beforeCommitCellEdit: () => passes }, rows, { groupable: { fields: ['site'] } });
  grid.makeCellEditable(0, 0);
  typeOn('x');
  const button = grid.element.find('.datagrid-expand-btn');
  // The page's way calls the method; the user's goes through the button. Both have to end the edit
  // before the rows are hidden.
  if (isByPage) grid.toggleGroupChildren(button);
  else button[0]?.click();
  expect([rows[0]?.value, grid.editor?.input.val(), button.attr('aria-expanded')]).toEqual([
    value,
    open,
    String(Boolean(open)),
  ]);
});

test('a refused commit keeps the editor open, unless the editor commits itself', () => {
  const grid = editable({ beforeCommitCellEdit: () => false }, [{ value: 'a' }, { value: 'b' }]);
  enter(grid, 0, 'x');
  // The refused entry blocks the next cell as well: opening it gives false, and the active cell
  // stays in row 0.
  expect([grid.makeCellEditable(1, 0), grid.activeCell.row, grid.editor?.val()]).toEqual([false, 0, 'x']);
  // Handing over the editor's input marks the commit as the editor's own. The column would still
  // say no, yet 'x' is stored.
  grid.commitCellEdit(grid.editor?.input);
  expect(texts(grid)).toEqual(['x', 'b']);
});

// The expected triple holds the record's value, the text of an open editor and the active row. A
// yes holds for the text that was asked about: if the field says 'xy' by then, or the user has
// pressed the cell to go on, nothing is stored and the editor stays. Closing by the page still
// lets the answer count, while Escape drops the entry whatever the answer is.
test.each<[string, boolean, (grid: Datagrid) => unknown, unknown[]]>([
  ['a yes, which leads to the next cell', true, () => {}, ['x', undefined, 1]],
  ['a no', false, () => {}, ['a', 'x', 0]],
  ['a yes, and what is typed until then is dropped', true, () => typeOn('y'), ['x', undefined, 1]],
  [
    'a yes after the user has pressed the cell again, to type on there',
    true,
    (grid) => {
      // The press tells that the user stays in this cell, so the 'y' after it counts. In the case
      // before, the same letter without a press is dropped.
      grid.edit?.node.trigger('pointerdown');
      typeOn('y');
    },
    ['a', 'xy', 0],
  ],
  [
    'a yes to something else than stands there by now',
    true,
    (grid) => grid.editor?.input.val('xy'),
    ['a', 'xy', 0],
  ],
  ['a yes after the page has closed the editor', true, (grid) => grid.settleCellEdit(), ['x', undefined, 0]],
  ['a no after the page has closed the editor', false, (grid) => grid.settleCellEdit(), ['a', undefined, 0]],
  ['a yes after Escape', true, (grid) => grid.cancelCellEdit(), ['a', undefined, 0]],
])('a column answers a commit later: %s', async (_name, answer, meanwhile, expected) => {
  const rows = [{ value: 'a' }, { value: 'b' }];
  const grid = editable({ beforeCommitCellEdit: () => Promise.resolve(answer) }, rows);
  grid.makeCellEditable(0, 0);
  typeOn('x');
  grid.setNextActiveCell($.Event('keydown', { key: 'Enter' }) as JQuery.TriggeredEvent);
  // Looked at before the promise can settle: nothing is stored early, and the editor has not
  // closed in advance.
  expect([rows[0]?.value, grid.editor?.input.val()]).toEqual(['a', 'x']);
  meanwhile(grid);
  await new Promise((done) => setTimeout(done));
  expect([rows[0]?.value, grid.editor?.input.val(), grid.activeCell.row]).toEqual(expected);
});

test('the cell that is pressed while an entry is checked opens in the rows that the page draws for that', async () => {
  const grid = editable({ beforeCommitCellEdit: () => Promise.resolve(true) }, siteRows());
  // The yes brings this event, and with it new records, before the second cell can open. The
  // request for row 1 has to be carried over to them.
  grid.element.on('cellchange', () => grid.loadData(copies(grid.flatRows)));
  grid.makeCellEditable(0, 0);
  typeOn('x');
  grid.makeCellEditable(1, 0);
  // The edit must belong to the record that the grid holds now. One opened on a replaced record
  // would write into an object that nobody shows.
  await vi.waitFor(() => expect(grid.edit?.item).toBe(grid.flatRows[1]));
});

test('a number with groups has as many digits as are typed', () => {
  const rows = [{ value: 1 }];
  const patternOptions = { allowThousandsSeparator: true };
  const grid = editable({ maskOptions: { patternOptions } }, rows);
  grid.makeCellEditable(0, 0);
  // The digits are typed, as separators come in while typing. '12,500' takes six characters, and
  // the added comma must not use up room for a digit.
  typeOn('12500');
  grid.commitCellEdit();
  expect(rows[0]?.value).toBe(12500);
});

test('a cell is dirty until it holds its first value again, and its mark follows a sort', () => {
  const column = { numberFormat: { maximumFractionDigits: 2 } };
  const grid = editable(column, [{ value: 1 }, { value: 2 }], { showDirty: true });
  enter(grid, 0, '3');
  // The second edit must not make 3 the first value: addToDirtyArray leaves the entry of a dirty
  // cell alone, so 1 stays the measure.
  enter(grid, 0, '4');
  grid.setSortColumn('value', true);
  grid.rowStatus(1, 'error');
  expect(grid.element.find('.is-dirty-cell').text()).toBe('4');
  // Sorting puts 2 before 4, so the record is now in row 1, and its entry has come along because
  // entries are kept by record. Being both dirty and failed gives the type as a pair.
  expect(grid.getModifiedRows()).toMatchObject([
    { row: 1, type: ['dirty', 'error'], cells: [{ col: 0, cellData: { originalVal: '1', value: 4 } }] },
  ]);
  // Back at 1, the stored value equals the first one and the cell is no longer dirty. The row is
  // still listed because of its status, now with the plain type 'error'.
  enter(grid, 1, '1');
  expect([grid.element.find('.is-dirty-cell').length, grid.getModifiedRows()[0]?.type]).toEqual([0, 'error']);
});

// When a save ends, the saved value becomes the new first value. That is why the cell set back to
// 'a' is still listed: the page has saved 'new', and 'a' differs from that.
test.each<[string, (grid: Datagrid) => unknown, string[]]>([
  ['nothing', () => {}, []],
  ['another cell', (grid) => enter(grid, 1, 'more'), ['more']],
  ['the same cell once more', (grid) => enter(grid, 0, 'newer'), ['newer']],
  ['the cell back to its first value', (grid) => enter(grid, 0, 'a'), ['a']],
  [
    'a cell that is still open',
    (grid) => {
      grid.makeCellEditable(0, 0);
      grid.editor?.input.val('open');
    },
    ['open'],
  ],
])('while the page saves, the user edits %s, which is still to be saved then', (_name, edit, left) => {
  const grid = editable({}, [{ value: 'a' }, { value: 'b' }], { showDirty: true });
  grid.setActiveCell(0, 0);
  enter(grid, 0, 'new');
  // This question starts the save: getModifiedRows notes the values of the dirty cells, and the
  // later settling is measured by them.
  expect(grid.getModifiedRows(true)).toMatchObject([{ value: 'new' }]);
  grid.rowStatus(0, 'in-progress');
  edit(grid);
  // Asked while a row is in progress, this must only look. If it noted the values again, the edit
  // made meanwhile would pass for saved.
  grid.getModifiedRows();
  grid.resetRowStatus();
  // Matters for the case whose cell is still open; its text counts as a change from the saved
  // value on.
  grid.commitCellEdit();
  expect(grid.getModifiedRows(true).map(({ value }) => value)).toEqual(left);
});

test.each<[string, string, boolean]>([
  ['asks as it hears of each change', 'cellchange', true],
  ['asks as each edit ends', 'exiteditmode', true],
  ['never asks', '', false],
])('a page that %s learns of what is edited while it saves', (_name, event, asks) => {
  const grid = editable({}, [{ value: 'a' }, { value: 'b' }, { value: 'c' }], { showDirty: true });
  // As for a button "Save" that is enabled while there is something to save.
  grid.element.on(event, () => void grid.getModifiedRows());
  enter(grid, 0, 'A');
  // The first question here starts the save of 'A'. The listener asks again as 'B' is entered, but
  // from inside an event and during a save, which leaves the noted values alone.
  if (asks) {
    grid.getModifiedRows();
    enter(grid, 1, 'B');
  }
  grid.makeCellEditable(2, 0);
  grid.resetRowStatus();
  grid.editor?.input.val('C');
  grid.commitCellEdit();
  // With 'A' noted, only that cell is settled, and 'B' remains. If nothing was noted,
  // settleReported clears the whole grid, but records the open cell afresh, so that 'C' still
  // counts.
  expect(grid.getModifiedRows(true).map(({ value }) => value)).toEqual(asks ? ['B', 'C'] : ['C']);
});

test('a page that saves by itself at each edit learns of what is edited meanwhile', () => {
  const grid = editable({}, [{ value: 'a' }, { value: 'b' }], { showDirty: true });
  const sent: unknown[][] = [];
  let isSaving = false;
  // Here the save starts from inside the event, which is the sole place where this page asks. The
  // flag stays set, so the second edit asks nothing and 'B' is not among the noted values.
  grid.element.on('cellchange', () => {
    if (isSaving) return;
    isSaving = true;
    sent.push(grid.getModifiedRows(true).map(({ value }) => value));
  });
  enter(grid, 0, 'A');
  enter(grid, 1, 'B');
  grid.resetRowStatus();
  expect([sent, grid.getModifiedRows(true).map(({ value }) => value)]).toEqual([[['A']], ['B']]);
});

test('a row’s status is set, replaced and taken away', () => {
  const grid = editable({}, [{ value: 'a' }]);
  const marks = () => [grid.dataRowNode(0).attr('class'), grid.element.find('.icon-rowstatus').length];
  grid.rowStatus(0, 'in-progress');
  grid.rowStatus(0, 'dirtyerror');
  // The 'dirtyerror' that follows does not displace a row's 'in-progress', and text and tooltip
  // stay those of the running save.
  expect(grid.rowData(0)?.rowStatus).toEqual({
    icon: 'in-progress',
    text: 'In progress',
    tooltip: 'In progress',
  });
  grid.rowStatus(0, 'success');
  // One class and one icon: the earlier status has been taken away and not merely covered.
  expect(marks()).toEqual(['datagrid-row rowstatus-row-success', 1]);
  grid.rowStatus(0);
  expect(marks()).toEqual(['datagrid-row', 0]);
  grid.rowStatus(0, 'error');
  grid.resetRowStatus();
  expect(marks()).toEqual(['datagrid-row', 0]);
});

test('updateRow draws its values as they are, and leaves an open editor alone', () => {
  const grid = editable({}, [{ value: 'a' }, { value: 'b' }]);
  grid.makeCellEditable(1, 0);
  grid.editor?.input.val('typed');
  // Row 1 is open. The new value goes into its record, but the editor keeps 'typed', which then
  // wins at the commit. In row 0 the entity has to be shown letter by letter, not as the sign that
  // it stands for in markup.
  for (const row of [0, 1]) grid.updateRow(row, { value: '&lt;' });
  grid.commitCellEdit();
  expect(texts(grid)).toEqual(['&lt;', 'typed']);
});

test('Delete empties a file’s cell, and a closed chooser leaves it', async () => {
  const rows = [{ value: 'a.jpg' }, { value: 'b.jpg' }];
  // The quotation mark inside a type would end the attribute early if it went into markup as it
  // is; the accept list checked below is without it.
  const editorOptions = { allowedTypes: 'jpg|p"ng', useMultiple: true };
  const grid = editable(
    { editor: editors.Fileupload, formatter: formatters.Fileupload, editorOptions },
    rows,
  );
  const key = (name: string) => $.Event('keydown', { key: name }) as JQuery.TriggeredEvent;
  // Delete acts at once, without a chooser or a commit, and leaves an empty text.
  grid.makeCellEditable(0, 0, key('Delete'));
  grid.makeCellEditable(1, 0, key('Enter'));
  expect(grid.editor?.input.is('[multiple][accept=".jpg,.png"]')).toBe(true);
  // A file input fires this event when its chooser is closed without a choice. It has to end the
  // edit without touching 'b.jpg'.
  grid.editor?.input.trigger('cancel');
  await vi.waitFor(() => expect(grid.editor).toBeNull());
  expect(rows).toEqual([{ value: '' }, { value: 'b.jpg' }]);
});

test('the figure of a group follows an edit of its rows', () => {
  const rows = [1, 2, 4].map((value) => ({ value, site: value > 2 ? 'South' : 'North' }));
  const groupable = { fields: ['site'], aggregator: 'sum', aggregate: 'value', groupFooterRow: true };
  const grid = editable({}, rows, { groupable });
  const sums = () => grid.element.find('.datagrid-rowgroup-footer').text().replaceAll('\u00a0', ' ').trim();
  expect(sums()).toMatch(/^3\s*4$/);
  // North goes from 1 + 2 = 3 to 5 + 2 = 7, while South keeps its 4.
  enter(grid, 0, '5');
  expect(sums()).toMatch(/^7\s*4$/);
  // A word adds nothing to a sum, which leaves the 2 for North. South has no number left at all
  // and shows no figure rather than a 0.
  enter(grid, 0, 'ill');
  enter(grid, 2, '');
  expect(sums()).toBe('2');
});

test.each<[string, (grid: Datagrid) => unknown]>([
  ['typed', (grid) => enter(grid, 0, 'South', 1)],
  ['told by the page', (grid) => grid.updateRow(0, { site: 'South' })],
])('a row whose group is %s to be another goes there', (_name, change) => {
  const rows = [1, 2, 4].map((value) => ({ value, site: value > 2 ? 'South' : 'North' }));
  const columns = [VALUE, { id: 'site', field: 'site', editor: editors.Input }];
  const groupable = { fields: ['site'], aggregator: 'sum', aggregate: 'value' };
  const grid = editable({}, rows, { columns, groupable });
  grid.setActiveCell(1, 1);
  change(grid);
  // With the first record in South, that group comes first and holds 1 and 4, so its sum is 5;
  // North is left with the 2. The sums have to move along with the row.
  expect([texts(grid), grid.groups.map(({ sum }) => sum)]).toEqual([
    ['1', '4', '2'],
    [5, 2],
  ]);
});

test('the total follows an edit', () => {
  const grid = editable({ aggregator: 'sum' }, [{ value: 1 }, { value: 2 }], { summaryRow: true });
  enter(grid, 0, '5');
  expect(texts(grid)).toEqual(['5', '2', '7']);
  grid.updateRow(1, { value: 3 });
  expect(texts(grid)).toEqual(['5', '3', '8']);
  grid.setActiveCell(2, 0);
  // The total takes row 2 on the screen but is no record, so there is nothing to edit and the
  // answer is undefined, not the false of a forbidden cell.
  expect(grid.makeCellEditable(2, 0)).toBeUndefined();
});

// The source gets the callback, the search term and the cell that asks. It answers at once here.
test('a list from a source knows its cell, and shows the row’s value once it has come', () => {
  const source = vi.fn((answer: (options: object[]) => void, _term: string, _cell: unknown) =>
    answer(OPTIONS),
  );
  const item = { value: 2 };
  const grid = editable({ editor: editors.Dropdown, editorOptions: { source } }, [item]);
  grid.makeCellEditable(0, 0, $.Event('click') as JQuery.TriggeredEvent);
  expect([grid.editor?.val(), source.mock.lastCall?.[2]]).toMatchObject(['2', { rowData: item, cell: 0 }]);
  grid.commitCellEdit();
  // The select element answers with the text '2', yet the record still holds the number after the
  // commit.
  expect(item.value).toBe(2);
});

// The one option offered even calls itself selected. Closing the list by either key must not store
// it, as the user has chosen nothing.
test('a list whose source does not offer the cell’s value leaves it when it closes', () => {
  const source = (answer: (options: object[]) => void) =>
    answer([{ value: 'a', label: 'A', selected: true }]);
  const item = { value: 'gone' };
  const grid = editable({ editor: editors.Dropdown, editorOptions: { source } }, [item]);
  for (const key of ['Escape', 'Tab']) {
    grid.makeCellEditable(0, 0);
    $(grid.element).find('select').trigger('openlist');
    $('#dropdown-search').trigger($.Event('keydown', { key }));
    expect([item.value, grid.editor]).toEqual(['gone', null]);
  }
});

// The first row is empty and tells no type, so the second one does: '7' stays a text beside '12',
// and a single choice beside a list becomes [2]. 'n/a' tells nothing about numbers, and there the
// filter type decides.
test.each<[string, Column, unknown, string, unknown]>([
  ['number', {}, 12, '2.5', 2.5],
  ['text', {}, 'a', '007', '007'],
  ['numeral', { editor: editors.Spinbox }, '12', '7', '7'],
  ['number that the filter names', { filterType: 'integer' }, 'n/a', '7', 7],
  ['list', { editor: editors.MultiSelect, options: OPTIONS }, [1, 2], '2', [2]],
])(
  'what is entered into an empty cell is a %s as its column has them',
  (_name, column, other, typed, stored) => {
    const rows = [{ value: '' }, { value: other }];
    enter(editable(column, rows), 0, typed);
    expect(rows[0]?.value).toEqual(stored);
  },
);

// Neither the empty text nor 'soon' has the form of a date, so the third row gives it: '4/5/2026',
// which is 5 April here, is stored as '2026-04-05'.
test('a date typed into an empty cell or over a word has the form of the other dates', () => {
  const rows = ['', 'soon', '2026-03-04'].map((value) => ({ value }));
  const grid = editable({ editor: editors.Date, formatter: formatters.Date }, rows);
  for (const row of [0, 1]) enter(grid, row, '4/5/2026');
  expect(rows.map(({ value }) => value)).toEqual(['2026-04-05', '2026-04-05', '2026-03-04']);
});

test('in an Umm al-Qura culture the calendar opens at the Gregorian date of its cell', async () => {
  await inCulture('ar-SA');
  const grid = editable(DATE, [{ value: new Date(2026, 2, 11) }]);
  grid.setActiveCell(0, 0);
  grid.makeCellEditable(0, 0);
  grid.cellNode(0, 0).find('button.trigger').trigger('click');
  // 11 March 2026 is 22 Ramadan 1447, so the selected day has to read 22. An 11 would mean that
  // the Gregorian day was taken for one of the other calendar.
  expect($('.monthview-popup td.is-selected').text().trim()).toBe('22');
});

test('in an Umm al-Qura culture a row keeps the calendar of its date', async () => {
  await inCulture('ar-SA');
  const dataset = ['2026-01-01', '1447-01-01', '2026-01-01', '1447-01-01'].map((value) => ({ value }));
  const column = { editor: editors.Date, formatter: formatters.Date, sourceFormat: 'yyyy-MM-dd' };
  const grid = editable(column, dataset);
  expect(texts(grid)).toEqual(['1/1/2026', '1/1/1447', '1/1/2026', '1/1/1447']);
  // Both texts name the same day, 22/9/1447 and 11/3/2026. Each is entered once into a row of
  // either calendar, and the row's old value, not the calendar that was typed, decides how it is
  // stored: the last row gets a Gregorian entry and keeps '1447-09-22'.
  for (const [row, text] of ['22/9/1447', '22/9/1447', '11/3/2026', '11/3/2026'].entries())
    enter(grid, row, text);
  expect(dataset.map(({ value }) => value)).toEqual(['2026-03-11', '1447-09-22', '2026-03-11', '1447-09-22']);
});
