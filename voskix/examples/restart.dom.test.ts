// A second start by `initialize`, and a form's reset, where each control has something of its own to keep.
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import '../components';
import { controlOf } from '../core/Control';
import '../locale/english';
import '../page/findComponents';

// Ends the controls while their elements are still in the page, and only then removes these.
afterEach(() => void $('body').destroy().empty());

/**
 * The form is in the document before its controls start, and it is the form that comes back, so
 * that a test can start or reset it again.
 */
const page = (markup: string): JQuery => $('<form>').html(markup).appendTo('body').initialize();

test('a second start keeps what was added, chosen and marked, and reports nothing', () => {
  const form = page(`
    <span class="tag">Urgent</span>
    <div class="field"><input type="text" id="a" data-trackdirty="true" value="1"></div>
    <div class="field"><input type="text" id="b" class="searchfield"></div>
    <div class="field"><input class="slider" value="20"></div>
    <div class="tag-list"></div>`);
  const field = form.find('#a').val('2').trigger('change');
  const search = form.find('#b').searchfield({ categories: ['Jobs'] });
  // Replaces the category given at the start: "Jobs" must not be among the texts read below.
  controlOf(search, 'searchfield')?.setCategories([{ name: 'Parts', checked: true }, { name: 'Tools' }]);
  const tags = form.find('.tag-list').taglist({ tags: [{ content: 'Pump' }] });
  const slider = controlOf(form.find('.slider'), 'slider');
  slider?.setValue(70);
  // One spy hears the tag events and any change in the form. It is attached after all the
  // preparations, so only the second start can call it, and its list of calls must stay empty.
  const removed = vi.fn();
  tags.on('beforetagremove aftertagremove', removed);
  form.on('change', removed);
  form.initialize();

  expect([field.hasClass('dirty'), slider?.value()]).toEqual([true, [70]]);
  const categories = form.find('.searchfield-wrapper li');
  // The texts of the items are joined without a space, hence "PartsTools" for two categories.
  expect([categories.text(), categories.filter('.is-checked').text()]).toEqual(['PartsTools', 'Parts']);
  expect([tags.find('.tag-content').text(), removed.mock.calls]).toEqual(['Pump', []]);
  // A tag that is given a setting after the restart must still hold its text once.
  expect(form.children('.tag').tag({ style: 'error' }).text()).toBe('Urgent');
});

test('entries stay that were added to a list builder without any, and so does a text being typed into one', async () => {
  const form = page(`
    <div class="listbuilder">
      <div class="toolbar"><div class="buttonset"><button type="button" data-action="add">Add</button></div></div>
      <div class="listview"></div>
    </div>`);
  const builder = controlOf(form.find('.listbuilder'), 'listbuilder');
  // Waits until the new entry's field has the focus, since the click alone does not promise that,
  // and then writes the text without ending the entry.
  const add = async (text: string) => {
    form.find('[data-action="add"]').trigger('click');
    await vi.waitFor(() => expect(form.find('.edit-input:focus').length).toBe(1));
    form.find('.edit-input').val(text);
  };
  await add('Pump');
  form.find('.edit-input').trigger($.Event('keydown', { key: 'Enter' }));
  form.initialize();
  expect(builder?.dataset.map(({ text }) => text)).toEqual(['Pump']);
  // This entry is left open on purpose. The list already counts it, which makes two, while its
  // text is still in the edit field after the restart.
  await add('Val');
  form.initialize();
  expect([form.find('.edit-input').val(), builder?.dataset.length]).toEqual(['Val', 2]);
});

test('a month keeps its day, and a closed application menu stays closed', async () => {
  const menu =
    '<nav class="application-menu" data-options="{resizable: true}"><div class="accordion"></div></nav>';
  const form = page(`${menu}<div class="page-container"><div class="monthview"></div><input id="e"></div>`);
  const month = controlOf(form.find('.monthview'), 'monthview');
  // Months count from 0, so this is 29 February, a day that a month drawn from another date could
  // not simply fall back on.
  month?.selectDay(new Date(2024, 1, 29));
  const bar = controlOf(form.find('.application-menu'), 'applicationmenu');
  // Closes the menu again at each try until it reports itself closed, so that an opening still
  // under way cannot undo the one call.
  await vi.waitFor(() => {
    bar?.closeMenu();
    expect(bar?.isOpen()).toBe(false);
  });
  // The focus is outside the menu and the month, and the restart must leave it there.
  form.find('#e').trigger('focus');
  form.initialize();
  expect([month?.currentDate?.toDateString(), bar?.isOpen(), document.activeElement?.id]).toEqual([
    'Thu Feb 29 2024',
    false,
    'e',
  ]);
});

test('a field that was just left is checked all the same', async () => {
  const form = page(`
    <div class="field"><label for="i">Part</label><input id="i" data-validate="required"></div>
    <div class="field"><label for="j">Day</label><input id="j" class="datepicker"></div>`);
  form.find('#j').val('tomorrow');
  // The restart follows the blur directly, with no wait between them. A check that was still under
  // way must bring its message nevertheless, so the messages are awaited only afterwards.
  form.find('#i, #j').trigger('blur');
  form.initialize();
  const messages = () => [...form.find('.message-text')].map(({ textContent }) => textContent);
  await vi.waitFor(() => expect(messages()).toEqual(['Required', 'This is not a date']));
});

