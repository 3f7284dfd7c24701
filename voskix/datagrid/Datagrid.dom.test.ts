/*
 * Checks what the grid does to its records, pages and elements without depending on layout. Timers
 * are faked for every test, so delayed drawing and events happen only when a test lets time pass.
 * The tests act through the grid's methods, its pager and clicks, and read back the texts, the row
 * numbers and the events recorded by `heard`. Those with a source mostly go through `served`,
 * which keeps the questions and leaves the moment and the order of the answers to the test. That
 * order is often the very thing under test.
 */
import $ from 'jquery';
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import type { Given } from '../core/settings';
import { Locale } from '../locale/english';
import { cultures, current, languages } from '../locale/state';
import { loadCulture } from '../testing/cultures';
import type { Datagrid, DatagridSettings, Row } from './Datagrid';
import { editors } from './editors';
import { formatters } from './formatters';
import type { PagingRequest, Source } from './settings';
import { makeGrid, parts, texts } from './testing/grids';

beforeEach(() => void vi.useFakeTimers());
// Real timers come back even after a failed test, so that no faked clock leaks into the next one.
afterEach(() => void vi.useRealTimers());

/**
 * Records what a grid event hands over, without the event object. The mock returns nothing, and
 * that matters: a handler that returns false would refuse events such as `beforepaging`.
 */
const heard = (grid: Datagrid, name: string) => {
  const handler = vi.fn();
  grid.element.on(name, (_event, ...given) => handler(...given));
  return handler;
};
/**
 * Does nothing where the grid has no pager or the button is missing. A disabled button ignores the
 * click as well, as it would for a user.
 */
const turn = (grid: Datagrid, step: string) =>
  grid.pagerAPI?.pagerBar.find(`.pager-${step} button`)[0]?.click();
const countText = (grid: Datagrid) => grid.toolbar.find('.datagrid-result-count').text();
/**
 * Gives one entry for each pane, such as "11/10". The first number counts from 1 over all pages,
 * the second is the index in the grid's list, so equal entries mean that the panes are numbered
 * alike.
 */
const numbers = (row: JQuery) =>
  row.get().map((node) => `${node.getAttribute('aria-rowindex')}/${node.dataset.index}`);

