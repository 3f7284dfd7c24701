import type { SqlDatabase } from 'platform/sql/database';
import type { ValueOf } from '../../common/constants';
import { Table } from './table';

/** A row leaves Done only when the same entry is added again. */
export const QueueStatus = { Pending: 1, Processing: 2, Done: 3 } as const;
export type QueueStatus = ValueOf<typeof QueueStatus>;

/** Where the data comes from. */
export const QueueSources = { BaseData: 1, Online: 2 } as const;
export type QueueSources = ValueOf<typeof QueueSources>;

export interface Queued {
  Status: QueueStatus;
}

type Row<E> = E & Queued;
type Described<E extends object> = ConstructorParameters<typeof Table<E>>;

/** A work list: entries are added as Pending and taken in that order. */
export class Queue<E extends object> extends Table<Row<E>> {
  constructor(name: string, columns: Described<E>[1], key: Described<E>[2]) {
    super(name, { ...columns, Status: 'number' } as Described<Row<E>>[1], key, ['Status']);
  }

  pending(entries: readonly E[]): Row<E>[] {
    return entries.map((entry) => ({ ...entry, Status: QueueStatus.Pending }));
  }
  next(db: SqlDatabase, limit: number): Promise<E[] | undefined> {
    return this.find(db, { Status: QueueStatus.Pending } as Partial<Row<E>>, { limit });
  }
  /** Sets the status of every row that has the entry's key. */
  setStatus(db: SqlDatabase, entry: E, Status: QueueStatus): Promise<void> {
    const changed: Row<E> = { ...entry, Status };
    const key = Object.fromEntries(this.key.map((field) => [field, changed[field]])) as Partial<Row<E>>;
    return this.update(db, key, { Status } as Partial<Row<E>>);
  }
}
