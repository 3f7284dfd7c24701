import { failedRequestsOf } from 'tavrin-common/api/transactions/failedTransactions';
import { TransactionStatus } from 'tavrin-common/common/constants';
import type { SaveStep } from './Save';

/** The status of a failed request in a list's row. */
export const FAILED = Number(TransactionStatus.failed.id);

/**
 * Reads which requests of a job have failed, if its row tells of one. Where the log cannot be read, the copy counts that was
 * read when the agenda first showed the refusal, or the job was opened. Of a refusal that this device has not heard of yet,
 * nothing is known: the save is then an ordinary one, and the refused request stays in the log.
 */
export const readFailedRequests: SaveStep = async (save) => {
  const { table, route, requestStatus, loaded } = save.record;
  if (table !== 'ServiceAssignment' || route.isFromTransaction || requestStatus !== FAILED) return undefined;
  const operation = {
    orderNumber: String(loaded.ServiceOrderHead?.OrderNumber ?? ''),
    operationNumber: String(loaded.ServiceAssignment?.ServiceAssignmentNumber ?? ''),
  };
  const failedRequests = await failedRequestsOf(operation)
    .catch(() => failedRequestsOf(operation, 'ONLY_FROM_CACHE'))
    .catch(() => []);
  save.record = { ...save.record, failedRequests };
  return undefined;
};
