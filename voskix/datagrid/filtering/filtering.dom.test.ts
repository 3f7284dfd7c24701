/*
 * Drives whole grids through their filter fields, operator menus, keyword search and public
 * methods, and judges them mostly by the texts that remain in the rows. The helpers below look up
 * fields and menus anew on each call, because a redrawn header replaces its elements. Rows from
 * parts count from 0, with names such as "Part 0", so the expected ids can be worked out by hand.
 * Tests that use fake timers or leave a stored filter behind register their clean-up before they
 * go on.
 */
import $ from 'jquery';
import { expect, onTestFinished, test, vi } from 'vitest';
import { controlOf } from '../../core/Control';
import { inCulture } from '../../testing/cultures';
import type { Column, Datagrid } from '../Datagrid';
import { editors } from '../editors';
import { formatters } from '../formatters';
import type { PagingRequest, Source } from '../settings';
import { makeGrid, parts, texts } from '../testing/grids';

/**
 * Without a filterType the column gets an empty cell in the filter row. What is in more is spread
 * last and can replace any of the defaults.
 */
const column = (id: string, filterType?: string, more: Column = {}): Column => ({
  id,
  field: id,
  name: id,
  filterType,
  ...more,
});
const NAMED = [column('id', 'integer'), column('name', 'text')];
const fieldOf = (grid: Datagrid, id: string): JQuery =>
  grid.element.find(`[data-column-id="${id}"]`).find('input, select');
/**
 * Sets the text without an input event, so no typing pause starts: the Enter key alone applies the
 * filter, with the trigger "enter".
 */
const enter = (grid: Datagrid, id: string, text: string): void =>
  void fieldOf(grid, id)
    .val(text)
    .trigger($.Event('keydown', { key: 'Enter' }));
/**
 * Goes through the menu's own click handling, so that the field is fitted to the operator and the
 * filter applied as for a user. The menu exists only once the filter row has been started.
 */
function choose(grid: Datagrid, id: string, operator: string): void {
  const menu = controlOf(grid.element.find(`[data-column-id="${id}"] .btn-filter`), 'popupmenu');
  menu?.handleItemClick($.Event('click'), menu.menu.find(`.${operator} > a`));
}
const named = (value: string) => [{ columnId: 'name', operator: 'contains', value }];

test('a new filter goes to the first page; the same one again stays, and is told all the same', () => {
  const grid = makeGrid({ columns: NAMED, dataset: parts(30), filterable: true, paging: true, pagesize: 5 });
  const told = vi.fn();
  grid.element.on('filtered', (_event, info) => told(info));
  grid.render(undefined, { activePage: 2 });
  enter(grid, 'name', 'part 1');
  // Eleven names contain "part 1" whatever the case: 1 and 10 to 19. With five to a page, the
  // first shows 1 and 10 to 13, and the third only 19. Seeing 19 after the second Enter therefore
  // proves that the page was kept.
  expect(texts(grid)).toEqual(['1', '10', '11', '12', '13']);
  grid.render(undefined, { activePage: 3 });
  enter(grid, 'name', 'part 1');
  expect(texts(grid)).toEqual(['19']);
  expect(told).toHaveBeenCalledTimes(2);
  // The filterType is not part of what was entered; conditionOf adds it from the column.
  const conditions = [{ ...named('part 1')[0], filterType: 'text' }];
  expect(told).toHaveBeenLastCalledWith({ op: 'apply', trigger: 'enter', conditions });
});

test('typing filters after a pause, unless that is switched off', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const grids = [true, false].map((filterWhenTyping) =>
    makeGrid({ columns: NAMED, dataset: parts(3), filterable: true, filterWhenTyping }),
  );
  for (const grid of grids) fieldOf(grid, 'name').val('2').trigger('input');
  // Longer than TYPING_PAUSE_MS, so a pending filter must have run by now. The second grid never
  // starts the pause and keeps its three rows.
  vi.advanceTimersByTime(1000);
  expect(grids.map((grid) => texts(grid).join())).toEqual(['2', '0,1,2']);
});

