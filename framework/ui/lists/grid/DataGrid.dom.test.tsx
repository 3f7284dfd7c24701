/*
 * Renders the grid with ten rows to a page and clicks every button in turn, so the pages asked for
 * show which buttons are locked.
 */
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { DataGrid } from './DataGrid';

afterEach(cleanup);

// Page 2 of 31 records has four pages, so first, previous, next and last ask for 1, 1, 3 and 4.
// With 20 records there are two pages and no far buttons.
test.each([
  [1, 5, '1 to 5 of 5', []],
  [1, 20, '1 to 10 of 20', [2]],
  [2, 31, '11 to 20 of 31', [1, 1, 3, 4]],
  [4, 31, '31 to 31 of 31', [1, 3]],
])('page %i of %i records is "%s" and leads to the pages %j', (pageNumber, total, range, pages) => {
  const asked: number[] = [];
  render(
    <DataGrid
      pageNumber={pageNumber}
      pageLimit={10}
      totalNumberOfRecords={total}
      paginationButtonClick={(page) => asked.push(page)}
      changePageLimit={() => undefined}
    />,
  );
  screen.getByText(range);
  for (const button of screen.getAllByRole('button')) fireEvent.click(button);
  expect(asked).toEqual(pages);
});
