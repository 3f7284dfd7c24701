import { RequestError } from '../../core/errors';
import { getAllForOfflineBlue } from '../../services/entities/preRead';
import { BatchDlDB } from '../BatchDlDB';
import type { EntityEntry } from '../tables/EntityDLQueue';
import { QueueStatus } from '../tables/queue';

/** What the server does not have cannot be missed offline. */
const isNotThere = (error: unknown): boolean => error instanceof RequestError && error.status === 404;

export const EntityItemExecutor = {
  /** Fetches a record with its sub-tables. It rejects, and the row is not Done, when one of the reads fails. */
  async executeItem(entry: EntityEntry): Promise<void> {
    const reads = await getAllForOfflineBlue({
      mainTableId: entry.MainTableId,
      entityName: entry.MainTableName,
      primaryKey: entry.MainPrimaryKey,
      subTableIds: entry.SubTableIdList,
      elementId: entry.SubPrimaryKey,
    });
    for (const read of reads) if (read.status === 'rejected' && !isNotThere(read.reason)) throw read.reason;
    await BatchDlDB.updateEntityDLRequestStatus(entry, QueueStatus.Done);
  },
};
