import $ from 'jquery';
import { test } from 'vitest';
import { compare } from '../../../tools/compare';
import { VirtualScroll } from './VirtualScroll';

const rowsOf = (length: number) => Array.from({ length }, (_, index) => ({ productName: `Part ${index}` }));
const [FEW, MANY] = [rowsOf(100), rowsOf(100_000)];
const FRAME =
  '<div><div class="jov-virtual-scroll" style="overflow: auto"><div class="jov-virtual-scroll-viewport">' +
  '<div class="contents"></div></div></div></div>';
const REPEATS = 40; // one alone is below the clock's grain

const listOf = (data: typeof FEW): VirtualScroll => new VirtualScroll($(FRAME).appendTo('body'), { data });

test('the first view', async () => {
  const draw = (data: typeof FEW) => () => {
    for (let round = 0; round < REPEATS; round++) listOf(data).element.remove();
  };
  await compare('first view of 100,000 rows', { bare: draw(FEW), ours: draw(MANY), rounds: 41, limit: 1.5 });
});

test('a scroll step', async () => {
  // The work of a frame, without the wait for it.
  const wait = window.requestAnimationFrame;
  window.requestAnimationFrame = (run) => {
    run(0);
    return 0;
  };
  const scroll = (data: typeof FEW) => {
    const list = listOf(data);
    const box = list.element.find('.jov-virtual-scroll');
    return () => {
      for (let round = 0; round < REPEATS; round++) box.scrollTop(round % 2 ? 1000 : 2500).trigger('scroll');
    };
  };
  await compare('scroll step in 100,000 rows', {
    bare: scroll(FEW),
    ours: scroll(MANY),
    rounds: 41,
    limit: 1.5,
  });
  window.requestAnimationFrame = wait;
});
