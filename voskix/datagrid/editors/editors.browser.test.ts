/*
 * Presses keys and clicks in real grids inside a browser, then checks what has reached the
 * records, where the focus is and whether an edit is still open. Most tests get their grid from
 * `gridOf`, which makes the first cell active so that typing can start at once; the others build
 * one with `makeGrid` or `editable` when they need columns or rows of their own. Results are read
 * from the row objects, from the drawn text or from `document.activeElement`, and polled where a
 * timer, a promise or a scroll has to finish first. The stylesheet is loaded because several tests
 * measure widths and heights.
 */
import $ from 'jquery';
import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import '../../css/index.css';
import { SAMPLE_DATA } from '../../examples/Example';
import '../../page/listeners';
import type { Column } from '../Datagrid';
import { editors } from '../editors';
import { formatters } from '../formatters';
import { editable } from '../testing/edits';
import { makeGrid, parts, texts } from '../testing/grids';
import { sampleColumn, sampleRows } from './examples/samples';

/**
 * Ties the tables of cases to the registry of editors, so that a case naming an editor that is not
 * there fails to compile.
 */
type Name = keyof typeof editors;
/**
 * Returns a function, since `expect.poll` has to ask again until the focus arrives. `closest`
 * begins with the element itself, so focus on a popup counts as well as focus inside it.
 */
const isFocusIn = (selector: string) => () => Boolean(document.activeElement?.closest(selector));

/**
 * The settings are spread last and may replace the columns or the rows. The returned `dataset` and
 * `field` still belong to the sample, so a test that passes its own rows must read `grid.flatRows`
 * or the drawn text instead. Without names `field` is an empty string.
 */
function gridOf(names: Name[], settings = {}) {
  const dataset = sampleRows(SAMPLE_DATA);
  const columns = names.map((name) => sampleColumn(name, SAMPLE_DATA));
  const grid = makeGrid({ columns, dataset, editable: true, ...settings });
  grid.setActiveCell(0, 0);
  return { grid, dataset, field: columns[0]?.field ?? '' };
}

// An open text area makes its row taller, and the commit shrinks it again, so that whatever lies
// below the grid can move up between press and release. A browser sends a click to a button only
// if both happen on it, so a layout that changes too early would lose the click.
test('a click that ends the edit of a text area reaches what it was meant for', async () => {
  const { grid, dataset } = gridOf(['Textarea', 'Input']);
  const clicked: string[] = [];
  const button = $('<button type="button">Save</button>').insertAfter(grid.element);
  button.on('click', () => void clicked.push('save'));
  // Enter starts a new line in a text area and does not commit, so these keys leave an edit of
  // five lines open.
  const type = async () => {
    await userEvent.click(grid.cellNode(0, 0)[0] as HTMLElement);
    await userEvent.keyboard('1{Enter}2{Enter}3{Enter}4{Enter}5');
  };
  await type();
  await userEvent.click(button[0] as HTMLElement);
  await type();
  await userEvent.click(grid.cellNode(1, 1)[0] as HTMLElement);
  expect(clicked).toEqual(['save']);
  expect(grid.edit).toMatchObject({ item: dataset[1], cell: 1 });
  button.remove();
});

// The first field fires its `change` just as the click moves the focus to the second. The grid is
// drawn anew at that moment and must neither take the focus nor open an edit, or the second "a"
// would not reach its field.
test('what is typed in the next field beside a grid stays there, though the last entry has the grid drawn anew', async () => {
  const { grid } = gridOf(['Input']);
  const form = $('<form><button type="button">New</button><input><input></form>').insertAfter(grid.element);
  // Copies give the grid new row objects, so nothing it remembers about the old ones matches by
  // identity.
  form.on('change', () => grid.updateDataset(grid.flatRows.map((row) => ({ ...row }))));
  const [first, second] = form.children('input').get();
  await userEvent.click(form.children()[0] as HTMLElement);
  for (const field of [first, second]) {
    await userEvent.click(field as HTMLElement);
    await userEvent.keyboard('a');
  }
  expect([first?.value, second?.value, grid.edit]).toEqual(['a', 'a', undefined]);
  form.remove();
});

