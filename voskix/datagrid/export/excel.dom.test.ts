/*
 * Exports grids and records to tables and files, and pastes text from a spreadsheet back into
 * grids. An exported table is compared as one string for each row, with its cells joined by a bar.
 * A paste is an event sent from the body, so it takes the same way through the page as one by the
 * user, and the records are then compared with what the cells show. Only the test of the files
 * replaces browser functions, and these are restored after each test.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import type { Row } from '../Datagrid';
import { editors } from '../editors';
import { formatters } from '../formatters';
import { heard, makeGrid, parts, partsTree, texts } from '../testing/grids';
import { excel } from './excel';

afterEach(() => void vi.restoreAllMocks());
const cellsOf = ({ rows }: HTMLTableElement): string[] =>
  [...rows].map(({ cells }) => [...cells].map((cell) => cell.textContent).join('|'));

/**
 * A plain event has no clipboard, so one is put on it, which gives the same text for whatever
 * format is asked. Such an event inserts nothing into a field by itself.
 */
const paste = (text: string): unknown =>
  document.body.dispatchEvent(
    Object.assign(new Event('paste', { bubbles: true }), { clipboardData: { getData: () => text } }),
  );

// The frozen column comes first in the table, as it does on the screen. 'cmd|x-' shows the order
// of the steps: the minus moves to the front first, and only then is the text seen as a formula
// and guarded. The other way round, '-cmd|x' would come out bare.
test('all pages and panes are exported, without what is hidden, filtered out or a control', () => {
  const grid = makeGrid({
    columns: [
      { id: 'selectionCheckbox', formatter: formatters.SelectionCheckbox },
      { id: 'name', field: 'name', name: 'Name', filterType: 'text' },
      { id: 'id', field: 'id', name: 'Id', formatter: formatters.Input, inlineEditor: true },
      { id: 'cost', field: 'id', name: 'Cost', exportable: false },
      { id: 'note', field: 'id', name: 'Note', hidden: true },
    ],
    dataset: [' =A1', '100-', 'cmd|x-', 'console.info <b>', 'skip'].map((name, id) => ({ id, name })),
    frozenColumns: { left: ['selectionCheckbox', 'id'] },
    rowTemplate: '<p>detail</p>',
    exportConvertNegative: true,
    filterable: true,
    paging: true,
    pagesize: 2,
  });
  grid.applyFilter([{ columnId: 'name', operator: 'does-not-equal', value: 'skip' }]);
  const table = excel.cleanExtra(null, grid);
  expect(cellsOf(table)).toEqual(['Id|Name', "0|'=A1'", '1|-100', "2|'-cmd|x'", '3|console.info <b>']);
  // No tag may have an attribute, so no class, style or id of the grid gets into the export.
  expect(table.outerHTML).not.toMatch(/<\w+ /);
});

// The branch of pump is closed, yet seal is exported. Of the groups only the records come out,
// without their header rows.
test('a tree gives its closed branches too, and groups give their rows', () => {
  const dataset = [{ name: 'pump', children: [{ name: 'seal' }] }, { name: 'fan' }];
  const columns = [{ id: 'name', field: 'name', name: 'Name', formatter: formatters.Tree }];
  expect(cellsOf(excel.cleanExtra(null, makeGrid({ columns, dataset, treeGrid: true })))).toEqual([
    'Name',
    'pump',
    'seal',
    'fan',
  ]);
  const grouped = makeGrid({ dataset: parts(2), groupable: { fields: ['name'] } });
  expect(cellsOf(excel.cleanExtra(null, grouped))).toEqual(['id|name', '0|Part 0', '1|Part 1']);
});

// Unlike a closed branch, what a search hides is left out, here also the parents of the row that
// was found.
test('under a search, a tree is exported as it is shown', () => {
  const columns = [{ id: 'name', field: 'name', name: 'Name', formatter: formatters.Tree }];
  const grid = makeGrid({ columns, dataset: partsTree(), treeGrid: true });
  grid.keywordSearch('c');
  expect([texts(grid), cellsOf(excel.cleanExtra(null, grid))]).toEqual([['c'], ['Name', 'c']]);
});

// The grid gives only its columns here: its own single row isn't added, and the id of the given
// rows is dropped, since no column shows it.
test('given rows are exported in place of the page that the grid holds, by its columns', () => {
  const columns = [{ id: 'name', field: 'name', name: 'Name' }];
  const grid = makeGrid({ columns, dataset: parts(1) });
  expect(cellsOf(excel.cleanExtra(parts(3), grid))).toEqual(['Name', 'Part 0', 'Part 1', 'Part 2']);
});

