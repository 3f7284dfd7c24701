/*
 * Checks the two pieces of header logic that need no rendering: which entries the "more" menu
 * offers for a scene, and how a list's search opens and closes. The menu cases compare a compact
 * string of entry names. The search test is one long sequence in which each step builds on the
 * state left by the one before, including the look set by dispatched actions.
 */
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { features } from 'tavrin-common/common/facts/features';
import { expect, it, vi } from 'vitest';
import { HeaderSearch } from './headerSearch';
import { moreEntries } from './moreEntries';

/**
 * A scene with only what differs from the defaults, plus the menu type, the enabled features and
 * the expected entries.
 */
type Case = Partial<Parameters<typeof moreEntries>[1]> & {
  menu: string;
  enabled?: string[];
  /**
   * Names in menu order, separated by spaces; parentheses mark a greyed entry.
   */
  entries: string;
};
const EDITABLE = 'AllowTechEditCacheInTransactionManager';
it.each<Case>([
  {
    menu: 'calendarfilter',
    look: 'modern',
    entries: 'refresh create-assign create-order create-request resend',
  },
  {
    menu: 'calendarfilter',
    look: 'classic',
    enabled: ['RemoveCreateOperation'],
    isOnline: false,
    entries: 'refresh group-by (download-offline) create-order create-request resend',
  },
  { menu: 'transactionmanager', isOnline: false, entries: 'refresh' },
  {
    menu: 'transactionmanager',
    enabled: [EDITABLE],
    entries: 'refresh transaction-history upload-all resend',
  },
  {
    menu: 'transactionmanager',
    enabled: [EDITABLE],
    isTransactionHistory: true,
    entries: 'refresh transaction-history',
  },
  { menu: 'basedata', syncStatus: 'Syncing data', entries: '(refresh)' },
  { menu: 'shortcut', entries: '' },
])('the menu of $menu offers $entries', ({ menu, entries, enabled = [], ...scene }) => {
  // Replaces the shared list in each case, so no feature stays enabled from the case before.
  features.list = enabled.map((FeatureID) => ({ FeatureID, Enabled: true }));
  // The scene is spread last and so overrides the defaults. Most actions are absent here, which
  // doesn't remove their entries.
  const shown = moreEntries(menu, { look: 'modern', isOnline: true, onRefresh: () => undefined, ...scene });
  // A greyed 'option-refresh' becomes '(option-refresh)' and then '(refresh)'.
  const names = shown.map(({ name, isOff }) => (isOff ? `(${name})` : name).replace('option-', ''));
  expect(names.join(' ')).toBe(entries);
});

it('a refresh while the data is synchronised says so instead', () => {
  const [onRefresh, onSyncNotify] = [vi.fn(), vi.fn()];
  const scene = {
    look: 'modern',
    isOnline: true,
    onRefresh,
    onSyncNotify,
    syncStatus: 'Syncing data',
  } as const;
  // Refresh is the first entry; its action is run directly, as a click on the greyed button would
  // do.
  moreEntries('basedata', scene)[0]?.run?.();
  expect([onRefresh, onSyncNotify].map((each) => each.mock.calls.length)).toEqual([0, 1]);
});

it('a search stays open in the classic look until it is closed, in the modern one while it has a text', () => {
  // Stands in for the list: kept says the search was left open, but without a text.
  const list = { kept: { text: '', isOpen: true }, filter: vi.fn(), keepOpen: vi.fn() };
  const search = new HeaderSearch(list);
  const stop = search.start();
  // Gives open, focus, text and the text last filtered by, after the step has run.
  const step = (run: () => void) => {
    run();
    return [search.isOpen, search.hasFocus, search.text, list.filter.mock.lastCall?.[0]];
  };
  // A search kept open with an empty text starts closed.
  expect(search.isOpen).toBe(false);
  // The last value is undefined because opening doesn't filter.
  expect(step(() => search.open())).toEqual([true, true, '', undefined]);
  expect(step(() => search.submit('pump'))).toEqual([true, false, 'pump', 'pump']);
  // The start names the look that is there.
  expect(step(() => dispatch('USE_MODERN_UI_CHANGED', false))).toEqual([true, false, 'pump', 'pump']);
  // In the classic look clearing keeps an open search open and gives it the focus.
  expect(step(() => search.clear())).toEqual([true, true, '', '']);
  search.submit('pump');
  // The look really changes now, so the listener from start() closes the search and empties its
  // text.
  expect(step(() => dispatch('USE_MODERN_UI_CHANGED', true))).toEqual([false, false, '', '']);
  search.open();
  expect(step(() => search.submit('pump'))).toEqual([true, false, 'pump', 'pump']);
  expect(step(() => search.clear())).toEqual([true, true, '', '']);
  // Without a text the modern look closes on blur; the classic one would have stayed open.
  expect(step(() => search.blur())).toEqual([false, false, '', '']);
  stop();
});
