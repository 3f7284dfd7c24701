import type { SqlCall, SqlParam, SqlResult, SqlRow, SqlStep } from './engine';

export type { SqlCall } from './engine';

export interface SqlTx {
  run(sql: string, params?: readonly SqlParam[]): Promise<SqlResult>;
  runMany(sql: string, lists: readonly (readonly SqlParam[])[]): Promise<SqlResult>;
}

/**
 * Everything asked of one database is done in the order asked. What needs no answer in between (`exec`,
 * `batch`) is on its way at once; a transaction holds back what comes after it until it has ended.
 */
export class SqlDatabase {
  static readonly #opened = new WeakMap<SqlCall, Map<string, SqlDatabase>>();
  #call: SqlCall;
  #lastTransaction: Promise<unknown> = Promise.resolve();
  /** The reopening by the next engine. It is settled except while one engine has died and the next is on its way. */
  #opening: Promise<unknown> = Promise.resolve();
  private constructor(
    call: SqlCall,
    readonly name: string,
  ) {
    this.#call = call;
  }

  static async open(call: SqlCall, name: string): Promise<SqlDatabase> {
    await call('open', name);
    return SqlDatabase.#instanceFor(call, name);
  }

  /**
   * Moves the databases of an engine that has died to the next one. What is asked of them until they are open
   * again waits. A transaction that was under way fails as a whole: it never goes on in the next engine.
   */
  static moveAll(dead: SqlCall, next: Promise<SqlCall>): void {
    const databases = SqlDatabase.#opened.get(dead) ?? new Map<string, SqlDatabase>();
    for (const db of databases.values()) {
      db.#opening = next.then(async (call) => {
        await call('open', db.name);
        db.#call = call;
      });
      db.#opening.catch(() => undefined); // told to whoever asks something of it
    }
    next.then(
      (call) => SqlDatabase.#opened.set(call, databases),
      () => undefined,
    );
  }

  /**
   * Keeps a database that cannot be read any more under another name, which it gives, and starts an empty one.
   * Nothing is copied, so it works on a full disk too.
   */
  static setAside(call: SqlCall, name: string): Promise<string> {
    const db = SqlDatabase.#instanceFor(call, name);
    return db.#inTurn(() => db.#call('setAside', name));
  }

  /** Gives the one instance for that file: two would mix their transactions on its one connection. */
  static #instanceFor(call: SqlCall, name: string): SqlDatabase {
    const opened = SqlDatabase.#opened.get(call) ?? new Map<string, SqlDatabase>();
    SqlDatabase.#opened.set(call, opened);
    const db = opened.get(name) ?? new SqlDatabase(call, name);
    opened.set(name, db);
    return db;
  }

  /**
   * Runs the body in a transaction. A failed statement, even a caught one, rolls the whole back. A body that awaits
   * another transaction waits for ever.
   */
  transaction<T>(body: (tx: SqlTx) => T | Promise<T>): Promise<T> {
    const done = this.#inTurn(async () => {
      const call = this.#call;
      let hasEnded = false;
      const sent: Promise<SqlResult>[] = [];
      const send = (sql: string, lists?: readonly (readonly SqlParam[])[]): Promise<SqlResult> => {
        if (hasEnded) return Promise.reject(new Error('The transaction has ended'));
        const answer = call('run', this.name, sql, lists);
        answer.catch(() => undefined); // heard below, also when the body does not wait for it
        sent.push(answer);
        return answer;
      };
      void send('BEGIN'); // when it is refused, so is all that follows
      try {
        const result = await body({ runMany: send, run: (sql, params = []) => send(sql, [params]) });
        await Promise.all(sent);
        hasEnded = true; // a late statement would join the next one
        await call('run', this.name, 'COMMIT');
        return result;
      } catch (error) {
        await Promise.allSettled(sent);
        hasEnded = true;
        await call('run', this.name, 'ROLLBACK').catch(() => undefined); // the first error tells more
        throw error;
      }
    });
    this.#lastTransaction = done.catch(() => undefined);
    return done;
  }

  /** Runs all steps in one transaction and one message: by far the fastest way for many rows. */
  batch(steps: readonly SqlStep[]): Promise<SqlResult[]> {
    return this.#inTurn(() => this.#call('batch', this.name, steps));
  }

  /** Runs one statement outside a transaction: a query, VACUUM, PRAGMA. */
  exec(sql: string, params: readonly SqlParam[] = []): Promise<SqlResult> {
    return this.#inTurn(() => this.#call('run', this.name, sql, [params]));
  }

  /** The rows of a table of a damaged database, as far as they can still be read. */
  salvage(table: string): Promise<SqlRow[]> {
    return this.#inTurn(() => this.#call('salvage', this.name, table));
  }

  remove(): Promise<void> {
    return this.#inTurn(() => this.#call('remove', this.name));
  }

  #inTurn<T>(job: () => Promise<T>): Promise<T> {
    return this.#lastTransaction.then(async () => {
      await this.#opening;
      return job();
    });
  }
}
