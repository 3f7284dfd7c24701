import { DamagedDatabaseError } from 'platform/sql/errors';
import { selectRows } from '../database/rows';
import { environment } from '../environment';
import { logger } from '../log/logger';
import { reloadPartialAwaited } from './fullLoad';
import { IN_USE, quoted } from './names';
import { storedTables } from './tables';

const PAUSE_MS = 60_000;
let isMending = false;

/** Reads base data. When that meets damage, the damaged tables are loaded anew in the background. */
export async function mending<T>(read: () => Promise<T>): Promise<T> {
  try {
    return await read();
  } catch (error) {
    if (error instanceof DamagedDatabaseError) mendSoon();
    throw error;
  }
}

function mendSoon(): void {
  if (isMending) return;
  isMending = true;
  mend().catch((error: unknown) =>
    logger.error(`ZELK | Damaged base data could not be loaded anew: ${String(error)}`),
  );
  environment.schedule(() => {
    isMending = false; // a device without a network tries again at a later read
  }, PAUSE_MS);
}

async function mend(): Promise<void> {
  const damaged: string[] = [];
  for (const { tableId, tableName } of await storedTables(IN_USE))
    if (!(await isSound(tableName))) damaged.push(tableId);
  if (!damaged.length) return;
  logger.error(`ZELK | ${damaged.length} damaged tables of base data are loaded anew`);
  await reloadPartialAwaited(damaged);
}

/** A table that cannot be checked counts as damaged: loading it anew loses nothing. */
async function isSound(tableName: string): Promise<boolean> {
  const check = `PRAGMA quick_check(${quoted(tableName, IN_USE)})`;
  const [found] = await selectRows<{ quick_check: string }>(check).catch(() => []);
  return found?.quick_check === 'ok';
}
