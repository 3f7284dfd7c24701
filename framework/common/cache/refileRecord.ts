import { withdrawRecord } from '../../core/queue/giveUp';
import type { EntityUploadRecord } from '../records/uploads';
import { upper } from './cacheDatabase';
import { changeRecords, ownerOf } from './changeRecords';
import { inTurn } from './inTurn';
import { isOnItsWay, refiled } from './recordLife';

/**
 * Files an unsent new record under other work, where it waits: to be queued at once if it was queued before. `rename` gives
 * its content with the keys of that work. One of which anything may have reached the server stays where it is; gives whether
 * it was moved.
 */
export async function refileRecord(
  entityId: string,
  rename: (record: EntityUploadRecord) => EntityUploadRecord,
): Promise<boolean> {
  const owner = ownerOf([{ entityId }]);
  return inTurn([entityId], async () => {
    const [record] = await changeRecords(owner, [{ entityId }], (_, stored) => stored);
    if (!record) return false;
    const withdrawn = { owner, id: upper(entityId), eventId: record.eventId };
    if ((await withdrawRecord(withdrawn, 'REMOVAL')).isInDoubt) return false;
    const moved = await changeRecords(
      owner,
      [{ entityId }],
      (_, stored, next) => stored && refiled(rename(stored), next, isOnItsWay(record)),
    );
    return moved.length > 0;
  });
}
