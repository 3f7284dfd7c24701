// The pending change that a save makes of the record in the open form.
import { EMPTY_GUID } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { mergeEntityMaps } from 'tavrin-common/common/entities/entityMaps';
import { prepareEntityForCache } from 'tavrin-common/common/entities/uploadRecords';
import type { EntityMap, EntityRecord, EntityUpload, ParamMap } from 'tavrin-common/common/records/uploads';
import { ParamLocalStorage } from 'tavrin-common/common/storage/ParamLocalStorage';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { REPORT } from './time/reportedTime';

export interface RecordToCache {
  /** The records to write; without them, the form's with its edits. */
  readonly entities?: EntityMap;
  readonly isNew?: boolean;
  /** A change that is stored already keeps its own, if this is left out. */
  readonly filterGroupId?: string;
  readonly rowLink?: string | null;
}

/**
 * Finds the parameters under which lists and sync points look for the change: those of the change that is stored, else
 * those of the screen. A record that names its assignment goes under that one, since the time log shows all of them.
 */
function paramsOf(main: EntityRecord | undefined): ParamMap {
  const stored = DetailStore.getChildFilterParameters();
  if (stored?.P0 || stored?.P2) return stored;
  const assignmentId = main?.ServiceAssignmentID;
  return {
    ...ParamLocalStorage.getAllParams(),
    ...(assignmentId && assignmentId !== EMPTY_GUID ? { P0: assignmentId } : {}),
  };
}

/** Builds the change; null while no form is open. */
export function cacheRecord({
  entities = DetailStore.getCurrentEntities(true),
  isNew,
  filterGroupId,
  rowLink,
}: RecordToCache = {}): EntityUpload | null {
  const mainTableAttributes = DetailStore.getMainTableAttributes();
  const change = prepareEntityForCache({
    mainTableAttributes,
    currentEntities: entities,
    cacheStatus: DetailStore.getCacheStatus(),
    isFromEntityCreate: isNew,
    childFilterParamsObj: paramsOf(entities[mainTableAttributes?.name ?? '']),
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
