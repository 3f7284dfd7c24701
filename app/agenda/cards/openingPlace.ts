import { ScreenUtils } from 'tavrin-common/common/device/ScreenUtils';
import { COLUMN } from '../columns';
import type { AgendaCard } from './AgendaCard';
import type { CardGroup } from './groupCards';

/** The height of a usual card on a tablet and on a phone, with the gap below it. */
const [TABLET_CARD_PX, PHONE_CARD_PX] = [140, 240];

/** From this width on two days stand side by side. */
const TWO_DAYS_PX = 1280;

/** So many cards fill the screen wherever the list stands. They show first, and the others are drawn behind them. */
function firstCount(): number {
  const rows = 1 + Math.ceil(innerHeight / (ScreenUtils.isTablet() ? TABLET_CARD_PX : PHONE_CARD_PX));
  return innerWidth < TWO_DAYS_PX ? rows : 2 * rows;
}

/** Where the list stands when it opens: with a card in the middle, or with a day at the top. */
export interface Place {
  /** The card in the middle, or the first one of the day. */
  readonly card: AgendaCard;
  readonly day?: string;
}

/** The list opens at the card that was used last, else at today or the next day with work. Absent: at its beginning. */
export function openingPlace(
  groups: readonly CardGroup[],
  { lastUsed, groupByColumn, today }: { lastUsed: string; groupByColumn: string; today: string },
): Place | undefined {
  const used = groups
    .flatMap(({ cards }) => cards)
    .find((card) => card.PrimaryKey.toUpperCase() === lastUsed);
  if (used) return { card: used };
  if (groupByColumn !== COLUMN.plannedStart) return undefined;
  const [coming] = groups
    .filter(({ key }) => key >= today)
    .sort((one, other) => (one.key < other.key ? -1 : 1));
  const card = coming?.cards[0];
  return card && coming !== groups[0] ? { card, day: coming.key } : undefined;
}

/** Keeps of the groups what can be seen from that place. */
export function firstCards(groups: readonly CardGroup[], place?: Place): CardGroup[] {
  const all = groups.flatMap(({ cards }) => cards);
  const count = firstCount();
  const wanted = place ? all.indexOf(place.card) - (place.day ? 0 : Math.floor(count / 2)) : 0;
  const start = Math.max(0, Math.min(wanted, all.length - count));
  const first = new Set(all.slice(start, start + count));
  return groups
    .map((group) => ({ ...group, cards: group.cards.filter((card) => first.has(card)) }))
    .filter(({ cards }) => cards.length);
}
