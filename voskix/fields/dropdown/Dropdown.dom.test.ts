/*
 * Checks what the dropdown does to its select, its rows and its events, without any need of a
 * layout. The helper puts a labelled select into a form and notes in order the 'change' and
 * 'listclosed' events that follow, so a test can compare the value and what was announced. Time
 * stands still until a test advances it, which decides whether a typed word is finished. Sources
 * often just store their answer function, so that a test can answer late, or in another order than
 * asked. The fake clock has to be there before a dropdown is made, and stays until it is
 * destroyed.
 */
import $ from 'jquery';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '../../locale/english';
import type { Given } from '../../core/settings';
import { Dropdown, type DropdownSettings } from './Dropdown';
import type { SourceAnswer } from './settings';

/**
 * Purifier is disabled and also begins with "Pu", so it would show up wherever a search or jump
 * failed to pass over it.
 */
const PARTS = '<option>Gasket<option>Pipe<option>Pump<option disabled>Purifier<option>Valve';
/**
 * B is the second of its group, so moving the chosen option to the front changes the order
 * visibly.
 */
const GROUPS =
  '<optgroup label="Van"><option>A<option selected>B</optgroup><optgroup label="Depot"><option>C</optgroup>';

function create(options: string, settings: Given<DropdownSettings> = {}, attributes = '') {
  const field = $(`<form class="field"><label>Part</label><select ${attributes}>${options}</select></form>`);
  const select = field.appendTo('body').find('select');
  const dropdown = new Dropdown(select, settings);
  const heard: string[] = [];
  // A closing for the reason 'select' is noted as "listclosed select"; an event without a reason
  // is noted by its type alone.
  select.on(
    'change listclosed',
    (event, reason) => void heard.push([event.type, reason ?? []].flat().join(' ')),
  );
  return { dropdown, select, heard };
}
/**
 * Includes the headings of groups, as they are items of the list too.
 */
const shown = (): string[] => Array.from($('#listbox li').not('.hidden'), (item) => item.textContent);
/**
 * Compares the whole text of a row, badge included, and clicks the first that fits. If none does,
 * nothing is clicked.
 */
const pick = (text: string) =>
  $('#listbox li')
    .filter((_, item) => item.textContent === text)[0]
    ?.click();
/**
 * Advances the clock by 300 ms, so that the pause after which a term counts is over.
 */
function search(term: string): void {
  $('#dropdown-search').val(term).trigger('input');
  vi.advanceTimersByTime(300);
}

