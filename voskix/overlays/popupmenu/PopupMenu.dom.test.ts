/*
 * Checks the popup menu's markup, events and sharing of lists with triggered events and a fake
 * clock. Delayed steps run when a test advances that clock, so it can act in the middle of an
 * opening. Menus come mostly from menuOf, heardOn records what they tell, and anchor finds items
 * by their text. The body is destroyed and emptied after each test, so no list or listener reaches
 * the next one.
 */
import $ from 'jquery';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { controlOf } from '../../core/Control';
import { Environment } from '../../core/Environment';
import type { Given } from '../../core/settings';
import '../../page/findComponents';
import { PopupMenu, type PopupMenuItemData, type PopupMenuSettings } from './PopupMenu';
import { renderItem } from './records';
import type { MenuSource } from './settings';
import { submenuBox } from './submenuBox';

const item = (text: string, classes = '') => `<li class="${classes}"><a href="#">${text}</a></li>`;
/**
 * The list stands right after its button, and each call makes a separate pair, so a test can have
 * several menus at once.
 */
function menuOf(items: string, settings?: Given<PopupMenuSettings>, classes = '') {
  const part = $(`<div><button>Open</button><ul class="popupmenu ${classes}">${items}</ul></div>`).appendTo(
    'body',
  );
  return new PopupMenu(part.children('button'), settings);
}
/**
 * Searches the whole page for exactly this text, so texts must be unique within a test.
 */
const anchor = (text: string) => $('a').filter((_index, each) => each.textContent === text);
/**
 * Gives a live array that grows with each event, and setting its length to 0 starts a new record.
 * A choice is noted as text and state, a closing with its first argument, and other events by name
 * alone.
 */
function heardOn(menu: PopupMenu, events: string): unknown[] {
  const heard: unknown[] = [];
  menu.element.on(events, ({ type }, first, state) => {
    heard.push(type === 'selected' ? [first.text(), state] : type === 'close' ? [type, first] : type);
  });
  return heard;
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  $('body').destroy().empty();
  vi.useRealTimers();
});

test('records become markup and come back, with their texts as text', () => {
  // toData() gives both flags for each item, so the records must name them to compare as equal.
  const state = { disabled: false, visible: true };
  const records: PopupMenuItemData[] = [
    { ...state, text: '<b>Call</b> & wait', id: 'a"b', icon: 'phone' },
    { separator: true, heading: '<Sort>', nextSectionSelect: 'single' },
    { text: 'Gone', disabled: true, visible: false, selectable: 'multiple' },
    { ...state, text: 'Report', submenu: [{ ...state, text: 'Time' }] },
  ];
  // menuOf supplies the list element itself, hence noMenuWrap.
  const menu = menuOf(renderItem({ menu: records, noMenuWrap: true }), {
    attributes: [{ name: 'data-id', value: 'm' }],
  });
  expect(menu.toData()).toEqual({ menuId: menu.idString, hasIcons: true, menu: records });
  expect(anchor('Gone').parent().attr('class')).toBe('popupmenu-item is-disabled hidden is-multiselectable');
  // Separators are not counted: Call is 0, Gone 1 and Report 2, and Time is the first item within
  // Report.
  expect(anchor('Time').attr('data-id')).toBe('m-option-2-0');

  const refreshed = vi.fn();
  const changed = {
    text: 'Send',
    visible: true,
    submenu: [{ text: 'Hours', disabled: true, visible: true }, { text: 'none' }],
  };
  menu.refreshMenuItem(anchor('Report').parent(), changed, refreshed);
  // toMatchObject compares the length of arrays too. The submenu had one item and still has one,
  // so the surplus record "none" adds nothing. The two calls of the callback match the two items
  // that changed.
  expect(menu.toData().menu[3]).toMatchObject({ text: 'Send', submenu: [{ text: 'Hours', disabled: true }] });
  expect([anchor('Send').children('.arrow').length, refreshed.mock.calls.length]).toEqual([1, 2]);
});

test('an opening tells its steps in order, and only then does a click elsewhere close it', () => {
  const menu = menuOf(item('A', 'is-disabled') + item('B'));
  const heard = heardOn(menu, 'beforeopen afteropen open close');
  menu.element.trigger('click');
  // This click comes before the opening is complete, so it must not close the menu. The same click
  // after 300 ms does.
  $('body').trigger('click');
  vi.advanceTimersByTime(300);
  expect(document.activeElement?.textContent).toBe('B');
  $('body').trigger('click');
  expect(heard).toEqual(['beforeopen', 'afteropen', 'open', ['close', true]]);

  heard.length = 0;
  menu.open();
  // The second menu opens before any time has passed. The first one closes with false, as no click
  // elsewhere closed it, and its afteropen and open never come.
  menuOf(item('C')).open();
  vi.advanceTimersByTime(300);
  expect(heard).toEqual(['beforeopen', ['close', false]]);
});

