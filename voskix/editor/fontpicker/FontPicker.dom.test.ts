/*
 * Builds pickers on a bare button in the page and drives them as the menu or an owner would,
 * through jQuery events and direct calls. The checks read the drawn menu, the button's text and
 * the selected style together, since all three have to agree after a pick or an update. The body
 * is emptied after each test.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import '../../locale/english';
import { FontPicker, FontPickerStyle } from './FontPicker';

const pickerOf = () => new FontPicker($('<button class="btn"><span></span></button>').appendTo('body')[0]);
const menuOf = (picker: FontPicker) =>
  [...(picker.menuAPI?.menu.find('a') ?? [])].map((link) => link.innerHTML);
afterEach(() => void $('body').empty());

test('a picked style is shown and told, a silent one only shown', () => {
  const picker = pickerOf();
  const heard: string[] = [];
  const button = $(picker.element).on('font-selected', (_event, style) => void heard.push(style.tagName));
  expect(menuOf(picker)).toEqual(['<p>Normal Text</p>', '<h3>Header 1</h3>', '<h4>Header 2</h4>']);
  expect(picker.selected.id).toBe('default');
  // Stands in for the menu, which hands over the picked anchor; its data-val "header1" leads to
  // select, so 'h3' is heard.
  button.trigger('selected', [picker.menuAPI?.menu.find('a').eq(1)]);
  picker.select('header2', true);
  expect([heard, picker.selected.id, button.children('span').last().text()]).toEqual([
    ['h3'],
    'header2',
    'Header 2',
  ]);
});

test('new styles replace the old ones, and the button keeps one of each part', () => {
  const picker = pickerOf();
  const styles = [
    new FontPickerStyle('a', '<b>A</b>', 'SPAN'),
    new FontPickerStyle('b', 'B'),
    new FontPickerStyle('c', 'C', 'H2'),
  ];
  const button = $(picker.element).trigger('updated', [{ styles }]);
  // SPAN is no valid tag and becomes 'p', so two styles share it and the lookup returns the later
  // one. Tags are stripped in the menu, but the button shows the name literally.
  expect(menuOf(picker)).toEqual(['<p>A</p>', '<p>B</p>', '<h2>C</h2>']);
  expect(picker.getStyleByTagName('p')).toBe(styles[1]);
  expect([button.children().length, button.text()]).toEqual([3, 'Text Style<b>A</b>']);
});

test.each([
  [() => new FontPickerStyle('', 'A'), '"id" property must be defined and unique.'],
  [() => new FontPickerStyle('a', ''), '"displayName" property must be defined.'],
  [() => new FontPicker($('<button>')), 'Property "element" is not an HTMLElement type'],
  [() => pickerOf().select(''), '"id" property must be defined in order to select.'],
  [() => pickerOf().select('x'), 'No FontPickerStyle available with id "x"'],
])('mistake %# is refused', (act, message) => {
  expect(act).toThrow(message);
});
