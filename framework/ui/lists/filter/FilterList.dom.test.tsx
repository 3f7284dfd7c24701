/*
 * Drives the list and its sub-filter picker together against a demo server and a device whose
 * clock and network the tests control. `receiving` sets up that world and returns `draw`;
 * `awaitingReceipt` builds on it and draws a list with one row that is still being booked. The
 * tests then change props, the store, the server or the device, and read the outcome from the
 * cards on the page and from the stored selection. Failures, delays and cached changes must be set
 * before the read that is to meet them.
 */
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { filterGroup, other } from 'tavrin-server/data/keys';
import { afterEach, expect, test, vi } from 'vitest';
import { atWork } from '../../../actions/testing/atWork';
import { FilterSelectedItemLocalStorage } from '../../../common/storage/FilterSelectedItemLocalStorage';
import type { FilterListProps } from './FilterList';

afterEach(cleanup);

const RECEIVING = filterGroup(17);
/**
 * The list opens with the first of these, which has six rows. The second holds the archived lines,
 * 120 of them, and serves the tests that need paging.
 */
const [EXPECTED, EARLIER] = [filterGroup(117), filterGroup(217)];

/** The demo's list of goods to receive, in the modern look. */
async function receiving() {
  // The list and its stores are imported after this call, so they load only once the demo is set
  // up.
  const work = await atWork(['NewUiAndEnhancedUxForMobile']);
  const { FilterList } = await import('./FilterList');
  const { SubFilterList } = await import('./SubFilterList');
  const { FilterListStore } = await import('../../../stores/FilterListStore');
  const { UXSettingsActionCreator } = await import('../../../actions/UXSettingsActionCreator');
  // In the modern look the first row counts as open before any tap, so its key is stored as soon
  // as the rows are drawn. The classic look would store nothing until a row is chosen.
  UXSettingsActionCreator.enableModernUi(true);
  const heard = { onSelectedFilterItemChanged: vi.fn(), onSyncDone: vi.fn() };
  // Drawing again with other props keeps the list's state, because the list is keyed by its filter
  // group, which is the same here each time.
  const draw = (props?: Partial<FilterListProps>) => (
    <>
      <SubFilterList filterGroupId={RECEIVING} />
      <FilterList filterGroupId={RECEIVING} {...heard} {...props} />
    </>
  );
  return { ...work, ...heard, FilterListStore, draw };
}
const storedKey = () => FilterSelectedItemLocalStorage.primaryKey(RECEIVING).get();
/**
 * A missing element gives the empty text, so a comparison fails with readable values instead of
 * throwing.
 */
const keyOf = (element: Element | null | undefined) => element?.closest('li')?.dataset.row ?? '';
const selectedKey = () => keyOf(document.querySelector('.is-selected'));
const cards = () => [...document.querySelectorAll('.filter-item button')];
const tap = (place: number) => fireEvent.click(cards()[place] ?? document.body);

test('the first row is selected and stored before the screen hears of the rows; a tap selects another', async () => {
  const { draw, FilterListStore, onSelectedFilterItemChanged, onSyncDone } = await receiving();
  const storedWhenHeard: unknown[] = [];
  // The key is read at the very moment of the event. Were the arrival announced before the
  // selection is stored, a screen that reads the selection then would find none, or an old one.
  FilterListStore.addListener('INITIAL_CONTENT_RETRIEVED', () => storedWhenHeard.push(storedKey()));
  const { rerender } = render(draw());
  await waitFor(() => expect(storedWhenHeard).toEqual([keyOf(cards()[0])]));

  tap(2);
  tap(2);
  // The first tap finds the key of the first row stored, hence false. It stores the third row's
  // key, so the second tap on that card finds its own key, hence true.
  expect(onSelectedFilterItemChanged.mock.calls.map(([, isSame]) => isSame)).toEqual([false, true]);
  rerender(draw({ isEditMode: true }));
  // This tap must do nothing: during an edit the handler returns before it stores or reports a
  // row.
  tap(1);
  const third = keyOf(cards()[2]);
  expect([
    selectedKey(),
    storedKey(),
    FilterSelectedItemLocalStorage.row(RECEIVING).get()?.PrimaryKey,
  ]).toEqual([third, third, third]);

  // Each new value is answered once, and case does not matter for the match. Null is answered too,
  // with false. The value of the first drawing, here undefined, gets no answer.
  for (const syncData of [{ queueId: third.toLowerCase() }, { queueId: 'other' }, null])
    rerender(draw({ syncData }));
  expect(onSyncDone.mock.calls.flat()).toEqual([true, false, false]);
});

