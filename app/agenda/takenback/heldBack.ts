import { environment } from 'tavrin-common/core/environment';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';
import { ListActionCreator } from '../ListActionCreator';
import { settleFoundWork } from './deallocatedWork';

/** How long a queue is given to hand a change back that it doesn't send. */
const BACK_AFTER_MS = 500;

async function lookAgain(): Promise<void> {
  const agenda = CalendarFilterStore.getFilterLayoutForTimeLogSummary()?.FilterGroupID;
  if (!agenda) return;
  await ListActionCreator.fetchCalendarFilterList(agenda);
  await settleFoundWork(new AbortController().signal);
}

/**
 * Follows up a status that was not sent, since the office has done something to its job meanwhile. The agenda finds out what
 * that is, and the technician is told on whatever screen he is.
 */
export const followHeldBack = (): void => void environment.schedule(() => void lookAgain(), BACK_AFTER_MS);
