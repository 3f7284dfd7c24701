// What a pending change says that others do not know yet: the server, or an answer of its.
import { keyOf } from '../../core/queue/sameRecord';
import type { Carried, RequestOptions } from '../../core/types';
import { isSentStatus } from '../constants/syncStatuses';
import type { CellChange } from '../records/lists';
import type { EntityMap, EntityRecord, EntityUpload } from '../records/uploads';

/** A pending change, or a record that looks like one. */
export type Change = EntityUpload & { readonly entityMap: EntityMap };

/**
 * Whether a change of this device belongs over an answer of the server's, for which that was asked at `askedAt` (epoch
 * ms). Once the server has taken the change, later answers know of it, and of what the office has changed since.
 */
export const isNews = ({ status, updateDate = 0 }: EntityUpload, askedAt: number): boolean =>
  !isSentStatus(status) || askedAt < updateDate;

/**
 * Whether the record was removed since the server was asked at `askedAt`. One that a later answer has again was brought back
 * by the office.
 */
export const isGone = ({ status, isRemoved, updateDate = 0 }: EntityUpload, askedAt = 0): boolean =>
  Boolean(isRemoved) && isSentStatus(status) && askedAt < updateDate;

/** Whether the record has repair notes that the server lacks: those of new work follow once it has that. */
export const hasNotesDue = ({ status, entityMap, knownSince }: EntityUpload): boolean =>
  status === 'CACHED_SERVICE_REPORT' &&
  Boolean(entityMap?.ServiceRepairNotebook?.TextData) &&
  knownSince?.ServiceRepairNotebook?.TextData === undefined;

/** The records with those of their columns that pass. One of which nothing passes but its key is left out. */
function pick({ entityMap }: Change, passes: (table: string, column: string) => boolean): EntityMap {
  const picked: EntityMap = {};
  for (const [table, record = {}] of Object.entries(entityMap)) {
    const columns = Object.entries(record).filter(([column]) => passes(table, column));
    const { PrimaryKey } = record;
    if (columns.length)
      picked[table] = { ...(PrimaryKey !== undefined && { PrimaryKey }), ...Object.fromEntries(columns) };
  }
  return picked;
}

/** Whether the change has nothing to send, such as the meters that a new job shows until the server lists them. */
export const isOnlyShown = ({ status }: EntityUpload): boolean => status === 'NO_ENTITY_STATUS';

/** The columns of the change that belong over an answer for which the server was asked at that time, by table. */
export function newsOf(change: Change, askedAtOfTable: (table: string) => number): EntityMap {
  const shownSince = isOnlyShown(change) ? (change.updateDate ?? 0) : undefined;
  return pick(change, (table, column) => {
    const askedAt = askedAtOfTable(table);
    const since = change.knownSince?.[table]?.[column] ?? shownSince;
    if (since !== undefined) return !askedAt || askedAt < since;
    return isNews(change, askedAt) || (table === 'ServiceRepairNotebook' && hasNotesDue(change));
  });
}

/**
 * The table's record with what the change says beyond an answer for which the server was asked at `askedAt`; undefined when
 * that is nothing. `ofServer` is the answer's record: where it has none, the device alone knows the other columns.
 */
export function withNews<T extends object>(
  change: Change,
  table: string,
  ofServer: T | undefined,
  askedAt: number,
): T | undefined {
  const news =
    !ofServer && isOnlyShown(change) ? change.entityMap[table] : newsOf(change, () => askedAt)[table];
  return news && ({ ...(ofServer ?? change.entityMap[table]), ...news } as T);
}

/** Columns that go with another one: a used quantity is reported by whether its line is complete with it. */
const GOES_WITH: Readonly<Record<string, string>> = { IsComplete: 'UsedQty' };

/** The revision of the save whose change of a column may not have arrived: 0 for none, infinite for the last save. */
export function savedWith(change: Change, table: string, column: string): number {
  const { entityMap, knownSince, sentWith } = change;
  const isKnown = knownSince?.[table]?.[column] !== undefined;
  const own = isKnown ? 0 : (sentWith?.[table]?.[column] ?? Number.POSITIVE_INFINITY);
  const other = GOES_WITH[column] ?? '';
  return other in (entityMap[table] ?? {}) ? Math.max(own, savedWith(change, table, other)) : own;
}

