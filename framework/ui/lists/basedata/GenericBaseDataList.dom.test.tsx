/*
 * Checks the list together with its model, stores and database: paging, searching, picking,
 * downloads and indexes. Each test begins with opened, which prepares the device, imports the
 * app's modules and makes the model, but leaves the start to the test. Some tests then read the
 * model alone, others render the list around that same model and look at the page. Actions sent
 * through BaseDataActionCreator or dispatch reach the model without a call from the test.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { atWork } from '../../../actions/testing/atWork';
import type { GenericBaseDataType } from '../../../common/constants';
import type { BaseDataRowsOptions } from './BaseDataRows';

afterEach(cleanup);
// The customers' pictures never come into view.
vi.mock('../../kit/paging/useVisible', () => ({ useVisible: () => undefined }));

/** The list of that type on a device with the base data of the first start, and so many further customers. */
async function opened(type: GenericBaseDataType, options: BaseDataRowsOptions = {}, customers = 0) {
  const work = await atWork([], () => undefined);
  // Tests take the stores and components from this object, because a static import at the top
  // would be evaluated before atWork runs.
  const app = {
    ...(await import('../../../actions/BaseDataActionCreator')),
    ...(await import('../../../core/database/database')),
    ...(await import('../../../stores/BaseDataStore')),
    ...(await import('../../../stores/NavigationStore')),
    ...(await import('./BaseDataRows')),
    ...(await import('./GenericBaseDataList')),
  };
  // Every second customer has no name and the others share one, so 120 of them give 60 without a
  // name and 60 called Zeta. Either group is larger than a page of 50, which puts equal rows on
  // both sides of a page's edge.
  const lists = Array.from({ length: customers }, (_, n) => [`K${n}`, n % 2 ? 'Zeta' : null]);
  await app
    .database()
    .batch([{ sql: 'INSERT INTO NewBasedata_Account(PrimaryKey, Name1) VALUES(?, ?)', lists }]);
  app.NavigationStore.setSelectedStartMenu({
    '@attributes': { type: 'basedata', name: '', description: type } as never,
    filter: { '@attributes': { id: '', maintableid: '', maintablename: '' } },
    dir: { '@attributes': { path: '' } },
  });
  const model = new app.BaseDataRows(type, options);
  // Kept apart from opened so that a test can first change the device, such as deferring tables or
  // cutting the connection. It returns once the first loading is over, whether or not that brought
  // rows.
  const start = async (): Promise<void> => {
    model.start();
    await vi.waitFor(() => expect(model.isLoading).toBe(false));
  };
  return { ...work, ...app, model, start };
}

test('pages bring each row once, also rows of equal or no name; a search starts anew', async () => {
  const { model, start, BaseDataActionCreator } = await opened('CUSTOMER', {}, 120);
  await start();
  expect(model.rows).toHaveLength(50);
  // Two calls at once must not append the same page twice. The 120 further customers and the 8 of
  // the first start make 128 rows, which fill pages of 50, 50 and 28.
  await Promise.all([model.loadNextPage(), model.loadNextPage()]);
  await model.loadNextPage();
  expect([new Set(model.rows.map((row) => row.PrimaryKey)).size, model.rows.length]).toEqual([128, 128]);
  expect(model.hasNextPage).toBe(false);

  await BaseDataActionCreator.filterBaseDataListContent('zeta');
  // The 60 Zetas leave a further page to ask for. It is requested just as the next search begins,
  // and its rows must not end up among the results of that search.
  await Promise.all([model.loadNextPage(), BaseDataActionCreator.filterBaseDataListContent('dairy')]);
  expect(model.rows.map((row) => row.Name1)).toEqual(['Northgate Dairy']);
});

test('a further page that cannot be read takes no row away, says so, and is read by a tap', async () => {
  const { model, start, GenericBaseDataList, dispatch } = await opened('CUSTOMER', {}, 120);
  await start();
  render(<GenericBaseDataList model={model} />);
  // The failure is dispatched by hand, after the first page has come, so the 50 rows must stay
  // while the notice appears. The tap then reads the second page, which makes 100.
  act(() => dispatch('FETCH_SELECTQUERY_FAILED', { error: new Error('Locked') }));
  expect(model.rows).toHaveLength(50);
  fireEvent.click(screen.getByRole('button', { name: 'Reload' }));
  await vi.waitFor(() => expect(model.rows).toHaveLength(100));
  expect(screen.queryByText('This could not be loaded')).toBeNull();
});

// The last column is how often the callback is called for two taps on the same row: a tablet skips
// the second because the row is already open, a phone reports both.
test.each([
  ['a tablet marks the open row and picks it once', true, 1],
  ['a phone marks none and picks it each time', false, 2],
])('%s', async (_, isTabletView, picks) => {
  const onSelectedItemChanged = vi.fn();
  const { model, start, GenericBaseDataList } = await opened('CUSTOMER', {
    isTabletView,
    onSelectedItemChanged,
  });
  await start();
  render(<GenericBaseDataList model={model} />);
  // The marked row is found by aria-current. On a tablet one is marked before any tap.
  const marked = () => screen.queryByRole('button', { current: true })?.textContent;
  expect(marked()).toBe(isTabletView ? 'Bright Foods C-1005 Port Ellis 4822 ' : undefined);
  for (const _tap of [1, 2]) fireEvent.click(screen.getByRole('button', { name: /Cedar Hill/ }));
  expect(onSelectedItemChanged).toHaveBeenCalledTimes(picks);
  expect(marked()?.includes('Cedar Hill') ?? false).toBe(isTabletView);
});

