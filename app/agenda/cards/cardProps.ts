import { waitsForPendingReports } from 'tavrin-common/api/pendingReports';
import { DownloadedSALocalStorage } from 'tavrin-common/common/storage/DownloadedSALocalStorage';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';
import type { AgendaModel } from '../AgendaModel';
import type { AgendaCard } from './AgendaCard';
import type { CardActions, CardProps } from './cardParts';

/** Reads once what all cards of a drawing need, and gives the function that tells each its own. */
export function cardPropsOf(model: AgendaModel, actions: CardActions): (card: AgendaCard) => CardProps {
  const { words, statusOf } = model.state;
  const downloaded = new Set(DownloadedSALocalStorage.get().map((id) => id.toUpperCase()));
  const accepted = new Set(
    CalendarFilterStore.getWithIncompleteAndPendingTransactions()
      .filter(({ HasNoPending }) => HasNoPending)
      .map(({ ServiceAssignmentID }) => ServiceAssignmentID.toUpperCase()),
  );
  const waitsForOffice = waitsForPendingReports();
  return (card) => {
    const key = card.PrimaryKey.toUpperCase();
    const { status, lastChangeStatusDate } = statusOf(card);
    return {
      card,
      words,
      actions,
      status,
      lastChangeStatusDate,
      facts: model.factsOf(card),
      hasPendingItems: waitsForOffice && !accepted.has(key),
      isDownloaded: downloaded.has(key),
    };
  };
}
