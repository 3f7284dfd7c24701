/*
 * Checks that a list of fixed-height rows keeps only a window of them in the page, and that the
 * window follows the scroll position. By default it starts 20 rows above the first visible one and
 * holds at most 300 / 50 + 2 * 20 = 46. Scrolling draws in a later frame, so those tests wait,
 * while new data or settings draw at once.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import { controlOf } from '../../core/Control';
import { VirtualScroll } from './VirtualScroll';

afterEach(() => void $('body').empty());
const rowsOf = (length: number) => Array.from({ length }, (_, id) => ({ id, productName: `<${id}>` }));
const frame = () =>
  $(
    '<div><div class="jov-virtual-scroll" style="overflow: auto"><div class="jov-virtual-scroll-viewport">' +
      '<ul class="contents"></ul></div></div></div>',
  ).appendTo('body');

test('only the rows around the visible ones are in the page', async () => {
  const host = frame();
  const rendered = vi.fn();
  host.on('afterrendered', rendered);
  const list = new VirtualScroll(host, { data: rowsOf(1000) });
  const state = () => {
    const rows = host.find('.contents').children();
    const { transform } = host.find('.contents')[0]?.style ?? {};
    return [rows.first().text(), rows.last().text(), transform];
  };
  expect(state()).toEqual(['<0>', '<45>', 'translateY(0px)']);
  expect(host.find('.jov-virtual-scroll-viewport').height()).toBe(50_000);

  const box = host.find('.jov-virtual-scroll');
  // Both moves fall before the next frame, so they end in one drawing, at 5000: row 100 less 20 is
  // 80, shifted down by 80 * 50 = 4000.
  box.scrollTop(2000).scrollTop(5000);
  await vi.waitFor(() => expect(state()).toEqual(['<80>', '<125>', 'translateY(4000px)']));
  expect(rendered).toHaveBeenCalledTimes(2);
  // Near the end the window is cut short: it starts at 994 - 20 = 974, where only 26 rows are
  // left.
  list.scrollTo(994);
  await vi.waitFor(() => expect(state()).toEqual(['<974>', '<999>', 'translateY(48700px)']));

  list.data = rowsOf(3);
  expect([...state(), box.scrollTop()]).toEqual(['<0>', '<2>', 'translateY(0px)', 0]);
  // Null leaves the drawn rows standing and raises no event, whereas an empty list clears them.
  list.data = null;
  expect(host.find('.contents').children()).toHaveLength(3);
  list.data = [];
  expect([host.find('.contents').html(), host.find('.jov-virtual-scroll-viewport').height()]).toEqual([
    '',
    0,
  ]);
  expect(rendered).toHaveBeenCalledTimes(5);
});

test('rows by a template, and settings that return to their defaults', () => {
  const itemTemplate = ({ id }: { id: number }, position: number) => `<li>${id} ${position}</li>`;
  const host = frame().virtualscroll({ data: rowsOf(9), itemTemplate, itemHeight: 20 });
  expect(host.find('li').last().text()).toBe('8 8');
  // Settings that are not given again fall back, so the default template draws no li and rows are
  // 50 high.
  host.virtualscroll({ data: rowsOf(2) });
  expect(host.find('li')).toHaveLength(0);
  expect(controlOf(host, 'virtualscroll')?.itemHeight).toBe(50);
  expect(
    controlOf(host, 'virtualscroll')?.injectTemplate(`\${id}: \${productName}\${none}`, rowsOf(1)[0]),
  ).toBe('0: &lt;0&gt;');
});

test('rows that stay keep their elements, unless their markup has changed', async () => {
  const data = rowsOf(1000);
  const itemTemplate = ({ productName }: { productName: string }) => `<li>${productName.slice(1, -1)}</li>`;
  const host = frame().virtualscroll({ data, itemTemplate, scrollTop: 5000 });
  const rows = () => host.find('.contents').children().get();
  const before = rows();
  Object.assign(data[90] ?? {}, { productName: '<new>' });
  host.find('.contents').append('<li>stray</li>');
  for (const first of [82, 79]) {
    controlOf(host, 'virtualscroll')?.scrollTo(first + 20);
    await vi.waitFor(() => expect(rows()[0]?.textContent).toBe(String(first)));
    const expected = data.slice(first, first + 46).map((row) => row.productName.slice(1, -1));
    expect(rows().map((row) => row.textContent)).toEqual(expected);
    // The first window was 80 to 125. Moving to 82 keeps 44 of its rows, less the changed row 90.
    // Moving back to 79 keeps 82 to 124 without row 90; rows 80 and 81 had been dropped and are
    // made anew.
    expect(rows().filter((row) => before.includes(row))).toHaveLength(first === 82 ? 43 : 42);
  }
});

test('an update while scrolled leaves the box and the rows in agreement', () => {
  const host = frame().virtualscroll({ data: rowsOf(1000) });
  const box = host.find('.jov-virtual-scroll').scrollTop(5000);
  const state = () => [box.scrollTop(), host.find('.contents').children().first().text()];
  host.trigger('updated');
  expect(state()).toEqual([5000, '<80>']);
  // 100 rows are 5000 pixels high, so 9000 is cut to 5000 - 300 = 4700, and 94 - 20 gives row 74.
  host.virtualscroll({ data: rowsOf(100), scrollTop: 9000 });
  expect(state()).toEqual([4700, '<74>']);
  host.virtualscroll({ data: rowsOf(500) });
  expect(state()).toEqual([0, '<0>']);
  host.virtualscroll({ data: [] });
  expect(state()).toEqual([0, '']);
});
