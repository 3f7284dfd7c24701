import type { Database, SAHPoolUtil, Sqlite3Static } from '@sqlite.org/sqlite-wasm';

/** Where the databases lie. */
export interface DatabaseFiles {
  names(): string[];
  open(name: string): Database;
  close(db: Database): void;
  /** Also its log, or SQLite would play it into a new file of that name. */
  remove(name: string): void;
  bytes(name: string): Uint8Array;
}

/** The pool can make files only between two calls, so some wait ready; each database takes two. */
const SPARE_FILES = 8;

/** In the browser's private file system. */
export class PoolFiles implements DatabaseFiles {
  readonly #pool: SAHPoolUtil;
  private constructor(pool: SAHPoolUtil) {
    this.#pool = pool;
  }

  static async create(sqlite: Sqlite3Static): Promise<PoolFiles> {
    return new PoolFiles(await sqlite.installOpfsSAHPoolVfs({ initialCapacity: 2 * SPARE_FILES }));
  }

  names(): string[] {
    return this.#pool.getFileNames().map((path) => path.slice(1));
  }

  open(name: string): Database {
    const db = new this.#pool.OpfsSAHPoolDb(`/${name}`);
    try {
      // A write-ahead log makes a durable write three times as fast. The pool has no shared memory,
      // so the lock must be exclusive before the file is read at all.
      db.exec('PRAGMA locking_mode=exclusive; PRAGMA journal_mode=wal; PRAGMA synchronous=full');
    } catch (error) {
      db.close();
      throw error;
    }
    this.#pool.reserveMinimumCapacity(this.names().length + SPARE_FILES).catch(() => undefined);
    return db;
  }

  close(db: Database): void {
    db.close();
  }

  remove(name: string): void {
    for (const path of [`/${name}`, `/${name}-wal`, `/${name}-journal`]) this.#pool.unlink(path);
  }

  bytes(name: string): Uint8Array {
    return this.#pool.exportFile(`/${name}`);
  }
}

/** For Node. As on a disk, what a closed file holds is there when it is opened again. */
export class MemoryFiles implements DatabaseFiles {
  readonly #files = new Map<string, Database>();
  readonly #sqlite: Sqlite3Static;
  constructor(sqlite: Sqlite3Static) {
    this.#sqlite = sqlite;
  }

  names(): string[] {
    return [...this.#files.keys()];
  }

  open(name: string): Database {
    const db = this.#files.get(name) ?? new this.#sqlite.oo1.DB(':memory:', 'c');
    this.#files.set(name, db);
    return db;
  }

  close(): void {}

  remove(name: string): void {
    this.#files.get(name)?.close();
    this.#files.delete(name);
  }

  bytes(name: string): Uint8Array {
    return this.#sqlite.capi.sqlite3_js_db_export(this.open(name));
  }
}
