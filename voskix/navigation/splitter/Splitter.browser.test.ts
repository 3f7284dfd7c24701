/*
 * Checks in a real browser that the bar and the panes stand where the splitter says they do. Each
 * test builds a frame of 400 by 200 px through `split`, moves the bar by pointer, key, button or
 * call, and compares measured edges with the expected position. The splitters share one storage
 * key, so a second one built within a test plays the next visit, and the clean-up between tests
 * has to remove that key.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import type { Given } from '../../core/settings';
import '../../css/index.css';
import '../../locale/english';
import { Splitter, type SplitterSettings } from './Splitter';

function split(settings: Given<SplitterSettings>, dir = 'ltr') {
  document.documentElement.dir = dir;
  const frame = $('<div class="frame"><div></div><div></div><div></div></div>').width(400).height(200);
  const splitter = new Splitter(frame.appendTo('body').children().eq(1), { uniqueId: 'bar', ...settings });
  const edge = settings.axis === 'y' ? 'top' : 'left';
  const at = (element: JQuery) => element[0]?.getBoundingClientRect()[edge] ?? 0;
  /** Where the bar and the seam of the panes really are. */
  const seen = () =>
    [splitter.element, frame.children().eq(dir === 'rtl' ? 0 : -1)].map((each) => at(each) - at(frame));
  // One pixel of tolerance covers rounding and the bar's own offset: `resizeRight` sets it at the
  // position less 1.
  const isAt = (position: number) => seen().every((each) => Math.abs(each - position) <= 1);
  return { splitter, frame, isAt };
}
afterEach(() => {
  $('.frame').remove();
  // A position left in storage would become the starting point of the next test's splitter.
  localStorage.removeItem('bar');
  document.documentElement.dir = 'ltr';
});

test.each([
  ['left', 'ltr'],
  ['right', 'ltr'],
  ['left', 'rtl'],
  ['right', 'rtl'],
] as const)('a bar on the %s, %s, follows pointer and keys, and is found there again', async (side, dir) => {
  const { splitter, frame, isAt } = split({ side }, dir);
  await userEvent.dragAndDrop(splitter.element.children()[0] as Element, frame[0] as Element, {
    targetPosition: { x: 100, y: 100 },
  });
  expect(isAt(100)).toBe(true);
  splitter.element[0]?.focus();
  // From 100, two steps right and one left of 15 px each give 115; the up arrow has no step and
  // changes nothing.
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{ArrowLeft}{ArrowUp}');
  expect(isAt(115)).toBe(true);
  splitter.destroy();
  expect(split({ side }, dir).isAt(115)).toBe(true);
});

test('a key moves the bar from where it stands, also when the page has sized a pane since', async () => {
  const { splitter, frame, isAt } = split({ side: 'left' });
  splitter.splitTo(200);
  // A second pane of 300 px in a frame of 400 puts the bar at 100, so the key has to lead to 115.
  // Counting from the remembered 200 would give 215.
  frame.children().last().width(300);
  splitter.element[0]?.focus();
  await userEvent.keyboard('{ArrowRight}');
  expect(isAt(115)).toBe(true);
});

// The limit is a position counted from the left. From left to right it is the greatest one, so 350
// becomes 300 and 250 stays; from right to left it is the least, so 250 becomes 300 and 350 stays.
test.each([
  ['ltr', 350, 300],
  ['ltr', 250, 250],
  ['rtl', 250, 300],
  ['rtl', 350, 350],
])('%s, a limit of 300 turns %i into %i', (dir, asked, reached) => {
  const { splitter, frame } = split({ maxWidth: { left: 300 } }, dir);
  const heard: unknown[] = [];
  frame.on('split', (_event, position) => void heard.push(position));
  splitter.splitTo(asked);
  expect([heard, localStorage.getItem('bar')]).toEqual([[reached], String(reached)]);
});

test('keys leave the bar in sight, and a pane that was folded opens at the next visit', async () => {
  const first = split({ side: 'right', collapseButton: true });
  first.splitter.splitTo(10);
  first.splitter.element[0]?.focus();
  // The first step would lead from 10 to -5 and is held at 0, where the second one stays too.
  await userEvent.keyboard('{ArrowLeft}{ArrowLeft}');
  expect([first.splitter.split, first.splitter.splitterCollapseButton?.attr('aria-expanded')]).toEqual([
    0,
    'false',
  ]);
  first.splitter.destroy();
  const { splitter, isAt } = split({ side: 'right', collapseButton: true });
  // The new splitter starts folded from the saved 0 and remembers no open position, so the button
  // opens it at half of 400.
  splitter.splitterCollapseButton?.trigger('click');
  expect([isAt(200), splitter.splitterCollapseButton?.attr('aria-expanded')]).toEqual([true, 'true']);
});

test('a position outside the parent halves the rows; the button folds the pane and brings it back', () => {
  const { splitter, isAt } = split({ axis: 'y', save: false, collapseButton: true });
  // As -5 lies outside, the top pane gets half of the given height of 200, while `split` keeps the
  // number that was asked for.
  splitter.splitTo(-5, 200);
  expect([isAt(100), splitter.split, localStorage.getItem('bar')]).toEqual([true, -5, null]);
  splitter.splitTo(60, 200);
  // The first click folds the pane to 0, the second returns to the 60 remembered by the first.
  for (const position of [0, 60]) {
    splitter.splitterCollapseButton?.trigger('click');
    expect(isAt(position)).toBe(true);
  }
});

test('a folded pane with padding and a border leaves nothing in sight, and opens also after a change of the window', () => {
  const { splitter, frame, isAt } = split({ side: 'right', collapseButton: true });
  frame.children().first().css({ padding: 12, borderRight: '1px solid' });
  splitter.splitTo(200);
  splitter.splitterCollapseButton?.trigger('click');
  // The resize makes the splitter read its position from the pane again. If 24 px of padding and
  // the border still showed, that would exceed the 5 px within which a pane counts as folded, and
  // the next click would fold it instead of opening it.
  $(window).trigger('resize');
  expect(isAt(0)).toBe(true);
  splitter.splitterCollapseButton?.trigger('click');
  expect(isAt(200)).toBe(true);
});

test('a folded pane is no higher than before', () => {
  const { splitter, frame } = split({ side: 'right' });
  const text = $('<p>Some words that would break into letters</p>').appendTo(frame.children().first());
  // Taken before the fold, since a pane squeezed to no width could wrap its text into many short
  // lines and grow.
  const height = text.height();
  splitter.splitTo(0);
  expect(text.height()).toBeLessThanOrEqual(height ?? 0);
});
