/*
 * Checks that a long list is drawn in two steps, by noting the state of the list each time rows
 * are mounted.
 */
import '../../testing/jsdom';
import { render, screen } from '@testing-library/react';
import { useLayoutEffect } from 'react';
import { expect, test } from 'vitest';
import { ListBody, listEmptyState } from './ListBody';

/** How the list stood whenever a row was added to it. */
const stages = new Set<string>();
function Row(_: { isSelected?: boolean }) {
  // Runs once for each mounted row, after its step is in the document. Rows of the first step stay
  // mounted and add nothing in the second.
  useLayoutEffect(() => {
    const list = screen.getByRole('list');
    stages.add(`${list.children.length} rows, busy: ${list.getAttribute('aria-busy')}`);
  }, []);
  return <li />;
}

// Row 99 is the hundredth, so the first step grows from 40 to 100 to include it.
test.each([
  ['40 rows, busy: true', undefined],
  ['100 rows, busy: true', 99],
])(
  'a long list shows its first rows before the others are drawn, also a selected one: %s',
  (first, selected) => {
    stages.clear();
    const { unmount } = render(
      <ListBody empty={listEmptyState({})}>
        {Array.from({ length: 500 }, (_, row) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the rows are all alike
          <Row key={row} isSelected={row === selected} />
        ))}
      </ListBody>,
    );
    unmount();
    expect([...stages]).toEqual([first, '500 rows, busy: null']);
  },
);
