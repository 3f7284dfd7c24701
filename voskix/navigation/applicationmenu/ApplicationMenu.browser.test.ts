/*
 * Drives the application menu in a real browser, with real widths, focus, pointer and storage.
 * Each test draws the example's markup through `create` and then acts as a user would, by
 * keyboard, mouse or window size. Opening and closing are animated, so a test waits with `rests`
 * before it goes on. The expected names and sizes depend on the markup and sample links of the
 * example.
 */
import $ from 'jquery';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import '../../css/index.css';
import type { Given } from '../../core/settings';
import { SAMPLE_DATA } from '../../examples/Example';
import '../../locale/english';
import { ApplicationMenu, type ApplicationMenuSettings } from './ApplicationMenu';
import example from './ApplicationMenu.example';

/**
 * Sets the window and the direction before the menu is built, since both affect its start. The
 * cleanup is registered before the constructor runs; a stored width left behind would carry over
 * into the next test.
 */
async function create(width: number, settings: Given<ApplicationMenuSettings>, dir = 'ltr') {
  await page.viewport(width, 800);
  document.dir = dir;
  const frame = $(example.draw(SAMPLE_DATA) as string).appendTo('body');
  onTestFinished(() => {
    $('body').destroy().empty();
    document.dir = '';
    localStorage.removeItem('navMenuWidth');
  });
  return new ApplicationMenu(frame.find('.host'), settings);
}
/**
 * Waits for the end of the animation too, as the state alone may change before the menu has come
 * to rest.
 */
const rests = (menu: ApplicationMenu, isOpen: boolean) =>
  expect.poll(() => [menu.isOpen(), menu.isAnimating]).toEqual([isOpen, false]);
const focused = () => document.activeElement?.textContent.trim();
/**
 * Takes visible links only, so the list shows what a filter or a closed entry hides.
 */
const links = (menu: ApplicationMenu) =>
  [...menu.accordion.find('.accordion-header > a:visible')].map((link) => link.textContent);

test.each([true, false])(
  'shows all links again once its search is emptied, filterable %s',
  async (filterable) => {
    const menu = await create(1000, { filterable, openOnLarge: true });
    await rests(menu, true);
    menu.searchfield[0]?.focus();
    for (const word of ['stock', 'nowhere']) {
      await userEvent.keyboard(word);
      // "Material" stays because it holds "Van stock"; a word without a match leaves no link at
      // all.
      await expect.poll(() => links(menu)).toEqual(word === 'stock' ? ['Material', 'Van stock'] : []);
      await userEvent.keyboard('{Control>}a{/Control}{Backspace}');
      await expect.poll(() => links(menu)).toEqual(['Agenda', 'Material', 'Equipment', 'Time reports']);
    }
  },
);

test('is opened, switched, searched and left by the keyboard alone', async () => {
  const menu = await create(390, { filterable: true, dismissOnClickMobile: true });
  // The menu starts closed at 390 px, so the first Tab reaches its trigger.
  await userEvent.keyboard('{Tab}{Enter}');
  await rests(menu, true);
  expect(focused()).toBe('Agenda');
  expect(menu.triggers.attr('aria-expanded')).toBe('true');

  // Goes back from the first link to the search field above it and types there.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}stock');
  await expect.poll(() => links(menu)).toEqual(['Material', 'Van stock']);
  // Five presses delete the five letters of "stock", so the filter ends by typing, not by a clear
  // button.
  await userEvent.keyboard('{Backspace>5/}');
  await expect.poll(() => links(menu)).toEqual(['Agenda', 'Material', 'Equipment', 'Time reports']);
  await userEvent.keyboard('{F10}');
  await rests(menu, false);
  expect(focused()).toBe('Main menu');

  await userEvent.keyboard('{Enter}');
  await rests(menu, true);
  menu.switcherTrigger?.[0]?.focus();
  await userEvent.keyboard('{Enter}');
  await expect.poll(focused).toBe('Depot South');
  await userEvent.keyboard('{Escape}');
  await rests(menu, false);
  expect(focused()).toBe('Main menu');
  // Escape inside the switcher leaves the whole menu, and the switcher must not stay open within
  // it.
  await expect.poll(() => menu.element.hasClass('has-open-switcher')).toBe(false);
});

test('on a phone a link closes it, and an entry that only opens its own does not', async () => {
  const menu = await create(390, { dismissOnClickMobile: true });
  menu.openMenu(false, true);
  await rests(menu, true);
  // "Material" comes first, because its click uncovers the "Van stock" link that the second step
  // needs.
  for (const [name, isOpen] of [
    ['Material', true],
    ['Van stock', false],
  ] as const) {
    await userEvent.click(page.getByRole(isOpen ? 'button' : 'link', { name, exact: true }));
    await rests(menu, isOpen);
  }
});

