/*
 * Queues screen-related downloads, each a call type with its input. Pending rows are taken oldest
 * first, but taking does not change them: the same rows come again until their status is updated
 * by row ID.
 */
import type { SqlDatabase } from 'platform/sql/database';
import type { ValueOf } from '../../common/constants';
import { UuidGenerator } from '../../common/utils/UuidGenerator';
import { Queue, type QueueSources, QueueStatus } from './queue';
import { write } from './table';

export const ApiCallTypes = {
  FilterLayout: 1,
  SubFilterLayout: 2,
  Dialog: 3,
  FilterContent: 4,
  MainEntity: 5,
  SubEntity: 6,
  ChildFilterContent: 7,
  ChildFilterLayout: 8,
} as const;
export type ApiCallTypes = ValueOf<typeof ApiCallTypes>;

type Input = Readonly<Record<string, string>>;
export interface ScreenEntry {
  ApiCallType: ApiCallTypes;
  Source: QueueSources;
  DataToUse?: Input;
  DataReference?: Input;
}
export interface ScreenRow extends Required<ScreenEntry> {
  QueueId: string;
}

/**
 * An entry that differs only in Source counts as already there. Inputs compare as JSON text, so
 * the order of their fields matters.
 */
export const screenQueue = new Queue<ScreenRow>(
  'screen_dl_queue',
  { QueueId: 'id', ApiCallType: 'number', Source: 'number', DataToUse: 'json', DataReference: 'json' },
  ['ApiCallType', 'DataToUse', 'DataReference'],
);

/** Layouts, filters and detail forms to fetch. */
export const ScreenDLQueue = {
  /** Does nothing when the same download was asked for before, whatever became of it. */
  addScreenEntry(db: SqlDatabase, entry: ScreenEntry): Promise<void> {
    // Omitted inputs become empty objects, since SQLite holds nulls in a unique key to be all
    // different and would let repeats in.
    const row = { DataToUse: {}, DataReference: {}, ...entry, QueueId: UuidGenerator.generateUUID() };
    return write(db, screenQueue.completing(screenQueue.pending([row])));
  },
  getScreenNextPendingRequest: (db: SqlDatabase, limit: number): Promise<ScreenRow[] | undefined> =>
    screenQueue.next(db, limit),
  updateScreenRequestStatus: (db: SqlDatabase, QueueId: string, Status: QueueStatus): Promise<void> =>
    screenQueue.update(db, { QueueId }, { Status }),

  // This app uses nothing of what follows.
  async areAllQueueItemsDone(db: SqlDatabase): Promise<boolean> {
    const rows = (await screenQueue.find(db, {})) ?? [];
    // An empty queue counts as done; a row in Processing does not.
    return rows.every(({ Status }) => Status === QueueStatus.Done);
  },
};
