import { currentOwner } from '../../core/auth/owner';
import { environment } from '../../core/environment';
import type { EntitySyncStatus } from '../constants/sync';
import { SyncStatuses } from '../constants/syncStatuses';
import { type QueryCondition, validateIfCachedFilterIsAllowed } from '../lists/queryClauses';
import type { EntityMap, EntityUpload, EntityUploadRecord, ParamMap } from '../records/uploads';
import { readRows, upper } from './cacheDatabase';
import { statusIn } from './cacheSchema';
import { changeRecords, ownerOf, writeRecords } from './changeRecords';
import { mergeUpload } from './mergeUpload';
import { isStaleCopy, removed, replaced, saved } from './recordLife';
import { keepingStatusTime, type StatusTimeToKeep } from './statusTimes';
import { IS_UNSENT, paramsText, selectUploads } from './uploadRows';

export async function getEntityUpload(entityId: string): Promise<EntityUploadRecord | null> {
  const [upload] = await selectUploads('entity_id = ?', [upper(entityId)]);
  return upload ?? null;
}

/**
 * All that the device has to say of a record: its own change and, of a job, the records beside that. These hold its statuses, and
 * the new dates of a deferral.
 */
export async function getChangesOf(entityId: string): Promise<EntityUploadRecord[]> {
  const condition = "(entity_id = ? OR assignment_id = ? AND entity_name = 'ServiceAssignment')";
  return selectUploads(condition, [upper(entityId), upper(entityId)]);
}

export async function getEntityCountByStatus(statuses: readonly EntitySyncStatus[]): Promise<number> {
  const [row] = await readRows<{ count: number }>(
    'SELECT count(*) AS count FROM entity_upload WHERE owner = ? AND status IN (SELECT value FROM json_each(?))',
    [currentOwner(), JSON.stringify(statuses)],
  );
  return row?.count ?? 0;
}

/**
 * Saves a change on the device, where it waits to be sent, and gives all that is now to be sent of its record. What the
 * change leaves out keeps its stored value; overlapping changes of one record keep both sides' fields.
 */
export async function upsertEntityAndMergeEntityMap(change: EntityUpload): Promise<EntityMap> {
  const [record] = await changeRecords(ownerOf([change]), [change], saved);
  return record?.entityMap ?? {};
}

/**
 * Saves several changes in that way, with the status changes that belong to them, all or none. They are sent in the order
 * given. One with `isRemoved` is to be removed, for which `removeRecord` does the rest.
 */
export async function upsertEntities(
  changes: readonly EntityUpload[],
  statusTimes: readonly StatusTimeToKeep[] = [],
): Promise<EntityMap[]> {
  const records = await changeRecords(
    ownerOf(changes),
    changes,
    (change, ...given) => (change.isRemoved ? removed : saved)(change, ...given),
    statusTimes.map((time) => keepingStatusTime(...time)),
  );
  return records.map(({ entityMap }) => entityMap);
}

/**
 * Changes what a stored record shows, without making anything wait to be sent. Its status stays. A copy of the record
 * as it was read is not written when the record has moved on since.
 */
export async function amendEntityUpload(change: EntityUpload): Promise<void> {
  const { status: _, eventId: __, ...shown } = change;
  await changeRecords(ownerOf([change]), [change], (_, stored, next) => {
    if (isStaleCopy(change, stored)) return undefined;
    return stored
      ? mergeUpload(shown, stored)
      : saved({ ...shown, status: 'NO_ENTITY_STATUS' }, stored, next);
  });
}

/** Replaces the whole record, without merging. */
export async function storeEntityUpload(entityId: string, change: Partial<EntityUpload>): Promise<void> {
  await storeEntitiesUpload([{ ...change, entityId }]);
}

/** Replaces several records, all or none. */
export async function storeEntitiesUpload(changes: readonly EntityUpload[]): Promise<void> {
  await changeRecords(ownerOf(changes), changes, replaced);
}