test('beside the hits of a search stands the first, but an edit keeps its record; once it is left, the chosen row is in view', async () => {
  const { draw, FilterListStore } = await receiving();
  const { FilterListActionCreator } = await import('../../../actions/FilterListActionCreator');
  const { ScreenUtils } = await import('../../../common/device/ScreenUtils');
  // Only on a wide screen, where the record stands beside the list, does a search lead with its
  // first hit.
  vi.spyOn(ScreenUtils, 'isTablet').mockReturnValue(true);
  const { rerender } = render(draw({ isSearching: true }));
  await waitFor(() => expect(cards().length).toBeGreaterThan(1));
  tap(0);
  const first = storedKey();
  // The number comes from the last card, so that the search brings another row to the top than the
  // one just tapped.
  const number = /(Purchase|Transfer) \d+/.exec(cards().at(-1)?.textContent ?? '')?.[0] ?? '';
  rerender(draw({ isSearching: true, isEditMode: true }));
  const layout = FilterListStore.getLayout(RECEIVING);
  await act(async () => layout && FilterListActionCreator.filterFilterListContent(layout, number));
  // The edited row is not among the hits. During an edit no hit takes its place, so nothing is
  // selected and the stored key stays as it was.
  expect([cards()[0]?.textContent.includes(number), storedKey()]).toEqual([true, first]);
  // The edit has marked this search as the one chosen in, so it does not count as new. The first
  // hit is selected because the stored row is not among the hits.
  rerender(draw({ isSearching: true }));
  expect([selectedKey(), storedKey()]).toEqual([keyOf(cards()[0]), keyOf(cards()[0])]);
  expect(storedKey()).not.toBe(first);
  tap(0);
  const chosen = storedKey();
  // This text differs from the search in which the row was tapped, so the first hit leads again
  // and replaces that choice.
  await act(async () => layout && FilterListActionCreator.filterFilterListContent(layout, 'Purchase'));
  expect([selectedKey(), storedKey()]).toEqual([keyOf(cards()[0]), keyOf(cards()[0])]);
  expect(storedKey()).not.toBe(chosen);

  tap(1);
  const inView: string[] = [];
  Element.prototype.scrollIntoView = function (this: Element) {
    inView.push(keyOf(this));
  };
  // Emptying the search brings back the rows above the chosen one. The list then scrolls to the
  // row marked as current, once.
  await act(async () => layout && FilterListActionCreator.filterFilterListContent(layout, ''));
  expect(inView).toEqual([storedKey()]);
});

test('a paged list is read to its end, with the changes of this device in their rows', async () => {
  const { draw, FilterListStore, LocalCache, server } = await receiving();
  const line = server.store
    .table('PurchaseOrderLine')
    .all()
    .find(({ IsArchived }) => IsArchived);
  const entityId = String(line?.PrimaryKey);
  const change = {
    entityName: 'PurchaseOrderLine',
    entityMap: { PurchaseOrderLine: { PrimaryKey: entityId } },
  };
  // The change is cached before the list is first read, so the mark must come with the rows
  // themselves.
  await LocalCache.upsertEntityAndMergeEntityMap({
    ...change,
    entityId,
    status: 'CACHED',
    filterGroupId: RECEIVING,
  });
  FilterListStore.setCurrentSubfilter({ filterGroupId: RECEIVING, subFilterId: EARLIER });
  const { rerender } = render(draw());
  await waitFor(() => expect(cards()).toHaveLength(120));
  // The line with the count of fetched rows shows while pages are under way, so its absence means
  // that the last page has come.
  expect([keyOf(screen.getByText('Not sent yet')), screen.queryByText(/Fetching data/)]).toEqual([
    entityId,
    null,
  ]);

  // A saved row shows its change while all rows stay in their places.
  const [, second, ...others] = cards();
  await LocalCache.upsertEntityAndMergeEntityMap({
    entityId: keyOf(second),
    entityName: 'PurchaseOrderLine',
    entityMap: { PurchaseOrderLine: { PrimaryKey: keyOf(second) } },
    status: 'CACHED',
    filterGroupId: RECEIVING,
  });
  // A quiet reload merges each page into the rows already shown. A loud one would show the list as
  // loading, and the cards could not be relied on to stay connected.
  rerender(draw({ reload: { isQuiet: true } }));
  await waitFor(() => {
    expect(others.every((card) => card.isConnected)).toBe(true);
    expect(screen.getAllByText('Not sent yet')).toHaveLength(2);
  });
});

