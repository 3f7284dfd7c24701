import type { SqlDatabase } from 'platform/sql/database';
import { ZelkError } from '../errors';
import { OUTCOME_INDEX, OUTCOME_SCHEMA, QUEUE_SCHEMA } from './queueSchema';
import { STATIC_DATA_SCHEMA } from './staticDataSchema';

/** The statements that lead from each version to the next. A published step is never changed, only followed by another. */
const STEPS: readonly (readonly string[])[] = [
  [
    'CREATE TABLE Settings(key TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID',
    'CREATE TABLE KeptAnswer(owner TEXT NOT NULL, key TEXT NOT NULL, timestamp TEXT NOT NULL, body TEXT NOT NULL, PRIMARY KEY(owner, key))',
    'CREATE TABLE AuditLog(id INTEGER PRIMARY KEY, time INTEGER NOT NULL, level TEXT NOT NULL, text TEXT NOT NULL)',
    ...QUEUE_SCHEMA,
    ...STATIC_DATA_SCHEMA,
  ],
  OUTCOME_SCHEMA,
  OUTCOME_INDEX,
];

export async function migrate(db: SqlDatabase): Promise<void> {
  const version = Number((await db.exec('PRAGMA user_version')).rows[0]?.user_version ?? 0);
  if (version === STEPS.length) return;
  if (version > STEPS.length) {
    throw new ZelkError(`The database "${db.name}" was made by a newer version of the app`);
  }
  if (version === 0) {
    // Only an empty file can change its way of vacuuming, and only a VACUUM makes the change count.
    await db.exec('PRAGMA auto_vacuum = INCREMENTAL');
    await db.exec('VACUUM');
  }
  const statements = [...STEPS.slice(version).flat(), `PRAGMA user_version = ${STEPS.length}`];
  await db.batch(statements.map((sql) => ({ sql })));
}
