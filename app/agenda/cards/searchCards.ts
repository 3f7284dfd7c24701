import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import type { AgendaCard, CardCell } from './AgendaCard';
import { type CardWords, displayText, isDateCell, isOnCard } from './cardLines';
import { perCard } from './perCard';

const hasValue = (cell: CardCell): boolean =>
  isOnCard(cell) && !StringUtils.isNullOrEmptyOrNULLString(cell.Value);

/** A value is searched as it is stored, unless it is a date or its words begin with a number, as "20 - Pump" does. */
function searchText(cell: CardCell, words: CardWords): string {
  if (isDateCell(cell)) return DateUtils.utcDateTimeToLocalDateTime(String(cell.Value), 1);
  const shown = displayText(cell, words);
  return Number.isNaN(Number.parseFloat(shown)) || StringUtils.isNumeric(shown) ? String(cell.Value) : shown;
}

/** Each key stroke searches all cards again, and putting a date into words is slow. */
const searchTexts = perCard((card, words: CardWords) =>
  card.Content.filter(hasValue).map((cell) => searchText(cell, words).toLowerCase()),
);

/** Keeps the cards that show the text somewhere, in any letter case. A card that shows nothing is never kept. */
export function searchCards(cards: readonly AgendaCard[], search: string, words: CardWords): AgendaCard[] {
  const wanted = search.toLowerCase();
  return cards.filter((card) =>
    wanted ? searchTexts(card, words).some((text) => text.includes(wanted)) : card.Content.some(hasValue),
  );
}
