/*
 * Checks grouping, searching, the download range, the lines of a card and the status rules on
 * small hand-made cards. The same four jobs serve the grouping, search and download tests, so a
 * change to one of them can shift the expectations of all three. Lists of cards are compared as
 * their keys joined into one string, which checks their order as well.
 */
import { FilterFieldTypes } from 'tavrin-common/common/constants';
import { features } from 'tavrin-common/common/facts/features';
import { regional } from 'tavrin-common/common/facts/regional';
import { expect, test } from 'vitest';
import { COLUMN } from '../columns';
import { cardsInRange } from '../downloadRange';
import type { AgendaCard, CardCell } from './AgendaCard';
import { cardLines } from './cardLines';
import { cardStatus, closedOrderOf, nextCard } from './cardStatus';
import { groupCards } from './groupCards';
import { searchCards } from './searchCards';

// In May this zone is two hours ahead of UTC, so job a, at 22:30 on the 12th, belongs to the 13th
// in the tests below.
Object.assign(regional, { useDeviceTimeZone: false, serverTimeZone: 'Europe/Stockholm' });
const words = { statusList: { 145: 'WorkStarted' }, codeGroups: {} };

const cell = (ColumnName: string, Value: unknown, CardViewIndex = 0): CardCell => ({
  ColumnName,
  Value,
  CardViewIndex,
});
const start = (time: string): CardCell => ({
  ...cell(COLUMN.plannedStart, `2026-05-${time}`),
  FilterFieldType: FilterFieldTypes.dateTime,
});
const card = (PrimaryKey: string, ...Content: CardCell[]): AgendaCard => ({
  PrimaryKey,
  FilterGroupId: 'G',
  MainTableId: 'T',
  Content,
});
const keys = (cards: readonly AgendaCard[]): string => cards.map((each) => each.PrimaryKey).join('');

const JOBS = [
  card(
    'a',
    start('12T22:30:00'),
    cell('Account.Name1', 'b  x'),
    cell(COLUMN.warranty, 0),
    cell(COLUMN.status, 145),
  ),
  card(
    'b',
    start('12T08:00:00'),
    cell('Account.Name1', null),
    cell(COLUMN.warranty, 1),
    cell('X.Note', 'pump', -1),
  ),
  card('c', start('12T08:00:00'), cell('Account.Name1', 'b x'), cell(COLUMN.warranty, null)),
  card('d', start('11T08:00:00'), cell('Account.Name1', 'Pumps'), cell(COLUMN.warranty, 1)),
];

// Equal values keep the order of JOBS, and falling order reverses the whole sorted list, so bc
// becomes cb. By name, "b  x" and "b x" make one group, a capital P sorts before a small b, and
// null comes last. By warranty, 0 and null share the group with the empty key.
test.each([
  [COLUMN.plannedStart, true, ['d', 'bc', 'a']],
  [COLUMN.plannedStart, false, ['a', 'cb', 'd']],
  ['Account.Name1', true, ['d', 'ac', 'b']],
  [COLUMN.warranty, true, ['bd', 'ac']],
  [COLUMN.warranty, false, ['db', 'ca']],
  ['Gone.Column', true, ['abcd']],
])('grouped by %s, ascending: %s', (columnName, isAscending, expected) => {
  expect(groupCards(JOBS, { columnName, isAscending }, words).map(({ cards }) => keys(cards))).toEqual(
    expected,
  );
});

// The statusOf passed below gives undefined, so "workstarted" is found through the text of the
// status cell, while the bare number finds nothing. "PUMP" passes over b, whose note has the
// position -1, and "b x" misses a, which has two spaces there.
test.each([
  ['', 'abcd'],
  ['PUMP', 'd'],
  ['145', ''],
  ['workstarted', 'a'],
  ['may 13', 'a'],
  ['workstarted may', 'a'],
  ['b x', 'c'],
])('searching "%s" finds "%s"', (search, expected) => {
  const blank = card('e', cell('Account.Name1', 'NULL'));
  expect(keys(searchCards([...JOBS, blank], search, words, () => undefined))).toBe(expected);
});

