import { currentOwner } from '../../core/auth/owner';
import { type Carrier, readCarriers } from '../../core/queue/carriers';
import { isFailedStatus } from '../constants/syncStatuses';
import { getString } from '../facts/texts';
import type { EntityUploadRecord } from '../records/uploads';
import { readRows, write } from './cacheDatabase';
import { changeRecords } from './changeRecords';
import { inTurn } from './inTurn';
import {
  failed,
  givenUp,
  inDoubt,
  isOnItsWay,
  isWaiting,
  type NextRevision,
  queued,
  type Revisions,
  type Verdict,
} from './recordLife';

/** What a record shows while the server has never said how its change has ended. */
export const notConfirmedText = (): string => getString('MessageBox_NotConfirmed', 'ZELK timeout');

/** What a record shows when its event has stopped and the outcome, with the server's words, is lost. */
const STOPPED = {
  REFUSED: { status: 'QM_SYNC_STOPPED_SINCE_ERROR', words: () => 'Error' },
  TIMED_OUT: { status: 'QM_SYNC_STOPPED_SINCE_TIMEOUT', words: notConfirmedText },
} as const satisfies Record<string, Pick<Verdict, 'status'> & { words(): string }>;

/** An unsent record without its content: a start may find thousands. */
type Life = Revisions & Pick<EntityUploadRecord, 'entityId' | 'eventId' | 'status' | 'updateDate'>;
const UNSENT = `SELECT entity_id AS entityId, event_id AS eventId, status, update_date AS updateDate, revision,
  queued_revision AS queuedRevision, arrived_revision AS arrivedRevision
  FROM entity_upload WHERE owner = ? AND revision > arrived_revision ORDER BY revision`;

/** Due once the device could not note that a record is in its queue: sent again by the next upload, it would arrive twice. */
export const catchingUp = { isDue: false };

type Repair = (record: EntityUploadRecord, next: NextRevision) => EntityUploadRecord;

/**
 * Brings the signed-in user's unsent records in line with the core's events, after a kill or a damaged file: one that
 * was queued and not marked is marked, and one with neither event nor outcome waits again.
 */
export async function catchUpRecords(): Promise<void> {
  const owner = currentOwner();
  const records = await readRows<Life>(UNSENT, [owner]);
  if (!records.length) return;
  // The events are read second: whatever a record says was queued is among them, or among their outcomes.
  const carriers = await readCarriers(owner);
  if (!carriers) throw new Error('Some unsent changes still lie aside');
  const known = indexOf(carriers);
  const repairs = records.flatMap((record) => {
    const repair = repairOf(record, known);
    return repair ? { entityId: record.entityId, updateDate: record.updateDate, repair } : [];
  });
  const repaired = await inTurn(
    repairs.map(({ entityId }) => entityId),
    () =>
      changeRecords(owner, repairs, ({ updateDate, repair }, stored, next) =>
        stored?.updateDate === updateDate ? repair(stored, next) : undefined,
      ),
  );
  // A record that has moved on meanwhile, by the outcome of an older event for example, may still need its repair.
  if (repaired.length < repairs.length) await catchUpRecords();
}

/** Puts everyone's new records in doubt after events were lost: one may have been sent before it was marked. */
export async function doubtNewRecords(): Promise<void> {
  await write(`UPDATE entity_upload SET server_has_it = 'PERHAPS' WHERE server_has_it = 'NO'`);
}

interface Known {
  /** Finds the last event of a record's save. One that does not say what it carries is found by the `eventId`. */
  carrierOf(record: Life, revision: number): Carrier | undefined;
  /** Why an event of the record rests. Its later ones, which stand behind it, rest too. */
  stopOf(record: Life): Carrier['stoppedBy'];
}

function indexOf(carriers: readonly Carrier[]): Known {
  const index = new Map<string, Carrier>();
  const stops = new Map<string, Carrier['stoppedBy']>();
  for (const carrier of carriers) {
    const { eventId, carries, stoppedBy } = carrier;
    if (!carries.length) index.set(eventId, carrier);
    for (const { id, revision, isLast } of carries) {
      if (isLast) index.set(`${id} ${revision}`, carrier);
      if (stoppedBy) stops.set(id, stoppedBy);
    }
  }
  return {
    carrierOf: ({ entityId, eventId, queuedRevision }, revision) =>
      index.get(`${entityId} ${revision}`) ?? (revision === queuedRevision ? index.get(eventId) : undefined),
    stopOf: ({ entityId, eventId }) => stops.get(entityId) ?? index.get(eventId)?.stoppedBy ?? '',
  };
}

function repairOf(record: Life, { carrierOf, stopOf }: Known): Repair | undefined {
  const { entityId: id, revision, queuedRevision, status } = record;
  const stop = stopOf(record);
  const unmarked = isWaiting(record) && carrierOf(record, revision);
  if (unmarked) return (stored) => showingStop(queued(stored, revision, unmarked.eventId), stop, stored);
  if (!isOnItsWay(record)) return undefined;
  if (!carrierOf(record, queuedRevision))
    return (stored, next) => givenUp(inDoubt(stored), { id, revision: queuedRevision, isLast: true }, next);
  return stop && status === 'QM_SYNC_IN_PROGRESS' ? (stored) => showingStop(stored, stop) : undefined;
}

/** The record with the failure of its stopped event, in the server's words if it had them `before`. */
export function showingStop(
  record: EntityUploadRecord,
  stop: Carrier['stoppedBy'],
  before = record,
): EntityUploadRecord {
  if (!stop) return record;
  const { status } = isFailedStatus(before.status) ? before : STOPPED[stop];
  return failed(record, undefined, { status, errorMsg: before.errorMsg || STOPPED[stop].words() });
}
