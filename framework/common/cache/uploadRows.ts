// How a pending change lies in its table. Only the signed-in user's rows are ever read.
import type { SqlParam, SqlRow } from 'platform/sql/engine';
import { currentOwner } from '../../core/auth/owner';
import { logger } from '../../core/log/logger';
import { NO_EVENT_ID } from '../constants/sync';
import { mergeEntityMaps, mergeRecords } from '../entities/entityMaps';
import type { CachedTransaction, EntityUpload, EntityUploadRecord, ParamMap } from '../records/uploads';
import { readRows, upper } from './cacheDatabase';

const COLUMNS = {
  entityId: 'entity_id',
  queueId: 'queue_id',
  parentQueueId: 'parent_queueu_id',
  eventId: 'event_id',
  entityName: 'entity_name',
  entityMap: 'entity_map',
  status: 'status',
  errorMsg: 'error_msg',
  parentStatus: 'parent_status',
  parentErrorMsg: 'parent_error_msg',
  filterGroupId: 'filter_group_id',
  childFilterParams: 'child_filter_params',
  linkEntityName: 'link_entity_name',
  linkEntityId: 'link_entity_id',
  linkEntityParams: 'link_entity_params',
  updateDate: 'update_date',
} as const satisfies Record<keyof EntityUploadRecord, string>;
const FIELDS = Object.keys(COLUMNS) as (keyof EntityUploadRecord)[];
const IDS = new Set<string>(['entityId', 'queueId', 'parentQueueId', 'filterGroupId', 'linkEntityId']);
const RECORDS = new Set<string>(['entityMap', 'childFilterParams', 'linkEntityParams']);

const names = Object.values(COLUMNS);
const SELECT = `SELECT ${names.join(', ')} FROM entity_upload WHERE owner = ?`;
/** With the values of `toRow`. */
export const STORE_UPLOAD = `INSERT OR REPLACE INTO entity_upload(owner, ${names.join(', ')})
  VALUES(?${', ?'.repeat(names.length)})`;

/** What a list of the technician's changes counts. */
export const IS_UNSENT = `status NOT IN ('QM_SYNC_WITH_SUCCESS', 'NO_ENTITY_STATUS', 'CACHED_SERVICE_REPORT')`;

/** What a change is that says nothing: it waits to be sent. */
const UNSAID: Omit<EntityUploadRecord, 'entityId'> = {
  queueId: '',
  parentQueueId: '',
  eventId: NO_EVENT_ID,
  entityName: '',
  entityMap: {},
  status: 'CACHED',
  errorMsg: '',
  parentStatus: '',
  parentErrorMsg: '',
  filterGroupId: '',
  childFilterParams: {},
  linkEntityName: '',
  linkEntityId: '',
  linkEntityParams: {},
  updateDate: 0,
};

/** The change over the stored record: what it leaves out stays, its maps are merged, its date is a later one. */
export function mergeUpload(
  change: EntityUpload,
  stored: EntityUploadRecord | undefined,
  now: number,
): EntityUploadRecord {
  const said = Object.entries(change).filter(([, value]) => value !== undefined && value !== null);
  return {
    ...UNSAID,
    ...stored,
    ...(Object.fromEntries(said) as Partial<EntityUploadRecord>),
    entityId: change.entityId,
    entityMap: mergeEntityMaps(stored?.entityMap, change.entityMap),
    linkEntityParams: mergeRecords(stored?.linkEntityParams, change.linkEntityParams),
    updateDate: Math.max(now, (stored?.updateDate ?? 0) + 1),
  };
}

export function toRow(owner: string, record: EntityUploadRecord): Record<string, SqlParam> {
  const columns = FIELDS.map((field): [string, SqlParam] => {
    const value = record[field];
    if (field === 'childFilterParams') return [COLUMNS[field], paramsText(record.childFilterParams)];
    if (IDS.has(field)) return [COLUMNS[field], upper(value)];
    return [COLUMNS[field], RECORDS.has(field) ? JSON.stringify(value) : (value as SqlParam)];
  });
  return { owner, ...Object.fromEntries(columns) };
}

/** One text for equal parameters: in the order of their names, and without those that are empty. */
export function paramsText(params: ParamMap): string {
  const given = Object.entries(params).filter(([, value]) => (value ?? '') !== '');
  return JSON.stringify(Object.fromEntries(given.sort(([a], [b]) => (a < b ? -1 : 1))));
}

export function toUpload(row: SqlRow): EntityUploadRecord {
  return Object.fromEntries(
    FIELDS.map((field) => {
      const value = row[COLUMNS[field]];
      return [field, RECORDS.has(field) ? JSON.parse(String(value)) : value];
    }),
  ) as unknown as EntityUploadRecord;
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
): Promise<EntityUploadRecord[]> {
  const owner = currentOwner();
  if (!owner) return [];
  return (await readRows(`${SELECT} AND ${condition}`, [owner, ...params])).map(toUpload);
}

/** Names the operation in the log before its failure goes on to the caller. */
export async function logged<T>(operation: string, work: () => Promise<T>): Promise<T> {
  try {
    return await work();
  } catch (error) {
    logger.error(
      `[entityUploadCache - ${operation} - onError] Error: ${error instanceof Error ? error.message : error}`,
    );
    throw error;
  }
}
