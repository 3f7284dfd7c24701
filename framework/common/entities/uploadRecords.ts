import { type EntitySyncStatus, NO_EVENT_ID, RowLinks } from '../constants';
import type { EntityMap, EntityUpload, ParamMap } from '../records/uploads';
import { StringUtils } from '../utils/StringUtils';

export interface ChangeOfRecord {
  /** Names the main table, as a form does. */
  mainTableAttributes: { readonly name: string } | null | undefined;
  currentEntities: EntityMap | null | undefined;
  cacheStatus?: EntitySyncStatus | null;
  isFromEntityCreate?: boolean;
  childFilterParamsObj?: ParamMap | null;
  parentQueueId?: string | null;
  filterGroupId?: string | null;
  rowLink?: string | null;
}

/** The pending change of a form's record; null without a main table or records. */
export function prepareEntityForCache(change: ChangeOfRecord): EntityUpload | null {
  const isNew = change.isFromEntityCreate || change.cacheStatus === 'CACHED_NEW';
  const upload = prepareEntityForCacheNoStatusOverride(change);
  return upload && { ...upload, status: isNew ? 'CACHED_NEW' : 'CACHED' };
}

/** Prepares a change for the cache without a sync status, so that the stored one stays. */
export function prepareEntityForCacheNoStatusOverride({
  mainTableAttributes,
  currentEntities,
  childFilterParamsObj: params,
  parentQueueId,
  filterGroupId,
  rowLink,
}: ChangeOfRecord): EntityUpload | null {
  if (!mainTableAttributes || !currentEntities) return null;
  const entityName = mainTableAttributes.name;
  const key = String(currentEntities[entityName]?.PrimaryKey ?? '');
  const isOfEquipment = StringUtils.isNullOrEmpty(params?.P0) && rowLink === RowLinks.equipmentMeterReading;
  return {
    entityId: key,
    queueId: key,
    eventId: NO_EVENT_ID,
    entityMap: currentEntities,
    entityName,
    filterGroupId: filterGroupId ?? '',
    childFilterParams: isOfEquipment ? { P2: params?.P2 } : { P0: params?.P0 },
    parentQueueId: parentQueueId ?? '',
    parentStatus: '',
  };
}
