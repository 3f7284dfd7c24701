import { LoggerUtils } from '../../common/device/LoggerUtils';
import type { BaseDataPagingOptions, BaseDataQuerySpec, IndexRecord } from '../../common/records/baseData';
import type { DialogTable } from '../../common/records/dialogs';
import type { EntityRecord } from '../../common/records/uploads';
import { RequestError } from '../../core/errors';
import { zelk } from '../../core/zelk';
import { toRequestError } from '../executor/errorText';
import { buildQuery } from './buildQuery';
import { takeMissingIndexes } from './indexMemory';

const { staticData } = zelk;

async function logged<T>(what: string, read: () => Promise<T>): Promise<T> {
  try {
    return await read();
  } catch (error) {
    LoggerUtils.logZelkError(`[baseDataDbService - ${what}]`, error);
    throw toRequestError(error);
  }
}

/** All rows, or those whose column has one of the values in any letter case. */
const rowsOf = (table: string, column?: string, values?: readonly string[]): Promise<EntityRecord[]> =>
  logged(table, () => staticData.get(table, column, values));

const select = (statement: string, values: readonly unknown[] = []): Promise<EntityRecord[]> =>
  logged(statement, () => staticData.select(statement, values));

/** The server's reference tables as the device keeps them. Also answers without a network. */
export const BaseDataDbService = {
  fetchTableFromDb: (table: string) => rowsOf(table),
  fetchTableByColumnFromDb: rowsOf,
  /** A SELECT that uses the tables' plain names. */
  query: select,
  isTableExist: (table: string): Promise<boolean> => staticData.isTableExist(table),

  fetchAllStringTableFromDb: () => rowsOf('StringTable'),
  /** Texts by key. */
  async fetchStringTableFromDb(keys: readonly string[]): Promise<Record<string, string>> {
    const rows = await rowsOf('StringTable', 'KeyValue', keys);
    return Object.fromEntries(rows.map(({ KeyValue, Description }) => [KeyValue, Description]));
  },
  /** The stored text of a menu or settings document, not decoded. undefined: there is none. */
  async fetchNavigationTableFromDb(staticName: string): Promise<string | undefined> {
    const [row] = await rowsOf('FileGeneric', 'StaticName', [staticName]);
    return row?.FileData === undefined ? undefined : String(row.FileData);
  },
  /** The newest version of a table's detail form. */
  async fetchDialogFromDb(tableId: string): Promise<EntityRecord> {
    const rows = await rowsOf('Dialog', 'MainTableID', [tableId]);
    const newest = rows.toSorted((one, other) => Number(other.Version) - Number(one.Version))[0];
    if (!newest) throw new RequestError(`No dialog was found for tableId: ${tableId}`);
    return newest;
  },
  fetchCheckListResultValue: (resultIds: readonly string[]) =>
    rowsOf('ServiceCheckListResultValue', 'ServiceCheckListResultID', resultIds),
  fetchTableDescriptions: (tableIds: readonly string[]) =>
    rowsOf('DBdescriptionTable', 'PrimaryKey', tableIds),
  fetchCodesByIds: (codeIds: readonly string[]) => rowsOf('Code', 'PrimaryKey', codeIds),
  /** Codes by the id of their group. */
  async fetchCodeGroupsFromDb(codeGroupIds: readonly string[]): Promise<Record<string, EntityRecord[]>> {
    const groups: Record<string, EntityRecord[]> = {};
    for (const code of await rowsOf('Code', 'Codegroupid', codeGroupIds)) {
      const group = String(code.Codegroupid);
      groups[group] ??= [];
      groups[group].push(code);
    }
    return groups;
  },

  /** A record and the first of its rows in each sub-table, by table name; null: none. Tables that cannot be read are left out. */
  async fetchAllEntityFromDB(
    mainTable: DialogTable,
    subTables: readonly DialogTable[] = [],
  ): Promise<Record<string, EntityRecord | null>> {
    const main = mainTable['@attributes'].name;
    const key = [mainTable.primaryKey ?? ''];
    const reads = [
      { table: main, column: 'PrimaryKey' },
      ...subTables.map((table) => ({ table: table['@attributes'].name, column: `${main}ID` })),
    ].map(async ({ table, column }) => [table, (await rowsOf(table, column, key))[0] ?? null] as const);
    const settled = await Promise.allSettled(reads);
    return Object.fromEntries(settled.flatMap((read) => (read.status === 'fulfilled' ? [read.value] : [])));
  },

  fetchFilterFromDbAsRawQuery(spec: BaseDataQuerySpec): Promise<EntityRecord[]> {
    const { query, values } = buildQuery(spec);
    return select(query, values);
  },
  /** One page. Each row's `SearchColumn` is the identifier by which the next page is asked for. */
  fetchPagedFilterFromDbAsRawQuery(
    spec: BaseDataQuerySpec,
    paging: BaseDataPagingOptions,
  ): Promise<EntityRecord[]> {
    const { query, values } = buildQuery(spec, paging);
    return select(query, values);
  },

  /** Those that cannot be created are logged and left out. */
  async createMultipleIndices(indexes: readonly IndexRecord[]): Promise<void> {
    await Promise.allSettled(
      indexes.map(({ tableName, indices }) =>
        logged(`index of ${tableName}`, () => staticData.createIndexes(tableName, indices)),
      ),
    );
  },
  dropIndices: (names: readonly string[]): Promise<void> =>
    logged('dropIndices', () => staticData.dropIndexes(names)),
  /** Resolves when the indexes that make this query fast are there, or cannot be had. */
  generateIndices: (spec: BaseDataQuerySpec): Promise<void> =>
    BaseDataDbService.createMultipleIndices(takeMissingIndexes(spec)),
};