test('follows the width of the window until the user decides', async () => {
  // One pixel decides: open at 767, closed at 766.
  const menu = await create(767, { openOnLarge: true });
  await rests(menu, true);
  await page.viewport(766, 800);
  await rests(menu, false);

  await userEvent.click(page.getByRole('button', { name: 'Main menu' }));
  await rests(menu, true);
  expect(menu.element.hasClass('show-shadow')).toBe(true);
  // This button removes itself during its click, so the click's target is no longer inside the
  // menu. That must not count as a click outside.
  const leaving = $('<button type="button">Dismiss</button>').appendTo(menu.element);
  await userEvent.click(leaving.on('click', () => void leaving.remove())[0] as Element);
  expect(menu.isOpen()).toBe(true);
  // Hits the page to the right of the menu, which closes it.
  await userEvent.click($('.page-container > p')[0] as Element, { position: { x: 600, y: 5 } });
  await rests(menu, false);
  // `openOnLarge` would open the menu at this width, but the user has closed it by now, and that
  // holds.
  await page.viewport(1200, 800);
  $('body').triggerHandler('resize');
  await rests(menu, false);
});

// Mirrored cases: 400 from the left in a window of 1000 is 600 from the right, so both directions
// expect the same widths.
test.each([
  ['ltr', 600],
  ['rtl', 400],
])('is dragged wider beside its page and remembers that, %s', async (dir, x) => {
  const menu = await create(1000, { resizable: true, savePosition: true }, dir);
  await rests(menu, true);
  const widths = () => [menu.element, $('.page-container')].map((each) => Math.round(each.outerWidth() ?? 0));
  await userEvent.dragAndDrop($('.resizer')[0] as Element, document.body, { targetPosition: { x, y: 300 } });
  expect(widths()).toEqual([599, 399]);
  $('.resizer')[0]?.focus();
  // The arrow that points to the menu's own edge narrows it by 16 px, from 599 to 583.
  await userEvent.keyboard(dir === 'ltr' ? '{ArrowLeft}' : '{ArrowRight}');
  expect(localStorage.getItem('navMenuWidth')).toBe('583px');

  // An update must keep the width and not add a second resizer. The page takes what the menu gives
  // up: 399 + 16 = 415.
  menu.updated();
  expect([$('.resizer').length, ...widths()]).toEqual([1, 583, 415]);
  // Dragged almost across the window, the menu stops at 950 and leaves the page 48.
  await userEvent.dragAndDrop($('.resizer')[0] as Element, document.body, {
    targetPosition: { x: dir === 'ltr' ? 995 : 5, y: 300 },
  });
  expect([localStorage.getItem('navMenuWidth'), ...widths()]).toEqual(['950px', 950, 48]);
  menu.destroy();
  // Only the two drawn children remain, so the resizer has gone with the menu.
  expect([...$('.page-frame').children()].map((each) => each.localName)).toEqual(['nav', 'div']);
});

test.each([false, true])(
  'fills the window under a masthead while the page scrolls, resizable %s',
  async (resizable) => {
    const { element } = await create(1000, {});
    // `before` returns the frame, so unwrapping its children removes the frame and puts the menu
    // and the page straight into the body.
    $('.page-frame').before('<div class="masthead" style="height: 48px"></div>').children().unwrap();
    $('.page-container > p').height(3000);
    onTestFinished(() => scrollTo(0, 0));
    await rests(new ApplicationMenu(element, { openOnLarge: true, resizable }), true);
    const edges = () => {
      const box = element[0]?.getBoundingClientRect();
      return [box?.top, box?.bottom];
    };
    // The menu starts below the 48 px masthead. Once that has scrolled away it reaches from 0 to
    // 800.
    expect(edges()).toEqual([48, 800]);
    scrollTo(0, 400);
    await expect.poll(edges).toEqual([0, 800]);
  },
);

test('answers a count and its triggers once, however often it was updated', async () => {
  const menu = await create(1000, {});
  const extra = $('<button type="button">Menu</button>').appendTo('body');
  // Added before the update, so that a handler bound twice would show up in the count of calls
  // below.
  menu.modifyTriggers([extra]);
  menu.updated();
  const link = menu.accordion.find('a').first();
  // Text and numbers are shown as they are, while "0" and a missing count empty the tag left by
  // the row before.
  for (const [count, shown] of [
    ['12', '12'],
    ['new', 'new'],
    ['0', ''],
    [3, '3'],
    [undefined, ''],
  ] as const) {
    menu.element.trigger('notify', [link, count]);
    expect(link.children('.tag').text()).toBe(shown);
  }
  // Replaces the opening, so that the clicks are counted and the menu stays as it is.
  const opened = vi.spyOn(menu, 'openMenu').mockImplementation(() => {});
  extra.trigger('click');
  menu.modifyTriggers([extra], true, true);
  extra.trigger('click');
  // One call for two clicks: the first counts once in spite of the update, and the second finds
  // the trigger released.
  expect(opened).toHaveBeenCalledTimes(1);
});