describe('rows', () => {
  test("the grid keeps the caller's list, and says so when it is empty", () => {
    const dataset: Row[] = [];
    const grid = makeGrid({ dataset });
    expect(grid.element.find('.empty-message-container:not(.is-hidden)').text()).toBe('No Data Available');
    // The caller's own array is filled here, not a copy handed in again. The grid must still hold
    // that very array, and sees the new record at the next drawing.
    dataset.push(...parts(1));
    grid.renderRows();
    expect(texts(grid, 1)).toEqual(['Part 0']);
    expect(grid.emptyMessageContainer.is('.is-hidden')).toBe(true);
  });

  test.each([
    ['en-US', 'No Data Available', 'Extra small'],
    ['de-DE', 'Keine Daten verfügbar', 'Sehr klein'],
  ])('a grid that was made before any culture had come speaks that of %s', async (name, empty, rowHeight) => {
    await loadCulture(name);
    const known = { ...languages };
    // Takes the texts away, so that the grid below is built while nothing can be translated. The
    // copy in `known` has to be made before this.
    for (const language of ['en', 'de']) delete languages[language];
    Object.assign(current, {
      locale: { name, data: {}, dataName: '' },
      language: { name: name.slice(0, 2) },
    });
    // Languages and culture are shared by the whole module, so they are put back even if the test
    // fails. Later tests would otherwise find grids without texts.
    onTestFinished(() => {
      Object.assign(languages, known);
      void Locale.set('en-US');
    });
    const grid = makeGrid({ dataset: [], toolbar: { actions: true, rowHeight: true } });
    // The texts arrive only now, after the grid has been drawn, and it has to replace its empty
    // message and the row height menu by itself.
    Locale.addCulture(name, cultures[name] ?? {});
    expect(grid.emptyMessageContainer.text()).toBe(empty);
    expect(grid.toolbar.text()).toContain(rowHeight);
  });

  test('a new row is drawn at its place, and the others keep their elements and records', () => {
    const grid = makeGrid({ dataset: parts(3), frozenColumns: { left: ['id'] }, expandableRow: true });
    // The elements of the last row are held from before the insertion, so the check of their
    // numbers below also proves that they are moved, not replaced. From index 2 they go to 3,
    // numbered "4/3" in both panes.
    const [added, last] = [heard(grid, 'addrow'), grid.dataRowNode(2)];
    // A selection stores positions, so the one after the new row has to move from 2 to 3 to keep
    // pointing at the same record.
    grid._selectedRows = [{ idx: 2, pagingIdx: 2, data: grid.rowData(2) ?? {} }];
    grid.addRow({ id: 'x', name: 'New' }, 1);
    expect([texts(grid), texts(grid, 1)[1]]).toEqual([['0', 'x', '1', '2'], 'New']);
    expect(numbers(last)).toEqual(['4/3', '4/3']);
    // All four rows, the new one included, must be followed directly by their expandable row. An
    // insertion between the two would tear a pair apart.
    expect(grid.tableBody.find('.datagrid-row + .datagrid-expandable-row')).toHaveLength(4);
    expect(grid._selectedRows[0]).toMatchObject({ idx: 3, pagingIdx: 3 });
    // The grid tells of a new row only after a delay, so the clock is moved on before the event is
    // looked for.
    vi.advanceTimersByTime(100);
    expect(added.mock.calls[0]?.[0]).toMatchObject({
      row: 1,
      cell: 0,
      value: { rowStatus: { icon: 'new' } },
    });
    expect(grid.lineOf(document.activeElement)?.item.id).toBe('x');
  });

  test('new rows join their group', () => {
    const grid = makeGrid({ dataset: [...'aabb'].map((name) => ({ name })) });
    // Set directly, so that nothing is drawn anew: only the choice of the place is under test.
    grid.settings.groupable = { fields: ['name'] };
    // The list grows from step to step. In `aabb` the first `b` stands at 2, so "top" puts the new
    // one there. The last `a` stands at 1, so "bottom" puts one at 2. A name without a group goes
    // to 0, and an empty list yields -1 instead of places.
    const places = [
      ['b', 'top'],
      ['a', 'bottom'],
      ['z', 'bottom'],
    ].map(([name, at]) => grid.addToDataset([{ name }], at));
    expect([...places, grid.addToDataset([])]).toEqual([[2], [2], [0], -1]);
  });

  test('selected rows are removed from the last to the first, also in a tree', () => {
    const dataset = [
      { id: 'a', expanded: true, children: [{ id: 'b' }, { id: 'c' }] },
      { id: 'd' },
      { id: 'e' },
    ];
    const grid = makeGrid({ dataset, treeGrid: true });
    const removed = heard(grid, 'rowremove');
    // The open tree counts as flat rows: `a` 0, `b` 1, `c` 2, `d` 3, `e` 4, so `b` and `d` are
    // selected. Removing row 3 first leaves row 1 where it is. The other way round, `d` would have
    // moved up to 2, and `e` would go in its place.
    grid._selectedRows = [1, 3].map((idx) => ({ idx, data: grid.rowData(idx) ?? {} }));
    grid.removeSelected(true);
    expect(texts(grid)).toEqual(['a', 'c', 'e']);
    // Both removals are told in one event that carries a list, in the order in which they were
    // made.
    expect(removed.mock.calls).toMatchObject([[[{ row: 3 }, { row: 1 }]]]);
  });

  test('a component is told when its cell comes and goes', () => {
    const [onPostRenderCell, onDestroyCell] = [vi.fn(), vi.fn()];
    const columns = [
      { id: 'id', field: 'id' },
      { id: 'name', field: 'name', component: true },
    ];
    const grid = makeGrid({
      columns,
      dataset: parts(1),
      frozenColumns: { left: ['id'] },
      onPostRenderCell,
      onDestroyCell,
    });
    const [content, cell] = onPostRenderCell.mock.calls[0] ?? [];
    expect([content.textContent, cell.cell, cell.rowData.id]).toEqual(['Part 0', 0, 0]);
    grid.loadData([]);
    // The callback gets the same element that was announced when the cell was drawn, which lets a
    // page find the component it has to take down.
    expect(onDestroyCell.mock.calls.map(([element]) => element)).toEqual([content]);
  });

  test.each<[string, (grid: Datagrid) => unknown]>([
    ['adds rows', (grid) => grid.addRows([{ name: 'new' }])],
    ['sends its rows again', (grid) => grid.loadData(parts(2))],
    ['moves the column', (grid) => grid.updateColumns([...grid.settings.columns].reverse())],
    ['freezes a column', (grid) => grid.updated({ frozenColumns: { left: ['name'] } })],
  ])("what is typed in a page's own component stays when the page %s", (_name, act) => {
    // Holds the contents that were announced as drawn and not yet as destroyed, whatever the grid
    // does in between.
    const living = new Set();
    const grid = makeGrid({
      columns: [
        { id: 'name', field: 'name' },
        { id: 'note', component: true },
      ],
      dataset: parts(2),
      onPostRenderCell(content) {
        $('<input>').appendTo(content);
        living.add(content);
      },
      onDestroyCell: (content) => living.delete(content),
    });
    const [field] = grid.element.find('input').last().val('typed').trigger('focus');
    act(grid);
    // The very same input has to keep the focus, not a new one like it, and it must still sit in
    // the row of "Part 1", even where that row has moved down.
    expect([document.activeElement === field, grid.lineOf(field)?.item.name]).toEqual([true, 'Part 1']);
    expect([...living].toSorted()).toEqual(grid.element.find('.content').get().toSorted());
    // Exactly one content for each row: a component that was kept must not be announced a second
    // time, and one that was dropped must not be forgotten.
    expect(living.size).toBe(grid.flatRows.length);
  });
});

