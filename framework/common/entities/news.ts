// What a pending change says that others do not know yet: the server, or an answer of its.
import { isSentStatus } from '../constants/syncStatuses';
import type { EntityMap, EntityRecord, EntityUpload } from '../records/uploads';

/** A pending change, or a record that looks like one. */
export type Change = EntityUpload & { readonly entityMap: EntityMap };

/**
 * Whether a change of this device belongs over an answer of the server's, for which that was asked at `askedAt` (epoch
 * ms). Once the server has taken the change, later answers know of it, and of what the office has changed since.
 */
export const isNews = ({ status, updateDate = 0 }: EntityUpload, askedAt: number): boolean =>
  !isSentStatus(status) || askedAt < updateDate;

/** Whether the record has repair notes that the server lacks: those of new work follow once it has that. */
export const hasNotesDue = ({ status, entityMap, knownSince }: EntityUpload): boolean =>
  status === 'CACHED_SERVICE_REPORT' &&
  Boolean(entityMap?.ServiceRepairNotebook?.TextData) &&
  knownSince?.ServiceRepairNotebook?.TextData === undefined;

/** The records with those of their columns that pass. One of which nothing passes but its key is left out. */
function pick(
  { entityMap, knownSince = {} }: Change,
  passes: (table: string, since: number | undefined) => boolean,
): EntityMap {
  const picked: EntityMap = {};
  for (const [table, record = {}] of Object.entries(entityMap)) {
    const columns = Object.entries(record).filter(([column]) => passes(table, knownSince[table]?.[column]));
    const { PrimaryKey } = record;
    if (columns.length)
      picked[table] = { ...(PrimaryKey !== undefined && { PrimaryKey }), ...Object.fromEntries(columns) };
  }
  return picked;
}

/** The columns of the change that belong over an answer for which the server was asked at that time, by table. */
export function newsOf(change: Change, askedAtOfTable: (table: string) => number): EntityMap {
  return pick(change, (table, since) => {
    const askedAt = askedAtOfTable(table);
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
  const news = newsOf(change, () => askedAt)[table];
  return news && ({ ...(ofServer ?? change.entityMap[table]), ...news } as T);
}

/** The columns that an update has to carry, with the key of the record that it is about. */
export function changedIn(change: Change): EntityMap {
  const { entityName = '', entityMap } = change;
  const PrimaryKey = entityMap[entityName]?.PrimaryKey;
  const key: EntityRecord | undefined = PrimaryKey === undefined ? undefined : { PrimaryKey };
  return { ...(key && { [entityName]: key }), ...pick(change, (_, since) => since === undefined) };
}
