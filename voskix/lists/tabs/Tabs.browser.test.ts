/*
 * Works tab sets with real keys, clicks and window sizes, and reads the outcome from the page: the
 * focused element, the shown panel, classes and measured boxes. `press` and `resize` wait until
 * the page has caught up before a test goes on, because focus and layout may follow an input with
 * a delay. The tests then compare what is in the list with what is in the more menu, in a
 * left-to-right and a right-to-left culture.
 */
import $ from 'jquery';
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import '../../css/index.css';
import { SAMPLE_DATA } from '../../examples/Example';
import { inCulture } from '../../testing/cultures';
import { Tabs } from './Tabs';
import example from './Tabs.example';
import { draw, drawTabs, shownPanel, textsOf } from './testing/drawTabs';

const NAMES = [
  'order',
  'material',
  'time-reports',
  'documents',
  'meter-readings',
  'history',
  'signatures',
  'notes',
];
/**
 * With no menu in the page this is an empty list, so the width test can append it without asking
 * whether a menu is open.
 */
const menu = (): string[] => textsOf($('#tab-container-popupmenu > li'));
/**
 * Gives the focus a short name. An entry in a popup menu gets the prefix "menu ", so the Time
 * entry reads "menu Time" and cannot be mistaken for a tab.
 */
function focused(): string {
  const element = $(document.activeElement as HTMLElement);
  if (element.is('.tab-more')) return 'more';
  return `${element.is('.popupmenu a') ? 'menu ' : ''}${element.text().trim()}`;
}
/**
 * Sends the next keys only when the focus has arrived where the pair says. Without the poll, a key
 * could reach the element that is about to lose the focus.
 */
async function press(steps: readonly (readonly [keys: string, focus: string])[]): Promise<void> {
  for (const [keys, focus] of steps) {
    await userEvent.keyboard(keys);
    await expect.poll(focused, { message: keys }).toBe(focus);
  }
}
/**
 * Listens before it changes the viewport, or the event could be missed. The width must differ from
 * the present one: without a change no event comes, and the promise stays open.
 */
async function resize(tabs: Tabs, width: number): Promise<void> {
  // The event of an earlier width may still be on its way.
  const resized = new Promise((done) =>
    $('body').on('resize.test', () => innerWidth === width && done(width)),
  );
  await Promise.all([page.viewport(width, 800), resized]);
  $('body').off('resize.test');
  expect(tabs.element.outerWidth()).toBe(width);
}

beforeEach(() => page.viewport(1000, 800));

test('is worked by the keyboard alone', async () => {
  const tabs = new Tabs(
    draw(example.draw(SAMPLE_DATA) as string)
      .children()
      .first(),
    { addTabButton: true },
  );
  // The blank after the arrow is a key too: Space, pressed on the tab that the arrow has reached.
  await press([
    ['{Tab}', 'Order'],
    ['{ArrowRight} ', 'Material'],
  ]);
  expect(shownPanel(tabs)).toBe('job-material');
  // Compares in tenths of a pixel, so that fractions from layout do not count: 12.01 and 12.04
  // both become 120.
  const boxOf = (part: JQuery) =>
    Object.values(part[0]?.getBoundingClientRect().toJSON()).map((each) => Math.round(Number(each) * 10));
  expect(boxOf(tabs.focusState)).toEqual(boxOf(tabs.getAnchor('job-material').parent()));
  // The arrow passes the disabled Costs tab and the separator. Enter and Space both open the menu
  // of Reports at its first entry, and Escape hands the focus back to the tab.
  await press([
    ['{ArrowRight}{Enter}', 'menu Time'],
    ['{Escape}', 'Reports'],
    [' ', 'menu Time'],
    ['{ArrowDown}{Enter}', 'Reports'],
  ]);
  expect(shownPanel(tabs)).toBe('job-meters');
  // The arrows pass Notes and reach the add button, where Enter makes a tab. When that tab is
  // closed the focus returns to Reports, whose entry is active; three more arrows pass Notes and
  // the add button and go round to Order.
  await press([
    ['{ArrowDown}{ArrowDown}{Enter}{ArrowLeft}', 'New Tab 0'],
    ['{Alt>}{Backspace}{/Alt}', 'Reports'],
    ['{ArrowRight}{ArrowRight}{ArrowRight}', 'Order'],
  ]);
  expect(tabs.getTab(null, 'new-tab-0')).toBeNull();
});

// Hebrew runs from right to left, so the left arrow leads on and the right arrow back.
test.each([
  ['en-US', '{ArrowRight}', '{ArrowLeft}'],
  ['he-IL', '{ArrowLeft}', '{ArrowRight}'],
])('in %s the arrows lead through the more menu and out at both ends', async (culture, on, back) => {
  await inCulture(culture);
  await page.viewport(380, 800);
  const tabs = drawTabs(['a', 'b', 'c', 'd.dismissible', 'e'], {}, 'module-tabs');
  // At this width a and b stay in the list, and c, d and e are in the menu. From c, three steps on
  // pass d and e and leave the menu at a; one step back from a enters it again at e.
  await press([
    [`{Tab}${on}`, 'b'],
    [on, 'menu c'],
    [back, 'b'],
    [on, 'menu c'],
    [`${on}${on}${on}`, 'a'],
    [back, 'menu e'],
    ['{Enter}', 'more'],
  ]);
  // The chosen tab is itself out of sight, so the more button carries the selection and the tab
  // stop for it.
  expect([shownPanel(tabs), tabs.moreButton.is('.is-selected[tabindex="0"]')]).toEqual(['e', true]);
  await press([
    ['{Enter}', 'menu e'],
    ['{ArrowUp}{Alt>}{Delete}{/Alt}', 'more'],
  ]);
  expect(textsOf(tabs.anchors)).toEqual(['a', 'b', 'c', 'e']);
});

