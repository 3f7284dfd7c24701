import { LocalCache } from '../../common/cache/LocalCache';
import { mergeUpload } from '../../common/cache/mergeUpload';
import { isWaiting } from '../../common/cache/recordLife';
import { isSameRequest } from '../../common/cache/sharedRecords';
import type { EntityUpload, EntityUploadRecord } from '../../common/records/uploads';
import { isToBeCreated } from '../newwork/waitingCreations';
import { sendChange } from './senders';

/** What the change of an assignment's own record is, unless it says otherwise. */
export const REPORT_LINK = 'ServiceErrorReport';

/** Whether the change takes another request than what waits in its record. */
function takesAnother(change: EntityUpload, stored: EntityUploadRecord): boolean {
  const { linkEntityName } = change;
  if (linkEntityName)
    return isToBeCreated(stored) || (stored.linkEntityName || REPORT_LINK) !== linkEntityName;
  return !isSameRequest(mergeUpload(change, stored), stored);
}

/**
 * Queues what waits in a record if it takes another request than this change: the one that is sent would mark the others
 * as sent too. An assignment's creation, report and order number share its record, and a meter's readings on several
 * assignments share that of the meter.
 */
export async function sendOtherSaveFirst(change: EntityUpload): Promise<void> {
  const stored = await LocalCache.getEntityUpload(change.entityId);
  if (stored && isWaiting(stored) && takesAnother(change, stored)) await sendChange(stored);
}