test('a typed search finds after a pause too, and its text goes once the filter row has replaced it', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const grids = [true, false].map((filterWhenTyping) =>
    makeGrid({
      columns: NAMED,
      dataset: parts(3),
      filterable: true,
      filterWhenTyping,
      toolbar: { keywordFilter: true },
    }),
  );
  const fields = grids.map(({ toolbar }) => toolbar.find('.searchfield').val('part 1').trigger('input'));
  vi.advanceTimersByTime(1000);
  expect(grids.map((grid) => texts(grid).join())).toEqual(['1', '0,1,2']);
  // A text that has not been searched for yet is still being typed.
  for (const grid of grids) enter(grid, 'name', '2');
  // The first grid had carried out its search, so the filter row replaced it and emptied the
  // field. The second was waiting for Enter, and its text has to survive.
  expect(fields.map((field) => field.val())).toEqual(['', 'part 1']);
});

test.each([false, true])(
  'a typed filter spares the row in which its user types by then (tree: %s)',
  (treeGrid) => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const columns = [column('id', 'integer'), column('name', 'text', { editor: editors.Input })];
    const grid = makeGrid({ columns, dataset: parts(3), filterable: true, editable: true, treeGrid });
    fieldOf(grid, 'name').val('2').trigger('input');
    grid.setActiveCell(0, 1);
    grid.makeCellEditable(0, 1);
    const field = document.activeElement;
    vi.advanceTimersByTime(1000);
    // Row 0 does not match "2", yet it stays because its cell was opened before the pause ended.
    // Only row 1 goes, and the editor keeps the focus.
    expect([texts(grid).join(), document.activeElement === field]).toEqual(['0,2', true]);
    // Enter takes the other way in apply, through leaveEdit, so row 0 is no longer spared.
    enter(grid, 'name', '1');
    expect(texts(grid)).toEqual(['1']);
  },
);

test('operators apply when they are chosen, outlive a new header, and go back when cleared', () => {
  const dataset = parts(3).map((row) => ({ ...row, done: row.id === 1 }));
  const grid = makeGrid({ columns: [...NAMED, column('done', 'checkbox')], dataset, filterable: true });
  choose(grid, 'done', 'not-selected');
  enter(grid, 'id', '0 - 1');
  choose(grid, 'id', 'in-range');
  // The range lets rows 0 and 1 through and "not-selected" lets 0 and 2 through, which leaves 0.
  expect(texts(grid)).toEqual(['0']);
  // Draws the header anew, so the operators and the range must be carried over into new cells.
  grid.rowHeight('small');
  // The second text ends in a space because an operator that needs no value gives an empty one.
  expect(grid.filterConditions().map(({ operator, value }) => `${operator} ${value}`)).toEqual([
    'in-range 0 - 1',
    'not-selected ',
  ]);
  // This choice stands for no condition at all: conditionOf returns an empty list for it, and only
  // the range still counts.
  choose(grid, 'done', 'selected-notselected');
  expect(texts(grid)).toEqual(['0', '1']);
  grid.clearFilter();
  expect([texts(grid).length, grid.filterConditions()]).toEqual([3, []]);
  expect(grid.element.find('.btn-filter > svg').first().getIconName()).toBe('filter-equals');
});

test.each(['MM/dd/yyyy', 'yyyy-MM-dd'])('a date in %s becomes a range and one date again', (dateFormat) => {
  // Gives 03/04/2021 or 2021-03-04. The second pattern has hyphens of its own, which must not be
  // taken for the separator of a range.
  const day = dateFormat.replace('MM', '03').replace('dd', '04').replace('yyyy', '2021');
  const dataset = [3, 4].map((id) => ({ id, due: new Date(2021, 2, id, 12) }));
  const grid = makeGrid({
    columns: [column('id'), column('due', 'date', { dateFormat })],
    dataset,
    filterable: true,
  });
  enter(grid, 'due', day);
  choose(grid, 'due', 'in-range');
  // The single date becomes both ends of the range. The row of the 4th is at noon and still
  // matches, so the end covers its whole day.
  expect([fieldOf(grid, 'due').val(), texts(grid)]).toEqual([`${day} - ${day}`, ['4']]);
  // Going back to one date keeps the start of the range, and only the row of the 3rd lies before
  // it.
  choose(grid, 'due', 'less-than');
  expect([fieldOf(grid, 'due').val(), texts(grid)]).toEqual([day, ['3']]);
});

