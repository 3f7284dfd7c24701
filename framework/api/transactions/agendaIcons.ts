import { Constants } from '../../common/constants';
import { promiseDelay } from '../../common/utils/PromiseUtils';
import { type AgendaIconData, ViewTransactionService } from '../../services/ViewTransactionService';
import { type ChosenDay, serverBounds } from './dayBounds';

const DELAY_PER_ASSIGNMENT_MS = 10;

/**
 * Reads what the agenda's cards show, in small requests spread over time. One that fails costs only its own cards. Without
 * a day the whole log counts, as it does for the work's own checks.
 */
export async function fetchAgendaIconData(
  assignmentIds: readonly string[],
  status: string,
  since: ChosenDay,
): Promise<AgendaIconData> {
  const [fromDate] = since ? serverBounds(since) : [0];
  const { CHUNK_SIZE } = Constants;
  const starts = assignmentIds.map((_, index) => index).filter((index) => index % CHUNK_SIZE === 0);
  const settled = await Promise.allSettled(
    starts.map(async (start) => {
      if (start) await promiseDelay(start * DELAY_PER_ASSIGNMENT_MS);
      const ids = assignmentIds.slice(start, start + CHUNK_SIZE);
      return ViewTransactionService.getAgendaIconData(ids, status, fromDate);
    }),
  );
  const answers = settled.flatMap((chunk) =>
    chunk.status === 'fulfilled' && chunk.value ? [chunk.value] : [],
  );
  return {
    SafetyCheckData: answers.flatMap(({ SafetyCheckData }) => SafetyCheckData ?? []),
    AssignmentTransactionList: answers.flatMap(
      ({ AssignmentTransactionList }) => AssignmentTransactionList ?? [],
    ),
  };
}
