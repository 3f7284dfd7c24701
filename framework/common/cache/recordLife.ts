import type { Carried } from '../../core/types';
import { type EntitySyncStatus, NO_EVENT_ID } from '../constants/sync';
import { isFailedStatus, isKeptStatus, isUnsentStatus } from '../constants/syncStatuses';
import type { EntityUpload, EntityUploadRecord, RecordLife } from '../records/uploads';
import { blankRecord, hasSameContent, lifeOf, mergeUpload } from './mergeUpload';

/*
 * The life of a pending record. Every save gets a revision, and three of them say where the record stands:
 * `revision` was saved last, `queuedRevision` was handed to a queue last, `arrivedRevision` was completed last.
 *
 *            saved             queued                arrived, carrying `revision`
 *   (none) ───────► WAITING ──────────► ON ITS WAY ──────────────────────────────► SENT, or gone
 *                    ▲ ▲ ▲               │ │  │  ▲                                   │
 *                    │ │ └──── saved ────┘ │  │  │ corrected (queued),               │
 *                    │ └─── givenUp ───────┘  │  │ or resent and arrived             │
 *                    │                 failed ▼  │                                   │
 *                    ├──── saved, givenUp ── FAILED                                  │
 *                    └───────────────────────────────── saved ───────────────────────┘
 *
 *   WAITING      revision > queuedRevision           CACHED, CACHED_NEW
 *   ON ITS WAY   queuedRevision > arrivedRevision    QM_SYNC_IN_PROGRESS
 *   SENT         all three are equal                 QM_SYNC_WITH_SUCCESS, CACHED_SERVICE_REPORT
 *
 * FAILED is a status on top of these: a refusal always shows, changes no content, and a newer save still waits behind
 * it. The success of an older revision marks nothing as sent. A print whose answer was lost has that status with all
 * three equal: only the technician prints again.
 *
 * The functions here are the arrows. The entrances are the only ones that take them:
 *
 *   entityUploads    saved                 queueAndMark   toSend, queued
 *   refileRecord     refiled
 *   removeRecord     removed, queued       settleRecords  arrived, failed, lost, givenUp
 *   catchUpRecords   queued, givenUp, failed
 */

type Pending = EntityUploadRecord;
export type NextRevision = () => number;

/** How far a record has come. */
export type Revisions = Pick<RecordLife, 'revision' | 'queuedRevision' | 'arrivedRevision'>;

export const isWaiting = (life: Revisions): boolean => life.revision > life.queuedRevision;
export const isOnItsWay = (life: Revisions): boolean => life.queuedRevision > life.arrivedRevision;
export const isInNoQueue = (life: Revisions): boolean => life.queuedRevision === 0;
export const isUnsent = (life: Revisions): boolean => life.revision > life.arrivedRevision;

/** The status of a record that waits. A new one stays CACHED_NEW: as an update the server would refuse it for ever. */
const draftStatus = ({ status, serverHasIt }: Pending): EntitySyncStatus => {
  if (isKeptStatus(status) && status !== 'CACHED') return status;
  return serverHasIt === 'YES' ? 'CACHED' : 'CACHED_NEW';
};

/** The record with a new revision that waits, whatever status it brought along. */
const revised = (record: Pending, next: NextRevision): Pending => ({
  ...record,
  status: draftStatus(record),
  eventId: NO_EVENT_ID,
  revision: next(),
  isRemoved: false,
  isBeingQueued: false,
});

/** A record that was not there before, in the state that its status names. */
function created(change: EntityUpload, next: NextRevision): Pending {
  const record = mergeUpload(change, blankRecord(change.entityId));
  if (!isUnsentStatus(record.status))
    return { ...record, serverHasIt: change.serverHasIt ?? record.serverHasIt };
  const revision = next();
  if (!isKeptStatus(record.status)) return { ...record, revision, queuedRevision: revision };
  return { ...record, revision, serverHasIt: record.status === 'CACHED_NEW' ? 'NO' : 'YES' };
}

const isNewWork = ({ serverHasIt, linkEntityParams }: Pending): boolean =>
  serverHasIt !== 'YES' && linkEntityParams.creation !== undefined;
/**
 * Whether the record's last request was refused or, for new work, its creation: that is noted beside it, since what is
 * queued behind it changes the status.
 */
