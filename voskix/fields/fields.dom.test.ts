// What all fields do alike: a form's reset gives them their first value, a second start keeps what the user has done.
import $ from 'jquery';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { controlOf } from '../core/Control';
import '../datagrid/lookup/Lookup';
import '../dates/datepicker/DatePicker';
import '../dates/timepicker/TimePicker';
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

// Timers stand still until a test moves the clock on, as the one about the reset does. Promises
// still resolve, so other tests can simply await one.
beforeEach(() => void vi.useFakeTimers());
// The controls end while the clock is still a fake one, so a timer that is set on the way out
// doesn't run into the next test.
afterEach(() => {
  $('body').destroy().empty();
  vi.useRealTimers();
});
/**
 * The form is itself the .field, so all controls of a test share one field. That makes it easy to
 * notice when one of them reaches for its neighbour's elements.
 */
const inForm = (markup: string) => $(`<form class="field">${markup}</form>`).appendTo('body');

test('after a reset, each field has the value that it began with', () => {
  const form = inForm(`<input id="color" value="#1A1A1A"><input id="named" value="#EFAA30">
    <input id="photo" type="file" value="old.pdf"><input id="level">
    <select id="sites" multiple><option selected>North<option>South</select>`);
  const color = form.find('#color').colorpicker();
  // With showLabel the input shows a name, Amber06, while its value attribute keeps #EFAA30. This
  // is why the state below reads both.
  const named = form.find('#named').colorpicker({ showLabel: true });
  const photo = controlOf(form.find('#photo').fileupload(), 'fileupload');
  const level = controlOf(form.find('#level').slider({ value: 20 }), 'slider');
  const sites = controlOf(form.find('#sites').dropdown({ multiple: true }), 'dropdown');
  // Called three times: at the start, after the changes and after the reset. The first result is
  // what the last one must equal.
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
  // Proves that all five have really changed, or the check after the reset would mean nothing. The
  // colour written as #ffffff comes back in capitals.
  expect(state()).toEqual(['#FFFFFF', ['', ''], '', [70], ['North', 'South']]);
  (form[0] as HTMLFormElement).reset();
  // The browser fires "reset" before it puts the first values back, so a control can read them
  // only a little later. The fake clock has to move for that.
  vi.advanceTimersByTime(10);
  expect(state()).toEqual(first);
});

test('a second start keeps what the user has done, unless the caller gives something else', () => {
  const form = inForm(`<div id="steps" class="listbuilder"><div class="listview"></div></div>
    <div id="tags"></div><input id="find"><input id="city">`);
  // Two items and two tags, so that after one has gone there is one left to tell the kept state
  // from an empty one.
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
  // Deletes the selected item, so the selection in the line before is needed. A goes and B stays.
  controlOf(steps, 'listbuilder')?.deleteItem();
  controlOf(tags, 'taglist')?.tags[0]?.dismiss();
  // Sets the class directly, as the mark of a category that the user has ticked. The last category
  // is Parts.
  controlOf(find, 'searchfield')?.list.children().last().addClass('is-checked');
  controlOf(city, 'fieldfilter')?.setFilterType('~');
  const state = () => [
    steps.find('li .item-content').text().trim(),
    tags.find('.tag-content').text(),
    controlOf(find, 'searchfield')?.getSelectedCategories().text(),
    controlOf(city, 'fieldfilter')?.ddApi?.selectedValues,
  ];
  expect(state()).toEqual(['B', 'y', 'Parts', ['~']]);
  // A call without options on an element that has its control starts it a second time. What was
  // first given, such as the items A and B, must not come back.
  steps.listbuilder();
  tags.taglist();
  find.searchfield();
  city.fieldfilter();
  expect(state()).toEqual(['B', 'y', 'Parts', ['~']]);
  // Here the caller does give a dataset, which wins over what the user has left: C takes the place
  // of B.
  steps.listbuilder({ dataset: [{ text: 'C' }] });
  expect(state()[0]).toBe('C');
});