/** Whether the office says the same in this column: it has taken the change, or the device shows it from the base data. */
export const isWordOfOffice = (change: Change, table: string, column: string): boolean =>
  isOnlyShown(change) || isSentStatus(change.status) || savedWith(change, table, column) === 0;

/**
 * Whether the server had taken a column before the last save, which sent others: a refusal of that is not about it. A correction
 * says the whole record once more.
 */
export function isTakenBefore(change: Change, table: string, column: string): boolean {
  const { entityMap, knownSince, linkEntityParams } = change;
  const times = knownSince?.[table] ?? {};
  const since = times[column];
  if (!since || linkEntityParams?.correction) return false;
  return Object.keys(entityMap[table] ?? {}).some(
    (other) => (times[other] ?? Number.POSITIVE_INFINITY) > since,
  );
}

/**
 * Changes of one record, each with those columns of which no other has said anything later: what is still to be sent comes
 * after what the server has taken, each in its own order.
 */
export function lastWords<T extends Change>(changes: readonly T[]): readonly T[] {
  if (changes.length < 2) return changes;
  const saidAt = (change: T, table: string, column: string): readonly [saved: number, taken: number] => {
    const { revision = 0, arrivedRevision = 0, updateDate = 0 } = change;
    const saved = Math.min(savedWith(change, table, column), revision);
    return [saved > arrivedRevision ? saved : 0, change.knownSince?.[table]?.[column] ?? updateDate];
  };
  const isOvertaken = (change: T, table: string, column: string): boolean => {
    const [saved, taken] = saidAt(change, table, column);
    return changes.some((other) => {
      if (other === change || !(column in (other.entityMap[table] ?? {}))) return false;
      const [savedThen, takenThen] = saidAt(other, table, column);
      return savedThen > saved || (savedThen === saved && takenThen > taken);
    });
  };
  return changes.map((change) => ({
    ...change,
    entityMap: pick(change, (table, column) => !isOvertaken(change, table, column)),
  }));
}

/** How far the change of a column has come; undefined for one that was only read. */
export function progressOf(change: Change, table: string, column: string): CellChange | undefined {
  const { knownSince, revision = Number.POSITIVE_INFINITY, queuedRevision = 0 } = change;
  if (knownSince?.[table]?.[column] === 0) return undefined;
  return Math.min(savedWith(change, table, column), revision) > queuedRevision ? 'DRAFT' : 'SENT';
}

/** The columns that an update has to carry, with the key of the record that it is about. */
export function changedIn(change: Change): EntityMap {
  const { entityName = '', entityMap } = change;
  const PrimaryKey = entityMap[entityName]?.PrimaryKey;
  const key: EntityRecord | undefined = PrimaryKey === undefined ? undefined : { PrimaryKey };
  return {
    ...(key && { [entityName]: key }),
    ...pick(change, (table, column) => savedWith(change, table, column) > 0),
  };
}

/** Records for a request that takes them whole. */
export interface WholeRecords {
  readonly records: EntityMap;
  readonly whole: NonNullable<RequestOptions['zelk']>['whole'];
}

/**
 * Gives the change's records for a request that takes them whole: each with its key and what was changed in it. All else
 * comes from the server when the request leaves, unless the record is this device's own: then its key is news too.
 */
export function toBeWhole(change: Change): WholeRecords {
  const changed = changedIn(change);
  const records: EntityMap = {};
  const whole: Record<string, string> = {};
  for (const [table, record] of Object.entries(change.entityMap)) {
    const key = keyOf(record);
    if (!key) continue;
    records[table] = { PrimaryKey: record?.PrimaryKey, ...changed[table] };
    if (!savedWith(change, table, 'PrimaryKey')) whole[key] = table;
  }
  return { records, whole };
}

/** What of that earlier saves have changed, of which the server may still take requests; undefined when that is nothing. */
export function repeatedIn(change: Change): Carried['repeats'] {
  const { entityMap, revision: last = Number.POSITIVE_INFINITY } = change;
  const rows = Object.entries(entityMap).flatMap(([table, record = {}]) => {
    const repeated = Object.keys(record)
      .map((column) => [column, savedWith(change, table, column)] as const)
      .filter(([column, revision]) => column !== 'PrimaryKey' && revision > 0 && revision < last);
    const key = keyOf(record);
    return key && repeated.length ? [[key, Object.fromEntries(repeated)] as const] : [];
  });
  return rows.length ? Object.fromEntries(rows) : undefined;
}