beforeEach(() => void vi.useFakeTimers());
// The dropdowns are destroyed while the clock is still fake, and the spies are taken back last.
afterEach(() => {
  for (const select of $('select')) $(select).data('dropdown')?.destroy();
  $('body').empty();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

// A browser sends "touchcancel" when it takes a touch over for scrolling, so "touchstart" alone
// must not open the list.
test('a finger that begins to scroll on the field opens no list', () => {
  const [field] = create(PARTS).dropdown.pseudoElem;
  for (const type of ['touchstart', 'touchcancel']) field?.dispatchEvent(new Event(type, { bubbles: true }));
  expect($('#listbox').length).toBe(0);
});

// An attribute wins over a given setting: "false" turns 'all' into 'none'. The flags
// `moveSelectedToTop` and `reloadSourceOnOpen` arrive as `moveSelected: 'all'` and `reload:
// 'open'`. On a select of one, the list closes at a choice whatever the attribute says.
test.each([
  ['class="dropdown-sm text-align-center"', {}, 'dropdown input-sm text-align-center dropdown-sm', {}],
  ['class="input-md" multiple', {}, 'dropdown dropdown-md', { multiple: true }],
  ['data-move-selected="false"', { moveSelected: 'all' }, 'dropdown', { moveSelected: 'none' }],
  ['data-maxselected="2"', { moveSelectedToTop: true }, 'dropdown', { moveSelected: 'all', maxSelected: 2 }],
  [
    'data-close-on-select="false"',
    { reloadSourceOnOpen: true },
    'dropdown',
    { closeOnSelect: true, reload: 'open' },
  ],
] as const)('reads %s', (attributes, given, classes, settings) => {
  const { dropdown } = create(PARTS, given, attributes);
  expect(dropdown.pseudoElem.attr('class')).toBe(classes);
  expect(dropdown.settings).toMatchObject(settings);
});

test('follows the select at "updated" and after a reset, in the same field', () => {
  const { dropdown, select } = create(PARTS, {}, 'maxlength="4"');
  const { pseudoElem } = dropdown;
  select.val('Valve').attr('readonly', '').trigger('updated');
  // `maxlength` cuts the visible text to "Valv", while the label for screen readers keeps the full
  // name.
  expect([pseudoElem.text(), pseudoElem.attr('aria-label')]).toEqual(['Part Valv', 'Part, Valve']);
  dropdown.open();
  expect(dropdown.isOpen()).toBe(false);
  document.forms[0]?.reset();
  // The "reset" event comes before the browser puts the values back, so the field can follow only
  // a moment later.
  vi.advanceTimersByTime(1);
  expect($('div.dropdown').is(pseudoElem) && pseudoElem.text()).toBe('Part Gask');
});

// A browser's own reset would choose the first option, Pipe, though the select began with no
// choice. The value set right after the reset must also survive the timer, hence the two readings.
test.each([null, 'Pump'])(
  'a reset chooses nothing where nothing was chosen, and leaves the next record: %s',
  (next) => {
    const { dropdown, select } = create('', { source: ['Pipe', 'Pump'] });
    dropdown.open();
    pick('Pipe');
    document.forms[0]?.reset();
    if (next) select.val(next);
    const atOnce = select.val();
    vi.advanceTimersByTime(1);
    expect([atOnce, select.val()]).toEqual([next, next]);
  },
);

test('a reset chooses the first one of options that the page has brought late, as the browser does', () => {
  const { select } = create('');
  select.html(PARTS).val('Valve');
  document.forms[0]?.reset();
  expect(select.val()).toBe('Gasket');
});

test('what the page chooses, as from a record, shows at its "change"', () => {
  const { dropdown, select } = create(PARTS);
  select.val('Pump').trigger('change');
  expect(dropdown.pseudoElem.text()).toBe('Part Pump');
});

test('other options show in the field, and in its open list without closing it', async () => {
  const { dropdown, select } = create('<option>North<option>South');
  dropdown.open();
  select.html('<option>East<option>West');
  // No event is triggered here: the change of the options is noticed by itself in a microtask.
  await Promise.resolve();
  expect([dropdown.pseudoElem.text(), shown()]).toEqual(['Part East', ['East', 'West']]);
  select.find('option').first().text('Coast');
  await Promise.resolve();
  expect([dropdown.pseudoElem.text(), shown()]).toEqual(['Part Coast', ['Coast', 'West']]);
  dropdown.highlightOption(select.find('option').last());
  // These are new elements, so the highlight on West cannot be kept by element, nor by position,
  // which goes from 1 to 2.
  select.html('<option>East<option>Middle<option>West');
  await Promise.resolve();
  expect(dropdown.highlighted?.option.text).toBe('West');
});

// The "data-" attribute stands on the select and on the drawn field alike, so code that goes
// through the matches reads and writes both, and they have to agree.
test('a form that is collected or filled by a "data-" attribute finds the choice twice', () => {
  const { select } = create(PARTS, {}, 'data-name="part"');
  select.val('Pump');
  const found = $('[data-name="part"]').get().reverse();
  expect(found.map((each) => $(each).val())).toEqual(['Pump', 'Pump']);
  for (const each of found) $(each).val('Pipe');
  expect(found.map((each) => $(each).val())).toEqual(['Pipe', 'Pipe']);
  select.prop('selectedIndex', -1);
  // Reads the property directly, because jQuery's `val()` gives null for a select without a
  // choice.
  expect(found.map((each) => Reflect.get(each, 'value'))).toEqual(['', '']);
});

test('whoever hears a choice of several can ask for the last one', () => {
  const { dropdown, select } = create(PARTS, { multiple: true }, 'multiple');
  const last: unknown[] = [];
  // The property must already name the new choice while 'selected' is being heard.
  select.on('selected', () => void last.push(dropdown.previousActiveDescendant));
  for (const part of ['Gasket', 'Pump']) dropdown.selectOption(part);
  expect(last).toEqual(['Gasket', 'Pump']);
});

// 'group' moves B to the front of Van, and 'all' puts it under a heading of its own at the top.
// Without groups, 'group' too makes such a heading, and the rest comes under "All".
test.each([
  ['none', GROUPS, 'Van A B Depot C'],
  ['group', GROUPS, 'Van B A Depot C'],
  ['all', GROUPS, 'Selection B Van A Depot C'],
  ['group', '<option>A<option selected>B', 'Selection B All A'],
] as const)('moveSelected "%s" orders the list (%#)', (moveSelected, options, expected) => {
  create(options, { moveSelected }).dropdown.open();
  expect(shown().join(' ')).toBe(expected);
});

test('a search is text: it marks matches, keeps badges and hidden options, and drops empty groups', () => {
  create(`<optgroup label="Van"><option data-badge="3">R&amp;D &lt;(amp<option class="hidden">(amp</optgroup>
    <optgroup label="Depot"><option>Pump</optgroup>`).dropdown.open();
  // The bracket would break an unescaped pattern, and "amp" also occurs in the markup of
  // "R&amp;D", where nothing may be marked.
  search('(AMP');
  expect(shown()).toEqual(['Van', 'R&D <(amp3']);
  expect($('.dropdown-highlight').text()).toBe('(amp');
  // The 3 is in the badge alone, which a search does not look at.
  search('3');
  expect(shown()).toEqual([]);
  search('');
  // Two headings and two options are back; the option with the class "hidden" stays hidden.
  expect([shown().length, $('.dropdown-highlight, .search-mode').length]).toEqual([4, 0]);
});

test('the marks follow the term as it grows and shrinks', () => {
  create('<option>Pump pipe').dropdown.open();
  // Each term starts from the marks of the one before. Tags are written as "|", so "Pum|p |pipe"
  // means that "p " is marked, and an unmarked text has no bar.
  const marked = ['p', 'pi', 'p ', 'pump pipe', ''].map((term) => {
    search(term);
    return $('#list-option-0')
      .html()
      .replace(/<[^>]+>/g, '|');
  });
  expect(marked).toEqual(['|P|um|p| |p|i|p|e', 'Pump |pi|pe', 'Pum|p |pipe', '|Pump pipe|', 'Pump pipe']);
});

test('a pick is announced once, and tells options of equal value apart', () => {
  // B and C have the same value, so a choice made by value would end at index 1. The quote in it
  // would also break a selector that was put together carelessly.
  const { dropdown, select, heard } = create("<option>A<option value='1\"'>B<option value='1\"'>C");
  for (const text of ['C', 'C']) {
    dropdown.open();
    pick(text);
  }
  // The second pick of C changes nothing, so the list closes without another 'change'.
  expect([select.prop('selectedIndex'), ...heard]).toEqual([
    2,
    'change',
    'listclosed select',
    'listclosed select',
  ]);
});

// "p" fits Pipe, Pump and Purifier, but the last is disabled. Without `selectAllFilterOnly` the
// options outside the search are chosen as well, and with a limit of 1 the choice ends after Pipe.
test.each([
  [{}, ['Pipe', 'Pump']],
  [{ selectAllFilterOnly: false }, ['Gasket', 'Pipe', 'Pump', 'Valve']],
  [{ maxSelected: 1 }, ['Pipe']],
])('select-all during a search with %o, and back', (settings, expected) => {
  const { dropdown } = create(PARTS, {
    multiple: true,
    showSelectAll: true,
    closeOnSelect: false,
    ...settings,
  });
  dropdown.open();
  search('p');
  pick('Select all');
  expect(dropdown.selectedValues).toEqual(expected);
  pick('Select all');
  expect(dropdown.selectedValues).toEqual([]);
});

test('a dismissed tag is dropped from the value, and that is announced', () => {
  const { select, heard } = create(
    '<option selected>&lt;b&gt;A<option selected>B',
    { showTags: true },
    'multiple',
  );
  // The markup in the option's text has to appear as text and not as a bold A.
  expect($('.tag-content').first().text()).toBe('<b>A');
  $('.btn-dismissible')[0]?.click();
  // The last 0 tells that dismissing a tag does not open the list.
  expect([select.val(), heard, $('.tag').length, $('#dropdown-list').length]).toEqual([
    ['B'],
    ['change'],
    1,
    0,
  ]);
});

test('letters jump through the closed field, around and past what is disabled', () => {
  const { dropdown, select } = create(PARTS, { noSearch: true });
  const values = [...'ppp'].map((key) => {
    dropdown.pseudoElem.trigger($.Event('keydown', { key }));
    // Ends the pause, so the next "p" jumps on. From Gasket that gives Pipe, then Pump, then past
    // Purifier and Valve around to Pipe.
    vi.advanceTimersByTime(300);
    return select.val();
  });
  expect(values).toEqual(['Pipe', 'Pump', 'Pipe']);
});

test('only the last answer of a source counts, and a search never changes the value', () => {
  const answers: Record<string, SourceAnswer> = {};
  const { dropdown, select } = create('<option value="g">Gasket', {
    reload: 'typeahead',
    // Stores each answer function under its term, so that they can be called in any order.
    source: (answer, term) => Object.assign(answers, { [term]: answer }),
  });
  dropdown.open();
  search('p');
  search('pi');
  // The answer for "pi" comes first, and the late one for "p" must not replace it. Copper stays
  // although it lacks "pi", as the source has done the filtering.
  answers.pi?.([{ value: 'p', label: 'Pipe 1/2"' }, 'Copper']);
  answers.p?.(['Pump']);
  expect([shown(), $('.dropdown-highlight').text()]).toEqual([['Pipe 1/2"', 'Copper'], 'Pi']);
  dropdown.close();
  // The answer held no Gasket, yet the choice outlives it.
  expect([select.val(), dropdown.pseudoElem.text()]).toEqual(['g', 'Part Gasket']);
});

test('an address that fails leaves the options, and is asked again', () => {
  const getJSON = vi.spyOn($, 'getJSON');
  const { dropdown } = create('<option>Gasket', {}, 'data-source="/parts"');
  // One request fails, one succeeds, and the third opening gets no request at all. It must live on
  // the options it already has.
  const lists = [
    $.Deferred().reject(),
    $.Deferred().resolve([{ group: 'Van', options: ['Pump'] }]),
    undefined,
  ].map((request) => {
    getJSON.mockReturnValue(request as never);
    dropdown.open();
    const texts = shown();
    dropdown.close();
    return texts;
  });
  expect(lists).toEqual([['Gasket'], ['Van', 'Pump'], ['Van', 'Pump']]);
});

test('setCode asks the source for a value that is not there yet', () => {
  const { dropdown, select, heard } = create('', { source: ['Pipe', 'Pump'] });
  dropdown.setCode('Pump');
  // The array answers at once. A code set by the page is no choice of the user, so no 'change' is
  // heard.
  expect([select.val(), heard]).toEqual(['Pump', []]);
});

test.each([
  ['', 'Seal', null],
  ['<option value="">', 'Seal', ''],
  ['', 'Pump', 'Pump'],
  ['<option value="">', undefined, ''],
])('after "%s" and a record with Pipe, the code %s gives %j', (blank, code, value) => {
  const answers: SourceAnswer[] = [];
  const { dropdown, select } = create(`${blank}<option selected>Pipe`, {
    source: (answer) => answers.push(answer),
  });
  dropdown.setCode(code);
  // Until the source answers, Pipe from the earlier record must not show. The value is '' where
  // there is a blank option, and null where there is none.
  expect([select.val(), dropdown.pseudoElem.text()]).toEqual([blank ? '' : null, 'Part ']);
  answers[0]?.(['Pipe', 'Pump']);
  expect(select.val()).toBe(value);
});

// Pump is among the options that arrive in the end, but by then the choice of Gasket has replaced
// the waiting code.
test.each(['updated', ''])(
  'a code that the source lacks is forgotten once something else is chosen, and told by "%s"',
  (event) => {
    const answers: SourceAnswer[] = [];
    const { dropdown, select } = create('<option>Gasket<option selected>Pipe', {
      source: (answer) => answers.push(answer),
    });
    dropdown.setCode('Pump');
    select.val('Gasket').trigger(event);
    answers[0]?.(['Gasket', 'Pipe', 'Pump']);
    expect(select.val()).toBe('Gasket');
  },
);

// The code goes before the source's own mark, which counts only if the code is not among the
// options.
test.each([
  ['Pump', 'Pump'],
  ['Seal', 'Valve'],
])('with the code %s, a source that marks Valve gives %s', (code, value) => {
  const { dropdown, select } = create('', { source: ['Pump', { value: 'Valve', selected: true }] });
  dropdown.setCode(code);
  expect(select.val()).toBe(value);
});

// There is no source here, so the code stays waiting until the page itself brings the options and
// says "updated".
test.each(['', '<option>Gasket<option selected>Pipe'])(
  'a code waits for the options with which the page replaces "%s"',
  (options) => {
    const { dropdown, select } = create(options);
    dropdown.setCode('Pump');
    select.html(PARTS).trigger('updated');
    expect(select.val()).toBe('Pump');
  },
);

test('a replaced source cannot answer any more, and the new one is asked', () => {
  const answers: SourceAnswer[] = [];
  const { dropdown, select } = create('<option>Gasket', { source: (answer) => answers.push(answer) });
  dropdown.open();
  dropdown.updated({ source: ['Pipe'] });
  // Calls the answer function of the source that has been replaced, which must have no effect.
  answers[0]?.(['Pump']);
  expect(select.text()).toBe('Gasket');
  dropdown.open();
  expect(shown()).toEqual(['Pipe']);
});

test('while a source is asked, no key chooses a row of the list before', () => {
  const answers: SourceAnswer[] = [];
  const { dropdown, select, heard } = create('<option>Gasket<option selected>Pump', {
    reload: 'typeahead',
    source: (answer) => answers.push(answer),
  });
  dropdown.open();
  answers[0]?.(['Gasket', 'Seal']);
  // Enter follows the typing with no time in between, so it is this key that ends the pause and
  // asks the source. Until the answer is there, it may neither pick Gasket or Seal nor close the
  // list.
  $('#dropdown-search')
    .val('val')
    .trigger('input')
    .trigger($.Event('keydown', { key: 'Enter' }));
  expect([select.val(), heard, dropdown.isOpen()]).toEqual(['Pump', [], true]);
  answers[1]?.(['Valve']);
  $('#dropdown-search').trigger($.Event('keydown', { key: 'Enter' }));
  expect([select.val(), heard]).toEqual(['Valve', ['change', 'listclosed select']]);
});

test('on a closed multiple dropdown a letter opens the list and chooses nothing', () => {
  for (const noSearch of [true, false]) {
    const { dropdown } = create(PARTS, { noSearch, multiple: true });
    // In a multiple dropdown the letter merely highlights Pipe, whether or not there is a search
    // field, since choosing it would add to the value unasked.
    dropdown.pseudoElem.trigger($.Event('keydown', { key: 'p' }));
    vi.advanceTimersByTime(300);
    expect([dropdown.isOpen(), dropdown.highlighted?.text, dropdown.selectedValues]).toEqual([
      true,
      'Pipe',
      [],
    ]);
    dropdown.close();
    // Tab comes before the pause is over, and the unfinished letter still chooses nothing.
    dropdown.pseudoElem.trigger($.Event('keydown', { key: 'p' })).trigger($.Event('keydown', { key: 'Tab' }));
    expect([dropdown.isOpen(), dropdown.selectedValues]).toEqual([false, []]);
  }
});

// The fake clock keeps the later rows from being drawn by themselves, so the key has to bring them
// about.
test.each([
  ['End', '', 'Part 299'],
  ['Enter', 'part 298', 'Part 298'],
  ['Tab', 'part 297', 'Part 297'],
])('%s after "%s" reaches a row that is not drawn yet', (key, term, value) => {
  const { dropdown, select } = create(
    Array.from({ length: 300 }, (_, index) => `<option>Part ${index}`).join(''),
  );
  dropdown.open();
  expect(shown()).toHaveLength(200);
  if (term) $('#dropdown-search').val(term).trigger('input');
  // After End, the second key picks the highlighted row. After Enter or Tab the choice is already
  // made and the search field is gone, so that key reaches nothing.
  for (const each of [key, 'Enter']) $('#dropdown-search').trigger($.Event('keydown', { key: each }));
  expect(select.val()).toBe(value);
});