test('a day alone, as the culture writes it, finds its rows in a column that shows times', async () => {
  await inCulture('de-DE');
  const columns = [column('due', 'date', { dateFormat: { date: 'datetime' } })];
  const grid = makeGrid({ columns, dataset: [3, 4].map((day) => ({ due: new Date(2026, 2, day, 15, 20) })) });
  // The condition comes without a format and the cells show a time, so the text has to be read by
  // the short pattern of the culture. Read with the month first it would be 3 April and match
  // nothing.
  grid.applyFilter([{ columnId: 'due', operator: 'equals', value: '04.03.2026' }]);
  expect(grid.recordCount).toBe(1);
});

test('what is written into the row is read back, in the culture’s own forms', async () => {
  await inCulture('de-DE');
  const options = ['a', '<b>'].map((value) => ({ value, label: value }));
  const grid = makeGrid({
    columns: [
      column('price', 'decimal'),
      column('due', 'date'),
      column('at', 'time'),
      column('one', 'select', { options }),
      column('some', 'multiselect', { options }),
    ],
    dataset: [1.5, 15].map((price) => ({
      price,
      due: new Date(2026, 2, 4),
      at: '14:30',
      one: '<b>',
      some: 'a',
    })),
    filterable: true,
  });
  // These are the values expected back. Only the time is written in another form, as a Date, and
  // must return as the text in its field.
  const values = { price: 1.5, due: '01.03.2026 - 04.03.2026', at: '14:30', one: '<b>', some: ['a', '<b>'] };
  grid.setFilterConditions(
    Object.entries({ ...values, at: new Date(2026, 2, 4, 14, 30) }).map(([columnId, value]) => ({
      columnId,
      value,
      operator: columnId === 'due' ? 'in-range' : 'equals',
    })),
  );
  // The price is written with a decimal comma and must come back as the number 1.5. Losing the
  // comma would give 15, which is the price of the other row.
  expect(grid.filterConditions().map(({ value }) => value)).toEqual(Object.values(values));
  // Writing the conditions only fills the fields; this call reads them and filters the rows.
  grid.applyFilter();
  expect(texts(grid)).toEqual(['1.5']);
});

test('what is entered in the filter row stays, with the focus, when the page hands over rows', () => {
  const grid = makeGrid({ columns: NAMED, dataset: parts(3), filterable: true, filterWhenTyping: false });
  fieldOf(grid, 'name').val('Part ').trigger('focus');
  // Rows and columns change together, so the text has to follow the column by its id and not by
  // its position. It has not been applied, which is why all three rows remain.
  grid.updated({ dataset: parts(3), columns: [...NAMED].reverse() });
  const field = fieldOf(grid, 'name');
  expect([field.val(), document.activeElement === field[0], texts(grid).length]).toEqual(['Part ', true, 3]);
  enter(grid, 'name', '2');
  grid.updated({ dataset: parts(3) });
  // The columns are still reversed, so the first text of the row is now its name.
  expect([fieldOf(grid, 'name').val(), texts(grid)]).toEqual(['2', ['Part 2']]);
});

test('a filter or search that is given up for the next page no longer stands in its field', () => {
  const requests: PagingRequest[] = [];
  let answer = (): void => {};
  // The answer is kept back until the test calls it. Only the first request gets one, so each
  // filter or search in the loop is still unanswered when the next page is asked for.
  const source: Source = (request, respond) => {
    requests.push(request);
    answer = () => respond(parts(2), { ...request, total: 6 });
  };
  const toolbar = { keywordFilter: true };
  const grid = makeGrid({ columns: NAMED, source, paging: true, pagesize: 2, filterable: true, toolbar });
  answer();
  const search = grid.toolbar.find('.searchfield');
  for (const ask of [
    () => enter(grid, 'name', '5'),
    () => search.val('5').trigger($.Event('keydown', { key: 'Enter' })),
  ]) {
    ask();
    grid.pagerAPI?.pagerBar.find('.pager-next button')[0]?.click();
    expect([requests.at(-1)?.filterExpr, fieldOf(grid, 'name').val(), search.val()]).toEqual([
      undefined,
      '',
      '',
    ]);
  }
});

test('stored options are rebuilt as plain options', () => {
  const grid = makeGrid({ columns: [column('name', 'select')], filterable: true });
  // The stored markup closes its select early and brings an image and a click handler. Just the
  // two options may come through, each rebuilt from its text and value.
  const innerHTML =
    '<option></option><option value="a" onclick="x()">A</option></select><img src=x onerror="x()">';
  grid.setFilterConditions([{ columnId: 'name', operator: 'equals', value: 'a', innerHTML }]);
  expect(fieldOf(grid, 'name').html()).toBe('<option value=""></option><option value="a">A</option>');
  expect(fieldOf(grid, 'name').val()).toBe('a');
});

