/*
 * Checks what needs real layout: heights and widths, scrolling, panes that stay level, focus and
 * menus. A test gives the grid a host of known size, often from `box`, acts on it through its
 * methods or through real keys and clicks, and then reads rectangles, scroll positions or the
 * focused element. Where the grid answers a scroll, a resize or a key later than the call, the
 * expectation is polled, and a plain read before that would see the old state.
 */
import $ from 'jquery';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import '../css/index.css';
import { type Column, Datagrid } from './Datagrid';
import { editors } from './editors';
import { formatters } from './formatters';
import { heard, makeGrid, parts, partsTree, texts } from './testing/grids';

const box = (style: string) => $(`<div style="${style}">`);
/**
 * Reads the widths as they are set on the `col` elements, not as measured, so percentages come
 * back as such. Columns frozen to the left are not among them: the case below that freezes `b`
 * expects only the two others.
 */
const widths = (grid: Datagrid) =>
  grid.bodyColGroup
    .children()
    .get()
    .map((col) => col.style.width);
const focused = () => document.activeElement?.textContent;

test('a virtual grid draws the rows in sight where they belong, in all panes', async () => {
  // The last 200 records are filtered out, so the rows to scroll through are 1,000 * 50 = 50,000
  // pixels high, not 60,000.
  const dataset = parts(1200).map((row, index) => ({ ...row, _isFilteredOut: index >= 1000 }));
  const grid = makeGrid(
    { dataset, virtualized: true, frozenColumns: { left: ['id'] } },
    box('height: 540px'),
  );
  grid.bodyWrapperCenter.scrollTop(5000);
  await expect.poll(() => [texts(grid)[0], texts(grid).at(-1)]).toEqual(['91', '118']);
  // Two spacers stand for the rows that are not drawn. Rows 0 to 90 take 91 * 50 = 4,550 pixels
  // above, rows 119 to 999 take 881 * 50 = 44,050 below, and the 28 drawn rows fill the remaining
  // 1,400.
  expect(
    grid.tableBody
      .children('[aria-hidden]')
      .get()
      .map((spacer) => spacer.offsetHeight),
  ).toEqual([4550, 44050]);
  const row = grid.dataRowNode(100);
  const [left, center] = row.get().map((node) => node.getBoundingClientRect().top);
  // Row 100 starts at 100 * 50 = 5,000 pixels, exactly where the pane is scrolled to, so its top
  // has to meet the lower edge of the header in both panes.
  expect([left, center]).toEqual(Array(2).fill(grid.headerRow[0]?.getBoundingClientRect().bottom));
  grid.bodyWrapperCenter.scrollTop(4900);
  await expect.poll(() => texts(grid, 1).slice(0, 3)).toEqual(['Part 89', 'Part 90', 'Part 91']);
  // A row that is in the drawn range before and after a scroll keeps its element. Drawing it anew
  // would lose focus and any state its content holds.
  expect(grid.dataRowNode(100)[0]).toBe(row[0]);
});

test.each([
  ['large', 50],
  ['medium', 40],
  ['small', 30],
  ['extra-small', 27],
] as const)('%s rows are %i pixels high, whatever they hold', (rowHeight, height) => {
  // These formatters put controls and frames into the cells, whose own size must not stretch the
  // row beyond the height of its setting.
  const { Tag, Badge, Button, Checkbox, Expander, Colorpicker, Favorite, RowReorder } = formatters;
  const columns = [Tag, Badge, Button, Checkbox, Expander, Colorpicker, Favorite, RowReorder].map(
    (formatter) => ({
      field: 'name',
      formatter,
      showEmpty: true,
    }),
  );
  expect(makeGrid({ dataset: parts(1), columns, rowHeight }).dataRowNode(0)[0]?.offsetHeight).toBe(height);
});

