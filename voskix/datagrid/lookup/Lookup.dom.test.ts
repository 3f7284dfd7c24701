/*
 * Drives a Lookup through the page as a user would: a field is built, its icon clicked, rows are
 * ticked and a button is pressed; then the text of the input, the events and the marks on the
 * records are compared. Much of it is about choices that must outlast what happens to the rows:
 * new datasets, searches, turned pages and late answers. Tests with a source wait for
 * "afterpaging" before they touch a row, because the rows are drawn only some time after they were
 * asked for.
 */
import $ from 'jquery';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { Given } from '../../core/settings';
import { Datagrid } from '../Datagrid';
import type { Source } from '../settings';
import { parts } from '../testing/grids';
import { Lookup, type LookupSettings } from './Lookup';

/**
 * Options are taken out of the settings and merged one by one, so a test that gives only a dataset
 * keeps the column and the multiple selection. The value is in the input before the Lookup is
 * made.
 */
function makeLookup(value: string, { options, ...settings }: Given<LookupSettings> = {}): Lookup {
  const field = $(
    '<div class="field"><label for="part">Part <span>*</span></label><input id="part"></div>',
  ).appendTo('body');
  const columns = [{ id: 'name', field: 'name', name: 'Name' }];
  const lookup = new Lookup(field.find('input').val(value), {
    ...settings,
    options: { columns, dataset: parts(4), selectable: 'multiple', ...options },
  });
  // Registered here and not at the end of a test, so that a failed test leaves no field or dialog
  // behind for the next one, which counts the dialogs in the page.
  onTestFinished(() => {
    lookup.destroy();
    field.remove();
  });
  return lookup;
}
/**
 * The dialog becomes visible only after the click has returned, so nothing may be read from its
 * grid before this promise is fulfilled.
 */
async function open(lookup: Lookup): Promise<void> {
  lookup.icon.trigger('click');
  await vi.waitUntil(() => lookup.modal?.visible);
}
/**
 * The ids come in the order of the selection, not in that of the rows.
 */
const selected = ({ grid }: Lookup): unknown[] => grid?._selectedRows.map(({ data }) => data.id) ?? [];
/**
 * Counts cells, not rows. The two agree only as long as the grid has a single column, as the grids
 * of these tests do.
 */
const clickRow = ({ grid }: Lookup, at: number): void => grid?.tableBody.find('td')[at]?.click();
/**
 * The button is found by its exact text. If there is none, or no dialog, nothing happens and no
 * error tells of it.
 */
const press = ({ modal }: Lookup, text: string): void =>
  modal?.buttonsetElem
    .children()
    .get()
    .find((button) => button.textContent === text)
    ?.click();

test('the values of the input are selected, and Apply writes the selection in its order', async () => {
  const lookup = makeLookup('3,1');
  const heard: string[] = [];
  lookup.element.on('open afteropen selected change input close', ({ type }) => void heard.push(type));
  await open(lookup);
  expect(selected(lookup)).toEqual([3, 1]);
  expect(lookup.modal?.element.find('.modal-title').text()).toBe('Part (4 Results)');
  // Row 0 joins at the end and row 3 drops out: 3,1 becomes 3,1,0 and then 1,0. Each click is
  // heard as one "selected"; the selection made at the opening is not heard.
  clickRow(lookup, 0);
  clickRow(lookup, 3);
  press(lookup, 'Apply');
  expect(lookup.text).toBe('1,0');
  expect(heard).toEqual(['open', 'afteropen', 'selected', 'selected', 'change', 'input', 'close']);
});

test('ticks stay when the page hands the rows over anew, and the old ones keep no marks', async () => {
  const dataset = parts(4);
  const lookup = makeLookup('', { options: { dataset } });
  await open(lookup);
  clickRow(lookup, 2);
  lookup.updateDataset(parts(4).reverse());
  // The rows now run 3, 2, 1, 0, so this click takes id 0. The tick on id 2 has moved from index 2
  // to index 1, which shows that it follows the record's id and not its place.
  clickRow(lookup, 3);
  press(lookup, 'Apply');
  expect([lookup.text, dataset.some((row) => row._selected)]).toEqual(['2,0', false]);
});

