import { render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { ListBody } from './ListBody';
import { listEmptyState } from './listEmptyState';

const list = (rows: readonly string[], hasError = false) => (
  <ListBody empty={listEmptyState({ hasError })}>
    {rows.map((row) => (
      <li key={row}>
        <button type="button">{row}</button>
      </li>
    ))}
  </ListBody>
);
function takesTaps(): boolean {
  const button = document.querySelector('li button');
  const { x = 0, y = 0 } = button?.getBoundingClientRect() ?? {};
  return document.elementFromPoint(x + 4, y + 4) === button;
}

test.each([
  ['a row that comes above them', list(['new', 'a', 'b']), false],
  ['a row that goes', list(['b']), false],
  ['a notice above them', list(['a', 'b'], true), false],
  ['more rows below them', list(['a', 'b', 'new']), true],
])('rows that are pushed by something take no tap for a moment: %s', async (_, next, isTaken) => {
  const { rerender, unmount } = render(list(['a', 'b']));
  expect(takesTaps()).toBe(true);
  rerender(next);
  expect(takesTaps()).toBe(isTaken);
  await vi.waitFor(() => expect(takesTaps()).toBe(true));
  unmount();
});
