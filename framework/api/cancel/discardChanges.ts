// Deletes unsent changes. Only for what the technician has asked for or confirmed.
import { upper } from '../../common/cache/cacheDatabase';
import { assignmentOf } from '../../common/cache/jobOf';
import { LocalCache } from '../../common/cache/LocalCache';
import { isUnsent } from '../../common/cache/recordLife';
import { discardChange } from '../../common/cache/removeRecord';
import { byRefusedRequest, metersReadOn } from '../../common/cache/sharedRecords';
import { isUnderWay, TableIDs, TransactionQueueStatus } from '../../common/constants';
import { dropUploadFile } from '../../common/device/uploadContent';
import type { EntityListItem, EntityUploadRecord } from '../../common/records/uploads';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { fileToSend } from '../../services/executor/queueRequest';
import { endRunning } from '../time/endRunning';

const NO_LIMIT = -1;

/** Reads an assignment's unsent changes, the newest first: deleted in this order, none is sent for want of an older one. */
export async function unsentChangesOf(assignmentId: string): Promise<EntityUploadRecord[]> {
  const changes = await LocalCache.retrieveCacheTransactionsWithServiceAssignmentID(
    assignmentId,
    NO_LIMIT,
    0,
    TransactionQueueStatus.all.id,
    0,
    0,
  );
  return changes.map(({ dataForCache }) => dataForCache).sort((one, other) => other.revision - one.revision);
}

/** The key of the status time that a status change has in its request. */
function statusTimeOf(record: EntityUploadRecord | null): unknown {
  const body = record?.childFilterParams.P1;
  const items: readonly EntityListItem[] = Array.isArray(body) ? body : [];
  return items.find(({ TableID }) => TableID === TableIDs.ServiceAssignmentTime)?.Value.PrimaryKey;
}

/** Ends the time that runs since a status, if the technician has begun nothing else on the job since. */
async function endTimeSince(
  { entityMap, childFilterParams }: EntityUploadRecord,
  timeId: string,
): Promise<void> {
  if (!isUnderWay(Number(entityMap.ServiceAssignmentElement?.Status))) return;
  const assignmentId = assignmentOf({ childFilterParams });
  const last = await LocalCache.getLastStart(assignmentId, UserLocalStorage.getCrmUserId() ?? '');
  if (upper(last?.timeId) === upper(timeId)) await endRunning(assignmentId);
}

/** The ids of the unsent documents that tie a signature's picture to its assignment. Alone they would name nothing. */
async function documentsOf(picture: EntityUploadRecord | null): Promise<string[]> {
  if (!picture?.entityMap.Signature || !isUnsent(picture)) return [];
  return (await unsentChangesOf(assignmentOf(picture)))
    .filter(({ entityMap }) => upper(entityMap.ServiceAssignmentDocument?.GUVIdentifier) === picture.entityId)
    .map(({ entityId }) => entityId);
}

/**
 * Deletes changes with their requests, and with the times, meter readings and documents that were noted beside them. Of a record
 * that several requests share it is the one that shows or, with `jobId`, all that was entered for that job.
 */
export async function discardChanges(entityIds: readonly string[], jobId?: string): Promise<void> {
  for (const entityId of entityIds) {
    const stored = await LocalCache.getEntityUpload(entityId);
    const [record = null] = stored ? await byRefusedRequest([stored]) : [];
    const timeId = statusTimeOf(record);
    // What was noted goes first: killed in between, the change is still there to be deleted once more.
    for (const documentId of await documentsOf(record)) await discardChange(documentId);
    if (record && timeId) {
      await endTimeSince(record, String(timeId));
      await LocalCache.removeServiceAssignmentTime(String(timeId));
    }
    await LocalCache.removeTimeReportByLineID(entityId);
    if (record) await LocalCache.removeEquipmentMeterReading(jobId ?? assignmentOf(record), entityId);
    await discardChange(entityId, jobId);
    // A refused deletion that is given up leaves the signature where it is.
    if (record?.entityName === 'DeleteDocument') await discardChange(record.queueId);
    const file = record && fileToSend(record);
    if (file) await dropUploadFile(file);
  }
}

/** Deletes the unsent changes of an assignment. Of new work that is taken back, the removals are left that this has begun with. */
export async function discardChangesOf(assignmentId: string, isTakenBack: boolean): Promise<void> {
  const id = upper(assignmentId);
  const changes = (await unsentChangesOf(id)).filter(({ isRemoved }) => !isTakenBack || !isRemoved);
  await discardChanges([...changes.map(({ entityId }) => entityId), ...(await metersReadOn(id))], id);
}
