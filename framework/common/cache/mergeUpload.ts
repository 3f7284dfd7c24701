import { keyOf, rowsIn } from '../../core/queue/sameRecord';
import type { QmEvent, ReplacedUse } from '../../core/types';
import { isToBeHandedIn, ServiceAssignmentReportedTimeStatus as TimeStatus } from '../constants/statuses';
import { NO_EVENT_ID } from '../constants/sync';
import { isSentStatus } from '../constants/syncStatuses';
import { type EarlierNotes, earlierNotesOf } from '../entities/earlierNotes';
import { mergeEntityMaps, mergeRecords } from '../entities/entityMaps';
import { hasNotesDue, isOnlyShown, progressOf } from '../entities/news';
import { enteredOver, replacedByRest, replacedUseOf } from '../entities/replacedUse';
import type {
  EntityMap,
  EntityRecord,
  EntityUpload,
  EntityUploadRecord,
  RecordLife,
} from '../records/uploads';

const NOTEBOOK = 'ServiceRepairNotebook';
const TIME_REPORT = 'ServiceAssignmentReportedTime';

/** A record of which nothing is known but its id. */
export const blankRecord = (entityId: string): EntityUploadRecord => ({
  entityId,
  queueId: '',
  parentQueueId: '',
  eventId: NO_EVENT_ID,
  entityName: '',
  entityMap: {},
  knownSince: {},
  sentWith: {},
  status: 'CACHED',
  errorMsg: '',
  parentStatus: '',
  parentErrorMsg: '',
  filterGroupId: '',
  childFilterParams: {},
  linkEntityName: '',
  linkEntityId: '',
  linkEntityParams: {},
  updateDate: 0,
  revision: 0,
  queuedRevision: 0,
  arrivedRevision: 0,
  serverHasIt: 'YES',
  isRemoved: false,
  isBeingQueued: false,
});

export function lifeOf(record: EntityUploadRecord): RecordLife {
  const { revision, queuedRevision, arrivedRevision, serverHasIt, isRemoved, isBeingQueued } = record;
  return { revision, queuedRevision, arrivedRevision, serverHasIt, isRemoved, isBeingQueued };
}

const isSame = (one: unknown, other: unknown): boolean => (one ?? null) === (other ?? null);
/** Columns that ask the office for something, and ask again when they are repeated. */
const ASKING: readonly string[] = ['ForApproval', 'SubmitForApproval'];

/** When the server took a column, 0 for one that was only read; undefined while its change waits or is on its way. */
function takenAt(stored: EntityUploadRecord, table: string, column: string): number | undefined {
  if (!(column in (stored.entityMap[table] ?? {}))) return 0;
  const isOfServer = isSentStatus(stored.status) || (isOnlyShown(stored) && stored.serverHasIt === 'YES');
  const isTaken = isOfServer && !(table === NOTEBOOK && hasNotesDue(stored));
  return stored.knownSince[table]?.[column] ?? (isTaken ? stored.updateDate : undefined);
}

/** The texts from which a change of repair notes was made; undefined when it changes none. */
function notesBefore(change: Partial<EntityUpload>, stored: EntityUploadRecord): EarlierNotes | undefined {
  const { TextData: told } = change.entityMap?.[NOTEBOOK] ?? {};
  const { TextData: kept } = stored.entityMap[NOTEBOOK] ?? {};
  const { TextData: read } = { TextData: kept, ...change.known?.[NOTEBOOK] };
  if (told === undefined || isSame(told, read)) return undefined;
  if (takenAt(stored, NOTEBOOK, 'TextData') !== undefined) return { ofOffice: String(read ?? ''), own: [] };
  const { ofOffice = '', own = [] } = earlierNotesOf(stored) ?? {};
  return { ofOffice, own: [...own, String(kept ?? '')] };
}

/**
 * The record's columns with those that the change tells. One that it only repeats, as it was read, is not changed: it stays
 * known, or waits on as it was saved before.
 */
function mergeColumns(
  change: Partial<EntityUpload>,
  stored: EntityUploadRecord,
): Pick<EntityUploadRecord, 'entityMap' | 'knownSince' | 'sentWith'> {
  const { entityMap: told, revision } = change;
  if (!told) {
    const { entityMap, knownSince, sentWith } = stored;
    return { entityMap, knownSince, sentWith };
  }
  // A change with a revision is a copy of the stored record.
  const known = revision === undefined ? change.known : stored.entityMap;
  const entityMap = mergeEntityMaps(stored.entityMap, told);
  const knownSince: Record<string, Record<string, number>> = {};
  const sentWith: Record<string, Record<string, number>> = {};
  for (const [table, record = {}] of Object.entries(entityMap)) {
    const before = stored.entityMap[table] ?? {};
    const times: Record<string, number> = {};
    const revisions: Record<string, number> = {};
    for (const column of Object.keys(record)) {
      const value = told[table]?.[column];
      const read = known?.[table] ?? {};
      const isAsked = revision === undefined && ASKING.includes(column);
      // A column that is not among those that were read is told, also when it is emptied.
      const isRepeated = column in read && isSame(value, read[column]) && !isAsked;
      if (value !== undefined && !isRepeated) continue;
      const since = takenAt(stored, table, column);
      if (since !== undefined) {
        times[column] = since;
        continue;
      }
      record[column] = before[column];
      const savedWith = stored.sentWith[table]?.[column] ?? stored.revision;
      if (savedWith) revisions[column] = savedWith;
    }
    if (Object.keys(times).length) knownSince[table] = times;
    if (Object.keys(revisions).length) sentWith[table] = revisions;
  }
  return { entityMap, knownSince, sentWith };
}