// Paragraphs and line breaks of the note become line feeds, and the star becomes a word. The
// column for dragging rows has nothing to read and is left out with its header.
test('cells come out as they read', () => {
  const columns = [
    { id: 'rowReorder', formatter: formatters.RowReorder },
    { id: 'star', field: 'star', name: 'Star', formatter: formatters.Favorite, showEmpty: true },
    { id: 'note', field: 'note', name: 'Note', formatter: formatters.Editor },
  ];
  const dataset = [
    { star: true, note: '<p>one</p><p>two<br>three</p>' },
    { star: false, note: 'four' },
  ];
  expect(cellsOf(excel.cleanExtra(null, makeGrid({ columns, dataset })))).toEqual([
    'Star|Note',
    'Yes|one\ntwo\nthree',
    'No|four',
  ]);
});

// 'Part' spans three columns, but the checkbox isn't exported, so it covers two: its name and one
// empty cell. A placeholder isn't a value, so State is empty, and the badge gives its number 5 and
// not the text 'low'.
test('a name over several columns stands over its first, and nothing that a cell only draws is exported', () => {
  const columns = [
    { id: 'selectionCheckbox', formatter: formatters.SelectionCheckbox },
    { id: 'name', field: 'name', name: 'Name' },
    { id: 'count', field: 'count', name: 'Count', formatter: formatters.Spinbox, inlineEditor: true },
    { id: 'state', field: 'state', name: 'State', formatter: formatters.Dropdown, placeholder: 'Choose' },
    {
      id: 'level',
      field: 'count',
      name: 'Level',
      formatter: formatters.Badge,
      ranges: [{ value: 5, text: 'low' }],
    },
    { id: 'note', field: 'note', name: 'Note', formatter: formatters.Editor },
  ];
  const note = '<h2>To do</h2>today:<ul><li>pump<ul><li>seal</li></ul></li></ul>';
  const columnGroups = [
    { colspan: 3, name: 'Part' },
    { colspan: 2, name: 'Stock' },
    { colspan: 1, name: 'Text' },
  ];
  const grid = makeGrid({ columns, columnGroups, dataset: [{ name: 'Pump', count: 5, note }] });
  expect(cellsOf(excel.cleanExtra(null, grid))).toEqual([
    'Part||Stock||Text',
    'Name|Count|State|Level|Note',
    'Pump|5||5|To do\ntoday:\npump\nseal',
  ]);
});

// The record is frozen, so writing to it would throw in a module. 1000 stays plain under both ids
// while '1200' is grouped, and '01067' and '0.50' keep their zeros.
test('records are formatted in a copy', () => {
  const record = Object.freeze({
    id: 1000,
    partId: 1000,
    count: '1200',
    price: -2.5,
    due: '2026-03-04',
    name: 'Pump 1',
    postCode: '01067',
    amount: '0.50',
  });
  expect(cellsOf(excel.cleanExtra([record], null, true))).toEqual([
    '1000|1000|1,200|-2.50|3/4/2026|Pump 1|01067|0.50',
  ]);
});

test('the file has its name, and UTF-16 where the text needs it', async () => {
  const files: [string, Blob][] = [];
  let blob = new Blob();
  // The blob is kept when its address is made, which has to come before the click. The click then
  // files it under the name of the download.
  vi.spyOn(URL, 'createObjectURL').mockImplementation((given) => {
    blob = given as Blob;
    return 'blob:file';
  });
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    files.push([this.download, blob]);
  });
  makeGrid({ dataset: parts(1) }, $('<div id="stock">')).exportToCsv();
  // Without a grid there is no id to name the file by, and the name 'Export' is used.
  excel.exportToCsv(null, [{ name: 'é' }]);
  excel.exportToExcel('report', null, [{ name: 'é', id: '00123' }]);
  expect(files.map(([name, { type }]) => `${name} ${type}`)).toEqual([
    'stock.csv application/csv;charset=utf-8;',
    'Export.csv text/plain;charset=utf-16le;',
    'report.xls application/vnd.ms-excel;charset=utf-8;',
  ]);
  // A spreadsheet would make 123 of the part's number.
  expect(await files[2]?.[1].text()).toContain(
    String.raw`<td>é</td><td style="mso-number-format:&quot;\@&quot;">00123</td>`,
  );
  expect(await files[0]?.[1].text()).toBe('"sep=,"\n"id","name"\n"0","Part 0"');
  // 255 and 254 are the byte-order mark of UTF-16 with the low byte first. Then come a quote, é
  // (233) and a quote, each in two bytes. The record has no header row, as there is no grid.
  expect([...new Uint8Array((await files[1]?.[1].arrayBuffer()) ?? [])]).toEqual([
    255, 254, 34, 0, 233, 0, 34, 0,
  ]);
});