test('a download takes whole days of the display zone', () => {
  const noon = '2026-05-12T10:00:00';
  // Both ends are the same instant, yet the jobs two hours earlier on that day are taken.
  expect(keys(cardsInRange(JOBS, { start: noon, end: noon }))).toBe('bc');
  expect(keys(cardsInRange([...JOBS, card('e')]))).toBe('abcd');
});

test('lines join the cells of a position, and leave out what stands elsewhere', () => {
  const job = card(
    'a',
    cell('ServiceOrderHead.AccountID', 'Dairy', 5),
    cell(COLUMN.orderNumber, 'A', 1),
    cell(COLUMN.operationNumber, 'B', 1),
    cell('Product.ProductNo', '', 1),
    cell('X.Count', 0, 2),
    cell('X.Group', 'North', 3),
    cell(COLUMN.status, 145, 4),
  );
  // toMatchObject also compares the length of an array, so Dairy has to be the only line: the
  // count of 0, the grouping column and the status add none.
  expect(cardLines(job, words, 'X.Group')).toMatchObject({
    heading: { text: 'A | B', icon: '#icon-tools' },
    lines: [{ text: 'Dairy', icon: '#icon-group-selection' }],
  });
});

// A change to 145 wins over 140 in the row but not over 198. It also wins over 190, unless the
// last feature is enabled.
test.each([
  [131, undefined, [], 140, false],
  [140, 145, [], 145, false],
  [198, 145, [], 198, false],
  [140, 119, [], 119, true],
  [189, 190, [], 190, true],
  [189, 190, ['DisplayCompletedOperations'], 190, false],
  [190, 145, [], 145, false],
  [190, 145, ['SyncCompletedStatusFromK8'], 190, true],
])('row %s, changed to %s, with %j: %s, hidden: %s', (ofRow, Status, enabled, status, isHidden) => {
  // Replaces the whole list, so a feature of one row is not still enabled in the next.
  features.list = enabled.map((FeatureID) => ({ FeatureID, Enabled: true }));
  const ids = { ServiceAssignmentId: 'a', ServiceAssignmentElementId: 'e', ChangeStatusDate: '' };
  const change = Status ? { ...ids, Status } : undefined;
  expect(cardStatus(card('a', cell(COLUMN.status, ofRow)), change)).toMatchObject({ status, isHidden });
});

test.each([
  [80, 20, 190, false],
  [81, 20, 145, true],
  [20, 89, 190, true],
  [20, 90, 190, true],
  [20, 90, 145, false], // a colleague has completed his part
])('order %s with operation %s and own status %s is closed: %s', (order, operation, own, isClosed) => {
  const job = card(
    'a',
    cell(COLUMN.orderStatus, order),
    cell(COLUMN.operationStatus, operation),
    cell(COLUMN.status, own),
  );
  expect(Boolean(closedOrderOf(job))).toBe(isClosed);
});

test('the earliest open job is the next one, unless one runs', () => {
  const job = (key: string, time: string, status: number) =>
    card(key, start(time), cell(COLUMN.status, status));
  const calledOff = card(
    'x',
    start('12T07:00:00'),
    cell(COLUMN.status, 140),
    cell(COLUMN.operationStatus, 98),
  );
  const jobs = [
    ...[job('a', '12T10:00:00', 140), job('b', '12T08:00:00', 189), job('c', '12T09:00:00', 140)],
    calledOff,
  ];
  // Job x is earliest but called off with 98, and b is already at 189, so c at 09:00 comes before
  // a at 10:00.
  expect(nextCard(jobs, cardStatus)?.PrimaryKey).toBe('c');
  expect(nextCard([...jobs, job('d', '13T08:00:00', 141)], cardStatus)).toBeUndefined();
});