test('another sub-filter forgets the selection, and its failure does not leave the old rows under its name', async () => {
  const { draw, FilterListStore, FilterListActionCreator, server } = await receiving();
  const { rerender } = render(draw());
  await waitFor(() => expect(cards()).toHaveLength(6));
  expect(screen.getByRole<HTMLSelectElement>('combobox').value).toBe(EXPECTED);
  tap(1);
  fireEvent.change(screen.getByRole('combobox'), { target: { value: EARLIER } });
  // This is checked right after the change, before new rows can arrive: the choice of a sub-filter
  // itself clears the stored key.
  expect([storedKey(), FilterListStore.getSubFilterData().subFilterId]).toEqual([null, EARLIER]);

  // A failure outranks the screen's busy sign; otherwise the error card below would stay hidden.
  rerender(draw({ showBusyIndicator: true }));
  server.failures.order({
    on: '/Filter/GetFilterContent',
    failure: { kind: 'error', status: 400, text: 'No' },
  });
  // The rows still belong to the first sub-filter while the second is current, so the failure
  // empties the list instead of keeping them.
  await act(() =>
    FilterListActionCreator.fetchFilterContent({ filterGroupId: RECEIVING, filterId: EARLIER }),
  );
  screen.getByText('This could not be loaded');
});

test('a refresh that is refused takes no rows away, also when a search is closed then; another list concerns nobody', async () => {
  const { draw, FilterListActionCreator, FilterListStore, server } = await receiving();
  const { rerender } = render(draw());
  await waitFor(() => expect(cards()).toHaveLength(6));
  const failure = { kind: 'error', status: 500, text: 'No' } as const;
  // Two failures are ordered: the first meets the read of another list, which this one must
  // ignore, the second its own reload.
  server.failures.order({ on: '/Filter/GetFilterContent', times: 2, failure });
  await act(() => FilterListActionCreator.fetchFilterContent({ filterGroupId: filterGroup(1) }));
  expect(screen.queryByText('This list may be old or incomplete.')).toBeNull();
  rerender(draw({ reload: { isQuiet: false } }));
  await screen.findByText('This list may be old or incomplete.');
  const layout = FilterListStore.getLayout(RECEIVING) ?? expect.unreachable();
  // The six rows belong to the current sub-filter, so the hits of the empty search are taken as
  // they are, even after a failed read.
  await act(() => FilterListActionCreator.filterFilterListContent(layout, ''));
  expect(cards()).toHaveLength(6);
});

test('a list whose layout could not be read is loaded by the button of its error card', async () => {
  const { draw, server } = await receiving();
  server.failures.order({
    on: '/Filter/FilterGroupMetaData',
    failure: { kind: 'error', status: 400, text: 'No' },
  });
  render(draw());
  // While it has no layout, the list answers a refresh by loading columns and rows alike. With
  // one, it leaves the rows to the screen.
  fireEvent.click(await screen.findByRole('button', { name: 'Reload' }));
  await waitFor(() => expect(cards()).toHaveLength(6));
});

test('without a network, a list that was never read says so and blames no administrator', async () => {
  const { draw, device } = await receiving();
  // Whether the server is in reach is noted when the read fails, and decides which message is
  // shown.
  device.setConnection('none');
  render(draw());
  await screen.findByText(/not on the device/);
  device.setConnection('wifi');
  fireEvent.click(screen.getByRole('button', { name: 'Reload' }));
  await waitFor(() => expect(cards()).toHaveLength(6));
});

test('what lies on the device shows at once, and then what the server says', async () => {
  const { draw, server, device } = await receiving();
  const first = render(draw());
  await waitFor(() => expect(cards()).toHaveLength(6));
  first.unmount();
  const lines = server.store.table('PurchaseOrderLine');
  const PrimaryKey = lines.all().find((line) => !line.IsArchived)?.PrimaryKey ?? '';
  lines.save({ PrimaryKey, IsArchived: 1 });
  server.failures.order({ on: '/Filter/', times: 'always', failure: { kind: 'slow', delayMs: 2_000 } });
  const openedAt = device.now;
  render(draw());
  await waitFor(() => expect(cards()).toHaveLength(6));
  // Each answer of the server takes two seconds of the device's clock. As that clock has not
  // moved, these rows can only come from the device.
  expect(device.now).toBe(openedAt);
  // Columns, codes and rows are asked for one after the other, each only after the answer before
  // it, so a single step of the clock would not do.
  for (let answer = 0; answer < 3; answer++) await act(() => device.advance(2_000));
  await waitFor(() => expect(cards()).toHaveLength(6));
});

