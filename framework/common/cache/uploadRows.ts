// How a pending record lies in its table. Only the signed-in user's rows are ever read.
import type { SqlParam } from 'platform/sql/engine';
import { currentOwner } from '../../core/auth/owner';
import { SyncStatuses } from '../constants/syncStatuses';
import type { CachedTransaction, EntityUploadRecord, ParamMap } from '../records/uploads';
import { readRows, upper } from './cacheDatabase';
import type { CacheRow } from './cacheRows';
import { statusIn } from './cacheSchema';

export type UploadRow = CacheRow<'entity_upload'> & { readonly saved_at?: number }; // worked out by the database

/** The SQL condition for the changes that a list of the technician's unsent ones counts. */
export const IS_UNSENT = statusIn(SyncStatuses.unsent);

export function toRow(owner: string, record: EntityUploadRecord): UploadRow {
  return {
    owner,
    entity_id: upper(record.entityId),
    queue_id: upper(record.queueId),
    parent_queueu_id: upper(record.parentQueueId),
    event_id: record.eventId,
    entity_name: record.entityName,
    entity_map: JSON.stringify(record.entityMap),
    known_since: JSON.stringify(record.knownSince),
    sent_with: JSON.stringify(record.sentWith),
    status: record.status,
    error_msg: record.errorMsg,
    parent_status: record.parentStatus,
    parent_error_msg: record.parentErrorMsg,
    filter_group_id: upper(record.filterGroupId),
    child_filter_params: paramsText(record.childFilterParams),
    link_entity_name: record.linkEntityName,
    link_entity_id: upper(record.linkEntityId),
    link_entity_params: JSON.stringify(record.linkEntityParams),
    update_date: record.updateDate,
    revision: record.revision,
    queued_revision: record.queuedRevision,
    arrived_revision: record.arrivedRevision,
    server_has_it: record.serverHasIt,
    is_removed: Number(record.isRemoved),
    is_being_queued: Number(record.isBeingQueued),
  };
}

/** The `errorMsg` of a record whose stored text is broken. */
export const UNREADABLE = 'The stored change cannot be read';

/** Reads a row. One whose text is broken comes without that content and says so, rather than failing its whole list. */
export function toUpload(row: UploadRow): EntityUploadRecord {
  let errorMsg = row.error_msg;
  const parse = (text: string) => {
    try {
      const value = JSON.parse(text);
      if (value && typeof value === 'object') return value;
    } catch {
      // Treated below, like a text that holds no record.
    }
    errorMsg = UNREADABLE;
    return {};
  };
  return {
    entityId: row.entity_id,
    queueId: row.queue_id,
    parentQueueId: row.parent_queueu_id,
    eventId: row.event_id,
    entityName: row.entity_name,
    entityMap: parse(row.entity_map),
    knownSince: parse(row.known_since),
    sentWith: parse(row.sent_with),
    status: row.status,
    parentStatus: row.parent_status,
    parentErrorMsg: row.parent_error_msg,
    filterGroupId: row.filter_group_id,
    childFilterParams: parse(row.child_filter_params),
    linkEntityName: row.link_entity_name,
    linkEntityId: row.link_entity_id,
    linkEntityParams: parse(row.link_entity_params),
    errorMsg,
    updateDate: row.update_date,
    savedAt: row.saved_at,
    revision: row.revision,
    queuedRevision: row.queued_revision,
    arrivedRevision: row.arrived_revision,
    serverHasIt: row.server_has_it,
    isRemoved: Boolean(row.is_removed),
    isBeingQueued: Boolean(row.is_being_queued),
  };
}

/** Gives one text for equal parameters: in the order of their names, and without those that are empty. */
export function paramsText(params: ParamMap): string {
  const given = Object.entries(params).filter(([, value]) => (value ?? '') !== '');
  return JSON.stringify(Object.fromEntries(given.sort(([a], [b]) => (a < b ? -1 : 1))));
}

export function toCachedTransaction(upload: EntityUploadRecord): CachedTransaction {
  const { queueId, entityId, entityMap } = upload;
  return {
    queueId,
    entityId,
    dataForCache: upload,
    currentEntities: Object.keys(entityMap).length ? entityMap : null,
  };
}

/** The signed-in user's changes that fulfil the condition; nobody's when nobody is signed in. */
export async function selectUploads(
  condition: string,
  params: readonly SqlParam[],
  owner = currentOwner(),
): Promise<EntityUploadRecord[]> {
  if (!owner) return [];
  const sql = `SELECT * FROM entity_upload WHERE owner = ? AND ${condition}`;
  return (await readRows<UploadRow>(sql, [owner, ...params])).map(toUpload);
}
