import type { Database, SAHPoolUtil, Sqlite3Static } from '@sqlite.org/sqlite-wasm';

/** Where the databases lie. */
export interface DatabaseFiles {
  names(): string[];
  open(name: string): Database;
  /** Opens a file that `open` refuses as damaged, to read what is left of it. */
  openDamaged(name: string): Database;
  close(db: Database): void;
  /** Removes the file and its log, which SQLite would otherwise play into a new file of that name. */
  remove(name: string): void;
}

/** Empty files that the pool holds ready, since it can make new ones only between two calls. A database takes two. */
const SPARE_FILES = 8;

/**
 * The pages after which the log is moved into its file. An app is never closed in order, so every start reads the whole
 * log again: SQLite's own 1000 pages would take as long as all other reads before the first screen.
 */
const LOG_PAGES = 100;

const POOL_OPTIONS = {
  initialCapacity: 2 * SPARE_FILES,
  // By default the pool deletes all its files when one of them fails to open.
  preserveOnInitFailure: true,
  clearOnInit: false,
  // By default a second try only repeats the failure of the first.
  forceReinitIfPreviouslyFailed: true,
};
/** Pauses between the tries to open the pool. A window that has just closed may hold its files a moment longer. */
const RETRY_PAUSES_MS = [100, 400, 1500];

/** The pool's path for a name. It is encoded as in an address, or a blank would be stored as "%20" and not found. */
const pathOf = (name: string): string => `/${encodeURIComponent(name)}`;
const nameOf = (path: string): string => decodeURIComponent(path.slice(1));

/**
 * Makes the pool's next start skip its trial file. With that file the pool tests whether the browser can work with it;
 * a full device has no room for one, though all data are there. So the trial is given a folder that only pretends.
 */
function skipTrialFile(): void {
  const file = { createSyncAccessHandle: async () => ({ close: () => undefined }) };
  const folder = { getFileHandle: async () => file, removeEntry: async () => undefined };
  const { storage } = navigator;
  storage.getDirectory = async () => {
    Reflect.deleteProperty(storage, 'getDirectory'); // the next call gets the real one
    return folder as unknown as FileSystemDirectoryHandle;
  };
}

/** Database files in the browser's private file system. */
export class PoolFiles implements DatabaseFiles {
  readonly #pool: SAHPoolUtil;
  private constructor(pool: SAHPoolUtil) {
    this.#pool = pool;
  }

  /** Opens all files. When it rejects, they are as they were. */
  static async create(sqlite: Sqlite3Static): Promise<PoolFiles> {
    const open = async () => {
      const pool = await sqlite.installOpfsSAHPoolVfs(POOL_OPTIONS);
      // The pool makes them one by one, and keeps to what is there when its first start was cut off at it. No others are
      // made: one for which a full device has no room would stop the next start.
      if (pool.getCapacity() < pool.getFileCount() + SPARE_FILES)
        await pool.reserveMinimumCapacity(POOL_OPTIONS.initialCapacity).catch(() => undefined);
      return new PoolFiles(pool);
    };
    let isDeviceFull = false;
    for (const pauseMs of RETRY_PAUSES_MS) {
      try {
        return await open();
      } catch (error) {
        isDeviceFull ||= error instanceof DOMException && error.name === 'QuotaExceededError';
      }
      await new Promise((resolve) => setTimeout(resolve, pauseMs));
      if (isDeviceFull) skipTrialFile();
    }
    return open();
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
      db.exec(`PRAGMA wal_autocheckpoint=${LOG_PAGES}`);
    } catch (error) {
      db.close();
      throw error;
    }
    this.#pool.reserveMinimumCapacity(this.names().length + SPARE_FILES).catch(() => undefined);
    return db;
  }

  openDamaged(name: string): Database {
    const db = new this.#pool.OpfsSAHPoolDb(pathOf(name));
    // With a writable schema SQLite reads a file too that ends before its last page, and one with a broken table beside it.
    db.exec('PRAGMA locking_mode=exclusive; PRAGMA writable_schema=on');
    return db;
  }

  close(db: Database): void {
    db.close();
  }

  remove(name: string): void {
    for (const ending of ['', '-wal', '-journal']) this.#pool.unlink(pathOf(name) + ending);
  }
}

/** Database files in memory, for Node. As on a disk, what a closed file holds is there when it is opened again. */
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

  openDamaged(name: string): Database {
    return this.open(name);
  }

  close(): void {}

  remove(name: string): void {
    this.#files.get(name)?.close();
    this.#files.delete(name);
  }
}
