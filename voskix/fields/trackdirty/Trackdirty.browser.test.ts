/*
 * Tests in a real browser, with the page's styles loaded, how a changed field is marked and how
 * the mark goes again. Most tests start tracking through one helper, which also logs the events in
 * order. Values set from code fire no event of their own, so the tests trigger the change
 * themselves, except where real clicks or a form reset are the point.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import '../../css/index.css';
import '../../locale/english';
import '../../page/Initialize';
import '../colorpicker/ColorPicker';
import '../dropdown/Dropdown';
import '../spinbox/Spinbox';
import './Trackdirty';

afterEach(() => void $('body').empty());

/** Tracks the element with the class "tracked", and writes down its events. */
function track(markup: string, container = 'field') {
  // The container's class is a parameter because some kinds of field are tested within
  // surroundings of their own.
  const box = $(`<div class="${container}">${markup}</div>`).appendTo('body');
  const field = box.find('.tracked').attr('data-trackdirty', 'true').trackdirty();
  const heard: string[] = [];
  // The listeners sit on the container and hear what bubbles up from the field. The caller gets
  // the same array, which goes on filling after the return.
  box.on('dirty pristine afterresetdirty', ({ type }) => void heard.push(type));
  return { box, field, heard };
}

test('a changed field is marked once, until it has its value back or is reset', () => {
  const { box, field, heard } = track('<label>Reading</label><input class="tracked" value="1">');
  // Reads the class, the number of icons and the label together, so that a mark left behind in one
  // of them shows.
  const marks = () => [field.hasClass('dirty'), box.find('.icon-dirty').length, box.find('label').text()];
  field.val('2').trigger('change').val('3').trigger('change').trigger('updated');
  expect(marks()).toEqual([true, 1, 'Reading, Modified']);
  field.val('1').trigger('change');
  expect(marks()).toEqual([false, 0, 'Reading']);
  field.val('4').trigger('change').trigger('resetdirty');
  expect(marks()).toEqual([false, 0, 'Reading']);
  field.attr('data-trackdirty', 'false').val('5').trigger('change');
  // The first three triggers gave two dirty events but a single icon. The return to 1 gave
  // pristine, and 4 gave dirty before the reset. The 5 is not reported, since the attribute had
  // switched tracking off by then.
  expect(heard).toEqual(['dirty', 'dirty', 'pristine', 'dirty', 'afterresetdirty']);
});

// Each row has a change that can be made and taken back, and a selector that matches only while
// the mark stands in its place. That place can be beside another element, as with the radio
// button, whose mark goes before the first of its group. The last value, if given, replaces the
// container's class.
test.each<
  [
    kind: string,
    markup: string,
    change: (box: JQuery, isOn: boolean) => unknown,
    marked: string,
    container?: string,
  ]
>([
  [
    'a check box',
    '<input type="checkbox" class="tracked">',
    (box, isOn) => box.find('input').prop('checked', isOn),
    '.dirty-checkbox.is-checked + input',
  ],
  [
    'a radio button',
    '<input type="radio" name="r" id="first"><input type="radio" name="r" class="tracked">',
    (box, isOn) => box.find('.tracked').prop('checked', isOn),
    '.dirty-radio + #first',
    'radio-group',
  ],
  [
    'a multiple select',
    '<select multiple class="tracked"><option selected>a<option>b</select><div class="dropdown-wrapper"><div class="dropdown"></div></div>',
    (box, isOn) => box.find('select').val(isOn ? ['a', 'b'] : ['a']),
    '.is-select + .dropdown',
  ],
  [
    'a file field',
    '<input type="text" class="fileupload-background-transparent"><input type="file" class="tracked" original="a.pdf">',
    (box, isOn) => box.find('[type="text"]').val(isOn ? 'b.pdf' : 'a.pdf'),
    '.icon-dirty + [type="text"]',
    'field field-fileupload',
  ],
  [
    'the editor',
    '<div class="editor tracked"></div><div class="editor-source"><textarea><p>a b<br></p></textarea></div>',
    (box, isOn) => box.find('textarea').val(isOn ? '<p>c</p>' : ' <p>a&nbsp;b<br /> </p>'),
    '.icon-dirty + .editor-source',
    'field editor-container',
  ],
])('%s is compared and marked in its own way', (_kind, markup, change, marked, container) => {
  const { box, field, heard } = track(markup, container);
  // The change is made and then taken back, so the selector must match once and then not at all.
  // In the editor's row the text taken back differs from the first in its spaces and in how the
  // line break is written, and must still count as unchanged.
  for (const isOn of [true, false]) {
    change(box, isOn);
    field.trigger('change');
    expect(box.find(marked)).toHaveLength(Number(isOn));
  }
  expect(heard).toEqual(['dirty', 'pristine']);
});

