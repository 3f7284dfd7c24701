// What time reports and cost lines share: they belong to an assignment, and are read together with their changes.
import { queueAndMark } from '../common/cache/queueAndMark';
import { WebApiModes } from '../common/constants';
import { isUnsentStatus } from '../common/constants/syncStatuses';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { EntityDefaultValues } from '../common/entities/EntityDefaultValues';
import type { EntityRecord, EntityUpload, EntityUploadRecord } from '../common/records/uploads';
import { ParseUtils } from '../common/utils/ParseUtils';
import { RequestError } from '../core/errors';
import { originOf } from '../core/read/answerOrigin';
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
interface Versioned {
  readonly PrimaryKey?: unknown;
  readonly UpdateDATE?: unknown;
}

const keyOf = ({ PrimaryKey }: Versioned): string => String(PrimaryKey).toUpperCase();
const timeOf = (record: Versioned): number => ParseUtils.parseFloat(record.UpdateDATE);

/** The server's records with the device's changes, one for each key. An unsent change wins, otherwise the later one. */
export function withChanges<T extends Versioned>(
  table: string,
  ofServer: readonly T[],
  changes: readonly EntityUploadRecord[],
): T[] {
  const byKey = new Map(ofServer.map((record) => [keyOf(record), record]));
  for (const { entityMap, status } of changes) {
    const own = entityMap[table] as T | undefined;
    if (!own) continue;
    const held = byKey.get(keyOf(own));
    if (!held || isUnsentStatus(status) || timeOf(held) < timeOf(own))
      byKey.set(keyOf(own), { ...held, ...own });
  }
  return [...byKey.values()];
}

/** Waits for both sides and merges them. A side that fails has logged that. Never rejects. */
export async function readWithChanges<T extends Versioned>(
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

/** A new record with a key of its own. When the server's template is out of reach, it starts without one. */
export async function newRecord(table: string): Promise<EntityRecord> {
  const template = await EntityService.create(table).catch((error: unknown) => {
    const status = error instanceof RequestError ? error.status : undefined;
    if (status && status < 500) throw error;
    LoggerUtils.warn(`[assignmentRecords - newRecord] There is no template of ${table}`);
    return {};
  });
  return EntityDefaultValues.updateSingleEntityDefaultValues<EntityRecord>(template);
}

/** The change that saves a record in its assignment's list. What it leaves out keeps its stored value. */
export function changeOf(
  table: string,
  record: EntityRecord,
  { filterGroupId, isNew = false }: { filterGroupId: string | null | undefined; isNew?: boolean },
): EntityUpload {
  const [entityId, assignmentId] = [String(record.PrimaryKey), String(record.ServiceAssignmentID ?? '')];
  return {
    entityId,
    queueId: entityId,
    entityName: table,
    entityMap: { [table]: record },
    status: isNew ? 'CACHED_NEW' : 'CACHED',
    filterGroupId: filterGroupId || undefined,
    childFilterParams: { P0: assignmentId },
  };
}

/** Saves the change and queues its record for the table's "Save", which takes new and known records alike. */
export const sendAsSave = (table: string, change: EntityUpload): Promise<void> =>
  queueAndMark(change, ({ entityMap }, write) =>
    EntityService.updateToQM(table, entityMap[table] ?? {}, { ...write, mode: WebApiModes.SAVE }),
  );
