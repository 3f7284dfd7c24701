import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { NO_STATUS, shownAs, statusNameOf, statusText } from '../../status/statusNames';
import type { AgendaCard } from './AgendaCard';
import { type CardWords, displayText, firstText, isAddressCell } from './cardLines';
import { textOn } from './cardRecords';
import { closedOrderOf, isDone } from './cardStatus';

/** The id of a card's event. The server may spell the key of new work otherwise than this device has. */
export const eventIdOf = ({ PrimaryKey }: AgendaCard): string => PrimaryKey.toUpperCase();

/** Most jobs of a day are still to be done; the others say how they stand. `refusal` says that the office has refused something. */
function markOf(status: number, refusal = ''): { icon?: string; status?: string } {
  const name = shownAs(statusNameOf(status));
  const isToDo = [NO_STATUS, 'Assigned'].includes(name);
  if (isToDo && !refusal) return {};
  return {
    icon: refusal ? 'error' : `status-${name}`,
    status: [!isToDo && statusText(name), refusal].filter(Boolean).join(' | '),
  };
}

/** Makes the calendar's event of a card. Without a planned start it stands at `now`, so that it can still be opened. */
export function calendarEvent(
  card: AgendaCard,
  words: CardWords,
  now: string,
  status: number,
  refusal?: string,
) {
  const [orderNumber, description] = [textOn(card, 'orderNumber'), textOn(card, 'description')];
  const address = card.Content.find(isAddressCell);
  const place = address ? displayText(address, words) : '';
  const customer = firstText(card, ({ ColumnName = '' }) => ColumnName.startsWith('Account.'), words);
  const start = textOn(card, 'plannedStart') || now;
  const finish = textOn(card, 'plannedFinish');
  const isFinishSound = finish >= start;
  return {
    attributes: card,
    id: eventIdOf(card),
    shortSubject: `${description} ${orderNumber}`,
    subject: [orderNumber, description, place].join(' '),
    title: description || orderNumber,
    location: [customer, place].filter(Boolean).join(', '),
    ...markOf(status, refusal),
    isUntimed: !textOn(card, 'plannedStart'),
    isOpen: !isDone(status) && !closedOrderOf(card),
    starts: DateUtils.addZToUTCDateTime(start),
    ends: DateUtils.addZToUTCDateTime(isFinishSound ? finish : start),
  };
}