test.each<[Column[], string | null, string[], frozen?: string[]]>([
  [[{ width: '25%' }, { field: 'name', maxWidth: 200 }, { id: 'expander' }], null, ['25%', '200px', '55px']],
  [[{ width: 500 }, { width: 100 }], 'last', ['500px', '200px']],
  [[{ id: 'a', width: 100 }, { width: 100 }], 'a', ['99%', '100px']],
  [[{ id: 'a', width: 100 }, { width: 900 }], 'a', ['100px', '900px']],
  [[{ id: 'a', width: 100 }, { id: 'b', width: 400 }, { width: 400 }], 'a', ['100px', '400px'], ['b']],
])('the widths of %j, stretching %s', (columns, stretchColumn, expected, left = []) => {
  // Stretching takes only room that is left. In 800 pixels, 500 + 100 leave 200 for the last
  // column. With 100 + 900 there is none, so `a` keeps its 100 pixels. The frozen `b` counts too:
  // 100 + 400 + 400 is more than 800, although the two columns beside it would fit. In the first
  // case nothing stretches, and the long text is held at its `maxWidth`.
  const grid = makeGrid(
    { dataset: [{ name: 'long '.repeat(20) }], columns, stretchColumn, frozenColumns: { left } },
    box('width: 800px'),
  );
  expect(widths(grid)).toEqual(expected);
});

test('the stretching column follows the width of the page', async () => {
  const host = box('width: 800px');
  const columns = [{ id: 'a', width: 100 }, { width: 400 }];
  const grid = makeGrid({ dataset: parts(1), columns, stretchColumn: 'a' }, host);
  host.width(300);
  // At 300 pixels the host is narrower than the 100 + 400 that the columns ask for, so `a` has to
  // fall back from its stretched width to its own. `triggerHandler` runs the jQuery handlers on
  // the body without a browser event.
  $('body').triggerHandler('resize');
  await expect.poll(() => widths(grid)).toEqual(['100px', '400px']);
});

test.each([
  [100, { left: ['id'] }],
  [80, { left: ['id'], right: ['price'] }],
])('on a phone, frozen columns leave more than %i pixels for the others', async (room, frozenColumns) => {
  // On a screen 390 pixels wide, one frozen column of 380 would leave next to nothing for the pane
  // in the middle, and two would leave nothing at all.
  await page.viewport(390, 700);
  // The viewport outlives the test, so it is set back even when an expectation fails. Later tests
  // would otherwise be laid out at phone width.
  onTestFinished(() => page.viewport(1200, 700));
  const columns = [{ id: 'id', width: 380 }, { field: 'name' }, { id: 'price', width: 380 }];
  const grid = makeGrid({ dataset: parts(1), columns, frozenColumns });
  await expect.poll(() => grid.bodyWrapperCenter.width()).toBeGreaterThan(room);
});

test('frozen columns show the last row as the others do, and have the only upright scroll bar', () => {
  const frozenColumns = { left: ['id'], right: ['price'] };
  const columns = ['id', 'name', 'price'].map((id) => ({ id, field: id, width: 200 }));
  const grid = makeGrid({ dataset: parts(30), columns, frozenColumns }, box('width: 500px; height: 300px'));
  // A position beyond the end is cut by the browser to the last one possible, so this scrolls to
  // the bottom.
  const [center, right] = [grid.bodyWrapperCenter.scrollTop(9999)[0], grid.bodyWrapperRight[0]];
  // Sent by hand because the browser sends its own scroll event only later, and the positions of
  // the side panes are read right below.
  center?.dispatchEvent(new Event('scroll'));
  const { top = 0 } = center?.getBoundingClientRect() ?? {};
  const bottoms = [...grid.dataRowNode(29)].map((row) => row.getBoundingClientRect().bottom - top);
  // `clientHeight` leaves out a level scroll bar. Row 29 therefore has to end just above that bar
  // in the middle pane, and at the same height in the two frozen panes, which may have no such
  // bar.
  expect(bottoms).toEqual(Array(3).fill(center?.clientHeight));
  // `clientWidth` leaves out an upright scroll bar. If the middle pane had one, its inner width
  // would end short of the place where the right pane starts.
  expect((center?.offsetLeft ?? 0) + (center?.clientWidth ?? 0)).toBe(right?.offsetLeft);
});

