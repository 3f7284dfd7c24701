import { LocalCache } from '../common/cache/LocalCache';
import { queueAndMark } from '../common/cache/queueAndMark';
import { RowLinks, WebApiModes } from '../common/constants';
import type { EntitySyncStatus } from '../common/constants/sync';
import { DateUtils } from '../common/dates/DateUtils';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { ZelkUtils } from '../common/device/ZelkUtils';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { mergeEntityMaps } from '../common/entities/entityMaps';
import { getIgnoreEntityFieldList } from '../common/entities/ignoredFields';
import type { DialogTable } from '../common/records/dialogs';
import type { EntityMap, EntityRecord, EntityUploadRecord, ParamMap } from '../common/records/uploads';
import { RequestError } from '../core/errors';
import { DialogService } from '../services/DialogService';
import { EntityService } from '../services/EntityService';

/** A record with its sub-tables, by table name, as the technician sees it. */
export interface LoadedEntity {
  readonly Entity: EntityMap;
  /** Of the pending change that is in it. */
  readonly CacheStatus: EntitySyncStatus | null;
  readonly ChildFilterParams: ParamMap | null;
}
interface Sending {
  /** The change takes the place of the first one that waits in its queue. */
  readonly isRetry?: boolean;
  /** UPDATE when absent. */
  readonly mode?: WebApiModes;
  readonly isResponsible?: boolean;
}

const mainRecord = ({ entityMap, entityName }: EntityUploadRecord): EntityRecord =>
  entityMap[entityName] ?? {};

/** Keeps the change, hands it to its queue and marks it as being sent. */
async function send(change: EntityUploadRecord, record: EntityRecord, sending: Sending): Promise<void> {
  const { entityName, queueId, parentQueueId, filterGroupId, entityMap } = change;
  if (!entityName || !queueId || !filterGroupId || !Object.keys(entityMap ?? {}).length) {
    throw new RequestError('Incorrect arguments');
  }
  await queueAndMark(change, () =>
    EntityService.updateToQM(entityName, record, { ...sending, queueId, dependedQueueId: parentQueueId }),
  );
}

const loaded = (Entity: EntityMap, change: EntityUploadRecord | null): LoadedEntity => ({
  Entity,
  CacheStatus: change?.status ?? null,
  ChildFilterParams: change && Object.keys(change.childFilterParams).length ? change.childFilterParams : null,
});

/** Online the server's record is newer than a change that it has taken. */
function withChange(ofServer: EntityMap, change: EntityUploadRecord | null): LoadedEntity {
  if (!change || (change.status === 'QM_SYNC_WITH_SUCCESS' && ZelkUtils.isOnline()))
    return loaded(ofServer, null);
  const merged = mergeEntityMaps(ofServer, change.entityMap);
  for (const field of getIgnoreEntityFieldList(ofServer, 'ENTITY_UPLOAD')) {
    const [table = '', column = ''] = field.split('.');
    merged[table] = { ...merged[table], [column]: ofServer[table]?.[column] };
  }
  return loaded(merged, change);
}

async function readFromServer(
  mainTable: DialogTable,
  subTables: readonly DialogTable[],
  primaryKey: string,
  subTablePrimaryKey?: string | null,
): Promise<EntityMap> {
  const { name, tableid } = mainTable['@attributes'];
  // The same requests as those of the download for offline work: their answers are kept.
  const [main, ...others] = await Promise.allSettled([
    EntityService.get(name, primaryKey),
    ...subTables.map((table) =>
      DialogService.getSubTableContent(tableid, primaryKey, table['@attributes'].tableid, subTablePrimaryKey),
    ),
  ]);
  if (main.status === 'rejected') throw main.reason;
  if (!main.value?.PrimaryKey) throw new RequestError(`There is no ${name} ${primaryKey}`);
  const entities: EntityMap = { [name]: main.value };
  for (const [index, read] of others.entries()) {
    const table = subTables[index]?.['@attributes'].name ?? '';
    if (read.status === 'rejected')
      LoggerUtils.logZelkError(`[EntityAPI] ${table} was not read:`, read.reason);
    else if (read.value?.PrimaryKey) entities[table] = read.value;
  }
  return entities;
}

