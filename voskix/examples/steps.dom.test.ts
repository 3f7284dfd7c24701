// Matters that controls answer on several ways: by key and by click, at once and late.
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import '../components';
import { controlOf } from '../core/Control';
import { ListFilter } from '../fields/listfilter/ListFilter';
import { Locale } from '../locale/english';
import '../page/findComponents';
import { loadCulture } from '../testing/cultures';

afterEach(() => {
  vi.useRealTimers();
  $('body').destroy().empty();
});
const page = (markup: string): JQuery => $('<form>').html(markup).appendTo('body').initialize();

test('a dropdown keeps quotes, a code that comes before its option, and what the page has hidden', () => {
  const select = page('<select class="dropdown"></select>').find('select');
  const dropdown = controlOf(select, 'dropdown');
  dropdown?.setCode('1/2"');
  select.append(new Option('Half an inch', '1/2"'), new Option('One inch', '1"'));
  dropdown?.updated();
  expect(dropdown?.selectedValues).toEqual(['1/2"']);

  const several = page(
    '<select class="multiselect" multiple><option>a<option class="hidden">b<option>c</select>',
  );
  const multiple = controlOf(several.find('select'), 'dropdown');
  multiple?.selectAll(true);
  expect(multiple?.selectedValues).toEqual(['a', 'c']);
});

test('a dismissed tag stays dismissed when the source offers it again at the next opening', () => {
  const entries = [{ value: 'a', selected: true }, { value: 'b', selected: true }, { value: 'c' }];
  const source = (answer: (given: object[]) => void): void => {
    answer(entries);
    entries.push({ value: 'd' });
  };
  const select = page('<select class="multiselect" multiple></select>').find('select');
  const dropdown = controlOf(select, 'dropdown');
  dropdown?.updated({ source, reload: 'open', showTags: true } as never);
  dropdown?.open();
  dropdown?.closeList('cancel');
  expect(dropdown?.selectedValues).toEqual(['a', 'b']);
  $('.btn-dismissible')[0]?.click();
  dropdown?.open();
  expect([dropdown?.selectedValues, $('#dropdown-list .is-selected').text()]).toEqual([['b'], 'b']);
});

test.each([
  ['pump ', 'wordStartsWith', ['pump']],
  ['x', null, ['pump', 'valve']],
] as const)('the term "%s" with the mode %s finds %j', (term, filterMode, found) => {
  expect(new ListFilter({ filterMode }).filter(['pump', 'valve'], term)).toEqual(found);
});

test('a colour without a name stays at Enter', () => {
  const field = page('<div class="field"><input class="colorpicker" value="#123456"></div>').find('input');
  field.colorpicker({ showLabel: true });
  field.trigger($.Event('keydown', { key: 'Enter' }));
  expect(controlOf(field, 'colorpicker')?.getHexValue()).toBe('#123456');
});

test('an area whose trigger lies in its header opens', () => {
  const area = page(
    '<div class="expandable-area" data-options="{trigger: more}"><div class="expandable-header"><button type="button" id="more">More</button></div><div class="expandable-pane">All</div></div>',
  ).find('.expandable-area');
  area.find('button').trigger('click');
  expect(controlOf(area, 'expandablearea')?.isExpanded()).toBe(true);
});

test('in selectable cards a box ticks, a link leads on, and only the card itself selects', async () => {
  const cards = $(
    '<div><div class="card"><div class="card-content"><input type="checkbox" id="own"><a href="#job">Job</a><p>Text</p></div></div></div>',
  )
    .appendTo('body')
    .cards({ selectable: 'single' });
  const selected = vi.fn();
  cards.on('selected', selected);
  const click = (selector: string) =>
    cards.find(selector)[0]?.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }));
  expect([click('#own'), cards.find('#own').prop('checked'), click('a')]).toEqual([true, true, true]);
  await new Promise((done) => setTimeout(done, 5));
  expect(selected).not.toHaveBeenCalled();
  click('p');
  await new Promise((done) => setTimeout(done, 5));
  expect(selected).toHaveBeenCalledTimes(1);
});

test('a culture file that stalls keeps no control from starting', async () => {
  vi.useFakeTimers();
  const form = $('<form><input class="spinbox"><input class="datepicker"></form>')
    .appendTo('body')
    .initialize('fi-FI');
  const isStarted = () => controlOf(form.find('input'), 'spinbox') !== undefined;
  expect(isStarted()).toBe(false);
  vi.advanceTimersByTime(6000);
  expect(isStarted()).toBe(true);
  const pattern = () => controlOf(form.find('.datepicker'), 'datepicker')?.pattern;
  expect(pattern()).toBe('M/d/yyyy');
  await loadCulture('fi-FI');
  $('script[src$="fi-FI.js"]')[0]?.dispatchEvent(new Event('load'));
  expect(pattern()).toBe('d.M.yyyy');
  Locale.set('en-US');
});

test('a text may be dragged on a page with an upload area, and a file is not opened', () => {
  $('<div class="fileupload-advanced">').appendTo('body').fileuploadadvanced();
  const drop = (type: string) =>
    document.body.dispatchEvent(
      Object.assign(new Event('drop', { bubbles: true, cancelable: true }), {
        dataTransfer: { types: [type], files: [] },
      }),
    );
  expect([drop('text/plain'), drop('Files')]).toEqual([true, false]);
});

test('an item that a list keeps comes into another only once', () => {
  const list = (name: string) =>
    `<div class="card ${name}"><div class="card-content"><div class="listview"></div></div></div>`;
  const host = $('<div class="swaplist">')
    .html(['available', 'selected', 'full-access'].map(list).join(''))
    .appendTo('body')
    .swaplist({ available: [{ id: 1, value: 'a', text: 'A' }], keepInList: { available: true } } as never);
  const swap = controlOf(host, 'swaplist');
  const move = (from: string, to: string) => {
    const source = swap?.listOf(from);
    source?.select(source.rows.first());
    swap?.moveElements(from, to);
  };
  move('.available', '.selected');
  move('.available', '.full-access');
  move('.selected', '.full-access');
  expect(host.find('.full-access li').length).toBe(1);
});