test('the wheel over a detail that lies across frozen columns scrolls the rows', async () => {
  const rowTemplate = '<div class="datagrid-row-detail-padding">Detail</div>';
  const grid = makeGrid(
    { dataset: parts(30), rowTemplate, frozenColumns: { left: ['id'] } },
    box('width: 500px; height: 300px'),
  );
  grid.toggleRowDetail(0);
  const detail = grid.tableBody.find('.is-expanded .datagrid-row-detail-padding')[0];
  // The detail gets its place across the panes through a style, so the wheel is turned only once
  // that has taken effect.
  await expect.poll(() => detail && getComputedStyle(detail).position).toBe('absolute');
  // A wheel event made by a script scrolls nothing by itself. The 40 pixels below can only come
  // from a handler that passes `deltaY` on to the rows.
  detail?.dispatchEvent(new WheelEvent('wheel', { deltaY: 40, cancelable: true }));
  expect(grid.bodyWrapperCenter.scrollTop()).toBe(40);
});

test('a column is as wide as its longest text on any page', () => {
  // The longest name is the last record, which comes into the page only with the second one. The
  // width has to allow for it while the first page is drawn.
  const dataset = [...parts(30), { name: 'Mechanical seal for the feed pump' }];
  const grid = makeGrid({ dataset, paging: true }, box('width: 100px'));
  const before = widths(grid);
  grid.render(undefined, { activePage: 2 });
  const text = grid.cellNode(30, 1).children()[0];
  // The widths must not jump when the page is turned, and a `scrollWidth` equal to `clientWidth`
  // means that the long text is not cut.
  expect([widths(grid), text?.scrollWidth]).toEqual([before, text?.clientWidth]);
});

test('a measured column has room for a button, a field or a frame around its text, and for its total', () => {
  const { Expander, Input, Spinbox, Dropdown, Badge } = formatters;
  const [field, inlineEditor] = ['price', true];
  // The host is only 100 pixels wide, so no column gets spare room that could hide a width
  // measured too small.
  const grid = makeGrid(
    {
      dataset: Array(40).fill({ price: 1234567.89 }),
      columns: [
        { field, formatter: Expander },
        { field, formatter: Input, inlineEditor },
        { field, formatter: Spinbox, inlineEditor },
        { field, formatter: Dropdown, inlineEditor, options: [{ value: 1234567.89, label: 'Ball bearing' }] },
        { field, formatter: Badge },
        { field, aggregator: 'sum' },
      ],
      summaryRow: true,
    },
    box('width: 100px'),
  );
  // Collects the elements whose content is wider than their box, that is, those that are cut. The
  // total, 40 * 1,234,567.89 = 49,382,715.6, has more digits before the point than any value above
  // it, so a width taken from the values alone could cut it.
  const cut = grid.tableBody
    .find('.datagrid-cell-wrapper, input, .dropdown > span, .badge')
    .get()
    .filter(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth);
  expect(cut).toEqual([]);
});

test('a badge is no wider than its cell', () => {
  const columns = [{ field: 'name', formatter: formatters.Badge, width: 60 }];
  const grid = makeGrid({ dataset: [{ name: '1234567.89' }], columns }, box('width: 60px'));
  const [cell] = grid.cellNode(0, 0);
  expect(cell?.querySelector('.badge')?.getBoundingClientRect().right).toBeLessThan(
    cell?.getBoundingClientRect().right ?? 0,
  );
});

test('the name of a group stays in sight when its grid is scrolled to the side', () => {
  const columns = [{ field: 'name' }, { width: 900 }];
  const grid = makeGrid({ dataset: parts(2), columns, groupable: { fields: ['name'] } }, box('width: 300px'));
  const [pane] = grid.bodyWrapperCenter.scrollLeft(500);
  // The grid is scrolled 500 pixels to the side, more than its own width of 300. A name that moved
  // along with its row would be out of sight to the left.
  const name = grid.tableBody.find('.datagrid-rowgroup-header span:contains("Part 1")')[0];
  expect(name?.getBoundingClientRect().left).toBeGreaterThan(pane?.getBoundingClientRect().left ?? 0);
});

