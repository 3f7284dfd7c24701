/*
 * Checks that rows which have just moved under the finger take no tap for a moment, in the card
 * list and in the grid alike. It asks the document which element lies at a button's place, so it
 * needs a real layout.
 */
import { render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { DataGrid } from '../grid/DataGrid';
import { ListBody, ListFailure } from './ListBody';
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
const table = (rows: readonly string[], hasError = false) => (
  <>
    {hasError && <ListFailure />}
    <DataGrid
      isListEmpty={false}
      paginationButtonClick={() => undefined}
      changePageLimit={() => undefined}
      rows={rows.map((row) => (
        <tr key={row}>
          <td>
            <button type="button">{row}</button>
          </td>
        </tr>
      ))}
    />
  </>
);
/**
 * Looks 4 pixels inside the first row's button: anything lying over it there makes this false, and
 * so does a missing button.
 */
function takesTaps(): boolean {
  const button = document.querySelector(':is(li, td) button');
  const { x = 0, y = 0 } = button?.getBoundingClientRect() ?? {};
  return document.elementFromPoint(x + 4, y + 4) === button;
}

/**
 * Each holds its title, the rows after the change, whether a notice appears, and whether a tap is
 * taken at once. Rows added below push nothing, hence the only true.
 */
const CHANGES = [
  ['a row that comes above them', ['new', 'a', 'b'], false, false],
  ['a row that goes', ['b'], false, false],
  ['a notice above them', ['a', 'b'], true, false],
  ['more rows below them', ['a', 'b', 'new'], false, true],
] as const;

// Two ways of drawing times four changes give eight cases; the function's name fills the title.
test.each([list, table].flatMap((draw) => CHANGES.map((change) => [draw.name, ...change, draw] as const)))(
  'rows of a %s that are pushed take no tap for a moment: %s',
  async (_, __, rows, hasError, isTaken, draw) => {
    const { rerender, unmount } = render(draw(['a', 'b']));
    expect(takesTaps()).toBe(true);
    rerender(draw(rows, hasError));
    expect(takesTaps()).toBe(isTaken);
    await vi.waitFor(() => expect(takesTaps()).toBe(true));
    unmount();
  },
);
