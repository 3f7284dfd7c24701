// Deletes unsent changes. Only for what the technician has asked for or confirmed.
import { LocalCache } from '../../common/cache/LocalCache';
import { discardChange } from '../../common/cache/removeRecord';
import { TableIDs, TransactionQueueStatus } from '../../common/constants';
import type { EntityListItem, EntityUploadRecord } from '../../common/records/uploads';
import { assignmentOf } from '../transactions/assignmentOf';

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

/** Deletes changes with their requests, and with the times and meter readings that were noted beside them. */
export async function discardChanges(entityIds: readonly string[]): Promise<void> {
  for (const entityId of entityIds) {
    const record = await LocalCache.getEntityUpload(entityId);
    const timeId = statusTimeOf(record);
    // What was noted goes first: killed in between, the change is still there to be deleted once more.
    if (timeId) await LocalCache.removeServiceAssignmentTime(String(timeId));
    await LocalCache.removeTimeReportByLineID(entityId);
    if (record) await LocalCache.removeEquipmentMeterReading(assignmentOf(record), entityId);
    await discardChange(entityId);
  }
}

/** Deletes the changes that belong to an assignment, but not its own record. */
export async function discardChangesOf(assignmentId: string): Promise<void> {
  const ids = (await unsentChangesOf(assignmentId)).map(({ entityId }) => entityId);
  await discardChanges(ids.filter((id) => id !== assignmentId.toUpperCase()));
}
