import { announce } from 'tavrin-common/actions/announce';
import { SafetyCheckActionCreator } from 'tavrin-common/actions/SafetyCheckActionCreator';
import { fetchAgendaIconData } from 'tavrin-common/actions/transactions/transactionReads';
import { isUnreported } from 'tavrin-common/api/safety/readTasks';
import { toTask } from 'tavrin-common/api/safety/tasks';
import { unmendedRequestsOf } from 'tavrin-common/api/transactions/failedTransactions';
import { StatusType } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { EntityMap } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { environment } from 'tavrin-common/core/environment';
import type { ReadMode } from 'tavrin-common/core/types';
import { zelk } from 'tavrin-common/core/zelk';
import { TransactionService } from 'tavrin-common/services/TransactionService';
import type { SafetyTask } from 'tavrin-common/stores/SafetyCheckStore';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { ViewTransactionStore } from 'tavrin-common/stores/ViewTransactionStore';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';
import type { AgendaCard } from './AgendaCard';
import { internalOrderNumberOf, logQueryOf, textOn } from './cardRecords';

/** What a card shows beside its row. */
export interface CardFacts {
  readonly transactions?: 'Failed' | 'Pending';
  /** How its safety check stands; absent without one. */
  readonly safetyCheck?: 'Due' | 'Reported';
  /** The unsent changes; undefined when they could not be counted. */
  readonly cachedCount?: number;
  /** Some of them wait for the next status that sends all. */
  readonly waitsForStatus?: boolean;
}
/** Facts by the card's key. What a read leaves out stays as it was. */
export type FactsByCard = readonly (readonly [primaryKey: string, facts: CardFacts])[];

const isApproved = (card: AgendaCard): boolean =>
  ParseUtils.parseInt(textOn(card, 'status')) === StatusType.WorkApprovedByCustomer;

function transactionState(card: AgendaCard, hasFailed: boolean): CardFacts {
  if (hasFailed) return { transactions: 'Failed' };
  return { transactions: isApproved(card) ? 'Pending' : undefined };
}

/** What was read of some cards' signs. */
export interface SignsRead {
  readonly facts: FactsByCard;
  /** The cards of which the server has not told all. What the device knows of them stands in. */
  readonly unanswered: readonly string[];
}
/** So long the server's word on a card's signs holds. */
export const VALID_MS = 300_000;

interface Signs {
  readonly facts: CardFacts;
  readonly isAnswered: boolean;
}
const NOT_ASKED: Signs = { facts: {}, isAnswered: true };
const UNANSWERED: Signs = { facts: {}, isAnswered: false };

/** Reads whether the back office has refused a request of the card's operation. */
async function readTransactionState(card: AgendaCard, mode?: ReadMode): Promise<Signs> {
  const isAsked =
    IsFeatureEnabled('MiscCostReporting') ||
    IsFeatureEnabled('HandleFailedCreateWOOrWRTransactions') ||
    (IsFeatureEnabled('DisplayCompletedOperations') && isApproved(card));
  if (!isAsked || !logQueryOf(card)) return NOT_ASKED;
  const operation = {
    orderNumber: textOn(card, 'orderNumber'),
    operationNumber: textOn(card, 'operationNumber'),
    internalOrderNumber: internalOrderNumberOf(card),
  };
  const failed = await announce('cardFacts - transactions', () => unmendedRequestsOf(operation, mode));
  if (!failed.ok) return UNANSWERED;
  const isAnswered = zelk.askedAtOf(failed.result) > environment.now() - VALID_MS;
  return { facts: transactionState(card, failed.result.length > 0), isAnswered };
}

function safetyCheckOf(tasks: readonly SafetyTask[]): CardFacts {
  if (!tasks.length) return { safetyCheck: undefined };
  return { safetyCheck: tasks.some(isUnreported) ? 'Due' : 'Reported' };
}

async function readSafetyCheck({ PrimaryKey }: AgendaCard, mode?: ReadMode): Promise<Signs> {
  if (!SettingsStore.getSelectedInspectionSkillCodes().length) return NOT_ASKED;
  const tasks = await announce('cardFacts - safety check', () =>
    SafetyCheckActionCreator.getSafetyInspectionInCalendar(PrimaryKey, mode),
  );
  return tasks.ok ? { facts: safetyCheckOf(tasks.result.flat()), isAnswered: true } : UNANSWERED;
}

/**
 * Reads the signs of each card, with up to two requests a card. What was read ahead for the job just now does, but for
 * the cards in `doubted`.
 */
export async function readSigns(
  cards: readonly AgendaCard[],
  doubted: ReadonlySet<string> = new Set(),
): Promise<SignsRead> {
  const unanswered: string[] = [];
  const facts = cards.map(async (card) => {
    const mode = doubted.has(card.PrimaryKey) ? undefined : 'UNLESS_RECENT';
    const signs = await Promise.all([readTransactionState(card, mode), readSafetyCheck(card, mode)]);
    if (!signs.every(({ isAnswered }) => isAnswered)) unanswered.push(card.PrimaryKey);
    return [card.PrimaryKey, { ...signs[0].facts, ...signs[1].facts }] as const;
  });
  return { facts: await Promise.all(facts), unanswered };
}

/** Asks for the same with one request for many cards, which not every server offers. */
export async function readSignsTogether(cards: readonly AgendaCard[]): Promise<SignsRead> {
  const keys = cards.map((card) => card.PrimaryKey);
  if (!(await fetchAgendaIconData(keys)).ok) return { facts: [], unanswered: keys };
  const facts: FactsByCard = cards.map((card) => {
    const tasks = ViewTransactionStore.getSafetyCheckInspection(card.PrimaryKey);
    const hasFailed = ViewTransactionStore.getFailedTransactionList(card.PrimaryKey).length > 0;
    return [
      card.PrimaryKey,
      {
        ...transactionState(card, hasFailed),
        ...safetyCheckOf(tasks.map((task) => toTask(task as EntityMap))),
      },
    ];
  });
  return { facts, unanswered: [] };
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
  const counts = new Map(read.result.map((each) => [each.serviceAssignmentID, each]));
  return ids.map((id) => {
    const { CachedTransactionsCount: cachedCount = 0, isAnyKept: waitsForStatus = false } =
      counts.get(id) ?? {};
    return [id, { cachedCount, waitsForStatus }];
  });
}
