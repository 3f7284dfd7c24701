import type { Sqlite3Static } from '@sqlite.org/sqlite-wasm';

/**
 * The compiled library's own functions, with addresses in its memory as numbers. The convenient ones around
 * them take five times as long for each row.
 */
export interface Native {
  sqlite3_prepare_v3(
    db: number,
    sql: number,
    bytes: number,
    flags: number,
    out: number,
    rest: number,
  ): number;
  sqlite3_finalize(statement: number): number;
  sqlite3_reset(statement: number): number;
  sqlite3_step(statement: number): number;
  sqlite3_stmt_readonly(statement: number): number;
  sqlite3_stmt_status(statement: number, what: number, reset: number): number;
  sqlite3_bind_parameter_count(statement: number): number;
  sqlite3_bind_null(statement: number, place: number): number;
  sqlite3_bind_int(statement: number, place: number, value: number): number;
  sqlite3_bind_int64(statement: number, place: number, value: bigint): number;
  sqlite3_bind_double(statement: number, place: number, value: number): number;
  sqlite3_bind_text(statement: number, place: number, at: number, bytes: number, owner: number): number;
  sqlite3_bind_blob(statement: number, place: number, at: number, bytes: number, owner: number): number;
  sqlite3_changes(db: number): number;
  sqlite3_total_changes(db: number): number;
  sqlite3_column_count(statement: number): number;
  sqlite3_column_type(statement: number, column: number): number;
  sqlite3_column_double(statement: number, column: number): number;
  sqlite3_column_int64(statement: number, column: number): bigint;
  sqlite3_column_text(statement: number, column: number): number;
  sqlite3_column_blob(statement: number, column: number): number;
  sqlite3_column_bytes(statement: number, column: number): number;
}

const encoder = new TextEncoder();
const decoder = new TextDecoder('utf-8', { ignoreBOM: true }); // a text that starts with the mark keeps it

/** SQLite and a stretch of its memory through which texts and bytes are handed over. */
export class Library {
  readonly native: Native;
  #start = 0;
  #size = 0;
  #used = 0;

  constructor(readonly sqlite: Sqlite3Static) {
    this.native = sqlite.wasm.exports;
  }

  /** Makes room for that many bytes. What was handed over before is void from here on. */
  reserve(bytes: number): void {
    this.#used = 0;
    if (bytes <= this.#size) return;
    const size = Math.max(bytes, 2 * this.#size, 4096);
    this.#start = this.sqlite.wasm.realloc(this.#start, size); // fails when memory is short
    this.#size = size;
  }

  /** Copies into the reserved stretch; gives its address and length in bytes. */
  hand(content: string | Uint8Array): { at: number; bytes: number } {
    const at = this.#start + this.#used;
    const target = this.sqlite.wasm.heap8u().subarray(at, this.#start + this.#size);
    let bytes = content.length;
    if (typeof content === 'string') bytes = encoder.encodeInto(content, target).written;
    else target.set(content);
    this.#used += bytes;
    return { at, bytes };
  }

  text(at: number, bytes: number): string {
    return decoder.decode(this.sqlite.wasm.heap8u().subarray(at, at + bytes));
  }

  bytes(at: number, bytes: number): Uint8Array {
    return this.sqlite.wasm.heap8u().slice(at, at + bytes);
  }
}

/** The most bytes that this content can take in the library's memory. */
export const roomFor = (content: string | Uint8Array): number =>
  typeof content === 'string' ? 3 * content.length : content.length;