describe('pages', () => {
  test('all panes are numbered alike, and the page follows what is added and removed', () => {
    const grid = makeGrid({
      dataset: parts(20),
      paging: true,
      pagesize: 10,
      frozenColumns: { left: ['id'] },
    });
    turn(grid, 'next');
    // The second page starts with index 10, which is row 11 when counted from 1.
    expect(numbers(grid.visualRowNode(0))).toEqual(['11/10', '11/10']);
    // The 21st record opens a third page of its own, and the grid goes there. Once it is removed,
    // that page is gone, and the grid has to step back to the second, not stay on an empty one.
    grid.addRow({ id: 'x' }, 'bottom');
    expect([texts(grid), grid.pagerAPI?.activePage]).toEqual([['x'], 3]);
    grid.removeRow(20);
    expect([texts(grid)[0], grid.pagerAPI?.state.pages, grid.pagerAPI?.activePage]).toEqual(['10', 2, 2]);
    // Without a place, a row is put at the top. The grid turns to the first page to show it, and
    // record 9 slips to the second.
    grid.addRow({ id: 'y' });
    expect(texts(grid)).toEqual(['y', ...'012345678']);
    grid.pagerRefresh(10);
    expect(grid.pagerAPI?.activePage).toBe(2);
  });

  test('rows that do not pass count neither for the pages nor as results', () => {
    const dataset = parts(30).map((row, index) => ({ ...row, _isFilteredOut: index < 5 }));
    const grid = makeGrid({ dataset, paging: true, toolbar: { results: true } });
    // Five of the 30 records do not pass, so the page starts with record 5, and 25 are left to be
    // counted and paged.
    expect([texts(grid)[0], grid.pagerAPI?.state.pages, countText(grid)]).toEqual([
      '5',
      1,
      '(25 of 30 Results)',
    ]);
    expect(countText(grid.updated({ showFilterTotal: false }))).toBe('(30 Results)');
    // The text of a setting is put in as markup, but not all of it is let through: the `span`
    // stays and the `img` is dropped.
    grid.updated({ resultsText: (_grid, all, shown) => `<span>${shown}</span><img> of ${all}` });
    expect(grid.toolbar.find('.datagrid-result-count').html()).toBe('<span>25</span> of 30');
  });

  test('paging is switched on and off', () => {
    const grid = makeGrid({ dataset: parts(30) });
    expect(texts(grid.updated({ paging: true, pagesize: 10 }))).toHaveLength(10);
    // Freezing a column rebuilds the grid, and paging has to outlast that with its size of 10 and
    // a single pager.
    expect(texts(grid.updated({ frozenColumns: { right: ['id'] } }))).toHaveLength(10);
    turn(grid, 'last');
    expect([texts(grid)[0], $('.pager-toolbar').length]).toEqual(['20', 1]);
    expect([texts(grid.updated({ paging: false })).length, $('.pager-toolbar').length]).toEqual([30, 0]);
  });
});

