import type { SqlDatabase } from 'platform/sql/database';
import { DamagedDatabaseError } from 'platform/sql/errors';
import { type Environment, environment } from '../../core/environment';

type OpenDatabase = Environment['openDatabase'];

/**
 * A database file that the first job opens:
 *
 *     closed ── prepare ──► open ── found damaged ──► set aside ── prepare ──► open
 *       ▲          │                                      │
 *       └─ fails ──┴──────────────── fails ───────────────┘
 */
export class DatabaseFile {
  /** The open file of each device; tests have several. */
  readonly #opened = new WeakMap<OpenDatabase, Promise<SqlDatabase>>();
  readonly #prepare: (openDatabase: OpenDatabase) => Promise<SqlDatabase>;
  readonly #setAside: (openDatabase: OpenDatabase) => Promise<void>;

  /** @param prepare Opens the file and makes its tables. */
  constructor(
    prepare: (openDatabase: OpenDatabase) => Promise<SqlDatabase>,
    setAside: (openDatabase: OpenDatabase) => Promise<void>,
  ) {
    this.#prepare = prepare;
    this.#setAside = setAside;
  }

  /** Does a job with the file. One that finds it damaged is done once more, with the new one. */
  async use<T>(job: (database: SqlDatabase) => Promise<T>): Promise<T> {
    const { openDatabase } = environment;
    const used = this.#open(openDatabase);
    try {
      return await job(await used);
    } catch (error) {
      if (!(error instanceof DamagedDatabaseError)) throw error;
      const isFirstToSee = this.#opened.get(openDatabase) === used;
      return job(await (isFirstToSee ? this.#beginAnew(openDatabase) : this.#open(openDatabase)));
    }
  }

  #open(openDatabase: OpenDatabase): Promise<SqlDatabase> {
    return this.#opened.get(openDatabase) ?? this.#keep(openDatabase, this.#prepare(openDatabase));
  }
  #beginAnew(openDatabase: OpenDatabase): Promise<SqlDatabase> {
    const successor = this.#setAside(openDatabase).then(() => this.#prepare(openDatabase));
    return this.#keep(openDatabase, successor);
  }
  #keep(openDatabase: OpenDatabase, database: Promise<SqlDatabase>): Promise<SqlDatabase> {
    this.#opened.set(openDatabase, database);
    database.catch((error) => {
      const isStillIt = this.#opened.get(openDatabase) === database;
      // A damaged one stays until a job has seen it; after any other failure the next job tries again.
      if (isStillIt && !(error instanceof DamagedDatabaseError)) this.#opened.delete(openDatabase);
    });
    return database;
  }
}
