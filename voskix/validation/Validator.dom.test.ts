/*
 * Runs validators on small forms made from markup and reads the outcome from message texts,
 * classes, ARIA attributes and events. `formOf` attaches a form and starts its validator; a test
 * then triggers events and moves the faked clock, since a field is judged 300 ms after its last
 * event, while a submit or `validateField` acts at once. The page body, the rule registry and the
 * clock are shared, so the hooks clear the body and restore the timers after each test. Rules that
 * a test registers stay in the registry.
 */
import $ from 'jquery';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { controlOf } from '../core/Control';
import '../fields/dropdown/Dropdown';
import '../locale/english';
import '../page/findComponents';
import './plugins';
import { type RuleDone, Validation } from './Validation';

const field = (markup: string) => `<div class="field">${markup}</div>`;
const formOf = (markup: string) =>
  $(`<form data-validate-on="submit">${markup}</form>`).appendTo('body').validate();
const texts = () => [...$('.message-text')].map((each) => each.textContent);
const key = (type: string, name: string) => $.Event(type, { key: name });

// Just these two functions are faked, so code that uses other clocks, such as `Date`, goes on as
// usual.
beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => {
  // The controls are destroyed while their elements still exist; emptying the body first would
  // leave nothing to find them by. The class belongs to the body itself, so `empty` does not
  // remove it.
  $('body').destroy().empty().removeClass('modal-engaged');
  vi.useRealTimers();
});

test('a burst of keys validates once, also under two validators; the message comes and goes with its events', () => {
  const form = formOf(field('<input id="serial" data-validate="required" aria-describedby="hint">'));
  const input = form.find('input').validate();
  const heard: string[] = [];
  form.on('error valid aftervalidate', ({ type }) => void heard.push(type));
  // The keys come without any time between them, so one wait covers all three: nothing is judged
  // at 299 ms, and one run follows at 300 ms. Although form and input both have a validator,
  // `heard` must show a single "error" for it.
  for (const name of ['a', 'Backspace', 'Tab']) input.trigger(key('keyup', name));
  vi.advanceTimersByTime(299);
  expect(input.isValid()).toBe(true);
  vi.advanceTimersByTime(1);
  const state = () => [
    input.isValid(),
    input.is('.error[aria-invalid]'),
    input.attr('aria-describedby'),
    texts(),
  ];
  // The id of the message is added to the hint that the page had set, and goes again without
  // taking the hint along.
  expect(state()).toEqual([false, true, 'hint serial-error', ['Required']]);
  expect($('.toast.audible [aria-live]').text()).toBe('ErrorRequired');

  input.val('4711').trigger('change').validate(); // an update takes the wait over, and must not block the next one
  input.trigger('change');
  vi.advanceTimersByTime(300);
  expect([state(), heard]).toEqual([
    [true, false, 'hint', []],
    ['error', 'aftervalidate', 'valid', 'aftervalidate'],
  ]);
});

// The number is the count of messages after the wait. The value "soon" fails both "date" and
// "test", so a zero means that the rule did not run. "constructor" is a name that any plain object
// inherits; it must not be taken for a rule, nor keep "test" behind it from running.
test.each([
  ['an Enter that was pressed in the field before', 'data-validate="test"', key('keyup', 'Enter'), 0],
  ['a key does not run the date rule', 'data-validate="date"', key('keyup', 'x'), 0],
  [
    'Enter, where it is named',
    `data-validate="date" data-validation-events="{'date': 'blur enter'}"`,
    key('keypress', 'Enter'),
    1,
  ],
  [
    'only the rules that name the event',
    `data-validate="date test" data-validation-events="{'date': 'blur', 'test': 'change'}"`,
    'change',
    1,
  ],
  ['a dictated text, as a key', 'data-validate="test"', 'input', 1],
  ['a read-only field', 'data-validate="date" readonly', 'change', 0],
  ['a field that opts out', 'data-validate="date" data-disable-validation="true"', 'change', 0],
  ['a rule that nobody has', 'data-validation="constructor test"', 'change', 1],
])('%s', (_name, attributes, event, count) => {
  formOf(field(`<input value="soon" ${attributes}>`))
    .find('input')
    .trigger(event);
  vi.advanceTimersByTime(300);
  expect(texts()).toHaveLength(count);
});

test('Enter in an empty field tells what is missing', () => {
  const [input] = formOf(field('<input data-validate="required">')).find('input');
  // Here the key also goes down in the field, unlike in the table above, where a lone keyup of
  // Enter is ignored because the press belonged to another field.
  for (const type of ['keydown', 'keyup'])
    input?.dispatchEvent(new KeyboardEvent(type, { key: 'Enter', bubbles: true }));
  vi.advanceTimersByTime(300);
  expect(texts()).toEqual(['Required']);
});