describe('a source', () => {
  // Builds a grid on a source that answers only when a test says so. Every question is kept in
  // `asked` with its own `answer`, so answers can be late, in the wrong order or missing. The 45
  // records make five pages of ten, and page 2 is cut from 10 to 20. The first question is
  // answered here, so tests start on page 1, and their own questions begin at `asked[1]`.
  function served() {
    const asked: { request: PagingRequest; answer(): void }[] = [];
    const source: Source = (request, respond) => {
      const { activePage = 1, pagesize = 0 } = request;
      const rows = parts(45).slice((activePage - 1) * pagesize, activePage * pagesize);
      asked.push({ request, answer: () => respond(rows, { ...request, total: 45 }) });
    };
    const grid = makeGrid({ source, paging: true, pagesize: 10, toolbar: { results: true } });
    vi.runOnlyPendingTimers();
    asked[0]?.answer();
    vi.runOnlyPendingTimers();
    return { grid, asked };
  }

  test('is asked once for each page, with the order and the filter', () => {
    const { grid, asked } = served();
    const after = heard(grid, 'afterpaging');
    // Order and filter are set directly, which asks nothing. They have to travel with the next
    // question, and the list below allows just the two.
    grid.sortColumn = { sortId: 'name', sortAsc: false, sortField: 'name' };
    grid.filterExpr = [{ columnId: 'name', operator: 'contains', value: 'P' }];
    turn(grid, 'next');
    expect(asked.map(({ request }) => request)).toMatchObject([
      { type: 'initial' },
      { type: 'next', activePage: 2, sortId: 'name', sortAsc: false, filterExpr: grid.filterExpr },
    ]);
    asked[1]?.answer();
    vi.runOnlyPendingTimers();
    // The source sends one page at a time, so the first row of page 2 is row 11 of all, but index
    // 0 in the list that the grid holds.
    expect([texts(grid)[0], ...numbers(grid.visualRowNode(0)), countText(grid)]).toEqual([
      '10',
      '11/0',
      '(45 Results)',
    ]);
    expect(after).toHaveBeenCalledOnce();
  });

  test('without an answer, or with one that is no list, rows and page stay as they are', () => {
    // Each question replaces this with its own way to answer, so a call below answers the latest
    // one.
    let answer: (rows: Row[], info?: PagingRequest) => void = () => {};
    const requests: (number | undefined)[] = [];
    const source: Source = ({ activePage }, respond) => {
      requests.push(activePage);
      answer = respond;
    };
    const grid = makeGrid({ source, paging: true, pagesize: 2, emptyMessage: { title: 'Nothing here' } });
    const isEmpty = () => grid.element.hasClass('is-empty');
    // Before the first answer nobody knows whether there are records, so the grid must not call
    // itself empty yet.
    const before = isEmpty();
    answer([], { total: 0 });
    expect([before, isEmpty()]).toEqual([false, true]);
    answer(parts(2), { activePage: 1, total: 6 });
    turn(grid, 'next');
    // An answer that is no list changes nothing. The page stays at 1, and the next turn therefore
    // asks for page 2 again, not for page 3.
    answer(undefined as unknown as Row[]);
    turn(grid, 'next');
    expect([requests.slice(-2), grid.pagerAPI?.activePage, texts(grid)]).toEqual([[2, 2], 1, ['0', '1']]);
    // This answer names no page, so the number has to come from the question it belongs to.
    answer(parts(4).slice(2), { total: 6 });
    expect([grid.pagerAPI?.activePage, texts(grid)]).toEqual([2, ['2', '3']]);
  });

  test.each<[string, (grid: Datagrid) => unknown]>([
    ['page', (grid) => turn(grid, 'next')],
    ['order', (grid) => grid.setSortColumn('name', false)],
    ['filter', (grid) => grid.applyFilter([{ columnId: 'name', operator: 'contains', value: '4' }])],
    ['page size', (grid) => grid.pagerAPI?.changePageSize($('<a>25</a>'))],
  ])('no record is skipped after a question for another %s that gets no answer', (_name, ask) => {
    const { grid, asked } = served();
    const { activePage, pagesize } = grid.pagerAPI?.state ?? {};
    // This question stays without an answer, so what it asked for must not count as reached. The
    // next turn goes to page 2 with ten rows, not to page 3 and not with an order or filter that
    // was never shown.
    ask(grid);
    turn(grid, 'next');
    expect(asked.at(-1)?.request).toMatchObject({ activePage: 2, pagesize: 10 });
    expect(asked.at(-1)?.request).not.toHaveProperty('sortId');
    expect(asked.at(-1)?.request).not.toHaveProperty('filterExpr');
    asked.at(-1)?.answer();
    expect(texts(grid)[0]).toBe('10');
    // The same holds for a question that a handler refuses. From page 2, the step back has to ask
    // for page 1 with the old page size.
    grid.element.one('beforepaging', () => false);
    ask(grid);
    turn(grid, 'prev');
    expect(asked.at(-1)?.request).toMatchObject({ activePage, pagesize });
  });

  test.each<Given<DatagridSettings>>([
    { rowHeight: 'short' },
    { paging: true },
    { frozenColumns: { left: ['id'] } },
  ])('the other pages stay within reach when %j is set and the source gives no answer', (settings) => {
    const { grid } = served();
    const { activePage, pages, total } = grid.pagerAPI?.state ?? {};
    // These settings rebuild parts of the grid. The pager has to keep what it knew, or there would
    // be no button left to reach the other pages.
    grid.updated(settings);
    expect(grid.pagerAPI?.state).toMatchObject({ activePage, pages, total });
  });

  test('where the page that was asked for is gone, the last one comes', () => {
    const { grid, asked } = served();
    turn(grid, 'last');
    const source: Source = (request, respond) => {
      const { activePage = 1, pagesize = 0 } = request;
      respond(parts(12).slice((activePage - 1) * pagesize, activePage * pagesize), { ...request, total: 12 });
    };
    // Settles the question for page 5 before the source is exchanged for one that has only 12
    // records and answers at once.
    asked.at(-1)?.answer();
    grid.settings.source = source;
    // Asks for page 5 again and gets an empty list with a total of 12. That makes two pages of
    // ten, so the grid has to ask once more for page 2, with records 10 and 11.
    grid.triggerSource('refresh');
    expect([texts(grid), grid.pagerAPI?.activePage]).toEqual([['10', '11'], 2]);
  });

  test('a source may name only its ends', () => {
    // Gives no total, only a mark on page 1 and on page 3. The marks alone have to stop the third
    // "next" at 3 and the last "prev" at 1.
    const source: Source = ({ activePage = 1 }, respond) =>
      respond(parts(1), {
        activePage,
        ...(activePage === 1 && { firstPage: true }),
        ...(activePage === 3 && { lastPage: true }),
      });
    const grid = makeGrid({ source, paging: true, pagesize: 1, indeterminate: true });
    const steps = ['next', 'next', 'next', 'prev', 'next', 'prev', 'prev', 'prev'];
    const pages = steps.map((step) => {
      turn(grid, step);
      return grid.pagerAPI?.activePage;
    });
    expect(pages).toEqual([2, 3, 3, 2, 3, 2, 1, 1]);
  });

  test('an answer waits for the cell that is being edited, and takes back nothing that came after its question', () => {
    const { grid, asked } = served();
    Object.assign(grid.settings, { editable: true, showDirty: true });
    grid.updateColumns([{ id: 'name', field: 'name', editor: editors.Input }]);
    // Keeps the record object itself, to tell later whether the grid still holds the old one or
    // that of the answer.
    const [row, changes] = [grid.rowData(0), heard(grid, 'cellchange')];
    grid.triggerSource('refresh');
    grid.setActiveCell(0, 0);
    grid.makeCellEditable(0, 0);
    // The answer comes while the editor is open. Replacing the rows now would take the cell away
    // under the typing, so the commit below still has to reach the old record.
    asked.at(-1)?.answer();
    grid.editor?.input.val('typed');
    grid.commitCellEdit();
    expect([row?.name, changes.mock.calls[0]?.[0]]).toMatchObject(['typed', { row: 0 }]);
    vi.runOnlyPendingTimers();
    // Now the answer is in: the record is a new object. The typed text came after the question, so
    // the source could not know of it, and it is carried over and still counts as modified.
    expect([grid.rowData(0) === row, texts(grid)[0], grid.getModifiedRows().length]).toEqual([
      false,
      'typed',
      1,
    ]);
    // This question was asked after the edit, so its answer is the newer state: it wins over the
    // typed text and leaves nothing modified.
    grid.triggerSource('refresh');
    asked.at(-1)?.answer();
    expect([texts(grid)[0], grid.getModifiedRows()]).toEqual(['Part 0', []]);
  });

  test('rows that are added or removed while the source works on its answer stay so', () => {
    const { grid, asked } = served();
    grid.triggerSource('refresh');
    grid.addRow({ id: 'new', name: 'New' });
    grid.addRow({ id: 'other', name: 'Other' });
    // The list starts with other, new, 0, 1. Removing index 0 drops "other", and index 1 is then
    // record 0, so the list goes on with new, 1, 2. The answer still brings record 0 and knows
    // nothing of "new", and must undo neither change.
    for (const index of [0, 1]) grid.removeRow(index);
    asked.at(-1)?.answer();
    expect(texts(grid).slice(0, 3)).toEqual(['new', '1', '2']);
    // A question that is asked after the changes gets the last word, so record 0 is back and "new"
    // is gone.
    grid.triggerSource('refresh');
    asked.at(-1)?.answer();
    expect(texts(grid).slice(0, 2)).toEqual(['0', '1']);
  });

  test('an answer that was overtaken is dropped, and a handler can refuse a request', () => {
    const { grid, asked } = served();
    turn(grid, 'next');
    turn(grid, 'last');
    // The later question, for the last page, is answered first. The answer for page 2 then comes
    // too late and must not replace the rows from 40 on.
    asked[2]?.answer();
    asked[1]?.answer();
    expect(texts(grid)[0]).toBe('40');
    grid.element.on('beforepaging', () => false);
    grid.triggerSource('sorted');
    expect(asked).toHaveLength(3);
  });
});

