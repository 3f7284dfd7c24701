/*
 * Runs the module navigation in a real browser, on the markup of its example. The tests build it
 * through `create`, work it by keyboard, by its methods or by the size of the page, and then read
 * what a user would meet: the visible links, the focused element, tooltips, scroll marks and
 * edges. Much of that settles only after a timer, an animation or an observer, so such results are
 * polled.
 */
import $ from 'jquery';
import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import '../../css/index.css';
import { controlOf } from '../../core/Control';
import type { Given } from '../../core/settings';
import { SAMPLE_DATA } from '../../examples/Example';
import '../../locale/english';
import { ModuleNav, type ModuleNavOptions } from './ModuleNav';
import example from './ModuleNav.example';

async function create(settings: Given<ModuleNavOptions>): Promise<ModuleNav> {
  await page.viewport(1000, 800);
  const frame = $(example.draw(SAMPLE_DATA) as string).appendTo('body');
  // Destroys the controls before the page is emptied, so that the next test starts on a bare body.
  onTestFinished(() => void $('body').destroy().empty());
  return new ModuleNav(frame.find('.host'), settings);
}
const focused = () => document.activeElement?.textContent.trim();
/**
 * Only visible links count, which makes a search or an open pane show in this list.
 */
const links = () => [...$('.module-nav-main a:visible')].map((link) => link.textContent);
const TOP_LINKS = ['Agenda', 'Material', 'Equipment', 'Time reports'];

test('what was searched stays found after `initialize`, and new roles take the place of the former ones', async () => {
  const nav = await create({ displayMode: 'expanded', filterable: true });
  await userEvent.fill(nav.searchEl as HTMLElement, 'Material');
  await expect.poll(links).toEqual(['Material']);
  $('body').initialize('en-US');
  expect(links()).toEqual(['Material']);
  nav.setDisplayMode('collapsed');
  await expect.poll(links).toEqual(TOP_LINKS);
  nav.setDisplayMode('expanded');
  expect($(nav.searchEl ?? []).val()).toBe('');
  const { switcherAPI } = nav;
  // Two updates in a row: roles that piled up would read "DispatcherTechnician".
  for (const text of ['Dispatcher', 'Technician']) switcherAPI?.updated({ roles: [{ value: text, text }] });
  expect($(switcherAPI?.roleDropdownEl ?? []).text()).toBe('Technician');
});

test('the strip is worked by the keyboard alone, and opens no pane', async () => {
  const nav = await create({ displayMode: 'collapsed' });
  let presses = 0;
  $(nav.switcherAPI?.moduleButtonEl ?? []).on('click', () => void presses++);
  await userEvent.keyboard('{Tab} ');
  expect([focused(), presses]).toEqual(['Field service', 1]);
  // Enter on Material leaves the four top links as they were, so no pane has opened.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}');
  expect([focused(), links()]).toEqual(['Material', TOP_LINKS]);
  await userEvent.keyboard('{ArrowUp}{ArrowUp}');
  expect(focused()).toBe('Field service');

  // Up from the first item wraps round to the settings button, whose menu opens with its first
  // entry focused.
  await userEvent.keyboard('{ArrowUp}{Enter}');
  await expect.poll(focused).toBe('Language');
  await userEvent.keyboard('{ArrowDown}');
  expect(focused()).toBe('Offline data');
  await userEvent.keyboard('{Escape}');
  await expect.poll(focused).toBe('Settings');
});

