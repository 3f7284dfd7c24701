import { database } from '../database/database';
import { type CoreRow, selectRows } from '../database/rows';
import { environment } from '../environment';
import { settings } from '../settings';
import { type LogLine, logger } from './logger';

const BATCH_DELAY_MS = 1_000;
const BATCH_LINES = 100;
/** A database that takes nothing (full disk) must not fill the memory as well. */
const MAX_WAITING_LINES = 2_000;
const DAY_MS = 86_400_000;
const RETENTION_DAYS = 30;

let waiting: LogLine[] = [];
let cancelTimer: (() => void) | undefined;
let cancelCleanUp: (() => void) | undefined;

function take(line: LogLine): void {
  waiting.push(line);
  if (waiting.length === BATCH_LINES) void flush();
  cancelTimer ??= environment.schedule(() => void flush(), BATCH_DELAY_MS);
}

/** Stores the waiting lines. It never fails and never logs: its own line would be the next to store. */
async function flush(): Promise<void> {
  cancelTimer?.();
  cancelTimer = undefined;
  const lines = waiting;
  if (!lines.length) return;
  waiting = [];
  try {
    const lists = lines.map(({ time, level, text }) => [time, level, text]);
    await database().batch([{ sql: 'INSERT INTO AuditLog(time, level, text) VALUES(?, ?, ?)', lists }]);
  } catch {
    waiting = [...lines, ...waiting].slice(-MAX_WAITING_LINES);
  }
}

async function cleanUp(): Promise<void> {
  const days = Number(settings.peek('logretentionperiod'));
  const keptDays = days >= 1 && days <= RETENTION_DAYS ? days : RETENTION_DAYS;
  cancelCleanUp = environment.schedule(() => void cleanUp(), DAY_MS);
  await audit
    .remove(new Date(environment.now() - keptDays * DAY_MS))
    .catch((error: unknown) => logger.warn(`ZELK | Old log lines were not removed: ${String(error)}`));
}

/** Log lines from the persistence level on, kept on the device. */
export const audit = {
  /** Keeps lines in batches from now on; the old ones go when the start is over, then once a day. */
  start(): void {
    logger.persistWith(take);
    cancelCleanUp?.();
    cancelCleanUp = environment.schedule(() => void cleanUp(), 10_000);
  },

  /** Removes the lines up to this moment. */
  async remove(until: Date): Promise<void> {
    await flush();
    const { changes } = await database().exec('DELETE FROM AuditLog WHERE time <= ?', [until.getTime()]);
    logger.debug(`ZELK | Removed ${changes} lines of the audit log`);
  },

  /** The newest lines, oldest first. */
  async latest(count: number): Promise<readonly LogLine[]> {
    await flush();
    const rows = await selectRows<CoreRow<'AuditLog', 'time' | 'level' | 'text'>>(
      'SELECT time, level, text FROM AuditLog ORDER BY id DESC LIMIT ?',
      [count],
    );
    return rows.reverse();
  },
};
