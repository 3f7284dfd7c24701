/*
 * Covers the list in three steps: the rule that picks and locks check boxes as a plain function,
 * then paging with a deleted row, then picking rows after their rights have arrived. The two
 * rendered tests run the real stores and action creators after `atWork`, so rows come in
 * asynchronously and are waited for. Scrolling is played by a stubbed observer whose callbacks the
 * test calls itself.
 */
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { account } from 'tavrin-server/data/keys';
import { listsOfBaseData } from 'tavrin-server/data/lists/ofBaseData';
import { receiving as definition } from 'tavrin-server/data/lists/receiving';
import { afterEach, expect, test, vi } from 'vitest';
import { atWork } from '../../../actions/testing/atWork';
import { HuxTableIDs } from '../../../common/constants';
import { selectionStateOf } from './rowSelection';

afterEach(cleanup);
/**
 * The callbacks of the observers now watching. A disconnected one leaves the set, so the test
 * cannot report to a part that is gone.
 */
const observers = new Set<IntersectionObserverCallback>();
vi.stubGlobal(
  'IntersectionObserver',
  class {
    constructor(readonly report: IntersectionObserverCallback) {}
    observe = () => observers.add(this.report);
    disconnect = () => observers.delete(this.report);
  },
);
const { KEY_MAINTABLE_ACCOUNT: ACCOUNT, KEY_MAINTABLE_CONTACT: CONTACT } = HuxTableIDs;

// Rights that are still undefined lock a row. A 4 is enough for an account but not for a contact,
// which is free with 6. In the last two cases the download decides: false leaves the row free even
// with rights of 0, true picks and locks it.
test.each([
  [ACCOUNT, 4, undefined, false, false],
  [ACCOUNT, undefined, undefined, false, true],
  [CONTACT, 4, undefined, false, true],
  [CONTACT, 6, undefined, false, false],
  [ACCOUNT, 0, false, false, false],
  [ACCOUNT, 4, true, true, true],
])(
  'in table %s a row with the rights %s, downloaded: %s, is picked: %s, locked: %s',
  (mainTableId, rights, isDownloaded, selected, disabled) => {
    expect(selectionStateOf({ mainTableId, rights, isDownloaded, isPicked: false })).toEqual({
      selected,
      disabled,
    });
  },
);

test('a paged list shows 30 rows, 30 more when its end comes into view, and none that was deleted', async () => {
  await atWork([], () => undefined);
  const { FilterListV2 } = await import('./FilterListV2');
  const { FilterListStoreV2 } = await import('../../../stores/FilterListStoreV2');
  const { FilterListActionCreatorV2 } = await import('../../../actions/FilterListActionCreatorV2');
  const { DeletedItemsLocalStorage } = await import('../../../common/storage/DeletedItemsLocalStorage');
  const receiving = definition.id;
  const onItemSelected = vi.fn();
  render(<FilterListV2 filterGroupId={receiving} onItemSelected={onItemSelected} />);
  const rows = () => screen.queryAllByRole('listitem');
  await waitFor(() => expect(rows()).toHaveLength(6));

  const list = FilterListStoreV2.currentState(receiving);
  FilterListActionCreatorV2.getSelectedSubFilter(list.subFilter?.SubFilterList[1]?.FilterID ?? '', receiving);
  await waitFor(() => expect(rows()).toHaveLength(30));
  // Marked as deleted while its row is on screen; the next page makes the list leave it out.
  DeletedItemsLocalStorage.set([list.content[0]?.PrimaryKey ?? '']);
  // Loops over a copy, because a report may disconnect an observer or add one while the loop runs.
  for (const report of [...observers])
    report([{ isIntersecting: true } as IntersectionObserverEntry], {} as IntersectionObserver);
  // Two pages of 30 less the deleted row.
  await waitFor(() => expect(rows()).toHaveLength(59));

  fireEvent.click(screen.getAllByRole('button')[1] as HTMLElement);
  expect(onItemSelected).toHaveBeenCalledOnce();
});

test('the rows of the first page can be picked once their rights have been read', async () => {
  // The demo's contacts go by a drill-down parameter, which this list does not send.
  await atWork([], ({ device }) => {
    // Keeps the original function, since the replacement calls it. The parameter goes in right
    // after the "?", ahead of those already there.
    const send = device.fetch;
    device.fetch = (request) =>
      send(
        request.url.includes('/GetFilterContent')
          ? new Request(request.url.replace('?', `?DrillDownStringParam1=${account(1)}&`), request)
          : request,
      );
  });
  const { FilterListV2 } = await import('./FilterListV2');
  render(
    <FilterListV2 filterGroupId={listsOfBaseData.contacts.id} accountId={account(1)} isMultiSelection />,
  );
  // Looked up anew each time, so that it is the box now on screen.
  const box = () => screen.getByRole<HTMLInputElement>('checkbox', { name: /Okafor/ });
  await waitFor(() => expect(box().disabled).toBe(false));
  fireEvent.click(box());
  expect(box().checked).toBe(true);
});
