// The changes of one assignment, in the order of their revisions, in which they are sent.
import { currentOwner } from '../../core/auth/owner';
import type { EntitySyncStatus } from '../constants/sync';
import { SyncStatuses } from '../constants/syncStatuses';
import type { CachedTransaction, EntityMap, EntityUploadRecord } from '../records/uploads';
import { readRows, upper } from './cacheDatabase';
import { statusIn } from './cacheSchema';
import { writeRecords } from './changeRecords';
import { assignmentOf } from './jobOf';
import { METERS } from './sharedRecords';
import { IS_UNSENT, selectUploads, toCachedTransaction } from './uploadRows';

const QUEUED = statusIn(SyncStatuses.queued);
const DRAFT = statusIn(SyncStatuses.draft);
/** What a sync point sends. A newer save waits behind the failure that its record shows. */
const DUE = `(${statusIn(SyncStatuses.dueAtSyncPoint)} OR ${statusIn(SyncStatuses.failed)} AND revision > queued_revision)`;

/** Reads the assignments' changes that fulfil the condition. An empty id is no assignment's. */
async function uploadsOf(
  assignmentIds: readonly string[],
  condition: string,
  entityName?: string,
): Promise<EntityUploadRecord[]> {
  const ids = assignmentIds.filter(Boolean).map(upper);
  if (!ids.length) return [];
  // The plus signs keep SQLite from taking an index that finds far more than one assignment's changes.
  const named = entityName ? 'AND +entity_name = ?' : '';
  return selectUploads(
    `assignment_id IN (SELECT value FROM json_each(?)) AND ${condition} ${named} ORDER BY revision, rowid`,
    [JSON.stringify(ids), ...(entityName ? [entityName] : [])],
  );
}

async function queuedWithOutcome(
  entityName: string,
  [assignmentId, status, errorMsg]: [string, EntitySyncStatus, string],
): Promise<CachedTransaction[]> {
  const uploads = await uploadsOf([assignmentId], QUEUED, entityName);
  return uploads.map((upload) => ({ ...toCachedTransaction(upload), status, errorMsg }));
}
export const getChangeStatusTransactionsPerAssignment = (
  ...asked: [assignmentId: string, status: EntitySyncStatus, errorText: string]
): Promise<CachedTransaction[]> => queuedWithOutcome('ServiceAssignment', asked);
export const getCachedCompleteAssignment = (
  ...asked: [assignmentId: string, status: EntitySyncStatus, errorText: string]
): Promise<CachedTransaction[]> => queuedWithOutcome('ServiceAssignment_Close', asked);

export function getServiceLines(assignmentId: string): Promise<EntityUploadRecord[]> {
  const shown = `(${QUEUED} OR ${DRAFT} OR status = 'QM_SYNC_WITH_SUCCESS')`;
  return uploadsOf([assignmentId], shown, 'ServiceLine');
}
export async function getCachedPendingServiceLines(assignmentId: string): Promise<EntityMap[]> {
  const lines = await uploadsOf([assignmentId], DRAFT, 'ServiceLine');
  return lines.map(({ entityMap }) => entityMap);
}

/** All that the device keeps of what was entered for the assignment, sent or not. */
export const getEntriesOf = (assignmentId: string): Promise<EntityUploadRecord[]> =>
  uploadsOf([assignmentId], `status <> 'NO_ENTITY_STATUS'`);
/** The values that came with an assignment made on this device. */
export const getNoStatusInspectionTasks = (assignmentId: string): Promise<EntityUploadRecord[]> =>
  uploadsOf([assignmentId], `status = 'NO_ENTITY_STATUS'`, 'ServiceAssignmentValue');
export const getInspectionTasks = (assignmentId: string): Promise<EntityUploadRecord[]> =>
  uploadsOf([assignmentId], `status <> 'NO_ENTITY_STATUS'`, 'ServiceAssignmentElementValue');
export const getServiceAssignmentReportedTime = (
  ...assignmentIds: readonly string[]
): Promise<EntityUploadRecord[]> => uploadsOf(assignmentIds, 'true', 'ServiceAssignmentReportedTime');
export const getServiceMiscCostLines = (assignmentId: string): Promise<EntityUploadRecord[]> =>
  uploadsOf([assignmentId], 'true', 'ServiceMiscCostLine');