/** Single records of any table: read with their pending change, kept, sent, removed. */
export const EntityAPI = {
  /** Rejects when neither the server nor this device knows the record. */
  async fetchAllEntityAsPromise(
    mainTable: DialogTable,
    subTables: readonly DialogTable[],
    primaryKey: string,
    subTablePrimaryKey?: string | null,
  ): Promise<LoadedEntity> {
    const change = await LocalCache.getEntityUpload(primaryKey);
    if (change?.status === 'CACHED_NEW') return loaded(change.entityMap, change);
    try {
      const ofServer = await readFromServer(mainTable, subTables, primaryKey, subTablePrimaryKey);
      return withChange(ofServer, change);
    } catch (error) {
      if (change && Object.keys(change.entityMap).length) return loaded(change.entityMap, change);
      throw error;
    }
  },
  /** Only what this device has changed. */
  async fetchAllEntityFromCacheAsPromise(entityId: string): Promise<LoadedEntity> {
    const change = await LocalCache.getEntityUpload(entityId);
    if (!change || !Object.keys(change.entityMap).length) throw new RequestError('result in NULL');
    return loaded(change.entityMap, change);
  },

  updateEntityMainOnly: (change: EntityUploadRecord, isRetry = false): Promise<void> =>
    send(change, mainRecord(change), { isRetry }),
  saveEntityMainOnly: (
    change: EntityUploadRecord,
    { isSave = false, ...sending }: Omit<Sending, 'mode'> & { readonly isSave?: boolean } = {},
  ): Promise<void> =>
    send(change, mainRecord(change), {
      ...sending,
      mode: isSave ? WebApiModes.SAVE : WebApiModes.UPDATE,
    }),
  /** A package line is reported with what its distribution order line says. */
  updatePackageLineOnly(change: EntityUploadRecord, isRetry = false): Promise<void> {
    const { PackageLine, DistributionOrderLine } = change.entityMap;
    const record = {
      PrimaryKey: PackageLine?.PrimaryKey,
      PackageLineID: PackageLine?.PrimaryKey,
      WarehouseLocationID: DistributionOrderLine?.WarehouseLocationID,
      TransactionDATE: DistributionOrderLine?.TransactionDATE,
      InternalStatus: DistributionOrderLine?.InternalStatus,
      LotNumber: DistributionOrderLine?.LotNumber,
    };
    return send(change, record, { isRetry });
  },
  /** The server wants the day of an inspection, not its time. */
  updateInspectionEntityOnly(change: EntityUploadRecord, isRetry = false): Promise<void> {
    const record = mainRecord(change);
    const { ReportingDATE } = record;
    const day = ReportingDATE && DateUtils.customFormat(ReportingDATE as number | string, 'YYYY-MM-DD');
    return send(change, day ? { ...record, ReportingDATE: day } : record, { isRetry });
  },

  /** Kept on the device until it is sent; gives all that is now to be sent of the record. */
  saveToEntityCache: (change: EntityUploadRecord): Promise<EntityMap> =>
    LocalCache.upsertEntityAndMergeEntityMap(change),

  /** The same, announced. False: the change could not be kept. */
  async cacheEntity(change: EntityUploadRecord, rowLink?: string | null): Promise<boolean> {
    try {
      await EntityAPI.saveToEntityCache(change);
    } catch (error) {
      dispatch('UPDATE_ENTITY_FAILED', { error });
      return false;
    }
    if (rowLink === RowLinks.labor || rowLink === RowLinks.travel) await keepTimes(change);
    dispatch('UPDATE_ENTITY_DONE', {});
    return true;
  },

  /** `isQueuedOnly`: the server's record stays, only what waits for it is given up. */
  async remove(entityName: string, entityId: string, isQueuedOnly = false): Promise<void> {
    const change = await LocalCache.getEntityUpload(entityId);
    const wasNeverSent = change?.status === 'CACHED_NEW';
    if (change && (isQueuedOnly || wasNeverSent)) await LocalCache.removeEntityUpload(entityId);
    if (isQueuedOnly) return EntityService.removeRequestInQueue(entityId);
    if (wasNeverSent) return;
    const remove = () => EntityService.remove(entityName, entityId);
    // A change that still waits must not be sent after the removal.
    await (change && change.status !== 'QM_SYNC_WITH_SUCCESS'
      ? queueAndMark({ entityId }, remove)
      : remove());
  },
};

/** Of a labour or travel line: the next one begins where it ends. */
async function keepTimes({ entityMap }: EntityUploadRecord): Promise<void> {
  const { ServiceAssignmentID, PrimaryKey, ActualStartDATE, ActualFinishDATE, LineType } =
    entityMap.ServiceLine ?? {};
  if (!ActualStartDATE || !ActualFinishDATE) return;
  await LocalCache.saveTimeReport(
    String(ServiceAssignmentID),
    String(PrimaryKey),
    Number(ActualStartDATE),
    Number(ActualFinishDATE),
    Number(LineType),
  ).catch((error: unknown) =>
    LoggerUtils.logZelkError('[EntityAPI - cacheEntity] The times are not kept:', error),
  );
}