test.each<[string, string, (lookup: Lookup) => unknown, string]>([
  ['a value that is not offered', '0,old', () => {}, '0,1,old'],
  ['the values whose rows come late', '0,3', (lookup) => lookup.updateDataset(parts(4)), '0,1,3'],
  [
    'a choice that the next rows do not hold',
    '0',
    (lookup) => {
      lookup.updateDataset(parts(4));
      clickRow(lookup, 3);
      // Only the ids 0 and 1 are left in the grid, yet 3 has to reach the input.
      lookup.updateDataset(parts(2));
    },
    '0,1,3',
  ],
])('another choice keeps %s', async (_name, value, act, expected) => {
  // In the first case the rows are there at once, and "old" is not among them. The others open
  // with an empty grid and get their rows from act.
  const lookup = makeLookup(value, { options: { dataset: value.endsWith('old') ? parts(4) : [] } });
  await open(lookup);
  act(lookup);
  clickRow(lookup, 1);
  press(lookup, 'Apply');
  // Sorted, since the order in which late rows join the selection is not the point here.
  expect(lookup.text.split(',').sort()).toEqual(expected.split(','));
});

test('Cancel, and Apply without a change, leave the input; the rows keep no marks', async () => {
  const dataset = parts(4);
  const lookup = makeLookup('1,9', { options: { dataset, toolbar: { keywordFilter: true } } });
  await open(lookup);
  clickRow(lookup, 2);
  lookup.grid?.keywordSearch('3');
  press(lookup, 'Cancel');
  // Opened again while the first dialog fades.
  await open(lookup);
  // The choice of row 2 and the search are both gone. The 9 is still a string because no row
  // offers it, whereas 1 comes as a number from its record.
  expect([selected(lookup), lookup.grid?.drawn.length, $('.lookup-modal').length]).toEqual([[1, '9'], 4, 1]);
  press(lookup, 'Apply');
  await vi.waitUntil(() => !$('.lookup-modal').length);
  expect([lookup.text, dataset.some((row) => row._selected || row._isFilteredOut)]).toEqual(['1,9', false]);
});

test('a field that can be cleared tells `clear`, and bears the events of its grid', async () => {
  const clear = vi.fn();
  const lookup = makeLookup('1', { clearable: true, clear, clearArguments: 'why' });
  await open(lookup);
  clickRow(lookup, 2);
  press(lookup, 'Apply');
  expect(lookup.text).toBe('1,2');
  lookup.wrapper.find('.close').trigger('click');
  // The third argument of the callback is what clearArguments holds.
  expect([lookup.text, clear.mock.calls[0]?.[2]]).toEqual(['', 'why']);
});

test('a single row is applied by its click, through the function `field`', async () => {
  const lookup = makeLookup('#1, Part 1', {
    field: ({ id, name }) => `#${id}, ${name}`,
    options: { selectable: 'single' },
  });
  // The value "#1, Part 1" contains the delimiter, and its row is found by comparing it with what
  // the function gives for the records.
  await open(lookup);
  expect(selected(lookup)).toEqual([1]);
  clickRow(lookup, 2);
  expect([lookup.text, lookup.isOpen]).toEqual(['#2, Part 2', false]);
});

// The second member is the text at the end. "Part 1" stands for a click that applies the row again
// and closes the dialog; an empty text stands for one that deselects it and leaves the dialog open
// until Apply.
test.each<[Given<LookupSettings>, string]>([
  [{}, 'Part 1'],
  [{ editable: false, clearable: true }, 'Part 1'],
  [{ editable: false }, ''],
  [{ dblClickApply: true }, ''],
  [{ options: { dblClickApply: true } }, ''],
])('with %j, a click on the row that the field has leaves "%s"', async (settings, text) => {
  const options = { selectable: 'single', ...settings.options } as const;
  // The merged options come last, otherwise those in the settings of the last case would displace
  // them and selectable would be lost.
  const lookup = makeLookup('Part 1', { field: 'name', ...settings, options });
  await open(lookup);
  clickRow(lookup, 1);
  expect(lookup.isOpen).toBe(!text);
  press(lookup, 'Apply');
  expect(lookup.text).toBe(text);
});