describe('clicks', () => {
  test('a cell raises one row event; only a link keeps its default, and a disabled one does nothing', () => {
    const click = vi.fn();
    const link = {
      id: 'name',
      field: 'name',
      formatter: formatters.Hyperlink,
      click,
      disabled: (row: number) => row === 0,
    };
    const grid = makeGrid({ dataset: parts(2), columns: [{ id: 'id', field: 'id' }, link] });
    const clicks = heard(grid, 'click');
    // `dispatchEvent` returns false when a handler has prevented the default, so this tells
    // whether the browser would go on, for example to follow a link.
    const isAllowed = (target: JQuery) =>
      target[0]?.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }));
    expect([isAllowed(grid.cellNode(1, 0)), isAllowed(grid.cellNode(0, 1).find('a'))]).toEqual([
      false,
      false,
    ]);
    // A single call for two clicks: the disabled link must not let its click through as a click on
    // the row either.
    expect(clicks.mock.calls).toMatchObject([[{ row: 1, cell: 0, item: { id: 1 } }]]);
    expect(isAllowed(grid.cellNode(1, 1).find('a'))).toBe(true);
    expect(click.mock.calls.map(([, told]) => told)).toMatchObject([[{ row: 1, cell: 1, item: { id: 1 } }]]);
  });
});

