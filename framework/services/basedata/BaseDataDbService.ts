import type { StringTableEntry } from '../../common/facts/texts';
import type { BaseDataPagingOptions, BaseDataQuerySpec, IndexRecord } from '../../common/records/baseData';
import type { DialogTable } from '../../common/records/dialogs';
import type { EntityRecord } from '../../common/records/uploads';
import type { TableDescription } from '../../common/storage/TableDescriptionLocalStorage';
import { StringUtils } from '../../common/utils/StringUtils';
import { RequestError } from '../../core/errors';
import { zelk } from '../../core/zelk';
import { asRequest } from '../executor/errorText';
import { buildQuery } from './buildQuery';
import { takeMissingIndexes } from './indexMemory';

const { staticData } = zelk;

const ask = <T>(what: string, read: () => Promise<T>) => asRequest(`baseDataDbService - ${what}`, read);

/** The one place where rows of the base data get their type: `Row` names the columns that the caller has asked for. */
const typed = <Row>(rows: Promise<EntityRecord[]>) => rows as Promise<Row[]>;

/** Reads all rows, or those whose column has one of the values in any letter case. */
const rowsOf = <Row = EntityRecord>(
  table: string,
  column?: string,
  values?: readonly (string | number)[],
): Promise<NoInfer<Row>[]> => typed(ask(table, () => staticData.get(table, column, values)));

const select = <Row = EntityRecord>(
  statement: string,
  values: readonly unknown[] = [],
): Promise<NoInfer<Row>[]> => typed(ask(statement, () => staticData.select(statement, values)));

/** The server's reference tables as the device keeps them, read without a network. */
export const BaseDataDbService = {
  fetchTableFromDb: (table: string) => rowsOf(table),
  fetchTableByColumnFromDb: rowsOf,
  /** A SELECT that uses the tables' plain names. */
  query: select,
  isTableExist: (table: string): Promise<boolean> => staticData.isTableExist(table),
  /** The names of a table's columns; none while the table is not on the device. */
  columnsOf: (table: string): Promise<readonly string[]> => staticData.columnsOf(table),

  fetchAllStringTableFromDb: () => rowsOf<StringTableEntry>('StringTable'),
  /** The stored text of a menu or settings document, not decoded. undefined: there is none. */
  async fetchNavigationTableFromDb(staticName: string): Promise<string | undefined> {
    const [row] = await rowsOf('FileGeneric', 'StaticName', [staticName]);
    return row?.FileData === undefined ? undefined : String(row.FileData);
  },
  /** The newest version of a table's detail form. */
  async fetchDialogFromDb(tableId: string): Promise<EntityRecord> {
    const rows = await rowsOf('Dialog', 'MainTableID', [tableId]);
    const newest = rows.toSorted((one, other) => Number(other.Version) - Number(one.Version))[0];
    if (!newest)
      throw new RequestError(`No success parameter or no dialog was found for tableId: ${tableId}`);
    return newest;
  },
  fetchCheckListResultValue: (resultIds: readonly string[]) =>
    rowsOf('ServiceCheckListResultValue', 'ServiceCheckListResultID', resultIds),
  fetchTableDescriptions: (tableIds: readonly string[]) =>
    rowsOf<TableDescription>('DBdescriptionTable', 'PrimaryKey', tableIds),
  fetchCodesByIds: (codeIds: readonly string[]) => rowsOf('Code', 'PrimaryKey', codeIds),
  /** Gives the codes of each group, under the id that was asked for: ids come in either letter case. */
  async fetchCodeGroupsFromDb(codeGroupIds: readonly string[]): Promise<Record<string, EntityRecord[]>> {
    const codes = await rowsOf('Code', 'Codegroupid', codeGroupIds);
    const codesOf = (id: string) =>
      codes.filter(({ Codegroupid }) => StringUtils.equalsIgnoreCase(String(Codegroupid), id));
    return Object.fromEntries(codeGroupIds.map((id) => [id, codesOf(id)]));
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

  async fetchFilterFromDbAsRawQuery(spec: BaseDataQuerySpec): Promise<EntityRecord[]> {
    const { query, values } = buildQuery(spec);
    return select(query, values);
  },
  /** Reads one page. Each row's `SearchColumn` is the identifier by which the next page is asked for. */
  async fetchPagedFilterFromDbAsRawQuery(
    spec: BaseDataQuerySpec,
    paging: BaseDataPagingOptions,
  ): Promise<EntityRecord[]> {
    const { query, values } = buildQuery(spec, paging);
    return select(query, values);
  },

  /** Creates the indexes and gives the outcome for each record; a failure is logged and stops no other. */
  createMultipleIndices(indexes: readonly IndexRecord[]): Promise<PromiseSettledResult<void>[]> {
    return Promise.allSettled(
      indexes.map(({ tableName, indices }) =>
        ask(`index of ${tableName}`, () => staticData.createIndexes(tableName, indices)),
      ),
    );
  },
  /** Resolves when the indexes that make this query fast are there, or cannot be had. */
  async generateIndices(spec: BaseDataQuerySpec): Promise<void> {
    await BaseDataDbService.createMultipleIndices(takeMissingIndexes(spec));
  },

  // This app uses nothing of what follows.

  /** Gives the texts of these keys, by key. */
  async fetchStringTableFromDb(keys: readonly string[]): Promise<Record<string, string>> {
    const rows = await rowsOf('StringTable', 'KeyValue', keys);
    return Object.fromEntries(rows.map(({ KeyValue, Description }) => [KeyValue, Description]));
  },
  dropIndices: (names: readonly string[]): Promise<void> =>
    ask('dropIndices', () => staticData.dropIndexes(names)),
};
