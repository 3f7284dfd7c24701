/*
 * Drives `RenderLoop` by hand: a mocked clock and a stubbed `requestAnimationFrame` stand in for
 * the display, and `draw` moves both on together. The loop asks for a frame only while it has
 * items, so `frames` also shows whether it sleeps. The stubs must be set before a test builds its
 * loop, which reads the clock at once.
 */
import $ from 'jquery';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { RenderLoop, RenderLoopItem } from './renderLoop';

let now = Math.round(performance.now()); // the runner goes by this clock, too
let frames: (() => void)[] = [];
/** Lets the display draw frames, this many milliseconds apart. */
const draw = (count = 1, everyMs = 1000 / 60) => {
  for (let frame = 0; frame < count; frame++) {
    now += everyMs;
    // `splice(0)` empties the list before the callbacks run, so a frame they request waits for the
    // next round.
    for (const run of frames.splice(0)) run();
  }
};
beforeEach(() => {
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  // `push` returns the new length, at least 1, so the loop takes it for a pending request; a 0
  // would read as none.
  vi.stubGlobal('requestAnimationFrame', (run: () => void) => frames.push(run));
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  frames = [];
});

test('a timeout comes once, on the frame after its duration; then the loop sleeps', () => {
  const loop = new RenderLoop();
  draw(5);
  const [timeout, removed] = [vi.fn(), vi.fn()];
  $('body').on('remove.renderLoop', (_event, item) => removed(item));
  const item = loop.register(undefined, timeout, 3);
  draw(3);
  expect(timeout).not.toHaveBeenCalled();
  // Frame 3 brings the count to the duration of 3 and only marks the item; frame 4 removes it and
  // runs the timeout.
  draw();
  expect(timeout).toHaveBeenCalledOnce();
  expect(removed).toHaveBeenCalledWith(item);
  expect(frames).toHaveLength(0);
});

test.each([
  ['60', 1000 / 60, 61],
  ['59.94', 1000 / 59.94, 61],
  ['90', 1000 / 90, 92],
  ['120', 1000 / 120, 122],
])('a timer of a second takes a second at %s frames a second', (_rate, everyMs, count) => {
  const loop = new RenderLoop();
  const timeout = vi.fn();
  loop.register(undefined, timeout, 60);
  // The 61st tick brings the timeout. At 120 frames a second ticks fall on frames 1, 2, 4, 6 and
  // so on, so that is frame 120, between the 118 and 126 checked here.
  draw(count - 4, everyMs);
  expect(timeout).not.toHaveBeenCalled();
  draw(8, everyMs);
  expect(timeout).toHaveBeenCalledOnce();
});

test('paused items wait but are updated; updates can be held back once', () => {
  const loop = new RenderLoop();
  const [update, held] = [vi.fn(), vi.fn()];
  const item = loop.register(update, undefined, '2', 'fade');
  loop.register(new RenderLoopItem({ id: 'held', updateDuration: 3, updateCallback: held }));
  expect(loop.pause('fade')).toBe(item);
  draw(3);
  expect([update.mock.calls.length, held.mock.calls.length]).toEqual([3, 0]);
  // The hold of 3 is counted down on frames 1 to 3, so updates come on frames 4 and 5.
  draw(2);
  expect(held).toHaveBeenCalledTimes(2);
  loop.resume(update);
  draw(3);
  expect(loop.items.map(({ id }) => id)).toEqual(['held']);
});

test('what ends early does so with its timeout, unless told otherwise', () => {
  const loop = new RenderLoop();
  const timeout = vi.fn();
  const add = (id: string) => loop.register(undefined, () => timeout(id), id);
  add('a').destroy();
  add('b').destroy(true);
  add('c');
  loop.unregister('c');
  draw();
  // `unregister` runs its timeout at once, whereas `destroy` waits for the next frame, so "c"
  // comes before "a".
  expect(timeout.mock.calls.flat()).toEqual(['c', 'a']);
  expect(loop.pause('none')).toBeUndefined();
  expect(() => loop.unregister(undefined)).toThrow('must provide either a callback function or a namespace');
  expect(() => new RenderLoopItem({ timeoutCallback: timeout })).toThrow('no duration and no namespace');
});

test('one timer that fails does not stop the others', () => {
  // Only `setTimeout` is faked: the loop rethrows the error through it, and it must wait until
  // `runAllTimers`.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const loop = new RenderLoop();
  const update = vi.fn();
  const fail = () => {
    throw new Error('broken');
  };
  loop.register(fail, undefined, 'bad');
  loop.register(update, undefined, 'good');
  draw(3);
  expect(update).toHaveBeenCalledTimes(3);
  expect(loop.items).toHaveLength(1);
  expect(() => vi.runAllTimers()).toThrow('broken');
  vi.useRealTimers();
});