test('a field filter whose operators come from a source keeps the chosen one', () => {
  const form = page('<div class="field"><label for="c">Part</label><input type="text" id="c"></div>');
  // Keeps the functions by which the source is to answer, so that the test decides when the
  // operators arrive. `pop` takes the latest request.
  const answers: ((entries: { value: string }[]) => void)[] = [];
  const operators = [{ value: 'equals' }, { value: 'contains' }];
  const source = (answer: (typeof answers)[number]): void => void answers.push(answer);
  const input = form.find('#c').fieldfilter({ dropdownOpts: { source } } as never);
  const filter = controlOf(input, 'fieldfilter');
  answers.pop()?.(operators);
  filter?.setFilterType('contains');
  // If the update asks the source again, the same operators arrive a second time, without a word
  // on which is chosen. "contains" must outlast that and not give way to the first entry,
  // "equals".
  filter?.updated();
  answers.pop()?.(operators);
  expect(filter?.ddApi?.selectedValues).toEqual(['contains']);
});

test('a reset gives each control its first value back', async () => {
  const form = page(`
    <div class="field"><input type="text" class="spinbox" value="0" min="0" max="3"></div>
    <div class="field"><select id="d" class="dropdown"><option value="a">A</option><option value="b" selected>B</option></select></div>
    <div class="field"><div class="editor"><p>First</p></div></div>`);
  const spinbox = controlOf(form.find('.spinbox'), 'spinbox');
  spinbox?.updateVal(3);
  const dropdown = controlOf(form.find('#d'), 'dropdown');
  // The entries from this source carry values only. That "b" was selected stands in the markup
  // alone, so the first value has to be remembered apart from the options.
  dropdown?.updated({
    source: (answer: (entries: object[]) => void) => answer([{ value: 'a' }, { value: 'b' }]),
  } as never);
  dropdown?.setCode('a');
  dropdown?.open(); // the source answers while "a" stands there
  dropdown?.closeList('cancel');
  form.find('.editor').html('<p>Second</p>');
  (form[0] as HTMLFormElement).reset();
  // The `reset` event comes before the browser puts the values back. Controls can follow only
  // after that, and the pause gives them the time.
  await new Promise((done) => setTimeout(done, 10));
  // At 3, the maximum, there is no way up. Back at 0 the button must work again, so the reset has
  // to reach the buttons as well as the value.
  expect(spinbox?.buttons.up.hasClass('is-disabled')).toBe(false);
  expect(dropdown?.selectedValues).toEqual(['b']);
  // The editor is a div, which the browser's own reset passes over.
  expect(form.find('.editor').text()).toBe('First');
});

test('a reset takes back what a script has written before the start, and writes amounts as the field does', async () => {
  const form = $(`<form>
    <input class="slider" value="20">
    <input id="a" data-trackdirty="true" value="1234.5"
      data-mask data-options="{process: 'number', patternOptions: {allowThousandsSeparator: true}}">
  </form>`).appendTo('body');
  // Reads the slider, the amount and the number of fields marked dirty, in this order.
  const values = () => [form.find('.slider').val(), form.find('#a').val(), form.find('.dirty').length];
  // Writes the value but not the `value` attribute, which stays at 20. The start keeps the 70, and
  // the reset goes back to the 20.
  form.find('.slider').val('70');
  form.initialize().find('#a').val('9').trigger('change');
  expect(values()).toEqual(['70', '9', 1]);
  (form[0] as HTMLFormElement).reset();
  await new Promise((done) => setTimeout(done, 10));
  // The attribute says 1234.5, but the mask allows a thousands separator, so the amount returns as
  // "1,234.5". It equals the first value all the same, and nothing is dirty.
  expect(values()).toEqual(['20', '1,234.5', 0]);
});

test('a file that was chosen before the start goes with the reset, and a name that the page gives stays', async () => {
  const form = $(`<form>
    <div class="field"><label for="g">Photo</label><input type="file" class="fileupload" id="g" name="g"></div>
    <div class="field"><label for="h">Plan</label><input type="file" class="fileupload" id="h" name="h" value="plan.pdf"></div>
  </form>`).appendTo('body');
  const chosen = form.find('#g')[0] as HTMLInputElement;
  // A property on the element itself hides the browser's `files`, so that a chosen file is there
  // before the start. It is configurable because it is redefined below.
  Object.defineProperty(chosen, 'files', { value: [new File([], 'pump.jpg')], configurable: true });
  // Starts the form anew at each call, so the names read after the reset have gone through a
  // restart too.
  const names = () =>
    form
      .initialize()
      .find('input[type="text"]')
      .get()
      .map((each) => $(each).val());
  expect(names()).toEqual(['pump.jpg', 'plan.pdf']);
  // The browser's reset does not reach the property defined above, so the test empties it by hand.
  Object.defineProperty(chosen, 'files', { value: [] });
  (form[0] as HTMLFormElement).reset();
  await new Promise((done) => setTimeout(done, 10));
  expect(names()).toEqual(['', 'plan.pdf']);
});