test.each([
  ['radio', [2, 1], [' A, Modified', ' B, Modified', ' C']],
  ['checkbox', [1, 2], [' A', ' B, Modified', ' C, Modified']],
  ['checkbox', [1, 2, 1], [' A', ' B', ' C, Modified']],
])('of several boxes (%s, pressed: %j), each that has changed says so itself', (type, pressed, labels) => {
  const boxes = ['A', 'B', 'C'].map(
    (name, index) =>
      `<label><input type="${type}" name="r" class="tracked" ${type === 'radio' && !index ? 'checked' : ''}> ${name}</label>`,
  );
  const { box, field } = track(boxes.join(''));
  // With the radio buttons C is pressed, then B: A has lost its check and B has gained one, so
  // both are marked, while C is as it began. A check box that is pressed twice, like B in the last
  // row, is unchanged again.
  for (const index of pressed) field[index]?.click();
  const found = box.find('label').get();
  expect(found.map((label) => label.textContent)).toEqual(labels);
  expect(found.map((label) => $(label).find('.icon-dirty').length)).toEqual(
    labels.map((text) => Number(text.includes('Modified'))),
  );
});

test.each(['field', 'dropdown-wrapper'])(
  'a dropdown that a page finds by a "data-" attribute is marked as one field (in .%s)',
  (name) => {
    const select = '<select class="dropdown" data-trackdirty="true"><option>a<option>b</select>';
    // Nothing starts the controls one by one here; the page's own start finds them in the markup.
    const box = $(`<div class="${name}">${select}</div>`).appendTo('body').initialize();
    box.find('[data-trackdirty]').val('b').trigger('change');
    // Comparing whole lists shows that the select alone has the class, and no element around it.
    expect(box.find('.dirty').get()).toEqual(box.find('select').get());
  },
);

test('a form that is reset has no marks', async () => {
  const { box, field } = track('<input class="tracked" value="1">');
  const form = box.wrap('<form>').parent()[0] as HTMLFormElement;
  // Tracking began before the form was there, so the control is called once more when the field
  // stands inside it.
  field.trackdirty({}).val('2').trigger('change');
  expect(field.hasClass('dirty')).toBe(true);
  form.reset();
  // A form fires its reset event before its fields have their old values back, so the test waits
  // for the mark to go.
  await expect.poll(() => field.hasClass('dirty')).toBe(false);
});

test.each([
  [
    'a dropdown',
    '<select class="tracked"><option>a<option>b</select>',
    'dropdown',
    '.dropdown-wrapper > div',
  ],
  ['a spinbox', '<input class="tracked" value="a">', 'spinbox', 'input'],
  ['a colour', '<input class="tracked colorpicker" value="a">', 'colorpicker', 'input'],
] as const)('the mark of %s moves nothing', (_kind, markup, control, seen) => {
  const box = $(`<div class="field">${markup}</div>`).appendTo('body');
  const field = box.find('.tracked')[control]().attr('data-trackdirty', 'true').trackdirty();
  // The rectangle is turned into a string so that two readings compare by value.
  const place = () => JSON.stringify(box.find(seen)[0]?.getBoundingClientRect());
  // The field's own control is already made at this point, so any later shift comes from the
  // change and its mark.
  const before = place();
  field.val('b').trigger('change');
  expect([box.find('.icon-dirty').length, place()]).toEqual([1, before]);
});
