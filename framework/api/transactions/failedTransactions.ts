import { LocalCache } from '../../common/cache/LocalCache';
import { isWaiting } from '../../common/cache/recordLife';
import { TransactionStatus, type TransactionType } from '../../common/constants';
import { isFailedStatus } from '../../common/constants/syncStatuses';
import { isNews } from '../../common/entities/news';
import { askedAtOf, noteAskedAt } from '../../core/read/answerOrigin';
import type { ReadMode } from '../../core/types';
import { type TransactionsOfOperation, ViewTransactionService } from '../../services/ViewTransactionService';
import { getTransactionTypeValue } from './transactionKinds';

export interface FailedRequest {
  /** None for a change that never left the device. */
  readonly id: string | undefined;
  /** `Value` of a `TransactionType`. */
  readonly type: string;
  /** The record that the request is about. */
  readonly key?: string;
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
    .map(({ ORREXRequestTableID: id, TransactionType: type, TableID, ServiceAssignmentID, Key: key }) => ({
      key,
      id: id ?? undefined,
      type: getTransactionTypeValue(type, TableID, ServiceAssignmentID),
    }));
  return noteAskedAt(failed, askedAtOf(log));
}

/** Whether the device has sent a change of the request's record that the log, read at `askedAt`, cannot know of. */
async function isCorrected({ key }: FailedRequest, askedAt: number): Promise<boolean> {
  const stored = key ? await LocalCache.getEntityUpload(key) : null;
  return stored !== null && !isWaiting(stored) && !isFailedStatus(stored.status) && isNews(stored, askedAt);
}

/** Whether a transaction of one of these kinds has failed and was not corrected since. Rejects when the log cannot be read. */
export async function hasFailedTransaction(
  kinds: readonly TransactionType[] | 'ANY',
  query: TransactionsOfOperation,
  mode?: ReadMode,
): Promise<boolean> {
  const failed = await failedRequestsOf(query, mode);
  const asked = failed.filter(({ type }) => kinds === 'ANY' || kinds.some(({ Value }) => Value === type));
  const corrected = await Promise.all(asked.map((request) => isCorrected(request, askedAtOf(failed))));
  return corrected.includes(false);
}
