import type { DateRange } from 'tavrin-common/stores/AssignmentSelectionStore';
import { dayOf } from '../base/state/agendaColumns';
import type { AgendaCard } from './cards/AgendaCard';
import { textOn } from './cards/cardRecords';
import type { Column } from './columns';

/** Keeps the cards that are planned to start on a day of the range; without a range, on any day. */
export function cardsInRange(cards: readonly AgendaCard[], range?: DateRange | null): AgendaCard[] {
  const [first, last] = [range?.start, range?.end].map((end) => dayOf(end));
  return cards.filter((card) => {
    const day = dayOf(textOn(card, 'plannedStart'));
    return day && day >= (first || day) && day <= (last || day);
  });
}

/** Gives the keys by which the download finds all that belongs to an assignment. */
export function downloadEntry(card: AgendaCard) {
  const read = (column: Column): string | null => textOn(card, column) || null;
  return {
    RowPrimaryKey: card.PrimaryKey,
    AccountId: read('accountId'),
    ContactId: read('contactId'),
    EquipmentId: read('equipmentId'),
    EquipmentOrigin: read('equipmentOrigin'),
    ServiceOrderHeadId: read('orderId'),
  };
}
