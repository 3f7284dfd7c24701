import type { SqlDatabase, SqlTx } from 'platform/sql/database';
import type { SqlParam } from 'platform/sql/engine';
import { rowsOf } from '../../core/database/rows';
import type { Environment } from '../../core/environment';
import { CACHES, COUNT_STORED_REVISIONS, ENTERED, SCHEMA } from './cacheSchema';
import { DatabaseFile } from './DatabaseFile';
import { rescueChanges, takeInRescued } from './damagedCache';

const NAME = 'cache';

async function prepare(openDatabase: Environment['openDatabase']): Promise<SqlDatabase> {
  const database = await openDatabase(NAME);
  const { rows } = await database.exec('PRAGMA user_version');
  const version = Number(rows[0]?.user_version);
  const steps = [...SCHEMA.slice(version), `PRAGMA user_version = ${SCHEMA.length}`].map((sql) => ({ sql }));
  if (version === 0) {
    const count = { sql: COUNT_STORED_REVISIONS };
    await takeInRescued(openDatabase, (changes) => database.batch([...steps, ...changes, count]));
  } else if (version < SCHEMA.length) await database.batch(steps);
  return database;
}

/** The pending changes lie in a file of their own, which no rebuild of the core touches. */
const file = new DatabaseFile(prepare, (openDatabase) => rescueChanges(NAME, openDatabase));

export async function readRows<Row>(sql: string, params: readonly SqlParam[] = []): Promise<Row[]> {
  return rowsOf<Row>(await file.use((database) => database.exec(sql, params)));
}
/** Gives the number of rows changed. */
export async function write(sql: string, params: readonly SqlParam[] = []): Promise<number> {
  return (await file.use((database) => database.exec(sql, params))).changes;
}
/** Runs the statement once for each list of values, all or none. */
export async function writeAll(sql: string, lists: readonly (readonly SqlParam[])[]): Promise<void> {
  if (lists.length) await file.use((database) => database.batch([{ sql, lists }]));
}
/** Runs the body in one transaction. It may run twice, when the file turns out to be damaged. */
export function inTransaction<T>(body: (tx: SqlTx) => T | Promise<T>): Promise<T> {
  return file.use((database) => database.transaction(body));
}

export async function open(): Promise<void> {
  await file.use(async () => undefined);
}

/** Empties the caches. Changes that the server does not have yet stay, whoever made them, and what belongs to them. */
export async function clearLocalCache(): Promise<void> {
  const unsent = `SELECT assignment_id FROM entity_upload WHERE assignment_id <> ''`;
  const statements = [
    `DELETE FROM entity_upload WHERE status = 'QM_SYNC_WITH_SUCCESS'`,
    ...Object.entries(ENTERED).map(([table, id]) => `DELETE FROM ${table} WHERE ${id} NOT IN (${unsent})`),
    ...CACHES.map((table) => `DELETE FROM ${table}`),
  ];
  await file.use((database) => database.batch(statements.map((sql) => ({ sql }))));
}

export const upper = (id: unknown): string => String(id ?? '').toUpperCase();
