import { LocalCache } from '../../common/cache/LocalCache';
import { SettingsKeys } from '../../common/constants';
import { DateUtils } from '../../common/dates/DateUtils';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { ZelkUtils } from '../../common/device/ZelkUtils';
import type { ApplicationId } from '../../common/facts/application';
import { names } from '../../common/facts/names';
import type { EntityRecord } from '../../common/records/uploads';
import { type DeltaTable, DeltaUpdateLocalStorage } from '../../common/storage/DeltaUpdateLocalStorage';
import { DialogDefinitionLocalStorage } from '../../common/storage/DialogDefinitionLocalStorage';
import { TableDescriptionLocalStorage } from '../../common/storage/TableDescriptionLocalStorage';
import { forSameOwner } from '../../core/auth/owner';
import { RequestError, TimeOutError } from '../../core/errors';
import type { ReadMode } from '../../core/types';
import { zelk } from '../../core/zelk';
import { isIdMap } from '../answerForms';
import { confirmSignIn } from '../executor/confirmSignIn';
import { isRefusal, toRequestError } from '../executor/errorText';
import { SettingsService } from '../SettingsService';
import { WebAPIExecutor } from '../WebAPIExecutor';
import { BaseDataDbService } from './BaseDataDbService';
import { createListIndexes } from './createListIndexes';
import { indexMemory, ProductTableIndexes } from './indexMemory';
import { StaticDataEventRelay } from './StaticDataEventRelay';

interface ServerTable {
  readonly TableID: string;
  readonly DeltaUpdate: number | string;
  readonly [column: string]: unknown;
}

const { staticData, settings } = zelk;
const readSetting = SettingsService.getSettingsAndSetToEmptyIfError;
const isForced = async (): Promise<boolean> =>
  (await readSetting(SettingsKeys.forceReloadBaseData)).toUpperCase() === 'TRUE';

/** Logs the failure of a load that the app needs. A refusal may be about the user. */
async function failLoad(error: unknown): Promise<never> {
  LoggerUtils.logZelkError('[BaseDataService]', error);
  if (isRefusal(error)) await confirmSignIn();
  throw toRequestError(error);
}

async function load(loginName: string, run: () => Promise<void>): Promise<void> {
  try {
    await forSameOwner(() => StaticDataEventRelay.during(run));
    indexMemory.clearIndicesStorage(); // the indexes have gone with the old tables
    await createListIndexes();
    await settings.set(SettingsKeys.lastQuilletLoginName, loginName);
    await settings.set(SettingsKeys.forceReloadBaseData, 'FALSE');
  } catch (error) {
    const { message, status } = toRequestError(error);
    const reason = error instanceof TimeOutError ? 'timeout' : message;
    await failLoad(new RequestError(`Failed to fetch base data: ${reason}`, status));
  }
  await BaseDataService.rememberNames();
}

/** Loads all tables anew. What was derived from the old ones goes when the new ones are there. */
async function reloadAll(): Promise<void> {
  await staticData.reload();
  DialogDefinitionLocalStorage.clear();
  TableDescriptionLocalStorage.clearTableDescriptionStorage();
  await LocalCache.clearFilterLayoutWebResponseCache();
}

/** Lists the tables whose changes can be asked for. */
async function deltaTables(application: ApplicationId): Promise<readonly ServerTable[]> {
  const tables = await WebAPIExecutor.getList<ServerTable>({
    urlResource: '/OfflineRequest/AllBaseDataTable',
    data: { ApplicationType: application },
    zelk: { mode: 'WAIT_FOR_NETWORK' },
  });
  return tables.filter(({ DeltaUpdate }) => Number(DeltaUpdate) === 1);
}

/** Fetches the changes of the wanted tables, which are asked from `start` on next time. Rejects with `failureText`. */
async function reloadChanges(
  all: readonly DeltaTable[],
  wanted: readonly DeltaTable[],
  start: string,
  failureText: string,
): Promise<void> {
  const times = wanted.map(({ TableID, LastUpdateTimestamp }) => [TableID, LastUpdateTimestamp]);
  await staticData.reloadDelta(Object.fromEntries(times)).catch((error: unknown) => {
    LoggerUtils.logZelkError('[BaseDataService - reloadChanges]', error);
    throw new RequestError(failureText, toRequestError(error).status);
  });
  DialogDefinitionLocalStorage.clear(); // a form may be among the changes
  DeltaUpdateLocalStorage.set(
    all.map((table) => (wanted.includes(table) ? { ...table, LastUpdateTimestamp: start } : table)),
  );
  await BaseDataService.rememberNames();
}

/** Lists the tables that the server offers as differences, with the times from which on their changes are wanted. */
async function tablesToUpdate(application: ApplicationId, lastUpdate: string | null): Promise<DeltaTable[]> {
  const known = new Map(DeltaUpdateLocalStorage.get().map((table) => [table.TableID, table]));
  return (await deltaTables(application)).map(
    (table) => known.get(table.TableID) ?? { ...table, LastUpdateTimestamp: lastUpdate ?? '' },
  );
}

/** Brings these tables up to date: by what has changed in them, and whole where the server offers no differences. */
async function reloadChangesOf(application: ApplicationId, tableIds: readonly string[]): Promise<void> {
  const start = DateUtils.nowToUTCStringZeroMs();
  const lastUpdate = await staticData.lastUpdate();
  if (!lastUpdate) throw new RequestError('no last update timestamp retrieved');
  const tables = await tablesToUpdate(application, lastUpdate);
  const wanted = tables.filter(({ TableID }) => tableIds.includes(TableID));
  const onDevice = await staticData.tableIds();
  const whole = tableIds.filter(
    (id) => onDevice.includes(id) && !wanted.some(({ TableID }) => TableID === id),
  );
  if (!wanted.length && !whole.length) throw new RequestError('empty updatedFilterOfflineData');
  if (wanted.length) await reloadChanges(tables, wanted, start, 'reload delta failed');
  if (whole.length) await reloadTables(whole);
}

