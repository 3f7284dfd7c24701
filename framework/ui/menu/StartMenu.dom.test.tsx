/*
 * Renders the start menu under a small parent that keeps its state, taps through it, and reads the
 * outcome from the page and from NavigationStore. Spies stand in for the cache, the sync date, the
 * network type, signing out and opening a window, while the stores and the dispatcher are real.
 * Before each test the store is emptied and given the server's menu; afterwards the page is
 * cleared and the spies are restored.
 */
import '../testing/jsdom';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { startMenu } from 'tavrin-server/data/startMenu';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { signinActionCreator } from '../../actions/signinActionCreator';
import { PENDING_RECORDS_CHANGED } from '../../common/cache/changeRecords';
import { LocalCache } from '../../common/cache/LocalCache';
import { FeatureConstants } from '../../common/constants';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { features } from '../../common/facts/features';
import { OfflineSyncStatus } from '../../common/utils/OfflineSyncStatus';
import { environment } from '../../core/environment';
import { eventEmitter } from '../../core/eventEmitter';
import { zelk } from '../../core/zelk';
import { NavigationStore } from '../../stores/NavigationStore';
import { OfflineBanner } from '../kit/notices/OfflineBanner';
import { StartMenu, type StartMenuProps } from './StartMenu';

/**
 * The given props come last and override the state held here, so a test can pin the menu shut or
 * watch a callback.
 */
function Home(props: Partial<StartMenuProps>) {
  const [isOpen, setIsOpen] = useState(true);
  const [isAsking, setIsAsking] = useState(false);
  return (
    <>
      <button type="button" onClick={() => setIsOpen(true)}>
        Menu
      </button>
      <StartMenu
        isOpen={isOpen}
        onOpenChange={setIsOpen}
        showSignOutPopup={isAsking}
        toggleSignOutPopup={setIsAsking}
        {...props}
      />
    </>
  );
}
/**
 * getByRole throws unless exactly one element matches, so each tap also proves that its button is
 * there once.
 */
const tap = (name: string, role = 'button') => fireEvent.click(screen.getByRole(role, { name }));
/**
 * The navigation landmark is in the page only while the menu is open.
 */
const isOpen = () => screen.queryByRole('navigation') !== null;
const selected = () => NavigationStore.getSelectedStartMenu()?.name;

// The menu has to be in the store before rendering, because StartMenu selects its first entry
// once, on mounting.
beforeEach(() => {
  NavigationStore.clearAll();
  dispatch('FETCH_START_MENU_DONE', { result: startMenu });
});
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

// Nothing is selected after clearAll, so the first entry of the menu is taken.
test('it chooses the first screen, and each tap another one', () => {
  render(<Home />);
  expect(selected()).toBe('My Agenda');
  tap('Equipment');
  expect(selected()).toBe('Equipment');
  expect(isOpen()).toBe(false);
  tap('Menu');
  expect(screen.getByRole('button', { current: 'page' }).textContent).toBe('Equipment');
});

// The row still reports the tap, which closes the menu, but the entry is not followed.
test('while the home screen loads, a tap only closes the menu', () => {
  render(<Home isScreenLoading />);
  tap('Equipment');
  expect(selected()).toBe('My Agenda');
  expect(isOpen()).toBe(false);
});

test('data counts as synced only when the device has it', async () => {
  // The status text stays empty until a count arrives, so a zero is needed for the sync status to
  // show.
  vi.spyOn(LocalCache, 'retrieveCacheTransactionsCount').mockResolvedValue(0);
  const lastUpdate = vi.spyOn(zelk.staticData, 'lastUpdate');
  const statusAfter = async () => {
    cleanup();
    // The async act lets the count and the update date settle before the text is read.
    await act(async () => void render(<Home syncStatus={OfflineSyncStatus.success} />));
    return document.querySelector('.sync-status')?.textContent;
  };
  lastUpdate.mockResolvedValue(null);
  expect(await statusAfter()).toBe('Syncing data');
  lastUpdate.mockRejectedValue(new Error('closed'));
  expect(await statusAfter()).toBe('Data sync failed');
  lastUpdate.mockResolvedValue('2026-05-12T07:00:00Z');
  expect(await statusAfter()).toBe('Data synced');
  // The confirmation is kept in the module, not in the component: this fourth rendering does not
  // ask for the date again, hence three calls.
  await statusAfter();
  expect(lastUpdate).toHaveBeenCalledTimes(3);
});

