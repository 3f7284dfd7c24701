import { DamagedDatabaseError } from 'platform/sql/errors';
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

/** Keys of values that are gone at the next start. */
const passing = new Set<string>();

/** The protected store has the settings once more, beside the tokens that are worth nothing without them. */
const COPY = 'settings';
const copied = (): Readonly<Record<string, string>> => JSON.parse(environment.secrets.get(COPY) ?? '{}');

function copy(): void {
  const lasting = [...memory].filter(([key]) => !passing.has(key));
  const text = JSON.stringify(Object.fromEntries(lasting.sort()));
  if (text === environment.secrets.get(COPY)) return;
  environment.secrets
    .set(COPY, text)
    .catch((error: unknown) => logger.warn(`ZELK | The settings are kept only once: ${String(error)}`));
}

/**
 * Texts by key, for the whole device. What was stored is in memory from the start on.
 * Never credentials: those are in `environment.secrets`.
 */
export const settings = {
  /** Reads all of them. What a database that was built anew lacks comes from their copy; a default is stored where nothing is. */
  async load(defaults: Readonly<Record<string, Value>> = {}): Promise<void> {
    const rows = await selectRows<CoreRow<'Settings'>>('SELECT key, value FROM Settings');
    for (const last of [memory, stored, passing]) last.clear();
    for (const { key, value } of rows) {
      memory.set(key, value);
      stored.set(key, { value });
    }
    const missing = Object.entries({ ...defaults, ...copied() }).filter(([key]) => !memory.has(key));
    const lists = missing.map(([key, value]) => [key, asText(value)] as const);
    for (const [key, value] of lists) memory.set(key, value);
    copy();
    if (!lists.length) return;
    await database()
      .batch([{ sql: 'INSERT INTO Settings(key, value) VALUES(?, ?)', lists }])
      .catch((error: unknown) => {
        if (error instanceof DamagedDatabaseError) throw error;
        // A full disk is no reason not to start.
        logger.warn(`ZELK | Default settings could not be stored: ${String(error)}`);
      });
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
    passing.delete(key);
    copy();
  },

  /** What is in memory, at once. */
  peek: (key: string): string | undefined => memory.get(key),
  isOn: (key: string): boolean => memory.get(key)?.toUpperCase() === 'TRUE',
  /** Sets a value in memory only: it is gone at the next start. */
  remember(key: string, value: string): void {
    passing.add(key);
    memory.set(key, value);
  },
};