test('a form is validated in place of being sent, and a reset takes all marks away', () => {
  const form = formOf(
    field('<input data-validate="required test">') +
      field('<input value="a" data-validate="email" data-error-type="tooltip">') +
      field('<select class="dropdown" data-validate="required"><option></option></select>'),
  );
  form.find('select').dropdown();
  // The elements are counted after the dropdown has built its own, so the same count after the
  // reset proves that the messages are gone and the dropdown is still whole.
  const [before, validated, submit] = [form.find('*').length, vi.fn(), $.Event('submit')];
  form.on('validated', (_event, isValid) => validated(isValid)).trigger(submit);
  expect([validated.mock.calls, submit.isDefaultPrevented(), form.isValid()]).toEqual([
    [[false]],
    true,
    false,
  ]);
  expect([
    texts().length,
    new Set([...$('.error-message')].map(({ id }) => id)).size,
    $('div.dropdown.error').length,
  ]).toEqual([3, 3, 1]);
  form.resetForm();
  expect([form.find('*').length, form.find('.error, [aria-invalid], [aria-describedby]').length]).toEqual([
    before,
    0,
  ]);
});

test('a rule of the page is looked up at each run, and its new text replaces the old one', () => {
  const input = formOf(field('<input data-validate="own" placeholder="0" value="0">')).find('input');
  for (const [message, isValid, shown] of [
    ['Too low', false, ['Too low']],
    ['Too high', false, ['Too high']],
    ['', true, []],
  ] as const) {
    // The rule is replaced while the validator is running, which works only if the registry is
    // read at each run. Its id differs from the name under which it is registered.
    input.validation.rules.own = { check: () => isValid, message, type: 'error', id: 'numeric' };
    input.validateField();
    expect(texts()).toEqual(shown);
  }
});

describe('while a rule asks the server', () => {
  const answers: ((isValid: boolean) => void)[] = [];
  // The array is shared by the tests of this group. Without emptying it, `answers[0]` could belong
  // to a run of the test before.
  beforeEach(() => {
    answers.length = 0;
    Validation.rules.known = {
      async: true,
      message: 'Unknown',
      type: 'error',
      // Nothing is decided here: the verdict comes through `done`, and each run leaves one
      // function with which a test can give it, in whatever order it likes.
      check: (_value, _field, done, deferred) =>
        answers.push((isValid) =>
          (done as RuleDone)(isValid, false, 'known', deferred as JQuery.Deferred<void>),
        ),
    };
  });
  test('its late answer does not overrule a newer one', () => {
    const input = formOf(field('<input data-validate="known">'))
      .find('input')
      .validateField()
      .validateField();
    // The second run is answered first. The answer to the first run then comes too late, and its
    // true must not remove the message.
    answers[1]?.(false);
    answers[0]?.(true);
    expect(texts()).toEqual(['Unknown']);
    input.validateField();
    answers[2]?.(true);
    expect(texts()).toEqual([]);
  });
  test('a form that is sent twice is validated once, and what is corrected meanwhile is judged too', () => {
    const form = formOf(field('<input value="4711" data-validate="known">'));
    const validated = vi.fn();
    form.on('validated', (_event, isValid) => validated(isValid)).trigger('submit');
    form.trigger('submit').validate(); // the page has grown meanwhile
    const answer = (isValid: boolean) => {
      // `splice` takes out the answers that are waiting before any is given, so a question asked
      // as a result stays in the array for the next call.
      for (const each of answers.splice(0)) each(isValid);
      vi.advanceTimersByTime(10);
    };
    answer(true);
    expect(validated.mock.calls).toEqual([[true]]);

    // The question was asked for 4711, but the field now holds 4712. The first answer therefore
    // must not finish the form; the rule is asked again, and the answer to that decides.
    form.trigger('submit').find('input').val('4712');
    answer(true);
    expect(validated).toHaveBeenCalledOnce();
    answer(false);
    expect(validated.mock.lastCall).toEqual([false]);
  });
});

test('a radio group has one message after its last label, which any of its buttons clears', () => {
  const radio = (rules: string) => `<input type="radio" name="runs" ${rules}><label></label>`;
  const form = formOf(radio('data-validate="required"').repeat(2) + radio('')).trigger('submit');
  // Three buttons and three labels make six marked elements. The third button has no rule of its
  // own but shares the name, so it is marked too, and choosing it satisfies the group.
  expect([
    form.children('.error').length,
    form.children('.radio-group-error:last-child').length,
    texts().length,
  ]).toEqual([6, 1, 1]);
  form.find('input')[2]?.click();
  expect(form.children('.error, .error-message')).toHaveLength(0);
});