/** The list with a receipt that the back office has taken and not yet confirmed. */
async function awaitingReceipt(subFilterId = EXPECTED) {
  const work = await receiving();
  const { server, device, FilterListStore, FilterListActionCreator } = work;
  const lines = server.store.table('PurchaseOrderLine');
  const isArchived = subFilterId === EARLIER;
  // The flag is turned into a boolean because the store may hold it as a number, such as the 1
  // saved in the test above.
  const { PrimaryKey = '' } = lines.all().find((line) => Boolean(line.IsArchived) === isArchived) ?? {};
  lines.save({ PrimaryKey, InternalStatus: 10 });
  // The request is tied to the line by `Key`, which holds the line's primary key.
  server.store
    .table('ORREXRequestTable')
    .save({ PrimaryKey: other(9999), Key: PrimaryKey, RequestStatus: 3 });
  // The sub-filter is set before drawing, as the list asks for the current one when it builds its
  // request.
  FilterListStore.setCurrentSubfilter({ filterGroupId: RECEIVING, subFilterId });
  const { unmount } = render(work.draw());
  await screen.findByText('The office is booking it');
  // A quiet read does nothing while pages are still coming, so the opening must be over before
  // reads are counted.
  await waitFor(() => expect(screen.queryByText(/Fetching data/)).toBeNull());
  await act(() => device.advance());
  const reads = vi.spyOn(FilterListActionCreator, 'fetchFilterContentByPage');
  /** Lets the time pass, and gives the number of pages that were asked for meanwhile. */
  async function readsWithin(seconds: number): Promise<number> {
    reads.mockClear();
    await act(() => device.advance(seconds * 1000));
    return reads.mock.calls.length;
  }
  // `confirm` changes the server alone; the list learns of it by its next read.
  return { ...work, unmount, readsWithin, confirm: () => lines.save({ PrimaryKey, InternalStatus: 0 }) };
}

test('a row is followed until the back office is done with it, while all cards stay in their place', async () => {
  const { confirm, readsWithin, device } = await awaitingReceipt(EARLIER);
  const before = cards();
  // The 120 rows span several pages, so this read must merge them in place.
  confirm();
  // Not within `act`, which would draw only the last state.
  await device.advance(5_000);
  await screen.findByText('Sent');
  expect([before.length, before.every((card) => card.isConnected)]).toEqual([120, true]);
  await act(() => device.advance());
  // With no row left to wait for, ten minutes pass without a single read.
  expect(await readsWithin(600)).toBe(0);
});

test('a row is asked for ever more seldom, and neither offline nor once the list is closed', async () => {
  const { readsWithin, device, unmount } = await awaitingReceipt();
  // A range is enough here: with steady reads every few seconds, two minutes would bring far more
  // than four.
  expect(await readsWithin(120)).toBeOneOf([1, 2, 3, 4]);
  act(() => device.setConnection('none'));
  expect(await readsWithin(600)).toBe(0);
  act(() => device.setConnection('wifi'));
  // Reading resumes soon after the network is back, though nothing was asked for in the ten
  // minutes before.
  expect(await readsWithin(6)).toBe(1);
  unmount();
  expect(await readsWithin(600)).toBe(0);
});

test('following a row does not undo the search', async () => {
  const { confirm, device, FilterListStore, FilterListActionCreator } = await awaitingReceipt();
  const layout = FilterListStore.getLayout(RECEIVING);
  await act(async () => layout && FilterListActionCreator.filterFilterListContent(layout, 'Purchase 7001'));
  const hits = cards();
  expect(hits.every((card) => card.textContent.includes('Purchase 7001'))).toBe(true);
  confirm();
  await act(() => device.advance(5_000));
  await screen.findByText('Sent');
  // Fresh rows are searched with the text in force before they are shown; without that all six
  // would return. The check for fewer than six proves that the search had left some out.
  expect([hits.length < 6, cards()]).toEqual([true, hits]);
});
