import { uploadPendingChanges } from '../../api/uploadPendingChanges';
import { assignmentOf } from '../../common/cache/jobOf';
import { LocalCache } from '../../common/cache/LocalCache';
import type { TransactionRow } from '../../common/records/transactions';
import { announce } from '../announce';

type Row = Pick<TransactionRow, 'ServiceAssignmentID' | 'Key' | 'ChangeID'>;

/** Finds the id by which a row is uploaded: its assignment's. A change that belongs to none goes by its own. */
async function uploadIdOf({ ServiceAssignmentID, ChangeID, Key }: Row): Promise<string> {
  if (ServiceAssignmentID) return ServiceAssignmentID.toUpperCase();
  const change = await LocalCache.getEntityUpload(ChangeID ?? Key);
  return change ? assignmentOf(change) || change.entityId : '';
}

/** Queues the waiting changes of these rows' assignments. The result lists those that could not be queued. */
export const uploadAllCacheTransactions = (rows: readonly Row[] | null | undefined) =>
  announce('ViewTransactionActionCreator - uploadAllCacheTransactions', async () => {
    if (!rows) return [];
    const ids = await Promise.all(rows.map(uploadIdOf));
    return uploadPendingChanges([...new Set(ids)].filter(Boolean));
  });

export const uploadCacheTransactionsPerAssignment = (assignmentId: string | null | undefined) =>
  announce('ViewTransactionActionCreator - uploadCacheTransactionsPerAssignment', async () =>
    assignmentId ? uploadPendingChanges([assignmentId]) : [],
  );
