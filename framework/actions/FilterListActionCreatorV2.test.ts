/*
 * Runs the card list actions against a server and checks the list state they leave in the store.
 * One test follows server paging through a failure and past the last row; the other pages, sorts
 * and searches rows already received. Both start from openList, which loads the columns first
 * because reading rows throws without a layout.
 */
import { filterGroup } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { atWork } from './testing/atWork';

const filterGroupId = filterGroup(17);
/** The sub-filter with 120 rows. */
const filter = { filterGroupId, filterId: filterGroup(217) };

async function openList() {
  const app = await atWork(['ChildFilterSortButton']);
  const list = app.FilterListActionCreatorV2;
  app.resultOf(await list.getFilterLayoutAndMetaData(filterGroupId));
  const events: string[] = [];
  app.FilterListStoreV2.addChangeListener(({ event }) => events.push(event));
  // A function, so that each call reads the state as it is after the latest action.
  return { ...app, list, events, state: () => app.FilterListStoreV2.currentState(filterGroupId) };
}

test("the server's pages are appended until one is not full, and a failed one can be asked for again", async () => {
  const { list, state, server, during } = await openList();
  const page = (pageNumber: number) => ({ ...filter, isPaging: true, pageSize: 30, pageNumber });
  await list.getFilterListContents(page(1), {});
  // The first request for page 2 fails and leaves 30 rows on page 1 with hasNextPage still true,
  // so the second request can succeed.
  server.failures.order({ on: 'PageNumber=2', failure: { kind: 'error', status: 400, text: 'No' } });
  const seen = [];
  for (const number of [2, 2, 3, 4, 5]) {
    await during(list.getFilterListContentsNextPage(page(number)));
    const { displayedContent, currentPage, hasNextPage, loadMore } = state();
    seen.push([displayedContent.length, currentPage, hasNextPage, loadMore]);
  }
  expect(seen).toEqual([
    [30, 1, true, false],
    [60, 2, true, false],
    [90, 3, true, false],
    [120, 4, true, false],
    [120, 5, false, false],
  ]);
});

test('a whole list is shown 30 rows at a time; a search keeps 90 hits and the chosen order', async () => {
  const { list, state, events } = await openList();
  await list.getFilterListContents(filter, {});
  await list.getFilterListContentsNextPageNonPaging(filterGroupId);
  expect([state().content.length, state().displayedContent.length]).toEqual([120, 60]);

  const column = 'OrderLine.OrderNumber';
  const numbers = (cards: ReturnType<typeof state>['filteredContent']) =>
    cards?.map(({ RawContent }) => String(RawContent[column])) ?? [];
  // The map in numbers gives a new array, so sorting in place leaves the state's rows alone.
  const descending = numbers(state().content).sort().reverse();
  list.setSortOption(filterGroupId, column, 'Descending');
  // Emptied in place because the listener keeps pushing to this same array.
  events.length = 0;
  await list.getFilterResultsFromDB(descending[0]?.[0] ?? '', filterGroupId);
  const hits = numbers(state().filteredContent);
  expect(hits).toHaveLength(90);
  expect(hits).toEqual(hits.toSorted().reverse());

  list.clearFilterResults(filterGroupId);
  expect([state().filteredContent, numbers(state().displayedContent)]).toEqual([null, descending]);
  expect(events).toEqual(['SEARCH_FINISHED', 'SEARCH_STOPPED']);
});
