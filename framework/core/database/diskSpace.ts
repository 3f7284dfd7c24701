import { environment } from '../environment';
import { logger } from '../log/logger';
import { settings } from '../settings';
import { database } from './database';

const DEFAULT_INTERVAL_MS = 300_000;
const SHORTEST_INTERVAL_MS = 10_000;
const MB = 1_000_000;
const SOFT_WARNING_BYTES = 200 * MB;
const HARD_WARNING_BYTES = 50 * MB;
/** Pages that one step of the vacuum frees: others get their turn in between, and the log that it writes stays small. */
const PAGES_AT_ONCE = 500;

/** Gives the pages of deleted rows back to the device. */
export async function actOnHardOutOfDiskSpaceWarning(): Promise<void> {
  const db = database();
  const freePages = async () => Number((await db.exec('PRAGMA freelist_count')).rows[0]?.freelist_count);
  const emptyLog = () => db.exec('PRAGMA wal_checkpoint(TRUNCATE)');
  await emptyLog();
  for (let left = await freePages(); left > 0; left -= PAGES_AT_ONCE) {
    await db.exec(`PRAGMA incremental_vacuum(${PAGES_AT_ONCE})`);
    await emptyLog(); // only then does the file itself shrink
  }
}

async function checkFreeSpace(): Promise<void> {
  const free = await environment.freeSpace();
  if (free >= SOFT_WARNING_BYTES) return;
  logger.warn(`ZELK | The device has only ${Math.floor(free / MB)} MB left`);
  if (free < HARD_WARNING_BYTES) await actOnHardOutOfDiskSpaceWarning();
}

let cancelNext: (() => void) | undefined;

/** Looks at the free space now and then, from one interval after the start. */
export function startDiskMonitor(): void {
  cancelNext?.();
  const wanted = Number(settings.peek('diskSpaceCheckInterval')) || DEFAULT_INTERVAL_MS;
  cancelNext = environment.schedule(
    () => {
      startDiskMonitor();
      checkFreeSpace().catch((error: unknown) => logger.warn(`ZELK | Disk space unknown: ${String(error)}`));
    },
    Math.max(wanted, SHORTEST_INTERVAL_MS),
  );
}