// The four x fall on columns that can't be edited and beyond the last column. The second line
// falls on the locked row and is lost, not moved on to the next one. The third makes a new row,
// where 'many' is no integer and 'soon' no date, so both cells stay empty.
test('pasting skips what may not be edited or does not fit, and adds rows at the end', () => {
  const input = (field: string) => ({ id: field, field, editor: editors.Input });
  const dataset: Row[] = [{}, { isLocked: true }];
  const grid = makeGrid({
    columns: [
      input('name'),
      { ...input('count'), filterType: 'integer' },
      { id: 'due', field: 'due', editor: editors.Date },
      { ...input('a'), readonly: true },
      { ...input('b'), isEditable: () => false },
      { ...input('c'), formatter: formatters.Readonly },
    ],
    dataset,
    isRowDisabled: (_index, item) => Boolean(item.isLocked),
  });
  excel.copyToDataSet(['pump\t3\t3/4/2026\tx\tx\tx\tx', 'seal\t4', 'fan\tmany\tsoon'], 0, 0, dataset, grid);
  expect(dataset).toEqual([
    { name: 'pump', count: 3, due: new Date(2026, 2, 4) },
    { isLocked: true },
    { name: 'fan', count: '', due: '', a: '', b: '', c: '' },
  ]);
  expect(texts(grid)).toEqual(['pump', '', 'fan']);
});

// Quotes around a cell hold its line feed together and doubled ones stand for one, whereas the
// quote in '5" pipe' is plain text. '1,200' becomes a number, which the sum shows: 1200 + 3 =
// 1203. The date is stored in the source format of its column.
test('what is pasted is changed as if it had been typed', () => {
  const dataset: Row[] = [{ name: 'a', cost: 1, due: '2026-03-01' }];
  const grid = makeGrid({
    columns: [
      { id: 'name', field: 'name', editor: editors.Input },
      { id: 'cost', field: 'cost', editor: editors.Input, aggregator: 'sum' },
      {
        id: 'due',
        field: 'due',
        editor: editors.Date,
        formatter: formatters.Date,
        sourceFormat: 'yyyy-MM-dd',
      },
    ],
    dataset,
    summaryRow: true,
    showDirty: true,
    allowPasteFromExcel: true,
  });
  const changes = heard(grid, 'cellchange');
  grid.setActiveCell(0, 0);
  paste('"Pump ""A""\nnew"\t1,200\t3/4/2026\r\n5" pipe\t3\r\n');
  expect(dataset).toEqual([
    { name: 'Pump "A"\nnew', cost: 1200, due: '2026-03-04' },
    { name: '5" pipe', cost: 3, due: '' },
  ]);
  expect(texts(grid, 1)).toEqual(['1200', '3', '1203']);
  // One change is told for each pasted cell: three in the first row and two in the new one, whose
  // date wasn't given.
  expect(changes.map(([, told]) => (told as { row: number }).row)).toEqual([0, 0, 0, 1, 1]);
  expect(grid.getModifiedRows().map(({ cells }) => cells.length)).toEqual([3, 2]);
});

// The filter hides Part 1, so the second line goes on to Part 2.
test('a paste in the page goes over the rows that are shown', () => {
  const dataset = parts(3);
  const columns = [{ id: 'name', field: 'name', editor: editors.Input, filterType: 'text' }];
  const grid = makeGrid({ columns, dataset, allowPasteFromExcel: true });
  grid.applyFilter([{ columnId: 'name', operator: 'does-not-contain', value: '1' }]);
  grid.setActiveCell(0, 0);
  paste('a\r\nb\r\n');
  expect(dataset.map(({ name }) => name)).toEqual(['a', 'Part 1', 'b']);
});

// The first change already swaps all records for copies and removes the one with id 1. The line
// meant for that row is lost with it, and 'c' still reaches the row with id 2. Counting places
// anew would have put 'b' there.
test('a pasted block fills all its cells, though the page loads copies of its rows at each, and has taken one away', () => {
  const columns = ['name', 'note'].map((id) => ({ id, field: id, editor: editors.Input }));
  const grid = makeGrid({ columns, dataset: parts(4), allowPasteFromExcel: true });
  grid.element.on('cellchange', () => {
    const rows = grid.flatRows.filter(({ id }) => id !== 1);
    grid.updateDataset(rows.map((row) => ({ ...row })));
  });
  grid.setActiveCell(0, 0);
  paste('a\t1\r\nb\t2\r\nc\t3\r\n');
  expect([texts(grid), texts(grid, 1)]).toEqual([
    ['a', 'c', 'Part 3'],
    ['1', '3', ''],
  ]);
});

