import type { Database } from '@sqlite.org/sqlite-wasm';
import { asWriteError, DamagedDatabaseError } from './errors';
import type { Library } from './library';
import { type SqlParam, type SqlRow, Statement } from './statement';

export interface SqlResult {
  rows: SqlRow[];
  changes: number;
  insertId: number;
}

/** One statement, run once for each list of values. */
export interface SqlStep {
  sql: string;
  lists?: readonly (readonly SqlParam[])[];
}

const ONCE: readonly (readonly SqlParam[])[] = [[]];
const MOST_PREPARED = 100;

/** One open database file. */
export class Connection {
  readonly #library: Library;
  readonly #db: Database;
  /** Prepared statements by their SQL, least recently used first. */
  readonly #prepared = new Map<string, Statement>();
  /** Why the file can only be salvaged. */
  readonly #damage: DamagedDatabaseError | undefined;
  #hasFailed = false;

  constructor(library: Library, db: Database, damage?: DamagedDatabaseError) {
    this.#library = library;
    this.#db = db;
    this.#damage = damage;
  }

  run(sql: string, lists = ONCE): SqlResult {
    if (this.#damage) throw this.#damage;
    const isInTransaction = this.#isInTransaction;
    if (this.#hasFailed) {
      // SQLite ends a transaction by itself on some errors; what was already on its way must not commit alone.
      if (sql !== 'ROLLBACK') throw new Error('The transaction has failed');
      this.#hasFailed = false;
      if (!isInTransaction) return { rows: [], changes: 0, insertId: 0 };
    }
    const rows: SqlRow[] = [];
    let changes = 0;
    let isWriting = isInTransaction;
    try {
      const statement = this.#prepare(sql);
      isWriting ||= !statement.isQuery;
      for (const list of lists) changes += statement.run(list, rows);
    } catch (error) {
      // A refused BEGIN counts too: its statements may follow before the answer is read.
      this.#hasFailed = isInTransaction || sql === 'BEGIN';
      throw isWriting ? asWriteError(error) : error;
    }
    return { rows, changes, insertId: Number(this.#capi.sqlite3_last_insert_rowid(this.#db)) };
  }

  /** Runs the steps in one transaction: all or none. */
  batch(steps: readonly SqlStep[]): SqlResult[] {
    try {
      this.run('BEGIN');
      const results = steps.map(({ sql, lists }) => this.run(sql, lists));
      this.run('COMMIT');
      return results;
    } catch (error) {
      this.run('ROLLBACK');
      throw error;
    }
  }

  /** What a damaged table still gives: its rows up to the damage, and from its end back to the damage. None if it is lost. */
  salvage(table: string): SqlRow[] {
    const all = `SELECT ${this.#storedColumns(table)} FROM "${table.replaceAll('"', '""')}" NOT INDEXED`;
    const rows: SqlRow[] = [];
    try {
      this.#prepare(all).run([], rows);
      return rows;
    } catch (error) {
      if (/no such table/.test(String(error))) return [];
      if (!(error instanceof DamagedDatabaseError)) throw error;
    }
    const behind: SqlRow[] = [];
    try {
      this.#prepare(`${all} ORDER BY rowid DESC`).run([], behind);
    } catch {
      // the damage again, or a table that has no row numbers
    }
    return [...rows, ...behind.reverse()];
  }

  /** Names the columns that are not computed from others: one broken text would end the reading there. */
  #storedColumns(table: string): string {
    const columns: SqlRow[] = [];
    try {
      this.#prepare('SELECT name FROM pragma_table_info(?)').run([table], columns);
    } catch {
      // the damage: the rows may be read all the same
    }
    return columns.map(({ name }) => `"${String(name).replaceAll('"', '""')}"`).join() || '*';
  }

  /** Gives back the database, whose file is the caller's to close. */
  close(): Database {
    for (const statement of this.#prepared.values()) statement.close();
    this.#prepared.clear();
    return this.#db;
  }

  get #capi() {
    return this.#library.sqlite.capi;
  }

  get #isInTransaction(): boolean {
    return this.#capi.sqlite3_get_autocommit(this.#db) === 0;
  }

  #prepare(sql: string): Statement {
    const statement = this.#prepared.get(sql) ?? new Statement(this.#library, this.#db, sql);
    this.#prepared.delete(sql);
    this.#prepared.set(sql, statement);
    const [oldest] = this.#prepared;
    if (this.#prepared.size > MOST_PREPARED && oldest) {
      this.#prepared.delete(oldest[0]);
      oldest[1].close();
    }
    return statement;
  }
}