/** Documents signed on the device that are on their way; type 1 is the customer's. */
export function getServiceAssignmentDocument(
  assignmentId: string,
  documentType: unknown,
): Promise<EntityUploadRecord[]> {
  const signer = documentType === 1 ? 'Customer' : 'Technician';
  return uploadsOf([assignmentId], `status = 'QM_SYNC_IN_PROGRESS'`, `${signer}ServiceAssignmentDocument`);
}

export function getCachedTransactionsPerAssignment(assignmentId: string): Promise<CachedTransaction[]> {
  return getCachedTransactionsOfMultipleAssignments([assignmentId]);
}
export async function getCachedTransactionsOfMultipleAssignments(
  assignmentIds: readonly string[],
): Promise<CachedTransaction[]> {
  const uploads = await uploadsOf(assignmentIds, DUE);
  return parentsFirst(uploads).map(toCachedTransaction);
}

/** Moves a new record ahead of those that need it on the server: it may have been saved again after them. */
function parentsFirst(uploads: readonly EntityUploadRecord[]): EntityUploadRecord[] {
  const newOnes = new Map(
    uploads.filter(({ serverHasIt }) => serverHasIt !== 'YES').map((upload) => [upload.entityId, upload]),
  );
  const seen = new Set<EntityUploadRecord>();
  const withParents = (upload: EntityUploadRecord | undefined): EntityUploadRecord[] => {
    if (!upload || seen.has(upload)) return [];
    seen.add(upload);
    return [
      ...[assignmentOf(upload), upload.parentQueueId, upload.queueId].flatMap((id) =>
        withParents(newOnes.get(id)),
      ),
      upload,
    ];
  };
  return uploads.flatMap(withParents);
}

/** Counts the unsent changes of the assignments that have some, under the ids as the caller wrote them. */
export async function getCachedTransactionsCountByAssignmentIDs(
  assignmentIds: readonly string[],
): Promise<{ CachedTransactionsCount: number; serviceAssignmentID: string }[]> {
  const rows = await readRows<{ id: string; count: number }>(
    `SELECT assignment_id AS id, count(*) AS count FROM entity_upload
      WHERE owner = ? AND assignment_id IN (SELECT value FROM json_each(?)) AND ${IS_UNSENT} GROUP BY 1`,
    [currentOwner(), JSON.stringify(assignmentIds.filter(Boolean).map(upper))],
  );
  const found = new Map(rows.map(({ id, count }) => [id, count]));
  return assignmentIds.flatMap((serviceAssignmentID) => {
    const count = found.get(upper(serviceAssignmentID));
    return count ? [{ CachedTransactionsCount: count, serviceAssignmentID }] : [];
  });
}

/** Removes all changes of an assignment, sent or not; without an id it removes nothing. */
export async function removeChildEntityUpload(assignmentId: string): Promise<void> {
  if (!assignmentId) return;
  const ids = [currentOwner(), upper(assignmentId)];
  await writeRecords('DELETE FROM entity_upload WHERE owner = ? AND assignment_id = ?', ids);
}

/**
 * Removes the records of an assignment that have nothing to send. Meters stay: other assignments may show them. As long as the
 * technician has the job, so do parts: only their records tell what of them the office is still to book.
 */
export async function removeShownOnlyUploads(
  assignmentId: string,
  { keepsParts = false } = {},
): Promise<void> {
  if (!assignmentId) return;
  const kept = keepsParts ? [...METERS, 'ServiceLine'] : METERS;
  await writeRecords(
    `DELETE FROM entity_upload WHERE owner = ? AND assignment_id = ? AND NOT ${IS_UNSENT}
      AND entity_name NOT IN (SELECT value FROM json_each(?))`,
    [currentOwner(), upper(assignmentId), JSON.stringify(kept)],
  );
}

// This app uses nothing of what follows.

/** The signatures taken on the device, found by their link: their list parameters may be empty. */
export async function getGuvIdentifiers(
  assignmentId: string,
): Promise<{ technicianGUV?: string; customerGUV?: string }> {
  const signatures = await selectUploads(
    `link_entity_id = ? AND link_entity_id <> '' AND entity_name IN ('TechnicianSignature', 'CustomerSignature')
      ORDER BY revision, update_date`,
    [upper(assignmentId)],
  );
  const last = (name: string) => signatures.findLast(({ entityName }) => entityName === name)?.entityId;
  return { technicianGUV: last('TechnicianSignature'), customerGUV: last('CustomerSignature') };
}
