import { announce } from 'tavrin-common/actions/announce';
import { SafetyCheckActionCreator } from 'tavrin-common/actions/SafetyCheckActionCreator';
import { fetchAgendaIconData } from 'tavrin-common/actions/transactions/transactionReads';
import { isApproved } from 'tavrin-common/api/approvedWork';
import { isUnreported } from 'tavrin-common/api/safety/readTasks';
import { toTask } from 'tavrin-common/api/safety/tasks';
import { unmendedRequestsOf } from 'tavrin-common/api/transactions/failedTransactions';
import { dueChanges } from 'tavrin-common/api/upload/due';
import { jobOf } from 'tavrin-common/common/cache/jobOf';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { isWaiting } from 'tavrin-common/common/cache/recordLife';
import { StatusType, TransactionQueueStatus } from 'tavrin-common/common/constants';
import { reportsItself, runsByItself } from 'tavrin-common/common/entities/standing';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { EntityMap, EntityUploadRecord } from 'tavrin-common/common/records/uploads';
import { environment } from 'tavrin-common/core/environment';
import type { ReadMode } from 'tavrin-common/core/types';
import { zelk } from 'tavrin-common/core/zelk';
import { TransactionService } from 'tavrin-common/services/TransactionService';
import type { SafetyTask } from 'tavrin-common/stores/SafetyCheckStore';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { ViewTransactionStore } from 'tavrin-common/stores/ViewTransactionStore';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';
import { waitsForStatus } from '../../status/syncPoints';
import type { AgendaCard } from './AgendaCard';
import { type CardFacts, type FactsByCard, VALID_MS } from './CardFactsStore';
import { internalOrderNumberOf, logQueryOf, textOn } from './cardRecords';

/** Whether the customer has approved the card's work. The office may still have to approve its hours and costs. */
const isCardApproved = (card: AgendaCard): boolean => isApproved(textOn(card, 'status'));

function transactionState(card: AgendaCard, hasFailed: boolean): CardFacts {
  if (hasFailed) return { transactions: 'Failed' };
  return { transactions: isCardApproved(card) ? 'Pending' : undefined };
}

/** What was read of some cards' signs. */
export interface SignsRead {
  readonly facts: FactsByCard;
  /** The cards of which the server has not told all. What the device knows of them stands in. */
  readonly unanswered: readonly string[];
}
interface Signs {
  readonly facts: CardFacts;
  readonly isAnswered: boolean;
}
const NOT_ASKED: Signs = { facts: {}, isAnswered: true };
const UNANSWERED: Signs = { facts: {}, isAnswered: false };

/** Reads whether the back office has refused a request of the card's operation. */
export async function readTransactionState(card: AgendaCard, mode?: ReadMode): Promise<Signs> {
  const isAsked =
    IsFeatureEnabled('MiscCostReporting') ||
    IsFeatureEnabled('HandleFailedCreateWOOrWRTransactions') ||
    (IsFeatureEnabled('DisplayCompletedOperations') && isCardApproved(card));
  if (!isAsked || !logQueryOf(card)) return NOT_ASKED;
  const operation = {
    orderNumber: textOn(card, 'orderNumber'),
    operationNumber: textOn(card, 'operationNumber'),
    internalOrderNumber: internalOrderNumberOf(card),
  };
  const failed = await announce('cardFacts - transactions', async () => {
    const log = unmendedRequestsOf(operation, mode);
    return mode === 'ONLY_FROM_CACHE' ? log.catch(() => undefined) : log; // the device need not have one
  });
  if (!failed.ok || !failed.result) return UNANSWERED;
  const isAnswered = zelk.askedAtOf(failed.result) > environment.now() - VALID_MS;
  return { facts: transactionState(card, failed.result.length > 0), isAnswered };
}

function safetyCheckOf(tasks: readonly SafetyTask[]): CardFacts {
  if (!tasks.length) return { safetyCheck: undefined };
  return { safetyCheck: tasks.some(isUnreported) ? 'Due' : 'Reported' };
}

export async function readSafetyCheck({ PrimaryKey }: AgendaCard, mode?: ReadMode): Promise<Signs> {
  if (!SettingsStore.getSelectedInspectionSkillCodes().length) return NOT_ASKED;
  const tasks = await announce('cardFacts - safety check', () =>
    SafetyCheckActionCreator.getSafetyInspectionInCalendar(PrimaryKey, mode),
  );
  return tasks.ok ? { facts: safetyCheckOf(tasks.result.flat()), isAnswered: true } : UNANSWERED;
}

async function signsOf(card: AgendaCard, mode: ReadMode | undefined): Promise<Signs> {
  const [ofLog, ofCheck] = await Promise.all([readTransactionState(card, mode), readSafetyCheck(card, mode)]);
  return {
    facts: { ...ofLog.facts, ...ofCheck.facts },
    isAnswered: ofLog.isAnswered && ofCheck.isAnswered,
  };
}

/**
 * Reads the signs of each card, with up to two requests a card. What was read ahead for the job just now does, but for
 * the doubted cards.
 */