test('a date fits into its filter where it fits into its column', () => {
  const columns = [{ id: 'due', field: 'due', filterType: 'date', width: 140 }];
  const grid = makeGrid({ dataset: [], columns, filterable: true }, box('width: 140px'));
  const [field] = grid.headerNodes().find<HTMLInputElement>('input').val('12/24/2024');
  // The text of an input does not wrap, so a date that is too wide shows up as a `scrollWidth`
  // above the `clientWidth`.
  expect(field?.scrollWidth).toBe(field?.clientWidth);
});

test('the keys bring the whole of a cell into sight', async () => {
  const columns = ['a', 'b', 'c', 'd', 'e'].map((id) => ({
    id,
    field: 'name',
    width: 130,
    editor: editors.Input,
  }));
  // With `a` frozen, at most 400 - 130 = 270 pixels are left for four columns of 130, so two whole
  // cells fit at a time and the moves below have to scroll.
  const settings = { dataset: parts(1), columns, editable: true, frozenColumns: { left: ['a'] } };
  const grid = makeGrid(settings, box('width: 400px'));
  const [pane] = grid.bodyWrapperCenter;
  grid.setActiveCell(0, 1);
  // Starting at `b`, the arrows go to `c` and `d` and back to `b`. After that, Tab leaves an
  // opened editor for the next cell, twice, and so reaches `d` again. None of the moves ends in
  // the frozen column, so every cell can be measured against the middle pane.
  for (const keys of [
    '{ArrowRight}',
    '{ArrowRight}',
    '{ArrowLeft}',
    '{ArrowLeft}',
    '{F2}{Tab}',
    '{F2}{Tab}',
  ]) {
    await userEvent.keyboard(keys);
    const { left = 0, right = 0 } = grid.activeCell.node?.[0]?.getBoundingClientRect() ?? {};
    const frame = pane?.getBoundingClientRect();
    expect([left >= (frame?.left ?? 0), right <= (frame?.right ?? 0)]).toEqual([true, true]);
  }
});

test('the keys move through the panes, the header and all virtual rows', async () => {
  const grid = makeGrid(
    { dataset: parts(500), virtualized: true, frozenColumns: { left: ['id'] } },
    box('height: 300px'),
  );
  await expect.poll(() => grid.tabStop.text()).toBe('0');
  grid.tabStop[0]?.focus();
  // Each step goes on from the last one. Two rows up from "Part 1" is the header, since row 0 lies
  // between. Ctrl+End goes to a row that a grid of 300 pixels has not drawn yet, so it must be
  // scrolled to and drawn before it can take the focus. The last step goes up to 498 and crosses
  // from the middle into the frozen pane.
  for (const [keys, text] of [
    ['{ArrowDown}{ArrowRight}', 'Part 1'],
    ['{ArrowUp}{ArrowUp}', 'name'],
    ['{ArrowLeft}{ArrowDown}', '0'],
    ['{Control>}{End}{/Control}', 'Part 499'],
    ['{ArrowUp}{Home}', '498'],
  ] as const) {
    await userEvent.keyboard(keys);
    expect(focused()).toBe(text);
  }
  // After all the moves across panes and header, a single cell may be reached with Tab. A leftover
  // one would give the grid a second stop.
  expect(grid.element.find('td[tabindex="0"], th[tabindex="0"]')).toHaveLength(1);
});

test('a virtual grid stays where it is scrolled to, also where its cells have the page laid out', async () => {
  const columns = [{ id: 'id', field: 'id', component: true }];
  // Measuring forces a layout in the middle of drawing. If the content is too short at that
  // moment, the browser cuts the scroll position, and the grid would jump away from its end.
  const onPostRenderCell = (content: HTMLElement) => void content.getBoundingClientRect();
  const grid = makeGrid(
    { dataset: parts(500), columns, virtualized: true, onPostRenderCell },
    box('height: 300px'),
  );
  const [pane] = grid.bodyWrapperCenter.get() as [HTMLElement];
  pane.scrollTop = pane.scrollHeight;
  // The browser cuts the wanted position to the last one possible, so the value that has to last
  // is read back, not assumed.
  const end = pane.scrollTop;
  await expect.poll(() => texts(grid).at(-1)).toBe('499');
  expect(pane.scrollTop).toBe(end);
});

