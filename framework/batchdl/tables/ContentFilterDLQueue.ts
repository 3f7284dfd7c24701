import type { SqlDatabase } from 'platform/sql/database';
import { StringUtils } from '../../common/utils/StringUtils';
import { Queue, type QueueSources, QueueStatus } from './queue';
import { write } from './table';

/** A filter of a list in the filter tree. The empty GUID stands above the topmost lists. */
export interface ContentFilterEntry {
  TreeLevel: number;
  FilterGroupId: string;
  FilterId: string;
  ParentFilterGroupId: string;
  Source: QueueSources;
}

export const contentFilterQueue = new Queue<ContentFilterEntry>(
  'content_filter_dl_queue',
  { TreeLevel: 'number', FilterGroupId: 'id', FilterId: 'id', ParentFilterGroupId: 'id', Source: 'number' },
  ['TreeLevel', 'FilterGroupId', 'FilterId', 'ParentFilterGroupId'],
);

async function pending(
  db: SqlDatabase,
  where: Partial<ContentFilterEntry>,
  isTopmost: boolean,
): Promise<ContentFilterEntry[] | undefined> {
  const rows = (await contentFilterQueue.find(db, { ...where, Status: QueueStatus.Pending })) ?? [];
  const wanted = rows.filter((row) => (row.ParentFilterGroupId === StringUtils.emptyGUID()) === isTopmost);
  return wanted.length ? wanted : undefined;
}

export const ContentFilterDLQueue = {
  /** Adds a filter; one that is there already becomes pending again. */
  addContentFilterEntry: (db: SqlDatabase, entry: ContentFilterEntry): Promise<void> =>
    write(db, contentFilterQueue.replacing(contentFilterQueue.pending([entry]))),
  getNextPendingChildRequest: (
    db: SqlDatabase,
    TreeLevel: number,
  ): Promise<ContentFilterEntry[] | undefined> => pending(db, { TreeLevel }, false),
  updateContentFilterRequestStatus: (
    db: SqlDatabase,
    entry: ContentFilterEntry,
    status: QueueStatus,
  ): Promise<void> => contentFilterQueue.setStatus(db, entry, status),
  stillHasPendingContentFilterRequests: (db: SqlDatabase): Promise<boolean> =>
    contentFilterQueue.has(db, { Status: QueueStatus.Pending }),

  // This app uses nothing of what follows.

  /** Gives the pending filters of the topmost lists, lowest level first. */
  getNextPendingParentRequest: async (db: SqlDatabase): Promise<ContentFilterEntry[] | undefined> =>
    (await pending(db, {}, true))?.sort((one, other) => one.TreeLevel - other.TreeLevel),
};
