/*
 * Runs both toolbar controls in a real browser and checks, at several window widths, where their
 * buttons end up. KINDS builds the toolbars, bar() puts each into a main element that afterEach
 * removes, and whereabouts() reads from layout and menu what a user could reach. Most waiting is
 * done by polling, since the toolbars react to size changes only after the event that caused them.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { controlOf } from '../../core/Control';
import '../../css/index.css';
import '../../locale/english';
import '../../page/findComponents';
import '../toolbarflex/ToolbarFlex';
import { sampleButtons } from './sampleButtons';
import './Toolbar';

/**
 * In the order of the page, which the first test relies on: it joins the bar's labels and the
 * menu's and compares them with this list, so the bar must hold the front part and the menu the
 * rest.
 */
const LABELS = ['Add part', 'Scan', 'Sort', 'Order', 'Refresh'];
const MORE =
  '<div class="toolbar-section more"><button class="btn-actions" aria-label="More actions"></button></div>';
// A pointer that another test has left over the menu would highlight its entries.
const PAGE = '<main style="pointer-events: none">';
const bar = (classes: string, more = ''): JQuery =>
  $(`<div class="${classes}">
    <div class="toolbar-section title">Van stock of the northern crew</div>
    <div class="toolbar-section buttonset">${sampleButtons()}</div>${more}</div>`).appendTo(
    $(PAGE).appendTo('body'),
  );
/**
 * Functions and not finished toolbars, so that a test can set direction and window width before
 * the control measures anything.
 */
const KINDS = {
  // Five matches the number of sample buttons, so at full width the limit keeps none out. Once the
  // more button shows, the limit drops to 4 and the fifth button goes to the menu even if it would
  // fit.
  toolbar: () => bar('toolbar').toolbar({ maxVisibleButtons: 5 }),
  'toolbar that favours its title': () =>
    bar('toolbar').toolbar({ maxVisibleButtons: 5, favorButtonset: false }),
  'flex toolbar': () => bar('flex-toolbar', MORE).toolbarflex(),
  'contextual toolbar': () => bar('flex-toolbar contextual-toolbar').toolbarflex(),
  'contextual toolbar with its own more button': () =>
    bar('flex-toolbar contextual-toolbar', MORE).toolbarflex(),
};
/**
 * Five kinds in two directions give ten cases.
 */
const CASES = Object.entries(KINDS).flatMap(([kind, make]) =>
  ['ltr', 'rtl'].map((dir) => ({ kind, make, dir })),
);

/**
 * Also counts visibility: hidden as unseen. It does not notice clipping, which whereabouts()
 * measures separately.
 */
const isSeen = (element: HTMLElement): boolean => element.checkVisibility({ visibilityProperty: true });
const labelsOf = (elements: Iterable<HTMLElement>): string[] =>
  [...elements].map((each) => $(each).text().trim());
/**
 * The label comes first because the more button has no text, only an aria-label.
 */
const focused = () =>
  document.activeElement?.getAttribute('aria-label') ??
  $(document.activeElement ?? [])
    .text()
    .trim();

/** The labels of the buttons that can be seen whole, and those of the entries in the more menu. */
function whereabouts(host: JQuery): {
  inBar: string[];
  inMenu: string[];
  hasMoreButton: boolean;
  isCut: boolean;
} {
  const [set] = host.find('.buttonset') as unknown as [HTMLElement];
  const { left, right } = set.getBoundingClientRect();
  const buttons = $(set).children('button').get().filter(isSeen);
  const more = host.find('.btn-actions');
  // One pixel of tolerance absorbs fractional layout: with the set's right edge at 500, a button
  // ending at 500.6 passes and one ending at 501.5 is cut.
  return {
    inBar: labelsOf(buttons),
    inMenu: labelsOf(controlOf(more, 'popupmenu')?.menu.children('li:not(.hidden)').children('a') ?? []),
    hasMoreButton: more.get().some(isSeen),
    isCut: buttons
      .map((each) => each.getBoundingClientRect())
      .some((box) => box.left < left - 1 || box.right > right + 1),
  };
}
async function resize(width: number): Promise<void> {
  await page.viewport(width, 700);
  await expect.poll(() => innerWidth).toBe(width);
  await new Promise(requestAnimationFrame); // "resize" comes with the next frame
}
// The direction belongs to the document and not to the removed markup, so it would leak into the
// next test.
afterEach(() => {
  $('main').destroy().remove();
  document.dir = '';
});

test.each(CASES)(
  '$kind, $dir: from 1440 to 320 px and back each button is in the bar or the menu',
  async ({ make, dir }) => {
    document.dir = dir;
    await resize(1440);
    const host = make();
    const counts: number[] = [];
    // The way back mirrors the way down, with the narrowest width in the middle at index 3.
    for (const width of [1440, 700, 520, 320, 520, 700, 1440]) {
      await resize(width);
      const { inBar, inMenu, hasMoreButton, isCut } = whereabouts(host);
      // The width is part of both sides only so that a failure tells at which step it happened.
      expect([width, [...inBar, ...inMenu], hasMoreButton, isCut]).toEqual([
        width,
        LABELS,
        inMenu.length > 0,
        false,
      ]);
      // At least one visible button must keep a tab stop, or the keyboard could no longer enter
      // the toolbar after its holder moved to the menu.
      expect(
        host
          .find('button')
          .get()
          .filter((each) => isSeen(each) && each.tabIndex === 0),
      ).not.toEqual([]);
      counts.push(inBar.length);
    }
    // The counts must read the same backwards: a width gives the same number of buttons whether
    // the window shrank or grew to it. They start at 5, all in the bar.
    expect([counts[0], counts]).toEqual([LABELS.length, counts.toReversed()]);
    expect(counts[3]).toBeLessThan(3);
  },
);

