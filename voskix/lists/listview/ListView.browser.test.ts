/*
 * Runs the list in a real browser and checks, by key presses, clicks and calls of its methods,
 * which rows are selected, focused and shown. `create` puts a page with one list into the body and
 * notes its selection events as short strings, while `numbers` reads rows back by a selector. Both
 * cut the first five characters off a record's name, so that "Part 12" is compared as "12".
 * Selectors are looked up in the whole document, which is why the body is emptied after each test.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import type { Given } from '../../core/settings';
import '../../css/index.css';
import '../../fields/colorpicker/ColorPicker';
import '../../fields/slider/Slider';
import '../../fields/spinbox/Spinbox';
import '../../locale/english';
import type { Modal } from '../../overlays/modal/Modal';
import '../../overlays/modal/Modal';
import '../../page/findComponents';
import '../../page/Initialize';
import '../../page/redrawnRows';
import { ListView, type ListViewSettings } from './ListView';
import type { ListResponse } from './settings';

const template =
  '<ul>{{#dataset}}<li {{#isOut}}class="is-disabled"{{/isOut}}><p>{{name}}</p></li>{{/dataset}}</ul>';
/**
 * `parts(2, 3)` gives Part 3 and Part 4. The records have no id, so only their content can tell
 * them apart.
 */
const parts = (count: number, first = 1) =>
  Array.from({ length: count }, (_each, index) => ({ name: `Part ${first + index}` }));

/**
 * The given settings are spread last and so replace the template or the dataset. A test that gives
 * only a source still hands over the four default records.
 */
function create(settings: Given<ListViewSettings>) {
  const search = settings.searchable ? '<input class="searchfield" aria-label="Search">' : '';
  const page = $(
    `<div>${search}<div class="listview-toolbar is-hidden"></div><div class="listview"></div></div>`,
  );
  page.appendTo('body').find('.searchfield').initialize('en-US'); // which may come before the list
  const list = new ListView(page.find('.listview'), {
    template,
    dataset: parts(4),
    ...settings,
  });
  // Listening starts after the list is made, so nothing told during construction is noted. An
  // entry lists the records that are selected after the change: "selected 1,2", or a bare
  // "deselected" once trimmed when none is left.
  const heard: string[] = [];
  list.element.on(
    'selected deselected',
    ({ type }, { selectedData }: { selectedData: { name: string }[] }) => {
      heard.push(`${type} ${selectedData.map(({ name }) => name.slice(5))}`.trim());
    },
  );
  return { list, heard };
}
/**
 * With ":focus" or a class this gives the rows in that state, in the order of the page, and an
 * empty string when there are none.
 */
const numbers = (selector = 'li') =>
  [...$(`.listview ${selector} p`)].map((each) => each.textContent.slice(5)).join();
const press = (selector: string, index = 0) => userEvent.click($(selector)[index] as HTMLElement);

// Components are destroyed while their elements are still in the page, and only then are the
// elements removed.
afterEach(() => void $('body').destroy().empty());

test('by keyboard, a single selection follows the focus past disabled rows', async () => {
  const { heard } = create({ dataset: [...parts(1), { name: 'Part 2', isOut: true }, ...parts(2, 3)] });
  await userEvent.tab();
  // Tab and ArrowUp yield one event, as no row lies above the first. ArrowDown passes the disabled
  // Part 2 and reaches 3, End reaches 4, and the next ArrowDown finds no row. Space then deselects
  // 4, and Home selects 1.
  await userEvent.keyboard('{ArrowUp}{ArrowDown}{End}{ArrowDown} {Home}');
  expect(heard).toEqual(['selected 1', 'selected 3', 'selected 4', 'deselected', 'selected 1']);
  // Tab stop, selection and focus must all be on the same single row. Each selector tests only
  // that the attribute is there, so a second row with a tabindex would show as "1,3".
  expect([numbers('[tabindex]'), numbers('[aria-selected]'), numbers(':focus')]).toEqual(['1', '1', '1']);
});

