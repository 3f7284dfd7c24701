import type { SqlStep } from 'platform/sql/engine';
import { DamagedDatabaseError } from 'platform/sql/errors';
import { database } from '../database/database';
import { type CoreRow, selectRows } from '../database/rows';
import { environment } from '../environment';
import { IN_USE, isSame, type Prefix, quoted, WAITING } from './names';
import { newColumnsOf } from './newColumns';
import type { TableData } from './protocol';
import { forgetSearchIndexes } from './searchIndexes';

const ROWS_AT_ONCE = 5_000;

/** What `basedataTable` notes about a stored table. */
export interface StoredTable {
  readonly tableId: string;
  readonly tableName: string;
  readonly timestamp: string;
  readonly owner: string | null;
}
type Named = Pick<StoredTable, 'tableName'>;

export async function storedTables(prefix: Prefix): Promise<readonly StoredTable[]> {
  return selectRows<CoreRow<'basedataTable'>>('SELECT * FROM basedataTable WHERE prefix = ?', [prefix]);
}

/** The ids of tables that were left in use when all others were loaded anew. */
export const outdatedTableIds = async (): Promise<readonly string[]> =>
  (await storedTables(IN_USE)).filter(({ timestamp }) => !timestamp).map(({ tableId }) => tableId);

/** The ids of the tables that are on the device. */
export const tableIds = async (): Promise<readonly string[]> =>
  (await storedTables(IN_USE)).map(({ tableId }) => tableId);

export async function isTableExist(tableName: string): Promise<boolean> {
  const sql = "SELECT 1 FROM sqlite_schema WHERE type = 'table' AND name = ? COLLATE NOCASE";
  return (await database().exec(sql, [IN_USE + tableName])).rows.length > 0;
}

export async function columnsOf(tableName: string): Promise<readonly string[]> {
  const rows = await selectRows<{ name: string }>('SELECT name FROM pragma_table_info(?)', [
    IN_USE + tableName,
  ]);
  return rows.map(({ name }) => name);
}

/** Lists the server's columns of a table, then the registered ones that it lacks. */
export function allColumns({ TableName, Columns }: TableData): readonly string[] {
  const added = newColumnsOf(TableName).filter((name) => !Columns.some((other) => isSame(name, other)));
  return [...Columns, ...added];
}

/**
 * Stores a table beside the one in use, until its load is complete. `owner`: whose load may go on with it later. A long
 * table is stored in pieces, so that the screens' own reads come in between. It counts once the last piece is there.
 */
export async function storeWaiting(tableId: string, data: TableData, owner: string | null): Promise<void> {
  const { TableName, Rows, Timestamp } = data;
  const table = quoted(TableName, WAITING);
  const definitions = allColumns(data).map((name) =>
    isSame(name, 'PrimaryKey') ? `${quoted(name)} PRIMARY KEY` : quoted(name),
  );
  let steps = [
    ...dropping(WAITING, { tableName: TableName }),
    { sql: `CREATE TABLE ${table}(${definitions.join()})` },
  ];
  let first = 0;
  for (; Rows.length - first > ROWS_AT_ONCE; first += ROWS_AT_ONCE) {
    await database().batch([
      ...steps,
      insertion(table, { ...data, Rows: Rows.slice(first, first + ROWS_AT_ONCE) }),
    ]);
    steps = [];
  }
  await database().batch([
    ...steps,
    insertion(table, { ...data, Rows: Rows.slice(first) }),
    {
      sql: 'INSERT INTO basedataTable(prefix, tableName, tableId, timestamp, owner) VALUES(?, ?, ?, ?, ?)',
      lists: [[WAITING, TableName, tableId, Timestamp, owner]],
    },
  ]);
}

/**
 * Puts waiting tables in use, in one step with what they replace: the same tables, or with `loadOf` all that are no part
 * of that user's full load any more. Tables that he has loaded apart from it stay until they are loaded anew.
 */
