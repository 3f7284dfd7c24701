/*
 * Checks the flex toolbar's item types, events, tab stop and teardown in a page without layout.
 * toolbarOf() builds one toolbar per test and records what its "selected" event carries. Because
 * nothing has a width, no item overflows by itself, and the more menu's entries are uncovered by
 * hand.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import { controlOf } from '../../core/Control';
import type { Given } from '../../core/settings';
import '../../locale/english';
import '../../page/findComponents';
import { ToolbarFlexItem } from '../toolbarflexitem/ToolbarFlexItem';
import { ToolbarFlex, type ToolbarFlexSettings } from './ToolbarFlex';

/**
 * Each record in heard holds the arguments after the event object, so [[save]] means one event
 * with one argument.
 */
function toolbarOf(content: string, settings?: Given<ToolbarFlexSettings>) {
  const markup = `<main><div class="flex-toolbar"><div class="toolbar-section buttonset">${content}</div></div></main>`;
  const toolbar = new ToolbarFlex($(markup).appendTo('body').children(), settings);
  const heard: unknown[][] = [];
  toolbar.element.on('selected', (_event, ...extra: unknown[]) => void heard.push(extra));
  return { toolbar, heard };
}
afterEach(() => void $('main').destroy().remove());

/**
 * The separator and the heading are there to show that a copy keeps entries that cannot be chosen;
 * the id, to show that copying does not duplicate it.
 */
const MENU =
  '<button class="btn-menu" data-options="{replaceText: true}"><span>Sort</span></button><ul class="popupmenu"><li class="separator"></li><li class="heading">By</li><li><a id="name" href="#">Name</a></li></ul>';
const COLOR = '<button class="colorpicker-editor-button">Colour</button>';

test('each element gets its type, its control and its automation attributes, also after an update', () => {
  const content = `<button>A</button>${MENU}${COLOR}<a href="#a">B</a><input type="radio"><input class="searchfield"><button class="btn-actions"></button>`;
  const { toolbar } = toolbarOf(content, { attributes: [{ name: 'data-id', value: 'bar' }] });
  // Reads the items after an update, so a rebuild must neither lose controls nor double
  // attributes. The number counts every item: the radio button has no attributes but takes place
  // 4, and the search field after it is 5.
  expect(
    toolbar.updated().items.map((item) => [item.type, item.componentAPI?.key, item.element.attr('data-id')]),
  ).toEqual([
    ['button', 'button', 'bar-button-0'],
    ['menubutton', 'popupmenu', 'bar-menubutton-1-trigger'],
    ['colorpicker', 'colorpicker', 'bar-colorpicker-2-colorpicker'],
    ['hyperlink', 'hyperlink', 'bar-hyperlink-3'],
    ['radio', undefined, undefined],
    ['searchfield', 'searchfield', 'bar-searchfield-5'],
    ['actionbutton', 'popupmenu', 'bar-actionbutton-6-trigger'],
  ]);
  // The separator copies as an empty text, and the id is still found once in the whole page.
  const copies = toolbar.items[1]?.actionButtonLink?.find('li:not(.hidden)').get();
  expect([copies?.map((each) => each.textContent), $('[id=name]').length]).toEqual([['', 'By', 'Name'], 1]);
  // A paragraph matches no item type, so the constructor refuses it.
  expect(() => new ToolbarFlexItem($('<p>'))).toThrow('is not a valid Toolbar Item Type.');
});

test('a click selects its own item, also among twins and on its label; each click is reported once', () => {
  const { toolbar, heard } = toolbarOf(`${'<button><span>Go</span></button>'.repeat(2)}${MENU}${COLOR}`);
  // The gap skips the second twin: a click on the first must report index 0 and not be taken for
  // its double.
  const [first, , menu, color] = toolbar.items;
  for (const target of [first?.element.children(), menu?.element, $('#name'), color?.element])
    target?.[0]?.click();
  const told = heard.map((extra) =>
    extra.map((each) => (each instanceof ToolbarFlexItem ? each.index : $(each as JQuery).text())),
  );
  // The button with a menu reports itself twice over, as item and as second argument, while a
  // choice in its menu carries the chosen entry in second place.
  expect(told).toEqual([[0], [2, 2], [2, 'Name'], [3]]);
});

test('the tab stop starts on, and moves to, only what can take the focus', () => {
  const { toolbar } = toolbarOf(
    '<button disabled>A</button><button>B</button><button class="hidden">C</button><button>D</button><button class="btn-actions"></button>',
  );
  const stops = () => toolbar.items.filter((item) => item.focused).map((item) => item.element.text());
  const way = [stops()];
  for (const steps of [1, 1, -1]) {
    toolbar.navigate(steps);
    way.push(stops());
  }
  // Starts on B, as A is disabled. One step skips the hidden C to D, the next wraps past the empty
  // more button and A to B, and a step back returns to D.
  expect(way).toEqual([['B'], ['D'], ['B'], ['D']]);
  expect(toolbar.updated({ allowTabs: true }).items.every((item) => item.focused)).toBe(true);
});

test('the more menu presses the real button, opens colours, and has the entries that came late', () => {
  const { toolbar, heard } = toolbarOf(
    `<button>Save</button>${MENU}${COLOR}<button class="btn-actions"></button>`,
  );
  const [save, sort, color, more] = toolbar.items;
  const pressed = vi.fn();
  save?.element.on('click', pressed);
  // Added after the toolbar was built, so the copy in the more menu has to be brought up to date
  // later.
  $('#name').closest('ul').append('<li><a href="#">Weight</a></li>');
  const menu = controlOf(more?.element, 'popupmenu');
  const choose = (item?: ToolbarFlexItem) => {
    menu?.open();
    // Nothing has a width here, and so nothing leaves the bar.
    item?.actionButtonLink?.removeClass('hidden').children('a')[0]?.click();
  };
  choose(save);
  // The choice presses the real button once and is reported once, not a second time for the menu.
  expect([pressed.mock.calls.length, heard]).toEqual([1, [[save]]]);
  choose(color);
  expect(controlOf(color?.element, 'colorpicker')?.isPickerOpen).toBe(true);
  menu?.open();
  menu?.openSubmenu(sort?.actionButtonLink ?? $());
  const weight = sort?.actionButtonLink?.find('li').last();
  const chosen: string[] = [];
  sort?.element.on('selected', (_event, anchor: unknown) => {
    // Other "selected" events on this button carry no jQuery anchor and are left out.
    if (anchor instanceof $) chosen.push((anchor as JQuery).text());
  });
  // Emptied in place, since the listener keeps pushing into this same array.
  heard.length = 0;
  weight?.children('a')[0]?.click();
  expect([chosen, heard.map(([item]) => item)]).toEqual([['Weight'], [sort]]);
});

test('Space follows a link', async () => {
  const { toolbar, heard } = toolbarOf('<a class="hyperlink" href="#parts">Parts</a>');
  const [link] = toolbar.items;
  const key = $.Event('keydown', { key: ' ' });
  link?.element.trigger(key);
  // The default must be prevented, or Space would also scroll the page.
  expect([heard, key.isDefaultPrevented()]).toEqual([[[link]], true]);
  await expect.poll(() => location.hash).toBe('#parts');
});

test('its buttons outlive it', () => {
  const { toolbar } = toolbarOf('<button>A</button>');
  toolbar.destroy();
  // The markup must come back exactly, with no attribute or class that the toolbar added.
  expect(toolbar.element.find('.buttonset').html()).toBe('<button>A</button>');
});
