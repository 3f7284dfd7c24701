/*
 * Draws cards of a fixed height in a real page and checks that card d keeps its distance from the
 * window's top.
 */
import { act, cleanup, render } from '@testing-library/react';
import { useRef } from 'react';
import { afterEach, expect, test } from 'vitest';
import { SteadyCards } from './SteadyCards';

afterEach(cleanup);

/**
 * The bottom padding leaves room to scroll even when a search shows one card.
 */
function List({ cards, isSearching = false }: { cards: readonly string[]; isSearching?: boolean }) {
  const list = useRef<HTMLDivElement>(null);
  return (
    <div ref={list} style={{ paddingBottom: 2_000 }}>
      <SteadyCards list={list} isSearching={isSearching}>
        {cards.map((card) => (
          <div key={card} data-key={card} style={{ height: 100 }} />
        ))}
      </SteadyCards>
    </div>
  );
}
const topOf = (card: string) => document.querySelector(`[data-key=${card}]`)?.getBoundingClientRect().top;
const frame = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve, 50)));

// At 130, c (100 high) is out of sight and d is cut by the top edge.
test.each([0, 130])(
  'scrolled by %i, the cards in sight stay while others come above, and after a search',
  async (scrolled) => {
    const { rerender } = render(<List cards={['c', 'd', 'e', 'f']} />);
    document.documentElement.scrollTop = scrolled;
    await frame();
    const before = topOf('d');
    const all = ['a', 'b', 'c', 'd', 'e', 'f'];
    const tops: unknown[] = [];
    // First 200 pixels come in above d, then the search removes d itself, and at last 100 pixels
    // go.
    for (const [cards, isSearching] of [[all], [['a'], true], [all], [all.slice(1)]] as const) {
      rerender(<List cards={cards} isSearching={isSearching} />);
      await act(frame);
      tops.push(topOf('d'));
    }
    // During the search d isn't drawn, so its top is undefined.
    expect(tops).toEqual([before, undefined, before, before]);
  },
);
