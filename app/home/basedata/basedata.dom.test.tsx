/*
 * Plays a technician's taps and typing on the customers screen and checks what the list, the form
 * and the route show afterwards. Each test first calls showCustomers, which prepares the
 * surroundings, picks phone or tablet and renders the screen together with the host of its
 * dialogs. The tests then go on through press, whose waiting also lets the step before it finish.
 */
import 'tavrin-common/ui/testing/jsdom';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { atWork } from 'tavrin-common/actions/testing/atWork';
import { RowLinks, TableIDs } from 'tavrin-common/common/constants';
import type { FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import { account, equipment } from 'tavrin-server/data/keys';
import { afterEach, expect, test, vi } from 'vitest';

// A screen left over from the last test would give getByRole two matches, on which it throws.
afterEach(cleanup);
// jsdom has no IntersectionObserver. This one never calls back, so nothing is ever reported as
// scrolled into view.
vi.stubGlobal(
  'IntersectionObserver',
  class {
    observe() {}
    disconnect() {}
  },
);

// Vitest lifts this call above the imports. Both halves are drawn without any layout, so the list
// and the record can be found in the document at the same time.
vi.mock('tavrin-common/ui/kit/layout/SplitPane', () => ({
  SplitPane: ({ left, right }: Record<string, ReactNode>) => (
    <>
      {left}
      {right}
    </>
  ),
}));

/**
 * findByRole waits until the element is there and fails if it doesn't come or if several match.
 */
const press = async (name: string | RegExp, role = 'button') =>
  fireEvent.click(await screen.findByRole(role, { name }));

/** The customers on a phone in the classic look, or on a tablet in the modern one. */
async function showCustomers(isTablet = false) {
  // The modules below are imported once this has resolved, so code that runs on their import meets
  // the prepared surroundings.
  const work = await atWork(isTablet ? ['NewUiAndEnhancedUxForMobile'] : [], () => undefined);
  const { UXSettingsActionCreator } = await import('tavrin-common/actions/UXSettingsActionCreator');
  const { ScreenUtils } = await import('tavrin-common/common/device/ScreenUtils');
  const { NavigationStore } = await import('tavrin-common/stores/NavigationStore');
  const { DialogHost } = await import('tavrin-common/ui/kit/dialogs/DialogHost');
  const { RouterAPI } = await import('../../base/navigation/RouterAPI');
  const { BaseDataContainer } = await import('./BaseDataContainer');
  const menu = { name: 'Customers', type: 'basedata', description: 'CUSTOMER' };
  // Set for phones too, so that a test doesn't inherit the answer of a tablet test before it. The
  // same goes for enableModernUi further down.
  vi.spyOn(ScreenUtils, 'isTablet').mockReturnValue(isTablet);
  const selected = vi.spyOn(NavigationStore, 'getSelectedStartMenu').mockReturnValue(menu as never);
  const unheard = {
    onActionButtonClick() {},
    onSelectingChange() {},
    onLoadingChange() {},
    onSyncNotify() {},
  };
  UXSettingsActionCreator.enableModernUi(isTablet);
  render(
    <>
      <BaseDataContainer {...unheard} menu={selected() as never} isSelecting={false} syncStatus="" />
      <DialogHost />
    </>,
  );
  // The path is a function because the location has to be read when a test asks, not when the
  // screen was drawn.
  return { ...work, path: () => RouterAPI.history.location.pathname };
}

test('a customer is found, opened and closed; a row of its list opens with its own parameters', async () => {
  const { ParamLocalStorage, path } = await showCustomers();
  await press('Search');
  fireEvent.change(screen.getByRole('searchbox'), { target: { value: 'dairy' } });
  fireEvent.keyDown(screen.getByRole('searchbox'), { key: 'Enter' });
  await waitFor(() => expect(screen.getAllByRole('listitem')).toHaveLength(1));
  await press(/Northgate Dairy/);
  await press('Equipment', 'tab');
  // On a phone the record takes the place of the list, and its header gets no search. queryByRole
  // answers null where getByRole would throw.
  expect(screen.queryByRole('searchbox')).toBeNull();

  // Goes through RecordBackButton to closeRecord, which also clears the dialog's storage. That is
  // why the record opens on its Customer tab next, though Equipment was left open.
  act(() => void document.dispatchEvent(new Event('backbutton')));
  await press(/Northgate Dairy/);
  expect((await screen.findByRole('tab', { selected: true })).textContent).toBe('Customer');

  await press('Equipment', 'tab');
  await press(/ P-7/);
  await waitFor(() =>
    expect(path()).toMatch(new RegExp(`^/childdetail/${TableIDs.Equipment}/.*/${equipment(1)}`)),
  );
  // P1 is the customer that was open and P2 the machine that was tapped; further parameters may be
  // there as well.
  expect(ParamLocalStorage.getAllParams()).toMatchObject({ P1: account(1), P2: equipment(1) });
});

test('beside the hits of a search stands the first, and the typing goes on', async () => {
  await showCustomers(true);
  const shown = async () => (await screen.findByLabelText('Customer number')).textContent;
  await press(/Harbour/);
  await waitFor(async () => expect(await shown()).toBe('C-1002'));
  await press('Search');
  const type = (value: string) => fireEvent.change(screen.getByRole('searchbox'), { target: { value } });
  // One row is left, and it is the customer already shown, so the form has to stay at C-1002.
  type('harb');
  await waitFor(() => expect(screen.getAllByRole('listitem')).toHaveLength(1));
  expect(await shown()).toBe('C-1002');
  // Now the shown customer is no longer the first hit: the form moves to C-1005, and the focus
  // must not leave the search box with it.
  type('port');
  await waitFor(async () => expect(await shown()).toBe('C-1005'));
  expect(document.activeElement).toBe(screen.getByRole('searchbox'));
  await press('Back');
  await waitFor(() => expect(screen.getAllByRole('listitem').length).toBeGreaterThan(3));
  expect(screen.queryByRole('searchbox')).toBeNull();
});

test('a customer shows from the base data while the server does not answer', async () => {
  const { device } = await showCustomers();
  // This promise never settles, so the number that the form shows can't come from an answer to it.
  device.fetch = () => new Promise(() => undefined);
  await press(/Harbour/);
  expect((await screen.findByLabelText('Customer number')).textContent).toBe('C-1002');
});

test("only the technician's own assignment opens", async () => {
  const { path } = await showCustomers();
  const { SigninStore } = await import('tavrin-common/stores/SigninStore');
  const { onListItemClick } = await import('./openFromBaseData');
  const ColumnList = [{ ColumnName: 'ServiceAssignmentElement.EmployeeNumber', ColumnOrder: 1 }];
  // Holds just what onListItemClick reads. The column's order 1 matches the cell in the tapped
  // row, which is how the owner is found.
  const layout = { MainTableID: 'T', FilterGroupID: 'F', RowLink: RowLinks.serviceAssignment, ColumnList };
  const tap = (Value: unknown) =>
    onListItemClick(layout as unknown as FilterLayoutResponse, {
      PrimaryKey: 'K',
      Row: [{ ColumnOrder: 1, PrimaryKey: null, Value }],
    });
  const before = path();
  // The text NULL counts as no owner, and somebody is another user. Both must end in a dialog, or
  // press finds no Close button.
  for (const owner of ['NULL', 'somebody']) {
    act(() => void tap(owner));
    await press('Close');
  }
  expect(path()).toBe(before);
  // The number is put in lower case since owners are compared without regard to case.
  await tap(String(SigninStore.getCurrentUser()?.user.EmployeeNumber).toLowerCase());
  expect(path()).toBe('/childdetail/T/F/ServiceAssignment/K');
});
