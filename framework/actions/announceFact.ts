import { dispatch } from '../common/dispatch/CommonDispatcher';
import { originOf } from '../core/read/answerOrigin';
import { isRefusedForGood } from '../services/assignments/requireAll';
import type { DayFact } from '../stores/DayFactsStore';
import { announce, type Outcome } from './announce';

/** Tells the stores that a fact was read; `answer` says whether by the server's word or by a kept one. */
export const factIsRead = (fact: DayFact, answer: unknown): void =>
  dispatch('DAY_FACT_READ', { fact, isAnswered: originOf(answer) !== 'KEPT' });

/** Tells the stores that a fact was not read. That the server refuses it, or has none, is its word, too. */
export const factIsNotRead = (fact: DayFact, error: unknown): void =>
  isRefusedForGood(error)
    ? dispatch('DAY_FACT_READ', { fact, isAnswered: true })
    : dispatch('DAY_FACT_NOT_READ', { fact });

/** Reads a fact of the day and tells the stores, which keep what they know until the server has given its word. */
export const announceFact = <T>(
  fact: DayFact,
  read: () => Promise<T>,
  known?: (answer: T) => void,
  refused?: (error: Error) => void,
): Promise<Outcome<T>> =>
  announce(
    `announceFact - ${fact}`,
    read,
    (answer) => {
      known?.(answer);
      factIsRead(fact, answer);
    },
    (error) => {
      if (isRefusedForGood(error)) refused?.(error);
      factIsNotRead(fact, error);
    },
  );
