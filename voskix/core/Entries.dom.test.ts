// What is entered in the rows of a list, and in the details and cells of a grid, while their records come again.
import $ from 'jquery';
import { afterEach, describe, expect, test } from 'vitest';
import '../components';
import type { Column, Datagrid, Row } from '../datagrid/Datagrid';
import { makeGrid } from '../datagrid/testing/grids';
import { Dropdown, type DropdownSettings } from '../fields/dropdown/Dropdown';
import { ListView } from '../lists/listview/ListView';
import type { ListViewSettings } from '../lists/listview/settings';
import '../locale/english';
import '../page/findComponents';
import { inCulture } from '../testing/cultures';
import { insert } from '../testing/typing';
import { controlOf } from './Control';
import type { Given } from './settings';
import { Tmpl } from './Tmpl';

// The controls are ended while their elements are still there. Then the body is emptied, so that
// the next case finds no rows of this one.
afterEach(() => void $('body').destroy().empty());

/**
 * Makes a list whose items each hold `row`, filled from one record. The settings are spread last,
 * so a caller could even replace the template. `page` matters where the fields have to lie within
 * a form.
 */
function listOf(row: string, settings: Given<ListViewSettings>, page = $('body')): ListView {
  const template = `<ul>{{#dataset}}<li>${row}</li>{{/dataset}}</ul>`;
  return new ListView($('<div class="listview">').appendTo(page), { template, ...settings });
}

interface Shown {
  host: JQuery;
  load(rows: Row[]): unknown;
}
/**
 * Gives a grid the same two handles as a list, so that the tests below need not know which of them
 * they load.
 */
function shownBy(grid: Datagrid): Shown {
  return { host: grid.element, load: (rows) => grid.updateDataset(rows) };
}
/**
 * Each entry puts the same markup into another kind of holder and gives back what the shared tests
 * need: where to look for fields, and how to hand over new records.
 */
const HOLDERS: Record<string, (row: string, dataset: Row[]) => Shown> = {
  'row of a list'(row, dataset) {
    const list = listOf(row, { dataset });
    return { host: list.element, load: (rows) => list.loadData(rows) };
  },
  'closed detail': (rowTemplate, dataset) => shownBy(makeGrid({ rowTemplate, dataset })),
  'open detail'(rowTemplate, dataset) {
    const grid = makeGrid({ rowTemplate, dataset });
    // Opened before the first load, so that every load of this case meets a detail that is
    // showing.
    grid.toggleRowDetail(0);
    return shownBy(grid);
  },
  'cell of a grid'(row, dataset) {
    // Only the fifth argument, the record, is used. The empty places in the pattern skip the four
    // before it.
    const own: Column = { id: 'own', formatter: (...[, , , , item]) => Tmpl.compile(row, item) };
    return shownBy(makeGrid({ columns: [own], dataset }));
  },
};

describe.each(Object.entries(HOLDERS))('a %s', (_name, make) => {
  // The link takes no entry. Its address shows whether the markup around the fields follows the
  // record while a field keeps what was typed.
  const ROW =
    '<input class="qty" value="{{qty}}"><input type="checkbox" {{#isDone}}checked{{/isDone}}><input value="{{price}}"><a href="/{{price}}">x</a>';
  // The ids stay 0 and 1 in every load, which is what ties an entry to its record. The second
  // record is ticked and has its own amount, so that a mix-up of the two rows would show.
  const parts = (qty: number, price = 10, isDone = false): Row[] => [
    { id: 0, qty, price, isDone },
    { id: 1, qty: 1, price, isDone: true },
  ];
  const show = () => {
    const { host, load } = make(ROW, parts(1));
    // Looked up anew at each call, since a load may put other elements in place of the old ones.
    // The first three inputs are those of record 0; the next three belong to record 1.
    const fields = () => host.find<HTMLInputElement>('li input, td input').slice(0, 3);
    // Joins amount, tick and price of the first record: `parts(1)` reads as "1 false 10".
    const read = (): string => `${fields()[0]?.value} ${fields()[1]?.checked} ${fields()[2]?.value}`;
    return { host, load, read, qty: () => fields()[0] as HTMLInputElement };
  };

  test('shows its record as it is now, where nobody has entered anything', () => {
    const { load, read } = show();
    load(parts(5, 12, true));
    expect(read()).toBe('5 true 12');
  });
  test('keeps an amount until its record has it, and nothing else of what it was', () => {
    const { host, load, read, qty } = show();
    qty().focus();
    // With the old "1" selected, the typed "3" takes its place instead of joining it.
    qty().select();
    insert(qty(), '3');
    // First the same records come again, then price and tick change while the amount is still 1.
    // The "3" must outlast both, while the other two fields and the link take the new values.
    load(parts(1));
    load(parts(1, 12, true));
    expect([read(), host.find('a').attr('href'), document.activeElement]).toEqual([
      '3 true 12',
      '/12',
      qty(),
    ]);
    // Now the record has the 3 that was typed, which ends the entry. Hence the next load may show
    // 5; an entry that was still kept would read "3 false 12".
    load(parts(3, 12));
    load(parts(5, 12));
    expect(read()).toBe('5 false 12');
  });
});

