/*
 * Runs the pager in a real browser, where widths, focus and key presses have their true effect.
 * Each test builds a carousel of numbered slides in the shared host, moves or resizes it, and
 * reads which numbers are in view. After a resize the pager settles later, so those tests poll
 * until it is active again. The host is destroyed after each test.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import type { Given } from '../../core/settings';
import '../../css/index.css';
import { Tabs } from '../../lists/tabs/Tabs';
import '../../locale/english';
import { CirclePager, type CirclePagerSettings } from './CirclePager';

let host = $();
// A button placed right after the host, as the keyboard test does, is removed with it.
afterEach(() => void host.destroy().next('button').addBack().remove());

/**
 * Slides are numbered from 0, while the pager's own labels and page numbers start at 1. The
 * disabled list holds the zero-based numbers.
 */
function carousel(
  width: number,
  count: number,
  settings?: Given<CirclePagerSettings>,
  disabled: number[] = [],
) {
  const slides = Array.from({ length: count }, (_each, at) =>
    $(`<div class="slide"><button>${at}</button></div>`).toggleClass('is-disabled', disabled.includes(at)),
  );
  // Without a transition a move is complete at once, so the view can be read right after next.
  host = $('<div>').width(width).append($('<div class="slides">').css('transition', 'none').append(slides));
  return new CirclePager(host.appendTo('body'), settings);
}
const inView = (pager: CirclePager) =>
  [...host.find('.slide button')]
    .filter((each) => pager.isVisibleInContainer(each))
    .map((each) => each.textContent);

// Seven slides by three give 3, 3 and 1. One call of next moves by a whole view, so slides 3 to 5
// follow.
test('seven slides make three views of three', () => {
  const pager = carousel(600, 7, { slidesToShow: 3 });
  expect([...pager.controlButtons].map((each) => [each.getAttribute('href'), each.textContent])).toEqual([
    ['#slides-1-2-and-3-of-7', 'Slides 1, 2 and 3 of 7'],
    ['#slides-4-5-and-6-of-7', 'Slides 4, 5 and 6 of 7'],
    ['#slide-7-of-7', 'Slide 7 of 7'],
  ]);
  pager.next();
  expect(inView(pager)).toEqual(['3', '4', '5']);
});

// At 250 pixels one slide fits, and it is the first of the view that was shown. Back at 600 the
// same slide leads its view of three again.
test('a turned phone shows the same slide, there and back', async () => {
  const pager = carousel(600, 7, { slidesToShow: 3 });
  pager.next();
  for (const [width, shown] of [
    [250, ['3']],
    [600, ['3', '4', '5']],
  ] as const) {
    host.width(width);
    // Changing the host's width does not resize the window, so the event is sent by hand.
    $('body').triggerHandler('resize');
    await expect.poll(() => pager.isActive && inView(pager)).toEqual(shown);
  }
});

// The counts are bullets, arrow buttons and pager toolbars. Ten bullets fit at 441 pixels and no
// longer at 440, where a toolbar takes over, or arrows if the bullets may be hidden. With arrows
// shown, more width is needed: 480 is too little and 540 is enough.
test.each([
  [441, {}, [10, 0, 0]],
  [440, {}, [0, 0, 1]],
  [440, { hideBulletsOnOverflow: true }, [10, 2, 0]],
  [480, { showArrows: true }, [0, 0, 1]],
  [540, { showArrows: true }, [10, 2, 0]],
])(
  'ten views at %i px with %j keep their controls and their place over a resize',
  async (width, settings, counts) => {
    const pager = carousel(width, 10, { startingSlide: 4, ...settings });
    $('body').triggerHandler('resize');
    await expect.poll(() => pager.isActive).toBe(true);
    const parts = ['.control-button', '> button, .controls > button', '.pager-toolbar'];
    expect(parts.map((selector) => host.find(selector).length)).toEqual(counts);
    expect(inView(pager)).toEqual(['4']);
    // Which button leads on depends on the controls that are drawn. Where there are just bullets,
    // the sixth is clicked, which also leads from slide 4 to 5.
    const [next = pager.controlButtons[5]] = host.find(
      '.btn-next, .btn-controls-next, .pager-next .btn-icon',
    );
    next?.click();
    await expect.poll(() => inView(pager)).toEqual(['5']);
  },
);