test('a tracked field is unchanged when its first value is back', () => {
  const form = inForm(
    '<input id="hours" type="number" value="5"><input type="radio" name="r" checked><input type="radio" name="r">',
  );
  // Tracking begins before anything changes, so that 5 is the value to compare with.
  const hours = form.find('#hours').attr('data-trackdirty', 'true').trackdirty();
  const spinbox = controlOf(hours.spinbox(), 'spinbox');
  const radios = form.find(':radio').attr('data-trackdirty', 'true').trackdirty();
  const dirty = () => form.find('.dirty').length;
  spinbox?.increaseValue();
  radios.eq(1).prop('checked', true).trigger('change');
  // The three are the number and both radio buttons. Choosing the second takes the tick from the
  // first, which then differs from its start as well, though the event came from the second alone.
  expect(dirty()).toBe(3);
  spinbox?.decreaseValue();
  radios.eq(0).prop('checked', true).trigger('change');
  // The number went from 5 up and back down, and the first radio button is ticked again. Changes
  // that cancel out must leave no mark.
  expect(dirty()).toBe(0);
});

test.each(['input', 'change'])('what a record writes into the fields shows at "%s"', (event) => {
  const form = inForm(`<select id="site"><option>North<option>South</select><input id="level" value="10">
    <input id="color"><input id="named"><input id="hours" value="0" min="0" max="5">`);
  const site = controlOf(form.find('#site').dropdown(), 'dropdown');
  const level = controlOf(form.find('#level').slider(), 'slider');
  const color = controlOf(form.find('#color').colorpicker(), 'colorpicker');
  const named = form.find('#named').colorpicker({ showLabel: true });
  const hours = controlOf(form.find('#hours').spinbox(), 'spinbox');
  // Lowers the maximum from 5 to 2 after the start, so the spinbox has to read it again at the
  // event and not rely on what it found first.
  form.find('#hours').attr('max', 2);
  const record = { site: 'South', level: '60', color: '#EFAA30', named: '#EFAA30', hours: '2' };
  for (const [id, value] of Object.entries(record)) form.find(`#${id}`).val(value).trigger(event);
  // Looks at what the controls have drawn rather than at the inputs, which hold the text anyway.
  // At 2 the hours have reached the new maximum, so "up" is disabled, while "down" is free because
  // the minimum is 0.
  expect([
    site?.pseudoElem.text().trim(),
    level?.value(),
    color?.swatch.css('background-color'),
    named.val(),
    ['aria-valuenow', 'aria-valuemax'].map((name) => hours?.element.attr(name)),
    [hours?.buttons.down, hours?.buttons.up].map((button) => button?.hasClass('is-disabled')),
  ]).toEqual(['South', [60], 'rgb(239, 170, 48)', 'Amber06', ['2', '2'], [false, true]]);
});

test('React draws a field anew: what the user has entered stays, and a first value may come late', async () => {
  const form = inForm('<input id="level"><input id="color"><input id="hours">');
  const level = controlOf(form.find('#level').slider(), 'slider');
  const color = controlOf(form.find('#color').colorpicker(), 'colorpicker');
  form.find('#hours').spinbox();
  // Imitates a redraw: the type attribute goes and the default value is set again, without an
  // event that would tell the controls.
  const draw = async (first: Readonly<Record<string, string>>) => {
    for (const [id, defaultValue] of Object.entries(first))
      form.find(`#${id}`).removeAttr('type').prop({ defaultValue });
    // Lets work that is queued as a microtask run before the values are read. The fake clock
    // doesn't hold it back.
    await Promise.resolve();
    const values = Object.keys(first).map((id) => form.find(`#${id}`).val());
    return [level?.value(), color?.swatch.css('background-color'), ...values];
  };
  const record = { level: '30', color: '#EFAA30', hours: '7' };
  // The controls started on empty inputs, so this first value comes late and must still be taken
  // over.
  expect(await draw(record)).toEqual([[30], 'rgb(239, 170, 48)', '30', '#EFAA30', '7']);
  level?.setValue(70);
  color?.setColor('#FFFFFF');
  form.find('#hours').val('8').trigger('change');
  // The same defaults are drawn again after the user's changes. The level must stay at 70 and not
  // go back to 30.
  expect(await draw(record)).toEqual([[70], 'rgb(255, 255, 255)', '70', '#FFFFFF', '8']);
});

