import { LocalCache } from '../../common/cache/LocalCache';
import { TransactionQueueStatus } from '../../common/constants';
import type { EntityUpload, EntityUploadRecord } from '../../common/records/uploads';
import { StringUtils } from '../../common/utils/StringUtils';
import { zelk } from '../../core/zelk';
import { STATUS } from './outcomeTables';
import { writeUnless } from './writeOutcome';

const AT_MOST = 1_000;
const { inProgress } = TransactionQueueStatus;

/** Killed between the end of an event and its outcome on the record, the app finds the record still on its way. */
export async function catchUp(): Promise<void> {
  const changes = await LocalCache.retrieveCacheTransactions(AT_MOST, 0, inProgress.id, 0, 0);
  const queues = await zelk.queue.getCurrentState(); // afterwards: what is queued meanwhile is not among the changes
  const waiting = new Set(queues.flatMap(({ events }) => events.map(({ eventId }) => eventId)));
  const stopped = new Set(
    queues.flatMap(({ syncStatus, events }) =>
      syncStatus === 'SYNC_ERROR' ? (events[0]?.eventId ?? []) : [],
    ),
  );
  for (const { dataForCache: change } of changes) {
    const { entityId, eventId } = change;
    const outcome = stopped.has(eventId)
      ? { status: STATUS.REFUSED, errorMsg: 'Error' }
      : !waiting.has(eventId) && { status: sentStatus(change) };
    if (outcome)
      await writeUnless({ entityId, ...outcome }, (stored) => stored.updateDate !== change.updateDate);
  }
}

/** A whole assignment may hold a report that still waits. */
const sentStatus = ({ entityName, entityId }: EntityUploadRecord): EntityUpload['status'] =>
  entityName === 'ServiceAssignment' && StringUtils.isGUID(entityId) ? 'CACHED_SERVICE_REPORT' : STATUS.SENT;