test('behind a search that is left, the list begins at the row that was picked there', async () => {
  const { model, start, GenericBaseDataList, BaseDataActionCreator } = await opened('CUSTOMER', {
    isTabletView: true,
    onSelectedItemChanged: () => undefined,
  });
  await start();
  render(<GenericBaseDataList model={model} />);
  await act(() => BaseDataActionCreator.filterBaseDataListContent('dairy'));
  fireEvent.click(screen.getByRole('button', { name: /Northgate Dairy/ }));
  // The page of the test has no real layout, so the list is given a scroll height to move in, and
  // scrollTo only records its target.
  const scrollTo = vi.fn<(to: ScrollToOptions) => void>();
  Object.defineProperties(HTMLElement.prototype, {
    scrollTo: { value: scrollTo, configurable: true },
    scrollHeight: { value: 10_000, configurable: true },
  });
  // The new result mounts InfiniteList anew, so its startIndex applies again and it scrolls to the
  // picked row.
  await act(() => BaseDataActionCreator.filterBaseDataListContent(''));
  expect(screen.getByRole('button', { current: true }).textContent).toContain('Northgate Dairy');
  expect(scrollTo.mock.lastCall?.[0].top).toBeGreaterThan(0);
});

test('a row that was picked in a search and lies on a later page leads the list that follows, and comes once', async () => {
  const options = { isTabletView: true, onSelectedItemChanged: () => undefined };
  const { model, start, GenericBaseDataList, BaseDataActionCreator } = await opened('CUSTOMER', options, 120);
  await start();
  render(<GenericBaseDataList model={model} />);
  await act(() => BaseDataActionCreator.filterBaseDataListContent('dairy'));
  fireEvent.click(screen.getByRole('button', { name: /Northgate Dairy/ }));
  await act(() => BaseDataActionCreator.filterBaseDataListContent(''));
  expect(screen.getByRole('button', { current: true }).textContent).toContain('Northgate Dairy');
  await act(async () => {
    while (model.hasNextPage) await model.loadNextPage();
  });
  // The picked row was put in front, so it must be left out where its own page brings it. If it
  // came twice there would be 129 rows for 128 keys.
  expect([new Set(model.rows.map((row) => row.PrimaryKey)).size, model.rows.length]).toEqual([128, 128]);
});

test('a list waits for the tables that were left for later, and reads again after a reload', async () => {
  const app = await opened('VAN_INVENTORY');
  const { model, during, BaseDataActionCreator, BaseDataStore, GenericBaseDataList, dispatch } = app;
  const tableIDs = BaseDataStore.getRelatedEntityTableIDs('VAN_INVENTORY');
  // Marks the tables as left for later before the list starts. The list then shows a running
  // download, reports no failure and sends no query for tables that are not there.
  dispatch('FETCH_DEFERRED_BASEDATA', { tableIDs });
  await app.start();
  expect([model.download, model.hasError, app.heard.includes('FETCH_SELECTQUERY')]).toEqual([
    'started',
    false,
    false,
  ]);

  render(<GenericBaseDataList model={model} />);
  await act(() => during(BaseDataActionCreator.fetchDeferredBaseData()));
  await screen.findByRole('button', { name: /BEARING-9 \| Ball bearing/ });
  await act(() => during(BaseDataActionCreator.reloadTableData('VAN_INVENTORY', tableIDs)));
  fireEvent.click(await screen.findByRole('button', { name: /downloaded/ }));
  // The tap on the tag removed it. The two results are the one after the deferred tables came and
  // the one after the reload.
  expect([model.download, model.resultCount]).toEqual([undefined, 2]);
});

test('without a network, a list whose tables have not come says so', async () => {
  const { model, start, device, GenericBaseDataList } = await opened('VAN_INVENTORY');
  device.setConnection('none');
  await start();
  render(<GenericBaseDataList model={model} />);
  // getByText throws when the text is missing, so this line is the check itself.
  screen.getByText(/not on the device/);
});

test('every load of tables leaves them with the indexes of the lists', async () => {
  const { database, during, BaseDataActionCreator, BaseDataStore } = await opened('CUSTOMER');
  // SQLite drops an index together with its table, so a load that replaces the table has to build
  // the index again. One match before and one after means that it was neither lost nor doubled.
  const indexes = async () =>
    (await database().exec("SELECT name FROM sqlite_schema WHERE name LIKE '%Name1_NoCase'")).rows;
  expect(await indexes()).toHaveLength(1);
  await during(
    BaseDataActionCreator.reloadTableData('CUSTOMER', BaseDataStore.getRelatedEntityTableIDs('CUSTOMER')),
  );
  expect(await indexes()).toHaveLength(1);
});
