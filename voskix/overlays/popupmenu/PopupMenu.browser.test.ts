/*
 * Runs the popup menu in a real browser, where focus, hovering, scrolling and clipping are real.
 * menuOf puts a trigger, its list and a Next button into one box and collects the texts of the
 * chosen items. Where an effect comes with a delay, the tests poll or await the open event before
 * they go on.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { Given } from '../../core/settings';
import '../../css/index.css';
import '../../page/findComponents';
import { PopupMenu, type PopupMenuItemData, type PopupMenuSettings } from './PopupMenu';
import { renderItem } from './records';

/**
 * Close is disabled, the separator is no item, and Gone is hidden, so the arrow keys have to pass
 * over all three.
 */
const ITEMS: PopupMenuItemData[] = [
  { text: 'Call' },
  { text: 'Close', disabled: true },
  { separator: true, heading: 'Reports' },
  { text: 'Report', submenu: [{ text: 'Gone', visible: false }, { text: 'Time' }, { text: 'Material' }] },
  { text: 'Note' },
];
/**
 * The style goes to the box around trigger and list, so a test can make that box clip or scroll.
 * Further items replace the default ones.
 */
function menuOf(settings?: Given<PopupMenuSettings>, items = ITEMS, style = '') {
  const markup = `<main><div style="${style}"><button>Actions</button>${renderItem(items)}<button>Next</button></div></main>`;
  const menu = new PopupMenu($(markup).appendTo('body').find('button').first(), settings);
  const chosen: string[] = [];
  menu.element.on('selected', (_event, anchor: JQuery) => void chosen.push(anchor.text()));
  return { menu, chosen };
}
const focused = () => document.activeElement?.textContent;
const boxOf = (element: JQuery) => (element[0] as HTMLElement).getBoundingClientRect();
afterEach(() => void $('main').destroy().remove());

test('by keyboard: it opens, moves around what cannot be chosen, enters and leaves submenus, chooses and closes', async () => {
  const { menu, chosen } = menuOf();
  // The focus reaches the first item some time after the key, and a key pressed before that would
  // still go to the trigger.
  const open = async (keys: string) => {
    await userEvent.keyboard(keys);
    await expect.poll(focused).toBe('Call');
  };
  menu.element[0]?.focus();
  await open('{Enter}');
  // Each row is a key and the text that then has the focus. ArrowUp from Call wraps to Note, and
  // ArrowDown from Call skips Close and the separator to Report. Both ArrowRight and Enter enter
  // the submenu at Time. The last Enter chooses Material and gives the focus back to the trigger.
  for (const [key, expected] of [
    ['ArrowUp', 'Note'],
    ['ArrowDown', 'Call'],
    ['ArrowDown', 'Report'],
    ['ArrowRight', 'Time'],
    ['ArrowLeft', 'Report'],
    ['Enter', 'Time'],
    ['ArrowUp', 'Material'],
    ['Enter', 'Actions'],
  ]) {
    await userEvent.keyboard(`{${key}}`);
    // The key is compared along with the text so that a failure shows which step went wrong.
    expect([key, focused()]).toEqual([key, expected]);
  }
  await open(' ');
  await userEvent.keyboard(' ');
  expect([chosen, menu.isOpen]).toEqual([['Material', 'Call'], false]);

  await open('{Shift>}{F10}{/Shift}');
  await userEvent.keyboard('{Escape}');
  expect([focused(), menu.element.attr('aria-expanded')]).toEqual(['Actions', 'false']);
  await open('{Enter}');
  // Unlike Escape, Tab does not return to the trigger but goes on to the next button.
  await userEvent.tab();
  expect([focused(), menu.isOpen]).toEqual(['Next', false]);
});

test('a context menu opens at the pointer, again at the next place, and its submenu under a resting pointer', async () => {
  await page.viewport(900, 700);
  const { menu } = menuOf({ trigger: 'rightClick' });
  const area = menu.element.css({ width: 400, height: 200 })[0] as HTMLElement;
  // Nothing closes the menu between the two rounds, so the second right click has to move one that
  // is open. The pointer's x counts from the button and the box's from the window, which agree as
  // the button begins at the window's left edge.
  for (const x of [150, 20]) {
    await userEvent.click(area, { button: 'right', position: { x, y: 30 } });
    expect(Math.abs(boxOf(menu.menu).left - x)).toBeLessThan(4);
  }
  await userEvent.hover(menu.menu.find('.submenu > a')[0] as HTMLElement);
  await expect.poll(() => menu.menu.find('.is-open').length).toBe(1);
  // Index 1 is Time, because the hidden Gone still stands before it in the markup.
  await userEvent.hover(menu.menu.find('.is-open a')[1] as HTMLElement);
  expect(focused()).toBe('Time');
});

