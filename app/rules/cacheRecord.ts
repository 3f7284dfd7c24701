// The pending change that a save makes of the record in the open form.
import { EMPTY_GUID, type EntitySyncStatus } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { mergeEntityMaps } from 'tavrin-common/common/entities/entityMaps';
import { prepareEntityForCache } from 'tavrin-common/common/entities/uploadRecords';
import type { DialogTable } from 'tavrin-common/common/records/dialogs';
import type {
  EntityMap,
  EntityRecord,
  EntityUpload,
  EntriesPlace,
  ParamMap,
} from 'tavrin-common/common/records/uploads';
import { ParamLocalStorage } from 'tavrin-common/common/storage/ParamLocalStorage';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { REPORT } from './time/reportedTime';

/** What only the open form knows of its record. Read at the tap: when the record is written, another may be open. */
export interface FormPlace {
  readonly table: DialogTable['@attributes'] | undefined;
  readonly cacheStatus: EntitySyncStatus | null;
  /** The list parameters of the stored change, and those of the screen. */
  readonly stored: ParamMap | null;
  readonly screen: ParamMap;
  /** Where what is typed into the form waits. */
  readonly entries: EntriesPlace;
}
export const readFormPlace = (): FormPlace => ({
  table: DetailStore.getMainTableAttributes(),
  cacheStatus: DetailStore.getCacheStatus(),
  stored: DetailStore.getChildFilterParameters(),
  screen: ParamLocalStorage.getAllParams(),
  entries: DetailStore.placeOfFields(),
});

export interface RecordToCache {
  readonly place: FormPlace;
  /** The records to write. */
  readonly entities: EntityMap;
  readonly isNew?: boolean;
  /** A change that is stored already keeps its own, if this is left out. */
  readonly filterGroupId?: string;
  readonly rowLink?: string | null;
}

/**
 * Finds the parameters under which lists and sync points look for the change: those of the change that is stored, else
 * those of the screen. A record that names its assignment goes under that one, since the time log shows all of them.
 */
export function paramsOf({ stored, screen }: FormPlace, main: EntityRecord | undefined): ParamMap {
  if (stored?.P0 || stored?.P2) return stored;
  const assignmentId = main?.ServiceAssignmentID;
  return {
    ...screen,
    ...(assignmentId && assignmentId !== EMPTY_GUID ? { P0: assignmentId } : {}),
  };
}

/** Builds the change; null for a form without a record. */
export function cacheRecord({
  place,
  entities,
  isNew,
  filterGroupId,
  rowLink,
}: RecordToCache): EntityUpload | null {
  const change = prepareEntityForCache({
    mainTableAttributes: place.table,
    currentEntities: entities,
    cacheStatus: place.cacheStatus,
    isFromEntityCreate: isNew,
    childFilterParamsObj: paramsOf(place, entities[place.table?.name ?? '']),
    rowLink,
  });
  return change && { ...change, filterGroupId, parentQueueId: undefined };
}

/** Gives the change with the present time in its main record, if that has an `UpdateDATE`. */
export function stamped(change: EntityUpload, entityName = change.entityName ?? ''): EntityUpload {
  const { entityMap } = change;
  if (!Object.hasOwn(entityMap?.[entityName] ?? {}, 'UpdateDATE')) return change;
  const stamp = { [entityName]: { UpdateDATE: DateUtils.nowToEpochTime() } };
  return { ...change, entityMap: mergeEntityMaps(entityMap, stamp) };
}

/** Gives the change of a time report as one of the assignment whose status change waits for it. */
export const asAwaitedReport = (change: EntityUpload, assignmentId: string): EntityUpload => ({
  ...change,
  entityMap: mergeEntityMaps(change.entityMap, { [REPORT]: { ServiceAssignmentID: assignmentId } }),
  childFilterParams: { P0: assignmentId },
});