export async function replaceTables(tableIds: readonly string[], loadOf?: string): Promise<void> {
  const areAll = loadOf !== undefined;
  const isWanted = ({ tableId }: StoredTable): boolean => tableIds.some((id) => isSame(id, tableId));
  const waiting = await storedTables(WAITING);
  const fresh = waiting.filter(isWanted);
  const inUse = await storedTables(IN_USE);
  const isSameUser = areAll && inUse.some(({ owner }) => owner === loadOf);
  const isReplaced = (table: StoredTable): boolean =>
    fresh.some(({ tableName }) => isSame(tableName, table.tableName));
  const isLeft = (table: StoredTable): boolean => isSameUser && table.owner === null && !isReplaced(table);
  const old = inUse.filter((table) => isReplaced(table) || (areAll && !isLeft(table)));
  const replace = (removing: typeof dropping) =>
    database().batch([
      ...old.flatMap((table) => removing(IN_USE, table)),
      ...(areAll ? waiting.filter((table) => !isWanted(table)) : []).flatMap((table) =>
        dropping(WAITING, table),
      ),
      ...inUse.filter(isLeft).map(({ tableName }) => ({
        sql: "UPDATE basedataTable SET timestamp = '' WHERE prefix = ? AND tableName = ?",
        lists: [[IN_USE, tableName]],
      })),
      ...fresh.flatMap(({ tableName }) => [
        { sql: `ALTER TABLE ${quoted(tableName, WAITING)} RENAME TO ${quoted(tableName, IN_USE)}` },
        {
          sql: 'UPDATE basedataTable SET prefix = ? WHERE prefix = ? AND tableName = ?',
          lists: [[IN_USE, WAITING, tableName]],
        },
      ]),
      fetched(),
    ]);
  await replace(dropping).catch((error: unknown) => {
    if (!(error instanceof DamagedDatabaseError)) throw error;
    return replace(settingAside);
  });
  forgetSearchIndexes();
}

export async function dropWaiting(): Promise<void> {
  const steps = (await storedTables(WAITING)).flatMap((table) => dropping(WAITING, table));
  if (steps.length) await database().batch(steps);
}

/** Changes a table in use. Its key is found by SQL's own index, so it must have one. */
export async function applyChanges(data: TableData): Promise<void> {
  const table = quoted(data.TableName, IN_USE);
  await database().batch([
    { sql: `DELETE FROM ${table} WHERE PrimaryKey = ?`, lists: data.Deleted.map((key) => [key]) },
    insertion(table, data),
    {
      sql: 'UPDATE basedataTable SET timestamp = ? WHERE prefix = ? AND tableName = ?',
      lists: [[data.Timestamp, IN_USE, data.TableName]],
    },
  ]);
}

export async function lastUpdate(): Promise<string | null> {
  const [row] = await selectRows<CoreRow<'basedataFetched'>>(
    'SELECT lastBasedataUpdate FROM basedataFetched',
  );
  return row?.lastBasedataUpdate ?? null;
}

export async function rememberFetch(): Promise<void> {
  await database().batch([fetched()]);
}

const fetched = (): SqlStep => ({
  sql: 'INSERT OR REPLACE INTO basedataFetched(id, lastBasedataUpdate) VALUES(1, ?)',
  lists: [[new Date(environment.now()).toISOString()]],
});

const dropping = (prefix: Prefix, { tableName }: Named): readonly SqlStep[] => [
  { sql: `DROP TABLE IF EXISTS ${quoted(tableName, prefix)}` },
  { sql: 'DELETE FROM basedataTable WHERE prefix = ? AND tableName = ?', lists: [[prefix, tableName]] },
];

/** Takes a table out of use whose pages are too damaged to be given back. They stay in the file until it is built anew. */
const settingAside = (prefix: Prefix, table: Named): readonly SqlStep[] => {
  const [, forget] = dropping(prefix, table);
  const aside = quoted(`Damaged${environment.now()}_${table.tableName}`);
  const rename = { sql: `ALTER TABLE ${quoted(table.tableName, prefix)} RENAME TO ${aside}` };
  return forget ? [rename, forget] : [rename];
};

const insertion = (table: string, { Columns, Rows }: TableData): SqlStep => ({
  sql: `INSERT OR REPLACE INTO ${table}(${Columns.map((name) => quoted(name)).join()}) VALUES(${Columns.map(() => '?').join()})`,
  lists: Rows,
});
