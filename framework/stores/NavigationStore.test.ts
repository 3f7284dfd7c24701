/*
 * Drives the navigation store through dispatched actions and checks what a listener hears and what
 * the getters give. The test works on the one exported store, so every dispatch builds on the menu
 * that the earlier ones left. It ends by choosing an entry from that menu.
 */
import { expect, it, vi } from 'vitest';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { StartMenuEntry } from '../common/records/session';
import { NavigationStore } from './NavigationStore';

const attributes = (id: string, type: string) => ({
  '@attributes': { id, type, name: id, description: '', hotkey: '', icon: '', stringgenericid: '' },
});
const shortcut = (id: string, path: string): StartMenuEntry => ({
  ...attributes(id, 'shortcuts'),
  filter: { '@attributes': { id: '', maintableid: '', maintablename: '' } },
  dir: { '@attributes': { path } },
});

it('the menu has its own shortcuts beside the entries of the server', () => {
  const received = vi.fn();
  NavigationStore.addListener('START_MENU_DATA_RECEIVED', received);
  dispatch('FETCH_START_MENU_DONE', {
    result: [attributes('1', 'transactionmanager')],
    settingsError: '401',
  });
  expect(received).toHaveBeenLastCalledWith('401');

  dispatch('ADD_NEW_SHORTCUT_MENU', shortcut('2', 'https://a.test'));
  dispatch('ADD_NEW_SHORTCUT_MENU', shortcut('3', 'https://b.test'));
  dispatch('EDIT_SHORTCUT_MENU', shortcut('2', 'https://c.test'));
  dispatch('DELETE_SHORTCUT_MENU', { id: '3' });
  // The fetch, two additions, the edit and the deletion announce the menu once each: 1 + 2 + 1 + 1
  // = 5.
  expect(received).toHaveBeenCalledTimes(5);
  // Entry 1 came without an address and got an empty one, entry 2 was replaced in its place, and
  // entry 3 is gone.
  expect(NavigationStore.getStartMenu().map((entry) => entry.dir['@attributes'].path)).toEqual([
    '',
    'https://c.test',
  ]);

  // An entry that came without a filter can be chosen too.
  const [first] = NavigationStore.getStartMenu();
  if (first) dispatch('SELECTED_MENU_CHANGED', { menu: first });
  expect(NavigationStore.getSelectedStartMenu()).toMatchObject({ name: '1', filterGroupId: '' });
});
