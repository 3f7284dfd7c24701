import { failedRequestsOf } from 'tavrin-common/api/transactions/failedTransactions';
import { TransactionStatus } from 'tavrin-common/common/constants';
import type { SaveStep } from './Save';

/** The status of a failed request in a list's row. */
export const FAILED = Number(TransactionStatus.failed.id);

/** Reads which requests of a job have failed, if its row tells of one. A log that cannot be read has none. */
export const readFailedRequests: SaveStep = async (save) => {
  const { table, route, requestStatus, loaded } = save.record;
  if (table !== 'ServiceAssignment' || route.isFromTransaction || requestStatus !== FAILED) return undefined;
  const operation = {
    orderNumber: String(loaded.ServiceOrderHead?.OrderNumber ?? ''),
    operationNumber: String(loaded.ServiceAssignment?.ServiceAssignmentNumber ?? ''),
  };
  const failedRequests = await failedRequestsOf(operation).catch(() => []);
  save.record = { ...save.record, failedRequests };
  return undefined;
};
