import { requireAll } from '../../services/assignments/requireAll';
import { getAllForOfflineBlue } from '../../services/entities/preRead';
import { BatchDlDB } from '../BatchDlDB';
import type { EntityEntry } from '../tables/EntityDLQueue';
import { QueueStatus } from '../tables/queue';

export const EntityItemExecutor = {
  /** Fetches a record with its sub-tables. It rejects, and the row is not Done, while something is missing. */
  async executeItem(entry: EntityEntry): Promise<void> {
    const reads = await getAllForOfflineBlue({
      mainTableId: entry.MainTableId,
      entityName: entry.MainTableName,
      primaryKey: entry.MainPrimaryKey,
      subTableIds: entry.SubTableIdList,
      elementId: entry.SubPrimaryKey,
    });
    requireAll(reads);
    await BatchDlDB.updateEntityDLRequestStatus(entry, QueueStatus.Done);
  },
};
