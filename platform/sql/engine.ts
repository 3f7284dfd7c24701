// In the worker with files, in Node in memory.
import sqlite3InitModule, { type Database, type SAHPoolUtil } from '@sqlite.org/sqlite-wasm';
export type SqlValue = string | number | bigint | null | Uint8Array;
export type SqlParam = SqlValue | boolean | undefined;
export type SqlRow = Record<string, SqlValue>;
export interface SqlResult {
  rows: SqlRow[];
  changes: number;
  insertId: number;
}

export class SqlEngine {
  private dbs = new Map<string, Database>();
  private failed = new Set<string>();
  private constructor(
    private s: Awaited<ReturnType<typeof sqlite3InitModule>>,
    private pool: SAHPoolUtil | null,
  ) {}

  static async create(persistent: boolean): Promise<SqlEngine> {
    const s = await sqlite3InitModule();
    return new SqlEngine(s, persistent ? await s.installOpfsSAHPoolVfs({ initialCapacity: 12 }) : null);
  }
  open(name: string): void {
    if (this.dbs.has(name)) return;
    if (!this.pool) {
      this.dbs.set(name, new this.s.oo1.DB(':memory:', 'c'));
      return;
    }
    const db = new this.pool.OpfsSAHPoolDb(`/${name}`);
    // A write-ahead log makes a durable write three times as fast. The pool has no shared memory,
    // so the lock must be exclusive before the file is read at all.
    db.exec('PRAGMA locking_mode=exclusive; PRAGMA journal_mode=wal; PRAGMA synchronous=full');
    this.dbs.set(name, db);
  }
  /** One statement, run once for each list of parameters. */
  run(name: string, sql: string, lists: readonly (readonly SqlParam[])[] = [[]]): SqlResult {
    const db = this.dbs.get(name);
    if (!db) throw new Error(`Database ${name} is not open`);
    const inTransaction = this.s.capi.sqlite3_get_autocommit(db) === 0;
    if (this.failed.has(name)) {
      // SQLite ends a transaction by itself on some errors; what was already on its way must not commit on its own.
      if (sql !== 'ROLLBACK') throw new Error('The transaction has failed');
      this.failed.delete(name);
      if (!inTransaction) return { rows: [], changes: 0, insertId: 0 };
    }
    const rows: SqlRow[] = [];
    try {
      const st = db.prepare(sql);
      try {
        for (const list of lists) {
          if (list.length) st.bind(list.map((v) => (v === undefined ? null : v)) as SqlValue[]);
          // To the end, also without columns: "PRAGMA incremental_vacuum" frees one page a step.
          while (st.step()) if (st.columnCount) rows.push({ ...(st.get({}) as SqlRow) });
          st.reset();
        }
      } finally {
        st.finalize();
      }
    } catch (e) {
      if (inTransaction) this.failed.add(name);
      throw e;
    }
    return { rows, changes: db.changes(), insertId: Number(this.s.capi.sqlite3_last_insert_rowid(db)) };
  }
  close(name: string): void {
    this.dbs.get(name)?.close();
    this.dbs.delete(name);
    this.failed.delete(name);
  }
  remove(name: string): void {
    this.close(name);
    this.pool?.unlink(`/${name}`);
  }
}
