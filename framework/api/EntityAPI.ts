import { LocalCache } from '../common/cache/LocalCache';
import { queueAndMark } from '../common/cache/queueAndMark';
import { removeRecord } from '../common/cache/removeRecord';
import { RowLinks, WebApiModes } from '../common/constants';
import type { EntitySyncStatus } from '../common/constants/sync';
import { DateUtils } from '../common/dates/DateUtils';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { mergeRecords } from '../common/entities/entityMaps';
import { getIgnoreEntityFieldList } from '../common/entities/ignoredFields';
import { changedIn, isOnlyShown, lastWords, newsOf, withNews } from '../common/entities/news';
import type { DialogTable } from '../common/records/dialogs';
import type { TableName } from '../common/records/tables';
import type {
  EntityMap,
  EntityRecord,
  EntityUpload,
  EntityUploadRecord,
  ParamMap,
  RecordReading,
} from '../common/records/uploads';
import { StringUtils } from '../common/utils/StringUtils';
import { RequestError } from '../core/errors';
import { askedAtOf } from '../core/read/answerOrigin';
import type { ReadMode } from '../core/types';
import { DialogService } from '../services/DialogService';
import { EntityService } from '../services/EntityService';
import { SafetyCheckService } from '../services/SafetyCheckService';
import { DetailDataStore } from '../stores/DetailDataStore';
import { discardChanges } from './cancel/discardChanges';
import { keepLineTimes } from './lines/lineTimes';
import { newWorkIn } from './newwork/creation';
import { requireComplete } from './requireComplete';
import { recordsOfRow, withEpochTimes } from './safety/taskRows';

/** A record with its sub-tables, by table name, as the technician sees it. */
export interface LoadedEntity extends RecordReading {
  readonly Entity: EntityMap;
  /** The sync status of the pending change that is merged into `Entity`. */
  readonly CacheStatus: EntitySyncStatus | null;
  readonly ChildFilterParams: ParamMap | null;
}
interface Sending {
  /** True: the change takes the place of the record's event that is not posted yet. */
  readonly isRetry?: boolean;
  /** UPDATE when absent. */
  readonly mode?: WebApiModes;
  readonly isResponsible?: boolean;
}

const mainRecord = (change: EntityUploadRecord): EntityRecord => changedIn(change)[change.entityName] ?? {};

/** A package line is reported with what its distribution order line says. */
export const packageLine = ({
  entityMap: { PackageLine, DistributionOrderLine },
}: EntityUploadRecord): EntityRecord => ({
  PrimaryKey: PackageLine?.PrimaryKey,
  PackageLineID: PackageLine?.PrimaryKey,
  WarehouseLocationID: DistributionOrderLine?.WarehouseLocationID,
  TransactionDATE: DistributionOrderLine?.TransactionDATE,
  InternalStatus: DistributionOrderLine?.InternalStatus,
  LotNumber: DistributionOrderLine?.LotNumber,
});

/** The server wants the day of an inspection, not its time. */
function inspection(stored: EntityUploadRecord): EntityRecord {
  const record = mainRecord(stored);
  const { ReportingDATE } = record;
  const day = ReportingDATE && DateUtils.customFormat(ReportingDATE as number | string, 'YYYY-MM-DD');
  return day ? { ...record, ReportingDATE: day } : record;
}

/** Keeps the change, hands it to its queue and marks it as being sent. */
async function send(
  change: EntityUpload,
  bodyOf: (stored: EntityUploadRecord) => EntityRecord,
  sending: Sending,
): Promise<void> {
  const { entityName = '' } = change;
  requireComplete(change, entityName);
  await queueAndMark(change, (stored, write) =>
    EntityService.updateToQM(entityName, bodyOf(stored), { ...sending, ...write }),
  );
}

const loaded = (
  Entity: EntityMap,
  change: EntityUploadRecord | null,
  ofServer: EntityMap = {},
): LoadedEntity => ({
  Entity,
  tablesOfDevice: Object.keys(Entity).filter((table) => !ofServer[table]),
  CacheStatus: change?.status ?? null,
  ChildFilterParams: change && Object.keys(change.childFilterParams).length ? change.childFilterParams : null,
  newWork: change ? newWorkIn(change) : undefined,
});

/** Merges the change in, but for tables of which the server has told something newer. */
function withChange({ ofServer, askedAt }: Answers, change: EntityUploadRecord | null): LoadedEntity {
  if (!change) return loaded(ofServer, null, ofServer);
  const latest = Math.max(...Object.values(askedAt));
  const news = Object.keys(change.entityMap).flatMap((table) => {
    const record = withNews(change, table, ofServer[table], askedAt[table] ?? latest);
    return record ? [[table, record] as const] : [];
  });
  if (!news.length) return loaded(ofServer, null, ofServer);
  const merged: EntityMap = { ...ofServer, ...Object.fromEntries(news) };
  for (const field of getIgnoreEntityFieldList(ofServer, 'ENTITY_UPLOAD')) {
    const [table = '', column = ''] = field.split('.');
    merged[table] = { ...merged[table], [column]: ofServer[table]?.[column] };
  }
  return loaded(merged, change, ofServer);
}

