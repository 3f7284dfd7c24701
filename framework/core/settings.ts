import type { SqlDatabase } from 'platform/sql/database';

export class Settings {
  readonly #db: SqlDatabase;
  constructor(db: SqlDatabase) {
    this.#db = db;
  }
  async create(): Promise<void> {
    await this.#db.exec('CREATE TABLE IF NOT EXISTS Settings(key TEXT PRIMARY KEY, value TEXT)');
  }
  async set(key: string, value: string): Promise<void> {
    await this.#db.transaction((tx) => tx.run('INSERT OR REPLACE INTO Settings VALUES(?, ?)', [key, value]));
  }
  async get(key: string): Promise<string | undefined> {
    const { rows } = await this.#db.exec('SELECT value FROM Settings WHERE key = ?', [key]);
    const value = rows[0]?.value;
    return typeof value === 'string' ? value : undefined;
  }
}