/** A step is keys to press, or in brackets where the focus must have arrived. */
test.each<[Name, steps: string[], stored: unknown, activeRow: number]>([
  ['Input', ['New text{Enter}'], 'New text', 1],
  ['Input', ['{F2}{End}s{Escape}'], 'Replace shaft seal', 0],
  ['Textarea', ['{Enter}a{Enter}b{Control>}{Enter}{/Control}'], 'a\nb', 1],
  ['Spinbox', ['{Enter}{ArrowUp}{Enter}'], 3, 1],
  ['Spinbox', ['7{Escape}'], 2, 0],
  ['Checkbox', [' '], true, 0],
  ['Favorite', [' '], false, 0],
  ['Favorite', ['{Enter}'], true, 0],
  ['Dropdown', ['{Enter}{Enter}{ArrowDown}{Enter}'], 2, 0],
  ['Dropdown', ['{Alt>}{ArrowDown}{/Alt}{ArrowDown}{Tab}'], 2, 0],
  ['Dropdown', ['f', '(.dropdown-list)', '{Enter}'], 3, 0],
  ['Dropdown', ['fi{Enter}'], 3, 0],
  ['MultiSelect', ['{Enter}{Enter}{End}{Enter}{Escape}'], [1, 2, 3], 0],
  ['Date', ['4/2/2026{Enter}'], '2026-04-02', 1],
  ['Date', ['{Alt>}{ArrowDown}{/Alt}', '(.monthview-popup)', '{ArrowRight}{Enter}'], '2026-03-11', 0],
  ['Date', ['{Alt>}{ArrowDown}{/Alt}', '(.monthview-popup)', '{Enter}'], '2026-03-10', 0],
  ['Time', ['{Enter}{ArrowDown}', '(.timepicker-popup)', '{Escape}'], '8:30', 0],
  ['Time', ['9:45 PM{Enter}'], '21:45', 1],
  ['Autocomplete', ['M', '(.autocomplete.is-open)', '{ArrowDown}{Enter}{Enter}'], 'Main depot', 1],
  ['Colorpicker', ['{Enter}', '(#colorpicker-menu)', '{ArrowRight}{Enter}'], '#2876A8', 0],
  ['Fileupload', ['{Delete}'], '', 0],
  ['Editor', ['{Enter} Fixed.{Control>}{Enter}{/Control}'], '<p>Seal was <b>worn</b>. Fixed.</p>', 1],
  ['Lookup', ['P-9{Enter}'], 'P-9', 1],
])('%s is edited by the keys %j', async (name, steps, stored, activeRow) => {
  // The last value of a case is the row whose cell has the focus in the end. Enter in a text or
  // number field goes on to the row below, while Escape or a choice from a popup stays. The
  // spinbox shows both: from 2, an arrow up and Enter store 3 and end in row 1, whereas "7" and
  // Escape keep 2 and row 0.
  const { grid, dataset, field } = gridOf([name]);
  // Some cells may show a field of their own with no edit open, so the count before is compared
  // with the count after. A higher one would mean that an editor has left its field behind.
  const fields = grid.cellNode(0, 0).find('input').length;
  // A step in brackets loses them and is awaited as a selector: "(.dropdown-list)" waits for focus
  // in `.dropdown-list`. Keys sent before a popup has the focus would go to the field behind it.
  for (const step of steps)
    if (step.startsWith('(')) await expect.poll(isFocusIn(step.slice(1, -1))).toBe(true);
    else await userEvent.keyboard(step);
  // The date and time editors commit from a timer after their popup has closed, so the editor may
  // still be there when the last key returns.
  await expect.poll(() => grid.editor).toBeNull();
  expect(dataset[0]?.[field]).toEqual(stored);
  expect(grid.cellNode(0, 0).find('input')).toHaveLength(fields);
  await expect.poll(() => document.activeElement).toBe(grid.cellNode(activeRow, 0)[0]);
});

