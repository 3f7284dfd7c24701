import '../../testing/jsdom';
import { render, screen } from '@testing-library/react';
import { useLayoutEffect } from 'react';
import { expect, test } from 'vitest';
import { ListBody, listEmptyState } from './ListBody';

/** How the list stood whenever a row was added to it. */
const stages = new Set<string>();
function Row() {
  useLayoutEffect(() => {
    const list = screen.getByRole('list');
    stages.add(`${list.children.length} rows, busy: ${list.getAttribute('aria-busy')}`);
  }, []);
  return <li />;
}

test('a long list shows its first rows before the others are drawn', () => {
  render(
    <ListBody empty={listEmptyState({})}>
      {Array.from({ length: 500 }, (_, row) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the rows are all alike
        <Row key={row} />
      ))}
    </ListBody>,
  );
  expect([...stages]).toEqual(['40 rows, busy: true', '500 rows, busy: null']);
});
