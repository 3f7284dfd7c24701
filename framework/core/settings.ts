import { database } from './database/database';
import { type CoreRow, selectRows } from './database/rows';
import { environment } from './environment';
import { ZelkError } from './errors';
import { logger } from './log/logger';

type Value = string | number | boolean;

const memory = new Map<string, string>();
/** What lies in the database, or is on its way there: at every start the server tells the same settings again. */
const stored = new Map<string, { value: string; writing?: Promise<unknown> }>();
const asText = (value: Value): string =>
  typeof value === 'boolean' ? (value ? 'TRUE' : 'FALSE') : String(value);

/**
 * Texts by key, for the whole device. What was stored is in memory from the start on.
 * Never credentials: those are in `environment.secrets`.
 */
export const settings = {
  /** Reads all of them; a default is stored only where nothing is. */
  async load(defaults: Readonly<Record<string, Value>> = {}): Promise<void> {
    const rows = await selectRows<CoreRow<'Settings'>>('SELECT key, value FROM Settings');
    memory.clear();
    stored.clear();
    for (const { key, value } of rows) {
      memory.set(key, value);
      stored.set(key, { value });
    }
    const missing = Object.entries(defaults).filter(([key]) => !memory.has(key));
    if (!missing.length) return;
    const lists = missing.map(([key, value]) => [key, asText(value)] as const);
    for (const [key, value] of lists) memory.set(key, value);
    await database()
      .batch([{ sql: 'INSERT INTO Settings(key, value) VALUES(?, ?)', lists }])
      .catch((error: unknown) => {
        // A full disk is no reason not to start.
        logger.warn(`ZELK | Default settings could not be stored: ${String(error)}`);
      });
  },

  /** What a database that is about to be deleted still tells of them. */
  async rescue(): Promise<Readonly<Record<string, string>>> {
    try {
      const core = await environment.openDatabase('core');
      const rows = await core
        .exec('SELECT key, value FROM Settings')
        .then((result) => result.rows)
        .catch(() => core.salvage('Settings'));
      return Object.fromEntries(rows.map(({ key, value }) => [String(key), String(value)]));
    } catch {
      return {};
    }
  },

  async get(key: string): Promise<string> {
    database(); // a core that is not open has no settings to give
    const value = memory.get(key);
    if (value === undefined) throw new ZelkError(`There is no setting "${key}"`);
    return value;
  },
  async set(key: string, value: string): Promise<void> {
    let last = stored.get(key);
    if (last?.value !== value) {
      const sql = 'INSERT OR REPLACE INTO Settings(key, value) VALUES(?, ?)';
      last = { value, writing: database().exec(sql, [key, value]) };
      stored.set(key, last);
    }
    try {
      await last.writing;
    } catch (error) {
      if (stored.get(key) === last) stored.delete(key);
      throw error;
    }
    memory.set(key, value);
  },

  /** What is in memory, at once. */
  peek: (key: string): string | undefined => memory.get(key),
  isOn: (key: string): boolean => memory.get(key)?.toUpperCase() === 'TRUE',
  /** Sets a value in memory only: it is gone at the next start. */
  remember(key: string, value: string): void {
    memory.set(key, value);
  },
};