// With one row to a page, Enter after "a" has no row to go to, and "b" must not overwrite the
// entry just made. F2, or leaving the cell by Tab and coming back, shows that the user wants this
// row again.
test('what is typed on below the last row of a page leaves that row as it is, until its user means it', async () => {
  const { dataset } = gridOf(['Input'], { paging: true, pagesize: 1 });
  await userEvent.keyboard('a{Enter}b{Enter}');
  expect(dataset[0]?.work).toBe('a');
  await userEvent.keyboard('{F2}c{Enter}');
  expect(dataset[0]?.work).toBe('c');
  await userEvent.keyboard('{Tab}{Shift>}{Tab}{/Shift}d{Enter}');
  expect(dataset[0]?.work).toBe('d');
  // Takes the focus away without a key or a click, so that the return by Tab is tried from outside
  // the grid too.
  (document.activeElement as HTMLElement).blur();
  await userEvent.keyboard('{Tab}{Shift>}{Tab}{/Shift}e{Enter}');
  expect(dataset[0]?.work).toBe('e');
});

// The entry turns "d" into "a", which an ascending sort would put first. The row stays last while
// the user is still typing, and "x", "y" and "z" end up in no record.
test('what is typed on below the last row goes nowhere, also where its entry has moved that up', async () => {
  const { grid } = gridOf(['Input'], { dataset: [{ work: 'b' }, { work: 'c' }, { work: 'd' }] });
  grid.setSortColumn('work', true);
  grid.element.on('cellchange', () => grid.loadData([...grid.flatRows]));
  grid.setActiveCell(2, 0);
  await userEvent.keyboard('a{Enter}x{Enter}y{Enter}z{Enter}');
  expect(texts(grid)).toEqual(['b', 'c', 'a']);
});

// Sorting at once would move rows under somebody who is typing line by line, and the next entry
// would hit the wrong record. So "z", "a" and "m" stay as typed, even though the data is loaded
// again after each entry.
test('the rows of a sorted table keep their places from an entry until its user has left the grid', async () => {
  const { grid } = gridOf(['Input'], { dataset: [{ work: 'b' }, { work: 'c' }, { work: 'd' }] });
  const draw = () => grid.loadData(grid.flatRows.map((row) => ({ ...row })));
  const after = $('<button>Save</button>').insertAfter(grid.element);
  grid.setSortColumn('work', true);
  grid.element.on('cellchange', draw);
  grid.setActiveCell(0, 0);
  await userEvent.keyboard('z{Enter}a{Enter}m{Enter}');
  expect(texts(grid)).toEqual(['z', 'a', 'm']);
  // Leaving the grid is what releases the order. The next load sorts the rows, although a cell has
  // been made active again by then.
  await userEvent.click(after[0] as HTMLElement);
  grid.setActiveCell(1, 0);
  draw();
  expect(texts(grid)).toEqual(['a', 'm', 'z']);
});

// The Enter after "b" finds no further record. Once the page has added one, the next Enter must
// lead into it, so that "c" does not replace "b".
test('Enter goes on from the last record to one that the page has added since', async () => {
  const { grid } = gridOf(['Input'], { dataset: [{ work: '' }, { work: '' }] });
  await userEvent.keyboard('a{Enter}b{Enter}');
  grid.addRow({ work: '' }, 'bottom');
  await userEvent.keyboard('{Enter}c{Enter}');
  expect(grid.flatRows.map(({ work }) => work)).toEqual(['a', 'b', 'c']);
});

test('what is typed line by line goes into the records also where the page itself leads on to the next one', async () => {
  const { grid } = gridOf(['Input'], { dataset: [{ work: '' }, { work: '' }] });
  // The page moves the active cell itself, and Enter moves it too. The two must not add up, or a
  // record would be skipped. A row is added only after the entry in row 1, so "c" fills row 2 and
  // "d" has no record left.
  grid.element.on('cellchange', (_event, { row }) => {
    if (row === 1) grid.addRow({ work: '' }, 'bottom');
    grid.setActiveCell(row + 1, 0);
  });
  await userEvent.keyboard('a{Enter}b{Enter}c{Enter}d{Enter}');
  expect(texts(grid)).toEqual(['a', 'b', 'c']);
});