/** Deletes the record alone; its queued events are still sent. `discardChange` gives those up too. */
export async function removeEntityUpload(entityId: string): Promise<void> {
  const ids = [currentOwner(), upper(entityId)];
  await writeRecords('DELETE FROM entity_upload WHERE owner = ? AND entity_id = ?', ids);
}

/** Tells the changes that wait for that queue what became of it; gives their number. */
export async function updateParentSyncStatusOfDependentQueue(parent: {
  queueId: string;
  status: EntitySyncStatus;
  errorMsg?: string;
}): Promise<number> {
  return writeRecords(
    `UPDATE entity_upload SET parent_status = ?, parent_error_msg = ?, update_date = max(?, update_date + 1)
      WHERE owner = ? AND parent_queueu_id = ? AND parent_queueu_id <> ''`,
    [parent.status, parent.errorMsg ?? '', environment.now(), currentOwner(), upper(parent.queueId)],
  );
}

/**
 * The changes of one list. An offline equipment's changes are found by its id, which stands in P0 behind the
 * assignment's; all others by equal parameters.
 */
export async function getCachedFilterEntities(
  filterGroupId: string,
  params: ParamMap,
  allRows = false,
  offlineMatch = false,
): Promise<EntityUploadRecord[]> {
  const group = upper(filterGroupId);
  const equipmentId = /_(.+)$/s.exec(upper(params.P0))?.[1];
  if (!group) return [];
  if (allRows) return selectUploads('filter_group_id = ?', [group]);
  return offlineMatch && equipmentId
    ? selectUploads('filter_group_id = ? AND instr(upper(child_filter_params), ?) > 0', [group, equipmentId])
    : selectUploads('filter_group_id = ? AND child_filter_params = ?', [group, paramsText(params)]);
}

/**
 * The changes of that kind which the list's own query would show: the unsent ones and, for an answer for which the server
 * was asked at `askedAt`, those that it has taken since.
 */
export async function getAllCachedEntitiesWithSubfilter(
  entityName: string,
  conditions: readonly QueryCondition[],
  askedAt = Number.MAX_SAFE_INTEGER,
): Promise<EntityUploadRecord[]> {
  const isNews = `(${IS_UNSENT} OR update_date > ?)`;
  const uploads = await selectUploads(`entity_name = ? AND ${isNews}`, [entityName, askedAt]);
  return uploads.filter(({ entityMap }) => validateIfCachedFilterIsAllowed(entityMap, conditions));
}

/**
 * The unsent changes of assignments themselves, newest first. What was entered for the assignments is left out: that may
 * be thousands.
 */
export async function getUnsentAssignments(): Promise<EntityUploadRecord[]> {
  const condition = `entity_name = 'ServiceAssignment' AND ${IS_UNSENT}`;
  return selectUploads(`${condition} ORDER BY update_date DESC, rowid DESC`, []);
}

/**
 * The kept changes from which it shows whether an upload was cut off: those that were being queued, and those that can say
 * how an assignment's work goes on.
 */
export async function getTracesOfUploads(): Promise<EntityUploadRecord[]> {
  const steersWork = "entity_name IN ('ServiceAssignment', 'ServiceAssignment_Close')";
  return selectUploads(`${statusIn(SyncStatuses.kept)} AND (is_being_queued OR ${steersWork})`, []);
}

/** The ids of the assignments for which a kept change was entered. */
export async function getAssignmentsWithKeptChanges(): Promise<string[]> {
  const rows = await readRows<{ id: string }>(
    `SELECT DISTINCT assignment_id AS id FROM entity_upload
      WHERE owner = ? AND assignment_id <> '' AND ${statusIn(SyncStatuses.kept)}`,
    [currentOwner()],
  );
  return rows.map(({ id }) => id);
}

export async function getLinkedEntities(
  linkEntityName: string,
  linkEntityId: string,
): Promise<EntityUploadRecord[]> {
  const isLinked = `link_entity_name = ? AND link_entity_id = ? AND link_entity_id <> ''`;
  return selectUploads(isLinked, [linkEntityName, upper(linkEntityId)]);
}