export const hasRefusal = ({ status, linkEntityParams }: Pending): boolean =>
  isFailedStatus(status) || linkEntityParams.isRefused === true;

type Save = (change: EntityUpload, stored: Pending | undefined, next: NextRevision) => Pending;
/** Marks a save that its caller queues at once, in the same write: killed before that, it is queued after the next start. */
const markingDue =
  (save: Save): Save =>
  (change, ...given) => {
    const record = save(change, ...given);
    const isDue = change.isBeingQueued && change.revision === undefined && isWaiting(record);
    return isDue ? { ...record, isBeingQueued: true } : record;
  };

/** The record after a save. A save that neither changes its content nor calls it a draft is no new revision. */
export const saved = markingDue((change, stored, next) => {
  if (!stored) return created(change, next);
  const record = mergeUpload(change, stored);
  const isOnlyShown = stored.status === 'NO_ENTITY_STATUS' && record.status === stored.status;
  if (isOnlyShown) return record;
  if (isKeptStatus(change.status) || !hasSameContent(record, stored)) {
    const { status, eventId, errorMsg } = stored;
    // The card of refused work says so until the correction is on its way.
    const isRefusedWork = isNewWork(stored) && isFailedStatus(status);
    return { ...revised(record, next), ...(isRefusedWork && { status, eventId, errorMsg }) };
  }
  const { status, eventId, knownSince, sentWith } = stored;
  const mayTakeStatus = !isUnsent(stored) || isFailedStatus(record.status);
  return { ...record, knownSince, sentWith, ...(!mayTakeStatus && { status, eventId }) };
});

/** The record after a save that takes the place of all its content. Its older events stay its own. */
export const replaced = markingDue((change, stored, next) => {
  const record = created(change, next);
  if (!stored || !isWaiting(record)) return record;
  return { ...record, ...lifeOf(stored), revision: record.revision, isRemoved: false, isBeingQueued: false };
});

/** The new record after it was filed under other work: it waits there, and no event has it any more. */
export const refiled = (record: Pending, next: NextRevision, isBeingQueued: boolean): Pending => ({
  ...revised({ ...record, status: 'CACHED_NEW', errorMsg: '', parentStatus: '', parentErrorMsg: '' }, next),
  queuedRevision: 0,
  isBeingQueued,
});

/** Whether the change is a copy of the record as it was read, and the record has moved on since. */
export const isStaleCopy = (change: EntityUpload, stored: Pending | undefined): boolean =>
  change.revision !== undefined &&
  (change.revision !== stored?.revision || change.queuedRevision !== stored.queuedRevision);

/**
 * Whether a new record was read while its creation was queued, and that has been given up since. Its sender was chosen
 * to follow the creation: ahead of the next one, its update would be refused for ever.
 */
const hasLostItsCreation = (change: EntityUpload, stored: Pending): boolean =>
  Boolean(change.queuedRevision) && isInNoQueue(stored) && stored.serverHasIt !== 'YES';

/** The record as it is to be queued now; undefined when there is nothing to send. A stale copy is never written back. */
export function toSend(...given: Parameters<typeof contentToSend>): Pending | undefined {
  const record = contentToSend(...given);
  return record && { ...record, isBeingQueued: true };
}

function contentToSend(
  change: EntityUpload,
  stored: Pending | undefined,
  next: NextRevision,
): Pending | undefined {
  if (change.revision !== undefined && stored?.isRemoved) return undefined;
  if (isStaleCopy(change, stored))
    return stored && isWaiting(stored) && !hasLostItsCreation(change, stored) ? stored : undefined;
  const record = stored ? mergeUpload(change, stored) : created(change, next);
  // A save that waits keeps its revision, and so its place in the order, should the app be killed before it is queued.
  const waitsAsItIs = isWaiting(record) && !record.isRemoved && (!stored || hasSameContent(record, stored));
  if (!waitsAsItIs) return revised(record, next);
  return stored ? { ...record, status: stored.status, eventId: stored.eventId } : record;
}

/** The record with its removal waiting to be queued at once; undefined when that is under way or done already. */
export function removed(
  change: EntityUpload,
  stored: Pending | undefined,
  next: NextRevision,
): Pending | undefined {
  if (!stored) {
    return change.revision === undefined
      ? { ...revised(created(change, next), next), isRemoved: true, isBeingQueued: true }
      : undefined;
  }
  if (stored.isRemoved && stored.status === 'QM_SYNC_IN_PROGRESS') return undefined;
  const isStale = isStaleCopy(change, stored);
  // A sync point has read a record whose removal was queued, or taken back by a save, since.
  if (isStale && (stored.isRemoved ? !isWaiting(stored) : change.isRemoved)) return undefined;
  const record = isStale ? stored : mergeUpload(change, stored);
  return { ...revised(record, next), isRemoved: true, isBeingQueued: true };
}

