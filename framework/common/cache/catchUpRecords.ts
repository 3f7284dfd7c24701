import { currentOwner } from '../../core/auth/owner';
import { type Carrier, readCarriers } from '../../core/queue/carriers';
import type { EntityUploadRecord } from '../records/uploads';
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
  type Verdict,
} from './recordLife';
import { selectUploads } from './uploadRows';

/** What a record shows when its event has stopped and the outcome, with the server's words, is lost. */
const STOPPED = {
  REFUSED: { status: 'QM_SYNC_STOPPED_SINCE_ERROR', errorMsg: 'Error' },
  TIMED_OUT: { status: 'QM_SYNC_STOPPED_SINCE_TIMEOUT', errorMsg: 'ZELK timeout' },
} as const satisfies Record<string, Verdict>;

type Repair = (record: EntityUploadRecord, next: NextRevision) => EntityUploadRecord;

/**
 * Brings the signed-in user's unsent records in line with the core's events, after a kill or a damaged file: one that
 * was queued and not marked is marked, and one with neither event nor outcome waits again.
 */
export async function catchUpRecords(): Promise<void> {
  const owner = currentOwner();
  const records = await selectUploads('revision > arrived_revision ORDER BY revision', [], owner);
  if (!records.length) return;
  // The events are read second: whatever a record says was queued is among them, or among their outcomes.
  const carriers = await readCarriers(owner);
  if (!carriers) return;
  const carrierOf = indexOf(carriers);
  const repairs = records.flatMap((record) => {
    const repair = repairOf(record, carrierOf);
    return repair ? { entityId: record.entityId, updateDate: record.updateDate, repair } : [];
  });
  await inTurn(
    repairs.map(({ entityId }) => entityId),
    () =>
      changeRecords(owner, repairs, ({ updateDate, repair }, stored, next) =>
        stored?.updateDate === updateDate ? repair(stored, next) : undefined,
      ),
  );
}

type CarrierOf = (record: EntityUploadRecord, revision: number) => Carrier | undefined;

/** Finds the last event of a record's save. One that does not say what it carries is found by the record's `eventId`. */
function indexOf(carriers: readonly Carrier[]): CarrierOf {
  const index = new Map<string, Carrier>();
  for (const carrier of carriers) {
    if (!carrier.carries.length) index.set(carrier.eventId, carrier);
    for (const { id, revision, isLast } of carrier.carries)
      if (isLast) index.set(`${id} ${revision}`, carrier);
  }
  return ({ entityId, eventId, queuedRevision }, revision) =>
    index.get(`${entityId} ${revision}`) ?? (revision === queuedRevision ? index.get(eventId) : undefined);
}

function repairOf(record: EntityUploadRecord, carrierOf: CarrierOf): Repair | undefined {
  const { entityId: id, revision, queuedRevision, status } = record;
  const unmarked = isWaiting(record) && carrierOf(record, revision);
  if (unmarked) return (stored) => showingStop(queued(stored, revision, unmarked.eventId), unmarked);
  if (!isOnItsWay(record)) return undefined;
  const carrier = carrierOf(record, queuedRevision);
  if (!carrier)
    return (stored, next) => givenUp(inDoubt(stored), { id, revision: queuedRevision, isLast: true }, next);
  return carrier.stoppedBy && status === 'QM_SYNC_IN_PROGRESS'
    ? (stored) => showingStop(stored, carrier)
    : undefined;
}

const showingStop = (record: EntityUploadRecord, { stoppedBy }: Carrier): EntityUploadRecord =>
  stoppedBy ? failed(record, undefined, STOPPED[stoppedBy]) : record;