// The columns are the field's attributes, the text typed, the amount then saved, and what shows
// after a further load with 2.5. "2.5" at the end means that the saved amount matched and ended
// the entry. "1200" against a saved "1.200" does not match, as the point in a record is a decimal
// point, so the typed text stays.
test.each([
  ['', '1,5', '1.5', '2.5'],
  ['', '1,125', '1.125', '2.5'],
  ['class="is-number-mask"', '1,50', '1.5', '2.5'],
  ['class="is-number-mask"', '1200', '1.200', '1200'],
  ['type="number"', '1.125', '1125', '1.125'],
])(
  'an amount that is typed into a field (%s) as "%s" ends once the record has it, and no sooner',
  async (attributes, typed, saved, shown) => {
    await inCulture('de-DE');
    const list = listOf(`<input ${attributes} value="{{hours}}">`, { dataset: [{ id: 0, hours: 1 }] });
    // `val` alone fires no event, so `input` is triggered to make this count as typing.
    list.rows.find('input').val(typed).trigger('input');
    for (const hours of [saved, '2.5']) list.loadData([{ id: 0, hours }]);
    expect(list.rows.find('input').val()).toBe(shown);
  },
);

test('an open detail that was drawn anew is told of, so that the page starts what is in it', () => {
  const grid = makeGrid({ rowTemplate: '{{name}}<p></p>', dataset: [{ id: 0, name: 'a' }] });
  // Bound before the detail is first opened. The template leaves the paragraph empty, so "own" can
  // only come from this handler.
  grid.element.on('expandrow', (_event, { detail }: { detail: JQuery }) => void detail.find('p').text('own'));
  grid.toggleRowDetail(0);
  // The first load changes nothing and the second brings a new name. "bown" needs both the new
  // text and the handler's work on it.
  for (const name of ['a', 'b']) {
    grid.updateDataset([{ id: 0, name }]);
    expect(grid.tableBody.find('.is-expanded .datagrid-row-detail').text()).toBe(`${name}own`);
  }
});

test('a form that is reset empties the rows of other pages too', () => {
  const form = $<HTMLFormElement>('<form>').appendTo('body');
  // One record to a page, so turning to page 2 takes the field of record 0 out of sight.
  const list = listOf('<input>', { dataset: [{ id: 0 }, { id: 1 }], paging: true, pagesize: 1 }, form);
  const turnTo = (activePage: number): void => list.handlePageChange({ activePage, type: 'page' });
  const amount = (): JQuery => list.rows.find('input');
  amount().val('3').trigger('input');
  turnTo(2);
  turnTo(1);
  expect(amount().val()).toBe('3');
  // The reset comes while page 2 is showing. The browser resets only the fields it finds in the
  // form, so the "3" kept for page 1 has to be dropped separately.
  turnTo(2);
  form[0]?.reset();
  turnTo(1);
  expect(amount().val()).toBe('');
});

