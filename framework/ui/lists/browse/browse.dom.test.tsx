/*
 * Checks which lists count as repeats, what stands beside the title, and the whole way from search
 * to pick in the rendered header. The first two call the plain functions with small made-up lists;
 * the last works on the data that `atWork` sets up.
 */
import '../../testing/jsdom';
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { filterGroup } from 'tavrin-server/data/keys';
import { afterEach, expect, test, vi } from 'vitest';
import { atWork } from '../../../actions/testing/atWork';
import { subFilterDisplay, withoutRepeats } from './browseEntries';

afterEach(cleanup);

/**
 * The second differs from the first only in case. The third has the id of a list that is browsed
 * by itself, in capitals, so that the comparison without case is tested too.
 */
const lists = [
  ['G', 'A'],
  ['g', 'a'],
  ['H', 'B'],
].map(([Grp, Lbl], place) => ({
  filterGroupId: place === 2 ? '94CD488A-06C2-427C-B736-C4E1164DCBF7' : `L${place}`,
  userDefinedData: { Grp, Lbl },
}));
/**
 * Its name differs from the 'A' of list L0, so a result shows whether the name came from the
 * form's lists or from `data`.
 */
const entry = { filterGroupId: 'L0', Lbl: 'Own' };

// 'g' is found in the first list's 'G' and 'a' in its 'A', so the second goes; 'h' matches no
// group, so the third stays.
test('a list that repeats the title and name of another is no choice of its own', () => {
  expect(withoutRepeats(lists)).toEqual([lists[0], lists[2]]);
});

// The first two cases take the name from the lists, the second despite two entries in `data`. The
// other three have three lists and an ordinary id, so the number of entries decides.
test.each([
  ['L0', lists.slice(0, 1), [], { nameKey: 'A' }],
  ['94cd488a-06c2-427c-b736-c4e1164dcbf7', lists, [entry, entry], { nameKey: 'B' }],
  ['L0', lists, [], undefined],
  ['L0', lists, [entry], { nameKey: 'Own' }],
  ['L0', lists, [entry, entry], 'CHOICE'],
])('what stands beside the title, case %#', (id, ofForm, data, display) => {
  expect(subFilterDisplay(id, ofForm, data)).toEqual(display);
});

test('an item is searched for, looked at and picked', async () => {
  // The header is imported only after this has finished; a static import would load it and its
  // stores earlier.
  await atWork();
  const { FilterHeader } = await import('./FilterHeader');
  const filterGroupId = filterGroup(23);
  const onValueChange = vi.fn();
  render(
    <FilterHeader
      filterGroupId={filterGroupId}
      data={[{ filterGroupId }]}
      showDetail
      onValueChange={onValueChange}
      onClose={vi.fn()}
    />,
  );
  await screen.findByRole('list');
  fireEvent.click(screen.getByRole('button', { name: 'Search' }));
  fireEvent.change(screen.getByRole('searchbox'), { target: { value: 'shaft seal' } });
  await waitFor(() => expect(screen.getAllByRole('listitem')).toHaveLength(1));

  // With `showDetail` alone the tap opens the item, and nothing may have been reported yet.
  fireEvent.click(screen.getByRole('button', { name: /^SEAL-12/ }));
  expect([screen.getByLabelText('Name').textContent, onValueChange.mock.calls]).toEqual(['Shaft seal', []]);
  fireEvent.click(screen.getByRole('button', { name: 'SELECT' }));
  expect(onValueChange).toHaveBeenCalledExactlyOnceWith(
    expect.any(Array),
    expect.objectContaining({ ColumnOrder2: 'SEAL-12' }),
  );

  // The pick has closed the item's dialog, so the one Back button left is that of the search bar.
  fireEvent.click(screen.getByRole('button', { name: 'Back' }));
  await waitFor(() => expect(screen.getAllByRole('listitem').length).toBeGreaterThan(1));
});
