// What keeps a change from overtaking an earlier one that it needs on the server.
import type { Load } from '../../core/queue/hooks';
import type { EntityUploadRecord } from '../records/uploads';
import { upper } from './cacheDatabase';
import { assignmentOf } from './jobOf';
import { selectUploads } from './uploadRows';

const AMONG = 'entity_id IN (SELECT value FROM json_each(?))';

/** The unsent records that an event carries. */
export async function unsentRecordsOf({ owner, carries }: Load): Promise<EntityUploadRecord[]> {
  if (!carries.length) return [];
  const ids = JSON.stringify(carries.map(({ id }) => id));
  return selectUploads(`${AMONG} AND revision > arrived_revision`, [ids], owner);
}

/**
 * What these records need on the server, as far as that may lack it: their assignment, and the records that their queues
 * are named after. Records that travel together do not wait for each other.
 */
export async function newParents(
  owner: string,
  records: readonly EntityUploadRecord[],
): Promise<EntityUploadRecord[]> {
  const ownIds = records.map(({ entityId }) => entityId);
  const ids = records
    .flatMap((record) => [record.parentQueueId, record.queueId, assignmentOf(record)])
    .filter((id) => id && !ownIds.includes(id));
  return ids.length ? selectUploads(`${AMONG} AND server_has_it <> 'YES'`, [JSON.stringify(ids)], owner) : [];
}

/** Gives the queue in which the last request of a new assignment's creation stands. */
function endOfCreation({ entityId, linkEntityParams }: EntityUploadRecord): string {
  const creation = linkEntityParams.creation as { requests: readonly { queueId: string }[] } | undefined;
  return upper(creation?.requests.at(-1)?.queueId ?? entityId);
}

/** Gives the queue that a record's request waits for: that of a new parent of its own, else its new assignment's. */
export function queueBefore(record: EntityUploadRecord, parents: readonly EntityUploadRecord[]): string {
  const { queueId, parentQueueId } = record;
  const assignment = parents.find(({ entityId }) => entityId === assignmentOf(record));
  const hasOwnParent = parents.some((parent) => parent !== assignment && parent.entityId === parentQueueId);
  const end = assignment && !hasOwnParent ? endOfCreation(assignment) : queueId;
  return end === queueId ? parentQueueId : end;
}