// The success confirmed by the test before still holds here, so only the count is open.
test('a count of unsent changes that comes after a newer one is dropped', async () => {
  // Holds the resolvers in the order of the requests: 0 is the read on opening, 1 the read caused
  // by the event.
  const answers: ((count: number) => void)[] = [];
  vi.spyOn(LocalCache, 'retrieveCacheTransactionsCount').mockImplementation(
    () => new Promise((answer) => answers.push(answer)),
  );
  const status = () => document.querySelector('.sync-status')?.textContent;
  await act(async () => void render(<Home syncStatus={OfflineSyncStatus.success} />));
  expect(status()).toBe('');
  eventEmitter.emit(PENDING_RECORDS_CHANGED);
  await act(async () => answers[1]?.(0));
  expect(status()).toBe('Data synced');
  // The first read answers last, with 1. If it were let through, the status would no longer be
  // "Data synced".
  await act(async () => answers[0]?.(1));
  expect(status()).toBe('Data synced');
});

test('one works offline by choice, but not online without a network', () => {
  const network = vi.spyOn(environment, 'connectionType').mockReturnValue('wifi');
  render(<OfflineBanner />);
  render(<Home />);
  const offlineMode = () => screen.getByRole<HTMLInputElement>('switch', { name: 'Offline Mode' });
  fireEvent.click(offlineMode());
  expect([zelk.isOnline(), offlineMode().checked]).toEqual([false, true]);
  // getByText throws when nothing matches, so the bare call is the check.
  screen.getByText(
    'Offline mode is on. Nothing is sent until you switch it off in the main menu or start the app again.',
  );
  network.mockReturnValue('none');
  // This tap takes the choice back, yet the switch stays on under another name, because now the
  // network is missing.
  fireEvent.click(offlineMode());
  screen.getByText('Offline. Your changes are kept until they are sent.');
  const withoutNetwork = screen.getByRole<HTMLInputElement>('switch', { name: 'Offline: no network' });
  expect(withoutNetwork.checked).toBe(true);
  expect(document.body.textContent).toContain('There is no network');
});

test('the way out asks first, also while the menu is closed', async () => {
  const signOut = vi.spyOn(signinActionCreator, 'signOut').mockResolvedValue();
  const signOutDone = vi.fn();
  const answer = vi.fn();
  // The question is pinned open by its prop and the callback is only a spy, so it survives Cancel
  // and one rendering serves both answers.
  render(<Home isOpen={false} showSignOutPopup toggleSignOutPopup={answer} signOutDone={signOutDone} />);
  tap('Cancel');
  expect(signOut).not.toHaveBeenCalled();
  await act(async () => tap('Sign out'));
  // Both answers close the question: one call for Cancel, one for Sign out.
  expect(answer.mock.calls).toEqual([[false], [false]]);
  expect(signOutDone).toHaveBeenCalledOnce();
});

test('a user adds, changes and deletes shortcuts, all of them web addresses', () => {
  // The ticked AddShortcuts is what puts the add button on the row of web links.
  dispatch('SIGNIN_DONE', { user: { PrimaryKey: '1', AddShortcuts: 1 }, authToken: '' } as never);
  const withoutFeature = render(<Home />);
  expect(screen.queryByRole('button', { name: 'Web links' })).toBeNull();
  withoutFeature.unmount();
  features.list = [{ FeatureID: FeatureConstants.NewShortcutsMenu, Enabled: true }];
  const open = vi.spyOn(globalThis, 'open').mockReturnValue(null);
  const type = (label: RegExp, value: string) =>
    fireEvent.change(screen.getByLabelText(label), { target: { value } });
  const isSaveable = () => !screen.getByRole<HTMLButtonElement>('button', { name: 'Save' }).disabled;

  render(<Home />);
  tap('Web links');
  tap('Add shortcut');
  type(/Name/, 'Weather');
  for (const address of ['', 'my site', 'javascript:alert(1)', 'file:///etc/hosts', 'mailto:a@b.example']) {
    type(/Web address/, address);
    // Comparing pairs puts the address into the failure message, which a bare false would not.
    expect([address, isSaveable()]).toEqual([address, false]);
  }
  type(/Web address/, 'weather.example/leeds');
  tap('Save');
  // The list was opened before adding, and adding leaves an open list open, so the new row is in
  // reach.
  tap('Edit shortcut: Weather');
  type(/Name/, 'Rain');
  tap('Save');
  // A name given as a string must match whole, so this finds the row and not "Edit shortcut:
  // Rain". Following it closes the menu, which is why it is opened again below.
  tap('Rain');
  expect(open.mock.calls[0]?.[0]).toBe('https://weather.example/leeds');
  tap('Menu');
  tap('Edit shortcut: Rain');
  tap('Delete');
  // The first tap was on the form's button; this one confirms the question that replaced the form.
  tap('Delete');
  expect(screen.queryByText('Rain')).toBeNull();
});