test('a deselected item stays so when a dialog gives the focus back, and Tab selects it again', async () => {
  create({});
  // The first press selects Part 2 and the second deselects it, while the focus stays on the row.
  for (let times = 0; times < 2; times++) await press('li', 1);
  const [row] = $('.listview li:focus');
  row?.blur();
  row?.focus();
  expect([numbers(':focus'), numbers('.is-selected')]).toEqual(['2', '']);
  // The button stands before the list, so one Tab from it enters the list at its tab stop. Unlike
  // the plain `focus()` above, this way in selects the row.
  const [before] = $('<button>').prependTo('body');
  before?.focus();
  await userEvent.tab();
  expect([numbers(':focus'), numbers('.is-selected')]).toEqual(['2', '2']);
});

test('the focus goes with the tab stop: when the page takes a choice back, and when a dialog then allows it', async () => {
  const { list } = create({});
  await userEvent.tab();
  // The dialog is closed before the row is selected, so the focus it gives back must not end on
  // Part 1.
  const allow = (_event: unknown, modal: Modal) => {
    modal.close();
    list.select(1);
  };
  // Bound after Tab, this hears only the choice made by ArrowDown. jQuery unbinds a `one` handler
  // before it runs, so an event from the inner `select` cannot open a second dialog.
  list.element.one('selected', () => {
    list.select(0, true);
    expect(numbers(':focus')).toBe('1');
    $('body').modal({
      trigger: 'immediate',
      content: 'Discard?',
      buttons: [{ text: 'Discard', click: allow }],
    });
  });
  await userEvent.keyboard('{ArrowDown}');
  await expect.poll(() => document.activeElement?.textContent).toBe('Discard');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => numbers(':focus')).toBe('2');
  expect(numbers('[tabindex]')).toBe('2');
});

test('a field to which the page leads from a dialog of a row keeps the focus', async () => {
  const { list } = create({});
  const [field] = $('<input>').appendTo('body');
  await userEvent.tab();
  // Three parties want the focus here: the closing dialog, the newly selected row and the field.
  // The field is focused last and has to win.
  const next = (_event: unknown, modal: Modal) => {
    modal.close();
    list.select(1);
    field?.focus();
  };
  $('body').modal({ trigger: 'immediate', content: 'Saved', buttons: [{ text: 'Next', click: next }] });
  await expect.poll(() => document.activeElement?.textContent).toBe('Next');
  await userEvent.keyboard('{Enter}');
  // The focus is compared only when the dialog has left the page, since it could still be moved
  // until then.
  await expect.poll(() => $('.modal').length).toBe(0);
  expect(document.activeElement).toBe(field);
});

test('the keys go on from their row when its record comes again', async () => {
  const { list } = create({});
  await press('li', 1);
  // Part 2 moves from index 1 to index 2. ArrowDown must start there and reach Part 3; counted
  // from the old index it would reach Part 2.
  list.loadData([...parts(1, 9), ...parts(4)]);
  await userEvent.keyboard('{ArrowDown}');
  expect([numbers(':focus'), numbers('[tabindex]')]).toEqual(['3', '3']);
});

test('who passes a list by the Tab key leaves its choice, also when it was drawn anew', async () => {
  const { list, heard } = create({});
  await press('li', 2);
  $('<button>').prependTo('body')[0]?.focus();
  // The same records are drawn again while the focus is outside. Tab must still enter at Part 3,
  // without choosing Part 1 and without telling the choice a second time.
  list.loadData(parts(4));
  await userEvent.tab();
  expect([heard, numbers(':focus')]).toEqual([['selected 3'], '3']);
});