test('a long menu in a clipping box scrolls inside the window, and its submenu is not cut off', async () => {
  await page.viewport(390, 500);
  const many = [...Array(20).keys()].map((number) => ({ text: `Van ${number}` }));
  const { menu } = menuOf(
    { showArrow: true },
    [...ITEMS, ...many],
    'overflow: hidden; height: 40px; position: relative',
  );
  menu.open();
  menu.openSubmenu(menu.menu.children('.submenu'));
  expect(boxOf(menu.menu).top).toBeGreaterThan(boxOf(menu.element).bottom);
  expect(boxOf(menu.menu).bottom).toBeLessThanOrEqual(500);
  const material = menu.menu.find('.is-open a').last();
  const { right, top } = boxOf(material);
  // Asks what is really drawn 5 pixels inside the right edge of the item. Were the submenu cut off
  // by the box or by the scrolling menu, another element would be found there.
  expect(document.elementFromPoint(right - 5, top + 20)).toBe(material[0]);
});

test('a menu that comes late leaves the focus to who has gone on, and so does a submenu', async () => {
  // Holds the respond function of the latest question, so the test decides when the items arrive.
  // The submenu's list is empty, so it asks in the same way.
  let answer: (items: string) => void = () => undefined;
  const items = '<li class="submenu"><a href="#">Move to</a><ul></ul></li><li><a href="#">Edit</a></li>';
  const { menu, chosen } = menuOf({
    beforeOpen: (respond) => {
      answer = respond as typeof answer;
    },
  });
  // Two siblings on from the trigger, past the list, is the Next button. It has the focus when the
  // answer comes, so the menu must not open.
  menu.element.trigger('click').next().next().trigger('focus');
  answer(items);
  expect([focused(), menu.isOpen]).toEqual(['Next', false]);

  menu.element.trigger('focus').trigger('click');
  answer(items);
  await expect.poll(focused).toBe('Move to');
  // ArrowRight asks for the submenu's items, and ArrowDown moves on to Edit before they are there.
  // Enter must then choose Edit and not Anna.
  await userEvent.keyboard('{ArrowRight}{ArrowDown}');
  answer('<li><a href="#">Anna</a></li>');
  await userEvent.keyboard('{Enter}');
  expect(chosen).toEqual(['Edit']);
});

test('a button is as wide as what its menu shows, also where it is made in a closed tab', () => {
  // Fifty repeated words would be far wider than 300 pixels, so a width below that shows that the
  // hidden item is not measured.
  const { menu } = menuOf(undefined, [...ITEMS, { text: 'Hidden '.repeat(50), visible: false }]);
  const width = menu.getMaxMenuWidth();
  // Elements within a hidden parent have no size of their own, yet the width must come out the
  // same.
  $('main').hide();
  expect([width > 100 && width < 300, menu.getMaxMenuWidth()]).toEqual([true, width]);
});

test('a menu closes when the box around its trigger scrolls', async () => {
  const { menu } = menuOf({}, ITEMS, 'height: 90px; overflow: auto');
  const [box] = menu.element.parent().append('<p style="height: 900px">');
  await userEvent.click(menu.element[0] as HTMLElement);
  await new Promise((resolve) => menu.element.one('open', resolve));
  box?.scrollTo(0, 20);
  await expect.poll(() => menu.isOpen).toBe(false);
});

test('a context menu closes when a box scrolls within its trigger', async () => {
  const main = $(
    `<main><section><div style="height: 90px; overflow: auto"><p style="height: 900px"></div></section>${renderItem(ITEMS)}</main>`,
  ).appendTo('body');
  const menu = new PopupMenu(main.find('section'), { trigger: 'rightClick' });
  // Listens before the click, so that the event cannot be missed. Here the scrolling box lies
  // inside the trigger, which itself does not move.
  const isOpen = new Promise((resolve) => menu.element.one('open', resolve));
  await userEvent.click(main.find('p')[0] as HTMLElement, { button: 'right', position: { x: 9, y: 9 } });
  await isOpen;
  main.find('div').first().scrollTop(20);
  await expect.poll(() => menu.isOpen).toBe(false);
});
