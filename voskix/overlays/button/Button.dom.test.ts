/*
 * Builds buttons and button sets over markup appended to the body, then compares attributes,
 * classes, text and icon names after events and updates. The hook after each test calls destroy on
 * the body before emptying it, while the controls' elements are still there, and puts the real
 * timers back so that a fake clock does not reach the next test.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import '../../locale/english';
import '../../page/findComponents';
import { ButtonSet } from '../buttonset/ButtonSet';
import { Button } from './Button';

const put = (markup: string) => $(markup).appendTo('body');
afterEach(() => {
  $('body').destroy().empty();
  vi.useRealTimers();
});

// Both rows are given the same check and close icons. The favourite still shows stars, because
// stateIcon picks its icons by type.
test.each([
  ['btn-toggle', ['close', 'check']],
  ['icon-favorite', ['star-outlined', 'star-filled']],
])('a %s flips once for each click, and keeps its state when it is updated', (type, [off, on]) => {
  const button = new Button(put(`<button class="${type}">`), {
    toggleOnIcon: 'icon-check',
    toggleOffIcon: 'icon-close',
  });
  const state = () => [
    button.element.attr('aria-pressed'),
    button.element.is('.is-pressed'),
    button.icon.getIconName(),
  ];
  expect(state()).toEqual(['false', false, off]);
  button.element.trigger('click');
  // The rebuild must keep the pressed state and leave one click handler: with two, the next click
  // would flip twice and the state would stay "true".
  button.updated().render();
  expect(state()).toEqual(['true', true, on]);
  button.element.trigger('click');
  expect(state()).toEqual(['false', false, off]);
});

test('label, hit area, arrow and style are drawn once, and a later style replaces that of the markup', () => {
  const element = put('<button class="btn-menu btn-primary">Old</button>');
  const button = new Button(element, { text: '<b>Van</b> 1', hitbox: true, replaceText: true });
  // The item's trimmed text also goes into the settings, so the redraw that follows shows "Van 2"
  // and not the text first given.
  element.triggerHandler('selected', [$('<a> Van 2 </a>')]);
  button.updated({ style: 'btn-secondary' });
  // The hit area is prepended after the label is drawn, so it comes first. The label's span has no
  // class, which reads as null.
  expect([...element.children()].map((each) => each.getAttribute('class'))).toEqual(
    ['hitbox-area', '', 'icon icon-dropdown'].map((each) => each || null),
  );
  expect([element.text(), element.is('.btn-secondary:not(.btn-primary)')]).toEqual(['Van 2', true]);
  button.destroy();
  expect([element.html(), element.is('.btn-primary')]).toEqual(['Old', true]);
});

test('a more button gets its tooltip, but not in a toolbar', () => {
  expect(new Button(put('<button class="btn-actions">')).tooltipAPI?.content).toBe('<p>More</p>');
  expect(
    new Button(put('<div class="toolbar"><button class="btn-actions">').children()).tooltipAPI,
  ).toBeUndefined();
});

test('a ripple lasts a second; a disabled button makes none until it is forced to be enabled', () => {
  vi.useFakeTimers();
  const button = new Button(put('<button>'), { disabled: true });
  // A plain false changes nothing, since takeDisabled acts only when disabled or forceDisable is
  // truthy.
  button.updated({ disabled: false }).createRipple();
  expect($('.ripple-effect')).toHaveLength(0);
  button.updated({ disabled: false, forceDisable: true }).createRipple();
  expect($('.ripple-effect')).toHaveLength(1);
  vi.advanceTimersByTime(1000);
  expect($('.ripple-effect')).toHaveLength(0);
});

test('a set takes the buttons of its markup and shows them in its own style', () => {
  const row = put('<div><button>No</button><p><button class="btn-primary">Yes</button></p></div>');
  const set = new ButtonSet(row[0], { style: 'modal', detectHTMLButtons: true });
  const styles = () => set.buttons.map(({ element }) => element.attr('class')?.match(/btn\S*/g));
  // The first button has no style class. Its default style is paired with "btn", so a modal set
  // shows it as "btn-modal".
  expect(styles()).toEqual([['btn-modal'], ['btn-modal-primary']]);
  const before = [...set.buttons];
  set.updated({ style: 'default' });
  expect([styles(), set.buttons, row.attr('class')]).toEqual([
    [['btn'], ['btn-primary']],
    before,
    'buttonset',
  ]);
  // An adopted button keeps its place in the markup; only new elements are appended to the row.
  expect(row.find('p > button')).toHaveLength(1);
});

test('a set adds, disables, removes and replaces its buttons', () => {
  const row = put('<div>');
  const set = new ButtonSet(row[0], { buttons: [{ text: 'A', id: 'a' }, { text: 'B' }] });
  set.disabled = true;
  expect(row.filter('.is-disabled').children(':disabled')).toHaveLength(2);
  set.remove('#a', true);
  // Without an argument the index is -1, and reading an array at -1 gives undefined.
  expect([row.text(), set.at(), set.at(0)?.toData().text]).toEqual(['B', undefined, 'B']);
  expect(() => set.remove('a')).toThrow('did not match a button');
  expect(() => set.add(undefined as never)).toThrow('Settings object is required');
  expect(() => new ButtonSet(row)).toThrow('needs an HTMLElement');
  // A new list tears the set down together with its elements, so B is gone before C is added.
  set.updated({ buttons: [{ text: 'C' }] });
  expect(row.text()).toBe('C');
});
