import { TransactionStatus, type TransactionType } from '../../common/constants';
import { askedAtOf, noteAskedAt } from '../../core/read/answerOrigin';
import type { ReadMode } from '../../core/types';
import { type TransactionsOfOperation, ViewTransactionService } from '../../services/ViewTransactionService';
import { getTransactionTypeValue } from './transactionKinds';

export interface FailedRequest {
  /** None for a change that never left the device. */
  readonly id: string | undefined;
  /** `Value` of a `TransactionType`. */
  readonly type: string;
}

/**
 * Lists the requests of an operation that the server's log has as failed, with the time of that log. Rejects when it cannot
 * be read.
 */
export async function failedRequestsOf(
  query: TransactionsOfOperation,
  mode?: ReadMode,
): Promise<FailedRequest[]> {
  const log = await ViewTransactionService.getTransactionsOfOperation(query, mode);
  const failed = (log.TransactionList ?? [])
    .filter(({ RequestStatus }) => RequestStatus === TransactionStatus.failed.value)
    .map(({ ORREXRequestTableID: id, TransactionType: type, TableID, ServiceAssignmentID }) => ({
      id: id ?? undefined,
      type: getTransactionTypeValue(type, TableID, ServiceAssignmentID),
    }));
  return noteAskedAt(failed, askedAtOf(log));
}

/** Whether the server's log holds a failed transaction of one of these kinds. Rejects when it cannot be read. */
export async function hasFailedTransaction(
  kinds: readonly TransactionType[] | 'ANY',
  query: TransactionsOfOperation,
  mode?: ReadMode,
): Promise<boolean> {
  const failed = await failedRequestsOf(query, mode);
  return failed.some(({ type }) => kinds === 'ANY' || kinds.some(({ Value }) => Value === type));
}
