/*
 * Measures two costs of the grid: drawing a first page, and scrolling through virtual rows. Both
 * cases hand `compare` a baseline and the grid's own work as functions, with a number of rounds
 * and a limit. The first times itself and returns its milliseconds, so that checks and clearing up
 * stay outside the measured span.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { compare } from '../../tools/compare';
import { Datagrid } from './Datagrid';
import { benchColumns, benchRows, drawPlainTable, PAGE_SIZE } from './testing/benchRows';

const hostOf = (style = ''): HTMLElement =>
  $(`<div style="width: 1200px; ${style}">`).appendTo('body')[0] as HTMLElement;
afterEach(() => void $('body').empty());

test('the first page', async () => {
  const dataset = benchRows(10_000);
  /** Times the drawing with its layout, and leaves the page empty for the next. */
  const timed = (draw: (host: HTMLElement) => Datagrid | undefined) => () => {
    const host = hostOf();
    const start = performance.now();
    const grid = draw(host);
    // Asking for a rectangle forces the layout now, so that its cost falls inside the measured
    // time.
    host.getBoundingClientRect();
    const ms = performance.now() - start;
    expect(host.querySelectorAll('tbody td')).toHaveLength(PAGE_SIZE * 10);
    grid?.destroy();
    host.remove();
    // Lays out the emptied page here, or the next drawing would pay for this removal.
    document.body.getBoundingClientRect();
    return { ms };
  };
  await compare('a grid of 10,000 rows and 10 columns, 100 to a page, drawn beside a hand-written table', {
    bare: timed((host) => void drawPlainTable(host, dataset)),
    ours: timed(
      (host) => new Datagrid(host, { dataset, columns: benchColumns(), paging: true, pagesize: PAGE_SIZE }),
    ),
    rounds: 31,
    limit: 3.5,
  });
});

test('a scroll step', async () => {
  const scrolling = (count: number) => {
    const grid = new Datagrid(hostOf('height: 540px'), {
      dataset: benchRows(count),
      columns: benchColumns(),
      virtualized: true,
    });
    const pane = grid.bodyWrapperCenter[0] as HTMLElement;
    return () => {
      // Through the middle of the rows, three at a time.
      const middle = count * 25;
      for (let step = 0; step < 20; step++) {
        pane.scrollTop = middle + step * 150;
        pane.dispatchEvent(new Event('scroll'));
        pane.getBoundingClientRect();
      }
      // The last step ends 19 * 150 = 2,850 pixels below the middle, which is 57 rows of 50
      // pixels, so the 60th row after the middle has to be drawn.
      expect(grid.dataRowNode(count / 2 + 60)).toHaveLength(1);
    };
  };
  await compare('20 scroll steps with layout in 100,000 virtual rows', {
    bare: scrolling(1000),
    beside: 'in 1,000',
    ours: scrolling(100_000),
    rounds: 21,
    limit: 1.5,
  });
});
