/*
 * Runs the scrolling hooks against real layout, with a list fed by a paged window and with single
 * marked elements. Reads finish asynchronously, so the tests poll the page until the expected rows
 * or reports appear.
 */
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { useModel } from '../follow';
import { PagedWindow } from './PagedWindow';
import { useEndlessScroll } from './useEndlessScroll';
import { useVisible } from './useVisible';

afterEach(cleanup);

/** 200 rows of uneven height, ten to a page, of which those that `isShown` names are drawn. */
function List({ isShown = () => true }: { isShown?: (row: number) => boolean }) {
  const pages = useModel(
    () =>
      new PagedWindow<number, number>({
        pagesHeld: 3,
        // Pages 1 to 20 hold rows 0 to 199; page 21 is empty and ends the list.
        read: async (page) => Array.from({ length: page > 20 ? 0 : 10 }, (_, row) => (page - 1) * 10 + row),
        keyOf: (row) => row,
      }),
  );
  return (
    <ul ref={useEndlessScroll(pages)} style={{ height: 300, overflow: 'auto' }}>
      {pages.rows.filter(isShown).map((row) => (
        <li key={row} data-row={row} style={{ height: 40 + (row % 7) * 5 }} />
      ))}
    </ul>
  );
}
const rows = () => [...document.querySelectorAll<HTMLElement>('li')];

test('the rows in view stay in place while pages come and go, down and up again', async () => {
  render(<List />);
  const list = screen.getByRole('list');
  await expect.poll(() => rows().length).toBe(10);
  // -1 scrolls to the bottom and follows the last row, 0 to the top and the first. Five steps down
  // reach page 6 with pages 4 to 6 held; three up bring back page 1.
  for (const edge of [-1, -1, -1, -1, -1, 0, 0, 0]) {
    const row = rows().at(edge);
    list.scrollTop = edge ? list.scrollHeight : 0;
    // Measured after the scroll but before the new page arrives, so any later shift comes from
    // rows added or dropped.
    const top = row?.getBoundingClientRect().top;
    await expect.poll(() => rows().at(edge) !== row).toBe(true);
    expect(row?.getBoundingClientRect().top).toBe(top);
    expect(rows().length).toBeLessThanOrEqual(30);
  }
  expect(rows()[0]?.dataset.row).toBe('0');
});

test('a list that shows few of its rows reads on until it can be scrolled, and drops none', async () => {
  render(<List isShown={(row) => row % 14 === 0} />);
  // Every shown row is 40 px high: seven make 280 px, too few for the 300 px view, and eight make
  // 320. The eighth is row 98 on page 10, so ten pages are held despite the limit of three.
  await expect.poll(() => rows().length).toBe(8);
  expect(rows()[0]?.dataset.row).toBe('0');
});

const seen = vi.fn();
const Mark = ({ name }: { name: string }) => (
  <li ref={useVisible(() => seen(name))} style={{ height: 200 }} />
);

test('an element is reported when it is scrolled into view', async () => {
  render(
    <ul style={{ height: 100, overflow: 'auto' }}>
      <Mark name="first" />
      <Mark name="last" />
    </ul>,
  );
  // The second mark starts at 200 px, below the 100 px view, so it must not be reported yet.
  await expect.poll(() => seen.mock.calls).toEqual([['first']]);
  screen.getByRole('list').scrollTop = 300;
  await expect.poll(() => seen.mock.calls).toEqual([['first'], ['last']]);
});
