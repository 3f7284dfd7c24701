// What time reports and cost lines share: they belong to an assignment, and are read together with their changes.
import { queueAndMark } from '../common/cache/queueAndMark';
import { WebApiModes } from '../common/constants';
import { changedIn, isGone, withNews } from '../common/entities/news';
import type { EntityRecord, EntityUpload, EntityUploadRecord } from '../common/records/uploads';
import { askedAtOf, originOf } from '../core/read/answerOrigin';
import { EntityService } from '../services/EntityService';

export interface Reading<T> {
  readonly records: readonly T[];
  /** True when both sides were read, and no kept answer stood in for the server's. */
  readonly isCertain: boolean;
}
/** The records of both sides. What is missing in them does not exist if `isRead`, as far as this device can know. */
export interface MergedReading<T> extends Reading<T> {
  /** True when both sides were read, be it from a kept answer. */
  readonly isRead: boolean;
}
interface Keyed {
  readonly PrimaryKey?: unknown;
}

const keyOf = ({ PrimaryKey }: Keyed): string => String(PrimaryKey).toUpperCase();

/** The records of an answer, one for each key, with what the device has changed since it was asked for. */
export function withChanges<T extends Keyed>(
  table: string,
  ofServer: readonly T[],
  changes: readonly EntityUploadRecord[],
): T[] {
  const askedAt = askedAtOf(ofServer);
  const byKey = new Map(ofServer.map((record) => [keyOf(record), record]));
  for (const change of changes) {
    const key = keyOf(change.entityMap[table] ?? {});
    const record = withNews(change, table, byKey.get(key), askedAt);
    if (isGone(change, askedAt)) byKey.delete(key);
    else if (record) byKey.set(key, record);
  }
  return [...byKey.values()];
}

/** Waits for both sides and merges them. A side that fails has logged that. Never rejects. */
export async function readWithChanges<T extends Keyed>(
  table: string,
  ofServer: Promise<readonly T[]>,
  changes: Promise<readonly EntityUploadRecord[]>,
): Promise<MergedReading<T>> {
  const [answer, cached] = await Promise.all([ofServer.catch(() => null), changes.catch(() => null)]);
  const isRead = Array.isArray(answer) && cached !== null;
  return {
    records: withChanges(table, Array.isArray(answer) ? answer : [], cached ?? []),
    isRead,
    isCertain: isRead && originOf(answer) === 'SERVER',
  };
}

interface ChangedRecord {
  readonly filterGroupId: string | null | undefined;
  readonly isNew?: boolean;
  /** The record as it was read. */
  readonly known?: EntityRecord;
}

/** The change that saves a record in its assignment's list. What it leaves out keeps its stored value. */
export function changeOf(
  table: string,
  record: EntityRecord,
  { filterGroupId, isNew = false, known }: ChangedRecord,
): EntityUpload {
  const [entityId, assignmentId] = [String(record.PrimaryKey), String(record.ServiceAssignmentID ?? '')];
  return {
    entityId,
    queueId: entityId,
    entityName: table,
    entityMap: { [table]: record },
    ...(known && { known: { [table]: known } }),
    status: isNew ? 'CACHED_NEW' : 'CACHED',
    filterGroupId: filterGroupId || undefined,
    childFilterParams: { P0: assignmentId },
  };
}

/** Saves the change and queues its record: what was changed in it, or all of one that the server may not have. */
export const sendRecord = (table: string, change: EntityUpload): Promise<void> =>
  queueAndMark(change, (record, write) =>
    EntityService.updateToQM(table, changedIn(record)[table] ?? {}, {
      ...write,
      mode: record.serverHasIt === 'YES' ? WebApiModes.UPDATE : WebApiModes.SAVE,
    }),
  );
