import { mergeEntityMaps } from '../entities/entityMaps';
import type { EntityMap, EntityUploadRecord } from '../records/uploads';
import { changeRecords, ownerOf } from './changeRecords';
import { inTurn } from './inTurn';
import { isUnsent, toRepeat } from './recordLife';

/**
 * Has a record that has arrived sent once more, as a whole: `ofServer` completes what the device has of it. One that was
 * changed since it was read waits by itself.
 */
export async function repeatRecord(record: EntityUploadRecord, ofServer: EntityMap): Promise<void> {
  await inTurn([record.entityId], () =>
    changeRecords(ownerOf([record]), [record], ({ revision }, stored, next) => {
      if (stored?.revision !== revision || isUnsent(stored)) return undefined;
      return toRepeat({ ...stored, entityMap: mergeEntityMaps(ofServer, stored.entityMap) }, next);
    }),
  );
}