test.each(Object.entries(KINDS))(
  '%s: a button that the page hides is offered nowhere, and takes no place',
  async (_kind, make) => {
    await resize(320);
    const host = make();
    const buttons = host.find('.buttonset > button');
    const [add, scan, sort, order] = [...buttons].map((each) => $(each));
    // Four different ways of hiding: inline style, two classes and an attribute. Each must keep
    // the button out of the bar and of the menu.
    add?.hide();
    scan?.addClass('is-hidden');
    sort?.attr('hidden', '');
    order?.addClass('hidden-sm');
    host.find('.btn-actions')[0]?.click();
    const offered = () => [whereabouts(host)].flatMap(({ inBar, inMenu }) => [...inBar, ...inMenu]);
    expect(offered()).toEqual(['Refresh']);
    // Only this one comes back; the other three stay hidden, so two labels remain.
    add?.show();
    host.trigger('recalculate-buttons');
    expect(offered()).toEqual(['Add part', 'Refresh']);
  },
);

test.each(Object.entries(KINDS))(
  '%s: buttons that the page shows later are seen whole',
  async (_kind, make) => {
    await resize(1440);
    const host = make();
    const late = host.find('.buttonset > button').slice(1).hide();
    host.trigger('recalculate-buttons');
    // Lets work that the hiding put off finish first, so that the showing counts as a change of
    // its own.
    await new Promise((done) => setTimeout(done, 50));
    late.show();
    // No recalculation is triggered here: the toolbar has to notice the new buttons itself.
    await expect.poll(() => whereabouts(host)).toMatchObject({ inBar: LABELS, isCut: false });
  },
);

test('links that the page shows later are seen whole, too', async () => {
  const host = bar('toolbar');
  const links = host
    .children('.buttonset')
    .html('<a href="#">Edit</a><a href="#" hidden>Discard changes</a>');
  // Starts while the second link is hidden, so the first layout has no room reserved for it.
  host.toolbar();
  links.children('[hidden]').removeAttr('hidden');
  await expect.poll(() => links[0] && links[0].scrollWidth <= links[0].clientWidth).toBe(true);
});

test.each(CASES)(
  '$kind, $dir: the keyboard reaches the buttons in the bar, and the entries in the menu',
  async ({ kind, make, dir }) => {
    document.dir = dir;
    await resize(1440);
    const host = make();
    const chosen: string[] = [];
    host.on('selected', (_event, item: JQuery | VoskControls['toolbarflexitem'], anchor?: JQuery) => {
      // The two controls report differently: one passes the jQuery item, the other its item object
      // and, for a menu choice, the anchor.
      const what = 'jquery' in item ? item : (anchor ?? item.element);
      if (!what.is(host.find('.btn-actions'))) chosen.push(what.text().trim());
    });
    const [on, back] = dir === 'rtl' ? ['{ArrowLeft}', '{ArrowRight}'] : ['{ArrowRight}', '{ArrowLeft}'];
    const press = async (keys: string, expected: string): Promise<void> => {
      await userEvent.keyboard(keys);
      await expect.poll(focused).toBe(expected);
    };
    // Scan is disabled, so the arrow from Add part has to land on Sort.
    host.find('button').eq(1).prop('disabled', true);
    host.find('button')[0]?.focus();
    await press(on, 'Sort');
    // Two steps back from Sort: Add part, since Scan is skipped, then round the end to Refresh.
    await press(`${back}${back}`, 'Refresh');
    // Chooses Refresh, wraps forward to Add part, chooses that and returns: the first two entries
    // of the list checked below.
    await press(`{Enter}${on}{Enter}${back}`, 'Refresh');

    // The focus of a button that leaves stays in the toolbar.
    await resize(320);
    if (kind === 'contextual toolbar' && focused() !== 'More actions') await userEvent.keyboard('{Tab}');
    await expect.poll(focused).toBe('More actions');
    const [first = ''] = whereabouts(host).inMenu.filter((label) => label !== 'Scan');
    await press('{Enter}', first);
    // Up from the first entry wraps to Refresh, then Order, which Enter chooses.
    await press('{ArrowUp}{ArrowUp}{Enter}', 'More actions');
    await press('{Enter}', first);
    // Three steps up lead over Refresh and Order to Sort, where the forward arrow opens the
    // submenu on its first entry.
    await press(`{ArrowUp}{ArrowUp}{ArrowUp}${on}`, 'By name');
    await press('{ArrowDown}{Enter}', 'More actions');
    expect(chosen).toEqual(['Refresh', 'Add part', 'Order', 'By shelf']);
    // The choice was made in the menu's copy, yet the mark must move in the button's own list.
    expect(host.find('.buttonset .is-checked').text()).toBe('By shelf');
  },
);
