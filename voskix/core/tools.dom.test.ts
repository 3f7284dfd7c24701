/*
 * Checks the small page helpers on a real document: marking terms, reading and changing icons, a
 * timer that can pause, free ids, attribute text, walks around an element and the focus order. The
 * plain imports of `./highlight` and `./timer` are needed for their effect, since they bring
 * jQuery the methods called on elements here. The tests share one document and one id counter, so
 * the body is emptied and real time restored after each test.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import './highlight';
import { stringAttributes } from './attributes';
import { DOM } from './elements';
import { createIcon } from './icons';
import './timer';
import { uniqueId } from './uniqueId';
import { utils } from './utils';

afterEach(() => {
  vi.useRealTimers();
  $('body').empty();
});

test('a term is marked wherever it stands as text, and nothing is left of the marks', () => {
  // The ß grows to "SS" in upper case. A search that took its positions from upper-cased text
  // would land one letter too far right for the last "ab".
  const markup = '<p>xAB<b>xab</b> ß ab</p><script>ab</script>';
  const part = $('<div>').html(markup).highlight('ab');
  expect(
    part
      .find('mark.highlight')
      .get()
      .map((each) => each.textContent),
  ).toEqual(['AB', 'ab', 'ab']);
  expect(part.find('script').text()).toBe('ab');
  expect(part.highlight('').unhighlight().html()).toBe(markup);
  // `html()` can't show whether a text is split into several nodes. Three children (text, `<b>`,
  // text) prove that removing the marks has joined the pieces again.
  expect(part.find('p')[0]?.childNodes).toHaveLength(3);
});

test('icons by name', () => {
  const icon = $(createIcon({ icon: 'icon-close', classes: 'icon-small  red' }));
  expect(icon.attr('class')).toBe('icon icon-small red');
  expect(icon.getIconName()).toBe('close');
  expect(icon.changeIcon('icon-menu').changeIcon('').getIconName()).toBe('menu');
  expect($('<i data-icon="edit">').getIconName()).toBe('edit');
  expect(createIcon()).toContain('#icon-user-profile');
});

test('the timer counts on after a pause, and never twice', () => {
  vi.useFakeTimers();
  const done = vi.fn();
  const element = $('<div>');
  const counts: number[] = [];
  element.on('update', (_event, { counter }) => counts.push(counter));
  const handle = element.timer(done, 25);
  // Ticks come every 10 ms: one before the pause, then two more. The third reaches 30, beyond the
  // 25 asked for, and ends the count. The `resume` on a running timer must not start a second one,
  // which would report some counts twice.
  vi.advanceTimersByTime(10);
  handle.resume();
  handle.pause();
  vi.advanceTimersByTime(100);
  expect(counts).toEqual([10]);
  handle.resume();
  vi.advanceTimersByTime(100);
  expect(counts).toEqual([10, 20, 30]);
  expect(done).toHaveBeenCalledOnce();
});

test('ids are free in the page', () => {
  const first = uniqueId(null, 'dropdown');
  // Takes the id that would come next, such as "dropdown-6" after "dropdown-5", and puts it in the
  // page, so that `uniqueId` has to skip it.
  const next = first.replace(/\d+/, (count) => String(Number(count) + 1));
  $('<i>', { id: next }).appendTo('body');
  expect(uniqueId(null, 'dropdown')).not.toBe(next);
  expect(uniqueId(null, 'fieldfilter-', 'id')).toMatch(/^fieldfilter-\d+-id$/);
});

test('attributes for markup that is written in one piece', () => {
  const attributes = [
    { name: 'data-id', value: (owner: number) => `"${owner}"` },
    { name: 'id', value: 'x' },
  ];
  // A list keeps the capitals of the suffix and a single attribute gets it in small letters.
  // Quotes in a value are escaped, or they would end the attribute early.
  expect(stringAttributes(7, attributes, 'Menu')).toBe(' data-id="&quot;7&quot;-Menu" id="x-Menu"');
  expect(stringAttributes(7, { name: 'id', value: 'x' }, 'Menu')).toBe(' id="x-menu"');
  expect(utils.getAttribute(7, 'id', attributes)).toBe('x');
});

test('the way around an element', () => {
  // The parser closes an open `<li>` at the next one, so this makes three items side by side.
  const list = $('<ul id="list" class="a b"><li class="x"><li><li class="x"></ul>').appendTo('body');
  const [first, second, third] = list.children();
  expect(DOM.getNextSibling(first, '.x')).toBe(third);
  expect(DOM.getPreviousSibling(second)).toBe(first);
  expect(DOM.getSiblings(second)).toEqual([first, third]);
  expect(DOM.parents(first, 'body, ul')).toEqual([list[0], document.body]);
  expect(DOM.parents(first, 'body', true)).toBe(document.body);
  expect(DOM.getSimpleSelector(list)).toBe('ul#list.a.b');
  expect(DOM.getDimensions($())).toEqual({});
});

test('what can take the focus inside, in the order of the page', () => {
  // Left out are the link without `href`, the disabled field, the one with tabindex -1 and the
  // icon; the dropdown counts although it has no tabindex.
  const part = $(
    '<div><a href="#">1</a><a>-</a><input disabled><input tabindex="-1"><div class="dropdown">2</div>' +
      '<svg focusable="false"><use href="#icon-x"></use></svg><button>3</button><i tabindex="0">4</i></div>',
  );
  const texts = (excluded?: string[]) =>
    DOM.focusableElems(part, [], excluded).map((each) => each.textContent);
  expect(texts()).toEqual(['1', '2', '3', '4']);
  expect(texts(['[tabindex]:not([tabindex="-1"])'])).toEqual(['1', '2', '3']);
});
