/*
 * Runs spinboxes in a real browser page and checks the value that they end with after typing,
 * pasting, late changes by a script and held buttons. `spinboxOf` puts an input into a `main` of
 * its own and starts the spinbox on it. The cleanup after each test destroys and removes that
 * `main`, so the tests share no elements.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import type { Given } from '../../core/settings';
import '../../css/index.css';
import '../../locale/english';
import '../../page/findComponents';
import { inCulture } from '../../testing/cultures';
import { Spinbox, type SpinboxSettings } from './Spinbox';

function spinboxOf(attributes: string, settings?: Given<SpinboxSettings>): Spinbox {
  // The button gives Tab a place to go, so that the input really loses the focus.
  const page = $(`<main><input ${attributes}><button>Next</button></main>`).appendTo('body');
  return new Spinbox(page.find('input'), settings);
}
afterEach(() => {
  // A test that fails while its timers are faked would otherwise pass them on to the next one.
  vi.useRealTimers();
  $('main').destroy().remove();
});

// A step past a bound ends at the bound: 9 and a step of 4 give 10 where that is the maximum. A
// fraction is counted on from where it stands, 2.5 to 3.5, while a slider's keys lead to the next
// multiple. A read-only input keeps even a value outside its bounds.
test.each([
  ['step="3"', '{ArrowUp}', '3'],
  ['step="3"', '{ArrowDown}', '-3'],
  ['value="9" max="10" step="4"', '{ArrowUp}{ArrowUp}', '10'],
  ['value="12 pieces"', '{ArrowDown}', '11'],
  ['value="5" readonly', '{ArrowUp}', '5'],
  ['min="2" max="10"', 'x77{Enter}', '10'],
  ['min="2" max="10"', '1{Tab}', '2'],
  ['min="0" max="90"', '100{Tab}', '90'],
  ['min="-500" max="5"', '-120{Tab}', '-120'],
  ['min="1" max="10"', '{Tab}', ''],
  ['max="10" value="25" readonly', '{Tab}', '25'],
  ['', '-{Tab}', ''],
  ['value="2" max="3" step="0.5"', '{ArrowUp}', '2.5'],
  ['max="3" step="0.5"', '2,5{Enter}{Tab}', '2.5'],
  ['max="10" step="0.25"', '7,5{ArrowUp}', '7.75'],
  ['max="10" step="0.25"', '25,5{Enter}', '10'],
  ['value="2.5"', '{ArrowUp}', '3.5'],
  ['value="0" data-options="{min: -20, max: 0}"', '{ArrowUp}', '0'],
])('by keyboard: <input %s> and %s give %s', async (attributes, keys, value) => {
  const { element } = spinboxOf(attributes);
  element[0]?.focus();
  await userEvent.keyboard(keys);
  // An empty spinbox still reports a number to screen readers, namely 0.
  expect([element.val(), element.attr('aria-valuenow')]).toEqual([value, value || '0']);
});

test('a number with groups is counted on in a culture with other signs', async () => {
  await inCulture('de-DE');
  const maskOptions = { process: 'number', patternOptions: { allowThousandsSeparator: true } };
  // German groups digits with the dot. Read that way, 12.5 would become 125, and the two steps
  // would end at 126.
  const { element } = spinboxOf('value="12.5" step="0.5"', { maskOptions });
  element[0]?.focus();
  await userEvent.keyboard('{ArrowUp}{ArrowUp}');
  expect(element.val()).toBe('13.5');
});

test.each([
  ['', '2400{ArrowUp}{ArrowUp}'],
  ['value="2,400"', '{ArrowUp}{ArrowUp}'],
])('a number with groups is counted on: <input %s> and %s', async (attributes, keys) => {
  // Taken for a decimal sign, the comma would turn 2,400 into 2.4, and the two steps would end at
  // 4.4.
  const maskOptions = { process: 'number', patternOptions: { allowThousandsSeparator: true } };
  const { element } = spinboxOf(attributes, { maskOptions });
  element[0]?.focus();
  await userEvent.keyboard(keys);
  expect(element.val()).toBe('2,402');
});

test.each([
  ['2,400', '2400'],
  ['2.400', '2.4'],
])('the first value is read as the mask reads it: %s', (value, text) => {
  expect(spinboxOf(`value="${value}"`).element.val()).toBe(text);
});

test('a value that comes late is a number as programs write it, also on a German page', async () => {
  await inCulture('de-DE');
  // Read in the German way, this text would be two thousand.
  expect(spinboxOf('').element.val('2.000').trigger('change').val()).toBe('2');
});

test('a value outside the bounds stays at leaving when it is not to be corrected, but not when pasted', async () => {
  const { element } = spinboxOf('max="10"', { autocorrectOnBlur: false });
  element[0]?.focus();
  await userEvent.keyboard('77{Tab}');
  expect(element.val()).toBe('77');
  // jQuery's `val` raises no event, so the paste is played by an input event of that type. The
  // focus has already left, and the bound is applied without another blur.
  element.val(88)[0]?.dispatchEvent(new InputEvent('input', { inputType: 'insertFromPaste' }));
  expect(element.val()).toBe('10');
});

test('a held button repeats while the pointer is over it, and is switched off at its bound', async () => {
  const { element, buttons } = spinboxOf('value="0" min="0" max="4"');
  const [up] = buttons.up as unknown as [HTMLElement];
  const off = () => [buttons.down, buttons.up].map((each) => each.hasClass('is-disabled'));
  expect(off()).toEqual([true, false]);
  // This moves the real pointer. The `mousedown` events below are dispatched by script and leave
  // it where it is, over the upper button.
  await userEvent.hover(up);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  up.dispatchEvent(new MouseEvent('mousedown'));
  vi.advanceTimersByTime(500);
  document.dispatchEvent(new MouseEvent('mouseup'));
  vi.advanceTimersByTime(500);
  expect(element.val()).toBe('3');
  // The pointer is still over the other button, so this one takes its first step, from 3 to 2, and
  // does not repeat in the same 500 milliseconds that gave three steps above.
  buttons.down[0]?.dispatchEvent(new MouseEvent('mousedown'));
  vi.advanceTimersByTime(500);
  document.dispatchEvent(new MouseEvent('mouseup'));
  expect(element.val()).toBe('2');
  vi.useRealTimers();
  await userEvent.dblClick(up);
  expect([element.val(), ...off()]).toEqual(['4', false, true]);
});

test('the value of a record that comes late can be lowered by its button', async () => {
  const { element, buttons } = spinboxOf('value="0" min="0"');
  // At 0 the minimum has switched the lower button off. The new attribute has to switch it on
  // again, besides being the number that is counted from.
  element.attr('value', 7);
  await userEvent.click(buttons.down[0] as HTMLElement);
  expect(element.val()).toBe('6');
});

test("it uses a cell's own wrapper and buttons, and takes them away with it", () => {
  const cell = $(
    '<main><span class="spinbox-wrapper"><i class="down"></i><input><i class="up"></i></span></main>',
  );
  const spinbox = new Spinbox(cell.appendTo('body').find('input'), { min: 0, max: 0 });
  expect([cell.find('span').length, spinbox.element.attr('max')]).toEqual([1, '9999999']);
  spinbox.destroy();
  // The input alone is left in the cell, although the wrapper and the buttons were there before
  // the spinbox.
  expect([...cell.find('*')]).toEqual([...spinbox.element]);
});
