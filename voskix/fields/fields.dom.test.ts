// What all fields do alike: a form's reset gives them their first value, a second start keeps what the user has done.
import $ from 'jquery';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { controlOf } from '../core/Control';
import '../locale/english';
import './colorpicker/ColorPicker';
import './dropdown/Dropdown';
import './fieldfilter/FieldFilter';
import './fileupload/FileUpload';
import './listbuilder/ListBuilder';
import './searchfield/SearchField';
import './slider/Slider';
import './spinbox/Spinbox';
import './swaplist/SwapList';
import './taglist/TagList';
import './trackdirty/Trackdirty';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  $('body').destroy().empty();
  vi.useRealTimers();
});
const inForm = (markup: string) => $(`<form class="field">${markup}</form>`).appendTo('body');

test('after a reset, each field has the value that it began with', () => {
  const form = inForm(`<input id="color" value="#1A1A1A"><input id="named" value="#EFAA30">
    <input id="photo" type="file" value="old.pdf"><input id="level">
    <select id="sites" multiple><option selected>North<option>South</select>`);
  const color = form.find('#color').colorpicker();
  const named = form.find('#named').colorpicker({ showLabel: true });
  const photo = controlOf(form.find('#photo').fileupload(), 'fileupload');
  const level = controlOf(form.find('#level').slider({ value: 20 }), 'slider');
  const sites = controlOf(form.find('#sites').dropdown({ multiple: true }), 'dropdown');
  const state = () => [
    color.val(),
    [named.val(), named.attr('value')],
    photo?.textInput.val(),
    level?.value(),
    sites?.selectedValues,
  ];
  const first = state();
  expect(first).toEqual(['#1A1A1A', ['Amber06', '#EFAA30'], 'old.pdf', [20], ['North']]);
  color.val('#ffffff').trigger('change');
  named.val('').trigger('change');
  photo?.clearUploadFile();
  level?.setValue(70);
  sites?.selectAll(true);
  expect(state()).toEqual(['#FFFFFF', ['', ''], '', [70], ['North', 'South']]);
  (form[0] as HTMLFormElement).reset();
  vi.advanceTimersByTime(10);
  expect(state()).toEqual(first);
});

test('a second start keeps what the user has done, unless the caller gives something else', () => {
  const form = inForm(`<div id="steps" class="listbuilder"><div class="listview"></div></div>
    <div id="tags"></div><input id="find"><input id="city">`);
  const steps = form.find('#steps').listbuilder({ dataset: [{ text: 'A' }, { text: 'B' }] });
  const tags = form
    .find('#tags')
    .taglist({ tags: ['x', 'y'].map((content) => ({ content, dismissible: true })) });
  const find = form.find('#find').searchfield({ categories: ['Jobs', 'Parts'], categoryMultiselect: true });
  const city = form.find('#city').fieldfilter({
    dataset: [
      { text: 'Equals', value: '=' },
      { text: 'Contains', value: '~' },
    ],
  });
  controlOf(steps, 'listbuilder')?.select('first');
  controlOf(steps, 'listbuilder')?.deleteItem();
  controlOf(tags, 'taglist')?.tags[0]?.dismiss();
  controlOf(find, 'searchfield')?.list.children().last().addClass('is-checked');
  controlOf(city, 'fieldfilter')?.setFilterType('~');
  const state = () => [
    steps.find('li .item-content').text().trim(),
    tags.find('.tag-content').text(),
    controlOf(find, 'searchfield')?.getSelectedCategories().text(),
    controlOf(city, 'fieldfilter')?.ddApi?.selectedValues,
  ];
  expect(state()).toEqual(['B', 'y', 'Parts', ['~']]);
  steps.listbuilder();
  tags.taglist();
  find.searchfield();
  city.fieldfilter();
  expect(state()).toEqual(['B', 'y', 'Parts', ['~']]);
  steps.listbuilder({ dataset: [{ text: 'C' }] });
  expect(state()[0]).toBe('C');
});

test('a tracked field is unchanged when its first value is back', () => {
  const form = inForm(
    '<input id="hours" type="number" value="5"><input type="radio" name="r" checked><input type="radio" name="r">',
  );
  const hours = form.find('#hours').attr('data-trackdirty', 'true').trackdirty();
  const spinbox = controlOf(hours.spinbox(), 'spinbox');
  const radios = form.find(':radio').attr('data-trackdirty', 'true').trackdirty();
  const dirty = () => form.find('.dirty').length;
  spinbox?.increaseValue();
  radios.eq(1).prop('checked', true).trigger('change');
  expect(dirty()).toBe(3);
  spinbox?.decreaseValue();
  radios.eq(0).prop('checked', true).trigger('change');
  expect(dirty()).toBe(0);
});

test('a file field leaves the text field beside it alone', () => {
  const form = inForm('<input type="text" id="note" value="Kept"><input type="file" id="photo">');
  const photo = controlOf(form.find('#photo').fileupload(), 'fileupload');
  expect([form.find('#note').val(), photo?.textInput.attr('id'), photo?.svg.length]).toEqual([
    'Kept',
    'photo-filename',
    1,
  ]);
});

test('a swap list that keeps its items gives each away once', () => {
  const lists = ['available', 'selected'].map(
    (name) => `<div class="${name}"><div class="listview"></div></div>`,
  );
  const element = inForm(`<div class="swaplist">${lists.join('')}</div>`).find('.swaplist');
  const dataset = { available: [{ id: 1, text: 'A' }], selected: [] };
  const swap = controlOf(element.swaplist({ ...dataset, keepInList: { available: true } }), 'swaplist');
  for (let time = 0; time < 2; time++) {
    swap?.listOf('.available')?.select(0);
    swap?.moveElements('.available', '.selected');
  }
  expect([swap?.dataset.available.length, swap?.dataset.selected.length]).toEqual([1, 1]);
});
