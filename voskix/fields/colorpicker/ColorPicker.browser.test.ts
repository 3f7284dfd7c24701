/*
 * Drives the colour picker with real key presses and compares three things after each step: the
 * text in the field, the digits in its `value` attribute and the classes of the swatch. The helper
 * builds a picker inside a `main` element, by which the clean-up after each test finds it again.
 * The later tests open the list as well, and follow the focus into it and back.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { Given } from '../../core/settings';
import '../../css/index.css';
import '../../locale/english';
import '../../page/findComponents';
import { ColorPicker, type ColorPickerSettings } from './ColorPicker';

function pickerOf(markup: string, settings?: Given<ColorPickerSettings>) {
  const picker = new ColorPicker($(`<main>${markup}</main>`).appendTo('body').children(), settings);
  const heard: string[] = [];
  // The listeners come after the constructor, so `heard` holds only what the test itself sets off.
  // The focus sends the typed keys to this field.
  picker.element.on('change listclosed', ({ type }) => void heard.push(type))[0]?.focus();
  return { picker, heard, state: () => [picker.text, picker.getHexValue(), picker.swatch.attr('class')] };
}
const focused = () => document.activeElement?.getAttribute('data-label');
afterEach(() => void $('main').destroy().remove());

// In the second case the mask drops the "x" and adds the "#", and three digits count as a colour.
// In the last one "Amber6" names no swatch: the text stays, the value is emptied, and the swatch
// is not marked as invalid.
test.each([
  [{}, '1a1a1a', ['#1A1A1A', '#1A1A1A', 'swatch']],
  [{ uppercase: false }, 'AxBC', ['#abc', '#abc', 'swatch']],
  [{}, '12', ['#12', '#12', 'swatch is-invalid']],
  [{ showLabel: true }, 'Amber06', ['Amber06', '#EFAA30', 'swatch']],
  [{ showLabel: true }, 'Amber6{Enter}', ['Amber6', '', 'swatch']],
])('with %j, typing %s', async (settings, keys, expected) => {
  const { state } = pickerOf('<input>', settings);
  await userEvent.keyboard(keys);
  expect(state()).toEqual(expected);
});

test('the next record, which has no colour, takes the last one away', () => {
  const { picker, state } = pickerOf('<input value="#1a1a1a">');
  // Setting the text leaves the old digits in the `value` attribute, so the update has to empty
  // that too.
  picker.element.val('').trigger('updated');
  expect(state()).toEqual(['', '', 'swatch is-empty']);
});

test('by keyboard: it opens on its colour, moves through the grid, chooses and gives the focus back', async () => {
  await page.viewport(1024, 800);
  await expect.poll(() => innerWidth).toBe(1024);
  await new Promise(requestAnimationFrame); // "resize" comes with the next frame
  const { picker, heard, state } = pickerOf('<input value="#efaa30">', {
    showLabel: true,
    popupmenuSettings: { mouseFocus: false },
  });
  await userEvent.keyboard('{ArrowDown}');
  await expect.poll(focused).toBe('Amber06');
  expect(document.activeElement?.matches('.checkmark-two[aria-selected=true]')).toBe(true);
  await userEvent.keyboard('{ArrowDown}{ArrowRight}{Enter}');
  expect([state(), heard]).toEqual([
    ['Ruby05', '#C65F5F', 'swatch'],
    ['change', 'listclosed'],
  ]);
  expect([document.activeElement, $('#colorpicker-menu').length]).toEqual([picker.element[0], 0]);

  // The last entry stands for no colour. With names shown, the field then reads "None" while its
  // value is empty.
  picker.element.trigger('openlist');
  picker.menu.find('a').last()[0]?.click();
  expect(state()).toEqual(['None', '', 'swatch is-empty']);
});

test('a read-only field stays closed, one that is not editable opens, and the next picker closes it', () => {
  const [locked, fixed, other] = [
    pickerOf('<input readonly>'),
    pickerOf('<input>', { editable: false }),
    pickerOf('<button data-action="foreColor" data-value="#1a1a1a">A</button>', { placeIn: 'editor' }),
  ];
  // Each state is read right after its own toggle, so the second picker still counts as open here,
  // although opening the third closes it.
  const opened = [locked, fixed, other].map(({ picker }) => {
    picker.toggleList();
    return picker.isPickerOpen;
  });
  expect([opened, fixed.heard, $('.popupmenu').length]).toEqual([[false, true, true], ['listclosed'], 1]);
  const anchors = other.picker.menu.find('a.is-selected, li:last-child > a');
  expect([...anchors].map((each) => each.dataset.value)).toEqual(['1A1A1A', '000000']);
});