// The last member tells whether the key opens the dialog. In the second case readonly() has
// removed the class is-not-editable, without which a read-only field stays closed.
test.each<[string, Given<LookupSettings>, (lookup: Lookup) => unknown, boolean]>([
  ['a field that is only not editable', { editable: false }, () => {}, true],
  ['a read-only field', { editable: false }, (lookup) => lookup.readonly(), false],
  ['a disabled field', {}, (lookup) => lookup.disable(), false],
  ['a refusal', {}, (lookup) => lookup.element.on('beforeopen', () => false), false],
  ['the setting `click`', { click: () => {} }, () => {}, false],
  ['a `beforeShow` that gives up', { beforeShow: (_lookup, respond) => respond(false) }, () => {}, false],
])('the Down key and %s', (_name, settings, prepare, opens) => {
  const lookup = makeLookup('', settings);
  prepare(lookup);
  lookup.element.trigger($.Event('keyup', { key: 'ArrowDown' }));
  // Read right after the key, without waiting: a refused opening must leave neither the flag nor a
  // dialog behind.
  expect([lookup.isOpen, $('.lookup-modal').length]).toEqual([opens, Number(opens)]);
});

test('the button asks again for a dialog that has not come', () => {
  const beforeShow = vi.fn(); // its request fails, and nobody responds
  const lookup = makeLookup('', { beforeShow });
  // The first request is still unanswered at the second click and must not block it.
  for (let times = 0; times < 2; times++) lookup.icon.trigger('click');
  expect(beforeShow).toHaveBeenCalledTimes(2);
});

test('a busy indicator hears that there is nothing to show', () => {
  const lookup = makeLookup('', { beforeShow: (_lookup, respond) => respond(false) });
  const heard: string[] = [];
  lookup.element.on('start complete', ({ type }) => void heard.push(type));
  lookup.icon.trigger('click');
  // A refusal has to send "complete" as well, or an indicator started by "start" would go on
  // forever.
  expect(heard).toEqual(['start', 'complete']);
});

test('the grid that `beforeShow` hands over in its own content is the one to choose from', async () => {
  const lookup = makeLookup('1', {
    beforeShow(own, respond) {
      const host = $('<div id="own-grid">');
      own.settings.modalContent = $('<div>').append(host);
      new Datagrid(host, { columns: [{ id: 'id', field: 'id' }], dataset: parts(9), selectable: 'single' });
      // The grid has to exist by now, because the answer names its element as the one to choose
      // from. That only one container is counted below shows that the Lookup builds no second
      // grid.
      respond(host);
    },
  });
  // Nothing has a size in jsdom, and a field that is not seen opens no dialog.
  for (const field of lookup.element) vi.spyOn(field, 'offsetWidth', 'get').mockReturnValue(100);
  await open(lookup);
  expect([selected(lookup), $('.datagrid-container').length]).toEqual([[1], 1]);
  clickRow(lookup, 8);
  expect(lookup.text).toBe('8');
});

/**
 * Serves six rows, two to a page: page 1 has the ids 0 and 1, page 3 starts at 4 and has 4 and 5.
 */
const source: Source = (request, respond) => {
  const start = ((request.activePage ?? 1) - 1) * 2;
  respond(parts(6).slice(start, start + 2), { ...request, total: 6 });
};
/**
 * The empty dataset displaces the four rows of makeLookup, so that all rows come from the source.
 */
const PAGED = {
  source,
  dataset: [],
  paging: true,
  pagesize: 2,
  allowSelectAcrossPages: true,
  columnIds: ['id'],
};