test('a view has as many slides as there is room for', async () => {
  const pager = carousel(250, 6, { slidesToShow: 3 });
  expect(inView(pager)).toEqual(['0']);
  // Two slides of at least 200 pixels fit into 500, a third would need 600.
  host.width(500).find('.slide').css('min-width', 200);
  $('body').triggerHandler('resize');
  await expect.poll(() => pager.isActive && inView(pager)).toEqual(['0', '1']);
});

// The last list holds the active index before each step. With 0 and 2 disabled the pager starts at
// 1 and goes to 3, then stays there, or returns to 1 if it loops. With every view disabled it
// stays at 0.
test.each([
  [false, [0, 2], [1, 3, 3]],
  [true, [0, 2], [1, 3, 1]],
  [true, [0, 1, 2, 3], [0, 0, 0]],
])('with loop %s it steps over the disabled views %j', (loop, disabled, visited) => {
  const pager = carousel(600, 4, { loop }, disabled);
  // The array is evaluated from left to right, so the index is read before next changes it.
  const seen = visited.map(() => [pager.activeIndex, pager.next()][0]);
  expect(seen).toEqual(visited);
});

test('where the bullets do not fit, the next page passes over disabled views', async () => {
  const pager = carousel(300, 10, {}, [1, 2, 9]);
  // From 0 the disabled views 1 and 2 are passed over. From 8 just the disabled 9 would follow, so
  // the pager stays. The active page is one higher than the slide's number.
  for (const [from, to] of [
    [0, 3],
    [8, 8],
  ] as const) {
    pager.show(from);
    host.find<HTMLElement>('.pager-next .btn-icon')[0]?.click();
    await expect.poll(() => [inView(pager), pager.pagerAPI?.activePage]).toEqual([[String(to)], to + 1]);
  }
});

test('a field at the edge of a slide takes the focus', () => {
  const pager = carousel(300, 3);
  // Without padding and margin the button touches the slide's edge, where rounding could most
  // easily count it as out of view.
  host.find('.slide').css('padding', 0).children().css('margin', 0);
  for (const button of host.find<HTMLElement>('.slide button')) {
    button.focus();
    expect(document.activeElement).toBe(button);
    pager.next();
  }
});

test('the keys reach only what is in view', async () => {
  const pager = carousel(600, 3);
  host.after('<button>after</button>');
  const press = async (keys: string) => {
    await userEvent.keyboard(keys);
    return document.activeElement?.textContent;
  };
  host.find('button')[0]?.focus();
  // Buttons 1 and 2 are out of view, so Tab goes from slide 0 straight to the first bullet.
  expect(await press('{Tab}')).toBe('Slide 1 of 3');
  expect(await press('{ArrowRight}')).toBe('Slide 2 of 3');
  expect(inView(pager)).toEqual(['1']);
  // Two steps back lead over the first bullet to the button of slide 1, now in view. Four steps on
  // pass the three bullets and leave the pager.
  expect(await press('{Shift>}{Tab}{Tab}{/Shift}')).toBe('1');
  expect(await press('{Tab}{Tab}{Tab}{Tab}')).toBe('after');
});

test('in a tab that was hidden, a view gets its slides when the tab is shown', async () => {
  const page = $(`<div style="width: 600px">
    <div class="tab-container"><ul class="tab-list">
      <li class="tab is-selected"><a href="#job">Job</a></li><li class="tab"><a href="#steps">Steps</a></li>
    </ul></div>
    <div class="tab-panel-container"><div id="job" class="tab-panel"></div><div id="steps" class="tab-panel"></div></div>
  </div>`).appendTo('body');
  const tabs = new Tabs(page.children().first());
  const pager = carousel(0, 6, { slidesToShow: 3 });
  // The pager moves into the hidden panel, where it has no width to measure. No resize is sent by
  // hand afterwards; showing the tab has to be enough.
  host.css('width', '').appendTo('#steps').circlepager();
  tabs.activate('#steps');
  await expect.poll(() => pager.isActive && inView(pager)).toEqual(['0', '1', '2']);
  page.destroy().remove();
});