test.each([
  ['has scrolled on stays there', 500, true],
  ['has not keeps the row in view', 0, false],
])('who %s when a list refreshes itself', (_name, scrolled, stays) => {
  const dataset = parts(60);
  const grid = makeGrid({ dataset }, box('height: 140px'));
  grid.setActiveCell(1, 0);
  const pane = grid.bodyWrapperCenter.scrollTop(scrolled);
  // The new first record pushes record 1 from row 1 to row 2, and the focus has to follow the
  // record, not the row number. Row 2 lies 100 to 150 pixels down, out of full view in a box of
  // 140 pixels. So a grid still at the top scrolls to it, while one that was scrolled to 500 stays
  // there.
  grid.updateDataset([{ id: -1 }, ...dataset]);
  expect([focused(), pane.scrollTop() === scrolled]).toEqual(['1', stays]);
});

test('a cell that a page makes active is scrolled to, also after the one that was left behind has gone', () => {
  const dataset = parts(60);
  const grid = makeGrid({ dataset }, box('height: 140px'));
  grid.setActiveCell(1, 0);
  const pane = grid.bodyWrapperCenter.scrollTop(500);
  // Drops records 0 and 1 and with them the active cell. The next call must scroll up from 500 all
  // the same, even though the cell it leaves no longer exists.
  grid.updateDataset(dataset.slice(2));
  grid.setActiveCell(0, 0);
  expect(pane.scrollTop()).toBe(0);
});

test('a virtual grid goes to a new row, unless somebody is at work', async () => {
  const grid = makeGrid({ dataset: parts(500), virtualized: true }, box('height: 300px'));
  // A focused field outside the grid stands for somebody at work: the first new row must neither
  // scroll the grid nor take the focus away.
  const field = $('<input>').insertAfter(grid.element).trigger('focus');
  const told = heard(grid, 'addrow');
  grid.addRow({ id: 500 }, 'bottom');
  // Waits until the grid has announced the row. Checked earlier, scroll position and focus would
  // be unchanged simply because nothing had happened yet.
  await expect.poll(() => told.length).toBe(1);
  expect([grid.bodyWrapperCenter.scrollTop(), document.activeElement]).toEqual([0, field[0]]);
  // Nobody is at work once the field has lost the focus, so the second row is scrolled to and gets
  // it.
  field.trigger('blur');
  grid.addRow({ id: 501 }, 'bottom');
  await expect.poll(focused).toBe('501');
});

test('rows are as high in all panes as in the highest, also those that a parent has hidden', () => {
  const formatter: Column['formatter'] = (_row, _cell, value) =>
    `<div style="height: ${value === 'tall' ? 120 : 80}px"></div>`;
  const columns = [{ id: 'id' }, { field: 'name', formatter }];
  const frozenColumns = { left: ['id'] };
  const grid = makeGrid({
    dataset: partsTree(),
    treeGrid: true,
    columns,
    frozenColumns,
    fixedRowHeight: 'auto',
  });
  grid.toggleChildren(null, 4);
  // The frozen column has no field and so no tall content of its own. Its six rows reach 81
  // pixels, 80 of content and one more, only by taking the height of the rows beside them.
  expect(grid.tableBodyLeft.height()).toBe(6 * 81);
  // One changed cell has to bring its whole row to a new height, in the frozen pane too: 120 + 1 =
  // 121.
  grid.updateCellNode(0, 1, 'tall');
  const heights = grid
    .dataRowNode(0)
    .get()
    .map((node) => node.offsetHeight);
  expect(heights).toEqual([121, 121]);
});

test('a cell that opens when it is active keeps its row level in all panes, and closes again', () => {
  const columns = [
    { id: 'id', field: 'id' },
    { field: 'name', width: 90, expandOnActivate: true },
  ];
  // A name of 720 characters in a column of 90 pixels needs many lines once its cell opens, so an
  // open row is clearly higher than a closed one.
  const dataset = parts(2).map((row) => ({ ...row, name: 'A long name '.repeat(60) }));
  const grid = makeGrid({ dataset, columns, frozenColumns: { left: ['id'] } });
  const heights = (row: number) =>
    grid
      .dataRowNode(row)
      .get()
      .map((node) => node.offsetHeight);
  const [closed = 0] = heights(0);
  grid.setActiveCell(0, 1);
  const [open = 0, beside] = heights(0);
  // Making a cell of the next row active closes the first one, and both panes of row 0 must then
  // return to the closed height, not just the pane that holds the name.
  grid.setActiveCell(1, 1);
  expect([open > closed, beside, heights(0)]).toEqual([true, open, [closed, closed]]);
});