test('values on a source’s other pages stay selected, and one that was deselected stays so', async () => {
  const lookup = makeLookup('0,1,5', { options: PAGED });
  const paged = (): Promise<unknown> => new Promise((done) => lookup.element.one('afterpaging', done));
  // The listener has to be in place before the dialog opens, so paged() stands first in the list.
  await Promise.all([paged(), open(lookup)]);
  clickRow(lookup, 0);
  // Page 1 is drawn a second time on purpose: id 0 is still in the input, but must not be ticked
  // again from there. Id 5 lies on page 3, which is never shown, and stays.
  for (const activePage of [2, 1]) {
    lookup.grid?.render(undefined, { activePage });
    await paged();
  }
  press(lookup, 'Apply');
  expect(lookup.text).toBe('1,5');
});

// Two clicks bring a ticked row back to ticked, and three do the same for an unticked one. Page 2
// then holds neither 0 nor 1, so the choice must live outside the grid's rows.
test.each<[string, string, (lookup: Lookup) => unknown, string]>([
  ['a row that was chosen before', '0,1', (lookup) => [0, 0].map((at) => clickRow(lookup, at)), '0,1'],
  ['a new row', '', (lookup) => [0, 0, 0].map((at) => clickRow(lookup, at)), '0'],
  [
    'every row',
    '0,1',
    ({ grid }) => {
      grid?.unSelectAllRows();
      grid?.selectAllRows();
    },
    '0,1',
  ],
])('unticked and ticked again, %s outlasts the next page', async (_name, value, act, expected) => {
  const lookup = makeLookup(value, { options: PAGED });
  const paged = (): Promise<unknown> => new Promise((done) => lookup.element.one('afterpaging', done));
  await Promise.all([paged(), open(lookup)]);
  act(lookup);
  lookup.grid?.render(undefined, { activePage: 2 });
  await paged();
  press(lookup, 'Apply');
  expect(lookup.text.split(',').sort().join()).toBe(expected);
});

test.each<['single' | 'multiple', string, number[], string]>([
  ['multiple', '1,2', [2, 2], '1,2'],
  ['single', '1', [3], '3'],
])(
  'what is chosen among %s rows outlasts a search of the page',
  async (selectable, value, clicks, expected) => {
    // Without autoApply: false, the click on a single row would close the dialog before the
    // search.
    const lookup = makeLookup(value, { autoApply: false, options: { selectable } });
    await open(lookup);
    for (const at of clicks) clickRow(lookup, at);
    // Leaves the ids 0 and 1, so the chosen 2 or 3 has no row any more when Apply is pressed.
    lookup.updateDataset(parts(2));
    press(lookup, 'Apply');
    expect(lookup.text).toBe(expected);
  },
);

// The source never answers, so what is chosen stays unknown. Writing it as an empty selection
// would wipe out 0,5.
test('Apply before the rows have come leaves the input, also when they never come', async () => {
  const lookup = makeLookup('0,5', { options: { ...PAGED, source: () => {} } });
  await open(lookup);
  press(lookup, 'Apply');
  expect(lookup.text).toBe('0,5');
});

test('what is opened and applied unchanged stays as it is, also with a value on another page that holds the delimiter', async () => {
  const dataset = [{ id: 'Nut' }, { id: 'Pin' }, { id: 'Bolt, M8' }];
  const paged: Source = ({ activePage = 1 }, respond) =>
    respond(dataset.slice((activePage - 1) * 2, activePage * 2), { activePage, total: 3 });
  const lookup = makeLookup('', { options: { ...PAGED, source: paged } });
  const afterPaging = () => new Promise((done) => lookup.element.one('afterpaging', done));
  await Promise.all([afterPaging(), open(lookup)]);
  lookup.grid?.render(undefined, { activePage: 2 });
  await afterPaging();
  clickRow(lookup, 0);
  press(lookup, 'Apply');
  const changed = vi.fn();
  lookup.element.on('change', changed);
  // The first round applies without a click, the second adds "Pin". Both open on page 1, while
  // "Bolt, M8" lies on page 2; cut at its comma it would count as two values and the length would
  // be wrong.
  for (const clicks of [[], [1]]) {
    await vi.waitUntil(() => !$('.lookup-modal').length);
    await Promise.all([afterPaging(), open(lookup)]);
    for (const at of clicks) clickRow(lookup, at);
    expect(selected(lookup)).toHaveLength(1 + clicks.length);
    press(lookup, 'Apply');
  }
  // Two rounds, but one change: the unchanged Apply is not heard.
  expect([lookup.text, changed.mock.calls.length]).toEqual(['Bolt, M8,Pin', 1]);
});