test('a new row height reaches the classes, the menu and the page', () => {
  const grid = makeGrid({ dataset: parts(1), toolbar: { rowHeight: true } });
  const changed = heard(grid, 'rowheightchanged');
  expect([grid.rowHeight('short'), grid.rowHeight()]).toEqual(['short', 'short']);
  // The setting "short" goes by the name "small" in the classes and in the menu, so both have to
  // be translated, on the element as well as on the table.
  expect(grid.element.add(grid.table).filter('.small-rowheight')).toHaveLength(2);
  expect($('.is-checked > [data-option]').attr('data-option')).toBe('row-small');
  expect(changed.mock.calls).toEqual([[{ before: 'large', after: 'short' }]]);
});

test('a heading spans the columns of its group that are shown', () => {
  const columns = [...'abc'].map((id) => ({ id, name: id }));
  const grid = makeGrid({
    columns,
    columnGroups: [
      { name: 'AB', colspan: 2 },
      { name: 'C', colspan: 1 },
    ],
  });
  const spans = () =>
    grid.colGroups
      .not('.is-hidden')
      .get()
      .map((cell) => cell.getAttribute('colspan'));
  // Hides `c`, the only column under the second heading, so that heading has to go with it.
  grid.updateColumnGroup(2, false);
  expect(spans()).toEqual(['2']);
  // Column `a` goes from place 0 to 2, leaves the heading of its old place and joins that of the
  // new one. AB shrinks to 1 and C grows to 2.
  grid.updateGroupHeadersAfterColumnReorder(0, 2);
  grid.updateColumns(columns);
  expect(spans()).toEqual(['1', '2']);
});

