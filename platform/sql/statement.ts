/*
 * Compiles one SQL text into a native statement and runs it with new values each time. A run binds
 * the values, steps to the end while turning rows into plain objects, and resets the statement for
 * the next run. Texts and bytes pass through the one stretch of memory that the `Library` shares
 * among its statements, and each `reserve` voids what lay there. This holds together because a run
 * is synchronous: no other statement can bind between its binding and its last step.
 */
import type { Database } from '@sqlite.org/sqlite-wasm';
import { sqlError } from './errors';
import { type Library, roomFor } from './library';

export type SqlValue = string | number | bigint | null | Uint8Array;
/**
 * Booleans are stored as 1 or 0 and `undefined` as NULL, so they read back as numbers and `null`.
 */
export type SqlParam = SqlValue | boolean | undefined;
export type SqlRow = Record<string, SqlValue>;

const ROW = 100;
const DONE = 101;
const INTEGER = 1;
const FLOAT = 2;
const TEXT = 3;
const BLOB = 4;
const KEPT_LONG = 1;
const REPREPARED = 5;
/** Tells SQLite not to copy a bound value. Our memory is valid until the next values are bound, after the last step. */
const NO_COPY = 0;

/** One prepared statement, run as often as wanted. */
export class Statement {
  /** Whether the statement leaves the file as it is. */
  readonly isQuery: boolean;
  readonly #library: Library;
  readonly #db: Database;
  readonly #statement: number;
  readonly #places: number;
  #names: readonly string[] = [];
  /**
   * SQLite's counter starts at 0, so -1 makes the first row fetch the names.
   */
  #namesVersion = -1;