test('Apply between the answer and its drawing leaves the input, and a choice outlasts the next search', async () => {
  // Holds the answers back, so that the test decides when each request is fulfilled.
  const answers: (() => void)[] = [];
  const searched: Source = ({ filterExpr = [] }, respond) => {
    const word = String(filterExpr[0]?.value ?? '');
    const rows = parts(4).filter(({ name }) => String(name).toLowerCase().includes(word));
    answers.push(() => respond(rows, { total: rows.length }));
  };
  const lookup = makeLookup('3', { options: { source: searched, dataset: [] } });
  await open(lookup);
  answers[0]?.();
  // The rows have been handed over but not drawn yet. Writing the selection at this moment must
  // not empty the input.
  lookup.insertRows();
  expect(lookup.text).toBe('3');
  await new Promise((done) => lookup.element.one('afterpaging', done));
  clickRow(lookup, 0);
  lookup.grid?.keywordSearch('part 1');
  answers[1]?.();
  await new Promise((done) => lookup.element.one('afterpaging', done));
  // The search leaves one row, so the first cell is now id 1. With 3 from the input and 0 from the
  // first click that makes three values.
  clickRow(lookup, 0);
  press(lookup, 'Apply');
  expect(lookup.text.split(',').sort()).toEqual(['0', '1', '3']);
});

test('a value that holds the delimiter takes its own row only', async () => {
  const dataset = ['Bolt', 'Bolt, M8', 'M8', 'Nut'].map((id) => ({ id }));
  const lookup = makeLookup('Bolt, M8,Nut', { options: { dataset } });
  await open(lookup);
  // "Bolt" and "M8" are offered as rows of their own and could be read out of the text too, but
  // the longer value wins.
  expect(selected(lookup)).toEqual(['Bolt, M8', 'Nut']);
});

test('a single value on another page gives way to the row that is chosen', async () => {
  const lookup = makeLookup('5', { options: { ...PAGED, selectable: 'single' } });
  await Promise.all([new Promise((done) => lookup.element.one('afterpaging', done)), open(lookup)]);
  clickRow(lookup, 1);
  // Id 5 lies on page 3 and cannot be deselected by a click, so the new choice has to displace it:
  // 1, not 5,1.
  expect(lookup.text).toBe('1');
});

test('a row that waits for its second click outlasts the turn of a page', async () => {
  const settings = { dblClickApply: true, autoApply: false };
  const lookup = makeLookup('5', { ...settings, options: { ...PAGED, selectable: 'single' } });
  const paged = (): Promise<unknown> => new Promise((done) => lookup.element.one('afterpaging', done));
  await Promise.all([paged(), open(lookup)]);
  // With these settings one click only selects. Page 2 replaces the row before it is applied.
  clickRow(lookup, 1);
  lookup.grid?.render(undefined, { activePage: 2 });
  await paged();
  press(lookup, 'Apply');
  expect(lookup.text).toBe('1');
});

test('rows from outside replace the value when they are others', () => {
  const lookup = makeLookup('', { options: PAGED });
  const changed = vi.fn();
  lookup.element.on('change', changed);
  // Each pass hands over a new object, so the second 1 is recognized by its value and not as the
  // same record. That makes two changes for three calls, with no dialog open.
  for (const id of [1, 1, 2]) lookup.updateSelectedRows([{ idx: 0, data: { id } }]);
  expect([lookup.text, changed.mock.calls.length]).toEqual(['2', 2]);
});