test('by keyboard, several rows are selected one by one, as a range and all at once', async () => {
  const { heard } = create({ selectable: 'multiple' });
  await userEvent.tab();
  await userEvent.keyboard(' ');
  expect($('.listview-toolbar').text()).toBe('(1 record selected)');
  // The arrows move the focus from row 1 to row 3 without selecting. Shift and Space then select
  // the range between them, which is told in one event.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Shift>} {/Shift}');
  expect($('.listview-toolbar').text()).toBe('(3 records selected)');
  // The first Control+A selects all four rows, the second one none.
  await userEvent.keyboard('{Control>}aa{/Control}');
  expect(heard).toEqual(['selected 1', 'selected 1,2,3', 'selected 1,2,3,4', 'deselected']);
  await expect.poll(() => $('.listview-toolbar').css('display')).toBe('none');
});

test('a click selects once, though it also brings the focus; a second one deselects', async () => {
  const { heard } = create({});
  // A press brings focus and click, and either could select the row. If both did, the second would
  // undo the first and a "deselected" would follow each "selected".
  for (const index of [1, 2, 2]) await press('.listview li', index);
  expect(heard).toEqual(['selected 2', 'selected 3', 'deselected']);
});

// The first record is open. It gets the entry as its name, and goes to its new place.
test.each([
  { names: 'abcd', entry: 'x', pressed: 2 },
  { names: 'abbb', entry: 'x', pressed: 2 },
  { names: 'bbbb', entry: 'x', pressed: 2 },
])(
  'of $names, the pressed row is selected, though the page draws all anew for "$entry"',
  async ({ names, entry, pressed }) => {
    // The id is the record's first position. It tells rows apart where the names are equal, as in
    // "bbbb".
    const dataset = [...names].map((name, id) => ({ id, name }));
    const { list } = create({ dataset });
    list.select(0);
    const selected: unknown[] = [];
    list.element.on('selected', (_event, { selectedData }) => void selected.push(selectedData[0].id));
    const field = $<HTMLInputElement>('<input>').prependTo('body');
    // The change event comes when the press on a row takes the focus from the field, thus in the
    // middle of that press. The paragraph pushes the list down and the sorting moves the rows:
    // "bbbb" becomes b, b, b, x with the ids 1, 2, 3, 0. Index 2 then holds id 3, yet the pressed
    // id 2 has to be selected.
    field.on('change', () => {
      field.before('<p style="height: 30px">Saved</p>');
      Object.assign(dataset[0] ?? {}, { name: field.val() });
      list.loadData(dataset.toSorted((one, other) => one.name.localeCompare(other.name)));
    });
    await userEvent.type(field[0] as HTMLElement, entry);
    await press('.listview li', pressed);
    expect([selected, field.val()]).toEqual([[pressed], entry]);
  },
);

test('in the mixed mode the box selects and the text activates, unless that is refused', async () => {
  const { list } = create({ selectable: 'mixed' });
  await press('.listview-selection-checkbox', 1);
  await press('.listview p', 2);
  expect([numbers('.is-selected'), numbers('.is-activated')]).toEqual(['2', '3']);
  // Returning false refuses the activation. Part 3, active until then, is expected to be inactive
  // afterwards too.
  list.element.on('beforeactivate', () => false);
  await press('.listview p', 0);
  expect(numbers('.is-activated')).toBe('');
});

test('pages, searches and sorts, and reports the records of the rows that are shown', async () => {
  const { list, heard } = create({
    dataset: parts(25),
    paging: true,
    searchable: true,
    emptyMessage: { title: 'None' },
  });
  // The first row of page 2 has position 11, counted over all records. `select(0)`, however,
  // counts the rows shown, and so selects Part 11.
  await press('.pager-next button');
  expect(list.rows.first().attr('aria-posinset')).toBe('11');
  list.select(0);

  // Twelve names hold a 1: Part 1, 10 to 19 and 21. The first ten fill page 1, which leaves 19 and
  // 21 for the next page, each with one mark.
  await userEvent.fill($('input')[0] as HTMLElement, '1');
  await press('.pager-next button');
  expect([numbers(), list.rows.attr('aria-setsize'), $('mark').length]).toEqual(['19,21', '12', 2]);
  list.select(1);
  expect(heard).toEqual(['selected 11', 'selected 21']);

  // An open parenthesis would be a syntax error in a regular expression, so the term has to be
  // taken literally.
  await userEvent.fill($('input')[0] as HTMLElement, '(x');
  expect(list.element.text()).toBe('None');
  await press('.searchfield-wrapper .close');
  // Without a given order the names come descending, and digits count as numbers. As plain text,
  // "Part 9" would come before "Part 25".
  list.setSortColumn({ orderBy: 'name' });
  expect(numbers()).toBe('25,24,23,22,21,20,19,18,17,16');
  list.setSortColumn();
  await press('[data-page="3"]');
  // Page 3 is open, but 12 records fill only two pages, so the list falls back to the last one.
  // Its ascending rows also show that the sorting was taken back.
  list.updated({ dataset: parts(12) });
  expect(numbers()).toBe('11,12');
});

