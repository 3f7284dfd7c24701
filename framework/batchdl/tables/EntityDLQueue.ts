import type { SqlDatabase } from 'platform/sql/database';
import { TableIDs } from '../../common/constants';
import { DownloadedSALocalStorage } from '../../common/storage/DownloadedSALocalStorage';
import { SelectedAccountsLocalStorage } from '../../common/storage/SelectedAccountsLocalStorage';
import { Queue, type QueueStatus } from './queue';
import { write } from './table';

interface EntityTables {
  MainTableId: string;
  MainTableName: string;
  SubTableIdList: readonly string[];
  SubTableNameList: readonly string[];
}
/** A record to fetch, with its rows in the sub-tables. */
export interface EntityEntry extends EntityTables {
  MainPrimaryKey: string;
  /** Narrows the fetch: the element of an assignment. '' for none. */
  SubPrimaryKey: string;
}
/** The tables of a record that is added; it need not have sub-tables. */
type NewEntityTables = Pick<EntityTables, 'MainTableId' | 'MainTableName'> & Partial<EntityTables>;
export interface NewEntityEntry extends NewEntityTables {
  MainPrimaryKey: string;
  SubPrimaryKey?: string | null;
}
export interface EntityBatch extends NewEntityTables {
  PrimaryKeyList: readonly { Main: string; Sub?: string | null }[];
}

export const entityQueue = new Queue<EntityEntry>(
  'entity_dl_queue',
  {
    MainTableId: 'id',
    MainTableName: 'text',
    SubTableIdList: 'json',
    SubTableNameList: 'json',
    MainPrimaryKey: 'id',
    SubPrimaryKey: 'id',
  },
  ['MainTableId', 'SubTableIdList', 'MainPrimaryKey', 'SubPrimaryKey'],
);

function add(db: SqlDatabase, entries: readonly NewEntityEntry[]): Promise<void> {
  const complete = entries.map((entry) => ({
    ...entry,
    SubTableIdList: entry.SubTableIdList ?? [],
    SubTableNameList: entry.SubTableNameList ?? [],
    SubPrimaryKey: entry.SubPrimaryKey ?? '',
  }));
  return write(db, entityQueue.replacing(entityQueue.pending(complete)));
}

/** Notes the accounts that the device has from an earlier download. */
function noteExistingAccounts(entries: readonly EntityEntry[]): void {
  const existing = entries
    .filter(({ MainTableId }) => MainTableId.toUpperCase() === TableIDs.Account)
    .map(({ MainPrimaryKey }) => MainPrimaryKey)
    .filter(DownloadedSALocalStorage.has);
  if (existing.length) SelectedAccountsLocalStorage.existingAccounts.add(...existing);
}

export const EntityDLQueue = {
  /** Adds records of one table; those that are there already become pending again. */
  addEntityDLQueueEntries(db: SqlDatabase, { PrimaryKeyList, ...tables }: EntityBatch): Promise<void> {
    const entries = PrimaryKeyList.map(({ Main, Sub }) => ({
      ...tables,
      MainPrimaryKey: Main,
      SubPrimaryKey: Sub,
    }));
    return add(db, entries);
  },
  async getNextPendingEntityDLRequest(db: SqlDatabase, limit: number): Promise<EntityEntry[] | undefined> {
    const entries = await entityQueue.next(db, limit);
    noteExistingAccounts(entries ?? []);
    return entries;
  },
  updateEntityDLRequestStatus: (db: SqlDatabase, entry: EntityEntry, status: QueueStatus): Promise<void> =>
    entityQueue.setStatus(db, entry, status),

  // This app uses nothing of what follows.

  /** Adds one record to fetch; one that is there already becomes pending again. */
  addEntityQueueEntry(db: SqlDatabase, entry: NewEntityEntry): Promise<void> {
    return add(db, [entry]);
  },
};