/** Whether an event with this row hands the time report in. */
const isHandIn = (row: unknown, report: EntityRecord): boolean =>
  'ForApproval' in Object(row) && isToBeHandedIn(report);

/**
 * The record after the server has taken an event of that save: what the event has said, and nobody has changed since, is
 * not sent once more. Hours that the event has handed in are the office's from then on, also before that says so itself.
 */
export function withTaken(
  record: EntityUploadRecord,
  event: QmEvent,
  revision: number,
  now: number,
): EntityUploadRecord {
  const knownSince = { ...record.knownSince };
  const entityMap = { ...record.entityMap };
  for (const row of rowsIn(event)) {
    const [table, told = {}] =
      Object.entries(record.entityMap).find(([, own]) => keyOf(own) === keyOf(row)) ?? [];
    if (!table || !keyOf(row)) continue;
    const isTaken = (column: string): boolean =>
      column in Object(row) &&
      (record.revision <= revision || (record.sentWith[table]?.[column] ?? revision + 1) <= revision);
    const taken = Object.keys(told).filter(isTaken);
    knownSince[table] = { ...Object.fromEntries(taken.map((column) => [column, now])), ...knownSince[table] };
    if (table !== TIME_REPORT || record.revision > revision || !isHandIn(row, told)) continue;
    entityMap[table] = { ...told, Status: TimeStatus.ForApproval };
    knownSince[table] = { ...knownSince[table], Status: now };
  }
  return { ...record, entityMap, knownSince };
}

/**
 * What the used quantity, `now` so much, takes the place of. Entered over this device's last one, it counts from where that did:
 * the office may have booked a part of that before it arrived. One that was only read is what was left of it then: in all, it is
 * as much as before.
 */
function usedBefore(
  change: Partial<EntityUpload>,
  stored: EntityUploadRecord,
  now: unknown,
): ReplacedUse | undefined {
  const [read, before] = [replacedUseOf(change), replacedUseOf(stored)];
  if (!read || !before) return read ?? replacedByRest(stored, now);
  if (progressOf(stored, 'ServiceLine', 'UsedQty') === 'DRAFT') return before;
  const last = Number(stored.entityMap.ServiceLine?.UsedQty);
  return read.unbooked === last ? enteredOver(before, last, read.reported) : read;
}

/** The record's other values with those of the change. What a save corrects, and the notes before it, are known with it alone. */
function mergeParams(
  change: Partial<EntityUpload>,
  record: EntityUploadRecord,
  { ServiceLine: line }: EntityMap,
): EntityRecord {
  const params = mergeRecords(record.linkEntityParams, change.linkEntityParams);
  if (!change.entityMap || change.revision !== undefined) return params;
  const { correction } = change.linkEntityParams ?? {};
  return {
    ...params,
    correction,
    earlierNotes: notesBefore(change, record) ?? params.earlierNotes,
    replacedUse: usedBefore(change, record, line?.UsedQty),
  };
}

/** Lays a change over a record: what it leaves out stays, its maps are merged, and the record's life is not its to set. */
export function mergeUpload(change: Partial<EntityUpload>, record: EntityUploadRecord): EntityUploadRecord {
  const { known: _, typed: __, ...fields } = change;
  const given = Object.entries(fields).filter(([, value]) => value !== undefined && value !== null);
  const columns = mergeColumns(change, record);
  return {
    ...record,
    ...(Object.fromEntries(given) as Partial<EntityUploadRecord>),
    ...lifeOf(record),
    entityId: record.entityId,
    updateDate: record.updateDate,
    ...columns,
    linkEntityParams: mergeParams(change, record, columns.entityMap),
  };
}

/** Whether two states of a record would be sent alike. A status change keeps its request's body in P1. */
export function hasSameContent(one: EntityUploadRecord, other: EntityUploadRecord): boolean {
  const contentOf = ({ entityMap, childFilterParams }: EntityUploadRecord) =>
    JSON.stringify([entityMap, childFilterParams.P1 || null]);
  return contentOf(one) === contentOf(other);
}
