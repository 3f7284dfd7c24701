import { LocalCache } from '../../common/cache/LocalCache';
import type { EntityListItem, EntityRecord } from '../../common/records/uploads';
import { RequestError } from '../../core/errors';
import { deliverOutcomes } from '../../core/queue/outcomes';
import { UNAUTHORIZED } from '../../core/queue/request';
import type { QmEvent } from '../../core/types';
import { ServiceAssignmentService } from '../ServiceAssignmentService';
import { NEW_ASSIGNMENT, NEW_ORDER } from './outcomeTables';
import { recordsOfEvent } from './recordsOfEvent';

/** Statuses by which the server says that it has no such record for this user. */
const NO_SUCH_RECORD: readonly number[] = [400, 403, 404];

/**
 * Whether the server already holds the order or assignment that an event is to create; 'UNCLEAR' when it answers with
 * an error of its own. Rejects without an answer.
 */
export async function hasArrived(creation: QmEvent): Promise<boolean | 'UNCLEAR'> {
  const readCreated = readerOf(creation);
  if (!readCreated || !(await isFirstOfItsRecords(creation))) return false;
  try {
    return Boolean((await readCreated())?.PrimaryKey);
  } catch (error) {
    const status = error instanceof RequestError ? error.status : undefined;
    if (!status || status === UNAUTHORIZED) throw error;
    return NO_SUCH_RECORD.includes(status) ? false : 'UNCLEAR';
  }
}

/** The read that finds what the event creates; undefined for a creation that the server takes twice without harm. */
function readerOf({ url, postData }: QmEvent): (() => Promise<EntityRecord | null>) | undefined {
  const first = Array.isArray(postData) ? (postData as readonly EntityListItem[])[0]?.Value : undefined;
  if (!first) return undefined;
  const { getWorkOrder, getServiceAssignment } = ServiceAssignmentService;
  if (NEW_ORDER.test(url)) return () => getWorkOrder(String(first.ServiceOrderHeadID));
  return NEW_ASSIGNMENT.test(url) ? () => getServiceAssignment(String(first.PrimaryKey)) : undefined;
}

/** Whether no earlier event can have made the record. Otherwise finding it proves nothing about this one, a correction. */
async function isFirstOfItsRecords(creation: QmEvent): Promise<boolean> {
  await deliverOutcomes();
  const records = await Promise.all((await recordsOfEvent(creation)).map(LocalCache.getEntityUpload));
  return records.every(
    (record) =>
      !record || (record.revision ? record.serverHasIt === 'NO' : record.status !== 'CACHED_SERVICE_REPORT'),
  );
}
