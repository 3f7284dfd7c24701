import { Constants } from '../../common/constants';
import { promiseDelay } from '../../common/utils/PromiseUtils';
import { type AgendaIconData, ViewTransactionService } from '../../services/ViewTransactionService';
import { type ChosenDay, serverBounds } from './dayBounds';

const DELAY_PER_ASSIGNMENT_MS = 10;

/** What the server has told, and the assignments of which it has told nothing. */
export interface AgendaIcons extends AgendaIconData {
  readonly unanswered: readonly string[];
}

/**
 * Reads what the agenda's cards show, in small requests spread over time. One that fails costs only its own cards. Without
 * a day the whole log counts, as it does for the work's own checks.
 */
export async function fetchAgendaIconData(
  assignmentIds: readonly string[],
  status: string,
  since: ChosenDay,
): Promise<AgendaIcons> {
  const [fromDate] = since ? serverBounds(since) : [0];
  const { CHUNK_SIZE } = Constants;
  const starts = assignmentIds.map((_, index) => index).filter((index) => index % CHUNK_SIZE === 0);
  const chunks = await Promise.all(
    starts.map(async (start) => {
      if (start) await promiseDelay(start * DELAY_PER_ASSIGNMENT_MS);
      const ids = assignmentIds.slice(start, start + CHUNK_SIZE);
      const answer = await ViewTransactionService.getAgendaIconData(ids, status, fromDate).catch(() => null);
      return { answer, unanswered: answer ? [] : ids };
    }),
  );
  return {
    SafetyCheckData: chunks.flatMap(({ answer }) => answer?.SafetyCheckData ?? []),
    AssignmentTransactionList: chunks.flatMap(({ answer }) => answer?.AssignmentTransactionList ?? []),
    unanswered: chunks.flatMap(({ unanswered }) => unanswered),
  };
}