test.each([true, false])('a source gets the filter and the keyword, paging %s', (paging) => {
  const requests: PagingRequest[] = [];
  const rows = parts(3);
  const source: Source = (request, respond) => {
    requests.push(request);
    const wanted = String(request.filterExpr?.[0]?.value ?? '');
    respond(
      rows.filter(({ name }) => String(name).includes(wanted)),
      { ...request, total: 3 },
    );
  };
  const grid = makeGrid({ columns: NAMED, source, paging, filterable: true });
  enter(grid, 'name', '1');
  expect(texts(grid)).toEqual(['1']);
  grid.keywordSearch('2');
  // Row 2 has the keyword in its id and in its name, which makes two marks.
  expect(grid.element.find('.search-mode i')).toHaveLength(2);
  grid.clearFilter();
  expect(texts(grid)).toEqual(['0', '1', '2']);
  // Clearing asks the source again as well, with or without paging: the grid does not bring back
  // earlier rows by itself.
  expect(requests.map(({ type }) => type)).toEqual(['initial', 'filtered', 'filtered', 'filtered']);
});

test('Enter asks again for a filter that got no answer, and not for one that got it', () => {
  const asked: unknown[] = [];
  const source: Source = (request, respond) => {
    asked.push(request.filterExpr?.[0]?.value);
    if (asked.length !== 2) respond(parts(2), { ...request, total: 2 }); // the second time, there is no network
  };
  const grid = makeGrid({ columns: NAMED, source, paging: true, filterable: true });
  for (let times = 0; times < 3; times++) enter(grid, 'name', 'Part 1');
  // Three presses make two requests: the first got no answer and is repeated, the second got one,
  // and the third finds nothing new to ask.
  expect(asked).toEqual([undefined, 'Part 1', 'Part 1']);
});

test('a stored filter holds from the first render, and for rows that are loaded later', () => {
  onTestFinished(() => localStorage.clear());
  const settings = { columns: NAMED, filterable: true, uniqueId: 'kept', saveUserSettings: { filter: true } };
  // The first grid exists only to store its filter. The second reads it back because both have the
  // same uniqueId.
  makeGrid({ ...settings, dataset: parts(3) }).applyFilter(named('2'));
  const grid = makeGrid({ ...settings, dataset: parts(3) });
  expect([texts(grid), fieldOf(grid, 'name').val()]).toEqual([['2'], '2']);
  grid.loadData(parts(13));
  expect(texts(grid)).toEqual(['2', '12']);
});

test('a hidden filter row starts its fields when it is shown', () => {
  const grid = makeGrid({ columns: NAMED, dataset: parts(3) });
  const heard: string[] = [];
  grid.element.on('openfilterrow closefilterrow', ({ type }) => void heard.push(type));
  grid.toggleFilterRow();
  // The rows all have names, so an empty result shows that the menu was started and its choice
  // applied.
  choose(grid, 'name', 'is-empty');
  expect(texts(grid)).toEqual([]);
  grid.toggleFilterRow();
  expect([heard, grid.element.is('.has-filterable-columns')]).toEqual([
    ['openfilterrow', 'closefilterrow'],
    false,
  ]);
});

test('a filter leaves the same rows out of the sum of a group and out of the total', () => {
  const dataset = [1, 2, 4].map((hours) => ({ site: 'North', part: hours === 2 ? 'pump' : 'seal', hours }));
  const grid = makeGrid({
    dataset,
    columns: [
      { id: 'part', field: 'part' },
      { id: 'hours', field: 'hours', aggregator: 'sum' },
    ],
    groupable: { fields: ['site'], aggregator: 'sum', aggregate: 'hours', groupFooterRow: true },
    summaryRow: true,
  });
  const sums = (): string[] =>
    ['.datagrid-rowgroup-footer', '.datagrid-summary-row'].map((row) => grid.element.find(row).text().trim());
  grid.applyFilter([{ columnId: 'part', operator: 'equals', value: 'seal' }]);
  // The two seals have 1 and 4 hours. The pump's 2 must be missing from the group footer and from
  // the summary row alike.
  expect(sums()).toEqual(['5', '5']);
  grid.clearFilter();
  expect(sums()).toEqual(['7', '7']);
});