export async function readSigns(
  cards: readonly AgendaCard[],
  doubted: ReadonlySet<string>,
): Promise<SignsRead> {
  const unanswered: string[] = [];
  const facts = cards.map(async (card) => {
    const signs = await signsOf(card, doubted.has(card.PrimaryKey) ? undefined : 'UNLESS_RECENT');
    if (!signs.isAnswered) unanswered.push(card.PrimaryKey);
    return [card.PrimaryKey, signs.facts] as const;
  });
  return { facts: await Promise.all(facts), unanswered };
}

/** Asks for the same with one request for many cards, which not every server offers. */
export async function readSignsTogether(
  cards: readonly AgendaCard[],
  _doubted: ReadonlySet<string>,
  shownOn: (primaryKey: string) => CardFacts,
): Promise<SignsRead> {
  const keys = cards.map((card) => card.PrimaryKey);
  const answer = await fetchAgendaIconData(keys);
  const unanswered = answer.ok ? answer.result.unanswered : keys;
  const facts = cards.map(async (card) => {
    const key = card.PrimaryKey;
    if (unanswered.includes(key)) {
      const { facts: ofDevice } = await signsOf(card, 'ONLY_FROM_CACHE');
      const shown = shownOn(key);
      // The log that the device has kept of the operation may be older than what the card shows.
      const facts = 'transactions' in shown ? { ...ofDevice, transactions: shown.transactions } : ofDevice;
      return [key, facts] as const;
    }
    const tasks = ViewTransactionStore.getSafetyCheckInspection(key);
    const hasFailed = ViewTransactionStore.getFailedTransactionList(key).length > 0;
    const ofServer = {
      ...transactionState(card, hasFailed),
      ...safetyCheckOf(tasks.map((task) => toTask(task as EntityMap))),
    };
    return [key, ofServer] as const;
  });
  return { facts: await Promise.all(facts), unanswered };
}

/** So long a receipt is fresh. One that stays behind counts as any other change. */
export const RECEIPT_MS = 10_000;

/** Whether a change says only that the technician has the job, which nobody has entered. */
function isReceipt({ entityName, entityMap }: EntityUploadRecord): boolean {
  const { ServiceAssignment, ServiceAssignmentElement: element, ...others } = entityMap;
  const hasEntries = Object.keys({ ...ServiceAssignment, ...others }).some((name) => name !== 'PrimaryKey');
  const isAssigned = Number(element?.Status) === StatusType.Assigned;
  return entityName === 'ServiceAssignment' && isAssigned && !hasEntries;
}
async function freshReceipts(): Promise<ReadonlySet<string>> {
  const now = environment.now();
  const { id } = TransactionQueueStatus.inProgress;
  const sent = await LocalCache.retrieveCacheTransactions(-1, 0, id, now - RECEIPT_MS, now);
  return new Set(
    sent
      .map(({ dataForCache }) => dataForCache)
      .filter(isReceipt)
      .map(jobOf),
  );
}

/** Counts the unsent changes of each card. Hours that were reported by themselves are none: nobody has entered them. */
export async function readCachedCounts(cards: readonly AgendaCard[]): Promise<FactsByCard> {
  if (!IsFeatureEnabled('CachedTransactionsCount')) return [];
  const ids = cards.map((card) => card.PrimaryKey);
  const read = await announce('CalendarFilter - fetchCachedTransactionsCount', async () => {
    const counts = await TransactionService.fetchCachedTransactionsCountByAssignmentIDs(ids);
    const [due, refused, received] = await Promise.all([
      dueChanges(counts.map(({ serviceAssignmentID }) => serviceAssignmentID)),
      LocalCache.retrieveCacheTransactions(-1, 0, TransactionQueueStatus.forResending.id, 0, 0),
      freshReceipts(),
    ]);
    return { counts, due, refused, received };
  });
  if (!read.ok) return [];
  const { counts, due, refused, received } = read.result;
  CalendarFilterStore.setCachedTransactionsCount(counts);
  const changes = due.map(({ dataForCache }) => dataForCache);
  const heldUp = new Set(refused.map(({ dataForCache }) => jobOf(dataForCache)));
  const countOf = new Map(counts.map((each) => [each.serviceAssignmentID, each.CachedTransactionsCount]));
  return ids.map((id) => {
    const job = id.toUpperCase();
    const all = changes.filter((change) => jobOf(change) === job);
    const entered = all.filter(({ entityMap }) => !reportsItself(entityMap));
    const draftCount = entered.filter((change) => isWaiting(change) && !waitsForStatus(change)).length;
    const count = (countOf.get(id) ?? 0) - draftCount - (all.length - entered.length);
    const isBeingReceived = received.has(job);
    const facts: CardFacts = {
      cachedCount: isBeingReceived && count === 1 ? 0 : count,
      isBeingReceived,
      draftCount,
      isTimeRunning: all.some(({ entityMap }) => runsByItself(entityMap)),
      // What a status sends is on its way as soon as that is.
      waitsForStatus: entered.some(waitsForStatus) && !all.some(({ isBeingQueued }) => isBeingQueued),
      isHeldUp: heldUp.has(job),
    };
    return [id, facts];
  });
}
