/** What SQLite refused, with its result code. */
export class SqlError extends Error {
  override name = 'SqlError';
  constructor(
    message: string,
    readonly code: number,
  ) {
    super(message);
  }
}

/** The file cannot be read as a database any more. `setAside` keeps it and starts an empty one. */
export class DamagedDatabaseError extends SqlError {
  override name = 'DamagedDatabaseError';
}

/** The device took nothing of this transaction; everything stored before is still there. */
export class StorageFullError extends SqlError {
  override name = 'StorageFullError';
}

const PRIMARY_CODE = 0xff;
const SQLITE_IOERR = 10;
export const SQLITE_CORRUPT = 11;
const SQLITE_FULL = 13;
const SQLITE_NOTADB = 26;

/** All JSON in the databases is the app's own: where it is broken, a page was lost. */
const BROKEN_JSON = /malformed JSON/;

/** Makes the error for a result code. The page calls it too, since a message can only carry text and code. */
export function sqlError(message: string, code: number): SqlError {
  if (BROKEN_JSON.test(message)) return new DamagedDatabaseError(message, code);
  switch (code & PRIMARY_CODE) {
    case SQLITE_CORRUPT:
    case SQLITE_NOTADB:
      return new DamagedDatabaseError(message, code);
    case SQLITE_FULL:
      return new StorageFullError(message, code);
    default:
      return new SqlError(message, code);
  }
}

/** Turns an error of the library, which carries its code as `resultCode`, into an `SqlError`. */
export function asSqlError(error: unknown): unknown {
  if (!(error instanceof Error && 'resultCode' in error)) return error;
  return sqlError(error.message, Number(error.resultCode));
}

/** Turns a failed write into a `StorageFullError`: a browser that grants no more space does not say so. */
export function asWriteError(error: unknown): unknown {
  const isRefused = error instanceof SqlError && (error.code & PRIMARY_CODE) === SQLITE_IOERR;
  return isRefused ? sqlError(`The device takes no more data: ${error.message}`, SQLITE_FULL) : error;
}
