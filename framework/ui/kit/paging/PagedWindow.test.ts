/*
 * Drives the window with a mocked source that records its requests, so the tests can compare the
 * rows held with the pages asked for. They cover dropping and rereading pages, retrying after a
 * failure, and overlapping reads.
 */
import { expect, test, vi } from 'vitest';
import { PagedWindow } from './PagedWindow';

/** The numbers 1 to `count`, two to a page. */
function numbers(count: number) {
  // The answer depends on `after` alone: with a count of 7, a read after 6 gives [7], and one
  // after 7 is empty.
  const read = vi.fn(async (_page: number, after = 0) =>
    [after + 1, after + 2].filter((row) => row <= count),
  );
  return { pagesHeld: 2, read, keyOf: (row: number) => row };
}
async function windowAfter(pagesRead: number, source: ReturnType<typeof numbers>) {
  const pages = new PagedWindow<number, number>();
  await pages.restart(source);
  // `restart` has read page 1 already, so the loop starts from there.
  for (let page = 1; page < pagesRead; page++) await pages.loadNext();
  return pages;
}

test('pages are dropped at the far end, and read again with the request that brought them', async () => {
  const source = numbers(7);
  const pages = await windowAfter(6, source);
  // The fifth read is empty and ends the list, so the sixth step and this `loadNext` send no
  // request.
  expect([pages.rows, await pages.loadNext(), source.read.mock.calls.length]).toEqual([[5, 6, 7], false, 5]);
  // The third call finds page 1 already held and reads nothing, hence only two backward requests
  // below.
  for (let times = 0; times < 3; times++) await pages.loadPrevious();
  expect([pages.rows, pages.hasPrevious]).toEqual([[1, 2, 3, 4], false]);
  await pages.loadNext();
  expect(pages.rows).toEqual([3, 4, 5, 6]);
  expect(source.read.mock.calls.slice(5)).toEqual([
    [2, 2],
    [1, undefined],
    [3, 4],
  ]);
});

test.each([
  ['loadNext', [5, 6, 7, 8]],
  ['loadPrevious', [1, 2, 3, 4]],
] as const)('a failed %s keeps the rows, and the same page is asked for again', async (load, rows) => {
  const source = numbers(9);
  const pages = await windowAfter(3, source);
  // Set once the window is filled, so it hits only the next read; `retry` then gets a normal
  // answer.
  source.read.mockRejectedValueOnce(new Error('busy'));
  expect([await pages[load](), pages.error?.message, pages.rows]).toEqual([false, 'busy', [3, 4, 5, 6]]);
  expect([await pages.retry(), pages.error, pages.rows]).toEqual([true, undefined, rows]);
});

test('one read runs at a time, and what an older search answers is dropped', async () => {
  const slow = numbers(9);
  let answer = (_rows: number[]): void => undefined;
  slow.read.mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const pages = new PagedWindow<number, number>();
  const older = pages.restart(slow);
  // Refused because the first read is still pending.
  expect(await pages.loadNext()).toBe(false);
  await pages.restart(numbers(1));
  // The late answer belongs to a read that `restart` has replaced, so it must not touch the row
  // [1].
  answer([8, 9]);
  expect([await older, pages.rows, pages.isLoading]).toEqual([false, [1], false]);
});