test.each([
  ['first', 0, 'a{Shift>}{Enter}{/Shift}{Enter}b{Enter}', ['a', 'b', '']],
  ['last', 2, 'a{Enter}{Shift>}{Enter}{/Shift}b{Enter}', ['', 'b', 'a']],
])('from past the %s record Enter leads back', async (_name, row, keys, entries) => {
  // "b" lands in the middle record both times, beside the one that took "a" and not in it again:
  // from above the first row Enter leads down to row 1, and from below the last Shift and Enter
  // lead up to it.
  const { grid } = gridOf(['Input'], { dataset: [{ work: '' }, { work: '' }, { work: '' }] });
  grid.setActiveCell(row, 0);
  await userEvent.keyboard(keys);
  expect(texts(grid)).toEqual(entries);
});

test.each<[string, object, entries: string[]]>([
  ['with nothing below them', {}, ['a', 'b', 'c']],
  ['above the totals', { summaryRow: true }, ['a', 'b', 'c']],
  ['in groups', { groupable: { fields: ['order'], groupFooterRow: true } }, ['a', 'b', 'c']],
  ['of which only one is there', { dataset: [{ work: '' }] }, ['d']],
])('what is typed line by line goes into the records, each once, %s', async (_name, settings, entries) => {
  // Three records take "a", "b" and "c", and the fourth text is dropped, whether or not totals or
  // group footers follow the rows. Where there is a single record, it ends with "d", the last text
  // typed.
  const { grid } = gridOf(['Input'], settings);
  grid.setActiveCell(grid.cellNode(0, 0));
  await userEvent.keyboard('a{Enter}b{Enter}c{Enter}d{Enter}');
  expect(grid.flatRows.map(({ work }) => work)).toEqual(entries);
});

test.each<[Name[], keys: string, next: unknown]>([
  [['Dropdown', 'Spinbox'], '{Enter}{Enter}{ArrowDown}{Enter}{Tab}', [0, 1]],
  [['Checkbox', 'Spinbox'], ' {Tab}', [0, 1]],
  [['Fileupload', 'Spinbox'], '{Delete}{Tab}', [0, 1]],
  [['Spinbox', 'Dropdown'], '{ArrowRight}{Enter}{Enter}{ArrowDown}{Enter}{Tab}', [1, 0]],
  [['Spinbox', 'Checkbox'], '{ArrowRight} {Tab}', undefined],
  [['Checkbox', 'Spinbox'], ' {Tab}{Tab}', undefined],
])('in the columns %j, the keys %s lead to the next cell, or out of the grid', async (names, keys, next) => {
  const { grid } = gridOf(names);
  await userEvent.keyboard(keys);
  const { row, cell, node } = grid.activeCell;
  // The active cell counts only while it has the focus itself. `undefined` in the table therefore
  // stands for a focus that has left, whatever cell the grid still names.
  expect(node?.is(':focus') ? [row, cell] : undefined).toEqual(next);
});

test.each([
  ['a{Tab}{Tab}', 2],
  ['a{Tab}{Tab}{Shift>}{Tab}{Tab}{/Shift}', 0],
  ['a{Tab}{Tab}{Tab}', 'out'],
  ['a{Tab}{ArrowRight}{Tab}', 'out'],
  ['a{Enter}{Tab}', 'out'],
])('after an entry, Tab skips a cell in the same record: %s', async (keys, place) => {
  // Tab walks through the record of the last entry: from "a" to cell 1, then to cell 2, then out.
  // After Enter the active cell is in another record, so a single Tab leaves the grid.
  const { grid } = gridOf(['Input', 'Dropdown', 'Spinbox']);
  // The button is the next stop for Tab behind the grid, so focus on it proves that Tab has left.
  const after = $('<button>Save</button>').insertAfter(grid.element);
  await userEvent.keyboard(keys);
  const next = typeof place === 'number' ? grid.cellNode(0, place) : after;
  expect(next.is(':focus')).toBe(true);
});

test('Tab goes on also from a tick that locks its cell', async () => {
  const { grid } = gridOf(['Checkbox', 'Spinbox']);
  // The tick makes its own cell read-only at once. Tab must still start from there and reach cell
  // 1.
  grid.columnSettings(0).isEditable = (_row, _cell, value) => !value;
  await userEvent.keyboard(' {Tab}');
  expect(grid.cellNode(0, 1).is(':focus')).toBe(true);
});

