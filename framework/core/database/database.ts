/*
 * Holds the one open connection to the core database, which `openCoreDatabase` must set before
 * `database` can hand it out.
 */
import type { SqlDatabase } from 'platform/sql/database';
import { environment } from '../environment';
import { ZelkError } from '../errors';
import { logger } from '../log/logger';
import { migrate } from './schema';

const NAME = 'core';
let open: SqlDatabase | undefined;

export async function openCoreDatabase(): Promise<void> {
  const db = await environment.openDatabase(NAME);
  await migrate(db);
  // Set only after the migration, so a failed one leaves no half-prepared database to callers.
  open = db;
}

export function database(): SqlDatabase {
  if (!open) throw new ZelkError('The core database is not open');
  return open;
}

/** Deletes the core's file. A damaged one is kept under another name instead. */
export async function deleteDatabase({ isDamaged = false } = {}): Promise<void> {
  // Cleared first: from here on `database` throws rather than giving out a connection about to go.
  open = undefined;
  if (!isDamaged) return (await environment.openDatabase(NAME)).remove();
  const kept = await environment.setDatabaseAside(NAME);
  logger.error(`ZELK | The damaged core database is kept as "${kept}"`);
}
