// Several requests may share one pending record: a job's creation, its report and its order's number; and the readings of a
// meter on several jobs. Each is queued before the next is saved, and each can be given up without the others.
import { currentOwner } from '../../core/auth/owner';
import { readCarriers } from '../../core/queue/carriers';
import type { Load } from '../../core/queue/hooks';
import { keyOf, rowsIn } from '../../core/queue/sameRecord';
import type { StoredEvent } from '../../core/queue/storedEvent';
import type { Carried } from '../../core/types';
import { NO_EVENT_ID } from '../constants/sync';
import { isFailedStatus } from '../constants/syncStatuses';
import type { EntityMap, EntityRecord, EntityUploadRecord } from '../records/uploads';
import { StringUtils } from '../utils/StringUtils';
import { showingStop } from './catchUpRecords';
import { assignmentOf } from './jobOf';
import { blankRecord } from './mergeUpload';
import { unsentRecordsOf } from './overtaking';
import { withoutFailure } from './recordLife';

type Pending = EntityUploadRecord;

/** The records of meters, which may be read on several jobs. They belong to a machine, and outlive each of its jobs. */
export const METERS: readonly string[] = ['EquipmentMeter', 'AssignmentMeter', 'AsBuiltStructureMeters'];
export const isMeter = ({ entityName }: Pick<Pending, 'entityName'>): boolean => METERS.includes(entityName);

/** What a shared record says of the request that takes its last save; undefined for a record that has but one. */
export function requestOf(record: Pending): Carried['request'] {
  const { entityId, entityName, linkEntityName, linkEntityId, filterGroupId, childFilterParams } = record;
  const isJob = entityName === 'ServiceAssignment' && StringUtils.isGUID(entityId);
  if (!isJob && !isMeter(record)) return undefined;
  return { entityName, linkEntityName, linkEntityId, filterGroupId, childFilterParams };
}

/** Whether two states of a record are sent by the same request. */
export const isSameRequest = (one: Pending, other: Pending): boolean =>
  isMeter(one)
    ? one.entityName === other.entityName && assignmentOf(one) === assignmentOf(other)
    : one.linkEntityName === other.linkEntityName;

/**
 * Gives records as the technician has to see them. One whose earlier request was refused shows that one, since it holds up
 * what was saved after it. New work stays as it is: nothing of it goes on without its creation.
 */
export async function byRefusedRequest(records: readonly Pending[]): Promise<readonly Pending[]> {
  const isShared = (record: Pending): boolean => record.serverHasIt === 'YES' && Boolean(requestOf(record));
  if (!records.some(isShared)) return records;
  const carriers = (await readCarriers(currentOwner())) ?? [];
  const refusedOf = (record: Pending): Pending | undefined => {
    for (const { carries, lastStop } of carriers) {
      const request = lastStop && carries.find(({ id }) => id === record.entityId)?.request;
      const refused = { ...record, ...request };
      if (request && !isSameRequest(refused, record)) return showingStop(refused, lastStop);
    }
    return undefined;
  };
  return records.map((record) => (isShared(record) && refusedOf(record)) || record);
}

/** Picks from the saves of a record by their request. */
type OfRequest = (save: Pick<Carried, 'request'>) => boolean;

/**
 * Finds what is given up of a record: the request that its row shows or, with all that was entered for a job, what the record
 * has of that.
 */
export function givenUpOf(record: Pending, jobId?: string): OfRequest {
  return ({ request }) => {
    const queued = { ...record, ...request };
    if (jobId === undefined) return isSameRequest(queued, record);
    return !isMeter(record) || assignmentOf(queued) === jobId;
  };
}

/** The job on which a meter was read, by the save that an event carries; undefined for any other record. */
export function readOn({ id, request }: Carried): string | undefined {
  const queued = { ...blankRecord(id), ...request };
  return isMeter(queued) ? assignmentOf(queued) : undefined;
}

/**
 * Whether all that the event carries is kept as unsent records too, from which it can be queued again. A meter's record keeps the
 * reading of its last job alone.
 */
export async function isKeptInRecords(event: Load): Promise<boolean> {
  const records = await unsentRecordsOf(event);
  const isKept = (save: Carried): boolean => {
    const record = records.find(({ entityId }) => entityId === save.id);
    return record !== undefined && [undefined, assignmentOf(record)].includes(readOn(save));
  };
  return event.carries.length > 0 && event.carries.every(isKept);
}