test.each([
  ['<input type="radio" name="runs" data-validate="required"> Runs', ''],
  [
    '<label class="check"><input type="checkbox" data-validate="required">Read</label>',
    '<button>Send</button>',
  ],
])('a message stands right behind %s', (box, rest) => {
  const form = formOf(box + rest).trigger('submit');
  // `contents` also counts text nodes, which `children` would pass over. The message must come
  // after the text "Runs" in the first case, and between label and button in the second.
  expect(
    form
      .contents()
      .eq(rest ? 1 : -1)
      .is('.error-message'),
  ).toBe(true);
});

test('messages of the page: several in a tooltip, and an advice that goes leaves the error', () => {
  const input = formOf(field('<input>')).find('input');
  input
    .addMessage({ message: 'A' })
    .addMessage({ message: 'B<img src="x" onerror="run()">', id: 'b' })
    .trigger('focus');
  // An error without `inline` is shown in the tooltip once the field has the focus. `text()`
  // leaves out markup, so the second entry reads "B" there, while `getMessage` returns the message
  // as it was given.
  expect([$('#validation-tooltip.is-open').text(), input.getMessage()]).toEqual([
    '• A• B',
    '• A• B<img src="x" onerror="run()">',
  ]);
  input.addMessage({ message: 'Check <b>this</b>', type: 'alert', inline: true });
  expect($('.alert-message p').html()).toBe('Check <b>this</b>');
  // Removing by type touches the alert and leaves both errors, so the field stays invalid. Without
  // an argument everything goes, and the tooltip’s control ends as well.
  input.removeMessage({ type: 'alert' });
  expect(input.isValid()).toBe(false);
  input.removeMessage();
  expect([input.isValid(), input.siblings().length, controlOf($('#validation-tooltip'), 'tooltip')]).toEqual([
    true,
    0,
    undefined,
  ]);
});

// The last column names the first class of each element that must directly hold an error icon. For
// a tab inside a menu, both the entry and the tab that opens the menu are marked, since the entry
// may be out of sight. Module tabs get no mark.
test.each([
  [
    'a tab',
    '<div class="tab-container"><ul class="tab-list"><li class="tab"><a href="#p"><i class="count"></i></a></li></ul></div><div class="tab-panel-container">',
    'tab-panel',
    ['count'],
  ],
  [
    'a tab in a menu',
    '<div class="tab-container"><ul class="tab-list"><li class="tab" aria-controls="m"></li></ul><ul class="popupmenu" id="m"><li><a class="entry" role="menuitem" href="#p"></a></li></ul>',
    'tab-panel',
    ['tab', 'entry'],
  ],
  [
    'a module tab',
    '<div class="tab-container module-tabs"><ul class="tab-list"><li class="tab"><a href="#p"></a></li></ul>',
    'tab-panel',
    [],
  ],
  [
    'a section',
    '<div class="expandable-area"><div class="expandable-header" aria-controls="p"><b class="title"></b></div>',
    'expandable-pane',
    ['title'],
  ],
])('%s shows that a field inside has an error', (_name, around, panel, marked) => {
  const input = formOf(
    `${around}<div class="${panel}" id="p">${field('<input data-validate="test">')}</div></div>`,
  ).find('input');
  input.validateField();
  expect([...$('.is-error:has(> .icon-error)')].map((each) => each.classList[0])).toEqual(marked);
  input.val('1').validateField();
  expect($('.is-error, .icon-error')).toHaveLength(0);
});

test('a field goes back to its first validator when the next one ends', () => {
  const form = formOf(field('<input data-validate="required">'));
  // The inner validator takes the field over from the form. When it is destroyed, the form’s
  // validator must judge the field again, or the change below would have no effect.
  controlOf(form.find('.field').validate(), 'validate')?.destroy();
  form.find('input').trigger('change');
  vi.advanceTimersByTime(300);
  expect(texts()).toEqual(['Required']);
});

test('a dialog’s primary button waits for a required box, and the page behind it is not validated', () => {
  const box = '<input type="checkbox" data-validate="required">';
  const form = formOf(
    `${field('<input data-validate="test">')}<div class="popover">${field('<input data-validate="required">')}</div><div class="modal">${box}${box}<button class="btn-modal-primary"></button></div>`,
  );
  $('body').addClass('modal-engaged');
  form.find('.field input').trigger('change');
  // After the first click the other box is still empty, so the button stays disabled; the second
  // click frees it. The one message comes from the popover, as the field of the page behind would
  // have reported the text of "test".
  const states = [...form.find(':checkbox')].map((each) => {
    each.click();
    return form.find('button').is(':disabled');
  });
  vi.advanceTimersByTime(300);
  expect([states, texts()]).toEqual([[true, false], ['Required']]);
});

