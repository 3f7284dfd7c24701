import { dispatch } from '../common/dispatch/CommonDispatcher';
import { originOf } from '../core/read/answerOrigin';
import { isRefusedForGood } from '../services/assignments/requireAll';
import type { DayFact } from '../stores/DayFactsStore';
import { announce, type Outcome } from './announce';

/**
 * Reads a fact of the day and tells the stores. They keep what they know until the server has given its word; that it
 * refuses the fact, or has none, is such a word.
 */
export const announceFact = <T extends object>(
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
      dispatch('DAY_FACT_READ', { fact, isAnswered: originOf(answer) !== 'KEPT' });
    },
    (error) => {
      if (!isRefusedForGood(error)) return dispatch('DAY_FACT_NOT_READ', { fact });
      refused?.(error);
      dispatch('DAY_FACT_READ', { fact, isAnswered: true });
    },
  );