/** The ids of the meters of which a reading on that job stands in a queue, also of those that were read elsewhere since. */
export async function metersReadOn(jobId: string): Promise<string[]> {
  const saves = ((await readCarriers(currentOwner())) ?? []).flatMap(({ carries }) => carries);
  return [...new Set(saves.filter((save) => readOn(save) === jobId).map(({ id }) => id))];
}

/** A save of the record, with the event that carries it. */
interface Carrier {
  readonly event: StoredEvent;
  readonly carried: Carried;
}
const carriersOf = (id: string, events: readonly StoredEvent[]): Carrier[] =>
  events
    .flatMap((event) => {
      const carried = event.carries.find((one) => one.id === id);
      return carried ? { event, carried } : [];
    })
    .sort((one, other) => one.carried.revision - other.carried.revision);

/**
 * The record without the request that was given up: on its way with what the `left` ones of its `queued` events carry. When
 * none of another request is left it is gone, but a meter that was shown before it was read is shown again.
 */
export function withoutRequest(
  record: Pending,
  queued: readonly StoredEvent[],
  left: readonly StoredEvent[],
  isGivenUp: OfRequest,
): Pending | null {
  const carriers = carriersOf(record.entityId, left);
  const all = carriersOf(record.entityId, queued);
  // The last save stays as it is, also if it is in no queue yet.
  if (!isGivenUp({ request: requestOf(record) }))
    return { ...record, ...columnsLeft(record, all, carriers, record.revision) };
  const request = carriers.findLast(({ carried }) => !isGivenUp(carried))?.carried.request;
  const last = carriers.at(-1);
  if (!request && !(isMeter(record) && record.arrivedRevision === 0)) return null;
  const revision = last?.carried.revision ?? 0;
  const rest: Pending = {
    ...record,
    ...request,
    ...columnsLeft(record, all, carriers, revision),
    ...{ revision, queuedRevision: revision, eventId: last?.event.eventId ?? NO_EVENT_ID },
    ...{ isRemoved: false, isBeingQueued: false },
  };
  if (!last)
    return Object.keys(rest.entityMap).length ? { ...rest, status: 'NO_ENTITY_STATUS', errorMsg: '' } : null;
  const isRefused = isFailedStatus(record.status) && left.some(({ state }) => state === 'STOPPED');
  return isRefused ? rest : withoutFailure(rest);
}

/** The columns that the server knows, or that the events which are left bring it. */
function columnsLeft(
  { entityMap, knownSince, sentWith, revision, arrivedRevision }: Pending,
  queued: readonly Carrier[],
  left: readonly Carrier[],
  last: number,
): Pick<Pending, 'entityMap' | 'knownSince' | 'sentWith'> {
  const ids = new Set(left.map(({ event }) => event.eventId));
  const isLeft = (savedWith = revision): boolean => {
    const carrier = queued.find(({ carried }) => carried.revision >= savedWith);
    return savedWith <= arrivedRevision || (carrier ? ids.has(carrier.event.eventId) : last === revision);
  };
  const rest: EntityMap = {};
  const savedBefore: Record<string, Record<string, number>> = {};
  for (const [table, record = {}] of Object.entries(entityMap)) {
    const key = keyOf(record) ?? '';
    const columns: EntityRecord = {};
    const revisions: Record<string, number> = {};
    for (const [column, value] of Object.entries(record)) {
      const savedWith = sentWith[table]?.[column];
      const isKnown = knownSince[table]?.[column] !== undefined;
      if (isKnown || isLeft(savedWith)) {
        columns[column] = value;
        if (!isKnown && savedWith !== undefined && savedWith < last) revisions[column] = savedWith;
        continue;
      }
      // The request that was given up has changed it. An earlier one may have said something else.
      for (const { event, carried } of left) {
        const row = rowsIn(event).find((one) => keyOf(one) === key) as EntityRecord | undefined;
        if (!key || !row || !(column in row)) continue;
        columns[column] = row[column];
        const since = carried.repeats?.[key]?.[column] ?? carried.revision;
        if (since < last) revisions[column] = since;
        else delete revisions[column];
      }
    }
    if (!Object.keys(columns).length) continue;
    rest[table] = columns;
    savedBefore[table] = revisions;
  }
  return { entityMap: rest, knownSince, sentWith: savedBefore };
}