test('an entry that is drawn anew while it is pressed leaves the menu open', () => {
  const menu = menuOf(`<li><a href="#"><span>Language</span></a><ul>${item('English')}</ul></li>`);
  const label = () => anchor('Language').children('span');
  // Takes the pressed span out of the page while the submenu opens. A click that is judged by the
  // ancestors of its target would then find no menu around it and look like a click elsewhere.
  menu.element.on('show-submenu', () => void label().replaceWith('<span>Language</span>'));
  menu.open();
  vi.advanceTimersByTime(600);
  label()[0]?.click();
  expect(menu.isOpen).toBe(true);
});

test('single choice keeps one item of a section checked; multiple choice toggles and stays open', () => {
  // A and B stand before the separator and form a section with a single choice. C, D and E follow
  // it and can be checked independently.
  const sections = `${item('A', 'is-checked')}${item('B')}<li class="separator multi-selectable-section"></li>`;
  const menu = menuOf(sections + item('C', 'is-checked') + item('D') + item('E', 'is-disabled'));
  const heard = heardOn(menu, 'selected close');
  menu.open();
  // C loses its mark and D gets one while the menu stays open. E is disabled and tells nothing. B
  // takes the mark from A and closes the menu, which is why it has to come last.
  for (const text of 'CDEB') anchor(text).trigger('click');
  expect(heard).toEqual([
    ['C', 'deselected'],
    ['D', 'selected'],
    ['B', 'selected'],
    ['close', false],
  ]);
  expect([...'ABCD'].map((text) => anchor(text).attr('aria-checked'))).toEqual([
    'false',
    'true',
    'false',
    'true',
  ]);
});

test('an item follows its address, unless that is a script', () => {
  // The mock keeps the browser from opening anything and records the arguments.
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const menu = menuOf(
    '<li><a href="/help" target="_blank">A</a></li><li><a href="javascript:run()" target="_blank">B</a></li>',
  );
  for (const text of 'AB') {
    menu.open();
    anchor(text).trigger('click');
  }
  // One call for two clicks: the script address is dropped, and the other one opens with noopener.
  expect(open.mock.calls).toEqual([['/help', '_blank', 'noopener']]);
});

test('a source fills the list around the predefined items; an outdated answer is dropped, and false opens nothing', () => {
  // Collects the respond functions, so that the test can answer late, out of order or not at all.
  const answers: Parameters<MenuSource>[0][] = [];
  const menu = menuOf(item('Kept') + item('Old'));
  // Kept is predefined and survives each filling, while Old goes with the first answer that is
  // accepted.
  menu.updated({ predefined: anchor('Kept').parent(), beforeOpen: (respond) => void answers.push(respond) });
  menu.open();
  // Asks a second time before the first question is answered, which makes answers[0] outdated. Its
  // call returns false and changes nothing.
  menu.open();
  answers[1]?.('<li><a href="#" onclick="run()">New</a></li>');
  expect(answers[0]?.(item('Late'))).toBe(false);
  expect([menu.isOpen, menu.menu.text(), anchor('New').is('[role="menuitem"]:not([onclick])')]).toEqual([
    true,
    'KeptNew',
    true,
  ]);
  menu.close();
  menu.open();
  // The third question is answered with false: the menu stays closed, and New from the answer
  // before is gone as well.
  answers[2]?.(false);
  expect([menu.isOpen, menu.menu.text()]).toEqual([false, 'Kept']);
});

test('a list that two rows share holds what belongs to the row that it was opened for', () => {
  const answers: Parameters<MenuSource>[0][] = [];
  const beforeOpen: MenuSource = (respond) => void answers.push(respond);
  $('body').append('<button id="a"></button><button id="b"></button><ul id="files" class="popupmenu"></ul>');
  const menus = ['#a', '#b'].map((id) => new PopupMenu($(id), { menu: 'files', beforeOpen }));
  // Both triggers ask for the same list, and b asks last, so the list belongs to b.
  for (const { element } of menus) element.trigger('focus').trigger('click');
  // B's answer comes first and A's after it. The same expectation holds in both rounds, as A's
  // late answer must neither open its menu nor replace the items.
  for (const [index, text] of [
    [1, 'Report of B'],
    [0, 'Report of A'],
  ] as const) {
    answers[index]?.(item(text));
    expect([menus.map(({ isOpen }) => isOpen), $('#files').text()]).toEqual([[false, true], 'Report of B']);
  }
});