test('after a tick that takes its record out of the grid, Tab leads to the one in its place', async () => {
  const { grid, dataset } = gridOf(['Checkbox']);
  const [first] = dataset;
  // The tick in row 1 removes that row, and the row below takes its place. The space after Tab
  // ticks and removes that one too, which leaves only the first record.
  grid.element.on('cellchange', (_event, { row }) => grid.removeRow(row));
  grid.setActiveCell(1, 0);
  await userEvent.keyboard(' {Tab} ');
  expect(grid.flatRows).toEqual([first]);
});

test.each(['medium', 'small', 'extra-small'])('a date is shown and edited whole in %s rows', (rowHeight) => {
  const { grid } = gridOf(['Date'], { rowHeight });
  // Forces the grid far below the width of its content, so that the date column gets no spare
  // room.
  grid.element.css('width', 50);
  const [place] = grid.cellNode(0, 0).find('.trigger');
  // A range measures the text itself, independent of the box that may cut it off.
  const text = new Range();
  text.selectNodeContents(place as HTMLElement);
  const { width } = text.getBoundingClientRect();
  // A text that lacks a fraction of a pixel is cut off too, which `scrollWidth` does not tell.
  expect(width).toBeLessThanOrEqual(place?.getBoundingClientRect().width ?? 0);
  grid.makeCellEditable(0, 0);
  expect(width).toBeLessThanOrEqual(grid.editor?.input[0]?.getBoundingClientRect().width ?? 0);
});

test('a number has room between its buttons in a narrow column', () => {
  const column = { width: 80, editor: editors.Spinbox };
  const grid = editable(column, [{ value: 125 }]);
  grid.element.width(80);
  grid.makeCellEditable(0, 0);
  const [cell, input] = [grid.cellNode(0, 0).children()[0], grid.editor?.input[0]];
  // Equal widths mean that nothing sticks out of the cell, so the buttons have not been pushed
  // past its edge.
  expect(cell?.scrollWidth).toBe(cell?.clientWidth);
  expect(input?.clientWidth).toBeGreaterThan(36);
});

test('in actionable mode Tab goes from editor to editor, over cells that take no typing, and out at the end', async () => {
  const { grid, dataset } = gridOf(['Input', 'Checkbox', 'Spinbox'], { actionableMode: true });
  const after = $('<button>Save</button>').insertAfter(grid.element);
  // "a" goes into row 0, and two Tabs pass the checkbox to reach the number, which takes 7. Tab
  // leads on to row 1 for "b", and Shift and Tab lead back, so that 8 replaces 7. Two Enters go
  // down the number column to row 2, leaving the 3 in row 1 alone, and Tab after 9 has no editor
  // left to go to.
  await userEvent.keyboard('a{Tab}{Tab}7{Tab}b{Shift>}{Tab}{/Shift}8{Enter}{Enter}9{Tab}');
  expect(dataset.map(({ work, count }) => [work, count])).toEqual([
    ['a', 8],
    ['b', 3],
    ['Grease bearing', 9],
  ]);
  expect(document.activeElement).toBe(after[0]);
});

test('while a column checks an entry, what is typed does not land in it, and the click before that opens its cell', async () => {
  // Holds the functions that settle the pending checks, so that the test decides when a check
  // ends.
  const answers: (() => void)[] = [];
  const rows = [{ value: 'a' }, { value: 'b' }];
  const grid = editable(
    { beforeCommitCellEdit: () => new Promise<boolean>((done) => answers.push(() => done(true))) },
    rows,
  );
  const typeIn = async (row: number, text: string) => {
    await userEvent.click(grid.cellNode(row, 0)[0] as HTMLElement);
    await userEvent.keyboard(text);
  };
  await typeIn(0, '1');
  await typeIn(1, '2');
  // Until now the click on row 1 has only asked for the commit of "1". The "2" typed meanwhile
  // must appear in neither cell; once the check passes, the clicked cell opens and takes the "3".
  answers[0]?.();
  await expect.poll(() => grid.edit?.item).toBe(rows[1]);
  await userEvent.keyboard('3');
  expect([rows[0]?.value, grid.editor?.input.val()]).toEqual(['1', '3']);
});