test('an icon stands for an image that fails to load', async () => {
  // The address holds data that is no picture, so loading fails without any request to a server.
  // The error comes after the drawing, hence the poll.
  const formatter = () => '<img class="datagrid-img" alt="" src="data:image/png;base64,AA">';
  const grid = makeGrid({ dataset: parts(1), columns: [{ formatter }] });
  await expect.poll(() => grid.tableBody.find('[href="#icon-insert-image"]').parent().width()).toBe(40);
});

test("a cell's button, a row and a header open their menus, and get the focus back", async () => {
  const menu = $('<ul id="part-menu" class="popupmenu"><li><a href="#">Reserve</a></li></ul>').appendTo(
    'body',
  );
  onTestFinished(() => void menu.remove());
  // One menu serves the button, the rows and the header. Which of the three handlers is called
  // shows from where it was opened.
  const [selected, menuSelected, headerMenuSelected] = [vi.fn(), vi.fn(), vi.fn()];
  const columns = [
    { field: 'id' },
    { field: 'name', formatter: formatters.Button, menuId: 'part-menu', selected },
  ];
  const grid = makeGrid({
    dataset: parts(2),
    columns,
    menuId: 'part-menu',
    menuSelected,
    headerMenuId: 'part-menu',
    headerMenuSelected,
  });
  for (const [cell, button, chosen] of [
    [grid.cellNode(1, 1), 'left', selected],
    [grid.cellNode(0, 0), 'right', menuSelected],
    [grid.headerNodes().last(), 'right', headerMenuSelected],
  ] as const) {
    // Clicks the button where the cell has one, and otherwise the cell itself.
    await userEvent.click((cell.find('button')[0] ?? cell[0]) as HTMLElement, { button });
    await expect.poll(focused).toBe('Reserve');
    await userEvent.keyboard('{Enter}');
    // The focus has to return to the cell, also where the menu was opened by the button inside it,
    // so that the arrow keys go on from there.
    await expect.poll(() => document.activeElement).toBe(cell[0]);
    expect(chosen).toHaveBeenCalledOnce();
  }

  // Who goes on in a field of the page types there.
  const field = $('<input>').prependTo('body');
  onTestFinished(() => void field.remove());
  await userEvent.click(grid.cellNode(0, 0)[0] as HTMLElement, { button: 'right' });
  await expect.poll(focused).toBe('Reserve');
  await new Promise((done) => setTimeout(done, 310)); // until a click elsewhere closes the menu
  await userEvent.click(field[0] as HTMLElement);
  // The click closes the menu, but here the focus must stay in the field. Handing it back to the
  // cell, as after a choice, would take the typing away from it.
  expect([$('.popupmenu.is-open').length, document.activeElement]).toEqual([0, field[0]]);
});

test('a grid that was built in a hidden tab has the widths of the page once that shows', async () => {
  const columns = [
    { id: 'a', width: 100 },
    { id: 'b', width: 100 },
  ];
  const host = $('<div>');
  const tab = $('<div class="tab-container" style="width: 900px">').append(
    $('<div style="width: 600px" hidden>').append(host),
  );
  tab.appendTo('body');
  // Inside a hidden element nothing has a width, so there is no host width to stretch by while the
  // grid is being built.
  const grid = new Datagrid(host, { columns, dataset: parts(1), stretchColumn: 'last' });
  onTestFinished(() => {
    grid.destroy();
    tab.remove();
  });
  // Only the attribute goes, and no resize is announced, so the grid has to notice by itself that
  // it can be seen. Then 600 - 100 - 100 = 400 pixels go to the last column.
  tab.children().removeAttr('hidden');
  await expect.poll(() => widths(grid)).toEqual(['100px', '400px']);
});
