import $ from 'jquery';
import { afterEach, beforeEach, test, vi } from 'vitest';
import { compare } from '../../../tools/compare';
import { VirtualScroll } from './VirtualScroll';

const PARTS = Array.from({ length: 100_000 }, (_, index) => index);
const [HEIGHT, ROW, BUFFER, DRAWN] = [300, 50, 20, 46];
const REPEATS = 20; // one alone is below the clock's grain
const FRAME = `<div><div class="jov-virtual-scroll" style="overflow: auto; overflow-anchor: none; height: ${HEIGHT}px">
  <div class="jov-virtual-scroll-viewport"><div class="contents"></div></div></div></div>`;

const cells = (part: number) => [...'abcdefgh'].map((cell) => `<span style="flex: 1">${cell} ${part}</span>`);
const rowOf = (part: number) => `<div style="display: flex; height: ${ROW}px">${cells(part).join('')}</div>`;

/** A list in the page, and the function that draws it after its box has scrolled. */
type List = (frame: JQuery, box: HTMLElement) => () => void;

const ours: List = (frame) => new VirtualScroll(frame, { data: PARTS, itemTemplate: rowOf }).scrollHandler;

/** The least hand-written list: it adds and removes rows at its ends, and draws all anew after a jump. */
const plain: List = (frame, box) => {
  const rows = frame.find('.contents')[0] as HTMLElement;
  frame.find('.jov-virtual-scroll-viewport').css('height', PARTS.length * ROW);
  const markup = (from: number, count: number) =>
    PARTS.slice(from, from + count)
      .map(rowOf)
      .join('');
  let first = -DRAWN;
  const draw = (scrollTop: number) => {
    const start = Math.max(0, Math.floor(scrollTop / ROW) - BUFFER);
    const moved = start - first;
    if (moved >= 0 && moved < DRAWN) {
      for (let row = 0; row < moved; row++) rows.firstChild?.remove();
      rows.insertAdjacentHTML('beforeend', markup(first + DRAWN, moved));
    } else rows.innerHTML = markup(start, DRAWN);
    rows.style.transform = `translateY(${start * ROW}px)`;
    first = start;
  };
  draw(0);
  return () => draw(box.scrollTop);
};

function show(list: List): { frame: JQuery; box: HTMLElement; draw: () => void } {
  const frame = $(FRAME).appendTo('body');
  const box = frame[0]?.firstElementChild as HTMLElement;
  const draw = list(frame, box);
  box.getBoundingClientRect();
  return { frame, box, draw };
}

/** Scrolls on by so many rows at a time, and has the browser lay out each result. */
function scrolling(list: List, rows: number): () => void {
  const { box, draw } = show(list);
  let top = 100 * ROW;
  return () => {
    for (let round = 0; round < REPEATS; round++) {
      box.scrollTop = top += rows * ROW;
      draw();
      box.getBoundingClientRect();
    }
  };
}

// The work of a frame is timed without the wait for it.
beforeEach(() => void vi.stubGlobal('requestAnimationFrame', (run: () => void) => run()));
afterEach(() => {
  vi.unstubAllGlobals();
  $('body').empty();
});

test('the first view', async () => {
  const first = (list: List) => () => {
    for (let round = 0; round < REPEATS; round++) show(list).frame.remove();
  };
  const name = `${REPEATS} first views of 100,000 rows of eight cells, beside a hand-written list`;
  await compare(name, { bare: first(plain), ours: first(ours), rounds: 21, limit: 1.5 });
});

test.each([
  ['steps of two rows', 2, 'jumps', 100, 0.5],
  ['steps of two rows', 2, 'steps', 2, 2.5], // a quarter of a millisecond each
  ['jumps', 100, 'jumps', 100, 1.5],
])('%s (%i) beside %s', async (our, ourRows, their, theirRows, limit) => {
  await compare(`${REPEATS} scroll ${our} with layout, beside ${their} of a hand-written list`, {
    bare: scrolling(plain, theirRows),
    ours: scrolling(ours, ourRows),
    rounds: 21,
    limit,
  });
});