test('a click ticks a box, opens a text, and commits the cell before', async () => {
  const { grid, dataset } = gridOf(['Input', 'Checkbox']);
  const click = (target: JQuery) => userEvent.click(target[0] as HTMLElement);
  await click(grid.cellNode(0, 0));
  await userEvent.keyboard('a');
  await click(grid.cellNode(1, 0));
  await userEvent.keyboard('b');
  // A single click has to commit "b" in row 1 and tick the box in row 0, without leaving an editor
  // open.
  await click(grid.cellNode(0, 1).find('.datagrid-checkbox'));
  expect([texts(grid), dataset[0]?.billed, grid.editor]).toEqual([['a', 'b', 'Grease bearing'], true, null]);
});

test('a click opens its cell where the entry before has the row drawn anew, and a drag commits', async () => {
  const { grid, dataset, field } = gridOf(['Input', 'Autocomplete']);
  // Draws the row again in the middle of the click, which may replace the node that was pressed.
  // The edit must open in the cell that now stands there.
  grid.element.on('cellchange', (_event, { row }) => grid.updateRow(row, {}));
  // Looks the node up at each use, because a redraw can make an earlier one stale.
  const cell = (row: number, index: number) => grid.cellNode(row, index)[0] as HTMLElement;
  await userEvent.click(cell(0, 0));
  await userEvent.keyboard('a');
  await userEvent.click(cell(0, 1));
  expect([dataset[0]?.[field], grid.edit]).toMatchObject(['a', { item: dataset[0], cell: 1 }]);
  // A press that ends on another cell is no click on either, so it commits the open edit and opens
  // none.
  await userEvent.dragAndDrop(cell(1, 1), cell(2, 1));
  await expect.poll(() => grid.edit).toBeUndefined();
});

test('a click ticks a box also where the entry before has moved it and taken its message away', async () => {
  const columns = [
    { id: 'work', field: 'work', editor: editors.Input },
    sampleColumn('Checkbox', SAMPLE_DATA),
  ];
  const { grid } = gridOf([], { columns });
  grid.element.on('cellchange', () => grid.loadData(grid.flatRows.map((row) => ({ ...row }))));
  await userEvent.click(grid.cellNode(1, 0)[0] as HTMLElement);
  // Committing this text widens the first column and pushes the checkbox sideways between press
  // and release. The reload also removes the message shown beside it, so the tick cannot depend on
  // the node that was pressed.
  await userEvent.keyboard('A text that takes far more room than any other text in the table does');
  grid.showCellError(0, 1, 'Required', 'error');
  await userEvent.click(grid.cellNode(0, 1).find('.datagrid-checkbox')[0] as HTMLElement);
  // The reload has replaced the records by copies, so the tick is looked for in the grid's current
  // rows.
  expect(grid.flatRows[0]?.billed).toBe(true);
});

test.each([
  ['click', 'left'],
  ['contextmenu', 'right'],
] as const)(
  'who hears of a %s on another row finds the entry before in its record',
  async (event, button) => {
    const { grid, dataset, field } = gridOf(['Input']);
    const found: unknown[] = [];
    await userEvent.click(grid.cellNode(0, 0)[0] as HTMLElement);
    await userEvent.keyboard('a');
    // Attached only after the typing, so the first click is not recorded. The value is read while
    // the event runs, which shows that the commit comes before the page's listeners.
    grid.element.on(event, () => found.push(dataset[0]?.[field]));
    await userEvent.click(grid.cellNode(1, 0)[0] as HTMLElement, { button });
    expect(found).toEqual(['a']);
  },
);

test('the Down key opens a lookup’s dialog, whose choice goes into the cell', async () => {
  const { grid, dataset } = gridOf(['Lookup']);
  await userEvent.keyboard('{Enter}{ArrowDown}');
  await expect.poll(isFocusIn('.lookup-modal')).toBe(true);
  $('.lookup-modal tbody tr').eq(2).children()[0]?.click();
  await expect.poll(() => $('.lookup-modal').length).toBe(0);
  // Enter may be pressed only when the dialog has handed the focus back; otherwise it would not
  // reach the editor that has to commit the choice.
  await expect.poll(() => document.activeElement).toBe(grid.editor?.input[0]);
  await userEvent.keyboard('{Enter}');
  expect(dataset[0]?.part).toBe('P-102');
});

