import { NO_EVENT_ID } from '../constants/sync';
import { mergeEntityMaps, mergeRecords } from '../entities/entityMaps';
import type { EntityUpload, EntityUploadRecord, RecordLife } from '../records/uploads';

/** A record of which nothing is known but its id. */
export const blankRecord = (entityId: string): EntityUploadRecord => ({
  entityId,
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
  revision: 0,
  queuedRevision: 0,
  arrivedRevision: 0,
  serverHasIt: 'YES',
  isRemoved: false,
  isBeingQueued: false,
});

export function lifeOf(record: EntityUploadRecord): RecordLife {
  const { revision, queuedRevision, arrivedRevision, serverHasIt, isRemoved, isBeingQueued } = record;
  return { revision, queuedRevision, arrivedRevision, serverHasIt, isRemoved, isBeingQueued };
}

/** Lays a change over a record: what it leaves out stays, its maps are merged, and the record's life is not its to set. */
export function mergeUpload(change: Partial<EntityUpload>, record: EntityUploadRecord): EntityUploadRecord {
  const given = Object.entries(change).filter(([, value]) => value !== undefined && value !== null);
  return {
    ...record,
    ...(Object.fromEntries(given) as Partial<EntityUploadRecord>),
    ...lifeOf(record),
    entityId: record.entityId,
    updateDate: record.updateDate,
    entityMap: mergeEntityMaps(record.entityMap, change.entityMap),
    linkEntityParams: mergeRecords(record.linkEntityParams, change.linkEntityParams),
  };
}

/** Whether two states of a record would be sent alike. A status change keeps its request's body in P1. */
export function hasSameContent(one: EntityUploadRecord, other: EntityUploadRecord): boolean {
  const contentOf = ({ entityMap, childFilterParams }: EntityUploadRecord) =>
    JSON.stringify([entityMap, childFilterParams.P1 || null]);
  return contentOf(one) === contentOf(other);
}
