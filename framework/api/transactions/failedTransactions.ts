import { TransactionStatus, type TransactionType } from '../../common/constants';
import { type TransactionsOfOperation, ViewTransactionService } from '../../services/ViewTransactionService';
import { getTransactionTypeValue } from './transactionKinds';

/** Whether the server's log holds a failed transaction of one of these kinds. Rejects when it cannot be read. */
export async function hasFailedTransaction(
  kinds: readonly TransactionType[],
  query: TransactionsOfOperation,
): Promise<boolean> {
  const { TransactionList } = await ViewTransactionService.getTransactionsOfOperation(query);
  return (TransactionList ?? []).some(({ RequestStatus, TransactionType, TableID, ServiceAssignmentID }) => {
    const kind = getTransactionTypeValue(TransactionType, TableID, ServiceAssignmentID);
    return RequestStatus === TransactionStatus.failed.value && kinds.some(({ Value }) => Value === kind);
  });
}