interface Answers {
  readonly ofServer: EntityMap;
  /** When the server was asked for each table, also for one in which it has no record; 0 if that could not be read. */
  readonly askedAt: Readonly<Record<string, number>>;
  /** The tables that could not be read. */
  readonly unread: readonly string[];
}
type AskedRecord = [
  mainTable: DialogTable,
  subTables: readonly DialogTable[],
  primaryKey: string,
  subTablePrimaryKey?: string | null,
];

async function readFromServer(
  [mainTable, subTables, primaryKey, subTablePrimaryKey]: AskedRecord,
  mode?: ReadMode,
): Promise<Answers> {
  const { name, tableid } = mainTable['@attributes'];
  // The same requests as those of the download for offline work: their answers are kept.
  const [main, ...others] = await Promise.allSettled([
    EntityService.get(name, primaryKey, false, mode),
    ...subTables.map((table) =>
      DialogService.getSubTableContent(
        tableid,
        primaryKey,
        table['@attributes'].tableid,
        subTablePrimaryKey,
        mode,
      ),
    ),
  ]);
  if (main.status === 'rejected') throw main.reason;
  if (!main.value?.PrimaryKey) throw new RequestError(`There is no ${name} ${primaryKey}`);
  const ofServer: EntityMap = { [name]: main.value };
  const askedAt = { [name]: askedAtOf(main.value) };
  const unread: string[] = [];
  for (const [index, read] of others.entries()) {
    const table = subTables[index]?.['@attributes'].name ?? '';
    askedAt[table] = read.status === 'fulfilled' ? askedAtOf(read.value) : 0;
    if (read.status === 'rejected') {
      if (mode !== 'ONLY_FROM_CACHE')
        LoggerUtils.logZelkError(`[EntityAPI] ${table} was not read:`, read.reason);
      unread.push(table);
    } else if (read.value.PrimaryKey) ofServer[table] = read.value;
  }
  return { ofServer, askedAt, unread };
}

/** What the record's row in the open list says, when that was asked for later. An empty cell says nothing. */
function newerRow(table: string, record: EntityRecord, knownAt: number) {
  const { Layout, Content } = DetailDataStore.getData().mergedFilter;
  const row = Content?.FilterRow[0];
  const askedAt = askedAtOf(row);
  if (!Layout || !row || askedAt <= knownAt) return undefined;
  if (!StringUtils.equalsIgnoreCase(row.PrimaryKey, String(record.PrimaryKey))) return undefined;
  const told = Object.entries(recordsOfRow(withEpochTimes(row, Layout), Layout)[table] ?? {}).filter(
    ([column, value]) => value !== null && column !== 'PrimaryKey' && column in record,
  );
  return { askedAt, told: Object.fromEntries(told) };
}

async function read(record: AskedRecord, mode?: ReadMode): Promise<LoadedEntity> {
  const [mainTable, , primaryKey] = record;
  const { name } = mainTable['@attributes'];
  const changes = await LocalCache.getChangesOf(primaryKey);
  const isOwn = ({ entityId }: EntityUploadRecord): boolean =>
    StringUtils.equalsIgnoreCase(entityId, primaryKey);
  const change = changes.find(isOwn) ?? null;
  const words = lastWords(changes);
  const withNewsSince = (Entity: EntityMap, askedAt: number, news = words): EntityMap => ({
    ...Entity,
    [name]: news.reduce(
      (known, each) => mergeRecords(known, newsOf(each, () => askedAt)[name]),
      Entity[name],
    ),
  });
  const isUnheardOf = change?.serverHasIt === 'NO' && !isOnlyShown(change);
  if (change && (isUnheardOf || change.status === 'CACHED_NEW'))
    return loaded(withNewsSince(change.entityMap, 0), change);
  const withRow = (Entity: EntityMap, knownAt: number): EntityMap => {
    const own = Entity[name] ?? {};
    const row = newerRow(name, own, knownAt);
    if (row) return withNewsSince({ ...Entity, [name]: { ...own, ...row.told } }, row.askedAt);
    // The record's own change lies over the answer already.
    return withNewsSince(
      Entity,
      knownAt,
      words.filter((each) => !isOwn(each)),
    );
  };
  try {
    const answers = await readFromServer(record, mode);
    const merged = withChange(answers, change);
    const Entity = withRow(merged.Entity, answers.askedAt[name] ?? 0);
    return { ...merged, Entity, unreadTables: answers.unread.filter((table) => !Entity[table]) };
  } catch (error) {
    // A record that was made here may have reached the office without ever being read from there.
    if (!change || !Object.keys(change.entityMap).length) throw error;
    return loaded(withRow(change.entityMap, 0), change);
  }
}

