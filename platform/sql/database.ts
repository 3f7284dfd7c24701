import type { SqlParam, SqlResult } from './engine';
/** One call into the engine: by postMessage in the page, directly in Node. */
export type SqlCall = (
  op: 'open' | 'run' | 'close' | 'remove',
  name: string,
  ...a: unknown[]
) => Promise<unknown>;
export interface SqlTx {
  run(sql: string, params?: readonly SqlParam[]): Promise<SqlResult>;
  runMany(sql: string, lists: readonly (readonly SqlParam[])[]): Promise<SqlResult>;
}
export class SqlDatabase {
  private static readonly opened = new WeakMap<SqlCall, Map<string, SqlDatabase>>();
  private tail: Promise<unknown> = Promise.resolve();
  private constructor(
    private call: SqlCall,
    readonly name: string,
  ) {}
  static async open(call: SqlCall, name: string): Promise<SqlDatabase> {
    await call('open', name); // does nothing when it is open
    // One queue for each file: two would mix their transactions on its one connection.
    const opened = SqlDatabase.opened.get(call) ?? new Map<string, SqlDatabase>();
    SqlDatabase.opened.set(call, opened);
    const db = opened.get(name) ?? new SqlDatabase(call, name);
    opened.set(name, db);
    return db;
  }

  /** One at a time in the order started; a failed statement, even a caught one, rolls the whole back. */
  transaction<T>(body: (tx: SqlTx) => T | Promise<T>): Promise<T> {
    return this.queue(async () => {
      const sent: Promise<SqlResult>[] = [];
      const runMany: SqlTx['runMany'] = (sql, lists) => {
        const p = this.call('run', this.name, sql, lists) as Promise<SqlResult>;
        sent.push(p);
        p.catch(() => undefined);
        return p;
      };
      await this.call('run', this.name, 'BEGIN');
      try {
        const result = await body({ runMany, run: (sql, params = []) => runMany(sql, [params]) });
        await Promise.all(sent);
        await this.call('run', this.name, 'COMMIT');
        return result;
      } catch (e) {
        await Promise.allSettled(sent);
        await this.call('run', this.name, 'ROLLBACK');
        throw e;
      }
    });
  }
  /** Outside a transaction (VACUUM, PRAGMA), in the same queue. */
  exec(sql: string, params: readonly SqlParam[] = []): Promise<SqlResult> {
    return this.queue(() => this.call('run', this.name, sql, [params]) as Promise<SqlResult>);
  }
  remove(): Promise<void> {
    return this.queue(async () => {
      await this.call('remove', this.name);
    });
  }
  private queue<T>(job: () => Promise<T>): Promise<T> {
    const p = this.tail.then(job);
    this.tail = p.catch(() => undefined);
    return p;
  }
}
