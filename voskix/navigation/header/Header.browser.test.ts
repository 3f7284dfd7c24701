/*
 * Runs the header in a real browser page and checks what a user meets there: titles, trail, focus,
 * menus, rows and theme. `create` sets the width, appends the markup to the body, starts a header
 * on it and registers the cleanup, so the tests share a page but not its content. `title` and
 * `trail` read the DOM rather than the header's fields, which ties the expectations to what shows.
 * Rows fade out and positions may settle late, so such results are polled. The theme belongs to
 * the whole page, so the test that changes it must put it back.
 */
import $ from 'jquery';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import '../../css/index.css';
import { controlOf } from '../../core/Control';
import type { Given } from '../../core/settings';
import { SAMPLE_DATA } from '../../examples/Example';
import '../../locale/english';
import { Notification } from '../../overlays/notification/Notification';
import { personalization } from '../../themes/personalize/Personalize';
import { Header, type HeaderSettings } from './Header';
import example from './Header.example';

const MENU_BUTTON = '<button type="button" class="btn-icon"><span class="icon app-header"></span></button>';
const classic = (button = '') =>
  `<header class="header"><div class="toolbar"><div class="title">${button}<h1>Equipment</h1></div></div></header>`;

async function create(markup: string, settings: Given<HeaderSettings>): Promise<Header> {
  // The width outlasts a test, and the phone test leaves it at 320, so it is set again before any
  // markup goes in.
  await page.viewport(900, 700);
  $('body').append(markup);
  onTestFinished(() => void $('body').destroy().empty());
  return new Header($('header'), settings);
}
const title = () => $('h1').text();
const trail = () => [...$('.breadcrumb-item')].map((item) => item.textContent);

// The levels come in by event, with the title in an array because `trigger` spreads an array into
// handler arguments. The repeated Pump shows that equal titles stay separate levels, and the
// less-than sign that a title is taken as text, not markup.
test('leads back by its own button and its trail, by the keyboard alone', async () => {
  const header = await create(classic(), { useBreadcrumb: true });
  const atTop = vi.fn();
  header.element.on('drillTop', atTop);
  for (const level of ['Hall', 'Pump', 'Pump', 'Flow < 2 l/s']) header.element.trigger('drilldown', [level]);
  expect(trail()).toEqual(['Equipment', 'Hall', 'Pump', 'Pump', 'Flow < 2 l/s']);

  // The first Tab reaches the back button, and Enter pops one of five levels, so the second Pump
  // shows.
  await userEvent.keyboard('{Tab}{Enter}');
  expect([title(), trail().length]).toEqual(['Pump', 4]);
  // From the back button, two Tabs pass the Equipment link and land on Hall.
  await userEvent.keyboard('{Tab}{Tab}{Enter}');
  expect([title(), trail()]).toEqual(['Hall', ['Equipment', 'Hall']]);
  // At the top the made button leaves. `keepingFocus` then finds the focus lost to the body and
  // moves it to the h1, which can take it only because it gets a tabindex of -1 first.
  await userEvent.keyboard('{Enter}');
  expect([title(), atTop.mock.calls.length, document.activeElement?.localName]).toEqual([
    'Equipment',
    1,
    'h1',
  ]);

  // The old trail is still fading.
  header.drilldown('Yard');
  // While `leaving` holds the fading row, `drilldown` builds a trail instead of adjusting that
  // one, so just the two present levels count.
  expect(trail()).toEqual(['Equipment', 'Yard']);
  await userEvent.click(page.getByRole('link', { name: 'Equipment' }));
  await expect.poll(() => $('.breadcrumb, .back-button').length).toBe(0);
});

