/*
 * Draws two lists of cards in a real layout and asks the page which buttons a tap would reach,
 * before, just after and some time after one card has grown.
 */
import { render } from '@testing-library/react';
import { useRef } from 'react';
import { expect, test, vi } from 'vitest';
import { useSafeTapsBelow } from './useSafeTaps';

function Card({ name, lines = 0 }: { name: string; lines?: number }) {
  const own = useRef<HTMLLIElement>(null);
  // With `main` as the limit the hold climbs out of the card's own list, so the list of tomorrow
  // is held too.
  useSafeTapsBelow(own, 'main');
  return (
    <li ref={own}>
      <button type="button">{name}</button>
      <p style={{ height: lines * 20 }} />
    </li>
  );
}
const days = (lines: number) => (
  <main>
    <ul>
      <Card name="before" />
      <Card name="growing" lines={lines} />
      <Card name="next" />
    </ul>
    <ul>
      <Card name="tomorrow" />
    </ul>
  </main>
);
/**
 * Elements without pointer events are passed over by `elementFromPoint`, so a held button is not
 * found at its own corner.
 */
const takingTaps = () =>
  [...document.querySelectorAll('button')]
    .filter((button) => {
      const { x, y } = button.getBoundingClientRect();
      return document.elementFromPoint(x + 4, y + 4) === button;
    })
    .map(({ textContent }) => textContent);

test('what a card pushes as it gets another line takes no tap for a moment, and the card itself does', async () => {
  const all = ['before', 'growing', 'next', 'tomorrow'];
  const { rerender } = render(days(1));
  // The observer's first call only notes the height. Two frames let it happen before the card
  // grows.
  await new Promise(requestAnimationFrame);
  await new Promise(requestAnimationFrame);
  expect(takingTaps()).toEqual(all);
  rerender(days(2));
  // The hold lasts 300 ms, so it is looked for every 10 ms.
  await vi.waitFor(() => expect(takingTaps()).toEqual(['before', 'growing']), { interval: 10 });
  await vi.waitFor(() => expect(takingTaps()).toEqual(all));
});
