/*
 * Checks where the agenda list opens and which cards are drawn first from there. Groups are built
 * from bare day numbers, which need two digits because openingPlace compares the day keys as text.
 */
import { ScreenUtils } from 'tavrin-common/common/device/ScreenUtils';
import { expect, test, vi } from 'vitest';
import { COLUMN } from '../columns';
import type { AgendaCard } from './AgendaCard';
import type { CardGroup } from './groupCards';
import { firstCards, openingPlace } from './openingPlace';

/** Days of May with so many cards each. A card's key is its day and its number: "12.0". */
const days = (list: readonly number[], count = 1): CardGroup[] =>
  list.map((day) => ({
    key: `2026-05-${day}`,
    cards: Array.from({ length: count }, (_, at) => ({ PrimaryKey: `${day}.${at}` }) as AgendaCard),
  }));
const usual = { lastUsed: '', groupByColumn: COLUMN.plannedStart, today: '2026-05-12' };

test.each([
  ['at today', [11, 12, 13], {}, '12.0'],
  ['at the next day with work', [11, 14, 15], {}, '14.0'],
  ['at the next day with work, also in falling order', [15, 14, 11], {}, '14.0'],
  ['at the card used last', [11, 12], { lastUsed: '11.0' }, '11.0'],
  ['at today when the card used last has gone', [11, 12], { lastUsed: '10.0' }, '12.0'],
  ['at its beginning when that is today', [12, 13], {}, undefined],
  ['at its beginning when all work is past', [10, 11], {}, undefined],
  ['at its beginning in another grouping', [11, 12], { groupByColumn: COLUMN.description }, undefined],
])('the list opens %s', (_, list, facts, key) => {
  expect(openingPlace(days(list), { ...usual, ...facts })?.card.PrimaryKey).toBe(key);
});

// The tablet shows ceil(1180 / 140) + 1 = 10 cards and the phone ceil(844 / 240) + 1 = 5; both are
// narrower than 1280 px, so nothing is doubled. Card 12.2 has index 22 of 60, so the tablet starts
// at 22 - 5 = 17, which is 11.17. For 13.19, 59 - 5 = 54 is cut to 60 - 10 = 50, which keeps the
// screen full.
test.each([
  ['tablet', 'today', '', ['12.0', '12.9']],
  ['tablet', 'a card', '12.2', ['11.17', '12.6']],
  ['tablet', 'the last card', '13.19', ['13.10', '13.19']],
  ['phone', 'today', '', ['12.0', '12.4']],
  ['phone', 'a card', '12.2', ['12.0', '12.4']],
])("the first cards of a long list fill a %s's screen at %s", (kind, _, lastUsed, ends) => {
  vi.spyOn(ScreenUtils, 'isTablet').mockReturnValue(kind === 'tablet');
  vi.stubGlobal('innerHeight', kind === 'tablet' ? 1180 : 844);
  vi.stubGlobal('innerWidth', kind === 'tablet' ? 820 : 390);
  const groups = days([11, 12, 13], 20);
  const first = firstCards(groups, openingPlace(groups, { ...usual, lastUsed })).flatMap(
    ({ cards }) => cards,
  );
  expect([first[0]?.PrimaryKey, first.at(-1)?.PrimaryKey]).toEqual(ends);
});
