/*
 * Runs the history list against a test server: order, search and reload, then a failed read, then
 * a device without a connection. Each test imports the component only after `atWork` has resolved,
 * and that order should be kept.
 */
import '../../testing/jsdom';
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { equipment } from 'tavrin-server/data/keys';
import { afterEach, expect, test, vi } from 'vitest';
import { atWork } from '../../../actions/testing/atWork';

afterEach(cleanup);

const press = (name: string | RegExp) => fireEvent.click(screen.getByRole('button', { name }));
/**
 * Reads the titles in document order, so comparing them checks the order of the cards as well as
 * their presence.
 */
const titles = () => [...document.querySelectorAll('li strong')].map((title) => title.textContent.trim());
/**
 * Waits, because rows reach the screen some time after a render or a click.
 */
const shows = (...expected: string[]) => waitFor(() => expect(titles()).toEqual(expected));
const [LATER, EARLIER] = ['0004000106-10', '0003900077-10'];

test('the latest work stands first; a search outlasts a new order and a reload', async () => {
  await atWork();
  const { EquipmentServiceHistoryList } = await import('./EquipmentServiceHistoryList');
  const onListItemClick = vi.fn();
  render(<EquipmentServiceHistoryList equipmentId={equipment(1)} onListItemClick={onListItemClick} />);
  await shows(LATER, EARLIER);
  press('Sort');
  await shows(EARLIER, LATER);

  press('Search');
  fireEvent.change(screen.getByRole('searchbox'), { target: { value: 'repair' } });
  await shows(EARLIER);
  press('Sort');
  // One match looks the same in either order; what counts is that sorting does not bring back the
  // entry that the search left out.
  expect(titles()).toEqual([EARLIER]);
  press('Refresh');
  await shows(EARLIER);
  press(/Repair - Maintenance/);
  // Layout and row are null, so the owner has only the source and the key to go by.
  expect(onListItemClick).toHaveBeenCalledWith(null, null, 'EquipmentServiceHistory', expect.any(String));
});

test('a failure is told in a dialog, and a refresh mends it', async () => {
  const { server } = await atWork();
  const { EquipmentServiceHistoryList } = await import('./EquipmentServiceHistoryList');
  // Ordered before the render so that it meets the first read; the refresh at the end gets its
  // rows.
  server.failures.order({
    on: '/EquipmentServiceHistory',
    failure: { kind: 'error', status: 400, text: 'No' },
  });
  render(<EquipmentServiceHistoryList equipmentId={equipment(1)} />);
  fireEvent.click(await screen.findByRole('button', { name: /Close/ }));
  // `queryByRole` gives null for a missing element, where `getByRole` would throw.
  expect(screen.queryByRole('alertdialog')).toBeNull();
  press('Refresh');
  await shows(LATER, EARLIER);
});

test('what was never downloaded is told in its place alone', async () => {
  const { device } = await atWork();
  const { EquipmentServiceHistoryList } = await import('./EquipmentServiceHistoryList');
  // Cut before the render, so the first read fails with the server out of reach. The model then
  // reports "not downloaded" rather than "failed", and only the latter opens a dialog.
  device.setConnection('none');
  render(<EquipmentServiceHistoryList equipmentId={equipment(1)} />);
  await screen.findByText(/^This is not on the device yet/);
  expect(screen.queryByRole('alertdialog')).toBeNull();
});
