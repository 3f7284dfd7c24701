import { environment } from '../../core/environment';
import { giveUpUncreated } from '../../core/queue/giveUp';
import type { Outcome } from '../../core/queue/hooks';
import { leaveOutTaken } from '../../core/queue/leaveOutTaken';
import { isRemoval } from '../../core/queue/sameRecord';
import { mayHaveArrived } from '../../core/queue/storedEvent';
import type { Carried } from '../../core/types';
import { isFailedStatus } from '../constants/syncStatuses';
import type { EntityUploadRecord } from '../records/uploads';
import { changeRecords } from './changeRecords';
import { inTurn } from './inTurn';
import { blankRecord, mergeUpload, withTaken } from './mergeUpload';
import {
  arrived,
  failed,
  givenUp,
  inDoubt,
  isOnItsWay,
  isUnsent,
  isWaiting,
  lost,
  type NextRevision,
  type Verdict,
  withoutFailure,
} from './recordLife';

type Settled = EntityUploadRecord | null | undefined;

/** Writes an event's outcome on the records that it concerns. Done twice, after a kill, it changes nothing more. */
export async function settleRecords(
  outcome: Outcome,
  entityIds: readonly string[],
  verdict: Verdict | 'GONE',
): Promise<void> {
  const items = entityIds.filter(Boolean).map((entityId) => ({ entityId }));
  const { owner, type } = outcome.event;
  await inTurn(entityIds, async () => {
    const records = await changeRecords(owner, items, ({ entityId }, stored, next) =>
      stored ? settle(stored, outcome, verdict, next) : settleMissing(entityId, outcome, verdict),
    );
    // A record may not know yet, after a kill, that a later event has it.
    if (outcome.kind === 'SENT') await leaveOutTaken(outcome.event);
    if (outcome.kind !== 'GIVEN_UP' || type !== 'CREATE') return;
    // A sync point may have queued an update between the creation's end and this.
    for (const record of records)
      if (record.serverHasIt !== 'YES' && isOnItsWay(record)) await giveUpUncreated(owner, record.entityId);
  });
}

/** The save of the record that the event has carried. An event that does not say is known by the record's `eventId`. */
function carriedOf(record: EntityUploadRecord, { event }: Outcome): Carried | undefined {
  if (event.carries.length) return event.carries.find(({ id }) => id === record.entityId);
  const isItsEvent = record.eventId === event.eventId;
  return isItsEvent ? { id: record.entityId, revision: record.queuedRevision, isLast: true } : undefined;
}

function settle(
  record: EntityUploadRecord,
  outcome: Outcome,
  verdict: Verdict | 'GONE',
  next: NextRevision,
): Settled {
  const { kind, event } = outcome;
  const carried = carriedOf(record, outcome);
  if (kind === 'REFUSED' || kind === 'TIMED_OUT')
    return verdict === 'GONE' ? undefined : failed(record, carried, verdict);
  if (kind === 'LOST') return carried && verdict !== 'GONE' ? lost(record, carried, verdict) : undefined;
  const known = mayHaveArrived(event) ? inDoubt(record) : record;
  if (carried && kind === 'SENT') {
    const now = Math.max(environment.now(), record.updateDate + 1); // later than its last save, whatever the clock says
    const isGone = verdict === 'GONE';
    const settled = arrived(
      isGone ? record : withTaken(record, event, carried.revision, now),
      carried,
      verdict,
    );
    return settled ?? (record.isRemoved && isRemoval(event) ? removedSince(record, now) : null);
  }
  if (carried && isUnsent(record) && verdict !== 'GONE')
    return mergeUpload({ ...verdict, status: undefined }, givenUp(known, carried, next));

  // The event proves nothing about what the record still has to send.
  if (kind === 'SENT' && verdict === 'GONE') return isWaiting(record) ? known : null;
  const showsItsFailure =
    isFailedStatus(record.status) && (record.queueId || event.queueId) === event.queueId;
  if (isUnsent(record)) return showsItsFailure ? withoutFailure(known) : known;
  if (kind === 'SENT' && verdict !== 'GONE') return mergeUpload({ ...verdict, errorMsg: '' }, record);
  return showsItsFailure ? withNothingToSend(record) : undefined;
}

/** A removal that has arrived stays, as any change does: an answer for which the server was asked before it still has the record. */
const removedSince = (record: EntityUploadRecord, now: number): EntityUploadRecord => ({
  ...record,
  serverHasIt: 'YES',
  queuedRevision: record.revision,
  arrivedRevision: record.revision,
  status: 'QM_SYNC_WITH_SUCCESS',
  errorMsg: '',
  updateDate: now,
});

/** A record that only showed the failure of an event which was then given up. */
function withNothingToSend(record: EntityUploadRecord): Settled {
  if (!Object.keys(record.entityMap).length || record.linkEntityParams.request !== undefined) return null;
  return { ...record, errorMsg: '', status: record.revision ? 'QM_SYNC_WITH_SUCCESS' : 'NO_ENTITY_STATUS' };
}

/** Makes a record to show an outcome on. One that the technician has deleted comes back only for a failure. */
function settleMissing(entityId: string, { kind, event }: Outcome, verdict: Verdict | 'GONE'): Settled {
  const isNeedless = kind === 'GIVEN_UP' || (kind === 'SENT' && event.carries.length > 0);
  if (isNeedless || verdict === 'GONE') return undefined;
  const options = event.ajaxOptions;
  const about = options.zelk?.about;
  const request = about && { ...about, linkEntityParams: { request: { options } } };
  return mergeUpload({ ...request, ...verdict, queueId: event.queueId }, blankRecord(entityId));
}