test('a notification shows below the header and its rows, however far the page is scrolled', async () => {
  const header = await create(`${classic()}<div style="height: 3000px"></div>`, { useBreadcrumb: true });
  const bar = new Notification(document.body, { message: 'Not sent' });
  scrollTo(0, 1000);
  const distance = (): number =>
    (bar.notificationEl.offset()?.top ?? 0) -
    (header.element.offset()?.top ?? 0) -
    (header.element.outerHeight() ?? 0);
  // The changes add up: first the bare toolbar, then a trail under it, then a wizard as well. A
  // distance of 0 means that the bar touches the header's lower edge.
  for (const change of [() => {}, () => header.drilldown('Hall'), () => header.buildWizard()]) {
    change();
    await expect.poll(distance).toBe(0);
  }
});

test('its trail goes into the menu on a phone', async () => {
  const header = await create(classic(), { useBreadcrumb: true });
  for (const level of ['Harbour plant', 'Pump hall 2', 'Circulation pump']) header.drilldown(level);
  const height = header.element.outerHeight();
  expect($('.overflow-btn').is(':visible')).toBe(false);
  await page.viewport(320, 700);
  await userEvent.click(page.getByRole('button', { name: 'More Breadcrumbs' }));
  expect(header.element.outerHeight()).toBe(height);
  await userEvent.click(page.getByRole('menuitem', { name: 'Harbour plant' }));
  expect(title()).toBe('Harbour plant');
});

// The first icon already has the `app-header` class. The second gets it from `buildTitleButton`
// and loses it again when the marks are unwound.
test.each([
  ['the drawn icon', MENU_BUTTON],
  ["an icon of the page's own", '<button type="button" class="btn-icon"><svg class="icon"></svg></button>'],
])(
  'with %s, the title button leads back below the top level, and opens the menu there',
  async (_icon, button) => {
    const header = await create(
      `<nav id="application-menu" class="application-menu"></nav>${classic(button)}`,
      {},
    );
    header.drilldown('Hall');
    const menu = controlOf($('nav'), 'applicationmenu');
    await userEvent.click(page.getByRole('button', { name: 'Back' }));
    // Below the top level the header's click handler runs first and stops the event, so the menu
    // stays closed. At the top it lets the same click through.
    expect([title(), menu?.isOpen()]).toEqual(['Equipment', false]);
    await userEvent.click(page.getByRole('button', { name: 'Main menu' }));
    expect(menu?.isOpen()).toBe(true);
  },
);

// The header reads just the length of `tabs` and `wizardTicks`, so one arbitrary entry is enough
// to get the sample rows. `updated` resets with its own settings, which spares those rows, and
// `rowOf` then finds them instead of adding more.
test('a rebuild makes tabs, wizard and title menu once, and a reset takes them away', async () => {
  const header = await create(classic(), { tabs: ['any'], wizardTicks: ['any'], usePopupmenu: true });
  header.updated();
  const counts = () => ['.tab-container', '.wizard', '#header-menu'].map((each) => $(each).length);
  expect([counts(), title()]).toEqual([[1, 1, 1], 'Page One Title']);
  await userEvent.click(page.getByRole('button', { name: 'Page One Title' }));
  await userEvent.click(page.getByText('Page Two Title'));
  expect(title()).toBe('Page Two Title');
  header.reset();
  // Without settings `reset` spares nothing, but a visible row may take up to 300 ms to go.
  await expect.poll(counts).toEqual([0, 0, 0]);
  expect($('.title > h1').text()).toBe('Equipment');
});

