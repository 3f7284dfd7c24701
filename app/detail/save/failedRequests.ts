import { failedRequestsOf } from 'tavrin-common/api/transactions/failedTransactions';
import { TransactionStatus } from 'tavrin-common/common/constants';
import type { OpenRecord } from '../OpenRecord';

/** The status of a failed request in a list's row. */
export const FAILED = Number(TransactionStatus.failed.id);

/** Reads which requests of a job have failed, if its row tells of one. A log that cannot be read has none. */
export async function withFailedRequests(record: OpenRecord): Promise<OpenRecord> {
  const { table, route, requestStatus, loaded } = record;
  if (table !== 'ServiceAssignment' || route.isFromTransaction || requestStatus !== FAILED) return record;
  const operation = {
    orderNumber: String(loaded.ServiceOrderHead?.OrderNumber ?? ''),
    operationNumber: String(loaded.ServiceAssignment?.ServiceAssignmentNumber ?? ''),
  };
  return { ...record, failedRequests: await failedRequestsOf(operation).catch(() => []) };
}
