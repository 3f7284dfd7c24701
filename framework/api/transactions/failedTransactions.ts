import { TransactionStatus, type TransactionType } from '../../common/constants';
import type { ReadMode } from '../../core/types';
import { type TransactionsOfOperation, ViewTransactionService } from '../../services/ViewTransactionService';
import { getTransactionTypeValue } from './transactionKinds';

/** Whether the server's log holds a failed transaction of one of these kinds. Rejects when it cannot be read. */
export async function hasFailedTransaction(
  kinds: readonly TransactionType[] | 'ANY',
  query: TransactionsOfOperation,
  mode?: ReadMode,
): Promise<boolean> {
  const { TransactionList } = await ViewTransactionService.getTransactionsOfOperation(query, mode);
  return (TransactionList ?? []).some(({ RequestStatus, TransactionType, TableID, ServiceAssignmentID }) => {
    if (RequestStatus !== TransactionStatus.failed.value) return false;
    const kind = getTransactionTypeValue(TransactionType, TableID, ServiceAssignmentID);
    return kinds === 'ANY' || kinds.some(({ Value }) => Value === kind);
  });
}