test('a tree keeps the way to a match, and opens again when the filter goes', () => {
  const dataset = [{ name: 'pump', expanded: true, children: [{ name: 'seal' }] }, { name: 'fan' }];
  const columns = [column('name', 'text', { formatter: formatters.Tree })];
  const grid = makeGrid({ columns, dataset, treeGrid: true, filterable: true });
  // Hidden lines remain in the list, so they are left out here before names are compared.
  const shown = (): unknown[] => grid.lines.filter(({ isHidden }) => !isHidden).map(({ item }) => item.name);
  const after = (value: string): unknown[] => {
    grid.applyFilter(named(value));
    return shown();
  };
  // A match in a child keeps its parent, but a match in the parent does not bring the child. The
  // word "expand" finds nothing although the row has a property named expanded, and a blank lifts
  // the filter, with the child in view again.
  expect(['seal', 'pump', 'expand', ' '].map(after)).toEqual([
    ['pump', 'seal'],
    ['pump'],
    [],
    ['pump', 'seal', 'fan'],
  ]);
});

// Each case gives the keyword, the names of the rows found and the marked texts, which keep the
// case of the cell. The word "amp" would match only an escaped ampersand, and "(bo" would be an
// invalid pattern if it were used as one. "closed 1 050" has plain spaces where the label has a
// narrow no-break space; it finds the row but marks nothing.
test.each([
  ['smith', ['SMITH & Sons'], ['SMITH']],
  ['h & s', ['SMITH & Sons'], ['H & S']],
  ['<b>', ['<b>(bold)</b>'], ['<b>']],
  ['(bo', ['<b>(bold)</b>'], ['(bo']],
  ['closed', ['<b>(bold)</b>'], ['Closed']],
  ['closed 1 050', ['<b>(bold)</b>'], []],
  ['secret', [], []],
  ['amp', [], []],
  ['', ['SMITH & Sons', '<b>(bold)</b>'], []],
])('the keyword “%s” finds what is shown', (keyword, names, marked) => {
  const grid = makeGrid({
    columns: [
      column('name', undefined, { formatter: formatters.Readonly }),
      column('state', undefined, {
        formatter: formatters.Dropdown,
        options: [{ value: 9, label: 'Closed 1\u202f050' }],
      }),
      column('note', undefined, { hidden: true }),
    ],
    dataset: [
      { name: 'SMITH & Sons', note: 'secret' },
      { name: '<b>(bold)</b>', state: 9 },
    ],
  });
  // Leaves marks in both rows first, which the next search has to remove.
  grid.keywordSearch('s');
  grid.keywordSearch(keyword);
  expect(texts(grid)).toEqual(names);
  expect(
    grid.element
      .find('.search-mode > i')
      .get()
      .map((each) => each.textContent),
  ).toEqual(marked);
  // The name with tags must appear as text; a real element here would mean that data had become
  // markup.
  expect(grid.element.find('b')).toHaveLength(0);
});

test.each([true, false])('a match in a detail keeps and opens its row: %s', (searchExpandableRow) => {
  const dataset = [
    { id: 1, note: 'leaks' },
    { id: 2, note: 'dry' },
  ];
  const grid = makeGrid({ dataset, rowTemplate: '<p>{{note}}</p>', searchExpandableRow });
  grid.keywordSearch('leak');
  expect(texts(grid)).toEqual(searchExpandableRow ? ['1'] : []);
  expect(grid.element.find('.datagrid-expandable-row.is-expanded i')).toHaveLength(
    Number(searchExpandableRow),
  );
});

test('a keyword is read once in place of the row, and never in place of what the user enters there', () => {
  const grid = makeGrid({ columns: NAMED, dataset: parts(3), filterable: true });
  grid.keywordSearch('Part 1');
  // The keyword comes back in lower case and counts for all columns. Reading it removes its
  // keywordSearch flag, so the next call reads the filter row, which is empty.
  expect(grid.filterConditions()).toEqual([{ column: 'all', operator: 'contains', value: 'part 1' }]);
  expect(grid.filterConditions()).toEqual([]);
  grid.keywordSearch('1');
  enter(grid, 'name', '2');
  expect(texts(grid)).toEqual(['2']);
  // The space at the end must not matter, since the name ends with the digit.
  grid.keywordSearch('part 1 ');
  expect(texts(grid)).toEqual(['1']);
  // Ending the search brings back the condition that is still in the filter row.
  grid.keywordSearch('');
  expect(texts(grid)).toEqual(['2']);
});

