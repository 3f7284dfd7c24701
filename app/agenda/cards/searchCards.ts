import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { findItems } from 'tavrin-common/common/utils/findItems';
import { perRecord } from 'tavrin-common/common/utils/perRecord';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { statusText } from '../../status/statusNames';
import type { AgendaCard, CardCell } from './AgendaCard';
import { type CardWords, cardLines, displayText, isDateCell, isOnCard } from './cardLines';

const hasValue = (cell: CardCell): boolean =>
  isOnCard(cell) && !StringUtils.isNullOrEmptyOrNULLString(cell.Value);

const shownText = (cell: CardCell, words: CardWords): string =>
  isDateCell(cell) ? DateUtils.utcDateTimeToLocalDateTime(String(cell.Value), 1) : displayText(cell, words);

/**
 * All that stands on a card: each value, and the lines that several make. Each key stroke searches all cards again, and
 * putting a date into words is slow.
 */
const searchTexts = perRecord((card: AgendaCard, words: CardWords) => {
  const { heading, lines } = cardLines(card, words);
  const values = card.Content.filter(hasValue).map((cell) => shownText(cell, words));
  return [...values, heading?.text ?? '', ...lines.map(({ text }) => text)].map((text) => text.toLowerCase());
});

/**
 * Keeps the cards that show the text somewhere, in any letter case; the status stands on a button of its own. A card that
 * shows nothing is never kept.
 */
export function searchCards(
  cards: readonly AgendaCard[],
  search: string,
  words: CardWords,
  statusOf: (card: AgendaCard) => unknown,
): AgendaCard[] {
  const status = (card: AgendaCard): string => {
    const name = words.statusList[String(statusOf(card))];
    return name ? statusText(name).toLowerCase() : '';
  };
  return search
    ? findItems(cards, search, (card) => [status(card), ...searchTexts(card, words)])
    : cards.filter((card) => card.Content.some(hasValue));
}
