import { TransactionStatus, type TransactionType } from '../../common/constants';
import { ViewTransactionService } from '../../services/ViewTransactionService';
import { getTransactionTypeValue } from './transactionKinds';

/** Names the operation whose transactions are searched; without the rest, its first thousand of any status. */
export interface TransactionsOfOperation {
  readonly orderNumber: string;
  readonly operationNumber: string;
  readonly pageNumber?: number;
  readonly pageSize?: number;
  /** An id of `TransactionStatus`. */
  readonly selectedStatus?: string;
}

/** Whether the server's log holds a failed transaction of one of these kinds. Rejects when it cannot be read. */
export async function hasFailedTransaction(
  kinds: readonly TransactionType[],
  query: TransactionsOfOperation,
): Promise<boolean> {
  const { TransactionList } = await ViewTransactionService.getViewTransactionData({
    pageNumber: 1,
    pageSize: 1_000,
    selectedStatus: TransactionStatus.all.id,
    ...query,
    fromDate: 0,
    toDate: 0,
  });
  return (TransactionList ?? []).some(({ RequestStatus, TransactionType, TableID, ServiceAssignmentID }) => {
    const kind = getTransactionTypeValue(TransactionType, TableID, ServiceAssignmentID);
    return RequestStatus === TransactionStatus.failed.value && kinds.some(({ Value }) => Value === kind);
  });
}