/** A control in a row, what somebody does with it, and how to read what it holds. */
const CONTROLS: [string, string, (row: JQuery) => unknown, (row: JQuery) => unknown][] = [
  [
    'an editor',
    '<div class="field"><span class="label">Note</span><div class="editor"></div></div>',
    (row) => row.find('.editor').html('<p>Seal leaks</p>').trigger('input').trigger('focusout'),
    (row) => row.find('.editor').text(),
  ],
  [
    'a slider',
    '<input class="slider" type="range" value="10">',
    (row) => controlOf(row.find('input'), 'slider')?.value(50),
    (row) => controlOf(row.find('input'), 'slider')?.value().join(),
  ],
  [
    'a colour picker',
    '<input class="colorpicker" value="#1a2633">',
    (row) => row.find('input').val('#2a2633').trigger('change'),
    (row) => row.find('input').val(),
  ],
  [
    'a dropdown',
    '<select class="dropdown"><option>a<option>b</select>',
    (row) => controlOf(row.find('select'), 'dropdown')?.selectOption('b'),
    (row) => row.find('.dropdown span').text(),
  ],
];
test.each(CONTROLS)('what was entered in %s stays with its record', (_name, markup, enter, read) => {
  const parts = (price: number): Row[] => [{ id: 0, price }];
  const list = listOf(`${markup}<b>{{price}}</b>`, { initializeContents: true, dataset: parts(1) });
  const grid = makeGrid({
    columns: [{ id: 'own', component: true }],
    dataset: parts(1),
    // The control is put into the cell after it was rendered and is no part of the column's own
    // output, so it has to get its value back after that.
    onPostRenderCell: (content) => void $(content).append(markup).initialize(),
  });
  // The rows are given as functions, because a load may replace the element that an earlier call
  // found.
  for (const [row, load] of [
    [() => list.rows.eq(0), (price: number) => list.loadData(parts(price))],
    [() => grid.cellNode(0, 0), (price: number) => grid.updateDataset(parts(price))],
  ] as const) {
    const before = read(row());
    enter(row());
    const entered = read(row());
    // Guards the checks below: if `enter` had no effect, "unchanged after a load" would prove
    // nothing.
    expect(entered).not.toBe(before);
    // Price 1 repeats the record as it is, and price 2 changes it, so that both kinds of load are
    // tried.
    for (const price of [1, 2]) {
      load(price);
      expect(read(row()), `${price} ${row().html()}`).toBe(entered);
    }
  }
  // The price beside the control must have moved on, or the entry would have stayed merely because
  // nothing was drawn.
  expect(list.rows.children('b').text()).toBe('2');
});

test('a choice stays when its list is asked for once more', () => {
  let asked = 0;
  // No two answers are alike: the first ends with "new 0", the next with "new 1". The option "b"
  // comes only from here, never from the markup.
  const source: DropdownSettings['source'] = (respond) => respond(['', 'a', 'b', `new ${asked++}`]);
  const list = listOf('<select><option value=""></option></select>', { dataset: [{ id: 0 }, { id: 1 }] });
  const dropdown = (): Dropdown => {
    const [select] = list.rows.find('select');
    // After a load the select may be without its control, which is then made again with the same
    // source.
    return controlOf(select, 'dropdown') ?? new Dropdown(select, { source, reload: 'open' });
  };
  dropdown().open();
  dropdown().selectOption('b');
  // The second round checks the value after the list was opened again at the end of the first.
  for (const _time of [1, 2]) {
    dropdown().closeList('cancel');
    (document.activeElement as HTMLElement).blur();
    list.loadData([{ id: 0 }, { id: 1 }]);
    expect(dropdown().element.val()).toBe('b');
    dropdown().open();
  }
});

test.each([
  ['en-US', '1.', '1'],
  ['de-DE', '1,1', '1.1'],
])('in %s, "%s" stays as it was typed while the page draws', async (culture, typed, saved) => {
  await inCulture(culture);
  const list = listOf('<input value="{{hours}}">', { dataset: [{ id: 0, hours: '1.5' }] });
  list.rows.find('input').val(typed).trigger('input');
  // The record now has the same number in another spelling. The text must still not be rewritten:
  // "1." turned into "1" would take away the point before the next digit is typed.
  list.loadData([{ id: 0, hours: saved }]);
  expect(list.rows.find('input').val()).toBe(typed);
});