test('a chosen file’s name goes into the cell', async () => {
  const { grid, dataset } = gridOf(['Fileupload']);
  // The field exists only once the edit has opened. A jQuery handler of `false` prevents the
  // default action, so no system dialog opens and the file can be set directly.
  grid.element.on('entereditmode', () => grid.editor?.input.on('click', false));
  await userEvent.keyboard('{Enter}');
  await userEvent.upload(grid.editor?.input[0] as HTMLElement, new File(['x'], 'pump.png'));
  await expect.poll(() => dataset[0]?.photo).toBe('pump.png');
});

test('a click on a file cell’s folder opens the chooser, also where the sign of an error lies over it', async () => {
  const { grid } = gridOf(['Fileupload']);
  // Returning `false` keeps the system dialog shut, while the spy counts the attempt to open it.
  const open = vi.fn(() => false);
  grid.element.on('entereditmode', () => grid.editor?.input.on('click', open));
  grid.showCellError(0, 0, 'Required');
  await userEvent.click(grid.cellNode(0, 0).find('.datagrid-message-icon')[0] as Element);
  expect(open).toHaveBeenCalledOnce();
});

test.each<[string, Column, string, unknown]>([
  ['text', { formatter: formatters.Input }, 'input', 15],
  ['spinbox', { formatter: formatters.Spinbox, editor: editors.Spinbox }, '.spinbox-control.up', undefined],
])('an inline %s commits when the focus leaves it', async (_name, column, target, typed) => {
  // The second row shows that leaving one inline field writes to no other record.
  const rows = [{ value: 1 }, { value: 1 }];
  const grid = editable({ ...column, inlineEditor: true }, rows);
  const after = $('<button>Save</button>').insertAfter(grid.element);
  await userEvent.click(grid.cellNode(0, 0).find(target)[0] as HTMLElement);
  if (typed) await userEvent.keyboard(String(typed));
  // A press that a busy machine holds for long steps more than once.
  const shown = Number(grid.cellNode(0, 0).find('input').val());
  await userEvent.click(after[0] as HTMLElement);
  expect(shown).toBeGreaterThan(1);
  // "15" is typed as text but must be stored as a number. The spinbox has nothing typed, so its
  // stored value is compared with what the field showed before the focus left.
  expect(rows).toEqual([{ value: typed ?? shown }, { value: 1 }]);
});

test('an inline list writes the option’s own value, once', async () => {
  const rows = [{ state: 1 }];
  const grid = editable({ ...sampleColumn('Dropdown', SAMPLE_DATA), inlineEditor: true }, rows);
  const values: unknown[] = [];
  grid.element.on('cellchange', (_event, { value }) => void values.push(value));
  await userEvent.click(grid.element.find('div.dropdown')[0] as HTMLElement);
  await userEvent.keyboard('{ArrowDown}{Enter}');
  grid.setActiveCell(0, 0);
  grid.cellNode(0, 0)[0]?.focus();
  await userEvent.keyboard('{Enter}{Enter}{ArrowDown}{Enter}');
  grid.element.find<HTMLElement>('div.dropdown')[0]?.focus();
  await userEvent.keyboard('op{Tab}');
  // Three ways to choose, and one event for each: the inline list steps from 1 to 2, the keys from
  // the cell go on to 3, and typing "op" with Tab picks 1. A second event for the same choice
  // would lengthen the list.
  expect(values).toEqual([2, 3, 1]);
});

test.each<[string, Column, unknown]>([
  ['a pattern', { mask: () => '##-##' }, '12-34'],
  ['a number format', { numberFormat: { maximumFractionDigits: 1 } }, 12.3],
])('%s masks what is typed', async (_name, column, stored) => {
  // The pattern drops the "x" and the point and is full after four digits, giving "12-34". The
  // number format also drops the "x" but keeps one decimal, and stores the number 12.3 instead of
  // a text.
  const item = { value: '' };
  editable(column, [item]).setActiveCell(0, 0);
  await userEvent.keyboard('1x2.345{Enter}');
  expect(item.value).toBe(stored);
});

