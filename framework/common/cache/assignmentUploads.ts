// The changes of one assignment, oldest first: they are sent in this order.
import { currentOwner } from '../../core/auth/owner';
import type { EntitySyncStatus } from '../constants/sync';
import type { CachedTransaction, EntityMap, EntityUploadRecord } from '../records/uploads';
import { readRows, upper, write } from './cacheDatabase';
import { IS_UNSENT, logged, selectUploads, toCachedTransaction } from './uploadRows';

const QUEUED = `status IN ('QM_SYNC_IN_PROGRESS', 'QM_SYNC_STOPPED_SINCE_TIMEOUT', 'QM_SYNC_STOPPED_SINCE_ERROR')`;
const DRAFT = `status IN ('CACHED', 'CACHED_NEW')`;
const WAITING = `status IN ('CACHED', 'CACHED_NEW', 'CACHED_SERVICE_REPORT', 'CACHED_SERVICE_REPORT_FAILED')`;

type MapItem = Pick<EntityUploadRecord, 'entityId' | 'entityMap'>;

/** An empty id is no assignment's. */
function uploadsOf(
  operation: string,
  assignmentIds: readonly string[],
  condition: string,
  entityName?: string,
): Promise<EntityUploadRecord[]> {
  const ids = assignmentIds.filter(Boolean).map(upper);
  if (!ids.length) return Promise.resolve([]);
  // The plus signs keep SQLite from taking an index that finds far more than one assignment's changes.
  const named = entityName ? 'AND +entity_name = ?' : '';
  return logged(operation, () =>
    selectUploads(
      `assignment_id IN (SELECT value FROM json_each(?)) AND ${condition} ${named} ORDER BY +update_date, rowid`,
      [JSON.stringify(ids), ...(entityName ? [entityName] : [])],
    ),
  );
}

async function queued(
  operation: string,
  entityName: string,
  [assignmentId, status, errorMsg]: [string, EntitySyncStatus, string],
): Promise<CachedTransaction[]> {
  const uploads = await uploadsOf(operation, [assignmentId], QUEUED, entityName);
  return uploads.map((upload) => ({ ...toCachedTransaction(upload), status, errorMsg }));
}
export const getChangeStatusTransactionsPerAssignment = (
  ...asked: [assignmentId: string, status: EntitySyncStatus, errorText: string]
): Promise<CachedTransaction[]> =>
  queued('getChangeStatusTransactionsPerAssignment', 'ServiceAssignment', asked);
export const getCachedCompleteAssignment = (
  ...asked: [assignmentId: string, status: EntitySyncStatus, errorText: string]
): Promise<CachedTransaction[]> => queued('getCachedCompleteAssignment', 'ServiceAssignment_Close', asked);

export function getServiceLines(assignmentId: string): Promise<EntityUploadRecord[]> {
  const shown = `(${QUEUED} OR ${DRAFT} OR status = 'QM_SYNC_WITH_SUCCESS')`;
  return uploadsOf('getServiceLines', [assignmentId], shown, 'ServiceLine');
}
export async function getCachedPendingServiceLines(assignmentId: string): Promise<EntityMap[]> {
  const lines = await uploadsOf('getCachedPendingServiceLines', [assignmentId], DRAFT, 'ServiceLine');
  return lines.map(({ entityMap }) => entityMap);
}

async function maps(...asked: Parameters<typeof uploadsOf>): Promise<MapItem[]> {
  return (await uploadsOf(...asked)).map(({ entityId, entityMap }) => ({ entityId, entityMap }));
}
/** The values that came with an assignment made on this device. */
export function getNoStatusInspectionTasks(assignmentId: string): Promise<MapItem[]> {
  const untouched = `status = 'NO_ENTITY_STATUS'`;
  return maps('getNoStatusInspectionTasks', [assignmentId], untouched, 'ServiceAssignmentValue');
}
export function getInspectionTasks(assignmentId: string): Promise<MapItem[]> {
  const reported = `status <> 'NO_ENTITY_STATUS'`;
  return maps('getInspectionTasks', [assignmentId], reported, 'ServiceAssignmentElementValue');
}
export function getServiceAssignmentReportedTime(assignmentId: string): Promise<MapItem[]> {
  return maps('getServiceAssignmentReportedTime', [assignmentId], 'true', 'ServiceAssignmentReportedTime');
}
/** Documents signed on the device that are on their way; type 1 is the customer's. */
export function getServiceAssignmentDocument(
  assignmentId: string,
  documentType: unknown,
): Promise<MapItem[]> {
  const signer = documentType === 1 ? 'Customer' : 'Technician';
  const isSent = `status = 'QM_SYNC_IN_PROGRESS'`;
  return maps('getServiceAssignmentDocument', [assignmentId], isSent, `${signer}ServiceAssignmentDocument`);
}

export function getCachedTransactionsPerAssignment(assignmentId: string): Promise<CachedTransaction[]> {
  return getCachedTransactionsOfMultipleAssignments([assignmentId]);
}
export async function getCachedTransactionsOfMultipleAssignments(
  assignmentIds: readonly string[],
): Promise<CachedTransaction[]> {
  const uploads = await uploadsOf('getCachedTransactionsOfMultipleAssignments', assignmentIds, WAITING);
  return uploads.map(toCachedTransaction);
}

/** Only assignments that have some; the ids as the caller wrote them. */
export async function getCachedTransactionsCountByAssignmentIDs(
  assignmentIds: readonly string[],
): Promise<{ CachedTransactionsCount: number; serviceAssignmentID: string }[]> {
  const rows = await logged('getCachedTransactionsCountByAssignmentIDs', () =>
    readRows(
      `SELECT assignment_id AS id, count(*) AS count FROM entity_upload
        WHERE owner = ? AND assignment_id IN (SELECT value FROM json_each(?)) AND ${IS_UNSENT} GROUP BY 1`,
      [currentOwner(), JSON.stringify(assignmentIds.filter(Boolean).map(upper))],
    ),
  );
  const counts = new Map(rows.map(({ id, count }) => [id, Number(count)]));
  return assignmentIds.flatMap((serviceAssignmentID) => {
    const CachedTransactionsCount = counts.get(upper(serviceAssignmentID));
    return CachedTransactionsCount ? [{ CachedTransactionsCount, serviceAssignmentID }] : [];
  });
}

/** Removes all changes of an assignment, sent or not; without an id it removes nothing. */
export async function removeChildEntityUpload(assignmentId: string): Promise<void> {
  if (!assignmentId) return;
  await logged('removeChildEntityUpload', () =>
    write('DELETE FROM entity_upload WHERE owner = ? AND assignment_id = ?', [
      currentOwner(),
      upper(assignmentId),
    ]),
  );
}

/** The signatures taken on the device, found by their link: their list parameters may be empty. */
export async function getGuvIdentifiers(
  assignmentId: string,
): Promise<{ technicianGUV?: string; customerGUV?: string }> {
  const signatures = await logged('getGuvIdentifiers', () =>
    selectUploads(
      `link_entity_id = ? AND link_entity_id <> '' AND entity_name IN ('TechnicianSignature', 'CustomerSignature')
        ORDER BY update_date`,
      [upper(assignmentId)],
    ),
  );
  const last = (name: string) => signatures.findLast(({ entityName }) => entityName === name)?.entityId;
  return { technicianGUV: last('TechnicianSignature'), customerGUV: last('CustomerSignature') };
}
