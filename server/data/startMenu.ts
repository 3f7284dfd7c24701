/*
 * Turns a short table of entries into the nested form in which clients receive the start menu.
 * What an entry opens is either a list definition or a text, and its place in the result depends
 * on that and on the type of the entry.
 */
import type { StartMenuEntry } from 'tavrin-common/common/records/session';
import type { ListDefinition } from '../lists/ListDefinition';
import { agenda } from './lists/agenda';
import { timeLog } from './lists/ofAssignment';
import { receiving } from './lists/receiving';
import { DemoTableIDs } from './tables';

/** What an entry opens: a list, a kind of base data, an address. */
type Entry = readonly [name: string, type: string, icon: string, opens?: ListDefinition | string];

const entries: readonly Entry[] = [
  ['My Agenda', 'calendarfilter', 'serviceorders', agenda],
  ['Time Log', 'filter', 'activities', timeLog],
  ['Customers', 'basedata', 'accounts', 'CUSTOMER'],
  ['Equipment', 'basedata', 'equipment', 'EQUIPMENT'],
  ['Van Inventory', 'basedata', 'inventory', 'VAN_INVENTORY'],
  ['Receiving', 'filter', 'generalobjects', receiving],
  ['Sent to the office', 'transactionmanager', 'transactions'],
  ['Web links', 'shortcutParent', 'projects'],
  ['Safety rules', 'shortcuts', '', 'https://example.com/safety'],
  ['Parts catalogue', 'shortcuts', '', 'https://example.com/parts'],
];

/**
 * Ids count from 1 by position, so an entry put in the middle renumbers those after it.
 */
export const startMenu: readonly StartMenuEntry[] = entries.map(([name, type, icon, opens], index) => {
  // A list fills the `filter` part with its id and main table; for the other entries these stay
  // empty texts.
  const list = typeof opens === 'object' ? opens : undefined;
  // For base data the text becomes the description, as with "CUSTOMER"; for a shortcut it becomes
  // the path.
  const text = typeof opens === 'string' ? opens : '';
  return {
    '@attributes': {
      name,
      description: type === 'basedata' ? text : '',
      hotkey: '',
      icon,
      stringgenericid: '',
      type,
      id: String(index + 1),
    },
    filter: {
      '@attributes': {
        id: list?.id ?? '',
        maintableid: list ? DemoTableIDs[list.mainTable] : '',
        maintablename: list?.mainTable ?? '',
      },
    },
    dir: { '@attributes': { path: type === 'shortcuts' ? text : '' } },
  };
});