test('a grid that leaves filtering to its page shows all rows again after a keyword search', () => {
  const grid = makeGrid({ columns: NAMED, dataset: parts(3), filterable: true, disableClientFilter: true });
  grid.keywordSearch('2');
  enter(grid, 'name', 'nothing');
  // No name contains "nothing", so three rows show both that the grid did not test the condition
  // and that the search no longer holds rows back.
  expect(texts(grid)).toEqual(['0', '1', '2']);
});

test.each([
  [true, ['0', '1']],
  [false, ['1']],
])(
  'a source that alone judges the rows (%s) may find more than the shown text',
  (disableClientFilter, shown) => {
    // The source ignores the request and returns both rows, so whatever is missing afterwards was
    // taken out by the grid itself.
    const source: Source = (_request, respond) => respond(parts(2));
    const grid = makeGrid({ columns: NAMED, source, disableClientFilter });
    grid.keywordSearch('1');
    expect(texts(grid)).toEqual(shown);
  },
);

test('in an Umm al-Qura culture a day is found as the picker names it, and as its cell shows it', async () => {
  await inCulture('ar-SA');
  const dataset = [10, 11].map((day) => ({ due: new Date(2026, 2, day) }));
  const columns = [column('due', 'date', { formatter: formatters.Date })];
  const grid = makeGrid({ columns, dataset, filterable: true });
  // Both texts name the same day, once in the Umm al-Qura calendar and once in the Gregorian one
  // with the day first.
  for (const typed of ['22/9/1447', '11/3/2026']) {
    enter(grid, 'due', typed);
    expect(texts(grid)).toEqual(['11/3/2026']);
  }
});

test('the filter row keeps its numbers, its day and its time when the page changes its culture', async () => {
  const columns = [
    ...[column('hours', 'decimal'), column('cost', 'decimal')],
    ...[column('due', 'date'), column('at', 'time')],
  ];
  // The number is chosen for its two readings: 12.125 is a little over twelve in English, but
  // 12125 in German, which the second row holds. A field left in its old signs would find the
  // wrong row.
  const record = { hours: 12.125, cost: 12.125, due: new Date(2027, 0, 2), at: new Date(2027, 0, 2, 18, 30) };
  const grid = makeGrid({ columns, dataset: [record, { hours: 12125 }], filterable: true });
  const fields = () => columns.map(({ id = '' }) => fieldOf(grid, id).val());
  choose(grid, 'cost', 'in-range');
  enter(grid, 'cost', '12.125 - 20');
  enter(grid, 'due', '1/2/2027');
  enter(grid, 'at', '6:30 PM');
  fieldOf(grid, 'hours').trigger('focus');
  enter(grid, 'hours', '12.125');
  await inCulture('de-DE');
  expect(fields()).toEqual(['12,125', '12,125 - 20', '02.01.2027', '18:30']);
  // New rows are tested against the conditions in force, while applyFilter below reads the fields
  // again. Both ways have to agree after the change of culture.
  grid.updateDataset([record, { hours: 12125 }]);
  expect(texts(grid)).toEqual(['12.125']);
  grid.applyFilter();
  expect(texts(grid)).toEqual(['12.125']);
});

test('who is in an open menu or list of the filter row stays in its field when the page changes its culture', async () => {
  const columns = [column('name', 'text'), column('kind', 'select')];
  const grid = makeGrid({ columns, dataset: [{ name: 'a', kind: 'b' }], filterable: true });
  // The cultures differ from round to round, so each one really causes a new header.
  for (const [field, culture] of [
    ['[data-column-id="name"] .btn-filter', 'de-DE'],
    ['[data-column-id="kind"] div.dropdown', 'en-US'],
  ] as const) {
    const opened = grid.element.find(field).trigger('click');
    expect(opened.is('.is-open')).toBe(true);
    await inCulture(culture);
    // The opened element has been replaced, so the focus must have moved to its counterpart in the
    // new header.
    expect(opened[0]?.isConnected).toBe(false);
    expect(document.activeElement).toBe(grid.element.find(field)[0]);
  }
});
