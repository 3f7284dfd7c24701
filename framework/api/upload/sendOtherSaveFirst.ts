import { LocalCache } from '../../common/cache/LocalCache';
import { isWaiting } from '../../common/cache/recordLife';
import type { EntityUpload } from '../../common/records/uploads';
import { isToBeCreated } from '../newwork/waitingCreations';
import { sendChange } from './senders';

/** What the change of an assignment's own record is, unless it says otherwise. */
export const REPORT_LINK = 'ServiceErrorReport';

/**
 * Queues what waits in an assignment's record if it takes another request than this change. Creation, report and order
 * number share the record: the one that is sent would mark the others as sent too.
 */
export async function sendOtherSaveFirst({ entityId, linkEntityName }: EntityUpload): Promise<void> {
  const stored = linkEntityName ? await LocalCache.getEntityUpload(entityId) : null;
  if (!stored || !isWaiting(stored)) return;
  if (isToBeCreated(stored) || (stored.linkEntityName || REPORT_LINK) !== linkEntityName)
    await sendChange(stored);
}