test('when the window changes its size, only a tab that was reached by keys shows a ring', async () => {
  const tabs = drawTabs(['a', 'b'], { addTabButton: true });
  await userEvent.click(tabs.getAnchor('b')[0] as HTMLElement);
  await resize(tabs, 900);
  expect(tabs.focusState.is('.is-visible')).toBe(false);
  await userEvent.keyboard('{ArrowLeft}');
  await resize(tabs, 800);
  expect(tabs.focusState.is('.is-visible')).toBe(true);
  // From the first tab the arrow goes round to the add button. That is no tab, so the next width
  // must leave the ring hidden.
  await userEvent.keyboard('{ArrowLeft}');
  expect(document.activeElement).toBe(tabs.addTabButton[0]);
  await resize(tabs, 700);
  expect(tabs.focusState.is('.is-visible')).toBe(false);
});

/**
 * The same widths down and up again, so that the counts taken on the way must read the same in
 * both directions.
 */
const WIDTHS = [1440, 1024, 767, 500, 320, 500, 767, 1024, 1440];

test.each(['en-US', 'he-IL'])(
  'in %s module tabs move into the menu and back, none lost or doubled',
  async (culture) => {
    await inCulture(culture);
    const tabs = drawTabs(NAMES, { appMenuTrigger: true, addTabButton: true }, 'module-tabs');
    const counts: number[] = [];
    for (const width of WIDTHS) {
      await resize(tabs, width);
      // A tab is in sight if it is the element found near both of its ends. One from 100 to 180 is
      // probed at 102 and 178, so a tab that is cut off or covered on one side does not count.
      const inSight = tabs.tablist.children(':not(.application-menu-trigger)').filter((_index, item) => {
        const { left, right, top } = item.getBoundingClientRect();
        return [left + 2, right - 2].every((x) => item.contains(document.elementFromPoint(x, top + 10)));
      });
      if (tabs.hasMoreButton()) await userEvent.click(tabs.moreButton[0] as HTMLElement);
      // The order matters as well: the tabs in sight come first, and the menu goes on where they
      // stop.
      expect([...textsOf(inSight), ...menu()], `at ${width}`).toEqual(NAMES);
      expect(tabs.moreButton.find('.count').text()).toBe(`${menu().length} `);
      counts.push(menu().length);
      tabs.popupmenu?.close();
    }
    expect(counts).toEqual(counts.toReversed());
    // Index 0 is 1440 px, where all tabs fit; index 4 is 320 px, where at least seven of the eight
    // are in the menu.
    expect([counts[0], Number(counts[4]) >= NAMES.length - 1]).toEqual([0, true]);
  },
);

test.each(['en-US', 'he-IL'])(
  'in %s tabs that do not fit scroll, and the menu brings any into sight',
  async (culture) => {
    await inCulture(culture);
    const tabs = drawTabs(NAMES);
    for (const width of WIDTHS) {
      await resize(tabs, width);
      expect(tabs.hasMoreButton(), `at ${width}`).toBe(width < Number(tabs.tablist.outerWidth()));
      if (width !== 320) continue;
      // Both cultures expect the same class here, so "left" stands for the beginning of the list,
      // also where that is on the right of the screen.
      expect(tabs.element.is('.scrolled-left:not(.scrolled-right)')).toBe(true);
      await userEvent.click(tabs.moreButton[0] as HTMLElement);
      // Unlike in a module set, the menu lists the tabs in sight too, and checks the active one.
      expect([menu(), textsOf($('.tab-list-spillover .is-checked'))]).toEqual([NAMES, ['order']]);
      await userEvent.click(page.getByRole('menuitemcheckbox', { name: 'notes' }));
      await expect.poll(() => tabs.element.is('.scrolled-right:not(.scrolled-left)')).toBe(true);
      expect([shownPanel(tabs), menu()]).toEqual(['notes', []]);
      tabs.activate('#order');
      await expect.poll(() => tabs.element.is('.scrolled-left:not(.scrolled-right)')).toBe(true);
      // As a page does that opens yesterday's tabs again, and then the first one.
      for (const name of ['notes', 'order']) tabs.activate(`#${name}`);
      // A poll would pass at once, since the list already stands at its beginning. The pause gives
      // a scroll to "notes" that was not given up time to show.
      await new Promise((resolve) => setTimeout(resolve, 400));
      expect(tabs.element.is('.scrolled-left:not(.scrolled-right)')).toBe(true);
    }
  },
);

test('module tabs share the width, and close by their icon', async () => {
  const tabs = drawTabs(['a', 'b.dismissible', 'c', 'd'], {}, 'module-tabs');
  // At 1000 px the four take 4 × 249 = 996 px, and the close icon makes its tab no wider.
  expect([...tabs.tablist.children()].map((item) => item.offsetWidth)).toEqual([249, 249, 249, 249]);
  await userEvent.click(tabs.element.find('.close')[0] as HTMLElement);
  expect([textsOf(tabs.anchors), shownPanel(tabs)]).toEqual([['a', 'c', 'd'], 'a']);
});

test('a responsive vertical set becomes a header set on a phone, and turns back', async () => {
  const tabs = drawTabs(NAMES, { verticalResponsive: true }, 'vertical');
  await page.viewport(390, 800);
  await expect
    .poll(() => tabs.element.is('.header-tabs.alternate.has-more-button:not(.vertical)'))
    .toBe(true);
  await page.viewport(800, 800);
  // The pattern collects each of the three class names that it finds, so a lone "vertical" also
  // proves that the other two have gone.
  await expect
    .poll(() => tabs.element.attr('class')?.match(/vertical|header-tabs|has-more-button/g))
    .toEqual(['vertical']);
  expect($('.tab-more').length).toBe(0);
});
