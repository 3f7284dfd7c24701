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
import { RequestError } from '../../core/errors';
import { zelk } from '../../core/zelk';
import { endRefusedSignIn } from '../executor/endRefusedSignIn';
import { toRequestError } from '../executor/errorText';
import { SettingsService } from '../SettingsService';
import { WebAPIExecutor } from '../WebAPIExecutor';
import { BaseDataDbService } from './BaseDataDbService';
import { indexMemory } from './indexMemory';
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

async function failed(error: unknown): Promise<never> {
  LoggerUtils.logZelkError('[BaseDataService]', error);
  await endRefusedSignIn(error);
  throw toRequestError(error);
}

async function load(loginName: string, run: () => Promise<void>): Promise<void> {
  try {
    await StaticDataEventRelay.during(run);
    await settings.set(SettingsKeys.lastQuilletLoginName, loginName);
    await settings.set(SettingsKeys.forceReloadBaseData, 'FALSE');
  } catch (error) {
    const { message, status } = toRequestError(error);
    await failed(new RequestError(`Failed to fetch base data: ${message}`, status));
  }
  await BaseDataService.rememberNames();
}

/** What was derived from the old tables goes when the new ones are there. */
async function reloadAll(): Promise<void> {
  await staticData.reload();
  indexMemory.clearIndicesStorage();
  DialogDefinitionLocalStorage.clear();
  TableDescriptionLocalStorage.clearTableDescriptionStorage();
  await LocalCache.clearFilterLayoutWebResponseCache();
}

/** Tables whose changes can be asked for. */
async function deltaTables(application: ApplicationId): Promise<readonly ServerTable[]> {
  const tables = await WebAPIExecutor.getRequest<readonly ServerTable[]>({
    urlResource: '/OfflineRequest/AllBaseDataTable',
    data: { ApplicationType: application },
  });
  return tables.filter(({ DeltaUpdate }) => Number(DeltaUpdate) === 1);
}

/** From now on these tables are asked for what has changed since `start`. */
async function reloadChanges(
  all: readonly DeltaTable[],
  wanted: readonly DeltaTable[],
  start: string,
): Promise<void> {
  await staticData.reloadDelta(
    Object.fromEntries(wanted.map(({ TableID, LastUpdateTimestamp }) => [TableID, LastUpdateTimestamp])),
  );
  DeltaUpdateLocalStorage.set(
    all.map((table) => (wanted.includes(table) ? { ...table, LastUpdateTimestamp: start } : table)),
  );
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

  /** Everything anew. */
  async reloadBaseData(loginName: string): Promise<void> {
    await load(loginName, reloadAll);
    await zelk.actOnHardOutOfDiskSpaceWarning();
  },

  /** Fetches what has changed in all tables, or since `lastUpdate` in those that are asked for the first time. */
  async reloadAllDeltaUpdate(application: ApplicationId, lastUpdate: string | null): Promise<void> {
    if (!ZelkUtils.isOnline()) return BaseDataService.rememberNames();
    try {
      const start = DateUtils.nowToUTCStringZeroMs();
      const known = new Map(DeltaUpdateLocalStorage.get().map((table) => [table.TableID, table]));
      const tables = (await deltaTables(application)).map(
        (table): DeltaTable =>
          known.get(table.TableID) ?? { ...table, LastUpdateTimestamp: lastUpdate ?? '' },
      );
      if (tables.length) await reloadChanges(tables, tables, start);
    } catch (error) {
      await failed(error);
    }
  },

  /** The same for some tables; the user stays signed in when it fails. */
  async reloadDeltaUpdateByTableIds(application: ApplicationId, tableIds: readonly string[]): Promise<void> {
    const start = DateUtils.nowToUTCStringZeroMs();
    let tables = DeltaUpdateLocalStorage.get();
    if (!tables.length) {
      const LastUpdateTimestamp = await staticData.lastUpdate();
      if (!LastUpdateTimestamp) throw new RequestError('no last update timestamp retrieved');
      tables = (await deltaTables(application)).map((table) => ({ ...table, LastUpdateTimestamp }));
      if (!tables.length) throw new RequestError('no delta update was set');
    }
    const wanted = tables.filter(({ TableID }) => tableIds.includes(TableID));
    if (!wanted.length) throw new RequestError('empty updatedFilterOfflineData');
    await reloadChanges(tables, wanted, start).catch((error: unknown) => {
      LoggerUtils.logZelkError('[BaseDataService - reloadDeltaUpdateByTableIds]', error);
      throw toRequestError(error);
    });
  },

  /** Tables that can wait until the app is in use: ids by name. */
  fetchDeferredTableId: (application: ApplicationId): Promise<Readonly<Record<string, string>>> =>
    WebAPIExecutor.getRequest({
      urlResource: '/OfflineRequest/DeferredTableID',
      data: { ApplicationType: application },
    }),
  /** These tables anew. */
  async reloadPartialAwaited(tableIds: readonly string[]): Promise<void> {
    try {
      await staticData.reloadPartialAwaited(tableIds);
    } catch (error) {
      LoggerUtils.logZelkError('[BaseDataService - reloadPartialAwaited]', error);
      throw toRequestError(error);
    }
    await BaseDataService.rememberNames();
  },

  /** Lists show the names of users and warehouses in place of their keys. To be called at the start, too. */
  async rememberNames(): Promise<void> {
    const read = async (table: string, columns: string): Promise<EntityRecord[]> => {
      const isThere = await BaseDataDbService.isTableExist(table).catch(() => false);
      if (!isThere) return [];
      return BaseDataDbService.query(`SELECT PrimaryKey, ${columns} FROM ${table}`).catch(() => []);
    };
    const users = await read('CRMUser', 'FirstName, Surname');
    const warehouses = await read('Warehouse', 'Name');
    const keyOf = ({ PrimaryKey }: EntityRecord): string => String(PrimaryKey).toUpperCase();
    const text = (value: unknown): string => String(value ?? '');
    names.users = new Map(
      users.map((user) => [keyOf(user), { FirstName: text(user.FirstName), Surname: text(user.Surname) }]),
    );
    names.warehouses = new Map(warehouses.map((warehouse) => [keyOf(warehouse), text(warehouse.Name)]));
  },
};