/** The record after that revision was handed to a queue. A quick outcome may have been there first. */
export function queued(record: Pending, revision: number, eventId: string): Pending {
  if (record.queuedRevision >= revision) return record;
  const marked = { ...record, queuedRevision: revision, isBeingQueued: false };
  return isWaiting(marked) ? marked : { ...marked, status: 'QM_SYNC_IN_PROGRESS', eventId, errorMsg: '' };
}

/** The record with the status that its revisions give it, no failure shown. */
export function withoutFailure(record: Pending): Pending {
  return { ...record, errorMsg: '', status: isWaiting(record) ? draftStatus(record) : 'QM_SYNC_IN_PROGRESS' };
}

/** The record after something of it may have reached the server. */
export const inDoubt = (record: Pending): Pending =>
  record.serverHasIt === 'NO' ? { ...record, serverHasIt: 'PERHAPS' } : record;

/** What an outcome writes on a record: its status, and what else belongs to that. */
export type Verdict = Pick<Pending, 'status'> &
  Partial<Pick<Pending, 'errorMsg' | 'entityName' | 'linkEntityParams'>>;

/** The record after the server has completed an event that carried it; null when the record has done its work. */
export function arrived(
  record: Pending,
  { revision, isLast, isAhead }: Carried,
  verdict: Verdict | 'GONE',
): Pending | null {
  const partly: Pending = isAhead ? { ...record, serverHasIt: 'YES' } : inDoubt(record);
  const confirmed: Pending = isLast
    ? {
        ...record,
        serverHasIt: 'YES',
        queuedRevision: Math.max(record.queuedRevision, revision),
        arrivedRevision: Math.max(record.arrivedRevision, revision),
      }
    : partly;
  // A record that stands for a request alone has done its work with it, and so has new work for somebody else.
  const { request, isGoneOnceSent } = record.linkEntityParams;
  const isDone = verdict === 'GONE' || request !== undefined || isGoneOnceSent === true;
  if (!isUnsent(confirmed)) return isDone ? null : mergeUpload({ ...verdict, errorMsg: '' }, confirmed);
  const isOfThisSave = revision === record.revision && verdict !== 'GONE';
  return withoutFailure(isOfThisSave ? mergeUpload({ ...verdict, status: undefined }, confirmed) : confirmed);
}

/** The record after an event was refused or has timed out. `carried` is absent when the event carried nothing of it. */
export function failed(record: Pending, carried: Carried | undefined, verdict: Verdict): Pending {
  const queuedRevision = Math.max(record.queuedRevision, carried?.isLast ? carried.revision : 0);
  const refused = mergeUpload(verdict, { ...record, queuedRevision });
  if (!isNewWork(refused) || !isFailedStatus(refused.status)) return refused;
  return { ...refused, linkEntityParams: { ...refused.linkEntityParams, isRefused: true } };
}

/**
 * The record of a request that must not be repeated, once nobody knows whether the server has got it. It shows that, and
 * waits for nothing.
 */
export function lost(record: Pending, { revision }: Carried, verdict: Verdict): Pending {
  const ended = {
    ...record,
    queuedRevision: Math.max(record.queuedRevision, revision),
    arrivedRevision: Math.max(record.arrivedRevision, revision),
  };
  return isUnsent(ended) ? withoutFailure(ended) : mergeUpload(verdict, ended);
}

/** The record after an event that carried it has ended without proof: it waits again, unless a later event has it. */
export function givenUp(record: Pending, { revision, isLast }: Carried, next: NextRevision): Pending {
  if (revision > record.revision) return record; // that save was discarded, and others of the record are left
  if (revision < record.queuedRevision) return withoutFailure(record);
  const waiting = withoutFailure({ ...record, queuedRevision: record.arrivedRevision, eventId: NO_EVENT_ID });
  // The last event of that save may still arrive, and must not pass for all of it.
  return isLast || record.revision > revision ? waiting : { ...waiting, revision: next() };
}