/** Loads these tables anew, with the indexes that went with the old ones. */
async function reloadTables(tableIds: readonly string[]): Promise<void> {
  try {
    await staticData.reloadPartialAwaited(tableIds);
  } catch (error) {
    LoggerUtils.logZelkError('[BaseDataService - reloadTables]', error);
    throw toRequestError(error);
  }
  await createListIndexes();
  await BaseDataDbService.createMultipleIndices([...ProductTableIndexes, ...indexMemory.retrieveIndices()]);
  await BaseDataService.rememberNames();
}

/** Keeps the server's reference tables on the device up to date. */
export const BaseDataService = {
  /** Loads what is missing; everything anew for another user, or when that was asked for. */
  async fetchBaseData(loginName: string): Promise<void> {
    const { reloadBaseData, lastFullReloadTimestamp } = await BaseDataService.isLoadBaseData(loginName);
    if (!reloadBaseData) return BaseDataService.rememberNames();
    const isAnew = lastFullReloadTimestamp !== null || (await isForced());
    await load(loginName, isAnew ? reloadAll : staticData.loadOrUpdate);
  },

  async isLoadBaseData(
    loginName: string,
  ): Promise<{ reloadBaseData: boolean; lastFullReloadTimestamp: string | null }> {
    const lastFullReloadTimestamp = await staticData.lastUpdate().catch(() => null);
    const isOther = (await readSetting(SettingsKeys.lastQuilletLoginName)) !== loginName;
    const reloadBaseData = !lastFullReloadTimestamp || isOther || (await isForced());
    return { reloadBaseData, lastFullReloadTimestamp };
  },

  /** Loads everything anew. */
  async reloadBaseData(loginName: string): Promise<void> {
    await load(loginName, reloadAll);
    await zelk.actOnHardOutOfDiskSpaceWarning();
  },

  /** Fetches what has changed in all tables, or since `lastUpdate` in those that are asked for the first time. */
  async reloadAllDeltaUpdate(application: ApplicationId, lastUpdate: string | null): Promise<void> {
    if (!ZelkUtils.isOnline()) return BaseDataService.rememberNames();
    try {
      const start = DateUtils.nowToUTCStringZeroMs();
      const tables = await tablesToUpdate(application, lastUpdate);
      if (tables.length) await reloadChanges(tables, tables, start, 'reload delta update failed');
    } catch (error) {
      await failLoad(error);
    }
  },

  /** Fetches what has changed in some tables; the user stays signed in when it fails. */
  reloadDeltaUpdateByTableIds: (application: ApplicationId, tableIds: readonly string[]): Promise<void> =>
    reloadChangesOf(application, tableIds).catch((error: unknown) => {
      LoggerUtils.logZelkError('[BaseDataService - reloadDeltaUpdateByTableIds]', error);
      throw toRequestError(error);
    }),

  /**
   * Gives the ids, by name, of the tables that can wait until the app is in use. An answer that names none takes the place of
   * no other.
   */
  async fetchDeferredTableId(
    application: ApplicationId,
    mode: ReadMode = 'UNLESS_RECENT',
  ): Promise<Readonly<Record<string, string>>> {
    const request = {
      urlResource: '/OfflineRequest/DeferredTableID',
      data: { ApplicationType: application },
    };
    const ask = (how: ReadMode) =>
      WebAPIExecutor.getRequestWithTimestamp<Readonly<Record<string, string>> | null>({
        ...request,
        zelk: { mode: how, isWellFormed: isIdMap, persistInCache: false },
      });
    const { body, timestamp, isKept } = await ask(mode);
    if (body && Object.keys(body).length) {
      if (!isKept) await zelk.cache.keep(request, body, timestamp);
      return body;
    }
    if (mode === 'WAIT_FOR_NETWORK') return {};
    return (await ask('ONLY_FROM_CACHE').catch(() => undefined))?.body ?? {};
  },
  reloadPartialAwaited: reloadTables,

  /**
   * Reads the names of users and warehouses, which lists show in place of their keys. The start calls it, too. Names that
   * cannot be read again stay as they are.
   */
  async rememberNames(): Promise<void> {
    const read = async (table: string, columns: string): Promise<EntityRecord[] | undefined> => {
      try {
        if (!(await BaseDataDbService.isTableExist(table))) return [];
        return await BaseDataDbService.query(`SELECT PrimaryKey, ${columns} FROM ${table}`);
      } catch {
        return undefined;
      }
    };
    const users = await read('CRMUser', 'FirstName, Surname');
    const warehouses = await read('Warehouse', 'Name');
    const keyOf = ({ PrimaryKey }: EntityRecord): string => String(PrimaryKey).toUpperCase();
    const text = (value: unknown): string => String(value ?? '');
    if (users)
      names.users = new Map(
        users.map((user) => [keyOf(user), { FirstName: text(user.FirstName), Surname: text(user.Surname) }]),
      );
    if (warehouses)
      names.warehouses = new Map(warehouses.map((warehouse) => [keyOf(warehouse), text(warehouse.Name)]));
  },

  // This app uses nothing of what follows.

  /** The core has one way to load some tables anew, so this is `reloadPartialAwaited`. */
  reloadPartialBasedata: reloadTables,
};