test('the panel is searched and its role is chosen by the keyboard alone', async () => {
  const nav = await create({ displayMode: 'expanded', filterable: true });
  await userEvent.keyboard('{Tab}{ArrowDown}ret');
  // Material does not contain "ret" itself; it stays as the way to Returns.
  await expect.poll(links).toEqual(['Material', 'Returns']);
  await userEvent.keyboard('{ArrowDown}');
  expect(focused()).toBe('Material');
  await userEvent.keyboard('{ArrowUp}{End}x');
  await expect.poll(links).toEqual([]);
  // Four presses clear the field, which holds "retx" by now.
  await userEvent.keyboard('{Backspace>4/}');
  await expect.poll(links).toEqual(TOP_LINKS);

  await userEvent.keyboard('{ArrowUp}{Enter}');
  await expect.poll(() => nav.switcherAPI?.roleDropdownAPI?.isOpen()).toBe(true);
  await userEvent.keyboard('{ArrowDown}{Enter}');
  expect(nav.switcherAPI?.roleDropdownEl?.value).toBe('lead');
  const { settings } = nav.switcherAPI ?? {};
  // The chosen role keeps its value although the new entry moves it from second to third place.
  nav.switcherAPI?.setRoles([{ value: 'admin', text: 'Admin' }, ...(settings?.roles ?? [])], true);
  expect(nav.switcherAPI?.roleDropdownEl?.value).toBe('lead');
});

test('a change of mode closes the panes, and a rebuild doubles nothing', async () => {
  const nav = await create({ displayMode: 'expanded' });
  // Headers without a tooltip drop out of the list, so an empty list means that none has one.
  const tips = () =>
    [...$('.accordion-header')].flatMap((each) => controlOf(each, 'tooltip')?.settings.title ?? []);
  await nav.accordionAPI?.expand($('.accordion-pane').prev());
  nav.setDisplayMode('wide');
  expect(links()).toContain('Returns');
  nav.setDisplayMode('collapsed');
  await expect.poll(links).toEqual(TOP_LINKS);

  nav.updated().accordionAPI?.updated();
  expect(tips()).toEqual(['Field service', ...TOP_LINKS, 'Settings']);
  const counts = ['.module-nav-separator', '.module-btn', 'option', '.popupmenu'].map(
    (each) => $(each).length,
  );
  // After both rebuilds there is one separator before the links and one before the footer, one
  // module button, two roles and one settings menu.
  expect(counts).toEqual([2, 1, 2, 1]);
  nav.updated({ displayMode: 'expanded' });
  expect(tips()).toEqual([]);
});

test.each([
  [true, '.module-nav-main'],
  [false, '.accordion'],
])('with pinned sections %s, only %s is marked when the room runs out', async (pinSections, marked) => {
  await create({ displayMode: 'expanded', pinSections });
  expect($('.has-scrollbar').length).toBe(0);
  // The frame shrinks without any call to the navigation, so its observer has to notice.
  $('.page-frame').height(260);
  await expect.poll(() => $('.has-scrollbar').get()).toEqual($(marked).get());
  expect($('.has-section-scrollbars').length).toBe(Number(pinSections));
});

test('beside a page that scrolls as a whole, it fills the window below the header', async () => {
  const nav = await create({ displayMode: 'expanded' });
  const header = $('<header class="header">');
  // The container moves out of the frame before that is removed, and next to a header, where the
  // navigation looks for one when it is updated.
  $('.page-frame')
    .before(header, nav.containerEl ?? [])
    .remove();
  nav.updated();
  const sides = () => {
    const { top, bottom } = nav.element[0]?.getBoundingClientRect() ?? {};
    return [top, bottom];
  };
  await expect.poll(sides).toEqual([56, innerHeight]);
  $('.page-container').height(3000);
  header.height(104); // its tabs
  for (const width of [1000, 390]) {
    await page.viewport(width, 800);
    scrollTo(0, 900);
    await expect.poll(sides).toEqual([104, innerHeight]);
  }

  nav.setDisplayMode('collapsed');
  nav.setShowDetailView(true);
  $('.page-container').css({ position: 'relative', zIndex: 1 });
  expect(document.elementFromPoint(100, 400)).toBe(nav.detailViewEl);
});

test('the page hears of the room that the navigation takes or leaves, once all of it has started', async () => {
  const nav = await create({ displayMode: 'collapsed' });
  let changes = 0;
  $('body').on('resize', () => void changes++);
  await expect.poll(() => changes).toBe(1);
  // Only the step from collapsed to expanded changes the container's classes; the repeats and the
  // restart are silent.
  for (const mode of ['collapsed', 'expanded', 'expanded']) nav.setDisplayMode(mode);
  nav.startAgain();
  await expect.poll(() => changes).toBe(2);
});