test('a column grows with its text on request, up to its greatest width', () => {
  const columns = [
    { id: 'value', field: 'value', editor: editors.Input, width: 60, maxWidth: 200 },
    { id: 'rest', width: 2000 },
  ];
  const grid = makeGrid({ columns, dataset: [{ value: 'a' }], editable: true, stretchColumnOnChange: true });
  // The text needs more than the 200 pixels allowed, so the column grows from 60 and stops exactly
  // at its limit.
  grid.updateCellNode(0, 0, 'A text that takes far more than two hundred pixels');
  expect(grid.cellNode(0, 0).outerWidth()).toBe(200);
});

test('an edit that scrolls out of a virtual grid is committed', async () => {
  const rows = Array.from({ length: 500 }, () => ({ value: 'a' }));
  const grid = editable({}, rows, { virtualized: true });
  grid.setActiveCell(0, 0);
  await userEvent.keyboard('b');
  // Far enough to take row 0 out of the part that a virtual grid draws. Its entry must be stored
  // before the cell goes.
  grid.bodyWrapperCenter.scrollTop(10_000);
  await expect.poll(() => rows[0]?.value).toBe('b');
});

test('in a virtual grid each entry goes into the next row, also after a look at others', async () => {
  const dataset = parts(200);
  const columns = [{ id: 'id' }, { id: 'name', field: 'name', editor: editors.Input }];
  const settings = { dataset, columns, editable: true, virtualized: true, frozenColumns: { left: ['id'] } };
  const grid = makeGrid(settings, $('<div style="height: 300px">'));
  const [pane] = grid.bodyWrapperCenter.get() as [HTMLElement];
  // Scrolls away and back, and waits both times until the drawn rows have changed, since a quick
  // return could pass before the grid has drawn anything.
  const lookElsewhere = async () => {
    const { scrollTop } = pane;
    pane.scrollTop = 9000;
    await expect.poll(() => texts(grid, 1)).toContain('Part 180');
    pane.scrollTop = scrollTop;
    await expect.poll(() => texts(grid, 1)).not.toContain('Part 180');
  };
  grid.setActiveCell(0, 1);
  const entries = Array.from({ length: 40 }, (_each, row) => `New ${row}`);
  for (const [row, entry] of entries.entries()) {
    if (row === 30) await lookElsewhere();
    await userEvent.keyboard(`${entry}{Enter}`);
  }
  // The first 40 records hold the entries in order, and the next still has its own name, so the
  // look elsewhere after 30 entries has neither skipped nor doubled a row.
  expect(dataset.map(({ name }) => name).slice(0, 41)).toEqual([...entries, 'Part 40']);
  // Who comes to the pane by the Tab key scrolls on.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}');
  await lookElsewhere();
  expect(document.activeElement).toBe(pane);
});

test('a commit does not scroll back to its cell, away from what the user is pressing', () => {
  const { grid } = gridOf(['Input', 'Textarea', 'Editor']);
  grid.element.css('width', 240);
  grid.makeCellEditable(0, 0);
  // Reading the position back proves that the pane really could scroll to 300; otherwise the last
  // check would mean nothing.
  const scrolled = grid.bodyWrapperCenter.scrollLeft(300).scrollLeft();
  // Any press outside commits. If the commit brought its cell back into view, the target would
  // move away under the pointer.
  $('body').trigger('pointerdown');
  expect([grid.editor, scrolled, grid.bodyWrapperCenter.scrollLeft()]).toEqual([null, 300, 300]);
});

test('a frozen pane follows the height of a row whose text area is open', async () => {
  const { grid } = gridOf(['Input', 'Textarea'], { frozenColumns: { left: ['Input'] } });
  // A record has one row element in each pane, the frozen one first, so the two heights can be
  // compared.
  const heights = () => [...grid.dataRowNode(0)].map((row) => row.offsetHeight);
  const [before = 0] = heights();
  grid.makeCellEditable(0, 1);
  const [, open] = heights();
  expect(open).toBeGreaterThan(before);
  // The frozen row catches up a little later than the row with the text area, hence the poll.
  // After the commit both must be back at once.
  await expect.poll(() => new Set(heights()).size).toBe(1);
  grid.commitCellEdit();
  expect(heights()).toEqual([before, before]);
});
