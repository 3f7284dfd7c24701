// Two questions that keep a change from overtaking an earlier one which is in no queue.
import type { Load } from '../../core/queue/hooks';
import type { EntityUploadRecord } from '../records/uploads';
import { selectUploads } from './uploadRows';

const AMONG = 'entity_id IN (SELECT value FROM json_each(?))';

/** Whether all that the event carries is kept as unsent records too, from which it can be queued again. */
export async function isKeptInRecords({ owner, carries }: Load): Promise<boolean> {
  if (!carries.length) return false;
  const ids = JSON.stringify(carries.map(({ id }) => id));
  const kept = await selectUploads(`${AMONG} AND revision > arrived_revision`, [ids], owner);
  return kept.length === carries.length;
}

/**
 * The records that these queues are named after, as far as the server may lack them. `ownIds` are the records that
 * travel together, and so do not wait for each other.
 */
export async function newParents(
  owner: string,
  queueIds: readonly string[],
  ownIds: readonly string[],
): Promise<EntityUploadRecord[]> {
  const ids = queueIds.filter((id) => id && !ownIds.includes(id));
  return ids.length ? selectUploads(`${AMONG} AND server_has_it <> 'YES'`, [JSON.stringify(ids)], owner) : [];
}