  constructor(library: Library, db: Database, sql: string) {
    const { native, sqlite } = library;
    this.#library = library;
    this.#db = db;
    // One reservation covers both pieces, since a second would void the first. "SELECT 1" asks for
    // 3 * 8 + 16 = 40 bytes.
    library.reserve(roomFor(sql) + 16);
    const { at: out } = library.hand(new Uint8Array(8)); // two addresses that come back
    const { at, bytes } = library.hand(sql);
    // SQLite writes the statement's address at `out` and, four bytes on, the address where it
    // stopped reading.
    const code = native.sqlite3_prepare_v3(this.#pointer, at, bytes, KEPT_LONG, out, out + 4);
    if (code !== 0) throw this.#error();
    this.#statement = sqlite.wasm.peekPtr(out);
    const end = sqlite.wasm.peekPtr(out + 4);
    // Comments, blanks and semicolons may follow the statement: "SELECT 1; -- done" leaves
    // nothing, "SELECT 1; SELECT 2" leaves "SELECT2" and is refused. A text of comments alone
    // yields address 0 and is refused too.
    const rest = library.text(end, at + bytes - end).replace(/--[^\n]*|\/\*.*?\*\/|[\s;]/gs, '');
    if (!this.#statement || rest) {
      native.sqlite3_finalize(this.#statement);
      throw new Error(`One statement at a time: ${sql}`);
    }
    // SQLite counts a plain BEGIN or COMMIT as read-only as well.
    this.isQuery = native.sqlite3_stmt_readonly(this.#statement) !== 0;
    this.#places = native.sqlite3_bind_parameter_count(this.#statement);
  }

  /**
   * Adds its rows to those given and returns how many it changed. It goes to its end also without columns:
   * "PRAGMA incremental_vacuum" frees one page a step.
   */
  run(params: readonly SqlParam[], rows: SqlRow[]): number {
    const { native } = this.#library;
    const db = this.#pointer;
    const changesBefore = native.sqlite3_total_changes(db);
    // This stays outside the `try`: when it throws, no step was taken and nothing needs a reset.
    this.#bind(params);
    try {
      let code = native.sqlite3_step(this.#statement);
      // The names are read after the first step, which may have prepared the statement anew.
      const names = code === ROW ? this.#columnNames() : [];
      for (; code === ROW; code = native.sqlite3_step(this.#statement)) {
        const row: SqlRow = {};
        // Of two columns with the same name the later one wins: "SELECT 1 AS a, 2 AS a" gives { a:
        // 2 }.
        for (const [column, name] of names.entries()) row[name] = this.#value(column);
        rows.push(row);
      }
      if (code !== DONE) throw this.#error();
      // The count of the last change stays as it was when this statement changed nothing.
      return native.sqlite3_total_changes(db) === changesBefore ? 0 : native.sqlite3_changes(db);
    } finally {
      // Without the reset, the next binding would be refused. After a failed step it returns that
      // same failure again, so its result is ignored.
      native.sqlite3_reset(this.#statement);
    }
  }

  close(): void {
    this.#library.native.sqlite3_finalize(this.#statement);
  }

  #bind(params: readonly SqlParam[]): void {
    // A reset keeps old bindings, so a missing value would otherwise silently be the one of the
    // previous run.
    if (params.length !== this.#places)
      throw new Error(`The statement takes ${this.#places} values, not ${params.length}`);
    let room = 0;
    for (const value of params)
      if (typeof value === 'string' || value instanceof Uint8Array) room += roomFor(value);
    // Room for all values is made at once, because growing may move the stretch and void addresses
    // already bound.
    this.#library.reserve(room);
    for (const [index, value] of params.entries()) {
      if (this.#bindOne(index + 1, value) !== 0) throw this.#error();
    }
  }

  #bindOne(place: number, value: SqlParam): number {
    const { native } = this.#library;
    const statement = this.#statement;
    switch (typeof value) {
      case 'string': {
        const { at, bytes } = this.#library.hand(value);
        return native.sqlite3_bind_text(statement, place, at, bytes, NO_COPY);
      }
      case 'number':
        // 5 goes as a 32-bit integer, 2 ** 31 as a 64-bit one; 1.5 and whole numbers beyond the
        // safe range go as floating point.
        if ((value | 0) === value) return native.sqlite3_bind_int(statement, place, value);
        if (Number.isSafeInteger(value)) return native.sqlite3_bind_int64(statement, place, BigInt(value));
        return native.sqlite3_bind_double(statement, place, value);
      case 'bigint':
        // 2n ** 63n would wrap around to the lowest negative number without this check.
        if (BigInt.asIntN(64, value) !== value) throw new Error(`Value ${place} is too large for SQL`);
        return native.sqlite3_bind_int64(statement, place, value);
      case 'boolean':
        return native.sqlite3_bind_int(statement, place, value ? 1 : 0);
      case 'undefined':
        return native.sqlite3_bind_null(statement, place);
    }
    if (value === null) return native.sqlite3_bind_null(statement, place);
    if (!(value instanceof Uint8Array)) throw new Error(`Value ${place} is a record or date: SQL has none`);
    const { at, bytes } = this.#library.hand(value);
    return native.sqlite3_bind_blob(statement, place, at, bytes, NO_COPY);
  }

  /** SQLite prepares a statement anew at its first step after a table has changed. */
  #columnNames(): readonly string[] {
    const { native, sqlite } = this.#library;
    // The last argument, 0, leaves the counter running. When it has moved, a "SELECT *" may have
    // gained a column, so the names are fetched again.
    const version = native.sqlite3_stmt_status(this.#statement, REPREPARED, 0);
    if (version !== this.#namesVersion) {
      const count = native.sqlite3_column_count(this.#statement);
      const nameOf = (_: unknown, column: number) => sqlite.capi.sqlite3_column_name(this.#statement, column);
      this.#names = Array.from({ length: count }, nameOf);
      this.#namesVersion = version;
    }
    return this.#names;
  }

  #value(column: number): SqlValue {
    const { native } = this.#library;
    const statement = this.#statement;
    switch (native.sqlite3_column_type(statement, column)) {
      case TEXT: {
        const at = native.sqlite3_column_text(statement, column); // before the length, which it settles
        return this.#library.text(at, native.sqlite3_column_bytes(statement, column));
      }
      case INTEGER: {
        const value = native.sqlite3_column_double(statement, column);
        // 9007199254740993 reads as 9007199254740992 in floating point, which is not safe, so it
        // is read again exactly, as a bigint.
        return Number.isSafeInteger(value) ? value : native.sqlite3_column_int64(statement, column);
      }
      case FLOAT:
        return native.sqlite3_column_double(statement, column);
      case BLOB: {
        const at = native.sqlite3_column_blob(statement, column);
        // `bytes` copies, since SQLite's own memory holds the value only until the next step.
        return this.#library.bytes(at, native.sqlite3_column_bytes(statement, column));
      }
      default:
        return null;
    }
  }

  get #pointer(): number {
    if (!this.#db.pointer) throw new Error('The database is closed');
    return this.#db.pointer;
  }

  /**
   * Reads the connection's latest failure, so it must come before any other call on that
   * connection.
   */
  #error(): Error {
    const { capi } = this.#library.sqlite;
    return sqlError(capi.sqlite3_errmsg(this.#db), capi.sqlite3_extended_errcode(this.#db));
  }
}
