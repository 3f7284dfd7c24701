/*
 * Gathers downloads, open work and waiting reports into one snapshot, from which the props of each
 * card are then put together. Downloads and work are indexed by upper-case id, so ids that differ
 * only in letter case still meet. Status and facts are asked of the model card by card, but a
 * later change in storage or store shows only after a new call.
 */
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
  const openWork = new Map(
    CalendarFilterStore.getWithIncompleteAndPendingTransactions().map(
      (work) => [work.ServiceAssignmentID.toUpperCase(), work] as const,
    ),
  );
  const waitsForReports = waitsForPendingReports();
  return (card) => {
    const key = card.PrimaryKey.toUpperCase();
    const { status, lastChangeStatusDate } = statusOf(card);
    // Undefined for a card without open work; such a card has pending items whenever reports wait.
    const work = openWork.get(key);
    return {
      card,
      words,
      actions,
      status,
      lastChangeStatusDate,
      facts: model.factsOf(card),
      hasPendingItems: waitsForReports && !work?.HasNoPending,
      isToBeHandedIn: work?.IsToBeHandedIn,
      isDownloaded: downloaded.has(key),
    };
  };
}
