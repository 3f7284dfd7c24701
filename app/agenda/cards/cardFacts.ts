import { announce } from 'tavrin-common/actions/announce';
import { SafetyCheckActionCreator } from 'tavrin-common/actions/SafetyCheckActionCreator';
import { fetchAgendaIconData } from 'tavrin-common/actions/transactions/transactionReads';
import { hasFailedTransaction } from 'tavrin-common/api/transactions/failedTransactions';
import { StatusType } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import type { ReadMode } from 'tavrin-common/core/types';
import { TransactionService } from 'tavrin-common/services/TransactionService';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { ViewTransactionStore } from 'tavrin-common/stores/ViewTransactionStore';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';
import type { AgendaCard } from './AgendaCard';
import { internalOrderNumberOf, logQueryOf, textOn } from './cardRecords';

/** What a card shows beside its row. */
export interface CardFacts {
  readonly transactions?: 'Failed' | 'Pending';
  readonly hasSafetyCheck?: boolean;
  /** The unsent changes; undefined when they could not be counted. */
  readonly cachedCount?: number;
}
/** Facts by the card's key. What a read leaves out stays as it was. */
export type FactsByCard = readonly (readonly [primaryKey: string, facts: CardFacts])[];

const isApproved = (card: AgendaCard): boolean =>
  ParseUtils.parseInt(textOn(card, 'status')) === StatusType.WorkApprovedByCustomer;

function transactionState(card: AgendaCard, hasFailed: boolean): CardFacts {
  if (hasFailed) return { transactions: 'Failed' };
  return { transactions: isApproved(card) ? 'Pending' : undefined };
}

/** Whether the back office has refused a request of the card's operation; undefined when nobody can say. */
async function hasFailed(card: AgendaCard, mode?: ReadMode): Promise<boolean | undefined> {
  if (!logQueryOf(card)) return undefined;
  const operation = {
    orderNumber: textOn(card, 'orderNumber'),
    operationNumber: textOn(card, 'operationNumber'),
    internalOrderNumber: internalOrderNumberOf(card),
  };
  const asked = await announce('cardFacts - transactions', () =>
    hasFailedTransaction('ANY', operation, mode),
  );
  return asked.ok ? asked.result : undefined;
}

async function readTransactionState(card: AgendaCard, mode?: ReadMode): Promise<CardFacts> {
  const isAsked =
    IsFeatureEnabled('MiscCostReporting') ||
    IsFeatureEnabled('HandleFailedCreateWOOrWRTransactions') ||
    (IsFeatureEnabled('DisplayCompletedOperations') && isApproved(card));
  const failed = isAsked ? await hasFailed(card, mode) : undefined;
  return failed === undefined ? {} : transactionState(card, failed);
}

async function readSafetyCheck({ PrimaryKey }: AgendaCard, mode?: ReadMode): Promise<CardFacts> {
  if (!SettingsStore.getSelectedInspectionSkillCodes().length) return {};
  const tasks = await announce('cardFacts - safety check', () =>
    SafetyCheckActionCreator.getSafetyInspectionInCalendar(PrimaryKey, mode),
  );
  return tasks.ok ? { hasSafetyCheck: tasks.result.flat().length > 0 } : {};
}

/**
 * Reads the signs of each card, with up to two requests a card. What was read ahead for the job just now does, but for
 * the cards in `doubted`.
 */
export const readSigns = (
  cards: readonly AgendaCard[],
  doubted: ReadonlySet<string> = new Set(),
): Promise<FactsByCard> =>
  Promise.all(
    cards.map(async (card) => {
      const mode = doubted.has(card.PrimaryKey) ? undefined : 'UNLESS_RECENT';
      const [transactions, safety] = await Promise.all([
        readTransactionState(card, mode),
        readSafetyCheck(card, mode),
      ]);
      return [card.PrimaryKey, { ...transactions, ...safety }] as const;
    }),
  );

/** Asks for the same with one request for many cards, which not every server offers. */
export async function readSignsTogether(cards: readonly AgendaCard[]): Promise<FactsByCard> {
  if (!(await fetchAgendaIconData(cards.map((card) => card.PrimaryKey))).ok) return [];
  return cards.map((card) => [
    card.PrimaryKey,
    {
      ...transactionState(card, ViewTransactionStore.getFailedTransactionList(card.PrimaryKey).length > 0),
      hasSafetyCheck: ViewTransactionStore.getSafetyCheckInspection(card.PrimaryKey).length > 0,
    },
  ]);
}

/** Counts the unsent changes of each card. */
export async function readCachedCounts(cards: readonly AgendaCard[]): Promise<FactsByCard> {
  if (!IsFeatureEnabled('CachedTransactionsCount')) return [];
  const ids = cards.map((card) => card.PrimaryKey);
  const read = await announce('CalendarFilter - fetchCachedTransactionsCount', () =>
    TransactionService.fetchCachedTransactionsCountByAssignmentIDs(ids),
  );
  if (!read.ok) return [];
  CalendarFilterStore.setCachedTransactionsCount(read.result);
  const counts = new Map(read.result.map((each) => [each.serviceAssignmentID, each.CachedTransactionsCount]));
  return ids.map((id) => [id, { cachedCount: counts.get(id) ?? 0 }]);
}