test('a dropdown that is made again loses its error once something is chosen', () => {
  const select = formOf(field('<select data-validate="required"><option><option>A</select>')).find('select');
  select.dropdown().validateField();
  expect(texts()).toEqual(['Required']);
  // The error was shown on a dropdown that no longer exists. The new one must take over that
  // state, or the message would remain although "A" is chosen.
  controlOf(select, 'dropdown')?.destroy();
  select.dropdown().val('A').validateField();
  expect([texts(), select.isValid()]).toEqual([[], true]);
});

test('a field that has come since is judged with its form, and again once it is filled', () => {
  const form = formOf(field('<input value="4711" data-validate="required">'));
  const added = $(field('<input data-validate="required">')).appendTo(form).find('input');
  const results: boolean[] = [];
  // This handler is added after the validator’s own, so `isValid` already gives the result of the
  // same submit.
  form.on('submit', () => void results.push(form.isValid()));
  form.trigger('submit');
  expect(texts()).toEqual(['Required']);
  added.val('Pump').trigger('change');
  vi.advanceTimersByTime(300);
  expect(texts()).toEqual([]);
  form.trigger('submit');
  expect(results).toEqual([false, true]);
});

test('a repeated password is judged again when the first one is corrected', () => {
  const form = formOf(
    `<div class="signin">${field('<input id="first" class="input-show-text">')}${field('<input id="again" data-validate="required passwordConfirm">')}</div>`,
  );
  const correct = (text: string) => {
    form.find('#first').val(text).trigger('input');
    vi.advanceTimersByTime(300);
    return texts();
  };
  expect(correct('Abcdefg1!')).toEqual([]);
  // The value is set without an event, so the repeated field is judged solely because the first
  // one changes. That first field has no rules of its own.
  form.find('#again').val('Abcdefg1!x');
  expect(correct('Abcdefg1!y')).toEqual(['The passwords must match']);
  expect(correct('Abcdefg1!x')).toEqual([]);
});

test('a form that is emptied right after its field was left shows no error', () => {
  const form = formOf(field('<input data-validate="required">'));
  // Leaving the field starts the wait. The reset has to cancel it, or "Required" would appear on
  // the emptied form when the time is up.
  form.find('input').trigger('blur');
  form.resetForm();
  vi.advanceTimersByTime(500);
  expect(texts()).toEqual([]);
});

test('a required tick box outside a field has its message behind it', () => {
  const form = formOf(
    '<label class="check"><input type="checkbox" data-validate="required">Accepted</label>',
  );
  form.trigger('submit');
  // The message must follow the label and not lie within it, where a click on it would toggle the
  // box.
  expect(form.find('.check + .error-message').text()).toContain('Required');
});

test('a reset takes the messages with the entries, unless the page refuses it; a hint stays', () => {
  const form = formOf(field('<input data-validate="required">') + field('<input id="vat">'));
  form.find('#vat').addMessage({ message: 'Two letters', type: 'info', inline: true });
  form.trigger('submit');
  const reset = () => {
    (form[0] as HTMLFormElement).reset();
    return texts();
  };
  // The listener works once: the first reset is refused and both messages stay, the second goes
  // through and removes the error. The page’s advice is of type "info" and outlives it.
  form.one('reset', (event) => event.preventDefault());
  expect([reset(), reset()]).toEqual([['Required', 'Two letters'], ['Two letters']]);
});

test.each(['readonly', 'disabled'])(
  'what was found goes where the next record makes the field %s; the message of the page stays',
  (state) => {
    const form = formOf(
      field('<input data-validate="required">') +
        field('<select data-validate="required"><option value=""></select>'),
    );
    form.find('select').dropdown();
    const fields = form.trigger('submit').find('input, select');
    fields.first().addMessage({ message: 'Taken', type: 'error', inline: true });
    // Leaving the field is not enough to remove what was found. The change event stands for the
    // next record being filled in: it clears the results of the rules, though a field in this
    // state is not judged, and spares the message that the page added.
    fields.attr(state, '').trigger('blur');
    vi.advanceTimersByTime(300);
    expect(texts()).toEqual(['Required', 'Taken', 'Required']);
    fields.trigger('change');
    vi.advanceTimersByTime(300);
    expect(texts()).toEqual(['Taken']);
  },
);
