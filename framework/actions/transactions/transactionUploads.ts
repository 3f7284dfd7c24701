import { uploadPendingChanges } from '../../api/uploadPendingChanges';
import { LocalCache } from '../../common/cache/LocalCache';
import { assignmentOf } from '../../common/cache/overtaking';
import type { TransactionRow } from '../../common/records/transactions';
import { announce } from '../announce';

type Row = Pick<TransactionRow, 'ServiceAssignmentID' | 'Key' | 'ChangeID'>;

/** Finds the assignment of a row; '' when it has none, or its change cannot be read. */
async function assignmentIdOf({ ServiceAssignmentID, ChangeID, Key }: Row): Promise<string> {
  if (ServiceAssignmentID) return ServiceAssignmentID.toUpperCase();
  const change = await LocalCache.getEntityUpload(ChangeID ?? Key).catch(() => null);
  return change ? assignmentOf(change).toUpperCase() : '';
}

/** Finds the id by which a row is uploaded. A removal that belongs to no assignment goes by its own. */
async function uploadIdOf(row: Row): Promise<string> {
  const assignmentId = await assignmentIdOf(row);
  if (assignmentId || !row.ChangeID) return assignmentId;
  const change = await LocalCache.getEntityUpload(row.ChangeID).catch(() => null);
  return change?.isRemoved ? change.entityId : '';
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
