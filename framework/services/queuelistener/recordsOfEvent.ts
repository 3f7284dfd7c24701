import { afterAllTurns } from '../../common/cache/inTurn';
import { LocalCache } from '../../common/cache/LocalCache';
import { TableIDs } from '../../common/constants';
import type { CachedTransaction } from '../../common/records/uploads';
import type { QmEvent } from '../../core/types';
import { addressedBy, recordsIn } from './outcomeTables';

/** The ids of the records that an event concerns. */
export async function recordsOfEvent(event: QmEvent): Promise<readonly string[]> {
  // An event that does not say what it carries is known by the record's `eventId`, which may not be written yet.
  if (!event.carries.length) await afterAllTurns();
  const addressed = addressedBy(event);
  if (typeof addressed !== 'string') return addressed;
  const found = await (addressed === 'CLOSING' ? closingOf(event) : statusChangesOf(event));
  return found.map(({ entityId }) => entityId);
}

async function closingOf({ queueId }: QmEvent): Promise<readonly CachedTransaction[]> {
  return (await LocalCache.getCachedCompleteAssignment(queueId, 'QM_SYNC_IN_PROGRESS', '')).slice(0, 1);
}

async function statusChangesOf(event: QmEvent): Promise<readonly CachedTransaction[]> {
  const [posted] = recordsIn(event, TableIDs.ServiceAssignmentElement);
  if (!posted) return [];
  const queued = await LocalCache.getChangeStatusTransactionsPerAssignment(
    event.queueId,
    'QM_SYNC_IN_PROGRESS',
    '',
  );
  const same = queued.filter(
    ({ currentEntities }) =>
      String(currentEntities?.ServiceAssignmentElement?.Status) === String(posted.Status),
  );
  // An assignment can come to the same status twice.
  const own = same.filter(({ dataForCache }) => dataForCache.eventId === event.eventId);
  return own.length ? own : same;
}