test('a list that two triggers share is restored when the second one ends', () => {
  // The paragraph after the list shows whether the list returns to its exact place and not just to
  // its parent.
  const markup = `<ul id="shared" class="hidden"><li><a>More</a><ul>${item('A')}</ul></li></ul><p></p>`;
  const part = $('<div>').html(markup).appendTo('body');
  const [first, second] = [1, 2].map(
    () => new PopupMenu($('<button>').appendTo('body'), { menuId: 'shared', attachToBody: true }),
  );
  // The first trigger leaves while the second still uses the list, so the wrapper and the changed
  // markup have to stay. When the second leaves, Mount unwinds its changes and puts the list back.
  first?.destroy();
  second?.open();
  expect($('body > .popupmenu-wrapper > #shared.is-open .wrapper')).toHaveLength(1);
  second?.destroy();
  // Empty style attributes may remain and are ignored. The empty class that item() writes is taken
  // from both sides, so it does not matter whether it survives.
  expect([
    part.html().replaceAll(' style=""', '').replace(' class=""', ''),
    $('.popupmenu-wrapper').length,
  ]).toEqual([markup.replace(' class=""', ''), 0]);
});

test('an immediate menu ends with its closing, and a duplicated list leaves a copy', () => {
  // No click or open() is needed here: the menu is open once it is made. Choosing A closes it,
  // which also ends the control and, through removeOnDestroy, takes the list away.
  const { element, menu } = menuOf(item('A'), { trigger: 'immediate', removeOnDestroy: true });
  const destroyed = vi.fn();
  menu.on('destroy', destroyed);
  anchor('A').trigger('click');
  expect([controlOf(element, 'popupmenu'), destroyed.mock.calls.length, $('ul').length]).toEqual([
    undefined,
    1,
    0,
  ]);

  $('body').append(`<div><ul id="rows">${item('B')}</ul></div>`);
  element.popupmenu({ menu: 'rows', duplicateMenu: true, attachToBody: true });
  // Two lists exist now, and their ids differ so that "rows" still names just one element.
  expect([...$('ul')].map(({ id }) => id)).toEqual(['rows', 'rows-original']);
});

test('a filter button shows the chosen item', () => {
  const button =
    '<button class="btn-filter"><svg class="icon icon-dropdown"><use href="#icon-dropdown"/></svg><span class="audible"></span></button>';
  const items = renderItem([
    { text: 'Equals', icon: 'filter-equals' },
    { text: 'Contains', icon: 'filter-contains' },
  ]);
  const menu = new PopupMenu(
    $(button + items)
      .appendTo('body')
      .first(),
  );
  // Reads the text and then the icon names in page order, so an icon that was added instead of
  // replaced would show as an extra entry.
  const shown = () => [
    menu.element.text(),
    ...[...menu.element.find('svg')].map((each) => $(each).getIconName()),
  ];
  // Before anything is chosen, the button already shows the first item.
  expect(shown()).toEqual(['Equals', 'filter-equals', 'dropdown']);
  menu.open();
  anchor('Contains').trigger('click');
  expect(shown()).toEqual(['Contains', 'filter-contains', 'dropdown']);
});

// The row is 200 wide and the window 800 by 600. Beside an item at 100, the submenu starts at 100
// + 200 = 300. From 500 it would end at 900, so it goes to 500 - 200 = 300. At the lower edge its
// top is 600 - 300 - 10 = 290. Without room on either side, it starts at 40 and fills the other
// 760.
test.each([
  ['beside its item', 100, 100, 200, false, { left: 300, top: 95 }],
  ['on the other side at the edge', 500, 100, 200, false, { left: 300 }],
  ['to the left from right to left', 300, 100, 200, true, { left: 100 }],
  ['over its menu without room on either side', 300, 100, 900, false, { left: 40, width: 760 }],
  ['higher at the lower edge', 100, 550, 200, false, { top: 290 }],
])('a submenu stands %s', (_name, left, top, width, isRTL, expected) => {
  const row = { left, top, right: left + 200, bottom: top + 48 };
  expect(
    submenuBox(row, { width, height: 300 }, { width: 800, height: 600 }, { isRTL, bottomMargin: 10 }),
  ).toMatchObject(expected);
});

test('on a phone, the end of the long press that opened a menu is no click, and a later tap is one', () => {
  const { name } = Environment.os;
  Object.assign(Environment.os, { name: 'android' });
  // Environment.os is shared by everything that imports it, so the name is restored even when an
  // expectation fails.
  onTestFinished(() => void Object.assign(Environment.os, { name }));
  const row = $('<p>Pump</p><ul class="popupmenu"><li><a href="#">Open</a></li></ul>')
    .appendTo('body')
    .first();
  const menu = new PopupMenu(row, { trigger: 'rightClick' });
  // dispatchEvent() returns false if a listener has prevented the event. The first lift of the
  // finger is therefore swallowed, and the second passes as a normal tap.
  const liftClicks = () => row[0]?.dispatchEvent(new Event('touchend', { cancelable: true }));
  row.trigger('longpress');
  expect([menu.isOpen, liftClicks(), liftClicks()]).toEqual([true, false, true]);
  menu.destroy();
});
