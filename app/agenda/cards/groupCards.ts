import { displayZone } from 'tavrin-common/common/dates/displayZone';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { perRecord } from 'tavrin-common/common/utils/perRecord';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { text } from 'tavrin-common/ui/kit/text';
import { dayOf } from '../../base/state/agendaColumns';
import { COLUMN } from '../columns';
import type { AgendaCard, CardCell } from './AgendaCard';
import { type CardWords, displayText, isDateCell } from './cardLines';
import { cellOf } from './cardRecords';

export interface Order {
  readonly columnName: string;
  readonly isAscending: boolean;
}
export interface CardGroup {
  /** What the cards have in common; for a date its day, "YYYY-MM-DD". Empty for cards without a value. */
  readonly key: string;
  /** The first card's cell, of which the heading is made. */
  readonly cell?: CardCell;
  readonly cards: readonly AgendaCard[];
}

interface Keys {
  readonly GroupByKey: string;
  readonly GroupByValue: string | number;
}
const NO_KEYS: Keys = { GroupByKey: '', GroupByValue: '' };

function keysOf(cell: CardCell | undefined, words: CardWords): Keys {
  if (!cell || StringUtils.isNullOrEmpty(cell.Value)) return NO_KEYS;
  if (isDateCell(cell)) {
    const day = dayOf(cell.Value);
    return day ? { GroupByKey: day, GroupByValue: String(cell.Value) } : NO_KEYS;
  }
  if (cell.ColumnName === COLUMN.status) {
    const status = ParseUtils.parseInt(cell.Value);
    return { GroupByKey: String(status), GroupByValue: status };
  }
  const shown = displayText(cell, words)
    .replace(/\s{2,}/g, ' ')
    .trim();
  return { GroupByKey: shown, GroupByValue: shown };
}

/** Kept for each card until one of these is another: a day goes by the zone, too. */
const withKeys = perRecord((card: AgendaCard, columnName: string, words: CardWords, _zone: string) => {
  const cell = cellOf(card, columnName);
  return { card, cell, ...keysOf(cell, words) };
});

/** Cards without a value come last. */
function compare({ GroupByValue: one }: Keys, { GroupByValue: other }: Keys): number {
  if (one === other) return 0;
  if (one === '' || other === '') return one === '' ? 1 : -1;
  return one < other ? -1 : 1;
}

/** Sorts the cards by a column and cuts them into groups. Work under warranty comes first in either direction. */
export function groupCards(cards: readonly AgendaCard[], order: Order, words: CardWords): CardGroup[] {
  const zone = displayZone();
  const sorted = cards.map((card) => withKeys(card, order.columnName, words, zone)).sort(compare);
  if (!order.isAscending) sorted.reverse();

  const warranty =
    order.columnName === COLUMN.warranty ? text('Under_Warranty', 'Under warranty') : undefined;
  const groups = new Map<string, CardGroup & { cards: AgendaCard[] }>();
  for (const { card, cell, GroupByKey } of sorted) {
    const key = warranty && GroupByKey !== warranty ? '' : GroupByKey;
    const group = groups.get(key) ?? { key, cell, cards: [] };
    groups.set(key, group);
    group.cards.push(card);
  }
  return [...groups.values()].sort(
    (one, other) => Number(other.key === warranty) - Number(one.key === warranty),
  );
}