test('the id of a grid comes from its setting, or from the page', () => {
  expect(makeGrid({ uniqueId: 'orders' }).uniqueId('-header-filter-0')).toBe('orders-header-filter-0');
  history.replaceState(null, '', '/app/list.php');
  // Without a setting, the id is put together from the last part of the path without its ending,
  // the id of the element and a digit.
  const grid = makeGrid({}, $('<div id="grid1">'));
  expect(grid.uniqueId('usersettings-columns')).toMatch(/^list-grid1-\dusersettings-columns$/);
});

test('an inline list writes its choice into the row, which is modified until the choice is taken back', () => {
  const options = ['North', 'A & B'].map((value) => ({ value }));
  const grid = makeGrid({
    dataset: [{ site: 'North' }],
    columns: [{ field: 'site', formatter: formatters.Dropdown, inlineEditor: true, options }],
    showDirty: true,
  });
  // Stands for a choice in the list: the value is set on the `select`, and the event that follows
  // a closed list makes the grid write it.
  const choose = (value: string) => grid.tableBody.find('select').val(value).trigger('listclosed');
  // The `&` has to come back as typed. An escaped form in the record would be a different value.
  choose('A & B');
  expect(grid.getModifiedRows(true)).toEqual([{ site: 'A & B' }]);
  choose('North');
  // Choosing the first value again leaves no trace: what counts is the difference from the
  // original, not the number of edits.
  expect(grid.getModifiedRows(true)).toEqual([]);
});

test('a button in a read-only column answers on its edge, on its words and to Enter', () => {
  const click = vi.fn();
  const column = { id: 'name', field: 'name', formatter: formatters.Button, readonly: true, click };
  const grid = makeGrid({ columns: [column], dataset: parts(1) });
  const button = grid.cellNode(0, 0).find('button');
  // The click lands on the button itself, then on the `span` inside it, and Enter is pressed on
  // the cell around it. Each has to call the handler once, three calls in all.
  button[0]?.click();
  button.find('span')[0]?.click();
  grid.cellNode(0, 0).trigger($.Event('keydown', { key: 'Enter' }));
  expect(click).toHaveBeenCalledTimes(3);
});

test('a pager that hides on one page stays where nobody knows the end', () => {
  const source: Source = (request, respond) => respond(parts(2), { ...request, total: 2 });
  const grid = makeGrid({ source, paging: true, pagesize: 2, indeterminate: true, hidePagerOnOnePage: true });
  vi.runOnlyPendingTimers();
  // Two records at two to a page look like a single page, which would hide the pager. With
  // `indeterminate` the end is not known, so the button for the next page has to stay.
  expect(grid.pagerAPI?.pagerBar.find('.pager-next').is('.hidden')).toBe(false);
});
