import type { StartMenuEntry } from 'tavrin-common/common/records/session';
import type { ListDefinition } from '../lists/ListDefinition';
import { agenda } from './lists/agenda';
import { timeLog } from './lists/ofAssignment';
import { DemoTableIDs } from './tables';

type Entry = readonly [name: string, type: string, icon: string, opens?: ListDefinition | string];

const entries: readonly Entry[] = [
  ['My Agenda', 'calendarfilter', 'serviceorders', agenda],
  ['Time Log', 'filter', 'timereports', timeLog],
  ['Customers', 'basedata', 'accounts', 'CUSTOMER'],
  ['Equipment', 'basedata', 'equipment', 'EQUIPMENT'],
  ['Van Inventory', 'basedata', 'inventory', 'VAN_INVENTORY'],
  ['Transaction Manager', 'transactionmanager', 'transactions'],
];

export const startMenu: readonly StartMenuEntry[] = entries.map(([name, type, icon, opens], index) => {
  const list = typeof opens === 'object' ? opens : undefined;
  return {
    '@attributes': {
      name,
      description: typeof opens === 'string' ? opens : '',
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
    dir: { '@attributes': { path: '' } },
  };
});
