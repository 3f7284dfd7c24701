// The page's own fields in the cells of a grid: drawn by a formatter, or put in by a component.
import $ from 'jquery';
import { expect, test } from 'vitest';
import type { Given } from '../core/settings';
import type { Column, Datagrid, DatagridSettings } from './Datagrid';
import { editors } from './editors';
import { formatters } from './formatters';
import { makeGrid, parts } from './testing/grids';

/**
 * Checks that fields and buttons which a page puts into grid cells go on working as the user
 * expects: they can be ticked and typed into, keep their text while the grid changes, and do not
 * send a form by accident. gridWith builds five rows with the markup in the second column, either
 * returned by a formatter or appended to a component column after rendering. The tests then act on
 * cell (0, 1), through clicks or through the grid's methods, and look at the page again. The last
 * test builds its own grid, for a cell editor.
 */
function gridWith(kind: string, markup: string, settings: Given<DatagridSettings> = {}): Datagrid {
  const own: Column = {
    id: 'own',
    ...(kind === 'component' ? { component: true } : { formatter: () => markup }),
  };
  return makeGrid({
    columns: [{ id: 'id', field: 'id' }, own],
    dataset: parts(5),
    onPostRenderCell: (content) => void $(markup).appendTo(content),
    ...settings,
  });
}
const KINDS = ['component', 'formatter'];

test.each(
  KINDS.flatMap((kind) => [
    [kind, '<input type="checkbox">', 'input'],
    [kind, '<input type="radio" name="x">', 'input'],
    [kind, '<label><input type="checkbox"><b>Yes</b></label>', 'b'],
  ]),
)('a click ticks what a %s has drawn as %s, and selects its row', (kind, markup, target) => {
  // In the label case the browser answers the click on `b` with a second one on the checkbox. A
  // grid that toggled the row for both would end with nothing selected.
  const grid = gridWith(kind, markup, { selectable: 'multiple' });
  grid.cellNode(0, 1).find(target)[0]?.click();
  expect([grid.cellNode(0, 1).find('input').prop('checked'), grid.selectedRows()]).toMatchObject([
    true,
    [{ idx: 0 }],
  ]);
});

test.each([
  ['formatter', '<input>'],
  ['component', '<input class="colorpicker">'],
  ['component', '<p contenteditable="true" tabindex="0">'],
])('whoever clicks into what a %s has drawn as %s can type there', (kind, markup) => {
  const [own] = gridWith(kind, markup).cellNode(0, 1).find('input, p');
  // `click()` from a script does not move the focus as a mouse press does, so it is set by hand.
  // The test is whether the grid's answer to the click takes it away.
  own?.focus();
  own?.click();
  expect(document.activeElement).toBe(own);
});

const turn = (grid: Datagrid, way: string): void =>
  grid.pagerAPI?.pagerBar.find(`.pager-${way} button`)[0]?.click();

test.each<[string, (grid: Datagrid) => unknown]>([
  ['sorts', (grid) => grid.setSortColumn('id', true)],
  ['gets its rows anew', (grid) => grid.updateDataset(parts(5))],
  [
    'turns the page and back',
    (grid) => {
      // With two of five rows to a page, "next" takes the first row out of view and "prev" brings
      // it back.
      for (const way of ['next', 'prev']) turn(grid, way);
    },
  ],
  [
    'searches and clears',
    (grid) => {
      for (const word of ['3', '']) grid.keywordSearch(word);
    },
  ],
  [
    'filters and clears',
    (grid) => {
      grid.applyFilter([{ columnId: 'id', operator: 'equals', value: '3' }]);
      grid.clearFilter();
    },
  ],
  ['gets another value of the row', (grid) => grid.updateRow(0, { name: 'new' })],
  ['marks the row as being saved', (grid) => grid.rowStatus(0, 'in-progress', 'Saving')],
])('what was typed is still there when the grid %s', (_name, act) => {
  for (const kind of KINDS) {
    const grid = gridWith(kind, '<input>', { paging: true, pagesize: 2 });
    // Looked up anew each time, since the grid may replace the cell. An input held from before
    // would keep its text even when gone from the page.
    const field = () => grid.cellNode(0, 1).find('input');
    // `val` fires no event, so "input" is sent along, as typing would do.
    field().val('typed').trigger('input');
    act(grid);
    expect(field().val(), kind).toBe('typed');
  }
});

// A button without a type submits its form by HTML's default, which the grid prevents. One that
// says `submit` means it, and is let through.
test.each([
  ['<button>', true],
  ['<button type="submit">', false],
])('%s in a cell keeps the form around the grid from being sent: %s', (markup, isPrevented) => {
  const [button] = gridWith('component', markup).cellNode(0, 1).find('button');
  // Without `cancelable`, preventDefault has no effect and `defaultPrevented` would stay false in
  // both cases.
  const click = new MouseEvent('click', { bubbles: true, cancelable: true });
  button?.dispatchEvent(click);
  expect(click.defaultPrevented).toBe(isPrevented);
});

test('an editor stays open through new rows, also where something in its cell was pressed before', () => {
  const name: Column = { id: 'name', field: 'name', editor: editors.Input, formatter: formatters.Expander };
  const grid = makeGrid({ columns: [name], dataset: parts(2), editable: true, rowTemplate: 'x' });
  grid.cellNode(0, 0).find('button')[0]?.focus();
  grid.makeCellEditable(0, 0);
  const input = grid.editor?.input.val('half a na');
  grid.updateDataset(parts(2));
  // The text alone could have been copied into a new input, so the cell must also hold the very
  // same element. If there was no editor, the selector "none" matches nothing and the count is 0.
  expect([grid.editor?.input.val(), grid.cellNode(0, 0).has(input?.[0] ?? 'none').length]).toEqual([
    'half a na',
    1,
  ]);
});