test('a source is asked once for each page, and an answer that was overtaken is dropped', async () => {
  const asked: ListResponse[] = [];
  const { list, heard } = create({
    paging: true,
    pagesize: 2,
    // The answer functions are kept, so the test decides when and in which order the pages arrive.
    source: (_info, respond) => void asked.push(respond),
  });
  asked[0]?.(parts(2), { total: 6 });
  await press('[data-page="2"]');
  await press('[data-page="3"]');
  // Page 3 answers before page 2. The late answer must not replace rows 5 and 6, and `select(1)`
  // then finds Part 6.
  asked[2]?.(parts(2, 5), { total: 6 });
  asked[1]?.(parts(2, 3), { total: 6 });
  list.select(1);
  expect([asked.length, numbers(), heard]).toEqual([3, '5,6', ['selected 6']]);
});

test('a page that does not come is asked for again by the next press', async () => {
  const asked: (number | undefined)[] = [];
  const { list } = create({
    paging: true,
    pagesize: 2,
    // Only page 1 is answered. The active page stays 1, so that the second press asks for page 2
    // again and not for page 3.
    source({ activePage }, respond) {
      asked.push(activePage);
      if (activePage === 1) respond(parts(2), { total: 6 });
    },
  });
  await press('.pager-next button');
  await press('.pager-next button');
  expect([asked, list.pagerAPI?.activePage]).toEqual([[1, 2, 2], 1]);
});

test('a search that is cleared while the source does not answer leads back to the page before it', async () => {
  let isThere = true;
  const { list } = create({
    paging: true,
    pagesize: 2,
    searchable: true,
    // Page 2 gets the records from 2 * 2 - 1 = 3 on, which are Part 3 and Part 4.
    source: ({ activePage = 1 }, respond) =>
      void (isThere && respond(parts(2, 2 * activePage - 1), { total: 6 })),
  });
  await press('.pager-next button');
  isThere = false;
  // With the source silent, the search can only look through the rows at hand, 3 and 4. Clearing
  // it must restore them together with page 2 of 3.
  await userEvent.fill($('input')[0] as HTMLElement, '3');
  expect(numbers()).toBe('3');
  await userEvent.fill($('input')[0] as HTMLElement, '');
  expect([numbers(), list.pagerAPI?.state]).toMatchObject(['3,4', { activePage: 2, pages: 3 }]);
});

test('a search that is typed before the rows have come finds them then, and nothing is called empty until then', async () => {
  const asked: ListResponse[] = [];
  const { list } = create({
    dataset: [],
    searchable: true,
    emptyMessage: { title: 'None' },
    source: (_info, respond) => void asked.push(respond),
  });
  const found: unknown[] = [];
  list.element.on('filtered', (_event, { filteredResults }) => void found.push(filteredResults));
  await userEvent.fill($('input')[0] as HTMLElement, '3');
  expect([list.element.text(), found]).toEqual(['', []]);
  // Until this answer there is neither an empty message nor a "filtered" event. Now the waiting
  // term is applied, and one event tells of Part 3.
  asked[0]?.(parts(4));
  expect([numbers(), found]).toMatchObject(['3', [parts(1, 3)]]);

  // New records are sorted and searched as those before them.
  list.setSortColumn({ orderBy: 'name' });
  // All five new names hold a 3, so the search keeps them, and they appear in the descending order
  // set before.
  list.loadData([...parts(1, 3), ...parts(4, 30)], undefined, true);
  expect(numbers()).toBe('33,32,31,30,3');
  await userEvent.fill($('input')[0] as HTMLElement, 'x');
  expect(list.element.text()).toBe('None');
});