test.each<[string, (header: Header) => unknown]>([
  ['`initialize`', () => $('body').initialize('en-US')],
  ['a new setting', (header) => header.updated({ addScrollClass: true })],
])("the page's own tabs and title menu stay as the user has left them after %s", async (_what, again) => {
  const entries = (...names: string[]) =>
    names.map((name) => `<li><a href="#${name}">${name}</a></li>`).join('');
  const title = `<div class="title"><button type="button" class="btn-menu"><h1>Jobs</h1></button>
    <ul class="popupmenu">${entries('Jobs', 'Stock')}</ul></div>`;
  const tabs = `<div class="tab-container"><ul class="tab-list">${entries('Open', 'Done')}</ul></div>`;
  const header = await create(
    `<header class="header"><div class="toolbar">${title}</div>${tabs}</header>
      <div id="maincontent"><div id="Open">1</div><div id="Done">2</div></div>`,
    { tabs: ['any'], usePopupmenu: true },
  );
  await userEvent.click(page.getByRole('tab', { name: 'Done' }));
  await userEvent.click(page.getByRole('button', { name: 'Jobs' }));
  await userEvent.click(page.getByText('Stock'));
  again(header);
  // Waiting until nothing is leaving makes sure that a row taken away by mistake would be gone
  // before the check.
  await expect.poll(() => $('.is-leaving').length).toBe(0);
  expect([$('.tab-list').text(), $('.tab-list .is-selected').text(), $('h1').text()]).toEqual([
    'OpenDone',
    'Done',
    'Stock',
  ]);
});

// The three ways back take different paths: `drillup` by the button, the trail's own link, and
// `reset` by way of `updated`.
test.each<[string, (header: Header) => unknown]>([
  ['the back button', () => userEvent.click(page.getByRole('button', { name: 'Back' }))],
  ['the trail', () => userEvent.click(page.getByRole('link', { name: 'Order 17' }))],
  ['a new setting', (header) => header.updated({ addScrollClass: true })],
])(
  'after a visit to a detail, %s leads to the title that the page has set last, and to its menu',
  async (_way, goBack) => {
    const markup = `<header class="header"><div class="toolbar"><div class="title">
    <button type="button" class="btn-menu"><h1>Loading</h1></button>
    <ul class="popupmenu"><li><a href="#">Loading</a></li><li><a href="#">Stock</a></li></ul></div></div></header>`;
    const header = await create(markup, { usePopupmenu: true, useBreadcrumb: true });
    // The page writes to the h1 behind the header's back, so `levelsDeep` still holds Loading.
    // `drilldown` replaces that last entry with the text that shows before it adds Pump, giving
    // Order 17 and Pump.
    $('h1').text('Order 17');
    header.drilldown('Pump');
    expect(title()).toBe('Pump');
    await goBack(header);
    expect(title()).toBe('Order 17');
    await userEvent.click(page.getByRole('button', { name: 'Order 17' }));
    await userEvent.click(page.getByText('Stock'));
    expect(title()).toBe('Stock');
  },
);

test('the page changer sets theme and colour', async () => {
  const header = await create(example.draw(SAMPLE_DATA) as string, {});
  onTestFinished(() => personalization.setColorsToDefault().setTheme('theme-new-light'));
  // Picks an entry by its visible text, as a click on its link. A text that is not found does
  // nothing here, and shows up in the expectation that follows.
  const choose = (text: string): void => {
    const menu = controlOf(header.changer, 'popupmenu');
    menu?.open();
    [...(menu?.menu.find('a') ?? [])].find((link) => link.textContent.trim() === text)?.click();
  };
  choose('Dark');
  // Name and mode are checked separately and joined: `theme-classic` with the `dark` chosen before
  // gives `theme-classic-dark`.
  choose('Classic');
  expect(document.documentElement.className).toContain('theme-classic-dark');
  expect($('.is-default > a').attr('data-rgbcolor')).toBe('#50535A');
  choose('Ruby');
  expect(personalization.settings.colors).toMatch(/^#/);
  choose('Default');
  expect(personalization.settings.colors).toBe('');

  // A page brings back what it remembers.
  personalization.setColors('ruby').setTheme('theme-new-dark');
  // The menu may stand beside its button or in a wrapper on the body, so both places are searched.
  // The theme id is split at its hyphens into `theme-new` and `dark`, which check New and Dark.
  const checked = [...$('.page-changer ~ * .is-checked, body > .popupmenu-wrapper .is-checked')];
  expect(checked.map((each) => each.textContent.trim())).toEqual(['New', 'Dark', 'Ruby']);
});
