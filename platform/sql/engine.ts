// The SQL engine. It runs in the worker on files, and in Node in memory.
import sqlite3InitModule from '@sqlite.org/sqlite-wasm';
import { Connection, type SqlResult, type SqlStep } from './connection';
import { type DatabaseFiles, MemoryFiles, PoolFiles } from './databaseFiles';
import { asSqlError, DamagedDatabaseError } from './errors';
import { Library } from './library';
import type { SqlParam, SqlRow } from './statement';

export type { SqlResult, SqlStep } from './connection';
export type { SqlParam, SqlRow, SqlValue } from './statement';

/** What each operation takes beside the database's name. */
interface Arguments {
  open: [];
  run: [sql: string, lists?: readonly (readonly SqlParam[])[]];
  batch: [steps: readonly SqlStep[]];
  close: [];
  remove: [];
  setAside: [];
  salvage: [table: string];
}
interface Results {
  open: undefined;
  run: SqlResult;
  batch: SqlResult[];
  close: undefined;
  remove: undefined;
  setAside: string;
  salvage: SqlRow[];
}
export type SqlOperation = keyof Arguments;
export type SqlArguments<Op extends SqlOperation> = Arguments[Op];
type Operations = { [Op in SqlOperation]: (name: string, ...args: Arguments[Op]) => Results[Op] };

/** One call into the engine: by message in the page, directly in Node. Calls are carried out in their order. */
export type SqlCall = <Op extends SqlOperation>(
  op: Op,
  name: string,
  ...args: Arguments[Op]
) => Promise<Results[Op]>;

/**
 * Matches the number at the end of a file's name. A file cannot be renamed, so of a database's files the highest is in
 * use, and "core~0" is both the file and the name of the one that was set aside first.
 */
const NUMBER = /~(\d+)$/;
const numberOf = (file: string): number => Number(NUMBER.exec(file)?.[1]);

export class SqlEngine implements Operations {
  readonly #library: Library;
  readonly #files: DatabaseFiles;
  readonly #connections = new Map<string, Connection>();
  private constructor(library: Library, files: DatabaseFiles) {
    this.#library = library;
    this.#files = files;
  }

  static async create(isPersistent: boolean): Promise<SqlEngine> {
    const sqlite = await sqlite3InitModule();
    const files = isPersistent ? await PoolFiles.create(sqlite) : new MemoryFiles(sqlite);
    return new SqlEngine(new Library(sqlite), files);
  }

  /** Opens the database, unless it is open already. A damaged one opens too: its first statement tells. */
  open(name: string): undefined {
    if (!this.#connections.has(name)) this.#connections.set(name, this.#connect(this.#fileOf(name)));
  }

  run(name: string, sql: string, lists?: readonly (readonly SqlParam[])[]): SqlResult {
    return this.#connection(name).run(sql, lists);
  }

  batch(name: string, steps: readonly SqlStep[]): SqlResult[] {
    return this.#connection(name).batch(steps);
  }

  close(name: string): undefined {
    const db = this.#connections.get(name)?.close();
    if (db) this.#files.close(db);
    this.#connections.delete(name);
  }

  remove(name: string): undefined {
    this.close(name);
    const [file, ...older] = this.#filesOf(name);
    if (!file) return;
    // An empty successor comes first, or the file that was set aside last would be in use again.
    if (older.length) this.#files.close(this.#files.open(`${name}~${numberOf(file) + 1}`));
    this.#files.remove(file);
  }

  /** Keeps the file under the name that it gives, and starts an empty one in its place. */
  setAside(name: string): string {
    const file = this.#fileOf(name);
    const next = `${name}~${numberOf(file) + 1}`;
    const old = this.#connections.get(name);
    try {
      this.#connections.set(name, this.#connect(next));
    } catch (error) {
      this.#files.remove(next);
      throw error;
    }
    if (old) this.#connections.set(file, old);
    return file;
  }

  salvage(name: string, table: string): SqlRow[] {
    return this.#connection(name).salvage(table);
  }

  #connection(name: string): Connection {
    const connection = this.#connections.get(name);
    if (!connection) throw new Error(`Database ${name} is not open`);
    return connection;
  }

  #connect(file: string): Connection {
    try {
      return new Connection(this.#library, this.#files.open(file));
    } catch (thrown) {
      const error = asSqlError(thrown);
      if (!(error instanceof DamagedDatabaseError)) throw error;
      return new Connection(this.#library, this.#files.openDamaged(file), error);
    }
  }

  #fileOf(name: string): string {
    return this.#filesOf(name)[0] ?? `${name}~0`;
  }

  /** The files of a database, newest first. */
  #filesOf(name: string): string[] {
    if (NUMBER.test(name)) return [name];
    const files = this.#files.names().filter((file) => file.replace(NUMBER, '') === name);
    return files.sort((a, b) => numberOf(b) - numberOf(a));
  }
}

export const callEngine =
  (engine: Operations): SqlCall =>
  async (op, name, ...args) =>
    engine[op](name, ...args);