test("a template's own boxes select their rows, and follow them", async () => {
  // A click on a label makes the browser click its box as well. The row must count the two as one,
  // or it would be deselected at once.
  const box = '<label class="listview-checkbox"><input type="checkbox">Take</label>';
  const { list, heard } = create({
    template: `<ul>{{#dataset}}<li>${box}<p>{{name}}</p></li>{{/dataset}}</ul>`,
    selectable: 'multiple',
    showCheckboxes: false,
  });
  const ticked = () => numbers('li:has(:checked)');
  await press('.listview-checkbox', 1);
  await press('.listview p', 2);
  expect([ticked(), heard]).toEqual(['2,3', ['selected 2', 'selected 2,3']]);
  // The rows now run 4, 3, 2, 1, so the box at index 1 belongs to Part 3. Unticking it leaves Part
  // 2, which the "deselected" event names.
  list.setSortColumn({ orderBy: 'name' });
  await press('.listview-checkbox input', 1);
  expect([ticked(), heard.at(-1)]).toEqual(['2', 'deselected 2']);
});

test('fields and boxes in the rows are used without selecting the row', async () => {
  const field =
    '<label><input type="checkbox">Used</label><input class="count"><select><option>1<option>2</select>';
  const { heard } = create({ template: `<ul>{{#dataset}}<li><p>{{name}}</p>${field}</li>{{/dataset}}</ul>` });
  await press('label', 1);
  await press('.count', 1);
  // Space and Home are keys of the list too. Inside the field they must type and move the caret:
  // "a b", then c at the start, gives "ca b".
  await userEvent.keyboard('a b{Home}c');
  await userEvent.selectOptions($('select')[1] as HTMLElement, '2');
  expect([$(':checked:checkbox').length, $('.count').eq(1).val(), $('select').eq(1).val(), heard]).toEqual([
    1,
    'ca b',
    '2',
    [],
  ]);
  await press('.listview p', 1);
  expect(heard).toEqual(['selected 2']);
});

test("a field's parts are used without ticking the row, and a colour mark of the row's own ticks it", () => {
  const field =
    '<input class="spinbox"><input class="colorpicker"><input class="slider"><b class="swatch">Red</b>';
  const { heard } = create({
    template: `<ul>{{#dataset}}<li>${field}<p>{{name}}</p></li>{{/dataset}}</ul>`,
    selectable: 'multiple',
  });
  const row = $('.listview li').first();
  row.find('.spinbox').spinbox();
  row.find('.colorpicker').colorpicker();
  row.find('.slider').slider();
  const parts = row.find('.spinbox-control, .colorpicker-container > .swatch, .slider-hit-area');
  // The count of four guards the check: had the selector found nothing, no click would have
  // happened and `heard` would be empty as well.
  expect([parts.trigger('click').length, heard]).toEqual([4, []]);
  // This swatch is no child of a colour picker's container, so its click belongs to the row.
  row.find('b').trigger('click');
  expect(heard).toEqual(['selected 1']);
  row.find('.colorpicker').destroy();
});

test("pressing a field's plus does not choose its row", async () => {
  const { heard } = create({ template: '<ul>{{#dataset}}<li><input class="spinbox"></li>{{/dataset}}</ul>' });
  $('.listview .spinbox').spinbox();
  // Both presses must reach the field, which counts to 2, and neither may select or deselect the
  // row.
  for (let times = 0; times < 2; times++) await press('.spinbox-control.up');
  expect([$('.spinbox').val(), heard]).toEqual(['2', []]);
});