test('after a read-only record, slider and file can be changed and are sent, unless the page disables them', () => {
  const form = inForm('<input id="level" name="level"><input id="photo" name="photo" type="file">');
  const fields = form.find('#level').slider().add(form.find('#photo').fileupload());
  // Locks both fields and tells them, then sets the new state and tells them again. The checks
  // therefore see the way out of read-only, not a field that was free from the start.
  const sent = (state: object) => {
    fields.prop({ readOnly: true }).trigger('updated').prop(state).trigger('updated');
    return [...new FormData(form[0] as HTMLFormElement).keys()];
  };
  // A form leaves out disabled fields, so the names show whether a control has kept its input
  // disabled. The file input is listed even with no file chosen.
  expect(sent({ readOnly: false })).toEqual(['level', 'photo']);
  expect(sent({ readOnly: false, disabled: true })).toEqual([]);
});

test('a field follows the page that locks it by its attribute or property', async () => {
  const form = inForm(`<select id="site"></select><input id="day"><input id="time"><input id="part">
    <input id="level"><input id="photo" type="file">`);
  const fields = form.find('select, input');
  form.find('#site').dropdown();
  form.find('#day').datepicker();
  form.find('#time').timepicker();
  form.find('#part').lookup();
  form.find('#level').slider();
  form.find('#photo').fileupload();
  const locked = async () => {
    await Promise.resolve();
    // One visible element stands for each of the six fields: the drawn dropdown, three trigger
    // buttons, the slider's wrapper and the text field of the file.
    const seen = form.find('div.dropdown, button.trigger, .slider-wrapper, #photo-filename').get();
    return seen.filter((each) => each.matches('.is-disabled, .is-readonly, :disabled')).length;
  };
  // Sets the property on the original inputs and calls no control, so the controls have to notice
  // it themselves.
  fields.prop('disabled', true);
  expect(await locked()).toBe(6);
  fields.prop('disabled', false);
  expect(await locked()).toBe(0);
  fields.attr('readonly', '');
  await Promise.resolve();
  // Dropdown and slider show the lock by a class, since what the user sees of them is no input.
  expect(form.find('.is-readonly').get()).toEqual(form.find('div.dropdown, .slider-wrapper').get());
  // In HTML, readonly has no effect on a file input, so disabling it is what keeps the user from
  // choosing.
  expect(form.find('#photo').is(':disabled')).toBe(true);
});

test('the button of a field can be reached by Tab once the page has enabled the field', () => {
  const form = inForm('<input id="day" disabled><input id="time" disabled><input id="part" disabled>');
  form.find('#day').datepicker();
  form.find('#time').timepicker();
  form.find('#part').lookup();
  // Read while the fields are still disabled. The browser passes over a disabled button whatever
  // its tabIndex, so with 0 it is in the Tab order as soon as it is enabled.
  expect([...form.find('button')].map(({ tabIndex }) => tabIndex)).toEqual([0, 0, 0]);
});

test('a button in the label of a field keeps the focus', () => {
  const form =
    inForm(`<label for="site">Site <button type="button">?</button></label><select id="site"></select>
    <label for="time">Time <button type="button">?</button></label><input id="time">`);
  form.find('#site').dropdown();
  form.find('#time').timepicker();
  for (const button of form.find('label > button')) {
    // A click from a script doesn't move the focus, so the button gets it first. If the label then
    // handed the click on to its field, the focus would leave the button.
    button.focus();
    button.click();
    expect(document.activeElement).toBe(button);
  }
});

test('a file field leaves the text field beside it alone', () => {
  const form = inForm('<input type="text" id="note" value="Kept"><input type="file" id="photo">');
  const photo = controlOf(form.find('#photo').fileupload(), 'fileupload');
  // The control makes its own text field, with an id built from that of the file input, and must
  // not take the note for it.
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
  // One item on the left and none on the right. With keepInList it stays on the left after a move,
  // so it can be chosen again.
  const dataset = { available: [{ id: 1, text: 'A' }], selected: [] };
  const swap = controlOf(element.swaplist({ ...dataset, keepInList: { available: true } }), 'swaplist');
  for (let time = 0; time < 2; time++) {
    swap?.listOf('.available')?.select(0);
    swap?.moveElements('.available', '.selected');
  }
  // Two rounds move the same item. The left list still has 1, and the right one has 1 as well, not
  // 2.
  expect([swap?.dataset.available.length, swap?.dataset.selected.length]).toEqual([1, 1]);
});
