// Which queued changes are given up unsent when their turn comes. Their records wait on.
import { assignmentOf } from '../../common/cache/jobOf';
import { newParents, unsentRecordsOf } from '../../common/cache/overtaking';
import { isInNoQueue, isWaiting } from '../../common/cache/recordLife';
import { isKeptInRecords } from '../../common/cache/sharedRecords';
import type { EntityUploadRecord } from '../../common/records/uploads';
import { environment } from '../../core/environment';
import { deliverOutcomes } from '../../core/queue/outcomes';
import type { StoredEvent } from '../../core/queue/storedEvent';
import { zelk } from '../../core/zelk';
import { type Fate, fateOfStatus } from '../assignments/fateOfStatus';
import { steersWork, takenAway } from '../assignments/takenAway';
import { listedElements } from '../assignments/whoseJob';

type Records = readonly EntityUploadRecord[];

/** How long one answer of the technician's list serves all that waits. */
const LIST_HOLDS_FOR_MS = 60_000;

/**
 * Whether an event carries an earlier save of a record whose removal waits. The app was killed before that could take the
 * event out of its queue. The removal's own event may get its turn before the record is marked.
 */
const isOfRemoved = ({ carries }: StoredEvent, records: Records): boolean =>
  carries.some(({ id, revision }) =>
    records.some((one) => one.entityId === id && one.isRemoved && isWaiting(one) && one.revision > revision),
  );

/**
 * Whether an event would arrive before its parent. The parent's creation was then given up: it is in no queue, or was queued
 * anew after this event.
 */
async function hasLostItsParent(event: StoredEvent, unsent: Records): Promise<boolean> {
  const { owner, queueId, dependedQueueId } = event;
  const records = unsent.map((record) => ({ ...record, queueId, parentQueueId: dependedQueueId }));
  if (!(await newParents(owner, records)).length) return false;
  await deliverOutcomes(); // the parent may not have heard yet what became of it
  const parents = await newParents(owner, records);
  const [own = [], before = []] = await Promise.all([queueId, dependedQueueId].map(zelk.queue.getEvents));
  const later = [...own.filter(({ type }) => type === 'CREATE'), ...before];
  const queuedLater = later.flatMap(({ carries }) => carries.map(({ id }) => id));
  return parents.some((parent) => isInNoQueue(parent) || queuedLater.includes(parent.entityId));
}

/** Whether an event is given up; of a status that its work does not take, with what becomes of it. */
export async function isObsolete(
  event: StoredEvent,
): Promise<boolean | { readonly reason: Fate } | 'UNANSWERED'> {
  const records = await unsentRecordsOf(event);
  const isLost = isOfRemoved(event, records) || (await hasLostItsParent(event, records));
  const status = records.find(steersWork);
  if (!(isLost || status) || !(await isKeptInRecords(event))) return false;
  if (isLost || !status) return isLost;
  const since = Math.max(Date.parse(event.createDate), environment.now() - LIST_HOLDS_FOR_MS);
  const reason = await fateOfStatus(status, listedElements(status.filterGroupId, since), 'WAIT_FOR_NETWORK');
  if (reason === 'ASK_LATER') return 'UNANSWERED';
  takenAway[reason === 'KEEP' ? 'add' : 'remove'](assignmentOf(status));
  return reason !== 'SEND' && { reason };
}
