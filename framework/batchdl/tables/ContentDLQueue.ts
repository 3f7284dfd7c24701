import type { SqlDatabase } from 'platform/sql/database';
import type { ParamSet } from './ParamsMapping';
import { Queue, QueueStatus } from './queue';
import { write } from './table';

/** The content of a list under one filter, as one row of its parent list asks for it. */
export interface ContentEntry {
  FilterGroupId: string;
  FilterId: string;
  ParentFilterGroupId: string;
  ParamsFromParent: ParamSet | null;
  TreeLevel: number;
}

export const contentQueue = new Queue<ContentEntry>(
  'content_dl_queue',
  {
    FilterGroupId: 'id',
    FilterId: 'id',
    ParentFilterGroupId: 'id',
    ParamsFromParent: 'json',
    TreeLevel: 'number',
  },
  ['FilterGroupId', 'FilterId', 'ParentFilterGroupId', 'ParamsFromParent'],
);

export const ContentDLQueue = {
  /** Fails when the same content with the same parameters was added before. */
  addContentDLEntry: (db: SqlDatabase, entry: ContentEntry): Promise<void> =>
    write(db, contentQueue.inserting(contentQueue.pending([entry]))),
  getContentNextPendingRequest: (db: SqlDatabase, limit: number): Promise<ContentEntry[] | undefined> =>
    contentQueue.next(db, limit),
  updateContentRequestStatus: (db: SqlDatabase, entry: ContentEntry, status: QueueStatus): Promise<void> =>
    contentQueue.setStatus(db, entry, status),
  getAllContentDoneRequests: (db: SqlDatabase): Promise<ContentEntry[] | undefined> =>
    contentQueue.find(db, { Status: QueueStatus.Done }),
  clearContentDLQueue: (db: SqlDatabase): Promise<void> => contentQueue.clear(db),

  // This app uses nothing of what follows.

  /** Says whether all contents of a list are fetched; a list with nothing to fetch counts as done. */
  async isParentFilterGroupDone(db: SqlDatabase, FilterGroupId: string): Promise<boolean> {
    const rows = (await contentQueue.find(db, { FilterGroupId })) ?? [];
    return rows.every(({ Status }) => Status === QueueStatus.Done);
  },
};
