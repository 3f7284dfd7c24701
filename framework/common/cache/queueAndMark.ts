import { currentOwner } from '../../core/auth/owner';
import { environment } from '../../core/environment';
import { type EntitySyncStatus, NO_EVENT_ID } from '../constants/sync';
import type { EntityUpload } from '../records/uploads';
import { upper, write } from './cacheDatabase';
import { keepChange, ownerOf } from './keepChange';

/** From these a change is sent again. */
const WAITING: ReadonlySet<EntitySyncStatus | undefined> = new Set([
  'CACHED',
  'CACHED_NEW',
  'CACHED_SERVICE_REPORT',
  'CACHED_SERVICE_REPORT_FAILED',
]);

/**
 * Keeps a change, queues it, and marks it as being sent. `send` queues it and gives the event's id.
 *
 *     kept, waiting ──► in the queue ──► marked
 *          │ killed          │ killed
 *          ▼                 ▼
 *     sent later         sent by the queue, and perhaps once more later
 */
export async function queueAndMark(change: EntityUpload, send: () => Promise<string>): Promise<void> {
  const owner = ownerOf(change);
  const kept = await keepChange(owner, change.entityId, (stored) => {
    const status = change.status ?? stored?.status;
    return { ...change, eventId: NO_EVENT_ID, status: status && WAITING.has(status) ? status : 'CACHED' };
  });
  if (currentOwner() !== owner)
    throw new Error(`The change of ${kept.entityId} waits for its user to be back`);
  const eventId = await send();
  // The server may have answered already; what came of the change then stands in the record.
  await write(
    `UPDATE entity_upload SET status = 'QM_SYNC_IN_PROGRESS', event_id = ?, update_date = max(?, update_date + 1)
      WHERE owner = ? AND entity_id = ? AND update_date = ?`,
    [eventId, environment.now(), owner, upper(kept.entityId), kept.updateDate],
  );
}
