/*
 * Drives grids in a real browser with pointer and key events, then checks the column order, the
 * row order, the widths and the heights that come out. A grid is built over four parts or a test's
 * own rows, a drag is sent to a handle, and the result is read back from the settings or from the
 * drawn cells. Some tests send the events of a drag one at a time, so that they can scroll the
 * grid or change its rows before the pointer is released. Results that may come a little later are
 * polled for.
 */
import $ from 'jquery';
import { expect, onTestFinished, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import type { Given } from '../../core/settings';
import '../../css/index.css';
import type { Datagrid, DatagridSettings } from '../Datagrid';
import { formatters } from '../formatters';
import { heard, makeGrid, parts, texts } from '../testing/grids';

/**
 * The settings are spread last, so a test can bring its own dataset. The fixed width of 302 pixels
 * is what the expected widths further down rest on.
 */
const sized = (settings: Given<DatagridSettings>): Datagrid =>
  makeGrid({ dataset: parts(4), ...settings }, $('<div style="width: 302px">'));
/**
 * B is hidden wherever it occurs, so a test with A, B and C also shows that a move or a resize
 * passes over a hidden column.
 */
const lettered = (letters: string) =>
  [...letters].map((id) => ({ id, name: id, width: 100, hidden: id === 'B' }));
/**
 * Reads the settings and not the headers, so the hidden B is part of the result.
 */
const order = (grid: Datagrid): string => grid.settings.columns.map(({ id }) => id).join('');
const withHandles = () => [
  { id: 'rowReorder', formatter: formatters.RowReorder },
  { id: 'id', field: 'id' },
];

/** Presses the middle of an element. The result sends the events that follow, at a share of the way. */
function press(element: JQuery, x: number, y: number, held: PointerEventInit = {}) {
  // The box is measured once, before the press. Later points are counted from where the element
  // stood at first, even when it has moved since. An element that is not found gives zeros, and
  // its press goes nowhere.
  const { left = 0, top = 0, width = 0, height = 0 } = element[0]?.getBoundingClientRect() ?? {};
  const send = (type: string, share: number): unknown => {
    const point = { clientX: left + width / 2 + x * share, clientY: top + height / 2 + y * share };
    // A share of 0 is the press itself and goes to the element. Other shares go to the body, as if
    // the pointer had left the handle, so only listeners that see events there notice them.
    const target = share ? document.body : element[0];
    return target?.dispatchEvent(new PointerEvent(type, { bubbles: true, ...point, ...held }));
  };
  send('pointerdown', 0);
  return send;
}
/**
 * Two moves are sent, at half the way and at the full way, and the release comes at the point of
 * the second. With x = -100 the pointer is at -50, then at -100.
 */
function drag(...way: Parameters<typeof press>): void {
  const send = press(...way);
  for (const share of [0.5, 1]) send('pointermove', share);
  send('pointerup', 1);
}

test('a column is dropped in the place of another, or moved by keys', async () => {
  const grid = sized({ columns: lettered('ABCD'), columnReorder: true });
  const events = heard(grid, 'columnchange');
  // Ten pixels leave the column in its own place, so no change may be reported. The click that
  // follows must still sort, which shows that a drag without effect does not swallow later clicks.
  drag(grid.headerNodes().last().children('.handle'), -10, 0);
  expect(events).toEqual([]);
  await userEvent.click(grid.headerNodes().last().children('.handle')[0] as Element);
  expect(grid.sortColumn.sortId).toBe('D');
  // One column width to the left, D takes the place of C: ABCD becomes ABDC. Four headers, with
  // the hidden one among them, mean that no dragged copy is left behind.
  drag(grid.headerNodes().last().children('.handle'), -100, 0);
  expect([order(grid), grid.headerNodes().length]).toEqual(['ABDC', 4]);
  grid.headerNodes().first().attr('tabindex', 0)[0]?.focus();
  // A first passes D, the next shown column, which gives BDAC, and then C, which gives BDCA. The
  // second press works only if the focus has gone along with the header.
  await userEvent.keyboard('{Alt>}{ArrowRight}{ArrowRight}{/Alt}');
  expect(order(grid)).toBe('BDCA');
});

// The last pair holds the widths of A and C, the shown neighbours. In flex mode C keeps its width
// unless Shift is held; in fit mode it gives up what A gains. No width goes below 40: a drag by
// 120 would leave C at -20, and one by -120 would leave A there.
test.each([
  ['flex', 40, false, [140, 100]],
  ['flex', 40, true, [140, 60]],
  ['fit', 40, false, [140, 60]],
  ['fit', 120, false, [220, 40]],
  ['flex', -120, false, [40, 100]],
] as const)('in %s mode a drag by %i (Shift: %s) gives %j', (resizeMode, by, shiftKey, widths) => {
  const grid = sized({ columns: lettered('ABCD'), resizeMode });
  grid.headerNodes()[0]?.dispatchEvent(new PointerEvent('pointerover', { bubbles: true }));
  drag(grid.resizeHandle, by, 0, { shiftKey });
  expect([0, 2].map((index) => grid.columnSettings(index).width)).toEqual(widths);
  expect(grid.columnNode(0)[0]?.style.width).toBe(`${widths[0]}px`);
});

test('a width may be a share of the grid, and one that is none or hardly another changes nothing', () => {
  const grid = sized({ columns: lettered('A') });
  // Half of 302 is 151. The 152 after it differs by a single pixel and 0 is no width, so both must
  // leave 151 standing.
  for (const width of ['50%', 152, 0]) grid.setColumnWidth('A', width, true);
  expect(grid.columnNode(0)[0]?.style.width).toBe('151px');
});

test('the chooser hides a column that may be hidden, and finds columns by name', async () => {
  const grid = sized({
    columns: [
      { id: 'id', name: 'Number' },
      { id: 'name', name: 'Part & kind', hideable: true },
    ],
  });
  grid.personalizeColumns();
  const dialog = $('.datagrid-columns-dialog');
  await expect.poll(() => dialog.find(':focus').length).toBe(1);
  // The first column is not marked hideable, so this click must change nothing.
  dialog.find('li')[0]?.click();
  // A click on the text of a label makes the browser click its checkbox too. The column must still
  // change only once, since a second change would show it again.
  await userEvent.click(dialog.find('li .label-text')[1] as Element);
  expect(grid.visibleColumns()).toMatchObject([{ id: 'id' }]);
  // The search has to match the readable name with its plain ampersand. The item that it draws
  // again must be unchecked, because the column was hidden before the search.
  dialog.find('.searchfield').val('& k').trigger('input');
  expect([dialog.find('li').text(), dialog.find('li input').prop('checked')]).toEqual(['Part & kind', false]);
  dialog.find('li')[0]?.focus();
  // The space brings the column back and Escape closes the dialog, whose removal is polled for.
  await userEvent.keyboard(' {Escape}');
  expect(grid.visibleColumns()).toHaveLength(2);
  await expect.poll(() => $('.datagrid-columns-dialog').length).toBe(0);
});

test('a row with a handle is as high in all panes where the text is larger', () => {
  $('html').css('font-size', '125%');
  // The font size belongs to the page and outlives the grid, so it has to be reset even when the
  // test fails.
  onTestFinished(() => void $('html').css('font-size', ''));
  const grid = sized({ columns: withHandles(), rowReorder: true, frozenColumns: { left: ['rowReorder'] } });
  expect([...grid.dataRowNode(0)].map((row) => row.offsetHeight)).toEqual([50, 50]);
});

test('a row is dragged with its detail, or moved by keys', async () => {
  const grid = sized({ columns: withHandles(), rowReorder: true, rowTemplate: '{{name}}' });
  const events = heard(grid, 'rowreorder');
  // Row 0 lands at index 2, which gives 1, 2, 0, 3. The keys then take it up twice and down once:
  // 0, 1, 2, 3 becomes 1, 0, 2, 3.
  drag(grid.dataRowNode(0).find('.datagrid-reorder-icon'), 0, 115);
  expect(events).toMatchObject([['rowreorder', { startIndex: 0, endIndex: 2 }]]);
  grid.setActiveCell(2, 1);
  await userEvent.keyboard('{Alt>}{ArrowUp}{ArrowUp}{ArrowDown}{/Alt}');
  expect(grid.settings.dataset.map(({ id }) => id)).toEqual([1, 0, 2, 3]);
  // The node after each row must be the detail of that same row, and a single tab stop must
  // remain, on the focused element.
  expect(grid.drawn.map(({ nodes }) => $(nodes).next().text())).toEqual(
    texts(grid, 1).map((id) => `Part ${id}`),
  );
  expect(grid.element.find('[tabindex="0"]').get()).toEqual([document.activeElement]);
});

test('in a virtual grid that scrolls meanwhile, the row that moves is the dragged one', async () => {
  const settings = { dataset: parts(60), columns: withHandles(), rowReorder: true, virtualized: true };
  const grid = makeGrid(settings, $('<div style="height: 300px">'));
  const send = press(grid.dataRowNode(0).find('.datagrid-reorder-icon'), 0, 100);
  send('pointermove', 1);
  grid.bodyWrapperCenter.scrollTop(600);
  // The frames give the grid time to draw other rows after the scroll, so the pressed row may no
  // longer be drawn when the drag goes on.
  for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
  send('pointermove', 0.9);
  send('pointerup', 1);
  expect(grid.settings.dataset.slice(0, 2)).toMatchObject([{ id: 1 }, { id: 2 }]);
});

test('a dragged row is whole in all panes, and every row keeps its detail when it is dropped where it was', async () => {
  const grid = sized({
    columns: withHandles(),
    rowReorder: true,
    rowTemplate: '{{name}}',
    frozenColumns: { left: ['id'] },
  });
  const send = press(grid.dataRowNode(1).find('.datagrid-reorder-icon'), 0, 10);
  // The points lie 10 and 70 pixels below the start, and the row already shows past its neighbour
  // before the release. The share of -4 then takes it 40 pixels above the start, and it ends in
  // its old place.
  for (const share of [1, 7]) send('pointermove', share);
  expect(texts(grid, 1).join('')).toBe('0213');
  send('pointermove', -4);
  send('pointerup', -4);
  await expect
    .poll(() => grid.drawn.map(({ nodes }) => $(nodes).next('.datagrid-expandable-row').text()))
    .toEqual(['Part 0', 'Part 1', 'Part 2', 'Part 3']);
  expect(texts(grid, 1).join('')).toBe('0123');
});

const NEW = { id: 'n', name: 'New', site: 0 };
test.each<[string, Given<DatagridSettings>, (grid: Datagrid) => unknown, number, string]>([
  ['the page adds a row', {}, (grid) => grid.addRow(NEW), 90, 'n0213'],
  ['it is dropped where it was', {}, (grid) => grid.addRow(NEW), 4, 'n0123'],
  ['the page sends its rows anew', {}, (grid) => grid.loadData([NEW, ...parts(4)]), 90, 'n0213'],
  ['the row is removed', {}, (grid) => grid.removeRow(1), 90, '023'],
  ['it lies in a group', { groupable: { fields: ['site'] } }, (grid) => grid.addRow(NEW), 60, 'n0213'],
])('the dragged row moves and no other when %s', async (_name, settings, act, by, expected) => {
  const dataset = parts(4).map((row) => ({ ...row, site: 0 }));
  const grid = sized({ dataset, columns: withHandles(), rowReorder: true, ...settings });
  const send = press(grid.dataRowNode(1).find('.datagrid-reorder-icon'), 0, by);
  // The drag must be under way before the rows change. The row is then to be followed by what it
  // is, since a new row on top shifts its index from 1 to 2.
  send('pointermove', 0.5);
  act(grid);
  for (const type of ['pointermove', 'pointerup']) send(type, 1);
  await expect.poll(() => texts(grid, 1).join('')).toBe(expected);
  // The data must agree with the drawn cells, or the next drawing would undo the move.
  expect(grid.flatRows.map(({ id }) => id).join('')).toBe(expected);
});

test('a header that spans columns is reached from each of them, and moves and grows with them all', async () => {
  // The header of A covers A and C, so there are two headers over three columns.
  const columns = lettered('ACD').map((column, at) => ({ ...column, colspan: at ? undefined : 2 }));
  const grid = sized({ columns, columnReorder: true });
  grid.setActiveCell(0, 1);
  // The cell under C leads up to the shared header. Past D, both of its columns move together: ACD
  // becomes DAC.
  await userEvent.keyboard('{ArrowUp}{Alt>}{ArrowRight}{/Alt}');
  expect(order(grid)).toBe('DAC');
  await userEvent.keyboard('{Alt>}{Shift>}{ArrowRight}{/Shift}{/Alt}');
  grid.rerender();
  // The two columns of 100 have grown by 16 together, and the width must survive a new drawing.
  expect(grid.headerNodes()[1]?.offsetWidth).toBe(216);
  grid.setActiveCell(0, 0);
  await userEvent.keyboard('{ArrowUp}{Alt>}{ArrowRight}{/Alt}');
  // D has to land behind C, the last column under the other header, and not between A and C.
  expect(order(grid)).toBe('ACD');
});

// Rows 0 and 2 form the first group, 1 and 3 the second, so the start is 0213. The line counts
// handles, and groups have one too: 0 is the first group and 1 is row 0. A drop on itself still
// raises the event, while a refused drop raises none.
test.each([
  ['a row within its group', 1, 50, '2013', 1],
  ['a row on itself', 1, 10, '0213', 1],
  ['no row into another group', 1, 150, '0213', 0],
  ['a group over another', 0, 200, '1302', 1],
  ['no group on its own rows', 0, 100, '0213', 0],
])('among groups the user moves %s', (_name, line, by, expected, eventCount) => {
  const dataset = parts(4).map((row, index) => ({ ...row, site: index % 2 }));
  const grid = sized({ dataset, columns: withHandles(), rowReorder: true, groupable: { fields: ['site'] } });
  const events = heard(grid, 'rowreorder');
  drag(grid.tableBody.find('.datagrid-reorder-icon').eq(line), 0, by);
  expect([texts(grid, 1).join(''), events.length]).toEqual([expected, eventCount]);
  // Drawing from the dataset again must give the same order, so the move has to be in the data and
  // not only on the screen.
  grid.updated();
  expect(texts(grid, 1).join('')).toBe(expected);
});

test.each([true, false])(
  'a detail is as high in every pane (across all cells: %s)',
  async (expandRowAcrossAllCells) => {
    const grid = sized({
      rowTemplate: '<div style="height: 70px"></div>',
      frozenColumns: { left: ['id'], expandRowAcrossAllCells },
    });
    grid.toggleRowDetail(1);
    const [padding] = grid.tableBody.find('.is-expanded .datagrid-row-detail-padding');
    const tops = () =>
      grid
        .dataRowNode(2)
        .get()
        .map((row) => row.getBoundingClientRect().top);
    // Positions that are read while the detail still slides open would be passing ones.
    await expect
      .poll(() =>
        $(padding ?? [])
          .parent()
          .isAnimating(),
      )
      .toBe(false);
    const { bottom = 0, width } = padding?.getBoundingClientRect() ?? {};
    // Row 2 must start one pixel below the detail in both panes, whichever pane holds the content.
    expect(tops()).toEqual([bottom + 1, bottom + 1]);
    expect(width === 300).toBe(expandRowAcrossAllCells);
  },
);
