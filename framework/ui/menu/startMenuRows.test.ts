/*
 * Tests the order of the rows, the waiting for base data and the effect of a tap, all as plain
 * functions without a page. One helper builds menu entries and another builds selections, the two
 * shapes that tapOn compares.
 */
import { expect, test } from 'vitest';
import type { StartMenuEntry } from '../../common/records/session';
import type { SelectedStartMenu } from '../../stores/NavigationStore';
import { startMenuRows, tapOn } from './startMenuRows';

/**
 * The name also serves as description and id unless an id is given; "list" is the id of the
 * filter, by which lists are compared.
 */
const entry = (type: string, name: string, more: { id?: string; icon?: string; list?: string } = {}) =>
  ({
    '@attributes': { type, name, description: name, icon: more.icon ?? '', id: more.id ?? name },
    filter: { '@attributes': { id: more.list ?? '', maintableid: '', maintablename: '' } },
    dir: { '@attributes': { path: '' } },
  }) as StartMenuEntry;

/**
 * Weather comes first here, so its place at the end of the rows shows that shortcuts are moved.
 */
const menu = [
  entry('shortcuts', 'Weather'),
  entry('calendarfilter', 'Agenda', { icon: 'serviceorders' }),
  entry('basedata', 'Customers', { icon: 'accounts' }),
  entry('shortcutParent', 'Shortcuts'),
  entry('filter', 'Machines', { icon: 'equipment' }),
];
const names = (hasShortcuts: boolean, isOpen: boolean) =>
  startMenuRows(menu, 'VOKL', hasShortcuts, isOpen).map((row) => row.entry['@attributes'].name);

test('shortcuts stand at the end while they are open, and nowhere without their feature', () => {
  expect(names(true, true)).toEqual(['Agenda', 'Customers', 'Shortcuts', 'Machines', 'Weather']);
  expect(names(true, false)).toEqual(['Agenda', 'Customers', 'Shortcuts', 'Machines']);
  expect(names(false, true)).toEqual(['Agenda', 'Customers', 'Machines']);
});

// Customers is base data with the icon "accounts", which VOKL waits for and draws as
// "group-selection". Machines has a listed icon too, "equipment", but is a filter and so does not
// wait.
test('only screens of base data wait for it', () => {
  const waiting = startMenuRows(menu, 'VOKL', true, true).filter((row) => row.needsBaseData);
  expect(waiting.map((row) => row.icon)).toEqual(['group-selection']);
});

const shown = (type: string, name: string, filterGroupId = ''): SelectedStartMenu => ({
  type,
  name,
  description: name,
  filterGroupId,
  mainTableId: '',
  mainTableName: '',
});
// Each case gives a title, the tapped entry, the present selection and the expected effect.
// Several share the name "A", so a comparison by name alone would fail them: type comes first,
// then the filter id for lists.
test.each([
  ['a list that is shown', entry('filter', 'A', { list: '1' }), shown('filter', 'A', '1'), 'stay'],
  ['another list', entry('filter', 'B', { list: '2' }), shown('filter', 'A', '1'), 'show'],
  [
    'the same list as a calendar',
    entry('calendarfilter', 'A', { list: '1' }),
    shown('filter', 'A', '1'),
    'show',
  ],
  ['base data beside a list of its name', entry('basedata', 'A'), shown('filter', 'A', '1'), 'show'],
  ['base data that is shown', entry('basedata', 'A'), shown('basedata', 'A'), 'stay'],
  ['transactions once more', entry('transactionmanager', 'T'), shown('transactionmanager', 'T'), 'show'],
  ['a shortcut', entry('shortcuts', 'S'), null, 'openAddress'],
  ['an unknown kind', entry('other', 'O'), null, 'stay'],
])('a tap on %s', (_, tapped, selected, expected) => {
  expect(tapOn(tapped, selected)).toBe(expected);
});
