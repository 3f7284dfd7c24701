import type { SqlDatabase, SqlTx } from 'platform/sql/database';
import type { SqlParam, SqlRow } from 'platform/sql/engine';
import { DamagedDatabaseError } from 'platform/sql/errors';
import { type Environment, environment } from '../../core/environment';
import { CACHES, ENTERED, SCHEMA } from './cacheSchema';
import { rescueChanges, takeInRescued } from './damagedCache';

const NAME = 'cache';

const opened = new WeakMap<Environment['openDatabase'], Promise<SqlDatabase>>();

/** The pending changes lie in a file of their own, which no rebuild of the core touches. */
function cacheDatabase(): Promise<SqlDatabase> {
  const { openDatabase } = environment;
  return opened.get(openDatabase) ?? keepOpen(openDatabase, prepare(openDatabase));
}
function keepOpen(by: Environment['openDatabase'], database: Promise<SqlDatabase>): Promise<SqlDatabase> {
  opened.set(by, database);
  database.catch((error) => {
    const isStillIt = opened.get(by) === database && !(error instanceof DamagedDatabaseError);
    if (isStillIt) opened.delete(by); // the next one tries again
  });
  return database;
}

async function prepare(openDatabase: Environment['openDatabase']): Promise<SqlDatabase> {
  const database = await openDatabase(NAME);
  const { rows } = await database.exec('PRAGMA user_version');
  const version = Number(rows[0]?.user_version);
  const steps = [...SCHEMA.slice(version), `PRAGMA user_version = ${SCHEMA.length}`].map((sql) => ({ sql }));
  if (version === 0) await takeInRescued(openDatabase, (changes) => database.batch([...steps, ...changes]));
  else if (version < SCHEMA.length) await database.batch(steps);
  return database;
}

async function use<T>(job: (database: SqlDatabase) => Promise<T>): Promise<T> {
  const { openDatabase } = environment;
  const used = cacheDatabase();
  try {
    return await job(await used);
  } catch (error) {
    if (!(error instanceof DamagedDatabaseError)) throw error;
    if (opened.get(openDatabase) === used)
      void keepOpen(
        openDatabase,
        rescueChanges(NAME, openDatabase).then(() => prepare(openDatabase)),
      );
    return job(await cacheDatabase());
  }
}

export async function readRows(sql: string, params: readonly SqlParam[] = []): Promise<SqlRow[]> {
  return (await use((database) => database.exec(sql, params))).rows;
}
/** Gives the number of rows changed. */
export async function write(sql: string, params: readonly SqlParam[] = []): Promise<number> {
  return (await use((database) => database.exec(sql, params))).changes;
}
/** One statement for each list of values, all or none. */
export async function writeAll(sql: string, lists: readonly (readonly SqlParam[])[]): Promise<void> {
  if (lists.length) await use((database) => database.batch([{ sql, lists }]));
}
/** The body may run twice. */
export function inTransaction<T>(body: (tx: SqlTx) => T | Promise<T>): Promise<T> {
  return use((database) => database.transaction(body));
}

export async function open(): Promise<void> {
  await use(async () => undefined);
}

/** Empties the caches. Changes that the server does not have yet stay, whoever made them, and what belongs to them. */
export async function clearLocalCache(): Promise<void> {
  const unsent = `SELECT assignment_id FROM entity_upload WHERE assignment_id <> ''`;
  const statements = [
    `DELETE FROM entity_upload WHERE status = 'QM_SYNC_WITH_SUCCESS'`,
    ...Object.entries(ENTERED).map(([table, id]) => `DELETE FROM ${table} WHERE ${id} NOT IN (${unsent})`),
    ...CACHES.map((table) => `DELETE FROM ${table}`),
  ];
  await use((database) => database.batch(statements.map((sql) => ({ sql }))));
}

export const upper = (id: unknown): string => String(id ?? '').toUpperCase();
