/*
 * Checks in a real layout that rows put back above the view do not push away the row being looked
 * at. An endless source feeds OnlineResults, which is scrolled down until early pages are dropped,
 * then up again.
 */
import { render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { OnlineCard } from './OnlineCard';
import { OnlineResults } from './OnlineResults';
import { PAGE_SIZE } from './onlinePages';

const pagesFor = () => ({
  pagesHeld: 3,
  // Numbers run on across pages, so page 2 gives 20 to 39 and no text repeats.
  read: async (page: number) => Array.from({ length: PAGE_SIZE }, (_, row) => (page - 1) * PAGE_SIZE + row),
  keyOf: (row: number) => row,
});
const rows = () => screen.getAllByRole('listitem');

test('the results in view stay in place while earlier ones come back', async () => {
  render(
    <div style={{ display: 'grid', height: 400 }}>
      <OnlineResults
        listsAll
        pagesFor={pagesFor}
        renderRow={(row) => (
          <OnlineCard lines={[`Item ${row}`, 'Seal', 'Size 3', 'Van 1']} onClick={() => undefined} />
        )}
        shownIn={() => []}
        onOnlyResult={() => undefined}
      />
    </div>,
  );
  const list = await screen.findByRole('list');
  // Returns the row that stood at the edge before the scroll, once another has taken its place
  // there.
  async function scrollTo(top: number, edge: number): Promise<HTMLElement | undefined> {
    const row = rows().at(edge);
    list.scrollTop = top;
    await expect.poll(() => rows().at(edge) !== row).toBe(true);
    return row;
  }
  for (let page = 0; page < 5; page++) await scrollTo(list.scrollHeight, -1);
  const { top } = list.getBoundingClientRect();
  const row = await scrollTo(0, 0);
  await new Promise((resolve) => setTimeout(resolve, 100)); // rows that have come near are drawn a moment later
  expect(row?.getBoundingClientRect().top).toBe(top);
});
