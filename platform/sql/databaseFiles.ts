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

/** The pool takes paths of addresses: a blank in one would be stored as "%20" and not be found by its name. */
const pathOf = (name: string): string => `/${encodeURIComponent(name)}`;
const nameOf = (path: string): string => decodeURIComponent(path.slice(1));

/**
 * Before the pool opens its files, it tries on a new one whether the browser can work with them. A full device has no
 * room for that, though all data are there: then the next try is given a folder that only pretends.
 */
function skipTrial(): void {
  const file = { createSyncAccessHandle: async () => ({ close: () => undefined }) };
  const folder = { getFileHandle: async () => file, removeEntry: async () => undefined };
  const { storage } = navigator;
  storage.getDirectory = async () => {
    Reflect.deleteProperty(storage, 'getDirectory'); // the next call gets the real one
    return folder as unknown as FileSystemDirectoryHandle;
  };
}

/** In the browser's private file system. */
export class PoolFiles implements DatabaseFiles {
  readonly #pool: SAHPoolUtil;
  private constructor(pool: SAHPoolUtil) {
    this.#pool = pool;
  }

  static async create(sqlite: Sqlite3Static): Promise<PoolFiles> {
    const options = { initialCapacity: 2 * SPARE_FILES };
    try {
      return new PoolFiles(await sqlite.installOpfsSAHPoolVfs(options));
    } catch (error) {
      if (!(error instanceof DOMException && error.name === 'QuotaExceededError')) throw error;
      skipTrial();
      const again = { ...options, forceReinitIfPreviouslyFailed: true };
      return new PoolFiles(await sqlite.installOpfsSAHPoolVfs(again));
    }
  }

  names(): string[] {
    return this.#pool.getFileNames().map(nameOf);
  }

  open(name: string): Database {
    const db = new this.#pool.OpfsSAHPoolDb(pathOf(name));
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
    for (const ending of ['', '-wal', '-journal']) this.#pool.unlink(pathOf(name) + ending);
  }

  bytes(name: string): Uint8Array {
    return this.#pool.exportFile(pathOf(name));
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