/** A record of which somebody needs tables that could not be read. */
export class UnreadTablesError extends RequestError {
  constructor(readonly tables: readonly string[]) {
    super(`${tables.join(', ')} could not be read`);
  }
}

/** Single records of any table: read with their pending change, kept, sent, removed. */
export const EntityAPI = {
  /**
   * Reads a record with all its tables, to be shown. Rejects when neither the server nor this device knows the record.
   */
  fetchAllEntityAsPromise: (...record: AskedRecord): Promise<LoadedEntity> => read(record),
  /**
   * Reads a record that is to be written, or by which something is to be refused, and names the tables that count for
   * that. Rejects when one of them could not be read; any other may be missing.
   */
  async fetchToWrite(needed: readonly TableName[], ...record: AskedRecord): Promise<LoadedEntity> {
    const loaded = await read(record);
    const unread = needed.filter((table) => loaded.unreadTables?.includes(table));
    if (unread.length) throw new UnreadTablesError(unread);
    return loaded;
  },
  /**
   * Reads a record by which something is decided. For a table that could not be read, and that need not be as new as the
   * `needed` ones, what the device has of it serves.
   */
  async fetchToJudge(needed: readonly TableName[], ...record: AskedRecord): Promise<LoadedEntity> {
    const loaded = await EntityAPI.fetchToWrite(needed, ...record);
    if (!loaded.unreadTables?.length) return loaded;
    const kept = await EntityAPI.fetchKeptEntity(...record).catch(() => undefined);
    const Entity = { ...kept?.Entity, ...loaded.Entity };
    return { ...loaded, Entity, unreadTables: loaded.unreadTables.filter((table) => !Entity[table]) };
  },
  /** Gives what this device has of the record, without asking the server. */
  fetchKeptEntity: (...record: AskedRecord): Promise<LoadedEntity> => read(record, 'ONLY_FROM_CACHE'),
  /** Reads only what this device has changed. */
  async fetchAllEntityFromCacheAsPromise(entityId: string): Promise<LoadedEntity> {
    const change = await LocalCache.getEntityUpload(entityId);
    if (!change || !Object.keys(change.entityMap).length) throw new RequestError('result in NULL');
    return loaded(change.entityMap, change);
  },

  updateEntityMainOnly: (change: EntityUpload, isRetry = false): Promise<void> =>
    send(change, mainRecord, { isRetry }),
  saveEntityMainOnly: (
    change: EntityUpload,
    { isSave = false, ...sending }: Omit<Sending, 'mode'> & { readonly isSave?: boolean } = {},
  ): Promise<void> =>
    send(change, mainRecord, {
      ...sending,
      mode: isSave ? WebApiModes.SAVE : WebApiModes.UPDATE,
    }),
  updatePackageLineOnly: (change: EntityUpload, isRetry = false): Promise<void> =>
    send(change, packageLine, { isRetry }),
  async updateInspectionEntityOnly(change: EntityUpload, isRetry = false): Promise<void> {
    await SafetyCheckService.withdrawClearing(change.entityId);
    await send(change, inspection, { isRetry });
  },

  /** Kept on the device until it is sent; gives all that is now to be sent of the record. */
  saveToEntityCache: (change: EntityUpload): Promise<EntityMap> =>
    LocalCache.upsertEntityAndMergeEntityMap(change),

  /** Does the same, and also keeps the times of a labour or travel line. */
  async keepEntity(change: EntityUpload, rowLink?: string | null): Promise<void> {
    await EntityAPI.saveToEntityCache(change);
    if (rowLink === RowLinks.labor || rowLink === RowLinks.travel)
      await keepLineTimes(change.entityMap?.ServiceLine);
  },
  /** The same, announced. False: the change could not be kept. */
  async cacheEntity(change: EntityUpload, rowLink?: string | null): Promise<boolean> {
    try {
      await EntityAPI.keepEntity(change, rowLink);
    } catch (error) {
      dispatch('UPDATE_ENTITY_FAILED', { error });
      return false;
    }
    dispatch('UPDATE_ENTITY_DONE', {});
    return true;
  },

  /** `isQueuedOnly`: the server's record stays, only what waits for it is given up. */
  async remove(entityName: string, entityId: string, isQueuedOnly = false): Promise<void> {
    if (!isQueuedOnly) {
      return removeRecord({ entityId, entityName }, (_, write) =>
        EntityService.remove(entityName, entityId, write),
      );
    }
    await discardChanges([entityId]);
    await EntityService.removeRequestInQueue(entityId);
  },
};