test('a block that is pasted into an open cell goes over the cells, and one text stays in the field', () => {
  const dataset = parts(2);
  const columns = [
    { id: 'name', field: 'name', editor: editors.Input },
    { id: 'id', field: 'id', editor: editors.Input, filterType: 'integer' },
  ];
  const grid = makeGrid({ columns, dataset, editable: true, allowPasteFromExcel: true });
  grid.setActiveCell(0, 0);
  grid.makeCellEditable(0, 0);
  // Blank lines at the end don't make a block, so this counts as one text and the cell stays open.
  paste('a\r\n\r\n');
  expect(grid.editor).not.toBeNull();
  paste('a\r\nb\r\n');
  expect(dataset.map(({ name }) => name)).toEqual(['a', 'b']);
  // What has been typed stays, and takes the block into its text.
  grid.makeCellEditable(0, 0);
  grid.editor?.input.val('c/o ');
  paste('a\r\nb\r\n');
  expect([grid.editor?.input.val(), dataset[1]?.name]).toEqual(['c/o ', 'b']);
  // A number can't, nor is there a text to keep once the field has been emptied.
  for (const [cell, typed] of ['', '7'].entries()) {
    // The place in the list is also the number of the cell: the name is emptied, and 7 is typed
    // over the id.
    grid.makeCellEditable(0, cell);
    grid.editor?.input.val(typed);
    paste('10\r\n20\r\n');
  }
  expect(dataset.map(({ name, id }) => [name, id])).toEqual([
    ['10', 10],
    ['20', 20],
  ]);
});

// The column names no filter type, and still the numbers are stored as numbers and not as text.
test('a block goes over numbers also where a digit was typed, and no column says what it holds', () => {
  const dataset = [{ hours: 1 }, { hours: 2 }];
  const columns = [{ id: 'hours', field: 'hours', editor: editors.Input }];
  const grid = makeGrid({ columns, dataset, editable: true, allowPasteFromExcel: true });
  grid.setActiveCell(0, 0);
  grid.makeCellEditable(0, 0);
  grid.editor?.input.val('5');
  paste('10\r\n20\r\n');
  expect(dataset).toMatchObject([{ hours: 10 }, { hours: 20 }]);
});

// The blank between two values empties its cell, while the blank at the end is cut off and leaves
// the 5. The text in the third line is no number, so the 3 stays.
test('among pasted numbers a blank empties its cell, and another text stands beside the old number', () => {
  const dataset: Row[] = [1, 2, 3, 4, 5].map((value) => ({ value }));
  const column = {
    id: 'value',
    field: 'value',
    editor: editors.Input,
    filterType: 'decimal',
    validate: 'required',
  };
  const grid = makeGrid({ columns: [column], dataset, allowPasteFromExcel: true });
  grid.setActiveCell(0, 0);
  paste('10\r\n\r\n<b>n. n.</b>\r\n40\r\n\r\n');
  expect(dataset.map(({ value }) => value)).toEqual([10, '', 3, 40, 5]);
  // Sorting moves the rows, and the alert has to go with its record. Its description is the pasted
  // text as it was, with the tags as plain characters.
  grid.setSortColumn('value');
  const alerts = grid.element
    .find('td.alert')
    .get()
    .map((cell) => [cell.textContent, cell.ariaDescription]);
  expect(alerts).toEqual([['3', '<b>n. n.</b>']]);
});

// With one row to a page, only one alert can be seen at a time, and the other row is on the second
// page. The toolbar loses its errors only when that row has taken its number too.
test('a pasted number takes the place of the text that was left out before, also on other pages', () => {
  const columns = [{ id: 'value', field: 'value', editor: editors.Input, filterType: 'decimal' }];
  const dataset: Row[] = [{ value: 1 }, { value: 2 }];
  const grid = makeGrid({ columns, dataset, paging: true, pagesize: 1, allowPasteFromExcel: true });
  const alerts = () => [grid.element.find('td.alert').length, grid.toolbar.find('.table-errors').length];
  grid.setActiveCell(0, 0);
  paste('n. n.\r\nn. n.\r\n');
  expect(alerts()).toEqual([1, 1]);
  paste('1\r\n20\r\n');
  expect(alerts()).toEqual([0, 0]);
});
