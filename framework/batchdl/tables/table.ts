import type { SqlDatabase } from 'platform/sql/database';
import type { SqlParam, SqlRow, SqlStep } from 'platform/sql/engine';

/** What a column can hold. Ids are the same in either letter case; lists and records are compared as JSON text. */
const KINDS = {
  id: 'TEXT COLLATE NOCASE',
  text: 'TEXT',
  number: 'INTEGER',
  flag: 'INTEGER',
  json: 'TEXT',
};
type Kind = keyof typeof KINDS;
type Field<R> = keyof R & string;

export interface Selection<R> {
  /** The most rows to give; with 0 or less all are given. */
  limit?: number;
  isNewestFirst?: boolean;
  /** Fields by which rows count as one; only the oldest of them is given. */
  onceBy?: readonly Field<R>[];
}

/** A table whose columns are the fields of its records. Rows keep the order in which they were written. */
export class Table<R extends object> {
  readonly schema: readonly string[];
  readonly #columns: readonly (readonly [Field<R>, Kind])[];

  /** @param key Fields that no two rows have alike. A null is like nothing else. */
  constructor(
    readonly name: string,
    columns: { readonly [F in keyof R]-?: Kind },
    readonly key: readonly Field<R>[],
    indexed: readonly Field<R>[] = [],
  ) {
    this.#columns = Object.entries(columns) as [Field<R>, Kind][];
    const typed = this.#columns.map(([field, kind]) => `${field} ${KINDS[kind]}`);
    this.schema = [
      `CREATE TABLE IF NOT EXISTS ${name}(_id INTEGER PRIMARY KEY AUTOINCREMENT, ${typed}, UNIQUE(${key}))`,
      ...indexed.map((field) => `CREATE INDEX IF NOT EXISTS ${name}_${field} ON ${name}(${field})`),
    ];
  }

  /** Fails when a row is there already. */
  inserting(rows: readonly R[]): SqlStep {
    return this.#writing('INSERT', rows);
  }
  replacing(rows: readonly R[]): SqlStep {
    return this.#writing('INSERT OR REPLACE', rows);
  }
  /** Leaves rows as they are that are there already. */
  completing(rows: readonly R[]): SqlStep {
    return this.#writing('INSERT OR IGNORE', rows);
  }
  /** Deletes all rows. The condition spares an empty table: without one SQLite writes its pages anew. */
  clearing(): SqlStep {
    return { sql: `DELETE FROM ${this.name} WHERE true` };
  }
  /** The statement and its values, for a transaction; `records` reads its answer. */
  selecting(where: Partial<R>, selection: Selection<R> = {}): [sql: string, values: SqlParam[]] {
    const { limit = 0, isNewestFirst = false, onceBy } = selection;
    const fields = this.#columns.map(([field]) => field);
    const order = `${onceBy ? `GROUP BY ${onceBy} ORDER BY min(_id)` : 'ORDER BY _id'} ${isNewestFirst ? 'DESC' : ''}`;
    const sql = `SELECT ${fields} FROM ${this.name} ${this.#matching(where)} ${order} LIMIT ?`;
    return [sql, [...this.#values(where), limit > 0 ? limit : -1]];
  }
  records(rows: readonly SqlRow[]): R[] {
    return rows.map((row) => {
      const fields = this.#columns.map(([field, kind]) => [field, decode(kind, row[field] ?? null)]);
      return Object.fromEntries(fields) as R;
    });
  }

  /** Gives the rows that have these values; undefined, not an empty list, when there is none. */
  async find(db: SqlDatabase, where: Partial<R>, selection?: Selection<R>): Promise<R[] | undefined> {
    const { rows } = await db.exec(...this.selecting(where, selection));
    return rows.length ? this.records(rows) : undefined;
  }
  async first(db: SqlDatabase, where: Partial<R>): Promise<R | undefined> {
    return (await this.find(db, where, { limit: 1 }))?.[0];
  }
  async has(db: SqlDatabase, where: Partial<R>): Promise<boolean> {
    return (await this.first(db, where)) !== undefined;
  }
  async update(db: SqlDatabase, where: Partial<R>, changes: Partial<R>): Promise<void> {
    const set = this.#given(changes).map(([field]) => `${field} = ?`);
    const values = [...this.#values(changes), ...this.#values(where)];
    await db.exec(`UPDATE ${this.name} SET ${set} ${this.#matching(where)}`, values);
  }
  async clear(db: SqlDatabase): Promise<void> {
    await write(db, this.clearing());
  }

  #writing(verb: string, rows: readonly R[]): SqlStep {
    const fields = this.#columns.map(([field]) => field);
    return {
      sql: `${verb} INTO ${this.name}(${fields}) VALUES(${fields.map(() => '?')})`,
      lists: rows.map((row) => this.#columns.map(([field, kind]) => encode(kind, row[field]))),
    };
  }
  /** Lists the columns that the record has. Only declared columns ever become part of a statement. */
  #given(record: Partial<R>): readonly (readonly [Field<R>, Kind])[] {
    return this.#columns.filter(([field]) => field in record);
  }
  #values(record: Partial<R>): SqlParam[] {
    return this.#given(record).map(([field, kind]) => encode(kind, record[field]));
  }
  #matching(where: Partial<R>): string {
    const terms = this.#given(where).map(([field]) => `${field} IS ?`);
    return terms.length ? `WHERE ${terms.join(' AND ')}` : '';
  }
}

/** Runs the steps in one transaction: all of them or none. */
export async function write(db: SqlDatabase, ...steps: readonly SqlStep[]): Promise<void> {
  await db.batch(steps);
}

function encode(kind: Kind, value: unknown): SqlParam {
  if (value === undefined || value === null) return null;
  return kind === 'json' ? JSON.stringify(value) : (value as SqlParam);
}
function decode(kind: Kind, value: SqlRow[string]): unknown {
  if (kind === 'flag') return value === 1;
  return kind === 'json' && value !== null ? JSON.parse(String(value)) : value;
}