test.each(['as they were', 'changed'])(
  'whoever types while the page sends its records %s is told of once, and has the caret',
  async (how) => {
    const records = (mark = '') => parts(4).map(({ name }, id) => ({ id, name: name + mark }));
    const template = '<ul>{{#dataset}}<li>{{name}}<input></li>{{/dataset}}</ul>';
    const { list } = create({ template, dataset: records() });
    const told: unknown[] = [];
    list.element.on('change', 'input', ({ target }) => void told.push((target as HTMLInputElement).value));
    await press('.listview input', 1);
    // The caret is left between a and d. After the records are loaded, "bc" must land there and
    // give "abcd"; with the caret at the end it would be "adbc".
    await userEvent.keyboard('ad{ArrowLeft}');
    list.loadData(records(how === 'changed' ? '!' : ''));
    await userEvent.keyboard('bc');
    list.loadData(records());
    // The click takes the focus away, which is when a field reports its change. It must do so
    // once, although the list was loaded twice during the entry.
    await userEvent.click(document.body);
    expect([told, $('.listview input').eq(1).val()]).toEqual([['abcd'], 'abcd']);
  },
);

test('whoever types loses no letter when the page draws its records at each of them', async () => {
  const { list } = create({
    template: '<ul>{{#dataset}}<li><input class="qty"><b>{{sum}}</b></li>{{/dataset}}</ul>',
  });
  const told: unknown[] = [];
  const load = (sum = 0): unknown => list.loadData([0, 1].map((id) => ({ id, sum })));
  load();
  // The list is loaded inside the field's own input event. After "3" both sums are 3, and the "5"
  // must still follow in the same entry, so that both become 35.
  list.element.on('input', '.qty', ({ target }) => void load(Number((target as HTMLInputElement).value)));
  list.element.on('change', '.qty', ({ target }) => void told.push((target as HTMLInputElement).value));
  await press('.qty');
  await userEvent.keyboard('35');
  await press('.qty', 1);
  expect([told, $('.qty').val(), $('.listview b').text()]).toEqual([['35'], '35', '3535']);
});

test('a page that loads its records at each "change" hears of an entry once', async () => {
  const { list } = create({ template: '<ul>{{#dataset}}<li><input><b>{{sum}}</b></li>{{/dataset}}</ul>' });
  const told: unknown[] = [];
  const load = (): unknown => list.loadData([0, 1].map((id) => ({ id, sum: told.length })));
  load();
  // In the capture phase the body hears the event before the row does, so the list is loaded
  // before handlers further in have run. The body outlives the test, hence the signal that removes
  // the listener after five seconds.
  document.body.addEventListener(
    'change',
    ({ target }) => {
      told.push((target as HTMLInputElement).value);
      load();
    },
    { capture: true, signal: AbortSignal.timeout(5000) },
  );
  await press('.listview input');
  // Enter reports the entry. Leaving the field, coming back and leaving again must not report it
  // anew, as nothing more was typed.
  await userEvent.keyboard('ab{Enter}');
  await press('.listview input', 1);
  await press('.listview input');
  await press('.listview input', 1);
  expect([told, $('.listview input').val()]).toEqual([['ab'], 'ab']);
});

test('takes the items of a bare list as its records, and leaves rows that the page wrote', () => {
  const bare = new ListView($('<ul class="listview"><li>a &lt; b</li><li>c</li></ul>'));
  // The item's text is read decoded, "a < b", and is escaped again when drawn, so that it shows as
  // the same text.
  expect([bare.records, bare.element.text()]).toEqual([[{ text: 'a < b' }, { text: 'c' }], 'a < bc']);

  const written = $('<div class="listview"><ul><li>Job</li></ul></div>');
  // The second `listview()` call on the same element must leave the settings as they are. The text
  // below is found only if the hover class and the role are set and the click selected nothing.
  written.listview({ selectable: false, hoverable: false }).listview().find('li').trigger('click');
  expect(written.filter('.disable-hover').find('li[role="option"]:not(.is-selected)').text()).toBe('Job');
});
